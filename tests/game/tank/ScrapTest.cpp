/*
 * Plays the scrap cycle with the real machines: a spawner puts coloured pieces on the floor, the
 * recycler swallows them into a queue of colours, and the blueprint controller compares that queue
 * with the recipes on offer and dispenses either a card's projectile or trash. The machines share
 * their state through variables and events found by asset name, which the tests also read and feed
 * directly. One fixture runs a single game, the other a host and a client, to check what crosses
 * between them. In both, the bank is filled before the machines appear, and dispensed projectiles
 * are gathered by name.
 */
#include <set>

#include "engine/animation/Animator.h"
#include "engine/render/Light.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/ProjectileScrapSet.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/damage/DamageableComponent.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/grab/ChannelableComponent.h"
#include "game/gameplay/grab/IRepairable.h"
#include "game/gameplay/grab/ItemGrabber.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/replication/AuthorityHandler.h"
#include "game/replication/GameplayPlayerCharacterRPC.h"
#include "game/tank/scrap/ProjectileBlueprintController.h"
#include "game/tank/scrap/ProjectileBlueprintItemSet.h"
#include "game/tank/scrap/ProjectileCrafter.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "game/tank/scrap/ScrapAbsorber.h"
#include "game/tank/scrap/ScrapChanger.h"
#include "game/tank/scrap/ScrapColorQueue.h"
#include "game/tank/tiles/TileEffector.h"
#include "tests/support/TestFloor.h"
#include "tests/support/TestRoom.h"

namespace gearlock {

// Counts its calls, so a repair finished twice shows as 2 and not merely as done. In the workshop
// it sits on "Leak" beside a ChannelableComponent, whose progress sets it off.
class TestRepair : public Component, public IRepairable {
  ENGINE_CLASS(TestRepair, Component)

 public:
  void FinishRepair() override { ++finishes; }
  int finishes = 0;
};
DESCRIBE(TestRepair) {}

// Keeps a balance of entries less exits, not a total. A piece reported twice on entry gives 2 and
// an exit without an entry gives -1, so comparing with 0 and 1 catches both.
class TestScrapScale : public TileEffector {
  ENGINE_CLASS(TestScrapScale, TileEffector)

 public:
  void OnScrapEnter(Ref<ProjectileScrapController>) override { ++load; }
  void OnScrapExit(Ref<ProjectileScrapController>) override { --load; }
  int load = 0;
};
DESCRIBE(TestScrapScale) {}

namespace {

using namespace test_floor;
using Piece = ProjectileScrapController;
using Names = List<std::string>;

// The real machines and managers, on a floor and with projectiles of the tests' own.
constexpr const char* kWorkshop = R"({ "objects": [
  { "template": "Gameplay/GameplayManager" }, { "template": "Test/Floor" },
  { "template": "Tank/ScrapSpawner", "position": [7.5, 0, 7.5], "components": { "ProjectileCrafter": { "delayBetweenSpawn": 2, "defaultMaximumScrapOnFloor": 3 } } },
  { "template": "Tank/Recycler", "position": [19.5, 0, 7.5] },
  { "name": "Leak", "components": { "NetworkObject": {}, "ChannelableComponent": {}, "TestRepair": {} } },
  { "name": "Hands", "position": [13.5, 0, 4.5], "components": { "ItemGrabber": { "itemCarrySlot": "Slot" } },
    "children": [ { "name": "Slot", "position": [0, 4, 0] } ] } ] })";

Ref<ItemResourceData> Projectile(const std::string& name) { return AssetStore::Load<ItemResourceData>("Test/" + name); }

