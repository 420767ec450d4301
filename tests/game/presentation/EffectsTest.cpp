/*
 * Checks the effects that accompany play: pooled particles, screen freezes, spawned effects,
 * sprite tints, ground shadows and camera shake. Small scenes are built from JSON, time is stepped
 * by hand, and the visible result is read back from the scene. One test joins two games to see
 * which peer may shake and spawn, and the last two run on the shipped content. Time's scale and
 * the asset store are shared state that the effects and the tests both work on.
 */
#include "engine/render/Light.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/VirtualCamera.h"
#include "game/battle/camera/CameraManager.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/pool/ParticlePoolObject.h"
#include "game/presentation/effects/BlobShadowCaster.h"
#include "game/presentation/effects/ColorEffector.h"
#include "game/presentation/effects/SpriteRecolor.h"
#include "game/presentation/effects/VFXSpawner.h"
#include "game/replication/ProjectileMgrRPC.h"
#include "tests/support/TestRoom.h"

namespace gearlock {
namespace {

struct EffectsTest : testing::Test {
  // Puff is a pooled effect of 0.2 seconds, short enough for a test to see it return to its pool.
  EffectsTest() {
    AssetStore::Current().AddTemplate(
        "Puff",
        R"({ "name": "Puff", "components": { "ParticleSystem": { "duration": 0.2 }, "ParticlePoolObject": {} } })");
  }
  TestGame game;
};

TEST_F(EffectsTest, FiveOfAnEffectPlayAtOnce) {
  EXPECT_FALSE(SpecialEffects::KnockbackEffect({})) << "there is no holder yet";
  game.Load(R"([ { "components": { "SpecialEffects": { "knockbackEffect": "template:Puff" } } } ])");
  EXPECT_FALSE(SpecialEffects::HealingEffect({})) << "its slot is empty";
  const Ref<SceneObject> first = SpecialEffects::KnockbackEffect({1, 2, 3}, 2);
  EXPECT_EQ(first->Position(), Vector3(1, 2, 3));
  EXPECT_EQ(first->LocalScale(), Vector3(2, 2, 2));
  // With the first one, these four make five in play, so the sixth call gets nothing. After 1.5
  // seconds they have played out, and the next call hands back the very same first object.
  for (int i = 0; i < 4; ++i) EXPECT_TRUE(SpecialEffects::KnockbackEffect({}));
  EXPECT_FALSE(SpecialEffects::KnockbackEffect({}));
  game.StepSeconds(1.5f);
  EXPECT_EQ(SpecialEffects::KnockbackEffect({}), first);
}

TEST_F(EffectsTest, AFreezeLastsAsLongAsTheLongestRequestAndNeverOutlivesItsScene) {
  const auto holder = NewObject("Effects")->Add<SpecialEffects>();
  // A scale other than 1 shows that a freeze gives back what was there before and doesn't simply
  // set 1.
  Time::SetScale(0.5f);
  SpecialEffects::ScreenFreeze(0.3f, 2);
  game.Step(1, 0.1f);
  EXPECT_EQ(Time::Scale(), 0.5f);
  // The longer request outlasts the first: the scale is still 0 after six steps of 0.1 and back at
  // 0.5 after the seventh.
  SpecialEffects::ScreenFreeze(0.55f, 0);
  game.Step(6, 0.1f);
  EXPECT_EQ(Time::Scale(), 0);
  game.Step(1, 0.1f);
  EXPECT_EQ(Time::Scale(), 0.5f);

  SpecialEffects::ScreenFreeze(5, 0);
  // Most of the 5 seconds are still to come when the holder goes. The scale must be back a step
  // later, or the next scene would stand still.
  Destroy(&holder->GetObject());
  game.Step();
  EXPECT_EQ(Time::Scale(), 0.5f);
}

TEST_F(EffectsTest, ASpawnerHangsEffectsOnAndTakesThemOff) {
  AssetStore::Current().AddData("", R"({ "Orders": "GameEventVFXSpawnerData" })");
  game.Load(
      R"([ { "name": "Tank", "children": [ { "name": "Turret" } ], "components": { "VFXSpawner": { "_IDs": ["ally", "tank"] },
    "GameEventListenerVFXSpawnerData": { "gameEvent": "Orders", "response": [ { "to": ".:VFXSpawner", "call": "ExecuteSpawnerData" } ] } } } ])");
  const SceneObject& turret = game.Get<SceneObject>("Turret");
  const auto order = Make<VFXSpawnerData>();
  order->VFXResourcePath = "Puff";
  order->TargetTransformParent = "Turret";
  order->TargetLocalPosition = {0, 1, 0};
  using enum VFXSpawnerDataType;
  // Each row gives the id, the order and the number of effects that should then hang on the
  // turret. The spawner listens to "ally" and "tank", so "enemy" leaves the count at 2, and
  // killing one when none is left keeps it at 0.
  const std::tuple<const char*, VFXSpawnerDataType, int> steps[] = {
      {"ally", spawn, 1},   {"tank", spawn, 2},   {"enemy", spawn, 2}, {"ally", spawn, 3},
      {"ally", killOne, 2}, {"ally", killAll, 0}, {"ally", killOne, 0}};
  for (const auto& [id, type, count] : steps) {
    order->ID = id;
    order->SpawnDataType = type;
    VFXSpawner::ExecuteVFXSpawnerData(order);
    EXPECT_EQ(turret.ChildCount(), count);
  }
  order->SpawnDataType = spawn;
  // The same order now comes through the event and its listener. It still has the id "ally" from
  // the last row, so the spawner takes it.
  AssetStore::Load<GameEventVFXSpawnerData>("Orders")->Raise(order);
  EXPECT_EQ(turret.Child(0)->LocalPosition(), Vector3(0, 1, 0));
  // Switching the spawner off takes away the effect that hangs there, and the order after it adds
  // none.
  game.Get<VFXSpawner>("Tank").SetEnabled(false);
  VFXSpawner::ExecuteVFXSpawnerData(order);
  EXPECT_EQ(turret.ChildCount(), 0);
}

