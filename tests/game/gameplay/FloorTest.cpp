#include "engine/animation/Animator.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/VirtualCamera.h"
#include "engine/ui/Rectangle.h"
#include "game/battle/camera/CameraManager.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/core/pool/GlobalPool.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/registry/GrabableSet.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/GameplayManager.h"
#include "game/gameplay/damage/DamageableComponent.h"
#include "game/gameplay/damage/StompComponent.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/gameplay/grab/HelpingHandComponent.h"
#include "game/gameplay/grab/InteractionNotification.h"
#include "game/gameplay/grab/ItemGrabableStomper.h"
#include "game/gameplay/grab/ItemGrabber.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/VariableModifiers.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageManager.h"
#include "game/stage/StageDataVariable.h"
#include "tests/support/Heard.h"
#include "tests/support/TestFloor.h"

namespace gearlock {

class TestVisitor : public Component, public IInteractible, public IHelpinghandable {
  ENGINE_CLASS(TestVisitor, Component)

 public:
  bool isInteractionAvailable() override { return isReady; }
  bool IsHelpinghandableNow(Ref<HelpingHandComponent>) override { return isReady; }
  bool isReady = true;
};
DESCRIBE(TestVisitor) {}

namespace {

using namespace test_floor;
using enum GridItemOverlapResult;

struct Floor : testing::Test {
  TestGame game{WithContent()};

  Floor() {
    AddFloor();
    game.Load(R"([
      { "name": "Managers", "components": { "GameStageManager": {}, "ItemGridPositionManager": {}, "GameTickManager": {} } },
      { "template": "Test/Floor" },
      { "name": "Mill", "position": [19.5, 0, 7.5], "components": { "BoxCollider": {}, "GrabableAbsorber": { "acceptedGrabable": ["Test/Stone"] } } },
      { "name": "Saw", "position": [7.5, 0, 7.5], "components": { "BoxCollider": {}, "GrabableAbsorber": { "acceptedGrabable": ["Test/Wood"] } } },
      { "name": "Crate", "position": [22.5, 0, 13.5], "components": { "BoxCollider": {} } },
      { "name": "Hands", "position": [13.5, 0, 4.5], "components": { "ItemGrabber": { "itemCarrySlot": "Slot" } },
        "children": [ { "name": "Slot", "position": [0, 4, 0] } ] } ])");
  }

