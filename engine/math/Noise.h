#pragma once

namespace engine {

/// Smooth noise over the plane, about 0..1 and 0.5 at whole coordinates; the same on every device.
float PerlinNoise(float x, float y);

}  // namespace engine
