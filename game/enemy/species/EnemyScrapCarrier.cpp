/*
 * Plays an absorbing action during which a growing circle takes in scrap from the ground. Swallow
 * hides each piece and keeps it in carriedScrap, whose count sets the size of the figure;
 * disabling the enemy's component puts the pieces back into the world. A call without an enemy
 * plays the same action but swallows nothing.
 */
#include "game/enemy/species/EnemyScrapCarrier.h"

#include "game/data/registry/ProjectileScrapSet.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/presentation/effects/SpriteRecolor.h"
#include "game/tank/scrap/ProjectileScrapController.h"

namespace gearlock {

DESCRIBE(EnemyScrapCarrier) {
  FIELDS(grabWindupDuration, grabActionDuration, grabRecoveryDuration, absorbRadius, onGroundScrapSet, absorbAnimation,
         scaledTransform, additionalScalePerItem, absorbAnimationTime);
  REQUIRED(onGroundScrapSet, scaledTransform);
}

void EnemyScrapCarrier::OnEnabled() {
  // A swell still running from the last life would overwrite the size set next.
  scaleTween.Kill();
  scaledTransform->SetLocalScale(Vector3::One());
}

Routine EnemyScrapCarrier::AbsorbCoroutine(Ref<EnemyBehaviour> enemy) {
  const bool isReplay = !enemy;
  if (isReplay) enemy = Find<EnemyBehaviour>();
  absorbing = true;
  enemy->OverrideAnimatorClip("c_cs_action", absorbAnimation);
  Activity act(*this);
  act.AtEnd({enemy.Get(), [enemy] { enemy->SetAnimatorBool("csAction", false); }});
  enemy->SetAnimatorBool("csAction", true);
  co_await Seconds(grabWindupDuration);
  for (float time = 0; time < grabActionDuration; time += Time::Delta()) {
    // The radius grows evenly: with absorbRadius 4 and an action of 2 seconds, it is 1 after half
    // a second. A duration of 0 skips the loop, so nothing is divided by it.
    if (!isReplay) Swallow(absorbRadius * time / grabActionDuration);  // a mirror is told how big it gets
    co_await NextFrame();
  }
  co_await Seconds(grabRecoveryDuration);
  // Ends the animation flag before the state is left.
  act.End();
  enemy->ExitCurrentState();
}

void EnemyScrapCarrier::Swallow(float radius) {
  // Walks a copy, so the set may change while pieces are being hidden.
  for (const Ref<ProjectileScrapController>& piece : List(onGroundScrapSet->scraps())) {
    if (!piece || Distance(piece->Position(), Position()) > radius) continue;
    carriedScrap.Add(piece);
    piece->Hide(true);
    AnimateOnAbsorbing();
  }
}

void EnemyScrapCarrier::AnimateOnAbsorbing() {
  // Overshoots by one step and shrinks back: with 0.1 per piece and three pieces carried, it jumps
  // to 1.4 and settles at 1.3.
  const float size = 1 + additionalScalePerItem * static_cast<float>(carriedScrap.Count());
  scaleTween.Kill();
  scaledTransform->SetLocalScale(Vector3::One() * (size + additionalScalePerItem));  // on all axes: figures lean back
  scaleTween = Tween::Scale(scaledTransform, size, absorbAnimationTime);
  if (const Ref<SpriteRecolor> recolor = FindBelow<SpriteRecolor>(true))
    recolor->Blink({3, 3, 3, 1}, absorbAnimationTime);
}

void EnemyScrapCarrier::OnDisabled() {
  for (const Ref<ProjectileScrapController>& piece : std::exchange(carriedScrap, {})) {
    // A piece may have been destroyed while it was carried. The others are shown again and moved
    // to the enemy before they scatter, so they spill from where it is now.
    if (!piece || piece->IsBeingDestroyed()) continue;
    piece->Hide(false);
    piece->SetPosition(Position());
    piece->SpawnToRandomPos(5);
  }
}

}  // namespace gearlock
