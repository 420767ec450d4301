/*
 * Checks that what one peer, the host, spawns and changes is shown by the clients of the same
 * session. A test opens a small scene written as JSON on the peers, changes objects through
 * OnHost, and compares what the clients then hold through OnClients. Objects that exist only on
 * the host reach the others through mirrors, networked objects that copy pose, sprite, scale or
 * activity. Some tests bring in a further peer after the changes, so that state has to reach it
 * too and not only calls. Others let a client make a host's call and expect that nothing comes of
 * it.
 */
#include "engine/animation/Animator.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Sprite.h"
#include "game/battle/buffs/TankBuff.h"
#include "game/battle/combo/VFXComboView.h"
#include "game/battle/flight/TankProjectileMidAirDamageParticleView.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/DifficultyVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/modifier/icons/UIModIconOnBattleView.h"
#include "game/presentation/effects/VFXSpeedUpConveyor.h"
#include "game/replication/MachineControllerNetwork.h"
#include "game/replication/mirrors/DefaultItemMidAirNetwork.h"
#include "game/replication/mirrors/ManualPosSyncNetwork.h"
#include "game/replication/mirrors/VFXSpawnerNetwork.h"
#include "game/session/spawn/ParentNetworkedObject.h"
#include "game/stage/hazards/HazardInkManager.h"
#include "tests/game/replication/MirrorRoom.h"

