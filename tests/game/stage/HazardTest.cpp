/*
 * Checks the troubles that befall a tank's inside: fire, ice, rust, ink, broken floor and worn
 * belts, and how players put them right. The host afflicts the tank, the player's own game moves
 * the hero and presses keys, and the result is then looked for in every game. The parametrised
 * suites choose the seat from which the player takes part. Further suites measure repair times,
 * send the host claims it has to refuse, and check two calculations without any stage at all.
 */
#include "engine/navigation/NavMesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/DifficultySettingExtension.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/data/registry/StringsVariable.h"
#include "game/gameplay/grab/ChannelableComponent.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/replication/CharacterPosSynch.h"
#include "game/stage/hazards/HazardBurn.h"
#include "game/stage/hazards/HazardBurnManager.h"
#include "game/stage/hazards/HazardFreeze.h"
#include "game/stage/hazards/HazardFreezeManager.h"
#include "game/stage/hazards/HazardInkManager.h"
#include "game/stage/hazards/HazardRust.h"
#include "game/stage/objects/Traps.h"
#include "game/tank/belts/PipeAssembler.h"
#include "game/tank/cannon/TankCannonStateChanger.h"
#include "game/tank/damage/InternalDamageController.h"
#include "game/tank/damage/InternalDamageView.h"
#include "game/tank/damage/InternalInteruptionController.h"
#include "game/tank/environment/TankEnvironmentObject.h"
#include "game/tank/portals/Portal.h"
#include "game/tank/tiles/ConveyorChargingStation.h"
#include "tests/game/stage/StagePlay.h"
#include "tests/support/Texts.h"

namespace gearlock {
namespace {

struct HazardTest : StagePlay {
  // True while the host lists any buff for the allies, whichever it is. It says something about
  // one hazard only if no other buff is active.
  bool IsAfflicted() {
    return OnHost([] { return !GameplayExtension::GetAllyBuff()->Values.IsEmpty(); });
  }

  // Tries the spots two units to each side of the place and takes the first with floor near it and
  // no fire within 1.5. For (10, 0, 10) the first try is (10, 0, 8). A fire at the place itself
  // doesn't rule a spot out, since even 0.45 nearer it is 1.55 away. If all four fail, the nearest
  // floor within 4 has to do.
  void StandBefore(Vector3 place) {
    const Vector3 stance = OnMine([&] {
      for (const Vector3& side : {Vector3(0, 0, -1), Vector3(1, 0, 0), Vector3(-1, 0, 0), Vector3(0, 0, 1)}) {
        const NavMeshHit floor = NavMesh::SamplePosition(place + side * 2, 0.45f);
        const auto isInFire = [&](const auto& fire) { return Distance(fire->Position(), floor.position) < 1.5f; };
        if (floor && !SceneManager::FindAll<HazardBurn>().Any(isInFire)) return floor.position;
      }
      return NavMesh::SamplePosition(place, 4).position;
    });
    Stand(stance, (place - stance).XZ().Normalized());
  }

