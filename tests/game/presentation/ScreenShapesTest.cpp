/*
 * Checks what reaches the screen at various sizes: letterboxed camera rectangles, layouts chosen
 * by shape, canvases that look for a camera, effects drawn over the picture and an overlay for
 * spawned effects. Scenes are loaded from JSON text, stepped for a few frames and then read back
 * by object name. The steps matter, since the components do their work during frames and not while
 * the scene loads.
 */
#include "engine/online/Application.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderSystem.h"
#include "engine/render/Window.h"
#include "engine/ui/Canvas.h"
#include "game/core/Core.h"
#include "game/presentation/effects/VFXOverlay.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

struct ScreenShapes : testing::Test {
  // Three frames pass after the change, so the components have reacted before a test reads their
  // state.
  void Resize(int width, int height) {
    Application::Current().SetResolution(width, height, false);
    game.Step(3);
  }

  TestGame game{WithContent()};
};

// The bars keep a 16:9 picture: 800 pixels of width give 800 * 9 / 16 = 450 of height, and the
// remaining 350 split into 175 above and below.
TEST_F(ScreenShapes, ALetterboxKeepsItsCamerasWideOnASquareScreen) {
  game.Load(R"([ { "name": "Bars", "components": { "Letterbox": {}, "LetterBoxManagement": {} } },
    { "name": "Eye", "components": { "Camera": {}, "LetterBoxCameraComponent": {} } } ])");
  Resize(800, 800);
  EXPECT_NEAR(game.Get<Camera>("Eye").PixelRect().height, 450, 1);
  EXPECT_NEAR(game.Get<Camera>("Eye").PixelRect().y, 175, 1);
}

TEST_F(ScreenShapes, ALetterboxWithTwoRatiosFillsWhatLiesBetweenThem) {
  game.Load(R"([ { "name": "Eye", "components": { "Camera": {}, "Letterbox": {
    "ratio": 1.5, "widest": 2, "cameras": ["."] } } } ])");
  // At 600x900 the screen is narrower than 1.5, so the height becomes 600 / 1.5 = 400 with 250
  // left on either side. 1600x900 is about 1.78, between the two ratios, and is filled. 1600x400
  // is wider than 2, so the width becomes 400 * 2 = 800, starting at 400.
  const std::pair<Vector2Int, Rect> cases[] = {{{600, 900}, {0, 250, 600, 400}},
                                               {{1600, 900}, {0, 0, 1600, 900}},
                                               {{1600, 400}, {400, 0, 800, 400}}};
  for (const auto& [screen, picture] : cases) {
    Resize(screen.x, screen.y);
    const Rect seen = game.Get<Camera>("Eye").PixelRect();
    // The distances between centres and between sizes are added, so one number near zero proves
    // the whole rectangle.
    EXPECT_NEAR(Distance(seen.Center(), picture.Center()) + Distance(seen.Size(), picture.Size()), 0, 1) << screen.x;
  }
}

TEST_F(ScreenShapes, TheLayoutThatFitsIsTheOneShown) {
  game.Load(
      R"([ { "template": "Theme/Screen", "name": "Screen", "components": { "OrientationSwitcher": {} }, "children": [
    { "name": "Landscape" }, { "name": "Portrait" }, { "name": "LandscapeTablet" }, { "name": "PortraitTablet" } ] } ])");
  // Direction alone does not decide: 1280x720 and 1024x768 both lie on their side, but their
  // ratios of 1.78 and 1.33 call for different layouts.
  const std::tuple<int, int, std::string> cases[] = {
      {1280, 720, "Landscape"}, {720, 1280, "Portrait"}, {1024, 768, "LandscapeTablet"}, {768, 1024, "PortraitTablet"}};
  for (const auto& [width, height, layout] : cases) {
    Resize(width, height);
    for (const Ref<SceneObject>& child : game.Get<SceneObject>("Screen").Children())
      EXPECT_EQ(child->IsActiveSelf(), child->Name() == layout) << child->Name() << " for " << layout;
  }
}

