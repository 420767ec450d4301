/*
 * Runs the screens once per frame in two stages. BeforeUpdates lets the event systems act, hands
 * queued typing to the edited input and shows the state of the controls; Layout later places the
 * canvases from parent to child. Typing is queued when SDL reports it and delivered only in
 * BeforeUpdates. Components whose rectangle changed size gather in a list, and are told after the
 * placing is done.
 */
#include "engine/ui/UiSystem.h"

#include <algorithm>

#include "engine/input/SdlEvents.h"
#include "engine/scene/Game.h"
#include "engine/scene/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/TextInput.h"

namespace engine {

ENGINE_SYSTEM_NODE(UiSystem, 110)  // after the cameras, which canvases may follow

UiSystem& UiSystem::Current() { return Game::Current().Get<UiSystem>(); }

Ref<SceneObject> UiSystem::FindAt(const Vector2& screenPoint) const {
  struct Layer {
    Canvas* canvas;
    std::pair<int, int> depth;
  };
  std::vector<Layer> layers;
  for (Canvas* canvas : _canvases) {
    if (!canvas->IsAlive()) continue;
    // Those over everything, then those of cameras, last those in the world.
    const int place = canvas->Root()->place == CanvasPlace::World ? 0 : canvas->LayerCamera() ? 1 : 2;
    layers.push_back({canvas, {place, canvas->LayerOrder()}});
  }
  // Depth compares the place first and the order second: an overlay {2, 0} beats a camera's {1,
  // 50}. The sort is stable and read from the back, so among equals the canvas that joined last
  // wins.
  std::ranges::stable_sort(layers, {}, &Layer::depth);
  for (size_t i = layers.size(); i-- > 0;)
    if (Graphic* graphic = layers[i].canvas->FindAt(screenPoint)) return &graphic->GetObject();
  return {};
}

void UiSystem::Place(SceneObject& object, bool isForced) {
  if (!object.IsActiveSelf()) return;
  Rectangle* rectangle = Rectangle::Of(object);
  if (rectangle) {
    rectangle->Place();
    LayoutContainer* container = nullptr;
    for (Component* component : object.Components()) {
      if (!component->IsEnabled()) continue;
      if (&component->GetClass() == &FitContent::StaticClass())
        static_cast<FitContent*>(component)->Apply();
      else if (component->GetClass().IsA(LayoutContainer::StaticClass()))
        container = static_cast<LayoutContainer*>(component);
    }
    // The container waits until the loop is over, so that any FitContent has set the size first,
    // whatever the order of components. Children come last, since they depend on this rectangle.
    if (container) container->Apply(isForced);
    if (const Vector2 size = rectangle->Size(); rectangle->_noticedSize != size) {
      rectangle->_noticedSize = size;
      for (Component* component : object.Components()) _resized.emplace_back(component);
    }
  }
  for (SceneObject* child : object.ChildObjects()) Place(*child, isForced);
}

void UiSystem::LayOut(Rectangle& root, bool isForced) {
  Place(root.GetObject(), isForced);
  TellResized();
}

void UiSystem::TellResized() {
  // The list is swapped out first: a listener may call LayOut, which fills and tells a list of its
  // own.
  for (const Ref<Component>& component : std::exchange(_resized, {}))
    if (component && component->IsActiveAndEnabled())
      ComponentHooks::Guard(*component, "OnRectangleChanged", [&] { ComponentHooks::RectangleChanged(*component); });
}

void UiSystem::OnGameStarted() {
  _keyboard = std::make_shared<SdlEvents::Subscription>([this](const SDL_Event& event) {
    // Without an edited input, typing is dropped here and not kept for the next one.
    if (!edited) return;
    if (event.type == SDL_TEXTINPUT) Type(std::string(event.text.text));
    if (event.type != SDL_KEYDOWN) return;
    static constexpr std::pair<int, EditKey> keys[] = {
        {SDL_SCANCODE_BACKSPACE, EditKey::Erase}, {SDL_SCANCODE_DELETE, EditKey::EraseNext},
        {SDL_SCANCODE_LEFT, EditKey::Left},       {SDL_SCANCODE_RIGHT, EditKey::Right},
        {SDL_SCANCODE_HOME, EditKey::Home},       {SDL_SCANCODE_END, EditKey::End},
        {SDL_SCANCODE_RETURN, EditKey::Confirm},  {SDL_SCANCODE_KP_ENTER, EditKey::Confirm},
        {SDL_SCANCODE_ESCAPE, EditKey::Cancel}};
    for (const auto& [code, key] : keys)
      if (event.key.keysym.scancode == code) Type(key);
  });
}
void UiSystem::OnGameEnding() { _keyboard.reset(); }

void UiSystem::DeliverTyped() {
  // Checked for each entry, since a confirm or cancel can end the editing halfway through the
  // batch. An entry without letters counts as a key.
  for (const Typed& typed : std::exchange(_typed, {}))
    if (edited && edited->IsActiveAndEnabled())
      ComponentHooks::Guard(*edited, "Type",
                            [&] { typed.letters.empty() ? edited->Press(typed.key) : edited->Type(typed.letters); });
}

void UiSystem::BeforeUpdates() {
  // A copy, because handlers may switch event systems on or off and so change the list.
  for (EventSystem* system : std::vector(_eventSystems))
    if (system->IsAlive() && system->IsActiveAndEnabled())
      ComponentHooks::Guard(*system, "UpdateEvents", [&] { system->UpdateEvents(); });
  DeliverTyped();
  for (size_t i = 0; i < _selectables.size(); ++i)
    if (_selectables[i]->IsAlive()) _selectables[i]->ShowState(Time::UnscaledDelta());
}

void UiSystem::Layout() {
  const auto placeAll = [this] {
    for (Canvas* canvas : std::vector(_canvases))
      if (canvas->IsAlive() && canvas->IsRoot()) {
        canvas->Fit();
        Place(canvas->GetObject(), false);
      }
  };
  placeAll();
  if (_resized.empty()) return;
  TellResized();
  // Sizes that change in this second pass are told in the next frame, so listeners that keep
  // resizing cannot loop here.
  placeAll();  // so that this frame shows what the listeners did
}

}  // namespace engine
