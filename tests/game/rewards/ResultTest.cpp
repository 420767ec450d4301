/*
 * Plays the result screens from the end of a battle until the game goes on to the map or back to
 * the menu. PrepareBattle gives each game the same content, and its listeners note in an Outcome
 * how the screens were left and which relics were gained. EndBattle then loads the result scene,
 * and keys or a pointer press through it frame by frame. The tests compare money, parts,
 * projectiles and relics with what a single win or loss should bring. The later ones do so for
 * four peers on a bad line, where the host alone presses and the clients must end up with its
 * numbers.
 */
#include <gtest/gtest.h>

#include "engine/render/RenderSystem.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/battle/status/BattleStateVariable.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/CutsceneExtension.h"
#include "game/data/registry/DraftingExtension.h"
#include "game/data/registry/GameEconomySetting.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/StringsVariable.h"
#include "game/data/registry/TankBattleExtension.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/presentation/screens/UIConfirmationController.h"
#include "game/rewards/drafting/ModifierDraftingController.h"
#include "game/rewards/drafting/ProjectileDraftingController.h"
#include "game/rewards/result/GameResultController.h"
#include "game/rewards/result/GameResultControllerNetwork.h"
#include "game/session/Patience.h"
#include "tests/support/Keys.h"
#include "tests/support/Seat.h"
#include "tests/support/TestRoom.h"
#include "tests/support/Texts.h"

namespace gearlock {
namespace {

// The last part of an event's name is added to it, such as "NextGame".
constexpr char kResultChannels[] = "EventTrigger/Win Lose/Trigger_Result_";

/// What one peer has been through.
struct Outcome {
  int ways = 0, ends = 0;  // on to the map; back to the menu
  // In the order in which they were gained.
  List<std::string> relics;
};

/// A battle against a tank that drops one projectile in two forms, a second one, and four relics.
void PrepareBattle(Outcome& outcome) {
  // The store of the game that is current, so in a shared room this has to run once inside each
  // game.
  AssetStore& store = AssetStore::Current();
  store.AddData("Game/Variable/Modifiers/Type", R"({
    "A": { "class": "ModifierData", "iconName": "A", "_tier": 1 }, "B": { "class": "ModifierData", "iconName": "B", "_tier": 1 },
    "C": { "class": "ModifierData", "iconName": "C", "_tier": 1 }, "Locked": { "class": "ModifierData", "iconName": "D" } })");
  // Machines are drawn from the same list as relics. Of its four entries, Locked stays out of the
  // unlocked ones below and must not turn up as a reward.
  store.AddData("Game/Variable/Tank", R"({
    "Shots": { "class": "StringsVariable", "Values": ["EmberShell", "BlazeBomb", "IceSpike"] },
    "Relics": { "class": "StringsVariable", "Values": ["A", "B", "C", "Locked"] },
    "Dummy": { "class": "TankVariable", "_projectileDrops": ["Game/Variable/Tank/Shots"], "_modDrops": ["Game/Variable/Tank/Relics"],
      "_machineDrops": ["Game/Variable/Tank/Relics"],
      "_parts": [ { "_partID": "a", "_partType": "Hull" }, { "_partID": "b", "_partType": "Cannon" } ] } })");
  TankData::GetEnemyTank()->SetTank("Dummy");
  // The third and fourth arguments are how many projectiles and relics a win offers, here one of
  // each. The last one promises a machine.
  BattleStateVariable::Get()->SetEncounterEnemy(0, false, 1, 1, false);
  SaveGameExtension::GetUnlockedRelics()->SetBothViews({"A", "B", "C"});
  VariableGetter::GetCurrentSectionID()->SetValue(1);
  SitDown();
  // The sum from which the tests reckon: after a win it should be 100 + Pay().
  MoneyRegulator().SetMoney(100);
  Copy(AssetStore::Load<SceneObject>("UI/Global/Confirmation"));
  // The listeners hold a reference to outcome, which therefore has to outlive the game.
  LoadData<GameEvent>(kResultChannels + std::string("NextGame"))->RegisterOnRaise([&] { ++outcome.ways; });
  LoadData<GameEvent>(kResultChannels + std::string("GameplayEnd"))->RegisterOnRaise([&] { ++outcome.ends; });
  VariableGetter::GetAddModifierTrigger()->RegisterOnRaise([&](std::string id) { outcome.relics.Add(id); });
}

