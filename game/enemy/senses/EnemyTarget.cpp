/*
 * Holds one current target out of three kinds. The setters store the reference and set targetType,
 * which decides the reference that targetTransform and IsTargetValid look at; a reference left
 * from another kind has no effect on them.
 */
#include "game/enemy/senses/EnemyTarget.h"

#include "game/character/CharacterView.h"
#include "game/tank/belts/PipeAssembler.h"
#include "game/tank/scrap/ProjectileScrapController.h"

namespace gearlock {

void EnemyTarget::SetTarget(Ref<CharacterView> character) {
  if (!character) return ClearTarget();
  targetType = EnemyTargetType::player;
  _targetChar = character;
}

void EnemyTarget::SetTarget(Ref<PipeAssembler> conveyor) {
  if (!conveyor) return ClearTarget();
  targetType = EnemyTargetType::conveyor;
  _targetConveyor = conveyor;
}

void EnemyTarget::SetTarget(Ref<ProjectileScrapController> scrap) {
  if (!scrap) return ClearTarget();
  targetType = EnemyTargetType::scrap;
  _targetScrap = scrap;
}

bool EnemyTarget::IsTargetValid() const {
  // Covers type none and an empty reference, so the lines below can use the one that targetType
  // names. A conveyor needs no more than to exist.
  if (!targetTransform()) return false;
  if (targetType == EnemyTargetType::player) return !_targetChar->IsDead();
  return targetType != EnemyTargetType::scrap || _targetScrap->IsValidAsTarget();
}

Ref<SceneObject> EnemyTarget::targetTransform() const {
  Ref<Component> target;
  if (targetType == EnemyTargetType::player) target = _targetChar;
  if (targetType == EnemyTargetType::conveyor) target = _targetConveyor;
  if (targetType == EnemyTargetType::scrap) target = _targetScrap;
  return target ? &target->GetObject() : nullptr;
}

}  // namespace gearlock
