/*
 * Puts stage props one at a time on a test deck and checks how they answer heroes, blows, pots,
 * scrap and boarders. Most tests copy a prop from its template, move or strike something, and then
 * let game time pass until a condition holds or the seconds run out. Blows come from a small
 * component that reports whatever type and direction the test gave it. A second fixture sets
 * things off in one peer's game of a network session and looks for the result on the others.
 */
#include "engine/navigation/NavMeshObstacle.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "game/character/CharacterView.h"
#include "game/character/combat/Weapon.h"
#include "game/enemy/bosses/EnemyTrisBehaviour.h"
#include "game/gameplay/damage/ReflectableObject.h"
#include "game/gameplay/damage/StompComponent.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grab/ItemGrabber.h"
#include "game/stage/GameStageManager.h"
#include "game/stage/StageCheckpoint.h"
#include "game/stage/objects/Door.h"
#include "game/stage/objects/FloorSwitch.h"
#include "game/stage/objects/PillowMonster.h"
#include "game/stage/objects/SlidingProps.h"
#include "game/stage/objects/StompableSwitch.h"
#include "game/tank/cannon/SkidMark.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "tests/game/enemy/Deck.h"
#include "tests/game/stage/StagePlay.h"

namespace gearlock {

namespace {

// A damage source without an attacker behind it. Strike sets type, direction and position
// independently, so a test can also build a blow that pushes towards the side it came from.
class TestBlow : public Component, public IDamageSource {
  ENGINE_CLASS(TestBlow, Component)

 public:
  Vector2 GetDirection() override { return direction; }
  Ref<SceneObject> GetGameObject() override { return &GetObject(); }
  DamageSourceType GetSourceType() override { return type; }

  Vector2 direction;
  DamageSourceType type = DamageSourceType::Heavy;
};
DESCRIBE(TestBlow) {}

/// Props on the free row at the workshop's north wall.
struct Props : Deck {
  // Tests measure from this point. Props put down without a place of their own share it, which is
  // how a pot comes to lie on the plate, the pillow or the vent.
  static constexpr Vector3 kPlace{22.5f, 0, 19.5f};

  // Folder and name are joined into the asset path, so a template added as "Props/Sealed" is found
  // by Put("Sealed"). Two frames pass before the prop is returned.
  Ref<SceneObject> Put(const std::string& name, Vector3 place = kPlace, const std::string& folder = "Props/") {
    const Ref<SceneObject> prop = Copy(AssetStore::Load<SceneObject>(folder + name), {.position = place});
    game.Step(2);
    return prop;
  }

  void LayScrap(Vector3 place) {
    ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(), place, 0, {});
    game.Step(2);
  }
  // The boss is moved first and then has its behaviour switched off, so it stays at that place as
  // a body to bounce off.
  void StandFirm(Vector3 place) {
    const Ref<EnemyBehaviour> boss = Board("Tortoise", true);
    boss->movement->SetWalkmapAgentPos(place);
    boss->SetEnabled(false);
  }

  // Here from is the blow's offset from the target on the floor, its y becoming the world's z. An
  // offset of {-2, 0} with direction {1, 0} is thus a blow from the left that pushes right. The
  // result tells what the target made of it.
  DamageHitInfo Strike(const Ref<IDamageable>& target, DamageSourceType type, Vector2 from, Vector2 direction) {
    const Ref<TestBlow> blow = NewObject("Blow")->Add<TestBlow>();
    blow->SetPosition(target->GetTransform()->Position() + Vector3(from.x, 0, from.y));
    blow->type = type;
    blow->direction = direction;
    return target->TryGetDamaged(1, blow);
  }

  /// How often the hero is staggered in that time.
  int CountStaggers(float seconds) {
    int count = 0;
    bool was = false;
    // The exchange stores the new state and yields the old one, and the right side of && then
    // reads the new one, so just a change from no to yes adds 1: no, yes, yes, no, yes gives 2.
    // The comma makes the condition false each time, so the full time is played, which callers
    // rely on.
    PlayUntil([&] { return count += !std::exchange(was, hero->IsInState("Staggered")) && was, false; }, seconds);
    return count;
  }
};

}  // namespace

