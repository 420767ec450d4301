// The game's own save template, with its real variables and starting lists.
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/asset/PreferenceStore.h"
#include "engine/data/EngineForm.h"
#include "engine/quest/QuestJournal.h"
#include "engine/ui/Label.h"
#include "game/data/definitions/EngineDatabase.h"
#include "game/data/definitions/MapPieceDatabase.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/CharacterExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/StringsVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/GameResultData.h"
#include "game/data/save/SaveController.h"
#include "game/data/save/SaveGameFactionPowerVariable.h"
#include "game/data/save/SaveGameFlagVariable.h"
#include "game/data/save/SaveGameStringIntegersVariable.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/data/save/SaveGameTreasureVariable.h"
#include "game/data/save/SaveModules.h"
#include "game/data/save/SaveNoticeView.h"
#include "game/data/save/SaveView.h"
#include "game/mainmenu/research/ResearchItemModel.h"
#include "game/presentation/text/GameTextManager.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

using Saved = SaveGameExtension;
using Documents = std::map<std::string, std::string>;

// The tests reach the controller as "Saves" and the quests and results as "Journal". Both names
// are relied on below.
constexpr const char* kScene = R"([{ "template": "Save/SaveController", "name": "Saves" },
  { "name": "Journal", "components": { "QuestJournal": {}, "GameResultData": {} } }])";

/// An id that the list may hold.
std::string FoundFor(const SaveGameStringsVariable& list) {
  // Some lists hide ids that name nothing in the game, so these need an id from the real content.
  // The prefix is cut from the list's name to find it: "Variable_State_Unlocked_Relics" becomes
  // "Relics" and gives "Underdog". Other lists get "Found".
  const Map<std::string, std::string> ids{
      {"NPCs", "Farthing"}, {"Enemies", "Hive"}, {"Projectiles", "Wisp"}, {"Relics", "Underdog"}};
  return ids.Get(Replace(list.Name(), "Variable_State_Unlocked_", ""), "Found");
}

/// One launch of the game.
class Launch : public TestGame {
 public:
  explicit Launch(const std::string& file = "", const Documents& stored = {})
      : TestGame({.contentFolder = "content", .preferenceFile = file, .randomSeed = 1}) {
    // The documents must be in the store before ChangeScene boots the modules that read them.
    for (const auto& [key, text] : stored) Store().Set(key, text);
    // These two entries make "Found" a name that exists among characters and heroes.
    AssetStore::Current().AddData("Game/Variable/Characters", R"({ "Character_Found": "CharacterData" })");
    AssetStore::Current().AddData("Game/Variable/Hero", R"({ "Found": "HeroVariable" })");
    // Doubled braces are how fmt writes a single one.
    AssetStore::Current().AddScene("Saving", fmt::format(R"({{ "objects": {} }})", kScene));
    ChangeScene();
  }
  void ChangeScene() {
    SceneManager::Load("Saving");
    // The step lets the new scene come up before its controller is looked for.
    Step();
    Boot(Saves());
  }
  // Takes a controller through start-up by hand: gather the modules, give each its storage, load
  // each one, and only then initialize the controller itself. A module may finish at once or
  // within one step; if it takes longer, the assertion ends Boot early and the controller stays
  // uninitialized.
  void Boot(SaveController& saves) {
    saves.GetAllSaveData();
    for (const Ref<SaveDataGlobal>& module : saves.SaveData()) {
      bool isDone = false;
      module->SetPlatformStorage(saves.Find<PS4Storage>());
      module->Initialize(true, [&] { isDone = true; });
      if (!isDone) Step();
      ASSERT_TRUE(isDone) << module->FileName();
    }
    saves.Initialize();
  }
  SaveController& Saves() { return Get<SaveController>("Saves"); }
  PreferenceStore& Store() { return (*this)->Preferences(); }

