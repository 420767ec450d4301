#include <set>

#include "engine/navigation/NavMeshObstacle.h"
#include "engine/physics/Collider.h"
#include "engine/render/Mesh.h"
#include "engine/render/SpriteRenderer.h"
#include "game/character/CharacterHands.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/gameplay/items/ItemDispenserView.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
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
  static bool IsMisfitInHand() {
    return SceneManager::FindAll<ProjectileScrapController>().Any([](const Ref<ProjectileScrapController>& piece) {
      return piece->GetObject().FindChild("Look/Misfit")->IsActiveInHierarchy();
    });
  }
  static bool IsLineSaidBroken() { return Shows("reach the cannon"); }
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

TEST_P(TilesTest, ABeltOfTheRunningLineIsLiftedByAButtonThatIsHeldAndASecondPressPutsItBack) {
  Begin();
  const Vector3 belt{19.5f, 0, 4.5f};
  constexpr float kTap = 0.15f, kLongPress = 0.6f;
  const auto isInPlace = [] {
    const Ref<PipeAssembler> there = BeltOn(6, 1);
    return there && there->ConnectionStatus() == ConnectibleConnectionStatus::connected;
  };
  ASSERT_TRUE(AllSee(isInPlace));
  const auto isLiftedFrom = [&](const Vector3& place, float seconds) {
    Stand(belt + place, {0, 1});
    Hold(KeyCode::K, seconds);
    return OnMine([&] { return Hero().IsHoldingItem(); });
  };
  EXPECT_FALSE(isLiftedFrom({0, 0, -3}, kLongPress));
  SetKey(KeyCode::D, true);
  EXPECT_FALSE(isLiftedFrom({0, 0, -2.2f}, kLongPress)) << "in running by";
  SetKey(KeyCode::D, false);
  for (const Vector3& place : {Vector3(0, 0, -2.2f), {1.4f, 0, -1.8f}}) {
    EXPECT_FALSE(isLiftedFrom(place, kTap)) << place.x;
    EXPECT_TRUE(isLiftedFrom(place, kLongPress)) << place.x;
    EXPECT_TRUE(AllSee([&] { return Hero().IsHoldingItem() && !isInPlace(); })) << place.x;
    Hold(KeyCode::K);
    EXPECT_TRUE(AllSee([&] { return !Hero().IsHoldingItem() && isInPlace(); })) << place.x;
  }

  OnHost([&] {
    ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(), belt - Vector3(0, 0, 2.9f), 0);
  });
  room.StepSeconds(0.5f);
  EXPECT_TRUE(isLiftedFrom({0, 0, -1.8f}, kTap));
  EXPECT_TRUE(AllSee(isInPlace)) << "but scrap at the heels comes first";
}

TEST_P(TilesTest, AWornBeltComesOutOfTheRunningLineAtOnce) {
  Begin();
  OnHost([] { BeltOn(6, 1)->ForceWarningBreak(); });
  room.StepSeconds(0.5f);
  Stand({19.5f, 0, 2.5f}, {0, 1});
  Hold(KeyCode::K);
  EXPECT_TRUE(AllSee([this] { return Hero().IsHoldingItem() && !BeltOn(6, 1); }));
}

TEST_P(TilesTest, OneSignAtATimeLeadsThroughTheRepairOfABelt) {
  Begin();
  const auto signs = [] {
    std::string shown;
    for (const char* sign : {"Prefab_UI_Battle_Conveyor_Broken_Warning(Clone)", "Calling", "Gauge", "Ready"})
      if (SceneManager::FindByName(sign)) shown += std::string(sign) + " ";
    return shown + (IsLineSaidBroken() ? "Gap" : "");
  };
  const auto allSee = [&](const std::string& expected) {
    const bool isSeen = AllSee([&] { return signs() == expected; });
    if (!isSeen) ADD_FAILURE() << expected << ", but " << OnHost(signs) << " and " << OnMine(signs);
  };
  OnHost([] { BeltOn(6, 1)->ForceBreak(); });
  allSee("Prefab_UI_Battle_Conveyor_Broken_Warning(Clone) ");
  Stand({19.5f, 0, 2.5f}, {0, 1});
  Hold(KeyCode::K);
  allSee("Calling ");
  const Vector3 station = OnMine([] { return SceneManager::FindByName("Calling")->Parent()->Position(); });
  Stand(station + Vector3(2.3f, 0, 2.6f), {-1, 0});  // not quite before it
  SetKey(KeyCode::K, true);
  allSee("Gauge ");
  SetKey(KeyCode::K, false);
  allSee("Ready Gap");
  Hold(KeyCode::K);
  allSee("Gap");
}

