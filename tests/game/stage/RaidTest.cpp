/*
 * Plays the raid on the tank Hulk in the real gameplay scene, alone or with up to four peers, and
 * checks that rooms, doorways, bosses, cutscenes and loose items behave and agree between host and
 * guests. The fixture boards the crew, teleports it on the host, and lets scripted raiders play
 * until a condition holds on the host. Tests reach into one peer's game through room.On, since the
 * scene, the crew and the current room are looked up in whichever game is active. The list of
 * present peers decides who is played and asked. A last test runs a whole session from the start.
 */
#include <deque>

#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "engine/render/Camera.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/RenderSystem.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Image.h"
#include "game/battle/status/BattleStateVariable.h"
#include "game/character/CharacterHealth.h"
#include "game/character/CharacterMovement.h"
#include "game/core/events/GameEvent.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/CutsceneExtension.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/enemy/bosses/EnemyKothBehaviour.h"
#include "game/enemy/states/EnemyState.h"
#include "game/gameplay/GameplayManager.h"
#include "game/gameplay/damage/ItemDamageable.h"
#include "game/replication/CharacterPosSynch.h"
#include "game/stage/objects/CollectibleItem.h"
#include "game/stage/rooms/GameStagePortal.h"
#include "game/stage/rooms/PortalManager.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/tank/damage/InternalDamageView.h"
#include "tests/support/Playthrough.h"
#include "tests/support/Raider.h"
#include "tests/support/TestRoom.h"
#include "tests/support/Thumbs.h"

namespace gearlock {

namespace {

/// The real gameplay scene for the boss of the mission SeedVault, with one raider for each peer; a single one has no
/// session.
struct Hulk : testing::Test {
  // Tank, mission and section are set in each game before anything is loaded, then the peers join,
  // and only then does each load the scene. It returns when each of them has heard the start and
  // stands in the gate room. With the story, a cutscene is already running by then.
  void Board(int peers, bool withStory = false) {
    room.AddGames(peers);
    for (int peer = 0; peer < peers; ++peer) {
      present.push_back(peer);
      room.On(peer, [&] {
        crew.emplace_back(seats.emplace_back(room.Game(peer)));
        // Counts each event by peer and channel. Nothing resets the counts, so they cover
        // everything since boarding.
        GameEventRelayer::OnRelay() += [this, peer](const std::string& channel) { ++raised[peer][channel]; };
        GlobalConstant::instance()->stageCountBeforeBoss = 100;  // all of them
        TankData::GetEnemyTank()->SetTank("Hulk");
        VariableGetter::GetCurrentMission()->SetMissionData(
            AssetStore::Load<MissionSingle>("Missions/Mission_SeedVault")->Mission);
        VariableGetter::GetCurrentSectionID()->SetValue(2);
        BattleStateVariable::Get()->SetEncounterEnemy(0, true, 0, 0, false);
        if (withStory)
          room.Game(peer).Load(
              R"([ { "template": "Story/CutscenePlayer" }, { "template": "Scene/TransitionController" } ])");
      });
    }
    if (peers > 1) room.Join();
    // The relay is spawned through the host's runner, so it has to wait for the session that Join
    // sets up.
    if (peers > 1 && withStory)
      room.On(0, [&] { room.Runner(0).Spawn(AssetStore::Load<SceneObject>("Network/WorldMapRelay")); });
    for (const int peer : present) room.On(peer, [] { SceneManager::Load("GameplayScene"); });
    ASSERT_TRUE(room.StepUntil([&] { return AllHeard("Trigger_Gameplay_Start"); }, 60));
    ASSERT_TRUE(AllAreIn("Hulk_Gate"));
  }

  // The host alone is told to teleport, and the guests have 3 s to follow. The portal picks the
  // side on which the crew comes in: tests use 1 to enter from behind.
  void GoTo(const std::string& name, int portal = 0) {
    room.On(0, [&] { PortalManager::Current()->Teleport(name, portal, 0); });
    ASSERT_TRUE(room.StepUntil([&] { return AllAreIn(name); }, 3));
  }

  /// The guest's game hangs.
  void StepHostAlone(int frames) {
    // The network keeps running while the guest's game does not step, so whatever the host sends
    // piles up for the guest. 90 frames are 1.5 s.
    for (; frames > 0; --frames) {
      room.network.Step(1 / 60.0f);
      room.Game(0).Step();
    }
  }

  /// The condition is asked on the host.
  template <class Condition>
  bool PlayUntil(Condition isMet, float seconds) {
    const bool wasMet = room.StepUntil(
        [&] {
          // The raiders act first, each in their own game, and the host is asked afterwards. The
          // index is the peer's number, not its position in present, so shrinking that list does
          // not mix up the crew.
          for (const int peer : present) room.On(peer, [&] { crew[peer].Play(); });
          return room.On(0, isMet);
        },
        seconds);
    // Lets go of the controls, so that nobody goes on walking or striking in the plain steps that
    // a test takes next.
    for (const int peer : present) room.On(peer, [&] { crew[peer].Rest(); });
    return wasMet;
  }

  bool AllHeard(const std::string& channel) {
    return std::ranges::all_of(present, [&](int peer) { return raised[peer][channel] > 0; });
  }
  // The name alone is not enough: a peer may already be in the room while its transition still
  // runs.
  bool AllAreIn(const std::string& name) {
    return std::ranges::all_of(present, [&](int peer) {
      return room.On(peer, [&] { return RoomName() == name && !PortalManager::Current()->IsInTransition(); });
    });
  }
  // Gives the hero of that peer as their own game has it. Crew()[peer] inside room.On(0, ...) is
  // the host's copy of the same hero, and several tests depend on the difference.
  Ref<CharacterView> Hero(int peer) {
    return room.On(peer, [&] { return crew[peer].Hero(); });
  }
  // Text for failure messages: the host's room, its heroes' places, and the boarders with their
  // health.
  std::string Whereabouts() {
    return room.On(0, [] {
      std::string text = RoomName();
      for (const auto& hero : Crew())
        text += fmt::format(" hero({:.1f} {:.1f} {:.1f})", hero->Position().x, hero->Position().y, hero->Position().z);
      for (const auto& foe : SceneManager::FindAll<EnemyBehaviour>())
        text += fmt::format(" {}({:.1f} {:.1f}, {})", foe->Name(), foe->Position().x, foe->Position().z,
                            foe->health->GetHealth());
      return text;
    });
  }

