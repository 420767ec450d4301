#pragma once
#include "engine/object/LayerMask.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"

namespace engine {

/// One collider that a cast has met. Reads as false when there was none.
struct CastHit {
  Ref<Collider> collider;
  Vector3 point;
  Vector3 normal;      // of the surface, towards where the cast came from
  float distance = 0;  // that the ray or shape travelled

  explicit operator bool() const { return static_cast<bool>(collider); }
};

/// Questions to the 3D physics of the current game. They see poses, flags and sizes as they are at the call.
/// Casts don't report colliders in which they start, and answer by distance, then age of the collider; overlaps by age.
/// Directions need no unit length.
class Physics {
 public:
  static constexpr float kAnyLength = 1e5f;

  static CastHit RayCast(const Vector3& origin, const Vector3& direction, float length = kAnyLength,
                         LayerMask layers = LayerMask::All(), bool withTriggers = true);
  static List<CastHit> RayCastAll(const Vector3& origin, const Vector3& direction, float length = kAnyLength,
                                  LayerMask layers = LayerMask::All(), bool withTriggers = true);
  static CastHit SphereCast(const Vector3& origin, float radius, const Vector3& direction, float length = kAnyLength,
                            LayerMask layers = LayerMask::All(), bool withTriggers = true);
  static List<CastHit> SphereCastAll(const Vector3& origin, float radius, const Vector3& direction,
                                     float length = kAnyLength, LayerMask layers = LayerMask::All(),
                                     bool withTriggers = true);
  static CastHit BoxCast(const Vector3& center, const Vector3& halfSize, const Vector3& direction,
                         const Quaternion& rotation = {}, float length = kAnyLength,
                         LayerMask layers = LayerMask::All(), bool withTriggers = true);
  static List<CastHit> BoxCastAll(const Vector3& center, const Vector3& halfSize, const Vector3& direction,
                                  const Quaternion& rotation = {}, float length = kAnyLength,
                                  LayerMask layers = LayerMask::All(), bool withTriggers = true);
  /// `from` and `to` are the centres of the capsule's round ends.
  static CastHit CapsuleCast(const Vector3& from, const Vector3& to, float radius, const Vector3& direction,
                             float length = kAnyLength, LayerMask layers = LayerMask::All(), bool withTriggers = true);
  static List<CastHit> CapsuleCastAll(const Vector3& from, const Vector3& to, float radius, const Vector3& direction,
                                      float length = kAnyLength, LayerMask layers = LayerMask::All(),
                                      bool withTriggers = true);

  static List<Ref<Collider>> OverlapBox(const Vector3& center, const Vector3& halfSize, const Quaternion& rotation = {},
                                        LayerMask layers = LayerMask::All(), bool withTriggers = true);
  static List<Ref<Collider>> OverlapSphere(const Vector3& center, float radius, LayerMask layers = LayerMask::All(),
                                           bool withTriggers = true);
  static List<Ref<Collider>> OverlapCapsule(const Vector3& from, const Vector3& to, float radius,
                                            LayerMask layers = LayerMask::All(), bool withTriggers = true);

  /// The two neither touch nor report each other until restored.
  static void IgnoreCollision(const Ref<Collider>& a, const Ref<Collider>& b, bool ignore = true);
  static bool IgnoresCollision(const Ref<Collider>& a, const Ref<Collider>& b);
  /// Which layers meet is content: "layers.json" names pairs that don't.
  static bool LayersMeet(int a, int b);

  static constexpr Vector3 Gravity() { return {0, -9.81f, 0}; }
};

}  // namespace engine