TEST_P(TilesTest, NobodyChasesAFriendsBeltFromThePlateThatMendsIt) {
  Begin();
  const Vector3 plate = OnHost([] { return SceneManager::FindFirst<ConveyorChargingStation>()->Position(); });
  for (const bool isFriendFirst : {true, false}) {
    const int column = isFriendFirst ? 6 : 8;
    const Ref<PipeAssembler> friends = OnHost([&] {
      BeltOn(column, 1)->ForceBreak();
      const Ref<PipeAssembler> other = isFriendFirst ? BeltOn(7, 1) : BeltOn(8, 2);
      other->ForceBreak();
      return other;
    });
    Stand({3.0f * column + 1.5f, 0, 2.5f}, {0, 1});
    Hold(KeyCode::K);
    ASSERT_TRUE(OnMine([&] { return Hero().IsHoldingItem(); }));
    Stand(plate + Vector3(3, 0, 0), {-1, 0});
    const auto layFriendsBelt = [&] {
      OnHost([&] { AirborneComponent::ApplySnapToPosition(&friends->GetObject(), plate); });
    };
    if (isFriendFirst) layFriendsBelt();
    room.Step(10);
    SetKey(KeyCode::K, true);
    room.Step();
    if (!isFriendFirst) layFriendsBelt();  // before the hands have let go
    room.Step();
    SetKey(KeyCode::K, false);
    EXPECT_TRUE(AllSee([&] { return !Hero().IsHoldingItem(); }));
    room.StepSeconds(1.5f);
    OnHost([&] {
      EXPECT_FALSE(friends->IsWorn()) << isFriendFirst;
      EXPECT_LT(Distance(friends->Position(), plate), 0.1f) << isFriendFirst;
      friends->Find<GrabableComponent>()->TossToPosition({10.5f, 0, 13.5f});
    });
    room.StepSeconds(1);
  }
}

TEST_P(TilesTest, ASecondPressLeavesABeltOnThePlateThatMendsIt) {
  Begin();
  const Vector3 plate = OnHost([] {
    BeltOn(6, 1)->ForceBreak();
    return SceneManager::FindFirst<ConveyorChargingStation>()->Position();
  });
  Stand({19.5f, 0, 2.5f}, {0, 1});
  Hold(KeyCode::K);
  Stand(plate + Vector3(3, 0, 0), {-1, 0});
  for (const int pause : {12, 60}) {
    SetKey(KeyCode::K, true);
    room.Step(4);
    SetKey(KeyCode::K, false);
    room.Step(pause);
  }
  EXPECT_FALSE(OnMine([&] { return Hero().IsHoldingItem(); }));
  EXPECT_TRUE(OnHost([&] { return BeltOn(6, 2) && !BeltOn(6, 2)->IsWorn(); }));
}

TEST_P(TilesTest, TheRecyclerCallsOnlyForScrapThatFitsARecipeAndPointsAtItselfWithinAThrow) {
  Begin();
  const auto recipe = OnHost([] { return ProjectileBlueprintController::blueprintOnQueueSet()->Items()[0]->recipe; });
  const auto add = [](const Vector3& place, int type) {
    return ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(), place, type)->compGrabable();
  };
  OnHost([&] { ScrapAbsorber::GetNearestActiveAbsorber({})->AbsorbScrap(add({1.5f, 0, 1.5f}, recipe[0])); });
  const auto calls = [](bool isCalling, bool isNear) {
    return [isCalling, isNear] {
      const SceneObject& glow = *ScrapAbsorber::GetNearestActiveAbsorber({})->GetObject().FindChild("Wanted");
      return glow.FindChild("Ring")->IsActiveInHierarchy() == isCalling &&
             glow.FindChild("Arrow")->IsActiveInHierarchy() == (isCalling && isNear) && IsMisfitInHand() != isCalling;
    };
  };
  for (const bool fits : {false, true}) {
    Stand({4.5f, 0, 7.5f}, {0, -1});
    OnHost([&] {
      for (int type = 0; type < ProjectileScrapController::kTypeCount; ++type) {
        const Ref<GrabableComponent> piece = add({4.5f, 0, 4.5f}, type);
        if (ScrapAbsorber::GetNearestActiveAbsorber({})->FitsARecipe(piece) == fits) break;
        piece->Absorbed();
      }
    });
    room.StepSeconds(0.5f);
    Hold(KeyCode::K);
    EXPECT_TRUE(AllSee(calls(fits, false))) << fits;
    Stand({19.5f, 0, 10.5f}, {0, -1});  // a throw from here reaches it
    EXPECT_TRUE(AllSee(calls(fits, true))) << fits;
    Hold(KeyCode::L);
    EXPECT_TRUE(AllSee(calls(fits, false))) << "while the aim is elsewhere";
    Hold(KeyCode::D, 0.18f);
    Hold(KeyCode::W, 0.18f);
    EXPECT_TRUE(AllSee(calls(fits, true))) << fits;
    OnHost([] {
      for (const auto& scrap : SceneManager::FindAll<ProjectileScrapController>()) scrap->compGrabable()->Absorbed();
    });
    room.StepSeconds(0.5f);
  }
}

