/*
 * Checks every frame whether the selected control can still be used and, if not, selects the first
 * usable one among the preferred controls or, without any, among all below. While a modal screen
 * shows, the others leave the selection alone. The static _modal isn't cleared on closing;
 * IsAsking() looks at whether that screen is still enabled.
 */
#include "game/core/ui/ScreenFocus.h"

#include "engine/object/Describe.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "game/presentation/widgets/UIStaticFunction.h"

namespace gearlock {

DESCRIBE(ScreenFocus) { FIELDS(_preferred, _back, _isModal); }

void ScreenFocus::OnEnabled() {
  if (_isModal) _modal = this;
}

bool ScreenFocus::IsAsking() { return _modal && _modal->IsActiveAndEnabled(); }

void ScreenFocus::OnStart() {
  if (!_back) return;
  // Wired, so that later copies of these controls do it too.
  for (const Ref<Selectable>& control : GetObject().FindAllBelow<Selectable>(true)) {
    auto& onCancel = control->GetObject().Add<ControlEvents>()->onCancel;
    onCancel.Wired().Add(_back, "Click", onCancel.PayloadTypes());
  }
}

void ScreenFocus::OnUpdate() {
  const Ref<EventSystem> events = EventSystem::Current();
  if (!events) return;
  if (IsAsking() && _modal.Get() != this) return;
  const Ref<SceneObject> selected = events->Selected();
  // The selection differs from what was chosen here, so the player or other code has moved it and
  // it's no longer replaced while usable.
  if (selected != _chosen) _chosen = nullptr;
  const bool isUsable = selected && CanUse(selected->Find<Selectable>());
  if (isUsable) _lastUsable = Time::UnscaledNow();
  if (isUsable && !_chosen) return;
  // Whoever presses a button twice, which locked itself at the first press, doesn't want to go back.
  const bool isJustLocked =
      selected && !isUsable && selected->FindAbove<ScreenFocus>() == this && Time::UnscaledNow() - _lastUsable < 0.4f;
  for (const Ref<Selectable>& control : _preferred.IsEmpty() ? GetObject().FindAllBelow<Selectable>() : _preferred) {
    if (!CanUse(control)) continue;
    if (isJustLocked && control == _back) return;
    // Runs again each frame while the choice stands, so a control earlier in the list takes over
    // as soon as it becomes usable.
    _chosen = &control->GetObject();
    if (_chosen != selected) UIStaticFunction::SelectQuietly(control);
    return;
  }
}

bool ScreenFocus::CanUse(const Ref<Selectable>& control) const {
  // The nearest ScreenFocus above must be this one; controls of a nested screen are left to that
  // screen.
  return control && control->IsActiveAndEnabled() && control->IsInteractable() &&
         control->GetObject().FindAbove<ScreenFocus>() == this;
}

}  // namespace gearlock
