#pragma once
#include "game/core/Core.h"

namespace gearlock {

class CharacterView;
class PipeAssembler;
class ProjectileScrapController;

ENGINE_ENUM(EnemyTargetType, none, player, conveyor, scrap);

/// What an enemy is after. Setting none clears it.
class EnemyTarget {
 public:
  void SetTarget(Ref<CharacterView> character);
  void SetTarget(Ref<PipeAssembler> conveyor);
  void SetTarget(Ref<ProjectileScrapController> scrap);
  void ClearTarget() { *this = {}; }
  bool IsTargetValid() const;

  // Each stays while a target of another type is set.
  Ref<CharacterView> targetChar() const { return _targetChar; }
  Ref<PipeAssembler> targetConveyor() const { return _targetConveyor; }
  Ref<ProjectileScrapController> targetScrap() const { return _targetScrap; }
  Ref<SceneObject> targetTransform() const;

  EnemyTargetType targetType = EnemyTargetType::none;

 private:
  Ref<CharacterView> _targetChar;
  Ref<PipeAssembler> _targetConveyor;
  Ref<ProjectileScrapController> _targetScrap;
};

}  // namespace gearlock
