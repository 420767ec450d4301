// Rules for all of the code that the compiler doesn't know.
#include <filesystem>
#include <map>
#include <set>
#include <sstream>

#include "engine/data/WholeFile.h"
#include "tests/support/TestSession.h"

using namespace engine;

namespace {

struct Include {
  std::string file, folder, other;  // the file without "game/", its folder of game/, and the folder that it includes
};

std::vector<Include> FindIncludes() {
  constexpr std::string_view include = "#include \"game/";
  std::vector<Include> includes;
  for (const auto& item : std::filesystem::recursive_directory_iterator("game")) {
    if (!item.is_regular_file() || item.path().parent_path() == "game") continue;
    const std::string folder = *std::next(item.path().begin()), text = *ReadWholeFile(item.path());
    for (size_t at = 0; (at = text.find(include, at)) != text.npos;) {
      at += include.size();
      const std::string other = text.substr(at, text.find('/', at) - at);
      if (other != folder) includes.push_back({item.path().string().substr(5), folder, other});
    }
  }
  return includes;
}

}  // namespace

TEST(Shape, HeadersFormNoCycleBetweenFolders) {
  std::map<std::string, std::map<std::string, std::string>> folders;  // what each one's headers include, and which does
  for (const auto& [file, folder, other] : FindIncludes())
    if (file.ends_with(".h")) folders[folder][other] = file;
  ASSERT_FALSE(folders.empty());
  EXPECT_FALSE(folders.contains("core")) << folders["core"].begin()->second;
  // What includes nothing that is left, or is included by nothing that is left, lies on no cycle.
  for (bool hasShrunk = true; hasShrunk;) {
    std::set<std::string> included;
    for (auto& [folder, others] : folders) {
      std::erase_if(others, [&](const auto& other) { return !folders.contains(other.first); });
      for (const auto& [other, header] : others) included.insert(other);
    }
    hasShrunk =
        std::erase_if(folders, [&](const auto& one) { return one.second.empty() || !included.contains(one.first); });
  }
  for (const auto& [folder, others] : folders)
    for (const auto& [other, header] : others) ADD_FAILURE() << folder << " includes " << other << " in " << header;
}

// The presets "release" and "sanitize" compile the sources of a folder as one file (gearlock_batch in CMakeLists.txt).
TEST(Shape, ConstantsOfSourcesThatAreCompiledTogetherHaveNamesOfTheirOwn) {
  std::map<std::string, std::string> homes;  // by folder and name
  for (const char* top : {"engine", "game"}) {
    for (const auto& item : std::filesystem::recursive_directory_iterator(top)) {
      if (item.path().extension() != ".cpp") continue;
      const std::string file = item.path().string();
      std::string folder;
      for (const auto& part : item.path().parent_path())
        if (std::ranges::count(folder, '/') < 3) folder += part.string() + "/";
      std::istringstream text(*ReadWholeFile(item.path()));
      for (std::string line; std::getline(text, line);) {
        if (!line.starts_with("constexpr ") && !line.starts_with("const ")) continue;
        const std::string declared = line.substr(0, line.find_first_of("=[{(;"));
        const size_t end = declared.find_last_not_of(' ') + 1, start = declared.find_last_of(" *&", end - 1) + 1;
        const std::string name = declared.substr(start, end - start);
        const std::string& home = homes.emplace(folder + name, file).first->second;
        EXPECT_EQ(home, file) << "both have a constant " << name << ": rename one, or release builds fail";
      }
    }
  }
  EXPECT_FALSE(homes.empty());
}