TEST_P(TilesTest, AnAimAtTheRecyclerWarnsAsSoonAsAnothersPieceLeavesNoRecipeForIt) {
  Begin();
  using Recipe = List<int>;
  const auto [first, aimed] = OnHost([] {
    const auto count = [](int first, int second) {
      int recipes = 0;
      for (const auto& card : ProjectileBlueprintController::blueprintOnQueueSet()->Items()) {
        Recipe left = card->recipe;
        recipes += left.Remove(first) && (second < 0 || left.Remove(second));
      }
      return recipes;
    };
    for (int first = 0; first < ProjectileScrapController::kTypeCount; ++first)
      for (int second = 0; second < ProjectileScrapController::kTypeCount; ++second)
        if (count(first, -1) > 0 && count(second, -1) > 0 && count(first, second) == 0) return std::pair(first, second);
    return std::pair(-1, -1);
  });
  ASSERT_GE(first, 0);
  const auto add = [](const Vector3& place, int type) {
    return ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(), place, type)->compGrabable();
  };
  const auto isAimWarned = [] {
    return SceneManager::FindAll<GridVisualTester>().Any([](const Ref<GridVisualTester>& cursor) {
      return cursor->GetObject().FindChild("Misfit")->IsActiveInHierarchy();
    });
  };
  Stand({19.5f, 0, 10.5f}, {0, -1});
  OnHost([&] { add({19.5f, 0, 7.5f}, aimed); });
  room.StepSeconds(0.5f);
  Hold(KeyCode::K);
  Hold(KeyCode::L);
  Hold(KeyCode::D, 0.18f);
  Hold(KeyCode::W, 0.18f);
  EXPECT_TRUE(AllSee([&] { return !IsMisfitInHand() && !isAimWarned(); }));
  OnHost([&] { ScrapAbsorber::GetNearestActiveAbsorber({})->AbsorbScrap(add({1.5f, 0, 1.5f}, first)); });
  room.StepSeconds(0.5f);
  EXPECT_TRUE(AllSee(IsMisfitInHand));
  EXPECT_TRUE(OnMine(isAimWarned));
}

TEST_P(TilesTest, WhatIsOnItsWayIntoTheRecyclerCountsForTheNextPiece) {
  Begin();
  const auto fitting = [] {
    List<int> types;
    for (int type = 0; type < ProjectileScrapController::kTypeCount; ++type)
      if (ScrapAbsorber::GetNearestActiveAbsorber({})->FitsARecipe(type)) types.Add(type);
    return types;
  };
  const auto toss = [&] {
    const int type = fitting().First();
    ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(), {19.5f, 0, 10.5f}, type)
        ->compGrabable()
        ->TossToPosition(ScrapAbsorber::GetNearestActiveAbsorber({})->Position());
  };
  const List<int> atFirst = OnHost(fitting);
  OnHost(toss);
  room.StepSeconds(0.4f);
  const List<int> afterIt = OnHost(fitting);
  EXPECT_NE(afterIt, atFirst);
  EXPECT_TRUE(AllSee([&] { return fitting() == afterIt; }));
  for (int frame = 0; frame < 90; ++frame, room.Step())
    for (int peer = 0; peer < peers; ++peer)
      ASSERT_EQ(room.On(peer, fitting), afterIt) << "also as it goes in, on peer " << peer << " in frame " << frame;
  OnHost(toss);
  room.StepSeconds(0.4f);
  EXPECT_EQ(OnHost(fitting), atFirst) << "a piece that completes a shot empties the recycler";
}

