#include "engine/animation/Animator.h"
#include "engine/input/VirtualGamepad.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/character/CharacterController.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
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
#include "game/gameplay/grab/ItemGrabber.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageManager.h"
#include "game/stage/StageDataVariable.h"
#include "game/story/cutscene/SkipConfirmationBox.h"
#include "game/story/cutscene/dialogue/ConversationBubble.h"
#include "game/story/tutorial/GameplayTutorialModel.h"
#include "game/story/tutorial/HintController.h"
#include "game/story/tutorial/TutorialController.h"
#include "game/story/tutorial/TutorialLineGuide.h"
#include "game/story/tutorial/TutorialMarkers.h"
#include "game/tank/belts/ConnectibleObject.h"
#include "game/tank/belts/ConnectibleSet.h"
#include "game/tank/scrap/ProjectileCrafter.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "game/tank/scrap/ScrapAbsorber.h"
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

  Tutorial() {
    TutorialExtension::IsEnableTutorialVariable()->SetValue(true);
    SaveGameExtension::GetCompletedTutorial()->Unlock("Tutorial_FirstBattle", true);
  }

  bool Await(const std::function<bool()>& isMet, float seconds = 20) {
    for (int frame = 0; frame < seconds * 60 && !isMet(); ++frame) game.Step();
    return isMet();
  }
  bool AwaitText(std::string_view text) {
    return Await([=] { return Shows(text); });
  }
  /// Whether that channel is raised within that time.
  bool AwaitChannel(const std::string& channel, float seconds) {
    Heard heard;
    std::string channels;
    return Await([&] { return (channels += heard.Take()).find(channel) != std::string::npos; }, seconds);
  }
  void BeginLesson(const std::string& name) {
    TutorialExtension::GetPlayingTutorialVariable()->SetValue(name);
    TutorialExtension::GetTutorial(name)->ApplyEnemy();
    SceneManager::Load("GameplayScene");
  }
  /// From the loading scene to the tour of the tank.
  void StartForTheFirstTime(const Press& cancel, const Press& confirm) {
    SceneManager::Load("LoadingScene");
    ASSERT_TRUE(AwaitText("Skip"));
    game.StepSeconds(1);
    for (const Press& press : {cancel, confirm}) press();
    ASSERT_TRUE(AwaitText("Gather your crew"));
    game.StepSeconds(1);
    confirm();
    ASSERT_TRUE(AwaitText("Welcome aboard"));
  }

  /// Behind them nothing moves until somebody is ready.
  void PassTheGates(const Press& confirm) {
    ASSERT_TRUE(AwaitText("Continue"));
    game.StepSeconds(1);
    EXPECT_TRUE(PauseExtension::IsGameHalted());
    confirm();
    EXPECT_FALSE(PauseExtension::IsGameHalted());
  }

  /// A frame of play. Running about and the lever are the tasks that scripted players don't take up by themselves.
  static void Follow(ScriptedPlayer& player) {
    if (Shows("First, your legs")) return player.RunAbout();
    if (Shows("the cannon's lever")) player.aimsUp = !TankData::GetTankIsAimUp(false)->Value();
    player.Play();
  }

  TestGame game{WithContent()};
};

TEST_F(Tutorial, AKeyboardGetsInAndCanSkipTheLessons) {
  const auto key = [this](std::string name) { return [this, name] { game.Play("press " + name, 20); }; };
  StartForTheFirstTime(key("Escape"), key("Return"));
  const Ref<CharacterView> hero = SceneManager::FindFirst<CharacterView>();
  game.Play("press Z\nwait 30");
  EXPECT_FALSE(hero->IsInputEnabled()) << "the keys answer the question";
  EXPECT_EQ(Time::Scale(), 0) << "and the battle waits";
  game.Play("press Escape\nwait 30");
  EXPECT_EQ(Time::Scale(), 1);
  EXPECT_TRUE(hero->IsInputEnabled());
  EXPECT_FALSE(PauseExtension::GetPauseVariable()->Value()) << "the key that says no must not pause as well";
  game.Play("press Z\nwait 30\npress Return");
  ASSERT_TRUE(AwaitText("Every trip starts here"));
  EXPECT_TRUE(IsSaved("Tutorial_Opening_Complete"));
  EXPECT_EQ(TutorialExtension::GetPlayingTutorial(), "");
}

