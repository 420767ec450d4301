/*
 * Checks how a tank looks and moves in the scene: which model it shows, how it drives, and which
 * animation, colour and speed it ends up with. The views follow the data of a tank slot, so tests
 * change the slot or call the view and then let frames pass. The last test repeats the view's main
 * actions on a host and looks at the result on its clients.
 */
#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"
#include "game/battle/view/TankEffectView.h"
#include "game/battle/view/TankView.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/effects/SpriteRecolor.h"
#include "tests/game/replication/MirrorRoom.h"

namespace gearlock {
namespace {

// The game is declared before the view and so outlives it. The slot is filled before the scene
// loads, since the view is told not to replace the tank by itself at its start.
struct TankViewTest : testing::Test {
  TankViewTest() {
    TankData::GetEnemyTank()->SetTank("Rust Bucket");
    game.Load(R"([ { "name": "Tank", "components": { "TankView": {
      "_onInitForceReplaceTank": false, "_model": { "_data": "Game/Variable/TankData/Tank Enemy" } } } } ])");
    game.Step();
    view = &game.Get<TankView>("Tank");
  }

  TestGame game{WithContent()};
  Ref<TankView> view;
};

// The slot object is switched off while the data changes, so it is the check on being shown again
// that has to set its child.
TEST_F(TankViewTest, WhatBelongsToATankShowsOnlyWhileItsSlotHoldsOne) {
  game.Load(
      R"([ { "name": "Slot", "components": { "TankCheckerIsExist": { "_tankdata": "Game/Variable/TankData/Tank Ally" } },
    "children": [ { "name": "Flag" } ] } ])");
  const Ref<SceneObject> slot = &game.Get<SceneObject>("Slot");
  for (const bool holdsOne : {false, true}) {
    slot->SetActive(false);
    holdsOne ? TankData::GetAllyTank()->SetTank("Thornback") : TankData::GetAllyTank()->Clear();
    slot->SetActive(true);
    EXPECT_EQ(slot->Children().First()->IsActiveSelf(), holdsOne);
  }
}

// The camera sees 5 up and 5 * aspect to the side, so its top left corner is (-5 * aspect, 5). The
// offset (1, -2) leads to (1 - 5 * aspect, 3). The scale is the aspect divided by the default
// ratio of 1.
TEST_F(TankViewTest, APlaceIsMeasuredFromACornerOfTheCamerasView) {
  game.Load(R"([ { "name": "Eye", "components": { "Camera": { "orthographicSize": 5 } } },
    { "name": "Place", "components": { "UITankPositionView": { "cam": "/Eye", "anchorType": "topLeft", "anchorPos": [1, -2],
      "isScaleWithHorizontal": true, "defaultScreenRatio": [1, 1] } } } ])");
  game.Step();
  const float aspect = game.Get<Camera>("Eye").Aspect();
  const SceneObject& place = game.Get<SceneObject>("Place");
  EXPECT_NEAR(Distance(place.Position(), Vector3(1 - 5 * aspect, 3, 0)), 0, 0.001f);
  EXPECT_FLOAT_EQ(place.LocalScale().y, aspect);
}

// Naming the same tank again must not rebuild the model, which would lose its state. After another
// tank the old model is gone a frame later, and the reference to it turns false. A view without a
// slot no longer follows the data and shows no model.
TEST_F(TankViewTest, FollowsItsSlotAndKeepsAVisualThatStillFits) {
  const Ref<SceneObject> first = view->CurrentTankModel();
  TankData::GetEnemyTank()->SetTank("Rust Bucket");
  EXPECT_EQ(view->CurrentTankModel(), first);
  TankData::GetEnemyTank()->SetTank("Thornback");
  game.Step();
  EXPECT_FALSE(first);
  EXPECT_EQ(view->CurrentTankModel()->Name(), "Thornback(Clone)");
  view->Init(nullptr);
  TankData::GetEnemyTank()->SetTank("Rust Bucket");
  EXPECT_FALSE(view->CurrentTankModel());
}

// The pause must hold the tank at exactly the same place, and afterwards the drive goes on along
// the rest of the path. The callback comes once for the whole path, not for each of its points.
TEST_F(TankViewTest, DrivesAlongAPathRestsInThePauseAndStopsAtItsEnd) {
  int arrivals = 0;
  view->MoveTo(List<Vector3>{{0, 0, 0}, {10, 0, 0}, {10, 0, 10}}, 0, [&] { ++arrivals; });
  game.StepSeconds(0.5f);
  EXPECT_EQ(view->TankAnimator()->StateName(), "Tank_Walk");
  PauseExtension::GetPauseVariable()->SetValue(true);
  const Vector3 paused = view->Position();
  game.StepSeconds(1);
  EXPECT_EQ(view->Position(), paused);
  PauseExtension::GetPauseVariable()->SetValue(false);
  game.StepSeconds(5);
  EXPECT_EQ(arrivals, 1);
  EXPECT_LT(Distance(view->Position(), {10, 0, 10}), 0.3f);
  EXPECT_EQ(view->TankAnimator()->StateName(), "Tank_Idle");
}

