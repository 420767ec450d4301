#pragma once
#include "game/core/Core.h"

namespace engine {
class Button;
class DropDown;
}  // namespace engine

namespace gearlock {

// What the screens of the tools have in common.

/// An active copy below the original's parent.
template <class T>
Ref<T> CopyBeside(const Ref<T>& original) {
  return Copy(original, {.parent = original->GetObject().Parent(), .active = true});
}

/// Destroys the objects of these components and empties the list.
template <class T>
void DestroyObjects(List<Ref<T>>& components) {
  for (const Ref<T>& component : std::exchange(components, {}))
    if (component) Destroy(Ref(&component->GetObject()));
}

template <class T>
List<std::string> NamesOf(const List<Ref<T>>& things) {
  List<std::string> names;
  for (const Ref<T>& thing : things)
    if (thing) names.Add(thing->DisplayName());
  return names;
}

/// Into the first label at or below it.
void SetCaption(const Component& control, const std::string& text);
Ref<Button> AddButton(const Ref<Button>& original, const std::string& caption, Callback<void()> onClick);
void SetOptions(DropDown& dropDown, const List<std::string>& texts);
/// Towards opaque white.
inline Color Lighten(const Color& color, float share) { return Lerp(color, Color::White(), share); }
/// W A S D as x and y, doubled by Left Shift. A and S win over their opposites.
Vector2 KeyboardMotion();
/// 2 while Left Shift is held, else 1.
float KeyboardHaste();

/// Asks before a button does something that can't be undone.
class ConfirmedAction : public Component {
  ENGINE_CLASS(ConfirmedAction, Component)

 public:
  void Ask();

 private:
  std::string _question;
  WiredEvent<> _onConfirmed;
};

/// Lets content change the scene without a transition.
class SceneLink : public Component {
  ENGINE_CLASS(SceneLink, Component)

 public:
  void Open(std::string sceneName) { SceneManager::Load(sceneName); }
};

}  // namespace gearlock
