#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <map>

#include "engine/object/Describe.h"
#include "engine/online/Application.h"
#include "engine/render/Light.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/RenderSystem.h"
#include "engine/render/ScreenEffects.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/VirtualCamera.h"
#include "engine/render/Window.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "tests/support/PlainDrawing.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

Ref<Sprite> MakeSprite(const std::string& color) { return Sprite::Of(PlainDrawingFile(color, 100, 100), color); }

/// Counts the notices of the particle system beside it.
class Listener : public Component, public IParticleListener {
  ENGINE_CLASS(Listener, Component)

 public:
  void OnParticlesStopped() override {
    ++stops;
    if (next) next->Play();
  }
  int stops = 0;
  Ref<ParticleSystem> next;
};
DESCRIBE(Listener) { FIELDS(next); }

class BrokenEffect : public ScreenEffect {
  ENGINE_CLASS(BrokenEffect, ScreenEffect)

  void Paint(Painter&, const Rect&) override { throw std::runtime_error("out of paint"); }
};
DESCRIBE(BrokenEffect) {}

}  // namespace

TEST(Picture, SpriteStandsWhereTheCameraSeesIt) {
  std::unique_ptr<Window> window = Window::Open({.width = 400, .height = 200, .isHidden = true});
  TestGame game;
  game.Load(
      R"([ { "name": "Camera", "position": [0, 0, -10], "components": { "Camera": { "orthographicSize": 2, "background": "#000000" } } },
      { "name": "Back", "position": [2, 1, 3], "components": { "SpriteRenderer": {} } },
      { "name": "Front", "position": [2.5, 1, 0], "components": { "SpriteRenderer": {} } },
      { "name": "Wall", "position": [-2, 0, 0], "components": { "MeshRenderer": { "shape": "Box" } } } ])");
  game.Get<SpriteRenderer>("Back").SetSprite(MakeSprite("red"));
  game.Get<SpriteRenderer>("Front").SetSprite(MakeSprite("blue"));
  RenderSystem& system = RenderSystem::Current();
  system.SetWindow(window.get());
  game.Step();
  const Picture picture = system.TakePicture();
  // 50 pixels a unit, the middle at (200, 100) from the upper left.
  EXPECT_EQ(picture.At(280, 50), Color32(255, 0, 0));
  EXPECT_EQ(picture.At(310, 50), Color32(0, 0, 255));
  EXPECT_EQ(picture.At(345, 50), Color32(0, 0, 255));
  EXPECT_EQ(picture.At(355, 50), Color32(0, 0, 0));
  EXPECT_EQ(picture.At(280, 80), Color32(0, 0, 0));
  EXPECT_GT(picture.At(100, 100).g, 60);
  EXPECT_EQ(system.DrawCount(), 2);  // the wall, and all sprites together

  const Ref<Camera> camera = Camera::Main();
  EXPECT_EQ(camera->WorldToScreenPoint({2, 1, 0}), Vector3(300, 150, 10));
  EXPECT_EQ(camera->ScreenToWorldPoint({300, 150, 10}), Vector3(2, 1, 0));
  system.SetWindow(nullptr);
}

TEST(Picture, TheFloorCutsNoSpriteHoweverItIsTurned) {
  std::unique_ptr<Window> window = Window::Open({.width = 200, .height = 200, .isHidden = true});
  TestGame game;
  game.Load(
      R"([ { "name": "Camera", "position": [0, 10, -10], "rotation": [45, 0, 0], "components": { "Camera": { "orthographicSize": 1 } } },
      { "name": "Floor", "components": { "MeshRenderer": { "shape": "Plane" } } },
      { "name": "Scrap", "components": { "SpriteRenderer": {} } } ])");
  game.Get<SpriteRenderer>("Scrap").SetSprite(MakeSprite("red"));
  RenderSystem& system = RenderSystem::Current();
  system.SetWindow(window.get());
  for (const float turn : {0, 45, 90, 180}) {
    game.Get<SceneObject>("Scrap").SetEulerAngles({45, 0, turn});
    EXPECT_EQ(system.TakePicture().At(100, 145), Color32(255, 0, 0)) << turn;
  }
  system.SetWindow(nullptr);
}

