// Two peers play each stage with its machines. Whatever then stands still has to look and stand in the way alike on
// both.
#include <deque>

#include "engine/navigation/NavMeshObstacle.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Label.h"
#include "game/character/CharacterController.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/modifier/ModifierController.h"
#include "tests/game/modifier/ModifierSteps.h"
#include "tests/game/replication/HouseRules.h"
#include "tests/game/replication/Sights.h"
#include "tests/game/stage/StagePlay.h"
#include "tests/support/ScriptedPlayer.h"

namespace gearlock {
namespace {

// One thing at rest. The text has to match exactly, while the place may be off by less than the
// tolerance, which the test sets tighter for one peer over time than between peers.
struct Thing {
  std::string what;
  Vector3 place;

  bool IsLike(const Thing& other, float tolerance) const {
    return what == other.what && Distance(place, other.place) < tolerance;
  }
};
using Things = std::vector<Thing>;

bool Contains(const Things& things, const Thing& wanted, float tolerance) {
  return std::ranges::any_of(things, [&](const Thing& thing) { return thing.IsLike(wanted, tolerance); });
}

// Gathers what can be seen, what is solid and what blocks paths, as one flat list. An object with
// a picture and a collider thus appears twice, and each part has to match on its own.
Things LookAbout() {
  Things things;
  const auto add = [&](const Component& part, const std::string& what, const Vector3& place) {
    // Heroes and enemies move by themselves, so nothing below them can count as standing still.
    // Heroes are compared through HeroesAndScrap instead.
    const bool isAlive = part.FindAbove<CharacterController>() || part.FindAbove<EnemyBehaviour>();
    const bool isHalo = part.Name() == "Seen";  // what this device's own hero would take
    if (part.IsEnabled() && !isAlive && !isHalo) things.push_back({part.Name() + " " + what, place});
  };
  // One decimal is enough to tell colours apart and hides the small steps of a fade.
  const auto tone = [](const Color& color) { return fmt::format("{:.1f} {:.1f} {:.1f}", color.r, color.g, color.b); };
  // Pictures that are nearly transparent or shrunk to nothing are left out, because a player can't
  // see whether they are there.
  for (const auto& picture : SceneManager::FindAll<SpriteRenderer>())
    if (picture->GetSprite() && picture->GetColor().a > 0.05f && picture->GetObject().WorldScale().x != 0)
      add(*picture, "shows " + picture->GetSprite()->Name() + " in " + tone(picture->GetColor()), picture->Position());
  for (const auto& sign : SceneManager::FindAll<WorldLabel>())
    if (sign->GetAlpha() > 0.05f) add(*sign, "says " + sign->GetText(), sign->Position());
  for (const auto& body : SceneManager::FindAll<MeshRenderer>())
    if (body->CoatCount() > 0) add(*body, "is a body in " + tone(body->Coat(0).second.color), body->Position());
  // Triggers stop nobody, so only solid colliders count. Their place is the centre of the bounds,
  // which also tells when the shape has shifted on an object that stays put.
  for (const auto& collider : SceneManager::FindAll<Collider>())
    if (!collider->IsTrigger()) add(*collider, "is hard", collider->GetBounds().center);
  for (const auto& obstacle : SceneManager::FindAll<NavMeshObstacle>())
    add(*obstacle, "is in the way", obstacle->Position());
  return things;
}

struct StageAndMachines {
  const char* stage;
  List<std::string> machines;
};

struct StagesAtRest : testing::TestWithParam<StageAndMachines>, ModifierSteps {
  void SetUp() override {
    // Another seed plays another course of the game; without the variable it is 1, so runs start
    // alike.
    const char* wish = std::getenv("GEARLOCK_RANDOM_SEED");
    const int seed = wish ? std::atoi(wish) : 1;
    room.AddGames(2);
    for (int peer = 0; peer < 2; ++peer)
      room.On(peer, [&] {
        // Each pair of seed and peer gives its own number: seed 1 gives 2 and 3, seed 2 gives 4
        // and 5. The two players therefore don't make the same moves.
        Random::Current().Seed(seed * 2 + peer);
        ScriptedPlayer& player = crew.emplace_back(room.Game(peer), seed * 2 + peer);
        player.mischief = 0.3f;
        player.worksMachines = true;
      });
    room.Join();
    for (int peer = 0; peer < 2; ++peer) {
      room.On(peer, [&] {
        VariableGetter::GetGameplayStartTrigger()->RegisterOnRaise([this] { ++started; });
        TankData::GetAllyTank()->SetTank(TankVariable::DefaultTank());
        TankData::GetEnemyTank()->SetTank("Empty Enemy");
        // Only the host picks the stage; the guest has to be told by the session.
        if (peer == 0) ForceStage(GetParam().stage);
        SceneManager::Load("GameplayScene");
        Copy(AssetStore::Load<SceneObject>("Modifier/Loader"));
        // The machines are added to these controllers, so they have to outlive the change of
        // scene.
        for (const auto& controller : {Ally(), Enemy()}) SceneManager::KeepAcrossLoads(controller->GetObject());
        for (const std::string& id : GetParam().machines) Add(id);
      });
      room.Step(20);
    }
    ASSERT_TRUE(room.StepUntil([&] { return started == 2; }, 20));
    for (int peer = 0; peer < 2; ++peer)
      for (const std::string& id : GetParam().machines) {
        const std::string name = id == "AngryStompTrigger" ? "StompPlug" : id;  // it comes in two halves
        EXPECT_TRUE(room.On(peer, [&] { return SceneManager::FindByName(name + "(Clone)"); })) << id << " " << peer;
      }
    // Taken once both have started and before anyone plays, so it holds the belts' places from
    // before the players move them.
    for (int peer = 0; peer < 2; ++peer) crew[peer].beltsToKeep = room.On(peer, BeltHome::OfAllBelts);
  }