void EndBattle(bool isWon) {
  // The result has to be set before the scene that shows it is loaded. The loading is
  // asynchronous, so the screen comes up only in later steps.
  LoadData<BoolVariable>("Variable/Gamestate/Variable_State_GameResult")->SetValue(isWon);
  if (!isWon) TankBattleExtension::GetAllyCurrentHealth()->SetValue(0);
  SceneManager::LoadAsync("GameResultScene");
}

/// One frame of a player who hammers on "confirm" and leans towards "yes".
void Hammer() {
  // The beat has four frames: Right goes down in the first, Return in the third, and both are up
  // in the second and fourth. Each key is thus released between two strokes, so that every stroke
  // is a new press, and the two never go down together.
  const int beat = Time::FrameCount() % 4;
  SetKeyDown(KeyCode::RightArrow, beat == 0);
  SetKeyDown(KeyCode::Return, beat == 2);
}

// Asked from the settings, so the tests still hold when the reward is changed.
int Pay() { return GameEconomySetting::Get()->BattleWinCoinReward(1, false, false); }
int Shots() { return VariableGetter::GetCurrentCurrentProjectileBank()->Value().Count(); }
int Parts() { return SaveGameTankDiscoveryVariable::Get()->GetTankDiscoveryData("Dummy")->gainedPart.Count(); }

// Empty while no draft is shown, which the shared tests use to tell whether drafting has begun.
std::string CardsOnScreen() {
  std::string names;
  for (const Ref<DraftingView>& card : SceneManager::FindAll<DraftingView>()) names += card->ItemName() + ";";
  return names;
}

struct ResultTest : testing::Test {
  ResultTest() { PrepareBattle(outcome); }
  // Stops at the first way out or after 3600 frames, so a screen that hangs fails in the caller's
  // checks and doesn't run forever.
  void HammerThrough(bool isWon) {
    EndBattle(isWon);
    for (int frame = 0; frame < 60 * 60 && outcome.ways + outcome.ends == 0; ++frame) {
      Hammer();
      game.Step();
    }
    // Goes on pressing after the end, so that leaving or paying a second time would show in the
    // numbers.
    for (int frame = 0; frame < 60; ++frame) {
      Hammer();
      game.Step();
    }
  }

  // Declared before the game and so destroyed after it, because the game's listeners write into
  // it.
  Outcome outcome;
  TestGame game{WithContent()};
};

TEST_F(ResultTest, AWinPaysEverythingOnceHoweverOftenIsPressed) {
  const int shotsBefore = Shots();
  // Two relics instead of the one from PrepareBattle, so the relic draft has to come twice.
  BattleStateVariable::Get()->SetEncounterEnemy(0, false, 1, 2, false);
  // Both forms of the first projectile are known, which leaves IceSpike as the only new one.
  SaveGameExtension::GetUnlockedProjectiles()->SetBothViews({"EmberShell", "BlazeBomb"});
  HammerThrough(true);
  EXPECT_EQ(outcome.ways, 1);
  EXPECT_EQ(outcome.ends, 0);
  EXPECT_EQ(MoneyRegulator().Current(), 100 + Pay());
  EXPECT_EQ(Parts(), 1);
  ASSERT_EQ(Shots(), shotsBefore + 1);
  EXPECT_EQ(VariableGetter::GetCurrentCurrentProjectileBank()->Value().Last()->GetID(), "IceSpike")
      << "the others are known already";
  EXPECT_EQ(outcome.relics.Count(), 2);
  EXPECT_FALSE(outcome.relics.Contains("Locked"));
}

TEST_F(ResultTest, TheBannerAndTheMoneyWaitForAPress) {
  EndBattle(true);
  // Without a press nothing is paid, however long the screen stands.
  game.StepSeconds(10);
  EXPECT_EQ(MoneyRegulator().Current(), 100);
  // One press brings the money and nothing more. The tank part waits for the next press, as the
  // count of 0 shows.
  game.Play("press Return", 10 * 60);
  EXPECT_EQ(MoneyRegulator().Current(), 100 + Pay());
  EXPECT_EQ(Parts(), 0);
  game.Play("press Return", 60);
  EXPECT_EQ(Parts(), 1);
}