TEST_F(Tutorial, TheQuestionAboutSkippingGoesWhenTheBattleEnds) {
  BeginLesson("Tutorial_Opening_1");
  ASSERT_TRUE(AwaitText("First, your legs"));
  game.Play("press Z\nwait 30");
  EXPECT_TRUE(Shows("Skip the lessons?"));
  VariableGetter::GetEventTrigger("Gameplay/Trigger_Gameplay_GameOver_Start")->Raise();
  game.Step(2);
  EXPECT_FALSE(Shows("Skip the lessons?"));
}

TEST_F(Tutorial, NobodyIsAskedAboutSkippingBetweenTheGatesOfTwoLessons) {
  const auto key = [this](std::string name) { return [this, name] { game.Play("press " + name, 20); }; };
  StartForTheFirstTime(key("Escape"), key("Return"));
  SceneManager::FindFirst<GameplayManager>()->InstantWin();
  for (int press = 0; press < 20; ++press) game.Play("press Z\nwait 2");
  PassTheGates(key("Return"));
}

TEST_F(Tutorial, AGamepadGetsInAndSteersTheHero) {
  VirtualGamepad pad;
  const auto press = [&](const char* button) {
    pad.SetButton(button, true);
    game.Step(3);
    pad.SetButton(button, false);
    game.Step(20);
  };
  StartForTheFirstTime([&] { press("b"); }, [&] { press("a"); });
  ASSERT_TRUE(AwaitText("First, your legs"));
  for (const char* way : {"dpleft", "dpdown", "dpup"}) {
    pad.SetButton(way, true);
    game.StepSeconds(1);
    pad.SetButton(way, false);
  }
  EXPECT_TRUE(Shows("jumped out of line"));
}

TEST_F(Tutorial, TheFirstShotIsThereBeforeItsPlayerGetsBored) {
  ScriptedPlayer player(game);
  BeginLesson("Tutorial_Opening_2");
  float madeAt = 0, hitAt = 0;
  VariableGetter::GetEventTrigger("Gameplay/Trigger_Gameplay_Blueprint_Success")->RegisterOnRaise([&] {
    if (madeAt == 0) madeAt = Time::Now();
  });
  LoadData<GameEventInt>("Variable/Tank Battle/EnemyTankDamageAny")->RegisterOnRaise([&](int) { hitAt = Time::Now(); });
  ASSERT_TRUE(Await([&] { return Follow(player), hitAt > 0; }, 200));
  EXPECT_GT(madeAt, 0);
  EXPECT_LT(hitAt - madeAt, 5);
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
  const Vector3 landing(10.5f, 0, 4.5f);
  for (const float way : {-3, 0, 3})
    ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(), landing + Vector3(way, 0, 3), 1);
  ASSERT_TRUE(playUntil([] { return Shows("jumped out of line"); }));
  game.StepSeconds(0.5f);
  for (const auto& scrap : SceneManager::FindAll<ProjectileScrapController>())
    EXPECT_GT(Distance(scrap->Position(), landing), 4.5f) << "one would take it for the belt";
  ASSERT_TRUE(playUntil([] { return IsSaved("Tutorial_Opening_1"); }));
  EXPECT_EQ(TutorialExtension::GetPlayingTutorial(), "Tutorial_Opening_2");
  EXPECT_FALSE(zuEventMonitor::IsTutorialInputLock());
}

TEST_F(Tutorial, TheArrowsLeadBackToAWholeLine) {
  ScriptedPlayer player(game);
  BeginLesson("Tutorial_Opening_2");
  ASSERT_TRUE(AwaitText("are recipes"));
  game.StepSeconds(1);
  const auto marked = [&](const char* marker) {
    const SceneObject& arrow = game.Get<SceneObject>(marker);
    return arrow.IsActiveSelf() ? CellOf(arrow.Position()) : Vector2Int(-1, -1);
  };
  EXPECT_EQ(marked("Belt marker"), Vector2Int(-1, -1));

  // The first gap of the line is a straight one, which the bend doesn't fit.
  player.beltsToKeep = BeltHome::OfAllBelts();
  const auto toss = [&](Vector2Int from, Vector2Int to) {
    for (const BeltHome& home : player.beltsToKeep)
      if (home.cell == from) home.belt->ForceTossToPosition(ItemGridPositionManager::GetWorldPositionByGrid(to));
    game.StepSeconds(2);
  };
  toss({5, 4}, {2, 1});
  EXPECT_EQ(marked("Belt marker"), Vector2Int(2, 1));
  toss({8, 1}, {3, 1});
  List<Vector2Int> gaps;
  const auto isMended = [&] {
    player.Play();
    const Vector2Int gap = marked("Gap marker");
    if (gap.x >= 0 && !gaps.Contains(gap)) gaps.Add(gap);
    return !TutorialLineGuide::WholeLine().IsEmpty();
  };
  ASSERT_TRUE(Await(isMended, 60));
  EXPECT_EQ(gaps, (List<Vector2Int>{{8, 1}, {5, 4}}));
  game.Step();
  EXPECT_EQ(marked("Belt marker"), Vector2Int(-1, -1));
}

