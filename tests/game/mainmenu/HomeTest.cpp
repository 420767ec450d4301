// The real menu from the loading scene on, worked through its devices.
#include <filesystem>

#include "engine/audio/Audio.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/UiSystem.h"
#include "game/battle/view/TankView.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/CutsceneExtension.h"
#include "game/data/registry/GameEconomySetting.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/ProjectileExtension.h"
#include "game/data/registry/ResearchExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/StringsVariable.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/save/SaveGameExpedition.h"
#include "game/data/save/SaveGameProgression.h"
#include "game/data/save/SaveGameShopVariable.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/mainmenu/expedition/ExpeditionViews.h"
#include "game/mainmenu/launch/HeroIntroductionView.h"
#include "game/mainmenu/merchant/MerchantRemovalViews.h"
#include "game/mainmenu/merchant/MerchantShelfViews.h"
#include "game/mainmenu/merchant/UIMerchantMainController.h"
#include "game/mainmenu/research/ResearchItemListView.h"
#include "game/mainmenu/research/ResearchModel.h"
#include "game/mainmenu/research/ResearchViews.h"
#include "game/mainmenu/tanks/LoadoutViews.h"
#include "game/mainmenu/tanks/ModMerchantController.h"
#include "game/mainmenu/tanks/RelicBasket.h"
#include "game/mainmenu/tanks/TankSelectionInfoView.h"
#include "game/mainmenu/tanks/TankSelectionItemModel.h"
#include "game/mainmenu/tanks/TankSelectionPickView.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/VariableModifiers.h"
#include "game/session/Role.h"
#include "game/session/lobby/PlayerJoinModel.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "tests/game/mainmenu/Hand.h"
#include "tests/game/session/MenuRoad.h"
#include "tests/support/Heard.h"
#include "tests/support/Seat.h"
#include "tests/support/TestRoom.h"

namespace gearlock {
namespace {

using namespace road;
using namespace std::string_literals;

// Plays the main menu through simulated keys, gamepad, mouse and touch, and checks what is shown,
// what is selected and what ends up in the save. Most of the tests share a fixture that writes a
// save folder, fills it and starts the game again, so that they begin with state read back from
// disk. The cases by device repeat their scenario with a gamepad, a mouse and a finger. One test
// joins two games in a room, and the last two ask the models directly, without a screen. Key
// sequences depend on the order of buttons and cards, so moving a control in the menu can break a
// test that isn't about it.
constexpr const char* kRelic = R"({ "class": "ModifierData", "_type": "Mod", "_buyableOnMissionStart": true })";

// Holds one game at a time over a save folder of its own. The state that the tests count on is set
// here: 400 coins, Iron Duke owned, Thornback met but not owned, and four relics that have data.
struct HomeTest : testing::Test {
  HomeTest() {
    std::filesystem::create_directories(folder);
    // The registries and save objects below belong to a running game, so one has to be started
    // before they can be filled.
    Restart();
    // Empties the list first, so that the relics unlocked below are the whole of it. LongGone
    // isn't among the ids that Restart gives data to; it stands for a save that names a relic the
    // game doesn't have.
    SaveGameExtension::GetUnlockedRelics()->SetBothViews({});
    for (const char* id : {"Nut", "Rivet", "Washer", "Pin", "LongGone"})
      SaveGameExtension::GetUnlockedRelics()->Unlock(id, true);
    for (const char* id : {"MQ-ForestPatrol", "MQ-LongSurvey", "MQ-ColdForge", "MQ-SeedVault"})
      SaveGameExtension::GetCompletedMission()->Unlock(id, true);
    SaveGameTankDiscoveryVariable::Get()->NoteGainTank("Iron Duke", true);
    SaveGameTankDiscoveryVariable::Get()->NoteTankEncountered("Thornback");
    SaveGameShopVariable::Get()->UnlockShopItem({"BlazeBomb", ETrasureType::Projectile});
    SaveGameShopVariable::Get()->UnlockShopItem({"Engine_Diesel", ETrasureType::Engine});
    SaveGameShopVariable::Get()->UnlockShopItem({"Forgotten", ETrasureType::Relic});
    // Several expectations are sums from this number: 400 less 300 for an expedition leaves the
    // 100 that two tests look for.
    MoneyRegulator().SetStockMoney(400);
    // The second start reads the same progress.save again, so a test sees what was really kept and
    // not what is left in memory.
    Restart();
  }

  ~HomeTest() override {
    // The game has its preference file in this folder, so it must end before the folder is
    // deleted.
    game.reset();
    std::filesystem::remove_all(folder);
  }

