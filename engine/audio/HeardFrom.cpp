#include "engine/audio/HeardFrom.h"

#include "engine/object/GameLocal.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderSystem.h"
#include "engine/ui/Rectangle.h"

namespace engine {
namespace {

GameLocal<float> pan;

float PanOf(const SceneObject& object) {
  constexpr float kWidth = 0.7f;  // nothing is lost on an ear that listens alone
  if (object.FindAbove<Rectangle>(true)) return 0;
  for (const Camera* camera : RenderSystem::Current().Cameras()) {
    const Vector3 seen = camera->WorldToViewportPoint(object.Position());
    const bool isInPicture = seen.x >= 0 && seen.x <= 1 && seen.y >= 0 && seen.y <= 1;
    if (isInPicture && seen.z >= camera->near && seen.z <= camera->far) return (seen.x * 2 - 1) * kWidth;
  }
  return 0;
}

}  // namespace

HeardFrom::HeardFrom(const SceneObject& object) : _before(std::exchange(*pan, PanOf(object))) {}
HeardFrom::~HeardFrom() { *pan = _before; }
float HeardFrom::Pan() { return *pan; }

}  // namespace engine
