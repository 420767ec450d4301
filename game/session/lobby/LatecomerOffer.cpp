#include "engine/data/Text.h"
#include "engine/input/Input.h"
#include "game/core/ui/ScreenFocus.h"
#include "game/presentation/screens/UIConfirmationController.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/session/Role.h"
#include "game/session/SessionCrew.h"
#include "game/session/lobby/PlayerJoinModel.h"
#include "game/session/lobby/RoomNetworkHandler.h"

namespace gearlock {

/// Lets the host go on without players who don't get ready. Else a single stranger could keep the room from setting
/// off.
class LatecomerOffer : public Component {
  ENGINE_CLASS(LatecomerOffer, Component)

  void OnUpdate() override {
    const List<PlayerRef> latecomers = Latecomers();
    _inQuestion.RemoveWhere([&](const PlayerRef& player) { return !latecomers.Contains(player); });
    if (_inQuestion.IsEmpty()) TakeBackQuestion();
    _offer->SetActive(!latecomers.IsEmpty());
    if (_offer->IsActiveSelf() && PlayerJoinModel::GetPlayer(0).TakePress("UIJumpNext")) Ask();
  }
  void OnDisabled() override { TakeBackQuestion(); }

  static List<PlayerRef> Latecomers() {
    return Role::IsHost() && RoomNetworkHandler::Instance ? RoomNetworkHandler::Instance->Latecomers()
                                                          : List<PlayerRef>();
  }

  void Ask() {
    if (ScreenFocus::IsAsking()) return;
    _inQuestion = Latecomers();
    std::vector<std::string> names;
    for (const PlayerRef player : _inQuestion) names.push_back(SessionCrew::NameOf(player));
    _isAsking = true;
    ButtonChoiceVariable::Get()->ShowConfirmation(
        FormatPattern(GameTextManager::GetText("lobby-goOnQuestion"), Join(names, ", ")),
        {{{this, [this] { _isAsking = false; }}, GameTextManager::GetText("confirmation-no")},
         {{this, &Self::GoOn}, GameTextManager::GetText("confirmation-yes")}},
        0);
  }

  void TakeBackQuestion() {
    if (std::exchange(_isAsking, false)) UIConfirmationController::ForceClose();
  }

  /// A host whom that leaves alone goes on waiting for others.
  void GoOn() {
    _isAsking = false;
    const Ref<RoomNetworkHandler> room = RoomNetworkHandler::Instance;
    if (!room) return;
    if (room->Room().Count() == _inQuestion.Count() + 1) room->ProcessReadyStatusChange(Role::LocalPlayer(), false);
    for (const PlayerRef player : _inQuestion) room->SendAway(player);
  }

  Ref<SceneObject> _offer;

  bool _isAsking = false;
  List<PlayerRef> _inQuestion;  // those who were named, as long as they are late
};

DESCRIBE(LatecomerOffer) {
  FIELDS(_offer);
  REQUIRED(_offer);
  OPERATIONS(Ask);
}

}  // namespace gearlock