TEST_F(ResultTest, ALossBanksItsShareOnce) {
  VariableGetter::GetCurrentMission()->SetMissionData(Make<MissionData>());
  HammerThrough(false);
  EXPECT_EQ(outcome.ends, 1);
  EXPECT_EQ(outcome.ways, 0);
  // On a loss only the cut of the 100 goes to the bank, and hammering must not bank it again.
  EXPECT_EQ(MoneyRegulator().GetStockedMoney(), MoneyRegulator().GetCutMoney(100));
  EXPECT_EQ(Parts(), 0);
}

TEST_F(ResultTest, DraftsWithoutCandidatesArePassedOver) {
  // All three projectiles are known, so none is left to offer.
  SaveGameExtension::GetUnlockedProjectiles()->SetBothViews({"EmberShell", "BlazeBomb", "IceSpike"});
  // Takes away as many options as the relic draft has, which leaves it without a card.
  BattleEffectVariable::Get()->AddEffect("curse", DraftingController::MOD_DRAFT_OPTION_ADDITION, -3);
  // A win brings one part. With 1.7 added the test expects 2, so the fraction is dropped.
  BattleEffectVariable::Get()->AddEffect("relic", "Tank Part Reward Addition", 1.7);
  const int shotsBefore = Shots();
  HammerThrough(true);
  EXPECT_EQ(outcome.ways, 1);
  EXPECT_EQ(Shots(), shotsBefore);
  EXPECT_TRUE(outcome.relics.IsEmpty());
  EXPECT_EQ(Parts(), 2);
}

TEST_F(ResultTest, TheLastBossDropsNoCards) {
  BattleStateVariable::Get()->SetEncounterEnemy(0, true, 1, 1, false);
  // The number of the last section equals the mission's length. Together with the boss flag this
  // makes it the last fight, and no relic is offered although the encounter asks for one.
  VariableGetter::GetCurrentSectionID()->SetValue(VariableGetter::GetCurrentMission()->GetMissionLenght());
  HammerThrough(true);
  EXPECT_EQ(outcome.ways, 1);
  EXPECT_TRUE(outcome.relics.IsEmpty());
}

TEST_F(ResultTest, AHardEnemyThatPromisedAMachineOffersOneAndPaysMore) {
  TankData::GetEnemyTank()->SetTank("Thornback");
  SaveGameExtension::GetUnlockedRelics()->SetBothViews({"Rockets", "Grease"});
  // No projectiles and no ordinary relics, so the one relic gained can only be the promised
  // machine.
  BattleStateVariable::Get()->SetEncounterEnemy(1, false, 0, 0, true);
  HammerThrough(true);
  EXPECT_EQ(outcome.relics, List<std::string>{"Rockets"});
  // The first argument above is 1 and not 0, and that has to raise the reward beyond Pay().
  EXPECT_GT(MoneyRegulator().Current(), 100 + Pay());
}

// The parameter is a piece of input script in which {0} and {1} become the place to press.
struct PointerResultTest : ResultTest, testing::WithParamInterface<const char*> {
  /// On "yes", else on the last card, else anywhere.
  void Point() {
    Vector2 place{30, 30};
    // A later call overwrites the place of an earlier one, so the order of the two loops below
    // decides what is pressed.
    const auto aimAt = [&](const Component& target) {
      const Ref<Rectangle> area = target.Find<Rectangle>();
      place = area->LocalToScreen(area->LocalRect().Center());
    };
    for (const Ref<DraftingView>& card : SceneManager::FindAll<DraftingView>()) aimAt(*card);
    for (const Ref<Label>& label : SceneManager::FindAll<Label>())
      if (label->GetText() == "Yes") aimAt(*label);
    // LocalToScreen counts from the bottom and the script from the top, so y is turned over: on a
    // screen 720 high, 200 becomes 520.
    game.Play(
        FormatPattern(GetParam(), RoundToInt(place.x), RenderSystem::Current().ScreenSize().y - RoundToInt(place.y)),
        10);
  }
};

