#include "game/scenes/startup/OpeningController.h"

#include "engine/input/Input.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/OpeningExtension.h"
#include "game/data/registry/TutorialExtension.h"

namespace gearlock {

DESCRIBE(OpeningView) {}

void OpeningView::Init(Shared<OpeningModel> model) {
  SetBaseModel(model);
  Initiated();
}

DESCRIBE(OpeningController) {
  FIELDS(_view, customControllerId);
  OPERATIONS(OnPlayer1Join, OnSelectPlayerDone);
}

Routine OpeningController::Open() {
  co_await NextFrame();
  OpeningExtension::GetSceneStartEvent()->Raise();
  AssignTouchControlsToPlayer0();
}

void OpeningController::AssignTouchControlsToPlayer0() {
  LogInfo("AssignTouchControlsToPlayer0");
  InputPlayer* player0 = Input::Current().GetPlayer(0);
  if (!player0) return LogError("Player0 not found!");
  const List<Controller*> custom = Input::Current().Controllers(ControllerType::Custom);
  // Without a touch screen the lobby seats the first player, with the device that they have used.
  if (customControllerId >= 0 && customControllerId < custom.Count()) {
    player0->AddController(custom[customControllerId]);
    LogInfo("Touch controls assigned to Player0");
  }
  OnPlayer1Join();
}

void OpeningController::OnPlayer1Join() { OpeningExtension::GetPlayer1Join()->Raise(); }

void OpeningController::OnSelectPlayerDone() { TutorialExtension::GetTutorialOpeningStartEvent()->Raise(); }

}  // namespace gearlock
