#include <ranges>
#include <set>

#include "engine/navigation/NavMeshObstacle.h"
#include "engine/physics/Collider.h"
#include "engine/render/Mesh.h"
#include "engine/render/SpriteRenderer.h"
#include "game/character/CharacterHands.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/DifficultySettingExtension.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/gameplay/items/ItemDispenserView.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/gameplay/items/ItemResourceView.h"
#include "game/modifier/ModifierData.h"
#include "game/replication/mirrors/MirroredLook.h"
#include "game/stage/GameStageManager.h"
#include "game/tank/belts/BeltSystemManagerSetting.h"
#include "game/tank/belts/ConnectibleSet.h"
#include "game/tank/belts/ConveyorBeltSet.h"
#include "game/tank/belts/PipeAssembler.h"
#include "game/tank/belts/PowerReceiver.h"
#include "game/tank/cannon/SkidMark.h"
#include "game/tank/portals/Portal.h"
#include "game/tank/scrap/ProjectileBlueprintController.h"
#include "game/tank/scrap/ProjectileBlueprintItemSet.h"
#include "game/tank/scrap/ProjectileBluprintItem.h"
#include "game/tank/scrap/RecycletronMover.h"
#include "game/tank/scrap/ScrapAbsorber.h"
#include "game/tank/scrap/ScrapColorQueue.h"
#include "game/tank/tiles/ConveyorChargingStation.h"
#include "game/tank/tiles/ConveyorChargingStationManager.h"
#include "game/tank/tiles/ConveyorHologramResultBox.h"
#include "game/tank/tiles/Trampoline.h"
#include "game/tank/tiles/WeightLimitCounter.h"
#include "game/tank/tiles/WeightLimitTile.h"
#include "tests/game/stage/StagePlay.h"
#include "tests/support/Texts.h"