TEST_F(Props, ADoorCountsItsSealsAndStopsBlockingPartWay) {
  AssetStore::Current().AddTemplate(
      "Props/Sealed", R"({ "template": "Props/Door", "components": { "Door": { "sealsForUnlocking": 2 } } })");
  const Ref<SceneObject> door = Put("Sealed");
  const Ref<SceneObject> blocker = door->FindChild("Blocker");
  door->Find<Door>()->Unseal();
  Play(0.5f);
  door->Find<Door>()->Unseal();
  Play(0.7f);
  // The blocker still stands 0.7 s after the second unsealing but is gone at 1.0 s. By then 1.2 s
  // have passed since the first one, so a door that opened at one seal of two would fail here.
  EXPECT_TRUE(blocker->IsActiveSelf());
  Play(0.3f);
  EXPECT_FALSE(blocker->IsActiveSelf());
  door->Find<Door>()->Seal();
  Play(0.5f);
  EXPECT_TRUE(blocker->IsActiveSelf());
}

TEST_F(Props, APlateReportsItsFirstAndLastOccupantEvenIfThatVanishes) {
  std::string heard;
  const Ref<FloorSwitch> plate = Put("Plate")->Find<FloorSwitch>();
  plate->SetOnToggleOn([&] { heard += "on "; });
  plate->SetOnToggleOff([&] { heard += "off "; });
  hero->Warp(kPlace);
  // The pot arrives while the hero is on the plate and stays when the hero leaves, so neither
  // event may add to the log. Destroying it then empties the plate without anything moving off it.
  const Ref<SceneObject> pot = Put("Pot");
  Play(0.1f);
  hero->Warp(kPlace + Vector3(-5, 0, 0));
  Play(0.1f);
  EXPECT_EQ(heard, "on ");
  Destroy(pot);
  Play(0.1f);
  EXPECT_EQ(heard, "on off ");
}

TEST_F(Props, OnlyAStompPressesASwitchAndOnlyOnceUntilItPopsOut) {
  const Ref<StompableSwitch> button = Put("StompSwitch")->Find<StompableSwitch>();
  const Ref<StompComponent> anvil = SceneManager::FindFirst<StompComponent>();
  // Damage is 9 in each call, so the source alone makes the difference between ignored and
  // success.
  EXPECT_EQ(button->TryGetDamaged(9, hero), DamageHitInfo::ignored);
  EXPECT_EQ(button->TryGetDamaged(9, anvil), DamageHitInfo::success);
  EXPECT_EQ(button->TryGetDamaged(9, anvil), DamageHitInfo::ignored);
  button->PopOut();
  EXPECT_EQ(button->TryGetDamaged(9, anvil), DamageHitInfo::success);
}

TEST_F(Props, AnIcicleTrapWarnsAndHitsOnceACycle) {
  Put("IcicleTrap");
  hero->Warp(kPlace);
  // The two counts cover 2.6 s in a row: none in the warning, then exactly one. A trap that
  // strikes at once or twice in a cycle fails.
  EXPECT_EQ(CountStaggers(0.6f), 0);
  EXPECT_EQ(CountStaggers(2), 1);
}

TEST_F(Props, ALaserSweepsOutAndBackAndStingsInPassing) {
  const Ref<SceneObject> laser = Put("Laser", {6, 0, 6});
  // The hero stands at x 10.5, midway between the laser's ends at 6 and 15, so one sweep of 3 s
  // passes them once. The position checks need CountStaggers to use up its full 3 s.
  hero->Warp({10.5f, 0, 10.5f});
  EXPECT_EQ(CountStaggers(3), 1);
  EXPECT_NEAR(laser->Position().x, 15, 0.3f);
  Play(3);
  EXPECT_NEAR(laser->Position().x, 6, 0.3f);
}

TEST_F(Props, ACartSlidesToItsBufferOnlyFromAHeavyBlowAwayFromTheAttacker) {
  const Ref<MovableEnvironmentalObject> cart = Put("Cart")->FindBelow<MovableEnvironmentalObject>();
  const Vector3 size = cart->Find<BoxCollider>()->Size();
  EXPECT_EQ(Strike(cart, DamageSourceType::Normal, {-2, 0}, {1, 0}), DamageHitInfo::reflected);
  // This blow sits at x +2 and pushes towards +x, which would bring the cart to the striker, so it
  // is refused although it is heavy.
  EXPECT_EQ(Strike(cart, DamageSourceType::Heavy, {2, 0}, {1, 0}), DamageHitInfo::reflected);
  // A cart that sets off answers ignored, not success; reflected is the refusal.
  EXPECT_EQ(Strike(cart, DamageSourceType::Heavy, {-2, 0}, {1, 0}), DamageHitInfo::ignored);
  Play(0.1f);
  // Struck again after 0.1 s, the cart turns round while still sliding and ends 2.7 to the left of
  // its start, at about x 19.8.
  EXPECT_EQ(Strike(cart, DamageSourceType::Heavy, {2, 0}, {-1, 0}), DamageHitInfo::ignored);
  Play(1);
  EXPECT_NEAR(cart->Position().x, kPlace.x - 2.7f, 0.3f);
  EXPECT_EQ(cart->Find<BoxCollider>()->Size(), size);
  // The very blow that was taken in mid-slide is refused now, because the cart already rests at
  // that end.
  EXPECT_EQ(Strike(cart, DamageSourceType::Heavy, {2, 0}, {-1, 0}), DamageHitInfo::reflected);
}