class Mischief : public Tutorial, public testing::WithParamInterface<int> {};

// Belts are torn out from the first moment on, and the lever is thrown before anybody asks for it.
TEST_P(Mischief, HoldsNoLessonUp) {
  ScriptedPlayer player(game, GetParam());
  VariableGetter::GetAddModifierTrigger()->Raise("Modifier_Portal");
  BeginLesson("Tutorial_Opening_1");
  player.mischief = 0.3f;
  for (const std::string lesson : {"Tutorial_Opening_1", "Tutorial_Opening_2"}) {
    player.LetGo();
    if (lesson.ends_with("2")) PassTheGates([&] { game.Play("press Return", 20); });
    ASSERT_TRUE(AwaitText(lesson.ends_with("1") ? "Welcome aboard" : "are recipes"));
    EXPECT_EQ(GameStageManager::currentActiveStage()->Name(), "Workshop");
    player.beltsToKeep = BeltHome::OfAllBelts();
    player.aimsUp = !TankData::GetTankIsAimUp(false)->Value();
    for (const BeltHome& home : {player.beltsToKeep.First(), player.beltsToKeep.Last()})
      home.belt->TossToRandomPositon(10);
    ASSERT_TRUE(Await([&] { return Follow(player), IsSaved(lesson); }, 400)) << lesson;
    EXPECT_FALSE(zuEventMonitor::IsTutorialInputLock());
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, Mischief, testing::Values(1, 3));

TEST_F(Tutorial, TheLessonOnShotsTurnsIntoThePracticeFightAndWhoeverWalksGoesOnWalkingInTheNextBattle) {
  StartForTheFirstTime([&] { game.Play("press Escape", 20); }, [&] { game.Play("press Return", 20); });
  BeginLesson("Tutorial_Opening_2");
  ASSERT_TRUE(AwaitText("are recipes"));
  const Ref<IntVariable> enemy = TankData::GetTankHealth(true);
  const auto hit = [&](int damage) {
    LoadData<GameEventInt>("Variable/Tank Battle/EnemyTankDamageAny")->Raise(damage);
    game.Step();
  };
  hit(enemy->Value() - 1);
  const int half = enemy->Value();
  EXPECT_GT(half, 1) << "it is still needed";
  SceneManager::FindFirst<GameplayTutorialController>()->Model()->OnTutorialComplete();
  EXPECT_TRUE(Await([] { return Shows("it will fire back"); }, 0.1f));
  EXPECT_TRUE(IsSaved("Tutorial_Opening_2"));
  EXPECT_EQ(enemy->Value(), half);
  EXPECT_TRUE(AwaitChannel("Tank Enemy Shoot Event", 20));
  hit(half / 2);
  EXPECT_EQ(enemy->Value(), half - half / 2);

  SetKeyDown(KeyCode::S, true);
  BeginLesson("Tutorial_Opening_3");
  ASSERT_TRUE(Await([] { return !Shows("it will fire back"); }));
  ASSERT_TRUE(AwaitText("it will fire back"));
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
  const int half = TankData::GetTankMaxHealth(false)->Value() / 2;
  TankData::GetTankHealth(false)->SetValue(half);
  EXPECT_EQ(crew.Fight(90), std::nullopt);
  EXPECT_EQ(TankData::GetTankHealth(false)->Value(), half);
  EXPECT_TRUE(Shows("until their health is gone"));
}

TEST_F(Tutorial, TheFirstMissionsEnemyRestsUntilTheCrewFiresAndSoonAnswers) {
  SaveGameExtension::GetCompletedTutorial()->SetBothViews({"Tutorial_Opening_Complete"});
  ScriptedCrew crew(game, 1);
  SceneManager::Load("GameplayScene");
  ASSERT_TRUE(AwaitText("have not seen us"));
  Heard heard;
  std::string channels;
  const auto hears = [&](const char* channel) {
    return [&, channel] { return (channels += heard.Take()).find(channel) != std::string::npos; };
  };
  EXPECT_TRUE(crew.PlayUntil(hears("Tank Ally Shoot Event"), 120));
  EXPECT_FALSE(hears("Tank Enemy Shoot Event")());
  EXPECT_TRUE(Await(hears("Tank Enemy Shoot Event"), 30));
}

TEST_F(Tutorial, TheFirstMissionsEnemyDoesNotRestForLong) {
  SaveGameExtension::GetCompletedTutorial()->SetBothViews({"Tutorial_Opening_Complete"});
  SceneManager::Load("GameplayScene");
  ASSERT_TRUE(AwaitText("have not seen us"));
  EXPECT_FALSE(AwaitChannel("Tank Enemy Shoot Event", 12));
  EXPECT_TRUE(Shows("Now they have"));
  EXPECT_TRUE(AwaitChannel("Tank Enemy Shoot Event", 15));
}

TEST_F(Tutorial, NoPageOpensAfterTheBattle) {
  BeginLesson("Tutorial_Opening_3");
  ASSERT_TRUE(AwaitText("it will fire back"));
  const Shared<GameplayTutorialModel> lesson = SceneManager::FindFirst<GameplayTutorialController>()->Model();
  const TutorialPage* page = lesson->OpenPage();
  VariableGetter::GetEventTrigger("Gameplay/Trigger_Gameplay_GameOver_Start")->Raise();
  VariableGetter::GetEventTrigger("Tutorial/Tutorial 3 Trigger/Trigger_Tutorial_ProjWeakness_End")->Raise();
  EXPECT_EQ(lesson->OpenPage(), page);
}

TEST_F(Tutorial, TheLeverNearestToTheHeroIsMarked) {
  BeginLesson("Tutorial_Opening_2");
  ASSERT_TRUE(AwaitText("The cards above"));
  VariableGetter::GetEventTrigger("Tutorial/Trigger_Tutorial_Lever")->Raise();
  game.StepSeconds(1);
  const Vector3 hero = SceneManager::FindFirst<CharacterView>()->Position();
  List<Ref<SceneObject>> levers = SceneManager::FindAllByTag("Lever");
  ASSERT_EQ(levers.Count(), 2);
  if (Distance(hero, levers[1]->Position()) < Distance(hero, levers[0]->Position())) levers.Reverse();
  const auto mark = SceneManager::FindFirst<TutorialPositionByTagView>();
  EXPECT_NEAR(mark->Find<Rectangle>()->AnchorMin().x, Camera::Main()->WorldToViewportPoint(levers[0]->Position()).x,
              0.05f);
}

TEST_F(Tutorial, TheChargingStationNearestToTheHeroIsMarked) {
  BeginLesson("Tutorial_Opening_2");
  ASSERT_TRUE(AwaitText("The cards above"));
  const Vector3 hero = SceneManager::FindFirst<CharacterView>()->Position();
  VariableGetter::GetDifficultyData()->ForceBattleDifficulty(1);  // without wear there are none
  for (const float distance : {6.0f, 3.0f, 9.0f})
    Copy(AssetStore::Load<SceneObject>("Stage/Parts/ChargingStation"), {.position = hero + Vector3(distance, 0, 0)});
  AssetStore::Current().AddTemplate("Markers", R"({ "template": "Theme/Screen", "children": [
    { "template": "Tutorial/Arrow", "name": "Station", "components": { "TutorialPositionByTagView": { "_searchedTag": "Repair Station" } } } ] })");
  const Ref<SceneObject> markers = Copy(AssetStore::Load<SceneObject>("Markers"));
  game.StepSeconds(1);
  EXPECT_NEAR(markers->FindChild("Station")->Find<Rectangle>()->AnchorMin().x,
              Camera::Main()->WorldToViewportPoint(hero + Vector3(3, 0, 0)).x, 0.03f);
}

