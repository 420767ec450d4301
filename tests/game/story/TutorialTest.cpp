#include "engine/input/VirtualGamepad.h"
#include "engine/ui/Label.h"
#include "game/character/CharacterView.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TutorialData.h"
#include "game/data/registry/GameCharacterVariable.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/story/tutorial/GameplayTutorialModel.h"
#include "game/story/tutorial/HintController.h"
#include "game/story/tutorial/TutorialController.h"
#include "game/story/tutorial/zuEventMonitor.h"
#include "game/tank/cannon/TankCannonStateChanger.h"
#include "tests/support/ScriptedCrew.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

bool Shows(std::string_view text) {
  return SceneManager::FindAll<TextBody>().Any(
      [&](const Ref<TextBody>& label) { return label->GetText().find(text) != std::string::npos; });
}

bool IsSaved(const std::string& tutorial) { return SaveGameExtension::GetCompletedTutorial()->IsUnlocked(tutorial); }

class Tutorial : public testing::Test {
 protected:
  using Press = std::function<void()>;

  Tutorial() { TutorialExtension::IsEnableTutorialVariable()->SetValue(true); }

  bool Await(const std::function<bool()>& isMet, float seconds = 20) {
    for (int frame = 0; frame < seconds * 60 && !isMet(); ++frame) game.Step();
    return isMet();
  }
  bool AwaitText(std::string_view text) {
    return Await([=] { return Shows(text); });
  }
  void BeginLesson(const std::string& name) {
    TutorialExtension::GetPlayingTutorialVariable()->SetValue(name);
    TutorialExtension::GetTutorial(name)->ApplyEnemy();
    SceneManager::Load("GameplayScene");
  }
  /// From the loading scene to the tour of the tank.
  void StartForTheFirstTime(const Press& cancel, const Press& left, const Press& confirm) {
    SceneManager::Load("LoadingScene");
    ASSERT_TRUE(AwaitText("Skip"));
    game.StepSeconds(1);
    for (const Press& press : {cancel, left, confirm}) press();
    ASSERT_TRUE(AwaitText("Gather your crew"));
    game.StepSeconds(1);
    confirm();
    ASSERT_TRUE(AwaitText("Welcome aboard"));
  }

  TestGame game{WithContent()};
};

TEST_F(Tutorial, AKeyboardGetsInAndCanSkipTheLessons) {
  const auto key = [this](std::string name) { return [this, name] { game.Play("press " + name, 20); }; };
  StartForTheFirstTime(key("Escape"), key("Left"), key("Return"));
  game.Play("press Z\nwait 30\npress Left\nwait 2\npress Return");
  ASSERT_TRUE(AwaitText("Every trip starts here"));
  EXPECT_TRUE(IsSaved("Tutorial_Opening_Complete"));
  EXPECT_EQ(TutorialExtension::GetPlayingTutorial(), "");
}

TEST_F(Tutorial, AGamepadGetsInAndSteersTheHero) {
  VirtualGamepad pad;
  const auto press = [&](const char* button) {
    pad.SetButton(button, true);
    game.Step(3);
    pad.SetButton(button, false);
    game.Step(20);
  };
  StartForTheFirstTime([&] { press("b"); }, [&] { press("dpleft"); }, [&] { press("a"); });
  ASSERT_TRUE(AwaitText("First, your legs"));
  for (const char* way : {"dpleft", "dpdown", "dpup"}) {
    pad.SetButton(way, true);
    game.StepSeconds(1);
    pad.SetButton(way, false);
  }
  EXPECT_TRUE(Shows("jumped out of line"));
}

TEST_F(Tutorial, TheBeltLessonEndsAlsoForOneWhoNeverTurnsTwice) {
  ScriptedPlayer player(game);
  BeginLesson("Tutorial_Opening_1");
  ASSERT_TRUE(AwaitText("First, your legs"));
  const List<BeltHome> belts = BeltHome::OfAllBelts();
  EXPECT_FALSE(Await([] { return !Shows("First, your legs"); }, 5));
  const auto playUntil = [&](const std::function<bool()>& isMet) {
    return Await([&] { return player.Play(), isMet(); }, 90);
  };
  player.beltsToKeep = belts;
  ASSERT_TRUE(playUntil([] { return Shows("jumped out of line"); }));
  ASSERT_TRUE(playUntil([] { return IsSaved("Tutorial_Opening_1"); }));
  EXPECT_EQ(TutorialExtension::GetPlayingTutorial(), "Tutorial_Opening_2");
  EXPECT_FALSE(zuEventMonitor::IsTutorialInputLock());
}

TEST_F(Tutorial, TheShotLessonSurvivesMischief) {
  ScriptedPlayer player(game, 3);
  BeginLesson("Tutorial_Opening_2");
  ASSERT_TRUE(AwaitText("are recipes"));
  player.beltsToKeep = BeltHome::OfAllBelts();
  player.mischief = 0.3f;
  ASSERT_TRUE(Await([&] { return player.Play(), Shows("punch its lever"); }, 240));
  EXPECT_FALSE(zuEventMonitor::IsTutorialInputLock());
  LoadData<GameEvent>("EventTrigger/Gameplay/Trigger_Gameplay_Cannon_DirectionChanged")->Raise();
  EXPECT_TRUE(Await([] { return IsSaved("Tutorial_Opening_2"); }));
}

TEST_F(Tutorial, TheFirstBattleCannotBeLost) {
  ScriptedCrew crew(game, 1);
  BeginLesson("Tutorial_Opening_3");
  crew.SetIdle(true);
  EXPECT_EQ(crew.Fight(150), std::nullopt);
  EXPECT_EQ(TankData::GetTankHealth(false)->Value(), TankData::GetTankMaxHealth(false)->Value() / 2);
  EXPECT_TRUE(Shows("until their health is gone"));
}

