/*
 * Follows projectiles from the dispenser over the belts into the cannon, and covers what can
 * happen on the way: upgrades, falls, enemies, scrap and the timed queue that hands out cards.
 * Most tests raise the dispensed event or place an item above a cannon, run frames, and then read
 * the shots that the fixture collects from the ally shoot event. A card is the lasting projectile
 * instance, while the item on the belt is a view that shows it. Several tests compare the two,
 * because the card is reset or comes back after the item is gone.
 */
#include <malloc.h>

#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Image.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/registry/ItemResInstanceDataBankVar.h"
#include "game/data/registry/ItemResourceSet.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/items/ItemColorView.h"
#include "game/gameplay/items/ItemDispenserController.h"
#include "game/gameplay/items/ItemDispenserView.h"
#include "game/presentation/effects/VFXSpawnerData.h"
#include "game/tank/cannon/ItemResourceConsumer.h"
#include "game/tank/cannon/TankCannonReactiveIntakeManager.h"
#include "game/tank/cannon/TankCannonStateChanger.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "tests/game/tank/BeltRig.h"

namespace gearlock {
namespace {

using Projectile = Shared<ItemResourceInstanceData>;

struct DispenserToCannonTest : BeltRig {
  // Every ally shot raised during a test ends up in shots, in firing order. The callback holds
  // this, so the event must not be raised after the fixture is gone.
  DispenserToCannonTest() {
    VariableGetter::GetEventAllyShoot()->RegisterOnRaise([this](Projectile shot) { shots.Add(shot); });
  }
  static void Dispense(Projectile card) {
    LoadData<GameEventItemResInstanceData>("EventTrigger/Gameplay/Trigger_Gameplay_Item_Dispensed")->Raise(card);
  }
  // The path is dispenser (0, 0), east to (1, 0), north to (1, 1), east over the feed belt at (2,
  // 1) and into the cannon at (3, 1). The cells and sides have to fit together, or items drop out
  // on the way.
  void BuildLine() {
    Place("Belts/Dispenser", 0, 0);
    Belt(1, 0, "WN", "Belts/Belt");
    Belt(1, 1, "SE", "Belts/Belt");
    Place("Belts/FeedBelt", 2, 1);
    Place("Cannon/Cannon", 3, 1);
  }

