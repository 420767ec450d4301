#pragma once
#include "engine/object/LayerMask.h"
#include "game/core/Core.h"
#include "game/gameplay/damage/Damage.h"

namespace gearlock {

class CharacterView;

/// The hitbox of something that comes down hard. It hits each collider once.
class StompComponent : public Component, public IDamageSource {
  ENGINE_CLASS(StompComponent, Component)

 public:
  /// With the heroes' stomp damage and knockback.
  static Ref<StompComponent> AddStompTo(const Ref<SceneObject>& target);

  void InitializeValues(int newDamage, float newKnockback);
  /// The hero who stomps, if it is one.
  void SetChar(Ref<CharacterView> character) { _char = character; }
  Ref<CharacterView> GetChar() const { return _char; }
  void SetOnStompSuccess(Callback<void()> listener) { _onStompSuccess = listener; }
  void SetOnStompReflected(Callback<void()> listener) { _onStompReflected = listener; }
  /// The hit counts after this frame's updates, unless something more important has happened to this object.
  void Hit(Ref<Collider> collider);
  /// Hits at once all that stands around, so that the hitbox can be destroyed right after.
  void StompAOEHit(const Vector3& position);
  void ResetHitColliders() { hitColliders.Clear(); }

  Ref<SceneObject> GetGameObject() override { return &GetObject(); }
  DamageSourceType GetSourceType() override { return DamageSourceType::Stomp; }

  int damage = 3;
  float knockback = 20;
  LayerMask layerMasks = LayerMask::All();

 private:
  void OnTriggerEntered(Collider& other) override;
  void OnCollisionBegan(const Collision& collision) override;
  bool CanHit(const Ref<Collider>& collider) const;
  void Strike(Ref<Collider> collider);

  Ref<CharacterView> _char;
  List<Ref<Collider>> hitColliders;
  Callback<void()> _onStompSuccess, _onStompReflected;
};

}  // namespace gearlock
