#include "game/tank/tiles/ConveyorHologramResultBox.h"

#include "engine/net/Describe.h"
#include "engine/tween/Tween.h"
#include "game/session/Role.h"
#include "game/tank/belts/PipeAssembler.h"
#include "game/tank/tiles/ConveyorScanStation.h"
#include "game/tank/tiles/HologramScanStationSet.h"

namespace gearlock {

DESCRIBE(ConveyorHologramResultBox) {
  FIELDS(connectibles, animationDuration, baseForm, runtimeSetActive);
  REQUIRED(baseForm, runtimeSetActive);
  OPERATIONS(DeactivateBox, SetDeActivateBox);
  REPLICATED_WITH_NOTICE(dir, OnHostChose);
}

void ConveyorHologramResultBox::OnWake() {
  for (const Ref<PipeAssembler>& belt : GetObject().FindAllBelow<PipeAssembler>(true))
    belt->OnItemPassingConveyorAction += {this, &Self::OnHologramPassed};
}

void ConveyorHologramResultBox::OnEnabled() { runtimeSetActive->Add(this); }

void ConveyorHologramResultBox::OnDisabled() { runtimeSetActive->Remove(this); }

void ConveyorHologramResultBox::OnHologramPassed() {
  if (PairedScanStation) PairedScanStation->OnResultBoxPassed();
}

void ConveyorHologramResultBox::ActivateBox(Ref<PipeAssembler> belt) {
  if (Role::IsClient()) return;
  Show(connectibles.FindIndex([&](const Ref<ConnectibleObject>& variant) {
    return variant->connectibleState.IsEqual(belt->CompConnectible()->connectibleState);
  }));
  UpdateConveyorState(belt);
}

void ConveyorHologramResultBox::DeactivateBox() {
  if (Role::IsHostOrOffline()) SetDeActivateBox();
}

void ConveyorHologramResultBox::SetDeActivateBox() { Show(-1); }

void ConveyorHologramResultBox::OnSpawned() { Show(HasStateAuthority() ? _shown : dir.Get()); }

void ConveyorHologramResultBox::OnHostChose() {
  if (!HasStateAuthority()) Show(dir);
}

void ConveyorHologramResultBox::Show(int variant) {
  if (variant < 0 || variant >= connectibles.Count()) variant = -1;
  if (HasStateAuthority()) dir = variant;
  if (std::exchange(_shown, variant) == variant) return;
  for (int i = 0; i < connectibles.Count(); ++i) connectibles[i]->SetActive(i == variant);

  Tween::KillAllOf(baseForm);
  Tween::LocalPositionY(baseForm, variant < 0 ? 0 : -1.1f, animationDuration).SetEase(Ease::OutCirc);
  if (variant < 0) return;
  const Ref<SceneObject> look = connectibles[variant]->GetObject().Child(0);
  Tween::LocalPosition(look, {}, animationDuration).SetFrom(Vector3::Down()).SetEase(Ease::OutCirc);
  Tween::Scale(look, 1, animationDuration).SetFrom(Vector3::One() * 0.8f).SetEase(Ease::OutCirc);
}

Ref<PipeAssembler> ConveyorHologramResultBox::Hologram() const {
  return _shown < 0 ? nullptr : connectibles[_shown]->Find<PipeAssembler>();
}

void ConveyorHologramResultBox::UpdateConveyorState(Ref<PipeAssembler> source) {
  if (Role::IsHostOrOffline() && Hologram()) Hologram()->CopyBreakStateFrom(source);
}

}  // namespace gearlock
