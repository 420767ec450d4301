/*
 * Lays belts on a grid through the rig, runs simulated frames and checks what follows: which
 * pieces count as joined, how items ride and change hands, how belts wear out, break, are carried
 * and thrown, and which ones the random mishaps pick. A piece's side string names the intake first
 * and the output second, so WE takes from the west and gives to the east. Tests build the scene,
 * let time pass with game.Step or game.StepSeconds, then read belts, items, the shared belt sets
 * and the counts of raised events. Settings and effects are set before the frames that depend on
 * them.
 */
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "game/data/definitions/DifficultyVariable.h"
#include "game/data/registry/ChargingStationSet.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/tank/belts/BeltSystemManager.h"
#include "game/tank/belts/PipeStateChanger.h"
#include "game/tank/cannon/ItemResourceConsumer.h"
#include "game/tank/tiles/TileEffector.h"
#include "tests/game/tank/BeltRig.h"

namespace gearlock {
namespace {

using enum ConnectibleConnectionStatus;
using BeltTest = BeltRig;

/// A machine that takes what travels east, and something to land on.
class BeltWitness : public IItemResourceHandler, public IDamageable {
  ENGINE_CLASS(BeltWitness, IItemResourceHandler)

 public:
  bool IsAcceptingItemFrom(Vector3 direction) const override { return direction == Vector3::Right(); }
  // Damage adds up over hits, so a test that wants the damage of a single hit sets the field back
  // to 0 first. Reaching health destroys the object, after which a Ref to it tests false. The
  // default of 99 lies above the largest total dealt in these tests; a test that wants a death
  // lowers it.
  DamageHitInfo TryGetDamaged(int amount, Ref<IDamageSource>) override {
    damage += amount;
    if (damage >= health) Destroy(&GetObject());
    return DamageHitInfo::success;
  }
  Ref<SceneObject> GetTransform() override { return &GetObject(); }
  int damage = 0, health = 99;
};
DESCRIBE(BeltWitness) {}

// Keeps enters minus exits, so a missed or doubled exit leaves a value other than 0. The spark
// test also puts it on its template as a mere marker, which lets FindAll collect the sparks.
class BeltCounter : public TileEffector {
  ENGINE_CLASS(BeltCounter, TileEffector)

