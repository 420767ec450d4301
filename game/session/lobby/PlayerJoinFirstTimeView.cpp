#include "game/session/lobby/PlayerJoinFirstTimeView.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "game/presentation/widgets/UIStaticFunction.h"
#include "game/session/lobby/PlayerJoinModel.h"

namespace gearlock {

DESCRIBE(PlayerJoinFirstTimeView) {
  FIELDS(_joinTextTransform);
  REQUIRED(_joinTextTransform);
  OPERATIONS(DisableControl);
}

void PlayerJoinFirstTimeView::Init(const Shared<PlayerJoinModel>& model) {
  SetBaseModel(model);
  Initiated();
}

void PlayerJoinFirstTimeView::Activate() {
  BaseView::Activate();
  StartRoutine(Pulse());
}

Routine PlayerJoinFirstTimeView::Pulse() {
  co_await NextFrame();
  if (_joinTextTween.IsActive()) co_return;
  _joinTextTween = Tween::Scale(_joinTextTransform, _joinTextTransform->LocalScale() * 1.3f, 1)
                       .SetLoops(Tween::Endless, Loop::BackAndForth);
}

void PlayerJoinFirstTimeView::OnUpdate() {
  InputPlayer& free = PlayerJoinModel::SystemPlayer();
  if (!_enableControl || !BaseModel() || !free.TakePress("UISubmit")) return;
  _onPlayerJoin(0, free.LastActiveController() == Input::Current().Keyboard());
  UIStaticFunction::OnButtonConfirm();
}

}  // namespace gearlock
