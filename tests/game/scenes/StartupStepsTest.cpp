// The loading scene, and the steps that work on the game's own assets.
#include "engine/asset/PreferenceStore.h"
#include "engine/input/Input.h"
#include "engine/online/Application.h"
#include "engine/render/Material.h"
#include "engine/ui/Label.h"
#include "game/battle/ai/TankAIController.h"
#include "game/core/events/ISceneController.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/DifficultyVariable.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/CharacterExtension.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/QuestJournalVariable.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveController.h"
#include "game/data/save/SaveGameProgression.h"
#include "game/data/save/SaveGameSettingVariable.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/modifier/VariableModifiers.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/presentation/transitions/FaderTransitionView.h"
#include "game/scenes/startup/GameInitiator.h"
#include "game/scenes/startup/InitiatorFunction.h"
#include "game/stage/GameStageData.h"
#include "game/stage/StageDataVariable.h"
#include "tests/support/Heard.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

struct StartupStepsTest : testing::Test {
  /// Runs one step, given like an asset, beside some objects of its scene, and lets it finish.
  void Run(const std::string& step, const std::string& objects = "{}", bool loadAsync = false) {
    if (_scene) game->Scenes().Unload(*_scene);
    const std::string name = fmt::format("Step {}", ++_steps);
    AssetStore::Current().AddData("", fmt::format(R"({{ "{}": {} }})", name, step));
    _scene = &game.Load(fmt::format(R"([ {{ "name": "Setup", "children": [ {{ "name": "Initiator", "children": [{}],
      "components": {{ "GameInitiator": {{ "_orderedFunction": ["{}"], "loadAsync": {} }} }} }} ] }} ])",
                                    objects, name, loadAsync));
    game.Step(3);
  }
  void Boot() {
    SceneManager::Load(0);
    game.Step();
  }

  TestGame game{WithContent()};

 private:
  Scene* _scene = nullptr;
  int _steps = 0;
};

TEST_F(StartupStepsTest, TheGameBeginsWithLoadingAndFadesToTheMenu) {
  AssetStore::Current().AddScene("MainMenuScene", R"({ "objects": [] })");
  Boot();
  game.StepSeconds(0.3f);
  EXPECT_TRUE(SceneManager::FindFirst<SaveController>()->Initilized());
  EXPECT_EQ(game.Get<Label>("Progress/Text").GetText(), "Loading..");
  game.StepSeconds(1.5f);
  EXPECT_EQ(SceneManager::ActiveName(), "MainMenuScene");
  EXPECT_FALSE(FaderTransitionView::FaderInstance->IsFadedOut());
}

TEST_F(StartupStepsTest, WithTutorialsOnTheOpeningComesUntilTheSavedGameHasIt) {
  for (const char* scene : {"MainMenuScene", "OpeningScene"})
    AssetStore::Current().AddScene(scene, R"({ "objects": [] })");
  TutorialExtension::IsEnableTutorialVariable()->SetValue(true);
  Boot();
  game.StepSeconds(2);
  EXPECT_EQ(SceneManager::ActiveName(), "OpeningScene");
  EXPECT_TRUE(VariableGetter::GetCurrentMission()->IsOnTutorialMission());

  Run(R"("SaveInitiator")", R"({ "template": "Save/SaveController" })", true);
  SaveGameExtension::GetCompletedTutorial()->Unlock("Tutorial_Opening_Complete", false);
  for (const Ref<SaveController>& saves : SceneManager::FindAll<SaveController>()) saves->SaveAll();
  SaveGameExtension::GetCompletedTutorial()->SetBothViews({});
  game.Load(R"([ { "components": { "RestartGameController": {} } } ])");
  game.StepSeconds(2.5f);
  EXPECT_EQ(SceneManager::ActiveName(), "MainMenuScene");
  EXPECT_EQ(SceneManager::FindAll<ISceneController>().Count(), 1) << "a restart must not double the sound";
}

TEST_F(StartupStepsTest, TheDevicesLanguageIsChosenOnlyWhileNoneIsSaved) {
  AssetStore::Current().AddData("Languages", R"({ "Japan": "TextAsset", "Germany": "TextAsset" })");
  const struct {
    const char *saved, *system, *language;
    bool isFirst;
  } cases[] = {{"", "Japanese", "Japan", true},
               {"", "German", "Germany", true},
               {"x", "Basque", "English", true},
               {"English", "Japanese", "English", false}};
  for (const auto& c : cases) {
    SaveGameSettingVariable::Get()->SetLanguage(c.saved);
    Application::Current().systemLanguage = c.system;
    Heard heard;
    Run(R"("LanguageInitiator")");
    EXPECT_EQ(*GameTextManager::currentLanguage, c.language);
    EXPECT_EQ(SaveGameSettingVariable::Get()->Data().Language, c.language);
    EXPECT_EQ(heard.Take().ends_with("Trigger_Language_FirstSet"), c.isFirst);
  }
}