namespace gearlock {
namespace {

struct ViewMirrorsTest : MirrorRoom {
  // Gives a copy, so that changes in a test don't touch the loaded template.
  static Ref<SceneObject> Make(const char* path) { return Copy(AssetStore::Load<SceneObject>(path)); }
  // Compares by distance, because an angle that has gone through a quaternion comes back slightly
  // changed. Angles count as plain vectors here: 359.99 and 0 would be far apart.
  static void ExpectNear(const Vector3& a, const Vector3& b) { EXPECT_LT(Distance(a, b), 0.01f); }
  // For tests that need no scene of their own and create their objects on the host.
  static constexpr const char* kNothing = R"({ "name": "Nothing" })";
};

TEST_F(ViewMirrorsTest, AFlyingProjectileIsShownWithAllItsPartsUntilItIsDestroyed) {
  using DamageView = TankProjectileMidAirDamageParticleView;
  // The scene is empty, so whatever a client shows of the shot has come through its mirror.
  Open(kNothing);
  Ref<SceneObject> shot;
  OnHost([&] {
    shot = Make("Projectiles/FlyingProjectileLook");
    Relay().SpawnProjectileNetwork(shot);
    // The second call for the same shot must not add a mirror; the count of 1 on the clients below
    // depends on that.
    Relay().SpawnProjectileNetwork(shot);
  });
  // All of this happens after the spawn, so the mirror has to follow the shot and can't live on a
  // picture taken at the start.
  OnHost([&] {
    shot->SetPose({4, 5, 0}, Quaternion::Euler(0, 0, 30));
    shot->SetLocalScale({-1, 1, 1});
    shot->FindChild("Size/Durability")->SetLocalScale({2, 2, 2});
    shot->FindChild("Size/Durability/Picture")->SetLocalEulerAngles({0, 0, 15});
    shot->FindChild("WeaknessWarning")->SetActive(true);
    shot->FindBelow<AtlasPicker>()->ChangeSprite("IceSpike");
    shot->FindBelow<AtlasPicker>()->ApplyColor({1, 0, 0, 1});
    shot->FindBelow<DamageView>()->SetDamageVisual(15);
    // The host has the shot itself. Its own copy of the mirror stays without a renderer, or the
    // projectile would be drawn twice there.
    EXPECT_FALSE(SceneManager::FindFirst<DefaultItemMidAirNetwork>()->FindBelow<SpriteRenderer>());
  });
  // Comes after the changes: a peer that joins now can't have heard of them one by one and must
  // get them as current state.
  BringIn();
  OnClients([&] {
    ASSERT_EQ(CountOf<DefaultItemMidAirNetwork>(), 1);
    const SceneObject& copy = SceneManager::FindFirst<DefaultItemMidAirNetwork>()->GetObject();
    const auto picture = copy.FindBelow<SpriteRenderer>();
    ExpectNear(copy.Position(), {4, 5, 0});
    ExpectNear(copy.FindChild("Size/Durability")->LocalScale(), {2, 2, 2});
    // The root's 30 degrees and the picture's own 15 add up to 45; the root's scale of -1 doesn't
    // enter into it.
    ExpectNear(picture->GetObject().EulerAngles(), {0, 0, 45});
    EXPECT_EQ(copy.LocalScale().x, -1);
    // The suffix belongs to the name of a copy, and the sprite taken from the atlas is one.
    EXPECT_EQ(picture->GetSprite()->Name(), "IceSpike(Clone)");
    EXPECT_EQ(picture->GetColor(), Color(1, 0, 0, 1));
    EXPECT_TRUE(copy.FindChild("WeaknessWarning")->IsActiveSelf());
    // The rate expected on a client after SetDamageVisual(15) on the host.
    EXPECT_NEAR(copy.FindBelow<ParticleSystem>()->GetEmissionRate(), 20, 0.01);
  });

  // Both in one call: the removal of the sprite has to arrive although the shot is inactive by
  // then.
  OnHost([&] {
    shot->FindBelow<AtlasPicker>()->RemoveSprite();
    shot->SetActive(false);
  });
  OnClients([] { EXPECT_FALSE(Named<SpriteRenderer>("Picture")->GetSprite()); });
  // The mirror must end with the object that it shows; nobody despawns it by hand.
  OnHost([&] { Destroy(shot); });
  OnClients([] { EXPECT_EQ(CountOf<DefaultItemMidAirNetwork>(), 0); });
}

TEST_F(ViewMirrorsTest, EffectsAreFoundByPathOrByNameAndNothingElseIs) {
  Open(kNothing, [] { AssetStore::Current().AddTemplate("VFX/Test/Glow", R"({ "name": "Glow" })"); });
  // In each row, mirrors is the number of spawners a client should have and shown is the name of
  // the child in it, "" for none. A plain effect gets a mirror even if its path leads to nothing,
  // and that mirror stays empty. An aura is looked up by name only, so the full path that works in
  // the first row gives no mirror at all in the fourth. The third row is found by the last part of
  // its path. The last three lead to no effect and must show nothing.
  const struct {
    const char* path;
    bool isAura;
    int mirrors;
    std::string shown;
  } cases[] = {{"VFX/Test/Glow", false, 1, "Glow(Clone)"},
               {"VFX_ProjectileLost", true, 1, "VFX_ProjectileLost(Clone)"},
               {"Moved/Away/VFX_ProjectileLost", false, 1, "VFX_ProjectileLost(Clone)"},
               {"VFX/Test/Glow", true, 0, ""},
               {"Treasure/Bank", false, 1, ""},
               {"../templates/BlobShadow.json", false, 1, ""},
               {"/etc/passwd", false, 1, ""}};
  for (const auto& each : cases) {
    SCOPED_TRACE(each.path);
    const Ref<SceneObject> effect = room.On(0, [] { return NewObject("Effect"); });
    room.On(0, [&] { Relay().SpawnVFXNetwork(effect, each.path, each.isAura); });
    // Waits for the first mirror. In the row that expects none the wait simply runs out, which is
    // why its result isn't checked here.
    room.StepUntil([&] { return room.On(1, CountOf<VFXSpawnerNetwork>) > 0; }, 1);
    room.On(1, [&] {
      // A failed ASSERT leaves only this lambda, so the effect is still destroyed below and the
      // next row starts without leftovers.
      ASSERT_EQ(CountOf<VFXSpawnerNetwork>(), each.mirrors);
      const auto mirror = SceneManager::FindFirst<VFXSpawnerNetwork>();
      // No mirror and a mirror without a child both give "", so the count above is what tells the
      // two apart.
      EXPECT_EQ(mirror && mirror->GetObject().ChildCount() ? mirror->GetObject().Child(0)->Name() : "", each.shown);
    });
    // Destroying the host's effect has to take the mirror along, or the next row would count it.
    OnHost([&] { Destroy(effect); });
    OnClients([] { EXPECT_EQ(CountOf<VFXSpawnerNetwork>(), 0); });
  }
}

TEST_F(ViewMirrorsTest, AnEffectHasTheHostsPoseAndLookAlsoForANewcomer) {
  Open(R"({ "name": "Tank", "position": [1, 2, 3], "scale": 3 })", [] {
    AssetStore::Current().AddTemplate("VFX/Test/TankProjectileMeteor",
                                      R"({ "name": "Meteor", "rotation": [0, 0, 30], "scale": 2,
      "components": { "SpriteRenderer": {}, "AtlasPicker": { "_atlas": "Atlas/MidAirProjectiles" } } })");
  });
  const auto meteor = [] { return Named("Meteor(Clone)"); };
  OnHost([&] {
    // With false the meteor keeps its local pose: it lands on the tank's position, and its scale
    // of 2 is multiplied by the tank's 3, which makes the 6 expected below.
    Make("VFX/Test/TankProjectileMeteor")->SetParent(Named("Tank"), false);
    // Chosen before the spawn and not part of the template, so a client that only copies the
    // template would lack this sprite.
    meteor()->Find<AtlasPicker>()->ChangeSprite("Glacier");
    Relay().SpawnVFXNetwork(meteor(), "VFX/Test/TankProjectileMeteor", false);
  });
  BringIn();
  OnClients([&] {
    ExpectNear(meteor()->Position(), {1, 2, 3});
    ExpectNear(meteor()->EulerAngles(), {0, 0, 30});
    ExpectNear(meteor()->WorldScale(), {6, 6, 6});
    EXPECT_EQ(meteor()->Find<SpriteRenderer>()->GetSprite()->Name(), "Glacier(Clone)");
  });
  // Off and on again: a mirror that could only hide its effect would fail in the second round.
  for (const bool isActive : {false, true}) {
    OnHost([&] { meteor()->SetActive(isActive); });
    OnClients([&] { EXPECT_EQ(meteor()->IsActiveSelf(), isActive); });
  }

