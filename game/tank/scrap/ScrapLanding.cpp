#include "game/tank/scrap/ScrapLanding.h"

#include <map>

#include "engine/navigation/NavMesh.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
#include "game/character/aim/Throwing.h"
#include "game/core/util/RandomItem.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/GrabableSet.h"
#include "game/data/registry/ProjectileScrapSet.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/grab/ChannelableComponent.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/tank/scrap/ProjectileCrafter.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "game/tank/scrap/ScrapAbsorber.h"

namespace gearlock {

using Grid = ItemGridPositionManager;

ScrapLanding::ScrapLanding(const Vector3& spawner) : _spawner(spawner), _recycler(spawner) {
  if (const Ref<ScrapAbsorber> recycler = ScrapAbsorber::GetNearestActiveAbsorber(spawner))
    _recycler = recycler->Position();
  _free = Grid::GetAllEmptyTilePositions(false, false, {Grid::GetIntGridPositionAt(spawner)});
  for (const Ref<CharacterView>& hero : Crew()) _free.Remove(Grid::GetIntGridPositionAt(hero->Position()));

  const auto add = [&](const Vector3& place) { _things.Add(Grid::GetIntGridPositionAt(place)); };
  for (const Ref<ProjectileCrafter>& machine : ProjectileCrafter::ActiveProjectileCrafter()) add(machine->Position());
  for (const Ref<ChannelableComponent>& trouble : ChannelableComponent::All())
    if (trouble) add(trouble->Position());
  for (const Ref<ProjectileScrapController>& piece : ProjectileScrapSet::Variable()->scraps())
    if (piece) add(piece->Find<AirborneComponent>()->Target().value_or(piece->Position()));
  const GlobalConstant& constant = *GlobalConstant::instance();
  for (const Ref<GrabableComponent>& tool : constant.grabableOnGroudSet->items)
    if (tool && tool->GetGrabableType() != constant.grabableTypeConveyor && !tool->Find<ProjectileScrapController>())
      add(tool->Position());
  for (const Ref<SceneObject>& scarecrow : SceneManager::FindAllByTag("Scarecrow")) add(scarecrow->Position());
}

/// The things round a cell, and what stands in front of it.
int ScrapLanding::Crowd(const Vector2Int& cell) const {
  int crowd = Grid::IsPosColliding(cell + Vector2Int(0, -1));
  for (const Vector2Int& thing : _things) crowd += std::abs(thing.x - cell.x) <= 1 && std::abs(thing.y - cell.y) <= 1;
  return crowd;
}

std::optional<Vector3> ScrapLanding::AtHand(const Ref<CharacterView>& puncher) const {
  constexpr float kReach = 9.5f, kWayRoundAThing = 8;
  constexpr int kChoices = 3;
  List<Vector2Int> cells = _free;
  cells.RemoveWhere(
      [&](const Vector2Int& cell) { return Distance(Grid::GetWorldPositionByGrid(cell), _spawner) > kReach; });
  std::ranges::sort(cells, {}, [&](const Vector2Int& cell) {
    const Vector3 place = Grid::GetWorldPositionByGrid(cell);
    return (puncher ? Distance(place, puncher->Position()) : 0) + Distance(place, _recycler) +
           kWayRoundAThing * Crowd(cell);
  });
  while (cells.Count() > kChoices) cells.RemoveAt(cells.Count() - 1);
  if (cells.IsEmpty()) return {};
  return Grid::GetWorldPositionByGrid(RandomItem(cells));
}

std::optional<Vector3> ScrapLanding::FurtherOff() const {
  constexpr float kNearest = 5, kFurthestOnFoot = 18, kFromHeroes = 8;
  const Vector2Int recycler = Grid::GetIntGridPositionAt(_recycler);
  List<Vector3> crew;
  for (const Ref<CharacterView>& hero : Crew()) crew.Add(hero->Position());
  std::map<int, List<Vector2Int>> byCrowd;
  for (const Vector2Int& cell : _free) {
    const Vector3 place = Grid::GetWorldPositionByGrid(cell);
    if (Distance(place, _spawner) < kNearest ||
        Throwing::GetThrowDistance(cell, recycler) > Throwing::GetRangeToRecycler())
      continue;
    const bool isAtHand = crew.Any([&](const Vector3& hero) { return Distance(hero, place) < kFromHeroes; });
    byCrowd[Crowd(cell) + isAtHand].Add(cell);
  }

  if (crew.IsEmpty()) crew.Add(_spawner);
  // Nobody runs all round the belts for a piece.
  const auto isNearby = [&](const Vector3& place) {
    return crew.Any([&](const Vector3& from) {
      if (Distance(from, place) > kFurthestOnFoot) return false;
      const NavMeshPath way = NavMesh::CalculatePath(from, place);
      return way.status == NavMeshPathStatus::Complete && way.Length() < kFurthestOnFoot;
    });
  };
  for (auto& [crowd, cells] : byCrowd)
    while (!cells.IsEmpty()) {
      const Vector2Int cell = RandomItem(cells);
      const Vector3 place = Grid::GetWorldPositionByGrid(cell);
      if (isNearby(place)) return place;
      cells.Remove(cell);
    }
  return AtHand({});
}

}  // namespace gearlock
