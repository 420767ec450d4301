#pragma once
#include "game/core/Core.h"

namespace engine {
class Image;
class Rectangle;
}  // namespace engine

namespace gearlock {

/// On a screen: stays over something in the tank. Until it finds that, it keeps its place.
class TutorialPositionView : public Component {
  ENGINE_CLASS(TutorialPositionView, Component)

 protected:
  virtual Ref<SceneObject> GetTarget() { return {}; }

 private:
  void OnEnabled() override { OnLateUpdate(); }  // it is drawn before its next turn
  void OnLateUpdate() override;

  Vector2 _viewportOffset;  // in shares of the picture
  Ref<SceneObject> _target;
};

/// Finds the first object with a tag, or "Open Recycler", "Weight Counter", "Upgrade Conveyor", "Portal", "Hologram" or
/// "Repair Station".
class TutorialPositionByTagView : public TutorialPositionView {
  ENGINE_CLASS(TutorialPositionByTagView, TutorialPositionView)

  Ref<SceneObject> GetTarget() override;

  std::string _searchedTag;
};

/// Finds the cannon that aims a certain way; in the very first tutorial, any.
class TutorialPositionCannon : public TutorialPositionView {
  ENGINE_CLASS(TutorialPositionCannon, TutorialPositionView)

  Ref<SceneObject> GetTarget() override;

  std::string _tag = "Cannon";
  int _direction = 0;  // 0 up, 1 down
};

/// Breaks the belt that it finds.
class TutorialPositionBrokenConveyorView : public TutorialPositionView {
  ENGINE_CLASS(TutorialPositionBrokenConveyorView, TutorialPositionView)

  Ref<SceneObject> GetTarget() override;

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
