#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/registry/GrabableSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/GameplayManager.h"
#include "game/gameplay/damage/DamageableComponent.h"
#include "game/gameplay/damage/StompComponent.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/gameplay/grab/ItemGrabableStomper.h"
#include "game/gameplay/grab/ItemGrabber.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/VariableModifiers.h"
#include "tests/game/gameplay/TestFloor.h"

namespace gearlock {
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
  ItemGrabber& Hands() { return game.Get<ItemGrabber>("Hands"); }
};

TEST_F(Floor, PositionsBelongToTheNearestCellAndBordersToTheEvenOne) {
  for (auto [x, cell] : {std::pair{3.0f, 0}, {6.0f, 2}, {4.47f, 1}, {-0.6f, -1}})
    EXPECT_EQ(Grid::GetIntGridPositionAt({x, 9, x}), Vector2Int(cell, cell)) << x;
  EXPECT_EQ(At(3, 2), Vector3(10.5f, 0, 7.5f));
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

  Copy(Ref(&game.Get<SceneObject>("Mill")), {.position = At(9, 2)});
  EXPECT_TRUE(Grid::IsPuttingConveyorInsideGrid({9, 4}));
}

TEST_F(Floor, TheVerdictDependsOnWhatOccupiesTheCell) {
  const auto item = Stone(At(1, 0));
  Stone(At(3, 0));
  Stone(At(4, 0), 2);
  Stone(At(5, 0))->TossToPosition(At(5, 4));
  const std::pair<Vector2Int, GridItemOverlapResult> cases[] = {
      {{1, 1}, empty},    {{1, 0}, empty},     {{3, 0}, overriding}, {{4, 0}, reflected},  {{5, 0}, empty},
      {{6, 2}, absorbed}, {{2, 2}, reflected}, {{7, 4}, reflected},  {{0, 2}, outOfBound}, {{8, 4}, outOfBound}};
  for (auto [cell, verdict] : cases)
    EXPECT_EQ(Grid::GetPuttinItemOnPositionInfo(cell, item), verdict) << cell.x << "," << cell.y;

  game.Get<GrabableAbsorber>("Mill").SetEnabled(false);
  EXPECT_EQ(Grid::GetPuttinItemOnPositionInfo(At(6, 2), item), reflected);
  game.Get<GrabableAbsorber>("Mill").SetEnabled(true);
  Stone(At(6, 2));
  EXPECT_EQ(Grid::GetPuttinItemOnPositionInfo(At(6, 2), item), overriding);
}

TEST_F(Floor, SearchesLeaveOutWallsItemsLocksAndExceptions) {
  Stone(At(1, 0));
  Grid::LockPosition({1, 1});
  Grid::LockPosition({1, 1});
  Grid::UnlockPosition({1, 1});
  EXPECT_EQ(Grid::GetAllEmptyTilePositions(false, false, {{1, 2}}, true).First(), Vector2Int(1, 3));
  EXPECT_EQ(Grid::GetAllEmptyTilePositions(false, true).First(), Vector2Int(1, 0));
  EXPECT_EQ(Grid::GetRandomEmptyTilePosition(100, {}, false, false).Count(), 31);
  EXPECT_EQ(Grid::GetSortedGridPositionByDistanceFromEpicenter(At(4, 2), {{7, 2}, {3, 2}, {5, 2}}),
            Grid::Cells({{5, 2}, {3, 2}, {7, 2}}));

  float furthest = 0;
  for (int draw = 0; draw < 60; ++draw) {
    Vector3 found;
    ASSERT_TRUE(Grid::GetRandomEmptyTileWithEpicenter(found, At(6, 2), 0, {}, false, true));
    furthest = std::max(furthest, Distance(found, At(6, 2)));
  }
  EXPECT_NEAR(furthest, 4.24f, 0.01f) << "the ring around it, corners included";
}

TEST_F(Floor, AThrownItemFliesItsArcAndLandsExactlyOnTheTarget) {
  const auto item = Stone(At(1, 0));
  std::string heard;
  const auto flight = item->Find<AirborneComponent>();
  flight->SetOnStartAirborne([&] { heard += "start "; });
  flight->SetOnFalling([&] { heard += "fall "; });
  flight->SetOnComplete([&] { heard += "complete "; });
  flight->SetOnLanding([&] { heard += "land"; });

  item->TossToPosition(At(7, 0));  // 1.8 s
  EXPECT_FALSE(Lies(item));
  game.StepSeconds(0.9f);
  EXPECT_NEAR(item->Position().y, 10 * 0.4f + 4, 0.05f);
  game.StepSeconds(0.8f);
  EXPECT_TRUE(item->airborne());
  game.StepSeconds(0.2f);
  EXPECT_EQ(item->Position(), At(7, 0));
  EXPECT_TRUE(Lies(item));
  EXPECT_EQ(heard, "start fall complete land");
}