  Ref<GrabableComponent> Stone(Vector3 position, int weight = 1) {
    const auto stone = Copy(AssetStore::Load<GrabableComponent>("Test/Stone"), {.position = position});
    stone->weight = weight;
    game.Step();
    return stone;
  }
  static bool Lies(const Ref<GrabableComponent>& item) {
    return GlobalConstant::instance()->grabableOnGroudSet->items.Contains(item);
  }
  Ref<TestVisitor> Visitor(Vector3 position) { return Stone(position)->GetObject().Add<TestVisitor>(); }
  ItemGrabber& Hands() { return game.Get<ItemGrabber>("Hands"); }
};

TEST_F(Floor, PositionsBelongToTheNearestCellAndBordersToTheEvenOne) {
  for (auto [x, cell] : {std::pair{3.0f, 0}, {6.0f, 2}, {4.47f, 1}, {-0.6f, -1}})
    EXPECT_EQ(Grid::GetIntGridPositionAt({x, 9, x}), Vector2Int(cell, cell)) << x;
  EXPECT_EQ(Cell(3, 2), Vector3(10.5f, 0, 7.5f));
  EXPECT_EQ(Grid::Snap({9.1f, 2, 8.9f}), Vector3(10.5f, 2, 7.5f));
  EXPECT_EQ(Grid::GetSnappedDiagonalGridPositionAt({2.5f, 1, 3.5f}), Vector3(3, 1, 3));
}

TEST_F(Floor, TheUsedAreaSpansTheOpenCellsAndEveryAbsorber) {
  EXPECT_EQ(Grid::ClampPositionToInsideGrid({-5, -5}), Vector2Int(1, 0));
  EXPECT_EQ(Grid::ClampPositionToInsideGrid({50, 50}), Vector2Int(7, 4));
  EXPECT_TRUE(Grid::IsPosColliding(Vector2Int(2, 2)));
  EXPECT_TRUE(Grid::IsPosColliding(Vector2Int(8, 2)));
  EXPECT_FALSE(Grid::IsPosColliding(Vector2Int(3, 2)));
  EXPECT_TRUE(Grid::IsTileAccesibleByPlayer({0, 1}));
  EXPECT_FALSE(Grid::IsTileAccesibleByPlayer({8, 1}));

  Copy(Ref(&game.Get<SceneObject>("Mill")), {.position = Cell(9, 2)});
  EXPECT_TRUE(Grid::IsPuttingConveyorInsideGrid({9, 4}));
}

TEST_F(Floor, TheVerdictDependsOnWhatOccupiesTheCell) {
  const auto item = Stone(Cell(1, 0));
  Stone(Cell(3, 0));
  Stone(Cell(4, 0), 2);
  Stone(Cell(5, 0))->TossToPosition(Cell(5, 4));
  const std::pair<Vector2Int, GridItemOverlapResult> cases[] = {
      {{1, 1}, empty},    {{1, 0}, empty},     {{3, 0}, overriding}, {{4, 0}, reflected},  {{5, 0}, empty},
      {{6, 2}, absorbed}, {{2, 2}, reflected}, {{7, 4}, reflected},  {{0, 2}, outOfBound}, {{8, 4}, outOfBound}};
  for (auto [cell, verdict] : cases)
    EXPECT_EQ(Grid::GetPuttinItemOnPositionInfo(cell, item), verdict) << cell.x << "," << cell.y;

  game.Get<GrabableAbsorber>("Mill").SetEnabled(false);
  EXPECT_EQ(Grid::GetPuttinItemOnPositionInfo(Cell(6, 2), item), reflected);
  game.Get<GrabableAbsorber>("Mill").SetEnabled(true);
  Stone(Cell(6, 2));
  EXPECT_EQ(Grid::GetPuttinItemOnPositionInfo(Cell(6, 2), item), overriding);
}

TEST_F(Floor, SearchesLeaveOutWallsItemsLocksAndExceptions) {
  Stone(Cell(1, 0));
  Grid::LockPosition({1, 1});
  Grid::LockPosition({1, 1});
  Grid::UnlockPosition({1, 1});
  EXPECT_EQ(Grid::GetAllEmptyTilePositions({.exceptions = {{1, 2}}, .allowLock = true}).First(), Vector2Int(1, 3));
  EXPECT_EQ(Grid::GetAllEmptyTilePositions({.allowOnGrabable = true}).First(), Vector2Int(1, 0));
  EXPECT_EQ(Grid::GetRandomEmptyTilePosition(100, {}).Count(), 31);
  EXPECT_EQ(Grid::GetSortedGridPositionByDistanceFromEpicenter(Cell(4, 2), {{7, 2}, {3, 2}, {5, 2}}),
            Grid::Cells({{5, 2}, {3, 2}, {7, 2}}));

  float furthest = 0;
  for (int draw = 0; draw < 60; ++draw) {
    Vector3 found;
    ASSERT_TRUE(Grid::GetRandomEmptyTileWithEpicenter(found, Cell(6, 2), 0, {.allowOnGrabable = true}));
    furthest = std::max(furthest, Distance(found, Cell(6, 2)));
  }
  EXPECT_NEAR(furthest, 4.24f, 0.01f) << "the ring around it, corners included";
}

TEST_F(Floor, MarkersWidenTheAreaOrKeepTossesOffTheirCell) {
  game.Load(R"([ { "template": "Gameplay/GridManager" },
    { "name": "Socket", "position": [4.5, 0, 19.5], "components": { "StagePrefabReplacer": {} } },
    { "name": "Pit", "position": [4.5, 0, 1.5], "components": { "StageInvalidLandingPos": {} } } ])");
  EXPECT_TRUE(Grid::IsPuttingConveyorInsideGrid({7, 6}));
  EXPECT_FALSE(Grid::IsPuttingConveyorInsideGrid({7, 7}));
  EXPECT_EQ(Grid::GetAllEmptyTilePositions({}).First(), Vector2Int(1, 0));
  EXPECT_EQ(Grid::GetAllEmptyTilePositions({.allowOnInvalidLanding = false}).First(), Vector2Int(1, 1));
}

