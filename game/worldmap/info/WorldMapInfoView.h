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
  // A guest looks along, without a cursor, and sees the cards of what the host points at.
  void LookWithHost(const Vector3& place, float size);
  void LookBackWithHost();
  void ShowTank(const Vector3& place, const std::string& tankId, int shots, int relics);
  void ShowCharacter(const Vector3& place, const std::string& id);
  void HideCard(const Vector3& place);
  /// The top bar shows once every request to hide it has been taken back.
  void SetTopUIActive(bool isShown);
  Vector3 CameraZoomoutPositionBasedOnCursorAverage(const Vector3& point) const;

 private:
  void OnEnabled() override { SetTopUIActive(true); }
  void OnUpdate() override;
  void LeadGuests(const Vector3& place);
  void PutUpCard(const Ref<SceneObject>& cardTemplate, const Vector3& place);
  Tween GlideOut(const Vector3& place, float size) const;
  Tween GlideBack() const;
  Tween Glide(const Vector3& position, float size, Ease ease) const;

  Ref<GameEvent> _startEndEvent, _closingEvent, _closeEvent;
  Ref<Camera> _mainCamera;
  Ref<VirtualCamera> _virtualCamera, _zoomVirtualCamera;
  Ref<SceneObject> _topUI;
  Ref<SceneObject> _tankCard, _characterCard;  // templates

  bool _active = false;
  int _topUILockCount = 0;
  Vector3 _guestsPlace;                // of their camera
  float _ledAt = 0;                    // seconds
  Ref<SceneObject> _pointedAt, _card;  // on a guest
};

}  // namespace gearlock
