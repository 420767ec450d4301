/*
 * Links the usable controls of a list into one line, along the axis that Mode names. Usable
 * filters the list afresh at each call, so SetNavigation has to run again after a control is
 * shown, hidden, enabled or disabled.
 */
#include "game/presentation/widgets/UINavigatorSetter.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(UINavigatorSetter) {
  FIELDS(Selectables, Mode);
  OPERATIONS(SetNavigation, SelectFirstButton);
}

List<Ref<Selectable>> UINavigatorSetter::Usable() const {
  List<Ref<Selectable>> usable;
  // Keeps the list's order, which becomes the order of navigation.
  for (const Ref<Selectable>& control : Selectables)
    if (control && control->GetObject().IsActiveInHierarchy() && control->IsInteractableSelf()) usable.Add(control);
  return usable;
}

void UINavigatorSetter::SetNavigation() {
  const List<Ref<Selectable>> usable = Usable();
  for (int i = 0; i < usable.Count(); ++i) {
    // Neighbours come from the filtered list: of A, B and C with B hidden, A leads to C and C back
    // to A. The first and last get null on their outer side.
    const Ref<Selectable> previous = i > 0 ? usable[i - 1] : nullptr;
    const Ref<Selectable> next = i + 1 < usable.Count() ? usable[i + 1] : nullptr;
    ControlNavigation& navigation = usable[i]->navigation;
    // Drops links from an earlier run, which might lead to a control that is no longer usable.
    CleanNavigation(navigation);
    navigation.mode = NavigationMode::Explicit;
    if (Mode == NavigationMode::Horizontal) {
      navigation.left = previous;
      navigation.right = next;
    } else if (Mode == NavigationMode::Vertical) {
      navigation.up = previous;
      navigation.down = next;
    }
  }
}

void UINavigatorSetter::SelectFirstButton() {
  // Does nothing when no control is usable.
  if (const List<Ref<Selectable>> usable = Usable(); !usable.IsEmpty()) usable.First()->Select();
}

void UINavigatorSetter::CleanNavigation(ControlNavigation& navigation) { navigation = {.mode = navigation.mode}; }

}  // namespace gearlock