namespace gearlock {
namespace {

struct TilesTest : StagePlay {
  void Dispense(const std::string& projectile = "EmberShell") {
    OnHost([&] {
      ItemDispenserView::GetRandomActiveDispenser()->DispenseItem(
          Make<ItemResourceInstanceData>(LoadData<ItemResourceData>("Projectiles/" + projectile)));
    });
  }
  /// What the cannon fires next; empty when nothing comes.
  std::string NextShot() {
    const Shared<Record> listening = Make<Record>();
    std::string shot;
    OnHost([&] {
      VariableGetter::GetEventAllyShoot()->RegisterOnRaise(
          {listening.Get(), [&](Shared<ItemResourceInstanceData> data) { shot = data->currentData->GetID(); }});
    });
    room.StepUntil([&] { return !shot.empty(); }, 12);
    return shot;
  }
  static Ref<PipeAssembler> BeltOn(int x, int y) {
    return GlobalConstant::instance()->conveyorBeltSetAllGrounded->FindOnGridPosition({x, y});
  }
  static std::function<bool()> BrokenPortals(int count) {
    return [count] {
      return std::count_if(Portal::activePortals->begin(), Portal::activePortals->end(),
                           [](const auto& portal) { return portal->IsBroken(); }) == count;
    };
  }
};

TEST_P(TilesTest, WarnedPortalsCarryOnceMoreAndAreMendedByHand) {
  Begin("Portal");
  OnHost([] { GameplayExtension::GetInteruptionBreakPortalEvent()->Raise(2); });
  Stand({10.5f, 0, 10.5f}, {1, 0});
  SetKey(KeyCode::D, true);
  EXPECT_TRUE(AllSee([&] { return Hero().Position().x > 20; }));
  SetKey(KeyCode::D, false);
  ASSERT_TRUE(AllSee(BrokenPortals(2)));

  Stand({22, 0, 16.5f}, {-1, 0});
  Hold(KeyCode::K, 2);
  ASSERT_TRUE(AllSee(BrokenPortals(0)));

  OnHost([] { GameplayExtension::GetInteruptionBreakPortalEvent()->Raise(2); });
  room.StepSeconds(0.5f);
  Hold(KeyCode::A, 0.4f);
  ASSERT_TRUE(AllSee(BrokenPortals(2)));
  Stand({22, 0, 16.5f}, {-1, 0});
  Hold(KeyCode::K, 2);
  EXPECT_TRUE(AllSee(BrokenPortals(0))) << "a second time too";
}

TEST_P(TilesTest, EverybodySeesAHeroShrinkIntoAPortalAndGrowOutOfIt) {
  Begin("Portal");
  Stand({10.5f, 0, 10.5f}, {1, 0});
  SetKey(KeyCode::D, true);
  const auto size = [&] { return Hero().GetObject().LocalScale().x; };
  List<float> smallest(peers);
  for (float& each : smallest) each = 1;
  for (int frame = 0; frame < 120; ++frame, room.Step())
    for (int peer = 0; peer < peers; ++peer) smallest[peer] = std::min(smallest[peer], room.On(peer, size));
  for (const float each : smallest) EXPECT_LT(each, 0.1f);
  EXPECT_TRUE(AllSee([&] { return size() == 1; }));
}

TEST_P(TilesTest, WhatAHeroCatchesOrLosesInAPortalKeepsItsSize) {
  Begin("Portal");
  const Ref<ProjectileScrapController> scrap = OnHost(
      [] { return ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(), Cell(4, 1), 0); });
  const auto size = [&] { return Hero().GetObject().LocalScale().x; };
  for (const bool isCaught : {true, false}) {
    Stand({10.5f, 0, 10.5f}, {1, 0});
    SetKey(KeyCode::D, true);
    ASSERT_TRUE(room.StepUntil([&] { return OnHost(size) < 0.5f; }, 2));
    SetKey(KeyCode::D, false);
    OnHost([&] {
      if (isCaught)
        Hero().itemGrabber()->GrabItem(scrap->compGrabable());
      else
        Hero().itemGrabber()->ReleaseItem();
    });
    EXPECT_TRUE(AllSee([&] { return size() == 1; }));
    EXPECT_EQ(scrap->GetObject().LocalScale(), Vector3::One());
  }
}

TEST_P(TilesTest, APortalTakesNobodyWhoAimsBesideIt) {
  Begin("Portal");
  const Vector3 mouth{12.6f, 0, 10.2f};
  Stand(mouth, {0, 1});
  Hold(KeyCode::H);
  Hold(KeyCode::D);  // steers the aim
  EXPECT_TRUE(AllSee([&] { return Distance(Hero().Position(), mouth) < 1; }));
}

TEST_P(TilesTest, APortalTakesWhoeverPushesAgainstItEvenIfTheFeetAreBesideIt) {
  Begin("Portal");
  for (const auto& [z, isTaken] : {std::pair(8.4f, true), {12.6f, true}, {7.5f, false}, {13.5f, false}}) {
    Stand({11, 0, z}, {1, 0});
    Hold(KeyCode::D, 0.6f);
    EXPECT_EQ(OnMine([&] { return Hero().Position().x > 18; }), isTaken) << z;
  }
}

TEST_P(TilesTest, APortalPassesAShotOnAndHealsByItself) {
  Begin("Portal");
  OnHost([] { GameplayExtension::GetInteruptionBreakPortalEvent()->Raise(2); });
  int passes = 0;
  OnMine([&] {
    LoadData<GameEvent>("EventTrigger/Gameplay/Trigger_Gameplay_Portal_Enter")->RegisterOnRaise([&] { ++passes; });
  });
  Dispense();
  EXPECT_EQ(NextShot(), "EmberShell");
  EXPECT_EQ(passes, 1);
  EXPECT_TRUE(AllSee(BrokenPortals(2)));
  Dispense();
  room.StepSeconds(5);
  EXPECT_EQ(passes, 1) << "a broken one takes nothing";
  EXPECT_TRUE(AllSee(BrokenPortals(0), 20));
}

TEST_P(TilesTest, OverloadedPlatesThrowEverythingOffUnlessRelieved) {
  const auto shows = [](std::string text) { return [text] { return WeightLimitCounter::Instance->Text() == text; }; };
  Begin("WeightLimit");
  OnHost([] { DifficultySettingExtension::CurrentSetting()->WeightLimitExtraWarningTick = 3; });
  // The line's belts leave some room.
  ASSERT_TRUE(AllSee([] { return std::atoi(WeightLimitCounter::Instance->Text().c_str()) > 0; }));
  const int spare = OnMine([] { return std::atoi(WeightLimitCounter::Instance->Text().c_str()); });
  OnHost([&] {
    for (const int x : std::vector{4, 8, 5, 7} | std::views::take(spare))
      ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(), Cell(x, 5), 0, {})
          ->CheckAndAddTileEffector();
  });
  ASSERT_TRUE(AllSee(shows("0")));