TEST_F(StartupStepsTest, TheSavedScreenScaleCountsOnlyWhereTheStepAsksForIt) {
  const struct {
    bool debug;
    float saved, scale;
  } cases[] = {{true, 0.9f, 0.9f}, {false, 0.9f, 1}, {true, 1.1f, 1.1f}, {true, 0, 1}};
  for (const auto& c : cases) {
    SaveGameSettingVariable::Get()->SetNewAspectRatio(c.saved);
    Run(fmt::format(R"({{ "class": "ScreenAdjustInitiator", "Debug": {} }})", c.debug),
        R"({ "components": { "ScreenAdjustController": {} } })", true);
    EXPECT_EQ(AssetStore::Load<Material>("UI/Screen Adjust/Mat_Screen_Adjust")->GetFloat("_Scale"), c.scale);
  }
}

TEST_F(StartupStepsTest, AQuickBattleGetsItsDifficultyStageAndTanks) {
  const std::string difficulty =
      R"({ "class": "BattleDifficultyInitiator", "_difficultyRange": [2, 8], "_currentDifficulty": 5, "_startSection": 3 })";
  Run(difficulty, "{}", true);
  EXPECT_NE(VariableGetter::GetCurrentSectionID()->Value(), 3) << "it has no timed form";
  Run(difficulty);
  EXPECT_EQ(VariableGetter::GetCurrentSectionID()->Value(), 3);
  EXPECT_EQ(VariableGetter::GetDifficultyData()->SectionDifficultyRange, Vector2(2, 8));
  EXPECT_EQ(VariableGetter::GetDifficultyData()->CurrentBattleDifficulty, 5);

  AssetStore::Current().AddData("StageData", R"({ "Yard": "GameStageData", "TankMap-Easy_0": "GameStageData" })");
  game.ExpectError("Stage Not Found : Nowhere");
  Run(R"({ "class": "BattleStageInitiator", "_stageName": "Nowhere" })");
  EXPECT_EQ(StageDataVariable::Get()->CurrentGameStageData()->Name(), "TankMap-Easy_0");
  Run(R"({ "class": "BattleStageInitiator", "_stageName": "Yard" })");
  EXPECT_EQ(StageDataVariable::Get()->CurrentGameStageData()->Name(), "Yard");
  EXPECT_TRUE(StageDataVariable::Get()->LockArena);

  AssetStore::Current().AddData("", R"({ "Ours": "TankVariable", "Theirs": "TankVariable" })");
  Run(R"({ "class": "startup::TankBattleInitiator", "_allyTankVariable": "Ours", "_enemyTankVariable": "Theirs" })");
  EXPECT_EQ(TankData::GetAllyTank()->GetTankID(), "Ours");
  EXPECT_EQ(TankData::GetEnemyTank()->GetTankID(), "Theirs");
}

TEST_F(StartupStepsTest, EitherTankCanBeGivenAFixedAi) {
  Run(R"({ "class": "BattleEnemyConstant", "_aiConstant": { "Periodic": 2 } })",
      R"({ "name": "Ally", "components": { "TankAIController": { "_isEnemy": false } } },
         { "name": "Enemy", "components": { "TankAIController": {} } })");
  EXPECT_FALSE(game.Get<TankAIController>("Ally").ConstantAi());
  EXPECT_EQ(game.Get<TankAIController>("Enemy").ConstantAi().value().Periodic, 2);

  Run(R"({ "class": "BattleWithAiInitiator", "_isConstant": true, "_aiConstant": { "Periodic": 3 } })",
      R"({ "name": "Enemy", "components": { "TankAIController": {} } },
         { "name": "Monsters", "components": { "EnemyBehaviourManager": {} } })");
  EXPECT_FALSE(game.Get<TankAIController>("Initiator/AllyTankAIManager").IsEnemy());
  EXPECT_EQ(game.Get<TankAIController>("AllyTankAIManager").ConstantAi().value().Periodic, 3);
  EXPECT_FALSE(game.Get<TankAIController>("Enemy").ConstantAi());
  EXPECT_FALSE(game.Get<SceneObject>("Monsters").IsActiveSelf());
}

TEST_F(StartupStepsTest, ForcedModifiersGoToThePlayersSideOnce) {
  Run(R"({ "class": "BattleModifierInitiator",
           "_forcedModifier": ["Game/Variable/Modifiers/Type/24", "Game/Variable/Modifiers/Type/24"] })",
      R"({ "components": { "ModifierController": { "_isControllerForAlly": false } } }, { "components": { "ModifierController": {} } })");
  EXPECT_EQ(VariableGetter::GetAllyActiveModifier()->Modifiers().Count(), 1);
  EXPECT_EQ(VariableGetter::GetEnemyActiveModifier()->Modifiers().Count(), 0);
}