TEST_F(Tutorial, TheMarkOfTheOpenRecyclerGoesWithIt) {
  BeginLesson("Tutorial_Opening_2");
  ASSERT_TRUE(AwaitText("The cards above"));
  const Vector3 hero = SceneManager::FindFirst<CharacterView>()->Position();
  Copy(AssetStore::Load<SceneObject>("Tank/Recycler"), {.position = hero + Vector3(3, 0, 0)});
  AssetStore::Current().AddTemplate("Markers", R"({ "template": "Theme/Screen", "children": [
    { "template": "Tutorial/Arrow", "name": "Open", "components": { "TutorialPositionByTagView": { "_searchedTag": "Open Recycler" } } } ] })");
  const Ref<SceneObject> markers = Copy(AssetStore::Load<SceneObject>("Markers"));
  for (int shut = 0; shut < 2; ++shut) {
    game.StepSeconds(1);
    const Ref<ScrapAbsorber> open = ScrapAbsorber::GetNearestActiveAbsorber({});
    EXPECT_NEAR(markers->FindChild("Open")->Find<Rectangle>()->AnchorMin().x,
                Camera::Main()->WorldToViewportPoint(open->Position()).x, 0.03f);
    open->SetEnabled(false);
  }
}

TEST_F(Tutorial, AMarkLetsThePieceBehindItShineThrough) {
  BeginLesson("Tutorial_Opening_2");
  ASSERT_TRUE(AwaitText("The cards above"));
  AssetStore::Current().AddTemplate("Markers", R"({ "template": "Theme/Screen", "children": [
    { "template": "Tutorial/Marker", "name": "Open", "components": { "TutorialPositionByTagView": { "_searchedTag": "Open Recycler" } } } ] })");
  const Ref<SceneObject> markers = Copy(AssetStore::Load<SceneObject>("Markers"));
  const Vector3 recycler = ScrapAbsorber::GetNearestActiveAbsorber({})->Position();
  for (const auto& piece : SceneManager::FindAll<ProjectileScrapController>()) Destroy(&piece->GetObject());
  Crew().First()->Warp(recycler + Vector3(0, 0, -3));
  const auto piece = ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(), {});
  piece->OnScrapLanded();
  for (const float behind : {-3.0f, 3.0f}) {
    piece->SetPosition(recycler + Vector3(0, 0, behind));
    game.Step(2);
    EXPECT_EQ(markers->FindChild("Open")->Find<CanvasGroup>()->alpha<1, behind> 0);
  }
}