// Sets up projectiles of known colours: Ember needs 0 and 1, Icicle needs 2 twice because it has
// no second colour, and Slush needs 0 with 1 or 2. The bank is cleared first, so only the cards
// named here can be offered. A name given twice adds two cards.
void PrepareWorkshop(const Names& bank) {
  AddFloor();
  AssetStore::Current().AddData("Test", R"({
    "Hot": { "class": "ProjectileType", "primaryIngridient": 0, "secondaryIngridients": [1] },
    "Cold": { "class": "ProjectileType", "primaryIngridient": 2 },
    "Mixed": { "class": "ProjectileType", "primaryIngridient": 0, "secondaryIngridients": [1, 2] },
    "Ember": { "class": "ItemResourceData", "projectileType": "Test/Hot" },
    "Icicle": { "class": "ItemResourceData", "projectileType": "Test/Cold" },
    "Slush": { "class": "ItemResourceData", "projectileType": "Test/Mixed" },
    "Hot shell": { "class": "ItemResourceData", "projectileType": "Game/Projectiles/Elements/Fire" },
    "Cool shell": { "class": "ItemResourceData", "projectileType": "Game/Projectiles/Elements/Frost" },
    "Green shell": { "class": "ItemResourceData", "projectileType": "Game/Projectiles/Elements/Bramble" },
    "Live shell": { "class": "ItemResourceData", "projectileType": "Game/Projectiles/Elements/Spark" } })");
  AssetStore::Current().AddScene("Workshop", kWorkshop);
  // At most 3 blueprints are on offer at once, however large the bank is: a bank of 8 cards still
  // shows 3.
  GlobalConstant::instance()->maxItemOnQueue = 3;
  VariableGetter::GetCurrentCurrentProjectileBank()->Clear();
  for (const std::string& name : bank)
    VariableGetter::GetCurrentCurrentProjectileBank()->AddNewProjectile(Projectile(name));
}

// The listener keeps a reference to the list, which must therefore outlive the last raise. The
// default projectile is looked up at each event and not on registering, so "trash" also fits an
// override that is set in between.
void NoteDispensed(Names& names) {
  LoadData<GameEventItemResInstanceData>("EventTrigger/Gameplay/Trigger_Gameplay_Item_Dispensed")
      ->RegisterOnRaise([&names](Shared<ItemResourceInstanceData> item) {
        names.Add(item->initialData == VariableGetter::GetTankAIDefaultProjectile() ? "trash"
                                                                                    : item->initialData->Name());
      });
}

template <class T>
Ref<T> The() {
  return SceneManager::FindFirst<T>(true);
}
// The list is returned by value, so a caller can go on walking or indexing it while pieces leave
// the shared set.
List<Ref<Piece>> Pieces() { return ProjectileScrapSet::Variable()->scraps(); }
Ref<ScrapColorQueue> Queue() { return LoadData<ScrapColorQueue>("Variable/Tank Battle/ProjectileScrapSet_OnQueue"); }
const List<Shared<ProjectileBluprintItem>>& Blueprints() {
  return ProjectileBlueprintController::blueprintOnQueueSet()->Items();
}
// Also answers false for a name that exists nowhere, so a check that something is hidden means
// little unless the same name is expected to be shown elsewhere, as the first test does for its
// three.
bool IsShown(const char* name) { return static_cast<bool>(SceneManager::FindByName(name)); }

// Only starts the flight. The piece is swallowed when it arrives, so callers must step the game
// before they look at the queue or at what was dispensed.
void ThrowIntoRecycler(Ref<Piece> piece) {
  The<ItemGrabber>()->GrabItem(piece->compGrabable());
  The<ItemGrabber>()->ThrowToPosition(Cell(6, 2));
}

struct Scrap : testing::Test {
  // Declared before the game and so destroyed after it, because the listener from NoteDispensed
  // holds a reference to it.
  Names dispensed;
  TestGame game{WithContent()};

  // The effects and the listener are in place before the load, so the machines start with them and
  // nothing dispensed is missed.
  void Open(const Names& bank, const Map<std::string, double>& effects = {}) {
    PrepareWorkshop(bank);
    for (const auto& [name, value] : effects) BattleEffectVariable::Get()->AddEffect(name, name, value);
    NoteDispensed(dispensed);
    SceneManager::Load("Workshop");
    game.Step(2);
  }
  // Puts colours straight into the shared queue, past the recycler and its flight times. The
  // controller answers within AddItem, so callers can check the result without a step.
  static void Feed(const List<int>& colors) {
    for (const int color : colors) Queue()->AddItem({color});
  }
};

