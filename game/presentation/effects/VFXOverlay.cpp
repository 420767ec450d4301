/*
 * Copies effects into one shared overlay object, which is itself copied from a template when the
 * first effect asks for it. A viewport position becomes a world position through the overlay's own
 * camera. With testing switched on, a mouse click takes the same path with the tested effect.
 */
#include "game/presentation/effects/VFXOverlay.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "game/core/AssetPath.h"

namespace gearlock {

DESCRIBE(VFXOverlay) {
  FIELDS(vfxCamera, isTestingOn, testedVFX);
  REQUIRED(vfxCamera);
}

Ref<SceneObject> VFXOverlay::SpawnEffect(Ref<SceneObject> effect, Vector2 viewportPosition) {
  ASSET(VFXOverlay, Template, "/VFX/VFXOverlays");
  if (!instance && Template()) instance = Copy(Template());
  if (!instance || !effect) return {};

  Vector3 point = instance->vfxCamera->ViewportToWorldPoint({viewportPosition.x, viewportPosition.y, 0});
  // Only x and y come from the camera; the effect takes the overlay's own depth.
  point.z = instance->Position().z;
  return Copy(effect, {.parent = &instance->GetObject(), .position = point, .rotation = effect->Rotation()});
}

void VFXOverlay::OnUpdate() {
  if (!isTestingOn || !Input::Current().GetMouseButtonDown(0)) return;
  const Vector2 mouse = Input::Current().MousePosition();
  const Vector3 place = vfxCamera->ScreenToViewportPoint({mouse.x, mouse.y, 0});
  LogInfo(fmt::format("Effect at {}, {}", mouse.x, mouse.y));
  SpawnEffect(testedVFX, {place.x, place.y});
}

}  // namespace gearlock
