#pragma once
#include "engine/tween/Tween.h"
#include "game/core/ui/BaseView.h"

namespace engine {
class CameraFollow;
class VirtualCamera;
}  // namespace engine

namespace gearlock {

/// Moves the camera that follows the tank: between sections, towards a boss, and into a battle.
class WorldMapCameraView : public BaseView {
  ENGINE_CLASS(WorldMapCameraView, BaseView)

 public:
  /// A map has too many parts to look for it among them.
  static inline GameLocal<Ref<WorldMapCameraView>> Instance;

  void RestartVirtualCamera();
  void PlayBossAreaTransition();
  void PlayExitSectionTransition() { MoveTo(_transitionCameraOffset, _transitionOrtoSize); }
  void PlayEnterSectionTransition() { MoveTo(_virtualCameraOffset, _originalOrtoSize); }
  /// Lasts until the map is hidden.
  void AnimateBattleCamera();

 private:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;
  Tween MoveOffset(const Vector3& offset, float seconds) const;
  void MoveTo(const Vector3& offset, float size);

  Ref<VirtualCamera> _virtualCamera;
  Ref<CameraFollow> _follow;  // beside the virtual camera
  Vector3 _virtualCameraOffset, _virtualCameraDamping, _transitionCameraOffset;
  float _originalOrtoSize = 12, _transitionOrtoSize = 12;
  float _blurTarget = 0;
  Vector3 _usualOffset;  // outside a battle, or where the move there ends
  float _usualSize = 12;
  Tween _battleSequence;
};

}  // namespace gearlock