TEST_F(Floor, ALandingPushesAwayItemsThatAreNoHeavier) {
  const auto lying = Stone(At(4, 3)), thrown = Stone(At(3, 3));
  thrown->TossToPosition(At(4, 3));
  game.StepSeconds(1.1f);
  EXPECT_EQ(thrown->Position(), At(4, 3));
  EXPECT_TRUE(lying->airborne());
}

TEST_F(Floor, AnItemBouncesBackFromOutsideUnlessAListenerTossesIt) {
  const auto item = Stone(At(1, 0));
  item->TossToPosition(At(-1, 0));
  game.StepSeconds(3);
  EXPECT_TRUE(Lies(item));
  EXPECT_EQ(CellOf(item).x, 1);

  int bounces = 0;
  item->Find<AirborneComponent>()->SetOnOnReflected([&] { ++bounces, item->TossToPosition(At(4, 4)); });
  item->TossToPosition(At(2, 2));
  game.StepSeconds(3);
  EXPECT_EQ(bounces, 1);
  EXPECT_EQ(item->Position(), At(4, 4));
}

TEST_F(Floor, ADestroyedItemDoesNotLandOrKeepItsCell) {
  const auto item = Stone(At(1, 0));
  bool hasLanded = false;
  item->Find<AirborneComponent>()->SetOnComplete([&] { hasLanded = true; });
  item->TossToPosition(At(4, 4));
  Destroy(item->GetTransform());
  Stone(At(3, 0))->Absorbed();
  EXPECT_FALSE(hasLanded);
  EXPECT_TRUE(GlobalConstant::instance()->grabableOnGroudSet->items.IsEmpty());
}

TEST_F(Floor, HandsCarryAnItemAndPutItDownOnTheCellAhead) {
  const auto item = Stone(At(1, 0));
  item->TossToPosition(At(7, 0));
  game.Step(10);
  Hands().GrabItem(item);
  game.StepSeconds(2);
  EXPECT_EQ(item->Position(), At(4, 1) + Vector3(0, 4, 0)) << "the grab ended the flight";
  EXPECT_FALSE(Lies(item) || item->Find<Collider>()->IsEnabled());

  EXPECT_FALSE(Hands().TrySnapDropHeldItem({0, -30})) << "no ground there";
  EXPECT_TRUE(Hands().TrySnapDropHeldItem(Vector2(0, 2) / CharacterParameterData::instance()->snapDropDistance));
  EXPECT_LT(Distance(item->Position(), At(4, 2)), 0.01f);
  EXPECT_TRUE(Lies(item) && !item->airborne() && !Hands().HeldItem());
  EXPECT_FALSE(Hands().DropAction(At(1, 1)));
}

TEST_F(Floor, PuttingAnItemOnAnAbsorberHandsItOverAtOnce) {
  const auto item = Stone(At(1, 0));
  Ref<GrabableComponent> taken;
  game.Get<GrabableAbsorber>("Mill").onAbsorbGrabable += [&](Ref<GrabableComponent> each) { taken = each; };
  Hands().GrabItem(item);
  Hands().DropAction(At(6, 2) + Vector3(1, 0, -1));
  EXPECT_EQ(taken, item);
}

TEST_F(Floor, PhysicalFlightsEndOnTheGround) {
  const auto dropped = Stone(At(1, 0)), tossed = Stone(At(1, 4));
  Hands().GrabItem(dropped);
  Hands().DropHeldItem({0, -0.2f});
  AirborneComponent::ApplyTargetedToss(tossed->GetTransform(), At(4, 4), true);
  game.StepSeconds(0.5f);
  EXPECT_GT(tossed->Position().y, 3);
  game.StepSeconds(3);
  for (const auto& item : {dropped, tossed}) {
    EXPECT_TRUE(Lies(item));
    EXPECT_NEAR(item->Position().y, 0, 0.1f);
  }
  EXPECT_EQ(CellOf(tossed), Vector2Int(4, 4));
}

