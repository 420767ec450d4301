#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "engine/input/VirtualGamepad.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/render/Camera.h"
#include "engine/render/Picture.h"
#include "engine/render/RenderSystem.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Window.h"
#include "engine/ui/Canvas.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/character/CharacterFSM.h"
#include "game/character/TeleportDetectorView.h"
#include "game/character/aim/PointPing.h"
#include "game/character/aim/ThrowLimitGridView.h"
#include "game/character/combat/SpinningWeapons.h"
#include "game/character/combat/SuperArmor.h"
#include "game/character/combat/Weapon.h"
#include "game/character/control/CharacterActionController.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/data/registry/PauseExtension.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/gameplay/damage/DamageableComponent.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/grab/ChannelableComponent.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/gameplay/grid/GrabableIndicator.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/modifier/ModifierController.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/tank/belts/ConnectibleObject.h"
#include "game/tank/belts/PipeView.h"
#include "game/tank/scrap/ProjectileBlueprintController.h"
#include "game/tank/scrap/ProjectileBlueprintItemSet.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "tests/support/Keys.h"
#include "tests/support/Texts.h"
#include "tests/support/Yard.h"

namespace gearlock {
namespace {

void AddEffect(const std::string& name, double value) { BattleEffectVariable::Get()->AddEffect(name, name, value); }

/// Something to hit, in the cell below player 1, with two colliders.
constexpr const char* kDummy = R"({ "name": "Dummy", "position": [16.5, 0.5, 13.9], "components": {
  "BoxCollider": { "isTrigger": true }, "SphereCollider": { "isTrigger": true }, "DamageableComponent": {} } })";

struct HeroTest : YardTest {
  /// Its only recipe takes the types 0 and 1.
  void EnterBesideARecycler() {
    Enter(1, R"({ "template": "Tank/Recycler", "position": [25.5, 0, 25.5] })");
    const auto recipe = Make<ProjectileBluprintItem>();
    recipe->recipe = {0, 1};
    ProjectileBlueprintController::blueprintOnQueueSet()->AddItem(recipe);
  }
  /// `way`: from where player 1 begins.
  static Ref<GrabableComponent> Scrap(int type, const Vector3& way) {
    return ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(), Cell(5, 5) + way, type)
        ->compGrabable();
  }
  void CountHits() {
    game.Get<DamageableComponent>("Dummy").SetOnDamageNumber([this](int damage) { hits.push_back(damage); });
  }
  std::vector<int> hits;
};

// Entering and moving

TEST_F(HeroTest, EveryPlayerGetsTheirHeroOnTheirSpawnerOrAnyFreeCell) {
  Enter(4);
  const char* names[] = {"Bolt", "Wren", "Moss", "Pip"};
  for (int player = 1; player <= 4; ++player) {
    EXPECT_EQ(Hero(player).GetID(), names[player - 1]);
    EXPECT_EQ(State(player), "Idle");
    EXPECT_EQ(Hero(player).currentHealth(), Tuning().maxCharacterHealth);
    const Vector2Int cell = CellOf(Hero(player).Position());
    EXPECT_LT(Distance(Hero(player).Position(), Cell(cell.x, cell.y)), 0.2f);
    EXPECT_TRUE(AssetStore::Load<SceneObject>("CharPortrait/_Player_" + Hero(player).GetID()));
  }
  EXPECT_EQ(CellOf(Hero(1).Position()), Vector2Int(5, 5));
  EXPECT_EQ(CellOf(Hero(2).Position()), Vector2Int(5, 8));
}

TEST_F(HeroTest, RunsWhileAKeyIsHeldAndStopsAtTheEdgeOfTheFloor) {
  Enter();
  Play("hold D\nwait 30");
  EXPECT_NEAR(Hero().GetVelocity().x, Tuning().moveVelocity, 0.01f);
  EXPECT_EQ(Hero().animator()->StateName(), "run");
  EXPECT_EQ(Hero().visual->LocalScale().x, -1);
  Play("release D\nwait 30");
  EXPECT_EQ(Hero().GetVelocity(), Vector3());
  EXPECT_EQ(Hero().animator()->StateName(), "idle");
  Play("hold D\nwait 300\nrelease D");
  EXPECT_NEAR(Hero().Position().x, 35.5f, 0.5f);
}

TEST_F(HeroTest, SlipsRoundTheCornerOfAMachineOnlyWhereTheWayBesideItIsFree) {
  constexpr const char* kObstacle = R"({{ "components": {{ {}
    "NavMeshObstacle": {{ "center": [0, 1, 0], "size": [2.4, 2, 2.4], "carving": true }} }} }})";
  Enter();
  AssetStore::Current().AddTemplate("Planter", fmt::format(kObstacle, ""));
  AssetStore::Current().AddTemplate("Machine", fmt::format(kObstacle, R"("DamageableComponent": {},
    "BoxCollider": { "center": [0, 1, 0], "size": [2, 2, 2] },)"));
  const auto planter = AssetStore::Load<SceneObject>("Planter"), machine = AssetStore::Load<SceneObject>("Machine"),
             fire = AssetStore::Load<SceneObject>("Stage/Hazards/Fire");
  struct Case {
    const char* what;
    Ref<SceneObject> ahead;
    float beside;  // its middle
    int frames;
    bool passes;
    Ref<SceneObject> neighbour;
  };
  for (const Case& c : std::initializer_list<Case>{{"just touching it", machine, 1.5f, 30, true, {}},
                                                   {"behind its corner", machine, 0.9f, 45, true, {}},
                                                   {"before the middle of a machine", machine, 0.5f, 90, false, {}},
                                                   {"pushing against what has no use", planter, 0.3f, 90, true, {}},
                                                   {"stopping there", planter, 0.3f, 30, false, {}},
                                                   {"only turning to it", planter, 1.2f, 4, false, {}},
                                                   {"a closed gap", planter, 1.2f, 90, false, planter},
                                                   {"flames beside it", planter, 1.2f, 90, false, fire}})
    for (const auto& [key, way] :
         {std::pair("D", Vector3(1, 0, 0)), {"A", {-1, 0, 0}}, {"W", {0, 0, 1}}, {"S", {0, 0, -1}}})
      for (const float side : {-1.0f, 1.0f}) {
        SCOPED_TRACE(fmt::format("{}, key {}, side {}", c.what, key, side));
        const Vector3 aside = Vector3(way.z, 0, way.x) * side;
        const Ref<SceneObject> obstacle = Copy(c.ahead, {.position = Cell(6, 6)});
        const Ref<SceneObject> neighbour =
            c.neighbour ? Copy(c.neighbour, {.position = Cell(6, 6) + aside * 3}) : nullptr;
        game.Step(2);
        const Vector3 start = Cell(6, 6) - way * (c.frames < 10 ? 1.75f : 3) + aside * c.beside;
        Hero().Warp(start);
        Play(fmt::format("wait 10\nhold {}\nwait {}", key, c.frames));
        const Vector3 walked = Hero().Position() - start;
        EXPECT_EQ(Dot(walked, way) > 3, c.passes);
        EXPECT_LT(std::abs(Dot(walked, aside)), c.passes ? 1.6f : 0.05f);
        Play(fmt::format("release {}\nwait 20", key));
        Destroy(obstacle);
        if (neighbour) Destroy(neighbour);
      }
}

TEST_F(HeroTest, StaysAtTheMachineThatTakesWhatIsCarried) {
  Enter();
  AssetStore::Current().AddTemplate("Machine", R"({ "components": {
    "NavMeshObstacle": { "center": [0, 1, 0], "size": [2.4, 2, 2.4], "carving": true },
    "GrabableAbsorber": { "acceptedGrabable": ["Game/Variable/Grabable/GrabableType_Scrap"] } } })");
  Copy(AssetStore::Load<SceneObject>("Machine"), {.position = Cell(8, 8)});
  for (const bool carries : {false, true}) {
    if (carries) PickUpCrate();
    Hero().Warp(Cell(8, 8) + Vector3(-3, 0, 1));
    Play("wait 10\nhold D\nwait 60");
    EXPECT_EQ(Hero().Position().x < Cell(8, 8).x, carries);
    Play("release D\nwait 20");
  }
}

TEST_F(HeroTest, FacesTheDiagonalAlsoWhenOneKeyComesUpFirst) {
  Enter();
  for (const auto& [keys, facing] :
       {std::pair("hold W\nhold D\nwait 20\nrelease W\nwait 3\nrelease D", Vector2(1, 1).Normalized()),
        {"hold W\nwait 3\nrelease W", Vector2(0, 1)},
        {"hold A\nhold S\nwait 20\nrelease S\nwait 12\nrelease A", Vector2(-1, 0)}}) {
    Play(std::string(keys) + "\nwait 5");
    EXPECT_EQ(Hero().direction, facing) << keys;
  }
}

TEST_F(HeroTest, AGamepadSteersItsOwnHeroAloneThroughAWholeThrow) {
  Enter(2);
  VirtualGamepad pad;
  game.Step(2);
  Input::Current().GetPlayer(1)->AddController(Input::Current().Controllers(ControllerType::Joystick).First());
  const auto tilt = [&](float x, float y, int frames) {
    pad.SetAxis("leftx", x);
    pad.SetAxis("lefty", y);
    game.Step(frames);
  };
  const auto tap = [&](const char* button) {
    pad.SetButton(button, true);
    game.Step(2);
    pad.SetButton(button, false);
    game.StepSeconds(1.5f);
  };
  tilt(Tuning().ignoredInput / 2, 0, 20);
  EXPECT_EQ(Hero(2).GetVelocity(), Vector3());
  tilt(-0.7f, -0.7f, 20);
  EXPECT_NEAR(Hero(2).GetVelocity().Length(), Tuning().moveVelocity, 0.01f);
  tilt(0, 0, 20);
  EXPECT_EQ(CellOf(Hero(1).Position()), Vector2Int(5, 5));

  const auto crate = Crate(Hero(2).Position() + Vector3(-1.4f, 0, -1.4f));
  tap("a");
  tap("b");
  tilt(1, 0, 60);
  tilt(0, 0, 1);
  tap("x");
  EXPECT_EQ(CellOf(crate->Position()), CellOf(Hero(2).Position()) + Vector2Int(Tuning().defaultThrowDistance, 0));
}

TEST_F(HeroTest, SpeedFollowsTheBattleEffects) {
  Enter();
  Tuning().moveVelocity = 10;
  AddEffect("Player Speed Addition On Carry", 3);
  AddEffect("Player Speed Addition On Carry Percentage", -2);
  AddEffect("Player Speed Addition Percentage", 0.5);
  AddEffect("Player Speed Addition", 1);
  AddEffect("Player Speed Multiplier", 2);
  EXPECT_FLOAT_EQ(Hero().GetCurrentPlayerSpeed(), (15 + 1) * 2);
  Play("hold A\nwait 40\nrelease A\nwait 40");
  PickUpCrate();
  EXPECT_FLOAT_EQ(Hero().GetCurrentPlayerSpeed(), (3 + 0.1f + 1) * 2);
}

TEST_F(HeroTest, TwoHeroesCannotPartBeyondThePicture) {
  Enter(2, R"({ "name": "Camera", "rotation": [45, 0, 0], "components": { "Camera": { "orthographicSize": 3 } } })");
  Play("hold D\nwait 120\nrelease D");
  EXPECT_NEAR(Hero().Position().x - Hero(2).Position().x, Hero().characterMaxDistance.x, 0.5f);
  Play("hold A\nwait 20");
  EXPECT_LT(Hero().GetVelocity().x, -1);
}

TEST_F(HeroTest, WhoeverIsAwayIsTakenAlongOnlyByAFriendWhoWantsToGoOn) {
  Enter(3, R"({ "name": "Camera", "rotation": [45, 0, 0], "components": { "Camera": { "orthographicSize": 3 } } })");
  Hero(3).Warp(Hero(2).Position() - Vector3(1.5f, 0, 0));
  Play("hold D\nwait 120\nrelease D");
  const float edge = Hero().Position().x, away = Hero(2).Position().x;
  game.StepSeconds(15);
  EXPECT_NEAR(Hero().Position().x, edge, 0.1f);
  EXPECT_NEAR(Hero(2).Position().x, away, 0.1f);
  Play("hold D");
  game.StepSeconds(8);
  EXPECT_GT(Hero().Position().x, edge + 2);
}

TEST_F(HeroTest, SlidesOnSlipperyGroundAndHearsNothingWhilePaused) {
  Enter();
  Hero().SetSlipperyState(true);
  Play("hold D\nwait 45\nrelease D\nwait 2");
  const float letGoAt = Hero().Position().x;
  game.StepSeconds(1);
  EXPECT_GT(Hero().Position().x, letGoAt + 2);
  EXPECT_EQ(Hero().GetVelocity(), Vector3());

  PauseExtension::GetPauseVariable()->SetValue(true);
  Press("J", 0);
  EXPECT_EQ(State(), "Idle");
}

TEST_F(HeroTest, SlidesAsFarOnASlowMachine) {
  Enter();
  Hero().SetSlipperyState(true);
  const auto slide = [&](const std::string& key, float frame) {
    Play("hold " + key + "\nwait 30\nrelease " + key);
    const float letGoAt = Hero().Position().x;
    game.StepSeconds(2, frame);
    return std::abs(Hero().Position().x - letGoAt);
  };
  EXPECT_NEAR(slide("A", 1 / 20.0f) / slide("D", 1 / 60.0f), 1, 0.15f);
}