  OnMine([&] { Hero().Warp(Cell(5, 4)); });
  ASSERT_TRUE(AllSee(shows("!!!")));
  room.StepSeconds(1.2f);  // an easier game leaves time for that
  Stand(Cell(2, 4), {1, 0});
  room.StepSeconds(1);
  EXPECT_TRUE(AllSee(shows("0")));

  OnMine([&] { Hero().Warp(Cell(5, 4)); });
  EXPECT_TRUE(room.StepUntil([&] { return OnMine([&] { return Hero().IsInState("Staggered"); }); }, 3));
  EXPECT_TRUE(AllSee([] { return !BeltOn(6, 3) && !BeltOn(7, 3); }));
}

TEST_P(TilesTest, AMachineThatBeginsOnThePlatesWeighsOnThem) {
  const auto spare = [] { return std::atoi(WeightLimitCounter::Instance->Text().c_str()); };
  const auto isOnPlates = [] {
    return std::ranges::any_of(std::views::iota(4, 9), [](int x) { return BeltOn(x, 4) || BeltOn(x, 5); });
  };
  Begin("WeightLimit");
  const int before = OnHost(spare);
  OnHost([&] {
    for (int i = 0; i < 84 && !isOnPlates(); ++i)
      LoadData<ModifierData>("Variable/Modifiers/Type/Upgrader")
          ->OnEnterStage(GameStageManager::currentActiveStage(), {});
  });
  EXPECT_TRUE(AllSee([&] { return isOnPlates() && spare() == before - 1; }));
}

TEST_P(TilesTest, AHologramFollowsItsScannedBeltAndWearsIt) {
  const auto holograms = [](int count) {
    return [count] { return static_cast<bool>(BeltOn(5, 3)) + static_cast<bool>(BeltOn(6, 3)) == count; };
  };
  Begin("Hologram");
  ASSERT_TRUE(AllSee(holograms(2)));
  Stand(OnMine([] { return Cell(4, 0) + Vector3(0, 0, 0.8f); }), {0, 1});
  Hold(KeyCode::K, 0.6f);  // the line runs through what it shows
  EXPECT_TRUE(AllSee(holograms(1)));
  Hold(KeyCode::K);
  ASSERT_TRUE(AllSee(holograms(2)));

  OnHost([] { BeltOn(4, 1)->ForceWarningBreak(); });
  for (int shot = 0; shot < 3; ++shot) {
    Dispense();
    ASSERT_EQ(NextShot(), "EmberShell");
  }
  const auto broken = [] { return BeltOn(5, 3)->IsBreak() ? BeltOn(5, 3) : BeltOn(6, 3); };
  EXPECT_TRUE(AllSee([&] { return BeltOn(4, 1)->IsBreak() && BeltOn(5, 3)->IsBreak() != BeltOn(6, 3)->IsBreak(); }));

  int mendings = 0;
  OnMine([&] { PipeAssembler::GetRepairEvent()->RegisterOnRaise([&] { ++mendings; }); });
  OnHost([&] { broken()->CopyBreakStateFrom(BeltOn(4, 2)); });  // it shows another belt now
  EXPECT_TRUE(AllSee([&] { return !broken()->IsBreak(); }));
  EXPECT_EQ(mendings, 0);
}

TEST_P(TilesTest, AShuffleLeavesEachStationABoxOfItsOwn) {
  Begin("Hologram");
  for (int shuffle = 0; shuffle < 6; ++shuffle) {
    OnHost([] {
      GameplayExtension::GetInteruptionHologramShuffleEvent()->Raise();
      const auto boxes = SceneManager::FindAll<ConveyorHologramResultBox>();
      EXPECT_TRUE(boxes[0]->PairedScanStation && boxes[1]->PairedScanStation);
      EXPECT_NE(boxes[0]->PairedScanStation, boxes[1]->PairedScanStation);
    });
  }
  Dispense();
  EXPECT_EQ(NextShot(), "EmberShell");
}

TEST_P(TilesTest, ScatteredStationsStandOnTheSameCellsForEverybody) {
  const auto cells = [] {
    std::set<std::pair<int, int>> taken;
    for (const auto& station : SceneManager::FindAll<ConveyorChargingStation>())
      taken.emplace(CellOf(*station).x, CellOf(*station).y);
    return taken;
  };
  Begin();
  OnHost([] {
    BeltSystemManagerSetting::Instance()->convBeltIsRechargable = true;
    SceneManager::FindFirst<ConveyorChargingStationManager>()->RandomizeStation();
  });
  EXPECT_TRUE(AllCount<ConveyorChargingStation>(5));
  EXPECT_EQ(OnMine(cells), OnHost(cells));
}