TEST_F(Floor, AThrownItemFliesItsArcAndLandsExactlyOnTheTarget) {
  const auto item = Stone(Cell(1, 0));
  std::string heard;
  const auto flight = item->Find<AirborneComponent>();
  flight->SetOnStartAirborne([&] { heard += "start "; });
  flight->SetOnFalling([&] { heard += "fall "; });
  flight->SetOnComplete([&] { heard += "complete "; });
  flight->SetOnLanding([&] { heard += "land"; });

  item->TossToPosition(Cell(7, 0));  // 1.8 s
  EXPECT_FALSE(Lies(item));
  game.StepSeconds(0.9f);
  EXPECT_NEAR(item->Position().y, 10 * 0.4f + 4, 0.05f);
  game.StepSeconds(0.8f);
  EXPECT_TRUE(item->airborne());
  game.StepSeconds(0.2f);
  EXPECT_EQ(item->Position(), Cell(7, 0));
  EXPECT_TRUE(Lies(item));
  EXPECT_EQ(heard, "start fall complete land");
}

TEST_F(Floor, ALandingPushesAwayItemsThatAreNoHeavier) {
  const auto lying = Stone(Cell(4, 3)), thrown = Stone(Cell(3, 3));
  thrown->TossToPosition(Cell(4, 3));
  game.StepSeconds(1.1f);
  EXPECT_EQ(thrown->Position(), Cell(4, 3));
  EXPECT_TRUE(lying->airborne());
}

TEST_F(Floor, AnItemBouncesBackFromOutsideUnlessAListenerTossesIt) {
  const auto item = Stone(Cell(1, 0));
  item->TossToPosition(Cell(-1, 0));
  game.StepSeconds(3);
  EXPECT_TRUE(Lies(item));
  EXPECT_EQ(CellOf(item).x, 1);

  int bounces = 0;
  item->Find<AirborneComponent>()->SetOnOnReflected([&] { ++bounces, item->TossToPosition(Cell(4, 4)); });
  item->TossToPosition(Cell(2, 2));
  game.StepSeconds(3);
  EXPECT_EQ(bounces, 1);
  EXPECT_EQ(item->Position(), Cell(4, 4));
}

TEST_F(Floor, ADestroyedItemDoesNotLandOrKeepItsCell) {
  const auto item = Stone(Cell(1, 0));
  bool hasLanded = false;
  item->Find<AirborneComponent>()->SetOnComplete([&] { hasLanded = true; });
  item->TossToPosition(Cell(4, 4));
  Destroy(item->GetTransform());
  Stone(Cell(3, 0))->Absorbed();
  EXPECT_FALSE(hasLanded);
  EXPECT_TRUE(GlobalConstant::instance()->grabableOnGroudSet->items.IsEmpty());
}

TEST_F(Floor, HandsCarryAnItemAndPutItDownOnTheCellAhead) {
  const auto item = Stone(Cell(1, 0));
  item->TossToPosition(Cell(7, 0));
  game.Step(10);
  Hands().GrabItem(item);
  game.StepSeconds(2);
  EXPECT_EQ(item->Position(), Cell(4, 1) + Vector3(0, 4, 0)) << "the grab ended the flight";
  EXPECT_FALSE(Lies(item) || item->Find<Collider>()->IsEnabled());

  EXPECT_FALSE(Hands().TrySnapDropHeldItem({0, -30})) << "no ground there";
  EXPECT_TRUE(Hands().TrySnapDropHeldItem(Vector2(0, 2) / CharacterParameterData::instance()->snapDropDistance));
  EXPECT_LT(Distance(item->Position(), Cell(4, 2)), 0.01f);
  EXPECT_TRUE(Lies(item) && !item->airborne() && !Hands().HeldItem());
  EXPECT_FALSE(Hands().DropAction(Cell(1, 1)));
}

TEST_F(Floor, PuttingAnItemOnAnAbsorberHandsItOverAtOnce) {
  const auto item = Stone(Cell(1, 0));
  Ref<GrabableComponent> taken;
  game.Get<GrabableAbsorber>("Mill").onAbsorbGrabable += [&](Ref<GrabableComponent> each) { taken = each; };
  Hands().GrabItem(item);
  Hands().DropAction(Cell(6, 2) + Vector3(1, 0, -1));
  EXPECT_EQ(taken, item);
}

