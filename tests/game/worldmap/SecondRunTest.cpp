#include "engine/asset/PreferenceStore.h"
#include "engine/data/EngineForm.h"
#include "game/data/registry/FactionExtension.h"
#include "game/data/save/SaveController.h"
#include "tests/game/worldmap/RealRun.h"

namespace gearlock {
namespace {

/// What the last run leaves in these may stay.
bool MayStay(std::string_view field) {
  return field.ends_with("/Variable_State_GameResult: _value") ||  // read only after a battle's end, which sets it
         field.ends_with("/NPC_Variable_Current: value") ||        // set as each visit begins
         field.ends_with("/Pop_Up_Variable: Description") ||       // set with each question
         field.ends_with(": _usedCharacter") ||                    // players find their last heroes again
         field.ends_with(": greeterId");                           // of a quest; nobody reads it
}

/// Hosts set these as their runs begin, and guests never read them.
bool IsHostsAlone(std::string_view field) {
  for (const char* name :
       {"CurrentEnemyPatternWaiterTime", "CurrentWorldMapName", "CurrentWorldMapTile", "FinishedGeneratedSectionCount",
        "WorldEventState", "MainMenu_Focused_Mission", "CurrentZoomBoundary", "WorldMapTankPositionData"})
    if (field.find(name) != std::string_view::npos) return true;
  return false;
}

using Texts = std::map<std::string, std::string>;

Texts FieldsOfAllAssets() {
  Texts fields;
  AssetStore& assets = AssetStore::Current();
  for (const auto& entry : assets.Index().All()) {
    if (!entry->kind->IsA(DataAsset::StaticClass())) continue;
    const Json asset = EngineForm::ToJson(*assets.LoadKind(entry->path, *entry->kind));
    for (const auto& [name, value] : asset.Members()) fields[entry->path + ": " + name] = value.Write();
  }
  return fields;
}

Texts SavedGame() {
  SceneManager::FindFirst<SaveController>()->SaveAll();
  Texts documents;
  const PreferenceStore& store = Game::Current().Preferences();
  for (const std::string& key : store.Keys()) documents[key] = *store.Get(key);
  return documents;
}

void LeaveTraces() {
  for (const auto& modifier : AssetStore::LoadFolder<ModifierData>("Game/Variable/Modifiers/Type")) {
    // The curio turns into another relic, which may be there already.
    if (modifier->Type() == ModifierType::Mod && modifier->ID() != "Curio") ModifierSteps::Add(modifier->ID());
    if (modifier->Type() == ModifierType::Level && !modifier->IsChangeLayout)
      FactionExtension::GetAddModifierTrigger()->Raise(modifier->ID());
  }
  for (const bool isEnemy : {false, true}) TankData::GetTankArmor(isEnemy)->SetValue(12);
}

enum class Ending {
  Won,
  Lost,
  BrokenOff,  // in the middle of a battle
  GivenUp,    // on the map, after a battle
  Swapped,    // won; then the guest is the next host
  Deserted    // by the host, in the middle of a battle; then likewise
};

void PrintTo(Ending ending, std::ostream* out) {
  *out << std::array{"won", "lost", "broken off", "given up", "won, then swapped", "deserted, then swapped"}
          [static_cast<size_t>(ending)];
}

/// The same players' runs, one after the other, without closing the game.
struct Evening : RealRun {
  /// With the saved game of each device, or new ones.
  Evening(int devices, Ending ending, uint64_t luck, std::vector<Texts> saved = {})
      : RealRun(devices, ending == Ending::Won || ending == Ending::GivenUp || ending == Ending::Swapped),
        ending(ending),
        luck(luck),
        saved(std::move(saved)) {
    prepare = [this, device = size_t{0}]() mutable {
      if (device >= this->saved.size()) return;
      for (const auto& [key, text] : this->saved[device++]) Game::Current().Preferences().Set(key, text);
    };
    if (IsSwapped() && !this->saved.empty()) host = 1;
    Gather();
    for (int device = 0; device < devices; ++device)
      room.On(device, [&] {
        MainMenuEventExtension::GetNewGameEvent()->RegisterOnRaise([this, device] {
          if (device == host) SetOff();
        });
      });
  }

  void SetOff() {
    ++runs;
    saved.clear();
    for (int device = 0; device < devices; ++device) saved.push_back(room.On(device, SavedGame));
    setOffAt = Time::NowExact();
    Random::Current().Seed(luck);
  }

