/*
 * Shows the active modifiers that have an icon as a row inside one panel. The controller copies
 * the panel once at its start, and each Open replaces the icons and binds a new model to it. Panel
 * and icons both rely on the model's Shown, so the width fits the number of icons made. Later
 * changes to the list need another Open.
 */
#include "game/modifier/icons/UIBattleModifierController.h"

#include "engine/object/Describe.h"
#include "engine/ui/Rectangle.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/VariableModifiers.h"

namespace gearlock {

List<Ref<ModifierData>> UIBattleModifierModel::Shown() const {
  List<Ref<ModifierData>> shown = ActiveModifier()->Modifiers();
  shown.RemoveWhere([](const Ref<ModifierData>& modifier) { return !modifier || modifier->iconName.empty(); });
  return shown;
}

DESCRIBE(UIBattleModifierItemView) {}

void UIBattleModifierItemView::Invalidate() {
  if (Model()) FindBelow<AtlasUIPicker>(true)->ChangeSprite(Model()->Modifier->iconName);
  BaseView::Invalidate();
}

DESCRIBE(UIBattleModifierView) { FIELDS(widthPerModifier, margin, spacingPerModifier); }

void UIBattleModifierView::Invalidate() {
  const auto count = static_cast<float>(Model() ? Model()->Shown().Count() : 0);
  if (count >= 1) {
    // Gaps lie only between icons, hence count - 1. Three icons at the default sizes need 10 + 360
    // + 20 = 390.
    Find<Rectangle>()->SetWidth(margin + widthPerModifier * count + spacingPerModifier * (count - 1));
    Activate();
  } else {
    Deactivate();
  }
  BaseView::Invalidate();
}

DESCRIBE(UIBattleModifierController) { OPERATIONS(Open, Close); }

void UIBattleModifierController::OnStart() {
  ASSET(UIBattleModifierView, Template, "/UI/Modifier/Prefab_UI_BattleModifier_View");
  _view = Copy(Template(), {.parent = &GetObject(), .active = false});
  Open();
}

void UIBattleModifierController::Open() {
  if (!_view) return;  // its start opens it
  // The list is emptied before its icons are destroyed, and an icon that is already gone is
  // skipped.
  for (const Ref<UIBattleModifierItemView>& icon : std::exchange(_icons, {}))
    if (icon) Destroy(&icon->GetObject());

  const auto model = Make<UIBattleModifierModel>();
  ASSET(UIBattleModifierItemView, Icon, "/UI/Modifier/Prefab_UI_BattleModifier_Item_View");
  for (const Ref<ModifierData>& modifier : model->Shown())
    _icons.Add(Copy(Icon(), {.parent = &_view->GetObject()}))->Bind(Make<UIBattleModifierItemModel>(modifier));
  _view->Bind(model);
}

// Only hides the panel. The icons stay until the next Open replaces them.
void UIBattleModifierController::Close() {
  if (_view) _view->Deactivate();
}

}  // namespace gearlock
