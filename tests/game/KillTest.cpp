// One process after another plays the campaign on one data folder, and each ends by SIGKILL.
// GEARLOCK_KILLS=100 kills so many at random moments; GEARLOCK_RANDOM_SEED chooses others.
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>

#include "engine/asset/PreferenceStore.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/save/SaveGameExpedition.h"
#include "game/data/save/SaveGameProgression.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"
#include "game/mainmenu/missions/GameQuestJournal.h"
#include "tests/support/Detours.h"
#include "tests/support/Earnings.h"

namespace gearlock {
namespace {

namespace files = std::filesystem;

constexpr char kSceneChange[] = "Trigger_Scene_GC_Collected", kPaid[] = "Trigger_Run_Paid",
               kBill[] = "Trigger_WinLose_LoseContinue", kWorldEnd[] = "Trigger_World_WorldEnd",
               kMissionWon[] = "Trigger_World_MarkMissionFinished_True";
constexpr int kStepsOfASave = 7;

/// All that a player would miss.
std::string Belongings() {
  int parts = 0;
  for (const auto& [tank, count] : SaveGameTankDiscoveryVariable::Get()->GetDictionaryTankNameToPartCount())
    parts += count;
  const ExpeditionData& scout = SaveGameExpedition::Get()->Data();
  // All of it goes into one text, so a change in any part shows by comparing two strings.
  return fmt::format("{}, parts {}, scout {} of {}, wins {}, quests {}", Earnings(), parts, scout.Progress,
                     scout.ProgressTarget, SaveGameProgression::Get()->Data().AllTimeWin,
                     SceneManager::FindFirst<GameQuestJournal>()->RecordText());
}

/// When a process is killed.
struct Fate {
  const char* channel;
  int times = 1;       // that it is raised
  int frames = 0;      // later
  int saveStep = 0;    // not 0: at this step of the next save, in place of the frames
  int lostBattle = 0;  // counted from 1
};

// Braces draw from left to right, so a seed gives the same fates again. Kinds 10 to 19 keep the
// first line: scene change 1 to 12, up to 899 frames later. Kinds 0 to 2 wait for the 13th to
// 35th, 3 to 6 for the world's end or a pay, and 7 to 9 lose the first or second battle. After
// that one in three is moved into a step of a save.
Fate RandomFate(Random& random) {
  Fate fate{kSceneChange, random.Range(1, 13), random.Range(0, 900)};
  const int kind = random.Range(0, 20);
  if (kind < 3) fate.times = random.Range(13, 36);
  if (kind >= 3 && kind < 7) fate = {kind == 3 ? kWorldEnd : kPaid, 1, random.Range(0, 900)};
  if (kind >= 7 && kind < 10) fate = {kind == 7 ? kPaid : kBill, 1, random.Range(0, 400), 0, random.Range(1, 3)};
  if (random.Range(0, 3) == 0) fate.saveStep = random.Range(1, kStepsOfASave + 1);
  return fate;
}

/// The process that plays. It tells the test, a line each:
///   has EARNINGS   at the start, and whenever they have changed
///   keeps          what it has must outlast a kill from now on
///   fault WORDS
///   due WHERE      the moment has come, and it plays on until it is hit
class Victim {
 public:
  Victim(Fate fate, int line) : _fate(fate), _line(line) {}

  [[noreturn]] void Live(const std::string& file, int seed) {
    Playthrough road({.seed = seed,
                      .cutsBattlesShort = true,
                      .prepare = [&] { Prepare(file); },
                      .goesOn = [&](Playthrough& road) { return road.Session().On(0, [&] { return Watch(); }); }});
    const std::string problem = road.Play();
    Tell(problem.empty() ? "due the credits" : "fault " + problem);
    // Waits for the kill. Were it to return, the child would run on through the test as a second
    // copy of it and remove the folder that both use.
    for (;;) pause();
  }

 private:
  void Tell(std::string words) const {
    std::ranges::replace(words, '\n', ' ');
    // dprintf writes straight to the pipe, so no line is left in a buffer when the kill comes. A
    // line break within the words would make two messages of one, hence the replacing.
    dprintf(_line, "%s\n", words.c_str());
  }