TEST_F(HeroTest, WhoGetsOffIceAndAPortalWhileTheirContactsRenewHasLeftBoth) {
  Enter(1, R"({ "template": "Props/Ice", "position": [16.5, 0, 10.5] },
    { "template": "Stage/Parts/Portal", "position": [16.5, 0, 10.5] },
    { "template": "Stage/Parts/Portal", "position": [28.5, 0, 28.5] })");
  Hero().Warp({16.5f, 0, 10.5f});
  game.StepSeconds(0.2f);
  Hero().Health().iFrameTimer = 0.01f;
  game.Step();
  ASSERT_FALSE(Hero().CharCollider()->IsEnabled());
  Hero().Warp({16.5f, 0, 25.5f});
  Play("hold S\nwait 30\nrelease S\nwait 2");
  const Vector3 letGoAt = Hero().Position();
  game.StepSeconds(1);
  EXPECT_LT(Distance(Hero().Position(), letGoAt), 1);
  EXPECT_NEAR(letGoAt.x, 16.5f, 0.1f);
}

TEST_F(HeroTest, WhoAnswersAQuestionDoesNotPlayAtTheSameTime) {
  Enter();
  PickUpCrate();
  AssetStore::Current().AddTemplate("Question",
                                    R"({ "active": false, "components": { "ScreenFocus": { "_isModal": true } } })");
  SceneObject& question = *Copy(AssetStore::Load<SceneObject>("Question"));
  const auto ask = [&](const Ref<BoolVariable>& flag, bool isOpen) {
    flag ? flag->SetValue(isOpen) : question.SetActive(isOpen);
  };
  for (const Ref<BoolVariable>& flag : {Ref<BoolVariable>(), PauseExtension::GetPauseVariable(),
                                        PauseExtension::GetIsControllerDisconnectedVariable()}) {
    SCOPED_TRACE(flag ? flag->Name() : "question");
    Play("hold D\nwait 20");
    ask(flag, true);
    game.Step(20);
    const Vector3 place = Hero().Position();
    Press("K", 0.5f);
    EXPECT_EQ(Hero().Position(), place);
    Play("release D\nhold L\nwait 2");
    ask(flag, false);
    Play("wait 20");
    EXPECT_EQ(State(), "IdleCarrying") << "a button that is still held from the answer aims at nothing";
    Play("release L\nwait 2\npress L\nwait 20");
    EXPECT_EQ(State(), "Throwing");
    Play("press L\nwait 40");
    Hero().Warp(Cell(5, 5));
  }
}

TEST_F(HeroTest, DancesWhenLeftAloneUntilAnyInput) {
  Enter();
  bool isIdle = false;
  GameplayExtension::GetPlayerIdleTrigger(1)->RegisterOnRaise(
      Callback<void(bool)>([&](bool value) { isIdle = value; }));
  game.StepSeconds(Tuning().idleTimeBeforeDance + 0.5f);
  EXPECT_TRUE(isIdle);
  EXPECT_EQ(Hero().animator()->StateName(), "dance");
  Press("A", 0.5f);
  EXPECT_FALSE(isIdle);
  EXPECT_EQ(Hero().animator()->StateName(), "idle");
}

TEST_F(HeroTest, AWarpOffTheFloorLetsTheHeroFallAndAnotherBringsThemBack) {
  Enter();
  EXPECT_FALSE(Hero().Warp({-20, 0, -20}));
  game.StepSeconds(1);
  EXPECT_LT(Hero().Position().y, -1);
  EXPECT_TRUE(Hero().Warp(Cell(2, 2)));
  Play("hold W\nwait 20\nrelease W\nwait 10");
  EXPECT_EQ(CellOf(Hero().Position()), Vector2Int(2, 3));
}

// State machines

TEST_F(HeroTest, GuardsHooksAndStrangeNamesFromPeers) {
  Enter();
  CharacterFSM& machines = *Hero().FindBelow<CharacterFSM>();
  int attacks = 0;
  bool isAllowed = false;
  Hero().SetFsmMethod("OnEnterAttackingAction", [&] { ++attacks; });
  machines.SetEventCondition("Attack", [&] { return isAllowed; });
  Press("J");
  isAllowed = true;
  Press("J");
  EXPECT_EQ(attacks, 1);
  EXPECT_THROW(Hero().SetFsmMethod("OnEnterAttackAction", [] {}), std::invalid_argument);

  Hero().SetStateFromRPC("Action", "Flying");
  Hero().SetStateFromRPC("Nonsense", "Acting");
  EXPECT_EQ(State(), "Idle");
  EXPECT_EQ(Hero().movementStateMachine()->ActiveStateName(), "Idle");

  int done = 0;
  for (int i = 0; i < 2; ++i) {
    Hero().CharacterActionController_->CommandExternalAction(CharacterExternalAction::punch, [&] { ++done; });
    game.StepSeconds(1);
  }
  EXPECT_EQ(attacks, 3);
  EXPECT_EQ(done, 2);
}

// Hands

TEST_F(HeroTest, TakesWhatIsMeant) {
  Enter();
  struct Case {
    const char* what;
    std::vector<Vector2> crates;  // from the hero: to the right, and ahead
    int meant;                    // the place in that list, or none
  };
  for (const Case& each : {Case{"straight ahead rather than slantwise", {{1.5f, 1.9f}, {0, 2.6f}}, 1},
                           {"in the next cell rather than at the elbow", {{1.9f, 0.3f}, {0, 2.6f}}, 1},
                           {"two cells ahead rather than at the elbow", {{1.9f, 0.3f}, {0, 4.1f}}, 1},
                           {"two cells ahead rather than slantwise", {{1.5f, 1.9f}, {0, 4.1f}}, 1},
                           {"ahead rather than a whole cell aside", {{3, 1.2f}, {0.5f, 4.1f}}, 1},
                           {"in the next cell rather than underfoot", {{0, 2.5f}, {0, -0.5f}}, 0},
                           {"underfoot", {{0, 0.3f}}, 0},
                           {"in front rather than at the heels", {{0, -1}, {1.5f, 2.9f}}, 1},
                           {"at the heels", {{0, -1}}, 0},
                           {"at the side", {{-1, -0.6f}}, 0},
                           {"in the next cell behind, for want of anything else", {{1.9f, -1.2f}}, 0},
                           {"half a step short", {{0.3f, 5}}, 0},
                           {"half a step short of one at the side", {{-3.2f, 0}}, 0},
                           {"nothing further behind", {{0, -3.4f}}, -1}}) {
    std::vector<Ref<GrabableComponent>> crates;
    for (const Vector2& place : each.crates) crates.push_back(Crate(Cell(5, 5) + Vector3(-place.x, 0, -place.y)));
    game.Step(2);
    const Ref<GrabInteractible> meant = each.meant < 0 ? nullptr : crates[each.meant];
    EXPECT_TRUE(Hero().GetNearestGrabable() == meant) << each.what;
    for (const Ref<GrabableComponent>& crate : crates) crate->Absorbed();
    game.Step(2);
  }
}

TEST_F(HeroTest, WhileTheHeroStandsOnlyWhatLandsStraightAheadTakesTheMark) {
  EnterBesideARecycler();
  for (const Vector3& marked : {Vector3(0.2f, 0, 0.2f), Vector3(-1.9f, 0, -1.7f)}) {
    const auto seen = Scrap(0, marked);
    game.Step(30);
    const auto inReachNow = Scrap(1, {0, 0, -4.2f});
    game.Step(20);
    EXPECT_EQ(Hero().controller_->SeenItem(), seen) << marked.x;
    const auto landing = Scrap(1, {0, 3, -2.8f});
    landing->TossToPosition(Cell(5, 5) + Vector3(0, 0, -2.8f));
    game.StepSeconds(1);
    EXPECT_EQ(Hero().controller_->SeenItem(), landing) << marked.x;
    for (const auto& piece : {seen, inReachNow, landing}) Destroy(piece->GetTransform());
    game.Step(2);
  }
}

TEST_F(HeroTest, LettingGoOfTheStickGivesNoMarkToWhatLiesBehind) {
  Enter();
  Play("hold S\nwait 10");
  const Vector3 stand = Hero().Position();
  Crate(stand + Vector3(-0.3f, 0, 1.7f));
  const auto falling = Crate(stand + Vector3(0, 2, -2.8f));
  game.Step();
  ASSERT_EQ(Hero().controller_->SeenItem(), falling);
  Play("release S\nwait 2");
  EXPECT_EQ(Hero().controller_->SeenItem(), falling);
}

TEST_F(HeroTest, OfTwoPiecesThatLieAsNearTakesTheOneThatFitsARecipe) {
  EnterBesideARecycler();
  struct Case {
    Vector2 useful, useless;  // from the hero: to the right, and ahead
    bool takesUseful;
  };
  for (const Case& c : {Case{{-0.9f, 2.4f}, {0.8f, 2.3f}, true},
                        {{0.9f, 2.4f}, {-0.8f, 2.3f}, true},
                        {{2.2f, 1.5f}, {0, 2.3f}, false}}) {
    const auto useless = Scrap(3, {-c.useless.x, 0, -c.useless.y}), useful = Scrap(0, {-c.useful.x, 0, -c.useful.y});
    game.Step(2);
    EXPECT_EQ(Hero().GetNearestGrabable(), c.takesUseful ? useful : useless) << c.useful.x;
    for (const Ref<GrabableComponent>& piece : {useful, useless}) Destroy(piece->GetTransform());
    game.Step(2);
  }
}

TEST_F(HeroTest, ScrapComesBeforeWhatLiesNearerUnlessNoRecipeNeedsIt) {
  EnterBesideARecycler();
  for (const int type : {0, 3}) {
    const auto crate = Crate(Cell(5, 5) + Vector3(0, 0, -2.6f)), scrap = Scrap(type, {0, 0, -4.2f});
    game.Step(2);
    EXPECT_EQ(Hero().GetNearestGrabable(), type == 0 ? scrap : crate);
    for (const Ref<GrabableComponent>& thing : {crate, scrap}) Destroy(thing->GetTransform());
    game.Step(2);
  }
}

TEST_F(HeroTest, WhoWaitsForAPieceGetsItAtOnceRatherThanAUselessOneFurtherOff) {
  EnterBesideARecycler();
  const auto useless = Scrap(3, {0, 0, -4.8f});
  game.Step(40);
  ASSERT_EQ(Hero().controller_->SeenItem(), useless);
  const auto useful = Scrap(0, {0, 0, -2.5f});
  game.Step(5);
  ASSERT_EQ(Hero().controller_->SeenItem(), useful);
  Press("K");
  EXPECT_EQ(Hero().itemGrabber()->HeldItem(), useful);
}

TEST_F(HeroTest, WhoStepsOverToTheNextRowMeansThePieceThere) {
  Enter();
  const auto above = Crate(Cell(4, 5)), below = Crate(Cell(4, 4));
  for (const bool isUp : {true, false, true}) {
    Hero().Warp(Cell(5, isUp ? 4 : 5));
    Play("hold A\nwait 1\nrelease A\nwait 20");
    ASSERT_EQ(Hero().controller_->SeenItem(), isUp ? below : above);
    Play(fmt::format("hold {0}\nwait 9\nrelease {0}\nhold A\nwait 2\nrelease A\nwait 10", isUp ? "W" : "S"));
    EXPECT_EQ(Hero().controller_->SeenItem(), isUp ? above : below) << Hero().Position().z - Cell(5, 4).z;
  }
}

TEST_F(HeroTest, WhatJustTouchesTheSideComesAfterWhatLiesAheadHalfAStepFurther) {
  Enter();
  Crate(Cell(5, 5) + Vector3(-2.2f, 0, 0));
  const auto ahead = Crate(Cell(5, 5) + Vector3(0, 0, 5));
  Play("hold W\nwait 1\nrelease W\nwait 20\npress K\nwait 40");
  EXPECT_EQ(Hero().itemGrabber()->HeldItem(), ahead);
}

TEST_F(HeroTest, APieceThatARecipeNeedsTakesTheMarkFromAUselessOneAlsoWhileTheHeroStands) {
  EnterBesideARecycler();
  const auto useless = Scrap(3, {0, 0, -2.8f});
  game.Step(20);
  ASSERT_EQ(Hero().controller_->SeenItem(), useless);
  const auto needed = Scrap(0, {0.4f, 0, -1.9f});
  game.StepSeconds(0.5f);
  EXPECT_EQ(Hero().controller_->SeenItem(), needed);

  // Nor does the one they stand on keep it.
  useless->SetPosition(Cell(5, 5));
  needed->SetPosition(Cell(1, 1));
  game.Step(20);
  ASSERT_EQ(Hero().controller_->SeenItem(), useless);
  needed->SetPosition(Cell(5, 5) + Vector3(0, 0, -4.6f));
  game.Step(2);
  EXPECT_EQ(Hero().controller_->SeenItem(), needed);

  // Nor do they get it because they have just run to it.
  needed->SetPosition(Cell(4, 4));
  Hero().Warp(Cell(6, 4) + Vector3(0, 0, 1));
  Play("hold S\nwait 5\nrelease S\nhold A\nwait 16\nrelease A\nwait 3");
  EXPECT_EQ(Hero().controller_->SeenItem(), needed) << Hero().Position().x - Cell(5, 4).x;
}