TEST_F(Scrap, SpawnedScrapThrownIntoTheRecyclerCompletesABlueprint) {
  Open({"Ember"});
  VariableGetter::GetGameplayStartTrigger()->Raise();
  // With a delay of 2 seconds, 5.5 seconds give two pieces, at about 2 and 4; the third would be
  // due at 6. The rest of the time lets the second piece land, since one in the air would be no
  // target.
  game.StepSeconds(5.5f);
  const List<Ref<Piece>> pieces = Pieces();
  ASSERT_EQ(pieces.Count(), 2);
  for (const Ref<Piece>& piece : pieces) EXPECT_TRUE(piece->IsValidAsTarget());

  // Read now, because the piece is destroyed once it is swallowed, and the recycler's light is
  // compared with this colour afterwards.
  const Color color = pieces[0]->GetCurrentVariationColor();
  The<ItemGrabber>()->GrabItem(pieces[0]->compGrabable());
  EXPECT_TRUE(IsShown("Wanted"));
  The<ItemGrabber>()->ThrowToPosition(Cell(6, 2));
  EXPECT_FALSE(IsShown("Wanted"));
  game.StepSeconds(2);
  EXPECT_FALSE(pieces[0]) << "used-up pieces don't pile up";
  EXPECT_EQ(Queue()->scraps().Count(), 1);
  EXPECT_TRUE(IsShown("Sparks") && IsShown("Light"));
  EXPECT_EQ(The<Light>()->GetColor(), color);
  EXPECT_TRUE(dispensed.IsEmpty());

  ThrowIntoRecycler(pieces[1]);
  game.StepSeconds(2.5f);
  // The two spawned pieces complete the recipe without any choice by the test, because new pieces
  // take the colours that the blueprints still lack: here 0 and 1.
  EXPECT_EQ(dispensed, Names{"Ember"});
  EXPECT_TRUE(Queue()->scraps().IsEmpty());
  EXPECT_FALSE(IsShown("Sparks") || IsShown("Light"));
  // The bank's single card comes back on offer as soon as it is dispensed, so the count stays at
  // 1.
  EXPECT_EQ(Blueprints().Count(), 1);
}

TEST_F(Scrap, TheQueuedColoursDecideWhatIsDispensed) {
  Open({"Ember", "Icicle"});  // (0, 1) and (2, 2)
  ASSERT_TRUE(VariableGetter::GetTankAIDefaultProjectile());
  // The order of colours doesn't matter, so 1, 0 makes the Ember. Colour 3 is in neither recipe
  // and fails at once, while 0, 0 and 2, 1 fail on their second colour. The lone 2 still fits the
  // Icicle and stays in the queue, so this case has to come last: it would spoil whichever
  // followed.
  const std::pair<List<int>, Names> cases[] = {{{1, 0}, {"Ember"}}, {{2, 2}, {"Icicle"}}, {{0, 0}, {"trash"}},
                                               {{3}, {"trash"}},    {{2, 1}, {"trash"}},  {{2}, {}}};
  for (const auto& [colors, expected] : cases) {
    dispensed.Clear();
    Feed(colors);
    EXPECT_EQ(dispensed, expected) << colors.First();
    EXPECT_EQ(Queue()->scraps().IsEmpty(), !expected.IsEmpty());
    EXPECT_EQ(Blueprints().Count(), 2);
  }
}

TEST_F(Scrap, ASpoiledRecipeMakesTheRecyclerChoke) {
  Open({"Ember"});
  // Colour 3 is not part of the Ember's recipe of 0 and 1, so this single piece is enough to spoil
  // it.
  const auto piece = Piece::Spawn(Piece::GetScrapPrefab(), Cell(4, 1), 3);
  The<ItemGrabber>()->GrabItem(piece->compGrabable());
  The<ItemGrabber>()->DropAction(Cell(6, 2));
  game.Step(10);
  EXPECT_EQ(game.Get<Animator>("Recycler").StateName(), "choking");
}

TEST_F(Scrap, APieceCaughtInFlightAndLetGoOverTheRecyclerCountsOnce) {
  Open({"Ember"});
  const auto piece = Piece::Spawn(Piece::GetScrapPrefab(), Cell(4, 1), Blueprints().First()->recipe[0]);
  piece->compGrabable()->TossToPosition(Cell(4, 3));
  // Long enough to be under way but not to land: the piece has to be caught in the air, with its
  // toss unfinished.
  game.Step(10);
  The<ItemGrabber>()->GrabItem(piece->compGrabable());
  piece->SetPosition(Cell(6, 2));
  The<ItemGrabber>()->DropAction(Cell(6, 2));
  game.Step(10);
  // Both the interrupted toss and the drop could hand the piece over. Counted twice, its colour
  // would make the pair 0, 0, which fits no recipe, so the queue would be empty and trash
  // dispensed; the two checks cover both signs.
  EXPECT_EQ(LoadData<ScrapColorQueue>("Variable/Tank Battle/ProjectileScrapSet_OnQueue")->scraps().Count(), 1);
  EXPECT_EQ(dispensed, Names());
}

