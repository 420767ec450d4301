#include "game/tank/cannon/TankCannonReactiveIntakeManager.h"

#include "engine/physics/Physics.h"
#include "engine/render/MeshRenderer.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/stage/StageDataVariable.h"
#include "game/tank/belts/ConveyorBeltSet.h"
#include "game/tank/belts/PipeStateChanger.h"
#include "game/tank/tiles/ConveyorHologramResultBox.h"

namespace gearlock {

DESCRIBE(TankCannonReactiveIntakeManager) {
  FIELDS(baseStateChanger, intakeDirections, light, lightColor);
  OPERATIONS(UpdateIntakeDirection);
}

namespace {

constexpr int kFramesOfLooking = 4;

}  // namespace

void TankCannonReactiveIntakeManager::OnEnabled() {
  StageDataVariable::Get()->RegisteOnStageChange({this, &Self::OnStageChange});
  GlobalConstant::instance()->conveyorBeltSetStaticGrounded->SetOnValueChange({this, &Self::UpdateIntakeDirection});
  VariableGetter::GetConveyorBeltSetOnHeld()->SetOnValueChange({this, &Self::UpdateAbsoberIndicator});
  if (light) light->OwnValues().SetColor("_Color", lightColor);
  isDirty = true;
  nonCheckingCounter = 0;
}

void TankCannonReactiveIntakeManager::OnDisabled() {
  StageDataVariable::Get()->UnregisterOnStageChange({this, &Self::OnStageChange});
  GlobalConstant::instance()->conveyorBeltSetStaticGrounded->UnsetOnValueChange({this, &Self::UpdateIntakeDirection});
  VariableGetter::GetConveyorBeltSetOnHeld()->UnsetOnValueChange({this, &Self::UpdateAbsoberIndicator});
}

void TankCannonReactiveIntakeManager::OnLateUpdate() {
  if (nonCheckingCounter == kFramesOfLooking) return;
  ++nonCheckingCounter;
  if (!isDirty) return;
  OpenEntrances();
  MakeIndicators();
  if (baseStateChanger) baseStateChanger->SetRotationState({.inwardDirections = validDirections});
  isDirty = false;
}

bool TankCannonReactiveIntakeManager::IsOpen(const Ref<ConnectibleDirection>& side) const {
  const Vector2Int cell = ItemGridPositionManager::GetIntGridPositionAt(Position()) + side->CellStep();
  if (!ItemGridPositionManager::IsPosColliding(cell)) return true;
  return Physics::OverlapBox(ItemGridPositionManager::GetWorldPositionByGrid(cell), Vector3::One())
      .Any([&](const Ref<Collider>& there) {
        const Ref<ConnectibleObject> piece = there->Find<ConnectibleObject>();
        return (piece && piece->IsStaticConveyor() && piece->IsCompatibleGiving(side)) ||
               there->Find<ConveyorHologramResultBox>();
      });
}

void TankCannonReactiveIntakeManager::OpenEntrances() {
  validDirections.Clear();
  for (const TankCannonIntakeDirectionData& entrance : intakeDirections) {
    const bool isOpen = IsOpen(entrance.direction);
    if (isOpen) validDirections.Add(entrance.direction);
    if (entrance.scrollTexture) entrance.scrollTexture->SetActive(isOpen);
    if (entrance.connectible) entrance.connectible->SetActive(isOpen);
  }
}

void TankCannonReactiveIntakeManager::MakeIndicators() {
  for (const Ref<SceneObject>& indicator : std::exchange(_absorberIndicator, {})) Destroy(indicator);
  for (const Ref<ConnectibleDirection>& side : validDirections) {
    const float angle = std::atan2(side->vectorDirection.z, side->vectorDirection.x) * RadiansToDegrees;
    _absorberIndicator.Add(Copy(IndicatorTemplate(), {.parent = &GetObject(),
                                                      .position = Position(),
                                                      .rotation = Quaternion::Euler(0, 180 - angle, 0),
                                                      .active = false}));
  }
}

void TankCannonReactiveIntakeManager::UpdateAbsoberIndicator() {
  const bool isBeltCarried = !VariableGetter::GetConveyorBeltSetOnHeld()->Items().IsEmpty();
  for (const Ref<SceneObject>& indicator : _absorberIndicator) indicator->SetActive(isBeltCarried);
}

}  // namespace gearlock