  /// What the variables hold now, as the modules write it.
  Documents State() {
    Documents state;
    for (const Ref<SaveDataGlobal>& module : Saves().SaveData()) {
      // Saving writes into the store, from which the text is read back at once. Asking for the
      // state therefore overwrites the stored documents.
      module->Save(nullptr);
      state[module->FileName()] = Store().Get(module->FileName()).value_or("");
    }
    return state;
  }
  std::string Notice() {
    const auto notice = SceneManager::FindFirst<SaveNoticeView>();
    // No notice on screen and an empty notice give the same answer.
    return notice ? notice->FindBelow<Label>()->GetText() : "";
  }
  /// Changes something in every module.
  void Play() {
    for (const auto& list : AssetStore::LoadFolder<SaveGameStringsVariable>("Game/Variable/Gamestate"))
      list->Unlock(FoundFor(*list), false);
    SaveGameSettingVariable::Get()->SetBGM(false, 0.25f);
    Saved::GetButtonMappingSave()->ApplyChanges({{"grab", 3, 101}});
    MoneyRegulator().SetStockMoney(120);
    SaveGameProgression::Get()->AddDefeatedTank("Foe");
    Saved::GetGameFlags()->SetFlag("Met", true);
    SaveGameFactionPowerVariable::Get()->AddFactionPower("Faction_Blue", 7);
    SaveGameExpedition::Get()->StartExpedition(40, 3);
    SaveGameTankDiscoveryVariable::Get()->NoteTankDefated("Foe");
    SaveGameShopVariable::Get()->UnlockShopItem({"Lamp", ETrasureType::Relic});
    // The timer belongs to an item, which has to be unlocked first.
    SaveGameShopVariable::Get()->SetTimer("Lamp", ETrasureType::Relic, 2);
    Saved::GetOpenedChests()->AddOpenedChest("Chest");
    Saved::GetAchievementSave()->Add("Wins", false);
    // The quest is cloned so that the change of state does not reach the mission's own quest,
    // which other launches could share.
    const Ref<Quest> quest = MissionSingle::TutorialMissionSingle()->Mission->Quest()->Clone();
    quest->SetState(QuestState::Disabled, false);
    Get<QuestJournal>("Journal").AddQuest(quest);
  }
};

Documents Played() {
  // This game is gone before the function returns, so a caller can launch its own afterwards
  // without two being up at once.
  Launch game;
  game.Play();
  return game.State();
}

// Reads the variable in memory, whereas StockedOnDisk below reads the file.
int Stocked() { return MoneyRegulator().GetStockedMoney(); }

class Saving : public testing::Test {
 protected:
  // The folder carries the process id, so test processes running side by side do not touch each
  // other's files.
  Saving() { std::filesystem::create_directories(folder); }
  ~Saving() override { std::filesystem::remove_all(folder); }

  int StockedOnDisk() const {
    // A second store opened on the same file sees only what has really been written. An absent
    // document makes value() throw and so fails the test.
    return SaveForm::Read<ProgressionData>(PreferenceStore(file).Get("Progression").value()).value().StockedMoney;
  }

  const std::string folder = testing::TempDir() + "gearlock-saving-" + std::to_string(getpid());
  // It is built from folder and has to be declared after it.
  const std::string file = folder + "/progress.save";
};

