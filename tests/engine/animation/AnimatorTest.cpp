/*
 * Tests how Animator plays clips, state machines, layers and overrides. The fixture registers a
 * small set of clips and one machine, then loads a Hero that has a Puppet, an Animator and a child
 * named Body. Tests set parameters, step the game, and read Body's transform and the Puppet's
 * fields to see what the clips did. The expected numbers follow from the keys in kContent, so a
 * change there has to be carried into the tests.
 */
#include <gtest/gtest.h>

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

// Records what clips do to it. The picture is set through SetPicture, which counts the changes,
// glow is a plain field, and calls from clip events are gathered in heard, in their order.
class Puppet : public Component {
  ENGINE_CLASS(Puppet, Component)

 public:
  void SetPicture(const std::string& value) { picture = value, ++pictureChanges; }
  void Say(const std::string& what) { heard += what + " "; }
  void Step() { heard += "step "; }

  std::string picture = "none", heard;
  float glow = 0;
  int pictureChanges = 0;
};
DESCRIBE(Puppet) {
  FIELDS(picture, glow);
  OPERATIONS(SetPicture, Say, Step);
}

// Makes entering a state visible from outside by setting a parameter. The machine below puts it on
// "jump" with the name "seen".
class SetsFlag : public StateBehaviour {
  ENGINE_CLASS(SetsFlag, StateBehaviour)

 public:
  void OnStateEntered(Animator& animator) override { animator.SetBool(name, true); }
  std::string name;
};
DESCRIBE(SetsFlag) { FIELDS(name); }

// Near and Far hold x at 2 and 10, so the blend gives 2 + 0.8 * way. The state "far" needs both
// isFar and a level of at least 2. The layer "Hands" starts at weight 0, so Spin stays unseen
// until a test raises it.
constexpr const char* kContent = R"({
  "Idle": { "class": "AnimationClip", "length": 1, "loops": true,
    "keys": { "Body": { "position.y": { "0": 0, "0.5": 1, "1": 0 } }, ".": { "Puppet.picture": ["a", "b"] } } },
  "Jump": { "class": "AnimationClip", "length": 0.5,
    "keys": { "Body": { "position": { "0": [0, 0, 0], "0.5": [4, 0, 0] }, "active": { "0": true, "0.25": false } },
              ".": { "Puppet.glow": { "0": 0, "0.5": 1 } } },
    "events": [ { "at": 0.25, "call": "Say", "with": "up" }, { "at": 0.5, "call": "Step" } ] },
  "Spin": { "class": "AnimationClip", "length": 2, "keys": { "Body": { "rotation.z": { "0": 0, "2": 90 } } } },
  "Far": { "class": "AnimationClip", "length": 1, "keys": { "Body": { "position.x": { "0": 10 } } } },
  "Near": { "class": "AnimationClip", "length": 1, "keys": { "Body": { "position.x": { "0": 2 } } } },
  "Machine": { "class": "AnimationMachine",
    "parameters": { "jump": "trigger", "isFar": false, "way": 0.0, "seen": false, "level": 0 },
    "states": {
      "idle": { "clip": "Idle", "to": { "far": "isFar and level >= 2", "ways": "way > 5 over 0.5" } },
      "jump": { "clip": "Jump", "to": { "idle": "end" }, "behaviours": [ { "class": "SetsFlag", "name": "seen" } ] },
      "far": { "clip": "Far", "to": { "idle": "not isFar" } },
      "ways": { "blend": { "by": "way", "clips": { "0": "Near", "10": "Far" } }, "to": { "idle": "way = 0" } } },
    "any": { "jump": "jump" },
    "layers": [ { "name": "Hands", "weight": 0, "states": { "spin": { "clip": "Spin" } } } ] }
})";

struct AnimatorTest : testing::Test {
  AnimatorTest() {
    // Before the scene is loaded, as the Hero's Animator refers to "Machine" by name.
    AssetStore::Current().AddData("", kContent);
    // Body starts at z 7, which Jump overwrites, so a test can tell whether it is given back.
    game.Load(R"([ { "name": "Hero", "components": { "Puppet": {}, "Animator": { "controller": "Machine" } },
                     "children": [ { "name": "Body", "position": [0, 0, 7] } ] } ])");
    animator = &game.Get<Animator>("Hero");
    puppet = &game.Get<Puppet>("Hero");
    body = &game.Get<SceneObject>("Body");
  }
  static Ref<AnimationClip> Clip(const char* name) { return AssetStore::Load<AnimationClip>(name); }

  TestGame game;
  Ref<Animator> animator;
  Ref<Puppet> puppet;
  Ref<SceneObject> body;
};

}  // namespace