  room.On(1, [&] { meteor()->SetActive(false); });  // as a pooled effect does when it has played out
  // The host's effect is still active. A mirror that wrote this state in every frame, and not just
  // on a change, would switch the effect on again within these steps.
  room.Step(5);
  EXPECT_FALSE(room.On(1, meteor)->IsActiveSelf());
}

TEST_F(ViewMirrorsTest, ClientsShowTheHostsComboAndWarningsOverTheirOwn) {
  Open(R"({ "name": "Screen", "components": { "Canvas": {}, "VFXComboController": { "view": "Combo" },
      "VFXSpeedUpConveyor": { "topParticle": "Top", "botParticle": "Bottom" },
      "TankUIProjectileWarningView": { "warningSigns": ["Upper sign", "Lower sign"] } },
    "children": [
      { "name": "Combo", "active": false, "components": { "Label": {}, "VFXComboView": { "comboText": ".", "delayBar": "Bar",
          "enabledObjectOnComboLevel": ["Bar", "Level"], "bonusEffectText": "Bonus" } },
        "children": [ { "name": "Bar", "components": { "Image": {} } }, { "name": "Level", "active": false }, { "name": "Bonus" } ] },
      { "name": "Top", "components": { "ParticleSystem": {} } }, { "name": "Bottom", "components": { "ParticleSystem": {} } },
      { "name": "Upper sign", "active": false }, { "name": "Lower sign", "active": false } ] })");
  // Covers both directions and no change: three objects go on, Bonus goes off, and Upper sign is
  // left alone.
  OnHost([] {
    for (const char* name : {"Combo", "Level", "Lower sign"}) Named(name)->SetActive(true);
    Named("Bonus")->SetActive(false);
    Named<VFXComboView>("Combo")->ShowCount(7);
    Named<Image>("Bar")->SetFillAmount(0.5f);
    VFXSpeedUpConveyor::Instance->SetParticleActive(false);
  });
  // The client's own count has to give way to the host's 7.
  room.On(1, [] { Named<VFXComboView>("Combo")->ShowCount(99); });
  // A step of 0.0005 is too small to be passed on, so the clients are expected to stay at exactly
  // 0.5.
  OnHost([] { Named<Image>("Bar")->SetFillAmount(0.5005f); });
  for (const char* name : {"Combo", "Level", "Bonus", "Upper sign", "Lower sign"})
    ExpectSameEverywhere([&] { return Named(name)->IsActiveSelf(); });
  OnClients([] {
    EXPECT_EQ(Named<VFXComboView>("Combo")->ShownCount(), 7);
    EXPECT_EQ(Named<Image>("Bar")->FillAmount(), 0.5f);
    EXPECT_FALSE(Named<ParticleSystem>("Bottom")->IsEmissionEnabled());
    // The component is off on clients, while its label and objects go on showing what the host's
    // view shows.
    EXPECT_FALSE(Named<VFXComboView>("Combo")->IsEnabled());
  });
}