TEST_F(EffectsTest, EffectorsAndBlinksTintAllSprites) {
  game.Load(R"([ { "name": "Hero", "components": { "SpriteRecolor": {} }, "children": [
    { "name": "Hat", "active": false, "components": { "SpriteRenderer": {} } },
    { "name": "Shade", "components": { "ColorEffector": { "_targetRecolor": "..", "color": [0.5, 0.5, 0.5, 0] } } },
    { "name": "Glow", "components": { "ColorEffector": { "_targetRecolor": "..", "color": [0, 1, 0, 1], "blending": "additive" } } } ] } ])");
  // Reads the tint from Hat, which is inactive, so sprites that are hidden at the moment must be
  // tinted too.
  const auto shown = [&] { return game.Get<SpriteRenderer>("Hat").GetValues().GetColor("_Color"); };
  // The additive glow goes in before the shade halves the sum: green is (1 + 1) * 0.5 = 1, red (1
  // + 0) * 0.5 = 0.5. With the multiplier at 3 green becomes (1 + 3) * 0.5 = 2. Alpha stays 1
  // though Shade's is 0.
  EXPECT_EQ(shown(), Color(0.5f, 1, 0.5f, 1));
  game.Get<ColorEffector>("Glow").colorMultiplier = 3;
  game.Step();
  EXPECT_EQ(shown(), Color(0.5f, 2, 0.5f, 1));
  for (const char* name : {"Shade", "Glow"}) game.Get<SceneObject>(name).SetActive(false);
  EXPECT_EQ(shown(), Color::White());

  auto& recolor = game.Get<SpriteRecolor>("Hero");
  recolor.FadeTo(Color::Red(), 5);
  // The blink replaces the fade of 5 seconds. When its 0.4 seconds are over the sprite is white,
  // not on its way to red.
  recolor.Blink({2, 2, 2, 1}, 0.4f);
  EXPECT_EQ(shown(), Color(2, 2, 2, 1));
  game.StepSeconds(0.5f);
  EXPECT_EQ(shown(), Color::White());
}

TEST_F(EffectsTest, AShadowStaysOnTheGroundAndShrinksWithHeight) {
  AssetStore::Current().AddTemplate("BlobShadow", R"({ "name": "Shadow", "components": { "Projector": {} } })");
  game.Load(
      R"([ { "layer": "Ground", "position": [0, -0.5, 0], "scale": [10, 1, 10], "components": { "BoxCollider": {} } },
    { "name": "Scrap", "components": { "BlobShadowCaster": { "groundLayer": ["Ground"] } } } ])");
  auto& caster = game.Get<BlobShadowCaster>("Scrap");
  // The shadow is made from the template and needs a step before it can be found below its caster.
  game.Step();
  const Projector& shadow = *caster.FindBelow<Projector>();
  EXPECT_NEAR(shadow.orthographicSize, 0.992, 0.001);
  // The ground is 1 thick around y = -0.5, so its top is at 0. The shadow lies there however high
  // the caster is, at half the size for a height of 12.3.
  caster.SetPosition({2, 12.3f, 1});
  game.Step();
  EXPECT_NEAR(shadow.orthographicSize, 0.5, 0.001);
  EXPECT_LT(Distance(shadow.Position(), Vector3(2, 0, 1)), 0.01);
  // The ground reaches only 5 units to each side, so at x = 20 there is nothing to cast on.
  caster.SetPosition({20, 0, 0});
  game.Step();
  EXPECT_FALSE(shadow.IsActiveAndEnabled());

  // Back over the ground the shadow stays away because it was switched off; switching it on shows
  // it without waiting for a step.
  caster.SetShadowActive(false);
  caster.SetPosition({});
  game.Step();
  EXPECT_FALSE(shadow.IsActiveAndEnabled());
  caster.SetShadowActive(true);
  EXPECT_TRUE(shadow.IsActiveAndEnabled());
}

