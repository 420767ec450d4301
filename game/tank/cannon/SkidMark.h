#pragma once
#include "game/core/Core.h"
#include "game/gameplay/damage/Damage.h"

namespace engine {
class SpriteRenderer;
}

namespace gearlock {

/// The recoil of a downward shot: a strip that runs along the floor to the first blocked tile and hurts what stands on
/// it. A faint copy of the strip always lies there as a warning.
class SkidMark : public Component, public IDamageSource {
  ENGINE_CLASS(SkidMark, Component)

 public:
  void StartAnimation();
  static bool IsTileValidForSkidmark(Vector2Int cell);

  Vector2 GetDirection() override { return Vector2::Right(); }
  Ref<SceneObject> GetGameObject() override { return &GetObject(); }
  DamageSourceType GetSourceType() override { return DamageSourceType::Heavy; }

 private:
  void OnStart() override;
  Ref<SpriteRenderer> Lay(const Ref<SpriteRenderer>& picture, float distance, bool isShown);
  Routine Run();
  void Hurt();
  void Stretch(float share);
  void SetAlpha(float alpha);

  Ref<SpriteRenderer> midTemplate, left, right;
  float sectionLength = 3;
  float spawnDuration = 0.2f, sustainDuration = 0.5f;  // seconds
  float fadeDuration = 2;                              // a rate: the fade lasts 1 / this seconds
  int damage = 8;

  Vector3 _initialPos, _finalPos;
  List<Ref<SpriteRenderer>> midSprites;
};

}  // namespace gearlock