  // Declared before the room and therefore destroyed after it, so an event raised while the games
  // are torn down still finds its counter.
  std::map<std::string, int> raised[4];
  TestRoom room{kBadLine};
  // A deque, because each raider is built from a reference to their seat, and adding further seats
  // at the end of a deque leaves such references valid.
  std::deque<ScriptedPlayer> seats;
  std::deque<Raider> crew;
  // The peers that are played and asked. Tests cut it down to the host to leave a guest idle, or
  // after a guest is lost.
  std::vector<int> present;
};

// Joins the names into one string, so that two peers' doorways can be compared with a single ==.
// It is empty when none is open.
std::string OpenDoorways() {
  std::string text;
  for (const auto& portal : SceneManager::FindAll<GameStagePortal>())
    if (portal->IsOpen()) text += portal->Name() + " ";
  return text;
}

// The parameter is the number of peers: 1 plays without a session, 4 is a full crew.
struct Crews : Hulk, testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(Hulk, Crews, testing::Values(1, 4));

}  // namespace

TEST_P(Crews, GetFromTheGateThroughEveryRoomToABoss) {
  Board(GetParam());
  std::set<std::string> visited{"Hulk_Gate"};
  const auto hasMetABoss = [&] { return visited.contains("Hulk_Koth") || visited.contains("Hulk_Tris"); };
  for (int door = 0; !hasMetABoss(); ++door) {
    // Stops a crew that wanders between rooms without reaching a boss; the twentieth door is the
    // last one allowed.
    ASSERT_LT(door, 20) << Whereabouts();
    const std::string from = room.On(0, RoomName);
    ASSERT_TRUE(PlayUntil([&] { return RoomName() != from; }, 120)) << Whereabouts();
    // Read again on the host because the raiders choose the way, and the guests are then held to
    // that same room.
    const std::string to = room.On(0, RoomName);
    ASSERT_TRUE(room.StepUntil([&] { return AllAreIn(to); }, 3)) << to;
    if (!visited.insert(to).second) continue;  // who beats a guard in the doorway back is carried there
    // Each hero, in their own game, must have come in by the entrance and not be left somewhere in
    // the middle.
    for (const int peer : present) EXPECT_LT(Distance(Hero(peer)->Position(), Vector3(0.8f, 0, 13.5f)), 6) << to;
    // Host and last peer are compared. With one peer both are the same game, so the check passes
    // at once.
    const auto doorways = [&](int peer) { return room.On(peer, OpenDoorways); };
    EXPECT_TRUE(room.StepUntil([&] { return doorways(0) == doorways(present.back()); }, 1)) << to;
  }
  for (const char* name : {"Hulk_Hold", "Hulk_Shaft", "Hulk_Vault"}) EXPECT_TRUE(visited.contains(name)) << name;
}

TEST_P(Crews, BeatKothWhoLeapsSlamsAndCallsForHelp) {
  Board(GetParam());
  GoTo("Hulk_Koth");
  const Ref<EnemyBehaviour> koth = room.On(0, [] { return SceneManager::FindFirst<EnemyBehaviour>(); });
  std::map<std::string, int> entered;
  for (const char* state : {"Idle", "Slamming"})
    koth->SetFsmMethod(std::string("OnEnter") + state, [&, state] { ++entered[state]; });
  room.StepSeconds(3);
  EXPECT_LT(Distance(koth->Position(), room.On(0, [] { return InRoom("Arena/Middle")->Position(); })), 6);
  const auto hasFlownIn = [] { return SceneManager::FindByName("VFX_Poof(Clone)") != nullptr; };
  // Three boarders are Koth and two helpers. They are looked for in the last peer's game, number 0
  // when there is just one, so a full crew also tests that they reach a guest.
  const auto areHelpersThere = [] { return SceneManager::FindAll<EnemyBehaviour>().Count() == 3; };
  EXPECT_TRUE(room.StepUntil([&] { return room.On(GetParam() - 1, areHelpersThere); }, 11));
  // The helpers must come without the puff of smoke, so this wait is meant to run out.
  EXPECT_FALSE(room.StepUntil([&] { return room.On(GetParam() - 1, hasFlownIn); }, 1));

  ASSERT_TRUE(PlayUntil([&] { return AllHeard("Trigger_Gameplay_EnemyTank_Destroyed"); }, 180)) << Whereabouts();
  EXPECT_GE(entered["Idle"], 3);
  EXPECT_GE(entered["Slamming"], 1);
  EXPECT_EQ(raised[0]["Trigger_Raid_BossDefeated"], 1);
  // The limit that kept heroes inside the arena must be unset once the boss is beaten; the arena
  // test further down shows it at work.
  for (const int peer : present) EXPECT_FALSE(Hero(peer)->Movement().movementLimitCorrection);
  EXPECT_TRUE(room.StepUntil([&] { return AllHeard("Trigger_Gameplay_BattleEnd"); }, 20));
}

TEST_P(Crews, LoseTheRaidThatTheyGiveUp) {
  Board(GetParam());
  GoTo("Hulk_Tris");
  room.Press(0, KeyCode::Escape);
  // Walks through the pause menu with the keyboard: two entries down, confirm, then over to the
  // other answer and confirm again.
  for (const KeyCode key :
       {KeyCode::DownArrow, KeyCode::DownArrow, KeyCode::Return, KeyCode::RightArrow, KeyCode::Return})
    room.Press(0, key);
  EXPECT_TRUE(room.StepUntil([&] { return AllHeard("Trigger_Gameplay_BattleEnd_False"); }, 20));
  EXPECT_EQ(raised[0]["Trigger_Gameplay_EnemyTank_Destroyed"], 0);  // although its boss was cleared away
}

TEST_F(Hulk, ARoomThatComesDuringACutsceneOpensItsWaysAfterItAndItsGuardWaits) {
  Board(2, true);
  // Doorways that are switched off are not found, so the count is 0 during the cutscene and 2
  // afterwards.
  const auto waysOut = [] { return SceneManager::FindAll<GameStagePortal>().Count(); };
  ASSERT_TRUE(room.On(1, CutsceneExtension::IsCutscenePlaying));
  GoTo("Hulk_Vault");
  const Ref<EnemyBehaviour> guard = room.On(0, [] { return SceneManager::FindFirst<EnemyBehaviour>(); });
  const Vector3 post = guard->Position();
  room.StepSeconds(5);
  // Compared exactly: over 5 s the guard may not even shift a little.
  EXPECT_EQ(guard->Position(), post);
  for (const int peer : present) {
    EXPECT_EQ(room.On(peer, waysOut), 0) << peer;
    EXPECT_LT(Distance(Hero(peer)->Position(), Vector3(-2, 0, 13.5f)), 4) << peer;
    // Each peer ends the cutscene for itself, and its ways must open at once, without a frame in
    // between. The second peer is still counted at 0 after the first has opened, so neither opens
    // the other's.
    room.On(peer, [] { CutscenePlayer::instance->StopCutsceneFromRPC(); });
    EXPECT_EQ(room.On(peer, waysOut), 2) << peer;
  }

  const Ref<EnemyBehaviour> tortoise = room.On(0, [] {
    return EnemyBehaviourManager::SpawnEnemyWithRandomPosition("Tortoise", {20, 0, 10});
  });
  const auto isRunning = [](const auto& boarder) { return boarder->GetAnimatorBool("isRunning"); };
  const auto isCharging = [&] { return tortoise->currentState->Name() == "SpecialAttacking" && isRunning(tortoise); };
  // The next cutscene has to break in while the guard runs and the tortoise is in mid-charge, as
  // it is motion already under way that must stop.
  ASSERT_TRUE(room.StepUntil([&] { return isRunning(guard) && isCharging(); }, 20));
  room.On(0, [] { CutscenePlayer::instance->PlayCutscene("Boarding_Vault"); });
  room.StepSeconds(0.5f);
  // Half a second is allowed for coming to a halt; from here the place has to stay exactly the
  // same for 2 s.
  const Vector3 stand = tortoise->Position();
  room.StepSeconds(2);
  EXPECT_FALSE(isRunning(guard) || isRunning(tortoise));
  EXPECT_EQ(tortoise->Position(), stand);
}

TEST_F(Hulk, NobodyIsHurtWhoWatchesACutscene) {
  Board(2, true);
  GoTo("Hulk_Vault");
  ASSERT_TRUE(room.On(1, CutsceneExtension::IsCutscenePlaying));
  const Vector3 besideTheBell(19, 0, 13.5f);
  for (const int peer : present) room.On(peer, [&] { crew[peer].Hero()->Warp(besideTheBell); });
  // Long enough for the bell to ring: the test with the crate allows 4 s for its wind-up and 3 s
  // more for the wave. A hero who was hit would be thrown further than 1.
  room.StepSeconds(7);
  for (const int peer : present) EXPECT_LT(Distance(Hero(peer)->Position(), besideTheBell), 1) << peer;
}

TEST_F(Hulk, ABossPlaysItsPartInACutsceneAndFightsOnAfterwards) {
  Board(1, true);
  room.On(0, [] { CutscenePlayer::instance->StopCutsceneFromRPC(); });
  GoTo("Hulk_Koth");
  room.StepSeconds(4);
  const Ref<EnemyBehaviour> koth = room.On(0, [] { return SceneManager::FindFirst<EnemyBehaviour>(); });
  int attacks = 0;
  for (const char* state : {"Swinging", "Slamming"})
    koth->SetFsmMethod(std::string("OnEnter") + state, [&] { ++attacks; });
  room.On(0, [] {
    // The two moves end at (22.5, 16.5), where he is checked after 4 s. The talk line then keeps
    // the cutscene open until Return is pressed, so the 16 s that follow belong to it entirely and
    // no attack may begin.
    AssetStore::Current().AddData("Cutscenes", R"({ "Taunt": { "class": "CutsceneData", "_commands": [
      { "charMove": "Enemy/Koth", "at": [28.5, 0, 13.5] }, { "charMove": "Enemy/Koth", "at": [22.5, 0, 16.5] },
      { "charTalk": "Enemy/Koth", "text": "cutscene-skip" } ] } })");
    CutscenePlayer::instance->PlayCutscene("Taunt");
  });
  room.StepSeconds(4);
  EXPECT_LT(Distance(koth->Position(), {22.5f, 0, 16.5f}), 1) << Whereabouts();
  room.StepSeconds(16);
  EXPECT_EQ(attacks, 0);
  room.Game(0).Play("press Return", 5);
  EXPECT_FALSE(room.On(0, CutsceneExtension::IsCutscenePlaying));
  EXPECT_TRUE(koth->FindBelow<IBossBehaviour>());  // his script has been switched on again
  EXPECT_TRUE(PlayUntil([&] { return attacks > 0; }, 30)) << Whereabouts();
}

