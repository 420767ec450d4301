#pragma once
#include "game/core/Core.h"

namespace engine {
class Camera;
class Rectangle;
}  // namespace engine

namespace gearlock {

/// Puts a small part of the screen where a point of the world is seen, but never onto the dashboard above the floor. To
/// be called each frame.
void PlaceOverFloor(engine::Rectangle& part, const Vector3& point, const engine::Camera& camera);

/// As a share of the picture; the dashboard and the strip hide all above.
float GetFloorTop();

}  // namespace gearlock