TEST_F(Props, ACartComesToRestBeforeScrapAndBeforeAHeroWhomItPinsDown) {
  const Ref<MovableEnvironmentalObject> cart = Put("Cart")->FindBelow<MovableEnvironmentalObject>();
  LayScrap(kPlace + Vector3(3, 0, 0));
  hero->Warp(kPlace + Vector3(-2.7f, 0, 0));
  // First the cart is sent right into the scrap, then left into the hero. The second blow also
  // shows that the scrap has not jammed it, and the obstacle being enabled is the sign that it has
  // come to rest.
  for (const float way : {1.0f, -1.0f}) {
    EXPECT_EQ(Strike(cart, DamageSourceType::Heavy, {-2 * way, 0}, {way, 0}), DamageHitInfo::ignored);
    Play(2);
    EXPECT_TRUE(cart->Find<NavMeshObstacle>()->IsEnabled()) << "boarders walk round it again " << way;
  }
}

TEST_F(Props, APuckBouncesOffScrapAndOffWhoeverStandsFirm) {
  const Ref<StompableBouncingObject> puck = Put("Puck")->Find<StompableBouncingObject>();
  LayScrap(kPlace + Vector3(3, 0, 0));
  StandFirm(kPlace + Vector3(-3, 0, 0));
  Strike(puck, DamageSourceType::Heavy, {-2, 0}, {1, 0});
  // Although struck to the right, the puck is first awaited on the left: it must have come back
  // from the scrap and passed its start by 0.5. The next two turns need the boss and then the
  // scrap again.
  for (const float way : {-1.0f, 1.0f, -1.0f})
    EXPECT_TRUE(PlayUntil([&] { return (puck->Position().x - kPlace.x) * way > 0.5f; }, 1)) << way;
}

TEST_F(Props, ASlidingCartShowsItsMaterialsInTurn) {
  AssetStore::Current().AddData("Test", R"({ "A": "Material", "B": "Material" })");
  game.Load(R"([ { "template": "Props/Cart", "position": [22.5, 0, 19.5], "overrides": { "Wagon": { "components": {
    "MovableEnvironmentalObject": { "animationMaterials": ["Test/A", "Test/B"], "renderers": ["."] } } } } } ])");
  game.Step(2);
  const Ref<MovableEnvironmentalObject> cart = SceneManager::FindFirst<MovableEnvironmentalObject>();
  Strike(cart, DamageSourceType::Heavy, {-2, 0}, {1, 0});
  // The first material is asked for twice, so the sequence has to start over after its last entry.
  for (const char* name : {"Test/A", "Test/B", "Test/A"})
    EXPECT_TRUE(
        PlayUntil([&] { return cart->Find<MeshRenderer>()->SharedMaterial() == AssetStore::Load<Material>(name); }, 1));
}

TEST_F(Props, APuckBouncesOffTheWallsUntilAStompBreaksIt) {
  const Ref<StompableBouncingObject> puck = Put("Puck", {31.5f, 0, 19.5f})->Find<StompableBouncingObject>();
  EXPECT_EQ(Strike(puck, DamageSourceType::Normal, {-2, 0}, {1, 0}), DamageHitInfo::reflected);
  Strike(puck, DamageSourceType::Heavy, {-2, 0}, {1, 0});
  EXPECT_TRUE(PlayUntil([&] { return puck->Position().x > 34; }, 1));
  // From x 31.5 the puck goes past 34 and is then seen below 28, beyond its start, so it kept
  // sliding after it turned.
  EXPECT_TRUE(PlayUntil([&] { return puck->Position().x < 28; }, 2));
  Strike(puck, DamageSourceType::Stomp, {}, {});
  game.Step();
  // A Ref to a destroyed object tests false, which is how the break is seen one frame after the
  // stomp.
  EXPECT_FALSE(puck);
}

