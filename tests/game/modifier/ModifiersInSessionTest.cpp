/*
 * Plays battles with modifiers in two joined games, peer 0 as host and peer 1 as guest, and checks
 * that what one of them does is seen, heard or counted on the other. Code passed to room.On runs
 * inside one peer's game, so lookups such as SceneManager::FindAll answer for that peer. Apart
 * from the last test, which starts its peers one after the other, a test calls Start, acts on one
 * peer, steps time so that the network can deliver, and compares. Things that must reach both go
 * through ExpectEverywhere, and short-lived ones such as sounds are caught with StepUntil.
 */
#include <set>

#include "engine/audio/Audio.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/battle/flight/ProjectileDataView.h"
#include "game/battle/status/TankStatusInitiator.h"
#include "game/battle/switches/SwitchController.h"
#include "game/character/CharacterView.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/registry/EnemySet.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/MainMenuEventExtension.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/QueuePopUpExtension.h"
#include "game/data/registry/StringsVariable.h"
#include "game/data/save/SaveGameProgression.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/items/ItemDispenserController.h"
#include "game/gameplay/items/ItemResourceView.h"
#include "game/modifier/ModifierRelay.h"
#include "game/modifier/icons/UIModIconOnBattleManager.h"
#include "game/modifier/icons/UIModIconOnBattleView.h"
#include "game/tank/devices/AngryStompTrigger.h"
#include "game/tank/devices/ArmorGenerator.h"
#include "game/tank/devices/BeltDevice.h"
#include "game/tank/devices/ModifierOnTankReactiveArmor.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "tests/game/modifier/ModifiersInBattle.h"
#include "tests/support/Keys.h"
#include "tests/support/TestRoom.h"
#include "tests/support/Yard.h"

namespace gearlock {
namespace {

// The fixture holds the room and the helpers that read or act on a peer. The static readers touch
// no fixture state, so they can be handed to room.On as they are.
struct ModifiersInSession : testing::Test, FloorSteps {
  /// The modifiers and figures of the icons that show.
  static std::string Icons() {
    // An icon gives "ID counter/max xstack;", with "!" in front on a strip that isn't the ally's,
    // as in "Metronome 3/5 x0;". The text follows the order in which strips and icons are found,
    // so an expected string depends on that order too.
    std::string seen;
    for (const auto& strip : SceneManager::FindAll<UIModIconOnBattleManager>())
      for (const auto& icon : strip->GetObject().FindAllBelow<UIModIconOnBattleView>())
        seen += FormatPattern("{0}{1} {2}/{3} x{4};", strip->IsAlly() ? "" : "!", icon->Modifier()->ID(),
                              icon->Figures().counter, icon->Figures().maxCounter, icon->Figures().stack);
    return seen;
  }
  /// Of the enemy's icons.
  static int Rows() {
    // Icons at the same height fall together in the set, so its size is the number of rows. The
    // heights are compared exactly: two icons in one row must have the very same y.
    std::set<float> heights;
    for (const auto& strip : SceneManager::FindAll<UIModIconOnBattleManager>())
      if (!strip->IsAlly())
        for (const auto& icon : strip->GetObject().FindAllBelow<UIModIconOnBattleView>())
          heights.insert(icon->GetObject().LocalPosition().y);
    return static_cast<int>(heights.size());
  }
  // The expected value is worked out before the call, and so before the 1.5 seconds pass. With
  // room.On(0, look) as the expectation, the host must therefore still show its old value
  // afterwards, not merely agree with the guest. The type comes from look alone, which lets a
  // plain literal stand for a std::string.
  template <class Look>
  void ExpectEverywhere(Look look, const decltype(look())& expected) {
    room.StepSeconds(1.5f);
    for (int peer = 0; peer < 2; ++peer) EXPECT_EQ(room.On(peer, look), expected) << peer;
  }

  // Gives each peer a data set with only its own player, peer + 1, and loads the battle on both.
  // It goes on when the start trigger has been raised twice in all, for which there are 20
  // seconds.
  void Start(const Ids& ids) {
    room.AddGames(2);
    room.Join();
    for (int peer = 0; peer < 2; ++peer)
      room.On(peer, [&] {
        VariableGetter::GetActivePlayerDataSet()->Clean();
        VariableGetter::GetActivePlayerDataSet()->Add(VariableGetter::GetPlayerData(peer + 1));
        // Must be registered before the battle loads, or a start raised early would be missed and
        // the wait below would run out.
        VariableGetter::GetGameplayStartTrigger()->RegisterOnRaise([this] { ++started; });
        LoadQuietBattle(ids);
      });
    ASSERT_TRUE(room.StepUntil([&] { return started == 2; }, 20));
    room.On(0, Calm);
  }

