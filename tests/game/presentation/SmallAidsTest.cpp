#include "engine/audio/Audio.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SpriteFrames.h"
#include "engine/ui/Label.h"
#include "game/presentation/animation/BonePostureManager.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

struct SmallAids : testing::Test {
  TestGame game{WithContent()};
};

TEST_F(SmallAids, SnapshotsBlendByStrengthUnlessOneIsExclusive) {
  AssetStore::Current().AddData("Mix", R"({ "Low": { "class": "AudioMixerSnapshot", "volumes": { "Music": -20 } } })");
  game.Load(R"([ { "template": "Audio/Sound" },
    { "name": "Low", "active": false, "components": { "AudioSnapshotChangeTrigger": { "snapShotUsed": "Mix/Low", "blendStrength": 3 } } },
    { "name": "Plain", "active": false, "components": { "AudioSnapshotChangeTrigger": { "snapShotUsed": "Audio/Mixer/Default" } } },
    { "name": "Alone", "active": false, "components": { "AudioSnapshotChangeTrigger": { "snapShotUsed": "Audio/Mixer/Paused", "isExclusiveSnapshot": true } } } ])");
  game.Step();
  const float full = Audio::Current().HeardVolume("Music");
  const std::tuple<const char*, bool, float> steps[] = {{"Low", true, -20},  {"Plain", true, -15},
                                                        {"Alone", true, -4}, {"Alone", false, -15},
                                                        {"Low", false, 0},   {"Plain", false, 0}};
  for (const auto& [trigger, isOn, decibels] : steps) {
    game.Get<SceneObject>(trigger).SetActive(isOn);
    game.StepSeconds(0.3f);
    EXPECT_NEAR(20 * std::log10(Audio::Current().HeardVolume("Music") / full), decibels, 0.1f) << trigger << isOn;
  }
}

TEST_F(SmallAids, APostureComesBackAndAnEmptyOneShowsItsOwnFrame) {
  AssetStore::Current().AddData("Test", R"({ "Postures": "BonePostureData" })");
  game.Load(
      R"([ { "name": "Figure", "components": { "BonePostureManager": { "_postureData": "Test/Postures" } }, "children": [
    { "name": "Head", "tag": "Slot", "position": [1, 2, 0], "components": { "SpriteFrames": { "frame": 3 } } } ] } ])");
  BonePostureManager& figure = game.Get<BonePostureManager>("Figure");
  SpriteFrames& head = game.Get<SpriteFrames>("Head");
  figure.SavePosture(0);
  head.SetPosition({});
  figure.LoadPosture(2);
  EXPECT_EQ(head.Frame(), 2);
  figure.LoadPosture(0);
  EXPECT_EQ(head.Frame(), 3);
  EXPECT_EQ(head.Position(), Vector3(1, 2, 0));
}

TEST_F(SmallAids, AScaledPartFollowsWhatTheClipMoves) {
  AssetStore::Current().AddData(
      "Test",
      R"({ "Wave": { "class": "AnimationClip", "length": 1, "keys": { "Hand": { "position": { "0": [4, 2, 0] } } } } })");
  game.Load(R"([ { "name": "Figure", "children": [ { "name": "Hand" } ], "components": {
    "AnimationScaller": { "parts": [ { "partObject": "Hand", "scaleFactor": [0, 2] } ] }, "Animator": { "clip": "Test/Wave" } } } ])");
  game.Step(3);
  EXPECT_EQ(game.Get<SceneObject>("Figure").Child(1)->Position(), Vector3(0, 4, 0));
}

TEST_F(SmallAids, CuttingOutTwiceLeavesOneMesh) {
  game.Load(
      R"([ { "name": "Figure", "children": [ { "name": "Part", "components": { "SpriteRenderer": { "sprite": "Icon" } } } ],
    "components": { "SpriteToCutout": {}, "GameObjectUtilityComponent": { "_enableAdvanceFeature": true, "_onEnabledEvents": [
      { "to": ".:SpriteToCutout", "call": "GenerateMesh" }, { "to": ".:SpriteToCutout", "call": "GenerateMesh" } ] } } } ])");
  game.Step(3);
  ASSERT_EQ(SceneManager::FindAll<MeshRenderer>().Count(), 1);
  EXPECT_EQ(SceneManager::FindFirst<MeshRenderer>()->GetMesh()->VertexCount(), 4);
}

TEST_F(SmallAids, TheOldestMessageGivesWayAndAllFadeInThreeSeconds) {
  game.Load(R"([ { "template": "Theme/Screen", "children": [ { "template": "Theme/Text", "active": false } ],
    "components": { "EventQueueCanvas": { "template": "Text", "maxText": 2 },
      "GameObjectUtilityComponent": { "_enableAdvanceFeature": true, "_onEnabledEvents": [
        { "to": ".:EventQueueCanvas", "call": "AddEventQueue", "args": ["a"] }, { "to": ".:EventQueueCanvas", "call": "AddEventQueue", "args": ["b"] },
        { "to": ".:EventQueueCanvas", "call": "AddEventQueue", "args": ["c"] } ] } } } ])");
  game.StepSeconds(1.5f);
  std::string shown;
  for (const Ref<Label>& label : SceneManager::FindAll<Label>()) {
    shown += label->GetText();
    EXPECT_NEAR(label->GetColor().a, 0.5f, 0.02f);
  }
  EXPECT_EQ(shown, "cb");
  game.StepSeconds(1.6f);
  EXPECT_TRUE(SceneManager::FindAll<Label>().IsEmpty());
}

}  // namespace
}  // namespace gearlock
