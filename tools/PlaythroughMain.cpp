// The program behind tools/playthrough.
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/data/Text.h"
#include "engine/render/RenderSystem.h"
#include "engine/render/Window.h"
#include "game/battle/status/BattleStateVariable.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/util/GlobalFunction.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/registry/VariableGetter.h"
#include "game/modifier/VariableModifiers.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/session/Role.h"
#include "game/worldmap/view/WorldMapController.h"
#include "tests/support/Playthrough.h"
#include "tests/support/SideBySide.h"

namespace {

constexpr char kHelp[] = R"(Usage: tools/playthrough [OPTION]...
Lets scripted players play the campaign from an empty save to the credits, and prints a line for each battle.

  --players N        1 to 4 (default 1)
  --online           a device each, on a bad line
  --compare FILE     with it: writes down, scene by scene, what one player sees or hears and another doesn't
  --languages        with it: the first guest reads German, the second French
  --leaver           with it: the last player leaves every other run on the map, and joins the next
  --lose N           lose the Nth battle
  --tank NAME        the crew takes this one as soon as it owns it, such as "Dune Skipper" (default any)
  --hand RELIC,...   the crew gets these before each boss, such as Opener,Adrenaline,SpareShells
  --seed N           another game (default 1)
  --missions N       stop after so many won missions
  --short            win each battle after a few seconds
  --from N           likewise, but only until N missions are won
  --raids            with both: play the raids out
  --runs N           give up after so many runs (default 40)
  --newcomers        the players see the game for the first time, and learn
  --experts          the players never pause to think
  --feeders          the players only feed the recycler: they mend, fight, aim and dodge nothing
  --touch            the first player fights with two thumbs on the screen
  --preset NAME      begin with the saved game of a folder in content/texts/Presets, such as "After mission 6"
  --mission NAME     play no other than this, such as SeedVault
  --sections N       with it: only its last N sections
  --no-tutorials     begin in the menu, and leave out the opening and all tutorials
  --trace            tell every ten seconds how a battle stands
  --watch            play in a window, at the speed of the game
  --pictures FOLDER  save what each device shows
  --scene NAME       only this scene's
  --every SECONDS    with them: besides, what all devices show at the same moments
  --size WxH         the size of window and pictures (default 1280x720)

Ends with 1 after an error in a log, when peers disagree, or when nothing has happened for a minute of play.
)";

[[noreturn]] void EndWithHelp(int code) {
  fmt::print(code == 0 ? stdout : stderr, "{}", kHelp);
  std::exit(code);
}

/// Waits until the next frame is due. A frame that is late already is not drawn.
void KeepToRealTime() {
  using Clock = std::chrono::steady_clock;
  static Clock::time_point due = Clock::now();
  due = std::max(due + std::chrono::microseconds(1'000'000 / 60), Clock::now() - std::chrono::milliseconds(250));
  engine::RenderSystem::Current().DrawEachFrame(Clock::now() < due);
  std::this_thread::sleep_until(due);
}

gearlock::Shared<gearlock::MissionData> MissionOf(const std::string& name) {
  return engine::AssetStore::Load<gearlock::MissionSingle>("Missions/Mission_" + name)->Mission;
}

/// Instead of what the menu has drafted.
void OfferMission(const std::string& name) {
  using namespace gearlock;
  if (!engine::SceneManager::IsLoaded("MainMenuScene")) return;
  List<Shared<MissionData>>& offered = LoadData<MissionList>("Variable/MainMenu/Variable_Drafted_Missions")->Missions;
  offered.Clear();
  offered.Add(MissionOf(name));
}

void LoseBattle(int number) {
  gearlock::GameEventRelayer::OnRelay() += [number, battles = 0](const std::string& channel) mutable {
    if (channel != "Trigger_Gameplay_Start" || gearlock::Role::IsClient() || ++battles != number) return;
    gearlock::GlobalFunction::StartCoroutineWaitASecond(
        [] { gearlock::LoadData<gearlock::GameEventInt>("Variable/Tank Battle/AllyTankDamageAny")->Raise(9999); }, 2);
  };
}

/// On the map, as soon as the crew meets a boss.
class Hand {
 public:
  explicit Hand(const std::string& relics) : _relics(engine::Split(relics, ",")) {}