 public:
  void OnConveyorEnter(Ref<PipeAssembler>) override { ++belts; }
  void OnConveyorExit(Ref<PipeAssembler>) override { --belts; }
  int belts = 0;
};
DESCRIBE(BeltCounter) {}

// With a source at x 0 and a consumer at x 5, a piece at 1 or 4 touches one end and a piece at 2
// touches neither. At x 1, WN takes from the source and is connected even though its own output
// leads nowhere; SN ignores the source and is open; EW pushes back into the source's output and is
// conflicted. At x 4, EN has its intake against the consumer's intake, which is a conflict too.
TEST_F(BeltTest, APieceKnowsWhatLineItIsPartOf) {
  Belt(0, 0, "-E", kSource);
  Belt(5, 0, "WE", kConsumer);
  const struct {
    int x;
    const char* sides;
    ConnectibleConnectionStatus status;
  } cases[] = {{1, "WN", connected}, {1, "SN", open},       {1, "EW", conflicted},
               {4, "SE", connected}, {4, "EN", conflicted}, {2, "WE", open}};
  for (const auto& row : cases) {
    PipeAssembler& belt = Belt(row.x, 0, row.sides);
    EXPECT_EQ(belt.ConnectionStatus(), row.status) << row.x << row.sides;
    // The piece has to be gone at once, since the next row may lay another on the same cell.
    DestroyNow(&belt.GetObject());
  }
}

// The line runs from (0, 0) through (1, 0) and the corner at (2, 0) up to the consumer at (2, 1).
// Two pieces are added in one frame, and the link is the one that closes the line, yet the
// connected event may be raised just once.
TEST_F(BeltTest, ClosingALineSparksAlongItOnceAndOpeningItDetaches) {
  AssetStore::Current().AddTemplate("Test/Spark", R"({ "name": "Spark", "components": { "BeltCounter": {} } })");
  setting.convAllConnectedEffect = AssetStore::Load<SceneObject>("Test/Spark");
  ConnectibleObject& source = *Belt(0, 0, "-E", kSource).CompConnectible();
  Belt(2, 1, "SE", kConsumer);
  game.Step();
  PipeAssembler& corner = Belt(2, 0, "WN");  // in the same frame as the one that closes the line
  PipeAssembler& link = Belt(1, 0, "WE");
  game.StepSeconds(1);
  EXPECT_EQ(raised.Get("Trigger_Gameplay_Belt_Connected"), 1);
  List<Vector3> sparks;
  // A spark floats one unit above its belt, hence the subtraction. The lists are compared in
  // order, so the sparks must also come from source to consumer.
  for (const auto& spark : SceneManager::FindAll<BeltCounter>()) sparks.Add(spark->Position() - Vector3::Up());
  EXPECT_EQ(sparks, (List<Vector3>{Cell(0, 0), Cell(1, 0), Cell(2, 0), Cell(2, 1)}));

  EXPECT_EQ(link.CompConnectible()->connectedDir(), (ConnectibleDirections{Side('E'), Side('W')}));
  EXPECT_EQ(source.connectedDir(), ConnectibleDirections{Side('E')});

  int detached = 0;
  source.SetOnDetached([&] { ++detached; });
  // Taking out the middle piece must tell the source once. The corner then keeps one neighbour,
  // the consumer.
  link.SetActive(false);
  EXPECT_EQ(detached, 1);
  EXPECT_EQ(corner.CompConnectible()->connectedObjects().Count(), 1);
}

// Each belt feeds the next and the last feeds the first, so there is neither source nor consumer
// and the status stays open. A belt takes one second: after 4.5 seconds the item has made four
// passes and is halfway along the first belt again.
TEST_F(BeltTest, ARingIsNoLineAndCarriesItemsForEver) {
  PipeAssembler& first = Belt(0, 0, "NE");
  Belt(1, 0, "WN");
  Belt(1, 1, "SW");
  Belt(0, 1, "ES");
  EXPECT_EQ(first.ConnectionStatus(), open);
  const auto item = ItemOn(first, 0);
  game.StepSeconds(4.5f);
  EXPECT_EQ(item->CurrentHandler(), &first);
  EXPECT_EQ(Passes(), 4);
}

// A belt is 3 units long and takes 60 frames. After 15 frames the item is at a quarter, 0.25 * 3 =
// 0.75. After 30 more it is at three quarters and has crossed the middle once.
TEST_F(BeltTest, AnItemMovesEvenlyAndIsAnnouncedInTheMiddle) {
  PipeAssembler& belt = Belt(0, 0, "WE");
  int centered = 0;
  belt.onItemCentered += [&](Ref<ItemResourceView>) { ++centered; };
  const auto item = ItemOn(belt, 0);
  game.Step(15);
  EXPECT_NEAR(item->Position().x, 0.75f, 0.01f);
  EXPECT_EQ(item->Position().y, 1);
  game.Step(30);
  EXPECT_EQ(centered, 1);
  // A break does not freeze the item where it is: it goes on from 0.75 to 0.85 of the belt and
  // waits there, at 0.85 * 3 = 2.55.
  belt.ForceBreak();
  game.Step(60);
  EXPECT_NEAR(item->Position().x, 0.85f * 3, 0.01f);
  ItemOn(belt, 0.5f);
  game.Step();
  EXPECT_EQ(centered, 2) << "one that begins there too";
}

// Both items start at 0.49 and cross the middle in the same frame. The listener uses up both while
// the belt is still working through its items, so the belt must cope with its list shrinking under
// it, and each item may be counted as used once.
TEST_F(BeltTest, AListenerMayTakeTheItemsOffInTheMiddle) {
  PipeAssembler& belt = Belt(0, 0, "WE");
  const auto a = ItemOn(belt, 0.49f), b = ItemOn(belt, 0.49f);
  belt.onItemCentered += [&](Ref<ItemResourceView>) {
    a->Consume();
    b->Consume();
  };
  game.Step(5);
  EXPECT_EQ(usedUp, 2);
}

// The item starts at 0.9 and 12 frames add 0.2, enough to reach the end of the first belt. It
// moves on if the next piece takes from the west, waits if that piece faces it (EW), and is lost
// if that piece takes from another side (SN). A consumer with nothing ahead holds its item.
TEST_F(BeltTest, WhatLiesAheadDecidesAnItemsFate) {
  enum Holder { kFirst, kNext, kNobody };
  const struct {
    const char *first, *next;
    Holder holder;
    int passes;
  } cases[] = {{kPlain, "WN", kNext, 1},        {kPlain, "EW", kFirst, 0},  {kPlain, "SN", kNobody, 1},
               {kPlain, "", kNobody, 1},        {kConsumer, "", kFirst, 0}, {kPlain, "machine", kNext, 2},
               {kConsumer, "machine", kNext, 1}};
  int y = 0;
  for (const auto& row : cases) {
    SCOPED_TRACE(++y);
    // The entry for kNobody stays null, so a lost item is expected to have a null handler.
    Ref<IItemResourceHandler> holders[3] = {&Belt(0, y, "WE", row.first)};
    if (row.next == std::string("machine")) {
      holders[kNext] = Place(R"({ "components": { "BeltWitness": {} } })", 1, y).Find<BeltWitness>();
      // The machine is registered by hand here, so that the belt can find it as a handler.
      IItemResourceHandler::AddActiveHandlerSet(holders[kNext]);
    } else if (*row.next) {
      holders[kNext] = &Belt(1, y, row.next);
    }
    raised.Clear();
    // A fresh item for each row, used up at the end of it, together with the cleared event counts,
    // keeps the passes of one row out of the next.
    const auto item = ItemOn(*holders[kFirst].As<PipeAssembler>(), 0.9f);
    game.Step(12);
    EXPECT_EQ(item->CurrentHandler(), holders[row.holder]);
    EXPECT_EQ(Passes(), row.passes);
    item->Consume();
  }
}

TEST_F(BeltTest, AWarnedBeltBreaksAfterItsItemsAndChargingMendsIt) {
  PipeAssembler& belt = Belt(0, 0, "WE", "Belts/Belt");
  effects.AddEffect("test", "Conv Belt Durability Warning Addition", 1.9);
  // The warning does not show in the same frame; the test waits 0.6 seconds before it lets items
  // pass.
  belt.SetWarningBreak(true, true);
  EXPECT_FALSE(belt.IsWarning());
  game.StepSeconds(0.6f);
  // The belt holds for three passes and breaks on the fourth. Two more follow, to show that the
  // break event is not raised again for a belt already broken.
  for (int pass = 1; pass <= 6; ++pass) {
    belt.SimulateItemPassingConveyor();
    EXPECT_EQ(belt.IsBreak(), pass >= 4);
  }
  EXPECT_EQ(raised.Get("Trigger_Break_Conveyor"), 1);

  const auto sign = SceneManager::FindByName("Prefab_UI_Battle_Conveyor_Broken_Warning(Clone)");
  ASSERT_TRUE(sign);
  belt.CompGrabable()->Grab({});
  EXPECT_FALSE(sign->IsActiveSelf());
  belt.CompGrabable()->Drop();
  EXPECT_TRUE(sign->IsActiveSelf());

  // The doubled interaction time and the repair speed effect are meant to cancel out. Progress
  // comes from the calls to Repair, with no frame run between them: 55 calls are too few, and 70
  // are enough to clear the break, the warning and the sign.
  DifficultySettingExtension::CurrentSetting()->IntraTankInteractionTimeMultiplier = 2;
  effects.AddEffect("charger", "Conv Belt Repair Speed Addition", 10);  // makes up for it
  for (int frame = 1; frame <= 70; ++frame) {
    belt.Repair();
    if (frame == 55) EXPECT_TRUE(belt.IsBreak());
  }
  EXPECT_FALSE(belt.IsBreak() || belt.IsWarning() || sign->IsActiveSelf());
  EXPECT_EQ(raised.Get("Trigger_Fix_Conveyor"), 1);
}

// Follows one belt through a whole carry. Grabbing moves it from the grounded set to the held one
// and drops its item, which is used up on the floor. It was laid as SN, which would not join the
// source to its west, so the later connected status depends on the turn as well as on the landing.
TEST_F(BeltTest, ACarriedBeltDropsItsItemsAndJoinsTheLineWhereItLandsTurned) {
  LayFloor();
  Belt(0, 0, "-E", kSource);
  const auto tile = Place(R"({ "layer": "Ground", "components": { "BeltCounter": {},
    "BoxCollider": { "center": [0, -0.5, 0], "size": [3, 1, 3] } } })",
                          1, 0)
                        .Find<BeltCounter>();
  PipeAssembler& belt = Belt(4, 4, "SN", "Belts/Belt");
  ItemOn(belt, 0.3f);
  belt.CompGrabable()->Grab({});
  EXPECT_TRUE(VariableGetter::GetConveyorBeltSetOnHeld()->Items().Contains(&belt));
  EXPECT_FALSE(rules.conveyorBeltSetAllGrounded->Items().Contains(&belt));
  game.StepSeconds(1);
  EXPECT_EQ(usedUp, 1);

  belt.CompGrabable()->Rotate(0);
  belt.CompGrabable()->Drop();
  belt.CompGrabable()->TossToPosition(Cell(1, 0));
  game.StepSeconds(3);
  EXPECT_EQ(belt.Position(), Cell(1, 0));
  EXPECT_EQ(belt.ConnectionStatus(), connected);
  // The visible shape and the collider must follow the turn, not just the logical sides.
  EXPECT_TRUE(SceneManager::FindByName("WestEast"));
  EXPECT_FALSE(SceneManager::FindByName("SouthNorth"));
  EXPECT_EQ(belt.Find<BoxCollider>()->Center(), Side('W')->colliderCenter);
  EXPECT_TRUE(VariableGetter::GetConveyorBeltSetOnHeld()->Items().IsEmpty());
  // The tile hears of the belt when it lands, and again when it is switched off, which brings the
  // balance back to 0.
  EXPECT_EQ(tile->belts, 1);
  belt.SetActive(false);
  EXPECT_EQ(tile->belts, 0);
}

