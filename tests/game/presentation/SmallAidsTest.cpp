/*
 * Exercises small helper components one at a time: sound snapshots, postures, animation helpers,
 * message queues, particles, spawn limits and visibility markers. Each test describes its objects
 * in JSON, lets frames or seconds pass and compares the result with numbers worked out from that
 * JSON. Components are driven by their own methods, by Operate, which calls a named method on a
 * named object, or by events wired in the scene that fire when an object is enabled. Assets added
 * under names such as Test or Mix have to be in the store before the scene that refers to them is
 * loaded.
 */
#include "engine/animation/AnimationClip.h"
#include "engine/audio/Audio.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Rigidbody.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/SpriteFrames.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Label.h"
#include "game/battle/effects/AnimatorAssistanceScript.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/gameplay/damage/Damage.h"
#include "game/presentation/animation/AnimationHelper.h"
#include "game/presentation/animation/BonePostureManager.h"
#include "game/presentation/effects/ObjectSpawnLimiter.h"
#include "tests/support/Heard.h"
#include "tests/support/Operate.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

struct SmallAids : testing::Test {
  TestGame game{WithContent()};
};

// Active snapshots are averaged by strength: Low at -20 dB with strength 3 and Plain at 0 dB with
// strength 1 give (3 * -20 + 0) / 4 = -15. While the exclusive one is on, its -4 stands alone, and
// the blend of the others returns once it goes off.
TEST_F(SmallAids, SnapshotsBlendByStrengthUnlessOneIsExclusive) {
  AssetStore::Current().AddData("Mix", R"({ "Low": { "class": "AudioMixerSnapshot", "volumes": { "Music": -20 } } })");
  game.Load(R"([ { "template": "Audio/Sound" },
    { "name": "Low", "active": false, "components": { "AudioSnapshotChangeTrigger": { "snapShotUsed": "Mix/Low", "blendStrength": 3 } } },
    { "name": "Plain", "active": false, "components": { "AudioSnapshotChangeTrigger": { "snapShotUsed": "Audio/Mixer/Default" } } },
    { "name": "Alone", "active": false, "components": { "AudioSnapshotChangeTrigger": { "snapShotUsed": "Audio/Mixer/Paused", "isExclusiveSnapshot": true } } } ])");
  game.Step();
  // The loudness before any trigger is the reference; each later volume is divided by it and
  // turned into decibels with 20 * log10, so only the change counts.
  const float full = Audio::Current().HeardVolume("Music");
  const std::tuple<const char*, bool, float> steps[] = {{"Low", true, -20},  {"Plain", true, -15},
                                                        {"Alone", true, -4}, {"Alone", false, -15},
                                                        {"Low", false, 0},   {"Plain", false, 0}};
  // The steps build on each other, because a trigger stays on until a later row turns it off.
  // Their order is part of the expectation.
  for (const auto& [trigger, isOn, decibels] : steps) {
    game.Get<SceneObject>(trigger).SetActive(isOn);
    game.StepSeconds(0.3f);
    EXPECT_NEAR(20 * std::log10(Audio::Current().HeardVolume("Music") / full), decibels, 0.1f) << trigger << isOn;
  }
}

// Posture 2 was never saved, so loading it shows frame 2, its own number. Posture 0 was saved
// before the head moved and brings back both frame 3 and the old position.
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

// The clip puts the hand at (4, 2, 0), and the factor (0, 2) turns that into (0, 4, 0). The figure
// is loaded with one child, so child 1 is a part added at run time, and it is this part that
// carries the scaled position.
TEST_F(SmallAids, AScaledPartFollowsWhatTheClipMoves) {
  AssetStore::Current().AddData(
      "Test",
      R"({ "Wave": { "class": "AnimationClip", "length": 1, "keys": { "Hand": { "position": { "0": [4, 2, 0] } } } } })");
  game.Load(R"([ { "name": "Figure", "children": [ { "name": "Hand" } ], "components": {
    "AnimationScaller": { "parts": [ { "partObject": "Hand", "scaleFactor": [0, 2] } ] }, "Animator": { "clip": "Test/Wave" } } } ])");
  game.Step(3);
  EXPECT_EQ(game.Get<SceneObject>("Figure").Child(1)->Position(), Vector3(0, 4, 0));
}

