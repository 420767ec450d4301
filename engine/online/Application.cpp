#include "engine/online/Application.h"

#include <pwd.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>

#include "engine/data/Md5.h"
#include "engine/input/SdlEvents.h"
#include "engine/online/ProgramVersion.h"
#include "engine/render/RenderSystem.h"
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
  const std::string base = Environment("XDG_DATA_HOME");
  if (base.starts_with('/')) return base + "/gearlock";
  std::string home = Environment("HOME");
  const passwd* user = home.empty() ? getpwuid(getuid()) : nullptr;
  if (user) home = user->pw_dir;
  return home + "/.local/share/gearlock";
}

std::string LanguageName(std::string_view code) {
  struct Language {
    std::string_view code, name;
  };
  static constexpr Language Languages[] = {
      {"af", "Afrikaans"},  {"ar", "Arabic"},    {"be", "Belarusian"}, {"bg", "Bulgarian"}, {"ca", "Catalan"},
      {"cs", "Czech"},      {"da", "Danish"},    {"de", "German"},     {"el", "Greek"},     {"en", "English"},
      {"es", "Spanish"},    {"et", "Estonian"},  {"eu", "Basque"},     {"fi", "Finnish"},   {"fo", "Faroese"},
      {"fr", "French"},     {"he", "Hebrew"},    {"hi", "Hindi"},      {"hr", "Croatian"},  {"hu", "Hungarian"},
      {"id", "Indonesian"}, {"is", "Icelandic"}, {"it", "Italian"},    {"ja", "Japanese"},  {"ko", "Korean"},
      {"lt", "Lithuanian"}, {"lv", "Latvian"},   {"nb", "Norwegian"},  {"nl", "Dutch"},     {"nn", "Norwegian"},
      {"no", "Norwegian"},  {"pl", "Polish"},    {"pt", "Portuguese"}, {"ro", "Romanian"},  {"ru", "Russian"},
      {"sk", "Slovak"},     {"sl", "Slovenian"}, {"sr", "Serbian"},    {"sv", "Swedish"},   {"th", "Thai"},
      {"tr", "Turkish"},    {"uk", "Ukrainian"}, {"vi", "Vietnamese"}, {"zh", "Chinese"},
  };
  code = code.substr(0, code.find_first_of("-_."));
  for (const Language& language : Languages)
    if (language.code == code) return std::string(language.name);
  return "Unknown";
}

Application::Application()
    : version(ProgramVersion()),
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
      persistentFolder(UserDataFolder()),
      display(1920, 1080) {
}

Application& Application::Current() { return Game::Current().Get<Application>(); }

void Application::OnGameStarted() {
  if (!Game::Current().Settings().hasWindow) return;
  const auto readDisplay = [this](int index) {
    if (SDL_DisplayMode mode; SDL_GetDesktopDisplayMode(index, &mode) == 0) display = {mode.w, mode.h};
  };
  readDisplay(0);
  _events = std::make_shared<SdlEvents::Subscription>([this, readDisplay](const SDL_Event& event) {
    if (event.type == SDL_QUIT) Game::Current().Quit();
    if (event.type == SDL_APP_DIDENTERBACKGROUND) ReportPause(true);
    if (event.type == SDL_APP_WILLENTERFOREGROUND) ReportPause(false);
    if (event.type != SDL_WINDOWEVENT) return;
    switch (event.window.event) {
      case SDL_WINDOWEVENT_FOCUS_GAINED:
        return ReportFocus(true);
      case SDL_WINDOWEVENT_FOCUS_LOST:
        return ReportFocus(false);
      case SDL_WINDOWEVENT_MINIMIZED:
        return ReportPause(true);
      case SDL_WINDOWEVENT_MAXIMIZED:  // how a window that filled the desktop comes back
      case SDL_WINDOWEVENT_RESTORED:
        return ReportPause(false);
      case SDL_WINDOWEVENT_DISPLAY_CHANGED:
        return readDisplay(event.window.data1);
    }
  });
}

int Application::ScreenWidth() const { return RenderSystem::Current().ScreenSize().x; }
int Application::ScreenHeight() const { return RenderSystem::Current().ScreenSize().y; }
float Application::ScreenDensity() const { return RenderSystem::Current().DotsPerInch(); }
bool Application::IsFullScreen() const { return RenderSystem::Current().IsFullScreen(); }

Vector2Int Application::CurrentResolution() const {
  return IsFullScreen() ? RenderSystem::Current().ScreenSize() : display;
}

void Application::SetResolution(int width, int height, bool isFullScreen) {
  if (width > 0 && height > 0) RenderSystem::Current().SetResolution(width, height, isFullScreen);
}

void Application::SetFullScreen(bool isFullScreen) {
  const Vector2Int size = isFullScreen ? display : RenderSystem::Current().ScreenSize();
  SetResolution(size.x, size.y, isFullScreen);
}

/// The system doesn't notice gamepads: the display would go dark in the middle of play.
void Application::EndFrame() {
  if (!Game::Current().Settings().hasWindow) return;
  if (_screenMaySleep && SDL_NumJoysticks() == 0)
    SDL_EnableScreenSaver();
  else
    SDL_DisableScreenSaver();
}

void Application::ReportFocus(bool hasFocus) {
  if (std::exchange(_hasFocus, hasFocus) != hasFocus) SceneManager::Current().ApplicationFocus(hasFocus);
}

void Application::ReportPause(bool isPaused) {
  if (std::exchange(_isPaused, isPaused) != isPaused) SceneManager::Current().ApplicationPause(isPaused);
}

}  // namespace engine