// The effect adds 2.5 to 10 and the fraction is dropped, giving 12. The critical hit multiplies
// that whole number: 12 * 3 = 36, not 12.5 * 3 = 37.5. The first height of 100 is out of reach,
// 0.1 is passed by the toss, and the last row returns to 100 to show that a critical hit does not
// carry over.
TEST_F(BeltTest, ABeltThatFallsFromHighUpHurtsMore) {
  setting.conveyorDamageOnDrop = 10;
  setting.conveyorCritDamageMultiplier = 3;
  effects.AddEffect("test", "Conv Belt Slam Damage Addition", 2.5);
  LayFloor();
  const auto victim = Place(R"({ "layer": "Enemy", "components": { "BeltWitness": {},
    "BoxCollider": { "isTrigger": true, "center": [0, 0.5, 0] } } })",
                            1, 0)
                          .Find<BeltWitness>();
  PipeAssembler& belt = Belt(0, 0, "WE", "Belts/Belt");
  for (const auto& [critHeight, damage] : {std::pair{100.0f, 12}, {0.1f, 36}, {100, 12}}) {
    setting.conveyorCritHeightTrigger = critHeight;
    victim->damage = 0;
    belt.CompGrabable()->TossToPosition(Cell(1, 0));
    game.StepSeconds(3);
    EXPECT_EQ(victim->damage, damage);
  }
}