TEST_F(Saving, DocumentsKeepTheirShapes) {
  const Documents endings = {
      {"Setting",
       R"({"BGM":false,"BGM_Volume":0.25,"SFX":true,"SFX_Volume":0.7,"Language":"","ResolutionType":0,"FullScreen":true,"DifficultyType":0,"CurrentAspectRatio":0.0})"},
      {"ButtonMapping", R"([{"MappingID":"grab","ElementIdentifierID":3,"KeyboardIndex":101}])"},
      {"Progression",
       R"({"AllTimeWin":0,"AllTimeLose":0,"DefeatedTanks":{"Foe":1},"StockedMoney":120,"LastUsedTank":"","ResearchedItemCount":0,"LastResearchedProjectile":null,"LastResearchedRelic":null})"},
      {"Flags", R"([{"x":"Met","y":1.0}])"},
      {"FactionPower", R"([{"x":"Faction_Red","y":0},{"x":"Faction_Blue","y":7},{"x":"Faction_Green","y":0}])"},
      {"Expedition",
       R"({"InvestedMoney":40,"Progress":0,"ProgressTarget":3,"ConsecutiveFail":0,"TriedClaim":0,"TotalSuccessTimes":0,"TotalFailTimes":0})"},
      {"Tanks",
       R"("IsTankObtained":true,"Obtainable":true},{"tankName":"Foe","isTankEncountered":false,"discoveredProjectile":[],"discoveredImmunity":[],"discoveredWeakness":[],"gainedPart":[],"totalDefeatedCount":1,"IsTankObtained":false,"Obtainable":false}])"},
      {"Engine", R"({"EngineDatas":["Engine_Steam","Found"],"EnginePieceDatas":["Found"]})"},
      {"MapPieces", R"({"BiomeDatas":["forest","Found"],"MapPieceDatas":["Found"]})"},
      {"Shop", R"({"Item":{"Type":6,"Name":"Lamp"},"Seen":false,"Timer":2}])"},
      {"Treasure", R"([{"x":"Chest","y":1}])"},
      {"Achievements", R"({"Wins":1})"},
      {"Missions", R"(["Found"])"},
      {"Quests",
       R"("{\"quests\":[{\"id\":\"Tutorial\",\"state\":5,\"giver\":\"Bolt\",\"greeter\":\"\",\"accepted\":0,\"nodes\":{\"Journey\":0},\"counters\":{\"Wins\":0}}],\"deleted\":[]}")"}};
  // Only the ends are compared, since several documents begin with entries that the content
  // supplies. The quests are a JSON string within JSON, hence the doubled escaping.
  const Documents played = Played();
  for (const auto& [key, ending] : endings)
    EXPECT_TRUE(played.at(key).ends_with(ending))
        << key << ": " << played.at(key)
        << "\nPlayers' games are saved in this form. A new field is written into this test, and games from before it "
           "get its default; one that is renamed, retyped or gone costs players what it held.";
}

TEST_F(Saving, WhatOneProcessSavedIsThereInTheNext) {
  const auto playAndBeKilled = [&] {
    Launch game(file);
    game.Play();
    game.Saves().SaveAll();
    // Leaving this way runs no destructors, so nothing that is written on closing can help. Only
    // SaveAll has brought the data to the file.
    _exit(0);
  };
  // The lambda runs in a child process, so the file is all that passes from it to the launch
  // below.
  ASSERT_EXIT(playAndBeKilled(), testing::ExitedWithCode(0), "");

  const Documents played = Played();
  Launch game(file);
  EXPECT_EQ(Stocked(), 120);
  for (const auto& list : AssetStore::LoadFolder<SaveGameStringsVariable>("Game/Variable/Gamestate"))
    EXPECT_TRUE(list->Exist(FoundFor(*list))) << list->Name();
  EXPECT_EQ(game.State(), played);
  EXPECT_EQ(game.Notice(), "");
}

TEST_F(Saving, AnyOneBadDocumentCostsOnlyItsOwnModule) {
  // The temporary launch ends with its own initializer, before Played starts another.
  const Documents fresh = Launch().State(), played = Played();
  for (const auto& [key, good] : played) {
    // If playing had not changed a document, falling back to the fresh state could not be told
    // from loading it.
    ASSERT_NE(fresh.at(key), good) << key;
    // In turn: no document, an empty one, one cut in half, one of the wrong JSON kind, and a
    // string that holds no journal.
    const std::optional<std::string> faults[] = {std::nullopt, "", good.substr(0, good.size() / 2),
                                                 good[0] == '[' ? "{}" : "[]", "\"no journal\""};
    for (const std::optional<std::string>& bad : faults) {
      SCOPED_TRACE(key + " = " + bad.value_or("(missing)"));
      Documents stored = played, expected = played;
      stored.erase(key);
      if (bad) stored[key] = *bad;
      // The bad module starts afresh while the others keep what was played.
      expected[key] = fresh.at(key);

      Launch game("", stored);
      EXPECT_EQ(game.State(), expected);
      // An absent or empty document is simply a new game. It leaves no copy and brings no notice.
      const bool isDamaged = bad && !bad->empty();
      EXPECT_EQ(game.Store().Get(key + ".damaged"), isDamaged ? bad : std::nullopt);
      // The text is searched for and not compared whole, so other words in the notice do not
      // matter.
      EXPECT_EQ(game.Notice().find(GameTextManager::GetText("save-notice-damaged")) != std::string::npos, isDamaged);
    }
  }
}

TEST_F(Saving, DamageIsToldOnceAcrossScenesAndEveryCopyIsKept) {
  // An older copy already takes the first name, so the new one has to go to "Flags.damaged2" and
  // leave it alone.
  Launch game("", {{"Flags", "[{"}, {"Flags.damaged", "older"}});
  game.ChangeScene();
  EXPECT_NE(game.Notice(), "");
  EXPECT_EQ(game.Store().Get("Flags.damaged"), "older");
  EXPECT_EQ(game.Store().Get("Flags.damaged2"), "[{");
  // By now the notice has run its time, and the next scene must not bring it up again.
  game.StepSeconds(13, 0.1f);
  game.ChangeScene();
  EXPECT_EQ(game.Notice(), "");
}

TEST_F(Saving, DocumentsOfOtherVersionsAreRead) {
  // These are sound documents with fields or entries that are unknown, left out or null. Unknown
  // ones are ignored, absent fields take their defaults and null entries are dropped, as the shop
  // shows when it is written again. None of this counts as damage, so no notice appears.
  Launch game("", {{"Setting", R"({"BGM":false,"Later":[1]})"},
                   {"Progression", R"({"StockedMoney":120,"LastResearchedRelic":"24","LatestTanks":["Foe"]})"},
                   {"Characters", "[]"},
                   {"Tanks", "[null]"},
                   {"Shop", R"([null,{"Item":{"Odd":0.5,"Type":6,"Name":"Lamp"},"Seen":true}])"}});
  EXPECT_FALSE(SaveGameSettingVariable::Get()->Data().BGM);
  EXPECT_EQ(SaveGameSettingVariable::Get()->Data().SFX_Volume, 0.7f);
  EXPECT_EQ(Stocked(), 120);
  EXPECT_EQ(SaveGameProgression::Get()->Data().LastResearchedRelic, "24");
  // The saved list is empty, but the character comes with the game's starting list.
  EXPECT_TRUE(CharacterExtension::GetUnlockedCharacter()->Exist("Pip"));
  EXPECT_EQ(game.State().at("Shop"), R"([{"Item":{"Type":6,"Name":"Lamp"},"Seen":true,"Timer":0}])");
  EXPECT_EQ(game.Notice(), "");
}

TEST_F(Saving, NoSavedNumberMakesDebtsOrNegativePrices) {
  // A negative stock is read as 0, and a count far below zero must not pull the price down to zero
  // or less.
  Launch game("", {{"Progression", R"({"StockedMoney":-5,"ResearchedItemCount":-1000})"}});
  EXPECT_EQ(Stocked(), 0);
  EXPECT_GT(ResearchItemModel::Create(Make<ShopItem>(TreasureReward("IceSpike", ETrasureType::Projectile)))->Price(),
            0);
}

TEST_F(Saving, ChangesSurviveASceneChangeASecondControllerAndClosing) {
  const Documents played = Played();
  {
    Launch game(file);
    game.Play();
    game.ChangeScene();
    // No save was asked for, so the new scene's controller must leave the changes in memory alone
    // and not read older values over them.
    EXPECT_EQ(game.State(), played);

    SaveGameProgression::Get()->SetStockedMoney(121);
    game.Load(R"([{ "template": "Save/SaveController", "name": "Beside" }])");
    // The second controller boots while 121 is in memory, and must take that over as it is.
    game.Boot(game.Get<SaveController>("Beside"));
    EXPECT_EQ(Stocked(), 121);
    // Nothing saves this explicitly. The end of the block closes the game, and the closing has to
    // write it.
    SaveGameProgression::Get()->SetStockedMoney(122);
  }
  Launch game(file);
  EXPECT_EQ(Stocked(), 122);
}

TEST_F(Saving, TheLoadingScenesControllerSavesForScenesWithoutOne) {
  {
    // A plain game is used here because Launch would boot a controller by hand, while this test
    // relies on the loading scene to do it.
    TestGame game({.contentFolder = "content", .preferenceFile = file});
    AssetStore::Current().AddScene("Bare", R"({ "objects": [] })");
    for (const int money : {1, 2}) {  // the second round is a restart
      SceneManager::Load(0);
      game.StepSeconds(6, 0.05f);
      ASSERT_NE(SceneManager::ActiveIndex(), 0);
      // The controller outlives its scene, and the second pass through loading must not leave
      // another beside it.
      EXPECT_EQ(SceneManager::FindAll<SaveController>().Count(), 1);
      SceneManager::Load("Bare");
      game.Step();
      MoneyRegulator().SetStockMoney(money);
      // Leaving the bare scene is what triggers the save, as the file shows one second later.
      SceneManager::Load("EmptyScene");  // as between any two scenes
      game.StepSeconds(1, 0.05f);
      EXPECT_EQ(StockedOnDisk(), money);
    }
    // This last amount is saved by the closing of the game alone.
    MoneyRegulator().SetStockMoney(3);
  }
  EXPECT_EQ(StockedOnDisk(), 3);
}

TEST_F(Saving, AnImmediateStartUpReadsAndWritesTheStoreToo) {
  TestGame game(WithContent());
  // The document is stored before the scene loads, because start-up reads it straight away.
  game->Preferences().Set("Progression", R"({"StockedMoney":7})");
  // The controller sits below the initiator, whose single function carries out the whole start-up
  // that Boot does by hand elsewhere.
  game.Load(R"([{ "name": "Start-up", "children": [{ "children": [{ "template": "Save/SaveController" }],
    "components": { "GameInitiator": { "_orderedFunction": ["Game/Initiator/Initiator_Save"] } } }] }])");
  game.StepSeconds(0.1f);
  EXPECT_EQ(Stocked(), 7);
  Saved::GetGameFlags()->SetFlag("Met", true);
  SceneManager::FindFirst<SaveController>()->SaveAll();
  EXPECT_TRUE(game->Preferences().Has("Flags"));
}

