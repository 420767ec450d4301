#pragma once
#include "game/core/AssetPath.h"
#include "game/rewards/faction/UIFactionModel.h"

namespace gearlock {

class GameEvent;
class UIFactionView;

/// Shows, after a won mission, how the factions' power has changed.
class UIFactionController : public Component {
  ENGINE_CLASS(UIFactionController, Component)

 public:
  const Shared<UIFactionModel>& Model() const { return _model; }
  void Open();
  void Close();

  // Each of these adds the rewards, and so does SaveDataFactionPower, which the game wires: use only one of them.
  void OnMissionFinished(bool isWinning);
  void ApplyFactionReward() { _model->CalculateMissionFactionReward(); }
  void EndingCalculate() { ApplyFactionReward(); }

 private:
  ASSET(SceneObject, ViewTemplate, "/Faction/Prefab_Faction_View");

  void OnStart() override;
  void Finish();

  Ref<UIFactionView> _view;  // made from its template when unset
  Ref<GameEvent> _onShowFactionFinishedEvent;

  Shared<UIFactionModel> _model = Make<UIFactionModel>();
};

}  // namespace gearlock