TEST(Camera, PointsOnTheScreenAndInTheWorldAgree) {
  TestGame game;
  Application::Current().SetResolution(1600, 900, false);
  game.Load(
      R"([ { "name": "Tilted", "position": [3, 12, -9], "rotation": [50, 0, 0], "components": { "Camera": { "orthographicSize": 7 } } },
      { "name": "Deep", "position": [3, 12, -9], "rotation": [50, 20, 0], "components": { "Camera": { "isOrthographic": false } } } ])");
  for (const char* name : {"Tilted", "Deep"}) {
    Camera& camera = game.Get<Camera>(name);
    const Vector3 place(4, 0, 2), seen = camera.WorldToScreenPoint(place);
    EXPECT_LT(Distance(camera.ScreenToWorldPoint(seen), place), 0.001f) << name;
    const Ray ray = camera.ScreenPointToRay(seen);
    EXPECT_LT(Distance(ray.At(-ray.origin.y / ray.direction.y), place), 0.01f) << name;
  }
}

TEST(VirtualCamera, TheOneSwitchedOnLastIsBlendedIn) {
  TestGame game;
  game.Load(R"([ { "name": "Main", "components": { "Camera": {}, "CameraBrain": { "defaultBlendTime": 1 } } },
      { "name": "Hero", "position": [5, 0, 0] },
      { "name": "Follow", "rotation": [45, 0, 0], "components": {
          "VirtualCamera": { "follow": "/Hero", "orthographicSize": 6 }, "CameraFollow": { "followOffset": [0, 10, -10], "damping": [1, 1, 1] } } },
      { "name": "Locked", "active": false, "position": [-20, 3, 0], "components": { "VirtualCamera": { "orthographicSize": 2 } } } ])");
  SceneObject& main = game.Get<SceneObject>("Main");
  game.Step(2);
  EXPECT_EQ(main.Position(), Vector3(5, 10, -10));
  EXPECT_EQ(game.Get<Camera>("Main").orthographicSize, 6);

  game.Get<SceneObject>("Hero").SetPosition({15, 0, 0});
  game.StepSeconds(0.25f);
  EXPECT_GT(main.Position().x, 10);
  EXPECT_LT(main.Position().x, 14);
  game.StepSeconds(2);
  EXPECT_NEAR(main.Position().x, 15, 0.01f);

  game.Get<SceneObject>("Locked").SetActive(true);
  game.StepSeconds(0.5f);
  EXPECT_NEAR(game.Get<Camera>("Main").orthographicSize, 4, 0.2f);
  game.StepSeconds(0.6f);
  EXPECT_EQ(main.Position(), Vector3(-20, 3, 0));
  game.Get<CameraBrain>("Main").defaultBlendTime = 0;
  game.Get<SceneObject>("Locked").SetActive(false);
  game.Step();
  EXPECT_NEAR(main.Position().x, 15, 0.01f);
}

TEST(Particles, TellWhenTheLastIsGoneWithoutAWindow) {
  TestGame game;
  game.Load(R"([ { "name": "Puff", "components": { "Listener": {}, "ParticleSystem": {
      "duration": 0.5, "rate": 20, "startLifetime": [1, 1], "bursts": [ { "time": 0, "count": 5 } ] } } } ])");
  ParticleSystem& puff = game.Get<ParticleSystem>("Puff");
  Listener& listener = game.Get<Listener>("Puff");
  game.StepSeconds(0.4f);
  EXPECT_GE(puff.ParticleCount(), 12);
  game.StepSeconds(0.8f);
  EXPECT_TRUE(puff.IsPlaying());
  EXPECT_EQ(listener.stops, 0);
  game.StepSeconds(0.5f);
  EXPECT_FALSE(puff.IsPlaying());
  EXPECT_EQ(listener.stops, 1);

  puff.isLooping = true;
  puff.Play();
  game.StepSeconds(3);
  EXPECT_GT(puff.ParticleCount(), 15);
  puff.Stop();
  game.StepSeconds(1.1f);
  EXPECT_EQ(listener.stops, 2);
  puff.Emit(3);
  EXPECT_EQ(puff.ParticleCount(), 3);
  game.StepSeconds(1.1f);
  EXPECT_EQ(listener.stops, 3);

  puff.playsWhenEnabled = false;
  puff.Emit(3);
  for (const bool isOn : {false, true}) puff.SetActive(isOn);
  EXPECT_EQ(puff.ParticleCount(), 0) << "an effect from a pool would begin with its last smoke";
}

