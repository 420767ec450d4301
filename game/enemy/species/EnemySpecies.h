#pragma once
#include "engine/scene/Activity.h"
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

  // Each lasts as long as the activity.
  void Hurry(Activity& activity, float speed) const;
  /// Tints all of the enemy's sprites.
  void Tint(Activity& activity, const Color& color) const;
  /// Added to the enemy's body; it takes away every hit until it is changed.
  SuperArmor& PutOnArmor(Activity& activity) const;

  Ref<EnemyBehaviour> _main;
};

}  // namespace gearlock