TEST_P(TilesTest, AShotCrossesTheGapsOnlyByTrampoline) {
  Begin("Trampoline");
  Stand(OnMine([] { return Cell(3, 1); }), {0, 1});
  Hold(KeyCode::K);
  Hold(KeyCode::K);
  Dispense();
  EXPECT_EQ(NextShot(), "EmberShell") << "taken up and put back";
  EXPECT_TRUE(AllSee([] {
    return !Trampoline::Active().Any(
        [](const auto& one) { return !one->template Find<NavMeshObstacle>()->IsEnabled(); });
  })) << "and in the way again";
  Hold(KeyCode::K);
  Stand(OnMine([] { return Cell(3, 0); }), {0, -1});
  Dispense();
  EXPECT_EQ(NextShot(), "");
}

TEST_P(TilesTest, NoMachineThatCanBeCarriedBeginsOnATrampoline) {
  Begin("Trampoline");
  OnHost([] {
    for (int i = 0; i < 84; ++i)
      LoadData<ModifierData>("Variable/Modifiers/Type/Upgrader")
          ->OnEnterStage(GameStageManager::currentActiveStage(), {});
  });
  EXPECT_TRUE(AllSee([] { return static_cast<bool>(BeltOn(4, 0)); }));
  OnMine([] {
    for (const auto& spring : Trampoline::Active()) EXPECT_FALSE(BeltOn(CellOf(spring).x, CellOf(spring).y));
  });
}

TEST_P(TilesTest, OneRecyclerWorksAndEverybodySeesItMove) {
  const auto open = [] {
    List<Vector2Int> cells;
    for (const auto& spot : SceneManager::FindAll<RecycletronMover>())
      if (spot->Find<GrabableAbsorber>()->IsEnabled()) cells.Add(CellOf(*spot));
    return cells;
  };
  const auto isOneLit = [](bool isOpen) {
    return SceneManager::FindAll<ScrapAbsorber>(true).Any([&](const auto& recycler) {
      return recycler->IsEnabled() == isOpen && recycler->GetObject().FindChild("Light")->IsActiveSelf();
    });
  };
  Begin("Recycler");
  const List<Vector2Int> first = OnHost(open);
  ASSERT_EQ(first.Count(), 1);
  EXPECT_TRUE(AllSee([&] { return open() == first; }));
  OnHost([] {
    using Piece = ProjectileScrapController;
    ScrapAbsorber::GetRandomActiveAborber()->AbsorbScrap(
        Piece::Spawn(Piece::GetScrapPrefab(), Cell(4, 1), 0)->compGrabable());
  });
  EXPECT_TRUE(AllSee([&] { return isOneLit(true); }));
  for (int recipe = 0; recipe < 3 && OnHost(open) == first; ++recipe)
    OnHost([] { LoadData<GameEvent>("EventTrigger/Gameplay/Trigger_Gameplay_Blueprint_Success")->Raise(); });
  const List<Vector2Int> next = OnHost(open);
  EXPECT_TRUE(next.Count() == 1 && next != first);
  EXPECT_TRUE(AllSee([&] { return open() == next && !isOneLit(false); }));
}

TEST_P(TilesTest, ADownwardShotKnocksOverWhoeverStandsOnTheSkidMark) {
  const auto isHit = [&] { return OnMine([&] { return Hero().IsInState("Staggered"); }); };
  Begin();
  Stand(OnMine([] { return Cell(6, 0); }), {0, 1});
  for (const bool isUp : {true, false}) {
    OnHost([&] { TankData::GetTankIsAimUp(false)->SetValue(isUp); });
    Dispense();
    EXPECT_EQ(room.StepUntil(isHit, 9), !isUp);
  }
}

TEST_P(TilesTest, EverybodySeesThatAShotOnTheBeltsBurns) {
  const auto flames = [](bool areThere) {
    return [=] {
      return areThere == SceneManager::FindAll<MirroredLook>().Any(
                             [](const auto& look) { return look->Name().starts_with("OnBeltBurn"); });
    };
  };
  Begin();
  Dispense("BlazeBomb");
  EXPECT_TRUE(AllSee(flames(true)));
  EXPECT_TRUE(AllSee(flames(false), 10));
}

