#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/story/text/GameTextManager.h"

namespace gearlock {

/// Tells everybody in a room what the host has chosen. A guest hears of it a moment after joining.
class LobbyPlanView : public Component {
  ENGINE_CLASS(LobbyPlanView, Component)

  void OnUpdate() override {
    const Ref<TankVariable> tank = Role::IsConnected() ? TankVariable::Get(Matchmaker::Instance->TankId) : nullptr;
    const std::string mission = tank ? Matchmaker::Instance->_MissionData->MissionTitle() : "";
    _plate->SetActive(!mission.empty());
    if (!mission.empty())
      _text->SetText(FormatPattern(GameTextManager::GetText("lobby-plan"), mission, tank->GetName()));
  }

  Ref<SceneObject> _plate;
  Ref<Label> _text;
};

DESCRIBE(LobbyPlanView) {
  FIELDS(_plate, _text);
  REQUIRED(_plate, _text);
}

}  // namespace gearlock
