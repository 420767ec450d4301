#include "game/battle/strip/FinishingShots.h"

#include "game/battle/effects/BattleEffectVariable.h"
#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/battle/status/TankHealthManager.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ItemResourceSet.h"
#include "game/data/registry/TankBattleVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceView.h"
#include "game/session/Role.h"

namespace gearlock {

/// While the crew's shots on the belts and in the air are enough to win, belts and shots hurry: a fight that is decided
/// doesn't end in waiting. So does a lesson's first shot, which nobody can do anything about. Host only.
class FinishingShots : public Component {
  ENGINE_CLASS(FinishingShots, Component)

 public:
  /// Whether the players have nothing else to do.
  void SetAwaited(bool isAwaited) { _isAwaited = isAwaited; }
  bool IsDecided() const { return _isDecided; }
  bool IsOneComing() const { return _isOneComing; }

 private:
  using Shot = Ref<TankProjectileMidAirView>;

  void OnDisabled() override {
    _isDecided = _isOneComing = false;
    Hurry(false);
  }

  void OnUpdate() override {
    constexpr float kBetweenLooks = 0.2f;
    if (Role::IsClient() || Time::Now() < _nextLook) return;
    _nextLook = Time::Now() + kBetweenLooks;
    Look();
  }

  static List<Shot> ShotsInTheAir() {
    List<Shot> shots = VariableGetter::GetOnAirProjectiles()->projectiles();
    shots.RemoveWhere([](const Shot& shot) { return !shot || shot->isFromEnemy || shot->IsDead(); });
    return shots;
  }

  /// One that is enough by itself, with none of the enemy's in its way. Several would all have to hit.
  static bool IsOneEnough(const TankHealthManager& enemy, int needed) {
    return ShotsInTheAir().Any(
        [&](const Shot& shot) { return enemy.HarmBy(*shot->data) >= needed && !shot->NextToMeet(); });
  }

  static int HarmInTheAir(const TankHealthManager& enemy) {
    int harm = 0;
    for (const Shot& shot : ShotsInTheAir()) harm += enemy.HarmBy(*shot->data);
    return harm;
  }
  static int HarmOnTheBelts(const TankHealthManager& enemy) {
    int harm = 0;
    for (const Ref<ItemResourceView>& shot : GlobalConstant::instance()->itemResActiveSet->items)
      if (shot && (shot->CurrentHandler() || shot->IsBeingSwallowed()) && shot->GetData())
        harm += enemy.HarmBy(*shot->GetData());
    return harm;
  }

  void Look() {
    const Ref<TankHealthManager> enemy = TankHealthManager::Of(false);
    const int health = TankData::GetTankHealth(true)->Value();
    _isDecided = _isOneComing = false;
    if (!enemy || health <= 0 || TankData::GetEnemyTank()->TankVariable()->IsEmpty()) return Hurry(false);
    const int needed = health + TankData::GetTankArmor(true)->Value();
    _isDecided = HarmInTheAir(*enemy) + HarmOnTheBelts(*enemy) >= needed;
    Hurry(_isAwaited || _isDecided);
    _isOneComing = IsOneEnough(*enemy, needed);
    if (_isOneComing && !std::exchange(_isAnnounced, true)) _onDecided();
  }

  void Hurry(bool isHurrying) {
    constexpr const char* kOwner = "Finishing shots";
    if (isHurrying) {
      for (const Shot& shot : ShotsInTheAir())  // more of them leave the cannon meanwhile
        if (!_hurried.Any([&](const Hurried& known) { return known.shot == shot; }))
          shot->AddSpeedEffector(_hurried.Add({shot, shot->MakeEffector(0, _flightFactor)}).haste);
    } else {
      for (const Hurried& each : std::exchange(_hurried, {}))
        if (each.shot) each.shot->RemoveSpeedEffector(each.haste);
    }
    if (std::exchange(_isHurrying, isHurrying) == isHurrying) return;
    _isAnnounced = false;
    if (isHurrying)
      BattleEffectVariable::Get()->AddEffect(kOwner, "Conv Belt Speed Multiplier", _beltFactor);
    else
      BattleEffectVariable::Get()->RemoveEffect(kOwner);
  }

  float _beltFactor = 4, _flightFactor = 5;
  WiredEvent<> _onDecided;

  struct Hurried {
    Shot shot;
    TankProjectileMidAirView::Effector haste;
  };
  List<Hurried> _hurried;
  float _nextLook = 0;
  bool _isAwaited = false, _isHurrying = false, _isAnnounced = false, _isDecided = false, _isOneComing = false;
};

DESCRIBE(FinishingShots) {
  FIELDS(_beltFactor, _flightFactor, _onDecided);
  OPERATIONS(SetAwaited);
}

bool IsFightDecided() {
  const Ref<FinishingShots> finish = SceneManager::FindFirst<FinishingShots>();
  return finish && finish->IsDecided();
}

bool IsLastShotComing() {
  const Ref<FinishingShots> finish = SceneManager::FindFirst<FinishingShots>();
  return finish && finish->IsOneComing();
}

}  // namespace gearlock