// Direction 0 must do no harm and direction 1 must deal 8, hence direction * 8. The strip reaches
// cell 5 but not cell 7. The bystander at cell 3 dies of the same shot, and its death must not
// keep the strip from hurting the one behind it.
TEST_F(BeltTest, ADownwardShotHurtsWhatStandsOnItsSkidMark) {
  LayFloor();
  const char* bystander = R"({ "layer": "Enemy", "components": { "BeltWitness": {}, "BoxCollider": {} } })";
  const auto onStrip = Place(bystander, 5, 2).Find<BeltWitness>(),
             behindWall = Place(bystander, 7, 2).Find<BeltWitness>();
  const Ref<BeltWitness> fragile = Place(bystander, 3, 2).Find<BeltWitness>();
  fragile->health = 1;
  const auto intake =
      Place(R"({ "template": "Cannon/Cannon", "components": { "ItemResourceConsumer": { "skidMark": "Skid" } },
    "children": [ { "name": "Skid", "components": { "SkidMark": { "midTemplate": "Mid", "left": "Left", "right": "Right" } },
      "children": [ { "name": "Mid", "components": { "SpriteRenderer": {} } }, { "name": "Left", "components": { "SpriteRenderer": {} } },
                    { "name": "Right", "components": { "SpriteRenderer": {} } } ] } ] })",
            0, 2)
          .Find<ItemResourceConsumer>();
  game.Step();
  for (const int direction : {0, 1}) {
    intake->SetAimDirection(direction);
    intake->AnimShoot();
    game.StepSeconds(2);
    EXPECT_EQ(onStrip->damage, direction * 8);
  }
  EXPECT_EQ(behindWall->damage, 0);
  EXPECT_FALSE(fragile);
}

