#include "game/battle/meteors/TankProjectileMeteorController.h"

#include "game/battle/flight/FlightEffects.h"
#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/battle/meteors/TankProjectileMeteorView.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/registry/TankProjectileMidAirSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grab/ItemGrabber.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/session/Role.h"
#include "game/tank/belts/ConnectibleObject.h"

namespace gearlock {

DESCRIBE(TankProjectileMeteorController) {
  FIELDS(meteorPrefab, _markTemplate, tpMidAirEnemySet, minDistance, _patience, _pause, _blastRadius, _knockback);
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
  const std::optional<Vector3> idler = AimAtAnIdler();
  Vector3 tile = idler.value_or(Vector3());
  if (!idler && !Grid::GetRandomEmptyTilePosition(tile, false, false, true)) return;

  const auto meteor =
      Copy(meteorPrefab, {.parent = &GetObject(), .position = TankProjectileMeteorView::GetPosition(tile, 1)});
  meteor->Init(*projectile->data, tile);
  const Ref<SceneObject> mark =
      idler ? Copy(_markTemplate, {.parent = &GetObject(), .position = tile + Vector3::Up() * 0.08f}) : nullptr;
  managedProjectile.Add({projectile, meteor, mark});
  FlightEffects::ShowClientsAsAura(&meteor->GetObject());
  meteor->OnMeteorDestroyed += {this, [mark](const auto&) {
                                  if (mark) Destroy(mark);
                                }};
  // One that hits is gone by the next frame, and with it the news of how it ended.
  projectile->onDeadCallback += {meteor.Get(), [=, this] {
                                   if (projectile->xOffsetPosition > 0) return;
                                   if (mark) StartRoutine(Strike(tile));
                                   meteor->Explode();
                                 }};
}

/// Whoever mends something, or carries a belt, has a reason to stay.
static bool IsBusy(const CharacterView& hero) {
  const Ref<GrabableComponent> held = hero.itemGrabber()->HeldItem();
  return hero.IsDead() || hero.IsInState("Channeling") || (held && held->Find<ConnectibleObject>());
}

void TankProjectileMeteorController::NoteWhoStands() {
  _stays.RemoveWhere([](const Stay& stay) { return !stay.hero; });
  for (const Ref<CharacterView>& hero : Crew()) {
    int known = _stays.FindIndex([&](const Stay& stay) { return stay.hero == hero; });
    if (known < 0) {
      known = _stays.Count();
      _stays.Add({hero, hero->Position(), Time::NowExact()});
    }
    Stay& stay = _stays[known];
    if (!IsBusy(*hero) && Distance(stay.place, hero->Position()) < Grid::CellSize() / 2) continue;
    stay.place = hero->Position();
    stay.since = Time::NowExact();
  }
}

/// At who has stood there longest.
std::optional<Vector3> TankProjectileMeteorController::AimAtAnIdler() {
  if (VariableGetter::GetCurrentMission()->IsOnTutorialMission()) return {};  // people read there
  const double now = Time::NowExact();
  Stay* longest = nullptr;
  for (Stay& stay : _stays)
    if (now >= stay.sparedUntil && now - stay.since >= _patience && (!longest || stay.since < longest->since))
      longest = &stay;
  if (!longest) return {};
  longest->sparedUntil = now + _pause;
  return longest->hero->Position();
}

Routine TankProjectileMeteorController::Strike(Vector3 place) {
  constexpr float kNewsDelay = 0.3f;  // until it shows here whether a guest has stepped aside in time
  for (const Ref<CharacterView>& hero : Crew())
    if (hero->IsOwnedHere()) KnockOver(*hero, place);
  if (!Role::IsHost()) co_return;
  co_await Seconds(kNewsDelay);
  for (const Ref<CharacterView>& hero : Crew())
    if (!hero->IsOwnedHere()) KnockOver(*hero, place);
}

void TankProjectileMeteorController::KnockOver(CharacterView& hero, Vector3 place) const {
  const Vector2 way = (hero.Position() - place).XZ();
  if (way.Length() > _blastRadius || hero.TryGetDamaged(0) == DamageHitInfo::ignored) return;
  const Vector2 push = (way == Vector2() ? Vector2(-1, 0) : way.Normalized()) * _knockback;
  hero.GetKnockbacked({push.x, 0, push.y});
}

void TankProjectileMeteorController::ClearAllProjectile() {
  for (const MeteorPairData& pair : std::exchange(managedProjectile, {}))
    if (pair.meteor) pair.meteor->Clear();
}

}  // namespace gearlock