TEST_F(Floor, PhysicalFlightsEndOnTheGround) {
  const auto dropped = Stone(Cell(1, 0)), tossed = Stone(Cell(1, 4));
  Hands().GrabItem(dropped);
  Hands().DropHeldItem({0, -0.2f});
  AirborneComponent::ApplyTargetedToss(tossed->GetTransform(), Cell(4, 4), true);
  game.StepSeconds(0.5f);
  EXPECT_GT(tossed->Position().y, 3);
  game.StepSeconds(3);
  for (const auto& item : {dropped, tossed}) {
    EXPECT_TRUE(Lies(item));
    EXPECT_NEAR(item->Position().y, 0, 0.1f);
  }
  EXPECT_EQ(CellOf(tossed), Vector2Int(4, 4));
}

TEST_F(Floor, AnItemThatIsBumpedOverTheEdgeComesBack) {
  const auto item = Stone(Cell(0, 2));
  AirborneComponent::ApplyToss(item->GetTransform());
  game.Step(5);
  item->Find<Rigidbody>()->SetVelocity({-10, 6, 0});
  game.StepSeconds(1);
  EXPECT_LT(item->Position().x, -2);
  game.StepSeconds(4);
  EXPECT_TRUE(Lies(item));
  EXPECT_LE(std::abs(CellOf(item).x), 1);
}

TEST_F(Floor, AnItemThatComesToLieOnAWallComesBack) {
  game.Load(
      R"([ { "name": "Wall", "position": [-3, 1, 7.5], "components": { "BoxCollider": { "size": [4, 2, 4] } } } ])");
  GlobalConstant::instance()->itemCorrectingVVelocity = 0;
  const auto item = Stone({-3, 4, 7.5f});
  AirborneComponent::ApplyFreeFall(item->GetTransform());
  game.StepSeconds(4);
  EXPECT_TRUE(Lies(item));
  EXPECT_GE(CellOf(item).x, 0);
}

TEST_F(Floor, ThePhasesOfAFlightAlsoWorkWithoutPhysics) {
  const auto item = Stone(Cell(1, 0));
  const auto flight = item->Find<AirborneComponent>();
  auto wayOf = [&](Routine phase) {
    const Vector3 start = item->Position();
    flight->StartRoutine(phase);
    game.StepSeconds(1.5f);
    EXPECT_TRUE(phase.IsDone());
    return item->Position() - start;
  };
  flight->SetEnabled(true);
  EXPECT_LT(Distance(wayOf(flight->SteadyVRiseCorout(1, 5, {3, 0, 0}, false)), {3, 5, 0}), 0.15f);
  EXPECT_LT(
      Distance(wayOf(flight->ArcVCorout(1, 2, {3, 0, 0}, Curve({{0, 0}, {0.5f, 1}, {1, 0.5f}}), false)), {3, 1, 0}),
      0.15f);
  EXPECT_LT(Distance(wayOf(flight->FreeVFallCorout(6, {3, 0, 0}, false)), {3, -6, 0}), 0.2f);
  EXPECT_TRUE(Lies(item) && !item->airborne());
}

TEST_F(Floor, ACeilingEndsTheRiseOfAHop) {
  game.Load(R"([ { "name": "Beam", "position": [4.5, 3, 1.5], "components": { "BoxCollider": {} } } ])");
  const auto item = Stone(Cell(1, 0));
  GlobalConstant::instance()->itemCorrectingVVelocity = 0;
  CharacterParameterData::instance()->jumpTotalDuration = 6;
  AirborneComponent::ApplyToss(item->GetTransform());
  game.StepSeconds(0.2f);
  EXPECT_TRUE(item->airborne());
  game.StepSeconds(2.6f);
  EXPECT_TRUE(Lies(item));
}

TEST_F(Floor, AHelpingHandPullsAnItemInAndLetsItFall) {
  CharacterParameterData::instance()->helpingHandAnticipationDuration = 0.5f;
  const auto item = Stone(Cell(4, 1) + Vector3(0.5f, 0, 0));
  const Ref<SceneObject> hand = &game.Get<SceneObject>("Slot");
  AirborneComponent::ApplyBounceToTransform(item->GetTransform(), hand);
  game.StepSeconds(0.48f);
  EXPECT_LT(Distance(item->Position(), hand->Position()), 0.3f);
  game.StepSeconds(4);
  EXPECT_TRUE(Lies(item));
}

