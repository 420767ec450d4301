#pragma once
#include <vector>

namespace engine {

class Camera;
class Painter;
class Renderer;
struct View;

/// For screen effects: goes back into the camera's finished picture, with its depths.
View LookAgain(Painter& painter, const Camera& camera);

/// Draws those parts of flat things that bodies hide, faintly.
void PaintHiddenParts(Painter& painter, const View& view, std::vector<Renderer*> flats, float opacity);

}  // namespace engine