TEST_F(StartupStepsTest, AMissionBecomesCurrentAndItsQuestReplacesTheMainQuest) {
  AssetStore::Current().AddData("Missions", R"({ "Old": { "class": "Quest", "id": "MQ-old", "state": "Active" },
    "New": { "class": "Quest", "id": "MQ-new" }, "Raid": { "class": "MissionSingle", "Mission": { "_quest": "Missions/New" } } })");
  game.Load(
      R"([ { "components": { "QuestJournal": { "_staticQuests": ["Missions/Old"] }, "QuestPicker": { "_playerJournal": "." } } } ])");
  for (int attempt : {1, 2}) {
    Run(R"({ "class": "MissionInitiator", "_selectedMission": "Raid" })");
    const Ref<QuestJournal> journal = QuestJournalVariable::Get()->Value();
    EXPECT_EQ(VariableGetter::GetCurrentMission()->Mission->MissionID(), "MQ-new");
    EXPECT_EQ(journal->FindQuest("MQ-old")->State(), QuestState::Failed);
    EXPECT_EQ(journal->FindQuest("MQ-new")->State(), QuestState::Active);
    EXPECT_EQ(journal->FindQuest("MQ-new")->timesAccepted, attempt);
  }
}

TEST_F(StartupStepsTest, ARunBeginsWithTheDefaultTankWhenTheSelectedOneIsUnknown) {
  AssetStore::Current().AddData("", R"({ "Health": "IntVariable", "MaxHealth": "IntVariable",
    "Armor": { "class": "IntVariable", "_value": 9 }, "MaxArmor": "IntVariable" })");
  const auto value = [](const char* name) { return AssetStore::Load<IntVariable>(name)->Value(); };
  AssetStore::Current().AddData("Game/Variable/Projectile",
                                R"({ "Variable_Current_Projectile": "ItemResDataBankVar" })");
  const Ref<TankVariable> tank = TankVariable::DefaultTank();
  tank->PlayerStartingProjectiles = {AssetStore::Create<ItemResourceData>()};
  TankData::GetCurrentlySelectedTankNameVariable()->SetValue("Wreck");
  Run(R"("FirstTankInitiator")", R"({ "components": { "TankStatusInitiator": { "_currentHealthVariable": "Health",
    "_maxHealthVariable": "MaxHealth", "_currentArmorVariable": "Armor", "_maxArmorVariable": "MaxArmor" } } })");
  EXPECT_EQ(TankData::GetAllyTank()->TankVariable(), tank);
  EXPECT_EQ(VariableGetter::GetCurrentCurrentProjectileBank()->Value(), tank->PlayerStartingProjectiles);
  EXPECT_EQ(value("Health"), tank->StartingPlayerHealth());
  EXPECT_EQ(value("Armor"), 0);

  AssetStore::Load<IntVariable>("Armor")->SetValue(9);
  AssetStore::Load<IntVariable>("MaxHealth")->SetValue(1);
  EXPECT_EQ(value("Health"), 1);
  EXPECT_EQ(value("MaxArmor"), 1);
  EXPECT_EQ(value("Armor"), 1);
}

TEST_F(StartupStepsTest, ALessonIsPlayedInTheDefaultTankAndUsesUpNoResearchedShot) {
  TutorialExtension::IsEnableTutorialVariable()->SetValue(true);
  TutorialExtension::GetPlayingTutorialVariable()->SetValue("Tutorial_Opening_1");
  TankData::GetCurrentlySelectedTankNameVariable()->SetValue("Hive");
  SaveGameProgression::Get()->SetLastResearchedProjectile("IceSpike");
  game.Load(R"([ { "template": "Tutorial/LessonTank" } ])");
  game.Step();
  VariableGetter::GetEventTrigger("Main Menu/Trigger_MainMenu_Battle")->Raise();
  EXPECT_EQ(TankData::GetAllyTank()->TankVariable(), TankVariable::DefaultTank());
  EXPECT_EQ(SaveGameProgression::Get()->Data().LastResearchedProjectile, "IceSpike");
}

TEST_F(StartupStepsTest, ATestPlayerIsSeatedWithTheKeyboardAndAHero) {
  CharacterExtension::GetUnlockedCharacter()->SetBothViews({"Moss"});
  Run(R"("AddTestPlayerInitiator")", R"({ "components": { "PlayerJoinController": {} } })");
  EXPECT_TRUE(VariableGetter::GetActivePlayerDataSet()->IsExist(1));
  EXPECT_EQ(VariableGetter::GetPlayerData(1)->usedCharacter(), "Moss");
  EXPECT_TRUE(Input::Current().GetPlayer(0)->Has(ControllerType::Keyboard));
}

TEST_F(StartupStepsTest, UnlockedEnginesAreUsableAtOnceAndSaved) {
  Run(R"("SaveInitiator")", R"({ "template": "Save/SaveController" })", true);
  AssetStore::Current().AddData(
      "", R"({ "Unlock": { "class": "UnlockEngineInitiator", "_unlockedEngine": ["V12", "V12"] } })");
  AssetStore::Load<InitiatorFunction>("Unlock")->Execute(GameInitiator::Instance);
  EXPECT_EQ(std::ranges::count(SaveGameExtension::GetUnlockedEngines()->PlaythroughData, "V12"), 1);
  EXPECT_NE(game->Preferences().Get("Engine").value_or("").find("V12"), std::string::npos);
}

}  // namespace
}  // namespace gearlock
