/*
 * Keeps one tank's place in its AI, and reads or raises the shared data and events of its side.
 * UsingSectionAI gives the tank its AI, after which the state and pattern indices select what is
 * current. Wind-up and recovery times depend on the loop count, which the controller updates at
 * each state change. The shooting speed follows the effectors through a callback set in the
 * constructor.
 */
#include "game/battle/ai/TankAIModel.h"

#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/TankData.h"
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
  // Stays in use when the section is negative or has no entry, or the entry has no AI; each case
  // is logged.
  Ref<TankAIVar> ai = TankAIVar::Default();
  if (!entry || section < 0)
    Logger::LogError(fmt::format("Seaching AI Section {}", section));
  else if (!entry->AIVariable())
    Logger::LogError(fmt::format("Tank {} section {} doesn't have AI variable", tank.GetID(), section));
  else
    ai = entry->AIVariable();

  // Cleared before the new ones are raised, so that modifiers of an earlier AI do not remain. This
  // happens even without an entry.
  VariableGetter::GetEnemyClearModifierTrigger()->Raise();
  if (entry)
    for (const std::string& modifier : entry->UsedMODs()) VariableGetter::GetEnemySetModifierTrigger()->Raise(modifier);
  Slot().SetAI(ai);
  // Has to follow SetAI, as it duplicates the AI that is current by then.
  Slot().DuplicateCurrentAI();
}

void TankAIModel::Shoot(Ref<ItemResourceData> projectile, bool isTop) const {
  const auto shot = Make<ItemResourceInstanceData>(projectile);
  shot->SetInitialAirShotDirection(isTop ? 0 : 1);
  if (_isEnemy) TankData::GetTankIsAimUp(true)->SetValue(isTop);  // the players' aim is their own switch's
  (_isEnemy ? VariableGetter::GetEventEnemyShoot() : VariableGetter::GetEventAllyShoot())->Raise(shot);
}

// States.

bool TankAIModel::CheckNextStateRequirement() const {
  const Ref<TankAIState> next = GetNextState();
  const int most = TankData::GetTankMaxHealth(_isEnemy)->Value();
  // Also keeps the division below from dividing by zero.
  if (!next || most <= 0) return false;
  // In percent, and the threshold itself counts: with a threshold of 50, health 50 of 100 lets the
  // next state in and 51 does not. The casts prevent an integer division.
  return next->EnteringHealthThershold() >= static_cast<float>(Health()->Value()) / static_cast<float>(most) * 100;
}

bool TankAIModel::IsCurrenttAutoContinue() const {
  return GetCurrentState() && GetNextState() && GetCurrentState()->IsAutoContinue;
}

bool TankAIModel::MoveToStateIndex(int index) {
  const Ref<TankAIState> state = AIData()->GetState(index);
  // A missing state leaves the index as it was, so the tank remains in its current state.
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
  // Covers three cases: no current state, an index past the last pattern, and an entry without a
  // pattern. The entry is a copy, so the state itself keeps its gap.
  if (!entry.pattern) entry.pattern = VariableGetter::GetTankAIDefaultPattern();
  return entry;
}

bool TankAIModel::IsMoveToNextPatternValid() const {
  // With three patterns, index 1 can move on and index 2 cannot.
  return GetCurrentState() && _currentPatternIndex + 1 < GetCurrentState()->OrderedAIPatterns.Count();
}

float TankAIModel::GetCurrentPatternWindUpTime() const {
  const TankAIPattern& pattern = *GetCurrentPattern();
  // The loop count is 0 on the first run of a state and grows while the same state repeats.
  return pattern.TotalWindUpTime() + pattern.GetBonusWindupPerLoop(currentStateLoopCount);
}

float TankAIModel::GetCurrentPatternRecoveryTime() const {
  const TankAIPattern& pattern = *GetCurrentPattern();
  return pattern.TotalRecoveryTime() + pattern.GetBonusRecoveryPerLoop(currentStateLoopCount);
}

void TankAIModel::UpdateSpeedBasedOnEffector(const PairEffectorManager::Effectors& applied) {
  // Starts from 1 each time and not from the present speed, so effects do not pile up over
  // repeated changes, and a removed effector leaves no trace.
  _shootSpeed = ApplyEffectors(1, applied);
  Logger::Log(fmt::format("current AI speed{}", _shootSpeed));
}

}  // namespace gearlock
