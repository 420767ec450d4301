#pragma once
#include "game/core/Core.h"

namespace engine {
class Camera;
class Rectangle;
}  // namespace engine

namespace gearlock {

/// Puts a small part of the screen where a point of the world is seen, but never onto the dashboard above the floor,
/// nor onto others that were placed so in the same frame. To be called each frame.
void PlaceOverFloor(engine::Rectangle& part, const Vector3& point, const engine::Camera& camera);

/// Where that would be, in shares of the picture.
engine::Rect AreaOverFloor(const engine::Rectangle& part, const Vector3& point, const engine::Camera& camera);

/// What the floor has made room for below it: the words of a lesson, or some news.
Ref<SceneObject> GetFloorFoot();

/// As a share of the picture; the dashboard and the strip hide all above.
float GetFloorTop();
/// Below it words may stand: what is amiss, news, or a lesson.
float GetFloorBottom();

}  // namespace gearlock