TEST_F(Tutorial, SpawnersAreAwakeWhileOneReadsToPunchThem) {
  BeginLesson("Tutorial_Opening_3");
  ASSERT_TRUE(AwaitText("it will fire back"));
  const auto sleep = [] {
    return !SceneManager::FindAll<ProjectileCrafter>().Any(
        [](const Ref<ProjectileCrafter>& spawner) { return !spawner->Find<Animator>()->GetBool("cooldown"); });
  };
  for (const auto& spawner : SceneManager::FindAll<ProjectileCrafter>()) spawner->SetMaximumSpawn(0);
  EXPECT_TRUE(sleep());
  VariableGetter::GetEventTrigger("Tutorial/Tutorial 3 Trigger/Trigger_Tutorial_ProjWeakness_End")->Raise();
  ASSERT_TRUE(Await([] { return Shows("Punch an orange spawner"); }, 10));
  game.StepSeconds(7);
  EXPECT_TRUE(Shows("Punch an orange spawner") && !sleep());
  game.StepSeconds(2);
  EXPECT_TRUE(sleep());
}

TEST_F(Tutorial, WhoeverHasHitAWeaknessIsNotToldToTryIt) {
  BeginLesson("Tutorial_Opening_3");
  ASSERT_TRUE(AwaitText("it will fire back"));
  const auto hit = [&](const char* kind) {
    LoadData<GameEvent>(std::string("Variable/Tank Battle/EnemyTankDamage") + kind)->Raise();
    game.StepSeconds(1);
  };
  hit("Weakness");
  VariableGetter::GetEventTrigger("Tutorial/Trigger_Tutorial_Outcomes")->Raise();
  hit("Normal");
  EXPECT_FALSE(Shows("blue shot"));
  hit("Weakness");
  EXPECT_TRUE(Shows("Twice the damage"));
}

TEST_F(Tutorial, WithoutLessonsTooABattleSoonTellsOfAnUnknownWeakness) {
  ScriptedCrew crew(game, 1);
  SceneManager::Load("GameplayScene");
  game.StepSeconds(15);
  ASSERT_TRUE(AwaitText("hurts it double"));
  game.StepSeconds(10);
  EXPECT_FALSE(Shows("hurts it double"));
}

TEST_F(Tutorial, NobodyIsToldToFindAWeaknessThatTheVersusScreenShows) {
  const auto fight = [&](const char* enemy) {
    TankData::GetEnemyTank()->SetTank(enemy);
    SceneManager::Load("GameplayScene");
    game.StepSeconds(1);
    return Await([&] { return Shows("hurts it double"); }, 30);
  };
  const auto known = [](const char* tank) { return SaveGameTankDiscoveryVariable::Get()->GetTankDiscoveryData(tank); };
  known("Hive")->discoveredWeakness.Add("FrostDart");
  for (const char* part : {"Body", "Wheels", "Cannon", "Horn", "Tail"}) known("Thornback")->gainedPart.Add(part);
  ASSERT_TRUE(known("Thornback")->IsTankObtained());
  EXPECT_TRUE(fight("Rust Bucket"));
  SaveGameTankDiscoveryVariable::Get()->NoteTankHitWithWeakness(
      "Rust Bucket", TankData::GetEnemyTank()->TankVariable()->Weaknesses.First());
  game.Step(2);
  EXPECT_FALSE(Shows("hurts it double")) << "it has just been found";
  EXPECT_FALSE(fight("Hive")) << "a hit has told it";
  EXPECT_FALSE(fight("Thornback")) << "the crew owns one";
}

