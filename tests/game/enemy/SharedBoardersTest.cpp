#include "engine/audio/Audio.h"
#include "engine/ui/Image.h"
#include "game/battle/drones/SpecialAttackDroneController.h"
#include "game/battle/hud/UIEnemyHealthController.h"
#include "game/character/CharacterHealth.h"
#include "game/character/Crew.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/core/util/GlobalFunction.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/spawn/EnemySpawnIndicator.h"
#include "game/enemy/species/EnemyScrapCarrier.h"
#include "game/enemy/states/EnemyState.h"
#include "game/gameplay/damage/PortableDamageableBody.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grab/ItemGrabber.h"
#include "game/gameplay/props/ThrowWeapon.h"
#include "game/presentation/effects/SpriteRecolor.h"
#include "game/replication/mirrors/MirroredLook.h"
#include "game/session/Role.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "tests/game/enemy/Deck.h"
#include "tests/support/TestRoom.h"

namespace gearlock {

namespace {

List<Ref<EnemyBehaviour>> Mirrors() { return SceneManager::FindAll<EnemyBehaviour>(); }

/// The current game's copy of the guest's hero.
Ref<CharacterView> Guest() {
  for (const Ref<CharacterView>& hero : SceneManager::FindAll<CharacterView>())
    if (hero->IsOwnedHere() == Role::IsClient()) return hero;
  return {};
}

struct SharedBoarders : testing::Test {
  void SetUp() override {
    room.AddGames(2);
    for (const int peer : {0, 1}) room.On(peer, [&] { crew.emplace_back(room.Game(peer)).isResting = true; });
    room.On(1, [&] {
      GameEventRelayer::OnRelay() +=
          [this](const std::string& channel) { hasBegun |= channel == "Trigger_Gameplay_Start"; };
    });
    room.Join();
    for (const int peer : {0, 1}) {
      room.On(peer, [] { SceneManager::Load("GameplayScene"); });
      room.Step(20);
    }
    ASSERT_TRUE(room.StepUntil([&] { return hasBegun; }, 20));
    room.On(0, CloseTheBudget);
  }

  template <class Condition>
  bool PlayUntil(int peer, Condition isMet, float seconds) {
    return room.StepUntil(
        [&] {
          for (const int each : {0, 1}) room.On(each, [&] { crew[each].Play(); });
          return room.On(peer, isMet);
        },
        seconds);
  }

  Ref<EnemyBehaviour> Call(const char* kind, bool isBoss = false) {
    return room.On(0, [&] { return CallBoarder(kind, isBoss); });
  }

