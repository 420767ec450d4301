/*
 * Runs a panel of rows, each with a name and a value, that its owner fills. Init ties the tab
 * buttons to the owner's callbacks; a pressed tab calls back, and the owner answers with
 * DisplayInfo, which replaces the rows and opens the panel.
 */
#include "game/tools/missiongraph/MissionBranchingInfoWindowView.h"

#include "engine/ui/Button.h"
#include "engine/ui/Rectangle.h"
#include "game/tools/ToolWidgets.h"

namespace gearlock {

DESCRIBE(MissionBranchingInfoWindowView) {
  FIELDS(tabButtonProjectile, tabButtonTank, tabButtonNPC, tabButtonRelic, tabButtonFactionPower, tabCloseButton,
         contentElementTemplate, contentParent);
  REQUIRED(tabButtonProjectile, tabButtonTank, tabButtonNPC, tabButtonRelic, tabCloseButton, contentElementTemplate,
           contentParent);
}

// Handlers are added and not replaced, so this is to be called once; after a second call each
// press would run two callbacks.
void MissionBranchingInfoWindowView::Init(Action onProjectilePress, Action onTankPress, Action onNPCPress,
                                          Action onRelicPress, Action onFactionPowerPress) {
  tabButtonProjectile->onClick += onProjectilePress;
  tabButtonTank->onClick += onTankPress;
  tabButtonNPC->onClick += onNPCPress;
  tabButtonRelic->onClick += onRelicPress;
  // The one tab that may be left unset, which is why REQUIRED does not name it.
  if (tabButtonFactionPower) tabButtonFactionPower->onClick += onFactionPowerPress;
  tabCloseButton->onClick += {this, &Self::HideInfo};
}

void MissionBranchingInfoWindowView::DisplayInfo(const Rows& rows) {
  contentParent->SetActive(true);
  // The rows of the previous tab go first, or the new ones would be added below them. With no new
  // rows the panel opens empty.
  DestroyObjects(activeContentElements);
  for (const auto& [key, value] : rows) {
    const Ref<Rectangle> row = activeContentElements.Add(CopyBeside(contentElementTemplate));
    // Labels are told apart by their order below the row: the first takes the key, the second the
    // value.
    const List<Ref<Label>> labels = row->GetObject().FindAllBelow<Label>(true);
    labels[0]->SetText(key);
    labels[1]->SetText(value);
  }
}

}  // namespace gearlock
