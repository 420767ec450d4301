// Holds the place of the simulation, which follows.
#include "engine/physics/Physics2D.h"

namespace engine {

Collider2D::Collider2D() = default;
Collider2D::~Collider2D() = default;
void Collider2D::OnEnabled() {}
void Collider2D::OnDisabled() {}
Ref<Rigidbody2D> Collider2D::Body() const { return FindAbove<Rigidbody2D>(true); }
void Rigidbody2D::OnEnabled() {}
void Rigidbody2D::OnDisabled() {}
List<CastHit2D> Physics2D::RayCastAll(const Vector2&, const Vector2&, float, LayerMask) { return {}; }

}  // namespace engine
