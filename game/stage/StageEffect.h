#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Plays an effect that may outlive what caused it. Nothing happens without a template, or while the stage is going.
void PlayOnStage(const Ref<SceneObject>& effect, const Vector3& position);

}  // namespace gearlock