  /// By the grab button, one after the other.
  template <class T>
  void MendAll(int count) {
    // The count must be the exact number of T at the start, since each round first checks how many
    // are left. A failed ASSERT leaves only this helper, and the calling test goes on.
    for (; count > 0; --count) {
      ASSERT_TRUE(AllCount<T>(count));
      // Asked anew each round, because the one found before is gone by now.
      StandBefore(OnHost([] { return SceneManager::FindFirst<T>()->Position(); }));
      SetKey(KeyCode::K, true);
      // The key stays down until every game has seen the count fall; the progress is checked on
      // the way, while the work is still unfinished.
      ASSERT_TRUE(AllSee([] {
        return SceneManager::FindAll<ChannelableComponent>().Any(
            [](const auto& point) { return point->ChannelProgress() > 0.2f; });
      })) << "everybody sees the work";
      ASSERT_TRUE(AllSee([&] { return SceneManager::FindAll<T>().Count() == count - 1; }, 3));
      SetKey(KeyCode::K, false);
      room.StepSeconds(0.5f);
    }
  }
};

TEST_P(HazardTest, PuttingOutTheLastFireEndsTheBurn) {
  Begin();
  OnHost([] { Afflict("Burn"); });
  ASSERT_TRUE(AllCount<HazardBurn>(1 + peers));
  // Both of these go to the other side. The total checked below is one more than the first, so
  // they must have added nothing here.
  OnHost([] { Afflict("Burn", false), Afflict("Burn", false); });  // the enemy's own fire is no business of ours
  OnHost([] { Afflict("Burn"); });
  ASSERT_TRUE(AllCount<HazardBurn>(2 + peers)) << "a second one only tops the fires up";
  MendAll<HazardBurn>(2 + peers);
  EXPECT_FALSE(IsAfflicted());
}

TEST_P(HazardTest, FireStaggersAHeroAndGoesOutUnderABelt) {
  Begin();
  OnHost([] { Afflict("Burn"); });
  // The place is noted before the belt lands on it, because the fire is gone afterwards. The count
  // then falls from 1 + peers to peers.
  const Vector3 fire = OnHost([] { return SceneManager::FindFirst<HazardBurn>()->Position(); });
  OnMine([&] { Hero().Warp(fire); });
  EXPECT_TRUE(room.StepUntil([&] { return OnMine([&] { return Hero().IsInState("Staggered"); }); }, 2));
  OnHost([&] { SceneManager::FindByName("Belt")->Find<GrabableComponent>()->ForceTossToPosition(fire); });
  room.StepSeconds(1);
  EXPECT_TRUE(AllCount<HazardBurn>(peers));
}

TEST_P(HazardTest, AFireThatIsMovedMovesForEverybody) {
  Begin();
  OnHost([] { Afflict("Burn"); });
  ASSERT_TRUE(AllCount<HazardBurn>(1 + peers));
  const Vector3 before = OnHost([] {
    const auto fire = SceneManager::FindFirst<HazardBurn>();
    const Vector3 place = fire->Position();
    SceneManager::FindFirst<HazardBurnManager>()->RepositionBurn(fire);
    return place;
  });
  EXPECT_TRUE(AllSee([&] {
    const auto fires = SceneManager::FindAll<HazardBurn>();
    // The number must stay the same while no fire remains within 1 of the old place. A game that
    // added the moved fire without removing the old one would fail on both.
    return fires.Count() == 1 + peers &&
           !fires.Any([&](const auto& fire) { return Distance(fire->Position(), before) < 1; });
  }));
}

TEST_P(HazardTest, AnIcicleTrapStrikesForEverybodyAtOnce) {
  Begin("Icehouse");
  const Vector3 trap = OnHost([] { return SceneManager::FindFirst<IcicleTrap>()->Position(); });
  OnMine([&] { Hero().Warp(trap); });
  EXPECT_TRUE(AllSee([&] {
    return SceneManager::FindAll<IcicleTrap>().Any([&](const auto& each) {
      // Each game has its own copy of the trap, so it is recognised by its place and not by
      // identity.
      return Distance(each->Position(), trap) < 0.1f && each->GetObject().FindChild("Icicles")->IsActiveSelf();
    });
  }));
  EXPECT_TRUE(room.StepUntil([&] { return OnMine([&] { return Hero().IsInState("Staggered"); }); }, 2));
}

TEST_P(HazardTest, IceNeverHidesAFire) {
  Begin();
  OnHost([] {
    Afflict("Burn"), Afflict("Freeze");
    SceneManager::FindFirst<HazardBurnManager>()->StartBurn(20);
    SceneManager::FindFirst<HazardFreezeManager>()->StartFreeze(20);
    // Starts and comparisons share one call on the host with no step between them, so nothing can
    // move or go out before the cells are compared.
    for (const auto& ice : SceneManager::FindAll<HazardFreeze>())
      for (const auto& fire : SceneManager::FindAll<HazardBurn>()) EXPECT_NE(CellOf(*ice), CellOf(*fire));
  });
}

TEST_P(HazardTest, FallingIceStaggersAHeroAndBreakingTheLastEndsTheFreeze) {
  Begin();
  OnHost([] { Afflict("Freeze"); });
  const Vector3 below = OnHost([] { return SceneManager::FindAll<HazardFreeze>().Last()->Position(); });
  OnMine([&] { Hero().Warp(below); });
  EXPECT_TRUE(room.StepUntil([&] { return OnMine([&] { return Hero().IsInState("Staggered"); }); }, 2));
  room.StepSeconds(1.2f);
  MendAll<HazardFreeze>(1 + peers);
  EXPECT_FALSE(IsAfflicted());
}

TEST_P(HazardTest, RustComesOffByHandOrWithItsBuff) {
  // A fitting whose renderer has a single material is bare and drops out; a coat shows as a
  // further material. The inner function copies the count because it is used after the outer one
  // has returned.
  const auto coated = [](int count) {
    return [count] {
      auto fittings = SceneManager::FindAll<TankEnvironmentObject>();
      fittings.RemoveWhere([](const auto& fitting) {
        return fitting->template FindBelow<MeshRenderer>()->SharedMaterials().Count() == 1;
      });
      return fittings.Count() == count;
    };
  };
  Begin();
  OnHost([] { Afflict("Corrosive"); });
  EXPECT_TRUE(AllSee(coated(3)));
  MendAll<HazardRust>(3);
  EXPECT_FALSE(IsAfflicted());
  EXPECT_TRUE(AllSee(coated(0)));

  // This time nobody works on the rust. The coats have to vanish on their own when the buff runs
  // out, within the longer limit of 13.
  OnHost([] { Afflict("Corrosive"); });
  EXPECT_TRUE(AllSee(coated(3)));
  EXPECT_TRUE(AllSee(coated(0), 13));
}

TEST_P(HazardTest, InkSplashesOnEveryScreen) {
  Begin();
  OnHost([] { Afflict("Ink"); });
  EXPECT_TRUE(
      AllSee([] { return SceneManager::FindFirst<HazardInkManager>()->Find<ParticleSystem>()->ParticleCount() > 0; }));
}

TEST_P(HazardTest, HitsBreakTheFloorAndRepairsHealTheTank) {
  Begin();
  OnHost([] {
    // Works with easy numbers: a healed share of 0.05 of 100 gives 5, and the trowel's 0.2 of that
    // gives 1 more. Two repairs must therefore bring 12.
    TankData::GetTankMaxHealth(false)->SetValue(100);
    TankData::GetTankHealth(false)->SetValue(85);
    LoadData<FloatVariable>("Variable/Stage/FloorDamage_Threshold")->SetValue(0.2f);
    LoadData<FloatVariable>("Variable/Stage/FloorDamage_SharePerSpot")->SetValue(0.1f);
    LoadData<FloatVariable>("Variable/Stage/FloorDamage_HealedShare")->SetValue(0.05f);
    BattleEffectVariable::Get()->AddEffect("Trowel", "Internal Damage Repair Bonus Percentage", 0.2);
    BattleEffectVariable::Get()->AddEffect("Joists", "Internal Damage Minimum Threshold Addition", 0.1);
  });
  for (const int damage : {20, 10}) {
    OnHost([&] { LoadData<GameEventInt>("Variable/Tank Battle/AllyTankDamageAny")->Raise(damage); });
    room.Step(3);
  }
  // Read after the hits and before the repairs, so the sum below holds whatever the hits have done
  // to the health.
  const int hurt = OnHost([] { return TankData::GetTankHealth(false)->Value(); });
  const auto counted = [](int count) {
    return [count] { return LoadData<IntVariable>("Variable/Stage/FloorDamage_Count")->Value() == count; };
  };
  int repairs = 0;
  OnMine([&] {
    LoadData<GameEvent>("EventTrigger/Gameplay/Trigger_Gameplay_Floor_Repaired")->RegisterOnRaise([&] { ++repairs; });
  });
  EXPECT_TRUE(AllSee(counted(2)));
  MendAll<InternalDamageView>(2);
  EXPECT_TRUE(AllSee(counted(0)));
  EXPECT_EQ(repairs, 2);
  EXPECT_TRUE(AllSee([&] { return TankData::GetTankHealth(false)->Value() == hurt + 2 * (5 + 1); }))
      << "a trowel adds a fifth";
  OnHost([] {
    // A heal of 6 would take 99 to 105 but has to stop at 100. At 0 it must change nothing.
    for (const auto& [health, healed] : {std::pair(99, 100), std::pair(0, 0)}) {
      TankData::GetTankHealth(false)->SetValue(health);
      SceneManager::FindFirst<InternalDamageController>()->HealTank();
      EXPECT_EQ(TankData::GetTankHealth(false)->Value(), healed) << "never above the most, and a wreck stays one";
    }
  });
}

TEST_P(HazardTest, TheFloorBreaksNeitherUnderFireOrIceNorTwiceInOneCell) {
  Begin();
  OnHost([] {
    for (const char* buff : {"Burn", "Freeze"}) Afflict(buff);
  });
  room.StepSeconds(0.5f);
  OnHost([] {
    // Asks twice for 100 spots, so that the second round meets a floor already broken by the
    // first.
    for (int round = 0; round < 2; ++round) SceneManager::FindFirst<InternalDamageController>()->SpawnDamagedTiles(100);
    List<Vector2Int> cells;
    for (const auto& trouble : SceneManager::FindAll<ChannelableComponent>()) cells.Add(CellOf(*trouble));
    // More troubles than broken spots means that fire or ice is among them. Without this the
    // comparison of cells could pass with floor spots alone.
    EXPECT_GT(cells.Count(), SceneManager::FindAll<InternalDamageView>().Count());
    for (const Vector2Int& cell : cells) EXPECT_EQ(std::ranges::count(cells, cell), 1);
  });
}

TEST_P(HazardTest, AnInterruptionWearsABeltAndTheStationMendsIt) {
  const auto worn = [] {
    return SceneManager::FindAll<PipeAssembler>().Any([](const auto& belt) { return belt->IsWarning(); });
  };
  Begin();
  OnHost([] { GameplayExtension::GetInteruptionStartEvent()->Raise(1); });
  ASSERT_TRUE(AllSee(worn));
  OnHost([] {
    for (const auto& belt : SceneManager::FindAll<PipeAssembler>())
      if (belt->IsWarning()) belt->CompGrabable()->ForceTossToPosition(Cell(7, 4));
  });
  room.StepSeconds(2);

  // The first press takes up the worn belt and the second lays it on the station. The belt must
  // still be worn right after that, and be mended in every game a little later.
  Stand({22.5f, 0, 10.5f}, {0, 1});
  Hold(KeyCode::K);
  Stand({22.2f, 0, 7.5f}, {-1, 0});
  Hold(KeyCode::K);
  EXPECT_TRUE(OnMine(worn)) << "it takes its time";
  EXPECT_TRUE(AllSee([&] { return !worn(); }, 4));
  // Takes the belt off the station again, so that none may still be charging.
  Hold(KeyCode::K);
  EXPECT_FALSE(OnHost([] {
    return SceneManager::FindAll<PipeAssembler>().Any([](const auto& belt) { return belt->IsCharging(); });
  })) << "off the station it wears again";
}

INSTANTIATE_TEST_SUITE_P(, HazardTest, kEverySeat, NameOfSeat);

// Inherits the helpers but not the tests: those registered for HazardTest run only with that
// suite's seats.
struct RepairTest : HazardTest {
  template <class T>
  float SecondsToMendOne() {
    // Counts on the host and also takes both times there, so the delay of another game's clock
    // can't distort the result. If nothing is mended within the limit, the expectation fails and
    // the time waited is returned all the same.
    const auto count = [] { return SceneManager::FindAll<T>().Count(); };
    const int before = OnHost(count);
    StandBefore(OnHost([] { return SceneManager::FindFirst<T>()->Position(); }));
    const float start = OnHost(Time::Now);
    SetKey(KeyCode::K, true);
    EXPECT_TRUE(room.StepUntil([&] { return OnHost(count) < before; }, 20));
    SetKey(KeyCode::K, false);
    return OnHost(Time::Now) - start;
  }
};

TEST_P(RepairTest, TakesAsLongAsTheDifficultyAndRelicsSay) {
  Begin();
  const auto secondsAt = [&](float slowness) {
    OnHost([&] {
      DifficultySettingExtension::CurrentSetting()->IntraTankInteractionTimeMultiplier = slowness;
      // Clears the buffs on both sides of any former run, so each measurement starts with fresh
      // hazards.
      for (const auto& side : SceneManager::FindAll<TankBuffController>()) side->ClearBuff();
    });
    room.StepSeconds(0.2f);
    OnHost([] {
      Afflict("Burn"), Afflict("Freeze");
      SceneManager::FindFirst<InternalDamageController>()->SpawnDamagedTiles(1);
    });
    room.StepSeconds(1.5f);
    // Braces evaluate from left to right, so fire is mended first, then ice, then floor. The last
    // check relies on this order when it takes back() for the floor.
    return std::array{SecondsToMendOne<HazardBurn>(), SecondsToMendOne<HazardFreeze>(),
                      SecondsToMendOne<InternalDamageView>()};
  };
  const auto usual = secondsAt(1), slow = secondsAt(3);
  // The multiplier is three, but more than twice the time is enough, which leaves room for
  // whatever part of the measurement doesn't grow with it.
  for (size_t kind = 0; kind < usual.size(); ++kind) EXPECT_GT(slow[kind], 2 * usual[kind]) << kind;
  // The relic takes 0.6 off the floor repair alone. Requiring a gain of 0.4 leaves a margin for
  // the length of a frame.
  OnHost([] { BattleEffectVariable::Get()->AddEffect("Quick mending", "Internal Damage Repair Time Addition", -0.6); });
  EXPECT_LT(secondsAt(1).back(), usual.back() - 0.4f);
}

INSTANTIATE_TEST_SUITE_P(, RepairTest, testing::Values(Seat::Alone), NameOfSeat);

// Here the player sits at a client and calls the network methods directly, making claims that its
// hero's real place doesn't bear out. The host has to judge them by what it knows itself.
struct ClientHazardTest : HazardTest {
  /// The one by the cannon.
  static Vector3 FarLever() { return SceneManager::FindAll<TankCannonStateChanger>().Last()->Position(); }
};

TEST_P(ClientHazardTest, TheHostBelievesNoRepairFromAfar) {
  Begin();
  OnHost([] { Afflict("Corrosive"); });
  Stand({28.5f, 0, 4.5f}, {0, 1});
  OnMine([this] {
    const Vector3 stand = Hero().Position();
    // For each point the client first claims the work from where it stands, then says it has moved
    // there and claims it again. No time passes between these calls, so the leap can't be a real
    // walk, and all three coats must remain.
    for (const auto& point : SceneManager::FindAll<ChannelableComponent>()) {
      point->RPC_FinishHazard();
      Hero().characterPosSynch->RPCCommandMoveTo(point->Position());
      point->RPC_FinishHazard();
      Hero().characterPosSynch->RPCCommandMoveTo(stand);
    }
  });
  room.StepSeconds(1);
  EXPECT_TRUE(AllCount<HazardRust>(3));
}

TEST_P(ClientHazardTest, NoSlamFromAfarWorksTheLever) {
  Begin();
  const Vector3 lever = OnHost(FarLever);
  const auto isAimingUp = [] { return TankData::GetTankIsAimUp(false)->Value(); };
  Stand({7.5f, 0, 4.5f}, {0, -1});
  OnHost([] { ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(), {7.5f, 0, 1.5f}, 0, {}); });
  room.StepSeconds(1);
  Hold(KeyCode::K);
  // The host must see the item in hand first. Otherwise the requests below could fail merely for
  // want of an item and would prove nothing about distance.
  ASSERT_TRUE(OnHost([&] { return Hero().IsHoldingItem(); }));
  const bool wasAimingUp = OnHost(isAimingUp);
  // Players count from one, so this is the client's own player. What is wrong with the requests is
  // the distance to the lever and not the sender.
  const int id = me + 1;
  OnMine([&] { Hero().characterPosSynch->RPCRequestDropItemAt(id, lever); });
  room.StepSeconds(0.5f);
  EXPECT_EQ(OnHost(isAimingUp), wasAimingUp);
  OnMine([&] { Hero().characterPosSynch->RPCSlamDunkTo(id, lever); });
  room.StepSeconds(3);
  EXPECT_EQ(OnHost(isAimingUp), wasAimingUp);
}

TEST_P(ClientHazardTest, NoBlowFromAfarWorksTheLever) {
  Begin();
  const auto isAimingUp = [] { return TankData::GetTankIsAimUp(false)->Value(); };
  const Vector3 lever = OnHost(FarLever);
  Stand({7.5f, 0, 4.5f}, {0, 1});
  const bool wasAimingUp = OnHost(isAimingUp);
  for (int blow = 0; blow < 5; ++blow) {
    OnMine([&] {
      CharacterPosSynch& synch = *Hero().characterPosSynch;
      // Says in one go that the hero faces the lever, stands two units before it and strikes. Two
      // steps later it gives its real place again. Five attempts must leave the aim as it was,
      // checked after each.
      synch.RPCSetDirection(me + 1, 0, 1);
      synch.RPCCommandMoveTo(lever - Vector3(0, 0, 2));
      synch.RPC_CharacterFSM_SetState(me + 1, "Action", "Attacking");
    });
    room.Step(2);
    OnMine([&] { Hero().characterPosSynch->RPCCommandMoveTo(Hero().Position()); });
    room.StepSeconds(1);
    EXPECT_EQ(OnHost(isAimingUp), wasAimingUp);
  }
}

TEST_P(ClientHazardTest, NobodyPunchesTheLeverFasterThanHandsCan) {
  Begin();
  const auto isAimingUp = [] { return TankData::GetTankIsAimUp(false)->Value(); };
  const Vector3 lever = OnHost(FarLever);
  Stand(lever - Vector3(0, 0, 2), {0, 1});
  int flips = 0;
  // Every frame goes back to Idle and attacks anew, so 300 blows are claimed from a place where
  // the hero really stands. Some must work, or the upper limit would mean nothing, but fewer than
  // 60 may turn the lever.
  for (int frame = 0; frame < 300; ++frame) {
    OnMine([&] {
      for (const char* state : {"Idle", "Attacking"})
        Hero().characterPosSynch->RPC_CharacterFSM_SetState(me + 1, "Action", state);
    });
    const bool before = OnHost(isAimingUp);
    room.Step();
    flips += OnHost(isAimingUp) != before;
  }
  EXPECT_GT(flips, 0);
  EXPECT_LT(flips, 60);
}

INSTANTIATE_TEST_SUITE_P(, ClientHazardTest, testing::Values(Seat::Client), NameOfSeat);

TEST(FloorDamage, CountsSpotsInSinglePrecision) {
  const auto spots = &InternalDamageModel::CalculateRepairTileCount;
  // A loss of exactly the threshold, 0.25, breaks nothing, and one point more breaks the first
  // spot.
  EXPECT_EQ(spots(75, 100, 0.25f, 0.1f), 0);
  EXPECT_EQ(spots(74, 100, 0.25f, 0.1f), 1);
  // On paper the loss of 0.3 less the threshold of 0.1 is two shares of 0.1, yet 3 is expected.
  // Calculating in double or rounding differently could change this answer.
  EXPECT_EQ(spots(70, 100, 0.1f, 0.1f), 3);
  // The 0.8 beyond the threshold makes 3.2 shares of 0.25, and the part left over counts as a
  // whole spot. The two cases after it, no health at all and a share of zero, must give 0 although
  // each would mean dividing by zero.
  EXPECT_EQ(spots(0, 100, 0.2f, 0.25f), 4);
  EXPECT_EQ(spots(0, 0, 0.2f, 0.25f), 0);
  EXPECT_EQ(spots(0, 100, 0.2f, 0), 0);
}

TEST(Interruption, SpendsItsStrengthByTheStage) {
  const std::string portal = "Modifier_Portal", weight = "Modifier_WeightLimit";
  const InternalInteruptionModel model{.conveyorCost = 0.5f, .portalCost = 1, .monsterBufferPerStrength = 2};
  // A strength of 1.25 buys 2.5 belts at 0.5 each and 1.75 buys 3.5, yet 2 and 4 are expected:
  // halves go to the even number. With portals in the stage, 1.5 pays 1 for a portal and the
  // remaining 0.5 for a belt, while 0.5 can't pay for a portal and buys a belt. Under a weight
  // limit the strength goes into the buffer at 2 apiece, so 1.5 gives 3, or 1 once a portal is
  // paid. Negative strength buys nothing.
  const struct {
    float strength;
    List<std::string> modifiers;
    InternalBrokenResult result;
  } cases[] = {{1.25f, {}, {2}},
               {1.75f, {}, {4}},
               {-1, {}, {}},
               {1.5f, {portal}, {1, 1}},
               {0.5f, {portal}, {1, 0}},
               {1.5f, {weight}, {0, 0, false, 3}},
               {1.5f, {portal, weight}, {0, 1, false, 1}}};
  for (const auto& [strength, modifiers, result] : cases)
    EXPECT_EQ(model.CalculateInteruption(strength, modifiers), result) << strength;
  // Belts that cost nothing would mean dividing by zero; the answer has to be an empty result.
  EXPECT_EQ(InternalInteruptionModel{.conveyorCost = 0}.CalculateInteruption(1, {}), InternalBrokenResult());
}

}  // namespace
}  // namespace gearlock
