#pragma once
#include "engine/tween/Tween.h"
#include "game/core/ui/BaseView.h"

namespace gearlock {

class PlayerJoinModel;

/// Waits for the first press of "submit" on the device.
class PlayerJoinFirstTimeView : public BaseView {
  ENGINE_CLASS(PlayerJoinFirstTimeView, BaseView)

 public:
  void Init(const Shared<PlayerJoinModel>& model);
  /// It is told the seat, and whether the keyboard was used.
  void SetupEvent(Callback<void(int, bool)> onPlayerJoin) { _onPlayerJoin = std::move(onPlayerJoin); }
  void DisableControl() { _enableControl = false; }
  void Activate() override;

 private:
  void OnUpdate() override;
  Routine Pulse();

  Ref<SceneObject> _joinTextTransform;

  Tween _joinTextTween;
  Callback<void(int, bool)> _onPlayerJoin;
  bool _enableControl = true;
};

}  // namespace gearlock
