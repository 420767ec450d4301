// The game's command line and main loop.
#include <fmt/format.h>
#include <poll.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <string>
#include <thread>
#include <utility>

#include "engine/asset/Assets.h"
#include "engine/asset/ContentCheck.h"
#include "engine/asset/PreferenceStore.h"
#include "engine/data/Json.h"
#include "engine/data/WholeFile.h"
#include "engine/input/InputScript.h"
#include "engine/net/OnlineRooms.h"
#include "engine/object/Heap.h"
#include "engine/object/Log.h"
#include "engine/object/VerboseLog.h"
#include "engine/online/Application.h"
#include "engine/online/ProgramVersion.h"
#include "engine/render/RenderSystem.h"
#include "engine/render/Text.h"
#include "engine/render/Window.h"
#include "engine/scene/Game.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Time.h"
#include "game/core/AssetPath.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/presentation/text/LanguageFaults.h"

namespace {

constexpr char kHelp[] = R"(Usage: gearlock [OPTION]...
Starts Gearlock, a game for one to four players in one tank.

  --screenshot FILE   write a picture of the screen to FILE (PNG) and end
  --frames N          frames to run before the picture is taken (default 200)
  --play FILE         play what a script says, without a window and at full speed, and end;
                      see engine/input/InputScript.h for its steps, and "save FILE" for pictures;
                      with - the steps come from the standard input while the game runs
  --real-time         play the script at 60 frames a second, as a game with others needs it
  --draw              draw every frame of a script, not only the pictures that it saves
  --size WxH          size of the picture, or of the window until the settings choose another
                      (default 1280x720)
  --scene NAME        start with this scene
  --tutorials         show the opening and the tutorials with --play, --screenshot or --scene too
  --seed N            let chance repeat itself, so that a script finds the same scrap each time
  --rooms ADDRESS     play over the internet through this room server (see ./rooms --help) instead of
                      those that the content names
  --data FOLDER       keep progress and settings in FOLDER instead of the user's data folder;
                      without it --screenshot and --play start afresh and keep nothing
  --content FOLDER    read the content from FOLDER instead of the one beside the program
  --verbose           print the whole log, not only warnings and errors
  --check-content     load every asset, template and scene, report faults and end
  --classes           print every class that content can use and end
  --version           print the version and end
  --help              print this text and end

Ends with 0 after a normal end, 1 when something failed, 2 when an option is wrong.
For --screenshot and --play an error in the log is a failure.
)";

struct Options {
  bool help = false, version = false, checkContent = false, classes = false, realTime = false, verbose = false;
  bool draws = false, tutorials = false;
  std::string screenshot, scene, script, dataFolder, contentFolder, rooms;
  int frames = 200;  // the menu has opened by then
  int seed = 0;      // none
  int width = 1280, height = 720;
};

[[noreturn]] void Refuse(const std::string& reason) {
  fmt::print(stderr, "gearlock: {}\nTry 'gearlock --help'.\n", reason);
  std::exit(2);
}

Options Read(int argc, char** argv) {
  Options options;
  for (int i = 1; i < argc; ++i) {
    std::string name = argv[i], value;
    const bool joined = name.starts_with("--") && name.find('=') != std::string::npos;
    if (joined) {
      value = name.substr(name.find('=') + 1);
      name.resize(name.find('='));
    }
    auto Value = [&] {
      if (joined) return value;
      if (i + 1 == argc) Refuse(name + " needs a value");
      return std::string(argv[++i]);
    };
    auto Number = [&] {
      const std::string text = Value();
      char* end = nullptr;
      const long number = std::strtol(text.c_str(), &end, 10);
      if (text.empty() || *end || number < 1 || number > 1'000'000) Refuse(name + " needs a number from 1 to 1000000");
      return static_cast<int>(number);
    };
    auto Flag = [&](bool& flag) {
      if (joined) Refuse(name + " takes no value");
      flag = true;
    };
    if (name == "--help" || name == "-h") {
      Flag(options.help);
    } else if (name == "--version") {
      Flag(options.version);
    } else if (name == "--check-content") {
      Flag(options.checkContent);
    } else if (name == "--classes") {
      Flag(options.classes);
    } else if (name == "--verbose") {
      Flag(options.verbose);
    } else if (name == "--draw") {
      Flag(options.draws);
    } else if (name == "--real-time") {
      Flag(options.realTime);
    } else if (name == "--screenshot") {
      options.screenshot = Value();
      if (options.screenshot.empty()) Refuse("--screenshot needs a file name");
    } else if (name == "--frames") {
      options.frames = Number();
    } else if (name == "--seed") {
      options.seed = Number();
    } else if (name == "--size") {
      const std::string text = Value();
      int end = 0;
      if (std::sscanf(text.c_str(), "%dx%d%n", &options.width, &options.height, &end) != 2 || text[size_t(end)] ||
          std::min(options.width, options.height) < 16 || std::max(options.width, options.height) > 8192)
        Refuse("--size needs two numbers from 16 to 8192, such as 1280x720");
    } else if (name == "--play") {
      options.script = Value();
    } else if (name == "--tutorials") {
      Flag(options.tutorials);
    } else if (name == "--scene") {
      options.scene = Value();
    } else if (name == "--rooms") {
      options.rooms = Value();
      if (options.rooms.empty()) Refuse("--rooms needs an address");
    } else if (name == "--content") {
      options.contentFolder = Value();
    } else if (name == "--data") {
      options.dataFolder = Value();
      if (options.dataFolder.empty()) Refuse("--data needs a folder");
    } else {
      Refuse("unknown option " + name);
    }
  }
  return options;
}