TEST_F(Saving, AMissingListOfPiecesLeavesTheOtherListWorking) {
  TestGame game;
  // The list of engines is registered and the list of engine pieces is not, though one module
  // saves both.
  game->Assets().AddData("Game/Variable/Gamestate",
                         R"({ "Variable_State_Unlocked_Engines": "SaveGameStringsVariable" })");
  game->Preferences().Set("Engine", R"({"EngineDatas":["a"]})");
  game.Load(R"([{ "name": "Engine", "components": { "PS4Storage": {},
    "SaveDataGlobalEnginePiece": { "_fileName": "Engine", "_storage": "." } } }])");
  SaveDataGlobal& module = game.Get<SaveDataGlobal>("Engine");
  module.Initialize(false, nullptr);
  Saved::GetUnlockedEngines()->Unlock("b", true);
  module.ProcessSave();
  // What was loaded comes first and the new id after it. The absent list is written as an empty
  // one.
  EXPECT_EQ(game->Preferences().Get("Engine"), R"({"EngineDatas":["a","b"],"EnginePieceDatas":[]})");
}

TEST_F(Saving, ASceneWithoutAJournalLeavesTheQuestsAlone) {
  const Documents played = Played();
  Launch game("", played);
  // The journal must be gone at once, since the modules are booted again on the next line.
  DestroyNow(SceneManager::FindByName("Journal"));
  game.Boot(game.Saves());
  game.Saves().SaveAll();
  // The document keeps its text exactly: without a journal, the module must not write an empty one
  // over it.
  EXPECT_EQ(game.Store().Get("Quests"), played.at("Quests"));
}