TEST_F(Props, ABlowTowardsAWallStopsAPuckThatSlidesAlongIt) {
  const Ref<StompableBouncingObject> puck = Put("Puck", {25.5f, 0, 19.9f})->Find<StompableBouncingObject>();
  Strike(puck, DamageSourceType::Heavy, {-2, 0}, {1, 0});
  ASSERT_TRUE(PlayUntil([&] { return puck->Position().x > 27; }, 1));
  Strike(puck, DamageSourceType::Heavy, {0, -2}, {0, 1});
  // Taken without a frame in between and compared exactly later, so the puck must stop at the blow
  // itself and not drift afterwards.
  const Vector3 place = puck->Position();
  Play(0.5f);
  EXPECT_EQ(puck->Position(), place);
  LayScrap(place);  // which lands in it
  Strike(puck, DamageSourceType::Heavy, {-2, 0}, {1, 0});
  EXPECT_TRUE(PlayUntil([&] { return puck->Position().x > place.x + 1; }, 1));
}

TEST_F(Props, TrisBreaksAllPillowsThatSheSpinsIntoAtOnce) {
  const Ref<SceneObject> tris = Put("Tris", kPlace, "Enemy/");
  const Ref<SceneObject> pillows[] = {Put("Pillow", kPlace + Vector3(-2, 0, 0)),
                                      Put("Pillow", kPlace + Vector3(2, 0, 0))};
  const Ref<EnemyTrisBehaviour> spinner = tris->FindBelow<EnemyTrisBehaviour>();
  spinner->ChangePhaseParams(1);
  // Her collider is switched on by hand, so the contact is tested without waiting for her to begin
  // a spin. One pillow lies on each side of her, 2 away.
  spinner->Find<Collider>()->SetEnabled(true);
  Play(0.1f);
  for (const Ref<SceneObject>& pillow : pillows) EXPECT_FALSE(pillow);
}

TEST_F(Props, APillowStaysFlatUnderAPotAndCanBePunchedAgainAfterwards) {
  const Ref<PillowMonster> pillow = Put("Pillow")->Find<PillowMonster>();
  EXPECT_EQ(pillow->TryGetDamaged(1), DamageHitInfo::success);
  const Ref<SceneObject> pot = Put("Pot");
  Play(3);
  // The pot keeps the pillow down for the whole 3 s and a punch does nothing meanwhile. Once the
  // pot is gone, three frames are enough to bring it back to idle with its collider on.
  EXPECT_EQ(pillow->State(), PillowMonsterState::deflated);
  EXPECT_EQ(pillow->TryGetDamaged(1), DamageHitInfo::ignored);
  Destroy(pot);
  game.Step(3);
  EXPECT_EQ(pillow->State(), PillowMonsterState::idle);
  EXPECT_TRUE(pillow->Find<Collider>()->IsEnabled());
}

TEST_F(Props, AVentTossesThePotOnItWhenItBlows) {
  const Ref<SceneObject> look = Put("Vent")->FindChild("Look");
  const Ref<SceneObject> pot = Put("Pot");
  // For 2.8 s the pot must stay down and the vent keep its scale of one. The change of scale then
  // has to come before the toss, as the warning.
  EXPECT_FALSE(PlayUntil([&] { return pot->Position().y > 1; }, 2.8f));
  EXPECT_EQ(look->LocalScale(), Vector3::One());
  EXPECT_TRUE(PlayUntil([&] { return look->LocalScale() != Vector3::One(); }, 1));
  EXPECT_TRUE(PlayUntil([&] { return pot->Position().y > 1; }, 1));
  EXPECT_TRUE(PlayUntil([&] { return !pot->Find<AirborneComponent>()->IsEnabled(); }, 3));
}

TEST_F(Props, APotThatHasHoppedLiesAsStillAsBefore) {
  const Ref<SceneObject> pot = Put("Pot");
  // The same pot is walked past twice, first untouched as the yardstick and then after a toss,
  // which gets 2 s to end. Releasing the stick lets the hero stand still before the next round.
  for (const bool hasHopped : {false, true}) {
    if (hasHopped) AirborneComponent::ApplyToss(pot);
    Play(2);
    hero->Warp(kPlace + Vector3(-3, 0, 0));
    player.Pad().SetAxis("leftx", 1);
    game.Step(60);
    player.Pad().SetAxis("leftx", 0);
    game.Step(30);
    EXPECT_GT(hero->Position().x, kPlace.x + 1);
    EXPECT_LT(Distance(pot->Position(), kPlace), 0.1f) << hasHopped;
  }
}

