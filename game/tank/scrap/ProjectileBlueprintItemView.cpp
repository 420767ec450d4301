/*
 * Draws one blueprint card and keeps its slots in step with the scrap in the recycler. Init binds
 * the card to its blueprint and must come before UpdateInfo, which reads the recipe from it.
 * UpdateInfo recolours the slots and animates those newly filled. Animator triggers go through one
 * helper that also reports them to onTrigger.
 */
#include "game/tank/scrap/ProjectileBlueprintItemView.h"

#include "engine/animation/Animator.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/gameplay/items/ItemColorView.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/tank/scrap/ProjectileBluprintItem.h"
#include "game/tank/scrap/ScrapColorQueue.h"

namespace gearlock {

DESCRIBE(ProjectileBlueprintItemView) {
  FIELDS(ingridientsImage, emblemBG, atlasPicker, itemColorView, ingridientIconImages, ingridientSprites, _animator);
  REQUIRED(atlasPicker, itemColorView, _animator);
  FIELDS(bgInactiveColor, bgActiveColor, ingridientBgIdleColor, ingridientBgInsertedColor, ingridientBgInvalidColor,
         emblemIdleColor, emblemInsertedColor, emblemInvalidColor);
}

ProjectileBlueprintItemView::ProjectileBlueprintItemView() = default;
ProjectileBlueprintItemView::~ProjectileBlueprintItemView() = default;

void ProjectileBlueprintItemView::Init(Shared<ProjectileBluprintItem> blueprint) {
  model = blueprint;
  const Ref<ItemResourceData> projectile = model->projectileInstance->initialData;
  atlasPicker->ChangeSprite(projectile->TankSpriteName);
  itemColorView->SetItemColor(projectile->GetColor());
  // The recipe's values index the sprites, so a recipe of 2, 0 puts sprite 2 in slot 0 and sprite
  // 0 in slot 1. The image lists need an entry for every slot of the recipe.
  for (int slot = 0; slot < model->recipe.Count(); ++slot) {
    if (const Ref<Label> number = ingridientsImage[slot]->FindBelow<Label>()) number->SetNumber(model->recipe[slot]);
    ingridientIconImages[slot]->SetSprite(ingridientSprites[model->recipe[slot]]);
  }
}

void ProjectileBlueprintItemView::UpdateInfo(const List<QueuedScrap>& scraps) {
  // None means that the recipe can't take the scrap; an empty list means that it can but no slot
  // is filled yet, and still gives the active background.
  const std::optional<List<int>> filled = model->SlotsFilledBy(scraps);
  for (int slot = 0; slot < model->recipe.Count(); ++slot) {
    if (!filled) {
      PaintSlot(slot, ingridientBgInvalidColor, ingridientBgInvalidColor, emblemInvalidColor);
    } else if (!filled->Contains(slot)) {
      PaintSlot(slot, ingridientBgIdleColor, Color::White(), emblemIdleColor);
    } else {
      PaintSlot(slot, ingridientBgInsertedColor, ingridientBgInsertedColor, emblemInsertedColor);
      // Had slot 0 been filled before and now 0 and 1 are, just "activated1" is triggered.
      if (!activatedIngridients.Contains(slot)) Trigger("activated" + std::to_string(slot));
    }
  }
  // Replaced after the loop, which compares with the previous state. A misfit empties the list, so
  // the slots animate again when they are next filled.
  activatedIngridients = filled.value_or(List<int>());
  Find<Image>()->SetColor(filled ? bgActiveColor : bgInactiveColor);
}

void ProjectileBlueprintItemView::PaintSlot(int slot, const Color& background, const Color& icon, const Color& emblem) {
  ingridientsImage[slot]->SetColor(background);
  ingridientIconImages[slot]->SetColor(icon);
  emblemBG[slot]->SetColor(emblem);
}

Vector2 ProjectileBlueprintItemView::initialPosition() {
  // Kept from the first call on, so that call has to come before the card is moved.
  if (!_initialPosition) _initialPosition = Find<Rectangle>()->AnchoredPosition();
  return *_initialPosition;
}

void ProjectileBlueprintItemView::SetMoving(bool isMoving) { _animator->SetBool("isMoving", isMoving); }

void ProjectileBlueprintItemView::Consume() { Trigger("consumed"); }

void ProjectileBlueprintItemView::FailAnimation() { Trigger("fail"); }

void ProjectileBlueprintItemView::Trigger(const std::string& name) {
  _animator->SetTrigger(name);
  onTrigger(name);
}

}  // namespace gearlock