TEST_F(Scrap, AModifiersTrashReplacesTheUsualOne) {
  LoadData<StringVariable>("Variable/Tank Battle/Variable_Battle_Trash_Override")->SetValue("IceSpike");
  AssetStore::Current().AddTemplate("Test/Controller", R"({ "template": "Gameplay/BlueprintController",
    "components": { "ProjectileBlueprintController": { "_failedBlueprintItem": "Test/Icicle" } } })");
  PrepareWorkshop({"Ember"});
  // Loaded only after PrepareWorkshop, which adds the "Test/Icicle" that the template refers to.
  // No scene is loaded here, so this copy is the controller that answers Feed.
  Copy(AssetStore::Load<SceneObject>("Test/Controller"));
  game.Step();
  NoteDispensed(dispensed);
  int cheers = 0, complaints = 0;
  VariableGetter::GetEventTrigger("Gameplay/Trigger_Gameplay_Blueprint_Success")->RegisterOnRaise([&] { ++cheers; });
  VariableGetter::GetEventTrigger("Gameplay/Trigger_Gameplay_Blueprint_Fail")->RegisterOnRaise([&] { ++complaints; });
  Feed({3});
  // The controller has a failure item of its own, the Icicle, and the override has to win over it.
  // The name "trash" means that the item equals the default projectile at the moment of the event.
  EXPECT_EQ(dispensed, Names{"trash"}) << "not the icicle";
  EXPECT_EQ(cheers, 0);
  EXPECT_EQ(complaints, 1);
}

TEST_F(Scrap, ProjectilesOfOneCardAreUpgradedEachForItself) {
  Open({"Ember"});
  List<Shared<ItemResourceInstanceData>> made;
  LoadData<GameEventItemResInstanceData>("EventTrigger/Gameplay/Trigger_Gameplay_Item_Dispensed")
      ->RegisterOnRaise([&](Shared<ItemResourceInstanceData> item) { made.Add(item); });
  for (int i = 0; i < 2; ++i) {
    The<ProjectileBlueprintController>()->ForceDispenseBlueprint(0);
    // Changed before the second is dispensed: if both came from one shared instance, the second
    // would arrive as an Icicle too.
    if (i == 0) made[0]->ChangeTo(Projectile("Icicle"));
  }
  EXPECT_EQ(made[1]->currentData->projectileType, Projectile("Ember")->projectileType);
  // Firing one projectile must not undo the upgrade of the other, though both come from the same
  // card.
  made[1]->Fired();
  EXPECT_EQ(made[0]->currentData->projectileType, Projectile("Icicle")->projectileType);
}

TEST_F(Scrap, OnlyRecyclersInServiceAreFoundAndEachAbsorptionRedraws) {
  Open({"Ember"});
  // Taken before the copy exists, so this is surely the workshop's own recycler at cell (6, 2).
  const auto first = The<ScrapAbsorber>();
  const auto second = Copy(AssetStore::Load<ScrapAbsorber>("Tank/Recycler"), {.position = Cell(4, 2)});
  EXPECT_EQ(ScrapAbsorber::GetNearestActiveAbsorber(Cell(3, 2)), second);
  // Cell (5, 2) is one cell from either recycler, at (4, 2) and (6, 2), so this also settles a tie
  // in favour of the workshop's own. From (3, 2) the distances are 1 and 3.
  EXPECT_EQ(ScrapAbsorber::GetNearestActiveAbsorber(Cell(5, 2)), first);
  Destroy(&second->GetObject());
  // Destroyed and switched off are two ways to be out of service; after both, neither search may
  // return anything.
  first->SetEnabled(false);
  game.Step();
  EXPECT_FALSE(ScrapAbsorber::GetNearestActiveAbsorber(Cell(5, 2)) || ScrapAbsorber::GetRandomActiveAborber());

  // Called directly, the recycler still swallows a piece although it is switched off, and the
  // sparks must show without a step in between.
  first->AbsorbScrap(Piece::Spawn(Piece::GetScrapPrefab(), Cell(4, 1), 0)->compGrabable());
  EXPECT_TRUE(IsShown("Sparks"));
}