// The enable event calls GenerateMesh twice in a row. The second call must not add another
// renderer, and the mesh keeps the four corners of a single sprite.
TEST_F(SmallAids, CuttingOutTwiceLeavesOneMesh) {
  game.Load(
      R"([ { "name": "Figure", "children": [ { "name": "Part", "components": { "SpriteRenderer": { "sprite": "Icon" } } } ],
    "components": { "SpriteToCutout": {}, "GameObjectUtilityComponent": { "_enableAdvanceFeature": true, "_onEnabledEvents": [
      { "to": ".:SpriteToCutout", "call": "GenerateMesh" }, { "to": ".:SpriteToCutout", "call": "GenerateMesh" } ] } } } ])");
  game.Step(3);
  ASSERT_EQ(SceneManager::FindAll<MeshRenderer>().Count(), 1);
  EXPECT_EQ(SceneManager::FindFirst<MeshRenderer>()->GetMesh()->VertexCount(), 4);
}

// With room for two texts, adding c pushes out a, and the labels are found newest first as "cb".
// After 1.5 of 3 seconds their alpha is 0.5; at 3.1 seconds both are gone. The template label is
// inactive and does not show up in the search.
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

// One clip played through the helper has to reach four listeners. Entering the state raises
// Entered, the "up" event at 0.1 s raises Wired through the scene's wiring and also calls the
// function set in code, and the "top" event at 0.2 s raises Raised. The machine falls back to its
// loop when the one-time state ends.
TEST_F(SmallAids, AClipsEventsReachWiringCodeAndChannels) {
  AssetStore::Current().AddData("Test", R"({ "Entered": "GameEvent", "Raised": "GameEvent", "Wired": "GameEvent",
    "Rest": { "class": "AnimationClip", "length": 1, "loops": true },
    "Wave": { "class": "AnimationClip", "length": 0.5, "events": [
      { "at": 0.1, "call": "OnAnimationEvent", "with": "up" }, { "at": 0.2, "call": "OnAnimationRaiseTrigger", "with": "top" } ] },
    "Machine": { "class": "AnimationMachine", "parameters": { "action": "trigger" }, "any": { "once": "action" }, "states": {
      "loop": { "clip": "Test/Rest" },
      "once": { "clip": "Test/Rest", "to": { "loop": "end" },
        "behaviours": [{ "class": "AnimationEventTrigger", "Path": "Test", "EventName": "Entered" }] } } } })");
  game.Load(R"([ { "name": "Figure", "components": { "Animator": { "controller": "Test/Machine" }, "AnimationHelper": {
    "_stateOneTimeName": "once", "_triggerEvents": [{ "EventName": "top", "EventRaised": "Test/Raised" }],
    "_actions": [{ "EventName": "up", "Response": [{ "to": "asset:Test/Wired", "call": "Raise" }] }] } } } ])");
  game.Step();
  // The recorder has to exist before the animation starts, or the event raised on entering the
  // state would go unheard.
  Heard heard;
  int ups = 0, completions = 0;
  AnimationHelper& helper = game.Get<AnimationHelper>("Figure");
  helper.SetOnAnimationEvent("up", [&] { ++ups; });
  helper.DoOneTimeAnimation(AssetStore::Load<AnimationClip>("Test/Wave"), {}, [&] { ++completions; });
  // This is three times the length of the 0.5 s clip, so an event or a completion that wrongly
  // repeated would raise the counts above one.
  game.StepSeconds(1.5f);
  EXPECT_EQ(heard.Take(), "Entered Wired Raised");
  EXPECT_EQ(ups, 1);
  EXPECT_EQ(completions, 1);
}