TEST_F(ViewMirrorsTest, APoseMirrorFollowsHidesAndEndsWhenNobodyHasPlacedIt) {
  Open(R"({ "name": "Stray", "components": { "NetworkObject": {}, "ManualPosSyncNetwork": {} } },
          { "name": "Turret", "rotation": [0, 10, 0], "components": { "NetworkObject": {}, "ManualPosSyncNetwork": {}, "SpriteRenderer": {} } })");
  // Stray stands at the default pose and is expected to be gone once the scene has opened. Turret,
  // which starts turned by 10 degrees, remains.
  EXPECT_FALSE(room.On(0, [] { return Named("Stray"); }));
  OnHost([] { Named("Turret")->SetPose({7, 0, 2}, Quaternion::Euler(0, 80, 0)); });
  for (const bool isEnabled : {false, true}) {
    OnHost([&] { Named<ManualPosSyncNetwork>("Turret")->SetEnabled(isEnabled); });
    OnClients([&] {
      ExpectNear(Named("Turret")->Position(), {7, 0, 2});
      ExpectNear(Named("Turret")->EulerAngles(), {0, 80, 0});
      // Switching the host's component off is shown as a scale of 0 while position and angles stay
      // as they were; switching it on brings back 1.
      ExpectNear(Named("Turret")->LocalScale(), Vector3::One() * (isEnabled ? 1.0f : 0.0f));
      EXPECT_EQ(Named<SpriteRenderer>("Turret")->sortingOrder, -1);
    });
  }
}

TEST_F(ViewMirrorsTest, OnlyTheHostSplashesInkAndSpawnsMirrors) {
  // With a rate of 0 the system emits nothing by itself, and a lifetime of 9 keeps a splash alive
  // until the particles are counted.
  Open(R"({ "name": "Ink", "components": { "HazardInkManager": { "inkBuff": "Test/Ink", "ps": "." },
            "ParticleSystem": { "rate": 0, "isLooping": true, "startLifetime": [9, 9] } } })",
       [] { AssetStore::Current().AddData("Test", R"({ "Ink": "TankBuff", "Fire": "TankBuff" })"); });
  // Three calls that only the host may make. The counts below show that none had an effect: a
  // second splash, a projectile mirror or a second relay would change them.
  room.On(1, [] {
    Relay().RPCHazardInk();
    Relay().SpawnProjectileNetwork(Named("Ink"));
    GameplayNetworkingInstantiator::Instance->InstantiateScriptRPC();
  });
  // Only Test/Ink is the buff that the manager waits for, so two tries make one splash.
  for (const char* buff : {"Test/Fire", "Test/Ink"})
    OnHost([&] { Named<HazardInkManager>("Ink")->TryApplyBuff(AssetStore::Load<TankBuff>(buff)); });
  for (int peer = 0; peer < joined; ++peer) {
    room.On(peer, [] {
      // One splash, on the host and on each client alike.
      EXPECT_EQ(Named<ParticleSystem>("Ink")->ParticleCount(), 30);
      EXPECT_EQ(CountOf<DefaultItemMidAirNetwork>(), 0);
      EXPECT_EQ(CountOf<ProjectileMgrRPC>(), 1);
      // Player ids are one above the peer's number, so 1 is the host, peer 0.
      EXPECT_EQ(Relay().InputAuthority().id, 1);
    });
  }
}

TEST_F(ViewMirrorsTest, EachModifierIconGetsOneMirror) {
  Open(R"({ "name": "Shown", "components": { "UIModIconOnBattleView": {} } },
          { "name": "Hidden", "active": false, "components": { "UIModIconOnBattleView": {} } })",
       [] {
         // Icons get the projectile's mirror as their prefab here, so their mirrors can be counted
         // by the same class as in the tests above.
         AssetStore::Current().AddTemplate("Test/Relay", R"({ "template": "Network/SpawningRelay",
           "components": { "ProjectileMgrRPC": { "NetworkModPrefab": "template:Network/FlyingProjectileMirror" } } })");
       });
  OnHost([&] {
    room.Runner(0).Spawn(AssetStore::Load<SceneObject>("Test/Relay"));
    Named<UIModIconOnBattleView>("Shown")->SendModData();
  });
  EXPECT_EQ(room.On(0, CountOf<DefaultItemMidAirNetwork>), 1);
  OnHost([&] {
    // Only one icon, the inactive one, is still without a mirror. Two calls therefore end at a
    // total of 2 and not 3.
    for (int i = 0; i < 2; ++i) Relay().SpawnNetworkMod();
  });
  OnClients([] { EXPECT_EQ(CountOf<DefaultItemMidAirNetwork>(), 2); });
}

