#include "tests/support/InSight.h"

#include "engine/render/Camera.h"
#include "engine/render/RenderSystem.h"
#include "engine/ui/Canvas.h"

namespace engine {

std::vector<Ref<Graphic>> ShownGraphics() {
  std::vector<std::pair<std::pair<int, int>, Ref<Graphic>>> layered;
  for (const Ref<Graphic>& graphic : SceneManager::FindAll<Graphic>()) {
    const List<Ref<Canvas>> canvases = graphic->GetObject().FindAllAbove<Canvas>();
    const bool isOff = canvases.IsEmpty() || canvases.Any([](const auto& canvas) { return !canvas->IsEnabled(); });
    if (isOff || !graphic->IsEnabled() || graphic->GetColor().a * CanvasGroup::AlphaOf(graphic->GetObject()) < 0.4f)
      continue;
    const Canvas& canvas = *canvases.First();
    const int depth = canvas.Root()->place == CanvasPlace::World ? 0 : canvas.LayerCamera() ? 1 : 2;
    layered.push_back({{depth, canvas.LayerOrder()}, graphic});
  }
  std::ranges::stable_sort(layered, {}, [](const auto& entry) { return entry.first; });
  std::vector<Ref<Graphic>> graphics;
  for (const auto& [layer, graphic] : layered) graphics.push_back(graphic);
  return graphics;
}

const Camera* CameraOf(const SceneObject& object) {
  // One that clears the picture among the screens covers what the others see.
  const auto rank = [](const Camera& camera) {
    return std::pair(camera.screenOrder && camera.clearsPicture, camera.depth);
  };
  const Camera* found = nullptr;
  for (const Camera* camera : RenderSystem::Current().Cameras())
    if (camera->IsAlive() && camera->layers.Contains(object.Layer()) && (!found || rank(*camera) > rank(*found)))
      found = camera;
  return found;
}

std::string PathOf(const SceneObject& object) {
  return (object.Parent() ? PathOf(*object.Parent()) + "/" : "") + object.Name();
}

}  // namespace engine
