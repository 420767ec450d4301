#pragma once
#include "game/enemy/ICustomEnemyBehaviour.h"

namespace gearlock {

class SuperArmor;

/// Base of what sets a species apart. It belongs on a child of the enemy, which cutscenes may switch off.
/// Enemies are pooled: a species hooks in once, when it starts, and begins every life when it is enabled.
/// On a mirror it stays disabled.
class EnemySpecies : public Component, public virtual ICustomEnemyBehaviour {
  ENGINE_CLASS(EnemySpecies, Component)

 public:
  Ref<SceneObject> GetGameObject() override { return &GetObject(); }

 protected:
  void OnWake() override;
  /// Tints all of the enemy's sprites.
  void Tint(const Color& color) const;
  /// One armour at a time, added to the enemy's body; it takes away every hit until it is changed.
  SuperArmor& PutOnArmor();
  void TakeOffArmor();
  /// Until RestoreSpeed.
  void Hurry(float speed);
  void RestoreSpeed();

  Ref<EnemyBehaviour> _main;

 private:
  Ref<SuperArmor> _addedArmor;
  std::optional<float> _usualSpeed;
};

}  // namespace gearlock