TEST_F(EffectsTest, TraumaShakesTheCameraInUseAndFades) {
  game.Load(
      R"([ { "name": "Cameras", "components": { "CameraManager": { "followVCamera": "Follow", "lockedVCamera": "Locked" } }, "children": [
    { "name": "Follow", "position": [1, 2, 3], "components": { "VirtualCamera": {}, "CameraNoise": {} } },
    { "name": "Locked", "active": false, "components": { "VirtualCamera": {}, "CameraNoise": {} } } ] } ])");
  auto& cameras = game.Get<CameraManager>("Cameras");
  cameras.AddTrauma(5);
  game.Step(1, 1 / 12.0f);
  EXPECT_NEAR(game.Get<CameraNoise>("Follow").amplitudeGain, 1.5, 0.001);
  // The other camera takes over the place of the first and the shake as it stands: 1.5 after 1/12
  // of a second goes on down to 1.125 after 1/24 more.
  cameras.SwitchToStationary();
  game.Step(1, 1 / 24.0f);
  EXPECT_EQ(game.Get<SceneObject>("Locked").Position(), Vector3(1, 2, 3));
  EXPECT_NEAR(game.Get<CameraNoise>("Locked").amplitudeGain, 1.125, 0.001);
  game.Step(5);
  EXPECT_EQ(game.Get<CameraNoise>("Locked").amplitudeGain, 0);

  // For a cutscene during a change of rooms.
  const auto& locked = game.Get<SceneObject>("Locked");
  // The calls are counted: after two times off, one time on isn't enough, and the second brings
  // the camera back.
  for (const bool isOn : {false, false, true}) cameras.ToggleLensrig(isOn);
  EXPECT_FALSE(locked.IsActiveSelf());
  cameras.ToggleLensrig(true);
  EXPECT_TRUE(locked.IsActiveSelf());
}

TEST(EffectsInSessionTest, OnlyTheHostShakesAndSpawns) {
  TestRoom room;
  room.AddGames(2, [] {
    AssetStore::Current().AddTemplate("Relay", R"({ "components": { "NetworkObject": {}, "ProjectileMgrRPC": {} } })");
    NewObject("Cameras")->Add<CameraManager>()->SetEnabled(false);  // so that the trauma doesn't fade
  });
  room.Join();
  room.On(0, [&] { room.Runner(0).Spawn(AssetStore::Load<SceneObject>("Relay"), {}, {}, {}); });
  // Both peers give the same spawn order, and only the host's tank gets a child. The guest's
  // trauma is still 0 right after its own request, since it has to come back from the host.
  for (int peer : {0, 1}) {
    room.On(peer, [&] {
      const auto order = Make<VFXSpawnerData>();
      order->VFXResourcePath = "BlobShadow";
      const auto tank = NewObject("Tank");
      tank->Add<VFXSpawner>()->ExecuteSpawnerData(order);
      EXPECT_EQ(tank->ChildCount(), peer == 0 ? 1 : 0);
      SceneManager::FindFirst<CameraManager>()->AddTrauma(peer == 0 ? 0.2f : 0.4f);
    });
  }
  const auto trauma = [] { return SceneManager::FindFirst<CameraManager>()->ScreenShakeTrauma(); };
  EXPECT_EQ(room.On(1, trauma), 0);
  room.StepSeconds(0.5f);
  // The larger request wins: 0.2 and 0.4 make 0.4, not 0.6.
  for (int peer : {0, 1}) EXPECT_FLOAT_EQ(room.On(peer, trauma), 0.4f);
}

TEST(EffectContentTest, EveryPooledEffectPlaysOutAndFreesItself) {
  TestGame game(WithContent());
  const auto effects = AssetStore::LoadFolder<ParticlePoolObject>("VFX/Intra Tank");
  // With an empty folder the loop below would check nothing and pass.
  ASSERT_FALSE(effects.IsEmpty());
  for (const auto& effect : effects) {
    const auto copy = Copy(effect);
    // After three frames each layer must show particles; 1.5 seconds later the whole effect must
    // have switched itself off.
    game.Step(3);
    for (const auto& layer : copy->GetObject().FindAllBelow<ParticleSystem>())
      EXPECT_GT(layer->ParticleCount(), 0) << effect->Name();
    game.StepSeconds(1.5f);
    EXPECT_FALSE(copy->IsActive()) << effect->Name();
  }
}

TEST(EffectContentTest, AShockwaveWidensFadesAndGoes) {
  TestGame game(WithContent());
  game.Load(R"([ { "template": "VFX/SpecialEffects" } ])");
  SpecialEffects::ShockWave({});
  const auto wave = SceneManager::FindFirst<SpriteRenderer>();
  game.StepSeconds(0.9f);
  EXPECT_GT(wave->GetObject().WorldScale().x, 2);
  EXPECT_LT(*wave->GetValues().FindFloat("_Magnitude"), 0.1);
  game.StepSeconds(0.2f);
  // At 1.1 seconds the wave is destroyed, and a reference to a destroyed object counts as false.
  EXPECT_FALSE(wave);
}

}  // namespace
}  // namespace gearlock
