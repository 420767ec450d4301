#pragma once
#include "game/rewards/progress/PlayerProgressView.h"

namespace gearlock {

class PlayerProgressController : public Component {
  ENGINE_CLASS(PlayerProgressController, Component)

 public:
  Ref<PlayerProgressView> ProgressView() const { return _view; }
  /// Gives the view its model, unless it has one.
  void Init();
  void Open();
  void Close();
  void StartAnimate(Callback<void()> afterAction) { _view->StartAnimate(afterAction); }

 private:
  void OnStart() override { Close(); }

  Ref<PlayerProgressView> _view;
};

}  // namespace gearlock