TEST_F(Saving, AFullDiskIsToldAndLosesNothing) {
  Launch game(file);
  SaveGameProgression::Get()->SetStockedMoney(1);
  // One good save comes first, so there is something on disk that the failed one could spoil.
  game.Saves().Save("Progression");

  // Refusing a step makes the store's writing fail, as it would on a full disk.
  game.Store().beforeStep = [](std::string_view) { return false; };
  // The error has to be announced before it is logged, or the test would fail on it.
  game.ExpectError("could not be saved");
  SaveGameProgression::Get()->SetStockedMoney(2);
  game.Saves().SaveAll();
  EXPECT_EQ(game.Notice(), GameTextManager::GetText("save-notice-failed"));
  // The saving indicator must not suggest a success.
  EXPECT_FALSE(SceneManager::FindFirst<SaveView>());
  EXPECT_EQ(StockedOnDisk(), 1);

  game.Store().beforeStep = nullptr;
  // The amount was not changed again, so the failed save must have left it marked as still to be
  // written.
  game.Saves().SaveAll();
  EXPECT_EQ(StockedOnDisk(), 2);
}

TEST_F(Saving, ADamagedFileFallsBackToTheSaveBeforeAndSaysSo) {
  // Each launch saves as it closes, so the second save leaves the first behind as the one before.
  for (const int money : {1, 2}) {
    Launch game(file);
    SaveGameProgression::Get()->SetStockedMoney(money);
  }
  // The temporary stream closes at the end of the statement, so the noise is on disk before the
  // next launch reads it.
  std::ofstream(file) << "noise";
  Launch game(file);
  EXPECT_EQ(Stocked(), 1);
  EXPECT_EQ(game.Notice(), GameTextManager::GetText("save-notice-previous"));
}