  // Ends the running game and starts another on the same save file, so progress carries over while
  // everything in memory is new. References and a Hand taken from the old game mustn't be used
  // afterwards. The fixed seed keeps random choices the same from run to run.
  void Restart(bool withLessons = false, const char* steps = "await text Play on this device", int frames = 40) {
    game.reset();
    game.emplace(GameSettings{.contentFolder = "content", .preferenceFile = folder / "progress.save", .randomSeed = 1});
    // Test relics live in the asset store of one game, so they are added after every start and
    // before the scene loads. The doubled braces are fmt's escape for single ones: "Nut" becomes {
    // "Nut": { "class": "ModifierData", ... } }.
    for (const char* id : {"Nut", "Rivet", "Washer", "Pin"})
      AssetStore::Current().AddData("Game/Variable/Modifiers/Type", fmt::format(R"({{ "{}": {} }})", id, kRelic));
    // Set before the loading scene, so that the menu finds the switch in place when it decides
    // whether to begin a lesson.
    TutorialExtension::IsEnableTutorialVariable()->SetValue(withLessons);
    SceneManager::Load("LoadingScene");
    game->Play(steps, frames);
  }
  /// After each of them some control must be selected.
  void Press(std::initializer_list<std::string> keys) {
    for (const std::string& key : keys) {
      // One key at a time with a pause after it, so that a screen can finish opening before the
      // next key arrives.
      game->Play("press " + key, 45);
      // A press that rightly leaves nothing selected, such as the purchase that starts a reveal,
      // has to go through game->Play instead, or it fails here.
      EXPECT_TRUE(Selected() && Selected()->IsActiveInHierarchy()) << "after " << key;
    }
  }
  // Answers a question that is already open: the agreeing button is reached with Right, so Return
  // alone would give the other answer.
  void Yes() { Press({"Right", "Return"}); }
  // Presses a button by its object's name and not by moving to it, for tests in which the way
  // there doesn't matter. The button must exist on the present screen, since the result of the
  // search is used at once.
  void Click(const char* name) {
    SceneManager::FindByName(name)->Find<Button>()->Click();
    game->Step(45);
  }
  // Empty while nothing is selected, so callers that read its name must be sure that there is a
  // selection.
  static Ref<SceneObject> Selected() { return EventSystem::Current()->Selected(); }
  static int Stock() { return MoneyRegulator().GetStockedMoney(); }