TEST_F(Floor, OnlyEmptyHandsCatchAndNeverSomethingHarmful) {
  Hands().GetObject().Add<SphereCollider>()->SetIsTrigger(true);
  const auto harmful = Stone(Cell(1, 0)), first = Stone(Cell(1, 1)), second = Stone(Cell(1, 2));
  harmful->SetHarmful(true);
  for (const auto& item : {harmful, first, second}) {
    item->SetPosition(Hands().Position());
    game.Step(4);
  }
  EXPECT_EQ(Hands().HeldItem(), first);
  EXPECT_FALSE(second->isInteracted);
}

TEST_F(Floor, ALandingHurtsEachTargetOnceAndSparesTheThrower) {
  struct Owner : Record, IItemGrabberOwner {
    Ref<SceneObject> body;
    Ref<SceneObject> GetTransform() override { return body; }
  };
  std::string hit;
  auto target = [&](std::string name) {
    const auto object = NewObject(name);
    object->SetPosition(Cell(4, 3));
    object->Add<BoxCollider>();
    object->Add<SphereCollider>();
    const auto damageable = object->Add<DamageableComponent>();
    damageable->acceptedSourceTypes = {DamageSourceType::Stomp};
    damageable->SetOnDamage([&hit, name] { hit += name; });
    return object;
  };
  const auto owner = Make<Owner>();
  owner->body = target("thrower");
  target("barrel");
  Hands().owner = owner.Get();
  const auto item = Stone(Cell(1, 0));
  const Ref<IDamageSource> source = NewObject("Source")->Add<StompComponent>();
  Hands().GrabItem(item);
  EXPECT_TRUE(item->IsDamagingOnLanding(Cell(4, 3), source));
  EXPECT_FALSE(item->IsDamagingOnLanding(Cell(5, 3), source));
  item->ObjectDamageOnLanding(Cell(4, 3), 5, source);
  EXPECT_EQ(hit, "barrel");
}

TEST_F(Floor, AStomperHurtsWhatStandsBesideItsLanding) {
  CharacterParameterData::instance()->maxGravitatedJumpHeight = 2;
  const auto victim = Stone(Cell(4, 3) + Vector3(2, 0, 0))->GetObject().Add<DamageableComponent>();
  victim->acceptedSourceTypes = {DamageSourceType::Stomp};
  int hits = 0;
  victim->SetOnDamage([&] { ++hits; });
  const auto object = Stone(Cell(4, 3))->GetTransform();
  DestroyNow(object->Find<GrabableComponent>());
  const auto stomper = object->Add<ItemGrabableStomper>();
  stomper->StartRoutine(stomper->TossStomper({}));
  game.StepSeconds(3);
  EXPECT_EQ(hits, 1);
  EXPECT_FALSE(stomper->isCoroutineRunning || object->Find<StompComponent>());

  stomper->StartRoutine(stomper->TossStomper({}));
  while (object->Find<Rigidbody>()->UsesGravity() && stomper->isCoroutineRunning) game.Step();
  ASSERT_TRUE(stomper->isCoroutineRunning) << "it hovers";
  Hands().GrabItem(stomper);
  game.Step(3);
  EXPECT_TRUE(object->Find<Rigidbody>()->UsesGravity());
}

TEST_F(Floor, AHighlightLastsFromTheFirstObserverToTheLast) {
  game.Load(R"([ { "name": "Lever", "components": { "GrabInteractible": {
      "_onStartHighlight": [ { "to": "Glow", "call": "SetActive", "args": [true] } ],
      "_onStopHighlight": [ { "to": "Glow", "call": "SetActive", "args": [false] } ] } },
    "children": [ { "name": "Glow", "active": false } ] } ])");
  auto& lever = game.Get<GrabInteractible>("Lever");
  const auto first = NewObject("First"), second = NewObject("Second");
  for (const auto& observer : {first, first, second}) lever.AddObserver(observer);
  lever.RemoveObserver(first);
  EXPECT_TRUE(game.Get<SceneObject>("Glow").IsActiveSelf());
  lever.RemoveObserver(second);
  EXPECT_FALSE(game.Get<SceneObject>("Glow").IsActiveSelf());
}