TEST(Materials, OwnCopiesLeaveSharedOnesAlone) {
  TestGame game;
  game->Assets().AddData(
      "", R"({ "Paint": { "class": "Material", "colors": { "_Color": "#ff0000" }, "floats": { "_Odd": 2.5 } } })");
  game.Load(R"([ { "name": "A", "components": { "MeshRenderer": { "shape": "Box", "materials": ["Paint"] } } },
      { "name": "B", "components": { "MeshRenderer": { "shape": "Box", "materials": ["Paint"] } } } ])");
  MeshRenderer &a = game.Get<MeshRenderer>("A"), &b = game.Get<MeshRenderer>("B");
  a.OwnMaterial()->SetMainColor(Color::Blue());
  EXPECT_EQ(a.OwnMaterial()->GetMainColor(), Color::Blue());
  EXPECT_EQ(a.OwnMaterial()->GetFloat("_Odd"), 2.5f);
  EXPECT_EQ(b.SharedMaterial()->GetMainColor(), Color::Red());
  EXPECT_EQ(b.SharedMaterial(), AssetStore::Load<Material>("paint"));
}

TEST(Materials, OwnCopiesGoWhenNobodyIsLeftToShowThem) {
  TestGame game;
  game.Load(R"([ { "name": "Original", "components": { "SpriteRenderer": {} } },
      { "name": "Blinker", "components": { "SpriteRenderer": {} } },
      { "name": "Scrap", "components": { "SpriteRenderer": {} } } ])");
  game.Get<SpriteRenderer>("Original").OwnMaterial()->SetMainColor(Color::Red());
  const Ref<SceneObject> twin = Copy(Ref<SceneObject>(&game.Get<SceneObject>("Original")));
  Destroy(&game.Get<SceneObject>("Original"));
  const Ref<Material> putAside = game.Get<SpriteRenderer>("Blinker").OwnMaterial();
  game.Get<SpriteRenderer>("Blinker").SetSharedMaterial({});

  List<Ref<Material>> made;
  for (int i = 0; i < 2000; ++i) {
    const Ref<SceneObject> scrap = Copy(Ref<SceneObject>(&game.Get<SceneObject>("Scrap")));
    made.Add(scrap->Find<SpriteRenderer>()->OwnMaterial());
    Destroy(scrap);
    game.Step();
  }
  made.RemoveWhere([](const Ref<Material>& material) { return !material; });
  EXPECT_LT(made.Count(), 300);
  EXPECT_TRUE(putAside) << "its owner may put it on again";
  EXPECT_EQ(twin->Find<SpriteRenderer>()->SharedMaterial()->GetMainColor(), Color::Red());
}

TEST(Materials, AProjectorNeverWritesIntoASharedOne) {
  TestGame game;
  game.Load(R"([ { "name": "Ring", "components": { "Projector": {} } } ])");
  Projector& ring = game.Get<Projector>("Ring");
  const Ref<Material> shared = AssetStore::Create<Material>();
  ring.OwnMaterial();
  ring.SetSharedMaterial(shared);
  EXPECT_NE(ring.OwnMaterial(), shared);
}

TEST(Particles, AreNotCalledStoppedWhenAnotherNoticeHasStartedThemAnew) {
  TestGame game;
  game.Load(
      R"([ { "name": "A", "components": { "Listener": { "next": "/B" }, "ParticleSystem": { "duration": 0.1, "rate": 0 } } },
                 { "name": "B", "components": { "Listener": {}, "ParticleSystem": { "duration": 0.1, "rate": 0 } } } ])");
  game.StepSeconds(0.15f);
  EXPECT_EQ(game.Get<Listener>("A").stops, 1);
  EXPECT_EQ(game.Get<Listener>("B").stops, 0);
}

