#include "engine/render/Camera.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/CutsceneExtension.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/ProjectileExtension.h"
#include "game/data/registry/QueuePopUpExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/mainmenu/merchant/UIMerchantMainController.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/rewards/drafting/DraftingView.h"
#include "game/scenes/pause/PauseDetailItemView.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/story/cutscene/CutsceneData.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/story/cutscene/dialogue/DialogueBox.h"
#include "game/worldmap/options/WorldMapMechanicOptionController.h"
#include "tests/support/Seat.h"
#include "tests/support/TestRoom.h"
#include "tests/support/Texts.h"

namespace gearlock {
namespace {

CutscenePlayer& Player() { return *CutscenePlayer::instance.Get(); }

TEST(CutsceneInASession, GuestsWatchAndComeOutWithTheHost) {
  TestRoom room(kBadLine);
  room.AddGames(3, [] {
    AssetStore::Current().AddTemplate("Relay",
                                      R"({ "components": { "NetworkObject": {}, "WorldMapTankBehaviorRPC": {} } })");
    AssetStore::Current().AddData("Cutscenes", R"({
      "Brief": { "class": "CutsceneData", "_commands": [{ "say": "", "text": "cutscene-skip", "seconds": 2 }] },
      "Shop": { "class": "CutsceneData", "_commands": [
        { "merchantInteraction": true }, { "say": "", "text": "cutscene-skip", "seconds": 4 }] } })");
    SceneManager::Current().LoadText(R"([{ "template": "Story/CutscenePlayer" }])");
  });
  room.Join();
  room.On(0, [&] { room.Runner(0).Spawn(AssetStore::Load<SceneObject>("Relay")); });
  room.StepSeconds(0.5f);
  const auto playing = [&] {
    std::string names;
    for (int game = 0; game < 3; ++game) names += room.On(game, [] { return Player().CutscenePlayed; }) + ",";
    return names;
  };

