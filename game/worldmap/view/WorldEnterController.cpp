#include "game/worldmap/view/WorldEnterController.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/scene/Activity.h"
#include "engine/tween/Ease.h"
#include "engine/tween/Tween.h"
#include "game/battle/view/TankView.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/GameObjectVariable.h"
#include "game/presentation/widgets/UIPauseBlocker.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/worldmap/model/WorldMapExtension.h"
#include "game/worldmap/view/WorldMapController.h"

namespace gearlock {

DESCRIBE(WorldEnterController) {
  FIELDS(_rig, _tankParent, _animationCamera, _animationDuration, _cameraMoveBackDuration, _finishedEventTrigger);
  REQUIRED(_rig, _tankParent, _animationCamera);
  OPERATIONS(StartAnimation);
}

void WorldEnterController::StartAnimation() {
  const Ref<WorldMapController> map = WorldMapController::Instance;
  if (!map || !map->HasMissedStart()) StartRoutine(Animate());
}

/// On a slow guest's device the host's first battle may cut it off.
Routine WorldEnterController::Animate() {
  const Ref<SceneObject> tank = WorldMapExtension::GetWorldTankVariable()->Value();
  const Ref<Camera> mapCamera = Camera::Main();
  Activity view(*this), ride(*this);

  _rig->SetPosition(tank->Position());
  view.Switch(mapCamera, &Camera::SetEnabled, false);
  view.Switch(_rig, &SceneObject::SetActive, true);
  ride.Switch(UIPauseBlocker::Of(GetObject()), &UIPauseBlocker::SetEnabled, true);
  ride.AtEnd({tank.Get(), [tank, parent = tank->Parent()] {
                tank->SetParent(parent);
                // A guest who was away for a moment may have arrived by now, and the rig has carried the tank further.
                const auto relay = WorldMapTankBehaviorRPC::OnClient();
                if (relay && !tank->Find<TankView>()->IsDriving()) tank->SetPosition(relay->TankGoal());
              }});
  tank->SetParent(_tankParent);
  tank->SetLocalPosition({});
  WorldMapExtension::GetWorldEnterStartTrigger()->Raise();
  co_await Seconds(_animationDuration);

  ride.End();
  _rig->Find<Animator>()->SetEnabled(false);
  Tween::Position(_animationCamera, mapCamera->Position(), _cameraMoveBackDuration).SetEase(Ease::Linear);
  Tween::OrthographicSize(_animationCamera, mapCamera->GetOrthographicSize(), _cameraMoveBackDuration)
      .SetEase(Ease::Linear);
  RaiseIfSet(_finishedEventTrigger);
  WorldMapExtension::GetWorldEnterEndTrigger()->Raise();
  co_await Seconds(_cameraMoveBackDuration);
}

}  // namespace gearlock