TEST_F(Scrap, RecipesOfOneElementDifferWhileColoursAreLeft) {
  Open({"Slush", "Slush", "Slush"});
  // The first two cards may take 1 and 2 in either order, so the sum is checked: 1 + 2 = 3, while
  // a repeated colour would give 2 or 4. The third finds both second colours taken and falls back
  // on its main one, 0.
  EXPECT_EQ(Blueprints()[0]->recipe[1] + Blueprints()[1]->recipe[1], 3);
  EXPECT_EQ(Blueprints()[2]->recipe, List<int>({0, 0}));
}

TEST_F(Scrap, RandomRecipesUseUpAllTenPairsBeforeRepeating) {
  // The bank is empty so that no card uses up a pair before the loop starts.
  Open({}, {{"Blueprint Recipe Random Color", 1}});
  std::set<std::pair<int, int>> pairs;
  for (int i = 0; i < 11; ++i) {
    The<ProjectileBlueprintController>()->AddItemToQueue(Make<ItemResourceInstanceData>(Projectile("Ember")));
    pairs.insert({Blueprints().Last()->recipe[0], Blueprints().Last()->recipe[1]});
    // Four colours, 0 to 3, make 4 equal pairs and 6 mixed ones, 10 in all. Each of the first ten
    // turns must therefore add a new pair, and the eleventh can only repeat one.
    EXPECT_EQ(pairs.size(), std::min(i + 1, 10));
  }
}

TEST_F(Scrap, EveryCardComesBeforeAnyComesAgain) {
  Open(Names(8, "Ember"));
  std::set<size_t> seen;
  for (int i = 0; i < 8; ++i) {
    // The cards are alike in name and projectile, so they are told apart by the identity of their
    // instance.
    seen.insert(Blueprints().First()->projectileInstance.Identity());
    // Feeds a copy of the recipe, because its second colour completes the blueprint and takes it
    // off the queue while Feed is still walking the list.
    Feed(List(Blueprints().First()->recipe));  // of equal cards, the first is taken
    EXPECT_EQ(Blueprints().Count(), 3);
  }
  EXPECT_EQ(seen.size(), 8);
}

TEST_F(Scrap, NewPiecesSupplyWhatTheRecipesLackUpToTheLimit) {
  Open({"Ember", "Icicle"});
  List<int> types;
  // The recipes need 0, 1 and 2, 2. Four pieces must cover exactly that, each counting what
  // already lies on the floor. Their order is left open, hence the sort.
  for (int i = 0; i < 4; ++i) types.Add(Piece::Spawn(Piece::GetScrapPrefab(), Cell(4, 1))->ScrapType());
  types.Sort();
  EXPECT_EQ(types, List<int>({0, 1, 2, 2}));
  while (Pieces().Count() < 25) EXPECT_NE(Piece::Spawn(Piece::GetScrapPrefab(), Cell(4, 1))->ScrapType(), 3);
  // With 25 pieces the floor has reached its hard limit, which holds for a forced spawn too. The
  // scene is searched instead of the shared set, so a piece that was made but not entered there
  // would be found.
  The<ProjectileCrafter>()->ForceSpawnScrap(7);
  EXPECT_EQ(SceneManager::FindAll<Piece>(true).Count(), 25);
}

TEST_F(Scrap, TheSpawnerTossesOntoTheCellsAroundIt) {
  Open({"Ember"});
  const Vector2Int own = CellOf(*The<ProjectileCrafter>());
  std::set<std::pair<int, int>> cells;
  for (int i = 0; i < 8; ++i) {
    The<ProjectileCrafter>()->ForceSpawnScrap(0);
    game.StepSeconds(1.5f);
    const Vector2Int way = CellOf(*Pieces().Last()) - own;
    // The larger of the two offsets is 1 for the eight cells around the spawner, corners included:
    // from (2, 2) to (3, 1) the way is (1, -1). The spawner's own cell would give 0.
    EXPECT_EQ(std::max(std::abs(way.x), std::abs(way.y)), 1);
    cells.insert({way.x, way.y});
  }
  // Earlier pieces stay where they landed, so eight tosses have to find eight different cells. A
  // forced spawn also goes past the workshop's limit of 3.
  EXPECT_EQ(cells.size(), 8) << "each on a free one";
}