  /// The host asks for a hero beside the machine.
  void PunchAsGuest(const std::string& machine) {
    // The guest moves its own hero, player 2, to 3 units behind the machine. The half second
    // before the punch lets the host learn of the new place.
    room.On(1, [&] { HeroOfPlayer(2).Warp(Machine(machine)->Position() + Vector3::Back() * 3); });
    room.StepSeconds(0.5f);
    room.On(1, [&] { Punch(machine); });
  }

  // Declared before the room, so it is destroyed after it: callbacks registered in the games write
  // to it.
  int started = 0;
  TestRoom room{kBadLine};
};

TEST_F(ModifiersInSession, AClientSeesTheHostsIconsAndMachinesAndWorksASwitch) {
  Start({"Metronome", "Grudge", "PowerBuff", "ArmorGenerator", "Rockets", "Upgrader"});
  // Three shots go through Fire's default event and a fourth through the ally tank's hit event.
  // Metronome stands at 3 and not 4 below, so the hit isn't counted there.
  room.On(0, [] {
    for (int i = 0; i < 3; ++i) Fire("Trash");
    Fire("Trash", VariableGetter::GetEventTankAllyGetShot());
  });
  ExpectEverywhere(Icons,
                   "Metronome 3/5 x0;Grudge 0/0 x1;PowerBuff 0/0 x0;ArmorGenerator 0/0 x0;Rockets 0/0 x0;"
                   "Upgrader 0/0 x0;!FullSteam 0/0 x0;");
  // FullSteam is the one icon on the enemy's strip, hence one row.
  ExpectEverywhere(Rows, 1);
  // What the generator asks for is read from the host and not written down here, so the test holds
  // whatever it picks.
  const auto wanted = [] { return SceneManager::FindFirst<ArmorGenerator>()->CurrentAcceptedScrap(); };
  ExpectEverywhere(wanted, room.On(0, wanted));
  const auto places = [] { return List<Vector3>{Machine("PowerBuff")->Position(), Machine("Upgrader")->Position()}; };
  ExpectEverywhere(places, room.On(0, places));
  ExpectEverywhere([] { return SceneManager::FindFirst<BeltDevice>()->IsReady(); }, true);

  // Presses the key on the guest, waits, releases it and waits again, so a call takes twice the
  // given seconds.
  const auto hold = [&](KeyCode key, float seconds) {
    for (const bool isDown : {true, false}) {
      room.On(1, [&] {
        Input::Current().GetPlayer(1)->AddController(Input::Current().Keyboard());
        SetKeyDown(key, isDown);
      });
      room.StepSeconds(seconds);
    }
  };
  // The guest's game has the other player's hero as well; only the one owned there may be moved
  // from there. It is put 3 units short of the machine, and W then walks it the rest of the way
  // before J works the switch.
  room.On(1, [] {
    for (const auto& hero : SceneManager::FindAll<CharacterView>())
      if (hero->IsOwnedHere()) hero->SetPosition(Machine("PowerBuff")->Position() + Vector3::Back() * 3);
  });
  hold(KeyCode::W, 0.5f);
  hold(KeyCode::J, 0.1f);
  ExpectEverywhere([] { return Machine("PowerBuff")->Find<SwitchController>()->IsOnCooldown(); }, true);
  EXPECT_EQ(room.On(0, [] { return GlobalConstant::instance()->EnemyDamageModifier; }), 2);

  PunchAsGuest("Rockets");
  ExpectEverywhere([] { return static_cast<bool>(Machine("Rocket")); }, true);
  // The look above and the one below take 1.5 seconds each, so the rocket has about 7 seconds from
  // the punch to be gone on both.
  room.StepSeconds(4);
  ExpectEverywhere([] { return static_cast<bool>(Machine("Rocket")); }, false);
}

TEST_F(ModifiersInSession, FedMachinesWorkOnceAndShowItToAClient) {
  Start({"BeltSpeed", "MedusaPower", "ArmorGenerator", "BulletTime"});
  // Counts the loose scrap. The room may have some from the start, so later checks compare with
  // that first number.
  const auto scraps = [] { return SceneManager::FindAll<ProjectileScrapController>().Count(); };
  const int lying = room.On(0, scraps);
  const float plain = room.On(0, BeltSpeed);
  room.On(0, [] {
    // This shot is there before MedusaPower is fed; the check of InFlight below wants none left on
    // the host.
    Fire("Trash", VariableGetter::GetEventEnemyShoot());
    Feed("BeltSpeed");
    Feed("MedusaPower");
    // Feeds the kind the generator wants at this moment, as another kind might not be taken.
    Feed("ArmorGenerator", SceneManager::FindFirst<ArmorGenerator>()->CurrentAcceptedScrap());
  });
  PunchAsGuest("BulletTime");
  room.StepSeconds(1);
  ExpectEverywhere(BeltSpeed, 2 * plain);
  for (const char* name : {"MedusaPower", "BulletTime"})
    ExpectEverywhere([&] { return Machine(name)->Find<SwitchController>()->IsOnCooldown(); }, true);
  // What was fed is used up and nothing was thrown out, so the count is back where it began.
  ExpectEverywhere(scraps, lying);
  EXPECT_EQ(room.On(0, InFlight), 0);
  EXPECT_EQ(room.On(0, [] { return Armor().Value(); }), 2);

  room.Kill(0);
  room.StepSeconds(2);
  room.Revive(0);  // from now on the guest's clock is ahead
  // Waits on the guest, whose clock runs ahead, and looks at the host in the same moment. A guest
  // that threw out scrap on its own would have it first and fail the next line.
  ASSERT_TRUE(room.StepUntil([&] { return room.On(1, scraps) > lying; }, 35));
  EXPECT_GT(room.On(0, scraps), lying) << "a guest sees no scrap that isn't there";
  ExpectEverywhere(BeltSpeed, plain);
  const auto thrownOut = [] { return SceneManager::FindAll<ProjectileScrapController>().Last()->Position(); };
  // Exactly one piece more on both, so the guest hasn't added one of its own to the host's.
  ExpectEverywhere(scraps, lying + 1);
  EXPECT_LT(Distance(room.On(0, thrownOut), room.On(1, thrownOut)), 0.3f);
}

/// It would see and hear its own armour break as soon as the host's is here.
TEST_F(ModifiersInSession, AGuestLeavesTheArmourToTheHost) {
  Start({"Plating"});
  ExpectEverywhere([] { return Armor().Value(); }, 5);
  room.On(1, [] {
    // Starts the modifiers a second time on the guest by hand. The value is read in the same call,
    // before a step could bring the host's figure and cover up a change.
    ModifierController::TryGetActiveController(false)->OnBattleStart();
    EXPECT_EQ(Armor().Value(), 5);
  });
}

TEST_F(ModifiersInSession, ThePaintShopGivesTheNextColourAndAGuestHearsItWorkAndTheScrapLand) {
  Start({"PaintShop", "Sights"});
  ExpectEverywhere([] { return BattleEffectVariable::Get()->GetBoolValue("Throw Auto Aim"); }, true);
  const auto scraps = [] { return SceneManager::FindAll<ProjectileScrapController>(); };
  const int lying = room.On(0, scraps).Count();
  // Feeds a piece of type 3 and expects type 0 in return, so this case also covers the turn from
  // the last colour to the first.
  room.On(0, [] { Feed("PaintShop", 3); });
  // The sounds are awaited in the order they come, up to 3 seconds each. They may be over too soon
  // for a look after a fixed wait.
  for (const char* sound : {"Scrap Painted", "Scrap Lands"})
    EXPECT_TRUE(room.StepUntil([&] { return room.On(1, [&] { return Audio::Current().IsPlaying(sound); }); }, 3))
        << sound;
  ExpectEverywhere([&] { return scraps().Count(); }, lying + 1);
  ExpectEverywhere([&] { return scraps().Last()->ScrapType(); }, 0);
}

TEST_F(ModifiersInSession, TheShotClockDispensesByItselfSoonerAfterBlowsAndShowsAGuestItsShots) {
  Start({"ShotClock"});
  const auto shots = [] { return SceneManager::FindAll<ItemResourceView>().Count(); };
  // Lists the waiting shots by id, with "" for a slot that holds none, so that empty places are
  // compared as well.
  const auto queue = [] {
    List<std::string> ids;
    for (const Shot& card : Machine("ShotClock")->Find<ItemDispenserController>()->Queue())
      ids.Add(card ? card->initialData->GetID() : "");
    return ids;
  };
  room.StepSeconds(6);
  // After 6 seconds a shot is lined up, and after the 1.5 of the next look there is still none
  // out.
  EXPECT_NE(room.On(0, queue).First(), "");
  ExpectEverywhere(queue, room.On(0, queue));
  EXPECT_EQ(room.On(0, shots), 0);

  // The forty blows come with no step between them. One second later, at about 8.5 seconds,
  // exactly one shot must be out.
  for (int blow = 0; blow < 40; ++blow) room.On(0, [] { Machine("ShotClock")->Find<IDamageable>()->TryGetDamaged(4); });
  room.StepSeconds(1);
  EXPECT_EQ(room.On(0, shots), 1);
  ExpectEverywhere(queue, room.On(0, queue));
}

TEST_F(ModifiersInSession, EachHearsWhatTheOtherTakesInHand) {
  Start({});
  // Both directions are tried: the host acts and the guest listens, then the other way round. A
  // "Pick Up" still playing from the first pass would count as heard in the second.
  for (const int doer : {0, 1}) {
    room.On(doer, [] { VariableGetter::GetGrabObjectSuccessEvent()->Raise(); });
    const auto hears = [&] { return room.On(1 - doer, [] { return Audio::Current().IsPlaying("Pick Up"); }); };
    EXPECT_TRUE(room.StepUntil(hears, 3)) << "of " << doer;
    room.StepSeconds(2);  // until it is quiet again
  }
}

TEST_F(ModifiersInSession, AClientSeesTheArmourCatchDebris) {
  Start({"ReactiveArmor"});
  const auto pieces = [] {
    return SceneManager::FindFirst<ModifierOnTankReactiveArmor>()->GetObject().FindAllBelow<SpriteRenderer>().Count();
  };
  // The armour may have sprites of its own, so caught debris shows as a rise over this number. The
  // hit is raised on the host and the rise awaited on the guest.
  const int atRest = room.On(1, pieces);
  room.On(0, [] { VariableGetter::GetEventTankAllyGetShot()->Raise(NewShot("Trash")); });
  EXPECT_TRUE(room.StepUntil([&] { return room.On(1, pieces) > atRest; }, 1));
}

TEST_F(ModifiersInSession, DevicesFireOnceAndShowItToAClient) {
  Start({"AutoCannon", "EssenceLaser", "AngryStompTrigger"});
  int shots[2] = {}, beams[2] = {};
  for (int peer = 0; peer < 2; ++peer)
    room.On(peer, [&] {
      // peer is copied because the loop is over when the events come, while the counters are
      // shared by reference.
      VariableGetter::GetEventAllyShoot()->RegisterOnRaise([&, peer](Shot) { ++shots[peer]; });
      LoadData<GameEvent>("EventTrigger/Gameplay/Trigger_Gameplay_Laser_Beam")->RegisterOnRaise([&, peer] {
        ++beams[peer];
      });
    });
  const Ref<EnemyBehaviour> mite = room.On(0, [] {
    // The two halves of the trigger are put 3 units apart and tossed down on the spot. After that
    // the trigger should leave the scene and the held list on both peers.
    for (const auto& [half, x] : {std::pair{"StompPlug", 19.5f}, {"StompSocket", 22.5f}}) {
      Machine(half)->SetPosition({x, 1, 1.5f});  // on a longer way a hero might catch it
      Machine(half)->Find<GrabableComponent>()->TossToPosition({x, 0, 1.5f});
    }
    return EnemyBehaviourManager::SpawnEnemyWithRandomPosition("Mite", EnemyBehaviourManager::kBoardingPoint);
  });
  room.StepSeconds(3.5f);
  room.On(0, [&] { mite->TryGetDamaged(999); });
  room.StepSeconds(3);
  ExpectEverywhere([] { return static_cast<bool>(SceneManager::FindFirst<AngryStompTrigger>()); }, false);
  ExpectEverywhere(Held, "AutoCannon EssenceLaser ");
  // One beam each: the guest's game raises the event once too, and not a second time for itself.
  EXPECT_EQ(beams[0], 1);
  EXPECT_EQ(beams[1], 1);

  EXPECT_TRUE(room.StepUntil([&] { return room.On(1, [] { return static_cast<bool>(Machine("Casing")); }); }, 15));
  // By the time the guest sees a casing the host has raised the shooting event twice. The guest
  // has raised it no time at all, for it only gets to see the results.
  EXPECT_EQ(shots[0], 2);
  EXPECT_EQ(shots[1], 0);

  room.On(1, [] {  // where there is no room for it
    Machine("Casing")->Find<GrabableComponent>()->ForceTossToPosition(Machine("AutoCannon")->Position());
  });
  EXPECT_TRUE(room.StepUntil([&] { return room.On(1, [] { return !Machine("Casing"); }); }, 5));
}

TEST_F(ModifiersInSession, AGuestWhoIsLateForTheRunHasTheHostsRelicsAndShots) {
  room.AddGames(2, [] {
    TankData::GetAllyTank()->SetTank(TankVariable::DefaultTank());
    Copy(AssetStore::Load<SceneObject>("Modifier/Loader"));
  });
  room.Join();
  room.StepSeconds(3);
  // The host starts first and the guest a second later. They bring different relics, so a relic of
  // the guest's own in the held list would show: only Grease and SpringBoots may be there, not
  // Plating or Rivets.
  for (int peer = 0; peer < 2; ++peer) {
    room.On(peer, [&] {
      MainMenuEventExtension::GetRelicBasket()->Add(peer == 0 ? "Grease" : "Plating");
      SaveGameProgression::Get()->SetLastResearchedProjectile("Ramrod");
      SaveGameProgression::Get()->SetLastResearchedRelic(peer == 0 ? "SpringBoots" : "Rivets");
      Copy(AssetStore::Load<SceneObject>("Tutorial/LessonTank"))->Find<TankStatusInitiator>()->StartInit();
    });
    room.StepSeconds(1);
  }
  ExpectEverywhere(Held, "BeltSpeed Grease SpringBoots ");
  room.On(0, [] { ModifierRelay::SetLevelModifier("Modifier_Forge", true); });
  ExpectEverywhere([] { return ModifierExtension::GetActiveFactionModifiers()->IsModifierActive("Modifier_Forge"); },
                   true);
  // The peers are set to different values on purpose; the host's 58 must replace the guest's 66.
  for (int peer = 0; peer < 2; ++peer) room.On(peer, [&] { MaxHealth().SetValue(peer == 0 ? 58 : 66); });
  ExpectEverywhere([] { return MaxHealth().Value(); }, 58);
  // Starting the run uses up the host's researched shot, whereas the guest plays with the host's
  // and keeps its own for later.
  const auto isKept = [] { return SaveGameProgression::Get()->Data().LastResearchedProjectile == "Ramrod"; };
  EXPECT_FALSE(room.On(0, isKept));
  EXPECT_TRUE(room.On(1, isKept));

  room.On(0, [] {
    for (int i = 0; i < 30; ++i) VariableGetter::GetCurrentCurrentProjectileBank()->AddNewProjectile(Kind("SparkCell"));
  });
  // These are added on both peers, host first, and the banks must still be the same afterwards.
  for (const char* id : {"Overhaul", "SpringClean", "SpareShells"})
    for (int peer = 0; peer < 2; ++peer) room.On(peer, [&] { Add(id); });
  const auto bank = [] {
    Ids ids;
    for (const auto& kind : VariableGetter::GetCurrentCurrentProjectileBank()->Value()) ids.Add(kind->GetID());
    return ids;
  };
  ExpectEverywhere(bank, room.On(0, bank));

  // Gathers each notice the guest gets. One upgrade on the host must leave one id here; a repeated
  // notice would append a second.
  std::string noticed;
  room.On(1, [&] {
    QueuePopUpExtension::GetPopUpUpgradeEvent()->RegisterOnRaise(
        [&](const Ref<ItemResourceData>& upgrade) { noticed += upgrade->GetID() + " "; });
  });
  room.On(0, [] { VariableGetter::GetCurrentCurrentProjectileBank()->UpgradeProjectile(Kind("SparkCell")); });
  room.StepSeconds(1);
  EXPECT_EQ(noticed, Kind("SparkCell")->upgradableInto->GetID() + " ");
}

}  // namespace
}  // namespace gearlock