TEST_P(PointerResultTest, AWinNeedsNoKey) {
  const int shotsBefore = Shots();
  EndBattle(true);
  // Looks for its target anew in each turn, as the screens change under the pointer. The limit
  // ends the test if they stop changing.
  for (int turn = 0; turn < 100 && outcome.ways == 0; ++turn) Point();
  EXPECT_EQ(outcome.ways, 1);
  EXPECT_EQ(Shots(), shotsBefore + 1);
  EXPECT_EQ(outcome.relics.Count(), 1);
}

TEST_P(PointerResultTest, ALossNeedsNoKey) {
  VariableGetter::GetCurrentMission()->SetMissionData(Make<MissionData>());
  EndBattle(false);
  for (int turn = 0; turn < 200 && outcome.ends == 0; ++turn) Point();
  EXPECT_EQ(outcome.ends, 1);
}
INSTANTIATE_TEST_SUITE_P(MouseAndFinger, PointerResultTest,
                         testing::Values("click {0} {1}", "touch {0} {1}\nwait 2\nlift"));

// Opens the drafts alone, without a result scene around them. PrepareBattle has still run, so
// picked relics are noted in outcome.
struct DraftTest : ResultTest {
  DraftTest() {
    game.Load(R"([ { "template": "Input/Events" }, { "template": "Drafting/ModifierDraft" },
                   { "template": "Drafting/ProjectileDraft" } ])");
    // Lets the loaded objects start before a test calls Show.
    game.Step();
  }
};

TEST_F(DraftTest, TwoPicksByKeyboardAndASecondThought) {
  auto& draft = game.Get<DraftingController>("Modifier draft");
  int finished = 0;
  // Asks for two picks. The empty id among the options must not become a card.
  draft.Show(2, 0, [&] { ++finished; }, {"A", "", "B", "C"});
  const auto idOf = [&](int card) { return draft.Cards()[card]->Model()->ImageID(); };
  // Read before anything is picked, so the test needn't know in which order the options are laid
  // out.
  const List<std::string> lastTwo{idOf(1), idOf(2)};
  // Picks the first card, moves down and picks the second, after which the question whether to
  // keep them opens.
  game.Play("wait 2\npress Return\nwait 2\npress Down\nwait 2\npress Return", 30);
  ASSERT_TRUE(UIConfirmationController::IsOpen());
  EXPECT_TRUE(Shows("Left to choose: 0"));
  // Escape takes back both picks and not only the last one.
  game.Play("press Escape", 30);
  EXPECT_EQ(draft.GetPickedCount(), 0);

  // Now the second and third cards are picked: the choice has stayed on the second, and holding
  // Down for long has to end on the last card. Right then moves to "yes".
  game.Play("press Return\nwait 2\nhold Down\nwait 60\nrelease Down\npress Return\nwait 30\npress Right\npress Return",
            60);
  EXPECT_EQ(outcome.relics, lastTwo);
  EXPECT_EQ(finished, 1);
}

TEST_F(DraftTest, TheFirstCardsTakeNoPressBeforeTheTalkAboutThem) {
  game.Load(R"([ { "template": "Story/CutscenePlayer" }, { "template": "Tutorial/ResultTutorials" } ])");
  // Has to be set before the step in which the tutorials start.
  TutorialExtension::IsEnableTutorialVariable()->SetValue(true);
  game.Step();
  game.Get<DraftingController>("Modifier draft").Show(1, 0, {}, {"A", "B", "C"});
  // Return comes directly after Show. It has to be swallowed, or it would pick a card and open the
  // question before the talk.
  game.Play("press Return", 30);
  EXPECT_TRUE(CutsceneExtension::IsCutscenePlaying());
  EXPECT_FALSE(UIConfirmationController::IsOpen());
}

TEST_F(DraftTest, OffersOneFormOfAProjectileAndRepeatsWhenThereAreTooFew) {
  auto& draft = game.Get<DraftingController>("Projectile draft");
  // The two forms count as one projectile and the unknown id is dropped. That leaves a single
  // candidate, which fills all three cards.
  draft.Show(1, 0, {}, {"EmberShell", "BlazeBomb", "No such shot"});
  const std::string card = LoadData<ItemResourceData>("Projectiles/EmberShell")->GetName() + ";";
  EXPECT_EQ(CardsOnScreen(), card + card + card);
}

