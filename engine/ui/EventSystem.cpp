#include "engine/ui/EventSystem.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/object/Log.h"
#include "engine/scene/Game.h"
#include "engine/ui/InputModule.h"
#include "engine/ui/UiSystem.h"

namespace engine {

DESCRIBE(EventSystem) {
  FIELDS(firstSelected);
  OVERLOAD(Select, void(const Ref<SceneObject>&));
  OPERATIONS(ClearSelection);
}

void EventSystem::Focus(const Ref<SceneObject>& object) {
  if (_current.Get()) _current->Select(object);
}
void EventSystem::Focus(const Ref<Component>& control) {
  Focus(control ? Ref<SceneObject>(&control->GetObject()) : Ref<SceneObject>());
}

void EventSystem::OnEnabled() {
  UiSystem::Current().Add(*this);
  if (!_current.Get()) _current = this;
}
void EventSystem::OnStart() {
  if (firstSelected && !_selected) Select(firstSelected);
}
void EventSystem::OnDisabled() {
  UiSystem& ui = UiSystem::Current();
  ui.Remove(*this);
  if (_current == this)
    _current = ui.EventSystems().empty() ? Ref<EventSystem>() : Ref<EventSystem>(ui.EventSystems().front());
}

void EventSystem::Select(const Ref<SceneObject>& object) { Select(object, {}); }
void EventSystem::Select(const Ref<SceneObject>& object, const UiEvent&) {
  if (_isSelecting) {
    LogError("\"" + (object ? object->Name() : "nothing") +
             "\" can't be selected while another selection is under way");
    return;
  }
  if (object.IsSameAs(_selected) || (!object && !_selected)) return;
  _isSelecting = true;
  const Ref<SceneObject> next = object;
  Notify<IControlListener>(_selected, "OnDeselect", [&](auto& listener) { listener.OnDeselect({this, _selected}); });
  _selected = next;
  Notify<IControlListener>(_selected, "OnSelect", [&](auto& listener) { listener.OnSelect({this, _selected}); });
  _isSelecting = false;
}

bool EventSystem::IsPointerOverScreen(int finger) const {
  const Input& input = Game::Current().Get<Input>();
  const UiSystem& ui = UiSystem::Current();
  if (finger < 0) return static_cast<bool>(ui.FindAt(input.MousePosition()));
  return input.Touches().Any([&](const Touch& touch) { return touch.fingerId == finger && ui.FindAt(touch.position); });
}

void EventSystem::UpdateEvents() {
  if (_current != this) return;
  if (const Ref<InputModule> module = Find<InputModule>(); module && module->IsActiveAndEnabled())
    module->Process(*this);
}

}  // namespace engine
