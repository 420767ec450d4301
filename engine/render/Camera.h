#pragma once
#include "engine/math/Color.h"
#include "engine/math/Ray.h"
#include "engine/math/Rect.h"
#include "engine/object/LayerMask.h"
#include "engine/scene/Component.h"

namespace engine {

class RenderTexture;
struct View;

/// Sees the world along its forward axis.
class Camera : public Component {
  ENGINE_CLASS(Camera, Component)

 public:
  /// The first enabled camera that may be the main one; none when there is none.
  static Ref<Camera> Main();

  bool isMain = true;
  bool isOrthographic = true;
  float orthographicSize = 5;  // half the picture's height in the world
  float fieldOfView = 60;      // degrees from bottom to top
  float near = 0.1f, far = 500;
  float depth = 0;  // later cameras draw over earlier ones
  /// If set, it draws among the screens that have no camera: over those of a lower order, and below the others.
  std::optional<int> screenOrder;
  LayerMask layers = LayerMask::All();
  Color background{0.12f, 0.13f, 0.2f};
  bool clearsPicture = true;
  bool seesShadows = true;    // of the sun
  Rect viewport{0, 0, 1, 1};  // shares of the screen, from the lower left
  float pictureScale = 1;     // shrinks or widens the whole picture
  /// Where its picture goes instead of the screen.
  Ref<RenderTexture> target;
  /// For that picture: the shader that stands in for those with the tag. See RenderTexture: nothing draws them yet.
  std::string replacementShader, replacementTag;

  float GetOrthographicSize() const { return orthographicSize; }
  void SetOrthographicSize(float size) { orthographicSize = size; }

  float Aspect() const;
  Rect PixelRect() const;
  View GetView() const;

  // A screen point is in pixels from the lower left, a viewport point 0..1 across the camera's part; z is the distance
  // along the forward axis.
  Vector3 WorldToScreenPoint(const Vector3& world) const;
  Vector3 ScreenToWorldPoint(const Vector3& screen) const;
  Vector3 WorldToViewportPoint(const Vector3& world) const;
  Vector3 ViewportToWorldPoint(const Vector3& point) const;
  Vector3 ScreenToViewportPoint(const Vector3& screen) const;
  Ray ScreenPointToRay(const Vector3& screen) const;
  Ray ViewportPointToRay(const Vector3& point) const;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
};

/// Fits cameras into a fixed shape of the picture, or into any from one to another; they leave out the rest of the
/// screen.
class Letterbox : public Component {
  ENGINE_CLASS(Letterbox, Component)

 public:
  float ratio = 16.0f / 9;
  float widest = 0;  // the other ratio, if there are two

  void Register(const Ref<Camera>& camera, const Vector2& anchor = {0.5f, 0.5f});
  void Recalculate();

 protected:
  void OnLateUpdate() override;

 private:
  struct Entry {
    Ref<Camera> camera;
    Vector2 anchor;
  };
  List<Ref<Camera>> cameras;
  std::vector<Entry> _entries;
  Vector2 _fittedSize;
};

}  // namespace engine
