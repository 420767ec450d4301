// The program behind tools/playthrough.
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <thread>

#include "engine/render/RenderSystem.h"
#include "engine/render/Window.h"
#include "tests/support/Playthrough.h"

namespace {

constexpr char kHelp[] = R"(Usage: tools/playthrough [OPTION]...
Lets scripted players play the campaign from an empty save to the credits, and prints a line for each battle.

  --players N        1 to 4 (default 1)
  --online           a device each, on a bad line
  --seed N           another game (default 1)
  --missions N       stop after so many won missions
  --short            win each battle after a few seconds
  --from N           likewise, but only until N missions are won
  --runs N           give up after so many runs (default 40)
  --newcomers        the players see the game for the first time, and learn
  --touch            the first player fights with two thumbs on the screen
  --no-tutorials     begin in the menu, and leave out the opening and all tutorials
  --trace            tell every ten seconds how a battle stands
  --watch            play in a window, at the speed of the game
  --pictures FOLDER  save what each device shows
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

}  // namespace

int main(int argc, char** argv) {
  using namespace engine;
  gearlock::Playthrough::Settings settings;
  settings.playsTutorials = true;
  bool watches = false;
  std::string folder, size = "1280x720";
  for (int i = 1; i < argc; ++i) {
    const std::string option = argv[i];
    const auto value = [&] { return ++i < argc ? argv[i] : (EndWithHelp(2), ""); };
    if (option == "--players")
      settings.players = std::atoi(value());
    else if (option == "--seed")
      settings.seed = std::atoi(value());
    else if (option == "--missions")
      settings.missions = std::atoi(value());
    else if (option == "--runs")
      settings.runs = std::atoi(value());
    else if (option == "--newcomers")
      settings.areNewcomers = true;
    else if (option == "--touch")
      settings.fightsByTouch = true;
    else if (option == "--pictures")
      folder = value();
    else if (option == "--size")
      size = value();
    else if (option == "--online")
      settings.isOnline = true;
    else if (option == "--short")
      settings.cutsBattlesShort = true;
    else if (option == "--from")
      settings.missionsCutShort = std::atoi(value());
    else if (option == "--no-tutorials")
      settings.playsTutorials = false;
    else if (option == "--trace")
      settings.tellsOfFights = true;
    else if (option == "--watch")
      watches = true;
    else
      EndWithHelp(option == "--help" ? 0 : 2);
  }
  if (settings.players < 1 || settings.players > 4 || settings.seed < 1) EndWithHelp(2);
  int width = 0, height = 0;
  if (std::sscanf(size.c_str(), "%dx%d", &width, &height) != 2 || width < 1 || height < 1) EndWithHelp(2);

  settings.say = [](const std::string& line) {
    fmt::print("{}\n", line);
    std::fflush(stdout);
  };
  std::vector<std::unique_ptr<Window>> windows;
  const int devices = settings.isOnline && !folder.empty() ? settings.players : 1;
  while ((watches || !folder.empty()) && static_cast<int>(windows.size()) < devices)
    windows.push_back(Window::Open(
        {.title = "Gearlock", .width = width, .height = height, .isHidden = !watches || !windows.empty()}));
  if (watches) settings.onFrame = KeepToRealTime;
  if (!folder.empty()) {
    std::filesystem::create_directories(folder);
    settings.onPicture = [&](int device, const std::string& name) {
      const std::string end = devices > 1 ? fmt::format("-{}.png", device + 1) : ".png";
      SavePng(RenderSystem::Current().TakePicture(), folder + "/" + name + end);
    };
  }
  gearlock::Playthrough playthrough(settings);
  for (size_t device = 0; device < windows.size(); ++device)
    playthrough.Session().On(static_cast<int>(device), [&] {
      RenderSystem::Current().SetWindow(windows[device].get());
      RenderSystem::Current().DrawEachFrame(false);
    });
  const std::string problem = playthrough.Play();
  fmt::print("{}\n", problem.empty() ? "played to the end" : problem);
  return problem.empty() ? 0 : 1;
}