TEST_F(HeroTest, WhatFliesByTakesNoMarkFromWhatLiesBehindAndWhatHasLandedStraightAheadDoes) {
  Enter();
  const auto atTheHeels = Crate(Cell(5, 5) + Vector3(-0.3f, 0, 1.9f));
  game.Step(20);
  const auto flying = Crate(Cell(5, 5) + Vector3(0, 4, -2));
  for (const float height : {4.0f, 2.0f, 1.0f, 0.0f}) {
    flying->SetPosition(Cell(5, 5) + Vector3(0, height, -2));
    game.Step();
    EXPECT_EQ(Hero().GetNearestGrabable(), height > 0 ? atTheHeels : flying) << height;
  }
}

TEST_F(HeroTest, ScrapThatFitsNoRecipeGoesInWhereTheHeroLooksOnly) {
  EnterBesideARecycler();
  Hero().itemGrabber()->GrabItem(Scrap(3, {}));
  Hero().Warp({23.5f, 0, 23.1f});  // at its corner
  const Vector2 aside(0.6f, -0.8f);
  for (const auto& [facing, goesIn] : {std::pair(Vector2(1, 0), true), {aside, false}})
    EXPECT_EQ(static_cast<bool>(Hero().itemGrabber()->MachineToFeed(facing)), goesIn) << facing.x;
  ModifierController::FailedItemIDOverrideVariable()->SetValue("ThornBall");  // in place of trash
  EXPECT_TRUE(Hero().itemGrabber()->MachineToFeed(aside));
}

TEST_F(HeroTest, WhoPressesJustAsTheMarkedPieceIsLostIsNotGivenAnother) {
  Enter(2);
  const auto other = Crate(Cell(5, 5) + Vector3(1.5f, 0, -1.8f));
  for (const bool isTaken : {true, false}) {  // by a friend, or pushed aside
    const auto marked = Crate(Cell(5, 5) + Vector3(0, 0, -2));
    Hero().SetDirection({isTaken ? 0.01f : -0.01f, -1});
    game.Step(20);
    ASSERT_EQ(Hero().controller_->SeenItem(), marked);
    if (isTaken)
      Hero(2).itemGrabber()->GrabItem(marked);
    else
      marked->SetPosition(Cell(5, 5) + Vector3(-3, 0, 1.6f));
    game.Step(6);
    ASSERT_EQ(Hero().controller_->SeenItem(), other);
    Press("K");
    EXPECT_EQ(Hero().itemGrabber()->HeldItem(), isTaken ? nullptr : marked);
  }
}

TEST_F(HeroTest, WhoLetsGoOfTheStickStillMeansWhatWasMarkedThen) {
  Enter();
  for (int rest = 0; rest < 8; ++rest) {
    Hero().Warp(Cell(7, 3));
    game.Step(30);
    const Vector3 end = Hero().Position() + Vector3(-7.5f, 0, 2);
    const auto behind = Crate(end + Vector3(0.9f, 0, -1.2f)), ahead = Crate(end + Vector3(1.1f, 0, 2.9f));
    Play("hold A\nwait 34\nhold W\nwait 10\nrelease A\nwait 4\nrelease W");
    ASSERT_EQ(Hero().controller_->SeenItem(), ahead);
    game.Step(rest);
    Play("press K\nwait 40");
    EXPECT_EQ(Hero().itemGrabber()->HeldItem(), ahead) << rest;
    for (const Ref<GrabableComponent>& crate : {behind, ahead}) Destroy(crate->GetTransform());
    game.StepSeconds(0.5f);
  }
}

TEST_F(HeroTest, WhoTurnsFromThePieceUnderfootToOneThatHasJustLandedGetsThatOne) {
  Enter();
  for (int rest = 0; rest < 10; ++rest) {
    Hero().Warp(Cell(5, 5));
    game.Step(30);
    const auto underfoot = Crate(Cell(5, 4) + Vector3(0, 0, 0.2f)), landed = Crate(Cell(4, 4) + Vector3(0, 2, 0));
    game.Step(4);
    landed->SetPosition(Cell(4, 4));
    Play(fmt::format("hold S\nwait {}\nrelease S\nhold A\nwait 3\nrelease A\nwait 3", 10 + rest));
    Play("press K\nwait 40");
    EXPECT_EQ(Hero().itemGrabber()->HeldItem(), landed) << rest;
    for (const Ref<GrabableComponent>& crate : {underfoot, landed}) Destroy(crate->GetTransform());
    game.StepSeconds(0.5f);
  }
}

TEST_F(HeroTest, WhoSlidesAlongAWallTakesWhatLiesThatWay) {
  Enter();
  Hero().Warp(Cell(0, 3));
  Play("hold A\nhold W\nwait 20");
  Crate(Hero().Position() + Vector3(-0.9f, 0, 0.3f));
  const auto ahead = Crate(Hero().Position() + Vector3(0.5f, 0, 2.8f));
  game.Step(2);
  EXPECT_EQ(Hero().GetNearestGrabable(), ahead);
}

TEST_F(HeroTest, WhoPushesAStickAlmostStraightAgainstAWallTakesWhatLiesBeforeIt) {
  Enter();
  VirtualGamepad pad;
  game.Step(2);
  Input::Current().GetPlayer(0)->AddController(Input::Current().Controllers(ControllerType::Joystick).First());
  Hero().Warp(Cell(0, 3));
  pad.SetAxis("leftx", -1);
  pad.SetAxis("lefty", 0.2f);
  game.Step(20);
  const auto ahead = Crate(Hero().Position() + Vector3(-0.9f, 0, 0.3f));
  Crate(Hero().Position() + Vector3(-0.9f, 0, 2));
  game.Step(2);
  EXPECT_EQ(Hero().GetNearestGrabable(), ahead);
}

TEST_F(HeroTest, CarriesOverheadAlsoWhatWasLiftedInACrowd) {
  Enter(2);
  Hero(2).Warp(Hero().Position());
  game.StepSeconds(1);
  const auto crate = PickUpCrate();
  EXPECT_GT(std::abs(crate->Position().x - Hero().Position().x), 0.5f);
  Hero(2).Warp(Cell(2, 2));
  game.StepSeconds(1);
  EXPECT_NEAR(crate->Position().x, Hero().Position().x, 0.1f);
}

TEST_F(HeroTest, WhoHasLetGoOfARepairCanGoOnWithItFromThere) {
  Enter();
  for (const auto& [before, hole, after] :
       {std::tuple("hold A\nhold S\nwait 12\nrelease A", Vector3(2.7f, 0, -2.8f), "release S\nwait 20\nrelease K"),
        {"hold D\nhold S\nwait 12\nrelease D\nrelease S", Vector3(5.3f, 0, -1.8f),
         "wait 20\nrelease K\nwait 20\nhold D\nwait 3\nrelease D"}}) {
    SCOPED_TRACE(before);
    Hero().Warp(Cell(5, 5));
    Play(before);
    const Ref<SceneObject> breach =
        Copy(AssetStore::Load<SceneObject>("Stage/Hazards/Breach"), {.position = Hero().Position() + hole});
    Play("hold K\nwait 20");
    EXPECT_EQ(State(), "Channeling");
    Play(after);
    Play("wait 20");
    EXPECT_EQ(State(), "Idle");
    EXPECT_EQ(Hero().GetNearestGrabable(), breach->Find<GrabInteractible>());
    Play("hold K\nwait 20");
    EXPECT_EQ(State(), "Channeling");
    Play("release K\nwait 20");
    Destroy(breach);
  }
}

TEST_F(HeroTest, WhoPressesAMomentEarlyRunsOnAndTakesWhatTheyRunTo) {
  Enter();
  const auto crate = Crate(Cell(5, 5) + Vector3(6, 0, 0));
  Play("hold D\nwait 10\npress K\nwait 24\nrelease D\nwait 20");
  EXPECT_EQ(Hero().itemGrabber()->HeldItem(), crate);
}

TEST_F(HeroTest, WhoRunsToAPieceIsNotGivenTheOneThatJustDropsInFrontOfThem) {
  Enter();
  const auto aimedAt = Crate(Cell(5, 5) + Vector3(0, 0, -3.4f)), falling = Crate(Cell(5, 5) + Vector3(0, 2, -2.2f));
  Play("wait 5\nhold S\nwait 3");
  falling->SetPosition(Cell(5, 5) + Vector3(0, 0, -2.2f));
  Play("wait 3");
  EXPECT_EQ(Hero().GetNearestGrabable(), aimedAt);
  Hero().Warp(Cell(5, 5));
  Play("release S\nwait 20\nhold S\nwait 6");
  EXPECT_EQ(Hero().GetNearestGrabable(), falling);
}

TEST_F(HeroTest, WhoNudgesTheStickTowardsAPieceThatHasJustLandedAheadMeansIt) {
  EnterBesideARecycler();
  for (int rest = 0; rest < 24; rest += 3) {
    Hero().Warp(Cell(5, 5));
    Play("hold S\nwait 1\nrelease S\nwait 20");
    const Vector3 stand = Hero().Position();
    const auto beside = Scrap(0, stand - Cell(5, 5) + Vector3(2.3f, 0, -0.9f));
    game.Step(30);
    ASSERT_EQ(Hero().controller_->SeenItem(), beside);
    const auto landing = Scrap(1, stand - Cell(5, 5) + Vector3(-1.9f, 3, -3.4f));
    landing->TossToPosition(stand + Vector3(-1.9f, 0, -3.4f));
    while (landing->Find<AirborneComponent>()->IsEnabled()) game.Step();
    game.Step(rest);
    ASSERT_EQ(Hero().controller_->SeenItem(), beside);
    Play("hold S\nwait 2\nrelease S\nwait 8");
    EXPECT_EQ(Hero().controller_->SeenItem(), landing) << rest;
    for (const Ref<GrabableComponent>& piece : {beside, landing}) Destroy(piece->GetTransform());
    game.Step(2);
  }
}

TEST_F(HeroTest, ASecondPressWhileLiftingFeedsTheMachineBesideAndDropsNothing) {
  Enter();
  AssetStore::Current().AddTemplate("Machine", R"({ "components": { "GrabableAbsorber": {
    "acceptedGrabable": ["Game/Variable/Grabable/GrabableType_Scrap"] } } })");
  const auto crate = Crate(Cell(5, 4));
  for (const bool isFed : {false, true}) {
    if (isFed) Copy(AssetStore::Load<SceneObject>("Machine"), {.position = Cell(5, 5) + Vector3(2.1f, 0, 0)});
    game.Step(5);
    Play("press K\nwait 3\npress K\nwait 60");
    EXPECT_EQ(Hero().IsHoldingItem(), !isFed);
    EXPECT_EQ(CellOf(crate->Position()), Vector2Int(isFed ? 6 : 5, 5));
    if (!isFed) Press("K");
  }
}

TEST_F(HeroTest, NobodyHasToWatchTheEndOfAnActionBeforeGoingOn) {
  Enter(
      1,
      R"({ "name": "Leak", "position": [14, 0.5, 16.5], "components": { "BoxCollider": { "isTrigger": true }, "ChannelableComponent": {} } })");
  const auto framesUntil = [&](const std::function<bool()>& isMet) {
    int frames = 0;
    for (; frames < 60 && !isMet(); ++frames) game.Step();
    return frames;
  };
  const auto runs = [&] { return Hero().GetVelocity().Length() > Tuning().moveVelocity / 2; };
  ChannelableComponent& leak = game.Get<ChannelableComponent>("Leak");
  leak.onChanelling = [&](Callback<void()> done) { done(); };
  Play("press A\nwait 20\nhold K\nhold D");
  EXPECT_LT(framesUntil(runs), 14);
  Play("release K\nrelease D\nwait 20");
  leak.SetEnabled(false);
  Hero().Warp(Cell(5, 5));
  Crate(Cell(5, 4));
  Play("press S\nwait 20\nhold K\nhold D");
  framesUntil([&] { return Hero().IsHoldingItem(); });
  EXPECT_LT(framesUntil(runs), 7);
  Play("release K\nrelease D\nwait 20\nhold K\nhold D");
  framesUntil([&] { return !Hero().IsHoldingItem(); });
  EXPECT_LT(framesUntil(runs), 7);
  Play("release K\nrelease D\nwait 20\npress A\nwait 20\npress K\nwait 7\npress K\nwait 20");
  EXPECT_FALSE(Hero().IsHoldingItem()) << "a second press right after lifting puts it down";
  Play("press K\nwait 7\npress L\nwait 3");
  EXPECT_EQ(State(), "Throwing");
}

TEST_F(HeroTest, WhoRunsToAMachineFeedsItAlsoByAPressThatCameWhileLifting) {
  Enter();
  AssetStore::Current().AddTemplate("Machine", R"({ "components": { "GrabableAbsorber": {
    "acceptedGrabable": ["Game/Variable/Grabable/GrabableType_Scrap"] } } })");
  Copy(AssetStore::Load<SceneObject>("Machine"), {.position = Cell(5, 5) + Vector3(6.5f, 0, 0)});
  Crate(Cell(5, 5) + Vector3(2, 0, 0));
  Hero().SetDirection({1, 0});
  game.Step(5);
  Play("press K\nwait 6\nhold D\npress K\nwait 20\nrelease D\nwait 30");
  EXPECT_FALSE(Hero().IsHoldingItem());
}

