/*
 * Shows one milestone mark, whose look depends on two separate facts: whether the power reaches it
 * and whether its flag is on. SetFaction has to come before SetStatus, which needs the flag's name
 * and the faction's colour.
 */
#include "game/rewards/faction/UIFactionMilestoneView.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rectangle.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/FactionData.h"

namespace gearlock {

DESCRIBE(UIFactionMilestoneView) {
  FIELDS(_milestoneBuildingAtlas, _milestoneBuildingImage, _milestoneFrame, _widthUnreached, _widthReached,
         _imageColorLocked, _frameColorLocked);
  REQUIRED(_milestoneBuildingAtlas, _milestoneBuildingImage, _milestoneFrame);
}

void UIFactionMilestoneView::SetFaction(Ref<FactionData> faction, int index) {
  GetObject().SetName(FormatPattern("MilestoneIndicator-{0}-{1}", faction->Name(), index));
  _currentFaction = faction;
  // With two flags, index 2 gets an empty name, which switches the mark off and makes SetStatus do
  // nothing.
  _flagName = index < faction->FactionMilestoneFlags.Count() ? faction->FactionMilestoneFlags[index] : "";
  SetActive(!_flagName.empty());
}

void UIFactionMilestoneView::SetStatus(bool isReached, bool isUnlocked) {
  if (_flagName.empty()) return;
  // Either fact is enough for the reached width and for the building to show. The frame's colour
  // follows the power alone and the building's colour the flag alone, so a mark that is reached
  // but not unlocked shows its building in _imageColorLocked.
  _milestoneFrame->GetRectangle().SetWidth(isReached || isUnlocked ? _widthReached : _widthUnreached);
  _milestoneFrame->SetColor(isReached ? _currentFaction->MilestoneColor : _frameColorLocked);
  _milestoneBuildingImage->SetActive(isReached || isUnlocked);
  _milestoneBuildingImage->SetColor(isUnlocked ? Color::White() : _imageColorLocked);
  _milestoneBuildingAtlas->ChangeSprite("thumb-" + _flagName);
}

}  // namespace gearlock
