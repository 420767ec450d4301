/*
 * Mirrors a belt lying on a floor tile in a hologram box elsewhere. Once enabled, a station draws
 * a free box a frame later; from then on a belt's arrival, departure or change of break state goes
 * out to the box, and a pass through the box comes back to the belts. The link is held on both
 * sides, by station and box, so both ends must change together. A manager can also deal out new
 * links at random.
 */
#include "game/tank/tiles/ConveyorScanStation.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/util/RandomItem.h"
#include "game/tank/belts/PipeAssembler.h"
#include "game/tank/tiles/ConveyorHologramResultBox.h"
#include "game/tank/tiles/HologramScanStationSet.h"

namespace gearlock {

DESCRIBE(ConveyorScanStation) {
  FIELDS(animator, runtimeSetActive, resultBoxSet);
  REQUIRED(animator, runtimeSetActive, resultBoxSet);
  OPERATIONS(Pairing, PairWith, ReleasePair, ThrowActiveConveyor);
}

void ConveyorScanStation::OnEnabled() {
  runtimeSetActive->Add(this);
  Pairing();
}

void ConveyorScanStation::OnDisabled() { runtimeSetActive->Remove(this); }

void ConveyorScanStation::Pairing() { StartRoutine(PairSoon()); }

Routine ConveyorScanStation::PairSoon() {
  co_await NextFrame();
  if (const auto box = resultBoxSet->GetRandomUnpairedStation()) PairWith(box);
  WelcomeRestingBelts();
}

void ConveyorScanStation::PairWith(Ref<ConveyorHologramResultBox> box) {
  // Lets go of the old box only if that box still points back here. When another station has
  // already taken it, clearing its link would undo that newer pairing, so only the local pointer
  // is replaced.
  if (pairedResultBox && pairedResultBox->PairedScanStation == this) ReleasePair();
  pairedResultBox = box;
  box->PairedScanStation = this;
  if (conveyors.IsEmpty())
    box->DeactivateBox();
  else
    box->ActivateBox(conveyors.First());
}

void ConveyorScanStation::ReleasePair() {
  if (const auto box = std::exchange(pairedResultBox, {})) box->PairedScanStation = nullptr;
}

void ConveyorScanStation::OnConveyorEnter(Ref<PipeAssembler> enteringConveyor) {
  conveyors.Add(enteringConveyor);
  animator->SetBool("isRepair", true);
  // The count includes the belt just added, so only the first arrival lights the box; a second
  // makes it 2 and leaves the hologram alone.
  if (pairedResultBox && conveyors.Count() == 1) {
    RaiseIfSet(HologramSpawnEvent());
    pairedResultBox->ActivateBox(enteringConveyor);
  }
  enteringConveyor->OnBreakStateChanged += {this, &Self::CopyConveyorStateToResult};
}

void ConveyorScanStation::OnConveyorExit(Ref<PipeAssembler> exitingConveyor) {
  // A repeated exit ends here, which lets ThrowActiveConveyor report one even if the belt has
  // already done so.
  if (!conveyors.Remove(exitingConveyor)) return;
  if (exitingConveyor) exitingConveyor->OnBreakStateChanged -= {this, &Self::CopyConveyorStateToResult};
  if (!conveyors.IsEmpty() || IsBeingDestroyed()) return;
  animator->SetBool("isRepair", false);
  if (pairedResultBox) pairedResultBox->DeactivateBox();
}

void ConveyorScanStation::CopyConveyorStateToResult() {
  if (pairedResultBox) pairedResultBox->UpdateConveyorState(conveyors.IsEmpty() ? nullptr : conveyors.First());
}

void ConveyorScanStation::OnResultBoxPassed() {
  // Walks a copy, because a belt that leaves the tile during its call changes conveyors.
  for (const Ref<PipeAssembler>& belt : List(conveyors))
    if (belt) belt->SimulateItemPassingConveyor();
}

void ConveyorScanStation::ThrowActiveConveyor() {
  if (conveyors.IsEmpty()) return;
  const Ref<PipeAssembler> belt = conveyors.First();
  belt->GetReflected();
  OnConveyorExit(belt);
}

DESCRIBE(TankHologramManager) {
  FIELDS(hologramScanStationSet, hologramResultBoxSet);
  REQUIRED(hologramScanStationSet, hologramResultBoxSet);
  OPERATIONS(InitializePairing);
}

void TankHologramManager::InitializePairing() {
  auto stations = hologramScanStationSet->GetArray();
  auto boxes = hologramResultBoxSet->GetArray();
  // Each round uses up one box and one station from local copies: 3 stations and 2 boxes give 2
  // pairs, and the registered sets stay whole.
  while (!stations.IsEmpty() && !boxes.IsEmpty()) {
    const auto box = RandomItem(boxes);
    const auto station = RandomItem(stations);
    station->PairWith(box);
    boxes.Remove(box);
    stations.Remove(station);
  }
}

}  // namespace gearlock