TEST_P(Crews, BeatTrisWhoseSpinsEndInPillows) {
  Board(GetParam());
  GoTo("Hulk_Tris");
  const Ref<EnemyBehaviour> tris = room.On(0, [] { return SceneManager::FindFirst<EnemyBehaviour>(); });
  std::string states;
  // The hooks write the states in the order in which she enters them, so both the exact sequence
  // and the pair of chasing and recovering can be read from one string.
  for (const char* state : {"RockThrowing", "GroundPounding", "Idle", "Chasing", "Recovering"})
    tris->SetFsmMethod(std::string("OnEnter") + state, [&, state] { states += state + std::string(" "); });
  room.StepSeconds(1);
  EXPECT_EQ(states, "");
  ASSERT_TRUE(PlayUntil([&] { return !states.empty(); }, 10));
  const auto creations = [] { return InRoom("Arena/Creations")->ChildCount(); };
  // From her first state on the raiders rest, so her pattern runs undisturbed.
  room.StepSeconds(1.2f);
  EXPECT_GE(room.On(0, creations), 4);  // rocks and their markers
  room.StepSeconds(6);
  EXPECT_EQ(room.On(0, creations), 0);
  room.StepSeconds(3.8f);
  // By now 1.2 + 6 + 3.8 = 11 s have passed since her first state, exactly enough to see one full
  // round and the start of the next.
  EXPECT_EQ(states, "RockThrowing GroundPounding Idle RockThrowing ");

  const auto hasSpun = [&] {
    if (tris->health->GetHealthPercentage() < 0.5f) tris->GetHealed(50);  // four could beat her before
    // Chasing directly followed by recovering is a spin that has run to its end.
    return states.find("Chasing Recovering") != std::string::npos;
  };
  ASSERT_TRUE(PlayUntil(hasSpun, 90)) << states << Whereabouts();
  room.StepSeconds(0.5f);
  // Each peer must have the same three pillows in its own scene after the spin.
  for (const int peer : present)
    EXPECT_EQ(room.On(peer, [] { return SceneManager::FindAll<PillowMonster>().Count(); }), 3);
  ASSERT_TRUE(PlayUntil([&] { return AllHeard("Trigger_Gameplay_EnemyTank_Destroyed"); }, 180))
      << states << Whereabouts();
  EXPECT_FALSE(room.On(0, [] { return InRoom("Arena/Creations"); }));
}

