#include "game/battle/meteors/TankProjectileMeteorController.h"

#include "game/battle/flight/FlightEffects.h"
#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/battle/meteors/TankProjectileMeteorView.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/registry/TankProjectileMidAirSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"

namespace gearlock {

DESCRIBE(TankProjectileMeteorController) {
  FIELDS(meteorPrefab, _markTemplate, tpMidAirEnemySet, minDistance, _patience, _blastRadius, _knockback);
  REQUIRED(meteorPrefab, _markTemplate, tpMidAirEnemySet);
  OPERATIONS(ClearAllProjectile);
}

using Grid = ItemGridPositionManager;

void TankProjectileMeteorController::OnUpdate() {
  if (!tpMidAirEnemySet) return;
  NoteWhoStands();
  for (const Ref<TankProjectileMidAirView>& projectile : tpMidAirEnemySet->projectiles)
    if (projectile && !projectile->IsDead() && projectile->xOffsetPosition <= minDistance) TryAddMeteor(projectile);

  managedProjectile.RemoveWhere([](const MeteorPairData& pair) { return !pair.meteor; });
  for (const auto& [projectile, meteor, mark] : managedProjectile) {
    if (!projectile || projectile->IsDead())
      meteor->Clear();
    else
      meteor->UpdatePosition(Clamp01(projectile->xOffsetPosition / minDistance));
  }
}

void TankProjectileMeteorController::TryAddMeteor(const Ref<TankProjectileMidAirView>& projectile) {
  if (managedProjectile.Any([&](const MeteorPairData& pair) { return pair.midair == projectile; })) return;
  const std::optional<Vector3> idler = PlaceOfAnIdler();
  Vector3 tile = idler.value_or(Vector3());
  if (!idler && !Grid::GetRandomEmptyTilePosition(tile, false, false, true)) return;

  const auto meteor =
      Copy(meteorPrefab, {.parent = &GetObject(), .position = TankProjectileMeteorView::GetPosition(tile, 1)});
  meteor->Init(*projectile->data, tile);
  const Ref<SceneObject> mark =
      idler ? Copy(_markTemplate, {.parent = &GetObject(), .position = tile + Vector3::Up() * 0.08f}) : nullptr;
  managedProjectile.Add({projectile, meteor, mark});
  FlightEffects::ShowClientsAsAura(&meteor->GetObject());
  // One that hits is gone by the next frame, and with it the news of how it ended.
  meteor->OnMeteorDestroyed += {this, [mark](const auto&) {
                                  if (mark) Destroy(mark);
                                }};
  projectile->onDeadCallback += {meteor.Get(), [=, this] {
                                   if (projectile->xOffsetPosition > 0) return;
                                   if (mark) Strike(tile);
                                   meteor->Explode();
                                 }};
}

/// Whoever mends something has a reason to stay.
void TankProjectileMeteorController::NoteWhoStands() {
  _stays.RemoveWhere([](const Stay& stay) { return !stay.hero; });
  for (const Ref<CharacterView>& hero : Crew()) {
    const int known = _stays.FindIndex([&](const Stay& stay) { return stay.hero == hero; });
    Stay& stay = known < 0 ? _stays.Add({hero}) : _stays[known];
    if (known < 0 || hero->IsDead() || hero->IsInState("Channeling") ||
        Distance(stay.place, hero->Position()) > Grid::CellSize() / 2)
      stay = {hero, hero->Position(), Time::NowExact()};
  }
}

/// Of who stands there longest. One meteor at a time is enough for each.
std::optional<Vector3> TankProjectileMeteorController::PlaceOfAnIdler() const {
  if (VariableGetter::GetCurrentMission()->IsOnTutorialMission()) return {};  // people read there
  const Stay* longest = nullptr;
  for (const Stay& stay : _stays) {
    const bool isAimedAt = managedProjectile.Any([&](const MeteorPairData& pair) {
      return pair.mark && Distance(pair.mark->Position(), stay.place) < Grid::CellSize();
    });
    if (!isAimedAt && Time::NowExact() - stay.since >= _patience && (!longest || stay.since < longest->since))
      longest = &stay;
  }
  if (!longest) return {};
  return Grid::GetWorldPositionByGrid(Grid::GetIntGridPositionAt(longest->place));
}

void TankProjectileMeteorController::Strike(Vector3 place) const {
  for (const Ref<CharacterView>& hero : Crew()) {
    const Vector2 way = (hero->Position() - place).XZ();
    if (way.Length() > _blastRadius || hero->TryGetDamaged(0) == DamageHitInfo::ignored) continue;
    const Vector2 push = (way == Vector2() ? Vector2(-1, 0) : way.Normalized()) * _knockback;
    hero->GetKnockbacked({push.x, 0, push.y});
  }
}

void TankProjectileMeteorController::ClearAllProjectile() {
  for (const MeteorPairData& pair : std::exchange(managedProjectile, {}))
    if (pair.meteor) pair.meteor->Clear();
}

}  // namespace gearlock