  List<Projectile> shots;
};

TEST_F(DispenserToCannonTest, ADispensedProjectileRidesIntoTheCannonAndIsFiredOnce) {
  BuildLine();
  ItemResourceConsumer::TankAimUpVariable()->SetValue(true);
  const Projectile card = Pebble();
  // The first callback stands for the card being used up; the other two are left out.
  card->SetupEvent([&](Projectile) { ++usedUp; }, {}, {});
  Dispense(card);
  game.StepSeconds(2);
  // The item is upgraded while it is still on the line, so the shot must reflect a change made
  // after dispensing.
  ASSERT_TRUE(rules.itemResActiveSet->GetFirstItemOnSet()->Upgrade());
  bool hasFlashed = false;
  // The lamps may be lit for a few frames only, so they are looked at after each one. The loop
  // ends with the first shot, or after 180 frames, which is 3 seconds.
  for (int frame = 0; frame < 180 && shots.IsEmpty(); ++frame) {
    game.Step();
    hasFlashed |= game.Get<SceneObject>("Lamps").IsActiveSelf();
  }
  EXPECT_TRUE(hasFlashed);
  game.Step(2);
  EXPECT_TRUE(Audio::Current().IsPlaying("Cannon"));
  // Time for a second shot to show up, should the same projectile be fired twice.
  game.StepSeconds(3);

  ASSERT_EQ(shots.Count(), 1);
  // What is fired is another instance than the card, so that the card can be reset without
  // changing the shot.
  EXPECT_NE(shots[0], card);
  EXPECT_EQ(shots[0]->Damage, 7);
  EXPECT_EQ(shots[0]->StartDirection, 0);
  EXPECT_EQ(usedUp, 1);
  EXPECT_TRUE(rules.itemResActiveSet->items.IsEmpty());
  EXPECT_FALSE(SceneManager::FindFirst<ProjectileScrapController>());
}

// The pace matters because items jump further in a frame. Speed 12 at 60 frames covers 12 / 60 =
// 0.2 of a belt per frame, and speed 3 with frames of 0.1 seconds covers 0.3. Neither jump may
// skip a hand-over or make one happen twice.
TEST_F(DispenserToCannonTest, NoProjectileIsLostOrFiredTwiceAtAnyPace) {
  BuildLine();
  for (const auto& [speed, frame] : {std::pair{1.0f, 1 / 60.0f}, {12, 1 / 60.0f}, {3, 0.1f}}) {
    setting.currentConvBeltSpeed->SetValue(speed);
    shots.Clear();
    for (int i = 0; i < 25; ++i) {
      Dispense(Pebble());
      game.StepSeconds(0.2f, frame);
    }
    // Lets the last projectiles reach the cannon before the count; at speed 1 they need several
    // seconds for the line.
    game.StepSeconds(6, frame);
    EXPECT_EQ(shots.Count(), 25) << speed;
  }
}

TEST_F(DispenserToCannonTest, MemoryStaysSteadyOverManyShots) {
  BuildLine();
  setting.currentConvBeltSpeed->SetValue(6);
  const auto bytesAfterVolley = [&] {
    constexpr int kShots = 200;
    for (int i = 0; i < kShots; ++i) {
      Dispense(Pebble());
      game.StepSeconds(0.1f, 0.05f);
    }
    game.StepSeconds(5, 0.05f);
    // Moving the shots out of the list frees them here, so the recorded shots do not count as
    // memory still in use.
    EXPECT_EQ(std::exchange(shots, {}).Count(), kShots);
    game.Step();
    // These are the bytes handed out by glibc's allocator and not yet freed. The cast to a signed
    // type allows the difference below to be negative.
    return static_cast<int64_t>(mallinfo2().uordblks);
  };
  // The first volley is a warm-up that fills pools and caches; growth is measured on the second.
  // 30,000 bytes over 200 shots allow 150 bytes for each.
  const int64_t warm = bytesAfterVolley();
  // One working copy left behind for each shot would be several times as much.
  EXPECT_LT(bytesAfterVolley() - warm, 30'000);
}

// Direction 0 is up and 1 is down. With the switch up, the plain cannon fires 0 and the inversed
// one 1. A hit on the lever turns the switch down, and the plain cannon then fires 1 as well.
TEST_F(DispenserToCannonTest, TheSwitchAimsEveryIntakeAndAnInversedOneTheOtherWay) {
  Place("Cannon/Cannon", 0, 0);
  Place(
      R"({ "template": "Cannon/Cannon", "components": { "ItemResourceConsumer": { "_isDirectionInveresed": true } } })",
      0, 2);
  const auto lever = Place("Cannon/AimSwitch", 5, 5).Find<TankCannonStateChanger>();
  VariableGetter::GetEventTrigger("Gameplay/Trigger_Gameplay_SceneCreated")->Raise();
  for (const int y : {0, 2}) {
    Item(Cell(0, y) + Vector3::Up());
    game.StepSeconds(1);
  }
  lever->Find<IDamageable>()->TryGetDamaged(1);
  Item(Cell(0, 0) + Vector3::Up());
  game.StepSeconds(1);
  List<int> directions;
  for (const Projectile& shot : shots) directions.Add(shot->StartDirection);
  EXPECT_EQ(directions, (List<int>{0, 1, 1}));
  EXPECT_EQ(lever->Find<Animator>()->StateName(), "down");

  // The switch is down by now and the variable false. The signal turns it up again first, so that
  // the check below proves that the end of the game resets it.
  lever->SendChangeStateSignal();
  VariableGetter::GetEventTrigger("Gameplay/Trigger_Gameplay_GameOver_End")->Raise();
  EXPECT_FALSE(ItemResourceConsumer::TankAimUpVariable()->Value());
}

TEST_F(DispenserToCannonTest, WithTwoPlayersAShotLeavesScrapAndTheCardIsReset) {
  for (const int id : {1, 2}) VariableGetter::GetActivePlayerDataSet()->Add(VariableGetter::GetPlayerData(id));
  Place("Cannon/Cannon", 0, 0);
  const auto item = Item(Cell(0, 0) + Vector3::Up());
  // The card is fetched before the shot and kept as a shared pointer, since the item that shows it
  // is used up by firing.
  const Projectile card = item->GetData();
  item->Upgrade();
  game.StepSeconds(0.7f);
  EXPECT_EQ(SceneManager::FindAll<ProjectileScrapController>().Count(), 1);
  // The shot keeps the upgraded data while the card is back to what it was, so the upgrade does
  // not last into its next round.
  EXPECT_EQ(shots[0]->currentData->GetID(), "Boulder");
  EXPECT_EQ(card->currentData->GetID(), "Pebble");
}

TEST_F(DispenserToCannonTest, OnlyTrashIsAnnouncedAsTrash) {
  BuildLine();
  Dispense(Pebble());
  Dispense(Make<ItemResourceInstanceData>(rules.projectileTrashData));
  EXPECT_EQ(raised.Get(rules.trashCreatedEvent->Name()), 1);
}

TEST_F(DispenserToCannonTest, TheFirstFreeCellLiesBehindTheFixedBelts) {
  const auto dispenser = Place("Belts/Dispenser", 0, 0).Find<ItemDispenserView>();
  Place("Belts/Dispenser", 9, 9);
  EXPECT_EQ(ItemDispenserView::GetRandomActiveDispenser(), dispenser);
  Belt(1, 0, "WE", kFixed);
  Belt(2, 0, "WN", kFixed);
  Belt(2, 1, "SW");
  // The search follows the outputs of fixed belts from the dispenser: (1, 0), then (2, 0), then
  // north to (2, 1). The belt there is not fixed, so its cell still counts as free.
  EXPECT_EQ(dispenser->GetNextEmptyGridPositionAfterStatics(), Vector2Int(2, 1));
  // The loose belt has to leave the cell before a fixed one is laid there.
  rules.conveyorBeltSetAll->FindOnGridPosition({2, 1})->SetActive(false);
  Belt(2, 1, "SW", kFixed);
  Belt(1, 1, "ES", kFixed);
  // Now the fixed belts form a ring, (2, 1) to (1, 1) and back down to (1, 0). The search must end
  // all the same, and it answers with (0, 0).
  EXPECT_EQ(dispenser->GetNextEmptyGridPositionAfterStatics(), Vector2Int(0, 0));
}

TEST_F(DispenserToCannonTest, ExitsAndOpenEntrancesArePointedOutWhileABeltIsCarried) {
  // Without a stage every cell is blocked, so only a fixed belt that points at the intake opens an entrance.
  BuildLine();
  Belt(3, 2, "SN", kFixed);
  game.Step(5);
  Belt(3, 0, "SN", kFixed);
  game.Step();
  EXPECT_EQ(SceneManager::FindFirst<TankCannonReactiveIntakeManager>()->ValidDirections(),
            ConnectibleDirections{Side('W')});

  // Counts the two kinds of indicator, so 2 means that both are found at the same moment. Clones
  // are looked up by name because they are made when a belt is grabbed.
  const auto shown = [] {
    return static_cast<bool>(SceneManager::FindByName("DispenserExitIndicator(Clone)")) +
           static_cast<bool>(SceneManager::FindByName("CannonEntranceIndicator(Clone)"));
  };
  const auto belt = SceneManager::FindFirst<GrabableComponent>();
  belt->Grab({});
  EXPECT_EQ(shown(), 2);
  belt->Drop();
  EXPECT_EQ(shown(), 0);
}

using ProjectileViewTest = BeltRig;

TEST_F(ProjectileViewTest, ATossedItemIsCaughtByABeltOrLostOnTheFloor) {
  PipeAssembler& belt = Belt(1, 0, "WE");
  // With its speed at 0 the belt keeps the item it catches, so the handler can still be checked
  // after the landing.
  belt.SetSpeedMultiplier(0);
  const auto lucky = Item({0, 2, 0}), lost = Item(Cell(5, 5) + Vector3::Up());
  lucky->TossToPosition(Cell(1, 0));
  game.StepSeconds(0.6f);
  EXPECT_EQ(lucky->CurrentHandler(), &belt);
  EXPECT_FALSE(lost->GetObject().IsActiveSelf());
  EXPECT_EQ(usedUp, 1);

  // Without its belt the caught item has nothing to hold it, falls and is used up like the other.
  Destroy(&belt.GetObject());
  game.StepSeconds(0.7f);
  EXPECT_EQ(usedUp, 2);
}

// One enemy comes from the item itself and 2.7 more from the effect, with the fraction dropped: 1
// + 2 = 3. The second row names an enemy that has no template, so the item is used up instead and
// the three from before remain.
TEST_F(ProjectileViewTest, AnItemOnTheFloorTurnsIntoItsEnemiesOrIsUsedUp) {
  LayFloor();
  AssetStore::Current().AddTemplate("Enemy/TestImp", R"({ "components": { "EnemyBehaviour": {} } })");
  Place(R"({ "components": { "EnemyBehaviourManager": {} } })", 0, 0);
  Place("Pools/MonsterPool", 0, 0);
  effects.AddEffect("test", "Projectile Fall Additional Monster", 2.7);
  for (const auto& [enemy, fired] : {std::pair{"TestImp", false}, {"Nobody", true}}) {
    // The name is set on the initial data of one instance and must show in the item made on the
    // next line, so these instances share that data.
    Pebble()->initialData->SpawnedEnemyName = enemy;
    Item(Cell(3, 3) + Vector3::Up());
    game.StepSeconds(1.8f);
    EXPECT_EQ(SceneManager::FindAll<EnemyBehaviour>().Count(), 3);
    // The counter is not reset between rows, so the row that expects no use has to come first.
    EXPECT_EQ(usedUp > 0, fired);
  }
}

TEST_F(ProjectileViewTest, AnItemIsAnnouncedAsUsedEvenIfBecomingAnEnemyResetsItsCard) {
  LayFloor();
  AssetStore::Current().AddTemplate("Enemy/TestImp", R"({ "components": { "EnemyBehaviour": {} } })");
  AssetStore::Current().AddData("Test", R"({ "Used": "GameEventItemRes" })");
  Place(R"({ "components": { "EnemyBehaviourManager": {} } })", 0, 0);
  Place("Pools/MonsterPool", 0, 0);
  game.Step();
  const Projectile card = Pebble();
  card->currentData->SpawnedEnemyName = "TestImp";
  // This callback runs while the card becomes an enemy and throws away the name set above.
  // SpawnEnemy must still be able to say which kind of item was used.
  card->SetupEvent({}, [](Projectile reset) { reset->ResetToInitialData(); }, {});
  std::string used;
  AssetStore::Load<GameEventItemRes>("Test/Used")->RegisterOnRaise([&](Ref<ItemResourceData> kind) {
    used += kind->GetID();
  });
  const auto item = Place(R"({ "components": { "ItemResourceView": { "eventItemUsed": "Test/Used" } } })", 3, 3)
                        .Find<ItemResourceView>();
  item->Init(Make<ItemResourceModel>(card, true));
  item->SpawnEnemy();
  // Proves that the reset did happen during the call; otherwise the check on the announcement
  // would show nothing.
  EXPECT_EQ(card->currentData->SpawnedEnemyName, "");
  EXPECT_EQ(used, "Pebble");
}

TEST_F(ProjectileViewTest, AQueuedEffectPlaysOnTheViewThatShowsTheProjectileNow) {
  AssetStore::Current().AddTemplate("Test/Glow", R"({ "name": "Glow" })");
  const auto glow = Make<VFXSpawnerData>();
  glow->VFXResourcePath = "Test/Glow";
  const auto item = Item({});
  const Projectile before = item->GetData();
  // From here on the view shows another projectile, and the one in before has no view.
  item->Init(Make<ItemResourceModel>(Pebble(), true));
  const int children = item->GetObject().FindAllBelow<SceneObject>().Count();
  // With no view to play on, the effect stays queued in the projectile. The same effect on the
  // current one plays at once, which adds one child to the view and leaves its queue empty.
  before->ApplyVFXSpawnData(glow);
  item->GetData()->ApplyVFXSpawnData(glow);
  EXPECT_EQ(item->GetObject().FindAllBelow<SceneObject>().Count(), children + 1);
  EXPECT_EQ(before->TakeDelayedVFXSpawn().Count(), 1);
  EXPECT_TRUE(item->GetData()->TakeDelayedVFXSpawn().IsEmpty());
}

// Durability 2 is still plain and 3 is the first value here to shine. The colour's alpha must
// agree with the speed, so that a plain item has no still gleam.
TEST_F(ProjectileViewTest, OnlyDurableProjectilesShine) {
  const auto item = Item({});
  for (const auto& [durability, speed] : {std::pair{-1, 0.0f}, {2, 0}, {3, 0.7f}, {9, 1.5f}}) {
    item->ColorView()->SetItemDurability(durability);
    const MaterialValues look = item->FindBelow<SpriteRenderer>()->GetValues();
    EXPECT_EQ(look.GetFloat("_ShineSpeed"), speed);
    EXPECT_EQ(look.GetColor("_ShineColor").a > 0, speed > 0);
  }
}

// The bank holds a single card, so a second dispensing is possible only after that card has come
// back.
TEST_F(ProjectileViewTest, TheTimedQueueDispensesEachCardOnceUntilItComesBack) {
  rules.maxItemOnQueue = 1;
  AssetStore::Current().AddData("Test", R"({ "Bank": { "class": "ItemResDataBankVar", "_value": ["Test/Pebble"] },
    "Queue": "ItemResInstanceDataBankVar", "One": { "class": "FloatVariable", "_value": 1 },
    "Counter": { "class": "FloatVariable", "_value": 0.9 },
    "Added": "GameEventItemResInstanceData", "Out": "GameEventItemResInstanceData" })");
  // Events join the parts: an added card is passed to both views, a dispensed one to the column
  // view. The counter starts at 0.9 of a cooldown of 1, as if left over from an earlier battle,
  // and must not shorten the first wait.
  game.Load(R"([ { "name": "Queue", "components": { "Canvas": {},
    "ItemDispenserController": { "varCurrentPlayerItemBank": "Test/Bank", "varNextPlayerItemQueue": "Test/Queue",
      "_itemLoadingTimeForSpeed0": "Test/One", "varItemRefillCounter": "Test/Counter", "varItemRefillCoolDown": "Test/One",
      "varConveyorBeltSpeed": "Test/One", "eventItemAddedToDispenserQueue": "Test/Added", "eventItemDispensed": "Test/Out" },
    "ItemDispenserUIView": { "itemUIParent": "Column", "varConveyorBeltSpeed": "Test/One", "varItemDispenserCooldown": "Test/One" },
    "ItemDispenserWithSpeedUIView": { "imageOnQueue": ["Slot"], "imageOnPipePreview": "Pipe/Next", "imageOnPipeBuldge": "Pipe/Bulge",
      "nextItemInQueue": "Test/Queue", "varItemDispenseCounter": "Test/Counter" },
    "GameEventListenerItemResInstanceData": { "gameEvent": "Test/Added", "response": [
      { "to": ".:ItemDispenserUIView", "call": "AddItemToQueue" }, { "to": ".:ItemDispenserWithSpeedUIView", "call": "AddItemToQueue" } ] },
    "GameEventListenerItemResInstanceData#2": { "gameEvent": "Test/Out", "response": [ { "to": ".:ItemDispenserUIView", "call": "DispenseItem" } ] } },
    "children": [
      { "name": "Column", "components": { "Rectangle": { "size": [50, 200] } } },
      { "name": "Slot", "template": "TankBattle/Prefab_Dispenser_Item_UI" },
      { "name": "Pipe", "components": { "Rectangle": { "size": [100, 50] } }, "children": [
        { "name": "Next", "template": "TankBattle/Prefab_Dispenser_Item_UI" }, { "name": "Bulge", "components": { "Rectangle": {} } } ] } ] } ])");
  List<Projectile> out;
  AssetStore::Load<GameEventItemResInstanceData>("Test/Out")->RegisterOnRaise([&](Projectile card) { out.Add(card); });
  SceneObject& column = game.Get<SceneObject>("Column");

  // Whatever the last battle left on the clock: two gaps of a second each, then half a second of loading at speed 1.
  game.StepSeconds(2.25f);
  // At 2.25 seconds the loading that began at 2 is half done, 0.25 of 0.5 seconds, so nothing is
  // out yet and the preview is near the middle of the pipe, which is 100 wide.
  EXPECT_TRUE(out.IsEmpty());
  EXPECT_EQ(column.Child(0)->Find<Rectangle>()->AnchoredPosition().y, 200);
  EXPECT_NEAR(game.Get<Rectangle>("Next").AnchoredPosition().x, 45, 10);
  game.StepSeconds(6);
  ASSERT_EQ(out.Count(), 1);
  EXPECT_EQ(column.ChildCount(), 0);
  // An enemy made from the card is still alive, so the card is not back and 3 more seconds bring
  // nothing. Its death returns the card, and the next 3 seconds are enough to dispense it again.
  out[0]->TransormIntoEnemy();
  game.StepSeconds(3);
  EXPECT_EQ(out.Count(), 1);
  out[0]->EnemyKilled();
  game.StepSeconds(3);
  EXPECT_EQ(out.Count(), 2);
}

}  // namespace
}  // namespace gearlock
