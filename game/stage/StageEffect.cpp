#include "game/stage/StageEffect.h"

#include "game/battle/effects/SpecialEffects.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageManager.h"

namespace gearlock {

void PlayOnStage(const Ref<SceneObject>& effect, const Vector3& position) {
  constexpr float kSeconds = 2;
  const Ref<GameStage> stage = GameStageManager::currentActiveStage();
  if (effect && stage && !stage->IsBeingDestroyed()) SpecialEffects::SpawnGenericVFX(effect, position, 1, kSeconds);
}

}  // namespace gearlock
