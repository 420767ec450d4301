#include "game/mainmenu/ui/MenuWidgets.h"

#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiEvents.h"

namespace gearlock {

void OnFocus(const Ref<Selectable>& control, Callback<void()> action) {
  const Ref<ControlEvents> events = control->GetObject().Add<ControlEvents>();
  events->onSelect += action;
  events->onPointerEnter += {control.Get(), [control] {
                               if (control->IsInteractable()) control->Select();
                             }};
}

void ShowCount(const Ref<SceneObject>& badge, int count) {
  badge->SetActive(count > 0);
  badge->FindBelow<Label>(true)->SetNumber(count);
}

}  // namespace gearlock