TEST_F(Tutorial, WhoeverKeepsWatchingTheOpeningReadsTheLineThatWasBeingSaid) {
  const auto line = [] {
    const Ref<ConversationBubble> bubble = SceneManager::FindFirst<ConversationBubble>();
    return bubble ? bubble->GetObject().FindChild("Text")->Find<Label>()->GetText() : "";
  };
  const auto isAsked = [] { return static_cast<bool>(SceneManager::FindFirst<SkipConfirmationBox>()); };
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
  for (const bool byTouch : {false, true}) {
    byTouch ? tap("Controls/Skip") : game.Play("press Escape", 40);
    ASSERT_TRUE(isAsked());
    byTouch ? tap("Question/No") : game.Play("press Left\npress Return", 40);
    EXPECT_FALSE(isAsked());
    EXPECT_EQ(line(), said);
  }
  tap("Controls");
  EXPECT_NE(line(), said);
}

class FirstStart : public Tutorial, public testing::WithParamInterface<std::string> {
 protected:
  /// With a finger, on the label that has this text.
  void Tap(std::string_view text) {
    ASSERT_TRUE(AwaitText(text)) << text;
    game.StepSeconds(1);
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
  const Press confirm = player.usesKeys ? Press(key("Return")) : button("a");
  if (byTouch) {
    player.thumbs.emplace();
    SceneManager::Load("LoadingScene");
    for (int i = 0; i < 200 && !Shows("Ready up"); ++i) TapAt({640, 200});
    Tap("Ready up");
    ASSERT_TRUE(AwaitText("Welcome aboard"));
  } else if (player.usesKeys) {
    StartForTheFirstTime(key("Escape"), confirm);
  } else {
    StartForTheFirstTime(button("b"), confirm);
  }
  const auto playUntil = [&](const std::function<bool()>& isMet) {
    return Await([&] { return Follow(player), isMet(); }, 400);
  };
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
  player.LetGo();
  PassTheGates([&] { byTouch ? Tap("Continue") : confirm(); });
  begin("are recipes");
  ASSERT_TRUE(playUntil([] { return IsSaved("Tutorial_Opening_2"); }));
  begin("it will fire back");
  ASSERT_TRUE(playUntil([] { return IsSaved("Tutorial_Opening_Complete"); }));
  player.LetGo();
  for (int i = 0; i < 200 && !SceneManager::IsLoaded("MainMenuScene"); ++i) byTouch ? TapAt({640, 200}) : confirm();
  EXPECT_TRUE(IsSaved("Tutorial_Opening_CutsceneComplete"));
  EXPECT_TRUE(AwaitText("Every trip starts here"));
  EXPECT_FALSE(PauseExtension::IsGameHalted()) << "no gates before the menu";
  EXPECT_TRUE(SaveGameExtension::GetCompletedTutorial()->Exist("Tutorial_Opening_Complete"));
}

struct Sight {
  const char *tutorial, *modifier, *words, *marker, *stage = "";
};
class FirstSight : public Tutorial, public testing::WithParamInterface<Sight> {};

TEST_P(FirstSight, ShowsOncePointsAtItsThingAndHoldsNothingUp) {
  const Sight sight = GetParam();
  ScriptedCrew crew(game, 1);
  SceneManager::Load("GameplayScene");
  game.Step(2);
  VariableGetter::GetAddModifierTrigger()->Raise(sight.modifier);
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
  if (const Ref<Rectangle> onScreen = marker.Find<Rectangle>())
    EXPECT_NE(onScreen->AnchorMin(), Vector2(0.5f, 0.5f)) << "it has found nothing";
  Heard heard;
  EXPECT_TRUE(crew.PlayUntil([&] { return IsSaved(sight.tutorial); }, 60));
  std::string channels;
  for (const char* shot : {"Tank Ally Shoot Event", "Tank Enemy Shoot Event"})
    EXPECT_TRUE(crew.PlayUntil([&] { return (channels += heard.Take()).find(shot) != std::string::npos; }, 90)) << shot;
  EXPECT_FALSE(marker.IsActiveInHierarchy());

  SceneManager::Load("GameplayScene");
  EXPECT_FALSE(Await([&] { return Shows(sight.words); }, 6));
}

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

TEST_F(Tutorial, OneShotIsSentOverTheMarkedTrampoline) {
  ScriptedPlayer player(game);
  SceneManager::Load("GameplayScene");
  game.Step(2);
  VariableGetter::GetAddModifierTrigger()->Raise("Modifier_Trampoline");
  int shots = 0;
  VariableGetter::GetEventAllyShoot()->RegisterOnRaise([&](Shared<ItemResourceInstanceData>) { ++shots; });
  SceneManager::Load("GameplayScene");
  ASSERT_TRUE(AwaitText("Trampolines."));
  const Ref<Trampoline> first = SceneManager::FindFirst<Trampoline>();
  EXPECT_EQ(CellOf(game.Get<SceneObject>("Trampoline lesson(Clone)/Cell").Position()), CellOf(*first));
  EXPECT_TRUE(Await([&] { return shots == 1; }));
  first->OnLanding();
  EXPECT_FALSE(Await([&] { return shots > 1; }, 12)) << "no more free shots";
}

TEST_F(Tutorial, MarkersFindTheCannonByItsAimAndListTheScrap) {
  ScriptedPlayer player(game);
  SceneManager::Load("GameplayScene");
  ASSERT_TRUE(Await([&] { return player.Play(), !ProjectileScrapSet::Variable()->scraps().IsEmpty(); }));
  AssetStore::Current().AddTemplate("Markers", R"({ "template": "Theme/Screen", "children": [
    { "template": "Tutorial/Arrow", "name": "Up", "components": { "TutorialPositionCannon": { "_direction": 0 } } },
    { "template": "Tutorial/Arrow", "name": "Down", "components": { "TutorialPositionCannon": { "_direction": 1 } } },
    { "name": "Scrap list", "components": { "TutorialListingScrap": {} }, "children": [{ "name": "First piece", "components": { "Image": {} } }] } ] })");
  const Ref<SceneObject> markers = Copy(AssetStore::Load<SceneObject>("Markers"));
  game.Step(3);
  const auto hasMoved = [&](const char* name) {
    return markers->FindChild(name)->Find<Rectangle>()->AnchorMin() != Vector2(0.5f, 0.5f);
  };
  EXPECT_EQ(hasMoved("Up"), TankData::GetTankIsAimUp(false)->Value());
  EXPECT_NE(hasMoved("Down"), hasMoved("Up"));
  const Ref<ProjectileScrapController> scrap = ProjectileScrapSet::Variable()->scraps().First();
  EXPECT_EQ(game.Get<Image>("First piece").GetSprite(), scrap->ScrapImages()[scrap->ScrapType()]);
}

