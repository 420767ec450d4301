#include "game/worldmap/info/ProjectileIconRow.h"

#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Image.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/gameplay/items/ItemResourceData.h"

namespace gearlock {

DESCRIBE(ProjectileIconRow) {
  FIELDS(_slot, _unkownSprite);
  REQUIRED(_slot, _unkownSprite);
}

void ProjectileIconRow::Reveal(const Projectiles& projectiles, const List<std::string>& discoveredIds,
                               bool revealsAll) {
  for (const Ref<Image>& slot : std::exchange(_slots, {})) Destroy(&slot->GetObject());
  SetActive(!projectiles.IsEmpty());
  for (const Ref<ItemResourceData>& projectile : projectiles) {
    const Ref<Image> slot = _slots.Add(Copy(_slot, {.parent = _slot->GetObject().Parent(), .active = true}));
    const Ref<AtlasUIPicker> icon = slot->FindBelow<AtlasUIPicker>(true);
    const bool isKnown = revealsAll || discoveredIds.Contains(projectile->GetID());
    slot->SetColor(isKnown ? projectile->GetColor() : Color(0.5f, 0.5f, 0.5f));
    if (isKnown)
      icon->ChangeSprite(projectile->MidAirSpriteName);
    else
      icon->GetImage()->SetSprite(_unkownSprite);
  }
}

}  // namespace gearlock