  TestRoom room{kBadLine};
  std::deque<ScriptedPlayer> crew;
  bool hasBegun = false;
};

TEST_F(SharedBoarders, AGuestSeesArmourBreakThatIsBackAtOnce) {
  std::vector<int> seen;
  room.On(1, [&] {
    const Ref<IntVariable> armor = TankData::GetTankArmor(false);
    armor->OnValueChange() += [&seen, armor] { seen.push_back(armor->Value()); };
  });
  for (const int value : {5, 0, 3}) {
    room.On(0, [&] { TankData::GetTankArmor(false)->SetValue(value); });
    room.Game(0).Step(4);  // the guest's frame takes longer
  }
  room.StepSeconds(1);
  EXPECT_EQ(seen, (std::vector<int>{5, 0, 3}));
}

TEST_F(SharedBoarders, AGuestHearsEvenAPebbleThatHitsAtOnce) {
  for (int round = 0; round < 2; ++round) {
    Ref<SceneObject> pebble;
    const auto shoot = [&] { pebble = Copy(AssetStore::Load<SceneObject>("Enemy/Looks/Pebble"), {}); };
    room.On(0, [&] { GlobalFunction::StartCoroutineWaitASecond(shoot, 0); });
    room.Step();
    room.On(0, [&] { Destroy(pebble); });
    bool isHeard = false;
    for (int frame = 0; frame < 60; ++frame) {  // an odd round, since news leaves in every other frame
      room.Step();
      isHeard |= room.On(1, [] { return Audio::Current().IsPlaying("Boarder Throw"); });
    }
    EXPECT_TRUE(isHeard);
  }
}

TEST_F(SharedBoarders, AGuestSeesABossWhereTheHostHasItAndBeatsIt) {
  const Ref<EnemyBehaviour> mite = Call("Mite", true);
  room.StepSeconds(1.5f);
  const Ref<EnemyBehaviour> seen = room.On(1, Mirrors).First();
  EXPECT_TRUE(seen->isBoss_);
  int lateLooks = 0;  // now and then the line loses two packets in a row
  for (int look = 0; look < 20; ++look) {
    room.Step(10);
    lateLooks += Distance(seen->Position(), mite->Position()) > 2;
  }
  EXPECT_LE(lateLooks, 1);

  crew[1].isResting = false;
  crew[1].guardRadius = 100;
  EXPECT_TRUE(PlayUntil(
      1, [&] { return seen && seen->UIEnemyHealthView_->IsActiveAndEnabled(); }, 30));
  EXPECT_TRUE(PlayUntil(
      1, [&] { return !seen; }, 30));
  EXPECT_FALSE(mite->isAlive);
}

TEST_F(SharedBoarders, AGuestWhoHurtABoarderMostIsWarnedAndThenThrownBack) {
  const Ref<EnemyBehaviour> mite = Call("Mite");
  room.StepSeconds(1.1f);
  room.On(0, [&] {
    mite->movement->SetWalkmapAgentPos(Guest()->Position() + Vector3(0, 0, -2));
    for (const Ref<CharacterView>& hero : Crew()) mite->IncreaseAggro(hero, hero == Guest() ? 5 : 2);
  });
  const Vector3 stood = room.On(1, Guest)->Position();
  EXPECT_TRUE(PlayUntil(
      1, [] { return Mirrors().First()->attacks->WarningCount() > 0; }, 2));
  EXPECT_TRUE(PlayUntil(
      1, [] { return bool(SceneManager::FindByName("VFX_Impact(Clone)")); }, 2));
  EXPECT_TRUE(PlayUntil(
      1, [&] { return Distance(Guest()->Position(), stood) > 1; }, 2));
}

TEST_F(SharedBoarders, WhateverCanHurtAGuestShowsThere) {
  const std::pair<const char*, const char*> cases[] = {
      {"Slinger", "Pebble"}, {"Lobber", "Arrow"},   {"Lobber", "Boulder"}, {"Shiver", "Icicle"},
      {"Spitter", "Puddle"}, {"Gong", "Wave"},      {"Gargoyle", "Orb"},   {"Stinkbloom", "Fly"},
      {"Flail", "Chains"},   {"Bailiff", "Shield"}, {"Burr", "Spikes"}};
  for (const auto& [kind, thing] : cases) {
    const std::string name = thing;
    const auto isShown = [&] { return SceneManager::FindByName(name) || SceneManager::FindByName(name + "(Clone)"); };
    bool wasShown = false;
    for (int tries = 0; tries < 3 && !wasShown; ++tries) {  // one that lands far from the crew may never attack
      const Ref<EnemyBehaviour> enemy = Call(kind);
      wasShown = PlayUntil(1, isShown, 15);
      room.On(0, [&] { enemy->TryGetDamaged(1000); });
      room.StepSeconds(1);  // none comes while it falls
    }
    EXPECT_TRUE(wasShown) << thing;
  }
}

TEST_F(SharedBoarders, AGargoyleTurnsOnWhoCarriesSomething) {
  const Ref<EnemyBehaviour> gargoyle = Call("Gargoyle");
  ASSERT_TRUE(PlayUntil(
      0, [&] { return gargoyle->currentState->Name() == "Chasing"; }, 20));
  room.On(0, [&] {
    const List<Ref<CharacterView>> heroes = SceneManager::FindAll<CharacterView>();
    const Ref<CharacterView> other = heroes.First() == Guest() ? heroes.Last() : heroes.First();
    other->Warp(Guest()->Position() + Vector3(0, 0, -3));
    Guest()->itemGrabber()->GrabItem(SceneManager::FindFirst<ThrowWeapon>()->Find<GrabableComponent>());
    gargoyle->movement->SetWalkmapAgentPos(Guest()->Position() + Vector3(-5, 0, -2));
    gargoyle->senses->AggroNewTarget(other);
    gargoyle->Chase();
  });
  EXPECT_TRUE(PlayUntil(
      0, [&] { return gargoyle->GetTarget() == Guest(); }, 1));
}

TEST_F(SharedBoarders, AGuestSeesWhereASlingerAims) {
  Call("Slinger");
  const auto held = [] { return SceneManager::FindByName("Held"); };
  ASSERT_TRUE(PlayUntil(
      1, [&] { return held() && held()->LocalScale().x > 0.9f; }, 20));
  EXPECT_GT(room.On(1, held)->LocalPosition().Length(), 0.5f);  // least for a target between two sides
  EXPECT_TRUE(PlayUntil(
      1, [&] { return held()->LocalScale().x == 0; }, 1));
}

TEST_F(SharedBoarders, SwallowedScrapIsGoneForAGuestUntilItIsSpilled) {
  const auto isHidden = [] {
    return SceneManager::FindAll<ProjectileScrapController>().Any(
        [](const auto& piece) { return !piece->compGrabable()->IsEnabled(); });
  };
  room.StepSeconds(8);  // scrap lies about
  const Ref<EnemyBehaviour> magpie = Call("Magpie");
  ASSERT_TRUE(PlayUntil(1, isHidden, 25));
  room.On(0, [&] { magpie->TryGetDamaged(1000); });
  EXPECT_TRUE(PlayUntil(
      1, [&] { return !isHidden(); }, 2));
}

TEST_F(SharedBoarders, AGuestCracksAShellWithTheAnvil) {
  const Ref<EnemyBehaviour> beetle = Call("Beetle");
  crew[1].isResting = false;
  crew[1].guardRadius = 100;
  EXPECT_TRUE(PlayUntil(
      0, [&] { return !beetle->isAlive; }, 60));
}

TEST_F(SharedBoarders, AGuestIsWarnedByOneThatAttacksAsItLands) {
  room.On(0, [] {
    VariableGetter::GetMonsterSpawnEvent()->RegisterOnRaise(
        [](Ref<EnemyBehaviour> enemy) { enemy->attacks->ShowWarning(); });
  });
  const Ref<EnemyBehaviour> bat = Call("Bat");
  room.StepSeconds(2);
  ASSERT_EQ(bat->attacks->WarningCount(), 1);
  EXPECT_EQ(room.On(1, Mirrors).First()->attacks->WarningCount(), 1);
}

TEST_F(SharedBoarders, TheMarkWhereOneWillLandFillsAlikeForAGuest) {
  for (const float delay : {0.0f, 2.0f}) {
    room.On(0, [&] { EnemyBehaviourManager::SpawnEnemyWithRandomPosition("Bat", {}, false, false, delay); });
    room.StepSeconds(0.7f);
    const auto share = [] {
      const auto mark = SceneManager::FindFirst<EnemySpawnIndicator>();
      return mark ? mark->GetObject().FindAllBelow<Image>().Last()->FillAmount() : -1;
    };
    ASSERT_GT(room.On(0, share), 0);
    EXPECT_NEAR(room.On(1, share), room.On(0, share), 0.15f) << delay;
    room.StepSeconds(4);
  }
}

TEST_F(SharedBoarders, AGuestsPunchProvokesABat) {
  const Ref<EnemyBehaviour> bat = Call("Bat");
  room.StepSeconds(1.5f);
  room.On(0, [&] { bat->movement->SetWalkmapAgentPos(Guest()->Position() + Vector3(-2.5f, 0, -4)); });
  room.On(1, [] { Guest()->TransitionFSM("Attack"); });
  ASSERT_TRUE(PlayUntil(
      0, [&] { return bat->attacks->WarningCount() > 0; }, 1));
  EXPECT_TRUE(PlayUntil(
      1, [] { return Guest()->IsInState("Staggered"); }, 3));
}

TEST_F(SharedBoarders, AMolesHeapIsInAGuestsWayAndCannotBePunched) {
  int hits = 0;
  room.On(1, [&] { VariableGetter::GetMonsterHitEvent()->RegisterOnRaise([&] { ++hits; }); });
  Call("Mole");
  const auto isHeaped = [] { return static_cast<bool>(SceneManager::FindByName("Blockade")); };
  const auto punch = [&] {
    room.On(1, [] {
      const Vector3 place = Mirrors().First()->Position();
      const float side = place.x < 18 ? 1 : -1;
      Guest()->SetPosition(place + Vector3(side * 2, 0, 0));
      Guest()->direction = {-side, 0};
      Guest()->TransitionFSM("Attack");
    });
    room.StepSeconds(0.4f);
    return std::exchange(hits, 0);
  };
  ASSERT_TRUE(PlayUntil(0, isHeaped, 20));
  EXPECT_TRUE(PlayUntil(1, isHeaped, 0.5f));
  EXPECT_EQ(punch(), 0);

  ASSERT_TRUE(PlayUntil(
      0, [&] { return !isHeaped(); }, 10));
  EXPECT_TRUE(PlayUntil(
      1, [&] { return !isHeaped(); }, 0.5f));
  EXPECT_EQ(punch(), 1);
}

TEST_F(SharedBoarders, AGuestWhoIsDownedGetsUpOnEveryPeer) {
  const Ref<EnemyBehaviour> mite = Call("Mite");
  room.StepSeconds(1.1f);
  room.On(0, [&] {
    mite->movement->SetWalkmapAgentPos(Guest()->Position() + Vector3(0, 0, -2));
    mite->senses->AggroNewTarget(Guest());
  });
  ASSERT_TRUE(PlayUntil(
      0, [&] { return mite->attacks->isAttacking; }, 5));
  room.StepSeconds(0.6f);  // the blow falls at 0.7
  room.On(1, [] {
    Guest()->Health().SetCurrentHealth(1);
    Guest()->ExternalStagger();  // as from a punch on a shell, which the host's copy of the hero has missed
  });
  for (const int peer : {0, 1})
    ASSERT_TRUE(PlayUntil(
        peer, [] { return Guest()->IsDead(); }, 1))
        << peer;
  room.On(0, [&] { mite->TryGetDamaged(1000); });
  for (const int peer : {0, 1})
    EXPECT_TRUE(PlayUntil(
        peer, [] { return !Guest()->IsDead() && Guest()->IsInState("Idle"); }, 14))
        << peer;
}

TEST_F(SharedBoarders, ABoarderThatIsAboutToStrikeFlushesNoRedderForAGuest) {
  Call("Mite");
  float reddest[2] = {};
  for (int frame = 0; frame < 900; ++frame) {
    room.Step();
    for (const int peer : {0, 1})
      for (const Ref<EnemyBehaviour>& mite : room.On(peer, Mirrors))
        reddest[peer] = std::max(reddest[peer], mite->spriteRecolor->GetColor().r);
  }
  EXPECT_GT(reddest[0], 2);
  EXPECT_NEAR(reddest[1], reddest[0], 0.2f);
}

TEST_F(SharedBoarders, ADronesMirrorShowsItsShotAndIsNoDroneOfItsOwn) {
  Call("Drone");
  room.StepSeconds(1.5f);
  const auto drones = [] { return SpecialAttackDroneSet::GetActiveDroneSet()->Items(); };
  ASSERT_EQ(room.On(0, drones).Count(), 1);
  room.On(0, [&] { drones().First()->ShowShot("IceChain"); });
  room.StepSeconds(0.5f);
  EXPECT_EQ(room.On(1, [] { return Mirrors().First()->Find<SpecialAttackDroneController>()->Shot(); }), "IceChain");
}

TEST_F(SharedBoarders, TwentyOfThemCostFewBytes) {
  for (const char* kind : {"Mite", "Boar", "Spider", "Slinger", "Hopper"})
    for (int i = 0; i < 4; ++i) Call(kind);
  room.StepSeconds(3);
  ASSERT_EQ(room.On(1, Mirrors).Count(), 20);
  const uint64_t before = room.network.bytesSent;
  room.StepSeconds(5);
  const uint64_t traffic = (room.network.bytesSent - before) / 5;
  fmt::print("bytes a second with 20 boarders: {}\n", traffic);
  EXPECT_LT(traffic, 15000u);  // both ways, with two heroes who are knocked about
}

}  // namespace

}  // namespace gearlock
