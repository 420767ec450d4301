#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// All data assets of the game lie below this folder of the asset store.
inline constexpr std::string_view kDataRoot = "Game";

/// The full path of "Variable/…" and the like.
std::string DataPath(std::string_view belowRoot);

template <class T>
Ref<T> LoadData(std::string_view belowRoot) {
  return AssetStore::Load<T>(DataPath(belowRoot));
}

struct AssetPathBase {
  const char* className;
  const char* path;  // below the data root, or from the top of the store when it begins with "/"

  /// The fixed paths of the whole program that lead to no asset of their class, a line each.
  static std::vector<std::string> CheckAll();

 protected:
  Object* Load() const;
};

/// A fixed path that is called like a function. It keeps its asset, and looks again while there is none.
template <class T>
struct AssetPath : AssetPathBase {
  Ref<T> operator()() const { return static_cast<T*>(Load()); }
};

}  // namespace gearlock

// In a class: ASSET(GameEvent, GetSectionEndTrigger, "EventTrigger/WorldMap Event/Trigger_World_SectionEnd");
// Only those who call it need the header of the asset's class. The linker lays all such lines side by side in one
// section, which is how the check of the content finds them without any code that runs at start-up.
// clang-format off
#define ASSET(Type, Name, path)                                                                        \
  [[gnu::used, gnu::retain, gnu::section("gearlock_asset_paths")]] static constexpr ::gearlock::AssetPath<class Type> \
      Name {                                                                                           \
    { #Type, path }                                                                                    \
  }
// clang-format on