TEST_F(DraftTest, FiveCardsStayOnTheScreen) {
  auto& draft = game.Get<DraftingController>("Projectile draft");
  draft.SetDraftingCount(5);
  draft.Show(1, 0, {}, {"EmberShell"});
  game.Step(2);
  ASSERT_EQ(draft.Cards().Count(), 5);
  // Gives the screen x of a card's left or right side, depending on whether Min or Max of its
  // rectangle is handed in.
  const auto edge = [&](int card, Vector2 (Rect::*corner)() const) {
    const Rectangle& area = *draft.Cards()[card]->Find<Rectangle>();
    return area.LocalToScreen((area.LocalRect().*corner)()).x;
  };
  // The first card's left side and the last card's right side bound the whole row.
  EXPECT_GT(edge(0, &Rect::Min), 0);
  EXPECT_LT(edge(4, &Rect::Max), RenderSystem::Current().ScreenSize().x);
}

TEST_F(DraftTest, TheTesterOffersWhatTheDraftedListHolds) {
  DraftingExtension::GetGlobalDraftedProjectiles()->Values = {"EmberShell"};
  game.Get<SceneObject>("Projectile draft").Add<DraftingTester>()->TestOpen();
  EXPECT_TRUE(CardsOnScreen().starts_with(LoadData<ItemResourceData>("Projectiles/EmberShell")->GetName()));
}

TEST_F(DraftTest, ATierIsNoLikelierForHavingMoreModifiers) {
  const auto& draft = game.Get<ModifierDraftingController>("Modifier draft");
  // How often Locked, the only one of its tier, is drawn. If the tier is chosen first, the share
  // is the same beside one modifier of the other tier as beside three. A draw from all alike would
  // give 1/2 against 1/4.
  const auto shareOfLone = [&](const List<std::string>& options) {
    int drawn = 0;
    for (int draw = 0; draw < 2000; ++draw) drawn += draft.PickCandidates(1, options, 1).First() == "Locked";
    return drawn / 2000.0;
  };
  // With 2000 draws a share near one half strays by about 0.011, so 0.05 leaves room for chance
  // and still tells 1/2 from 1/4.
  EXPECT_NEAR(shareOfLone({"A", "B", "C", "Locked"}), shareOfLone({"A", "Locked"}), 0.05);
}

/// A host and three clients on a bad line. Only the host presses anything.
struct SharedResultTest : testing::Test {
  SharedResultTest() {
    // Counts up as the games are added, so that each one writes into its own outcome. Peer 0 is
    // the host.
    int peer = 0;
    room.AddGames(4, [&] { PrepareBattle(outcomes[peer++]); });
    room.Join();
  }
  // Peers are named one by one, so that a test can let some finish their battle later than others.
  void EndBattleOn(std::initializer_list<int> peers, bool isWon) {
    for (const int peer : peers) room.On(peer, [&] { EndBattle(isWon); });
  }
  // Steps at 30 frames a second, so 14 seconds are 420 frames. Gives whether the condition holds
  // in the end, not whether time was left.
  bool HammerUntil(const std::function<bool()>& isDone, float seconds) {
    for (int frame = 0; frame < seconds * 30 && !isDone(); ++frame) {
      room.On(0, Hammer);
      room.Step(1, 1 / 30.0f);
    }
    return isDone();
  }
  void Leave(int peer) {
    room.On(peer, [] { Matchmaker::Instance->CancelJoining(); });
  }

  // Comes before the room for the same reason as in ResultTest: the listeners of all four games
  // refer to it.
  Outcome outcomes[4];
  TestRoom room{kBadLine};
};