TEST_F(HeroTest, WhoPressesAMomentEarlyIsNotGivenWhatLiesACellAside) {
  Enter();
  Crate(Cell(5, 5) + Vector3(2.6f, 0, 2.4f));
  const auto aimedAt = Crate(Cell(5, 5) + Vector3(0.4f, 0, 7));
  Play("hold W\nwait 12\npress K\nwait 30\nrelease W\nwait 20");
  EXPECT_EQ(Hero().itemGrabber()->HeldItem(), aimedAt);
}

TEST_F(HeroTest, TakesWhatIsMarkedAlsoInTurningAwayAtThePress) {
  Enter();
  const auto marked = Crate(Cell(5, 5) + Vector3(0, 0, -2.2f));
  Crate(Cell(5, 5) + Vector3(2, 0, 0));
  game.Step(5);
  Play("hold D\npress K\nwait 3\nrelease D\nwait 40");
  EXPECT_EQ(Hero().itemGrabber()->HeldItem(), marked);
}

TEST_F(HeroTest, WhoPressesHalfAStepShortOfAPieceGetsItRatherThanOneThatFalls) {
  Enter();
  const auto meant = Crate(Cell(5, 5) + Vector3(0.3f, 0, -5)), falling = Crate(Cell(5, 5) + Vector3(0, 3, -1));
  game.Step(2);
  falling->SetPosition(Cell(5, 5) + Vector3(0, 9, -1));
  Play("press S\nwait 2");
  EXPECT_EQ(Hero().controller_->SeenItem(), meant);
  Play("press K\nwait 30");
  EXPECT_EQ(Hero().itemGrabber()->HeldItem(), meant);
}

TEST_F(HeroTest, StepsUpToAPieceThatLiesSlantwiseAheadAndPutsItBackThere) {
  constexpr float kArmsLength = 3.7f;
  Enter();
  const Vector3 stand = Cell(5, 5);
  const auto piece = Crate(stand);
  for (const auto& [way, isOffered] : {std::pair(Vector3(-2.4f, 0, 4.1f), true),
                                       {Vector3(-2.9f, 0, -3.1f), true},
                                       {Vector3(-5, 0, 0), true},
                                       {Vector3(2.9f, 0, 3.1f), false},
                                       {Vector3(-3.6f, 0, 4.4f), false}}) {
    SCOPED_TRACE(fmt::format("{} aside, {} up", way.x, way.z));
    Hero().Warp(stand);
    piece->SetPosition(stand + way);
    Play("hold A\nwait 2\nrelease A\nwait 20");
    EXPECT_EQ(Hero().controller_->SeenItem() == piece, isOffered);
    Press("K");
    EXPECT_EQ(Hero().IsHoldingItem(), isOffered);
    if (!isOffered) continue;
    EXPECT_LT(Distance(Hero().Position(), stand + way), kArmsLength);
    Press("K");
    EXPECT_EQ(CellOf(piece), CellOf(stand + way));
  }
}

TEST_F(HeroTest, WhoTurnsInPlaceMeansAnotherPieceThanTheMarkedOne) {
  Enter();
  const auto atTheElbow = Crate(Cell(5, 5) + Vector3(-1, 0, 1)), above = Crate(Cell(5, 5) + Vector3(-0.9f, 0, 2.9f));
  Play("press A\nwait 20");
  ASSERT_EQ(Hero().controller_->SeenItem(), atTheElbow);
  Play("hold W\nwait 4\nrelease W\nwait 8\npress K\nwait 30");
  EXPECT_EQ(Hero().itemGrabber()->HeldItem(), above);
}

TEST_F(HeroTest, WhoTurnsToAPieceAtThePressGetsItRatherThanOneThatIsNowOutOfReach) {
  Enter();
  Crate(Cell(5, 5) + Vector3(0, 0, -3.6f));
  const auto meant = Crate(Cell(5, 5) + Vector3(0, 0, 2.4f));
  game.Step(5);
  Play("hold W\nwait 1\npress K\nwait 3\nrelease W\nwait 40");
  EXPECT_EQ(Hero().itemGrabber()->HeldItem(), meant);
}

TEST_F(HeroTest, WhoRunsPastTheMarkedPieceGetsItEvenWhenFramesAreLong) {
  Enter();
  const auto passed = Crate(Cell(5, 5) + Vector3(2.6f, 0, -1));
  Crate(Cell(5, 5) + Vector3(8, 0, 0));
  const auto run = [&](int frames) { game.Step(frames, 1 / 20.0f); };
  SetKeyDown(KeyCode::D, true);
  run(8);
  ASSERT_EQ(Hero().controller_->SeenItem(), passed);
  SetKeyDown(KeyCode::K, true);
  run(1);
  EXPECT_FALSE(Hero().GetGrabableInFront().Contains(passed)) << "the step has led past it";
  run(20);
  EXPECT_EQ(Hero().itemGrabber()->HeldItem(), passed);
}

TEST_F(HeroTest, SeesTheNearestOfTheHighestPriorityAndKeepsToItWhileStanding) {
  Enter(1, R"({ "template": "Crate", "name": "Dear", "active": false, "position": [16.5, 0, 13.5],
                "components": { "GrabableComponent": { "_priority": 5 } } })");
  std::vector<bool> told;
  GameplayExtension::GetPlayerSeenItemTrigger(1)->RegisterOnRaise(
      Callback<void(bool)>([&](bool sees) { told.push_back(sees); }));
  const auto far = Crate(Cell(5, 5) + Vector3(0, 0, -2.5f));
  game.Step(5);
  const auto near = Crate(Cell(5, 5) + Vector3(0, 0, -1.5f));
  game.Step(5);
  EXPECT_EQ(Hero().GetNearestGrabable(), far);
  Hero().SetDirection(Vector2(0.1f, -1).Normalized());
  game.Step(5);
  EXPECT_EQ(Hero().GetNearestGrabable(), near);
  game.Get<SceneObject>("Dear").SetActive(true);
  Hero().SetDirection({0, -1});
  game.Step(5);
  Press("K");
  EXPECT_EQ(Hero().itemGrabber()->HeldItem()->Name(), "Dear");
  EXPECT_EQ(told, std::vector({true, true, true, false}));
}

TEST_F(HeroTest, PicksUpCarriesAndPutsDownOnTheCellAhead) {
  Enter();
  Press("K");
  EXPECT_EQ(State(), "Idle");
  const auto crate = PickUpCrate();
  Play("hold D\nwait 30\nrelease D\nwait 20");
  EXPECT_LT(Distance(crate->Position().XZ(), Hero().Position().XZ()), 0.1f);
  EXPECT_GT(crate->Position().y, 2);
  const Vector2Int ahead = CellOf(Hero().Position() + Vector3(Tuning().snapDropDistance, 0, 0));
  Press("K");
  EXPECT_EQ(State(), "Idle");
  EXPECT_EQ(crate->Position(), Cell(ahead.x, ahead.y));
}

TEST_F(HeroTest, PutsNothingOnAnotherPiece) {
  Enter();
  const auto held = PickUpCrate(), lying = Crate(Cell(5, 4));
  Hero().SetDirection({0.1f, -1});
  Press("K");
  EXPECT_EQ(CellOf(lying), Vector2Int(5, 4));
  EXPECT_EQ(CellOf(held), Vector2Int(6, 4));
}

TEST_F(HeroTest, PutsAPieceDownUnderfootWhereAMachineStandsAhead) {
  AssetStore::Current().AddData("", R"({ "Machine": { "class": "GameStageTileType", "isColliding": true } })");
  Enter(1, R"({ "template": "Tank/ScrapSpawner", "position": [16.5, 0, 13.5] })");
  const Ref<GameStageData> yard = StageDataVariable::Get()->CurrentGameStageData();
  yard->tileInformations.Add({.pos = {5, 4}, .type = AssetStore::Load<GameStageTileType>("Machine")});
  game.Get<ItemGridPositionManager>("Grid").OnStageActivated(yard);
  const auto crate = Crate(Hero().Position());
  Hero().itemGrabber()->GrabItem(crate);
  game.Step(10);
  Press("K");
  EXPECT_EQ(CellOf(crate), Vector2Int(5, 5));
  EXPECT_FALSE(Hero().IsHoldingItem());
}

TEST_F(HeroTest, WhatWasCaughtInFlightIsPutDownOnTheFloor) {
  Enter();
  const auto crate = Crate(Hero().Position() + Hero().rotatedTransform->Forward() * 2 + Vector3::Up() * 2);
  for (const bool isHeld : {true, false}) {
    Press("K");
    EXPECT_EQ(Hero().IsHoldingItem(), isHeld);
  }
  EXPECT_NEAR(crate->Position().y, 0, 0.01f);
}

TEST_F(HeroTest, ARefusedDropKeepsTheItemAndSlamsWhatIsThereOnce) {
  Enter(1, kDummy);
  CountHits();
  PickUpCrate();
  Press("K");
  EXPECT_EQ(State(), "IdleCarrying");
  EXPECT_EQ(hits, std::vector{10});
}

TEST_F(HeroTest, AtTheEdgeOfTheFloorAnItemIsPutDownUnderfoot) {
  Enter();
  const auto crate = PickUpCrate();
  Hero().Warp({16.5f, 0, 1});  // facing the void
  Press("K");
  EXPECT_EQ(State(), "Idle");
  EXPECT_EQ(crate->Position(), Cell(5, 0));
}

TEST_F(HeroTest, StepsOutOfABeltThatIsPutDownUnderfoot) {
  Enter();
  const auto belt = Copy(AssetStore::Load<GrabableComponent>("Belts/Belt"),
                         {.position = Hero().Position() + Hero().rotatedTransform->Forward() * 2});
  Press("K");
  ASSERT_EQ(State(), "IdleCarrying");
  Hero().Warp({16.5f, 0, 1});  // facing the void
  Play("press K");
  float longestStep = 0;
  for (int frame = 0; frame < 90; ++frame) {
    const Vector3 before = Hero().Position();
    game.Step();
    longestStep = std::max(longestStep, Distance(before, Hero().Position()));
  }
  EXPECT_EQ(belt->Position(), Cell(5, 0));
  EXPECT_GT(Distance(Hero().Position(), belt->Position()), 1.15f);
  EXPECT_LT(longestStep, 0.4f);
}

TEST_F(HeroTest, TheArrowOfACarriedBeltTellsWhetherItSuitsItsNeighbours) {
  Enter();
  const auto lay = [](const Vector3& place) {
    return Copy(AssetStore::Load<GrabableComponent>("Belts/Belt"), {.position = place});
  };
  lay(Hero().Position() + Hero().rotatedTransform->Forward() * 2);
  Press("K");
  ASSERT_EQ(State(), "IdleCarrying");
  const GridVisualTester& cursor = *Hero().itemGrabber()->Cursor();
  const auto colour = [&] {
    game.Step(15);
    return cursor.gridVisualArrow->GetObject().FindChild("Straight")->Find<SpriteRenderer>()->GetColor();
  };
  const Color free = colour();
  const auto side = [](const std::string& name) {
    return AssetStore::Load<ConnectibleDirection>("Game/Belts/" + name);
  };
  lay(cursor.Target() + Vector3(0, 0, 3))->Find<ConnectibleObject>()->ChangeState({{side("North")}, {side("South")}});
  const Ref<ConnectibleObject> carried = Hero().itemGrabber()->HeldItem()->Find<ConnectibleObject>();
  std::string suits;
  for (int turn = 0; turn < 4; ++turn) {
    if (colour() == free) suits += carried->inwardDirections().First()->Name();
    Hero().itemGrabber()->RotateCarriedObject(1);
  }
  EXPECT_EQ(suits, "North");
}

TEST_F(HeroTest, RepairsWhileTheButtonIsHeld) {
  Enter(
      1,
      R"({ "name": "Leak", "position": [16.5, 0.5, 14.5], "components": { "BoxCollider": { "isTrigger": true }, "ChannelableComponent": {} } })");
  ChannelableComponent& leak = game.Get<ChannelableComponent>("Leak");
  int steps = 0;
  leak.onChanelling = [&](Callback<void()> done) {
    if (++steps == 60) done();
  };
  Play("hold K\nwait 30");
  EXPECT_EQ(State(), "Channeling");
  Play("release K\nwait 4");
  EXPECT_EQ(State(), "Idle");
  EXPECT_FALSE(leak.isInteracted);
  Play("hold K\nwait 30");
  Hero().ExternalStagger();
  EXPECT_EQ(State(), "Staggered");
  Play("wait 180\nrelease K");
  EXPECT_EQ(steps, 60) << "a blow only interrupts it";
  EXPECT_EQ(State(), "Idle");
}

