#pragma once
#include "game/core/ui/BaseView.h"

namespace gearlock {

class OpeningModel : public IBaseModel {};

class OpeningView : public View<OpeningModel> {
  ENGINE_CLASS(OpeningView, BaseView)

 public:
  void Init(Shared<OpeningModel> model);
};

/// Starts the opening of a first run, and seats the first player with the on-screen controller.
class OpeningController : public Component {
  ENGINE_CLASS(OpeningController, Component)

 public:
  void OnPlayer1Join();
  void OnSelectPlayerDone();

 private:
  void OnStart() override { StartRoutine(Open()); }
  Routine Open();
  void AssignTouchControlsToPlayer0();

  Ref<OpeningView> _view;
  int customControllerId = 0;  // the touch controller's place among the custom ones
};

}  // namespace gearlock
