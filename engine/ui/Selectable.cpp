/*
 * Keeps the state of a control, moves the selection between controls and shows the state as
 * colours. Pointer events set flags, and a left press also selects through the current event
 * system. OnMove asks for a neighbour, named by content or searched for on the screen, and hands
 * it to the event system. ShowState turns flags, selection and interactability into the selection
 * frame, the labels' colour and the fading colour of the graphic.
 */
#include "engine/ui/Selectable.h"

#include "engine/object/Describe.h"
#include "engine/object/Log.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScreenLock.h"
#include "engine/ui/UiSystem.h"

namespace engine {

DESCRIBE(Selectable) {
  FIELDS(interactable, navigation, colors, graphic, selectionFrame);
  OPERATIONS(SetInteractable, Select);
  REQUIRES(Rectangle);
}

bool Selectable::IsInteractable() const {
  return interactable && CanvasGroup::AllowsInput(GetObject()) && !ScreenLock::IsLockedOut(GetObject());
}
void Selectable::SetInteractable(bool value) { interactable = value; }

void Selectable::OnWake() {
  if (!graphic) graphic = Find<Graphic>();
}
void Selectable::OnEnabled() { UiSystem::Current().Add(*this); }
void Selectable::OnDisabled() {
  UiSystem::Current().Remove(*this);
  // Clearing _hasShown makes the next ShowState set its colour at once instead of fading from the
  // one before.
  _isPointerInside = _isPressed = _hasShown = false;
}

void Selectable::Select() {
  const Ref<EventSystem> system = EventSystem::Current();
  // A selection asked for while another is being carried out is dropped, not queued.
  if (system && !system->IsSelecting()) system->Select(&GetObject());
}
bool Selectable::IsSelected() const {
  for (const EventSystem* system : UiSystem::Current().EventSystems())
    if (system->Selected() == &GetObject()) return true;
  return false;
}

// In Explicit mode the named neighbour counts even when it is empty, and no search follows.
// Automatic searches on both axes, Horizontal and Vertical only on their own, and None finds
// nothing.
static Ref<Selectable> Neighbor(const Selectable& from, NavigationMode axis, const Ref<Selectable>& explicitOne,
                                const Vector2& way) {
  const NavigationMode mode = from.navigation.mode;
  if (mode == NavigationMode::Explicit) return explicitOne;
  return mode == NavigationMode::Automatic || mode == axis ? from.FindSelectable(way) : Ref<Selectable>();
}
Ref<Selectable> Selectable::FindSelectableOnUp() {
  return Neighbor(*this, NavigationMode::Vertical, navigation.up, Vector2::Up());
}
Ref<Selectable> Selectable::FindSelectableOnDown() {
  return Neighbor(*this, NavigationMode::Vertical, navigation.down, Vector2::Down());
}
Ref<Selectable> Selectable::FindSelectableOnLeft() {
  return Neighbor(*this, NavigationMode::Horizontal, navigation.left, Vector2::Left());
}
Ref<Selectable> Selectable::FindSelectableOnRight() {
  return Neighbor(*this, NavigationMode::Horizontal, navigation.right, Vector2::Right());
}

Ref<Selectable> Selectable::FindSelectable(const Vector2& direction) const {
  // Compared in screen points, since controls may have different parents or canvases.
  const auto corners = [](const Selectable& control) {
    const Rectangle& rectangle = control.GetRectangle();
    const Rect rect = rectangle.LocalRect();
    return std::pair(rectangle.LocalToScreen(rect.Min()), rectangle.LocalToScreen(rect.Max()));
  };
  const auto [low, high] = corners(*this);
  const Vector2 center = (low + high) / 2;
  // Measured from the edge on that side, so that wide controls don't hide their neighbours.
  const Vector2 start =
      center + Vector2(direction.x * std::abs(high.x - low.x), direction.y * std::abs(high.y - low.y)) / 2;
  Ref<Selectable> best;
  float bestScore = 0;
  for (Selectable* other : UiSystem::Current().Selectables()) {
    if (other == this || !other->IsAlive() || !other->IsActiveAndEnabled() ||
        other->navigation.mode == NavigationMode::None || !other->IsInteractable())
      continue;
    const auto [otherLow, otherHigh] = corners(*other);
    const Vector2 way = (otherLow + otherHigh) / 2 - start;
    const float along = Dot(way, direction);
    // Controls behind the start or exactly beside it don't count. This also keeps the squared
    // length below from being zero.
    if (along <= 0) continue;
    // Favours what is near and straight ahead: a control 100 away in the direction scores 100 /
    // 10000 = 0.01, one that is also 100 to the side 100 / 20000 = 0.005.
    const float score = along / way.LengthSquared();
    if (score > bestScore) {
      bestScore = score;
      best = other;
    }
  }
  return best;
}

void Selectable::OnMove(const MoveEvent& event) {
  Ref<Selectable> next;
  if (event.direction == MoveDirection::Up) next = FindSelectableOnUp();
  if (event.direction == MoveDirection::Down) next = FindSelectableOnDown();
  if (event.direction == MoveDirection::Left) next = FindSelectableOnLeft();
  if (event.direction == MoveDirection::Right) next = FindSelectableOnRight();
  if (next && next->IsActiveAndEnabled() && event.system) event.system->Select(&next->GetObject(), event);
}

void Selectable::OnSelect(const UiEvent&) {}
void Selectable::OnDeselect(const UiEvent&) {}
void Selectable::OnPointerEnter(const PointerEvent&) { _isPointerInside = true; }
void Selectable::OnPointerExit(const PointerEvent&) { _isPointerInside = false; }
void Selectable::OnPointerDown(const PointerEvent& event) {
  if (event.button != PointerButton::Left) return;
  // Set even for a control that can't be used; ShowState puts the disabled colour first.
  _isPressed = true;
  const Ref<EventSystem> system = EventSystem::Current();
  if (IsInteractable() && navigation.mode != NavigationMode::None && system && !system->IsSelecting())
    system->Select(&GetObject(), event);
}
void Selectable::OnPointerUp(const PointerEvent&) { _isPressed = false; }

void Selectable::ShowState(float seconds) {
  const bool isSelected = IsSelected();
  if (selectionFrame && selectionFrame->IsActiveSelf() != isSelected) selectionFrame->SetActive(isSelected);
  const bool isOpen = IsInteractable();
  // The labels are searched for only when the look changes or nothing has been shown since
  // enabling, not on each call.
  if (isOpen != _looksOpen || !_hasShown) {
    _looksOpen = isOpen;
    for (const Ref<Label>& label : GetObject().FindAllBelow<Label>(true))
      label->SetStateColor(Color::White().WithAlpha(isOpen ? 1 : colors.disabled.a));
  }
  if (!graphic) {
    _hasShown = true;
    return;
  }
  // The first that fits wins: a selected control doesn't show that the pointer is above it, and a
  // press shows only while the pointer is still inside.
  const Color& goal = !isOpen                          ? colors.disabled
                      : _isPressed && _isPointerInside ? colors.pressed
                      : isSelected                     ? colors.selected
                      : _isPointerInside               ? colors.highlighted
                                                       : colors.normal;
  // Each call covers a share of what is left: with a fadeTime of 0.08, a call with 0.02 seconds
  // goes a quarter of the way, so the change slows down towards the goal.
  _shown = _hasShown && colors.fadeTime > 0 ? Lerp(_shown, goal, seconds / colors.fadeTime) : goal;
  _hasShown = true;
  graphic->SetStateColor(_shown);
}

}  // namespace engine
