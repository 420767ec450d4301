#pragma once
#include "game/core/Core.h"
#include "game/gameplay/damage/Damage.h"

namespace engine {
class SpriteRenderer;
}

namespace gearlock {

class CharacterView;

/// The recoil of a downward shot: a strip that runs along the floor to the first blocked tile and hurts what stands on
/// it. Heroes are thrown off it. A faint copy of the strip always lies there, and flashes before a shot.
class SkidMark : public Component, public IDamageSource {
  ENGINE_CLASS(SkidMark, Component)

 public:
  void Warn(float seconds);
  void StartAnimation();
  Ref<CharacterView> FindHero() const;  // on the strip
  static bool IsTileValidForSkidmark(Vector2Int cell);

  Vector2 GetDirection() override { return Vector2::Right(); }
  Ref<SceneObject> GetGameObject() override { return &GetObject(); }
  DamageSourceType GetSourceType() override { return DamageSourceType::Heavy; }

 private:
  void OnStart() override;
  Ref<SpriteRenderer> Lay(const Ref<SpriteRenderer>& picture, float distance, bool isShown);
  Routine Flash(float seconds);
  Routine Run();
  void WarnHero();
  bool MoveSignTo(const Vector3& place);
  void Hurt();
  void ThrowOff(CharacterView& hero);
  void Stretch(float share);
  void SetAlpha(float alpha);

  Ref<SpriteRenderer> midTemplate, left, right;
  float sectionLength = 3;
  float spawnDuration = 0.2f, sustainDuration = 0.5f;  // seconds
  float fadeDuration = 2;                              // a rate: the fade lasts 1 / this seconds
  int damage = 8;
  Color _warningColor;
  Ref<SceneObject> _sign;  // optional, tells what the strip is to whoever stands on it, and to all at first

  Vector3 _initialPos, _finalPos;
  List<Ref<SpriteRenderer>> midSprites, _strip;
  int _timesRead = 0;
};

}  // namespace gearlock