TEST_F(Floor, TheCursorShowsTheVerdictAndHighlightsOnlyAnAbsorberThatAccepts) {
  AssetStore::Current().AddData("Test", R"({ "Red": { "class": "ColorVariable", "_value": "#ff0000" },
                                             "Green": { "class": "ColorVariable", "_value": "#00ff00" } })");
  game.Load(
      R"([ { "name": "Cursor", "components": { "GridVisualTester": { "gridVisual": "Cell", "gridVisualImages": ["Cell"],
      "overrideIconSprite": "Cross", "line": "Arc", "warningColor": "Test/Red", "interactivityColor": "Test/Green" } },
    "children": [ { "name": "Cell", "components": { "SpriteRenderer": {} } },
      { "name": "Cross", "components": { "SpriteRenderer": {} } }, { "name": "Arc", "components": { "LineRenderer": {} } } ] } ])");
  int highlights = 0;
  for (const char* machine : {"Mill", "Saw"}) {
    game.Get<GrabableAbsorber>(machine).onHighlighted += [&] { ++highlights; };
    game.Get<GrabableAbsorber>(machine).onHighlightedExit += [&] { --highlights; };
  }
  const auto item = Stone(Cell(1, 0));
  const Color red(1, 0, 0), green(0, 1, 0);
  for (auto [target, color] :
       {std::pair{Cell(6, 2), green}, {Cell(6, 2), green}, {Cell(2, 2), red}, {Cell(3, 3), Color::White()}}) {
    game.Get<GridVisualTester>("Cursor").UpdateThrowHologram(target, item);
    EXPECT_EQ(game.Get<SpriteRenderer>("Cell").GetColor(), color);
    EXPECT_EQ(highlights, color == green ? 1 : 0);
  }
}

TEST_F(Floor, AStaticHelpingHandIsOffWhileItsItemFlies) {
  game.Load(R"([ { "name": "Pillow", "position": [4.5, 0, 1.5],
    "components": { "ItemGrabableHelpingHand": { "helpingHand": "Zone", "isStatic": true } },
    "children": [ { "name": "Zone", "components": { "HelpingHandComponent": {} } } ] } ])");
  game.Get<GrabableComponent>("Pillow").TossToPosition(Cell(2, 0));
  game.Step(2);
  EXPECT_FALSE(game.Get<SceneObject>("Zone").IsActiveSelf());
  game.StepSeconds(1.1f);
  EXPECT_TRUE(game.Get<SceneObject>("Zone").IsActiveSelf());
}

TEST_F(Floor, AHelpingHandItemSquashesAndLetsWhatItTossesPass) {
  game.Load(R"([ { "name": "Pillow", "position": [4.5, 0, 1.5],
    "components": { "BoxCollider": {}, "ItemGrabableHelpingHand": { "helpingHand": "Zone" } },
    "children": [ { "name": "Down", "components": { "MeshRenderer": {} } },
      { "name": "Zone", "components": { "SphereCollider": { "isTrigger": true }, "HelpingHandComponent": {} } } ] } ])");
  const auto visitor = Visitor(Cell(4, 0));
  auto passes = [&] { return Physics::IgnoresCollision(&game.Get<Collider>("Pillow"), visitor->Find<Collider>()); };
  visitor->isReady = false;
  visitor->SetPosition(Cell(1, 0));
  game.Step(4);
  EXPECT_FALSE(passes());
  visitor->isReady = true;
  game.Step(2);
  EXPECT_TRUE(passes());
  EXPECT_LT(game.Get<SceneObject>("Down").LocalScale().y, 0.8f);
  game.StepSeconds(0.6f);
  EXPECT_FALSE(passes());
  EXPECT_EQ(game.Get<SceneObject>("Down").LocalScale(), Vector3(1, 1, 1));
}

TEST_F(Floor, AnAbsorbersHighlightEndsWithTheLastCursorThatStillExists) {
  auto& mill = game.Get<GrabableAbsorber>("Mill");
  std::string heard;
  mill.onHighlighted += [&] { heard += "on "; };
  mill.onHighlightedExit += [&] { heard += "off"; };
  auto cursor = [] {
    const auto object = NewObject("Cursor");
    object->SetActive(false);
    return object->Add<GridVisualTester>();
  };
  const auto first = cursor(), second = cursor(), leaving = cursor();
  for (const auto& each : {first, second, second, leaving}) mill.HighlightEnter(each);
  Destroy(leaving);
  mill.HighlightExit(first);
  EXPECT_EQ(heard, "on ");
  mill.HighlightExit(second);
  EXPECT_EQ(heard, "on off");
}