TEST_F(SharedResultTest, ClientsGetTheHostsMoneyAndSeeItsCardsOnceAllAreThere) {
  // Far more options than there is room for; five cards are expected below.
  room.On(0, [] { BattleEffectVariable::Get()->AddEffect("relic", DraftingController::MOD_DRAFT_OPTION_ADDITION, 9); });
  // This client's own sum differs from the host's, so it can reach 100 plus the reward only if the
  // host's money replaces it.
  room.On(2, [] { MoneyRegulator().SetMoney(7); });
  EndBattleOn({0, 1, 2}, true);
  const auto isDrafting = [&] { return !room.On(0, CardsOnScreen).empty(); };
  // Peer 3 is still in battle. However often the host presses, no draft may begin without it.
  EXPECT_FALSE(HammerUntil(isDrafting, 14));
  for (int peer : {0, 1}) EXPECT_TRUE(room.On(peer, [] { return Shows("Waiting for the crew"); })) << peer;
  EndBattleOn({3}, true);
  // Only waits and presses nothing: the earlier presses are enough once the last peer has arrived.
  ASSERT_TRUE(room.StepUntil(isDrafting, 15));
  room.StepSeconds(1);
  EXPECT_EQ(room.On(0, [] { return SceneManager::FindAll<DraftingView>().Count(); }), 5);
  for (int peer = 1; peer < 4; ++peer) {
    EXPECT_EQ(room.On(peer, CardsOnScreen), room.On(0, CardsOnScreen));
    // Holds for peer 2 as well, which started with 7.
    EXPECT_EQ(room.On(peer, [] { return MoneyRegulator().Current() - Pay(); }), 100);
    EXPECT_EQ(room.On(peer, Parts), 1);
  }
  EXPECT_TRUE(HammerUntil([&] { return outcomes[0].ways == 1; }, 9));
  room.StepSeconds(1);
  // The client's cards go when the host is done, but the client doesn't leave for the map by
  // itself.
  EXPECT_EQ(room.On(1, CardsOnScreen), "");
  EXPECT_EQ(outcomes[1].ways, 0);
}

TEST_F(SharedResultTest, ClientsWhoseBattleEndsFirstWaitForTheHostsWordOnThisOne) {
  // Leaves behind a sum and a progress as an earlier battle would. The start of a new battle,
  // raised below, has to void them.
  room.On(0, [] {
    GameResultControllerNetwork& shared = *GameResultControllerNetwork::Instance.Get();
    shared.RPC_SetInitialMoney(9);
    shared.RPC_SetProgress(1);
  });
  room.StepSeconds(1);
  room.On(0, [] { VariableGetter::GetEventTrigger("Gameplay/Trigger_Gameplay_Initiated")->Raise(); });
  room.StepSeconds(1);
  EndBattleOn({1, 2, 3}, true);
  // The clients are on the result screen long before the host. With the old values they would go
  // ahead now, reckoning from 9 and not from 100.
  room.StepSeconds(12);
  EndBattleOn({0}, true);
  EXPECT_TRUE(HammerUntil([&] { return outcomes[0].ways == 1; }, 60));
  for (int peer = 1; peer < 4; ++peer) {
    EXPECT_EQ(room.On(peer, Parts), 1);
    EXPECT_EQ(room.On(peer, [] { return MoneyRegulator().Current() - Pay(); }), 100);
  }
}

TEST_F(SharedResultTest, WhoHasKeptTheCrewWaitingForLongIsLeftBehind) {
  room.On(0, [] {
    while (Patience::Holds({PlayerRef{4}})) continue;
  });
  EndBattleOn({0, 1, 2}, true);
  EXPECT_TRUE(HammerUntil([&] { return outcomes[0].ways == 1; }, 30));
}

TEST_F(SharedResultTest, AGuestIsReadyOnlyForItself) {
  const auto readied = [&](int peer) {
    return room.On(0,
                   [&] { return GameResultControllerNetwork::Instance->IsOnStandby(room.Runner(peer).LocalPlayer()); });
  };
  // Peer 1 reports in the name of peer 2. The host must go by who has sent the call and not by the
  // player named in it.
  room.On(1,
          [&] { GameResultControllerNetwork::Instance->RPC_NotifyPlayerStandby(room.Runner(2).LocalPlayer(), true); });
  room.StepSeconds(0.5f);
  EXPECT_TRUE(readied(1));
  EXPECT_FALSE(readied(2));
}

