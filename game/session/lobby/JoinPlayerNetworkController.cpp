#include "game/session/lobby/JoinPlayerNetworkController.h"

#include "engine/data/Text.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/online/Application.h"
#include "game/core/events/GameEvent.h"
#include "game/session/Role.h"
#include "game/session/SessionCrew.h"
#include "game/session/lobby/PlayerDisconnectController.h"
#include "game/session/lobby/PlayerJoinController.h"
#include "game/session/lobby/UIPlayerCharacter.h"
#include "game/session/lobby/UIPlayerCharacterJoin.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/worldmap/view/WorldMapController.h"

namespace gearlock {

DESCRIBE(JoinPlayerNetworkController) {
  FIELDS(PlayerJoinController_, _Trigger_Multiplayer_Tank_Selection_Back, _Trigger_Multiplayer_Mission_Selection_Back);
  OPERATIONS(ButtonDisconnect, CheckAllPlayerIsSign, AddPlayerNetwork, UnselectPlayer, ResetStateOnShutDown);
}

Ref<UIPlayerCharacterJoin> JoinPlayerNetworkController::Panel() const { return PlayerJoinController_->View(); }

PlayerJoinModel& JoinPlayerNetworkController::Model() const { return *PlayerJoinController_->Model(); }

List<Ref<UIPlayerCharacter>> JoinPlayerNetworkController::Cards() const {
  return PlayerJoinController_ ? Panel()->playerCharacterUI : List<Ref<UIPlayerCharacter>>();
}

Ref<UIPlayerCharacter> JoinPlayerNetworkController::CardAt(int index) const {
  const List<Ref<UIPlayerCharacter>> cards = Cards();
  return index >= 0 && index < cards.Count() ? cards[index] : nullptr;
}

Ref<UIPlayerCharacter> JoinPlayerNetworkController::CardOf(int playerId) const {
  return CardAt(Cards().FindIndex([&](const auto& card) { return card->NetworkId() == playerId; }));
}

int JoinPlayerNetworkController::myNetworkID() { return Role::LocalPlayer().id; }

// The room's packages.

void JoinPlayerNetworkController::ClientReceiveRoomData(int ticketID,
                                                        const List<PlayerNetworkRoomData>& roomDataNetwork) {
  if (_closedRoom) return Logger::Log("[Client] Room is closed, won't process incoming data");
  const bool isNewer = ticketID > _currentTicketVersion;
  Logger::Log(fmt::format("[Client] Recieve new ticket data: {}, current version: {}, isValid: {}", ticketID,
                          _currentTicketVersion, isNewer));
  if (!isNewer) return;

  RoomData room;
  List<int> takenCards;
  for (const PlayerNetworkRoomData& seat : roomDataNetwork) {
    if (seat.playerID <= 0) continue;
    if (!CardAt(seat.viewID) || takenCards.Contains(seat.viewID) || room.Contains(seat.playerID) ||
        seat.characterID < 0)
      return LogWarning(fmt::format("[Multiplayer] Room package {} was dropped", ticketID));
    takenCards.Add(seat.viewID);
    room.Add(seat.playerID, seat);
    Logger::Log(fmt::format("[Client] existing player data: id = {}, viewId = {}, characterID = {}, isReady = {}",
                            seat.playerID, seat.viewID, seat.characterID, seat.isReady));
  }
  _currentTicketVersion = ticketID;
  ProcessRoomDatas(room);
}

/// The panel hears of the room once, when all of it is in place: half of it might look as if everybody were ready.
void JoinPlayerNetworkController::ProcessRoomDatas(const RoomData& room) {
  if (!RoomNetworkHandler::Instance) return Logger::LogError("Room network handler is null");
  ClearCards();
  for (const auto& [id, seat] : room) {
    CardAt(seat.viewID)->Init_network_id(id);
    Logger::Log(fmt::format("register view {} with network id: {}", seat.viewID, id));
  }
  const Ref<UIPlayerCharacter> own = myCharacterView();
  if (!own)
    return Logger::LogError(
        "My character view cannot be null, make sure the network id on UIPlayerCharacter have been set");

  for (int nextPlayer = 1; const auto& card : Cards()) BindCard(*card, card == own ? 0 : nextPlayer++);
  for (const auto& card : Cards()) {
    if (const PlayerNetworkRoomData* seat = room.Find(card->NetworkId()))
      ShowSeat(*card, *seat);
    else
      card->NetworkedSetReadyVisual(false);
  }
  _shownRoom = room;
  Panel()->OnPlayerReady();
}

void JoinPlayerNetworkController::ClearCards() {
  for (int seat = 0; const auto& card : Cards()) {
    Model().QuitPlayer(seat);
    card->InitID(seat++);
    card->Init_network_id(-1);
    card->SetArrowActive(false);
    card->SetActiveControl(false);
    card->EnableMyCharacterIndicator(false);
  }
}

void JoinPlayerNetworkController::BindCard(UIPlayerCharacter& card, int localPlayer) {
  const bool isOwn = localPlayer == 0;
  card.InitID(localPlayer);
  card.SetActiveControl(isOwn);
  card.EnableMyCharacterIndicator(isOwn);
  if (isOwn) Model().GiveAllControllersTo(0);
  if (!card.haveNetworkInitiated()) return;
  Model().AddPlayer(localPlayer);
  PlayerJoinModel::GetPlayer(localPlayer).SetPlaying(isOwn);  // the others sit at their own devices
}

void JoinPlayerNetworkController::ShowSeat(UIPlayerCharacter& card, const PlayerNetworkRoomData& seat) {
  card.SetNetworkedCharacter(seat.characterID);
  SessionCrew::Remember(seat.playerRef, card.FocusedCharacter());
  card.SetBGColor(Matchmaker::Instance->GetPlayerColor(seat.playerRef));
  card.SetPlayerIDText(card.ChildIndex + 1);
  card.SetReady(seat.isReady);
  if (seat.isReady != _shownRoom.Get(seat.playerID).isReady) card.PlayReadyFeedback();
}

void JoinPlayerNetworkController::UpdatePlayerView(PlayerRef player, Color color) {
  const Ref<UIPlayerCharacter> card = CardOf(player.id);
  if (!card) return;
  Logger::Log(fmt::format("Updating color for player {} with color ({}, {}, {}, {})", player.id, color.r, color.g,
                          color.b, color.a));
  card->SetBGColor(color);
}

// Messages between the cards of different devices.

void JoinPlayerNetworkController::SentDataCharacterChange(int id, int childIndex, int focus_id) {
  if (Role::IsConnected() && id == myNetworkID())
    Matchmaker::Instance->BroadcastCharacterChange(id, childIndex, focus_id);
}

void JoinPlayerNetworkController::SetDataCharacterChange(int id, int childIndex, int focus_id) {
  Logger::Log(fmt::format("SetDataCharacterChange: {}{}{}", id, childIndex, focus_id));
  const Ref<UIPlayerCharacter> card = CardAt(childIndex);
  const bool isHero = card && focus_id >= 0 && focus_id < Model().AvailableCharacter().Count();
  if (isHero && id != myNetworkID() && card->NetworkId() == id) card->SetNetworkedCharacter(focus_id);
}

void JoinPlayerNetworkController::GetSelectedOkData(const std::string& data) {
  if (const Ref<UIPlayerCharacter> card = CardAt(ParseInt(data).value_or(-1))) card->Invalidate();
}

// Around the countdown.

void JoinPlayerNetworkController::SetClosedRoom(bool closed) {
  _closedRoom = closed;
  Logger::Log(fmt::format("closed room set to: {}", closed));
  for (const auto& card : Cards()) card->Invalidate();
}

static void AnnounceClosed(bool closed) {
  const Ref<RoomNetworkHandler> handler = RoomNetworkHandler::Instance;
  if (!handler) return;
  handler->RPC_NotifyRoomIsClosed(closed);
  handler->CanProcessRoomData(!closed);
}

void JoinPlayerNetworkController::SetRoomClosed() {
  if (!Role::IsHost() || _closedRoom) return;
  NetworkRunner& runner = *Matchmaker::Instance->Runner();
  LobbyVisible = runner.IsVisible();
  LobbyOpen = runner.IsOpen();
  AnnounceClosed(true);
  runner.SetVisible(false);
  runner.SetOpen(false);
  Logger::Log("Room is now closed");
}

void JoinPlayerNetworkController::SetRoomOpen() {
  if (!Role::IsHost() || !_closedRoom) return;
  NetworkRunner& runner = *Matchmaker::Instance->Runner();
  AnnounceClosed(false);
  runner.SetVisible(LobbyVisible);
  runner.SetOpen(LobbyOpen);
  Logger::Log("Room is now open");
}

void JoinPlayerNetworkController::CheckAllPlayerIsSign() {
  checkSignCoroutine.Stop();
  checkSignCoroutine = StartRoutine(CheckSeats());
}

Routine JoinPlayerNetworkController::CheckSeats() {
  co_await Seconds(3);
  if (!Role::IsHost() || !RoomNetworkHandler::Instance) co_return;
  for (PlayerRef player : Matchmaker::Instance->Runner()->ActivePlayers()) {
    if (CardOf(player.id)) continue;
    Logger::Log(fmt::format("Player {} is not found in player character UI, removing from active players", player.id));
    RoomNetworkHandler::Instance->SendAway(player);
  }
}

void JoinPlayerNetworkController::AddPlayerNetwork() {
  if (!Matchmaker::Instance || !Matchmaker::Instance->isConnected()) return;
  const int seat = Matchmaker::Instance->GetPlayerIndex(1) - 1;
  Logger::Log(fmt::format("AddPlayerNetwork user_idx: {}", seat));
  if (!CardAt(seat)) return;  // ids go on counting when players come and go
  if (seat != 0) {
    for (int player = 0; player < Model().MaxPlayer(); ++player) Model().QuitPlayer(player);
    Model().AddPlayer(seat);
    Model().SetPlayerController(seat, PlayerJoinModel::SystemPlayer().LastActiveController());
  }
  for (const auto& card : Cards()) card->SetActiveControl(card == CardAt(seat));
}

void JoinPlayerNetworkController::UnselectPlayer(int i) {
  Cards()[i]->Unassign();
  Model().SetModelDirty();
  Panel()->HideCharacter(i);
  if (!Role::IsConnected()) Panel()->CheckAllReady();  // or the countdown would take them along without a hero
}

// The end of a session.

void JoinPlayerNetworkController::HostDisconnect() {
  using Status = Matchmaker::RoomCreationStatus;
  if (instance) instance->ResetCurrentTicketVersion();
  Application::Current().SetScreenMaySleep(true);
  const Status status = Matchmaker::Instance->CurrentRoomStatus();
  if (status == Status::Creating || status == Status::GameFinished) return;
  if (instance && IsSceneLoaded("MainMenuScene"))
    instance->ResetStateOnShutDown(true);
  else if (const auto worldMap = SceneManager::FindFirst<WorldMapController>(true))
    worldMap->CleanmapObj();
}

void JoinPlayerNetworkController::LeaveSession() {
  const Ref<Matchmaker> matchmaker = Matchmaker::Instance;
  if (!matchmaker || !(Role::IsConnected() || matchmaker->IsCreatingRoom())) return;
  if (instance) instance->ResetStateOnShutDown(true);
  matchmaker->CancelJoining();
}

void JoinPlayerNetworkController::ResetStateOnShutDown(bool clear_player) {
  Logger::Log("ResetStateOnShutDown");
  if (!PlayerJoinController_) return;
  if (PlayerDisconnectController::Instance) PlayerDisconnectController::Instance->Dismiss();
  checkSignCoroutine.Stop();
  PlayerJoinController_->SetVisibility(false);
  ClearCards();
  _shownRoom.Clear();
  for (const auto& card : Cards()) card->SetArrowActive(true);
  if (clear_player) Panel()->UnassignCharacter();
  Panel()->HideAllCharacter();
  Model().AddPlayer_multi(0);
  Model().GiveAllControllersTo(0);
}

Routine JoinPlayerNetworkController::GoToMainMenu() {
  co_await Seconds(0.25f);
  RaiseIfSet(_Trigger_Multiplayer_Tank_Selection_Back);
  co_await Seconds(0.25f);
  RaiseIfSet(_Trigger_Multiplayer_Mission_Selection_Back);
}

}  // namespace gearlock