TEST_F(Scrap, TheSpawnerRestsWhileTheFloorIsFull) {
  // The limit becomes 3 + 1.9 = 4.9, of which 4 whole pieces count. The blow asks for far more
  // than that, so the limit is what stops the spawner.
  Open({"Ember"}, {{"Scrap Spawn Addition On Hit", 9}, {"Scrap Max Capacity Addition", 1.9}, {"Scrap Purple Only", 1}});
  const auto spawner = The<ProjectileCrafter>();
  spawner->Begin();
  spawner->OnPunched();
  game.StepSeconds(7);
  ASSERT_EQ(Pieces().Count(), 4);
  EXPECT_EQ(Pieces()[0]->ScrapType(), 3);
  EXPECT_EQ(spawner->Find<Animator>()->StateName(), "resting");
  EXPECT_FALSE(spawner->Find<DamageableComponent>()->IsEnabled());

  // Taking one piece makes room, and the spawner can be hit again at once, without a step. One
  // delay of 2 seconds later the floor is full again.
  Pieces()[0]->compGrabable()->Absorbed();
  EXPECT_TRUE(spawner->Find<DamageableComponent>()->IsEnabled());
  game.StepSeconds(2.1f);
  EXPECT_EQ(Pieces().Count(), 4);
}

TEST_F(Scrap, ATutorialPausesTheSpawnerButNotItsClock) {
  // The delay becomes (2 + 4) / (1 + 1) = 3 seconds. It runs out during the 4 paused seconds, in
  // which a blow yields nothing either, so the first piece comes as soon as spawning is allowed,
  // at 4. The second is due at 7, between the checks at 6.9 and 7.2.
  Open({"Ember"}, {{"Scrap Autospawn Delay Addition", 4}, {"Scrap Autospawn Speed Addition Percentage", 1}});
  TutorialExtension::IsEnableTutorialVariable()->SetValue(true);
  TutorialExtension::GetPlayingTutorialVariable()->SetValue("Any");
  const auto spawner = The<ProjectileCrafter>();
  spawner->Begin();
  game.StepSeconds(4);
  spawner->OnPunched();
  EXPECT_TRUE(Pieces().IsEmpty());
  spawner->SetSpawnActive(true);
  game.StepSeconds(2.9f);
  EXPECT_EQ(Pieces().Count(), 1);
  game.StepSeconds(0.3f);
  EXPECT_EQ(Pieces().Count(), 2);
}

TEST_F(Scrap, APieceWeighsOnATileUntilItIsTakenOrUsedUp) {
  Open({});
  // The scale fills cell (4, 3), where the piece is tossed and later dropped.
  game.Load(R"([ { "name": "Scale", "layer": "Detector", "position": [13.5, -0.4, 10.5],
    "components": { "BoxCollider": { "isTrigger": true }, "TestScrapScale": {} } } ])");
  const auto item = Piece::Spawn(Piece::GetScrapPrefab(), Cell(4, 1))->compGrabable();
  item->TossToPosition(Cell(4, 3));
  game.StepSeconds(1.2f);
  EXPECT_EQ(The<TestScrapScale>()->load, 1);
  The<ItemGrabber>()->GrabItem(item);
  // Taking, dropping and using up a piece must each change the load at once, so there is no step
  // between these checks.
  EXPECT_EQ(The<TestScrapScale>()->load, 0);
  The<ItemGrabber>()->DropAction(Cell(4, 3));
  EXPECT_EQ(The<TestScrapScale>()->load, 1);
  item->Absorbed();
  EXPECT_EQ(The<TestScrapScale>()->load, 0);
}

TEST_F(Scrap, AStolenPieceIsNoTargetAndGivesBackTheEnemysCardWhenRecycled) {
  Open({"Ember"});
  bool isGivenBack = false;
  const auto card = Make<ItemResourceInstanceData>(Projectile("Ember"));
  card->SetupEvent({}, {}, [&](auto) { isGivenBack = true; });
  const auto piece = Piece::InstantiateScrap(card);
  // Hiding has to be reversible, so the piece ends up visible again. Being a target and being
  // found for grabbing both follow the flag, and none of the changes may set off the card's
  // callback, which belongs to Absorbed alone.
  for (const bool isHidden : {false, true, false}) {
    piece->Hide(isHidden);
    EXPECT_EQ(piece->IsValidAsTarget(), !isHidden);
    EXPECT_EQ(GrabableComponent::GetGrabablesOnPosition(piece->Position(), {}).IsEmpty(), isHidden);
  }
  EXPECT_FALSE(isGivenBack);
  piece->compGrabable()->Absorbed();
  EXPECT_TRUE(isGivenBack);
}

