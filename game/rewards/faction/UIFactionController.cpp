#include "game/rewards/faction/UIFactionController.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/data/definitions/FactionData.h"
#include "game/data/registry/FactionExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/SaveGameFlagVariable.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/rewards/faction/UIFactionView.h"

namespace gearlock {

DESCRIBE(UIFactionController) {
  FIELDS(_view, _onShowFactionFinishedEvent);
  OPERATIONS(Open, Close, OnMissionFinished, ApplyFactionReward, EndingCalculate);
}

void UIFactionController::OnStart() {
  if (_view && !_view->Model()) Close();
}

void UIFactionController::Open() {
  if (!_model->IsFactionRewardShouldBeDisplayed()) return Finish();
  if (!_view) _view = Copy(ViewTemplate(), {.parent = &GetObject()})->Find<UIFactionView>();
  _view->Activate();
  _view->Bind(_model);
  _view->StartAnimate(_model->UpdatedFactions(), {this, &Self::Finish});
}

void UIFactionController::Finish() {
  Close();
  RaiseIfSet(_onShowFactionFinishedEvent);
}

void UIFactionController::Close() {
  if (_view) _view->Deactivate();
}

void UIFactionController::OnMissionFinished(bool isWinning) {
  if (isWinning) ApplyFactionReward();
}

void UIFactionController::ShowClients(WorldMapTankBehaviorRPC& relay) const {
  if (!_model->IsFactionRewardShouldBeDisplayed()) return;
  for (const auto& [id, isChanged] : _model->UpdatedFactions()) relay.RPC_SetUpdatedFactions(isChanged, id);
  for (const auto& [id, reward] : _model->GetFactionRewards()) relay.RPC_UpdateFactionRewards(id, reward);
  for (const Ref<FactionData>& faction : FactionExtension::GetAllFactionData()) {
    if (!faction || !faction->Unlocked()) continue;
    relay.RPC_SetFactionPower(faction->GetID(), _model->GetFactionPower(faction->GetID()));
    for (const std::string& flag : faction->FactionMilestoneFlags)
      relay.RPC_SetUpdatedFactions(SaveGameExtension::GetGameFlags()->GetFlag(flag), flag);
  }
}

void UIFactionController::SetFactionRewardNetwork(const std::string& factionID, int reward) {
  if (_model->isValueSetNetworked) _model->rewardsNetworkDict.Set(factionID, reward);
}

}  // namespace gearlock
