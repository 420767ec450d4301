#pragma once
#include "game/core/Core.h"

namespace engine {
class Camera;
class Image;
class Rectangle;
}  // namespace engine

namespace gearlock {

class ProjectileScrapController;

/// On a screen: stays over something in the tank. Until it finds that, it keeps its place.
class TutorialPositionView : public Component {
  ENGINE_CLASS(TutorialPositionView, Component)

 protected:
  virtual Ref<SceneObject> GetTarget() { return {}; }
  /// Whether another target may follow while the first is still there.
  virtual bool MayChange() const { return false; }
  /// Otherwise it is invisible for now.
  virtual bool IsNeeded(const Ref<SceneObject>& target) const { return true; }

 private:
  void OnLateUpdate() override;
  bool HidesSomething(const Vector2& anchor, const engine::Camera& camera) const;

  Vector2 _viewportOffset;  // in shares of the picture
  Ref<SceneObject> _target;
};

/// Finds the object with a tag, or the "Repair Station", that is nearest to a hero; or else "Open Recycler",
/// "Weight Counter", "Upgrade Conveyor", "Portal" or "Hologram".
class TutorialPositionByTagView : public TutorialPositionView {
  ENGINE_CLASS(TutorialPositionByTagView, TutorialPositionView)

  Ref<SceneObject> GetTarget() override;
  bool MayChange() const override { return _searchedTag == "Open Recycler"; }

  std::string _searchedTag;
};

/// Leads scrap into the recycler: first to a piece that fits a recipe, and as soon as somebody holds one, to the
/// recycler.
class TutorialPositionScrapWayView : public TutorialPositionView {
  ENGINE_CLASS(TutorialPositionScrapWayView, TutorialPositionView)

  Ref<SceneObject> GetTarget() override;
  bool MayChange() const override { return true; }

  Ref<ProjectileScrapController> _piece;
  float _fedUntil = 0;
};

/// Finds the cannon that aims a certain way; in the very first tutorial, any.
class TutorialPositionCannon : public TutorialPositionView {
  ENGINE_CLASS(TutorialPositionCannon, TutorialPositionView)

  Ref<SceneObject> GetTarget() override;

  std::string _tag = "Cannon";
  int _direction = 0;  // 0 up, 1 down
};

/// Breaks the belt that it finds, and points at it until somebody takes it.
class TutorialPositionBrokenConveyorView : public TutorialPositionView {
  ENGINE_CLASS(TutorialPositionBrokenConveyorView, TutorialPositionView)

  Ref<SceneObject> GetTarget() override;
  bool IsNeeded(const Ref<SceneObject>& belt) const override;

  std::string _conveyorTag;
};

/// Bobs for ever.
class TutorialArrowView : public Component {
  ENGINE_CLASS(TutorialArrowView, Component)

  void OnWake() override;

  Ref<Rectangle> _arrowTransform;
  Vector2 _targetArrowMovement;  // the other end of its way
};

/// Shows the scrap that lies in the tank in the images below it, as far as they go.
class TutorialListingScrap : public Component {
  ENGINE_CLASS(TutorialListingScrap, Component)

  void OnEnabled() override;
  void ListScrap();

  List<Ref<Image>> _imageContainer;
};

}  // namespace gearlock
