/*
 * Draws the mission's rewards when the screen starts, turns them into lines of text and raises the
 * finish event after five seconds. The draw happens in the model's constructor, so each new model
 * draws again.
 */
#include "game/rewards/result/UIEndgameController.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/core/events/GameEvent.h"
#include "game/data/definitions/FactionData.h"
#include "game/data/definitions/MissionData.h"
#include "game/mainmenu/treasure/TreasureDrafting.h"

namespace gearlock {

UIEndgameModel::UIEndgameModel(int tryRewardCount) {
  const MissionData& mission = MissionData::Current();
  // Without a treasure, or with a count of 0 or less, nothing is drawn and only the factions are
  // listed.
  if (mission.Treasure && tryRewardCount > 0)
    for (const TreasureReward& reward : TreasureDrafting(mission.Treasure).GetReward(tryRewardCount, false))
      ObtainedRewardNames.Add(reward.Name());
  // A negative number brings its own sign, so the plus is added only otherwise: 3 reads "+3", 0
  // "+0" and -2 "-2".
  for (const FactionReward& reward : mission.factionRewards)
    ObtainedRewardNames.Add(
        FormatPattern(reward.powerGained < 0 ? "{0} {1}" : "{0} +{1}", reward.faction->GetName(), reward.powerGained));
}

DESCRIBE(UIEndgameView) {
  FIELDS(_reward);
  REQUIRED(_reward);
}

// Without a model the text becomes empty, which clears earlier lines.
void UIEndgameView::Invalidate() {
  std::string lines;
  if (Model())
    for (const std::string& name : Model()->ObtainedRewardNames) lines += name + "\n";
  _reward->SetText(lines);
}

DESCRIBE(UIEndgameController) {
  FIELDS(_rewardCount, _view, _endgameFinishEvent);
  REQUIRED(_view);
}

void UIEndgameController::OnStart() {
  _view->Bind(Make<UIEndgameModel>(_rewardCount));
  CallLater(5, {this, [this] { RaiseIfSet(_endgameFinishEvent); }});
}

}  // namespace gearlock