TEST_P(TilesTest, WhatFitsOnlyAfterAPieceInTheAirIsSwallowedAfterIt) {
  Begin();
  const auto add = [](int type) {
    return ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(), {19.5f, 0, 10.5f}, type)
        ->compGrabable();
  };
  int failures = 0;
  OnHost([&] {
    LoadData<GameEvent>("EventTrigger/Gameplay/Trigger_Gameplay_Blueprint_Fail")->RegisterOnRaise([&] { ++failures; });
    const Ref<ScrapAbsorber> recycler = ScrapAbsorber::GetNearestActiveAbsorber({});
    const List<int> recipe = ProjectileBlueprintController::blueprintOnQueueSet()->Items()[0]->recipe;
    recycler->AbsorbScrap(add(recipe[0]));
    add(recipe[1])->TossToPosition(recycler->Position());
  });
  room.StepSeconds(0.2f);
  const int next = OnHost([&] {
    const auto recipes = ProjectileBlueprintController::blueprintOnQueueSet()->Items();
    const Ref<ScrapAbsorber> recycler = ScrapAbsorber::GetNearestActiveAbsorber({});
    for (int type = 0; type < ProjectileScrapController::kTypeCount; ++type)
      if (recycler->FitsARecipe(type) && !recipes.Any([&](const auto& recipe) {
            return recipe->Takes(type, {{recipes[0]->recipe[0], {}}});
          }))
        return AirborneComponent::ApplySnapToPosition(add(type)->GetTransform(), recycler->Position()), type;
    return -1;
  });
  ASSERT_GE(next, 0);
  room.StepSeconds(1.5f);
  EXPECT_EQ(failures, 0);
  EXPECT_TRUE(AllSee([&] {
    const auto& scraps = LoadData<ScrapColorQueue>("Variable/Tank Battle/ProjectileScrapSet_OnQueue")->scraps();
    return scraps.Count() == 1 && scraps[0].type == next;
  }));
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
  EXPECT_FALSE(OnMine(IsLineSaidBroken));
  EXPECT_TRUE(AllSee(BrokenPortals(0), 20));
}

TEST_P(TilesTest, OverloadedPlatesThrowEverythingOffUnlessRelieved) {
  const auto shows = [](std::string text) { return [text] { return WeightLimitCounter::Instance->Text() == text; }; };
  Begin("WeightLimit");
  ASSERT_TRUE(AllSee(shows("2"))) << "two belts of four";
  OnHost([] {
    for (int x : {4, 8})
      ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(), Cell(x, 5), 0, {})
          ->CheckAndAddTileEffector();
  });
  ASSERT_TRUE(AllSee(shows("0")));

  OnMine([&] { Hero().Warp(Cell(5, 4)); });
  room.Step(5);
  OnMine([&] { Hero().Warp(Cell(2, 4)); });
  EXPECT_FALSE(room.StepUntil([&] { return OnHost(shows("!!!")); }, 1)) << "brushing against them causes no alarm";

  OnMine([&] { Hero().Warp(Cell(5, 4)); });
  ASSERT_TRUE(AllSee(shows("!!!")));
  Stand(Cell(2, 4), {1, 0});
  room.StepSeconds(1);
  EXPECT_TRUE(AllSee(shows("0")));

  OnMine([&] { Hero().Warp(Cell(5, 4)); });
  EXPECT_TRUE(room.StepUntil([&] { return OnMine([&] { return Hero().IsInState("Staggered"); }); }, 3));
  EXPECT_TRUE(AllSee([] { return !BeltOn(6, 3) && !BeltOn(7, 3); }));
}