TEST_F(Hulk, AGuestSeesEveryActOfTrisThroughHerThreePhases) {
  Board(2);
  GoTo("Hulk_Tris");
  room.StepSeconds(1);
  std::set<std::string> seen[2];
  // Called in a peer's own game on each step; the set keeps whatever that peer has seen at least
  // once. A gauge counts when it is more than half full, and cracks are told apart by their scale,
  // 4 being hers.
  const auto watch = [&](int peer) {
    const Ref<EnemyBehaviour> tris = SceneManager::FindFirst<EnemyBehaviour>();
    seen[peer].insert(tris->FindBelow<Animator>()->ClipName());
    for (const std::string gauge : {"Throw", "Fatigue", "Recovery", "Spin"})
      if (tris->GetObject().FindChild("Screen/Bar/" + gauge)->Find<Image>()->FillAmount() > 0.5f)
        seen[peer].insert(gauge + " gauge");
    for (const auto& picture : SceneManager::FindAll<SpriteRenderer>())
      if (picture->GetSprite()) seen[peer].insert(picture->GetSprite()->Name());
    for (const auto& effect : SceneManager::FindAll<ParticleSystem>())
      if (effect->Name().starts_with("VFX_GroundCrack"))
        seen[peer].insert(effect->GetObject().LocalScale().x == 4 ? "her crack" : "a rock's crack");
  };
  const Ref<EnemyBehaviour> tris = room.On(0, [] { return SceneManager::FindFirst<EnemyBehaviour>(); });
  const auto pounds = [&](float healthShare) {
    room.On(0, [&] {
      if (healthShare < 1)
        tris->TryGetDamaged(tris->health->GetHealth() - RoundToInt(tris->health->GetMaxHealth() * healthShare));
    });
    for (const int peer : present)  // to lure her there, without hitting her
      room.On(peer, [&] { Hero(peer)->Warp(SceneManager::FindFirst<PillowMonster>()->Position()); });
    int rings = 0;
    Ref<SceneObject> lastRing;
    const auto hasRested = [&] {
      for (const int peer : present) room.On(peer, [&] { watch(peer); });
      return room.On(0, [&] {
        for (const Ref<SceneObject>& thing : InRoom("Arena/Creations")->Children())
          if (thing->Name().starts_with("Pulse")) rings += std::exchange(lastRing, thing) != thing;
        // A round is over when she is tired, but a ring must have come first, or a gauge still
        // full from the round before would end it at once.
        return rings > 0 && tris->GetObject().FindChild("Screen/Bar/Fatigue")->Find<Image>()->FillAmount() > 0.8f;
      });
    };
    EXPECT_TRUE(room.StepUntil(hasRested, 60)) << Whereabouts();
    return rings;
  };
  // One ring, then two, then three: the count grows as her health falls to 60 and 30 percent.
  EXPECT_EQ(pounds(1), 1);
  EXPECT_EQ(pounds(0.6f), 2);
  EXPECT_EQ(pounds(0.3f), 3);
  for (const int peer : present)
    for (const char* sight :
         {"Throw", "Crouch", "Jump", "Pant", "WindUp", "Spin", "Topple", "her crack", "a rock's crack", "Boulder",
          "RockMark", "Wave", "Swirl", "Throw gauge", "Fatigue gauge", "Recovery gauge", "Spin gauge"})
      EXPECT_TRUE(seen[peer].contains(sight)) << peer << " misses " << sight << testing::PrintToString(seen[peer]);
}

TEST_F(Hulk, SeedsAndPillowsFollowWhatTheHostHasSeen) {
  Board(2);
  // Moves the first hero in whichever game this runs. In the guest's game that is a copy of the
  // host's hero, so touching the seed there must not score for anyone.
  const auto find = [] { Crew()[0]->Warp(SceneManager::FindFirst<CollectibleItem>()->Position()); };
  const auto score = [] { return LoadData<FloatVariable>("Variable/Raid/Variable_Raid_Seeds")->Value(); };
  room.On(1, find);  // which is where the host's hero is not
  room.StepSeconds(1);
  for (const int peer : present) EXPECT_EQ(room.On(peer, score), 0);
  room.On(0, find);
  room.StepSeconds(1);
  for (const int peer : present) EXPECT_EQ(room.On(peer, score), 1);

  GoTo("Hulk_Tris");
  const auto punch = [] { SceneManager::FindFirst<PillowMonster>()->TryGetDamaged(1, nullptr); };
  const auto state = [] { return SceneManager::FindFirst<PillowMonster>()->State(); };
  // The same rule for a pillow: a punch in the guest's game leaves it idle on both sides, while
  // the host's shows on both within half a second.
  room.On(1, punch);
  room.StepSeconds(0.5f);
  for (const int peer : present) EXPECT_EQ(room.On(peer, state), PillowMonsterState::idle);
  room.On(0, punch);
  room.StepSeconds(0.5f);
  for (const int peer : present) EXPECT_EQ(room.On(peer, state), PillowMonsterState::puffed);
}