// The bank adds to it and takes from it at the end of the run.
TEST_F(SharedResultTest, AHostCantLeaveAGuestWithMoneyBeyondAllBounds) {
  room.On(0, [] {
    GameResultControllerNetwork& shared = *GameResultControllerNetwork::Instance.Get();
    shared.RPC_SetInitialMoney(std::numeric_limits<int>::min());
    shared.RPC_SetProgress(1);
  });
  room.StepSeconds(1);
  EndBattleOn({1}, true);
  const auto money = [] { return MoneyRegulator().Current(); };
  // Money below 0 shows that the host's value has arrived; only then does the lower bound in the
  // next check mean anything.
  EXPECT_TRUE(room.StepUntil([&] { return room.On(1, money) < 0; }, 20));
  EXPECT_GE(room.On(1, money), -2'000'000);
}

// The parameter is how long the host hammers before the client leaves.
struct LeaverTest : SharedResultTest, testing::WithParamInterface<float> {};

TEST_P(LeaverTest, NobodyWaitsForAClientWhoHasLeft) {
  EndBattleOn({0, 1, 2, 3}, true);
  const auto isOver = [&] { return outcomes[0].ways == 1; };
  // Makes sure that the screens are still running when the client goes; otherwise the rest would
  // prove nothing.
  ASSERT_FALSE(HammerUntil(isOver, GetParam()));
  Leave(2);
  // The time already spent is taken off, so each case has 20 seconds in all.
  EXPECT_TRUE(HammerUntil(isOver, 20 - GetParam()));
  EXPECT_EQ(outcomes[0].relics.Count(), 1);
}
// At the banner, during the tank part, in the first draft, and between the drafts.
INSTANTIATE_TEST_SUITE_P(Seconds, LeaverTest, testing::Values(0.6f, 2.8f, 7.5f, 8.6f));

struct SharedLossTest : SharedResultTest, testing::WithParamInterface<float> {};

TEST_P(SharedLossTest, PaysEverybodyTheHostsShareAndSendsThemHomeAlsoWhenTheHostGoesFirst) {
  for (int peer = 0; peer < 4; ++peer)
    room.On(peer, [] { VariableGetter::GetCurrentMission()->SetMissionData(Make<MissionData>()); });
  for (int peer = 0; peer < 4; ++peer)
    room.On(peer, [] {
      // Each peer needs the template, as the clients build their own copy of the relay that the
      // host spawns.
      AssetStore::Current().AddTemplate(
          "Test/Relay",
          R"({ "components": { "NetworkObject": {}, "WorldMapTankBehaviorRPC": {}, "RunEndRelay": {} } })");
    });
  room.On(0, [&] { room.Runner(0).Spawn(AssetStore::Load<SceneObject>("Test/Relay")); });
  // This peer must still bank the share of the host's 100 and not a share of its own 7.
  room.On(3, [] { MoneyRegulator().SetMoney(7); });
  room.StepSeconds(1);
  EndBattleOn({0, 1, 2, 3}, false);
  // The condition is never met, so this only lets the given time pass while the host presses.
  HammerUntil([] { return false; }, GetParam());
  Leave(0);
  room.StepSeconds(0.5f);
  // The host's departure belongs to the end of the run here, so the crew gets no message about it.
  EXPECT_FALSE(room.On(1, [] { return Shows("has left"); }));
  // Counts the host too, which has to reach the menu once like the others after leaving the room.
  const auto areAllHome = [&] { return std::ranges::all_of(outcomes, [](const Outcome& o) { return o.ends == 1; }); };
  EXPECT_TRUE(HammerUntil(areAllHome, 25));
  const int share = room.On(0, [] { return MoneyRegulator().GetCutMoney(100); });
  for (int peer = 0; peer < 4; ++peer)
    EXPECT_EQ(room.On(peer, [] { return MoneyRegulator().GetStockedMoney(); }), share);
}

// At the word "DEFEAT", and after it.
INSTANTIATE_TEST_SUITE_P(Seconds, SharedLossTest, testing::Values(1.5f, 6.0f));

TEST(ResultScreenTest, TheSignOfALongWaitComesAndStays) {
  TestGame game{WithContent()};
  game.Load(R"([ { "template": "Result/Waiting", "active": true } ])");
  const CanvasGroup& sign = game.Get<CanvasGroup>("Waiting");
  game.StepSeconds(0.5f);
  EXPECT_EQ(sign.GetAlpha(), 0);
  game.StepSeconds(0.7f);
  EXPECT_EQ(sign.GetAlpha(), 1);
}

}  // namespace
}  // namespace gearlock
