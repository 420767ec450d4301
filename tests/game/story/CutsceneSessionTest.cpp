/*
 * Runs games joined in one room over a bad line and checks that guests follow the cutscenes of the
 * host. The host starts a cutscene, a relay object that it has spawned carries word to the guests,
 * and key presses then let one side read ahead, fall behind or skip. Whatever the pace, guests
 * should end with the host, see the same finds and get a gift once. Content has to be added to
 * every game before it is used, and the relay is spawned after joining. State is read inside
 * `room.On`, which makes the game in question the current one.
 */
#include "engine/render/Camera.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/CutsceneExtension.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/ProjectileExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/scenes/pause/PauseDetailItemView.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/story/cutscene/CutsceneData.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/story/cutscene/CutsceneRelay.h"
#include "game/story/cutscene/dialogue/DialogueBox.h"
#include "tests/support/Seat.h"
#include "tests/support/TestRoom.h"
#include "tests/support/Texts.h"

namespace gearlock {
namespace {

// Gives the player of whichever game `room.On` has made current, so it belongs inside such a call.
// The scene must hold a `Story/CutscenePlayer`, as the instance is used unchecked.
CutscenePlayer& Player() { return *CutscenePlayer::instance.Get(); }

TEST(CutsceneInASession, GuestsWatchAndComeOutWithTheHost) {
  TestRoom room(kBadLine);
  room.AddGames(3, [] {
    AssetStore::Current().AddTemplate(
        "Relay", R"({ "components": { "NetworkObject": {}, "WorldMapTankBehaviorRPC": {}, "CutsceneRelay": {} } })");
    AssetStore::Current().AddData("Cutscenes", R"({
      "Brief": { "class": "CutsceneData", "_commands": [{ "say": "", "text": "cutscene-skip", "seconds": 2 }] },
      "Shop": { "class": "CutsceneData", "_commands": [
        { "merchantInteraction": true }, { "say": "", "text": "cutscene-skip", "seconds": 4 }] } })");
    SceneManager::Current().LoadText(R"([{ "template": "Story/CutscenePlayer" }])");
  });
  room.Join();
  // Only the host spawns the relay; the half second after it lets the object reach the guests.
  room.On(0, [&] { room.Runner(0).Spawn(AssetStore::Load<SceneObject>("Relay")); });
  room.StepSeconds(0.5f);
  // One name and a comma for each game, in order, so a single comparison covers all three. A game
  // that plays nothing adds just the comma, hence ",,," at the end.
  const auto playing = [&] {
    std::string names;
    for (int game = 0; game < 3; ++game) names += room.On(game, [] { return Player().CutscenePlayed; }) + ",";
    return names;
  };

  // The stop that ends the first must not end the second, at whose first command the guests wait for the host.
  int completions = 0;
  // The second cutscene starts inside the callback of the first, so the end of one and the start
  // of the next are sent right after each other.
  room.On(0, [&] {
    Player().PlayCutscene(CutscenePlayer::GetCutsceneData("Brief"), [&] {
      Player().PlayCutscene(CutscenePlayer::GetCutsceneData("Shop"), [&] { ++completions; });
    });
  });
  // The looks fall well inside each phase: the line of Brief lasts 2 seconds and is seen after 1,
  // that of Shop lasts 4 and is seen after about 2, and after 8 seconds in all both are over.
  room.StepSeconds(1);
  EXPECT_EQ(playing(), "Brief,Brief,Brief,");
  room.StepSeconds(3);
  EXPECT_EQ(playing(), "Shop,Shop,Shop,");
  room.StepSeconds(4);
  EXPECT_EQ(playing(), ",,,");
  EXPECT_EQ(completions, 1);
  EXPECT_FALSE(room.On(1, [] { return Player().rootTransform->IsActiveSelf(); }));
}

// Both games are marked as finished and both ask for the cutscene. The host still gets it for
// itself, while the guest neither hears of it nor starts one by its own call.
TEST(CutsceneInASession, AfterTheRunGuestsAreToldNothingMore) {
  TestRoom room(kBadLine);
  room.AddGames(2, [] { SceneManager::Current().LoadText(R"([{ "template": "Story/CutscenePlayer" }])"); });
  room.Join();
  for (const int game : {0, 1}) {
    room.Keeper(game).SetCurrentRoomStatus(Matchmaker::RoomCreationStatus::GameFinished);
    room.On(game, [] { CutscenePlayer::Play(CutscenePlayer::GetCutsceneData("Wreck")); });
  }
  EXPECT_TRUE(room.On(0, CutsceneExtension::IsCutscenePlaying));
  EXPECT_FALSE(room.On(1, CutsceneExtension::IsCutscenePlaying));
}

// The shared start of the tests below: the relay template is known to every game before the host
// spawns it, and the scene has the confirmation and pause screens that skipping, leaving and the
// cards of finds rely on.
void OpenRoad(TestRoom& room, int games) {
  room.AddGames(games, [] {
    AssetStore::Current().AddTemplate(
        "Relay", R"({ "components": { "NetworkObject": {}, "WorldMapTankBehaviorRPC": {}, "CutsceneRelay": {} } })");
    SceneManager::Current().LoadText(
        R"([{ "template": "Theme/Events" }, { "template": "UI/Global/Confirmation" },
            { "template": "UI/Pause/Pause" }, { "template": "Story/CutscenePlayer" }])");
  });
  room.Join();
  room.On(0, [&] { room.Runner(0).Spawn(AssetStore::Load<SceneObject>("Relay")); });
  room.StepSeconds(0.5f);
}