TEST_F(HeroTest, APunchAtABoarderInterruptsWhatTheHandsAreAt) {
  Enter(
      1,
      R"({ "name": "Leak", "position": [14, 0.5, 16.5], "components": { "BoxCollider": { "isTrigger": true }, "ChannelableComponent": {} } },
         { "name": "Foe", "layer": "Enemy", "position": [18.5, 1, 16.5], "components": { "BoxCollider": {}, "DamageableComponent": {} } })");
  int blows = 0, steps = 0;
  game.Get<DamageableComponent>("Foe").SetOnDamage([&] { ++blows; });
  ChannelableComponent& leak = game.Get<ChannelableComponent>("Leak");
  leak.onChanelling = [&](Callback<void()> done) {
    if (++steps == 60) done();
  };
  Hero().SetDirection(Vector2(-1, 0));
  Play("hold K\nwait 30\npress J\nwait 10");
  EXPECT_EQ(blows, 1);
  EXPECT_LT(steps, 60);
  for (int frame = 0; frame < 100 && steps < 60; ++frame) game.Step();
  EXPECT_EQ(steps, 60) << "the held button goes on with it";
  Play("press J\nwait 10\nrelease K\nwait 30");
  EXPECT_EQ(blows, 2) << "right after the repair";

  Hero().SetDirection(Vector2(0, 1));
  Crate(Hero().Position() + Vector3(0, 0, 2));
  leak.SetEnabled(false);
  Play("press K\nwait 3\npress J");
  game.StepSeconds(1);
  EXPECT_EQ(blows, 3) << "it was lifted just then";
  EXPECT_FALSE(Hero().IsHoldingItem());
  Hero().SetDirection(Vector2(0, 1));
  Play("press K\nwait 30\npress L\nwait 10\npress J");
  game.StepSeconds(1);
  EXPECT_EQ(blows, 3) << "it threw the piece";
  EXPECT_FALSE(Hero().IsHoldingItem());
  Crate(Hero().Position() + Vector3(0, 0, 2));
  game.Get<SceneObject>("Foe").SetPosition({30, 1, 30});
  Hero().SetDirection(Vector2(0, 1));
  Play("press K\nwait 3\npress J");
  game.StepSeconds(1);
  EXPECT_TRUE(Hero().IsHoldingItem()) << "nobody is there to strike at";
}

TEST_F(HeroTest, LiftsScrapOffAHolePutsItBesideAndMends) {
  Enter(1, R"({ "template": "Stage/Hazards/Breach", "name": "Hole", "position": [16.5, 0, 13.5] },
              { "template": "Crate", "name": "Scrap", "components": { "GrabableComponent": { "_priority": 1 } } })");
  SceneObject& scrap = game.Get<SceneObject>("Scrap");
  for (const float aside : {-0.1f, 0.1f}) {  // from the hole's middle
    scrap.SetPosition(Cell(5, 4) + Vector3(0, 0, aside));
    Hero().SetDirection({aside, -1});
    game.Step(5);
    Press("K");
    EXPECT_TRUE(Hero().IsHoldingItem());
    Press("K");
    const Vector2Int cell = CellOf(scrap.Position());
    EXPECT_EQ(std::abs(cell.x - 5), 1);
    EXPECT_EQ(cell.y, 4);
    Play("hold K\nwait 30");
    EXPECT_EQ(State(), "Channeling");
    Play("release K\nwait 60");
  }
}

// Throwing

TEST_F(HeroTest, TheTargetStepsWithinRangeAndTheItemLandsOnIt) {
  struct Case {
    const char* keys;
    Vector2Int lands;
  };
  Enter();
  Tuning().defaultThrowDistance = 1;
  AddEffect("Throw Distance Addition", 1.9);
  for (const Case& c : {Case{"hold D\nwait 60\nrelease D", {7, 5}},
                        {"hold D\nhold W\nwait 60\nrelease D\nrelease W", {6, 6}},
                        {"hold A\nwait 4\nrelease A", {4, 5}},
                        {"press D\nwait 10\nhold D\nhold S\nwait 30\nrelease D\nrelease S", {7, 5}}}) {
    const auto crate = PickUpCrate();
    Press("L", 0.2f);
    Play(c.keys);
    EXPECT_EQ(Hero().animator()->StateName(), "aim");
    Press("J", 2);
    EXPECT_EQ(State(), "Idle") << c.keys;
    EXPECT_EQ(crate->Position(), Cell(c.lands.x, c.lands.y)) << c.keys;
    EXPECT_EQ(CellOf(Hero().Position()), Vector2Int(5, 5));
    Destroy(crate->GetTransform());
  }
}

TEST_F(HeroTest, AfterAThrowTheStickThatSteeredItMovesTheHeroLaterThanANewPush) {
  Enter();
  Tuning().itemThrowRecoveryDuration = 1;
  for (const auto& [keys, isFree] :
       {std::pair("hold D\nwait 20\npress K\nwait 30", false), {"press K\nwait 10\nhold D\nwait 20", true}}) {
    PickUpCrate();
    Press("L", 0.2f);
    const float start = Hero().Position().x;
    Play(keys);
    EXPECT_EQ(Hero().Position().x > start + 1, isFree);
    Play("release D\nwait 60");
  }
}

TEST_F(HeroTest, ATapOnThrowWhileTheHandsReachForAnItemAimsWithIt) {
  Enter();
  PickUpCrate();
  Press("K", 0.5f);
  ASSERT_EQ(State(), "Idle");
  Play("press K\nwait 3\npress L\nwait 40");
  EXPECT_EQ(State(), "Throwing");
  Press("L", 0.5f);
  EXPECT_EQ(State(), "IdleCarrying") << "it aims once";
}

TEST_F(HeroTest, CancellingWithTheButtonHeldDoesNotAimAgain) {
  Enter();
  PickUpCrate();
  Press("L");
  EXPECT_EQ(SceneManager::FindAll<ThrowLimitGridView>().IsEmpty(), false);
  Play("hold L\nwait 60");
  EXPECT_EQ(State(), "IdleCarrying");
  EXPECT_TRUE(SceneManager::FindAll<ThrowLimitGridView>().IsEmpty());
  Play("release L\nwait 2");
  Press("L");
  EXPECT_EQ(State(), "Throwing");
}

// Whoever answers the question about a lost gamepad does it with the button that throws.
TEST_F(HeroTest, ThrowsNothingWhileAControllerIsMissingNorByTheButtonThatGoesOn) {
  Enter();
  PickUpCrate();
  BoolVariable& isMissing = *PauseExtension::GetIsControllerDisconnectedVariable();
  isMissing.SetValue(true);
  Play("hold L\nwait 5");
  EXPECT_EQ(State(), "IdleCarrying");
  isMissing.SetValue(false);
  Play("wait 5\nrelease L\nwait 5");
  EXPECT_EQ(State(), "IdleCarrying");
  Press("L");
  EXPECT_EQ(State(), "Throwing");
}

TEST_F(HeroTest, AFingerAimsWithinRangeAndTheThrowButtonConfirms) {
  Enter(1, R"({ "name": "Camera", "position": [16.5, 30, -13.5], "rotation": [45, 0, 0],
                "components": { "Camera": { "orthographicSize": 15 } } },
              { "template": "Tank/Recycler", "position": [10.5, 0, 16.5] })");
  Tuning().defaultThrowDistance = 3;
  const auto crate = PickUpCrate();
  const auto touch = [&](int x, int y, float height = 0) {
    const int top = RenderSystem::Current().ScreenSize().y;
    const Vector3 point = Camera::Main()->WorldToScreenPoint(Cell(x, y) + Vector3::Up() * height);
    Play(fmt::format("touch {} {}\nwait 20\nlift\nwait 2", RoundToInt(point.x), RoundToInt(top - point.y)));
  };
  const auto tap = [&](const char* button) {
    Controller& drawn = *Input::Current().Controllers(ControllerType::Custom).First();
    for (const float value : {1.0f, 0.0f}) {
      drawn.SetElement(drawn.FindElement(button), value);
      game.StepSeconds(0.8f);
    }
  };
  touch(5, 5);  // the first touch brings the drawn gamepad
  tap("Throw");
  tap("Action");
  EXPECT_EQ(State(), "IdleCarrying");
  tap("Throw");
  touch(4, 6);
  touch(8, 7);  // too far
  tap("Throw");
  EXPECT_EQ(crate->Position(), Cell(4, 6));

  PickUpCrate();
  tap("Throw");
  const auto target = [&] { return CellOf(Hero().itemGrabber()->Cursor()->Target()); };
  touch(3, 5, 2.3f);  // the recycler's mouth, which hides the cell behind
  EXPECT_EQ(target(), Vector2Int(3, 5));
}

TEST_F(HeroTest, AThrowsTargetFollowsTheEdgeOfItsReachAndIsDrawnToTheRecycler) {
  Enter(1, R"({ "template": "Tank/Recycler", "position": [25.5, 0, 16.5] },
              { "template": "Belts/StaticBelt", "position": [25.5, 0, 22.5] })");
  const auto aimFrom = [&](Vector2Int cell, const std::string& keys) {
    Hero().Warp(Cell(cell.x, cell.y));
    const auto scrap =
        Copy(AssetStore::Load<GrabableComponent>("ProjectileScrap/BasicScrap"), {.position = Cell(1, 1)});
    Hero().itemGrabber()->GrabItem(scrap);
    game.Step(10);
    Press("L", 0.2f);
    Play(keys);
    const Vector2Int target = CellOf(Hero().itemGrabber()->Cursor()->Target());
    Press("L", 0.5f);
    Destroy(scrap->GetTransform());
    game.Step(10);
    return target;
  };
  struct Case {
    int range;
    Vector2Int from;
    const char* keys;
    Vector2Int target;
  };
  const char* right = "hold D\nwait 27\nrelease D";
  for (const Case& c :
       {Case{6, {5, 4}, right, {8, 5}},                                    // past it, and it rests there
        {6, {5, 5}, right, {8, 5}},                                        // straight to it
        {3, {5, 4}, right, {8, 5}},                                        // a cell out of reach
        {2, {5, 4}, right, {8, 5}},                                        // two cells
        {1, {5, 4}, right, {6, 4}},                                        // too far
        {1, {5, 5}, right, {8, 5}},                                        // straight to it from two cells too far
        {6, {5, 3}, right, {10, 3}},                                       // two rows aside
        {6, {5, 7}, right, {8, 5}},                                        // where a belt lies
        {6, {5, 5}, "press D\nwait 7\npress D", {8, 5}},                   // a cell short
        {6, {5, 3}, "press D\nwait 7\npress D\nwait 7\npress W", {8, 5}},  // and slantwise
        {6, {5, 3}, "press D\nwait 7\npress D\nwait 7\npress W\nwait 20\npress D\nwait 20\npress W", {8, 5}},
        {6, {5, 5}, "press D\nwait 7\npress D\nwait 7\npress D", {8, 5}},
        {6, {5, 5}, "press D\nwait 7\npress D\nwait 7\npress D\nwait 20\npress D", {9, 5}},
        {3, {6, 2}, "hold D\nwait 20\nrelease D\nwait 3\npress W", {8, 3}},  // not yet
        {3, {6, 2}, "hold D\nwait 20\nrelease D\nwait 3\nhold W\nwait 20\nrelease W", {8, 5}},
        {6, {5, 5}, "hold D\nwait 3\npress K\nwait 2\nrelease D", {8, 5}},      // thrown on the way there
        {6, {6, 4}, "hold D\nhold W\nwait 14\nrelease D\nrelease W", {8, 5}},   // behind its mouth
        {6, {5, 4}, "hold D\nwait 27\nrelease D\nwait 3\npress S", {8, 4}},     // beside it on purpose
        {3, {2, 2}, "hold D\nwait 27\nrelease D\nwait 3\npress W", {4, 3}},     // along the edge
        {3, {2, 2}, "press W\nwait 8\nhold D\nwait 40\nrelease D", {4, 3}}}) {  // not back to the row
    SCOPED_TRACE(fmt::format("range {} from {} {}", c.range, c.from.x, c.from.y));
    Tuning().defaultThrowDistance = c.range;
    EXPECT_EQ(aimFrom(c.from, c.keys), c.target);
  }
}

TEST_F(HeroTest, WhatAThingIsGoodForIsToldWithoutHidingScrapOrHeroes) {
  Enter(1, R"({ "name": "Camera", "position": [16.5, 30, -13.5], "rotation": [45, 0, 0],
                "components": { "Camera": { "orthographicSize": 15 } } },
              { "template": "Props/Toadstool", "position": [16.5, 0, 13.5] })");
  Hero().Warp(Cell(5, 3));
  const auto scrap = Copy(AssetStore::Load<GrabableComponent>("ProjectileScrap/BasicScrap"), {.position = Cell(5, 5)});
  game.Step(20);
  const SceneObject& tag = *game.Get<SceneObject>("Toadstool").FindChild("Name tag");
  const SceneObject& sign = *tag.FindChild("Sign");
  EXPECT_EQ(sign.FindChild("Text")->Find<Label>()->GetText(), GameTextManager::GetText("Toadstool-use"));
  const auto isShown = [&] { return sign.IsActiveInHierarchy() && tag.Find<CanvasGroup>()->alpha == 1; };
  EXPECT_TRUE(isShown());
  const auto hides = [&](const Vector3& place) {
    return sign.Find<Rectangle>()->ContainsScreenPoint(Camera::Main()->WorldToScreenPoint(place + Vector3::Up()).XY());
  };
  EXPECT_FALSE(hides(scrap->Position()));
  for (const Vector3& place : {Cell(4, 5), Cell(6, 5), Cell(4, 3), Cell(5, 3), Cell(6, 3)}) {
    Hero().Warp(place);
    game.Step(10);
    EXPECT_TRUE(isShown());
    EXPECT_FALSE(hides(Hero().Position())) << place.x << " " << place.z;
    EXPECT_FALSE(hides(scrap->Position()));
  }
}