  void Deal() {
    using namespace gearlock;
    const bool meetsBoss = BattleStateVariable::Get()->IsFightingBoss();
    if (std::exchange(_hasMetBoss, meetsBoss) || !meetsBoss) return;
    for (const std::string& relic : _relics)
      if (!VariableGetter::GetAllyActiveModifier()->IsModifierActive(relic))
        VariableGetter::GetAddModifierTrigger()->Raise(relic);
  }

 private:
  std::vector<std::string> _relics;
  bool _hasMetBoss = false;
};

/// The last player leaves every other run at its first fork.
class Leaver {
 public:
  void Watch(gearlock::Playthrough& play) {
    TestSession& session = play.Session();
    const int device = session.Count() - 1;
    const bool isOnTheRoad = session.On(0, [] { return static_cast<bool>(gearlock::WorldMapController::Instance); });
    if (isOnTheRoad != std::exchange(_wasOnTheRoad, isOnTheRoad)) _runs += isOnTheRoad;
    const auto isAtAFork = [] { return gearlock::WorldMapController::Instance->IsWaitingForDirection(); };
    if (!isOnTheRoad || _runs % 2 == 1 || _left == _runs || !session.On(0, isAtAFork)) return;
    _left = _runs;
    engine::VirtualGamepad& pad = play.Players(device)[0].Pad();
    pad.SetButton("a", false);
    for (const char* button : {"start", "dpright", "a"})
      for (const bool isDown : {true, false}) {
        pad.SetButton(button, isDown);
        session.Step(isDown ? 3 : 30);
      }
  }

 private:
  bool _wasOnTheRoad = false;
  int _runs = 0, _left = 0;
};

/// On the way into a room the script looks for English words.
void LetGuestsReadTheirOwn(gearlock::Playthrough& play) {
  static const gearlock::List<std::string> kLanguages = {"English", "Germany", "France"};
  for (int device = 1; device < play.Session().Count(); ++device)
    play.Session().On(device, [&] {
      const std::string& language = kLanguages[gearlock::Role::IsConnected() ? device % kLanguages.Count() : 0];
      if (gearlock::GameTextManager::currentLanguage == language) return;
      gearlock::GameTextManager::LoadLanguage(language);
      gearlock::VariableGetter::GetLanguageChangeTrigger()->Raise();
    });
}

struct Options {
  gearlock::Playthrough::Settings play;
  bool watches = false, hasLeaver = false, hasLanguages = false;
  int lostBattle = 0, sections = 0;
  int width = 0, height = 0;
  float secondsBetweenPictures = 0;
  std::string folder, scene, comparison, preset, mission, relics;
};

Options Read(int argc, char** argv) {
  Options options;
  gearlock::Playthrough::Settings& play = options.play;
  play.playsTutorials = true;
  std::string size = "1280x720";
  for (int i = 1; i < argc; ++i) {
    const std::string option = argv[i];
    const auto value = [&] { return ++i < argc ? argv[i] : (EndWithHelp(2), ""); };
    if (option == "--players")
      play.players = std::atoi(value());
    else if (option == "--seed")
      play.seed = std::atoi(value());
    else if (option == "--missions")
      play.missions = std::atoi(value());
    else if (option == "--runs")
      play.runs = std::atoi(value());
    else if (option == "--tank")
      play.tank = value();
    else if (option == "--newcomers")
      play.areNewcomers = true;
    else if (option == "--experts")
      play.areExperts = true;
    else if (option == "--feeders")
      play.onlyFeed = true;
    else if (option == "--touch")
      play.fightsByTouch = true;
    else if (option == "--online")
      play.isOnline = true;
    else if (option == "--short")
      play.cutsBattlesShort = true;
    else if (option == "--raids")
      play.playsRaidsOut = true;
    else if (option == "--from")
      play.missionsCutShort = std::atoi(value());
    else if (option == "--no-tutorials")
      play.playsTutorials = false;
    else if (option == "--trace")
      play.tellsOfFights = true;
    else if (option == "--leaver")
      options.hasLeaver = play.mayLeave = true;
    else if (option == "--languages")
      options.hasLanguages = true;
    else if (option == "--lose")
      options.lostBattle = std::atoi(value());
    else if (option == "--hand")
      options.relics = value();
    else if (option == "--mission")
      options.mission = value();
    else if (option == "--sections")
      options.sections = std::atoi(value());
    else if (option == "--preset")
      options.preset = value();
    else if (option == "--compare")
      options.comparison = value();
    else if (option == "--watch")
      options.watches = true;
    else if (option == "--pictures")
      options.folder = value();
    else if (option == "--scene")
      options.scene = value();
    else if (option == "--every")
      options.secondsBetweenPictures = std::atof(value());
    else if (option == "--size")
      size = value();
    else
      EndWithHelp(option == "--help" ? 0 : 2);
  }
  if (options.sections > 0 && options.mission.empty()) EndWithHelp(2);
  if (options.secondsBetweenPictures > 0 && options.folder.empty()) EndWithHelp(2);
  if (play.players < 1 || play.players > 4 || play.seed < 1) EndWithHelp(2);
  if (std::sscanf(size.c_str(), "%dx%d", &options.width, &options.height) != 2) EndWithHelp(2);
  if (options.width < 1 || options.height < 1) EndWithHelp(2);
  return options;
}

