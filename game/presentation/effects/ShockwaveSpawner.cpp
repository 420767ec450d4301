/*
 * Copies the template ring and runs tweens on the copy. Spread widens it and destroys it at the
 * end; Explode adds a second tween that takes "_Magnitude" to 0 in the same time. _waves counts
 * the rings of both Explode and Boom.
 */
#include "game/presentation/effects/ShockwaveSpawner.h"

#include "engine/render/SpriteRenderer.h"
#include "engine/tween/Tween.h"

namespace gearlock {

DESCRIBE(ShockwaveSpawner) {
  FIELDS(shockwave, epicenter);
  OPERATIONS(Boom);
}

void ShockwaveSpawner::Explode(Vector3 center, Vector3 initialScale, Vector3 finalScale, float duration) {
  constexpr int kMostAtOnce = 20;  // a host may ask for any number
  if (!instance || !instance->shockwave || instance->_waves >= kMostAtOnce) return;
  const Ref<SceneObject> wave = instance->Spread(center, initialScale, finalScale, duration);
  const Ref<SpriteRenderer> sprite = wave->FindBelow<SpriteRenderer>();
  // Without a sprite the ring still widens and is destroyed; only the fade is left out.
  if (!sprite) return;

  // The renderer's own values go with it; a copy of the material would stay for the rest of the game.
  const Ref<Material> material = sprite->SharedMaterial();
  const float magnitude = material ? material->GetFloat("_Magnitude") : 1;
  const auto fade = [sprite](float value) {
    // Starts from the current values, so that the sprite's other overrides stay.
    MaterialValues values = sprite->GetValues();
    values.SetFloat("_Magnitude", value);
    sprite->SetValues(values);
  };
  Tween::To(
      sprite, [magnitude] { return magnitude; }, fade, 0, duration);
}

void ShockwaveSpawner::Boom() {
  if (shockwave) Spread(epicenter, shockwave->LocalScale(), {4, 4, 4}, 1);
}

// Needs a shockwave; both callers check for one. The count goes up here and down when the tween
// ends, and the two must stay paired, or Explode would stay stuck at its limit.
Ref<SceneObject> ShockwaveSpawner::Spread(Vector3 center, Vector3 initialScale, Vector3 finalScale, float duration) {
  const Ref<SceneObject> wave = Copy(shockwave, {.parent = &GetObject(), .position = center, .rotation = Quaternion()});
  wave->SetLocalScale(initialScale);
  ++_waves;
  Tween::Scale(wave, finalScale, duration).OnEnd({this, [this, wave] {
                                                    --_waves;
                                                    Destroy(wave);
                                                  }});
  return wave;
}

}  // namespace gearlock
