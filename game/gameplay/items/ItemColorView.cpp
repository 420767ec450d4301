#include "game/gameplay/items/ItemColorView.h"

#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Image.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"

namespace gearlock {

DESCRIBE(ItemColorView) {
  FIELDS(_visualSprite, _visualImage);
  OPERATIONS(SetItemColor, SetItemDurability, StopAnimation);
}

namespace {

struct Shine {
  float speed, width;
  Color color;
};

constexpr Shine kNoShine{0, 100, Color::Clear()};
constexpr Shine kShineByDurability[] = {
    kNoShine, kNoShine, kNoShine, {0.7f, 50, {0, 0.7f, 1, 0.6f}}, {1, 10, {1, 1, 1, 0.6f}}, {1.5f, 5, {1, 1, 1, 0.6f}}};

}  // namespace

void ItemColorView::Init(Shared<ItemResourceModel> model) { SetBaseModel(model); }

void ItemColorView::Invalidate() {
  const auto model = BaseModel().As<ItemResourceModel>();
  if (model && model->Data && model->Data->currentData) {
    // Views are reused, so a projectile without an element has to replace the colour of the one before it too.
    SetItemColor(model->Data->currentData->GetColor());
    SetItemDurability(model->Data->Durability);
  }
  BaseView::Invalidate();
}

List<MaterialValues*> ItemColorView::Looks() const {
  List<MaterialValues*> looks;
  if (_visualSprite) looks.Add(&_visualSprite->OwnValues());
  if (_visualImage) looks.Add(_visualImage->OwnMaterial().Get());
  return looks;
}

void ItemColorView::SetItemColor(Color color) {
  _color = color;
  for (MaterialValues* look : Looks()) look->SetColor("_OutlineColor", color);
}

void ItemColorView::SetItemDurability(int durability) {
  _durability = durability;
  const Shine& shine = kShineByDurability[Clamp(durability, 0, 5)];
  for (MaterialValues* look : Looks()) {
    look->SetFloat("_ShineSpeed", shine.speed);
    look->SetFloat("_ShineWidth", shine.width);
    look->SetColor("_ShineColor", shine.color);
  }
}

}  // namespace gearlock