/// One for each device whose pictures are saved; only the first may be seen.
std::vector<std::unique_ptr<engine::Window>> OpenWindows(const Options& options) {
  std::vector<std::unique_ptr<engine::Window>> windows;
  if (!options.watches && options.folder.empty()) return windows;
  const int devices = options.play.isOnline && !options.folder.empty() ? options.play.players : 1;
  for (int device = 0; device < devices; ++device)
    windows.push_back(engine::Window::Open({.title = "Gearlock",
                                            .width = options.width,
                                            .height = options.height,
                                            .isHidden = !options.watches || device > 0}));
  return windows;
}

void Prepare(const Options& options) {
  if (!options.preset.empty()) gearlock::PlantPreset(options.preset);
  if (options.sections > 0)
    for (auto& biomes = MissionOf(options.mission)->Biomes; biomes.Count() > options.sections;) biomes.RemoveAt(0);
  if (options.lostBattle > 0) LoseBattle(options.lostBattle);
}

}  // namespace

int main(int argc, char** argv) {
  using namespace engine;
  const Options options = Read(argc, argv);
  const std::vector<std::unique_ptr<Window>> windows = OpenWindows(options);
  gearlock::Playthrough::Settings settings = options.play;
  settings.say = [](const std::string& line) {
    fmt::print("{}\n", line);
    std::fflush(stdout);
  };
  settings.prepare = [&] { Prepare(options); };
  settings.onFrame = [&, hand = Hand(options.relics)]() mutable {
    if (!options.mission.empty()) OfferMission(options.mission);
    if (!options.relics.empty()) hand.Deal();
    if (options.watches) KeepToRealTime();
  };
  if (!options.folder.empty()) {
    std::filesystem::create_directories(options.folder);
    settings.onPicture = [&](int device, const std::string& name) {
      if (!name.ends_with(options.scene)) return;
      const std::string end = windows.size() > 1 ? fmt::format("-{}.png", device + 1) : ".png";
      SavePng(RenderSystem::Current().TakePicture(), options.folder + "/" + name + end);
    };
  }
  gearlock::SideBySide sides(settings.players);
  std::ofstream differences(options.comparison);
  Leaver leaver;
  int frame = 0;
  const int framesBetweenPictures = static_cast<int>(60 * options.secondsBetweenPictures);
  settings.goesOn = [&](gearlock::Playthrough& play) {
    if (++frame; framesBetweenPictures > 0 && frame % framesBetweenPictures == 0)
      for (int device = 0; device < play.Session().Count(); ++device)
        play.Session().On(device, [&] {
          settings.onPicture(device, fmt::format("{:07.1f}s-{}", frame / 60.0f, SceneManager::ActiveName()));
        });
    if (options.hasLeaver) leaver.Watch(play);
    if (options.hasLanguages) LetGuestsReadTheirOwn(play);
    if (options.comparison.empty()) return true;
    for (int device = 0; device < play.Session().Count(); ++device)
      play.Session().On(device, [&] { sides.Watch(device); });
    differences << sides.Tell() << std::flush;
    return true;
  };
  gearlock::Playthrough playthrough(settings);
  for (size_t device = 0; device < windows.size(); ++device)
    playthrough.Session().On(static_cast<int>(device), [&] {
      RenderSystem::Current().SetWindow(windows[device].get());
      RenderSystem::Current().DrawEachFrame(false);
    });
  const std::string problem = playthrough.Play();
  if (!options.comparison.empty()) differences << sides.Tell(true);
  fmt::print("{}\n", problem.empty() ? "played to the end" : problem);
  return problem.empty() ? 0 : 1;
}