TEST(Particles, BurstsComeInEveryTurnOfALoop) {
  TestGame game;
  game.Load(R"([ { "name": "Puff", "components": { "ParticleSystem": { "duration": 0.51, "isLooping": true, "rate": 0,
      "startLifetime": [9, 9], "bursts": [ { "time": 0, "count": 10 }, { "time": 0.3, "count": 1 } ] } } } ])");
  game.StepSeconds(1.7f);
  EXPECT_EQ(game.Get<ParticleSystem>("Puff").ParticleCount(), 43);
}

TEST(VirtualCamera, ADestroyedOneGivesTheViewBackInTheSameFrame) {
  TestGame game;
  game.Load(R"([ { "name": "Main", "components": { "Camera": {}, "CameraBrain": { "defaultBlendTime": 0 } } },
      { "name": "Room", "position": [1, 0, 0], "components": { "VirtualCamera": {} } },
      { "name": "Close", "position": [2, 0, 0], "components": { "VirtualCamera": {} } } ])");
  game.Step();
  Destroy(&game.Get<SceneObject>("Close"));
  game.Step();
  EXPECT_EQ(game.Get<SceneObject>("Main").Position(), Vector3(1, 0, 0));
}

TEST(VirtualCamera, DampingArrivesFarFromTheOriginToo) {
  TestGame game;
  game.Load(R"([ { "name": "Hero" }, { "name": "Follow", "rotation": [45, 0, 0], "components": {
      "VirtualCamera": { "follow": "/Hero" }, "CameraFollow": { "followOffset": [0, 10, -10], "damping": [1, 0, 2] } } } ])");
  game.Step();
  game.Get<SceneObject>("Hero").SetPosition({300, 0, 500});
  game.StepSeconds(8);
  EXPECT_EQ(game.Get<SceneObject>("Follow").Position(), Vector3(300, 10, 490));
}

TEST(Picture, CanvasesInsideOthersShowWithThem) {
  std::unique_ptr<Window> window = Window::Open({.width = 200, .height = 200, .isHidden = true});
  TestGame game;
  RenderSystem& system = RenderSystem::Current();
  system.SetWindow(window.get());
  game.Load(R"([ { "name": "Camera", "position": [0, 0, -10], "components": { "Camera": { "background": "#000000" } } },
      { "name": "Sign", "components": { "Canvas": { "place": "World" } }, "children": [
        { "name": "Face", "components": { "Canvas": { "order": 1 }, "Image": { "color": "#ff0000" } } } ] },
      { "name": "Lower sign", "position": [0, 0, -1], "components": { "Canvas": { "place": "World" }, "Image": { "color": "#00ff00" } } },
      { "name": "Menu", "components": { "Canvas": {} }, "children": [
        { "name": "Pop-up", "components": { "Canvas": { "order": 1 }, "Rectangle": { "anchors": "stretch" }, "Image": { "color": "#0000ff" } } } ] } ])");
  game.Step();
  EXPECT_EQ(system.TakePicture().At(100, 100), Color32(0, 0, 255));
  game.Get<Canvas>("Menu").SetEnabled(false);
  EXPECT_EQ(system.TakePicture().At(100, 100), Color32(255, 0, 0));
  system.SetWindow(nullptr);
}

TEST(Window, OneThatNobodyCouldSeeIsRefused) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");  // a fresh process, in which SDL has not looked for a display yet
  std::map<const char*, std::string> environment;  // SDL 3 reads it as soon as that process starts
  for (const char* name : {"DISPLAY", "WAYLAND_DISPLAY", "XDG_RUNTIME_DIR", "SDL_VIDEODRIVER", "SDL_VIDEO_DRIVER"}) {
    if (const char* value = std::getenv(name)) environment[name] = value;
    unsetenv(name);
  }
  const auto openWithoutDisplay = [] {
    try {
      Window::Open({});
    } catch (const NoDisplay&) {
      _exit(0);
    }
    _exit(1);
  };
  EXPECT_EXIT(openWithoutDisplay(), testing::ExitedWithCode(0), "");
  for (const auto& [name, value] : environment) setenv(name, value.c_str(), true);
}

TEST(Window, OneThatTheScreenCannotHoldIsSmaller) {
  const std::unique_ptr<Window> screen = Window::Open({.isHidden = true});  // from now on all are in memory
  const Vector2Int size = Window::Open({.width = 8000, .height = 4000})->Size();
  EXPECT_LT(size.x, 8000);
  EXPECT_LT(size.y, 4000);
}