TEST_F(BeltTest, ASkidMarkWithoutAStageHasNoLength) {
  game.Load(R"([ { "components": { "ItemGridPositionManager": {} } } ])");
  // Mid serves as the pattern and as both ends. Any middle piece laid would add a renderer, so a
  // count of 3 means that the strip has no length.
  Place(R"({ "components": { "SkidMark": { "midTemplate": "Mid", "left": "Mid", "right": "Mid" } },
    "children": [ { "name": "Mid", "components": { "SpriteRenderer": {} } } ] })",
        0, 0);
  game.Step(2);
  EXPECT_EQ(SceneManager::FindAll<SpriteRenderer>(true).Count(), 3) << "the pattern and the two ends";
}

// The intake may not stay west and may not become east, which is the output, so north and south
// remain. The source then no longer feeds this belt, and the next one, connected before, falls
// back to open.
TEST_F(BeltTest, ANewIntakeSideKeepsTheOutputAndChangesTheLine) {
  Belt(0, 0, "-E", kSource);
  PipeAssembler& belt = Belt(1, 0, "WE", "Belts/Belt");
  PipeAssembler& next = Belt(2, 0, "WE");
  ASSERT_EQ(next.ConnectionStatus(), connected);
  belt.RandomizeIntakeDirection();
  const ConnectibleState& state = belt.CompConnectible()->connectibleState;
  EXPECT_TRUE(state.IsEqual(Way("NE")) || state.IsEqual(Way("SE")));
  EXPECT_EQ(next.ConnectionStatus(), open);
}

struct BeltSystemTest : BeltRig {
  // The list is resized in place, so the change has to be announced by hand for listeners to
  // notice.
  void SetStation(bool exists) {
    ChargingStationSet::GetActiveStationSet()->Items().Resize(exists ? 1 : 0);
    ChargingStationSet::GetActiveStationSet()->InvokeValueChange();
  }
  // Call this once the belts are laid. The start trigger is raised after the values are set, so
  // that its listeners find them. A failed ASSERT leaves this function only; the test that called
  // it goes on.
  void Start() {
    setting.breakDelayMultiplierPerPlayer = Curve::Constant(1.5f);
    setting.convBeltDefaultBreakDelay = 2;
    setting.convPowerDischargeSpeed = 5;
    VariableGetter::GetDifficultyData()->ForceBattleDifficulty(1000);
    VariableGetter::GetGameplayStartTrigger()->Raise();
    ASSERT_TRUE(setting.convBeltIsOccasionalBreak);
  }

  BeltSystemManager& system = *Place("Belts/BeltSystem", 0, 0).Find<BeltSystemManager>();
};

// The effects pile up: 1 + 0.5 = 1.5, then + 0.5 = 2, then * 2 = 4. The last one would take the
// sum to 0, yet the speed must still be 1. Since the expected speeds differ, they also give each
// effect its own first argument.
TEST_F(BeltSystemTest, TheSpeedFollowsTheBattleEffects) {
  const struct {
    const char* effect;
    double value;
    float speed;
  } steps[] = {{"Conv Belt Speed Addition Percentage", 0.5, 1.5f},
               {"Conv Belt Speed Addition", 0.5, 2},
               {"Conv Belt Speed Multiplier", 2, 4},
               {"Conv Belt Speed Addition Percentage", -2, 1}};
  for (const auto& step : steps) {
    effects.AddEffect(std::to_string(step.speed), step.effect, step.value);
    EXPECT_EQ(setting.currentConvBeltSpeed->Value(), step.speed);
  }
}

// For 5.8 seconds there is no station and the loose belt must stay unwarned. With a station in
// place, the warning comes within the next 0.4 seconds, and the fixed belt is passed over.
TEST_F(BeltSystemTest, TheClockWarnsLooseBeltsOnlyWhileTheyCanBeRepaired) {
  setting.convBreakOnlyWhenPassingItem = false;
  PipeAssembler &loose = Belt(0, 0, "WE"), &fixed = Belt(1, 0, "WE", kFixed);
  Start();
  game.StepSeconds(5.8f);
  SetStation(true);
  EXPECT_FALSE(loose.IsWarning());
  game.StepSeconds(0.4f);
  EXPECT_TRUE(loose.IsWarning());
  EXPECT_FALSE(fixed.IsWarning());

  loose.ForceBreak();
  // The quick fix takes away the break but leaves the warning.
  system.TemporaryFixRandomConveyor(2);
  EXPECT_TRUE(loose.IsWarning() && !loose.IsBreak());
  loose.SetOnCharge(true);
  EXPECT_FALSE(rules.conveyorBeltSetGrabableGrounded->GetRandomFreshConveyor()) << "what charges is spared";
}