  // Lets both players act and then steps once, so their moves fall in the same frame. The frame
  // count goes on between calls: Play(0.35f) is 21 frames, and the rules are still checked every
  // 15.
  void Play(float seconds) {
    for (int frame = 0; frame < seconds * 60; ++frame) {
      for (int peer = 0; peer < 2; ++peer) room.On(peer, [&] { crew[peer].Play(); });
      room.Step();
      if (++frames % 15 == 0) rules.Check(room, 2);
    }
  }
  // Stops the sources of change first (players, spawners, enemies) and then plays on for 5
  // seconds, so that whatever is still moving can come to rest.
  void Rest() {
    for (ScriptedPlayer& player : crew) player.isResting = true;
    room.On(0, [] {
      for (const auto& spawner : SceneManager::FindAll<ProjectileCrafter>()) spawner->SetSpawnActive(false);
      EnemyBehaviourManager::instance->KillAllEnemy();
    });
    Play(5);
  }

  int started = 0, frames = 0;
  HouseRules rules;
  TestRoom room{kBadLine};
  std::deque<ScriptedPlayer> crew;
};

TEST_P(StagesAtRest, AreTheSameForEveryPeer) {
  Play(25);
  Rest();
  // still holds what a peer had in its place at every look, seen all that it had at any look.
  // Comparing the one with the other forgives things that blink or swing at different moments on
  // the two peers.
  Things still[2], seen[2];
  // Not empty at first, so that the first look compares at all. Once a look finds no difference it
  // stays empty, so one moment of agreement is enough.
  std::string amongTheLiving = "not looked yet";
  for (int look = 0; look < 12; ++look) {
    for (int peer = 0; peer < 2; ++peer) {
      const Things now = room.On(peer, LookAbout);
      if (look == 0) still[peer] = now;
      // Compares with the place from the first look and not from the last one, so a slow drift
      // adds up and drops the thing once it is 0.02 away.
      std::erase_if(still[peer], [&](const Thing& thing) { return !Contains(now, thing, 0.02f); });
      seen[peer].insert(seen[peer].end(), now.begin(), now.end());
    }
    // A hazard may still push a hero about, and a machine throw scrap.
    if (!amongTheLiving.empty()) amongTheLiving = DifferencesOfHeroesAndScrap(room, {1});
    Play(0.35f);
  }
  EXPECT_EQ(amongTheLiving, "");
  EXPECT_EQ(rules.Broken(), "");
  // Makes sure that there was something to compare; with an empty list the loop below would pass
  // without a check.
  EXPECT_GT(still[0].size(), 100u);
  // Goes both ways, so things that only the guest has are found as well as those it lacks.
  for (int peer = 0; peer < 2; ++peer)
    for (const Thing& thing : still[peer])
      EXPECT_TRUE(Contains(seen[1 - peer], thing, 0.12f))
          << "only " << (peer == 0 ? "the host" : "the guest") << " has " << thing.what
          << fmt::format(" at {:.1f} {:.1f} {:.1f}", thing.place.x, thing.place.y, thing.place.z);
}

// The stage names the test case, so each stage may appear once and its name may hold only letters,
// digits and underscores.
INSTANTIATE_TEST_SUITE_P(, StagesAtRest,
                         testing::Values(StageAndMachines{"Workshop", {"ArmorGenerator", "EssenceLaser", "Upgrader"}},
                                         StageAndMachines{"Foundry", {"PaintShop", "Splitter", "Dodge"}},
                                         StageAndMachines{"Greenhouse", {"Rockets", "PowerBuff", "AutoCannon"}},
                                         StageAndMachines{"Icehouse", {"AngryStompTrigger", "Replacer", "BeltSpeed"}},
                                         StageAndMachines{"Portal", {"AngryStompTrigger", "MedusaPower", "Upgrader"}},
                                         StageAndMachines{"Hologram", {"BulletTime", "Replacer", "EnhancedDefense"}},
                                         StageAndMachines{"Trampoline", {"ArmoredSkin", "AutoCannon", "Splitter"}},
                                         StageAndMachines{"WeightLimit", {"ReactiveArmor", "Rockets", "Upgrader"}},
                                         StageAndMachines{"Recycler", {"EssenceLaser", "PaintShop", "Dodge"}}),
                         [](const auto& test) { return std::string(test.param.stage); });

}  // namespace
}  // namespace gearlock