namespace {

/// A black picture of 200 by 200 pixels, 4 units high.
class DrawnScene : public testing::Test {
 protected:
  void Load(const std::string& cameraPose, const std::string& objects) {
    game.Load(fmt::format(
        R"([ {{ "name": "Camera", {}, "components": {{ "Camera": {{ "orthographicSize": 2, "background": "#000000" }} }} }}, {} ])",
        cameraPose, objects));
    RenderSystem::Current().SetWindow(window.get());
    game.Step();
  }
  Picture Take() { return RenderSystem::Current().TakePicture(); }

  static constexpr const char* kFromTheFront = R"("position": [0, 0, -10])";
  std::unique_ptr<Window> window = Window::Open({.width = 200, .height = 200, .isHidden = true});
  TestGame game;
};

}  // namespace

TEST_F(DrawnScene, AChosenResolutionDoesntCutIt) {
  Load(kFromTheFront, R"({ "name": "Sheet", "components": { "Canvas": {}, "Image": { "color": "#ff0000" } } })");
  Application::Current().SetResolution(300, 300, false);
  game.Step();
  const Picture picture = Take();
  for (const int corner : {1, picture.width - 2}) EXPECT_EQ(picture.At(corner, corner).r, 255) << corner;
}

TEST_F(DrawnScene, AllPicturesOfAnObjectShow) {
  Load(kFromTheFront, R"({ "name": "Sheet", "components": { "Canvas": {} } })");
  for (const Color& color : {Color::Red(), Color::Red(), Color::Red(), Color::Red(), Color::Blue()})
    game.Get<SceneObject>("Sheet").Add<Image>()->SetColor(color);
  EXPECT_EQ(Take().At(100, 100), Color32(0, 0, 255));
}

TEST_F(DrawnScene, ARoundShadowCostsTwoTrianglesAlsoOnABodyThatRisesAboveIt) {
  for (const char* tilt : {"0", "20"}) {
    Load(
        R"("position": [0, 10, 0], "rotation": [90, 0, 0])",
        fmt::format(
            R"({{ "name": "Floor", "rotation": [0, 0, {}], "components": {{ "MeshRenderer": {{ "shape": "Plane" }} }} }},
                        {{ "name": "Blob", "active": false, "position": [0, 0.3, 0], "components": {{ "Projector": {{}} }} }})",
            tilt));
    const Picture without = Take();
    const int triangles = RenderSystem::Current().TriangleCount();
    game.Get<SceneObject>("Blob").SetActive(true);
    const Picture with = Take();
    EXPECT_LT(with.At(100, 100).r, without.At(100, 100).r - 20) << tilt;
    EXPECT_EQ(with.At(100, 140), without.At(100, 140));
    EXPECT_EQ(RenderSystem::Current().TriangleCount(), triangles + 2);
    game->Scenes().UnloadAll();
  }
}

TEST_F(DrawnScene, AShadowCostsOnlyWhenItsBodyMovesAndGoesWithIt) {
  Load(R"("position": [0, 10, 0], "rotation": [90, 0, 0])",
       R"({ "name": "Sun", "rotation": [45, 90, 0], "components": { "Light": {} } },
          { "components": { "MeshRenderer": { "shape": "Plane" } } },
          { "name": "Box", "position": [-1, 0.7, 1], "scale": 0.5, "components": { "MeshRenderer": { "shape": "Box" } } })");
  SceneObject& box = game.Get<SceneObject>("Box");
  RenderSystem::Current().DrawEachFrame(false);
  const auto isDark = [](const Picture& picture, int x, int y) {
    return picture.At(x, y).r < picture.At(10, 190).r - 20;
  };
  Take();
  EXPECT_TRUE(isDark(Take(), 85, 50));
  const int drawsAtRest = RenderSystem::Current().DrawCount();

  box.SetPosition({-1, 0.7f, -1});
  game.Step(3);
  const Picture moved = Take();
  EXPECT_GT(RenderSystem::Current().DrawCount(), drawsAtRest);
  EXPECT_TRUE(isDark(moved, 85, 150));
  EXPECT_FALSE(isDark(moved, 85, 50));
  box.SetActive(false);
  EXPECT_FALSE(isDark(Take(), 85, 150));
}

