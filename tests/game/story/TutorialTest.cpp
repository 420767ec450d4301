/*
 * Plays the opening lessons and the short lessons on single machines by keys, gamepad, mouse and
 * touch, and checks what is shown, what is saved and that nothing stays blocked. Tests set
 * variables or raise triggers, load a scene and then await a text or condition with a limit, so a
 * stuck lesson fails instead of hanging. The tutorial being played and the completed ones are kept
 * outside the scenes and survive a load, so it matters what is set before one. Three parameterised
 * fixtures repeat a run for seeds, devices and machines; some of the last tests drive models and
 * prompts directly.
 */
#include "engine/input/VirtualGamepad.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/character/CharacterController.h"
#include "game/character/CharacterView.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/DifficultyVariable.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TutorialData.h"
#include "game/data/registry/GameCharacterVariable.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/ProjectileScrapSet.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/registry/zuEventMonitor.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"
#include "game/gameplay/GameplayManager.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/scenes/TutorialFaderTransitionView.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageManager.h"
#include "game/stage/StageDataVariable.h"
#include "game/story/cutscene/SkipConfirmationBox.h"
#include "game/story/cutscene/dialogue/ConversationBubble.h"
#include "game/story/tutorial/GameplayTutorialModel.h"
#include "game/story/tutorial/HintController.h"
#include "game/story/tutorial/TutorialController.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "game/tank/tiles/Trampoline.h"
#include "tests/support/Cells.h"
#include "tests/support/Heard.h"
#include "tests/support/Keys.h"
#include "tests/support/ScriptedCrew.h"
#include "tests/support/TestGame.h"
#include "tests/support/Texts.h"
#include "tests/support/Thumbs.h"

namespace gearlock {
namespace {

bool IsSaved(const std::string& tutorial) { return SaveGameExtension::GetCompletedTutorial()->IsUnlocked(tutorial); }

class Tutorial : public testing::Test {
 protected:
  using Press = std::function<void()>;

  // The game is declared last but, as a member, is built before this body runs, so the variables
  // set here belong to it.
  Tutorial() {
    TutorialExtension::IsEnableTutorialVariable()->SetValue(true);
    SaveGameExtension::GetCompletedTutorial()->Unlock("Tutorial_FirstBattle", true);
  }

  // Asks before each frame, so a condition that already holds costs no time; 20 seconds are at
  // most 1200 frames. On success the condition is asked once more for the result, so one with side
  // effects must bear an additional call and still be true.
  bool Await(const std::function<bool()>& isMet, float seconds = 20) {
    for (int frame = 0; frame < seconds * 60 && !isMet(); ++frame) game.Step();
    return isMet();
  }
  bool AwaitText(std::string_view text) {
    return Await([=] { return Shows(text); });
  }
  /// Whether that channel is raised within that time.
  bool AwaitChannel(const std::string& channel, float seconds) {
    // What was heard is gathered in a string, so a channel that came up once is still found when
    // Await asks again at the end.
    Heard heard;
    std::string channels;
    return Await([&] { return (channels += heard.Take()).find(channel) != std::string::npos; }, seconds);
  }
  // The lesson and its enemy are set before the scene is loaded, so the battle finds both when it
  // starts.
  void BeginLesson(const std::string& name) {
    TutorialExtension::GetPlayingTutorialVariable()->SetValue(name);
    TutorialExtension::GetTutorial(name)->ApplyEnemy();
    SceneManager::Load("GameplayScene");
  }
  /// From the loading scene to the tour of the tank.
  void StartForTheFirstTime(const Press& pause, const Press& left, const Press& confirm) {
    SceneManager::Load("LoadingScene");
    // A failed assertion in a helper leaves only the helper; the calling test runs on and reports
    // its own failures as well.
    ASSERT_TRUE(AwaitText("Skip"));
    game.StepSeconds(1);
    // The first press asks whether to skip the opening, the second moves to yes, the third
    // confirms. Without the second the answer would be no.
    for (const Press& press : {pause, left, confirm}) press();
    ASSERT_TRUE(AwaitText("Gather your crew"));
    game.StepSeconds(1);
    confirm();
    ASSERT_TRUE(AwaitText("Welcome aboard"));
  }

  /// A frame of play. Running about and the lever are the tasks that scripted players don't take up by themselves.
  static void Follow(ScriptedPlayer& player) {
    // Running about takes the place of normal play for this frame, whereas the lever below is only
    // a wish that Play then carries out.
    if (Shows("First, your legs")) return player.RunAbout();
    // The wish is taken anew from the current aim in each frame, so it stays the opposite of what
    // is set for as long as the page is shown.
    if (Shows("the cannon's lever")) player.aimsUp = !TankData::GetTankIsAimUp(false)->Value();
    player.Play();
  }