TEST_P(Crews, AreAllPutBackWhenASlabGivesWayUnderOne) {
  Board(GetParam());
  GoTo("Hulk_Shaft");
  // With one peer this is the host's own hero, with four it is the last guest's, so the fall is
  // also tested away from the host.
  const int last = GetParam() - 1;
  room.On(0, [&] { Hero(0)->Warp({4, 0, 22}); });
  ASSERT_TRUE(PlayUntil([&] { return Hero(last)->Position().x > 12.5f; }, 5)) << Whereabouts();
  // The slab must still bear the hero 0.3 s after they pass x 12.5, so that there is time to run
  // on.
  room.StepSeconds(0.3f);
  EXPECT_NEAR(Hero(last)->Position().y, 0, 0.2f);
  ASSERT_TRUE(room.StepUntil([&] { return AllHeard("Trigger_Raid_Fell"); }, 4)) << Whereabouts();
  room.StepSeconds(1);
  // Those who did not fall are put back at the entrance as well.
  for (const int peer : present) EXPECT_LT(Distance(Hero(peer)->Position(), Vector3(-2, 0, 13.5f)), 4) << Whereabouts();
}

TEST_F(Hulk, BlowsInADoorwayCarryNobodyBack) {
  Board(3);
  GoTo("Hulk_Vault");
  EXPECT_EQ(room.On(0, OpenDoorways), "") << "while its guard stands";
  // Leaves the host's copy of a hero 0.01 s of immunity, less than a frame of 1/60 s, so it runs
  // out during the steps that follow.
  const auto renewContacts = [&](int peer) { room.On(0, [&] { Crew()[peer]->Health().iFrameTimer = 0.01f; }); };
  renewContacts(0);
  renewContacts(1);
  room.StepSeconds(0.2f);
  // The third hero stands near the entrance first and then away from it, while the doorways are
  // still shut. Neither this nor the expired immunity may count as waiting there once they open.
  for (const float x : {-2.4f, 3.0f}) {
    room.On(2, [&] { Hero(2)->Warp({x, 0, 13.5f}); });
    room.StepSeconds(0.5f);
  }
  room.On(0, [] {  // as when the guard has fallen
    for (const auto& doorway : SceneManager::FindAll<GameStagePortal>()) doorway->FlagPortal(true);
  });
  room.StepSeconds(1);
  EXPECT_EQ(room.On(0, RoomName), "Hulk_Vault");
}

TEST_F(Hulk, TheHolesInTheCrewsOwnTankStayThere) {
  Board(1);
  room.On(0, [] {
    TankData::GetTankHealth(false)->SetValue(1);
    AssetStore::Load<GameEventInt>("Game/Variable/Tank Battle/AllyTankDamageAny")->Raise(0);
  });
  room.StepSeconds(1);
  // The crew's tank has taken damage while the crew is aboard the other one, so no view of it may
  // turn up in this room.
  EXPECT_TRUE(room.On(0, [] { return SceneManager::FindAll<InternalDamageView>(); }).IsEmpty());
}

TEST_F(Hulk, AGuestFarOffTheFloorDragsNobodysCameraAlong) {
  Board(2);
  GoTo("Hulk_Shaft");
  const auto hostsOwnHeroOnScreen = [&](float guestsPlace) {
    room.On(1, [&] { Hero(1)->characterPosSynch->RPCCommandMoveTo({guestsPlace, 0, 13.5f}); });
    room.StepSeconds(2);
    return room.On(0, [&] { return Camera::Main()->WorldToScreenPoint(Hero(0)->Position()).x; });
  };
  // Puts the guest at 900 and at 55 and compares where the host's hero appears, with 50 pixels of
  // play. Each call moves the guest and waits 2 s by itself, so the order in which the two run
  // does not matter.
  EXPECT_NEAR(hostsOwnHeroOnScreen(900), hostsOwnHeroOnScreen(55), 50);
}

TEST_F(Hulk, ThePictureHoldsWhoeverGoesAheadAndOnNarrowScreensOnesOwnHero) {
  Board(3);
  GoTo("Hulk_Shaft");
  // Viewport x runs from 0 at the left edge to 1 at the right, so a value between them is in the
  // picture. The host's camera is asked.
  const auto seen = [&](int hero) {
    return room.On(0, [&] { return Camera::Main()->WorldToViewportPoint(Crew()[hero]->Position()).x; });
  };
  room.On(2, [&] { Hero(2)->Warp({43, 0, 13.5f}); });
  room.StepSeconds(2);
  for (const int hero : {0, 1}) EXPECT_GT(seen(hero), 0) << hero;
  EXPECT_LT(seen(2), 1);
  // At 4:3 the picture is too narrow for both ends, and then the host's own hero has to stay in it
  // while the one ahead drops out on the right.
  room.On(0, [] { RenderSystem::Current().SetResolution(1024, 768, false); });
  room.StepSeconds(2);
  EXPECT_GT(seen(0), 0);
  EXPECT_GT(seen(2), 1) << "it can't show both ends";
}

TEST_F(Hulk, OnATouchScreenNoInfoButtonLiesOnTheDoorway) {
  Board(1);
  Thumbs thumbs;
  room.On(0, [&] { thumbs.Push({}); });
  room.Step(5);
  for (const char* button : {"Point", "Info"}) {
    // The thumb stays down for 5 frames and up for 5, so that the game sees both the press and the
    // release. The crew still stands at the gate, where Board left it.
    room.On(0, [&] { thumbs.Press(button); });
    room.Step(5);
    room.On(0, [&] { thumbs.Lift(); });
    room.Step(5);
  }
  EXPECT_EQ(raised[0]["Trigger_Gameplay_ShowInfo"], 0);
}

TEST_F(Hulk, ADoorwayWaitsForASecondHeroOnTheirFeet) {
  Board(2);
  // Only the host's raider plays; the friend just stands where they are put.
  present = {0};
  const auto hasPassed = [] { return RoomName() != "Hulk_Gate"; };
  const auto setFriendsHealth = [&](int health) { room.On(0, [&] { Crew().Last()->healthVar->SetValue(health); }); };
  room.On(1, [&] { Hero(1)->Warp(InRoom("Exit")->Position()); });
  room.StepSeconds(0.5f);
  setFriendsHealth(0);
  // The host gets 10 s to reach the exit, where the friend already is. When the friend then has 1
  // health, half a second must do, which shows that nothing else was missing.
  EXPECT_FALSE(PlayUntil(hasPassed, 10)) << Whereabouts();
  setFriendsHealth(1);
  EXPECT_TRUE(PlayUntil(hasPassed, 0.5f)) << Whereabouts();
}

