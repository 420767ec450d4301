#pragma once
#include "engine/tween/Tween.h"
#include "game/core/Core.h"

namespace engine {
class AnimationClip;
}

namespace gearlock {

class EnemyBehaviour;
class ProjectileScrapController;
class ProjectileScrapSet;

/// On an enemy that swallows the scrap around it, swells with every piece, and spills them all when it goes.
class EnemyScrapCarrier : public Component {
  ENGINE_CLASS(EnemyScrapCarrier, Component)

 public:
  /// Without an enemy it is a mirror's replay, which takes nothing.
  Routine AbsorbCoroutine(Ref<EnemyBehaviour> enemy);
  void AnimateOnAbsorbing();
  const List<Ref<ProjectileScrapController>>& CarriedScrap() const { return carriedScrap; }

  bool absorbing = false;  // set when it begins; the mirror clears it and tells the clients

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void Swallow(float radius);

  float grabWindupDuration = 0, grabActionDuration = 0, grabRecoveryDuration = 0;
  float absorbRadius = 0;  // reached at the end of the action
  Ref<ProjectileScrapSet> onGroundScrapSet;
  Ref<AnimationClip> absorbAnimation;
  Ref<SceneObject> scaledTransform;
  float additionalScalePerItem = 0;
  float absorbAnimationTime = 0;  // of one swell

  List<Ref<ProjectileScrapController>> carriedScrap;
  Tween scaleTween;
};

}  // namespace gearlock
