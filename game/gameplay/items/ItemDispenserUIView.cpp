#include "game/gameplay/items/ItemDispenserUIView.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Rectangle.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/gameplay/items/ItemColorView.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"

namespace gearlock {

DESCRIBE(ItemDispenserUIItemView) {
  FIELDS(_atlasPicker, _colorView);
  REQUIRED(_atlasPicker, _colorView);
}

DESCRIBE(ItemDispenserUIView) {
  FIELDS(itemUIParent, varConveyorBeltSpeed, varItemDispenserCooldown);
  REQUIRED(itemUIParent, varConveyorBeltSpeed, varItemDispenserCooldown);
  OPERATIONS(AddItemToQueue, DispenseItem);
}

void ItemDispenserUIItemView::Invalidate() {
  if (const auto model = BaseModel().As<ItemResourceModel>()) {
    const ItemResourceData& kind = *model->Data->initialData;
    _atlasPicker->ChangeSprite(model->IsDataInsideTank ? kind.TankSpriteName : kind.MidAirSpriteName);
    _colorView->Init(model);
  }
  BaseView::Invalidate();
}

void ItemDispenserUIView::Activate() { Find<Canvas>()->SetEnabled(true); }
void ItemDispenserUIView::Deactivate() { Find<Canvas>()->SetEnabled(false); }

void ItemDispenserUIView::AddItemToQueue(Shared<ItemResourceInstanceData> instance) {
  if (!instance) return;
  _icons.Add({CreateItemOnUI(instance)});
  Reposition(0);
}

Ref<Rectangle> ItemDispenserUIView::CreateItemOnUI(Shared<ItemResourceInstanceData> instance) {
  const Ref<SceneObject> icon = Copy(ItemTemplate(), {.parent = &itemUIParent->GetObject()});
  icon->Find<ItemDispenserUIItemView>()->SetBaseModel(Make<ItemResourceModel>(instance, true));
  return icon->Find<Rectangle>();
}

void ItemDispenserUIView::DispenseItem(Shared<ItemResourceInstanceData>) {
  if (_icons.IsEmpty()) return;
  Destroy(&_icons.First().rectangle->GetObject());
  _icons.RemoveAt(0);
  Reposition(0);
}

void ItemDispenserUIView::Reposition(float seconds) {
  constexpr float kLowest = 22;
  const auto places = static_cast<float>(GlobalConstant::instance()->maxItemOnQueue);
  for (int i = 0; i < _icons.Count(); ++i) {
    Icon& icon = _icons[i];
    const float rise = seconds * varConveyorBeltSpeed->Value() / varItemDispenserCooldown->Value();
    icon.position = std::min(places - static_cast<float>(i), icon.position + rise);
    icon.rectangle->SetAnchoredPosition({0, Lerp(kLowest, itemUIParent->Height(), icon.position / places)});
  }
}

}  // namespace gearlock
