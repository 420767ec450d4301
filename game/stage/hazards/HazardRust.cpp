#include "game/stage/hazards/HazardRust.h"

#include "engine/object/Describe.h"
#include "engine/render/MeshRenderer.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/TankEnvironmentSet.h"
#include "game/gameplay/grab/ChannelableComponent.h"
#include "game/session/Role.h"
#include "game/stage/StageEffect.h"
#include "game/tank/environment/TankEnvironmentObject.h"

namespace gearlock {

DESCRIBE(HazardRust) {
  REQUIRES(ChannelableComponent);
  FIELDS(_debuffID, effectOnExtinguished, rustMaterialOnObject, _onFixingFinished, repairTime, _soundFixingGO);
  REQUIRED(rustMaterialOnObject);
  OPERATIONS(Extenguish, OnPlayerEnterFixArea, OnPlayerLeaveFixArea);
}

void HazardRust::OnWake() {
  channelable = Find<ChannelableComponent>();
  channelable->onChanelling = {this, &Self::OnFixed};
}

/// A client is told only where the rust is.
void HazardRust::OnStart() {
  if (!Role::IsClient()) return;
  if (const auto fitting = GlobalConstant::instance()->tankEnvironmentSet->GetNearestObject(Position()))
    AttachToEnvironmentObject(fitting);
}

void HazardRust::AttachToEnvironmentObject(Ref<TankEnvironmentObject> fitting) {
  attachedObject = fitting;
  SetPosition(fitting->Position());
  SetCoat(true);
}

void HazardRust::SetCoat(bool isOn) {
  for (const Ref<MeshRenderer>& body : attachedObject->GetObject().FindAllBelow<MeshRenderer>()) {
    List<Ref<Material>> materials = body->SharedMaterials();
    if (isOn)
      materials.Add(rustMaterialOnObject);
    else
      materials.Remove(rustMaterialOnObject);
    body->SetSharedMaterials(materials);
  }
}

void HazardRust::OnPlayerEnterFixArea(Ref<SceneObject> player) { channelable->ShowHint(player, _debuffID); }

void HazardRust::OnPlayerLeaveFixArea(Ref<SceneObject> player) { channelable->HideHint(player); }

void HazardRust::OnFixed(Callback<void()> onFixFinished) {
  if (!channelable->Advance(repairTime)) return;
  onFixFinished();
  Extenguish();
}

void HazardRust::OnLateUpdate() {
  if (_soundFixingGO) _soundFixingGO->SetActive(channelable->IsBeingWorkedOn());
}

void HazardRust::Extenguish() {
  if (Role::IsClient() || !std::exchange(isRustActive, false)) return;
  RaiseIfSet(_onFixingFinished);
  onExtinguished();
  Destroy(&GetObject());
}

void HazardRust::OnDisabled() {
  if (attachedObject) SetCoat(false);
  PlayOnStage(effectOnExtinguished, Position());
}

}  // namespace gearlock
