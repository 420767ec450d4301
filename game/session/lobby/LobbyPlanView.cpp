#include "engine/data/Text.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "game/core/ui/ScreenFocus.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/mainmenu/launch/TankDetailController.h"
#include "game/mainmenu/selection/HeroSelectionButtonView.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/session/Role.h"
#include "game/session/lobby/PlayerJoinModel.h"
#include "game/session/matchmaking/Matchmaker.h"

namespace gearlock {

/// Tells everybody in a room what the host has chosen. A guest hears of it a moment after joining. The poster of
/// whoever sends the crew shows the tank that they will sit in.
class LobbyPlanView : public Component {
  ENGINE_CLASS(LobbyPlanView, Component)

  void OnStart() override {
    _poster->SetupEvent({}, {this, &Self::ShowTank});
    // Else the next press would be the poster's, and not make its player ready.
    _poster->GetObject().Add<ControlEvents>()->onPointerExit += {this, &Self::LeavePoster};
  }

  void OnUpdate() override {
    const Ref<TankVariable> tank = Tank();
    const std::string mission = tank ? Matchmaker::Instance->_MissionData->MissionTitle() : "";
    _plate->SetActive(!mission.empty());
    if (mission.empty()) return _tank->Close();
    _text->SetText(FormatPattern(GameTextManager::GetText("lobby-plan"), mission, tank->GetName()));
    const Ref<NPCData> giver = Matchmaker::Instance->_MissionData->Hero();
    if (_poster->GetHeroData() != giver) ShowGiver(giver);
    if (!ScreenFocus::IsAsking() && PlayerJoinModel::GetPlayer(0).TakePress("UIJumpPrevious")) ShowTank(giver);
  }
  void OnDisabled() override { _tank->Close(); }

  static Ref<TankVariable> Tank() {
    return Role::IsConnected() ? TankVariable::Get(Matchmaker::Instance->TankId) : nullptr;
  }

  void ShowGiver(const Ref<NPCData>& giver) {
    const auto poster = Make<HeroSelectionButtonModel>();
    poster->HeroData = giver;
    _poster->Bind(poster);
  }

  void ShowTank(Ref<NPCData> giver) {
    if (giver) _tank->OpenInfo(giver, Tank(), {this, &Self::LeavePoster});
  }
  void LeavePoster() { EventSystem::ClearFocus(); }

  Ref<SceneObject> _plate;
  Ref<Label> _text;
  Ref<HeroSelectionButtonView> _poster;
  Ref<TankDetailController> _tank;
};

DESCRIBE(LobbyPlanView) {
  FIELDS(_plate, _text, _poster, _tank);
  REQUIRED(_plate, _text, _poster, _tank);
}

}  // namespace gearlock