TEST_F(DrawnScene, AMoodTintsAllThatItsCameraSeesAndDrawsNothingMore) {
  Load(kFromTheFront, R"({ "name": "Square", "scale": 3, "components": { "SpriteRenderer": {} } })");
  game.Get<SpriteRenderer>("Square").SetSprite(MakeSprite("red"));
  Take();
  const int triangles = RenderSystem::Current().TriangleCount();
  const Ref<PostProfile> mood = AssetStore::Create<PostProfile>();
  mood->tint = Color::Blue().WithAlpha(0.2f);
  game.Get<SceneObject>("Camera").Add<PostProcessing>()->SetProfile(mood);
  EXPECT_EQ(Take().At(100, 100), Color32(204, 0, 51));
  EXPECT_EQ(RenderSystem::Current().TriangleCount(), triangles);
}

TEST_F(DrawnScene, WhatIsOutOfSightIsNotDrawn) {
  Load(kFromTheFront, R"({ "name": "Near", "position": [2.4, 0, 0], "components": { "SpriteRenderer": {} } },
      { "name": "Far", "position": [30, 0, 0], "components": { "SpriteRenderer": {} } },
      { "components": { "LineRenderer": { "points": [[0, 30, 0], [1, 30, 0]] } } })");
  for (const char* name : {"Near", "Far"}) game.Get<SpriteRenderer>(name).SetSprite(MakeSprite("red"));
  EXPECT_EQ(Take().At(198, 100), Color32(255, 0, 0));
  EXPECT_EQ(RenderSystem::Current().TriangleCount(), 2);
}

TEST_F(DrawnScene, NoPictureIsLostWhenAFrameHasMoreThanThePagesHold) {
  constexpr int count = 8;  // a page each
  std::string objects;
  for (int i = 0; i < count; ++i)
    objects += fmt::format(
        R"({}{{ "name": "{}", "position": [{}, 0, {}], "scale": 30, "components": {{ "SpriteRenderer": {{}} }} }})",
        i ? "," : "", i, 13 + i * 0.5, -i);
  Load(kFromTheFront, objects);
  for (int i = 0; i < count; ++i)
    game.Get<SpriteRenderer>(std::to_string(i)).SetSprite(MakeSprite(i % 2 ? "red" : "blue"));
  const Picture picture = Take();
  for (int i = 0; i < count; ++i)
    EXPECT_EQ(picture.At(12 + i * 25, 100), i % 2 ? Color32(255, 0, 0) : Color32(0, 0, 255)) << i;
  EXPECT_LE(RenderSystem::Current().TextureBytes(), size_t{128} << 20);
}

TEST_F(DrawnScene, PicturesThatAreNoLongerSeenGiveTheirRoomToNewOnes) {
  Load(kFromTheFront,
       R"({ "name": "Large", "position": [15, 0, 0], "scale": 30, "components": { "SpriteRenderer": {} } },
      { "name": "Small", "position": [-1.5, 0, 0], "components": { "SpriteRenderer": {} } })");
  game.Get<SpriteRenderer>("Small").SetSprite(MakeSprite("blue"));
  for (int i = 0; i < 7; ++i) {  // a page each
    game.Get<SpriteRenderer>("Large").SetSprite(MakeSprite("red"));
    const Picture picture = Take();
    EXPECT_EQ(picture.At(150, 100), Color32(255, 0, 0)) << i;
    EXPECT_EQ(picture.At(25, 100), Color32(0, 0, 255)) << i;
    game.Get<SpriteRenderer>("Large").SetSprite({});
    for (int frame = 0; frame < 20; ++frame) Take();
  }
  for (const LogEntry& entry : game->Log().Entries()) EXPECT_EQ(entry.level, LogLevel::Info) << entry.text;
}