TEST_F(Props, APotThatComesToLieOnTheWallHopsBackOntoTheFloor) {
  const Ref<SceneObject> pot = Put("Pot");
  // The target is 1 further towards the north wall and 4 up. Only the height is checked
  // afterwards, once the flight has ended.
  AirborneComponent::ApplySnapToPosition(pot, kPlace + Vector3(0, 4, 1));
  EXPECT_TRUE(PlayUntil([&] { return !pot->Find<AirborneComponent>()->IsEnabled(); }, 2));
  EXPECT_LT(pot->Position().y, 0.1f);
}

TEST_F(Props, AToadstoolSendsALobbersBoulderBackAtTheBoarders) {
  Put("Toadstool");
  const Ref<EnemyBehaviour> bat = Board("Bat");
  bat->movement->SetWalkmapAgentPos(kPlace + Vector3(-6, 0, 0));
  // The bat is 3 behind the boulder's start, so it can't be hit on the way out. At 18 a second, 3
  // to the toadstool and 6 back take half a second if the speed holds.
  Copy(AssetStore::Load<ReflectableObject>("Enemy/Things/Boulder"), {.position = kPlace + Vector3(-3, 1, 0)})
      ->SetDamage(3)
      .SetVelocity({18, 0, 0});
  EXPECT_TRUE(PlayUntil([&] { return bat->health->GetHealth() == bat->health->GetMaxHealth() - 3; }, 1));
}

TEST_F(Props, AVentTossesAReflectableRockBackToItsThrowerHarmlessToHeroes) {
  AssetStore::Current().AddTemplate(
      "Test/Edge", R"({ "template": "Enemy/Things/RockDamager", "components": { "ReflectableObject": {} } })");
  AssetStore::Current().AddTemplate("Test/Rock", R"({ "template": "Enemy/Things/Rock",
    "components": { "ReflectableTossedItem": { "damagerPref": "template:Test/Edge" } } })");
  const Ref<SceneObject> hand = Put("Vent")->FindChild("Hand");
  hero->Warp(kPlace + Vector3(-9, 0, 0));
  ASSERT_TRUE(PlayUntil([&] { return hand->IsActiveSelf(); }, 4));
  const Ref<SceneObject> rock = Copy(AssetStore::Load<SceneObject>("Test/Rock"), {.position = hero->Position()});
  // Grabbing and releasing before the toss makes the rock pass through the hero's hands, so it has
  // a thrower to return to.
  hero->itemGrabber()->GrabItem(rock->Find<GrabableComponent>());
  hero->itemGrabber()->ReleaseItem();
  AirborneComponent::ApplyTargetedToss(rock, kPlace, false);
  // A rock that is already gone ends this wait too, but then fails the next one, which needs it to
  // exist near the hero.
  ASSERT_TRUE(PlayUntil([&] { return !rock || rock->Position().x > kPlace.x - 3; }, 2));
  EXPECT_TRUE(PlayUntil([&] { return rock && rock->Position().x < hero->Position().x + 2; }, 3));
  EXPECT_EQ(CountStaggers(1), 0);
}

TEST_F(Props, ASeedWagonTakesItsSeedRoundItsStops) {
  game.Load(R"([ { "template": "Props/SeedWagon", "position": [22.5, 0, 19.5],
    "components": { "MerchantTrain": { "trainStops": [[28.5, 0, 19.5]] } } } ])");
  const Ref<SceneObject> seed = SceneManager::FindByName("Seed");
  // The wagon's starting place, 22.5, is not listed among its stops, yet it must come back there
  // between two visits to 28.5.
  for (const float x : {28.5f, 22.5f, 28.5f})
    EXPECT_TRUE(PlayUntil([&] { return std::abs(seed->Position().x - x) < 0.5f; }, 4)) << x;
}

