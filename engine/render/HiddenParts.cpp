#include "engine/render/HiddenParts.h"

#include <epoxy/gl.h>

#include <algorithm>

#include "engine/render/Camera.h"
#include "engine/render/Painter.h"
#include "engine/render/Renderer.h"

namespace engine {

View LookAgain(Painter& painter, const Camera& camera) {
  View view = camera.GetView();
  view.background.reset();
  view.clearsDepth = false;
  painter.Look(view);
  return view;
}

void PaintHiddenParts(Painter& painter, const View& view, std::vector<Renderer*> flats, float opacity) {
  const auto order = [&](const Renderer* flat) {
    return std::pair(flat->sortingOrder, -Dot(flat->SortingPoint(), view.forward));
  };
  std::ranges::stable_sort(flats, {}, order);
  painter.TestDepth(true);
  glDepthFunc(GL_GREATER);
  painter.Fade(opacity);
  for (Renderer* flat : flats) flat->Paint(painter, view);
  painter.TestDepth(false);  // which sends them
  painter.Fade(1);
  glDepthFunc(GL_LEQUAL);
}

}  // namespace engine
