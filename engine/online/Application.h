#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "engine/math/Vector.h"
#include "engine/scene/System.h"

namespace engine {

enum class Platform { Linux, Windows, MacOS, Android, IOS, Other };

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

  Vector2Int display;  // pixels of the whole display that the window is on
  int ScreenWidth() const;
  int ScreenHeight() const;
  float ScreenDensity() const;  // dots per inch
  bool IsFullScreen() const;
  /// Of the game in full screen, else of the display.
  Vector2Int CurrentResolution() const;
  void SetResolution(int width, int height, bool isFullScreen);
  void SetFullScreen(bool isFullScreen);

  /// False keeps the display awake while nobody touches a control. Gamepads keep it awake in any case.
  void SetScreenMaySleep(bool maySleep) { _screenMaySleep = maySleep; }
  bool ScreenMaySleep() const { return _screenMaySleep; }

  bool HasFocus() const { return _hasFocus; }
  bool IsPaused() const { return _isPaused; }

  /// Both reach every component's notice.
  void ReportFocus(bool hasFocus);
  void ReportPause(bool isPaused);

 private:
  void OnGameStarted() override;
  void EndFrame() override;

  bool _screenMaySleep = true;
  bool _hasFocus = true, _isPaused = false;
  std::shared_ptr<void> _events;  // what the window reports
};

/// The user's own folder for this game's data, below XDG_DATA_HOME. Not made yet.
std::string UserDataFolder();

/// The English name of a language from its code: "ja" gives "Japanese". "Unknown" for one that has no name here.
std::string LanguageName(std::string_view code);

}  // namespace engine