TEST_F(Tutorial, TheArrowOfTheRecyclerLeadsToWhatFitsFirst) {
  SceneManager::Load("GameplayScene");
  ASSERT_TRUE(Await([&] { return ProjectileScrapSet::Variable()->ScrapCount() > 2; }));
  AssetStore::Current().AddTemplate("Markers", R"({ "template": "Theme/Screen", "children": [
    { "template": "Tutorial/Arrow", "name": "Way", "components": { "TutorialPositionScrapWayView": {} } } ] })");
  const Ref<SceneObject> markers = Copy(AssetStore::Load<SceneObject>("Markers"));
  const Ref<ScrapAbsorber> recycler = ScrapAbsorber::GetNearestActiveAbsorber({});
  const auto pointsAt = [&](const Component& thing) {
    game.Step(2);
    const Vector2 place = Camera::Main()->WorldToViewportPoint(thing.Position()).XY();
    return Distance(markers->FindChild("Way")->Find<Rectangle>()->AnchorMin(), place) < 0.01f;
  };
  const auto spawn = [] { return ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(), {}); };
  recycler->AbsorbScrap(spawn()->compGrabable());
  ItemGrabber& hands = *Crew().First()->itemGrabber();
  for (const bool fits : {false, true}) {
    const auto piece = spawn();
    for (int type = 0; type < ProjectileScrapController::kTypeCount; ++type) {
      piece->SetScrapType(type);
      if (recycler->FitsARecipe(piece->compGrabable()) == fits) break;
    }
    ASSERT_EQ(recycler->FitsARecipe(piece->compGrabable()), fits);
    hands.GrabItem(piece->compGrabable());
    EXPECT_EQ(pointsAt(*recycler), fits);
    hands.ReleaseItem()->Absorbed();
    EXPECT_EQ(pointsAt(*recycler), fits) << "while it flies there";
  }

  // Over the nearer one it would seem to mean the recycler.
  for (const auto& spawner : SceneManager::FindAll<ProjectileCrafter>()) spawner->SetActive(false);
  for (const auto& piece : SceneManager::FindAll<ProjectileScrapController>()) Destroy(&piece->GetObject());
  game.StepSeconds(1.5f);
  int type = 0;
  while (!recycler->FitsARecipe(type)) ++type;
  Ref<ProjectileScrapController> before, open;
  for (auto [piece, aside] : {std::pair(&before, 0.0f), {&open, -6.0f}}) {
    *piece = ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(),
                                              recycler->Position() + Vector3(aside, 0, -3), type);
    (*piece)->OnScrapLanded();
  }
  Crew().First()->Warp(recycler->Position() + Vector3(3, 0, -3));
  EXPECT_TRUE(pointsAt(*open));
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

