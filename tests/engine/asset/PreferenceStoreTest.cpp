#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <fstream>

#include "engine/asset/PreferenceStore.h"
#include "engine/object/Log.h"

namespace engine {
namespace {

namespace files = std::filesystem;

class PreferenceStoreTest : public testing::Test {
 protected:
  PreferenceStoreTest() {
    char pattern[] = "/tmp/store-XXXXXX";
    folder = mkdtemp(pattern);
    path = folder + "/saves/game.save";
    Log::SetCurrent(&log);
  }
  ~PreferenceStoreTest() override {
    Log::SetCurrent(nullptr);
    files::remove_all(folder);
  }

  void Save(const std::string& text) {
    PreferenceStore store(path);
    store.Set("a", text);
    store.Set("b", text);
    ASSERT_TRUE(store.Flush());
  }

  /// Both keys always change together.
  std::string Load() {
    const PreferenceStore store(path);
    EXPECT_EQ(store.Get("a"), store.Get("b"));
    EXPECT_EQ(store.Recovered(), PreferenceStore::Recovery::None);
    return store.Get("a").value_or("nothing");
  }

  static int InChild(const std::function<void()>& action) {
    const pid_t child = fork();
    if (child == 0) {
      action();
      _exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
  }

  void Damage(const std::string& file, size_t position) {
    std::fstream stream(file, std::ios::in | std::ios::out | std::ios::binary);
    stream.seekg(static_cast<std::streamoff>(position));
    const int byte = stream.get();
    stream.seekp(static_cast<std::streamoff>(position));
    stream.put(static_cast<char>(byte ^ 64));  // no digit stays one: another version would be no damage
  }

  std::string folder, path;
  Log log;
};

TEST_F(PreferenceStoreTest, ASecondGameOnTheSameFileReadsItButOverwritesNothing) {
  Save("old");
  PreferenceStore first(path), second(path);
  EXPECT_EQ(second.Get("a"), "old");
  EXPECT_EQ(second.GetObstacle(), PreferenceStore::Obstacle::OtherGame);
  first.Set("a", "five wins");
  EXPECT_TRUE(first.Flush());
  second.Set("b", "louder");
  EXPECT_FALSE(second.Flush());

  first = {};
  const PreferenceStore later(path);
  EXPECT_EQ(later.Get("a"), "five wins");
  EXPECT_EQ(later.GetObstacle(), PreferenceStore::Obstacle::None);
}

TEST_F(PreferenceStoreTest, AFileThatIsNewerOrCantBeReadStaysWhereItIs) {
  using enum PreferenceStore::Obstacle;
  for (const PreferenceStore::Obstacle obstacle : {NewerVersion, Unreadable}) {
    files::remove_all(folder + "/saves");
    files::create_directories(obstacle == Unreadable ? path : folder + "/saves");  // not even root can read a folder
    if (obstacle == NewerVersion) std::ofstream(path) << "GEARLOCK SAVE 99\nof a form still unknown";
    const auto written = files::last_write_time(path);

    PreferenceStore store(path);
    EXPECT_EQ(store.GetObstacle(), obstacle);
    EXPECT_EQ(store.Recovered(), PreferenceStore::Recovery::None);
    store.Set("a", "new");
    EXPECT_FALSE(store.Flush());
    EXPECT_EQ(files::last_write_time(path), written);
  }
}

TEST_F(PreferenceStoreTest, AFileOfTheFirstVersionIsReadForEver) {
  using namespace std::string_literals;
  files::create_directories(folder + "/saves");
  std::ofstream(path) << "GEARLOCK SAVE 1\nf5996146098594563d7229dbeb412700\n"
                         "\2\0\0\0\1\0\0\0a\3\0\0\0old\1\0\0\0b\3\0\0\0old"s;
  EXPECT_EQ(Load(), "old");
}

TEST_F(PreferenceStoreTest, KeepsTextsExactly) {
  const std::string odd("\0\xFF\n\"", 4);
  {
    PreferenceStore store(path);
    EXPECT_EQ(store.Get("a"), std::nullopt);
    store.Set("a", "");
    store.Set(odd, odd);
    store.Set("gone", "1");
    store.Delete("gone");
    ASSERT_TRUE(store.Flush());
    store.Set("unsaved", "1");
  }
  const PreferenceStore store(path);
  EXPECT_EQ(store.Keys(), (std::vector<std::string>{odd, "a"}));
  EXPECT_EQ(store.Get("a"), "");
  EXPECT_EQ(store.Get(odd), odd);
}

TEST_F(PreferenceStoreTest, IsWholeAfterAKillAtAnyStep) {
  for (const bool isFirstSave : {true, false}) {
    int step = 0;
    for (bool wasKilled = true; wasKilled; ++step) {
      files::remove_all(folder + "/saves");
      if (!isFirstSave) {
        Save("older");
        Save("old");
      }
      wasKilled = InChild([&] {
                    PreferenceStore store(path);
                    store.Set("a", "new");
                    store.Set("b", "new");
                    int left = step;
                    store.beforeStep = [&](std::string_view) {
                      if (left-- == 0) _exit(9);
                      return true;
                    };
                    store.Flush();
                  }) == 9;
      const std::string found = Load();
      if (wasKilled)
        EXPECT_TRUE(found == "new" || found == (isFirstSave ? "nothing" : "old")) << step << found;
      else
        EXPECT_EQ(found, "new");
      Save("next");
      EXPECT_EQ(Load(), "next");
    }
    EXPECT_GE(step, 6);
  }
}

TEST_F(PreferenceStoreTest, KeepsTheOldStateWhenAStepFails) {
  Save("old");
  for (const char* failing : {"create", "write", "sync", "keep previous", "replace"}) {
    PreferenceStore store(path);
    store.Set("a", "new");
    store.Set("b", "new");
    store.beforeStep = [&](std::string_view step) { return step != failing; };
    log.Clear();
    EXPECT_FALSE(store.Flush()) << failing;
    ASSERT_EQ(log.Entries().size(), 1u);
    EXPECT_EQ(log.Entries()[0].text, path + " could not be saved: No space left on device");
    EXPECT_EQ(Load(), "old") << failing;
    EXPECT_EQ(store.Get("a"), "new");

    store.beforeStep = nullptr;  // there is space again
    EXPECT_TRUE(store.Flush());
    EXPECT_EQ(Load(), "new");
    store = {};
    Save("old");
  }
}

TEST_F(PreferenceStoreTest, KeepsTheOldStateWhenTheDiskIsFull) {
  Save("old");
  EXPECT_EQ(InChild([&] {
              signal(SIGXFSZ, SIG_IGN);
              const rlimit limit = {1000, 1000};
              setrlimit(RLIMIT_FSIZE, &limit);
              PreferenceStore store(path);
              store.Set("a", std::string(5000, 'x'));
              _exit(store.Flush() ? 1 : 0);
            }),
            0);
  EXPECT_EQ(Load(), "old");
}

TEST_F(PreferenceStoreTest, LoadsThePreviousStateWhenTheFileIsDamaged) {
  Save("older");
  Save("old");
  const size_t size = files::file_size(path);
  files::copy_file(path, folder + "/good");
  files::copy_file(path + ".previous", folder + "/previous");
  for (size_t position = 0; position <= size; ++position) {
    files::remove_all(folder + "/saves");
    files::create_directory(folder + "/saves");
    files::copy_file(folder + "/good", path);
    files::copy_file(folder + "/previous", path + ".previous");
    if (position == size)
      files::resize_file(path, size / 2);
    else
      Damage(path, position);
    {
      const PreferenceStore store(path);
      ASSERT_EQ(store.Get("a"), "older") << position;
      ASSERT_NE(store.RecoveryNote().find("game.save.damaged-"), std::string::npos) << store.RecoveryNote();
    }
    ASSERT_EQ(Load(), "older");
  }
}

TEST_F(PreferenceStoreTest, StartsAnewWhenEverythingIsDamaged) {
  Save("older");
  Save("old");
  Damage(path, 60);
  Damage(path + ".previous", 60);
  PreferenceStore store(path);
  EXPECT_TRUE(store.Keys().empty());
  EXPECT_NE(store.RecoveryNote(), "");
  int kept = 0;
  for (const auto& file : files::directory_iterator(folder + "/saves"))
    kept += file.path().filename().string().find(".damaged-") != std::string::npos;
  EXPECT_EQ(kept, 2);
  store = {};
  Save("new");
  EXPECT_EQ(Load(), "new");
}

TEST_F(PreferenceStoreTest, DamageWhilePlayingSparesThePreviousState) {
  Save("older");
  Save("old");
  PreferenceStore store(path);
  Damage(path, 60);
  store.Set("a", "new");
  store.beforeStep = [](std::string_view step) { return step != "replace"; };
  EXPECT_FALSE(store.Flush());
  EXPECT_EQ(PreferenceStore(path).Get("a"), "older");
}

}  // namespace
}  // namespace engine
