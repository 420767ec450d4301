#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

class GameEvent;

/// Carries the end of the host's run to the clients, and what it brings.
class RunEndRelay : public NetworkBehaviour {
  ENGINE_CLASS(RunEndRelay, NetworkBehaviour)

 public:
  // On a client these do nothing, and don't call back.
  void SetRewardsDataNetworked(int winBonus, Callback<void()> onFinished) { SetBonusMoneyData(winBonus, onFinished); }
  void SetBonusMoneyData(int winBonus, Callback<void()> onFinished);
  void SetFactionRewardData(Callback<void()> onFinished);

  void RPC_SetModelWinBonus(int winBonus);
  void RPC_SetUpdatedFactions(bool show, std::string factionID);
  void RPC_UpdateFactionRewards(std::string factionID, int reward);
  void RPC_SetGameFinishedReward(int totalReward, int bonus);
  void RPC_EndWorldMapGame();
  void RPC_QuitWorldMap();

 private:
  Ref<GameEvent> _giveUpMultiplayerTrigger;
};

}  // namespace gearlock