  /// In each run the next press comes as long after its start: with the same luck they mostly take the same way.
  void KeepTime() {
    while (room.On(host, Time::NowExact) < *setOffAt + 0.775) room.Step(1, 0.05f);
    setOffAt.reset();
  }

  /// What each device's assets hold in the first battle of the run with that number.
  std::vector<Texts> FieldsInRun(int run) {
    for (int turn = 0; turn < 3000 && !(runs == run && hasBattleBegun); ++turn) {
      if (hasBattleBegun) Fight();
      if (ending == Ending::GivenUp && runs == 1 && battles == 1 && !hasMishap && room.On(0, IsMapShown)) {
        hasMishap = true;
        room.On(0, [] { RaiseChannel("WorldMap Event/Trigger_World_RequestQuit"); });
      }
      for (int device = 0; device < devices; ++device)
        if (!hasBattleBegun && !HasParted(device) && (device == host || !room.On(device, IsMapShown))) Act(device);
      room.Step(4, 0.05f);
      if (setOffAt) KeepTime();
      if (HasParted(0) && HasParted(devices - 1)) {
        room.Step(60, 0.05f);
        if (IsSwapped()) host = 1 - host;
        Meet();
        ++meetings;
      }
    }
    EXPECT_TRUE(hasBattleBegun) << room.On(host, ShownTexts);
    room.Step(20, 0.05f);  // guests begin a little later
    std::vector<Texts> fields;
    for (int device = 0; device < devices; ++device) fields.push_back(room.On(device, FieldsOfAllAssets));
    return fields;
  }

  bool IsSwapped() const { return ending == Ending::Swapped || ending == Ending::Deserted; }

  /// Home again after a run together.
  bool HasParted(int device) { return devices > 1 && meetings == runs && IsHome(device); }

  void Fight() {
    if (battles == 0) room.On(host, LeaveTraces);
    room.Step(60, 0.05f);
    room.On(host, [&] {
      if (ending != Ending::BrokenOff && ending != Ending::Deserted) return EndBattle();
      hasBattleBegun = false;
      ++battles;
      if (ending == Ending::Deserted) return Matchmaker::Instance->CancelJoining();
      RaiseChannel("Gameplay/Trigger_Gameplay_Exit");
    });
  }

  const Ending ending;
  const uint64_t luck;
  std::vector<Texts> saved;  // of each device, as the last run began
  std::optional<double> setOffAt;
  int runs = 0, meetings = 1;
};

/// The fields that differ between a second run and the same run after a restart, with both values.
Texts LeftBehind(int devices, Ending ending, uint64_t luck) {
  Evening evening(devices, ending, luck);
  const std::vector<Texts> second = evening.FieldsInRun(2);
  const std::vector<Texts> restarted = Evening(devices, ending, luck, evening.saved).FieldsInRun(1);
  Texts differing;
  for (int device = 0; device < devices; ++device)
    for (const auto& [field, value] : restarted[device])
      if (const std::string& left = second[device].at(field);
          left != value && !MayStay(field) && !(device != evening.host && IsHostsAlone(field)))
        differing[(device == evening.host ? "" : "a guest's ") + field] = left + "\n  after a restart: " + value;
  return differing;
}

struct SecondRunTest : testing::TestWithParam<std::tuple<int, Ending>> {};

TEST_P(SecondRunTest, BeginsAsAfterARestart) {
  const auto [devices, ending] = GetParam();
  // Now and then the two runs take different ways all the same. What differs whatever the luck is no chance.
  Texts left = LeftBehind(devices, ending, 1);
  for (uint64_t luck = 2; luck <= 6 && !left.empty(); ++luck) {
    const Texts others = LeftBehind(devices, ending, luck);
    std::erase_if(left, [&](const auto& field) { return !others.contains(field.first); });
  }
  for (const auto& [field, values] : left)
    ADD_FAILURE() << "The last run has left something in " << field << "\n  in a second run: " << values
                  << "\nWhoever sets it has to take it back, at the latest when the menu starts. If no player can ever "
                     "notice, name it in MayStay and say why.";
}

INSTANTIATE_TEST_SUITE_P(CrewsAndEndings, SecondRunTest,
                         testing::Combine(testing::Values(1, 2), testing::Values(Ending::Won, Ending::Lost,
                                                                                 Ending::BrokenOff, Ending::GivenUp)));
INSTANTIATE_TEST_SUITE_P(OtherHost, SecondRunTest,
                         testing::Values(std::tuple(2, Ending::Swapped), std::tuple(2, Ending::Deserted)));

}  // namespace
}  // namespace gearlock