INSTANTIATE_TEST_SUITE_P(, TilesTest, kEverySeat, NameOfSeat);

struct FoundryTest : TilesTest {};

TEST_P(FoundryTest, TheCombinerMakesOneOfTwoOrGivesTheOlderBack) {
  Begin("Foundry");
  OnHost([] { BeltOn(5, 2)->CompConnectible()->ChangeState(BeltOn(4, 2)->CompConnectible()->connectibleState); });
  Dispense("IceSpike");
  OnHost([] { SceneManager::FindFirst<ItemResourceView>()->Upgrade(); });
  room.StepSeconds(1);
  Dispense("EmberShell");
  EXPECT_EQ(NextShot(), "Glacier");
  Dispense("SparkCell");
  EXPECT_EQ(NextShot(), "Ramrod");
  Dispense("IceSpike");
  room.StepSeconds(1);
  Dispense("IceSpike");
  EXPECT_EQ(NextShot(), "Glacier") << "nothing of the two before is left in it";
}

TEST_P(FoundryTest, ACrewsShotClockGetsBackWhatTheCombinerTakes) {
  Begin("Foundry");
  OnHost([] { BeltOn(5, 2)->CompConnectible()->ChangeState(BeltOn(4, 2)->CompConnectible()->connectibleState); });
  bool isBack = false;
  OnHost([&] {
    const auto card = Make<ItemResourceInstanceData>(LoadData<ItemResourceData>("Projectiles/IceSpike"));
    card->SetupEvent({}, {}, [&](const auto&) { isBack = true; });
    ItemDispenserView::GetRandomActiveDispenser()->DispenseItem(card);
  });
  EXPECT_EQ(room.StepUntil([&] { return isBack; }, 8), peers > 1);
}

TEST_P(FoundryTest, TheFurnaceMeltsScrapButNoBelt) {
  Begin("Foundry");
  const Ref<PipeAssembler> belt = OnHost([] { return BeltOn(8, 3); });
  const Ref<SceneObject> anvil = OnHost([] { return SceneManager::FindByName("Foundry/Anvil"); });
  for (const Ref<GrabableComponent>& part : {belt->CompGrabable(), anvil->Find<GrabableComponent>()}) {
    OnHost([&] { part->ForceTossToPosition(Cell(10, 0)); });
    room.StepSeconds(4);
  }
  bool isBack = false;
  OnHost([&] {
    const auto card = Make<ItemResourceInstanceData>(LoadData<ItemResourceData>("Projectiles/IceSpike"));
    card->SetupEvent({}, {}, [&](const auto&) { isBack = true; });
    const auto piece = ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(), Cell(5, 0), 0, {});
    piece->Init(card);
    piece->compGrabable()->ForceTossToPosition(Cell(10, 0));
  });
  room.StepSeconds(1);
  EXPECT_TRUE(AllCount<ProjectileScrapController>(0));
  EXPECT_TRUE(isBack) << "the card, to a crew's Shot Clock";
  EXPECT_TRUE(OnHost([&] { return belt && CellOf(*belt) != Vector2Int(10, 0); }));
  EXPECT_TRUE(OnHost([&] { return anvil && CellOf(anvil->Position()) != Vector2Int(10, 0); }));
}

TEST_P(FoundryTest, WeightOnThePlateLowersTheGateToTheSecondAimSwitch) {
  Begin("Foundry");
  const auto isBarred = [] { return SceneManager::FindByName("Foundry/Gate")->Find<Collider>()->IsEnabled(); };
  const auto isAimingUp = [] { return TankData::GetTankIsAimUp(false)->Value(); };
  Stand(Cell(3, 0), {-1, 0});
  EXPECT_TRUE(AllSee([&] { return !isBarred(); }));
  Stand(Cell(3, 1), {-1, 0});
  EXPECT_TRUE(AllSee(isBarred));

  OnHost([] { SceneManager::FindByName("Foundry/Anvil")->Find<GrabableComponent>()->ForceTossToPosition(Cell(3, 0)); });
  room.StepSeconds(2);
  EXPECT_TRUE(AllSee([&] { return !isBarred(); }));
  const bool wasAimingUp = OnHost(isAimingUp);
  Stand(Cell(1, 0) - Vector3(1, 0, 0), {-1, 0});
  Hold(KeyCode::J);
  EXPECT_NE(OnHost(isAimingUp), wasAimingUp);
}

