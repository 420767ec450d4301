#include "game/tank/devices/BeltDevice.h"

#include "engine/net/Describe.h"
#include "engine/render/ParticleSystem.h"
#include "engine/ui/Image.h"
#include "game/gameplay/items/ItemResourceView.h"
#include "game/session/Role.h"
#include "game/tank/belts/BeltSystemManagerSetting.h"
#include "game/tank/belts/PipeAssembler.h"

namespace gearlock {

namespace {

void TurnArms(const List<Ref<SceneObject>>& arms, float degrees) {
  for (const Ref<SceneObject>& arm : arms) {
    const Vector3 angles = arm->LocalEulerAngles();
    arm->SetLocalEulerAngles({angles.x, angles.y, degrees});
  }
}

}  // namespace

DESCRIBE(BeltDevice) {
  FIELDS(conveyorBelt, cooldown, fills, readyColor, cooldownColor, upgradeEffect, positiveRotationArms,
         negativeRotationArms, maxArmRotation, armRotationBasedOnFill);
  REQUIRED(conveyorBelt);
  REPLICATED(_hostShown);
  REMOTE(Rpc_Worked, Host, Everyone);
}

void BeltDevice::OnEnabled() { WhileEnabled(conveyorBelt->onItemCentered, {this, &Self::OnItemPassingBelt}); }

void BeltDevice::OnUpdate() {
  const bool wasReady = _shown.isReady;
  if (Role::IsHostOrOffline()) {
    const bool wasResting = t > 0;
    t = std::max(0.0f, t - Time::Delta());
    if (wasResting && t <= 0) OnRested();
    _shown.isResting = t > 0;
    _shown.isReady = t <= 0 && CanWork();
    _shown.fill = _shown.isReady ? 1 : Fill(t > 0 ? Clamp01(t / CurrentCooldown()) : 0);
  }
  Share(_hostShown, _shown);
  SetFill(_shown.fill);
  if (_shown.isReady != wasReady) ShowReady(_shown.isReady);
}

void BeltDevice::SetFill(float fill) {
  for (const Ref<Image>& gauge : fills) {
    gauge->SetColor(_shown.isResting ? cooldownColor : readyColor);
    gauge->SetFillAmount(fill);
  }
  const float degrees = armRotationBasedOnFill.Evaluate(fill) * maxArmRotation;
  TurnArms(positiveRotationArms, degrees);
  TurnArms(negativeRotationArms, -degrees);
}

void BeltDevice::OnItemPassingBelt(Ref<ItemResourceView> itemPassing) {
  if (t > 0 || !CanWork() || !Process(itemPassing)) return;
  t = CurrentCooldown();
  Rpc_Worked();
}

void BeltDevice::Rpc_Worked() {
  REMOTE_CALL(Rpc_Worked);
  if (upgradeEffect) {
    upgradeEffect->SetActive(true);
    upgradeEffect->Play();
  }
  ShowWork();
}

Ref<ItemResourceView> BeltDevice::MakeItem(Ref<ItemResourceData> kind, const Vector3& position) {
  const Ref<ItemResourceView> item = ItemResourceView::FetchPooledResourceItem(kind);
  item->SetPosition(position);
  item->Spawn();
  return item;
}

void BeltDevice::WearBelt() const {
  if (BeltSystemManagerSetting::Instance()->convBeltIsOccasionalBreak) conveyorBelt->ForceWarningBreak();
}

}  // namespace gearlock