TEST_F(DrawnScene, WhatWasSeenBeforeAPauseInDrawingGivesItsRoomToNewPicturesToo) {
  constexpr int count = 8;  // a page each
  std::string objects;
  for (int i = 0; i < count; ++i)
    objects += fmt::format(
        R"({}{{ "name": "{}", "position": [15, 0, {}], "scale": {}, "components": {{ "SpriteRenderer": {{}} }} }})",
        i ? "," : "", i, -i, 30 + i * 0.01f);
  Load(kFromTheFront, objects);
  for (int i = 0; i < count / 2; ++i) game.Get<SpriteRenderer>(std::to_string(i)).SetSprite(MakeSprite("red"));
  Take();
  RenderSystem::Current().DrawEachFrame(false);
  for (int i = 0; i < count; ++i)
    game.Get<SpriteRenderer>(std::to_string(i)).SetSprite(i < count / 2 ? Ref<Sprite>() : MakeSprite("blue"));
  game.Step(5);
  Take();
  for (const LogEntry& entry : game->Log().Entries()) EXPECT_EQ(entry.level, LogLevel::Info) << entry.text;
}

TEST_F(DrawnScene, InPlayACrowdOfNewPicturesComesOverSeveralFramesAndEndsSharp) {
  constexpr int count = 200;
  std::string objects =
      R"({ "name": "0", "position": [15, 0, 1], "scale": 30, "components": { "SpriteRenderer": {} } })";
  for (int i = 1; i < count; ++i)
    objects += fmt::format(
        R"(, {{ "name": "{}", "position": [-2, 0, 0], "scale": 3, "components": {{ "SpriteRenderer": {{}} }} }})", i);
  Load(kFromTheFront, objects);
  game.Step(20);  // the first frames of a scene have more time
  for (int i = 0; i < count; ++i) game.Get<SpriteRenderer>(std::to_string(i)).SetSprite(MakeSprite("red"));
  game.Step();
  EXPECT_LT(RenderSystem::Current().TriangleCount(), 2 * count);

  const auto isThere = [&] {
    const Picture picture = window->Capture();
    return RenderSystem::Current().TriangleCount() == 2 * count && picture.At(101, 100) == Color32(255, 0, 0) &&
           picture.At(98, 100) == Color32(0, 0, 0);
  };
  for (int frame = 0; frame < 5000 && !isThere(); ++frame) game.Step();
  EXPECT_TRUE(isThere());
}

TEST_F(DrawnScene, ACanvasThatWasDestroyedInThisFrameIsLeftOut) {
  Load(kFromTheFront, R"({ "name": "Screen", "components": { "Canvas": {}, "Image": { "color": "#ff0000" } } })");
  EXPECT_EQ(Take().At(100, 100), Color32(255, 0, 0));
  Destroy(&game.Get<SceneObject>("Screen"));
  EXPECT_EQ(Take().At(100, 100), Color32(0, 0, 0));
}

TEST_F(DrawnScene, AnErrorInAnEffectLeavesTheScreensToBeSeen) {
  Load(kFromTheFront, R"({ "name": "Screen", "components": { "Canvas": {}, "Image": { "color": "#ff0000" } } })");
  game.Get<SceneObject>("Camera").Add<BrokenEffect>();
  game.ExpectError("out of paint");
  EXPECT_EQ(Take().At(100, 100), Color32(255, 0, 0));
}

TEST_F(DrawnScene, ALaterCamerasPartCoversEarlierOnesHoweverNearTheyAre) {
  constexpr int last = 6;  // sees a red square, and all before it see walls that are nearer
  std::string objects;
  for (int i = 0; i <= last; ++i)
    objects += fmt::format(
        R"(, {{ "position": [{0}, 0, -10], "components": {{ "Camera": {{ "depth": {1}, "orthographicSize": 2,
                "viewport": [0.25, 0.25, 0.5, 0.5], "background": "#000000", "clearsPicture": {2} }} }} }},
             {{ "name": "Part {1}", "position": [{0}, 0, {1}], "components": {{ "{3}": {{}} }} }})",
        50 + i * 50, i + 1, i == 0, i == last ? "SpriteRenderer" : "MeshRenderer");
  Load(kFromTheFront,
       R"({ "position": [0, 0, -5], "scale": 3, "components": { "MeshRenderer": { "shape": "Box" } } })" + objects);
  for (int i = 0; i < last; ++i) game.Get<MeshRenderer>(fmt::format("Part {}", i + 1)).SetMesh(Mesh::Shape("Box"));
  game.Get<SpriteRenderer>(fmt::format("Part {}", last + 1)).SetSprite(MakeSprite("red"));
  const Picture picture = Take();
  EXPECT_GT(picture.At(40, 100).g, 60);             // the wall around the parts
  EXPECT_EQ(picture.At(55, 55), Color32(0, 0, 0));  // which they cover
  EXPECT_EQ(picture.At(100, 100), Color32(255, 0, 0));
}

