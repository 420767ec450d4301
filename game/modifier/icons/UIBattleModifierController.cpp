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
    Find<Rectangle>()->SetWidth(margin + widthPerModifier * count + spacingPerModifier * (count - 1));
    Activate();
  } else {
    Deactivate();
  }
  BaseView::Invalidate();
}

DESCRIBE(UIBattleModifierController) { OPERATIONS(Open, Close); }

void UIBattleModifierController::OnStart() {
  _view = Copy(AssetStore::Load<UIBattleModifierView>("UI/Modifier/Prefab_UI_BattleModifier_View"),
               {.parent = &GetObject(), .active = false});
  Open();
}

void UIBattleModifierController::Open() {
  if (!_view) return;  // its start opens it
  for (const Ref<UIBattleModifierItemView>& icon : std::exchange(_icons, {}))
    if (icon) Destroy(&icon->GetObject());

  const auto model = Make<UIBattleModifierModel>();
  const auto icon = AssetStore::Load<UIBattleModifierItemView>("UI/Modifier/Prefab_UI_BattleModifier_Item_View");
  for (const Ref<ModifierData>& modifier : model->Shown())
    _icons.Add(Copy(icon, {.parent = &_view->GetObject()}))->Bind(Make<UIBattleModifierItemModel>(modifier));
  _view->Bind(model);
}

void UIBattleModifierController::Close() {
  if (_view) _view->Deactivate();
}

}  // namespace gearlock
