/*
 * Shows which parts of a tank have been found, as a strip of named slots. UpdateView sets the
 * whole strip at once, while GetPartAnimation marks a single part as it comes in. Both go through
 * SetPartAsGained and its FindSlot lookup, so a part without a slot is passed over. Slots are
 * addressed by their index in _tankPartImages, which GetPartId derives from a part's type.
 */
#include "game/rewards/gains/WorldTankInfoPartView.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/TankVariable.h"

namespace gearlock {

constexpr int kPartsOfATank = 5;

DESCRIBE(WorldTankInfoPartView) {
  FIELDS(_partsCount, _partTitle, _tankPartImages, _heightDefault, _heightOwned, _colorOwned, _bg);
}

void WorldTankInfoPartView::UpdateView(const List<std::string>& discoveredIds, const List<TankPart>& parts) {
  SetActive(!discoveredIds.IsEmpty());
  // Ownership is judged against the fixed 5, while the label counts against the list: 3 ids and 5
  // parts give "3/5" on the default background. At 5 ids the title and the count are hidden and
  // the owned look takes over.
  const bool isOwned = discoveredIds.Count() >= kPartsOfATank;
  if (_bg) {
    _bg->GetRectangle().SetHeight(isOwned ? _heightOwned : _heightDefault);
    _bg->SetColor(isOwned ? _colorOwned : Color::White());
    _bg->GetObject().SetLocalScale(isOwned ? Vector3(0.6f, 0.6f, 1) : Vector3::One());
  }
  if (_partTitle) _partTitle->SetActive(!isOwned);
  if (_partsCount) {
    _partsCount->SetActive(!isOwned);
    _partsCount->SetText(FormatPattern("{0}/{1}", discoveredIds.Count(), parts.Count()));
  }
  for (const TankPart& part : parts) SetPartAsGained(GetPartId(part), discoveredIds.Contains(part.PartID()));
}

void PaintLike(const TankVariable& tank, Image& part) {
  Material& paint = *part.OwnMaterial();
  paint.SetColor("_ColorR", tank.ColorPrimary);
  paint.SetColor("_ColorG", tank.ColorAccent1);
  paint.SetColor("_ColorB", tank.ColorAccent2);
}

void WorldTankInfoPartView::Paint(const TankVariable& tank) {
  for (const Ref<AtlasUIPicker>& slot : _tankPartImages) PaintLike(tank, *slot->GetImage());
}

int WorldTankInfoPartView::GetPartId(const TankPart& part) const {
  return _tankPartImages.FindIndex([&](const Ref<AtlasUIPicker>& slot) { return slot->Name() == part.Type(); });
}

Ref<AtlasUIPicker> WorldTankInfoPartView::FindSlot(int partId) const {
  // The -1 of GetPartId ends here as null, and so does an index past the last slot.
  return partId >= 0 && partId < _tankPartImages.Count() ? _tankPartImages[partId] : nullptr;
}

void WorldTankInfoPartView::SetPartAsGained(int partId, bool isGained) {
  // A slot named Turret gets TankPart_Small_Get_Turret once gained and TankPart_Small_Turret
  // otherwise.
  if (const auto slot = FindSlot(partId))
    slot->ChangeSprite(FormatPattern("TankPart_Small_{0}{1}", isGained ? "Get_" : "", slot->Name()));
}

Ref<Rectangle> WorldTankInfoPartView::GetPartAbsorbtionRect(int partId) {
  const Ref<AtlasUIPicker> slot = FindSlot(partId);
  return slot ? slot->Find<Rectangle>() : nullptr;
}

void WorldTankInfoPartView::GetPartAnimation(int partId, float duration) {
  const Ref<AtlasUIPicker> slot = FindSlot(partId);
  if (!slot) return;
  // The sprite changes first, so the flash already plays on the gained picture.
  SetPartAsGained(partId, true);
  PieceMotion::Flash(*slot->GetImage(), duration);
  PieceMotion::Wobble(*slot->GetObject().Parent(), duration);
}

void WorldTankInfoPartView::CompletePartAnimation(float duration) {
  for (const Ref<AtlasUIPicker>& slot : _tankPartImages) PieceMotion::Blaze(*slot->GetImage(), duration);
  PieceMotion::Swell(GetObject(), duration);
}

}  // namespace gearlock
