#include "engine/audio/Audio.h"
#include "engine/physics/Collider.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/character/CharacterFSM.h"
#include "game/character/CharacterHealth.h"
#include "game/character/CharacterMovement.h"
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
    EXPECT_EQ(Hero(player).Health().currentHealth(), Tuning().maxCharacterHealth);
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
  EXPECT_NEAR(Hero().Movement().GetVelocity().x, Tuning().moveVelocity, 0.01f);
  EXPECT_EQ(Hero().animator()->StateName(), "run");
  EXPECT_EQ(Hero().visual->LocalScale().x, -1);
  Play("release D\nwait 30");
  EXPECT_EQ(Hero().Movement().GetVelocity(), Vector3());
  EXPECT_EQ(Hero().animator()->StateName(), "idle");
  Play("hold D\nwait 300\nrelease D");
  EXPECT_NEAR(Hero().Position().x, 35.5f, 0.5f);
}

TEST_F(HeroTest, SpeedFollowsTheBattleEffects) {
  Enter();
  Tuning().moveVelocity = 10;
  AddEffect("Player Speed Addition On Carry", 3);
  AddEffect("Player Speed Addition On Carry Percentage", -2);
  AddEffect("Player Speed Addition Percentage", 0.5);
  AddEffect("Player Speed Addition", 1);
  AddEffect("Player Speed Multiplier", 2);
  EXPECT_FLOAT_EQ(Hero().Movement().GetCurrentPlayerSpeed(), (15 + 1) * 2);
  Play("hold A\nwait 40\nrelease A\nwait 40");
  PickUpCrate();
  EXPECT_FLOAT_EQ(Hero().Movement().GetCurrentPlayerSpeed(), (3 + 0.1f + 1) * 2);
}

TEST_F(HeroTest, TwoHeroesCannotPartBeyondThePicture) {
  Enter(2, R"({ "name": "Camera", "rotation": [45, 0, 0], "components": { "Camera": { "orthographicSize": 3 } } })");
  Play("hold D\nwait 120\nrelease D");
  EXPECT_NEAR(Hero().Position().x - Hero(2).Position().x, Hero().Movement().characterMaxDistance.x, 0.5f);
  Play("hold A\nwait 20");
  EXPECT_LT(Hero().Movement().GetVelocity().x, -1);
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
  Hero().Movement().SetSlipperyState(true);
  Play("hold D\nwait 45\nrelease D\nwait 2");
  const float letGoAt = Hero().Position().x;
  game.StepSeconds(1);
  EXPECT_GT(Hero().Position().x, letGoAt + 2);
  EXPECT_EQ(Hero().Movement().GetVelocity(), Vector3());

  PauseExtension::GetPauseVariable()->SetValue(true);
  Press("J", 0);
  EXPECT_EQ(State(), "Idle");
}

TEST_F(HeroTest, SlidesAsFarOnASlowMachine) {
  Enter();
  Hero().Movement().SetSlipperyState(true);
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
    if (flag)
      flag->SetValue(isOpen);
    else
      question.SetActive(isOpen);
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
  Press("D");
  expect("J", {"Throw"});
  BattleEffectVariable::Get()->AddEffectBool("test", "Slamdunk Scrap", true);
  PickUpCrate();
  Press("L");
  Press("A");
  expect("J", {"Dash", "Stomp"});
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
