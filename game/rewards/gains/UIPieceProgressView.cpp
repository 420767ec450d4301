/*
 * Shows gained and missing pieces as two sprites in a row of slots. The index of a slot among the
 * pickers below the container serves as its part id, and methods that take an id go through
 * FindPiece, which turns an unknown one into null.
 */
#include "game/rewards/gains/UIPieceProgressView.h"

#include "engine/object/Describe.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rectangle.h"
#include "game/core/ui/AtlasPicker.h"

namespace gearlock {

DESCRIBE(UIPieceProgressView) {
  FIELDS(_containerPieceFills, _frameImages);
  REQUIRED(_containerPieceFills);
}

// The list is kept once it has entries, so slots added later go unnoticed.
const List<Ref<AtlasUIPicker>>& UIPieceProgressView::Pieces() {
  if (_pieceFills.IsEmpty()) _pieceFills = _containerPieceFills->FindAllBelow<AtlasUIPicker>(true);
  return _pieceFills;
}

Ref<AtlasUIPicker> UIPieceProgressView::FindPiece(int partId) {
  return partId >= 0 && partId < Pieces().Count() ? Pieces()[partId] : nullptr;
}

// With 5 slots and a total of 3, slots 0 to 2 show and 3 and 4 are switched off.
void UIPieceProgressView::SetMaxFill(int total) {
  for (int i = 0; i < Pieces().Count(); ++i) Pieces()[i]->SetActive(i < total);
}

void UIPieceProgressView::SetFill(int filled) {
  for (int i = 0; i < Pieces().Count(); ++i) SetPartAsGained(i, i < filled);
}

void UIPieceProgressView::SetPartAsGained(int partId, bool isGained) {
  if (const auto piece = FindPiece(partId)) piece->ChangeSprite(isGained ? "Sprite_Progress" : "Sprite_Progress-Null");
}

Ref<Rectangle> UIPieceProgressView::GetPartAbsorbtionRect(int partId) {
  const Ref<AtlasUIPicker> piece = FindPiece(partId);
  return piece ? piece->Find<Rectangle>() : nullptr;
}

// Sets the gained sprite first, so that the flash lights up the filled slot. The row wobbles even
// for an unknown id.
void UIPieceProgressView::GetPartAnimation(int partId, float duration) {
  SetPartAsGained(partId, true);
  if (const auto piece = FindPiece(partId)) PieceMotion::Flash(*piece->GetImage(), duration);
  PieceMotion::Wobble(GetObject(), duration);
}

void UIPieceProgressView::CompletePartAnimation(float duration) {
  for (const Ref<AtlasUIPicker>& piece : Pieces()) PieceMotion::Blaze(*piece->GetImage(), duration);
  for (const Ref<Image>& frame : _frameImages) PieceMotion::Blaze(*frame, duration);
  PieceMotion::Swell(GetObject(), duration);
}

}  // namespace gearlock