TEST_P(TilesTest, AHologramFollowsItsScannedBeltAndWearsIt) {
  const auto holograms = [](int count) {
    return [count] { return static_cast<bool>(BeltOn(5, 3)) + static_cast<bool>(BeltOn(6, 3)) == count; };
  };
  Begin("Hologram");
  ASSERT_TRUE(AllSee(holograms(2)));
  Stand(OnMine([] { return Cell(4, 2) - Vector3(0, 0, 0.8f); }), {0, -1});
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

TEST_P(TilesTest, ScatteredStationsCanBeSeen) {
  Begin("Greenhouse");
  OnHost([] {
    BeltSystemManagerSetting::Instance()->convBeltIsRechargable = true;
    for (int i = 0; i < 20; ++i) SceneManager::FindFirst<ConveyorChargingStationManager>()->RandomizeStation();
    std::set<std::pair<int, int>> taken;
    const auto takes = [&](const Vector2Int& cell) { return taken.emplace(cell.x, cell.y).second; };
    takes(CellOf(SceneManager::FindByName("Scarecrow")->Position()));
    const auto stations = SceneManager::FindAll<ConveyorChargingStation>();
    EXPECT_GT(stations.Count(), 20);
    for (const auto& station : stations) {
      const Vector2Int cell = CellOf(*station), front = cell - Vector2Int(0, 1);
      EXPECT_TRUE(takes(cell));
      EXPECT_TRUE(front.y < 0 || !ItemGridPositionManager::IsPosColliding(front)) << "behind a machine";
    }
  });
}

TEST_P(TilesTest, AShotCrossesTheGapsOnlyByTrampoline) {
  Begin("Trampoline");
  constexpr float kLongPress = 0.6f;
  Stand(OnMine([] { return Cell(3, 2) + Vector3(0, 0, 0.7f); }), {0, 1});
  Hold(KeyCode::K);
  EXPECT_FALSE(OnMine([&] { return Hero().IsHoldingItem(); })) << "by a tap";
  Hold(KeyCode::K, kLongPress);
  EXPECT_TRUE(OnMine([&] { return Hero().IsHoldingItem(); }));
  Hold(KeyCode::K);
  Dispense();
  EXPECT_EQ(NextShot(), "EmberShell") << "taken up and put back";
  EXPECT_TRUE(AllSee([] {
    return !Trampoline::Active().Any(
        [](const auto& one) { return !one->template Find<NavMeshObstacle>()->IsEnabled(); });
  })) << "and in the way again";
  EXPECT_FALSE(OnMine(IsLineSaidBroken));
  Hold(KeyCode::K, kLongPress);
  Stand(OnMine([] { return Cell(3, 1); }), {0, -1});
  EXPECT_TRUE(OnMine(IsLineSaidBroken));
  Dispense();
  EXPECT_EQ(NextShot(), "");
}

TEST_P(TilesTest, NobodyTakesABeltBetweenTrampolinesInPassing) {
  Begin("Trampoline");
  OnMine([] {
    for (const Ref<ConnectibleObject>& piece : ConnectibleSet::ActiveSet()->Items())
      if (const auto belt = piece->Find<GrabInteractible>())
        EXPECT_TRUE(CharacterHands::IsInRunningLine(*belt)) << CellOf(belt).x << " " << CellOf(belt).y;
  });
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
  Begin("Recycler");
  const List<Vector2Int> first = OnHost(open);
  ASSERT_EQ(first.Count(), 1);
  EXPECT_TRUE(AllSee([&] { return open() == first; }));
  const auto arrowOf = [](const Ref<RecycletronMover>& spot) {
    return spot->GetObject().FindChild("Shutter")->FindChild("Lid")->Rotation() * Vector3::Forward();
  };
  Vector3 promised;
  const auto isWarning = [&] {
    return SceneManager::FindAll<RecycletronMover>().Any([&](const Ref<RecycletronMover>& spot) {
      promised = arrowOf(spot);
      return spot->IsWorking() && spot->GetObject().FindChild("Shutter")->Find<Animator>()->GetBool("closesNext");
    });
  };
  bool wasWarned = false;
  for (int recipe = 0; recipe < 3 && OnHost(open) == first; ++recipe) {
    wasWarned = AllSee(isWarning);
    OnHost([] { LoadData<GameEvent>("EventTrigger/Gameplay/Trigger_Gameplay_Blueprint_Success")->Raise(); });
  }
  EXPECT_TRUE(wasWarned);
  const List<Vector2Int> next = OnHost(open);
  ASSERT_TRUE(next.Count() == 1 && next != first);
  const auto place = [](const Vector2Int& cell) { return ItemGridPositionManager::GetWorldPositionByGrid(cell); };
  EXPECT_GT(Dot(promised, (place(next[0]) - place(first[0])).Normalized()), 0.99f) << "the arrow on its lid lied";
  EXPECT_TRUE(AllSee([&] { return open() == next; }));
  EXPECT_TRUE(AllSee([&] {  // the lids of the others point there
    return !SceneManager::FindAll<RecycletronMover>().Any([&](const Ref<RecycletronMover>& spot) {
      return !spot->IsWorking() && Dot(arrowOf(spot), (place(next[0]) - spot->Position()).Normalized()) < 0.99f;
    });
  }));

  OnHost([&] {  // what is in the air goes in before it shuts
    const Vector3 place = ItemGridPositionManager::GetWorldPositionByGrid(next[0]);
    ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(), place + Vector3(6, 0, 0), 0)
        ->compGrabable()
        ->TossToPosition(place);
    for (int recipe = 0; recipe < 3; ++recipe)
      LoadData<GameEvent>("EventTrigger/Gameplay/Trigger_Gameplay_Blueprint_Success")->Raise();
    EXPECT_EQ(open(), next);
  });
  room.StepSeconds(2);
  EXPECT_NE(OnHost(open), next);
}