TEST_F(Props, ACheckpointLinesUpTheCrewAndFlaresWhenTouched) {
  const Ref<SceneObject> checkpoint = Put("Checkpoint", kPlace + Vector3(0, 0, -3));
  checkpoint->Find<StageCheckpoint>()->SpawnPlayers();
  EXPECT_LT(Distance(hero->Position(), kPlace), 0.1f);
  const auto isBright = [&] { return checkpoint->FindBelow<Light>()->intensity > 2; };
  // Being lined up 3 away from the checkpoint must not light it; only the hero's touch does, and
  // the flare is over a second later.
  EXPECT_FALSE(PlayUntil(isBright, 2));
  hero->Warp(checkpoint->Position());
  EXPECT_TRUE(PlayUntil(isBright, 0.2f));
  Play(1);
  EXPECT_FALSE(isBright());
}

struct SharedProps : StagePlay {
  template <class Prop>
  void ExpectTheGuestSeesItSlide(const std::string& stage) {
    Begin(stage);
    // Looks the prop up afresh wherever it is called, because each peer has a copy of its own and
    // a captured Ref would keep pointing at one of them.
    const auto place = [] { return SceneManager::FindFirst<Prop>()->Position(); };
    const Vector3 home = OnHost(place);
    Stand(home + Vector3(3, 0, 15), {1, 0});  // out of the boarder's way, who would go for the hero first
    const Ref<EnemyBehaviour> boarder = OnHost([] { return CallBoarder("Mite"); });
    ASSERT_TRUE(AllSee([&] { return boarder->IsActiveAndEnabled(); }, 2));
    OnHost([&] {
      boarder->SetOnCutscene();  // so that it stays there
      boarder->movement->SetWalkmapAgentPos(home + Vector3::Right() * 2.6f);
      boarder->movement->Face(home);
      // The boarder stands 2.6 to the right and faces the prop, so its heavy blow sends the prop
      // left, and AllSee waits for x below home.x - 2.
      boarder->GetWeapon()->Attack({}, DamageSourceType::Heavy);
    });
    EXPECT_TRUE(AllSee([&] { return place().x < home.x - 2; }, 3));
  }
};

TEST_P(SharedProps, ACartSlidesOnEveryPeer) { ExpectTheGuestSeesItSlide<MovableEnvironmentalObject>("Foundry"); }

TEST_P(SharedProps, TheCannonsRecoilSendsTheCartOff) {
  Begin("Foundry");
  const auto place = [] { return SceneManager::FindFirst<MovableEnvironmentalObject>()->Position().x; };
  const float home = OnHost(place);
  OnHost([] { SceneManager::FindFirst<SkidMark>()->StartAnimation(); });
  EXPECT_TRUE(AllSee([&] { return place() > home + 2; }, 3));
}

TEST_P(SharedProps, APuckSlidesOnEveryPeer) { ExpectTheGuestSeesItSlide<StompableBouncingObject>("Icehouse"); }

TEST_P(SharedProps, AScarecrowStandsForEverybodyUntilTheHostsBreaks) {
  Begin("Greenhouse");
  OnMine([] { SceneManager::FindByName("Scarecrow")->Find<IDamageable>()->TryGetDamaged(100); });
  room.StepSeconds(1);
  // What a guest breaks in their own game must still stand for each peer, while the host's blow
  // removes it for each, so one expected value serves the whole loop.
  const bool isGuest = me > 0;
  for (int peer = 0; peer < peers; ++peer)
    EXPECT_EQ(room.On(peer, [] { return static_cast<bool>(SceneManager::FindByName("Scarecrow")); }), isGuest) << peer;
}

TEST_P(SharedProps, AGuestSlidesOnOverIceButStopsOnTheDeck) {
  Begin("Icehouse");
  // Returns how far the hero still travels in the 1.5 s after the key is let go. Ice and deck are
  // compared with each other, so no fixed sliding distance has to be kept up to date.
  const auto overshoot = [&](Vector3 start) {
    Stand(start, {1, 0});
    SetKey(KeyCode::D, true);
    room.StepSeconds(0.3f);
    SetKey(KeyCode::D, false);
    const float x = OnMine([&] { return Hero().Position().x; });
    room.StepSeconds(1.5f);
    return OnMine([&] { return Hero().Position().x; }) - x;
  };
  const float onIce = overshoot({25, 0, 7.5f});
  EXPECT_GT(onIce, overshoot({16, 0, 1.5f}) + 0.5f);
}

INSTANTIATE_TEST_SUITE_P(, SharedProps, testing::Values(Seat::Client), NameOfSeat);

}  // namespace gearlock