TEST_F(DrawnScene, WhatABodyHidesItselfIsNotDrawnAndNotMissedFromAnySide) {
  Load(R"("position": [0, 10, -10], "rotation": [45, 0, 0])",
       R"({ "name": "Sun", "rotation": [45, 90, 0], "components": { "Light": {} } },
          { "name": "Pearls", "components": { "MeshRenderer": {} } })");
  MeshData pearls;  // in a row, the largest at one end
  pearls.parts.resize(1);
  const MeshData pearl = MeshData::Shape("Sphere");
  for (const float size : {2.0f, 1.8f, 1.5f}) {
    for (const int corner : pearl.parts[0]) pearls.parts[0].push_back(int(pearls.vertices.size()) + corner);
    for (const Vector3& vertex : pearl.vertices) pearls.vertices.push_back(vertex * size + Vector3(0, 0, 5 - 3 * size));
    pearls.normals.insert(pearls.normals.end(), pearl.normals.begin(), pearl.normals.end());
  }
  const Ref<Mesh> mesh = AssetStore::Create<Mesh>();
  mesh->SetData(pearls);
  auto& body = game.Get<MeshRenderer>("Pearls");
  body.SetMesh(mesh);
  int least = 1'000'000;
  for (const Vector3& turn : {Vector3(40, 5, 0), Vector3(0, 0, 0), Vector3(30, 180, 0), Vector3(20, 70, 30)})
    for (const Vector3& size : {Vector3::One(), Vector3(-1, 0.5f, 1)}) {
      body.GetObject().SetLocalRotation(Quaternion::Euler(turn));
      body.GetObject().SetLocalScale(size);
      const Picture whole = Take();
      const int triangles = RenderSystem::Current().TriangleCount();
      EXPECT_EQ(Take().bytes, whole.bytes) << turn.y;
      EXPECT_LT(RenderSystem::Current().TriangleCount(), triangles * 0.6f);
      least = std::min(least, RenderSystem::Current().TriangleCount());
    }
  EXPECT_LT(least, int(pearl.parts[0].size()) / 3);  // of all three
}

TEST(Meshes, WhatNobodyCanSeeIsNotDrawn) {
  const struct {
    const char* fields;
    size_t triangles;
  } cases[] = {
      {R"("pieces": [ {}, { "size": [0.5, 0.9, 0.5] } ])", 12},
      {R"("pieces": [ {}, { "size": [0.5, 1.1, 0.5] } ])", 24},                 // sticks out
      {R"("pieces": [ {}, { "size": [0.5, 0.9, 0.5], "material": 1 } ])", 24},  // the other may be glass
      {R"("pieces": [ {}, { "shape": "Quad", "position": [0, 0, -0.6], "size": [9, 9, 1] } ])", 14},  // holds nothing
      {R"("outline": 0.1, "pieces": [ { "position": [0, 0.5, 0] } ])", 22},  // the floor hides the underside
      {R"("outline": 0.1, "pieces": [ { "position": [0, 0.6, 0] } ])", 24},
  };
  const std::string folder = fmt::format("{}meshes-{}", testing::TempDir(), getpid());
  std::filesystem::create_directories(folder + "/data");
  std::ofstream file(folder + "/data/Meshes.json");
  for (size_t i = 0; i < std::size(cases); ++i)
    file << fmt::format(R"({} "M{}": {{ "class": "Mesh", {} }})", i == 0 ? "{" : ",", i, cases[i].fields);
  file << "}";
  file.close();
  const TestGame game({.contentFolder = folder});
  for (size_t i = 0; i < std::size(cases); ++i) {
    size_t corners = 0;
    for (const auto& part : AssetStore::Load<Mesh>(fmt::format("M{}", i))->Data().parts) corners += part.size();
    EXPECT_EQ(corners / 3, cases[i].triangles) << cases[i].fields;
  }
  std::filesystem::remove_all(folder);
}
