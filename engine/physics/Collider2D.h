#pragma once
#include "engine/scene/Component.h"

namespace engine {

class Rigidbody2D;
struct ColliderProxy2D;

/// A flat shape in the plane of x and y; its object's z counts for nothing. Trigger contacts reach both sides, once a
/// meeting, also when fast bodies fly through each other within one step. The rules of Collider hold otherwise.
/// Nothing bumps here: what isn't a trigger is only reported to triggers.
class Collider2D : public Component {
  ENGINE_CLASS(Collider2D, Component)

 public:
  bool IsTrigger() const { return _isTrigger; }
  void SetIsTrigger(bool isTrigger) { _isTrigger = isTrigger; }
  Vector2 Offset() const { return _offset; }
  void SetOffset(const Vector2& offset) { _offset = offset; }
  /// Whose collider this is; none for scenery.
  Ref<Rigidbody2D> Body() const;

 private:
  friend class Physics2DSystem;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

  bool _isTrigger = false;
  Vector2 _offset;
  ColliderProxy2D* _proxy = nullptr;
};

class BoxCollider2D : public Collider2D {
  ENGINE_CLASS(BoxCollider2D, Collider2D)

 public:
  Vector2 Size() const { return _size; }
  void SetSize(const Vector2& size) { _size = size; }

 private:
  Vector2 _size{1, 1};
};

class CircleCollider2D : public Collider2D {
  ENGINE_CLASS(CircleCollider2D, Collider2D)

 public:
  float Radius() const { return _radius; }
  void SetRadius(float radius) { _radius = radius; }

 private:
  float _radius = 0.5f;
};

}  // namespace engine