TEST_F(Floor, OnlyEmptyHandsCatchAndNeverSomethingHarmful) {
  Hands().GetObject().Add<SphereCollider>()->SetIsTrigger(true);
  const auto harmful = Stone(At(1, 0)), first = Stone(At(1, 1)), second = Stone(At(1, 2));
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
    object->SetPosition(At(4, 3));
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
  const auto item = Stone(At(1, 0));
  const Ref<IDamageSource> source = NewObject("Source")->Add<StompComponent>();
  Hands().GrabItem(item);
  EXPECT_TRUE(item->IsDamagingOnLanding(At(4, 3), source));
  EXPECT_FALSE(item->IsDamagingOnLanding(At(5, 3), source));
  item->ObjectDamageOnLanding(At(4, 3), 5, source);
  EXPECT_EQ(hit, "barrel");
}

TEST_F(Floor, AStomperHurtsWhatStandsBesideItsLanding) {
  CharacterParameterData::instance()->maxGravitatedJumpHeight = 2;
  const auto victim = Stone(At(4, 3) + Vector3(2, 0, 0))->GetObject().Add<DamageableComponent>();
  victim->acceptedSourceTypes = {DamageSourceType::Stomp};
  int hits = 0;
  victim->SetOnDamage([&] { ++hits; });
  const auto object = Stone(At(4, 3))->GetTransform();
  DestroyNow(object->Find<GrabableComponent>());
  const auto stomper = object->Add<ItemGrabableStomper>();
  stomper->StartRoutine(stomper->TossStomper({}));
  game.StepSeconds(3);
  EXPECT_EQ(hits, 1);
  EXPECT_FALSE(stomper->isCoroutineRunning || object->Find<StompComponent>());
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
  const auto item = Stone(At(1, 0));
  const Color red(1, 0, 0), green(0, 1, 0);
  for (auto [target, color] :
       {std::pair{At(6, 2), green}, {At(6, 2), green}, {At(2, 2), red}, {At(3, 3), Color::White()}}) {
    game.Get<GridVisualTester>("Cursor").UpdateThrowHologram(target, item);
    EXPECT_EQ(game.Get<SpriteRenderer>("Cell").GetColor(), color);
    EXPECT_EQ(highlights, color == green ? 1 : 0);
  }
}

TEST_F(Floor, AStaticHelpingHandIsOffWhileItsItemFlies) {
  game.Load(R"([ { "name": "Pillow", "position": [4.5, 0, 1.5],
    "components": { "ItemGrabableHelpingHand": { "helpingHand": "Zone", "isStatic": true } },
    "children": [ { "name": "Zone", "components": { "HelpingHandComponent": {} } } ] } ])");
  game.Get<GrabableComponent>("Pillow").TossToPosition(At(2, 0));
  game.Step(2);
  EXPECT_FALSE(game.Get<SceneObject>("Zone").IsActiveSelf());
  game.StepSeconds(1.1f);
  EXPECT_TRUE(game.Get<SceneObject>("Zone").IsActiveSelf());
}

TEST(GameplayRoot, TheBannerNamesTheFirstModifierThatChangesTheLayout) {
  TestGame game(WithContent());
  AssetStore::Current().AddData("Test", R"({ "Modifier_Plain": "ModifierData",
    "Modifier_Maze": { "class": "ModifierData", "IsChangeLayout": true } })");
  for (const char* path : {"Test/Modifier_Plain", "Test/Modifier_Maze"})
    VariableGetter::GetAllyActiveModifier()->Add(AssetStore::Load<ModifierData>(path));
  game.Load(R"([ { "name": "Banner", "components": { "Animator": {}, "Image": {}, "AtlasUIPicker": {},
      "LevelModifierHintView": { "_iconAtlasPicker": ".", "_titleText": "Text", "_descText": "Text", "_animator": ".", "_showDelay": 1 } },
    "children": [ { "name": "Text", "components": { "Label": {} } } ] } ])");
  game.StepSeconds(0.9f);
  EXPECT_FALSE(game.Get<Animator>("Banner").GetBool("Show"));
  game.StepSeconds(0.2f);
  EXPECT_TRUE(game.Get<Animator>("Banner").GetBool("Show"));
  EXPECT_EQ(game.Get<AtlasUIPicker>("Banner").AssetName(), "building_levelMod_Maze");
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
  GameplayManager::Instance()->InstantWin();
  game.StepSeconds(0.9f);
  EXPECT_EQ(ends, 0);
  game.StepSeconds(0.3f);
  EXPECT_EQ(ends, 1);
  EXPECT_TRUE(LoadData<BoolVariable>("Variable/Gamestate/Variable_State_GameResult")->Value());
}

}  // namespace
}  // namespace gearlock