TEST(CutsceneInASession, AGuestWhoReadsOrSkipsSeesTheShotThatTheCrewFinds) {
  for (const bool skips : {false, true}) {
    TestRoom room(kBadLine);
    OpenRoad(room, 2);
    // The shell goes into the bank of the host alone, so what the guest shows later must have come
    // over the line.
    room.On(0, [] {
      VariableGetter::GetCurrentCurrentProjectileBank()->AddNewProjectile(
          ProjectileExtension::GetProjectile("EmberShell"));
      // The guests are told by name through the relay, while the host plays data that it has
      // created from the same cutscene.
      WorldMapTankBehaviorRPC::OnHost<CutsceneRelay>()->RPC_SendWorldNPCCutscene("Wreck", "", {});
      CutscenePlayer::Play(CutsceneData::Create(CutscenePlayer::GetCutsceneData("Wreck")));
    });
    room.StepSeconds(4);
    room.Press(0, KeyCode::Return);
    if (!skips) room.Press(1, KeyCode::Return);
    room.StepSeconds(4);
    // Escape asks whether to skip, Left moves to the yes and Return confirms. The other round
    // simply reads on.
    if (skips)
      for (const KeyCode key : {KeyCode::Escape, KeyCode::LeftArrow, KeyCode::Return}) room.Press(1, key, 20);
    else
      room.Press(1, KeyCode::Return);
    room.StepSeconds(2);
    const std::string found =
        room.On(0, [] { return VariableGetter::GetCurrentCurrentProjectileBank()->Value().Last()->GetID(); });
    // The last entry would still be the shell if nothing had been found, and the comparison below
    // would then prove little.
    EXPECT_NE(found, "EmberShell");
    // Without a card the guest yields an empty name, so a missing card fails the comparison
    // instead of ending in a null access.
    EXPECT_EQ(room.On(1,
                      [] {
                        const auto card = SceneManager::FindFirst<PauseDetailItemProjectileView>();
                        return card ? card->BaseModel().As<PauseDetailProjectileModel>()->GetName() : "";
                      }),
              room.On(0, [&] { return ProjectileExtension::GetProjectile(found)->GetName(); }))
        << skips;
  }
}

// The guest never presses a key and is still at the untimed line when the host finishes. The
// command after that line, which hides the guide, has to take effect for the guest all the same.
TEST(CutsceneInASession, AGuestWhoIsBehindGetsTheStageThatItLeaves) {
  TestRoom room(kBadLine);
  OpenRoad(room, 2);
  for (const int game : {0, 1})
    room.On(game, [&] {
      AssetStore::Current().AddTemplate("Characters/Guide", R"({ "name": "Guide" })");
      AssetStore::Current().AddData("StageData", R"({ "Room": { "class": "GameStageData", "size": [4, 4] } })");
      AssetStore::Current().AddData("Cutscenes", R"({ "Tour": { "class": "CutsceneData", "_commands": [
        { "spawnObject": "Guide", "at": [1, 0, 1] },
        { "say": "", "text": "cutscene-skip" },
        { "charSetActive": "Guide", "active": false } ] } })");
      room.Game(game).Load(R"([ { "components": { "Camera": {}, "GameStageManager": {} } },
        { "name": "Room", "components": { "GameStage": { "data": "StageData/Room" } } } ])");
    });
  const auto hasGuide = [&](int game) {
    return room.On(game, [] { return static_cast<bool>(SceneManager::FindByName("Guide-0")); });
  };
  room.On(0, [] { CutscenePlayer::Play(CutscenePlayer::GetCutsceneData("Tour")); });
  room.StepSeconds(3);
  EXPECT_TRUE(hasGuide(0) && hasGuide(1));
  // The first press shows the whole line, the second goes on.
  for (int i = 0; i < 2; ++i) room.Press(0, KeyCode::Return);
  room.StepSeconds(1);
  EXPECT_FALSE(hasGuide(0));
  EXPECT_FALSE(hasGuide(1));
}

