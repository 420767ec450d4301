#include "engine/audio/Audio.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Picture.h"
#include "engine/render/RenderSystem.h"
#include "engine/render/Window.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/character/CharacterFSM.h"
#include "game/character/control/CharacterActionController.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/data/registry/PauseExtension.h"
#include "game/gameplay/damage/DamageableComponent.h"
#include "tests/game/character/HeroYard.h"

namespace gearlock {
namespace {

struct HeroTest : HeroYard {};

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
  AssetStore::Current().AddTemplate("Belt", R"({ "template": "Crate", "components": {
    "NavMeshObstacle": { "center": [0, 1, 0], "size": [2.4, 2, 2.4], "carving": true } } })");
  const auto planter = AssetStore::Load<SceneObject>("Planter"), machine = AssetStore::Load<SceneObject>("Machine"),
             belt = AssetStore::Load<SceneObject>("Belt"), fire = AssetStore::Load<SceneObject>("Stage/Hazards/Fire");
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
                                                   {"half a cell behind the corner", planter, 0.4f, 32, true, {}},
                                                   {"coming for a belt there", belt, 0.4f, 32, false, {}},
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

TEST_F(HeroTest, ASlantedStickLeadsRoundACornerAsWell) {
  Enter();
  AssetStore::Current().AddTemplate("Planter", R"({ "components": {
    "NavMeshObstacle": { "center": [0, 1, 0], "size": [2.4, 2, 2.4], "carving": true } } })");
  Copy(AssetStore::Load<SceneObject>("Planter"), {.position = Cell(6, 6)});
  for (const float side : {-1.0f, 1.0f}) {
    const Vector3 start = Cell(6, 6) + Vector3(-3, 0, side);
    Hero().Warp(start);
    Play(fmt::format("pad 1 plug\nwait 10\npad 1 axis leftx 0.95\npad 1 axis lefty {}\nwait 35", -0.3f * side));
    EXPECT_GT(Hero().Position().x - start.x, 3) << "from side " << side;
    game.Step(20);
  }
}

TEST_F(HeroTest, WhoeverPushesOnceMoreGoesRoundAnObstacleSooner) {
  Enter();
  AssetStore::Current().AddTemplate("Planter", R"({ "components": {
    "NavMeshObstacle": { "center": [0, 1, 0], "size": [2.4, 2, 2.4], "carving": true } } })");
  Copy(AssetStore::Load<SceneObject>("Planter"), {.position = Cell(6, 6)});
  const Vector3 start = Cell(6, 6) + Vector3(-3, 0, 0.3f);
  for (const auto& [pause, passes] : {std::pair(15, true), {90, false}}) {
    Hero().Warp(start);
    Play(fmt::format("wait 10\nhold D\nwait 30\nrelease D\nwait {}\nhold D\nwait 34\nrelease D\nwait 90", pause));
    EXPECT_EQ(Hero().Position().x - start.x > 3, passes) << pause << " frames between";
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

// Looks and sounds

TEST_F(HeroTest, ABoarderOrScrapRightBehindAHeroShowsThroughThem) {
  const std::unique_ptr<Window> window = Window::Open({.width = 200, .height = 200, .isHidden = true});
  Enter(1, R"({ "name": "Eye", "position": [16.5, 21, -2.5], "rotation": [45, 0, 0], "components": {
      "Camera": { "orthographicSize": 2 }, "SeeThroughPrePass": {}, "GlowComposite": {} } })");
  RenderSystem::Current().SetWindow(window.get());
  Ref<SceneObject> thing;
  const Vector3 face = Hero().itemGrabber()->itemCarrySlot->Position() + Vector3(0, -1.3f, 0);
  const Vector3 middle = Camera::Main()->WorldToScreenPoint(face);
  const auto changedPixels = [&](float behind) {
    thing->SetPosition(Hero().Position() + Vector3(0, 0, behind));
    thing->SetActive(false);
    const Picture without = RenderSystem::Current().TakePicture();
    thing->SetActive(true);
    const Picture with = RenderSystem::Current().TakePicture();
    int changed = 0;
    for (int x = -10; x < 10; ++x)
      for (int y = -10; y < 10; ++y) {
        const int column = RoundToInt(middle.x) + x, row = 200 - RoundToInt(middle.y) + y;
        changed += with.At(column, row) != without.At(column, row);
      }
    return changed;
  };
  for (const auto& [name, near] : {std::pair("Enemy/Gremlin", 0.5f), std::pair("ProjectileScrap/BasicScrap", 1.5f)}) {
    thing = Copy(AssetStore::Load<SceneObject>(name));
    game.Step(2);
    EXPECT_GT(changedPixels(near), 200) << name;
    EXPECT_EQ(changedPixels(5), 0) << name;
    Destroy(thing);
    game.Step();
  }
  RenderSystem::Current().SetWindow(nullptr);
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
