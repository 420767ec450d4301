#pragma once
#include "engine/object/GameLocal.h"
#include "engine/scene/Component.h"
#include "engine/ui/UiEvents.h"

namespace engine {

class InputModule;

/// Knows which control is selected and hands out what the players do on the screen. One is the main one; screens that
/// several players use at once have one more for each of them.
class EventSystem : public Component {
  ENGINE_CLASS(EventSystem, Component)

 public:
  /// The main one, or the one that is just updating; none when there is none.
  static Ref<EventSystem> Current() { return _current.Get(); }
  static void SetCurrent(const Ref<EventSystem>& system) { _current = system; }
  /// Selects in the current one, if there is one. An empty reference clears the selection.
  static void Focus(const Ref<SceneObject>& object);
  static void Focus(const Ref<Component>& control);
  static void ClearFocus() { Focus(Ref<SceneObject>()); }

  Ref<SceneObject> firstSelected;  // when this starts

  Ref<SceneObject> Selected() const { return _selected; }
  /// Tells the old and the new one inside the call. While a selection is under way, another one is logged and ignored.
  void Select(const Ref<SceneObject>& object);
  void Select(const Ref<SceneObject>& object, const UiEvent& cause);
  void ClearSelection() { Select(Ref<SceneObject>()); }
  bool IsSelecting() const { return _isSelecting; }

  /// Whether the mouse, or a finger, is over something on a screen that takes it.
  bool IsPointerOverScreen(int finger = -1) const;

  /// Once a frame, before all updates. Does its work only while this system is the current one.
  virtual void UpdateEvents();

 protected:
  void OnEnabled() override;
  void OnStart() override;
  void OnDisabled() override;

 private:
  static inline GameLocal<Ref<EventSystem>> _current;

  Ref<SceneObject> _selected;
  bool _isSelecting = false;
};

/// Calls an operation of all listeners of a kind on one object. An error ends the one call alone.
template <class Listener, class Call>
void Notify(const Ref<SceneObject>& object, const char* hook, Call&& call) {
  if (!object || !object->IsActiveInHierarchy()) return;
  for (const Ref<Listener>& listener : object->FindAll<Listener>()) {
    Component* component = listener ? dynamic_cast<Component*>(listener.Get()) : nullptr;
    if (component && component->IsActiveAndEnabled()) ComponentHooks::Guard(*component, hook, [&] { call(*listener); });
  }
}
/// The object itself, or the nearest above it, that has such a listener.
template <class Listener>
Ref<SceneObject> ListenerAt(const Ref<SceneObject>& object) {
  for (SceneObject* at = object.Get(); at; at = at->Parent().Get())
    for (const Ref<Listener>& listener : at->FindAll<Listener>())
      if (Component* component = dynamic_cast<Component*>(listener.Get()); component && component->IsActiveAndEnabled())
        return at;
  return {};
}

}  // namespace engine