TEST_F(Floor, APromptHoversOverAnInteractibleWhileItIsInReachAndAvailable) {
  game.Load(R"([ { "name": "Camera", "position": [0, 0, -20], "components": { "Camera": {} } },
    { "name": "Nose", "position": [4.5, 0, 1.5], "components": { "SphereCollider": { "isTrigger": true }, "InteractibleDetector": {} } } ])");
  const std::function<void(Ref<TestVisitor>)> endings[] = {[](auto visitor) { visitor->SetPosition(Cell(4, 4)); },
                                                           [](auto visitor) { visitor->isReady = false; },
                                                           [](auto visitor) { Destroy(&visitor->GetObject()); },
                                                           [&](auto) { game.Get<Collider>("Nose").SetEnabled(false); }};
  for (const auto& end : endings) {
    const auto visitor = Visitor(Cell(4, 0));
    visitor->SetPosition(Cell(1, 0));
    game.Step(4);
    const auto prompts = SceneManager::FindAll<InteractionNotification>();
    ASSERT_EQ(prompts.Count(), 1);
    const Vector2 above = Camera::Main()->WorldToScreenPoint(Cell(1, 0) + Vector3(0, 2.5f, 0)).XY();
    EXPECT_LT((prompts[0]->Find<Rectangle>()->LocalToScreen({}) - above).Length(), 1);
    end(visitor);
    game.Step(4);
    EXPECT_FALSE(prompts[0]);
  }
}

TEST_F(Floor, APunchThatReachesAMachineLeavesNoPromptThere) {
  game.Load(R"([ { "name": "Camera", "components": { "Camera": {} } },
    { "name": "Hero", "components": { "Rigidbody": { "isKinematic": true }, "SphereCollider": {}, "InteractibleDetector": {} },
      "children": [{ "name": "Fist", "position": [3, 0, 0], "components": { "SphereCollider": { "isTrigger": true } } }] } ])");
  game.Get<SceneObject>("Hero").SetPosition(Cell(3, 1));
  Visitor(Cell(4, 1));
  game.Step(4);
  EXPECT_FALSE(SceneManager::FindFirst<InteractionNotification>());
}

TEST_F(Floor, TheLabActivatesTheStageThatItFinds) {
  game.Load(R"([ { "template": "Camera/GameplayCamera", "name": "View" },
    { "name": "Root", "components": { "GameplayManager": {} } } ])");
  GameplayManager::Instance()->cameraManager = SceneManager::FindFirst<CameraManager>();
  GameStageManager::SetCurrentActiveStage(nullptr);
  game.Load(R"([ { "name": "Lab", "components": { "GameplayLabManager": {} } } ])");
  game.Step();
  EXPECT_EQ(GameStageManager::currentActiveStage(), &game.Get<GameStage>("Stage"));
}

TEST(GameplayRoot, TheCameraComesOnInStages) {
  TestGame game;
  game.Load(R"([ { "name": "Eye", "components": { "Camera": {}, "CameraBrain": {}, "CameraActivate": {} } } ])");
  auto state = [&] { return std::pair{game.Get<Camera>("Eye").IsEnabled(), game.Get<CameraBrain>("Eye").IsEnabled()}; };
  EXPECT_EQ(state(), std::pair(true, false));
  game.StepSeconds(0.4f);
  EXPECT_EQ(state(), std::pair(false, false));
  game.StepSeconds(0.2f);
  EXPECT_EQ(state(), std::pair(true, true));
}

TEST(GameplayRoot, ThePreloaderFillsAPoolThatStartsAfterIt) {
  TestGame game(WithContent());
  game.Load(
      R"([ { "name": "Preloader", "components": { "GameplayPreLoadedAssetManager": { "_initialItemResourceViewPooled": 3 } } },
    { "name": "Pool", "components": { "GlobalPool": {} } } ])");
  game.Step(2);
  EXPECT_EQ(game.Get<SceneObject>("Pool").ChildCount(), 3);

  game.Load(R"([ { "name": "Next battle's", "components": { "GameplayPreLoadedAssetManager": {} } } ])");
  game.Step(2);
  EXPECT_EQ(game.Get<SceneObject>("Pool").ChildCount(), 3);
}