  // The stop that ends the first must not end the second, at whose first command the guests wait for the host.
  int completions = 0;
  room.On(0, [&] {
    Player().PlayCutscene(CutscenePlayer::GetCutsceneData("Brief"), [&] {
      Player().PlayCutscene(CutscenePlayer::GetCutsceneData("Shop"), [&] { ++completions; });
    });
  });
  room.StepSeconds(1);
  EXPECT_EQ(playing(), "Brief,Brief,Brief,");
  room.StepSeconds(3);
  EXPECT_EQ(playing(), "Shop,Shop,Shop,");
  room.StepSeconds(4);
  EXPECT_EQ(playing(), ",,,");
  EXPECT_EQ(completions, 1);
  EXPECT_FALSE(room.On(1, [] { return Player().rootTransform->IsActiveSelf(); }));
}

void OpenRoad(TestRoom& room, int games) {
  room.AddGames(games, [] {
    AssetStore::Current().AddTemplate("Relay",
                                      R"({ "components": { "NetworkObject": {}, "WorldMapTankBehaviorRPC": {} } })");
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
    room.On(0, [] {
      VariableGetter::GetCurrentCurrentProjectileBank()->AddNewProjectile(
          ProjectileExtension::GetProjectile("EmberShell"));
      WorldMapTankBehaviorRPC::OnHost()->RPC_SendWorldNPCCutscene("Wreck", "", {});
      CutscenePlayer::Play(CutsceneData::Create(CutscenePlayer::GetCutsceneData("Wreck")));
    });
    room.StepSeconds(4);
    room.Press(0, KeyCode::Return);
    if (!skips) room.Press(1, KeyCode::Return);
    room.StepSeconds(4);
    if (skips)
      for (const KeyCode key : {KeyCode::Escape, KeyCode::Return}) room.Press(1, key, 20);
    else
      room.Press(1, KeyCode::Return);
    room.StepSeconds(2);
    const std::string found =
        room.On(0, [] { return VariableGetter::GetCurrentCurrentProjectileBank()->Value().Last()->GetID(); });
    EXPECT_NE(found, "EmberShell");
    EXPECT_EQ(room.On(1,
                      [] {
                        const auto card = SceneManager::FindFirst<PauseDetailItemProjectileView>();
                        return card ? card->BaseModel().As<PauseDetailProjectileModel>()->GetName() : "";
                      }),
              room.On(0, [&] { return ProjectileExtension::GetProjectile(found)->GetName(); }))
        << skips;
  }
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
  for (int i = 0; i < 6; ++i) room.Press(1, KeyCode::Return);
  room.StepSeconds(2);
  EXPECT_FALSE(showsCard());
  EXPECT_TRUE(room.On(1, [] { return static_cast<bool>(SceneManager::FindByName("Host note")); }));

  for (int i = 0; i < 2; ++i) room.Press(0, KeyCode::Return);
  room.StepSeconds(2);
  for (int i = 0; i < 2; ++i) room.Press(1, KeyCode::Return);
  room.StepSeconds(1);
  EXPECT_TRUE(showsCard());
}

TEST(CutsceneInASession, AGuestWhomTheHostsEndCutsOffReadsWhyAndWhatTheCrewGot) {
  TestRoom room(kBadLine);
  OpenRoad(room, 2);
  std::set<std::string> notices;
  room.On(1, [&] {
    QueuePopUpExtension::GetPopUpTextEvent()->RegisterOnRaise([&](std::string text) { notices.insert(text); });
  });
  room.On(0, [] {
    SitDown();
    VariableGetter::GetCurrentCurrentProjectileBank()->AddNewProjectile(
        ProjectileExtension::GetProjectile("EmberShell"));
    CutscenePlayer::Play(CutscenePlayer::GetCutsceneData("PrintingPress"));
  });
  const auto isOver = [&] { return room.On(0, [] { return !Player().IsCutscenePlaying(); }); };
  for (int line = 0; line < 20 && !isOver(); ++line) room.Press(0, KeyCode::Return);
  ASSERT_TRUE(isOver());
  room.StepSeconds(1);
  const std::string found =
      room.On(0, [] { return VariableGetter::GetCurrentCurrentProjectileBank()->Value().Last()->GetName(); });
  EXPECT_EQ(notices,
            (std::set<std::string>{"The host has ended the scene.", "Cursed! Misprint", "New shot! " + found}));
}

TEST(CutsceneInASession, AGuestWhoHasReadAheadCanAskToLeave) {
  TestRoom room(kBadLine);
  OpenRoad(room, 2);
  for (int game : {0, 1}) room.On(game, SitDown);
  room.On(0, [] { CutscenePlayer::Play(CutscenePlayer::GetCutsceneData("Roadblock")); });
  room.StepSeconds(3);
  for (int line = 0; line < 14; ++line) room.Press(1, KeyCode::Return, 54);
  room.Press(1, KeyCode::Escape, 60);
  EXPECT_TRUE(room.On(1, [] { return Shows("Leave the crew?"); }));
}

TEST(CutsceneInASession, AGuestFinishesWithTheirMenuFirst) {
  TestRoom room(kBadLine);
  OpenRoad(room, 2);
  for (int game : {0, 1}) room.On(game, SitDown);
  const auto sees = [&](const char* words) { return room.On(1, [&] { return Shows(words); }); };
  room.Press(1, KeyCode::Escape, 30);
  ASSERT_TRUE(sees("Leave the crew?"));
  for (const KeyCode key : {KeyCode::RightArrow, KeyCode::RightArrow, KeyCode::Return}) room.Press(1, key);
  ASSERT_TRUE(sees("Fit the picture"));
  room.On(0, [] { CutscenePlayer::Play(CutscenePlayer::GetCutsceneData("Roadblock")); });
  room.StepSeconds(3);
  room.Press(1, KeyCode::Escape, 60);
  EXPECT_FALSE(sees("Fit the picture"));
  EXPECT_FALSE(sees("Skip this scene?"));
  room.Press(1, KeyCode::Escape, 60);
  EXPECT_TRUE(sees("Skip this scene?"));
}

TEST(CutsceneInASession, GuestsLookOnWhileTheHostDrafts) {
  TestRoom room(kBadLine);
  OpenRoad(room, 3);
  const auto cards = [&](int game) {
    return room.On(game, [] {
      std::string names;
      for (const Ref<DraftingView>& card : SceneManager::FindAll<DraftingView>()) names += card->ItemName() + ", ";
      return names;
    });
  };
  const auto isTold = [&](int game) {
    return room.On(game, [] { return static_cast<bool>(SceneManager::FindByName("Host note")); });
  };
  const auto reads = [&](int game) {
    return room.On(game, [] { return static_cast<bool>(SceneManager::FindFirst<DialogueBox>()); });
  };
  room.On(0, [] {
    SitDown();
    SaveGameExtension::GetUnlockedRelics()->SetBothViews({"Rivets", "Whetstone", "Bellows", "Magnet"});
    CutscenePlayer::Play(CutscenePlayer::GetCutsceneData("Shrine"));
  });
  room.StepSeconds(3);
  // The first guest reads faster than the host, the second slower.
  room.Press(1, KeyCode::Return);
  room.Press(1, KeyCode::Return);
  room.StepSeconds(1);
  EXPECT_FALSE(isTold(0));
  EXPECT_TRUE(isTold(1));
  EXPECT_FALSE(isTold(2));
  EXPECT_TRUE(room.On(1, [] { return Player().cutsceneCamera->IsEnabled(); }));

  room.Press(0, KeyCode::Return);
  room.Press(0, KeyCode::Return);
  room.StepSeconds(1);
  ASSERT_NE(cards(0), "");
  for (int guest : {1, 2}) {
    EXPECT_EQ(cards(guest), cards(0));
    EXPECT_FALSE(isTold(guest));
    room.Press(guest, KeyCode::Return);
    EXPECT_EQ(cards(guest), cards(0)) << "a guest has chosen";
  }
  const auto cardInFocus = [&](int game) {
    return room.On(game, [] {
      return SceneManager::FindAll<DraftingView>().FindIndex([](const auto& card) { return card->IsSelected(); });
    });
  };
  room.Press(0, KeyCode::Escape);  // the question whether to take the first
  const int first = cardInFocus(0);
  room.Press(0, KeyCode::RightArrow);
  EXPECT_NE(cardInFocus(0), first);
  for (int guest : {1, 2}) EXPECT_EQ(cardInFocus(guest), cardInFocus(0));

  std::string heard[3];
  for (int guest : {1, 2})
    room.On(guest, [&] {
      QueuePopUpExtension::GetPopUpTextEvent()->RegisterOnRaise([&, guest](std::string text) { heard[guest] = text; });
    });
  for (int i = 0; i < 20 && cards(0) != ""; ++i)
    for (const KeyCode key : {KeyCode::RightArrow, KeyCode::Return}) room.Press(0, key);
  room.StepSeconds(1);
  for (int guest : {1, 2}) {
    EXPECT_EQ(cards(guest), "");
    EXPECT_TRUE(heard[guest].starts_with("The host took ")) << heard[guest];
    EXPECT_TRUE(reads(guest)) << guest;
  }
}

TEST(CutsceneInASession, GuestsHearTheMechanicToTheEnd) {
  TestRoom room(kBadLine);
  OpenRoad(room, 3);
  const auto reads = [&](int game) {
    return room.On(game, [] { return static_cast<bool>(SceneManager::FindFirst<DialogueBox>()); });
  };
  std::string heard[3];
  for (int game : {0, 1, 2})
    room.On(game, [&, game] {
      QueuePopUpExtension::GetPopUpTextEvent()->RegisterOnRaise(
          [&, game](const std::string& text) { heard[game] += text; });
    });
  room.On(0, [] {
    SitDown();
    CutscenePlayer::Play(CutscenePlayer::GetCutsceneData("Cutscene_Mechanic"));
  });
  room.StepSeconds(3);
  // The first guest waits for the host, the second still reads.
  for (int game : {0, 1}) {
    room.Press(game, KeyCode::Return);
    room.Press(game, KeyCode::Return);
  }
  room.StepSeconds(1);
  EXPECT_FALSE(reads(1));
  const auto sees = [&](const char* text) { return room.On(1, [&] { return Shows(text); }); };
  EXPECT_TRUE(sees("Restores 20 health") && sees("Adds 5 to"));
  room.On(0, [] {
    TankData::GetTankMaxHealth(false)->SetValue(50);
    SceneManager::FindFirst<WorldMapMechanicOptionController>()->IncreaseHealth();
  });
  room.StepSeconds(1);
  EXPECT_TRUE(sees("Restores 20 health") && !sees("Adds 5 to")) << "what the host has chosen";
  room.StepSeconds(3);
  for (int game : {0, 1}) {
    EXPECT_NE(heard[game].find("left over"), std::string::npos) << "called after the tank";
    EXPECT_FALSE(reads(game));
  }
  EXPECT_NE(heard[2], "");
}

TEST(CutsceneInASession, AGuestWhoOnlyLooksOnAtAStallIsBidFarewellToo) {
  TestRoom room(kBadLine);
  OpenRoad(room, 2);
  std::string heard;
  for (int game : {0, 1}) room.On(game, [] { Copy(AssetStore::Load<SceneObject>("UI/Merchant/Merchants")); });
  room.On(1, [&] {
    QueuePopUpExtension::GetPopUpTextEvent()->RegisterOnRaise([&](const std::string& text) { heard += text; });
  });
  const char *greeting = "Tinker-merchant", *farewell = "Tinker-merchant-bye";
  room.On(0, [&] {
    VariableGetter::GetCurrentNPCVariable()->value = NPCData::Get("Tinker");
    const Ref<CutsceneData> visit = CutsceneData::Create(CutscenePlayer::GetCutsceneData(greeting));
    visit->Concatenate(CutscenePlayer::GetCutsceneData(farewell));
    WorldMapTankBehaviorRPC::OnHost()->RPC_SendWorldNPCCutscene(greeting, farewell, {});
    CutscenePlayer::Play(visit);
  });
  const auto isServed = [] { return UIMerchantMainController::Instance->IsOpen(); };
  room.StepSeconds(2);
  for (int press = 0; press < 3 && !room.On(0, isServed); ++press) room.Press(0, KeyCode::Return);
  ASSERT_TRUE(room.On(0, isServed));
  room.On(0, [] { UIMerchantMainController::Instance->Leave(); });
  room.StepSeconds(2);
  EXPECT_NE(heard.find("Tinker"), std::string::npos) << heard;
}

TEST(CutsceneInASession, AGuestWhoSkipsAVisitGetsItsGiftOnceAndWaitsForTheHost) {
  TestRoom room(kBadLine);
  OpenRoad(room, 3);
  std::string gifts[3];
  for (int game = 0; game < 3; ++game)
    room.On(game, [&] {
      VariableGetter::GetAddModifierTrigger()->RegisterOnRaise([&, game](std::string id) { gifts[game] += id; });
    });
  const auto isPlaying = [&](int game) { return room.On(game, CutsceneExtension::IsCutscenePlaying); };

  int completions = 0;
  room.On(0, [&] {
    SitDown();
    const Ref<CutsceneData> visit = CutsceneData::Create(CutscenePlayer::GetCutsceneData("Shrine"));
    WorldMapTankBehaviorRPC::OnHost()->RPC_SendWorldNPCCutscene("Shrine", "", {});
    CutscenePlayer::Play(visit, [&] { ++completions; });
  });
  room.StepSeconds(2);
  for (int guest : {1, 2})
    EXPECT_TRUE(room.On(guest, [] { return static_cast<bool>(SceneManager::FindFirst<DialogueBox>()); }));
  for (const KeyCode key : {KeyCode::Escape, KeyCode::Return}) room.Press(1, key);
  room.StepSeconds(2);
  EXPECT_TRUE(room.On(1, [] { return Player().wasLastCutsceneSkipped; }));
  EXPECT_TRUE(isPlaying(0) && isPlaying(1) && isPlaying(2));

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
