/*
 * Wraps a button and its icon, so that a screen can set the picture and attach actions without
 * reaching into either.
 */
#include "game/presentation/widgets/UISkillMapBtn.h"

#include "engine/object/Describe.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"

namespace gearlock {

DESCRIBE(UISkillMapBtn) {
  FIELDS(icon, btn);
  REQUIRED(icon, btn);
  OPERATIONS(ChangeIcon, ChangeIconColor);
}

void UISkillMapBtn::ChangeIcon(Ref<Sprite> sprite) { icon->SetSprite(sprite); }
void UISkillMapBtn::ChangeIconColor(Color color) { icon->SetColor(color); }
// Adds to the actions already there, so calling it twice with one action runs it twice per click.
void UISkillMapBtn::OnClick(Callback<void()> action) { btn->onClick += std::move(action); }

void UISkillMapBtn::OnHover(Callback<void()> action) {
  const auto events = Find<ControlEvents>();
  // Without ControlEvents the action is dropped silently.
  if (!events) return;
  events->onPointerEnter += action;
  events->onSelect += action;
}

}  // namespace gearlock