// docs/subsystems.md tells why.
TEST(Shape, NoFloorKnowsTheOnesAbove) {
  const std::vector<std::vector<std::string>> floors = {
      {"core", "data", "session", "presentation"},
      {"battle", "character", "enemy", "gameplay", "modifier", "replication", "stage", "tank"},
      {"mainmenu", "rewards", "story", "worldmap"},
      {"scenes", "tools"}};
  std::map<std::string, size_t> floorOf;
  for (size_t floor = 0; floor < floors.size(); ++floor)
    for (const std::string& folder : floors[floor]) floorOf[folder] = floor;

  const std::set<std::string> exceptions = {
      // They hand on what arrives, to whom it concerns.
      "core/events/TypedEvents.cpp", "replication/WorldMapTankBehaviorRPC.cpp", "session/matchmaking/Matchmaker.cpp",
      "session/matchmaking/MatchmakerMessages.cpp", "session/matchmaking/NetworkSceneTransition.cpp",
      // The lobby is a part of the menu, and sessions begin there.
      "session/lobby/JoinPlayerNetworkController.cpp", "session/lobby/LobbyPlanView.cpp",
      "session/lobby/PlayerJoinMgr.cpp",
      // A battle may stop for a cutscene, and a cutscene for a battle.
      "enemy/spawn/MonsterArenaManager.cpp", "presentation/transitions/FaderTransitionView.cpp",
      "stage/GameChapter.cpp", "story/tutorial/TutorialController.cpp",
      // One call each.
      "core/util/GlobalFunction.cpp", "presentation/effects/VFXSpawner.cpp", "rewards/gains/GainInfoView.cpp",
      "session/Role.cpp"};
  std::set<std::string> unneeded = exceptions;
  for (const auto& [file, folder, other] : FindIncludes()) {
    ASSERT_TRUE(floorOf.contains(folder)) << folder << " has no floor";
    if (floorOf[other] <= floorOf[folder] || (folder == "data" && file.ends_with(".cpp"))) continue;
    EXPECT_TRUE(exceptions.contains(file)) << file << " includes " << other << ", which lies above it";
    unneeded.erase(file);
  }
  EXPECT_TRUE(unneeded.empty()) << *unneeded.begin() << " is no exception any more";
}

// Names stand between backticks. What a guide's samples add counts as there.
TEST(Shape, TheGuidesNameOnlyWhatThereIs) {
  std::string all;
  for (const char* top : {"app", "bench", "content", "engine", "game", "tests", "tools"})
    for (const auto& item : std::filesystem::recursive_directory_iterator(top)) {
      if (!item.is_regular_file()) continue;
      all += item.path().string() + "\n";
      if (item.path().extension() != ".svg") all += *ReadWholeFile(item.path());
    }
  std::map<std::string, std::string> guides;  // which one names it
  std::vector<std::filesystem::path> files = {"README.md"};
  for (const auto& item : std::filesystem::directory_iterator("docs"))
    if (item.path().extension() == ".md") files.push_back(item.path());
  for (const std::filesystem::path& file : files) {
    std::istringstream text(*ReadWholeFile(file));
    bool isSample = false;
    for (std::string line; std::getline(text, line);) {
      if (line.starts_with("```")) isSample = !isSample;
      if (isSample) all += line + "\n";
      std::istringstream pieces(isSample ? "" : line);
      for (std::string prose, names; std::getline(pieces, prose, '`') && std::getline(pieces, names, '`');) {
        std::ranges::replace_if(
            names, [](unsigned char letter) { return !std::isalnum(letter) && letter != '_'; }, ' ');
        std::istringstream words(names);
        for (std::string word; words >> word;)
          if (std::ranges::any_of(word, ::isupper) && std::ranges::any_of(word, ::islower))
            guides[word] = file.string();
      }
    }
  }
  EXPECT_GT(guides.size(), 100);
  for (const auto& [name, guide] : guides)
    EXPECT_NE(all.find(name), all.npos) << guide << " names " << name << ", which is gone";
}

// In a session the first line of a remote call refuses an object that is not spawned, and says so.
TEST(Shape, EveryRemoteOperationBeginsWithItsRemoteCall) {
  TestSession session;
  session.AddGames(1, {}, WithContent());
  session.Join();
  session.On(0, [] {
    Log::Current().SetPrinted(false);
    for (const Class* kind : Class::All())
      for (const RemoteOperation& remote : kind->Remotes()) {
        const Operation& operation = kind->Operations()[remote.operation];
        std::vector<std::shared_ptr<void>> values;
        std::vector<void*> arguments;
        for (const Type* type : operation.parameters) arguments.push_back(values.emplace_back(NewValue(*type)).get());
        const Ref<SceneObject> object = NewObject(kind->name);
        object->SetActive(false);
        Log::Current().Clear();
        EXPECT_NO_THROW(operation.Call(object->AddComponent(*kind), arguments.data()));
        const std::vector<LogEntry> log = Log::Current().Entries();
        EXPECT_TRUE(!log.empty() &&
                    log[0].text.starts_with(fmt::format("{}.{} was called on", kind->name, remote.name)))
            << kind->name << "." << remote.name << " lacks REMOTE_CALL";
        Destroy(object);
      }
  });
}
