#include "game/worldmap/view/WorldEnterController.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/tween/Ease.h"
#include "engine/tween/Tween.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/GameObjectVariable.h"
#include "game/presentation/widgets/UIPauseBlocker.h"
#include "game/worldmap/model/WorldMapExtension.h"

namespace gearlock {

DESCRIBE(WorldEnterController) {
  FIELDS(_rig, _tankParent, _animationCamera, _animationDuration, _cameraMoveBackDuration, _finishedEventTrigger);
  REQUIRED(_rig, _tankParent, _animationCamera);
  OPERATIONS(StartAnimation);
}

Routine WorldEnterController::Animate() {
  const Ref<SceneObject> tank = WorldMapExtension::GetWorldTankVariable()->Value();
  const Ref<SceneObject> originalParent = tank->Parent();
  const Ref<Camera> mapCamera = Camera::Main();
  const Ref<UIPauseBlocker> blocker = GetObject().Add<UIPauseBlocker>();

  _rig->SetPosition(tank->Position());
  _rig->SetActive(true);
  tank->SetParent(_tankParent);
  tank->SetLocalPosition({});
  mapCamera->SetEnabled(false);
  WorldMapExtension::GetWorldEnterStartTrigger()->Raise();
  co_await Seconds(_animationDuration);

  tank->SetParent(originalParent);
  _rig->Find<Animator>()->SetEnabled(false);
  Tween::Position(_animationCamera, mapCamera->Position(), _cameraMoveBackDuration).SetEase(Ease::Linear);
  Tween::OrthographicSize(_animationCamera, mapCamera->GetOrthographicSize(), _cameraMoveBackDuration)
      .SetEase(Ease::Linear);
  Destroy(Ref<Component>(blocker));
  RaiseIfSet(_finishedEventTrigger);
  WorldMapExtension::GetWorldEnterEndTrigger()->Raise();
  co_await Seconds(_cameraMoveBackDuration);

  _rig->SetActive(false);
  mapCamera->SetEnabled(true);
}

}  // namespace gearlock
