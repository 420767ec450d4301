#include "engine/data/Text.h"
#include "engine/input/Input.h"
#include "game/core/ui/ScreenFocus.h"
#include "game/data/definitions/ButtonChoiceVariable.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/session/Role.h"
#include "game/session/SessionCrew.h"
#include "game/session/lobby/JoinPlayerNetworkController.h"
#include "game/session/lobby/PlayerJoinModel.h"

namespace gearlock {

/// Lets the host go on without players who don't get ready. Else a single stranger could keep the room from setting
/// off.
class LatecomerOffer : public Component {
  ENGINE_CLASS(LatecomerOffer, Component)

  void OnUpdate() override {
    _offer->SetActive(!Latecomers().IsEmpty());
    if (_offer->IsActiveSelf() && PlayerJoinModel::GetPlayer(0).TakePress("UIJumpNext")) Ask();
  }

  static List<PlayerRef> Latecomers() {
    return Role::IsHost() && RoomNetworkHandler::Instance ? RoomNetworkHandler::Instance->Latecomers()
                                                          : List<PlayerRef>();
  }

  void Ask() {
    if (ScreenFocus::IsAsking()) return;
    _inQuestion = Latecomers();
    std::vector<std::string> names;
    for (const PlayerRef player : _inQuestion) names.push_back(SessionCrew::NameOf(player));
    ButtonChoiceVariable::Get()->Ask({
        .Text = FormatPattern(GameTextManager::GetText("lobby-goOnQuestion"), Join(names, ", ")),
        .OnYes = {this, &Self::GoOn},
        .IsLoss = true,
        .MakesSense = {this, &Self::IsAnyOfThemLate},
    });
  }

  bool IsAnyOfThemLate() {
    const List<PlayerRef> latecomers = Latecomers();
    _inQuestion.RemoveWhere([&](const PlayerRef& player) { return !latecomers.Contains(player); });
    return IsActiveAndEnabled() && !_inQuestion.IsEmpty();
  }

  void GoOn() {
    if (!RoomNetworkHandler::Instance) return;
    for (const PlayerRef player : _inQuestion) RoomNetworkHandler::Instance->SendAway(player);
  }

  Ref<SceneObject> _offer;

  List<PlayerRef> _inQuestion;  // those who were named, as long as they are late
};

DESCRIBE(LatecomerOffer) {
  FIELDS(_offer);
  REQUIRED(_offer);
  OPERATIONS(Ask);
}

/// Tells whoever keeps a ready host waiting that the others may go on without them.
class LatecomerWarning : public Component {
  ENGINE_CLASS(LatecomerWarning, Component)

  void OnUpdate() override {
    constexpr float kTimeToGetReady = 5;
    const Ref<JoinPlayerNetworkController> lobby = JoinPlayerNetworkController::instance;
    _seconds = lobby && lobby->KeepsHostWaiting() ? _seconds + Time::UnscaledDelta() : 0;
    _warning->SetActive(_seconds > kTimeToGetReady);
  }

  Ref<SceneObject> _warning;
  float _seconds = 0;
};

DESCRIBE(LatecomerWarning) {
  FIELDS(_warning);
  REQUIRED(_warning);
}

}  // namespace gearlock