// Three passes on early come before the delay is over and must not warn it. After 4 seconds, the
// second pass on late does. The fixed belt gets two late passes as well and stays unwarned.
TEST_F(BeltSystemTest, ItemsWearABeltOnceItsChargeAndTheDelayAreSpent) {
  setting.convBreakOnlyWhenPassingItem = true;
  SetStation(true);
  PipeAssembler &early = Belt(0, 0, "WE"), &late = Belt(0, 1, "WE"), &fixed = Belt(0, 2, "WE", kFixed);
  Start();
  for (int i = 0; i < 3; ++i) early.SimulateItemPassingConveyor();
  game.StepSeconds(4);
  for (PipeAssembler* belt : {&late, &fixed, &fixed}) belt->SimulateItemPassingConveyor();
  EXPECT_FALSE(early.IsWarning() || late.IsWarning() || fixed.IsWarning());
  late.SimulateItemPassingConveyor();
  // The order matters: late has just been warned, and early, though it has now had four passes,
  // must not be warned right behind it.
  early.SimulateItemPassingConveyor();
  EXPECT_TRUE(late.IsWarning());
  EXPECT_FALSE(early.IsWarning());
}

// Picking 3 belts blindly would seldom hit the one in the line, given 30 loose ones beside it. The
// test therefore fails most of the time if the line is not preferred.
TEST_F(BeltSystemTest, ALargeInterruptionHitsTheLine) {
  SetStation(true);
  Belt(0, 0, "-E", kSource);
  PipeAssembler& inLine = Belt(1, 0, "WE");
  for (int x = 0; x < 30; ++x) Belt(x, 5, "SN");
  system.BreakRandomConveyorFromInteruption(3);
  game.StepSeconds(0.6f);
  EXPECT_TRUE(inLine.IsWarningFromInteruption());
}

// Six belts can be grabbed, five loose and one in the line. The first toss must take the one in
// the line; the second finds no other there and takes a loose one, leaving 6 - 2 = 4 on the ground
// until both have landed.
TEST_F(BeltSystemTest, ARandomTossTakesABeltOutOfTheLineFirst) {
  LayFloor();
  Belt(0, 0, "-E", kSource);
  for (int x = 0; x < 5; ++x) Belt(x, 3, "SN", "Belts/Belt");
  PipeAssembler& inLine = Belt(1, 0, "WE", "Belts/Belt");
  system.TossRandomConnectedConveyor(1);
  EXPECT_TRUE(inLine.Find<AirborneComponent>()->IsEnabled());
  system.TossRandomConnectedConveyor(1);
  EXPECT_EQ(rules.conveyorBeltSetGrabableGrounded->Items().Count(), 4);
  game.StepSeconds(5);
  EXPECT_EQ(rules.conveyorBeltSetGrabableGrounded->Items().Count(), 6);
}

// Speeds 1 to 3 map to 120 down to 20 degrees. Speed 1.5 is a quarter of the way, 120 - 25 = 95; 0
// and 9 lie outside and stop at the ends.
TEST_F(BeltSystemTest, TheDialShowsTheSpeedWithinItsRange) {
  const auto needle = Place(R"({ "children": [ { "name": "Needle" } ], "components": { "ConveyorSpeedUI": {
    "needle": "Needle", "minRotation": 120, "maxRotation": 20, "minSpeed": 1, "maxSpeed": 3,
    "currentValue": "Game/Variable/ConveyorBelt/Variable_ConveyorBeltSpeed" } } })",
                            0, 0)
                          .Child(0);
  for (const auto& [speed, degrees] : {std::pair{0.0f, 120.0f}, {1.5f, 95}, {9, 20}}) {
    setting.currentConvBeltSpeed->SetValue(speed);
    game.Step();
    EXPECT_NEAR(needle->LocalEulerAngles().z, degrees, 0.01f);
  }
}

}  // namespace
}  // namespace gearlock