TEST_F(SmallAids, ThingsBounceVaryAndPulse) {
  game.Load(
      R"([ { "name": "Cart", "components": { "Bouncer": { "time": 0.5, "bounceSpeed": 2 }, "RandomScale": {} }, "children": [
      { "name": "Load", "components": { "Rigidbody": { "useGravity": false }, "SphereCollider": {} } }, { "name": "Lid" } ] },
    { "name": "Glow", "components": { "SpriteRenderer": {}, "SpriteFadeAnimation": { "minOpacity": 0.2, "maxOpacity": 0.6, "frequency": 1 } } } ])");
  // The seconds add up to 0.4, 0.52 and 1.4. A bounce every 0.5 s adds 2 to the speed, hence 0, 2
  // and 4, with gravity off so that nothing takes it away. Opacity rises from 0.2 to 0.6 in one
  // second and falls back in the next: 0.2 + 0.4 * 0.4 = 0.36, then 0.41, and at 1.4 s, on the way
  // down, 0.2 + 0.4 * 0.6 = 0.44.
  const std::tuple<float, float, float> moments[] = {{0.4f, 0, 0.36f}, {0.12f, 2, 0.41f}, {0.88f, 4, 0.44f}};
  for (const auto& [seconds, speed, opacity] : moments) {
    game.StepSeconds(seconds);
    EXPECT_NEAR(game.Get<Rigidbody>("Load").Velocity().y, speed, 0.1f);
    EXPECT_NEAR(game.Get<SpriteRenderer>("Glow").GetColor().a, opacity, 0.02f);
  }
  // Each child draws a scale of its own between 1 and 1.2, so the two must differ.
  const float load = game.Get<SceneObject>("Load").LocalScale().x, lid = game.Get<SceneObject>("Lid").LocalScale().x;
  EXPECT_NE(load, lid);
  for (const float scale : {load, lid}) EXPECT_NEAR(scale, 1.1f, 0.1f);
}

// Half of 8 is 4, and it must still be 4 after three frames: taking half of the current speed each
// time would leave 1. The particle list has one entry, so the numbers -1 and 1 must be passed over
// and only 0 spawns.
TEST_F(SmallAids, ClipsSlowAnAgentAndSpawnOnlyParticlesThatExist) {
  game.Load(
      R"([ { "name": "Figure", "children": [{ "name": "Dust", "active": false, "components": { "ParticleSystem": {} } }], "components": {
    "NavMeshAgent": { "speed": 8 }, "MovementSpeedModifier": { "targetAgent": ".", "movementSpeedModifier": 0.5 },
    "AnimatorParticleManager": { "controlledParticles": ["Dust"] } } } ])");
  game.Step(3);
  EXPECT_EQ(game.Get<NavMeshAgent>("Figure").Speed(), 4) << "the share must not compound";
  for (const int number : {-1, 0, 1}) Operate("Figure", "SpawnParticle", number);
  EXPECT_EQ(SceneManager::FindAll<ParticleSystem>().Count(), 1);
}

// The same count of 10 is below the limit for the default kind but reaches the one for spawned
// items. A single decrement is enough to open that limiter again.
TEST_F(SmallAids, ALimiterCountsTowardsTheLimitOfItsKind) {
  game.Load(R"([ { "name": "Belts", "components": { "ObjectSpawnLimiter": { "currentObjectCount": 10 } } },
    { "name": "Items", "components": { "ObjectSpawnLimiter": { "limiterType": "spawnedItem", "currentObjectCount": 10 } } } ])");
  EXPECT_FALSE(game.Get<ObjectSpawnLimiter>("Belts").IsLimitReached());
  EXPECT_TRUE(game.Get<ObjectSpawnLimiter>("Items").IsLimitReached());
  game.Get<ObjectSpawnLimiter>("Items").Decrement();
  EXPECT_FALSE(game.Get<ObjectSpawnLimiter>("Items").IsLimitReached());
}

// Speed effectors add first and multiply afterwards, starting from 1: (1 + 0 + 2) * 0.5 * 1 = 1.5.
// Without the slowing one it is 1 + 2 = 3, and with none it returns to 1.
TEST_F(SmallAids, AnAnimatorGetsItsFirstFlagsAndTheSpeedOfItsEffectors) {
  game.Load(R"([ { "name": "Figure", "components": { "Animator": {},
    "AnimatorAssistanceScript": { "boolInitialAnimatorValue": [{ "variableName": "isIdle", "value": true }] } } } ])");
  game.Step();
  const Animator& animator = game.Get<Animator>("Figure");
  EXPECT_TRUE(animator.GetBool("isIdle"));
  AnimatorAssistanceScript& aid = game.Get<AnimatorAssistanceScript>("Figure");
  // The reference is kept because removal asks for the same effector that was added.
  const auto slow = StackableEffectorAdditionMultiplicationPair::Create(0, 0.5f, false);
  aid.AddAnimationSpeedEffector(slow);
  aid.AddAnimationSpeedEffector(StackableEffectorAdditionMultiplicationPair::Create(2, 1, false));
  EXPECT_EQ(animator.GetSpeed(), 1.5f);
  aid.RemoveAnimationSpeedEffector(slow);
  EXPECT_EQ(animator.GetSpeed(), 3);
  aid.ClearAnimationSpeedEffector();
  EXPECT_EQ(animator.GetSpeed(), 1);
}