TEST_F(Hulk, TheSecondRowPassesADoorwayAtItsFirstTry) {
  Board(4);
  GoTo("Hulk_Hold");
  GoTo("Hulk_Gate", 1);
  for (const int peer : present)
    room.On(peer, [&] { Hero(peer)->Warp(InRoom(peer < 2 ? "Checkpoint" : "Exit")->Position()); });
  EXPECT_TRUE(room.StepUntil([&] { return room.On(0, RoomName) != "Hulk_Gate"; }, 2));
}

TEST_F(Hulk, AFriendWhoIsAwayFromTheirScreenDoesNotEndTheRaid) {
  Board(2);
  present = {0};
  EXPECT_TRUE(PlayUntil([] { return RoomName() != "Hulk_Gate"; }, 20)) << Whereabouts();
  room.StepSeconds(2);
  // Set in the guest's own game, as when that player opens the pause menu. The host must then
  // cross the wide room without them.
  room.On(1, [] { PauseExtension::GetPauseVariable()->SetValue(true); });
  GoTo("Hulk_Shaft");  // wider than the picture that both have to stay in
  EXPECT_TRUE(PlayUntil([] { return RoomName() != "Hulk_Shaft"; }, 60)) << Whereabouts();
}

TEST_F(Hulk, TheRaidGoesOnWhenTheGuestWithTheAnvilIsLost) {
  Board(2);
  GoTo("Hulk_Vault");
  // On the host, the last of the crew is the guest's hero, and the anvil has to be in their hands
  // before the connection is cut.
  ASSERT_TRUE(PlayUntil([] { return Crew().Last()->IsHoldingItem(); }, 10));
  room.Kill(1);
  // The lost peer must leave the list before anyone plays on, or its game would still be played
  // and asked.
  present = {0};
  EXPECT_TRUE(PlayUntil([] { return RoomName() != "Hulk_Vault"; }, 90)) << Whereabouts();
}

TEST_F(Hulk, AGuestIsWarnedOfTheBellAndOpensACrateForAllAndForGood) {
  Board(2);
  GoTo("Hulk_Vault");
  const auto sparkles = [] { return InRoom("Bell/Wind-up")->Find<ParticleSystem>()->IsPlaying(); };
  EXPECT_FALSE(room.On(1, sparkles));
  ASSERT_TRUE(room.StepUntil([&] { return room.On(0, sparkles); }, 4));
  // The guest's warning may lag half a second behind the host's, and must come before the wave
  // that is awaited next.
  EXPECT_TRUE(room.StepUntil([&] { return room.On(1, sparkles); }, 0.5f));
  const auto wave = [] { return static_cast<bool>(SceneManager::FindByName("VFX_Shockwave(Clone)")); };
  EXPECT_TRUE(room.StepUntil([&] { return room.On(1, wave); }, 3));

  ASSERT_TRUE(PlayUntil([] { return Crew().Last()->IsHoldingItem(); }, 10));
  room.On(1, [&] {
    // The guest stands 3 to the right of the crate and faces it, so the anvil they carry is thrown
    // into it.
    Hero(1)->Warp(InRoom("Crate")->Position() + Vector3::Right() * 3);
    Hero(1)->SetDirection({-1, 0});
  });
  room.StepSeconds(0.5f);
  room.On(1, [&] { seats[1].Pad().SetButton("a", true); });
  room.Step(2);
  // Releases the button after two frames, and 1.5 s are left for the throw to land and the news to
  // travel.
  room.On(1, [&] { crew[1].Rest(); });
  room.StepSeconds(1.5f);
  const auto isWhole = [] { return InRoom("Crate/Look")->IsActiveSelf(); };
  for (const int peer : present) EXPECT_FALSE(room.On(peer, isWhole));
  const auto seed = [] { return InRoom("Crate/Seed"); };
  EXPECT_TRUE(room.On(0, [&] { return seed()->IsActiveSelf(); }));
  // Breaks the seed too, on the host, so that the return to this room can show that both crate and
  // seed are remembered.
  room.On(0, [&] { seed()->Add<ItemDamageable>()->CallGetDamaged(1); });
  GoTo("Hulk_Gate");
  GoTo("Hulk_Vault");
  for (const int peer : present) EXPECT_FALSE(room.On(peer, isWhole));
  EXPECT_FALSE(room.On(0, [&] { return seed()->IsActiveSelf(); })) << "what was broken stays so";
}

TEST_F(Hulk, AGuestWhoTurnsTheWhirligigStrikesEveryBoarderAround) {
  Board(2);
  GoTo("Hulk_Hold");
  // Presses a button on the guest's pad for four frames, so that it is seen as a short press.
  const auto tap = [&](const char* button) {
    room.On(1, [&] { seats[1].Pad().SetButton(button, true); });
    room.Step(4);
    room.On(1, [&] { seats[1].Pad().SetButton(button, false); });
  };
  room.On(1, [&] {
    Hero(1)->Warp(InRoom("Whirligig")->Position() + Vector3::Right() * 2.5f);
    Hero(1)->SetDirection({-1, 0});
  });
  room.StepSeconds(0.5f);
  tap("a");
  ASSERT_TRUE(room.StepUntil([&] { return room.On(1, [&] { return Hero(1)->IsHoldingItem(); }); }, 2));

  const List<Ref<EnemyBehaviour>> mites = room.On(0, [] { return SceneManager::FindAll<EnemyBehaviour>(); });
  EXPECT_FALSE(mites.IsEmpty());
  // Moved on the host, next to the host's copy of the guest's hero, because it is there that their
  // health is read afterwards.
  for (const auto& mite : mites)
    room.On(0, [&] { mite->movement->SetWalkmapAgentPos(Crew().Last()->Position() + Vector3::Forward() * 2); });
  tap("y");
  EXPECT_TRUE(room.StepUntil([&] { return room.On(1, [] { return Audio::Current().IsPlaying("Swing"); }); }, 0.5f));
  int struck = 0;
  // Exactly 1 lost counts, so a boarder struck twice by one turn would not.
  for (const auto& mite : mites) struck += mite->health->GetHealth() == mite->health->GetMaxHealth() - 1;
  EXPECT_GE(struck, 3);  // others still fly in
}