TEST(CutsceneInASession, AGuestWhoReadsAheadOfAFindStillSeesIt) {
  TestRoom room(kBadLine);
  OpenRoad(room, 2);
  const auto showsCard = [&] {
    return room.On(1, [] { return static_cast<bool>(SceneManager::FindFirst<PauseDetailItemProjectileView>()); });
  };
  room.On(0, [] {
    VariableGetter::GetCurrentCurrentProjectileBank()->AddNewProjectile(
        ProjectileExtension::GetProjectile("EmberShell"));
    CutscenePlayer::Play(CutscenePlayer::GetCutsceneData("Wreck"));
  });
  room.StepSeconds(3);
  // More presses than there is to read before the find. The guest has to stop there, since the
  // host has not yet come to it, and the surplus presses may not bring up a card.
  for (int i = 0; i < 6; ++i) room.Press(1, KeyCode::Return);
  room.StepSeconds(2);
  EXPECT_FALSE(showsCard());
  EXPECT_TRUE(room.On(1, [] { return static_cast<bool>(SceneManager::FindByName("Host note")); }));

  // Now the host reaches the find, and the guest's next presses lead to the card it was waiting
  // for.
  for (int i = 0; i < 2; ++i) room.Press(0, KeyCode::Return);
  room.StepSeconds(2);
  for (int i = 0; i < 2; ++i) room.Press(1, KeyCode::Return);
  room.StepSeconds(1);
  EXPECT_TRUE(showsCard());
}

TEST(CutsceneInASession, AGuestReadsWhichCurseComesWithADraft) {
  TestRoom room(kBadLine);
  OpenRoad(room, 2);
  room.On(0, [] { CutscenePlayer::Play(CutscenePlayer::GetCutsceneData("Shrine")); });
  room.StepSeconds(3);
  // Only the guest presses, so it reads on to the name of the curse while the host is still at the
  // start.
  for (int i = 0; i < 4; ++i) room.Press(1, KeyCode::Return, 60);
  EXPECT_TRUE(room.On(1, [] { return Shows("Tinder"); }));
}

TEST(CutsceneInASession, AGuestWhoHasReadAheadCanAskToLeave) {
  TestRoom room(kBadLine);
  OpenRoad(room, 2);
  for (int game : {0, 1}) room.On(game, SitDown);
  room.On(0, [] { CutscenePlayer::Play(CutscenePlayer::GetCutsceneData("Roadblock")); });
  room.StepSeconds(3);
  // Enough presses to leave the guest waiting for the host. Escape then has to offer leaving the
  // crew.
  for (int line = 0; line < 14; ++line) room.Press(1, KeyCode::Return, 54);
  room.Press(1, KeyCode::Escape, 60);
  EXPECT_TRUE(room.On(1, [] { return Shows("Leave the crew?"); }));
}

TEST(CutsceneInASession, AGuestWhoSkipsAVisitGetsItsGiftOnceAndWaitsForTheHost) {
  TestRoom room(kBadLine);
  OpenRoad(room, 3);
  // Each id is appended, so a gift given twice would read "TinderTinder" and one that never came
  // would be empty.
  std::string gifts[3];
  for (int game = 0; game < 3; ++game)
    room.On(game, [&] {
      // The loop variable is copied into the listener, which is called long after the loop has
      // ended.
      VariableGetter::GetAddModifierTrigger()->RegisterOnRaise([&, game](std::string id) { gifts[game] += id; });
    });
  const auto isPlaying = [&](int game) { return room.On(game, CutsceneExtension::IsCutscenePlaying); };

  int completions = 0;
  room.On(0, [&] {
    SitDown();
    const Ref<CutsceneData> visit = CutsceneData::Create(CutscenePlayer::GetCutsceneData("Shrine"));
    WorldMapTankBehaviorRPC::OnHost<CutsceneRelay>()->RPC_SendWorldNPCCutscene("Shrine", "", {});
    CutscenePlayer::Play(visit, [&] { ++completions; });
  });
  room.StepSeconds(2);
  for (int guest : {1, 2})
    EXPECT_TRUE(room.On(guest, [] { return static_cast<bool>(SceneManager::FindFirst<DialogueBox>()); }));
  // Guest 1 alone skips; guest 2 presses nothing for the whole test, so both ways of getting the
  // gift are covered.
  for (const KeyCode key : {KeyCode::Escape, KeyCode::LeftArrow, KeyCode::Return}) room.Press(1, key);
  room.StepSeconds(2);
  EXPECT_TRUE(room.On(1, [] { return Player().wasLastCutsceneSkipped; }));
  // Skipping does not take the guest out of the cutscene: it stays in it until the host is done.
  EXPECT_TRUE(isPlaying(0) && isPlaying(1) && isPlaying(2));

  // Right and Return read lines and also make choices. The loop ends with the cutscene, so that no
  // further presses follow, and gives up after 40 rounds.
  for (int i = 0; i < 40 && completions == 0; ++i)
    for (const KeyCode key : {KeyCode::RightArrow, KeyCode::Return}) room.Press(0, key);
  room.StepSeconds(2);
  EXPECT_EQ(completions, 1);
  for (int game = 0; game < 3; ++game) {
    EXPECT_EQ(gifts[game], "Tinder") << game;
    EXPECT_FALSE(room.On(game, [] { return Player().rootTransform->IsActiveSelf(); })) << game;
  }
}

}  // namespace
}  // namespace gearlock
