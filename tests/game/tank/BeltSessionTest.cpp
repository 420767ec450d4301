/*
 * Runs two joined games side by side and checks that what happens to belts, items and cannons on
 * the host, peer 0, shows up on the client, peer 1. The fixture gives both games the same scene,
 * joins them and lets them settle. A test acts on one peer through Do, which also steps the
 * session, and then looks for named objects or component states on either peer. Actions run
 * through session.On alone take no time.
 */
#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "engine/render/MeshRenderer.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/gameplay/items/ItemDispenserView.h"
#include "game/gameplay/items/ItemResourceView.h"
#include "game/tank/belts/PipeAssembler.h"
#include "game/tank/belts/PipeStateChanger.h"
#include "game/tank/belts/PipeView.h"
#include "game/tank/cannon/ItemResourceConsumer.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "tests/support/TestRoom.h"

namespace gearlock {
namespace {

struct BeltSessionTest : testing::Test {
  BeltSessionTest() {
    const auto prepare = [] {
      SceneManager::Current().LoadText(R"([
        { "template": "Belts/Belt", "name": "Belt", "position": [1.5, 0, 1.5] },
        { "template": "Belts/Dispenser", "name": "Dispenser", "position": [1.5, 0, 13.5] },
        { "template": "Pools/GlobalPool" },
        { "template": "Cannon/Cannon", "name": "Near", "position": [10.5, 0, 1.5] },
        { "template": "Cannon/Cannon", "name": "Far", "position": [10.5, 0, 7.5] },
        { "name": "Relay", "components": { "NetworkObject": {}, "ProjectileMgrRPC": {}, "HealthTankNetworkController": {} } } ])");
    };
    // The scene is handed over with the games before they join, and half a second then passes so
    // that every test starts from a settled session.
    session.AddGames(2, prepare);
    session.Join();
    session.StepSeconds(0.5f);
  }
  template <class T>
  static Ref<T> Get(const char* name) {
    // Searches the scene of the game that is current, so call it inside session.On or Do. The name
    // must exist there, because the result is dereferenced at once.
    return SceneManager::FindByName(name)->FindBelow<T>(true);
  }
  template <class Action>
  void Do(int peer, Action action) {
    session.On(peer, action);
    // The quarter second gives a change made on one peer time to reach the other before the test
    // looks.
    session.StepSeconds(0.25f);
  }
  bool Shows(int peer, const char* name) {
    return session.On(peer, [&] { return static_cast<bool>(SceneManager::FindByName(name)); });
  }

  TestRoom session;
};

TEST_F(BeltSessionTest, TheHostAloneTurnsABeltAndEveryTurnArrives) {
  // The client's own call must change nothing on either peer: both still show WestEast.
  Do(1, [] { Get<PipeStateChanger>("Belt")->Rotate(0); });
  EXPECT_TRUE(Shows(0, "WestEast") && Shows(1, "WestEast"));
  Do(0, [] {
    // All three turns run in one action with no step between them, so the client has to cope with
    // a burst. The net result is a quarter turn from WestEast to SouthNorth.
    for (const int direction : {0, 1, 1}) Get<PipeStateChanger>("Belt")->Rotate(direction);
  });
  EXPECT_TRUE(Shows(0, "SouthNorth") && Shows(1, "SouthNorth"));
  Do(0, [] { Get<PipeAssembler>("Belt")->RandomizeIntakeDirection(); });
  // The intake is random, so the host's result sets the expectation: if it shows EastNorth the
  // client must too, otherwise the client must show WestNorth. The output stays north either way.
  EXPECT_TRUE(Shows(1, Shows(0, "EastNorth") ? "EastNorth" : "WestNorth"));
}

TEST_F(BeltSessionTest, ClientsSeeTheHostsWearAndFlight) {
  const char* sign = "Prefab_UI_Battle_Conveyor_Broken_Warning(Clone)";
  const auto redOfLight = [&] {
    return session.On(1, [] { return Get<MeshRenderer>("Lights")->GetValues().GetColor("_Color").r; });
  };
  // Read before the break, so the later check compares against the client's own starting colour
  // and needs no fixed value.
  const float resting = redOfLight();
  Do(0, [] { Get<PipeAssembler>("Belt")->ForceBreak(); });
  EXPECT_TRUE(Shows(1, sign));
  EXPECT_GT(redOfLight(), resting);
  Do(0, [] { Get<PipeView>("Belt")->OnMidAirStarted(); });
  EXPECT_TRUE(Shows(1, "Flying"));
}

TEST_F(BeltSessionTest, ACarriedBeltCastsItsShadowStraightDownOnEveryPeer) {
  // Carried is called on each peer separately, whereas the turn below is made on the host alone.
  for (const int peer : {0, 1}) session.On(peer, [] { Get<PipeView>("Belt")->Carried(); });
  Do(0, [] { Get<PipeStateChanger>("Belt")->Rotate(0); });
  EXPECT_TRUE(Shows(0, "Shadow") && Shows(1, "Shadow"));
}

TEST_F(BeltSessionTest, OnlyTheHostDispenses) {
  for (const int peer : {0, 1}) {
    session.On(peer, [&] {
      const auto trash = Make<ItemResourceInstanceData>(GlobalConstant::instance()->projectileTrashData);
      Get<ItemDispenserView>("Dispenser")->DispenseItem(trash);
      // The check follows the call with no step between, so it sees only what that peer's own call
      // produced. The host goes first, and its item has had no time to reach the client.
      EXPECT_EQ(static_cast<bool>(SceneManager::FindFirst<ItemResourceView>()), peer == 0);
    });
  }
}

TEST_F(BeltSessionTest, AShotLeavesScrapForACrewOnSeveralDevicesToo) {
  Do(0, [] {
    const auto trash = GlobalConstant::instance()->projectileTrashData;
    ItemResourceView::FetchPooledResourceItem(trash)->SetPosition(Get<ItemResourceConsumer>("Near")->Position() +
                                                                  Vector3::Up());
  });
  // Together with the quarter second in Do, this leaves 1.25 seconds for the item above the cannon
  // to be used and for the scrap to appear on both peers. Each must hold exactly one piece, so a
  // duplicate fails as well.
  session.StepSeconds(1);
  for (const int peer : {0, 1})
    EXPECT_EQ(session.On(peer, [] { return SceneManager::FindAll<ProjectileScrapController>().Count(); }), 1) << peer;
}

TEST_F(BeltSessionTest, ClientsSeeAndHearTheCannonThatFired) {
  // Setting and clearing the variable are separate actions, so a quarter second passes while it is
  // true. Within a single action no step would see it raised.
  Do(0, [] { ItemResourceConsumer::TankAimUpVariable()->SetValue(true); });
  Do(0, [] { ItemResourceConsumer::TankAimUpVariable()->SetValue(false); });
  Do(0, [] { Get<ItemResourceConsumer>("Far")->AnimShoot(); });
  session.On(1, [] {
    EXPECT_EQ(Get<ItemResourceConsumer>("Near")->GetAimDirectionInt(), 1);
    EXPECT_EQ(Get<Animator>("Far")->StateName(1), "firing");
    // Near must stay ready while Far is firing, which shows that the shot reaches the client for
    // the right cannon and not for both.
    EXPECT_EQ(Get<Animator>("Near")->StateName(1), "ready");
    EXPECT_TRUE(Audio::Current().IsPlaying("Cannon"));
  });
}

}  // namespace
}  // namespace gearlock
