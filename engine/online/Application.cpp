#include "engine/online/Application.h"

#include <SDL.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>

#include "engine/data/Md5.h"
#include "engine/scene/Game.h"
#include "engine/scene/Scenes.h"

namespace engine {

ENGINE_SYSTEM_NODE(Application, 0)

namespace {

std::string FirstLine(const char* file) {
  std::string line;
  std::ifstream stream(file);
  std::getline(stream, line);
  return line;
}

std::string Environment(const char* name) {
  const char* value = std::getenv(name);
  return value ? value : "";
}

std::string SystemDescription() {
  std::ifstream release("/etc/os-release");
  for (std::string line; std::getline(release, line);)
    if (line.starts_with("PRETTY_NAME=\"") && line.size() > 14) return line.substr(13, line.size() - 14);
  utsname system{};
  return uname(&system) == 0 ? fmt::format("{} {}", system.sysname, system.release) : "Unknown";
}

/// "en-US" from "en_US.UTF-8"; the first setting that says anything counts.
std::string SystemLocale() {
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    std::string locale = Environment(name);
    locale.resize(std::min(locale.find_first_of(".@"), locale.size()));
    if (locale.empty()) continue;
    if (locale == "C" || locale == "POSIX") break;
    std::replace(locale.begin(), locale.end(), '_', '-');
    return locale;
  }
  return "en-US";
}

Platform PlatformNow() {
  const std::string_view name = SDL_GetPlatform();
  if (name == "Linux") return Platform::Linux;
  if (name == "Windows") return Platform::Windows;
  if (name == "Mac OS X") return Platform::MacOS;
  if (name == "Android") return Platform::Android;
  if (name == "iOS") return Platform::IOS;
  return Platform::Other;
}

struct Device {
  Device() {
    char host[256] = "";
    gethostname(host, sizeof host - 1);
    name = host;
    model = FirstLine("/sys/devices/virtual/dmi/id/product_name");
    if (model.empty()) model = "Computer";
    std::string machine = FirstLine("/etc/machine-id");
    if (machine.empty()) machine = name;
    id = Md5Text("gearlock " + machine);
    system = SystemDescription();
    locale = SystemLocale();
  }
  std::string name, model, id, system, locale;
};

const Device& ThisDevice() {
  static const Device device;
  return device;
}

}  // namespace

std::string UserDataFolder() {
  std::string base = Environment("XDG_DATA_HOME");
  if (!base.starts_with('/')) base = Environment("HOME") + "/.local/share";
  return base + "/gearlock";
}

std::string LanguageName(std::string_view code) {
  struct Language {
    std::string_view code, name;
  };
  static constexpr Language Languages[] = {
      {"af", "Afrikaans"}, {"ar", "Arabic"},     {"be", "Belarusian"}, {"bg", "Bulgarian"}, {"ca", "Catalan"},
      {"cs", "Czech"},     {"da", "Danish"},     {"de", "German"},     {"el", "Greek"},     {"en", "English"},
      {"es", "Spanish"},   {"et", "Estonian"},   {"eu", "Basque"},     {"fi", "Finnish"},   {"fo", "Faroese"},
      {"fr", "French"},    {"he", "Hebrew"},     {"hi", "Hindi"},      {"hr", "Croatian"},  {"hu", "Hungarian"},
      {"id", "Indonesian"}, {"is", "Icelandic"}, {"it", "Italian"},    {"ja", "Japanese"},  {"ko", "Korean"},
      {"lt", "Lithuanian"}, {"lv", "Latvian"},   {"nb", "Norwegian"},  {"nl", "Dutch"},     {"nn", "Norwegian"},
      {"no", "Norwegian"}, {"pl", "Polish"},     {"pt", "Portuguese"}, {"ro", "Romanian"},  {"ru", "Russian"},
      {"sk", "Slovak"},    {"sl", "Slovenian"},  {"sr", "Serbian"},    {"sv", "Swedish"},   {"th", "Thai"},
      {"tr", "Turkish"},   {"uk", "Ukrainian"},  {"vi", "Vietnamese"}, {"zh", "Chinese"},
  };
  code = code.substr(0, code.find_first_of("-_."));
  for (const Language& language : Languages)
    if (language.code == code) return std::string(language.name);
  return "Unknown";
}

Application::Application()
    : version(GEARLOCK_VERSION),
      productName("Gearlock"),
      identifier("gearlock"),
#ifdef NDEBUG
      isDebugBuild(false),
#else
      isDebugBuild(true),
#endif
      deviceId(ThisDevice().id),
      deviceModel(ThisDevice().model),
      deviceName(ThisDevice().name),
      systemDescription(ThisDevice().system),
      platform(PlatformNow()),
      systemLanguage(LanguageName(ThisDevice().locale)),
      locale(ThisDevice().locale),
      persistentFolder(UserDataFolder()) {
}

Application& Application::Current() { return Game::Current().Get<Application>(); }

void Application::SetResolution(int width, int height, bool isFullScreen) {
  if (width < 1 || height < 1) return;
  if (Game::Current().Settings().hasWindow) {
    _request = {{width, height}, isFullScreen};
  } else {
    _size = {width, height};
    _isFullScreen = isFullScreen;
  }
}

void Application::SetScreenMaySleep(bool maySleep) {
  _screenMaySleep = maySleep;
  if (!Game::Current().Settings().hasWindow) return;
  if (maySleep)
    SDL_EnableScreenSaver();
  else
    SDL_DisableScreenSaver();
}

void Application::ReportScreen(Resolution size, bool isFullScreen, Resolution display, float density) {
  _size = size;
  _isFullScreen = isFullScreen;
  _display = display;
  _density = density;
}

void Application::ReportFocus(bool hasFocus) {
  if (std::exchange(_hasFocus, hasFocus) != hasFocus) SceneManager::Current().ApplicationFocus(hasFocus);
}

void Application::ReportPause(bool isPaused) {
  if (std::exchange(_isPaused, isPaused) != isPaused) SceneManager::Current().ApplicationPause(isPaused);
}

}  // namespace engine