TEST_P(FoundryTest, TheGatesLockNobodyIn) {
  Begin("Foundry");
  const auto throwAnvilTo = [&](Vector3 place) {
    OnHost([&] { SceneManager::FindByName("Foundry/Anvil")->Find<GrabableComponent>()->ForceTossToPosition(place); });
    room.StepSeconds(2);
  };
  throwAnvilTo(Cell(3, 0));
  Stand(Cell(1, 0) - Vector3(1, 0, 0), {-1, 0});
  throwAnvilTo(Cell(3, 4));
  Hold(KeyCode::D, 1.5f);
  EXPECT_GT(OnMine([&] { return Hero().Position().x; }), Cell(2, 0).x);

  for (const auto& [cell, key] : {std::pair{Cell(2, 0), KeyCode::A}, {Cell(1, 1), KeyCode::S}}) {
    Stand(cell, {-1, 0});
    Hold(key, 1.5f);
    EXPECT_TRUE(AllSee([] { return SceneManager::FindByName("Foundry/Gate")->Find<Collider>()->IsEnabled(); }));
  }
}

TEST_P(FoundryTest, NoMachineComesToLieOnThePlate) {
  Begin("Foundry");
  OnHost([] {
    for (int i = 0; i < 84; ++i)
      LoadData<ModifierData>("Variable/Modifiers/Type/Upgrader")
          ->OnEnterStage(GameStageManager::currentActiveStage(), {});
  });
  room.Step(2);
  OnHost([] {
    EXPECT_TRUE(BeltOn(4, 0));
    EXPECT_FALSE(BeltOn(3, 0));
  });
}

INSTANTIATE_TEST_SUITE_P(, FoundryTest, testing::Values(Seat::Alone, Seat::Client), NameOfSeat);

TEST(PortalBrokenSetter, MarksOnlyThePairAtItsPlace) {
  TestGame game(WithContent());
  game.Load(R"([ { "name": "Near", "components": { "Portal": {} } },
    { "name": "Its pair", "position": [9, 0, 0], "components": { "Portal": {} } },
    { "name": "Far", "position": [0, 0, 9], "components": { "Portal": { "pairID": 1 } } },
    { "position": [0.5, 0, 0], "components": { "PortalBrokenSetter": {} } },
    { "position": [0, 0, 7.9], "components": { "PortalBrokenSetter": {} } } ])");
  game.StepSeconds(0.2f);
  EXPECT_FALSE(SceneManager::FindFirst<PortalBrokenSetter>());
  for (const auto& portal : *Portal::activePortals) portal->BreakPortals(2);
  EXPECT_TRUE(game.Get<Portal>("Near").IsWarned() && game.Get<Portal>("Its pair").IsWarned());
  EXPECT_FALSE(game.Get<Portal>("Far").IsWarned());
}

TEST(WeightLimitTile, GeneratesAnOpenBoxThatFacesOutwards) {
  TestGame game(WithContent());
  game.Load(R"([ { "name": "Tile", "template": "Stage/Parts/WeightTile",
    "components": { "WeightLimitTile": { "resultMesh": ["Stage/Portal"] } } } ])");
  game.Get<WeightLimitTile>("Tile").Generate3DModel();
  const auto mesh = AssetStore::Load<Mesh>("Stage/Portal");
  ASSERT_EQ(mesh->Data().vertices.size(), 20u);
  for (size_t i = 0; i < 20; ++i) EXPECT_GT(Dot(mesh->Data().normals[i], mesh->Data().vertices[i]), 0.7f) << i;
}

TEST(PowerReceiver, APulseLastsHalfASecond) {
  TestGame game(WithContent());
  game.Load(R"([ { "name": "Lamp", "components": { "PowerReceiver": {} } } ])");
  auto& receiver = game.Get<PowerReceiver>("Lamp");
  bool isOn = false;
  receiver.SetOnTurnedOn([&] { isOn = true; });
  receiver.SetOnTurnedOff([&] { isOn = false; });
  game.StepSeconds(2);
  receiver.ReceivePulse();
  game.StepSeconds(0.4f);
  EXPECT_TRUE(isOn);
  game.StepSeconds(0.2f);
  EXPECT_FALSE(isOn);
}

}  // namespace
}  // namespace gearlock