TEST_F(Hulk, WhatWasCarriedInARoomGoesWithIt) {
  Board(2);
  for (const bool isStillHeld : {true, false}) {
    GoTo("Hulk_Vault");
    ASSERT_TRUE(PlayUntil([] { return Crew().Last()->IsHoldingItem(); }, 10));
    // In the first round this holds at once and the item is still in the guest's hands; in the
    // second the raider plays on until it is thrown, so it lies or flies in the room when they
    // leave.
    ASSERT_TRUE(PlayUntil([&] { return Crew().Last()->IsHoldingItem() == isStillHeld; }, 20));
    room.StepSeconds(0.5f);
    GoTo("Hulk_Shaft");
    room.StepSeconds(1);
    for (const int peer : present) {
      EXPECT_EQ(room.On(peer, [] { return SceneManager::FindAll<ThrowWeapon>().Count(); }), 0) << isStillHeld << peer;
      EXPECT_FALSE(room.On(peer, [&] { return Hero(peer)->IsHoldingItem(); }));
    }
  }
}

TEST_F(Hulk, AGuestWhoseGameHungWhileTheCrewWentOutAndBackFindsTheRoomWhole) {
  Board(2);
  GoTo("Hulk_Vault");
  for (const char* name : {"Hulk_Hold", "Hulk_Vault"}) {
    // Teleport is called directly, because GoTo would wait for the guest, who is hanging. Two
    // journeys of 1.5 s each pass without them.
    room.On(0, [&] { PortalManager::Current()->Teleport(name, 0, 0); });
    StepHostAlone(90);
  }
  room.StepSeconds(3);
  // Exactly one: a room built twice would give more, a room cleared too late would give none.
  EXPECT_EQ(room.On(1, [] { return SceneManager::FindAll<ThrowWeapon>().Count(); }), 1);
}

TEST_F(Hulk, AGuestWhoComesToARoomLateHasCountedTheSeedThatIsGone) {
  Board(2);
  room.On(0, [] { PortalManager::Current()->Teleport("Hulk_Vault", 0, 0); });
  StepHostAlone(90);
  // The host takes the seed before the guest has come into the room, so the guest can't have seen
  // it happen and has to learn it on arrival.
  room.On(0, [] { Crew()[0]->Warp(InRoom("Seed")->Position()); });
  StepHostAlone(30);
  room.StepSeconds(3);
  for (const int peer : present)
    room.On(peer, [&] {
      EXPECT_EQ(LoadData<FloatVariable>("Variable/Raid/Variable_Raid_Seeds")->Value(), 1) << peer;
      EXPECT_FALSE(InRoom("Seed")->IsActiveSelf()) << peer;
    });
}

TEST_F(Hulk, AWaveDoesNotFollowTheCrewOutOfTheHold) {
  Board(2);
  for (const float stay : {0.1f, 4.0f}) {  // while it is on its way, and when it is there
    GoTo("Hulk_Hold", 1);
    room.StepSeconds(stay);
    GoTo("Hulk_Shaft");
    room.StepSeconds(4);
    for (const int peer : present)
      EXPECT_FALSE(room.On(peer, [] { return SceneManager::FindFirst<EnemyBehaviour>(); })) << Whereabouts();
  }
}

TEST_F(Hulk, WhoHasFlownInStaysBehindWithTheirEggs) {
  Board(2);
  const auto callSpider = [&] {
    return room.On(0, [] { return EnemyBehaviourManager::SpawnEnemyWithRandomPosition("Spider", {20, 0, 10}); });
  };
  // The first two land and one of them dies, which leaves eggs; the third, called just before the
  // crew goes, is caught in flight. Each kind of leftover must be gone from the next room on both
  // peers.
  const Ref<EnemyBehaviour> mother = callSpider();
  callSpider();
  room.StepSeconds(2);
  room.On(0, [&] { mother->TryGetDamaged(1000); });
  room.StepSeconds(2);
  const auto hasEggs = [] { return SceneManager::FindByName("Egg(Clone)") != nullptr; };
  for (const int peer : present) ASSERT_TRUE(room.On(peer, hasEggs)) << peer;
  callSpider();  // still in the air when the crew leaves
  GoTo("Hulk_Shaft");
  room.StepSeconds(2);
  for (const int peer : present) {
    EXPECT_FALSE(room.On(peer, hasEggs)) << peer;
    EXPECT_FALSE(room.On(peer, [] { return SceneManager::FindFirst<EnemyBehaviour>(); })) << Whereabouts();
  }
}

TEST_F(Hulk, AWaveEndsWithItsLastBoarder) {
  Board(1);
  GoTo("Hulk_Hold");
  room.StepSeconds(3);
  const Ref<SceneObject> nextWave = InRoom("Waves/Second");
  // The list is made once, before any kill, so it holds the first wave alone. The 4 s after each
  // kill give the second wave time to come too early, which the next pass would notice.
  for (const auto& mite : SceneManager::FindAll<EnemyBehaviour>()) {
    EXPECT_FALSE(nextWave->IsActiveSelf());
    mite->TryGetDamaged(1000);
    room.StepSeconds(4);
  }
  EXPECT_TRUE(nextWave->IsActiveSelf());
}

TEST_F(Hulk, TheChapterPlaysForHostAndGuestAtTheGateAndInTheVault) {
  Board(2, true);
  const auto bothWatch = [&] {
    return room.On(0, CutsceneExtension::IsCutscenePlaying) && room.On(1, CutsceneExtension::IsCutscenePlaying);
  };
  room.StepSeconds(1);
  EXPECT_TRUE(bothWatch());
  ASSERT_TRUE(PlayUntil([] { return RoomName() != "Hulk_Gate"; }, 60)) << Whereabouts();
  room.StepSeconds(2);
  GoTo("Hulk_Vault");
  // The vault's scene does not start on arrival, so the raiders have to play for it. It must then
  // be running for both peers a second later.
  ASSERT_TRUE(PlayUntil(CutsceneExtension::IsCutscenePlaying, 90)) << Whereabouts();
  room.StepSeconds(1);
  EXPECT_TRUE(bothWatch());
  EXPECT_TRUE(PlayUntil([] { return RoomName() != "Hulk_Vault"; }, 60)) << Whereabouts();
}