TEST_F(HeroTest, OfTwoThingsBesideAHeroOneIsToldOfAfterTheOther) {
  Enter(1, R"({ "name": "Camera", "position": [16.5, 30, -13.5], "rotation": [45, 0, 0],
                "components": { "Camera": { "orthographicSize": 15 } } },
              { "template": "Props/Toadstool", "position": [13.5, 0, 13.5] },
              { "template": "Props/Scarecrow", "position": [19.5, 0, 13.5] })");
  Hero().Warp(Cell(5, 4));
  const auto isTold = [&](const char* thing) {
    const Ref<SceneObject> tag = game.Get<SceneObject>(thing).FindChild("Name tag");
    return tag->FindChild("Sign")->IsActiveInHierarchy() && tag->Find<CanvasGroup>()->alpha == 1;
  };
  bool wasTold[2] = {};
  for (int step = 0; step < 60; ++step) {
    game.Step(10);
    const bool toadstool = isTold("Toadstool"), scarecrow = isTold("Scarecrow");
    EXPECT_FALSE(toadstool && scarecrow);
    wasTold[0] |= toadstool;
    wasTold[1] |= scarecrow;
  }
  EXPECT_TRUE(wasTold[0] && wasTold[1]);
}

TEST_F(HeroTest, ABrokenBeltTellsWhatToDo) {
  Enter(1, R"({ "name": "Camera", "position": [16.5, 30, -13.5], "rotation": [45, 0, 0],
                "components": { "Camera": { "orthographicSize": 15 } } },
              { "template": "Belts/Belt", "position": [16.5, 0, 13.5] })");
  Hero().Warp(Cell(5, 3));
  game.Step(20);
  EXPECT_FALSE(Shows(GameTextManager::GetText("Broken belt-use")));
  game.Get<PipeView>("Belt").SetBreakVisual(true, false);
  game.Step(20);
  EXPECT_TRUE(Shows(GameTextManager::GetText("Broken belt-use")));
}

TEST_F(HeroTest, TwoWhoHaveCaughtScrapOnOneCellBothLoseItToOneHit) {
  Enter(2);
  for (const int player : {1, 2}) {
    Hero(player).Warp(Cell(5, 5));
    const auto scrap =
        Copy(AssetStore::Load<GrabableComponent>("ProjectileScrap/BasicScrap"), {.position = Cell(1, 1)});
    scrap->TossToPosition(Cell(2, 1));
    Hero(player).itemGrabber()->GrabItem(scrap);
  }
  game.Step(2);
  Hero(1).TryGetDamaged(1);
  EXPECT_FALSE(Hero(1).IsHoldingItem());
  EXPECT_FALSE(Hero(2).IsHoldingItem());
}

TEST_F(HeroTest, AimingAndPointingEndWhereThePlayerLosesTheHero) {
  Enter();
  for (const bool isCarrying : {true, false}) {
    const Ref<GrabableComponent> crate = isCarrying ? PickUpCrate() : nullptr;
    Press(isCarrying ? "L" : "H", 0.2f);
    EXPECT_EQ(State(), isCarrying ? "Throwing" : "Pointing");
    Hero().ToggleInput(false);
    Press("J");
    EXPECT_EQ(State(), isCarrying ? "IdleCarrying" : "Idle");
    EXPECT_EQ(Hero().IsHoldingItem(), isCarrying);
    EXPECT_TRUE(SceneManager::FindAll<PointPing>().IsEmpty());
    Hero().ToggleInput(true);
    if (crate) Destroy(crate->GetTransform());
    game.Step(2);
  }
}

TEST_F(HeroTest, AHitEndsTheAimAlsoWhileInvulnerable) {
  Enter();
  bool isAiming = false;
  GameplayExtension::GetPlayerThrowAimTrigger(1)->RegisterOnRaise(
      Callback<void(bool)>([&](bool value) { isAiming = value; }));
  for (const bool isInvulnerable : {false, true}) {
    const auto crate = PickUpCrate();
    Press("L");
    EXPECT_TRUE(isAiming);
    Hero().Health().isInvulnerable = isInvulnerable;
    EXPECT_EQ(Hero().TryGetDamaged(1), isInvulnerable ? DamageHitInfo::ignored : DamageHitInfo::success);
    game.StepSeconds(2);
    EXPECT_FALSE(isAiming);
    EXPECT_FALSE(Hero().IsHoldingItem());
    EXPECT_TRUE(Hero().itemGrabber()->autoUpdateGridindicator);
    EXPECT_EQ(State(), "Idle");
    Destroy(crate->GetTransform());
  }
}

TEST_F(HeroTest, ASlamDunkFeedsTheRecyclerAndTheHeroHopsOff) {
  Enter(1, R"({ "name": "Recycler", "position": [25.5, 0, 16.5], "components": { "BoxCollider": { "size": [2, 2, 2] },
    "StageInvalidLandingPos": {},
    "GrabableAbsorber": { "acceptedGrabable": ["Game/Variable/Grabable/GrabableType_Scrap"] } } })");
  int absorbed = 0;
  game.Get<GrabableAbsorber>("Recycler").onAbsorbGrabable += [&](Ref<GrabableComponent>) { ++absorbed; };
  BattleEffectVariable::Get()->AddEffectBool("test", "Slamdunk Scrap", true);
  PickUpCrate();
  Press("L");
  for (int i = 0; i < 3; ++i) Press("D", 0.2f);
  Press("J", 0.2f);
  EXPECT_EQ(State(), "SlamDunk");
  EXPECT_GT(Hero().Position().y, 1);
  game.StepSeconds(3);
  EXPECT_EQ(absorbed, 1);
  EXPECT_EQ(State(), "Idle");
  EXPECT_NEAR(Distance(Hero().Position(), Cell(8, 5)), 3.6f, 0.8f);
  Play("hold W\nwait 5\nrelease W");
  EXPECT_GT(Hero().GetVelocity().z, 1);
}

TEST_F(HeroTest, ScrapIsFedToTheMachineNearbyUnlessTheHeroLooksAway) {
  const char* machine = R"({{ "name": "{}", "position": [{}, 0, 16.5], "components": {{
    "BoxCollider": {{ "size": [2, 2, 2] }},
    "GrabableAbsorber": {{ "acceptedGrabable": ["Game/Variable/Grabable/GrabableType_Scrap"] }} }} }})";
  Enter(1,
        fmt::format(fmt::runtime(machine), "Press", 25.5f) + "," + fmt::format(fmt::runtime(machine), "Mill", 31.5f));
  std::string fed;
  for (const char* name : {"Press", "Mill"})
    game.Get<GrabableAbsorber>(name).onAbsorbGrabable += [&fed, name](Ref<GrabableComponent>) { fed += name; };
  const float slant = std::sqrt(0.5f);
  struct Case {
    const char* what;
    Vector2 aside, facing;  // from the press
    const char* fed;
    bool isReady = true;
  };
  for (const Case& c : {Case{"before it", {-2, 0}, {1, 0}, "Press"},
                        {"half a cell aside", {-2, -1.8f}, {1, 0}, "Press"},
                        {"running past", {-2, 1.1f}, {slant, slant}, "Press"},
                        {"along its side", {-2, 0}, {0, -1}, "Press"},
                        {"a step away", {-4.9f, 0}, {1, 0}, "Press"},
                        {"looking away", {-2, 0}, {-1, 0}, ""},
                        {"passing a step away", {0, -4.9f}, {1, 0}, ""},
                        {"two steps away", {-6, 0}, {1, 0}, ""},
                        {"between two", {3.3f, 0}, {1, 0}, "Mill"},
                        {"recharging", {-2, 0}, {1, 0}, "", false}}) {
    SCOPED_TRACE(c.what);
    const auto crate = PickUpCrate();
    game.Get<GrabableAbsorber>("Press").SetEnabled(c.isReady);
    Hero().Warp({25.5f + c.aside.x, 0, 16.5f + c.aside.y});
    Hero().SetDirection(c.facing);
    fed.clear();
    Press("K");
    game.StepSeconds(1);
    EXPECT_EQ(fed, c.fed);
    EXPECT_FALSE(Hero().IsHoldingItem());
    if (crate) Destroy(crate->GetTransform());
  }
}

TEST_F(HeroTest, AutoAimStartsOnARecyclerWithinRange) {
  Enter(1, R"({ "template": "Tank/Recycler", "position": [25.5, 0, 16.5] })");
  BattleEffectVariable::Get()->AddEffectBool("test", "Throw Auto Aim", true);
  PickUpCrate();
  for (const auto& [range, target] : {std::pair{1, Vector2Int(8, 5)}, {0, {5, 5}}}) {
    Tuning().defaultThrowDistance = range;
    Press("L");
    EXPECT_EQ(CellOf(SceneManager::FindByName("Cell")->Position()), target);
    Press("L");
  }
}

TEST_F(HeroTest, PointingReachesTheWholeFloorAndLeavesAPing) {
  Enter(1, R"({ "template": "Pools/GlobalPool" })");
  Press("H");
  Play("hold D\nhold S\nwait 90\nrelease D\nrelease S");
  EXPECT_TRUE(game.Get<SceneObject>("Cell").IsActiveInHierarchy());
  Press("H");
  EXPECT_EQ(Hero().CurrentActivePing()->Position(), Cell(11, 0));
  const Ref<ParticleSystem> number =
      Hero().CurrentActivePing()->GetObject().FindChild("Rings")->FindChild("Number")->Find<ParticleSystem>();
  EXPECT_EQ(number->sprite->Name(), "Player1");
  EXPECT_EQ(number->ParticleCount(), 1);
  Press("L");
  EXPECT_EQ(State(), "Idle");
  EXPECT_FALSE(game.Get<SceneObject>("Cell").IsActiveInHierarchy());

  Press("H");
  Press("K");
  EXPECT_EQ(Hero().CurrentActivePing()->Position(), Cell(5, 5));
  EXPECT_EQ(State(), "Idle");
}

TEST_F(HeroTest, TheRingIsRoundWhatTheHandsWouldTakeAtAnyHeight) {
  Enter(2);
  Hero(2).Warp(Cell(5, 3));
  for (const float height : {0.0f, 0.8f}) {
    const Ref<GrabableComponent> crate = Crate(Cell(5, 4) + Vector3(0, height, 0));
    game.Step(5);
    int rings = 0;
    for (const auto& mark : SceneManager::FindAll<GrabableIndicator>()) {
      EXPECT_EQ(mark->Position(), crate->PlaceOfMark());
      rings += mark->FindBelow<SpriteRenderer>()->IsEnabled();
    }
    EXPECT_EQ(rings, 1) << "both see it, but one ring is enough";
    Destroy(&crate->GetObject());
  }
}

TEST_F(HeroTest, TheScrapThatTheHandsWouldTakeShowsThroughTheHero) {
  Enter();
  const auto scrap =
      Copy(AssetStore::Load<ProjectileScrapController>("ProjectileScrap/BasicScrap"), {.position = Cell(5, 5)});
  game.Step(5);
  const SpriteRenderer& copy = *game.Get<SceneObject>("Through").Find<SpriteRenderer>();
  EXPECT_TRUE(copy.GetSprite());
  EXPECT_EQ(copy.GetSprite(), scrap->Picture()->GetSprite());
  EXPECT_EQ(copy.Position(), scrap->Picture()->Position());
  Destroy(&scrap->GetObject());
  Crate(Cell(5, 5));
  game.Step(5);
  EXPECT_FALSE(copy.GetSprite());
}

TEST_F(HeroTest, ABoarderRightBehindAHeroShowsThroughThem) {
  const std::unique_ptr<Window> window = Window::Open({.width = 200, .height = 200, .isHidden = true});
  Enter(1, R"({ "name": "Eye", "position": [16.5, 21, -2.5], "rotation": [45, 0, 0], "components": {
      "Camera": { "orthographicSize": 2 }, "SeeThroughPrePass": {}, "GlowComposite": {} } })");
  RenderSystem::Current().SetWindow(window.get());
  const Ref<SceneObject> boarder = Copy(AssetStore::Load<SceneObject>("Enemy/Gremlin"));
  game.Step(2);
  const Vector3 face = Hero().itemGrabber()->itemCarrySlot->Position() + Vector3(0, -1.3f, 0);
  const Vector3 middle = Camera::Main()->WorldToScreenPoint(face);
  const auto changedPixels = [&](float behind) {
    boarder->SetPosition(Hero().Position() + Vector3(0, 0, behind));
    boarder->SetActive(false);
    const Picture without = RenderSystem::Current().TakePicture();
    boarder->SetActive(true);
    const Picture with = RenderSystem::Current().TakePicture();
    int changed = 0;
    for (int x = -10; x < 10; ++x)
      for (int y = -10; y < 10; ++y) {
        const int column = RoundToInt(middle.x) + x, row = 200 - RoundToInt(middle.y) + y;
        changed += with.At(column, row) != without.At(column, row);
      }
    return changed;
  };
  EXPECT_GT(changedPixels(0.5f), 200);
  EXPECT_EQ(changedPixels(4), 0);
  RenderSystem::Current().SetWindow(nullptr);
}

TEST_F(HeroTest, ARingShowsWhatABlowWouldHit) {
  Enter(
      1,
      R"({ "name": "Foe", "layer": "Enemy", "position": [16.5, 1, 13.4], "components": { "BoxCollider": {}, "DamageableComponent": {} } },
         { "name": "Lever", "tag": "Lever", "position": [27, 1, 27], "components": { "BoxCollider": {}, "DamageableComponent": {} } })");
  const Ref<SceneObject> ring = Hero().GetObject().FindChild("Blow")->FindChild("Ring");
  game.Step(5);
  EXPECT_TRUE(ring->IsActiveSelf());
  EXPECT_EQ(ring->Position(), game.Get<SceneObject>("Foe").Position());
  game.Get<SceneObject>("Foe").SetPosition({30, 1, 13.4f});
  game.Step(5);
  EXPECT_FALSE(ring->IsActiveSelf());
  Hero().Warp({25, 0, 27});
  game.Step(5);
  EXPECT_TRUE(ring->IsActiveSelf());
  EXPECT_EQ(ring->Position(), game.Get<SceneObject>("Lever").Position());
  Hero().SetDirection(Vector2(0, -1));
  PickUpCrate();
  EXPECT_FALSE(ring->IsActiveSelf());
}