TEST_F(Tutorial, AFirstStartLeadsThroughAllLessonsToTheMenu) {
  const auto key = [this](std::string name) { return [this, name] { game.Play("press " + name, 20); }; };
  StartForTheFirstTime(key("Escape"), key("Left"), key("Return"));
  VariableGetter::GetActivePlayerDataSet()->Clean();
  ScriptedPlayer player(game);
  const auto playUntil = [&](const std::function<bool()>& isMet) {
    return Await([&] { return player.Play(), isMet(); }, 400);
  };
  const auto begin = [&](std::string_view firstWords) {
    player.LetGo();
    player.beltsToKeep.Clear();
    ASSERT_TRUE(AwaitText(firstWords));
    player.beltsToKeep = BeltHome::OfAllBelts();
  };
  begin("First, your legs");
  ASSERT_TRUE(playUntil([] { return IsSaved("Tutorial_Opening_1"); }));
  begin("are recipes");
  ASSERT_TRUE(playUntil([] { return Shows("punch its lever"); }));
  SceneManager::FindAllByTag("Lever").First()->Find<TankCannonStateChanger>()->SendChangeStateSignal();
  begin("A Rust Bucket");
  ASSERT_TRUE(playUntil([] { return IsSaved("Tutorial_Opening_Complete"); }));
  player.LetGo();
  for (int i = 0; i < 200 && !SceneManager::IsLoaded("MainMenuScene"); ++i) key("Return")();
  EXPECT_TRUE(IsSaved("Tutorial_Opening_CutsceneComplete"));
  EXPECT_TRUE(AwaitText("Every trip starts here"));
  EXPECT_TRUE(SaveGameExtension::GetCompletedTutorial()->Exist("Tutorial_Opening_Complete"));
}

TEST_F(Tutorial, OneOnFirstSightShowsOnceAndHoldsNothingUp) {
  ScriptedCrew crew(game, 1);
  for (const bool isFirst : {true, false}) {
    SceneManager::Load("GameplayScene");
    game.Step(2);
    Copy(AssetStore::Load<SceneObject>("Stage/Parts/WeightCounter"));
    EXPECT_EQ(Await([] { return Shows("weight limit"); }, 8), isFirst);
    EXPECT_TRUE(Await([] { return IsSaved("Tutorial_WeightLimit"); }));
    EXPECT_EQ(TutorialExtension::GetPlayingTutorial(), "");
  }
}

TEST_F(Tutorial, PagesTurnBothWaysAndAllSectionsHaveToBeSeen) {
  AssetStore::Current().AddData("", R"({ "Lesson": { "class": "TutorialData", "_datas": [
    { "_sectionTutorials": [{ "Text": "a" }, { "Text": "b" }, { "Text": "c", "BlockBack": true, "End": true }, { "Text": "never" }] },
    { "ForcePlayOnEvent": ["one", "uno"], "ForceEndOnEvent": ["stop"], "_sectionTutorials": [{ "Text": "d" }] },
    { "ForcePlayOnEvent": ["two"], "_sectionTutorials": [{ "Text": "e", "End": true }] } ] } })");
  const auto model = Make<GameplayTutorialModel>(AssetStore::Load<TutorialData>("Lesson"));
  std::string seen;
  model->OnOpen += [&](const TutorialPage& page) { seen += page.Text; };
  model->OnTutorialComplete += [&] { seen += "!"; };
  model->StartTutorial(0);
  for (const std::string step :
       {"<", ">", "<", ">", ">", "<", ">", ">", "one", ">", "stop", "uno", "stop", "two", ">"}) {
    if (step == "<") model->Previous();
    if (step == ">") model->Next();
    model->EventTriggered(step);
  }
  EXPECT_EQ(seen, "ababcde!");
}

TEST_F(Tutorial, HintsGoRoundAndKeepToWhatIsUnlocked) {
  HintModel hints;
  List<std::string> seen;
  for (int i = 0; i < hints.HintCount(); ++i) seen.Add(hints.NextHint());
  EXPECT_EQ(hints.NextHint(), seen.First());
  EXPECT_EQ(hints.PreviousHint(), seen.Last());
  EXPECT_LT(seen.Count(), HintData::GetAllHint().Count());
  EXPECT_FALSE(seen.Any([](const std::string& hint) { return hint.find("Gasket") != std::string::npos; }));
}

TEST_F(Tutorial, PromptsFollowWhatTheHeroCanDo) {
  ScriptedPlayer player(game);
  SceneManager::Load("GameplayScene");
  game.StepSeconds(2);
  const auto prompts = [&] {
    std::string names;
    for (const Ref<SceneObject>& prompt : game.Get<SceneObject>("Prompts(Clone)").Children())
      if (prompt->IsActiveSelf()) names += prompt->Name() + " ";
    return names;
  };
  GameplayExtension::GetPlayerSeenItemTrigger(1)->Raise(true);
  EXPECT_EQ(prompts(), "Grab ");
  GameplayExtension::GetPlayerHoldItemTrigger(1)->Raise(true);
  EXPECT_EQ(prompts(), "Drop Aim ");
  GameplayExtension::GetPlayerThrowAimTrigger(1)->Raise(true);
  EXPECT_EQ(prompts(), "Throw Cancel ");
  GameplayExtension::GetPlayerHoldItemTrigger(1)->Raise(false);
  GameplayExtension::GetPlayerIdleTrigger(1)->Raise(true);
  EXPECT_EQ(prompts(), "Move Grab Aim Turn Punch ");
}

}  // namespace
}  // namespace gearlock