TEST_F(Scrap, AnAimingSpawnerFeedsTheRecyclerAndTutorialsChooseTheColours) {
  Open({"Ember", "Icicle"}, {{"Scrap Auto Aim Spawner", 1}});
  // Noted beforehand, because the first blueprint has left the queue by the time its projectile is
  // compared.
  const std::string first = Blueprints().First()->projectileInstance->initialData->Name();
  // One call supplies the whole recipe of the first blueprint. Nobody carries the pieces, so what
  // is dispensed also shows that the spawner threw them into the recycler itself.
  The<ProjectileCrafter>()->ForceSpawnRightScrap();
  game.StepSeconds(2);
  The<ProjectileCrafter>()->ForceSpawnWrongScrap();
  game.StepSeconds(2);
  EXPECT_EQ(dispensed, Names({first, "trash"}));
}

TEST_F(Scrap, ScrapThatHitsAMachineBouncesOntoAFreeCell) {
  Open({});
  const auto piece = Piece::Spawn(Piece::GetScrapPrefab(), Cell(4, 1));
  // Cell (2, 2) is where the spawner stands, so the piece can't stay there and needs a second hop,
  // for which the 2.5 seconds leave time.
  piece->compGrabable()->TossToPosition(Cell(2, 2));
  game.StepSeconds(2.5f);
  EXPECT_TRUE(piece->IsValidAsTarget());
  EXPECT_FALSE(Grid::IsPosColliding(piece->Position()));
}

TEST_F(Scrap, AChangerGivesTheNextColourOfItsCycle) {
  Open({});
  game.Load(R"([ { "name": "Changer", "position": [13.5, 0, 10.5], "components": { "ScrapChanger": {
    "projectileScrapTemplate": "template:ProjectileScrap/BasicScrap", "convertionSequence": [0, 1, 3] } } } ])");
  // In the cycle 0, 1, 3 the colour 0 becomes 1, and 3 wraps round to 0. Colour 2 is not in the
  // cycle and stays as it is.
  for (auto [given, made] : {std::pair{0, 1}, {3, 0}, {2, 2}}) {
    The<ScrapChanger>()->AbsorbScrap(Piece::Spawn(Piece::GetScrapPrefab(), Cell(4, 3), given)->compGrabable());
    EXPECT_EQ(Pieces().Last()->ScrapType(), made);
  }
  // Three pieces went in and three came out, so a count of 3 shows that the given ones are gone.
  EXPECT_EQ(Pieces().Count(), 3);
}

// Game 0 is the host and game 1 the client. Both are prepared alike, but the host alone gets the
// listener and the limit of 2 pieces. Each test begins with two landed pieces, which between them
// complete the Ember.
struct ScrapOnline : testing::Test {
  Names dispensed;
  TestRoom room;

  ScrapOnline() {
    room.AddGames(2, [] { PrepareWorkshop({"Ember"}); });
    room.Join();
    for (int game : {0, 1}) room.On(game, [] { SceneManager::Load("Workshop"); });
    room.Step(20);
    room.On(0, [&] {
      NoteDispensed(dispensed);
      The<ProjectileBlueprintController>()->StartSetAmmo();
      The<ProjectileCrafter>()->SetMaximumSpawn(2);
    });
    // Blows land on both sides, three in all, yet the limit set on the host must hold the floor at
    // two pieces.
    for (int game : {0, 1, 0}) room.On(game, [] { The<ProjectileCrafter>()->OnPunched(); });
    room.StepSeconds(4);
  }
};