TEST_F(HeroTest, ADirectionThatIsTappedTowardsTheEndOfABlowTurnsTheHeroAfterIt) {
  Enter();
  Hero().SetDirection(Vector2(0, -1));
  Play("press J\nwait 4\nhold W\nwait 4");
  ASSERT_EQ(State(), "Attacking");
  Play("release W\nwait 30");
  EXPECT_EQ(Hero().direction, Vector2(0, 1));
}

TEST_F(HeroTest, AGrabThatIsPressedDuringABlowOrRightAfterPuttingDownFollows) {
  Enter();
  const auto crate = Crate(Cell(5, 5) + Vector3(0, 0, -2));
  Play("press J\nwait 6");
  ASSERT_EQ(State(), "Attacking");
  Press("K");
  EXPECT_EQ(Hero().itemGrabber()->HeldItem(), crate);
  Play("press K\nwait 9");
  ASSERT_EQ(State(), "Dropping");
  EXPECT_FALSE(Hero().IsHoldingItem());
  Press("K");
  EXPECT_EQ(Hero().itemGrabber()->HeldItem(), crate);
}

TEST_F(HeroTest, ALungeCarriesAPunchFurther) {
  Enter();
  const auto reach = [&] {
    const Vector3 start = Hero().Position();
    Press("J");
    return Distance(start, Hero().Position());
  };
  const float plain = reach();
  BattleEffectVariable::Get()->AddEffectBool("test", "Player Weapon Movement Dash", true);
  Hero().SetActive(false);
  Hero().SetActive(true);
  game.StepSeconds(1.5f);
  EXPECT_GT(reach(), plain + 0.8f);
}

TEST_F(HeroTest, AnItemThatIsDestroyedInTheHandEndsTheAim) {
  Enter();
  const Ref<GrabableComponent> crate = PickUpCrate();
  bool holds = true;
  Hero().itemGrabber()->OnHoldItem += [&](bool isHolding) { holds = isHolding; };
  Press("L");
  Destroy(&crate->GetObject());
  game.Step(3);
  EXPECT_EQ(State(), "Idle");
  EXPECT_FALSE(holds);
}

TEST_F(HeroTest, EveryActionHasItsSound) {
  Enter(1, R"({ "template": "Audio/Sound" }, { "template": "Pools/GlobalPool" })");
  const auto expect = [&](const std::string& key, std::initializer_list<const char*> sounds) {
    Play("press " + key);
    List<std::string> missing(sounds.begin(), sounds.end());
    for (int frame = 0; frame < 120; ++frame, game.Step())
      missing.RemoveWhere([](const std::string& sound) { return Audio::Current().IsPlaying(sound); });
    for (const std::string& sound : missing) ADD_FAILURE() << key << " lacks " << sound;
  };
  expect("J", {"Swing"});
  expect("K", {"Reach"});
  Press("H");
  expect("H", {"Ping"});
  Press("L");
  Crate(Hero().Position() + Hero().rotatedTransform->Forward() * 2);
  expect("K", {"Pick Up"});
  expect("L", {"Wind Up"});
  expect("D", {"Aim Step"});
  expect("L", {"Wind Down"});
  expect("K", {"Put Down"});
  Press("K");
  Press("L");
  expect("J", {"Throw"});
  BattleEffectVariable::Get()->AddEffectBool("test", "Slamdunk Scrap", true);
  PickUpCrate();
  Press("L");
  Press("A");
  expect("J", {"Dash", "Stomp"});
}

TEST_F(HeroTest, HeroesOnOneSpotAreDrawnSideBySide) {
  Enter(2);
  const auto drawnAt = [&](int player) { return Hero(player).visual->Child(0)->FindChild("Picture")->Position().x; };
  Hero(2).Warp(Hero(1).Position());
  game.StepSeconds(1);
  EXPECT_LT(Distance(Hero(1).Position(), Hero(2).Position()), 0.1f);
  EXPECT_GT(std::abs(drawnAt(1) - drawnAt(2)), 2);
  for (const int player : {1, 2})
    EXPECT_NEAR(Hero(player).GetObject().FindChild("Yours")->Position().x, drawnAt(player), 0.01f);
  Hero(2).Warp(Cell(1, 1));
  game.StepSeconds(1);
  for (const int player : {1, 2}) EXPECT_FLOAT_EQ(drawnAt(player), Hero(player).Position().x);
}

TEST_F(HeroTest, ThePinOverAHeroHidesNothingTheyHold) {
  Enter(2);
  const Ref<SceneObject> pin = Hero().GetObject().FindChild("Yours")->FindChild("Pointer");
  EXPECT_TRUE(pin->IsActiveSelf());
  PickUpCrate();
  EXPECT_FALSE(pin->IsActiveSelf());
}

TEST_F(HeroTest, FourHeroesOnTwoCellsHideNobody) {
  Enter(4);
  const Vector3 place = Cell(5, 5);
  const Vector3 asides[] = {{}, {3, 0, 0.3f}, {0.2f, 0, 0.5f}, {2.8f, 0, 0}};
  for (int player = 1; player <= 4; ++player) Hero(player).Warp(place + asides[player - 1]);
  game.StepSeconds(1);
  List<float> drawn;
  for (int player = 1; player <= 4; ++player)
    drawn.Add(Hero(player).visual->Child(0)->FindChild("Picture")->Position().x);
  std::ranges::sort(drawn);
  for (int i = 1; i < 4; ++i) EXPECT_GT(drawn[i] - drawn[i - 1], 2);
}

TEST_F(HeroTest, TheRangeIsOutlinedWhereANeighbourIsOutOfIt) {
  const auto tile =
      Copy(AssetStore::Load<SceneObject>("Character/Prefab_Character_Cursor"))->FindBelow<ThrowLimitGridView>(true);
  const Ref<SceneObject> corner = tile->GetObject().FindChild("NorthEast");
  struct Case {
    List<Vector2Int> inRange;
    std::string sprite;
    float turn;
  };
  for (const Case& c : {Case{{{0, 0}}, "RangeCorner", 0},
                        {{{0, 0}, {1, 0}}, "RangeEdge", 0},
                        {{{0, 0}, {0, 1}}, "RangeEdge", 270},
                        {{{0, 0}, {0, 1}, {1, 0}}, "RangeNotch", 0}}) {
    tile->SetIndicator({}, c.inRange);
    EXPECT_EQ(corner->Find<SpriteRenderer>()->GetSprite()->Name(), c.sprite);
    EXPECT_NEAR(corner->LocalEulerAngles().z, c.turn, 0.01f);
  }
  tile->SetIndicator({}, {{1, 0}});
  EXPECT_FALSE(corner->IsActiveSelf());
}

// Blows

TEST_F(HeroTest, SpinningWeaponsHurtWhatIsNearButNotTheirHoldersSide) {
  Enter(2, std::string(kDummy) + R"(,
    { "template": "Crate", "name": "Fan", "position": [16.5, 0, 15], "components": { "RotateWeapon": { "radius": 9, "damage": 3 } } },
    { "name": "Star", "position": [3, 1, 3], "components": { "Rigidbody": { "isKinematic": true },
      "SphereCollider": { "isTrigger": true }, "Morningstar": { "_damage": 2, "_knockback": 5 } } })");
  CountHits();
  Press("K");
  Hero(2).Warp(Hero().Position() + Vector3::Right() * 3);
  game.Step(2);
  game.Get<RotateWeapon>("Fan").RotateAttack();
  EXPECT_EQ(hits, std::vector(2, 3));
  EXPECT_EQ(State(2), "Idle");
  EXPECT_EQ(State(), "IdleCarrying");
  game.Get<SceneObject>("Star").SetPosition(Hero().Position() + Vector3(-0.8f, 1, 0));
  game.Step(15);
  EXPECT_EQ(State(), "Staggered");
  EXPECT_GT(Hero().Position().x, 16.8f);
}

TEST_F(HeroTest, AHoleStraightAheadIsMeantRatherThanAPieceAside) {
  Enter(1, R"({ "name": "Leak", "position": [16.5, 0.5, 20.4], "components": {
    "BoxCollider": { "isTrigger": true, "size": [2, 0.4, 2] }, "ChannelableComponent": {} } })");
  Hero().SetDirection(Vector2(0, 1));
  const auto crate = Crate(Hero().Position() + Vector3(-1.9f, 0, 1));
  game.Step(30);
  ChannelableComponent& leak = game.Get<ChannelableComponent>("Leak");
  EXPECT_EQ(Hero().GetNearestGrabable(), &leak);

  crate->SetActive(false);
  leak.SetPosition(Hero().Position() + Vector3(0, 0, 5.2f));
  AssetStore::Current().AddTemplate("Planter", R"({ "components": {
    "NavMeshObstacle": { "center": [0, 1, 0], "size": [2.4, 2, 2.4], "carving": true } } })");
  const auto planter =
      Copy(AssetStore::Load<SceneObject>("Planter"), {.position = Hero().Position() + Vector3(0, 0, 2.5f)});
  game.Step(30);
  EXPECT_FALSE(Hero().GetNearestGrabable()) << "something is in the way";
  planter->SetActive(false);
  game.Step(30);
  Play("hold K\nwait 30");
  EXPECT_TRUE(leak.IsCurrentlyInteracted()) << "half a step too far";
  EXPECT_LT(Distance(leak.Position(), Hero().Position()), 4);

  Play("release K\nwait 30");
  leak.SetPosition(Hero().Position() + Vector3(4.6f, 0, 4.6f));
  Hero().SetDirection(Vector2(1, 1).Normalized());
  game.Step(30);
  EXPECT_FALSE(Hero().GetNearestGrabable()) << "no press would reach it";
}

TEST_F(HeroTest, WhatIsMarkedBeforeABlowThatTurnsTheHeroStaysSoWhileTheyStand) {
  Enter(1, kDummy);
  struct Case {
    const char* script;
    bool isOneBehind, takesMarked;
  };
  for (const Case& each : {Case{"press J\nwait 50\npress K", false, true},
                           {"press J\nwait 12\npress K", false, true},
                           {"press J\nwait 3\npress K", false, true},
                           {"press J\nwait 50\npress K", true, false},
                           {"press J\nwait 50\nhold S\nwait 2\nrelease S\nwait 2\npress K", false, false}}) {
    SCOPED_TRACE(each.script);
    Hero().Warp(Cell(5, 5));
    Hero().SetDirection({0, 1});
    const auto marked = Crate(Cell(5, 5) + Vector3(1.6f, 0, 2.8f));
    const auto behind = each.isOneBehind ? Crate(Cell(5, 5) + Vector3(0, 0, -3)) : nullptr;
    game.Step(30);
    ASSERT_EQ(Hero().controller_->SeenItem(), marked);
    Play(each.script);
    game.StepSeconds(1);
    EXPECT_LT(Hero().direction.y, 0) << "the blow has turned the hero";
    EXPECT_EQ(Hero().itemGrabber()->HeldItem() == marked, each.takesMarked);
    for (const Ref<GrabableComponent>& crate : {marked, behind})
      if (crate) Destroy(crate->GetTransform());
    game.StepSeconds(1);
  }
}

TEST_F(HeroTest, APunchAtABoarderLeavesTheMachineInBetweenAlone) {
  Enter(
      1,
      R"({ "name": "Machine", "position": [16.5, 1, 14.6], "components": { "BoxCollider": {}, "DamageableComponent": {} } },
              { "name": "Foe", "layer": "Enemy", "position": [16.5, 1, 13.4], "components": { "BoxCollider": {}, "DamageableComponent": {} } })");
  int worked = 0, struck = 0;
  game.Get<DamageableComponent>("Machine").SetOnDamage([&] { ++worked; });
  game.Get<DamageableComponent>("Foe").SetOnDamage([&] { ++struck; });
  Hero().SetDirection(Vector2(0, -1));
  Play("press J\nwait 20");
  EXPECT_EQ(std::pair(worked, struck), std::pair(0, 1));
  game.Get<SceneObject>("Foe").SetActive(false);
  Play("press J\nwait 20");
  EXPECT_EQ(worked, 0) << "it was one blow more than the boarder took";
  game.StepSeconds(1);
  Press("J");
  EXPECT_EQ(std::pair(worked, struck), std::pair(1, 1));
}

TEST_F(HeroTest, APunchHitsEachColliderInFrontOncePerSwing) {
  Enter(1, kDummy);
  CountHits();
  Hero().GetWeapon()->static1.damage = 10;
  Hero().GetWeapon()->static1.movementCurve = {};
  Hero().GetWeapon()->static1.knockback = 0;
  AddEffect("Player Damage Addition Percentage", 0.25);
  AddEffect("Player Damage Addition", 2);
  Press("J");
  Press("J");
  EXPECT_EQ(hits, std::vector(4, 14));  // 14.5 goes to the even side
  EXPECT_EQ(State(), "Idle");

  for (const Vector2 facing : {Vector2(1, 0), {-1, 0}, {0, 1}, {1, 1}, {1, -1}}) {
    for (const float side : {1.0f, -1.0f}) {  // it turns to what is behind
      hits.clear();
      Hero().SetDirection(facing.x, facing.y);
      game.Get<SceneObject>("Dummy").SetPosition(
          Hero().Position() + Vector3(facing.x, 0, facing.y).Normalized() * side * 2.4f + Vector3::Up());
      Press("J");
      EXPECT_EQ(hits.size(), 2u) << facing.x << " " << facing.y << " " << side;
    }
  }
}

