#include "engine/input/SdlEvents.h"
#include "engine/input/VirtualGamepad.h"
#include "engine/object/Describe.h"
#include "engine/online/Application.h"
#include "engine/online/Http.h"
#include "engine/render/Window.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

class FocusWatcher : public Component {
  ENGINE_CLASS(FocusWatcher, Component)

 public:
  std::string heard;

 private:
  void OnApplicationFocus(bool hasFocus) override { heard += hasFocus ? "focus " : "blur "; }
  void OnApplicationPause(bool isPaused) override { heard += isPaused ? "pause " : "resume "; }
};
DESCRIBE(FocusWatcher) {}

}  // namespace

TEST(Application, TellsComponentsOfFocusAndPause) {
  TestGame game;
  game.Load(R"([ { "name": "A", "components": { "FocusWatcher": {} } } ])");
  Application& application = Application::Current();
  application.ReportFocus(true);  // nothing new
  application.ReportFocus(false);
  application.ReportPause(true);
  application.ReportPause(false);
  application.ReportFocus(true);
  EXPECT_EQ(game.Get<FocusWatcher>("A").heard, "blur pause resume focus ");
}

TEST(Application, TheDisplayStaysAwakeInASessionAndForGamepads) {
  const std::unique_ptr<Window> window = Window::Open({.isHidden = true});
  TestGame game({.randomSeed = 1, .hasWindow = true});
  const auto maySleep = [&] {
    game.Step();
    return SDL_IsScreenSaverEnabled() == SDL_TRUE;
  };
  EXPECT_TRUE(maySleep());
  Application::Current().SetScreenMaySleep(false);
  EXPECT_FALSE(maySleep());
  Application::Current().SetScreenMaySleep(true);
  {
    VirtualGamepad gamepad;
    EXPECT_FALSE(maySleep());
  }
  EXPECT_TRUE(maySleep());
}

TEST(Application, NamesLanguages) {
  EXPECT_EQ(LanguageName("en"), "English");
  EXPECT_EQ(LanguageName("ja-JP"), "Japanese");
  EXPECT_EQ(LanguageName("xx"), "Unknown");
}

TEST(Application, RequestsEndAtTheStartOfAFrame) {
  TestGame game;
  game->Get<Http>().answers = [](const HttpMessage&) { return HttpAnswer{HttpResult::Success, 200, "{}", ""}; };
  const HttpRequest request = Http::Get("https://example.org/version.json");
  EXPECT_FALSE(request.IsDone());
  game.Step();
  EXPECT_EQ(request.Result(), HttpResult::Success);
  EXPECT_EQ(request.Body(), "{}");
}