TEST_F(AnimatorTest, PlaysStatesCallsOperationsAndGivesBackWhatItNoLongerMoves) {
  // Half of Idle's one second: y is at its key of 1, and the second of the two pictures is
  // showing.
  game.StepSeconds(0.5f);
  EXPECT_NEAR(body->LocalPosition().y, 1, 0.05f);
  EXPECT_EQ(puppet->picture, "b");
  EXPECT_EQ(puppet->pictureChanges, 2) << "only at its keys";

  animator->SetTrigger("jump");
  // A trigger stays set until a step uses it for a change of state.
  EXPECT_TRUE(animator->GetBool("jump"));
  game.Step();
  EXPECT_FALSE(animator->GetBool("jump"));
  EXPECT_EQ(animator->ClipName(), "Jump");
  EXPECT_TRUE(animator->GetBool("seen"));
  // Jump has no key for the picture, so it returns to the value it had before Idle moved it.
  EXPECT_EQ(puppet->picture, "none");
  // 0.3 of Jump's 0.5 seconds bring x to at least 4 * 0.6 = 2.4 and glow to 0.6. The event and the
  // switch to inactive at 0.25 have passed, the event at 0.5 has not.
  game.StepSeconds(0.3f);
  EXPECT_EQ(puppet->heard, "up ");
  EXPECT_FALSE(body->IsActiveSelf());
  EXPECT_GT(body->LocalPosition().x, 2);
  EXPECT_GT(puppet->glow, 0.5f);
  // Passes the end of Jump, so its last event is heard and the machine returns to idle. Idle keys
  // only y, so x, z, the active flag and glow go back to their starting values.
  game.StepSeconds(0.25f);
  EXPECT_EQ(puppet->heard, "up step ");
  EXPECT_EQ(animator->StateName(), "idle");
  EXPECT_TRUE(body->IsActiveSelf());
  EXPECT_EQ(body->LocalPosition().x, 0);
  EXPECT_EQ(body->LocalPosition().z, 7);
  EXPECT_EQ(puppet->glow, 0);
}

TEST_F(AnimatorTest, AdvancingByNothingMakesParametersTakeEffect) {
  animator->SetBool("isFar", true);
  // No time passes, but conditions are still checked and the new pose is applied.
  animator->AdvanceBy(0);
  EXPECT_EQ(animator->StateName(), "idle") << "the other half of the condition is missing";
  animator->SetInteger("level", 2);
  animator->AdvanceBy(0);
  EXPECT_EQ(animator->StateName(), "far");
  EXPECT_EQ(body->LocalPosition().x, 10);
  animator->SetTrigger("jump");
  // Taken back before the next advance, the trigger causes no change of state.
  animator->ResetTrigger("jump");
  animator->AdvanceBy(0);
  EXPECT_EQ(animator->StateName(), "far");
}

TEST_F(AnimatorTest, KeepsItsPaceWhenSwitchedOffAndOnWithinAFrame) {
  game.Step();
  animator->SetActive(false);
  animator->SetActive(true);
  // Three steps of 0.1 make 0.3 seconds, and y climbs to 1 in 0.5, so 0.6 is due. The tolerance
  // equals 0.005 seconds, so a lost or doubled step would show.
  game.Step(3, 0.1f);
  EXPECT_NEAR(body->LocalPosition().y, 0.6f, 0.01f);
}

TEST_F(AnimatorTest, DeactivationResetsAndDisablingFreezes) {
  animator->SetInteger("level", 2);
  animator->SetBool("isFar", true);
  game.Step();
  // While disabled, the animator keeps its state, pose and parameters. The cleared flag takes
  // effect only in the first step after it is enabled again.
  animator->SetEnabled(false);
  animator->SetBool("isFar", false);
  game.StepSeconds(1);
  EXPECT_EQ(animator->StateName(), "far");
  EXPECT_EQ(body->LocalPosition().x, 10);
  EXPECT_EQ(animator->GetInteger("level"), 2);
  animator->SetEnabled(true);
  game.Step();
  EXPECT_EQ(animator->StateName(), "idle");

  animator->SetBool("isFar", true);
  game.Step();
  // The puppet shares its object with the animator. Deactivation gives x back at once, and
  // afterwards the parameters have the machine's defaults and the state is idle again.
  puppet->SetActive(false);
  EXPECT_EQ(body->LocalPosition().x, 0);
  puppet->SetActive(true);
  EXPECT_EQ(animator->GetInteger("level"), 0);
  EXPECT_FALSE(animator->GetBool("isFar"));
  EXPECT_EQ(animator->StateName(), "idle");
}

TEST_F(AnimatorTest, OverridesReplaceClipsByNameWhileTheyPlay) {
  // Set before the controller is swapped, to show that it survives, and so that isFar alone is
  // enough to reach "far" later on.
  animator->SetInteger("level", 2);
  Ref<AnimationOverrides> overrides = AnimationOverrides::Over(animator->GetController());
  EXPECT_EQ(overrides->Name(), "Machine runtime");
  animator->SetController(overrides);
  EXPECT_EQ(animator->GetInteger("level"), 2) << "it is the same machine";
  game.Step();
  overrides->SetClip("Idle", Clip("Far"));  // by the clip's name
  overrides->SetClip("far", Clip("Near"));  // by the state's
  game.Step();
  EXPECT_EQ(animator->ClipName(), "Far");
  EXPECT_EQ(body->LocalPosition().x, 10);
  animator->SetBool("isFar", true);
  game.Step();
  EXPECT_EQ(body->LocalPosition().x, 2);
  // An empty clip removes the override, so the state plays its own clip again, with x at 10.
  overrides->SetClip("far", {});
  game.Step();
  EXPECT_EQ(body->LocalPosition().x, 10);
}

