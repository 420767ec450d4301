#pragma once
#include "game/core/ui/BaseView.h"

namespace gearlock {

/// The screen that opens chests and shows what a run has won.
/// Unfinished: it can't open or show anything yet.
class UITreasureController : public Component {
  ENGINE_CLASS(UITreasureController, Component)

 public:
  static inline GameLocal<Ref<UITreasureController>> Instance;

  void Close();
  /// Closes the screen, whatever it was showing.
  void DisconnectedFromNetwork();

 private:
  void OnStart() override;

  Ref<BaseView> _view;
};

}  // namespace gearlock