/// Finishes a write only when it is told to.
class SlowStorage : public PlatformStorage {
  ENGINE_CLASS(SlowStorage, PlatformStorage)

 public:
  // The text is recorded at once, but the module goes on waiting until the test calls finish. Only
  // the latest callback is kept.
  void SaveData(const std::string&, const std::string& text, Callback<void()> OnFinished) override {
    written.Add(text);
    finish = OnFinished;
  }
  List<std::string> written;
  Callback<void()> finish;
};
DESCRIBE(SlowStorage) {}

TEST_F(Saving, AChangeDuringASaveGoesWithTheNextAndNothingIsWrittenTwice) {
  Launch game;
  const Ref<SlowStorage> slow = NewObject("Slow")->Add<SlowStorage>();
  // The storage is swapped after loading, so only the saves that follow go through it.
  game.Get<SaveDataGlobal>("Achievements").SetPlatformStorage(slow);
  // Nothing has changed yet, so this save must not add a document to the list.
  game.Saves().SaveAll();
  for (int i = 0; i < 2; ++i) {
    Saved::GetAchievementSave()->Add("Wins", true);
    game.Saves().SaveAll();
  }
  // The first addition is being written. The second came during that write and has to wait.
  EXPECT_EQ(slow->written.Count(), 1);
  // After the first finish the waiting count of 2 is written. After the second there is nothing
  // new, so the list stays at two documents.
  for (int i = 0; i < 2; ++i) {
    slow->finish();
    game.Saves().SaveAll();
  }
  EXPECT_EQ(slow->written, (List<std::string>{R"({"Wins":1})", R"({"Wins":2})"}));
}