  void Prepare(const std::string& file) {
    PreferenceStore& store = Game::Current().Preferences() = PreferenceStore(file);
    if (!store.RecoveryNote().empty()) Tell("fault " + store.RecoveryNote());
    store.beforeStep = [this](std::string_view step) {
      // Tells the earnings before this step of the save is done, so that the test already allows
      // them when the next start finds them on disk. Watch compares _saved later in the frame.
      if (_hasLoaded) _saved = TellEarnings();
      // Steps count once the channel has been raised often enough. With saveStep 6 five steps
      // pass, and the sixth call stops before its step is done, so the files stay as they are at
      // that point.
      if (_fate.times > 0 || _fate.saveStep == 0 || --_fate.saveStep > 0) return true;
      Tell(fmt::format("due a save, before \"{}\"", step));
      for (;;) pause();
    };
    GameEventRelayer::OnRelay() += [this](const std::string& channel) { Hear(channel); };
  }

  void Hear(const std::string& channel) {
    // Falls below 0 when the channel is raised again, which is why the others ask for 0 or less.
    if (channel == _fate.channel) --_fate.times;
    if (channel == "Trigger_Loading_Initiated") _hasLoaded = true;
    // Asked at the first entry of the menu and not at later ones. What was told after loading must
    // be unchanged by then.
    if (channel == "Trigger_MainMenu_Enter" && std::exchange(_isJustStarted, false) && Belongings() != _told)
      Tell("fault the start has paid: " + Belongings());
    // With lostBattle 2 the second start reaches 0. The default 0 goes to -1 at the first start,
    // so no battle is lost.
    if (channel == "Trigger_Gameplay_Start" && --_fate.lostBattle == 0) _framesToLoss = 60;
    _mustKeep |= channel == kSceneChange || channel == kBill || channel == kMissionWon;
  }

  std::string TellEarnings() {
    if (const std::string earnings = Belongings(); earnings != _told) Tell("has " + (_told = earnings));
    return _told;
  }

  bool Watch() {
    if (!_hasLoaded) return true;
    // Must come first: _saved is then checked against what the frame has ended with, and "keeps"
    // refers to the newest "has" line.
    TellEarnings();
    if (const auto saved = std::exchange(_saved, {}); saved && saved != _told) Tell("fault half is saved: " + *saved);
    if (std::exchange(_mustKeep, false)) Tell("keeps");
    if (--_framesToLoss == 0) LoadData<GameEventInt>("Variable/Tank Battle/AllyTankDamageAny")->Raise(9999);
    // With 30 frames, 30 calls pass after the channel and the 31st speaks. The count then goes
    // below 0, so it speaks once.
    if (_fate.times <= 0 && _fate.saveStep == 0 && _fate.frames-- == 0) Tell("due " + Detours::ShownScene());
    return true;
  }

  Fate _fate;
  int _line;
  std::string _told;
  std::optional<std::string> _saved;  // in this frame
  bool _hasLoaded = false, _isJustStarted = true, _mustKeep = false;
  int _framesToLoss = 0;
};

struct Kills : testing::Test {
  ~Kills() override { files::remove_all(folder); }

  /// Answers where it was hit.
  std::string PlayAndKill(const Fate& fate, int seed) {
    int ends[2];
    EXPECT_EQ(pipe(ends), 0);
    // Text still in the buffers would be copied into the child and could be printed twice.
    std::fflush(nullptr);
    const pid_t victim = fork();
    if (victim < 0) throw std::runtime_error("no process could be started");
    if (victim == 0) Victim(fate, ends[1]).Live(folder / "data/progress.save", seed);
    // As long as this writing end stayed open, Listen would wait forever after the kill, since the
    // pipe would not end.
    close(ends[1]);
    const std::string place = Listen(ends[0], victim);
    int status = 0;
    waitpid(victim, &status, 0);
    EXPECT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL) << "it ended by itself";
    ExpectTheProgramToStart();
    return place;
  }