TEST(GameplayRoot, InstantEndingsRespectTutorials) {
  TestGame game(WithContent());
  AssetStore::Current().AddData("Game/Variable/Tutorial", R"({ "Test_Last": "TutorialData",
    "Tutorial_Opening_Test": { "class": "TutorialData", "_nextTutorial": "Test_Last" } })");
  game.Load(R"([ { "template": "Gameplay/GameplayManager" } ])");
  TutorialExtension::IsEnableTutorialVariable()->SetValue(true);
  const std::tuple<std::string, void (GameplayManager::*)(), std::string> cases[] = {
      {"Tutorial_Opening_Test", &GameplayManager::InstantWin, "Tutorial_End"},
      {"Tutorial_Opening_Test", &GameplayManager::InstantLose, ""},
      {"Test_Last", &GameplayManager::InstantWin, "EnemyTank_Destroyed"},
      {"Test_Last", &GameplayManager::InstantLose, "AllyTank_Destroyed"}};
  for (const auto& [tutorial, ending, expected] : cases) {
    TutorialExtension::GetPlayingTutorialVariable()->SetValue(tutorial);
    Heard heard;
    (*GameplayManager::Instance().*ending)();
    const std::string names = heard.Take();
    for (const char* name : {"Tutorial_End", "EnemyTank_Destroyed", "AllyTank_Destroyed"})
      EXPECT_EQ(names.find(name) != std::string::npos, name == expected) << tutorial << ": " << names;
  }
}

TEST(GameplayRoot, TheBannerNamesTheModifierThatHasLaidOutTheFloor) {
  TestGame game(WithContent());
  StageDataVariable::Get()->NewGame("Journey");
  StageDataVariable::Get()->ChangeGameStage("Portal");
  for (const char* id : {"BeltSpeed", "Modifier_WeightLimit", "Modifier_Portal"})
    VariableGetter::GetAllyActiveModifier()->Add(ModifierExtension::GetModifier(id));
  game.Load(R"([ { "name": "Banner", "components": { "Animator": {}, "Image": {}, "AtlasUIPicker": {},
      "LevelModifierHintView": { "_iconAtlasPicker": ".", "_titleText": "Text", "_descText": "Text", "_animator": ".", "_showDelay": 1 } },
    "children": [ { "name": "Text", "components": { "Label": {} } } ] } ])");
  game.StepSeconds(0.9f);
  EXPECT_FALSE(game.Get<Animator>("Banner").GetBool("Show"));
  game.StepSeconds(0.2f);
  EXPECT_TRUE(game.Get<Animator>("Banner").GetBool("Show"));
  EXPECT_EQ(game.Get<AtlasUIPicker>("Banner").AssetName(), "Modifier_Portal");
}

TEST(GameplayRoot, MakesItsManagersOnceAndEndsTheGameOnceAfterTheDelay) {
  TestGame game(WithContent());
  game.Load(R"([ { "template": "Gameplay/GameplayManager" }, { "template": "Gameplay/GameplayManager" } ])");
  EXPECT_EQ(SceneManager::FindAll<GameplayManager>().Count(), 1);
  EXPECT_EQ(GameplayManager::Instance()->GetObject().ChildCount(), 5);

  LoadData<FloatVariable>("Variable/GameplayEvent/Gameplay_WinLose_AnimationDuration")->SetValue(1);
  int ends = 0;
  LoadData<GameEvent>("EventTrigger/Gameplay/Trigger_Gameplay_GameOver_End")->RegisterOnRaise([&] { ++ends; });
  GameplayManager::Instance()->InstantWin();
  GameplayManager::Instance()->InstantLose();
  game.StepSeconds(0.9f);
  EXPECT_EQ(ends, 0);
  game.StepSeconds(0.3f);
  EXPECT_EQ(ends, 1);
  EXPECT_TRUE(LoadData<BoolVariable>("Variable/Gamestate/Variable_State_GameResult")->Value());
}

}  // namespace
}  // namespace gearlock