TEST_F(Saving, ReloadingDiscardsWhatWasNotSaved) {
  Launch game;
  Saved::GetGameFlags()->SetFlag("Kept", true);
  Saved::GetOpenedChests()->AddOpenedChest("Lost");
  game.Saves().Save("Flags");
  // Names are matched by case. No module is called "treasure", so the chest stays unsaved and is
  // lost on reloading.
  game.Saves().Save("treasure");
  game.Saves().ExecuteEventLoad();
  EXPECT_TRUE(Saved::GetGameFlags()->GetFlag("Kept"));
  EXPECT_EQ(Saved::GetOpenedChests()->GetOpenedTimes("Lost"), 0);
}

TEST_F(Saving, AControllerThatIsNotReadyWritesNothing) {
  TestGame game(WithContent());
  game.Load(kScene);
  // The modules are gathered but never initialized, so they do not yet know what the store holds.
  // Writing now could replace a player's progress with starting values.
  game.Get<SaveController>("Saves").GetAllSaveData();
  Saved::GetGameFlags()->SetFlag("Early", true);
  game.Get<SaveController>("Saves").SaveAll();
  EXPECT_FALSE(SceneManager::FindFirst<SaveView>());
  // Unloading is another occasion for saving, and it must keep quiet here too.
  game->Scenes().UnloadAll();
  EXPECT_TRUE(game->Preferences().Keys().empty());
}

TEST_F(Saving, TheLastPieceUnlocksItsEngineOrBiomeForTheNextLoad) {
  Launch game;
  const auto collect = [&](SaveGameStringsVariable& found, SaveGameStringsVariable& wholes, const std::string& id,
                           const auto& pieces, auto pieceId) {
    // The check comes before each piece, the last included, so the whole cannot have been unlocked
    // too early.
    for (const auto& piece : pieces) {
      EXPECT_FALSE(wholes.IsUnlocked(id));
      found.Unlock(piece.*pieceId, true);
    }
    EXPECT_TRUE(wholes.IsUnlocked(id));
    // The saved view has the whole at once, while the playthrough learns of it only when the next
    // scene loads the modules again.
    EXPECT_FALSE(wholes.Exist(id));
    game.ChangeScene();
    EXPECT_TRUE(wholes.Exist(id));
  };
  const EngineData& motor = EngineDatabase::Get()->Engines().Last();
  collect(*Saved::GetUnlockedEngineParts(), *Saved::GetUnlockedEngines(), motor.EngineID, motor.Parts,
          &EnginePartData::PartID);
  const BiomeData& biome = MapPieceDatabase::Get()->Biomes().Last();
  collect(*Saved::GetUnlockedMapPieces(), *Saved::GetUnlockedBiomes(), biome.BiomeID, biome.MapPieces,
          &MapPieceData::PieceID);
}