TEST_F(ViewMirrorsTest, AnOverrideClipReachesTheTankThatItIsMeantFor) {
  // The tanks share their name and their controller and differ in isTankAlly alone. An override
  // kept in the common controller would show up on both.
  Open(
      R"({ "name": "TankContainer", "components": { "TankView": { "isTankAlly": true }, "Animator": { "controller": "Test/Tank" } } },
          { "name": "TankContainer", "components": { "TankView": {}, "Animator": { "controller": "Test/Tank" } } })",
      [] {
        AssetStore::Current().AddData("Animation", R"({ "TestRoar": "AnimationClip" })");
        AssetStore::Current().AddData("Test", R"({ "Tank": "AnimationMachine" })");
      });
  // The clip travels by its bare name, and false picks the tank that isn't the ally.
  OnHost([] { GameplayNetworkingInstantiator::Instance->SendOverrideAnimation("Action", "TestRoar", false); });
  OnClients([] {
    const auto tanks = SceneManager::FindAll<Animator>();
    // Relies on FindAll giving the tanks in the order of the scene, the ally first.
    EXPECT_FALSE(tanks[0]->GetController()->Replacement("Action"));
    EXPECT_EQ(tanks[1]->GetController()->Replacement("Action"), AssetStore::Load<AnimationClip>("Animation/TestRoar"));
  });
}

TEST_F(ViewMirrorsTest, StationsAndBackgroundsBecomeWhatTheHostsAre) {
  Open(R"(
    { "name": "Here", "position": [3, 0, 0], "components": { "ConveyorChargingStation": {} } },
    { "name": "Gone", "position": [3.001, 0, 0], "components": { "ConveyorChargingStation": {} } },
    { "name": "RightFrame", "components": { "Image": {}, "AtlasUIPicker": {} } },
    { "name": "LeftFrame", "components": { "Image": {}, "AtlasUIPicker": {} } },
    { "name": "CameraManager", "children": [{ "template": "Projectiles/FlyingProjectileLook" }] })",
       [] { VariableGetter::GetDifficultyData()->ForceBattleDifficulty(1); });  // without wear all stations hide
  for (int peer = 0; peer < joined; ++peer)
    room.On(peer, [&] {
      // The frames need the atlas that holds the sprites before one can be chosen by name.
      for (const char* frame : {"RightFrame", "LeftFrame"})
        Named<AtlasPicker>(frame)->ChangeAtlas(Named<AtlasPicker>("CameraManager")->Atlas());
      // Clients start with the exact opposite of the host, so both stations have to change.
      Named("Here")->SetActive(peer == 0);
      Named("Gone")->SetActive(peer != 0);
    });
  // Only RightFrame is set, yet the clients are expected to show the sprite in both frames.
  OnHost([] {
    Named<AtlasPicker>("RightFrame")->ChangeSprite("IceSpike");
    Named<AtlasPicker>("CameraManager")->ChangeSprite("ThornBall");
    MachineControllerNetwork::instance->SetSyncMachines();
  });
  OnClients([] {
    EXPECT_TRUE(Named("Here")->IsActiveSelf());
    EXPECT_FALSE(Named("Gone")->IsActiveSelf());
    for (const char* frame : {"RightFrame", "LeftFrame"})
      EXPECT_EQ(Named<Image>(frame)->GetSprite()->Name(), "IceSpike(Clone)");
    EXPECT_EQ(Named<SpriteRenderer>("CameraManager")->GetSprite()->Name(), "ThornBall(Clone)");
  });
}

TEST_F(ViewMirrorsTest, APersistentParentOutlivesTheSceneOnEveryPeerIfTheHostSaysSo) {
  Open(kNothing, [] {
    AssetStore::Current().AddScene("Next", R"({ "objects": [] })");
    AssetStore::Current().AddTemplate("Shelf",
                                      R"({ "components": { "NetworkObject": {}, "ParentNetworkedObject": {} } })");
  });
  const auto shelves = [] { return SceneManager::FindAll<ParentNetworkedObject>(); };
  OnHost([&] {
    for (int i = 0; i < 2; ++i) room.Runner(0).Spawn(AssetStore::Load<SceneObject>("Shelf"));
    shelves()[0]->SetPersistentOnLoad(true);
  });
  // A client's wish must not count, or both shelves would survive there.
  room.On(1, [&] { shelves()[1]->SetPersistentOnLoad(true); });
  BringIn();
  // References taken before the change of scene turn false when their object goes, which shows who
  // survived.
  List<Ref<ParentNetworkedObject>> before[kPeers];
  for (int peer = 0; peer < kPeers; ++peer) {
    before[peer] = room.On(peer, shelves);
    room.On(peer, [] { SceneManager::Load("Next"); });
  }
  room.StepSeconds(0.5f);
  // Exactly one of the two must be left on each peer, the newcomer included. Which one isn't
  // asked, so the order in which a peer lists its shelves doesn't matter.
  for (const auto& both : before) EXPECT_NE(static_cast<bool>(both[0]), static_cast<bool>(both[1]));
}

}  // namespace
}  // namespace gearlock