// An assigner with a tag takes the camera that bears it. One without a tag passes over the plain
// tagged camera and stays empty until the camera with AspectUtility becomes active, so it has to
// go on looking after the first frames.
TEST_F(ScreenShapes, ACanvasWaitsForTheCameraOfTheScreens) {
  game.Load(R"([ { "template": "Theme/Screen", "name": "Waiting", "components": { "CanvasCameraAssigner": {} } },
    { "name": "Tagged", "tag": "Player", "components": { "Camera": {} } },
    { "template": "Theme/Screen", "name": "By tag", "components": { "CanvasCameraAssigner": { "_cameraTag": "Player" } } },
    { "name": "Eye", "active": false, "components": { "Camera": {}, "AspectUtility": {} } } ])");
  game.Step(3);
  EXPECT_EQ(game.Get<Canvas>("By tag").GetCamera().Get(), &game.Get<Camera>("Tagged"));
  EXPECT_FALSE(game.Get<Canvas>("Waiting").GetCamera());
  game.Get<SceneObject>("Eye").SetActive(true);
  game.Step(2);
  EXPECT_EQ(game.Get<Canvas>("Waiting").GetCamera().Get(), &game.Get<Camera>("Eye"));
}

// At a height of 0.2 the bars cover rows 0 to 19 and 80 to 99 of 100. Their blue is a full 255
// there, so they must be drawn after the half-transparent tint. Between them, red at 0.5 over
// black gives about 128.
TEST_F(ScreenShapes, TintAndBarsLieOverTheCamerasPicture) {
  const std::unique_ptr<Window> window = Window::Open({.width = 160, .height = 100, .isHidden = true});
  RenderSystem::Current().SetWindow(window.get());
  AssetStore::Current().AddData("Test", R"({ "Tint": { "class": "Material", "colors": { "_Color": [1, 0, 0, 0.5] } },
    "Bars": { "class": "Material", "colors": { "_Color": [0, 0, 1, 1] }, "floats": { "_Height": 0.2 } } })");
  game.Load(R"([ { "name": "Eye", "components": { "Camera": { "background": [0, 0, 0, 1] },
    "ShaderCamera": { "effectMat": "Test/Tint" }, "AnamorphihcBarOnCamera": { "_anamorphicMaterial": "Test/Bars" } } } ])");
  game.Step();
  const Picture picture = RenderSystem::Current().TakePicture();
  // The render system was given a bare pointer, so it has to let go of the window before the
  // unique_ptr destroys it at the end of the test, and after the picture is taken.
  RenderSystem::Current().SetWindow(nullptr);
  for (const int row : {5, 15, 85, 95}) EXPECT_EQ(picture.At(80, row).b, 255) << row;
  for (const int row : {25, 75}) EXPECT_NEAR(picture.At(80, row).r, 128, 2) << row;
}

// Both effects must share one parent, which shows that the second spawn reuses the overlay. The
// first position is projected back through the overlay's own camera to compare it with the
// viewport place asked for.
TEST_F(ScreenShapes, OneOverlayTakesEffectsAtTheirPlacesOnTheScreen) {
  game.Load(R"([ { "name": "Spark" } ])");
  const Ref<SceneObject> first = VFXOverlay::SpawnEffect(&game.Get<SceneObject>("Spark"), {0.25f, 0.75f});
  const Ref<SceneObject> second = VFXOverlay::SpawnEffect(&game.Get<SceneObject>("Spark"), {});
  ASSERT_EQ(first->Parent(), second->Parent());
  const Vector3 place = first->Parent()->FindBelow<Camera>()->WorldToViewportPoint(first->Position());
  EXPECT_LT(Distance(place.XY(), Vector2(0.25f, 0.75f)), 0.001f);
}

}  // namespace
}  // namespace gearlock
