// Where builds for consoles put their services. On the devices that the game runs on these do nothing.
#include "game/core/Core.h"

namespace gearlock {

class GetScreenShot : public Component {
  ENGINE_CLASS(GetScreenShot, Component)

 public:
  void DoScreenShot() {
    screenShotBytes.clear();
    doScreenshot = true;
  }
  bool IsWaiting() const { return doScreenshot; }

 private:
  bool doScreenshot = false;
  std::vector<uint8_t> screenShotBytes;
};
DESCRIBE(GetScreenShot) { OPERATIONS(DoScreenShot); }

class PS4Manager : public Component {
  ENGINE_CLASS(PS4Manager, Component)

 public:
  static Ref<PS4Manager> Singleton() {
    if (!singleton) singleton = SceneManager::FindFirst<PS4Manager>();
    return *singleton;
  }

 private:
  static inline GameLocal<Ref<PS4Manager>> singleton;
};
DESCRIBE(PS4Manager) {}

class TrophyManager : public Component {
  ENGINE_CLASS(TrophyManager, Component)

 public:
  Ref<PS4Manager> ps4Manager;
};
DESCRIBE(TrophyManager) { FIELDS(ps4Manager); }

}  // namespace gearlock