  std::string Listen(int end, pid_t victim) {
    FILE* const lines = fdopen(end, "r");
    std::string place;
    bool hasStarted = false;
    for (char text[8192]; std::fgets(text, sizeof text, lines);) {
      // The line break is cut off. "keeps" has no space, so find gives npos, adding 1 wraps to 0,
      // and words is the whole line.
      const std::string line(text, std::strlen(text) - 1), words = line.substr(line.find(' ') + 1);
      if (line.starts_with("due") || line.starts_with("fault")) kill(victim, SIGKILL);
      if (line.starts_with("due")) place = words;
      if (line.starts_with("fault")) ADD_FAILURE() << words;
      // After "has A", "has B" and "has C" the next start may find any of the three. "keeps"
      // leaves just C, and a later "has D" allows C or D.
      if (line == "keeps") allowed = {allowed.Last()};
      if (!line.starts_with("has")) continue;
      // The first "has" of a process is what it found on disk, so here the kill before it is
      // judged. An empty list, as on a new folder, takes anything.
      if (!std::exchange(hasStarted, true)) {
        EXPECT_TRUE(allowed.IsEmpty() || allowed.Contains(words)) << "found " << words << "\nhad   " << allowed.Last();
        allowed.Clear();
      }
      allowed.Add(words);
    }
    std::fclose(lines);
    return place;
  }

  /// On a copy of the folder, which the next victim is to find as the kill has left it.
  void ExpectTheProgramToStart() const {
    // The copy would fail on files that are already there from the time before.
    files::remove_all(folder / "copy");
    files::copy(folder / "data", folder / "copy");
    EXPECT_EQ(std::system(("echo 'wait 120' | " + Program("copy")).c_str()), 0);
  }

  /// A command that plays the steps of its standard input.
  std::string Program(const std::string& data) const {
    return fmt::format(
        "ASAN_OPTIONS=detect_leaks=0 SDL_VIDEODRIVER=offscreen SDL_AUDIODRIVER=dummy '{}' --data '{}' --size 64x36 "
        "--play /dev/stdin",
        (files::read_symlink("/proc/self/exe").parent_path() / "gearlock").string(), (folder / data).string());
  }

  const files::path folder = files::temp_directory_path() / fmt::format("gearlock-kills-{}", getpid());
  List<std::string> allowed;  // earnings that the next start may find
};

TEST_F(Kills, OnTheLossScreensAndInsideTheSaveOfAWinLeaveASaveThatGoesOn) {
  PlayAndKill({.channel = kPaid, .lostBattle = 1}, 1);
  // The earliest earnings still allowed, from before the lost battle has paid. The next victim is
  // killed after the bill, whose "keeps" leaves one entry, and that one must differ.
  const std::string nothing = allowed.First();
  PlayAndKill({.channel = kBill, .frames = 30, .lostBattle = 1}, 2);
  ASSERT_EQ(allowed.Count(), 1);
  EXPECT_NE(allowed.First(), nothing);
  EXPECT_EQ(PlayAndKill({.channel = kPaid, .saveStep = 6}, 3), "a save, before \"replace\"");
  PlayAndKill({"Trigger_World_Entered"}, 4);
  EXPECT_TRUE(allowed.Last().starts_with("missions 1,")) << allowed.Last();
}

TEST_F(Kills, ALogoutEndsTheGameAsItsWindowDoes) {
  files::create_directories(folder);
  const std::string out = folder / "out";
  // The long wait keeps the game running until the signal. kill -0 ends the loop if the game dies
  // before it is ready, and wait hands on its exit status, which would not be 0 if the signal
  // itself had ended it.
  const std::string command = fmt::format(
      "printf 'say ready\\nwait 999999' | {} --real-time >'{}' & game=$!; "
      "until grep -q ready '{}' || ! kill -0 $game; do sleep 0.1; done; kill -TERM $game; wait $game",
      Program("data"), out, out);
  EXPECT_EQ(std::system(command.c_str()), 0);
}

TEST_F(Kills, AtRandomMomentsOfTheCampaignLeaveASaveThatGoesOn) {
  Random random(NumberFromEnvironment("GEARLOCK_RANDOM_SEED", 1));
  const int count = NumberFromEnvironment("GEARLOCK_KILLS", 2);
  for (int kill = 1; kill <= count && !HasFailure(); ++kill) {
    const std::string place = PlayAndKill(RandomFate(random), random.Range(1, 1'000'000));
    fmt::print("kill {:3} in {:32} {}\n", kill, place, allowed.IsEmpty() ? "" : allowed.Last());
    if (place != "the credits") continue;
    // The campaign is finished, so the next victim begins on an empty folder, and the old earnings
    // must not be expected there.
    files::remove_all(folder);
    allowed.Clear();
  }
  // Each kill is judged by the start that follows it, so one more process is needed to judge the
  // last.
  PlayAndKill({kSceneChange}, 1);
}

}  // namespace
}  // namespace gearlock