TEST_P(TilesTest, ADownwardShotKnocksOverWhoeverStandsOnTheSkidMarkAndWarnsThem) {
  bool isWarned = false;
  const auto isHit = [&] {
    return OnMine([&] {
      isWarned |= SceneManager::FindFirst<SkidMark>()->GetObject().FindAllBelow<SpriteRenderer>().Any(
          [](const Ref<SpriteRenderer>& piece) { return piece->GetColor().r > 0.7f && piece->GetColor().g < 0.5f; });
      return Hero().IsInState("Staggered");
    });
  };
  Begin();
  Stand(OnMine([] { return Cell(6, 0); }), {0, 1});
  for (const bool isUp : {true, false}) {
    OnHost([&] { TankData::GetTankIsAimUp(false)->SetValue(isUp); });
    Dispense();
    EXPECT_EQ(room.StepUntil(isHit, 9), !isUp);
    EXPECT_EQ(isWarned, !isUp);
  }
  EXPECT_TRUE(AllSee([&] { return Hero().Position().z > 2.6f; })) << "it throws them aside";
}

TEST_P(TilesTest, TheFirstDownwardShotsTellOfTheirRecoilBeforeItHitsAnybody) {
  Begin();
  Stand({10.5f, 0, 10.5f}, {1, 0});
  OnHost([] { TankData::GetTankIsAimUp(false)->SetValue(false); });
  const auto isTold = [] { return Shows("Recoil!"); };
  for (int shot = 1; shot <= 4; ++shot) {
    Dispense();
    EXPECT_EQ(room.StepUntil([&] { return OnMine(isTold); }, 9), shot < 4) << shot;
    room.StepSeconds(3);
  }
}

TEST_P(TilesTest, EverybodySeesWhereAFlyingPieceWillLand) {
  Begin();
  const Vector3 place = OnHost([] { return Cell(8, 0); });
  OnHost([&] {
    ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(), place - Vector3(21, 0, 0), 0)
        ->compGrabable()
        ->TossToPosition(place);
  });
  const auto isMarked = [&] {
    return SceneManager::FindAll<ProjectileScrapController>().Any([&](const auto& piece) {
      const Ref<SceneObject> mark = piece->GetObject().FindChild("Landing");
      return mark->IsActiveSelf() && Distance(mark->Position(), place) < 0.1f;
    });
  };
  EXPECT_TRUE(AllSee(isMarked));
  EXPECT_TRUE(AllSee([&] { return !isMarked(); }, 4));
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
  room.StepSeconds(1);
  Dispense("EmberShell");
  EXPECT_EQ(NextShot(), "IceSpike");
  Dispense("SparkCell");
  EXPECT_EQ(NextShot(), "Ramrod");
}

TEST_P(FoundryTest, TheFurnaceMeltsScrapButNoBelt) {
  Begin("Foundry");
  const Ref<PipeAssembler> belt = OnHost([] { return BeltOn(8, 3); });
  OnHost([&] { belt->CompGrabable()->ForceTossToPosition(Cell(10, 0)); });
  room.StepSeconds(4);
  OnHost([] {
    ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(), Cell(5, 0), 0, {})
        ->compGrabable()
        ->ForceTossToPosition(Cell(10, 0));
  });
  room.StepSeconds(1);
  EXPECT_TRUE(AllCount<ProjectileScrapController>(0));
  EXPECT_TRUE(OnHost([&] { return belt && CellOf(*belt) != Vector2Int(10, 0); }));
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