TEST_F(SmallAids, DebrisGrowsWithTheDamageUpToALimit) {
  game.Load(
      R"([ { "name": "Tank", "components": { "VFXTankDebris": { "debris": "Chips", "smokeDebris": "Smoke" } }, "children": [
    { "name": "Chips", "components": { "ParticleSystem": {} } }, { "name": "Smoke", "components": { "ParticleSystem": {} } } ] } ])");
  game.Step();
  const auto count = [&](const char* name) { return game.Get<ParticleSystem>(name).ParticleCount(); };
  // Zero damage still throws 2 chips and 1 puff of smoke, and 99 stops at 10 and 5. The smoke is
  // half the chips in every row.
  for (const auto& [damage, chips, smoke] : {std::tuple{0, 2, 1}, {5, 6, 3}, {99, 10, 5}}) {
    // No frame passes between the blows, so particles of earlier ones are still counted; only the
    // difference belongs to this blow.
    const int chipsBefore = count("Chips"), smokeBefore = count("Smoke");
    Operate("Tank", "EmitFromDamage", damage);
    EXPECT_EQ(count("Chips") - chipsBefore, chips) << damage;
    EXPECT_EQ(count("Smoke") - smokeBefore, smoke) << damage;
  }
}

TEST_F(SmallAids, AMarkerShowsOnlyWhileSceneryHidesIt) {
  game.Load(
      R"([ { "name": "Eye", "components": { "GameCamera": { "envLayer": ["Default"], "currentStageData": "Game/Variable/Stage/Variable_Current_Stage" } } },
    { "name": "Wall", "position": [0, 0, 5], "components": { "BoxCollider": {} } }, { "name": "Marker" } ])");
  SceneObject& marker = game.Get<SceneObject>("Marker");
  Operate("Eye", "AddPlayer", Ref<SceneObject>(&marker));
  // The eye is at the origin and the wall at z = 5. A marker at z = 3 stands in front of it and
  // one at z = 9 behind it. The line to (6, 0, 9) crosses z = 5 at x = 6 * 5 / 9 = 3.3, well
  // beside the box, so that marker stays hidden.
  for (const auto& [place, isShown] : {std::pair{Vector3(0, 0, 3), false}, {{0, 0, 9}, true}, {{6, 0, 9}, false}}) {
    marker.SetPosition(place);
    game.Step(2);
    EXPECT_EQ(marker.IsActiveSelf(), isShown) << place.x << " " << place.z;
  }
}

// Smallest damageable that can serve as the origin of mana: it ignores every hit and offers its
// own object as the place the particles leave from.
class ManaSource : public Component, public IDamageable {
  ENGINE_CLASS(ManaSource, Component)

 public:
  DamageHitInfo TryGetDamaged(int, Ref<IDamageSource>) override { return DamageHitInfo::ignored; }
  Ref<SceneObject> GetTransform() override { return &GetObject(); }
};
DESCRIBE(ManaSource) {}

// Two blows of 3 put 6 particles into one emitter below the hero. The first particle starts beyond
// x = 10, near the foe at 12, and has to end within 2 of the hero at the origin.
TEST_F(SmallAids, ManaFliesFromItsSourceToWhoeverAbsorbsIt) {
  game.Load(R"([ { "template": "VFX/SpecialEffects" }, { "name": "Hero" },
    { "name": "Foe", "position": [12, 0, 0], "components": { "ManaSource": {} } } ])");
  game.Step();
  const Ref<SceneObject> hero = &game.Get<SceneObject>("Hero");
  for (int blow = 0; blow < 2; ++blow) SpecialEffects::ManaAbsorb(3, &game.Get<ManaSource>("Foe"), hero);
  ASSERT_EQ(hero->ChildCount(), 1) << "one emitter serves every blow";
  const Ref<ParticleSystem> mana = hero->FindBelow<ParticleSystem>();
  ASSERT_EQ(mana->ParticleCount(), 6);
  Vector3 last = mana->GetParticles()[0].position;
  EXPECT_GT(last.x, 10);
  // The position is read before each step, so the last value kept is from the frame before the
  // particles vanished. The count is checked first because an empty list has no element 0, and 300
  // frames bound the wait.
  for (int frame = 0; frame < 300 && mana->ParticleCount() > 0; ++frame, game.Step())
    last = mana->GetParticles()[0].position;
  EXPECT_LT(std::abs(last.x), 2);
}

}  // namespace
}  // namespace gearlock