  // A new id for each fixture keeps tests apart, even when several run at the same time.
  std::filesystem::path folder = testing::TempDir() + "gearlock-home-" + Random().NewId();
  // Optional, so that one test can end a game and start the next. It stays empty until the first
  // Restart.
  std::optional<TestGame> game;
};

TEST_F(HomeTest, RelicsThatComeAlongAnywayAreNotPaidFor) {
  SaveGameShopVariable::Get()->UnlockShopItem({"Grease", ETrasureType::Relic});
  // Buying the researched Grease makes it come along on the next run, which is why the grid's
  // model then reports a conflict for it.
  ResearchModel().GetItemFromCategory({ResearchCategory::Mod}).First()->Buy();
  EXPECT_TRUE(
      TankSelectionMerchantItemModel(ModifierData::LoadModifierByID("Grease"), *TankVariable::DefaultTank()).Conflict);
  Press({"Return", "Return", "Down", "Return"});  // Iron Duke, who has a relic of his own
  // The ids go straight into the basket, past the grid that marks such relics as conflicts. Grease
  // comes from research, the second from the tank itself, and Rivets from neither, so Rivets alone
  // may be left when the lobby opens. The s suffix gives the list one element type.
  for (const std::string& id : {"Grease"s, TankVariable::Get("Iron Duke")->TankMODs().First(), "Rivets"s})
    RelicBasket::Ids().Add(id);
  Press({"Return", "Right"});
  game->Play("press Return\nawait text Gather your crew");
  EXPECT_EQ(RelicBasket::Ids().Values, List<std::string>{"Rivets"});
}

TEST_F(HomeTest, BackLeadsToTheButtonThatWasPressed) {
  // The names stand in the order of the menu: each round opens a button's screen, leaves it,
  // checks the selection and steps down to the next. A button that is added or moved in the menu
  // must be added or moved here.
  for (const char* button : {"Play", "Host", "Join", "Research", "Tutorial", "Settings"}) {
    game->Play("press Return", 45);
    Press({"Escape"});
    EXPECT_EQ(Selected()->Name(), button);
    Press({"Down"});
  }
}

TEST_F(HomeTest, APressSoundsLikeOneThing) {
  Heard heard;
  // Selects a button, presses a key and returns the interface sounds that this set off.
  // "Trigger_UI_" has 11 characters, so "Trigger_UI_Confirm" becomes "Confirm ". Two sounds for
  // one press would give two words and fail the comparison.
  const auto answerTo = [&](const char* button, const char* key) {
    SceneManager::FindByName(button)->Find<Selectable>()->Select();
    // Throws away what was heard so far, including any sound of the selection itself, so that the
    // key's sounds remain.
    heard.Take();
    Press({key});
    std::string answer;
    for (const std::string& name : Split(heard.Take(), " "))
      if (name.starts_with("Trigger_UI_")) answer += name.substr(11) + " ";
    return answer;
  };
  SitDown();  // as after a run
  Press({"Down", "Down", "Return"});
  EXPECT_EQ(answerTo("Main/By code", "Return"), "Confirm ");
  EXPECT_EQ(answerTo("Private/Code", "Escape"), "Confirm ");
  Press({"Escape", "Up", "Up", "Return", "Return", "Return", "B"});
  EXPECT_EQ(answerTo("Board/Done", "Return"), "Cancel ");
  EXPECT_EQ(answerTo("Buttons/Go", "Escape"), "Cancel ");
}

TEST_F(HomeTest, APlayerChoosesMissionTankAndRelicsAndSetsOff) {
  Press({"Return"});
  ASSERT_TRUE(Shows("Scrap Run"));
  Press({"Return", "Escape"});
  ASSERT_TRUE(Shows("Take this mission")) << "back from the tanks";
  // Takes the mission, tries the tank two below, which isn't owned, then goes up one to Iron Duke.
  // The refused press must not have changed the choice.
  Press({"Return", "Down", "Down", "Return", "Up", "Return"});
  EXPECT_EQ(TankData::GetAllyTank()->GetTankID(), "Iron Duke") << "the one below is not theirs";

  // Opens the relics and picks four in a row, one more than the basket takes.
  Press({"B", "Return", "Right", "Return", "Right", "Return", "Right", "Return"});
  EXPECT_EQ(RelicBasket::Count(), 3) << "the fourth is refused";
  EXPECT_EQ(Stock(), 400) << "they are paid on the road";
  Press({"Escape", "Return", "Escape"});
  ASSERT_TRUE(Shows("Take this tank")) << "the press that closes the question must not leave the screen too";

  Press({"Return", "Right"});
  // Goes into the lobby and out again, so that the checks at the end also show that mission, tank
  // and relics survive the way back.
  game->Play("press Return\nawait text Gather your crew\nwait 40\npress Escape", 45);
  Press({"Return", "Return", "Right"});
  bool hasLeft = false;
  VariableGetter::GetEventTrigger("Main Menu/Trigger_MainMenu_Tank_Start")->RegisterOnRaise([&] { hasLeft = true; });
  game->Play("press Return\nawait text Gather your crew\nwait 40");
  // Presses through the talk until the start event is raised. The limit of 80 turns a dialogue
  // that hangs into a failure of the next line instead of a test without end.
  for (int line = 0; line < 80 && !hasLeft; ++line) game->Play("press Return", 20);
  EXPECT_TRUE(hasLeft);
  EXPECT_EQ(VariableGetter::GetCurrentMission()->Mission->MissionID(), "MQ-ScrapRun");
  EXPECT_EQ(TankData::GetAllyTank()->GetTankID(), "Iron Duke");
}

TEST_F(HomeTest, ATankCanBeChosenByWaitingAndRelicsAreNotLostUnasked) {
  Press({"Return", "Return"});
  const Ref<TankSelectionPickView> grid = SceneManager::FindFirst<TankSelectionPickView>();
  // Index 1 is Iron Duke and starts the wait. Index 5 is a tank that isn't owned and must cancel
  // it, so the 2.5 seconds pass without a choice. The same wait for index 1 alone then chooses the
  // tank.
  grid->TimerCoroutine(1);
  grid->TimerCoroutine(5);
  game->StepSeconds(2.5f);
  ASSERT_TRUE(grid->IsActiveAndEnabled()) << "a tank that is not owned calls it off";
  grid->TimerCoroutine(1);
  game->StepSeconds(2.5f);
  EXPECT_EQ(TankData::GetAllyTank()->GetTankID(), "Iron Duke");

  int agreed = 0;
  // The callback stands for the loss of the relics: opening the question must not run it, and
  // agreeing must run it exactly once.
  SceneManager::FindFirst<TankSelectionInfoView>()->ModDeletedWarning([&] { ++agreed; });
  game->Step(45);
  EXPECT_EQ(agreed, 0);
  Yes();
  EXPECT_EQ(agreed, 1);
}

TEST_F(HomeTest, AGamepadThatIsNobodysYetLeadsToTheLobby) {
  std::string script = "pad 1 plug\nwait 10\n";
  // The same way as with the keyboard, with y where that test presses B for the relics. The pad is
  // plugged in while the menu is open and belongs to no player yet.
  for (const char* button :
       {"a", "dpright", "a", "b", "dpleft", "a", "dpdown", "a", "y", "a", "b", "a", "dpright", "a"})
    script += fmt::format("pad 1 press {}\nwait 45\n", button);
  game->Play(script + "await text Gather your crew");
  EXPECT_EQ(TankData::GetAllyTank()->GetTankID(), "Iron Duke");
  EXPECT_EQ(RelicBasket::Count(), 1);
}

TEST_F(HomeTest, RelicsThatCanNoLongerBePaidGoBack) {
  Press({"Return", "Return", "Return", "B", "Return", "Right", "Return", "Escape", "Escape", "Escape"});
  ASSERT_EQ(RelicBasket::Count(), 2);
  const std::string first = RelicBasket::Ids().Values.First();
  // One coin too few for both picks. Opening Play again must then drop the later one and keep the
  // first.
  MoneyRegulator().SetStockMoney(RelicBasket::TotalPrice() - 1);
  Press({"Return"});
  EXPECT_EQ(RelicBasket::Ids().Values, List<std::string>{first}) << "the latest pick";
  // Built once and asked twice, so Selectable has to look at the stock anew. If all relics cost p,
  // the stock is 2p - 1, the first pick claims p, and p - 1 is too little; one more coin is
  // enough.
  const TankSelectionMerchantItemModel pin(ModifierData::LoadModifierByID("Pin"), *TankVariable::DefaultTank());
  EXPECT_FALSE(pin.Selectable()) << "the coins for the first are as good as spent";
  MoneyRegulator().SetStockMoney(Stock() + 1);
  EXPECT_TRUE(pin.Selectable());

  SceneManager::Load("MainMenuScene");  // as when a room closes
  game->StepSeconds(1);
  EXPECT_EQ(RelicBasket::Count(), 0) << "or research would show coins as spent";
}

TEST_F(HomeTest, ResearchIsBoughtOnceAndKept) {
  // Builds a new model for each question, because the price depends on how much has been
  // researched by then.
  const auto priceNow = [] {
    return ResearchModel().GetItemFromCategory({ResearchCategory::Projectile}).First()->Price();
  };
  GameEconomySetting::Get()->priceIncrementPerResearch = 3;
  const int price = priceNow();
  // Exactly the price, so that a second charge or a wrong amount would show in the 0 that is
  // expected later.
  MoneyRegulator().SetStockMoney(price);
  Click("Buttons/Research");
  Press({"Return", "Return", "Right"});
  // Escape comes in the middle of the reveal and must not cut it short. Play is used because
  // nothing is selected meanwhile.
  game->Play("press Return\nwait 30\npress Escape", 30);
  EXPECT_TRUE(Shows("New shot: Blaze"));
  EXPECT_TRUE(Shows("on board for your next run."));
  EXPECT_TRUE(Shows("Saving"));
  EXPECT_FALSE(Selected()) << "the list waits for the reveal";
  game->StepSeconds(3);
  Press({"Return"});
  EXPECT_FALSE(Shows("Research Blaze"));
  EXPECT_EQ(Stock(), 0);
  EXPECT_EQ(priceNow(), price + 3) << "each makes the next one dearer";
  Press({"Escape"});
  Click("Front/Engines");
  // Too little for an engine. The 7 coins must still be there after the restart, which shows that
  // a refusal takes nothing.
  MoneyRegulator().SetStockMoney(7);
  Press({"Return"});
  EXPECT_TRUE(Shows("enough coins"));
  Press({"Return", "Escape", "Escape"});
  EXPECT_EQ(Selected()->Name(), "Research");

  Restart();
  EXPECT_TRUE(SaveGameExtension::GetUnlockedProjectiles()->Exist("BlazeBomb"));
  EXPECT_EQ(SaveGameProgression::Get()->Data().LastResearchedProjectile, "BlazeBomb") << "comes along on the next run";
  EXPECT_EQ(Stock(), 7);
}

TEST_F(HomeTest, AnExpeditionTakesNoMoreThanCertaintyAndBringsAPart) {
  Click("Buttons/Research");
  Click("Front/Expedition");
  game->Play("press Return", 45);
  EXPECT_FALSE(SaveGameExpedition::Get()->IsStartedExpedition()) << "not without coins";
  // The long hold to the left happens at zero, where no coin can move. If it counted towards the
  // speed, the short hold to the right would start fast and run past 10.
  game->Play("hold Left\nwait 150\nrelease Left\nhold Right\nwait 40\nrelease Right", 5);
  const int invested = SceneManager::FindFirst<ExpeditionTransferView>()->Model()->CurrentInvestedMoney;
  EXPECT_TRUE(invested > 0 && invested < 10) << invested << ": only coins that move make the next ones faster";
  // The steps up end at 300 coins, though there are 400: 400 - 300 leaves the 100 in stock.
  Press({"Up", "Up", "Up", "Up", "Return"});
  EXPECT_EQ(Stock(), 100);
  // The scout needs three wins. The check comes before each win, so she must still be away after
  // the second.
  for (int battle = 0; battle < 3; ++battle) {
    EXPECT_FALSE(Shows("The scout is back"));
    SaveGameExpedition::Get()->OnWin();
  }
  Restart();
  Click("Buttons/Research");
  Click("Front/Expedition");
  Press({"Return"});
  // How many presses it takes depends on whether she succeeds, so the loop goes on until a part is
  // shown, at most 20 times.
  for (int tries = 0; tries < 20 && !Shows("You keep"); ++tries) game->Play("press Return", 45);
  EXPECT_TRUE(Shows("You keep"));
  EXPECT_FALSE(Shows("Send the scout")) << "not without coins";
  EXPECT_EQ(SaveGameExpedition::Get()->Data().TotalSuccessTimes, 1);
  EXPECT_EQ(SaveGameTankDiscoveryVariable::Get()->GetTankDiscoveryData("Thornback")->gainedPart.Count(), 1);

  // Thornback was the one tank that was met and not owned. With it gained there is no part left to
  // find, and sending her must be refused.
  SaveGameTankDiscoveryVariable::Get()->NoteGainTank("Thornback", true);
  Press({"Escape"});
  Click("Front/Expedition");
  game->Play("press Up\nwait 30\npress Return", 45);
  EXPECT_TRUE(Shows("every tank that you have met"));
  EXPECT_FALSE(SaveGameExpedition::Get()->IsStartedExpedition()) << "she would come back with nothing";

  // A battle completed the last tank while she was away.
  Press({"Escape"});
  // Started directly, because the screen would refuse it now: 30 coins for one battle. With
  // nothing to find she returns them, and 100 + 30 makes 130.
  SaveGameExpedition::Get()->StartExpedition(30, 1);
  SaveGameExpedition::Get()->OnWin();
  Click("Front/Expedition");
  game->Play("press Return", 45);
  EXPECT_TRUE(Shows("brings your coins back"));
  game->Play("press Return", 45);
  EXPECT_EQ(Stock(), 130);
}

TEST_F(HomeTest, WhoeverClosesTheGameAtAGiftGetsItOnce) {
  // With these three marked as done, the lesson about expeditions is the one that comes up.
  for (const std::string& lesson :
       {TutorialExtension::GetFirstTutorialCompleteName(), "Tutorial_Opening_Done"s, "Tutorial_Research"s})
    SaveGameExtension::GetCompletedTutorial()->Unlock(lesson, true);
  // The first visit stops right after the gift, and the second starts from that save. The part
  // must be there once after both, while the lesson counts as done on the second visit only.
  for (int visit = 0; visit < 2; ++visit) {
    ResearchExtension::GetListUpdatedEvent()->Raise();  // saves
    Restart(true);
    // Made anew in each round, since it refers to the game that Restart has just replaced.
    Hand hand(*game, Hand::Gamepad);
    hand.Listen();
    hand.Use("Buttons/Research");
    hand.Use("Front/Expedition");
    const auto parts = [] {
      return SaveGameTankDiscoveryVariable::Get()->GetTankDiscoveryData("Thornback")->gainedPart.Count();
    };
    // Goes on while the scene plays or the part is missing, so it stops at the moment of the gift.
    // Nine lines are the limit.
    for (int line = 0; line < 9 && (CutsceneExtension::IsCutscenePlaying() || parts() == 0); ++line)
      game->Play("press Return", 30);
    EXPECT_EQ(parts(), 1);
    EXPECT_EQ(visit > 0, SaveGameExtension::GetCompletedTutorial()->IsUnlocked("Tutorial_Expedition"));
  }
}

TEST_F(HomeTest, AMissionThatBringsItsTankChangesNobodysChoice) {
  SaveGameProgression::Get()->SetUseTank("Iron Duke");
  // Replaces the drafted missions by two known ones in a known order: the first forces its tank on
  // the player, the second follows to show that the player's own choice is back.
  const Ref<MissionList> draft = AssetStore::Load<MissionList>("Game/Variable/MainMenu/Variable_Drafted_Missions");
  draft->Missions.Clear();
  for (const char* mission : {"SeedVault", "ForestPatrol"})
    draft->Missions.Add(AssetStore::Load<MissionSingle>("Missions/Mission_"s + mission)->Mission);
  const auto tank = [] { return TankData::GetCurrentlySelectedTankNameVariable()->Value(); };
  Press({"Return", "Return"});
  EXPECT_EQ(tank(), draft->Missions.First()->ForcedTank());
  Press({"Return", "Right"});
  game->Play("press Return\nawait text Gather your crew\nwait 40\npress Escape", 45);
  Press({"Escape", "Right", "Return"});
  EXPECT_EQ(tank(), "Iron Duke");
}

TEST_F(HomeTest, AStickThatIsPushedUpAskewMeansUp) {
  Click("Buttons/Research");
  Click("Front/Expedition");
  // Positive lefty is up here. The sideways share of 0.3 must be ignored; if it counted as Left,
  // coins would be taken off again and the stock wouldn't come to 100.
  game->Play(R"(
    pad 1 plug
    wait 10
    pad 1 axis leftx -0.3
    pad 1 axis lefty 0.95
    wait 60
    pad 1 axis leftx 0
    pad 1 axis lefty 0
    pad 1 press a)",
             45);
  EXPECT_EQ(Stock(), 100);
}

// Takes over the fixture and its save and adds the device, so one scenario has to work for all
// three kinds of input.
struct HomeByDevice : HomeTest, testing::WithParamInterface<Hand::Device> {};

TEST_P(HomeByDevice, ChoosesTankAndRelics) {
  Hand hand(*game, GetParam());
  hand.Use("Buttons/Play");
  hand.Use("Take this mission");
  // The second card is Iron Duke, the tank that the fixture's save owns.
  hand.Use(SceneManager::FindAll<TankSelectionPickItemView>()[1]->GetObject());
  EXPECT_EQ(TankData::GetAllyTank()->GetTankID(), "Iron Duke");
  hand.Select(SceneManager::FindFirst<TankSelectionItemView>()->GetObject());
  EXPECT_TRUE(SceneManager::FindFirst<TankSelectionDetailItemView>());
  hand.Use("Buttons/Relics");
  // Searched below the relics' view, because the tank screen uses the same kind of item and a
  // search of the whole scene could find one of those.
  hand.Use(SceneManager::FindFirst<ModMerchantView>()->FindBelow<TankSelectionItemView>()->GetObject());
  EXPECT_EQ(RelicBasket::Count(), 1);
  hand.Use("Board/Done");
  for (int screen = 0; screen < 3; ++screen) hand.Back();
  EXPECT_TRUE(ShowsTitle());
}

TEST_P(HomeByDevice, IsTaughtResearchAndExpeditions) {
  for (const std::string& lesson : {TutorialExtension::GetFirstTutorialCompleteName(), "Tutorial_Opening_Done"s})
    SaveGameExtension::GetCompletedTutorial()->Unlock(lesson, true);
  // Raising the event writes the save. Without it the next game wouldn't know which lessons have
  // been heard.
  const auto restart = [&] {
    ResearchExtension::GetListUpdatedEvent()->Raise();  // saves
    Restart(true);
  };
  restart();
  {
    // Lives in a block of its own, so that it is gone before the second restart replaces the game
    // it refers to.
    Hand hand(*game, GetParam());
    EXPECT_TRUE(hand.Listen());
    hand.Use("Buttons/Research");
    EXPECT_TRUE(hand.Listen());
    hand.Use("Front/Shots");
    hand.Use(SceneManager::FindFirst<ResearchItemView>()->GetObject());
    hand.Use("Yes");
    game->StepSeconds(4);
    EXPECT_FALSE(hand.Listen()) << "nobody interrupts a purchase";
    EXPECT_LT(Stock(), 400);
    hand.Back();
    hand.Back();
    EXPECT_TRUE(ShowsTitle());
  }
  restart();
  Hand hand(*game, GetParam());
  EXPECT_TRUE(hand.Listen());
  hand.Use("Buttons/Research");
  EXPECT_FALSE(hand.Listen()) << "research is explained once";
  hand.Use("Front/Expedition");
  EXPECT_TRUE(hand.Listen());
  EXPECT_EQ(SaveGameTankDiscoveryVariable::Get()->GetTankDiscoveryData("Thornback")->gainedPart.Count(), 1);
  hand.Push("dpup", "Much more");
  hand.Use("Way on/Send");
  EXPECT_TRUE(SaveGameExpedition::Get()->IsStartedExpedition());
  hand.Back();
  for (int battle = 0; battle < 3; ++battle) SaveGameExpedition::Get()->OnWin();
  // The claim is made here, before the board opens. Pressing the board's own Claim afterwards must
  // still leave the count of successes at one.
  SaveGameExpedition::Get()->TryClaim(true);
  hand.Use("Front/Expedition");
  hand.Use("Board/Claim");
  hand.Use("Board/Go on");
  EXPECT_TRUE(hand.Listen());
  EXPECT_EQ(SaveGameExpedition::Get()->Data().TotalSuccessTimes, 1);
  EXPECT_FALSE(SaveGameExpedition::Get()->IsStartedExpedition());
  hand.Back();
  hand.Back();
  EXPECT_TRUE(ShowsTitle());
}

TEST_F(HomeTest, NoScreenOpensUnderALessonThatIsAboutToBegin) {
  SaveGameExtension::GetCompletedTutorial()->Unlock(TutorialExtension::GetFirstTutorialCompleteName(), true);
  ResearchExtension::GetListUpdatedEvent()->Raise();  // saves
  // Presses Return twice, three frames apart, as soon as the title appears. The opening lesson
  // isn't marked as done, so it must begin and neither press may open a screen.
  Restart(true, "await text Play on this device\npress Return\nwait 3\npress Return", 40);
  ASSERT_TRUE(CutsceneExtension::IsCutscenePlaying());
  EXPECT_TRUE(ShowsTitle());
}

TEST_F(HomeTest, WhoeverComesHomeFromASessionIsTaughtToo) {
  for (const std::string& lesson : {TutorialExtension::GetFirstTutorialCompleteName(), "Tutorial_Opening_Done"s})
    SaveGameExtension::GetCompletedTutorial()->Unlock(lesson, true);
  TutorialExtension::IsEnableTutorialVariable()->SetValue(true);
  // A real room is made and marked as finished, then the menu is loaded without the loading scene,
  // as on the way home from a run.
  Matchmaker::Instance->TryCreateRoom(true);
  game->StepSeconds(3);
  ASSERT_TRUE(Role::IsConnected());
  Matchmaker::Instance->SetCurrentRoomStatus(Matchmaker::RoomCreationStatus::GameFinished);
  SceneManager::Load("MainMenuScene");
  game->StepSeconds(1);
  EXPECT_TRUE(CutsceneExtension::IsCutscenePlaying());
}

TEST_P(HomeByDevice, UsesEveryServiceOfAMerchant) {
  // The merchants are put into the menu's scene, so its own buttons must be out of the way or the
  // hand could reach them.
  SceneManager::FindFirst<MainMenuController>()->HideFrontMenu();
  Copy(AssetStore::Load<SceneObject>("UI/Merchant/Merchants"));
  const Ref<ItemResDataBankVar> bank = VariableGetter::GetCurrentCurrentProjectileBank();
  const Ref<ItemResourceData> ember = ProjectileExtension::GetProjectile("EmberShell");
  // Four shots with one that differs in second place, so that upgrading or discarding the wrong
  // one shows. Buying makes 5, and discarding brings it back to 4.
  bank->CreateNew({ember, ProjectileExtension::GetProjectile("IceSpike"), ember, ember});
  for (const char* curse : {"Jam", "Tinder"}) VariableGetter::GetAddModifierTrigger()->Raise(curse);
  MoneyRegulator().SetMoney(500);
  UIMerchantMainController::Instance->Visit("Tinker");
  Hand hand(*game, GetParam());

  hand.Use("Services/Buy");
  hand.Use(SceneManager::FindAll<MerchantOfferView>().First()->GetObject());
  hand.Use("Yes");
  EXPECT_EQ(bank->Value().Count(), 5);
  hand.Back();

  hand.Use("Services/Upgrade");
  hand.Push("dpright", "Board/Right");
  hand.Use("Board/Upgrade");
  hand.Use("Yes");
  EXPECT_EQ(bank->Value()[1]->GetID(), "Glacier");
  hand.Back();

  for (const char* service : {"Services/Discard", "Services/RemoveCurse"}) {
    // Both services list their items in the order they were gained, so index 1 is the second shot
    // and then Tinder, which was raised after Jam.
    hand.Use(service);
    hand.Use(SceneManager::FindAll<MerchantRemovalItemView>()[1]->GetObject());
    hand.Use("Yes");
    hand.Back();
  }
  EXPECT_EQ(bank->Value().Count(), 4);
  EXPECT_EQ(bank->Value().First(), ember) << "the second was chosen";
  EXPECT_FALSE(VariableGetter::GetAllyActiveModifier()->IsModifierActive("Tinder"));
  hand.Back();
  hand.Use("Yes");
  EXPECT_FALSE(UIMerchantMainController::Instance->IsOpen());
}

INSTANTIATE_TEST_SUITE_P(Devices, HomeByDevice, testing::Values(Hand::Gamepad, Hand::Mouse, Hand::Finger));

TEST(HomeOnline, AGuestSetsOffOnTheHostsMissionInTheHostsTank) {
  TestRoom room;
  // Calls the base class's version by name, so that both devices start from the loading scene with
  // the full content.
  room.TestSession::AddGames(2, [] { SceneManager::Load("LoadingScene"); }, WithContent());
  // Steps the whole room until the condition holds on the given device or the limit of 20 is
  // reached. Each device has its own game, so registries and screens must be asked inside On.
  const auto await = [&](int device, const std::function<bool()>& seen) {
    return room.StepUntil([&] { return room.On(device, seen); }, 20);
  };
  const auto press = [&](std::initializer_list<const char*> keys, int device = 0) {
    for (const char* key : keys) room.Press(device, KeyByName(key), 45);
  };
  ASSERT_TRUE(await(1, ShowsTitle));
  room.Step(40);
  // Given to the host alone. The guest doesn't own Iron Duke, so seeing it there later proves that
  // the host's choice counts.
  room.On(0, [] { SaveGameTankDiscoveryVariable::Get()->NoteGainTank("Iron Duke", true); });
  press({"Down", "Return", "Return", "Down", "Return", "Return", "Right", "Return", "Escape"});
  ASSERT_TRUE(room.On(0, [] { return Shows("Iron Duke"); })) << "back from the question about the room";
  press({"Return", "Return", "Right", "Return", "Return"});
  ASSERT_TRUE(await(0, ShowsLobby));
  press({"Return", "Return", "Escape", "Escape", "Escape"}, 1);  // has had its own tank at the gate
  ASSERT_TRUE(room.Join(1, room.Keeper(0).RoomCode()));
  ASSERT_TRUE(await(1, ShowsLobby));
  room.StepSeconds(1);
  for (int device : {0, 1})
    EXPECT_TRUE(room.On(device, [] { return Shows("Forest Patrol") && Shows("Iron Duke"); })) << device;
  press({"Q"}, 1);
  EXPECT_TRUE(room.On(1, [] { return Shows("Sent by"); })) << "the tank's own card";
  press({"Escape"}, 1);
  EXPECT_TRUE(room.On(1, [] { return ShowsLobby() && !Shows("Sent by"); })) << "closing it doesn't leave the room";
  // Opens the card again, so that it is still up when the host starts and has to close together
  // with the lobby.
  press({"Return", "Q"}, 1);
  press({"Return"});
  ASSERT_TRUE(await(0, CutsceneExtension::HasControls));
  room.StepSeconds(1);
  EXPECT_FALSE(room.On(1, [] { return Shows("Sent by"); })) << "it goes with the lobby";
  press({"Escape", "Left", "Return"});
  ASSERT_TRUE(await(1, [] { return static_cast<bool>(SceneManager::FindFirst<HeroIntroductionView>()); }));
  room.Step(5);
  // Reads the name of the first object below the tank's view, which lets two devices be compared
  // without knowing that name.
  const auto tankAtGate = [] {
    return SceneManager::FindFirst<HeroIntroductionView>()->FindBelow<TankView>()->GetObject().Child(0)->Name();
  };
  EXPECT_EQ(room.On(1, tankAtGate), room.On(0, tankAtGate));
  for (int device : {0, 1}) {
    ASSERT_TRUE(await(device, [] { return SceneManager::IsLoaded("WorldMapScene"); })) << device;
    room.On(device, [] {
      EXPECT_EQ(VariableGetter::GetCurrentMission()->Mission->MissionID(), "MQ-ForestPatrol");
      EXPECT_EQ(TankData::GetAllyTank()->GetTankID(), "Iron Duke");
    });
  }
}

TEST(ExpeditionOdds, GrowWithCoinsAndWithEachFailure) {
  TestGame game(WithContent());
  SaveGameTankDiscoveryVariable::Get()->NoteTankEncountered("Thornback");
  for (const auto& [coins, failures, isFound] : {std::tuple(0, 0, false), {1000, 0, true}, {0, 20, true}}) {
    // Assigns the whole record, so everything that isn't named returns to its default, including a
    // result that the case before may have left.
    SaveGameExpedition::Get()->Data() = {.InvestedMoney = coins, .ConsecutiveFail = failures};
    EXPECT_EQ(ExpeditionClaimModel().IsSuccess(), isFound) << coins << " " << failures;
  }
  // No coins and no failures gave false in the first case. A new model still says true, so the
  // result is kept in the saved data and not drawn again.
  SaveGameExpedition::Get()->Data().ConsecutiveFail = 0;
  EXPECT_TRUE(ExpeditionClaimModel().IsSuccess()) << "what she has found stays found";
}

TEST(ResearchOffers, StayForTheRunsThatTheirCardsPromise) {
  TestGame game(WithContent());
  for (const char* shot : {"Ramrod", "Snowball", "Bellows", "Graft", "SeedPod"})
    SaveGameShopVariable::Get()->UnlockShopItem({shot, ETrasureType::Projectile});
  // Gives one shot a timer that is already running. It must be on offer at every visit, and
  // SetTimer must leave the 9 as it is, or the check of the next visit fails.
  SaveGameShopVariable::Get()->Values.First()->Timer = 9;  // runs
  for (int visit = 0; visit < 9; ++visit) {
    const auto offers = ResearchModel().GetItemFromCategory({ResearchCategory::Projectile});
    EXPECT_TRUE(offers.Any([](const auto& offer) { return offer->Timer() == 9; }));
    for (const auto& offer : offers) offer->SetTimer();
  }
}

}  // namespace
}  // namespace gearlock
