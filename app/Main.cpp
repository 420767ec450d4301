// The game's command line.
#include <cstdlib>
#include <cstring>
#include <string>

#include <fmt/format.h>

namespace {

constexpr char kHelp[] = R"(Usage: gearlock [OPTION]...
Starts Gearlock, a game for one to four players in one tank.

  --screenshot FILE   write a picture of the screen to FILE (PNG) and end
  --frames N          frames to run before the picture is taken (default 60)
  --check-content     load every asset, template and scene, report faults and end
  --classes           print every class that content can use and end
  --version           print the version and end
  --help              print this text and end

Ends with 0 after a normal end, 1 when something failed, 2 when an option is wrong.
)";

struct Options {
  bool help = false, version = false, checkContent = false, classes = false;
  std::string screenshot;
  int frames = 60;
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
    } else if (name == "--screenshot") {
      options.screenshot = Value();
      if (options.screenshot.empty()) Refuse("--screenshot needs a file name");
    } else if (name == "--frames") {
      const std::string text = Value();
      char* end = nullptr;
      const long frames = std::strtol(text.c_str(), &end, 10);
      if (text.empty() || *end || frames < 1 || frames > 1'000'000) Refuse("--frames needs a number from 1 to 1000000");
      options.frames = static_cast<int>(frames);
    } else {
      Refuse("unknown option " + name);
    }
  }
  return options;
}

}  // namespace

int main(int argc, char** argv) {
  const Options options = Read(argc, argv);
  if (options.help) {
    fmt::print("{}", kHelp);
    return 0;
  }
  if (options.version) {
    fmt::print("Gearlock {}\n", GEARLOCK_VERSION);
    return 0;
  }
  return 0;
}
