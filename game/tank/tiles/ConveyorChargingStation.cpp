#include "game/tank/tiles/ConveyorChargingStation.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/render/ParticleSystem.h"
#include "game/core/events/GameEvent.h"
#include "game/data/definitions/DifficultyVariable.h"
#include "game/data/registry/ChargingStationSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/session/Role.h"
#include "game/tank/belts/BeltSystemManagerSetting.h"
#include "game/tank/belts/ConveyorBeltSet.h"

namespace gearlock {

DESCRIBE(ConveyorChargingStation) { FIELDS(chargeParticle, animator, activeStationSet); }

static bool IsFull(const PipeAssembler& belt) { return belt.GetChargeValue() >= PipeAssembler::GetChargeMaxValue(); }

void ConveyorChargingStation::OnEnabled() {
  if (activeStationSet) activeStationSet->AddItem(this);
}

void ConveyorChargingStation::OnStart() {
  const bool hasWear = VariableGetter::GetDifficultyData()->ConveyorBreakDifficultyValue() > 1e-6f;
  BeltSystemManagerSetting::Instance()->convBeltIsOccasionalBreak = hasWear;
  SetActive(hasWear);
}

void ConveyorChargingStation::OnDisabled() {
  if (activeStationSet) activeStationSet->RemoveItem(this);
}

void ConveyorChargingStation::OnConveyorEnter(Ref<PipeAssembler> enteringConveyor) {
  conveyors.Add(enteringConveyor);
  if (chargeParticle) chargeParticle->SetEmissionRate(20);
  enteringConveyor->SetOnCharge(true);
  if (IsFull(*enteringConveyor)) return;
  SetRepairVisual(true);
  RaiseIfSet(RepairStartTrigger());
}

void ConveyorChargingStation::OnUpdate() {
  conveyors.Remove(nullptr);
  if (conveyors.IsEmpty()) return;
  const Ref<PipeAssembler> belt = conveyors.First();
  belt->Repair();
  if (animator) animator->SetFloat("chargeValue", belt->GetChargeValue() / PipeAssembler::GetChargeMaxValue());
  if (!IsFull(*belt)) return;
  if (isRepairing) RaiseIfSet(RepairCompletedTrigger());
  SetRepairVisual(false);
}

void ConveyorChargingStation::OnConveyorExit(Ref<PipeAssembler> exitingConveyor) {
  conveyors.Remove(exitingConveyor);
  if (exitingConveyor) {
    // A client's belt comes and charges a moment later; it hears from the host how a repair ended.
    if (!Role::IsClient() && !IsFull(*exitingConveyor)) RaiseIfSet(RepairInteruptedTrigger());
    exitingConveyor->SetOnCharge(false);
  }
  if (!conveyors.IsEmpty()) return;
  if (chargeParticle) chargeParticle->SetEmissionRate(5);
  SetRepairVisual(false);
}

void ConveyorChargingStation::SetRepairVisual(bool isOn) {
  isRepairing = isOn;
  if (animator) animator->SetBool("isRepair", isOn);
}

}  // namespace gearlock
