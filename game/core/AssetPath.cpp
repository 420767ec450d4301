/*
 * Turns fixed asset paths into loaded assets and checks them as a batch. Listed entries lie side
 * by side in one linker section, so an entry's offset there is also its slot in the game-local
 * cache `kept`. Load fills that slot through LookUp, and CheckAll runs Load over the section and
 * reports each entry that yields null.
 */
#include "game/core/AssetPath.h"

#include <span>

// The linker defines these two symbols from the section's name, so they must match the name in the
// ASSET macro.
extern "C" const gearlock::AssetPathBase __start_gearlock_asset_paths[], __stop_gearlock_asset_paths[];

namespace gearlock {

namespace {

std::span<const AssetPathBase> AllPaths() { return {__start_gearlock_asset_paths, __stop_gearlock_asset_paths}; }

GameLocal<std::vector<Ref<Object>>> kept;

/// False for a copy of a fixed path: it has no place to keep its asset in, and asks the store each time.
bool IsListed(const AssetPathBase* entry) {
  // std::less orders pointers into different arrays too, where a bare < gives no specified result.
  constexpr std::less<const AssetPathBase*> isBefore;
  return !isBefore(entry, __start_gearlock_asset_paths) && isBefore(entry, __stop_gearlock_asset_paths);
}

Ref<Object> LookUp(const AssetPathBase& entry) {
  const Class* kind = Class::Find(entry.className);
  if (!kind) return nullptr;
  // "/UI/X" becomes "UI/X", while "UI/X" becomes "Game/UI/X".
  const std::string path = *entry.path == '/' ? std::string(entry.path + 1) : DataPath(entry.path);
  if (!kind->IsA(Component::StaticClass())) return AssetStore::Current().LoadKind(path, *kind);
  // A component is reached through its scene object: the first one of the wanted class is
  // returned.
  if (const Ref<SceneObject> root = AssetStore::Load<SceneObject>(path))
    for (Component* part : root->Components())
      if (part->GetClass().IsA(*kind)) return part;
  return nullptr;
}

}  // namespace

std::string DataPath(std::string_view belowRoot) { return fmt::format("{}/{}", kDataRoot, belowRoot); }

Object* AssetPathBase::Load() const {
  if (!IsListed(this)) return LookUp(*this).Get();
  const auto place = static_cast<size_t>(this - AllPaths().data());
  kept->resize(AllPaths().size());
  // A null result leaves the slot empty, so the next call looks again.
  if (!(*kept)[place]) (*kept)[place] = LookUp(*this);
  return (*kept)[place].Get();
}

std::vector<std::string> AssetPathBase::CheckAll() {
  std::vector<std::string> problems;
  for (const AssetPathBase& entry : AllPaths())
    if (!entry.Load()) problems.push_back(fmt::format("the game needs the {} \"{}\"", entry.className, entry.path));
  return problems;
}

}  // namespace gearlock