TEST_F(AnimatorTest, BlendsClipsLayersAndChanges) {
  // The blend target is 2 + 0.8 * 7.5 = 8. The change takes 0.5 seconds from x 0, so after 0.25 it
  // has come to about 4.
  animator->SetFloat("way", 7.5f);
  game.Step();
  game.StepSeconds(0.25f);
  EXPECT_NEAR(body->LocalPosition().x, 4, 0.3f) << "half way to 8";
  // Together 0.55 seconds, so the change is over and x is exactly 8.
  game.StepSeconds(0.3f);
  EXPECT_EQ(body->LocalPosition().x, 8);
  EXPECT_EQ(body->LocalEulerAngles().z, 0);
  animator->SetLayerWeight(1, 0.5f);
  // Spin does not loop, so after its 2 seconds it holds 90 degrees, of which a weight of 0.5 shows
  // 45.
  game.StepSeconds(2);
  EXPECT_NEAR(body->LocalEulerAngles().z, 45, 0.01f);
  animator->SetLayerWeight(1, 0);
  game.Step();
  EXPECT_EQ(body->LocalEulerAngles().z, 0);
}

TEST_F(AnimatorTest, UnknownNamesDoNoHarmAndWithoutAMachineAllAreKept) {
  animator->SetTrigger("dance");
  animator->Play("dance");
  EXPECT_FALSE(animator->GetBool("dance"));
  EXPECT_EQ(animator->GetFloat("dance"), 0);
  EXPECT_FALSE(animator->HasParameter("dance"));
  EXPECT_EQ(animator->FindParameter("jump"), ParameterKind::Trigger);
  // The unknown parameter was used several times above, but may be reported only once.
  int reports = 0;
  for (const LogEntry& entry : game->Log().Entries())
    reports += entry.text.find("parameter \"dance\"") != std::string::npos;
  EXPECT_EQ(reports, 1);
  Ref<Animator> free = NewObject("Free")->Add<Animator>();
  // With no machine, any name is stored as it comes. No change of state uses up the trigger, so it
  // is still set after three steps.
  free->SetTrigger("dance");
  game.Step(3);
  EXPECT_TRUE(free->GetBool("dance"));
  EXPECT_EQ(free->ClipName(), "");
}

TEST_F(AnimatorTest, PlaysSingleClipsOnceOrInALoop) {
  Ref<Animator> free = NewObject("Free")->Add<Animator>();
  // Clips find what they move by name below the animator's object, so this one needs a Body of its
  // own.
  NewObject("Body", &free->GetObject());
  Ref<SceneObject> part = free->GetObject().Child(0);
  int ended = 0;
  free->PlayClip(Clip("Jump"), [&] { ++ended; });
  game.StepSeconds(0.4f);
  EXPECT_EQ(free->ClipName(), "Jump");
  EXPECT_EQ(ended, 0);
  // 0.9 seconds in all, well past the end at 0.5, yet the callback runs just once.
  game.StepSeconds(0.5f);
  EXPECT_EQ(ended, 1);
  EXPECT_EQ(part->LocalPosition().x, 4) << "the last pose stays";
  free->LoopClip(Clip("Idle"));
  // One whole loop and a half, which is the top of Idle's movement again.
  game.StepSeconds(1.5f);
  EXPECT_NEAR(part->LocalPosition().y, 1, 0.05f);

  // On an animator with a machine, a single clip takes over for its own length of one second, and
  // then the machine's state is back.
  animator->PlayClip(Clip("Near"));
  game.Step();
  EXPECT_EQ(body->LocalPosition().x, 2);
  game.StepSeconds(1.1f);
  EXPECT_EQ(animator->ClipName(), "Idle") << "the machine goes on";
}

TEST_F(AnimatorTest, WrongContentIsNamed) {
  struct Case {
    const char *asset, *message;
  };
  for (const Case& c :
       {Case{R"({ "class": "AnimationClip", "keys": { ".": { "Puppet.colour": { "0": 1 } } } })",
             "no field \"colour\""},
        {R"({ "class": "AnimationClip", "keys": { ".": { "position": { "soon": [0, 0, 0] } } } })", "no time"},
        {R"({ "class": "AnimationMachine", "states": { "a": { "to": { "b": "end" } } } })", "no such state"},
        {R"({ "class": "AnimationMachine", "states": { "a": { "to": { "a": "x" } } } })", "no parameter \"x\""}}) {
    // Each case has a game of its own, because all of them name their asset "Wrong".
    TestGame other;
    AssetStore::Current().AddData("", std::string("{ \"Wrong\": ") + c.asset + "}");
    // Announced before the load that causes it. The load must also yield nothing, not a half-read
    // asset.
    other.ExpectError(c.message);
    EXPECT_FALSE(AssetStore::Load<Asset>("Wrong")) << c.message;
  }
}
