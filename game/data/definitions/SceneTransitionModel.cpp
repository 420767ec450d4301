/*
 * Reads and blanks the shared variable that names the next scene. The model keeps no copy, so
 * GetSceneTarget gives whatever was written there last.
 */
#include "game/data/definitions/SceneTransitionModel.h"

#include "game/core/observable/Variables.h"
#include "game/data/registry/TransitionExtension.h"

namespace gearlock {

SceneTransitionModel::SceneTransitionModel()
    : _sceneTargetVariable(TransitionExtension::GetSceneLoadTargetVariable()) {}

std::string SceneTransitionModel::GetSceneTarget() const { return _sceneTargetVariable->Value(); }

void SceneTransitionModel::ClearSceneTarget() { _sceneTargetVariable->SetValue(""); }

}  // namespace gearlock
