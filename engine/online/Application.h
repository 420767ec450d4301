#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "engine/scene/System.h"

namespace engine {

enum class Platform { Linux, Windows, MacOS, Android, IOS, Other };

struct Resolution {
  int width = 0, height = 0;
  bool operator==(const Resolution&) const = default;
};

/// What the program, its device and its screen are. Tests may write every field.
class Application : public System {
  ENGINE_SYSTEM(Application)

 public:
  Application();
  static Application& Current();

  std::string version, productName, identifier;
  bool isDebugBuild;

  std::string deviceId;  // the same on each start, says nothing about its owner
  std::string deviceModel, deviceName;
  std::string systemDescription;
  Platform platform;
  std::string systemLanguage;  // by its English name: "English", "Japanese"
  std::string locale;          // "en-US"

  /// Where the game may keep files: the user's own data folder.
  std::string persistentFolder;

  // The screen. Without a window a resolution takes effect at once.
  int ScreenWidth() const { return _size.width; }
  int ScreenHeight() const { return _size.height; }
  bool IsFullScreen() const { return _isFullScreen; }
  float ScreenDensity() const { return _density; }  // dots per inch
  /// Of the display while the game has a window on it, else of the game.
  Resolution CurrentResolution() const { return _isFullScreen ? _size : _display; }
  void SetResolution(int width, int height, bool isFullScreen);
  void SetFullScreen(bool isFullScreen) { SetResolution(_size.width, _size.height, isFullScreen); }

  /// False keeps the display awake while nobody touches a control.
  void SetScreenMaySleep(bool maySleep);
  bool ScreenMaySleep() const { return _screenMaySleep; }

  bool HasFocus() const { return _hasFocus; }
  bool IsPaused() const { return _isPaused; }

  // For whoever owns the window.
  struct Request {
    Resolution size;
    bool isFullScreen;
  };
  /// What code has asked of the window since the last call.
  std::optional<Request> TakeRequest() { return std::exchange(_request, std::nullopt); }
  void ReportScreen(Resolution size, bool isFullScreen, Resolution display, float density);
  /// Both reach every component's notice.
  void ReportFocus(bool hasFocus);
  void ReportPause(bool isPaused);

 private:
  Resolution _size{1280, 720}, _display{1920, 1080};
  bool _isFullScreen = false;
  float _density = 96;
  bool _screenMaySleep = true;
  bool _hasFocus = true, _isPaused = false;
  std::optional<Request> _request;
};

/// The user's own folder for this game's data, below XDG_DATA_HOME. Not made yet.
std::string UserDataFolder();

/// The English name of a language from its code: "ja" gives "Japanese". "Unknown" for one that has no name here.
std::string LanguageName(std::string_view code);

}  // namespace engine