TEST_F(ScrapOnline, TheClientSeesTheHostsScrapFlyIntoTheRecycler) {
  ASSERT_EQ(room.On(1, Pieces).Count(), 2);
  for (int i : {0, 1}) {
    const Ref<Piece> hosts = room.On(0, Pieces)[i], clients = room.On(1, Pieces)[i];
    EXPECT_EQ(hosts->ScrapType(), clients->ScrapType());
    EXPECT_LT(Distance(hosts->Position(), clients->Position()), 0.05f);
  }
  room.On(1, [] { EXPECT_EQ(The<ProjectileCrafter>()->Find<Animator>()->StateName(), "resting"); });

  // After the first throw one colour waits and the recycler glows on the client too; the second
  // completes the recipe, which empties the queue and puts the glow out.
  for (int left : {1, 0}) {
    room.On(0, [] { ThrowIntoRecycler(Pieces().First()); });
    room.StepSeconds(2.5f);
    room.On(1, [&] {
      EXPECT_EQ(SceneManager::FindAll<Piece>(true).Count(), left);
      EXPECT_EQ(IsShown("Sparks"), left == 1);
      EXPECT_EQ(IsShown("Light"), left == 1);
    });
  }
  EXPECT_EQ(dispensed, Names{"Ember"});
}

TEST_F(ScrapOnline, TwoPiecesSwallowedInOneFrameBothReachTheClient) {
  int swallowed = 0;
  // Keeps the highest count the client ever sees. The host empties its queue in the same frame as
  // it fills it, so the final state alone could not show whether both pieces arrived.
  room.On(1, [&] { Queue()->onValueChange += [&] { swallowed = std::max(swallowed, Queue()->scraps().Count()); }; });
  room.On(0, [] {
    for (const Ref<Piece>& piece : Pieces()) The<ScrapAbsorber>()->AbsorbScrap(piece->compGrabable());
  });
  room.Step(20);
  EXPECT_EQ(swallowed, 2);
  EXPECT_TRUE(room.On(1, Queue)->scraps().IsEmpty());
  EXPECT_EQ(dispensed, Names{"Ember"});
}

TEST_F(ScrapOnline, TheClientHearsOfNewBlueprintsAndOfEachResult) {
  std::string heard;
  room.On(1, [&] {
    // The result is captured by value, because the loop variable is gone by the time the event is
    // raised.
    for (const std::string result : {"Success", "Fail"})
      LoadData<GameEvent>("EventTrigger/Gameplay/Trigger_Gameplay_Blueprint_" + result)
          ->RegisterOnRaise([&heard, result] { heard += result; });
  });
  room.On(0, [&] {
    room.Runner(0).Spawn(AssetStore::Load<GameplayPlayerCharacterRPC>("Character/Prefab_Player_Relay"));
    for (const int color : {3, 0, 1}) Queue()->AddItem({color});  // the ember comes again, which no database knows
    // Four additions to a queue of 3 push the Ember out, so the client's first blueprint must be a
    // default projectile.
    for (int i = 0; i < 4; ++i)
      The<ProjectileBlueprintController>()->AddItemToQueue(
          Make<ItemResourceInstanceData>(VariableGetter::GetTankAIDefaultProjectile()));
  });
  room.Step(20);
  EXPECT_EQ(heard, "FailSuccess");
  room.On(1, [] {
    ASSERT_EQ(Blueprints().Count(), 3);
    EXPECT_EQ(Blueprints().First()->projectileInstance->initialData, VariableGetter::GetTankAIDefaultProjectile());
  });
}

TEST_F(ScrapOnline, AClientCanNeitherTossNorRemoveScrap) {
  room.On(1, [] {
    Pieces()[0]->compGrabable()->TossToPosition(Cell(6, 2));
    // The toss is refused at once on the client. The removal is judged on the host, which must
    // still have both pieces after 2 seconds.
    EXPECT_FALSE(Pieces()[0]->compGrabable()->airborne());
    Pieces()[1]->compGrabable()->Absorbed();
  });
  room.StepSeconds(2);
  EXPECT_EQ(room.On(0, Pieces).Count(), 2);
}

TEST_F(ScrapOnline, ARepairIsFinishedOnceAndOnTheHost) {
  // The repair is finished from a progress of 0.9 on: 0.89 is too little, and going on to 0.95
  // must not finish it a second time.
  for (auto [progress, finishes] : {std::pair{0.89f, 0}, {0.9f, 1}, {0.95f, 1}}) {
    room.On(0, [&] { The<ChannelableComponent>()->SetChanellingProgress(progress); });
    room.Step(20);
    EXPECT_EQ(room.On(0, The<TestRepair>)->finishes, finishes);
  }
  EXPECT_EQ(room.On(1, The<TestRepair>)->finishes, 0);
}

}  // namespace
}  // namespace gearlock