  TestGame game{WithContent()};
};

TEST_F(Tutorial, AKeyboardGetsInAndCanSkipTheLessons) {
  // The name is copied into the inner function, which is called long after this one has returned.
  const auto key = [this](std::string name) { return [this, name] { game.Play("press " + name, 20); }; };
  StartForTheFirstTime(key("Escape"), key("Left"), key("Return"));
  const Ref<CharacterView> hero = SceneManager::FindFirst<CharacterView>();
  game.Play("press Z\nwait 30");
  EXPECT_FALSE(hero->IsInputEnabled()) << "the keys answer the question";
  game.Play("press Escape\nwait 30");
  EXPECT_TRUE(hero->IsInputEnabled());
  EXPECT_FALSE(PauseExtension::GetPauseVariable()->Value()) << "the key that says no must not pause as well";
  // Left is needed because Return alone keeps the lessons. Skipping must both save the opening as
  // complete and leave no tutorial as the one being played.
  game.Play("press Z\nwait 30\npress Left\nwait 2\npress Return");
  ASSERT_TRUE(AwaitText("Every trip starts here"));
  EXPECT_TRUE(IsSaved("Tutorial_Opening_Complete"));
  EXPECT_EQ(TutorialExtension::GetPlayingTutorial(), "");
}

TEST_F(Tutorial, WhatLiesOnAForgottenGamepadKeepsNobodyFromTheFirstLesson) {
  VirtualGamepad pad;
  game.Step(3);
  // Neither the button nor the stick is ever let go, and the pad lives until the end of the test,
  // so the whole way in by keyboard has to work against them.
  pad.SetButton("a", true);
  pad.SetAxis("leftx", 1);
  game.Step();
  game.Step(1, 31);
  const auto key = [this](std::string name) { return [this, name] { game.Play("press " + name, 20); }; };
  StartForTheFirstTime(key("Escape"), key("Left"), key("Return"));
}

TEST_F(Tutorial, TheQuestionAboutSkippingGoesWhenTheBattleEnds) {
  BeginLesson("Tutorial_Opening_1");
  ASSERT_TRUE(AwaitText("First, your legs"));
  game.Play("press Z\nwait 30");
  EXPECT_TRUE(Shows("Skip the lessons?"));
  // The end of the battle is announced by its trigger, without playing one. The question must be
  // gone within two frames.
  VariableGetter::GetEventTrigger("Gameplay/Trigger_Gameplay_GameOver_Start")->Raise();
  game.Step(2);
  EXPECT_FALSE(Shows("Skip the lessons?"));
}

TEST_F(Tutorial, NobodyIsAskedAboutSkippingBetweenTheGatesOfTwoLessons) {
  const auto key = [this](std::string name) { return [this, name] { game.Play("press " + name, 20); }; };
  StartForTheFirstTime(key("Escape"), key("Left"), key("Return"));
  SceneManager::FindFirst<GameplayManager>()->InstantWin();
  const auto gates = [] { return static_cast<bool>(SceneManager::FindFirst<TutorialFaderTransitionView>()); };
  // Without this assertion the loop below could end before its first round and the test would pass
  // without having checked anything.
  ASSERT_TRUE(Await(gates));
  while (gates()) {
    EXPECT_FALSE(Shows("Skip the lessons?"));
    game.Play("press Z\nwait 2");
  }
  EXPECT_TRUE(AwaitText("are recipes"));
}

TEST_F(Tutorial, AGamepadGetsInAndSteersTheHero) {
  VirtualGamepad pad;
  // The button is held for three frames and followed by twenty idle ones, so that the press and
  // the release are both seen before the next step.
  const auto press = [&](const char* button) {
    pad.SetButton(button, true);
    game.Step(3);
    pad.SetButton(button, false);
    game.Step(20);
  };
  StartForTheFirstTime([&] { press("start"); }, [&] { press("dpleft"); }, [&] { press("a"); });
  ASSERT_TRUE(AwaitText("First, your legs"));
  // A second each to the left, down and up must be enough for the first page to give way to the
  // next.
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
  // Nobody plays during these five seconds, so the wait has to run out: the page must not go by
  // itself.
  EXPECT_FALSE(Await([] { return !Shows("First, your legs"); }, 5));
  const auto playUntil = [&](const std::function<bool()>& isMet) {
    // Await asks before it steps, so the player's input for a frame is set before that frame is
    // run. The comma plays first and then returns the condition.
    return Await([&] { return player.Play(), isMet(); }, 90);
  };
  // The homes were recorded before the player touched anything, so what is kept is the arrangement
  // the battle began with.
  player.beltsToKeep = belts;
  ASSERT_TRUE(playUntil([] { return Shows("jumped out of line"); }));
  ASSERT_TRUE(playUntil([] { return IsSaved("Tutorial_Opening_1"); }));
  EXPECT_EQ(TutorialExtension::GetPlayingTutorial(), "Tutorial_Opening_2");
  EXPECT_FALSE(zuEventMonitor::IsTutorialInputLock());
}

// The parameter is the seed of the scripted player, so the same mischief can be repeated when a
// seed fails.
class Mischief : public Tutorial, public testing::WithParamInterface<int> {};

// Belts are torn out from the first moment on, and the lever is thrown before anybody asks for it.
TEST_P(Mischief, HoldsNoLessonUp) {
  ScriptedPlayer player(game, GetParam());
  // This modifier has a lesson of its own, as the values of FirstSight show. The opening lessons
  // must still come, and in their order.
  VariableGetter::GetAddModifierTrigger()->Raise("Modifier_Portal");
  BeginLesson("Tutorial_Opening_1");
  player.mischief = 0.3f;
  // Only the first lesson is begun by hand. The second has to follow by itself once the first is
  // saved, which is also why the player lets go of its inputs on each round.
  for (const std::string lesson : {"Tutorial_Opening_1", "Tutorial_Opening_2"}) {
    player.LetGo();
    ASSERT_TRUE(AwaitText(lesson.ends_with("1") ? "Welcome aboard" : "are recipes"));
    EXPECT_EQ(GameStageManager::currentActiveStage()->Name(), "Workshop");
    // The homes point at belts of the battle that is loaded now, so they are read again for each
    // lesson.
    player.beltsToKeep = BeltHome::OfAllBelts();
    player.aimsUp = !TankData::GetTankIsAimUp(false)->Value();
    for (const BeltHome& home : {player.beltsToKeep.First(), player.beltsToKeep.Last()})
      home.belt->TossToRandomPositon(10);
    ASSERT_TRUE(Await([&] { return Follow(player), IsSaved(lesson); }, 400)) << lesson;
    EXPECT_FALSE(zuEventMonitor::IsTutorialInputLock());
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, Mischief, testing::Values(1, 3));

TEST_F(Tutorial, TheTankOfTheLessonOnShotsLastsAndWhoeverWalksGoesOnWalkingInTheNextBattle) {
  StartForTheFirstTime([&] { game.Play("press Escape", 20); }, [&] { game.Play("press Left", 20); },
                       [&] { game.Play("press Return", 20); });
  BeginLesson("Tutorial_Opening_2");
  ASSERT_TRUE(AwaitText("are recipes"));
  const Ref<IntVariable> enemy = TankData::GetTankHealth(true);
  // Raises the damage event directly, without a shot, and steps once so that the health is settled
  // before it is read.
  const auto hit = [&](int damage) {
    LoadData<GameEventInt>("Variable/Tank Battle/EnemyTankDamageAny")->Raise(damage);
    game.Step();
  };
  hit(1);
  EXPECT_GT(enemy->Value(), TankData::GetTankMaxHealth(true)->Value() / 2) << "no more than the hit";
  // Taken in full, this hit would leave exactly 1: with 40 left, it does 39. More than 1
  // afterwards shows that the lesson keeps its enemy from being worn down.
  hit(enemy->Value() - 1);
  EXPECT_GT(enemy->Value(), 1) << "it is still needed";

  // The key goes down in one battle and is released at the very end. The hero of the next battle
  // must walk without a new press.
  SetKeyDown(KeyCode::S, true);
  // Completing the model stands in for playing the lesson to its end; saving it and going on to
  // the next battle must follow from that.
  SceneManager::FindFirst<GameplayTutorialController>()->Model()->OnTutorialComplete();
  EXPECT_TRUE(IsSaved("Tutorial_Opening_2"));
  ASSERT_TRUE(AwaitText("it will fire back"));
  // Looked up only after the next lesson has opened, as the hero of the battle before belongs to a
  // scene that has been left.
  const auto hero = SceneManager::FindFirst<CharacterView>();
  const float start = hero->Position().z;
  game.StepSeconds(1);
  EXPECT_LT(hero->Position().z, start - 5);
  SetKeyDown(KeyCode::S, false);
}

TEST_F(Tutorial, TheFirstBattleCannotBeLost) {
  ScriptedCrew crew(game, 1);
  BeginLesson("Tutorial_Opening_3");
  ASSERT_TRUE(AwaitText("it will fire back"));
  EXPECT_TRUE(AwaitChannel("Tank Enemy Shoot Event", 20)) << "nobody waits long for trouble";
  const int enemyHealth = TankData::GetTankHealth(true)->Value();
  EXPECT_TRUE(crew.PlayUntil([&] { return TankData::GetTankHealth(true)->Value() < enemyHealth; }, 90));
  crew.SetIdle(true);
  // From here on nobody helps the tank. In 90 seconds the battle must reach no result, and the
  // health must stay at exactly this half, so no hit may count at all.
  const int half = TankData::GetTankMaxHealth(false)->Value() / 2;
  TankData::GetTankHealth(false)->SetValue(half);
  EXPECT_EQ(crew.Fight(90), std::nullopt);
  EXPECT_EQ(TankData::GetTankHealth(false)->Value(), half);
  EXPECT_TRUE(Shows("until their health is gone"));
}

TEST_F(Tutorial, NoPageOpensAfterTheBattle) {
  BeginLesson("Tutorial_Opening_3");
  ASSERT_TRUE(AwaitText("it will fire back"));
  const Shared<GameplayTutorialModel> lesson = SceneManager::FindFirst<GameplayTutorialController>()->Model();
  // The address of the open page is kept. Comparing addresses shows whether the model has moved to
  // another page, whatever the text says.
  const TutorialPage* page = lesson->OpenPage();
  VariableGetter::GetEventTrigger("Gameplay/Trigger_Gameplay_GameOver_Start")->Raise();
  // Raised after the end of the battle on purpose: it belongs to the lesson, but must not open a
  // page any more.
  VariableGetter::GetEventTrigger("Tutorial/Tutorial 3 Trigger/Trigger_Tutorial_ProjWeakness_End")->Raise();
  EXPECT_EQ(lesson->OpenPage(), page);
}

TEST_F(Tutorial, WhoeverHasHitAWeaknessIsNotToldToTryIt) {
  BeginLesson("Tutorial_Opening_3");
  ASSERT_TRUE(AwaitText("it will fire back"));
  const auto hit = [&](const char* kind) {
    LoadData<GameEvent>(std::string("Variable/Tank Battle/EnemyTankDamage") + kind)->Raise();
    game.StepSeconds(1);
  };
  // The weakness is hit before the lesson gets to the outcomes. The normal hit that follows must
  // then not bring up the advice to try it, while another weakness is still explained.
  hit("Weakness");
  VariableGetter::GetEventTrigger("Tutorial/Trigger_Tutorial_Outcomes")->Raise();
  hit("Normal");
  EXPECT_FALSE(Shows("blue shot"));
  hit("Weakness");
  EXPECT_TRUE(Shows("Twice the damage"));
}

TEST_F(Tutorial, WhoeverKeepsWatchingTheOpeningReadsTheLineThatWasBeingSaid) {
  // Gives an empty string while there is no bubble, so that the loop below can wait for the first
  // spoken line with the same function.
  const auto line = [] {
    const Ref<ConversationBubble> bubble = SceneManager::FindFirst<ConversationBubble>();
    return bubble ? bubble->GetObject().FindChild("Text")->Find<Label>()->GetText() : "";
  };
  const auto isAsked = [] { return static_cast<bool>(SceneManager::FindFirst<SkipConfirmationBox>()); };
  // Touches the middle of the object's rectangle and lifts the same finger there, with twenty
  // frames after each, enough for the question to appear or go.
  const auto tap = [&](const char* name) {
    const Rectangle& target = *game.Get<SceneObject>(name).Find<Rectangle>();
    const Vector2 point = target.LocalToScreen(target.LocalRect().Center());
    for (const char* step : {"touch", "lift"}) {
      Thumbs::Send(step, point, 3);
      game.Step(20);
    }
  };
  SceneManager::Load("LoadingScene");
  for (int i = 0; i < 100 && line().empty(); ++i) game.Play("wait 40\npress Return");
  game.StepSeconds(0.5f);
  const std::string said = line();
  ASSERT_NE(said, "");
  // Asked once by key and once by finger, and answered with no both times. Return goes without
  // Left here, which leaves the answer at no. The line must be neither lost nor advanced by it.
  for (const bool byTouch : {false, true}) {
    if (byTouch)
      tap("Controls/Skip");
    else
      game.Play("press Escape", 40);
    ASSERT_TRUE(isAsked());
    if (byTouch)
      tap("Question/No");
    else
      game.Play("press Return", 40);
    EXPECT_FALSE(isAsked());
    EXPECT_EQ(line(), said);
  }
  // A tap beside the buttons turns to the next line. This shows that the opening goes on after the
  // question and hasn't merely frozen on the same words.
  tap("Controls");
  EXPECT_NE(line(), said);
}

TEST_F(Tutorial, OnHalfOfTheScreenTheOpeningsBarsHideNobodyWhoTalks) {
  // The window is higher than it is wide, the case in which a wide picture gets bars above and
  // below.
  RenderSystem::Current().SetResolution(960, 1050, false);
  SceneManager::Load("LoadingScene");
  for (int i = 0; i < 100 && !SceneManager::FindFirst<ConversationBubble>(); ++i) game.Play("press Return", 20);
  ASSERT_TRUE(SceneManager::FindFirst<ConversationBubble>());
  // The main camera and the one of the cutscenes must cover the same part of the screen; otherwise
  // the bars of one would cover what the other draws.
  const Rect scene = Camera::Main()->PixelRect(), seen = game.Get<Camera>("Cutscenes/Root/Camera").PixelRect();
  EXPECT_EQ(scene.Min(), seen.Min());
  EXPECT_EQ(scene.Max(), seen.Max());
}

// The parameter names the device. The tapping helpers serve the run by touch, where labels are
// found by their text because there is no selection to move.
class FirstStart : public Tutorial, public testing::WithParamInterface<std::string> {
 protected:
  /// With a finger, on the label that has this text.
  void Tap(std::string_view text) {
    ASSERT_TRUE(AwaitText(text)) << text;
    game.StepSeconds(1);
    // Taps the first label that contains the text and stops there. The second of waiting before it
    // lets a label that has just appeared settle in its place.
    for (const Ref<Label>& label : SceneManager::FindAll<Label>())
      if (label->GetText().find(text) != std::string::npos)
        return TapAt(label->GetRectangle().LocalToScreen(label->GetRectangle().LocalRect().Center()));
  }
  void TapAt(const Vector2& point) {
    for (const char* step : {"touch", "lift"}) {
      Thumbs::Send(step, point, 3);
      game.Step(10);
    }
  }
};

INSTANTIATE_TEST_SUITE_P(Devices, FirstStart, testing::Values("gamepad", "keyboard", "touch"));

TEST_P(FirstStart, LeadsThroughAllLessonsToTheMenu) {
  // Touch and keyboard are recognised by name, and any other value is played with the gamepad.
  const bool byTouch = GetParam() == "touch";
  ScriptedPlayer player(1, 0);
  const auto button = [&](const char* name) {
    return [&, name] {
      for (const bool isDown : {true, false}) {
        player.Pad().SetButton(name, isDown);
        game.Step(10);
      }
    };
  };
  const auto key = [this](std::string name) { return [this, name] { game.Play("press " + name, 20); }; };
  player.usesKeys = GetParam() == "keyboard";
  // The two functions have different types, so one is turned into a Press for the conditional to
  // have a common type.
  const Press confirm = player.usesKeys ? Press(key("Return")) : button("a");
  if (byTouch) {
    player.thumbs.emplace();
    SceneManager::Load("LoadingScene");
    // By touch the opening is watched to its end, tap by tap, while the keyboard and the gamepad
    // skip it through StartForTheFirstTime. The limit of 200 taps keeps a stuck opening from
    // looping forever.
    for (int i = 0; i < 200 && !Shows("Ready up"); ++i) TapAt({640, 200});
    Tap("Ready up");
    ASSERT_TRUE(AwaitText("Welcome aboard"));
  } else if (player.usesKeys) {
    StartForTheFirstTime(key("Escape"), key("Left"), confirm);
  } else {
    StartForTheFirstTime(button("start"), button("dpleft"), confirm);
  }
  const auto playUntil = [&](const std::function<bool()>& isMet) {
    // Follow and not Play, because the pages about walking and about the lever would otherwise
    // wait for something the player doesn't do by itself.
    return Await([&] { return Follow(player), isMet(); }, 400);
  };
  // Held inputs and the belts to keep are dropped before the wait, since they belong to the battle
  // before. The new homes can be read only when the first words show that the next battle is
  // there.
  const auto begin = [&](std::string_view firstWords) {
    player.LetGo();
    player.beltsToKeep.Clear();
    if (byTouch) {
      Thumbs::Send("lift", {}, 0);  // each lesson has a stick of its own
      player.thumbs.emplace();
    }
    ASSERT_TRUE(AwaitText(firstWords));
    player.beltsToKeep = BeltHome::OfAllBelts();
  };
  begin("First, your legs");
  ASSERT_TRUE(playUntil([] { return IsSaved("Tutorial_Opening_1"); }));
  begin("are recipes");
  ASSERT_TRUE(playUntil([] { return IsSaved("Tutorial_Opening_2"); }));
  begin("it will fire back");
  // The third lesson is awaited by the mark for the whole opening, not by one with its own number.
  ASSERT_TRUE(playUntil([] { return IsSaved("Tutorial_Opening_Complete"); }));
  player.LetGo();
  // Goes on confirming through whatever follows the last battle until the menu is loaded, at most
  // 200 times.
  for (int i = 0; i < 200 && !SceneManager::IsLoaded("MainMenuScene"); ++i) byTouch ? TapAt({640, 200}) : confirm();
  EXPECT_TRUE(IsSaved("Tutorial_Opening_CutsceneComplete"));
  EXPECT_TRUE(AwaitText("Every trip starts here"));
  EXPECT_FALSE(PauseExtension::IsGameHalted()) << "no gates before the menu";
  EXPECT_TRUE(SaveGameExtension::GetCompletedTutorial()->Exist("Tutorial_Opening_Complete"));
}

// One machine or stage and its lesson: the name it is saved under, the modifier that brings it,
// words from its page and the path of its marker. The stage may be left out and is then not
// changed.
struct Sight {
  const char *tutorial, *modifier, *words, *marker, *stage = "";
};
class FirstSight : public Tutorial, public testing::WithParamInterface<Sight> {};

TEST_P(FirstSight, ShowsOncePointsAtItsThingAndHoldsNothingUp) {
  const Sight sight = GetParam();
  ScriptedCrew crew(game, 1);
  // The first load provides a running battle in which the modifier and stage can be set. They are
  // meant for the second one, which is where the lesson is awaited.
  SceneManager::Load("GameplayScene");
  game.Step(2);
  VariableGetter::GetAddModifierTrigger()->Raise(sight.modifier);
  // Tests the first character, which is the terminating zero when no stage was given.
  if (*sight.stage) {
    StageDataVariable::Get()->ChangeGameStage(sight.stage);
    StageDataVariable::Get()->LockArena = true;
  }
  // Belts wear in every battle of some difficulty, and that tutorial goes first.
  if (std::string_view(sight.modifier) == "Modifier_Wear")
    VariableGetter::GetDifficultyData()->CurrentBattleDifficulty = 3;
  SceneManager::Load("GameplayScene");
  ASSERT_TRUE(AwaitText(sight.words));
  game.Step(2);
  const SceneObject& marker = game.Get<SceneObject>(sight.marker);
  EXPECT_TRUE(marker.IsActiveInHierarchy());
  // An anchor in the middle of the screen is where a marker stays that has found no target.
  // Markers without a rectangle, if there are such, pass over this check.
  if (const Ref<Rectangle> onScreen = marker.Find<Rectangle>())
    EXPECT_NE(onScreen->AnchorMin(), Vector2(0.5f, 0.5f)) << "it has found nothing";
  Heard heard;
  EXPECT_TRUE(crew.PlayUntil([&] { return IsSaved(sight.tutorial); }, 60));
  std::string channels;
  // Both tanks must get to shoot, so the lesson has held neither up. The string is never emptied:
  // an enemy shot heard while waiting for the ally's counts as well, and so does one fired during
  // the lesson.
  for (const char* shot : {"Tank Ally Shoot Event", "Tank Enemy Shoot Event"})
    EXPECT_TRUE(crew.PlayUntil([&] { return (channels += heard.Take()).find(shot) != std::string::npos; }, 90)) << shot;
  EXPECT_FALSE(marker.IsActiveInHierarchy());

  SceneManager::Load("GameplayScene");
  // The lesson is saved by now, so in a third battle its words must stay away for the full six
  // seconds.
  EXPECT_FALSE(Await([&] { return Shows(sight.words); }, 6));
}

// The function at the end names each case after its tutorial. The names must differ from each
// other and consist of letters, digits and underscores, as the test framework demands.
INSTANTIATE_TEST_SUITE_P(
    Machines, FirstSight,
    testing::Values(Sight{"Tutorial_BrokenBelt", "Modifier_Wear", "wear out", "Markers/Worn belt"},
                    Sight{"Tutorial_Portal", "Modifier_Portal", "Portals!", "Markers/Portal"},
                    Sight{"Tutorial_WeightLimit", "Modifier_WeightLimit", "only bear", "Markers/Weight Counter"},
                    Sight{"Tutorial_Hologram", "Modifier_Hologram", "as a hologram", "Markers/Hologram"},
                    Sight{"Tutorial_Trampoline", "Modifier_Trampoline", "Trampolines.",
                          "Trampoline lesson(Clone)/Cell"},
                    Sight{"Tutorial_Recycler", "Modifier_Recycler", "only one is open", "Markers/Open Recycler"},
                    Sight{"Tutorial_Greenhouse", "", "the scarecrow", "Markers/Scarecrow", "Greenhouse"},
                    Sight{"Tutorial_Upgrader", "Upgrader", "an upgrader", "Markers/Upgrade Conveyor"}),
    [](const auto& info) { return info.param.tutorial; });

TEST_F(Tutorial, BackTurnsALessonsPageBackByMouseAndByFinger) {
  SceneManager::Load("GameplayScene");
  game.Step(2);
  VariableGetter::GetAddModifierTrigger()->Raise("Modifier_Portal");
  SceneManager::Load("GameplayScene");
  const Vector2 size = RenderSystem::Current().ScreenSize();
  // The second pattern uses the point twice and therefore numbers its arguments. Being chosen at
  // run time, the patterns have to be passed through fmt::runtime.
  for (const std::string way : {"click {} {}", "touch {0} {1} 3\nwait 4\nlift {0} {1} 3"}) {
    const auto lesson = [] { return SceneManager::FindFirst<GameplayTutorialController>()->Model(); };
    // Nobody turns a page here, so the lesson must move on by itself before there is one to go
    // back to. In the second round this has to happen again after the click has turned it back.
    ASSERT_TRUE(Await([&] { return lesson() && lesson()->HasPrevious(); })) << way;
    game.StepSeconds(0.5f);
    const Rectangle& back = *game.Get<SceneObject>("Prompts/Back").Find<Rectangle>();
    const Vector2 point = back.LocalToScreen(back.LocalRect().Center());
    // Input scripts measure y from the top of the screen and the rectangle from the bottom, so y
    // is turned over here.
    game.Play(fmt::format(fmt::runtime(way), point.x, size.y - point.y), 10);
    EXPECT_FALSE(lesson()->HasPrevious()) << way;
  }
}

TEST_F(Tutorial, ALessonThatABattlesEndCutsShortDoesNotHoldUpTheNextBattle) {
  SceneManager::Load("GameplayScene");
  game.Step(2);
  VariableGetter::GetAddModifierTrigger()->Raise("Modifier_Portal");
  SceneManager::Load("GameplayScene");
  ASSERT_TRUE(AwaitText("Portals!"));
  // The modifier goes while its lesson is still open. Nothing in the next battle can complete that
  // lesson any more, so it must be dropped with the battle it came from.
  VariableGetter::GetRemoveModifierTrigger()->Raise("Modifier_Portal");
  SceneManager::Load("GameplayScene");
  game.Step(2);
  // Scrap that arrives is the sign that the battle runs and isn't waiting for a page.
  EXPECT_TRUE(Await([] { return SceneManager::FindFirst<ProjectileScrapController>() != nullptr; }))
      << "no scrap comes";
  EXPECT_EQ(TutorialExtension::GetPlayingTutorial(), "");
}

TEST_F(Tutorial, OneShotIsSentOverTheMarkedTrampoline) {
  // The player is never told to play in this test, so the shot counted below can't be one of
  // theirs.
  ScriptedPlayer player(game);
  SceneManager::Load("GameplayScene");
  game.Step(2);
  VariableGetter::GetAddModifierTrigger()->Raise("Modifier_Trampoline");
  int shots = 0;
  // Registered before the second load, so that a shot fired right at the start of the battle is
  // counted too.
  VariableGetter::GetEventAllyShoot()->RegisterOnRaise([&](Shared<ItemResourceInstanceData>) { ++shots; });
  SceneManager::Load("GameplayScene");
  ASSERT_TRUE(AwaitText("Trampolines."));
  const Ref<Trampoline> first = SceneManager::FindFirst<Trampoline>();
  EXPECT_EQ(CellOf(game.Get<SceneObject>("Trampoline lesson(Clone)/Cell").Position()), CellOf(*first));
  EXPECT_TRUE(Await([&] { return shots == 1; }));
  // The landing is reported by hand, so the test doesn't depend on the flight. After it, twelve
  // seconds must pass without a second shot.
  first->OnLanding();
  EXPECT_FALSE(Await([&] { return shots > 1; }, 12)) << "no more free shots";
}

TEST_F(Tutorial, MarkersFindTheCannonByItsAimAndListTheScrap) {
  ScriptedPlayer player(game);
  SceneManager::Load("GameplayScene");
  // Plays on until there is a piece of scrap, as an empty list would leave the last check without
  // anything to compare.
  ASSERT_TRUE(Await([&] { return player.Play(), !ProjectileScrapSet::Variable()->scraps().IsEmpty(); }));
  AssetStore::Current().AddTemplate("Markers", R"({ "template": "Theme/Screen", "children": [
    { "template": "Tutorial/Arrow", "name": "Up", "components": { "TutorialPositionCannon": { "_direction": 0 } } },
    { "template": "Tutorial/Arrow", "name": "Down", "components": { "TutorialPositionCannon": { "_direction": 1 } } },
    { "name": "Scrap list", "components": { "TutorialListingScrap": {} }, "children": [{ "name": "First piece", "components": { "Image": {} } }] } ] })");
  const Ref<SceneObject> markers = Copy(AssetStore::Load<SceneObject>("Markers"));
  game.Step(3);
  // An arrow starts with its anchor in the middle of its parent and leaves it only when it has
  // found its cannon.
  const auto hasMoved = [&](const char* name) {
    return markers->FindChild(name)->Find<Rectangle>()->AnchorMin() != Vector2(0.5f, 0.5f);
  };
  EXPECT_EQ(hasMoved("Up"), TankData::GetTankIsAimUp(false)->Value());
  // Exactly one of the two arrows may move: the one whose direction agrees with the aim of the
  // moment.
  EXPECT_NE(hasMoved("Down"), hasMoved("Up"));
  const Ref<ProjectileScrapController> scrap = ProjectileScrapSet::Variable()->scraps().First();
  EXPECT_EQ(game.Get<Image>("First piece").GetSprite(), scrap->ScrapImages()[scrap->ScrapType()]);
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
  // Back does nothing on the first page; then b, a, b and c open. Going back from c is blocked,
  // and End keeps "never" closed. "one" opens d and "stop" ends it; "uno" must not open it again.
  // "two" opens e, and leaving that completes the lesson, as all three sections have been seen:
  // "ababcde!".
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
  // One full round. With hints x, y and z, the next call gives x again, and going back from there
  // gives z.
  for (int i = 0; i < hints.HintCount(); ++i) seen.Add(hints.NextHint());
  EXPECT_EQ(hints.NextHint(), seen.First());
  EXPECT_EQ(hints.PreviousHint(), seen.Last());
  // The model must offer fewer hints than exist, because those about things not unlocked yet are
  // left out.
  EXPECT_LT(seen.Count(), HintData::GetAllHint().Count());
  EXPECT_FALSE(seen.Any([](const std::string& hint) { return hint.find("Gasket") != std::string::npos; }));
}

TEST_F(Tutorial, PromptsFollowWhatTheHeroCanDo) {
  ScriptedPlayer player(game);
  SceneManager::Load("GameplayScene");
  game.StepSeconds(2);
  // Names the visible prompts in the order of the children, each followed by a space, which is why
  // the expected strings end with one.
  const auto prompts = [&] {
    std::string names;
    for (const Ref<SceneObject>& prompt : game.Get<SceneObject>("Prompts(Clone)").Children())
      if (prompt->IsActiveInHierarchy()) names += prompt->Name() + " ";
    return names;
  };
  // The triggers are raised without steps in between, so the prompts must change at once. What was
  // raised stays in force: Grab remains after the idling ends because the item is still in sight.
  GameplayExtension::GetPlayerSeenItemTrigger(1)->Raise(true);
  EXPECT_EQ(prompts(), "") << "nobody has stood idle yet";
  GameplayExtension::GetPlayerIdleTrigger(1)->Raise(true);
  EXPECT_EQ(prompts(), "Move Grab Aim Turn Punch ");
  GameplayExtension::GetPlayerIdleTrigger(1)->Raise(false);
  EXPECT_EQ(prompts(), "Grab ");
  GameplayExtension::GetPlayerSeenDebuffTrigger(1)->Raise("Burn");
  EXPECT_EQ(prompts(), "Grab Mend ");
  GameplayExtension::GetPlayerHoldItemTrigger(1)->Raise(true);
  EXPECT_EQ(prompts(), "Drop Aim Turn ");
  GameplayExtension::GetPlayerThrowAimTrigger(1)->Raise(true);
  EXPECT_EQ(prompts(), "Throw Cancel Turn ");
  // The item is gone but the aiming was never ended, so Throw and Cancel stay. Only Turn goes, as
  // it needs something in the hands.
  GameplayExtension::GetPlayerHoldItemTrigger(1)->Raise(false);
  EXPECT_EQ(prompts(), "Throw Cancel ") << "whoever points stands still until they cancel";

  Thumbs thumbs;
  thumbs.Push({});
  game.Step(3);
  thumbs.Press("Point");
  game.Step(5);
  EXPECT_EQ(prompts(), "") << "the on-screen gamepad has other buttons then";
}

}  // namespace
}  // namespace gearlock
