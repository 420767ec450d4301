#pragma once
#include <optional>

#include "engine/math/Matrix.h"
#include "engine/math/Rect.h"
#include "engine/object/Enum.h"
#include "engine/render/RenderSystem.h"
#include "engine/scene/Component.h"

namespace engine {

class Graphic;
class Rectangle;

/// `Screen`: over everything, or over its camera's picture when it has a camera. `World`: a thing in the scene with a
/// size of its own.
ENGINE_ENUM(CanvasPlace, Screen, World);

/// Shows the images, labels and controls below it. One below another is a part of it, unless it has an order of its
/// own, which is then added to the upper one's.
class Canvas : public Component, public IScreenLayer {
  ENGINE_CLASS(Canvas, Component)

 public:
  CanvasPlace place = CanvasPlace::Screen;
  Ref<Camera> camera;
  int order = 0;                    // higher ones cover lower ones
  std::string sortingLayer = "UI";  // of a canvas in the world
  float planeDistance = 10;         // from its camera

  /// How many pixels one unit takes.
  float ScaleFactor() const { return _scaleFactor; }
  Ref<Canvas> Root() const;
  bool IsRoot() const;
  Ref<Camera> GetCamera() const { return camera; }
  void SetCamera(const Ref<Camera>& value) { camera = value; }
  void SetOrder(int value) { order = value; }

  // Between the coordinates of an object on this canvas and the screen's pixels.
  Vector2 LocalToScreen(const SceneObject& object, const Vector2& local) const;
  Vector2 ScreenToLocal(const SceneObject& object, const Vector2& point) const;
  /// The front-most graphic there that takes pointers.
  Graphic* FindAt(const Vector2& point) const;

  // For the picture.
  Camera* LayerCamera() const override;
  int LayerOrder() const override;
  void PaintLayer(Painter& painter) override;
  void PaintInWorld(Painter& painter) const;

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend class UiSystem;
  struct Walk {
    float alpha = 1;
    bool takesPointer = true;
    std::optional<Rect> clip;
  };
  void Fit();
  bool IsLayer() const;
  Matrix4 ToScreen(const SceneObject& object) const;
  template <class Visitor>
  void Visit(const SceneObject& object, Walk walk, Visitor&& visit) const;
  Rect PixelsOf(const SceneObject& object) const;

  float _scaleFactor = 1;
};

/// Makes one layout fit every screen: units are those of the reference size. Unless told otherwise all of that size
/// can be seen, and longer or wider screens show more.
class CanvasScaler : public Component {
  ENGINE_CLASS(CanvasScaler, Component)

 public:
  Vector2 referenceSize{1920, 1080};
  float match = -1;  // 0: the width decides, 1: the height; below 0: the shorter one

  void SetReferenceSize(const Vector2& value);
  void SetMatch(float value);
  float FactorFor(const Vector2& screenSize) const;
};

/// Fades and locks everything below it.
class CanvasGroup : public Component {
  ENGINE_CLASS(CanvasGroup, Component)

 public:
  float alpha = 1;
  bool interactable = true;
  bool blocksPointer = true;  // off: pointers go through
  bool ignoresParentGroups = false;

  float GetAlpha() const { return alpha; }
  void SetAlpha(float value) { alpha = value; }
  bool IsInteractable() const { return interactable; }
  void SetInteractable(bool value);
  void SetBlocksPointer(bool value) { blocksPointer = value; }

  // What all groups above an object, and its own, come to.
  static float AlphaOf(const SceneObject& object);
  static bool AllowsInput(const SceneObject& object);
  static bool AllowsPointer(const SceneObject& object);
};

/// Lets pointers find what a canvas shows. Every canvas has one; disable it to shut the pointer out.
class RayCaster : public Component {
  ENGINE_CLASS(RayCaster, Component)
};

/// Hides what lies outside its rectangle.
class Mask : public Component {
  ENGINE_CLASS(Mask, Component)
};

}  // namespace engine
