// Rules for all of the code that the compiler doesn't know.
#include <filesystem>
#include <map>
#include <set>

#include "engine/data/WholeFile.h"
#include "tests/support/TestSession.h"

using namespace engine;

namespace {

/// By folder of game/: the other folders whose headers its own include, each with a header that does so.
std::map<std::string, std::map<std::string, std::string>> FindIncludedFolders() {
  constexpr std::string_view include = "#include \"game/";
  std::map<std::string, std::map<std::string, std::string>> folders;
  for (const auto& item : std::filesystem::recursive_directory_iterator("game")) {
    if (item.path().extension() != ".h") continue;
    const std::string folder = *std::next(item.path().begin()), text = *ReadWholeFile(item.path());
    for (size_t at = 0; (at = text.find(include, at)) != text.npos;) {
      at += include.size();
      const std::string other = text.substr(at, text.find('/', at) - at);
      if (other != folder) folders[folder][other] = item.path();
    }
  }
  return folders;
}

}  // namespace

TEST(Shape, HeadersFormNoCycleBetweenFolders) {
  auto folders = FindIncludedFolders();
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