TEST_F(Hulk, ThePlatformBugCarriesItsRiderButNobodyWhoHasSteppedOff) {
  Board(1);
  GoTo("Hulk_Shaft");
  const Ref<SceneObject> back = InRoom("Platform bug/Back");
  Hero(0)->Warp({25.5f, 0, 9});
  ASSERT_TRUE(room.StepUntil([&] { return back->Position().x < 30.6f; }, 8));
  // Puts the hero on its back at the left end of its path. Without any input they must be with it
  // at the right end, having been carried from about x 30.6 to 35.4.
  Hero(0)->SetPosition(back->Position());
  ASSERT_TRUE(room.StepUntil([&] { return back->Position().x > 35.4f; }, 8));
  EXPECT_LT(Distance(Hero(0)->Position(), back->Position()), 0.5f);
  Hero(0)->Warp({41.5f, 0, 9});
  room.StepSeconds(4);
  // After stepping off, the bug gets 4 s to move on, and the hero may not shift by more than 0.1.
  EXPECT_NEAR(Hero(0)->Position().x, 41.5f, 0.1f);
}

TEST_F(Hulk, AnArenaWalksInWhoIsOutOfViewAndKeepsThemIn) {
  Board(2);
  GoTo("Hulk_Tris");
  room.On(1, [&] { Hero(1)->Warp({-5.2f, 0, 13.5f}); });
  room.On(0, [&] { Hero(0)->Warp({9, 0, 13.5f}); });
  room.StepSeconds(1.2f);  // before the first rock
  // The guest began at x -5.2, out of view, and nobody played, so the arena itself has walked them
  // in.
  EXPECT_GT(Hero(1)->Position().x, -4.6f);
  room.On(1, [&] {
    EXPECT_EQ(Hero(1)->Movement().movementLimitCorrection(), Vector2());
    Hero(1)->SetPosition({-7, 0, 13.5f});
    // The correction is zero inside and names the side on which a hero has gone out, here (-1, 0)
    // at x -7.
    EXPECT_EQ(Hero(1)->Movement().movementLimitCorrection(), Vector2(-1, 0));
  });
}

TEST_F(Hulk, TrisWakesAlthoughAGuestLaggedBehindInTheMiddleOfTheLastRoom) {
  Board(2);
  GoTo("Hulk_Vault");
  room.On(1, [&] { Hero(1)->Warp({10, 0, 13.5f}); });
  room.StepSeconds(0.5f);
  GoTo("Hulk_Tris");
  const auto throws = [] { return InRoom("Arena/Creations")->ChildCount() > 0; };
  // Nobody moves yet, so she must not throw. Once the raiders play she has 6 s to begin, although
  // one of them came from the middle of the room before.
  EXPECT_FALSE(room.StepUntil([&] { return room.On(0, throws); }, 3));
  EXPECT_TRUE(PlayUntil(throws, 6));
}

TEST_F(Hulk, ARoomEnteredAgainLacksTheSeedsTakenAndOpensFromBehind) {
  Board(1);
  GoTo("Hulk_Vault");
  const Ref<FloatVariable> seeds = AssetStore::Load<FloatVariable>("Game/Variable/Raid/Variable_Raid_Seeds");
  const Vector3 place = InRoom("Seed")->Position();
  Hero(0)->Warp(place);
  room.Step(5);
  EXPECT_EQ(seeds->Value(), 1);
  GoTo("Hulk_Shaft");
  // Coming in by portal 1 is coming from behind: the door must be open already, and the seed taken
  // earlier must not lie there again.
  GoTo("Hulk_Vault", 1);
  room.StepSeconds(1.5f);
  EXPECT_FALSE(InRoom("Seed")->IsActiveSelf());
  EXPECT_FALSE(InRoom("Door/Blocker")->IsActiveSelf());

  // A room that does not exist is refused without starting a transition, which would otherwise
  // block the next GoTo. A portal number as high as 7 must still lead into the room.
  PortalManager::Current()->Teleport("Nowhere", 0, 0);
  EXPECT_FALSE(PortalManager::Current()->IsInTransition());
  GoTo("Hulk_Hold", 7);

  SceneManager::Load("GameplayScene");  // the next raid
  room.StepSeconds(5);
  // What was taken is remembered for one raid: loading the scene again sets the count to 0 and
  // brings the seed back.
  EXPECT_EQ(seeds->Value(), 0);
  GoTo("Hulk_Vault");
  EXPECT_TRUE(InRoom("Seed")->IsActiveSelf());
}

TEST(WholeGame, AHostAndAGuestTravelToTheHulkRaidItAndComeHome) {
  // Collects what the playthrough reports, to be printed on failure and searched for the victory
  // at the end.
  std::string told;
  Playthrough game({.players = 2,
                    .isOnline = true,
                    .missions = 4,
                    .runs = 1,
                    .cutsBattlesShort = true,
                    .playsRaidsOut = true,
                    .say = [&](const std::string& line) { told += line + "\n"; }});
  game.Session().StepSeconds(0.2f);
  // Progress is unlocked in the host's save before the playthrough begins, so the session starts
  // further along.
  game.Session().On(0, [] {
    for (const char* id : {"MQ-ForestPatrol", "MQ-LongSurvey", "MQ-ColdForge"})
      SaveGameExtension::GetCompletedMission()->Unlock(id, true);
    SaveGameExtension::GetUnlockedBiomes()->Unlock("desert", true);
    SaveGameExtension::GetUnlockedEngines()->Unlock("Diesel", true);
  });
  // An empty result means that nothing went wrong. As that alone would not prove that the raid
  // took place, the log must also name it as won.
  EXPECT_EQ(game.Play(), "") << told;
  EXPECT_NE(told.find("won  Hulk"), std::string::npos) << told;
}

}  // namespace gearlock