// Stopping drops the callback of the first move, and the second, begun in the same frame, must
// neither revive it nor lose its own.
TEST_F(TankViewTest, AStoppedMoveNeverArrivesAlsoWhenTheNextBeginsAtOnce) {
  int first = 0, second = 0;
  view->MoveTo(List<Vector3>{{10, 0, 0}, {20, 0, 0}}, 0, [&] { ++first; });
  game.StepSeconds(0.5f);
  view->ForceStopMove();
  view->MoveTo(Vector3(-5, 0, 0), 0, [&] { ++second; });
  game.StepSeconds(6);
  EXPECT_EQ(first, 0);
  EXPECT_EQ(second, 1);
  EXPECT_NEAR(view->Position().x, -5, 0.3f);
}

// Hiding ends the drive for good. The animation and the trail of wind have to be reset too, or the
// tank would seem to drive on the spot.
TEST_F(TankViewTest, StandsStillWhenItIsShownAgainAfterItWasHiddenOnItsWay) {
  view->MoveTo(List<Vector3>{{10, 0, 0}, {20, 0, 0}}, 0);
  game.StepSeconds(0.5f);
  const Ref<SceneObject> wind = view->FindBelow<TankEffectView>()->GetObject().FindChild("Trail");
  view->SetActive(false);
  game.Step();
  view->SetActive(true);
  game.StepSeconds(0.5f);
  EXPECT_EQ(view->TankAnimator()->StateName(), "Tank_Idle");
  EXPECT_FALSE(wind->IsActiveSelf());
}

// A one-time animation must raise its stomp once, although 3 seconds pass.
TEST_F(TankViewTest, AnEnemyStompsOnceAndDiesDarkAndSlow) {
  int stomps = 0;
  VariableGetter::GetEnemyStompEvent()->RegisterOnRaise([&] { ++stomps; });
  view->RequestTimeAnimation({EReplaceAnimType::SetOverrideOneTime, "Tank_Stomp"});
  game.StepSeconds(3);
  EXPECT_EQ(stomps, 1);

  view->TankDestroyedAnimation();
  game.StepSeconds(2);
  // A hit that comes after the death must not bring back the usual colour or speed.
  view->GetDamagedAnimation();
  game.StepSeconds(3);
  EXPECT_EQ(view->GetSpriteRecolor()->GetColor(), Color::Black());
  EXPECT_FLOAT_EQ(view->TankAnimator()->GetSpeed(), 0.3f);
}

using TankMirrorTest = MirrorRoom;

// The shot is a passing trigger and is counted before BringIn; aim, place and death are lasting
// state and are checked after it.
TEST_F(TankMirrorTest, ClientsSeeTheHostsTankShootAimMoveAndDie) {
  Open(R"({ "template": "Battle/Strip" })", [] {
    TankData::GetAllyTank()->SetTank("Rust Bucket");
    TankData::GetEnemyTank()->SetTank("Thornback");
  });
  // The view is looked up on each call, so that every room member gets the one from its own scene.
  const auto enemy = [] { return Named<TankView>("Enemy"); };
  int shots = 0;
  OnClients([&] { enemy()->OnTrigger += [&](std::string name) { shots += name == "Shoot"; }; });
  OnHost([&] {
    enemy()->ShootProjectileAnimation();
    TankData::GetTankIsAimUp(true)->SetValue(true);
    enemy()->SetPosition({2, 0, 0});
    enemy()->TankDestroyedAnimation();
  });
  // All clients add to one counter: one shot for everyone who has joined but the host.
  EXPECT_EQ(shots, joined - 1);
  BringIn();
  OnClients([&] {
    EXPECT_TRUE(enemy()->TankAnimator()->GetBool("AimUp"));
    EXPECT_NEAR(enemy()->GetObject().LocalPosition().x, 2, 0.01f);
    EXPECT_TRUE(enemy()->isTankDying);
    EXPECT_FALSE(Named<TankView>("Ally")->isTankDying);
  });
}

}  // namespace
}  // namespace gearlock
