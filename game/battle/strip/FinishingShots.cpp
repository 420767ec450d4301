#include "game/battle/strip/FinishingShots.h"

#include <array>

#include "game/battle/effects/BattleEffectVariable.h"
#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/battle/status/TankHealthManager.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ItemResourceSet.h"
#include "game/data/registry/TankBattleVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceView.h"
#include "game/modifier/ModifierController.h"
#include "game/modifier/effects/ShotEffects.h"
#include "game/session/Role.h"

namespace gearlock {

ASSET(GameEvent, EnemyGivesUp, "Variable/Tank Battle/EnemyTankAutoLose");

/// While the crew's shots on the belts and in the air are enough to win, belts and shots hurry: a fight that is decided
/// doesn't end in waiting. So does a lesson's first shot, which nobody can do anything about. Nor does it end in a hunt
/// for the last points of health: an enemy that a hit leaves with hardly any is beaten. Host only.
class FinishingShots : public Component {
  ENGINE_CLASS(FinishingShots, Component)

 public:
  /// Whether the players have nothing else to do.
  void SetAwaited(bool isAwaited) { _isAwaited = isAwaited; }
  bool IsDecided() const { return _isDecided; }
  bool IsOneComing() const { return _isOneComing; }

  /// The harm that beats the enemy.
  static int Needed() {
    constexpr int kHardlyAny = 12;  // the share of its health that is not worth a shot
    const int spare = TankData::GetTankMaxHealth(true)->Value() / kHardlyAny;
    return std::max(TankData::GetTankHealth(true)->Value() - spare, 0) + TankData::GetTankArmor(true)->Value();
  }

  static inline GameLocal<float> haste;  // on top of the usual pace

 private:
  using Shot = Ref<TankProjectileMidAirView>;
  using Item = Ref<ItemResourceView>;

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
  /// Relics and steam make shots stronger as they leave the cannon. The next may gain as much as the last two.
  int ExpectGain(const TankHealthManager& enemy) {
    for (const Shot& shot : ShotsInTheAir()) {
      if (_measured.Contains(shot)) continue;
      _measured.Add(shot);
      const ItemResourceInstanceData asMade(shot->data->initialData);
      _gains = {_gains[1], enemy.HarmBy(*shot->data) - enemy.HarmBy(asMade)};
    }
    _measured.RemoveWhere([](const Shot& shot) { return !shot; });
    return std::max({_gains[0], _gains[1], 0});
  }

  /// With all that the crew's relics have saved up for the next shot.
  static int HarmByNext(const TankHealthManager& enemy, const ItemResourceView& item) {
    const auto shot = Make<ItemResourceInstanceData>(Ref<ItemResourceData>(item.GetData()->currentData));
    if (const auto relics = ModifierController::TryGetActiveController(false)) StrengthenAsNext(*shot, relics);
    return enemy.HarmBy(*shot);
  }

  /// Of those that move, also between portals or from a trampoline: a belt that is worn or turned the wrong way can
  /// hold one for ever.
  int HarmOnTheBelts(const TankHealthManager& enemy) {
    const int gain = ExpectGain(enemy);
    int harm = 0;
    List<std::pair<Item, Vector3>> places;
    for (const Item& item : GlobalConstant::instance()->itemResActiveSet->items) {
      if (!item || !item->GetData()) continue;
      const std::pair<Item, Vector3> place(item, item->Position());
      if (item->IsBeingSwallowed() || !_places.Contains(place)) {
        const int usual = enemy.HarmBy(*item->GetData()) + gain;
        harm += harm > 0 ? usual : std::max(usual, HarmByNext(enemy, *item));
      }
      places.Add(place);
    }
    _places = places;
    return harm;
  }

  void Look() {
    const Ref<TankHealthManager> enemy = TankHealthManager::Of(false);
    const int health = TankData::GetTankHealth(true)->Value();
    _isDecided = _isOneComing = false;
    if (!enemy || health <= 0 || TankData::GetEnemyTank()->TankVariable()->IsEmpty()) return Hurry(false);
    const int needed = Needed();
    if (needed <= 0) return EnemyGivesUp()->Raise();
    _isDecided = HarmInTheAir(*enemy) + HarmOnTheBelts(*enemy) >= needed;
    Hurry(_isAwaited || _isDecided);
    _isOneComing = IsOneEnough(*enemy, needed);
    if (_isOneComing && !std::exchange(_isAnnounced, true)) _onDecided();
  }

  void Hurry(bool isHurrying) {
    constexpr const char* kOwner = "Finishing shots";
    if (std::exchange(_isHurrying, isHurrying) == isHurrying) return;
    _isAnnounced = false;
    *haste = isHurrying ? _pace - 1 : 0;
    if (IsActiveAndEnabled()) _onHurry(isHurrying);  // else the battle's scene may be closing
    if (isHurrying)
      BattleEffectVariable::Get()->AddEffect(kOwner, "Conv Belt Speed Multiplier", _pace);
    else
      BattleEffectVariable::Get()->RemoveEffect(kOwner);
  }

  float _pace = 8;
  WiredEvent<> _onDecided;
  WiredEvent<bool> _onHurry;

  List<Shot> _measured;
  std::array<int, 2> _gains{};  // of the crew's latest shots
  List<std::pair<Item, Vector3>> _places;
  float _nextLook = 0;
  bool _isAwaited = false, _isHurrying = false, _isAnnounced = false, _isDecided = false, _isOneComing = false;
};

DESCRIBE(FinishingShots) {
  FIELDS(_pace, _onDecided, _onHurry);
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

int HarmWithTheRest(int harm) {
  if (harm <= 0 || harm < FinishingShots::Needed()) return harm;
  const Ref<FinishingShots> finish = SceneManager::FindFirst<FinishingShots>();
  if (!finish || !finish->IsActiveAndEnabled()) return harm;
  return std::max(harm, TankData::GetTankHealth(true)->Value() + TankData::GetTankArmor(true)->Value());
}

float PaceOfCrewsShots() { return 1 + *FinishingShots::haste; }

}  // namespace gearlock