TEST_F(HeroTest, APunchThatIsPressedDuringABlowOrAStaggerFollowsIt) {
  Enter();
  int swings = 0;
  Hero().GetWeapon()->OnSwingAttack += [&] { ++swings; };
  Play("press J\nwait 4\npress J\nwait 40");
  EXPECT_EQ(swings, 2);
  Hero().ExternalStagger();
  Play("wait 20\npress J\nwait 40");
  EXPECT_EQ(swings, 3);
  Hero().ExternalStagger();
  Play("wait 2\npress J\nwait 60");
  EXPECT_EQ(swings, 3) << "it was pressed long before";
}

TEST_F(HeroTest, TheWeaponTakesRequestsByPhase) {
  Enter();
  Weapon& weapon = *Hero().GetWeapon();
  weapon.static1.tAnticipation = weapon.static1.tAction = weapon.static1.tOvershoot = 0.5f;
  int swings = 0, completed = 0, interrupted = 0;
  weapon.OnSwingAttack += [&] { ++swings; };
  const auto attack = [&] { weapon.Attack([&] { ++completed; }, DamageSourceType::Normal); };
  attack();
  for (const bool isInAction : {false, true}) {
    game.StepSeconds(0.35f);
    attack();
    EXPECT_FALSE(weapon.TryHeavyAttack());
    EXPECT_EQ(weapon.Interrupt("Dodge", {}), isInAction);
  }
  game.StepSeconds(0.5f);
  EXPECT_EQ(swings, 1);
  attack();  // in the overshoot
  game.StepSeconds(2);
  EXPECT_EQ(swings, 2);
  EXPECT_EQ(completed, 1);

  attack();
  game.StepSeconds(0.7f);
  weapon.Interrupt("Dodge", [&] { ++interrupted; });
  game.StepSeconds(2);
  EXPECT_EQ(interrupted, 1);
  EXPECT_EQ(completed, 1);
}

TEST_F(HeroTest, TheWeaponsOwnMachineStartsAndEndsSwings) {
  Enter();
  Weapon& weapon = *Hero().GetWeapon();
  weapon.static2.damage = 77;
  std::vector<int> dealt;
  weapon.onAttack += [&](int damage) { dealt.push_back(damage); };
  EXPECT_FALSE(weapon.Transition("Idle"));
  for (int i = 0; i < 2; ++i) {
    EXPECT_TRUE(weapon.Transition("Attack"));
    game.StepSeconds(1);
  }
  EXPECT_TRUE(weapon.Transition("Attack"));
  EXPECT_TRUE(weapon.Transition("Idle"));
  game.StepSeconds(1);
  EXPECT_EQ(dealt, std::vector({weapon.static1.damage, 77}));
}

TEST_F(HeroTest, AHeroWhoIsHiddenForAWhileIsNotStuckInWhatTheyDid) {
  Enter();
  const auto swing = [&] { Press("J", 0); };
  const auto stagger = [&] { Hero().TryGetDamaged(1); };
  const auto walk = [&] { Hero().CharacterActionController_->CommandMoveTo(Cell(7, 5), {}, 1); };
  struct Case {
    std::function<void()> begin;
    std::function<void(bool)> show;
  };
  for (const auto& [begin, show] : {Case{swing, [&](bool isShown) { Hero().ToggleVisual(isShown); }},
                                    {swing, [&](bool isShown) { Hero().SetActive(isShown); }},
                                    {stagger, [&](bool isShown) { Hero().SetActive(isShown); }},
                                    {walk, [&](bool isShown) { Hero().SetActive(isShown); }}}) {
    begin();
    game.Step(3);
    show(false);
    game.StepSeconds(2);
    show(true);
    game.StepSeconds(2);
    const Vector3 place = Hero().Position();
    Press("A", 0.2f);
    Play("hold A\nwait 20\nrelease A\nwait 20");
    EXPECT_LT(Hero().Position().x, place.x - 1);
    EXPECT_EQ(State(), "Idle");
  }
}

TEST_F(HeroTest, AnEnemyWearsArmourUntilItsActionEnds) {
  Enter();
  Weapon& weapon = *Hero().GetWeapon();
  const Ref<SceneObject> body = Hero().GetGameObject();
  body->Add<EnemyBehaviour>();  // all that a weapon asks of its wielder
  weapon.static1.tAnticipation = weapon.static1.tAction = weapon.static1.tOvershoot = 0.5f;
  for (const bool hasPattern : {false, true}) {
    if (hasPattern) weapon.OverrideSuperArmor(Crate({})->GetObject().Add<SuperArmor>());
    weapon.Attack({}, DamageSourceType::Normal);
    game.StepSeconds(0.8f);
    EXPECT_FALSE(SuperArmor::CanBeStaggered(body, DamageSourceType::Normal));
    EXPECT_EQ(SuperArmor::ReduceDamage(body, DamageSourceType::Normal, 5), hasPattern ? 0 : 5);
    game.StepSeconds(0.4f);
    EXPECT_FALSE(body->Find<SuperArmor>());
  }
}

TEST_F(HeroTest, ADodgeProbeListsWhatIsInTheWayFromTheFarEndBack) {
  game.Load(R"([
    { "name": "Probe", "components": { "CapsuleCollider": { "enabled": false }, "TeleportDetectorView": { "Collider": "." } } },
    { "name": "Near", "position": [3, 0, 0], "components": { "BoxCollider": {} } },
    { "name": "Far", "position": [7, 0, 0], "components": { "BoxCollider": {} } },
    { "name": "Beyond", "position": [13, 0, 0], "components": { "BoxCollider": {} } } ])");
  TeleportDetectorView& probe = game.Get<TeleportDetectorView>("Probe");
  probe.Teleport({1, 0}, 10);
  std::string names;
  for (const Ref<Collider>& hit : probe.HittedObject) names += hit->Name();
  EXPECT_EQ(names, "FarNear");
}

TEST_F(HeroTest, ArmourCountsByKindAndTheStrongestWins) {
  game.Load(R"([{ "name": "Body", "components": {
    "SuperArmor": { "damageReduction": 0.5, "isStaggerable": true },
    "SuperArmor#2": { "damageReduction": 0.75, "affectedSource": ["Heavy"], "isStaggerAttacker": true, "attackerKnockback": 4 },
    "SuperArmor#3": { "isArmorActive": false, "attackerKnockback": 9 } } }])");
  const Ref<SceneObject> body = &game.Get<SceneObject>("Body");
  using enum DamageSourceType;
  for (const auto& [kind, damage, punishes] : {std::tuple{Nothing, 5, false}, {Normal, 2, false}, {Heavy, 1, true}}) {
    EXPECT_EQ(SuperArmor::ReduceDamage(body, kind, 5), damage);
    EXPECT_EQ(SuperArmor::GetAttackerStaggerValue(body, kind), punishes);
    EXPECT_EQ(SuperArmor::CanBeStaggered(body, kind), !punishes);
  }
  EXPECT_EQ(SuperArmor::GetReflectedKnockbackValue(body), 4);
}

TEST_F(HeroTest, HealthFallsOnlyWhileStunnedByArmour) {
  Enter(1, kDummy);
  Tuning().characterHealthValue = 4;
  const int full = Hero().currentHealth();
  Hero().TryGetDamaged(7);
  EXPECT_EQ(State(), "Staggered");
  game.StepSeconds(1);
  EXPECT_EQ(Hero().currentHealth(), full);

  game.Get<SceneObject>("Dummy").Add<SuperArmor>()->isStaggerAttacker = true;
  Press("J", 0.1f);
  EXPECT_EQ(State(), "Staggered");
  EXPECT_EQ(Hero().TryGetDamaged(7), DamageHitInfo::success);
  EXPECT_EQ(Hero().TryGetDamaged(7), DamageHitInfo::ignored);
  EXPECT_EQ(Hero().currentHealth(), full - 2);
  Hero().GetHealed(9);
  EXPECT_EQ(Hero().currentHealth(), full);
}

TEST_F(HeroTest, AKnockbackMovesTheHeroAndProlongsTheStagger) {
  Enter();
  Tuning().knockbackDamping = 0.5f;
  Hero().TryGetDamaged(1);
  Hero().GetKnockbacked({10, 5, 0});
  Hero().GetKnockbacked({0, 0, 0.5f});  // a nudge does not end it
  game.Step(90);
  EXPECT_EQ(State(), "Staggered");
  game.Step(20);
  EXPECT_EQ(State(), "Idle");
  EXPECT_NEAR(Hero().Position().x, 16.5f + 8.25f, 0.3f);
}

TEST_F(HeroTest, ANudgeGoesAsFarOnAFastScreen) {
  Enter();
  const auto way = [&](float frame) {
    const float start = Hero().Position().x;
    Hero().GetKnockbacked({2, 0, 0});
    game.StepSeconds(1, frame);
    return Hero().Position().x - start;
  };
  const float usual = way(1 / 60.0f);
  EXPECT_GT(usual, 0.2f);
  EXPECT_NEAR(way(1 / 240.0f), usual, usual * 0.15f);
}

TEST_F(HeroTest, APushMovesAHeroWhoCanWalkNoFurther) {
  Enter();
  Hero().GetKnockbacked({8, 0, 0});
  game.StepSeconds(1.5f);
  EXPECT_NEAR(Hero().Position().x, 16.5f + 8 / Tuning().knockbackDamping, 0.3f);
}

TEST_F(HeroTest, ADownedHeroGetsUpBesideAHealthyFriendOrInTime) {
  Enter(2);
  Hero(2).Warp(Hero().Position() + Vector3(2, 0, 0));
  for (const int friendsHealth : {2, 1}) {
    Hero(2).SetCurrentHealth(friendsHealth);
    Hero().ExternalStagger();
    Hero().TryGetDamaged(100);
    game.StepSeconds(2);
    if (friendsHealth == 1) {
      EXPECT_EQ(State(), "Down");
      EXPECT_EQ(Hero().animator()->StateName(), "down");
      Play("hold A\nwait 20");
      EXPECT_NEAR(Hero().GetVelocity().x, -Tuning().moveVelocityLimping, 0.01f);
      Play("release A");
      game.StepSeconds(Tuning().reviveTimer);
    }
    EXPECT_EQ(State(), "Idle");
    EXPECT_EQ(Hero().currentHealth(), 1);
    EXPECT_FALSE(Hero().Health().isInvulnerable);
  }
  Hero(2).SetCurrentHealth(5);
  Hero().Revive(&Hero(2), false);
  EXPECT_EQ(Hero().currentHealth(), 2);
  EXPECT_EQ(Hero(2).currentHealth(), 3);
}

TEST_F(HeroTest, NoMashingOfButtonsLeavesAHeroStuckOrAnItemLost) {
  Enter(1, kDummy);
  List<Ref<GrabableComponent>> crates;
  for (int x = 1; x < 12; x += 2)
    for (int y = 1; y < 12; y += 3) crates.Add(Crate(Cell(x, y)));
  Random dice(7);
  const char* keys[] = {"W", "A", "S", "D", "J", "K", "K", "L", "I", "H"};
  for (int turn = 0; turn < 1200; ++turn) {
    const char* key = keys[dice.Range(0, 10)];
    Play(fmt::format("hold {0}\nwait {1}\nrelease {0}\nwait 1", key, dice.Range(1, 14)));
    if (dice.Range(0, 40) == 0) Hero().TryGetDamaged(1);
  }
  Hero().TryGetDamaged(1);
  game.StepSeconds(5);
  EXPECT_EQ(State(), "Idle");
  EXPECT_EQ(Hero().movementStateMachine()->ActiveStateName(), "Idle");
  for (const auto& crate : crates)
    EXPECT_TRUE(!crate->isInteracted && !crate->airborne() && crate->Position().y < 0.1f);
}

// The record that peers exchange

TEST_F(HeroTest, APlayerRecordReadsBackAndAnUnsoundOneDoesNot) {
  using Manager = GameplayPlayerCharacterManager;
  const std::string text = Manager::SetPlayerDataVariable(1, 1, "", "Wren", true, {1, 0.5f, 0, 1}, 2);
  EXPECT_EQ(text, "1#1##Wren#1|1#0.5#0#1|2");
  const auto record = Manager::ReadPlayerRecord(text + "|more");
  ASSERT_TRUE(record);
  EXPECT_EQ(record->networkId, 2);
  EXPECT_EQ(record->data->usedCharacter(), "Wren");
  EXPECT_TRUE(record->data->isUsingMixer());
  EXPECT_EQ(record->data->GetPlayerColor(), Color(1, 0.5f, 0, 1));
  for (const char* bad : {"", "1#1##Wren#1|1#0.5#0#1", "1#1##Wren|1#0.5#0#1|2", "x#1##Wren#1|1#0.5#0#1|2",
                          "1#1##Wren#1|1#0,5#0#1|2", "1#9##Wren#1|1#0.5#0#1|2", "1#1##../Theme/Bar#1|1#0.5#0#1|2"})
    EXPECT_FALSE(Manager::ReadPlayerRecord(bad)) << bad;
}

}  // namespace
}  // namespace gearlock