TEST_F(Saving, AWinCountsForTheRunTheExpeditionAndTheFactions) {
  Launch game;
  SaveGameExpedition::Get()->StartExpedition(10, 2);
  TankData::GetEnemyTank()->SetTank(TankVariable::DefaultTankID);
  GameResultData& results = game.Get<GameResultData>("Journal");
  results.Win();
  EXPECT_EQ(SaveGameExpedition::Get()->GetProgress(), 0.5f);
  // Without an enemy tank the win still counts, but no tank is added to the defeated ones.
  TankData::GetEnemyTank()->Clear();
  results.Win();
  EXPECT_EQ(GameResultData::PlaythroughDefeatedTanks()->Values.Count(), 1);
  // A new playthrough empties the list of this run and leaves the lasting totals alone.
  results.NewPlaythrough();
  EXPECT_TRUE(GameResultData::PlaythroughDefeatedTanks()->Values.IsEmpty());
  EXPECT_EQ(SaveGameProgression::Get()->Data().AllTimeWin, 2);
  EXPECT_EQ(SaveGameProgression::Get()->Data().DefeatedTanks[TankVariable::DefaultTankID], 1);

  // The current mission is changed in place to reward one faction with 9.
  ASSERT_TRUE(EngineForm::Overwrite(
      *VariableGetter::GetCurrentMission()->Mission,
      R"({"factionRewards":[{"faction":"Game/Variable/Factions/Faction_Red","powerGained":9}]})"));
  // The loss comes first and must give nothing. If it paid as well, the power would be 18.
  for (const bool isWinning : {false, true})
    game.Get<SaveDataFactionPower>("FactionPower").OnMissionFinished(isWinning);
  EXPECT_EQ(SaveGameFactionPowerVariable::Get()->GetFactionPower("Faction_Red"), 9);
}

TEST_F(Saving, TheIndicatorShowsAtTheFirstSaveIsProlongedAndComesBack) {
  Launch game;
  // With game time stopped, the indicator can only move on if it runs on real time.
  Time::SetScale(0);
  const auto saveAndWait = [&](float seconds) {
    game.Saves().SaveAll();
    game.StepSeconds(seconds);
    // The label is looked for even while it is switched off, since the last case expects it
    // hidden. That is reported as -1, which no alpha can be.
    const Ref<Label> text = game.Saves().FindBelow<Label>(true);
    return text->IsActiveAndEnabled() ? text->GetAlpha() : -1;
  };
  EXPECT_EQ(saveAndWait(1), 1);
  // Now 2.4 seconds have passed since the first save but only 1.4 since the second, which has
  // started the time anew.
  EXPECT_EQ(saveAndWait(1.4f), 1);
  const float fading = saveAndWait(1.75f);
  EXPECT_TRUE(fading > 0 && fading < 1) << fading;
  // This save falls into the middle of the fading and brings the label back to full strength.
  EXPECT_EQ(saveAndWait(0.6f), 1);
  // After 2.2 seconds without another save the label is switched off.
  EXPECT_EQ(saveAndWait(2.2f), -1);
}

TEST_F(Saving, DefaultKeysAreThoseOfTheFirstAsking) {
  Launch game;
  const List<ButtonMappingData> keys = Saved::GetButtonMappingSave()->DefaultMappings();
  ASSERT_GT(keys.Count(), 1);
  EXPECT_NE(keys[0].KeyboardIndex, keys[1].KeyboardIndex);  // the two poles of one axis
  // Applying no changes must neither write a document nor alter the defaults, which are compared
  // with the copy taken above.
  Saved::GetButtonMappingSave()->ApplyChanges({});
  game.Saves().SaveAll();
  EXPECT_FALSE(game.Store().Has("ButtonMapping"));
  EXPECT_EQ(Saved::GetButtonMappingSave()->DefaultMappings(), keys);
}

TEST_F(Saving, IdsThatNameNothingAreHiddenFromTheGameAndKeptInTheSave) {
  // "Nobody", the empty id and "Gone" name nothing in the content, while "Wisp" does.
  Launch game("", {{"Characters", R"(["Nobody",""])"}, {"Projectiles", R"(["Gone","Wisp"])"}});
  EXPECT_EQ(CharacterExtension::GetUnlockedCharacter()->UnlockedData,
            (List<std::string>{"Bolt", "Wren", "Moss", "Pip"}));
  EXPECT_EQ(Saved::GetUnlockedProjectiles()->PlaythroughData, List<std::string>{"Wisp"});
  // The unknown id is written back behind the known ones, so the order differs from the document
  // that was loaded.
  EXPECT_EQ(game.State()["Projectiles"], R"(["Wisp","Gone"])");
}

}  // namespace
}  // namespace gearlock
