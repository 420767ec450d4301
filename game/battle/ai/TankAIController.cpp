/*
 * Prepares, starts and stops the AI of one battle tank, and notes about once a second how much
 * trouble the players are in. PrepareAI comes first: it builds a new model and, unless a constant
 * AI is set, a state controller that works on it. OpenFire then starts either the routine of
 * constant shots or the state controller, and StopAI ends both. The speed methods pass their calls
 * on to the model.
 */
#include "game/battle/ai/TankAIController.h"

#include "game/battle/ai/TankAIStateController.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/battle/status/BattleStateVariable.h"
#include "game/data/definitions/TankClass.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/EnemySet.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/TankBattleVariable.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/session/Role.h"
#include "game/stage/hazards/DebuffHazardManager.h"
#include "game/tank/belts/ConveyorBeltSet.h"

namespace gearlock {

DESCRIBE(TankAIController) {
  FIELDS(_isEnemy);
  OPERATIONS(PrepareAI, StartAI, StopAI, SetSpeed, ResetSpeed, ClearSpeedEffector, ChangeTarget);
}

namespace {

float ProjectileThreat() {
  float threat = 0;
  for (const Ref<TankProjectileMidAirView>& shot : VariableGetter::GetOnAirProjectiles()->projectiles()) {
    if (!shot->isFromEnemy) continue;
    // A shot with durability 10 and speed 2 counts 10 * 0.6 = 6; once its offset is beyond 0.5,
    // speed no longer matters and it counts 5.
    const float weight = shot->xOffsetPosition > 0.5f ? 0.5f : shot->data->CurrentSpeed() * 0.3f;
    threat += static_cast<float>(shot->data->CurrentDurability()) * weight;
  }
  return threat;
}

/// Several kinds of trouble at once are worse than their sum.
float ThreatIntensity() {
  const int brokenBelts = VariableGetter::GetAllConveyorBeltSet()->GetAllBrokenConveyorOrWarning().Count();
  const int boarders = GlobalConstant::instance()->activeEnemySet->items.Count();
  List<float> troubles{static_cast<float>(brokenBelts) * 2.3f, ProjectileThreat(), static_cast<float>(boarders) * 3};
  for (const Ref<DebuffHazardManager>& hazard : *DebuffHazardManager::ActiveDebuffManager)
    if (hazard) troubles.Add(hazard->GetCurrentThreatLevel());
  // Kinds that are practically zero must go, or they would count as additional troubles below.
  troubles.RemoveWhere([](float level) { return level <= 0.0001f; });

  // Each kind after the first adds 6. Two broken belts (4.6) and one boarder (3) give 6 + 7.6 =
  // 13.6; the max keeps an empty list at 0.
  float intensity = static_cast<float>(std::max(troubles.Count() - 1, 0)) * 6;
  for (const float level : troubles) intensity += level;
  return intensity;
}

}  // namespace

void TankAIController::PrepareAI() {
  // Comes before the state controller is dropped, since that one still has to be cleared, and
  // before the model is replaced, which a running routine uses.
  StopAI();
  _stateController = nullptr;
  _aiTimer = _lastNotedTimer = 0;
  _prevStateIndex = -1;
  _intensityGraph.Clear();
  _model = Make<TankAIModel>(_isEnemy);
  // From here on the state controller stays null, so a constant AI gets neither starting health
  // nor a section's AI.
  if (_constantAi || !_model->HasTank()) return;

  SetStartingHealth();
  const TankData& slot = _model->Slot();
  // An AI that was already chosen wins. Otherwise the section's value is lowered by one: 1 becomes
  // index 0, while 0 becomes -1, for which the model takes the default AI.
  _model->UsingSectionAI(slot.IsAIAlreadySet() ? slot.GetSelectedAIIdx()
                                               : VariableGetter::GetCurrentSectionID()->Value() - 1);
  if (_model->HasAI())
    _stateController = Make<TankAIStateController>(_model, this, Callback<void()>(this, &Self::OnStateChanged));
}

void TankAIController::SetStartingHealth() const {
  int health = 0;
  if (const Ref<TankClass> size = _model->Slot().TankClass()) {
    const BattleStateVariable& encounter = *BattleStateVariable::Get();
    const int base = size->GetInitialHealth(VariableGetter::GetCurrentSectionID()->Value(), encounter.IsFightingHard(),
                                            encounter.IsFightingBoss());
    const auto factor = static_cast<float>(BattleEffectVariable::Get()->GetValueProduct("Enemy Max Health Multiplier"));
    // Rounded up to a multiple of 5: 101 * 1.2 = 121.2 becomes 121, then 125. Rounding to a whole
    // number first keeps a tiny float excess over 120 from making it 125.
    health = CeilToInt(RoundToInt(static_cast<float>(base) * factor) / 5.0) * 5;
  }
  TankData::GetTankMaxHealth(true)->SetValue(health);
  TankData::GetTankHealth(true)->SetValue(health);
}

void TankAIController::StartAI() {
  if (!Role::IsConnected() && !TutorialExtension::GetPlayingTutorial().empty()) return;
  OpenFire();
}

void TankAIController::OpenFire() {
  if (_constantAi && _model)
    StartRoutine(IEConstantShot(*_constantAi));
  else if (_stateController && _model->HasAI())
    _stateController->StartAI();
}

// Takes the volley by value, so the routine keeps its own list if the constant AI is replaced
// meanwhile.
Routine TankAIController::IEConstantShot(TankAIConstant volley) {
  if (volley.ShotProjectile.IsEmpty()) co_return;
  for (int shot = 0;; ++shot) {
    co_await Seconds(volley.Periodic);
    // With three projectiles, shot 4 fires the one at index 1, and at the top since 4 is even.
    _model->Shoot(volley.ShotProjectile[shot % volley.ShotProjectile.Count()], shot % 2 == 0);
  }
}

void TankAIController::StopAI() {
  if (_stateController) _stateController->Clear();
  StopAllRoutines();
}

void TankAIController::OnStateChanged() {
  // Compares the old index with the new one while storing the new. The starting -1 makes the first
  // state count as a change: entering state 2 three times gives loop counts 0, 1, 2.
  const bool isSameState = std::exchange(_prevStateIndex, _model->CurrentStateIndex()) == _model->CurrentStateIndex();
  _model->currentStateLoopCount = isSameState ? _model->currentStateLoopCount + 1 : 0;
}

void TankAIController::OnUpdate() {
  if (!_model) return;
  _aiTimer += Time::Delta();
  if (_aiTimer - _lastNotedTimer < 1) return;
  // Time beyond the second is not carried over: frames of 0.4 seconds give samples at 1.2 and 2.4.
  _lastNotedTimer = _aiTimer;
  _intensityGraph.AddKey(_aiTimer, ThreatIntensity());
}

void TankAIController::AddSpeedEffector(Effector effector) {
  if (_model) _model->ShootSpeedEffector().AddEffector(effector);
}

void TankAIController::RemoveSpeedEffector(Effector effector) {
  if (_model) _model->ShootSpeedEffector().RemoveEffector(effector);
}

void TankAIController::RemoveAllSpeedEffector(Effector effector) {
  if (_model) _model->ShootSpeedEffector().RemoveAllEffector(effector);
}

void TankAIController::ClearSpeedEffector() {
  if (_model) _model->ShootSpeedEffector().ClearEffector();
}

void TankAIController::SetSpeed(float newSpeed) {
  if (_model) _model->SetSpeed(newSpeed);
}

void TankAIController::ResetSpeed() {
  if (_model) _model->ShootSpeedEffector().OnEffectorChange();
}

}  // namespace gearlock
