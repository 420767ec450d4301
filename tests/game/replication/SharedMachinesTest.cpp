/*
 * Has a guest call machines and portals directly and checks on the host that nothing comes of it,
 * then floods a portal with calls and counts what a guest hears. The scenes are opened without any
 * hero, so no call has one standing near.
 */
#include "game/battle/switches/HitSwitches.h"
#include "game/replication/PortalNetwork.h"
#include "game/tank/devices/ModifierObjectDamageMitigationController.h"
#include "game/tank/portals/Portal.h"
#include "tests/game/replication/MirrorRoom.h"

namespace gearlock {
namespace {

using SharedMachinesTest = MirrorRoom;

TEST_F(SharedMachinesTest, AGuestWithoutAHeroNearbyWorksAndBreaksNothing) {
  Open(
      R"({ "template": "Devices/Rockets", "name": "Rockets" }, { "template": "Devices/BulletTime", "name": "Bullet time" },
          { "template": "Stage/Parts/Portal", "name": "Entry" }, { "template": "Stage/Parts/Portal", "name": "Exit" })");
  room.On(0, [] { Named<Portal>("Entry")->SetWarningBroke(true); });  // it would break after the next transport
  // Calls the handlers in the guest's own game and sends the portal's message to the host, so both
  // ways of setting something off are tried.
  room.On(1, [] {
    Named<ModifierObjectDamageMitigationController>("Rockets")->OnPunched();
    Named<BulletTimeSwitchController>("Bullet time")->OnGetHit();
    Named<PortalNetwork>("Entry")->RPCShowTransport();
  });
  room.StepSeconds(1);
  room.On(0, [] {
    EXPECT_FALSE(Named<ModifierObjectDamageMitigationController>("Rockets")->IsOnCooldown());
    EXPECT_FALSE(Named<BulletTimeSwitchController>("Bullet time")->IsOnCooldown());
    EXPECT_FALSE(Named<Portal>("Entry")->IsBroken());
  });
}

TEST_F(SharedMachinesTest, APortalIsHeardNoMoreOftenThanACrewCanUseIt) {
  Open(
      R"({ "template": "Stage/Parts/Portal", "name": "Entry" }, { "template": "Stage/Parts/Portal", "name": "Exit" })");
  // Shared with the listener, so the counter lives as long as the event may still call it.
  const auto times = std::make_shared<int>(0);
  room.On(1, [&] {
    LoadData<GameEvent>("EventTrigger/Gameplay/Trigger_Gameplay_Portal_Enter")->RegisterOnRaise([times] { ++*times; });
  });
  // Calls in each of 120 frames. More than 10 must be heard, so the portal isn't mute, but fewer
  // than 50, so most calls are swallowed.
  for (int frame = 0; frame < 120; ++frame, room.Step())
    room.On(0, [] { Named<PortalNetwork>("Entry")->RPCShowTransport(); });
  EXPECT_GT(*times, 10);
  EXPECT_LT(*times, 50);
}

}  // namespace
}  // namespace gearlock