/// Beside the program, or in the folder of the sources from which it was built.
std::string FindContent(const Options& options) {
  std::error_code error;
  if (!options.contentFolder.empty() && !std::filesystem::is_directory(options.contentFolder + "/scenes", error))
    throw std::runtime_error("The folder " + options.contentFolder + " holds no content of the game.");
  if (!options.contentFolder.empty()) return options.contentFolder;
  const auto program = std::filesystem::read_symlink("/proc/self/exe", error).parent_path();
  for (const auto& folder : {program / "content", program.parent_path() / "content", std::filesystem::path("content")})
    if (std::filesystem::is_directory(folder, error)) return folder.string();
  throw std::runtime_error("The folder \"content\" is missing beside the program.");
}

/// Without any, rooms are found on the local network only.
std::vector<std::string> RoomServers(const Options& options) {
  if (!options.rooms.empty()) return {options.rooms};
  std::vector<std::string> servers;
  const std::string file = FindContent(options) + "/rooms.json";
  if (!std::filesystem::exists(file)) return servers;
  const engine::Json list = engine::Json::ParseFile(file);
  try {
    for (const engine::Json& server : list.Items()) servers.push_back(server.AsText());
  } catch (const engine::JsonError& error) {
    throw engine::JsonError(fmt::format("{}: {}", file, error.what()), error.line);
  }
  return servers;
}

int CheckContent(const Options& options) {
  RoomServers(options);  // tells what is wrong with their list
  engine::Game game({.contentFolder = FindContent(options)});
  const std::vector<std::string> problems = game.Do([&] {
    std::vector<std::string> found = engine::CheckContent();
    for (std::string& problem : gearlock::AssetPathBase::CheckAll()) found.push_back(std::move(problem));
    for (std::string& problem : gearlock::FindLanguageFaults()) found.push_back(std::move(problem));
    return found;
  });
  for (const std::string& problem : problems) fmt::print(stderr, "{}\n", problem);
  return problems.empty() ? 0 : 1;
}

void PrintClasses() {
  engine::Game game;
  game.Do([] {
    struct Names : engine::ContentContext {
      engine::Ref<engine::Object> Resolve(const engine::Json&, const engine::Type&) override { return {}; }
      engine::Json NameOf(const engine::Ref<engine::Object>&) override { return {}; }
    } names;
    for (const engine::Class* c : engine::Class::All()) {
      fmt::print("{}{}{}\n", c->name, c->base ? " : " + c->base->name : "", c->IsAbstract() ? " (abstract)" : "");
      for (const engine::Field& field : c->Fields()) {
        const engine::Object* prototype = c->Prototype();
        const std::string initial = prototype ? field.type->Write(field.In(prototype), names).Write() : "";
        fmt::print("  {}: {}{}{}\n", field.name, field.type->name, initial.empty() ? "" : " = ", initial);
      }
      for (const engine::Operation& operation : c->Operations()) {
        std::string parameters;
        for (const engine::Type* type : operation.parameters)
          parameters += (parameters.empty() ? "" : ", ") + type->name;
        fmt::print("  {}({})\n", operation.name, parameters);
      }
    }
  });
}

void SavePicture(const std::string& file) {
  if (!engine::SavePng(engine::RenderSystem::Current().TakePicture(), file))
    throw std::runtime_error(fmt::format("Cannot write {}.", file));
}

/// Never more than 60 frames a second, whatever the display can do: the game counts frames.
class FramePace {
 public:
  /// Sleeps until the next frame is due, and gives the seconds since the last one.
  float Wait() {
    std::this_thread::sleep_until(_due);
    const Clock::time_point now = Clock::now();
    _due = std::max(_due, now - kFrame / 2) + kFrame;
    const float passed = std::chrono::duration<float>(now - std::exchange(_before, now)).count();
    return std::min(passed, engine::Time::kLongestFrame);
  }

