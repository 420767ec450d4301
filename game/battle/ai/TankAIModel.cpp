#include "game/battle/ai/TankAIModel.h"

#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/battle/status/BattleStateVariable.h"
#include "game/battle/strip/FinishingShots.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/DifficultyScaleSettingVariable.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/TankBattleVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"

namespace gearlock {

namespace {

ASSET(GameEventAnimParam, EnemyAnimationRequest, "EventTrigger/Trigger_BattleTank_Enemy_Animation_Request");
ASSET(GameEventAnimParam, AllyAnimationRequest, "EventTrigger/Trigger_BattleTank_Ally_Animation_Request");

}  // namespace

TankAIModel::TankAIModel(bool isEnemy) : _isEnemy(isEnemy) {
  _shootSpeedEffector.SetOnEffectorChange({this, &TankAIModel::UpdateSpeedBasedOnEffector});
}

TankData& TankAIModel::Slot() const { return *(_isEnemy ? TankData::GetEnemyTank() : TankData::GetAllyTank()); }
bool TankAIModel::HasTank() const { return static_cast<bool>(Slot().TankVariable()); }
Ref<TankAIVar> TankAIModel::AIData() const { return Slot().UsedAI(); }
Ref<IntVariable> TankAIModel::Health() const { return TankData::GetTankHealth(_isEnemy); }

Ref<GameEventAnimParam> TankAIModel::AnimationRequest() const {
  return _isEnemy ? EnemyAnimationRequest() : AllyAnimationRequest();
}

void TankAIModel::UsingSectionAI(int section) {
  const TankVariable& tank = *Slot().TankVariable();
  const std::optional<TankAI> entry = tank.GetTankAIClosestToTargetDifficulty(section);
  Ref<TankAIVar> ai = TankAIVar::Default();
  if (!entry || section < 0)
    Logger::LogError(fmt::format("Seaching AI Section {}", section));
  else if (!entry->AIVariable())
    Logger::LogError(fmt::format("Tank {} section {} doesn't have AI variable", tank.GetID(), section));
  else
    ai = entry->AIVariable();

  VariableGetter::GetEnemyClearModifierTrigger()->Raise();
  if (entry)
    for (const std::string& modifier : entry->UsedMODs()) VariableGetter::GetEnemySetModifierTrigger()->Raise(modifier);
  _sectionSpeed = 1 + (entry ? ai->SpeedPerSection * static_cast<float>(entry->Section()) : 0);
  const DifficultyScaleSettingVariable& scale = *DifficultyScaleSettingVariable::GetDefaultDifficultyScaleSetting();
  _sectionSpeed *= scale.MissionSpeedFactor();
  const BattleStateVariable& encounter = *BattleStateVariable::Get();
  if (encounter.IsFightingHard() && !encounter.IsFightingBoss()) _sectionSpeed *= scale.HardAiMultiplier();
  Slot().SetAI(ai);
  Slot().DuplicateCurrentAI();
}

void TankAIModel::Load(Ref<ItemResourceData> projectile, bool isTop) {
  _loaded = projectile;
  _isAimingTop = isTop;
  if (_isEnemy) TankData::GetTankIsAimUp(true)->SetValue(isTop);  // the players' aim is their own switch's
}

bool TankAIModel::IsAboutToBeHit() const {
  constexpr float kPointBlank = 0.75f;  // the share of the way that lies behind it
  const float middle = TankProjectileMidAirView::Area().Center().y;
  return _loaded && VariableGetter::GetOnAirProjectiles()->projectiles().Any([&](const auto& shot) {
    return shot && !shot->IsDead() && shot->isFromEnemy != _isEnemy && !shot->data->GetIsInfoHidden() &&
           shot->Progress() > kPointBlank && (shot->GetObject().LocalPosition().y > middle) == _isAimingTop;
  });
}

void TankAIModel::Shoot(Ref<ItemResourceData> projectile, bool isTop) {
  Load(projectile, isTop);
  Unload();
  if (_isEnemy && IsLastShotComing()) return;  // the players have been promised that it wins
  const auto shot = Make<ItemResourceInstanceData>(projectile);
  shot->SetInitialAirShotDirection(isTop ? 0 : 1);
  (_isEnemy ? VariableGetter::GetEventEnemyShoot() : VariableGetter::GetEventAllyShoot())->Raise(shot);
}

// States.

bool TankAIModel::IsHealthDownTo(const TankAIState& state) const {
  const int most = TankData::GetTankMaxHealth(_isEnemy)->Value();
  return most > 0 &&
         state.EnteringHealthThershold() >= static_cast<float>(Health()->Value()) / static_cast<float>(most) * 100;
}

bool TankAIModel::CheckNextStateRequirement() const { return GetNextState() && IsHealthDownTo(*GetNextState()); }

bool TankAIModel::IsCurrenttAutoContinue() const {
  return GetCurrentState() && GetNextState() && GetCurrentState()->IsAutoContinue;
}

Ref<TankAIState> TankAIModel::GetStateAfterPattern() const {
  const bool isOver = !IsMoveToNextPatternValid() && IsCurrenttAutoContinue();
  if (!isOver && !CheckNextStateRequirement()) return {};
  int index = _currentStateIndex + 1;
  const auto isSkipped = [&] {
    const Ref<TankAIState> next = AIData()->GetState(index + 1);
    return next && next->IsInterupting && IsHealthDownTo(*next);
  };
  while (isSkipped()) ++index;
  return AIData()->GetState(index);
}

bool TankAIModel::MoveToStateIndex(int index) {
  const Ref<TankAIState> state = AIData()->GetState(index);
  if (!state) return false;
  _currentStateIndex = index;
  if (AIData()->TraceStack) Logger::Log(fmt::format("[TANK AI] Change to {} state", state->Name()));
  return true;
}

// Patterns.

TankAIPaternData TankAIModel::GetCurrentPatternData() const {
  const Ref<TankAIState> state = GetCurrentState();
  const bool isInState = state && _currentPatternIndex < state->OrderedAIPatterns.Count();
  TankAIPaternData entry = isInState ? state->OrderedAIPatterns[_currentPatternIndex] : TankAIPaternData();
  if (!entry.pattern) entry.pattern = VariableGetter::GetTankAIDefaultPattern();
  return entry;
}

bool TankAIModel::IsMoveToNextPatternValid() const {
  return GetCurrentState() && _currentPatternIndex + 1 < GetCurrentState()->OrderedAIPatterns.Count();
}

float TankAIModel::GetCurrentPatternWindUpTime() const {
  const TankAIPattern& pattern = *GetCurrentPattern();
  return pattern.TotalWindUpTime() + pattern.GetBonusWindupPerLoop(currentStateLoopCount);
}

float TankAIModel::GetCurrentPatternRecoveryTime() const {
  const TankAIPattern& pattern = *GetCurrentPattern();
  return pattern.TotalRecoveryTime() + pattern.GetBonusRecoveryPerLoop(currentStateLoopCount);
}

void TankAIModel::UpdateSpeedBasedOnEffector(const PairEffectorManager::Effectors& applied) {
  _shootSpeed = ApplyEffectors(1, applied);
  Logger::Log(fmt::format("current AI speed{}", _shootSpeed));
}

}  // namespace gearlock
