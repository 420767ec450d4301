#pragma once
#include "engine/tween/Ease.h"
#include "engine/tween/Tween.h"
#include "game/core/ui/BaseView.h"

namespace engine {
class Camera;
class VirtualCamera;
}  // namespace engine

namespace gearlock {

class GameEvent;

/// The overview: a second camera shows the whole section, and slides along with the players' cursors.
class WorldMapInfoView : public BaseView {
  ENGINE_CLASS(WorldMapInfoView, BaseView)

 public:
  void Activate() override;
  void Deactivate() override;
  /// From the end of the zoom until it is closed.
  bool IsActive() const override { return _active; }
  /// The top bar shows once every request to hide it has been taken back.
  void SetTopUIActive(bool isShown);
  Vector3 CameraZoomoutPositionBasedOnCursorAverage(const Vector3& point) const;

 private:
  void OnEnabled() override { SetTopUIActive(true); }
  void OnUpdate() override;
  Tween Glide(const Vector3& position, float size, Ease ease) const;

  Ref<GameEvent> _startEndEvent, _closingEvent, _closeEvent;
  Ref<Camera> _mainCamera;
  Ref<VirtualCamera> _virtualCamera, _zoomVirtualCamera;
  Ref<SceneObject> _topUI;

  bool _active = false;
  int _topUILockCount = 0;
};

}  // namespace gearlock