TEST_F(Tutorial, NoHintIsTheFirstOnTwoScreensRunning) {
  std::string last = HintModel().GetHint();
  for (int screen = 0; screen < 300; ++screen) {
    const std::string hint = HintModel().GetHint();
    ASSERT_NE(hint, std::exchange(last, hint)) << "on screen " << screen;
  }
}

TEST_F(Tutorial, PromptsFollowWhatTheHeroCanDo) {
  ScriptedPlayer player(game);
  SceneManager::Load("GameplayScene");
  game.StepSeconds(2);
  const auto prompts = [&] {
    std::string names;
    for (const Ref<SceneObject>& prompt : game.Get<SceneObject>("Prompts(Clone)").Children())
      if (prompt->IsActiveSelf() && prompt->Name() != "Tail") names += prompt->Name() + " ";  // it points at the hero
    return names;
  };
  const auto canBeCarried = [](const Ref<ConnectibleObject>& piece) { return piece->FindAbove<GrabableComponent>(); };
  const List<Ref<ConnectibleObject>>& line = ConnectibleSet::ActiveSet()->Items();
  const Ref<ConnectibleObject> belt = line[line.FindIndex(canBeCarried)];
  CharacterView& hero = *VariableGetter::GetPlayer(1)->Value;
  const Vector3 entrance = hero.Position();
  hero.Warp(belt->Position() + Vector3(-2, 0, 0));
  hero.SetDirection({1, 0});
  game.Step(20);
  EXPECT_EQ(hero.controller_->SeenItem(), belt->FindAbove<GrabableComponent>());
  EXPECT_EQ(prompts(), "") << "it carries shots";
  hero.Warp(entrance);
  game.Step(20);

  GameplayExtension::GetPlayerSeenItemTrigger(1)->Raise(true);
  EXPECT_EQ(prompts(), "Grab ");
  GameplayExtension::GetPlayerHoldItemTrigger(1)->Raise(true);
  EXPECT_EQ(prompts(), "Drop Aim ");
  GameplayExtension::GetPlayerThrowAimTrigger(1)->Raise(true);
  EXPECT_EQ(prompts(), "Throw Cancel ");
  GameplayExtension::GetPlayerHoldItemTrigger(1)->Raise(false);
  EXPECT_EQ(prompts(), "Point Cancel ");
  GameplayExtension::GetPlayerThrowAimTrigger(1)->Raise(false);
  GameplayExtension::GetPlayerIdleTrigger(1)->Raise(true);
  EXPECT_EQ(prompts(), "Move Grab Aim Turn Punch ");

  hero.itemGrabber()->GrabItem(belt->FindAbove<GrabableComponent>());
  EXPECT_EQ(prompts(), "Drop Aim Turn ");

  // On free floor the legend stands behind the hero.
  hero.Warp(entrance + Vector3(6, 0, 6));
  const auto isRightOfHero = [&](Vector2 facing) {
    hero.direction = facing;
    game.Step(2);
    const Rectangle& legend = game.Get<Rectangle>("Prompts(Clone)");
    return legend.AnchorMin().x > Camera::Main()->WorldToViewportPoint(hero.Position()).x;
  };
  EXPECT_FALSE(isRightOfHero({1, 0}));
  EXPECT_TRUE(isRightOfHero({-1, 0}));
  EXPECT_TRUE(isRightOfHero({0, 1}));
}

}  // namespace
}  // namespace gearlock
