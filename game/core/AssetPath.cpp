#include "game/core/AssetPath.h"

#include <span>

extern "C" const gearlock::AssetPathBase __start_gearlock_asset_paths[], __stop_gearlock_asset_paths[];

namespace gearlock {

namespace {

std::span<const AssetPathBase> AllPaths() { return {__start_gearlock_asset_paths, __stop_gearlock_asset_paths}; }

GameLocal<std::vector<Ref<Object>>> kept;

}  // namespace

std::string DataPath(std::string_view belowRoot) { return fmt::format("{}/{}", kDataRoot, belowRoot); }

Object* AssetPathBase::Load() const {
  const auto place = static_cast<size_t>(this - AllPaths().data());
  kept->resize(AllPaths().size());
  if (!(*kept)[place])
    if (const Class* kind = Class::Find(className))
      (*kept)[place] = AssetStore::Current().LoadKind(*path == '/' ? std::string(path + 1) : DataPath(path), *kind);
  return (*kept)[place].Get();
}

std::vector<std::string> AssetPathBase::CheckAll() {
  std::vector<std::string> problems;
  for (const AssetPathBase& entry : AllPaths())
    if (!entry.Load()) problems.push_back(fmt::format("the game needs the {} \"{}\"", entry.className, entry.path));
  return problems;
}

}  // namespace gearlock
