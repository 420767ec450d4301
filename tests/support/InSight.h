#pragma once
#include "engine/ui/Graphic.h"
#include "game/core/Core.h"

namespace engine {

class Camera;

/// What the screens of the current game show, from back to front.
std::vector<Ref<Graphic>> ShownGraphics();
/// The last to be drawn of the cameras that see it.
const Camera* CameraOf(const SceneObject& object);
std::string PathOf(const SceneObject& object);

}  // namespace engine