 private:
  using Clock = std::chrono::steady_clock;
  static constexpr std::chrono::nanoseconds kFrame{1'000'000'000 / 60};
  Clock::time_point _due = Clock::now(), _before = _due - kFrame;
};

volatile std::sig_atomic_t isAskedToEnd = 0;

/// Who logs out, closes the terminal or presses Ctrl+C there ends the game as its window does. A second time it ends at
/// once.
void ListenForSignals() {
  struct sigaction ask = {};
  ask.sa_handler = [](int) { isAskedToEnd = 1; };
  ask.sa_flags = static_cast<int>(SA_RESETHAND);
  for (const int signal : {SIGHUP, SIGINT, SIGTERM}) {
    struct sigaction before = {};
    sigaction(signal, nullptr, &before);
    if (before.sa_handler != SIG_IGN) sigaction(signal, &ask, nullptr);  // nohup
  }
}

bool HasEnded(const engine::Game& game) { return game.Quits() || isAskedToEnd; }

/// Hands the script the lines that have come on the standard input; false when no more will come.
bool Listen(engine::InputScript& script, std::string& begun) {
  for (pollfd input{.fd = STDIN_FILENO, .events = POLLIN}; poll(&input, 1, 0) > 0;) {
    char letter;
    const bool isOpen = read(input.fd, &letter, 1) == 1;
    if (isOpen && letter != '\n') {
      begun += letter;
      continue;
    }
    script.Append(std::exchange(begun, {}) + '\n');
    if (!isOpen) return false;
  }
  return true;
}

void PlayScript(engine::Game& game, const std::string& file, bool realTime) {
  bool isListening = file == "-";
  const std::optional<std::string> text = isListening ? "" : engine::ReadWholeFile(file);
  if (!text) throw std::runtime_error(fmt::format("Cannot read {}.", file));
  engine::InputScript script(*text, file, {{"save", [](const auto& words) { SavePicture(words.at(1)); }}});
  std::string begun;
  for (FramePace pace; !HasEnded(game); game.Step(realTime ? pace.Wait() : 1 / 60.0f)) {
    isListening = isListening && Listen(script, begun);
    if (!script.Step() && !isListening) return;
  }
}

/// A run that is on ends now, and scenes save their progress as they end.
int Close(engine::Game& game) {
  gearlock::LoadData<gearlock::GameEvent>("EventTrigger/Trigger_GameClosed")->Raise();
  game.Scenes().UnloadAll();
  return game.Preferences().Flush() ? 0 : 1;
}

int Run(const Options& options) {
  const bool isPicture = !options.screenshot.empty() || !options.script.empty();
  if (engine::TextFont::Default().regular.empty())
    throw std::runtime_error("There is no font to write with: install Lato (Lato-Bold.ttf) in /usr/share/fonts.");

  ListenForSignals();
  const std::unique_ptr<engine::Window> window = engine::Window::Open(
      {.title = "Gearlock", .width = options.width, .height = options.height, .isHidden = isPicture});
  const std::string data = options.dataFolder.empty() && !isPicture ? engine::UserDataFolder() : options.dataFolder;
  engine::Game game({.contentFolder = FindContent(options),
                     .preferenceFile = data.empty() ? "" : data + "/progress.save",
                     .randomSeed = static_cast<uint64_t>(options.seed),
                     .hasWindow = !isPicture});
  window->SetIcon(engine::Drawing::Open(FindContent(options) + "/sprites/Icon.svg").Paint(128, 128));
  return game.Do([&] {
    if (!data.empty()) engine::Application::Current().persistentFolder = data;
    if (const std::vector<std::string> servers = RoomServers(options); !servers.empty())
      engine::NetworkServices::Current() = engine::OnlineRooms(servers);
    engine::RenderSystem& picture = engine::RenderSystem::Current();
    picture.SetWindow(window.get());
    picture.DrawEachFrame(!isPicture || options.draws);
    if (!options.scene.empty() && !engine::SceneManager::Exists(options.scene))
      throw std::runtime_error(fmt::format("There is no scene \"{}\".", options.scene));
    if (options.tutorials || (!isPicture && options.scene.empty()))
      gearlock::TutorialExtension::IsEnableTutorialVariable()->SetValue(true);
    if (options.scene.empty())
      engine::SceneManager::Load(0);
    else
      engine::SceneManager::Load(options.scene);

    if (isPicture) {
      if (options.script.empty())
        for (int i = 0; i < options.frames && !HasEnded(game); ++i) game.Step(1 / 60.0f);
      else
        PlayScript(game, options.script, options.realTime);
      if (!options.screenshot.empty()) SavePicture(options.screenshot);
      return Close(game) != 0 || engine::Log::Current().ErrorCount() > 0 ? 1 : 0;
    }
    for (FramePace pace; !HasEnded(game);) game.Step(pace.Wait());
    return Close(game);
  });
}

}  // namespace

int main(int argc, char** argv) {
  engine::PrepareHeap();
  const Options options = Read(argc, argv);
  if (options.help) {
    fmt::print("{}", kHelp);
    return 0;
  }
  if (options.version) {
    fmt::print("Gearlock {}\n", engine::ProgramVersion());
    return 0;
  }
  engine::SetVerboseLog(options.verbose);
  try {
    if (options.checkContent) return CheckContent(options);
    if (options.classes) {
      PrintClasses();
      return 0;
    }
    return Run(options);
  } catch (const engine::NoDisplay& error) {
    fmt::print(stderr, "gearlock: {}\nTo see the game without one, save a picture: ./play --screenshot picture.png\n",
               error.what());
    return 1;
  } catch (const std::exception& error) {
    fmt::print(stderr, "gearlock: {}\n", error.what());
    return 1;
  }
}
