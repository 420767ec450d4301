// What a run leaves in the save, on the real road from the loading screen on.
#include "engine/asset/PreferenceStore.h"
#include "engine/ui/Rectangle.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/core/util/GlobalFunction.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameFactionPowerVariable.h"
#include "game/data/save/SaveGameFlagVariable.h"
#include "game/data/save/SaveGameShopVariable.h"
#include "game/data/save/SaveGameStringIntegersVariable.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/rewards/result/GameResultModel.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/stage/StageDataVariable.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/story/cutscene/vn/VNProps.h"
#include "tests/support/Detours.h"
#include "tests/support/Earnings.h"
#include "tests/support/Texts.h"

namespace gearlock {
namespace {

using Documents = std::map<std::string, std::string>;

/// What a game that is killed now finds at its next start.
Documents Stored() {
  // Copies every stored preference, so later writes by the running game do not change the
  // snapshot. Each key comes from the store itself, which is why the result of Get can be
  // dereferenced directly.
  Documents documents;
  const PreferenceStore& store = Game::Current().Preferences();
  for (const std::string& key : store.Keys()) documents[key] = *store.Get(key);
  return documents;
}

// Writes the documents before the loading scene starts, so that the game finds them the way it
// would after a real restart. Without documents it is a first start. Waiting ends at the main menu
// or after 1200 frames, and one more second lets the menu settle.
void Start(TestGame& game, const Documents& documents = {}) {
  for (const auto& [key, text] : documents) game->Preferences().Set(key, text);
  SceneManager::Load("LoadingScene");
  const auto hasArrived = [] { return SceneManager::IsLoaded("MainMenuScene"); };
  for (int frame = 0; frame < 1200 && !hasArrived(); ++frame) game.Step();
  game.StepSeconds(1);
}

int Power() { return SaveGameFactionPowerVariable::Get()->GetFactionPower("Faction_Green"); }

// Builds a separate game for each snapshot, so nothing but the stored documents can carry over.
// Comparing the resulting earnings instead of the raw documents ignores differences that do not
// matter to the player.
std::string EarningsAfterRestart(const Documents& documents) {
  TestGame game{WithContent()};
  Start(game, documents);
  return Earnings();
}

TEST(RunEnd, AKillLeavesNothingOfTheMissionBeforeItsEndAndAllOfItAfterwards) {
  // The set begins with one empty snapshot, the state of a game that has never saved. The later
  // check for more than one entry therefore proves that the run added at least one different
  // snapshot.
  std::set<Documents> before{{}}, after;
  std::string earned;
  {
    const auto watch = [&] {
      GameEventRelayer::OnRelay() += [&](const std::string& channel) {
        // Drafts come before the end of the mission, so a save made then must hold none of its
        // gains. The three channels below open the reward displays, and by then everything must be
        // stored, however far the player watches.
        if (channel == "Trigger_Draft_Start") before.insert(Stored());
        if (channel == "Trigger_MapPiece_Start" || channel == "Trigger_Money_Transfer_Scene_Start" ||
            channel == "Trigger_FactionBar_Start")
          after.insert(Stored());
      };
    };
    Playthrough run({.missions = 1, .runs = 1, .cutsBattlesShort = true, .prepare = watch});
    ASSERT_EQ(run.Play(), "");
    earned = run.Session().On(0, Earnings);
    EXPECT_EQ(run.Session().On(0, Power), 20);
  }
  ASSERT_GT(before.size(), 1u);
  ASSERT_FALSE(after.empty());
  const std::string nothing = EarningsAfterRestart({});
  // If the mission earned nothing, both loops below would compare equal values and prove nothing.
  EXPECT_NE(earned, nothing);
  for (const Documents& documents : before) EXPECT_EQ(EarningsAfterRestart(documents), nothing);
  for (const Documents& documents : after) EXPECT_EQ(EarningsAfterRestart(documents), earned);
}

/// How many of the three endings have been seen.
int Keys() {
  // Adds up the saved values, which gives the number of endings as long as each value is 0 or 1.
  int keys = 0;
  for (const char* name : {"RedKey", "BlueKey", "GreenKey"})
    keys += SaveGameExtension::GetAchievementSave()->UnlockedData.Get(name);
  return keys;
}

// Takes one snapshot when the finale is marked as won and one when the credits have begun. A
// restart from either must reach the main menu with the same earnings, chest included, and with
// one ending seen.
TEST(RunEnd, AFinaleThatIsClosedAfterItsLastBossLosesNoChest) {
  Documents closed, credited;
  std::string earned;
  {
    const auto prepare = [&] {
      PlantPreset("After mission 6");
      GameEventRelayer::OnRelay() += [&](const std::string& channel) {
        if (channel == "Trigger_World_MarkMissionFinished_True") closed = Stored();
        if (channel != "Trigger_MainMenu_NewGame") return;
        const Shared<MissionData> finale = AssetStore::Load<MissionSingle>("Missions/Mission_MainspringRed")->Mission;
        // Cuts the finale down to its first biome to keep the run short. This has to happen at the
        // new game event, before the mission is played.
        finale->Biomes = {finale->Biomes.First()};
        VariableGetter::GetCurrentMission()->SetMissionData(finale);
      };
    };
    Playthrough run({.players = 2, .isOnline = true, .runs = 1, .cutsBattlesShort = true, .prepare = prepare});
    ASSERT_EQ(run.Play(), "");
    earned = run.Session().On(0, Earnings);
    run.Session().StepSeconds(1);  // the credits begin
    credited = run.Session().On(0, Stored);
    EXPECT_EQ(run.Session().On(1, Keys), 1) << "a guest sees the ending, but no credits";
  }
  EXPECT_TRUE(earned.find("chests 1") != std::string::npos) << earned;
  for (const Documents& documents : {closed, credited}) {
    TestGame game{WithContent()};
    Start(game, documents);
    EXPECT_EQ(SceneManager::ActiveName(), "MainMenuScene");
    EXPECT_EQ(Earnings(), earned);
    EXPECT_EQ(Keys(), 1);
  }
}

// Hammers the pause button from the win onwards. Should the pause ever open, the callback returns
// false and the run stops where it is, so the final check for the main menu is what fails.
TEST(RunEnd, ThePauseStaysShutFromTheLastBossToTheMenu) {
  bool isWon = false;
  int frames = 0;
  const auto watch = [&] {
    GameEventRelayer::OnRelay() +=
        [&](const std::string& channel) { isWon |= channel == "Trigger_World_MarkMissionFinished_True"; };
  };
  const auto pressPause = [&](Playthrough& run) {
    if (!isWon) return true;
    // The button is held for three frames and let go for three: remainders 0 to 2 press it, 3 to 5
    // release it. A steady hold would be a single press and would miss moments at which the pause
    // might open later.
    run.Players(0)[0].Pad().SetButton("start", ++frames % 6 < 3);
    return !run.Session().On(0, [] { return PauseExtension::GetPauseVariable()->Value(); });
  };
  Playthrough run({.missions = 1, .runs = 1, .cutsBattlesShort = true, .prepare = watch, .goesOn = pressPause});
  ASSERT_EQ(run.Play(), "");
  EXPECT_EQ(run.Session().On(0, SceneManager::ActiveName), "MainMenuScene");
}

TEST(RunEnd, EveryPeersVictoryBannerShowsTheWholeCrew) {
  const auto portraits = [] {
    std::vector<std::string> names;
    // Before the banner appears there is no such component, and the list stays empty. The callback
    // below uses that as the sign to play on.
    if (const auto crew = SceneManager::FindFirst<VNPlayerCharacters>())
      for (const Ref<Rectangle>& part : crew->GetObject().FindAllBelow<Rectangle>())
        if (part->Name().starts_with("_Player_")) names.push_back(part->Name());
    return names;
  };
  const auto lacksBanner = [&](Playthrough& run) {
    // Goes on until the host and the last guest show portraits at the same time, because both
    // lists are read after the run has stopped.
    return run.Session().On(0, portraits).empty() || run.Session().On(2, portraits).empty();
  };
  Playthrough run({.players = 3, .isOnline = true, .runs = 1, .cutsBattlesShort = true, .goesOn = lacksBanner});
  ASSERT_EQ(run.Play(), "");
  const std::vector<std::string> names = run.Session().On(2, portraits);
  // The set drops repeated names, so three portraits of the same player would count as one. The
  // next check also requires the same order on both devices.
  EXPECT_EQ(std::set(names.begin(), names.end()).size(), 3u);
  EXPECT_EQ(run.Session().On(0, portraits), names);
}

TEST(RunEnd, EveryTankHasThreeShotsToDraftWhenAllIsUnlocked) {
  TestGame game{WithContent()};
  PlantPreset("All unlocked");
  Start(game);
  for (const std::string& tank : SaveGameExtension::GetUnlockedEnemies()->UnlockedData) {
    // Shots are reduced to their most basic form, so a shot and its upgrade count as one chain.
    // Drops that are already unlocked are left out, and at least three different chains must
    // remain for each tank.
    std::set<std::string> chains;
    for (const std::string& id : TankVariable::Get(tank)->ProjectileDrops())
      if (!SaveGameExtension::GetUnlockedProjectiles()->IsUnlocked(id))
        chains.insert(VariableGetter::GetProjectileDatabase()->Get(id)->GetMostBasicForm()->Name());
    EXPECT_GE(chains.size(), 3u) << tank;
  }
}

// Closes the game at eight moments of one road and restarts it from what was stored. The bank must
// match what giving up would pay at that moment, and from the fall of the last boss on, the
// mission must count as won.
TEST(RunEnd, WhoClosesTheGameKeepsWhatGivingUpWouldLeaveAndALastBossWinsTheMission) {
  int wins = 0;
  bool isBossBeaten = false, isPaid = false;
  const auto watch = [&] {
    GameEventRelayer::OnRelay() += [&](const std::string& channel) {
      wins += channel == "Trigger_Gameplay_WinSequence_Done";
      isPaid |= channel == "Trigger_Run_Paid";
      if (channel == "Trigger_Gameplay_GameOver_Start") isBossBeaten = GameResultModel::IsLastBattle();
    };
  };
  // Keeps the part of the earnings text from "power" on. The missions and the bank before it are
  // checked separately.
  const auto finds = [](const std::string& earnings) { return earnings.substr(earnings.find("power")); };
  const auto closeTwice = [&](Detours& detours) -> std::string {
    int expected = 0;
    const Documents closed = detours.Session().On(0, [&] {
      // The expected sum is worked out before the close event, which itself changes the bank.
      // Before the first win there is no gain, after it a cut of the carried coins, and after the
      // last boss all of them plus the reward: 500 carried and a reward of 200 make 700. Once the
      // run is paid, the bank already includes the gain and nothing is added.
      const MoneyRegulator money;
      int gain = wins > 0 ? money.GetCutMoney(money.Current()) : 0;
      if (isBossBeaten) gain = money.Current() + MissionData::Current().MoneyReward();
      expected = money.GetStockedMoney() + (isPaid ? 0 : gain);
      // The event is raised twice because closing must pay once, however often it is reported.
      for (int time = 0; time < 2; ++time) LoadData<GameEvent>("EventTrigger/Trigger_GameClosed")->Raise();
      Game::Current().Scenes().UnloadAll();
      return Stored();
    });
    TestGame game{WithContent()};
    Start(game, closed);
    const std::string found = Earnings();
    if (isBossBeaten) detours.Note(finds(found));
    // The comma after the number matters: without it an expected bank of 10 would also accept 100.
    const bool isRight = found.starts_with(fmt::format("missions {}, bank {},", int{isBossBeaten}, expected));
    return isRight ? "" : fmt::format("{}; expected {} coins", found, expected);
  };

  Detours road({.road = {.missions = 1, .runs = 1, .cutsBattlesShort = true, .prepare = watch}});
  const auto isOnMap = [&] { return road.Session().On(0, Detours::ShownScene) == "WorldMapScene"; };
  // The order follows the road, as the same condition stands for different moments. The map is met
  // before the first battle, after it and after the last boss, and each search starts where the
  // previous one stopped.
  const std::pair<const char*, std::function<bool()>> moments[] = {
      {"the map", isOnMap},
      {"the first battle", [&] { return road.IsFighting(0); }},
      {"a won battle", [&] { return wins > 0; }},
      {"the map after it", isOnMap},
      {"the second battle", [&] { return road.IsFighting(0); }},
      {"the last boss's fall", [&] { return isBossBeaten; }},
      {"the way back to the map", isOnMap},
      {"the bank", [&] { return isPaid; }}};
  for (const auto& [moment, hasCome] : moments) {
    ASSERT_EQ(road.PlayUntil(hasCome), "") << moment;
    road.TakeHere(moment, closeTwice);
  }
  // This condition never comes true, so the road is played to its regular end. Every close after
  // the last boss must have noted the same gains as this undisturbed end, which is why the set
  // holds a single entry.
  ASSERT_EQ(road.PlayUntil([] { return false; }), "");
  EXPECT_EQ(road.Notes(), std::set{finds(road.Session().On(0, Earnings))});
}

TEST(RunEnd, AllBankTheSameAndTheStoryIsTheHostsAlthoughAGuestLeaves) {
  int devices = 0;
  float endedAt = 0, finishedAt = 0;
  const auto watch = [&] {
    // The number is taken once per subscription, so each device's handler keeps its own: 0 for the
    // host, 1 and 2 for the guests.
    GameEventRelayer::OnRelay() += [&, device = devices++](const std::string& channel) {
      if (device == 0 && channel == "Trigger_World_WorldEnd") endedAt = Time::Now();
      if (device == 0 && channel == "Trigger_Faction_Finished") finishedAt = Time::Now();
      // The last guest leaves right after being paid. Waiting a frame lets the handling of the
      // payment event finish before the session is taken apart.
      if (device == 2 && channel == "Trigger_Run_Paid")
        GlobalFunction::StartCoroutineWaitAFrame([] { Matchmaker::Instance->CancelJoining(); });
    };
  };
  Playthrough run(
      {.players = 3, .isOnline = true, .missions = 1, .runs = 1, .cutsBattlesShort = true, .prepare = watch});
  ASSERT_EQ(run.Play(), "");
  // The host's way from the end of the world to the end of the faction display must stay under 45
  // seconds, so the leaving guest cannot keep it waiting.
  EXPECT_LT(finishedAt - endedAt, 45);
  TestSession& session = run.Session();
  session.StepSeconds(5);
  const auto bank = [] { return MoneyRegulator().GetStockedMoney(); };
  // Covers the guest who stayed and the one who left. Both bank as much as the host, but faction
  // power, completed missions and opened chests belong to the host's story and stay untouched in
  // their saves.
  for (int guest = 1; guest < 3; ++guest) {
    EXPECT_EQ(session.On(guest, bank), session.On(0, bank)) << guest;
    session.On(guest, [&] {
      EXPECT_EQ(SceneManager::ActiveName(), "MainMenuScene") << guest;
      EXPECT_EQ(Power(), 0);
      EXPECT_TRUE(SaveGameExtension::GetCompletedMission()->UnlockedData.IsEmpty());
      EXPECT_TRUE(SaveGameExtension::GetOpenedChests()->Values.IsEmpty());
    });
  }
  EXPECT_EQ(session.On(0, Power), 20);
}

TEST(RunEnd, ALossThatTheTankAndTheResultBothReportCountsOnceForResearch) {
  TestGame game{WithContent()};
  Start(game);
  SaveGameShopVariable::Get()->UnlockShopItem({"Ramrod", ETrasureType::Projectile});
  // Holds the shop's own entry by shared pointer, so the timer read at the end shows what the game
  // has done to it.
  const Shared<ShopItem> offer = SaveGameShopVariable::Get()->Values.First();
  offer->Timer = 3;
  VariableGetter::GetCurrentMission()->SetAsTutorialMission();
  Copy(AssetStore::Load<SceneObject>("Treasure/Treasure"));
  // First report of the loss; the result scene loaded below with a lost result is the second.
  // Together they may take one step off the timer, from 3 to 2.
  VariableGetter::GetMarkMissionFinishedTrigger()->Raise(false);
  LoadData<BoolVariable>("Variable/Gamestate/Variable_State_GameResult")->SetValue(false);
  SceneManager::LoadAsync("GameResultScene");
  game.StepSeconds(2);
  EXPECT_EQ(offer->Timer, 2);
}

// Reports each loss twice and starts a new run in between. Paying per report would give two cuts
// in the first round, while never paying again after the first run would leave the second round at
// one cut instead of two.
TEST(RunEnd, EachRunOfAnEveningIsPaidOnce) {
  TestGame game{WithContent()};
  Copy(AssetStore::Load<SceneObject>("Treasure/Treasure"));
  TankData::GetTankMaxHealth(false)->SetValue(50);
  TankData::GetTankHealth(false)->SetValue(0);
  const MoneyRegulator money;
  for (int run = 1; run <= 2; ++run) {
    VariableGetter::GetEventTrigger("Main Menu/Trigger_MainMenu_NewGame")->Raise();
    MoneyRegulator().SetMoney(100);
    for (int report = 0; report < 2; ++report) VariableGetter::GetMarkMissionFinishedTrigger()->Raise(false);
    EXPECT_EQ(money.GetStockedMoney(), run * money.GetCutMoney(100));
  }
}

TEST(RunEnd, ALostLessonDoesNotCountForResearch) {
  TestGame game{WithContent()};
  Start(game);
  SaveGameShopVariable::Get()->UnlockShopItem({"Ramrod", ETrasureType::Projectile});
  const Shared<ShopItem> offer = SaveGameShopVariable::Get()->Values.First();
  offer->Timer = 3;
  Copy(AssetStore::Load<SceneObject>("Treasure/Treasure"));
  TutorialExtension::IsEnableTutorialVariable()->SetValue(true);
  // The tutorial setting stays on for both rounds, so it cannot be what decides. A loss during
  // Tutorial_Opening_1 leaves the timer at 3, and the loss after it brings it down to 2.
  for (const auto& [lesson, timer] : {std::pair{"Tutorial_Opening_1", 3}, {"", 2}}) {
    TutorialExtension::GetPlayingTutorialVariable()->SetValue(lesson);
    VariableGetter::GetMarkMissionFinishedTrigger()->Raise(false);
    EXPECT_EQ(offer->Timer, timer);
  }
}

TEST(RunEnd, OnlyAWinOnAPortalStageCountsTowardsItsAchievement) {
  TestGame game{WithContent()};
  Start(game);
  // Of the three results only the first is both a win and on a portal stage, so the count must end
  // at 1. Stage and result are set before the result scene loads, so that it finds them in place.
  for (const auto& [stage, isWon] : {std::pair{"Portal", true}, {"Portal", false}, {"Workshop", true}}) {
    StageDataVariable::Get()->ChangeGameStage(stage);
    LoadData<BoolVariable>("Variable/Gamestate/Variable_State_GameResult")->SetValue(isWon);
    SceneManager::LoadAsync("GameResultScene");
    game.StepSeconds(0.5f);  // nobody drives on from here
  }
  EXPECT_EQ(SaveGameExtension::GetAchievementSave()->UnlockedData.Get("HereAndThere"), 1);
}

}  // namespace
}  // namespace gearlock
