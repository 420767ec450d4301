/*
 * Casts a ray down from the object and lays a shadow object where it meets the ground. OnStart
 * picks or copies the shadow, then OnLateUpdate calls Place again whenever the object's pose
 * version has changed or the shadow is hidden. SetShadowActive records its flag even before
 * OnStart, which applies it as its last step.
 */
#include "game/presentation/effects/BlobShadowCaster.h"

#include "engine/physics/Physics.h"
#include "engine/render/Light.h"
#include "game/core/AssetPath.h"

namespace gearlock {

namespace {

constexpr float maxCastDistance = 25;
constexpr float casterMargin = 0.2f;  // the ray starts this far above the caster
constexpr float defaultFoV = 4;       // degrees at scale 1

}  // namespace

DESCRIBE(BlobShadowCaster) {
  FIELDS(shadowScale, customShadow, groundLayer);
  OPERATIONS(SetShadowActive);
}

void BlobShadowCaster::OnStart() {
  ASSET(SceneObject, Template, "/BlobShadow");
  currentShadow = customShadow;
  if (const auto shadow = currentShadow ? nullptr : Template())
    currentShadow = Copy(shadow, {.parent = &GetObject(), .position = Position(), .rotation = Quaternion()});
  if (!currentShadow) return;

  currentShadow->SetLocalScale({shadowScale, 1, shadowScale});
  _projector = currentShadow->FindBelow<Projector>(true);
  // A perspective projector gets its size once, as an angle: scale 2 gives 8 degrees. Orthographic
  // ones are resized in Place.
  if (_projector && !_projector->isOrthographic) _projector->fieldOfView = shadowScale * defaultFoV;
  SetShadowActive(_isShadowActive);
}

void BlobShadowCaster::OnLateUpdate() {
  if (!_isShadowActive || !currentShadow) return;
  // At rest above ground there is nothing new to find.
  if (currentShadow->IsActiveSelf() && _lastPose == GetObject().PoseVersion()) return;
  Place();
}

void BlobShadowCaster::OnDestroyed() { Destroy(currentShadow); }

void BlobShadowCaster::SetShadowActive(bool isShadowActive) {
  _isShadowActive = isShadowActive;
  if (!currentShadow) return;
  if (isShadowActive)
    Place();
  else
    currentShadow->SetActive(false);
}

// Needs a currentShadow; both callers check for one. With no ground in reach it hides the shadow,
// and OnLateUpdate then tries again each frame even if the object stays still.
void BlobShadowCaster::Place() {
  const Vector3 position = Position();
  _lastPose = GetObject().PoseVersion();
  const CastHit hit =
      Physics::RayCast(position + Vector3(0, casterMargin, 0), {0, -1, 0}, maxCastDistance, groundLayer);
  currentShadow->SetActive(static_cast<bool>(hit));
  // Upright, however the caster tumbles.
  currentShadow->SetPose(hit ? hit.point : position, Quaternion());
  // Shrinks with height: at scale 1, a hit 5 units down the ray gives 1 - 5 / 25 = 0.8.
  if (hit && _projector && _projector->isOrthographic)
    _projector->orthographicSize = shadowScale * (1 - Clamp01(hit.distance / maxCastDistance));
}

}  // namespace gearlock
