/*
 * Checks the order in which component hooks run, and what loading, copying, destroying and
 * changing scenes do to objects. Many tests load a small JSON scene of Witness components, whose
 * hooks add lines to a shared story and may carry out an action named in the scene. The test then
 * steps frames and compares the story with the lines it expects. TakeStory empties the story as it
 * reads it, so a call just before the part under test drops the setup lines.
 */
#include "engine/object/Describe.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

std::vector<std::string>& Story() {
  static GameLocal<std::vector<std::string>> story;
  return story;
}
std::vector<std::string> TakeStory() { return std::exchange(Story(), {}); }
using Lines = std::vector<std::string>;

/// Writes down which of its hooks run, and does what the test wants in them.
class Witness : public Component {
  ENGINE_CLASS(Witness, Component)

 public:
  void Note(std::string what) { Story().push_back(Name() + " " + what); }
  // Takes a text and a number so that wired arguments of the right and the wrong kind can both be
  // tried.
  void Greet(std::string whom, int times) { Note("greets " + whom + " " + std::to_string(times)); }

  std::string onWake, onStart, onUpdate, onDisabled;
  Ref<Witness> friend_;
  Ref<SceneObject> thing;
  WiredEvent<int> onCount;
  int counted = 0;
  void Count(int amount) { counted += amount; }
  // Subscribes to the event that may be calling it, which is how a test adds a listener in the
  // middle of an Invoke.
  void Join() { onCount += {this, &Witness::Count}; }

 private:
  // Carries out the action a hook was given; a text that matches no line here does nothing. "make
  // beside" adds a second Witness to the same object, so both write under one name.
  void Act(const std::string& action) {
    if (action == "destroy friend") Destroy(&friend_->GetObject());
    if (action == "disable") SetEnabled(false);
    if (action == "deactivate") SetActive(false);
    if (action == "fail") throw std::runtime_error("as planned");
    if (action == "wake thing") thing->SetActive(true);
    if (action == "take thing") thing->SetParent(&GetObject());
    if (action == "destroy thing") Destroy(thing);
    if (action == "make child") NewObject("Child", &GetObject())->Add<Witness>();
    if (action == "make beside") GetObject().Add<Witness>();
  }
  // Each hook notes itself before it acts, so its own line stands ahead of the lines its action
  // sets off.
  void OnWake() override { Note("wakes"), Act(onWake); }
  void OnEnabled() override { Note("on"); }
  void OnStart() override { Note("starts"), Act(onStart); }
  void OnUpdate() override { Note("updates"), Act(onUpdate); }
  // The action is cleared before it runs, so it happens once even if this hook is called again,
  // during the action or later.
  void OnDisabled() override { Note("off"), Act(std::exchange(onDisabled, {})); }
  void OnDestroyed() override { Note(friend_ ? "gone, friend there" : "gone"); }
};
DESCRIBE(Witness) {
  // Scene JSON can set these fields by name, and a wired event can name the operations in "call".
  // Other names are refused on load.
  FIELDS(onWake, onStart, onUpdate, onDisabled, friend_, thing, onCount, counted);
  OPERATIONS(Note, Greet, Count, Join);
}

}  // namespace

TEST(Lifecycle, WakesAllBeforeEnablingAnyAndStartsInTheNextFrame) {
  TestGame game;
  game.Load(R"([
    { "name": "A", "components": { "Witness": {} }, "children": [
      { "name": "B", "components": { "Witness": { "enabled": false } } },
      { "name": "C", "active": false, "components": { "Witness": {} } } ] },
    { "name": "D", "components": { "Witness": {} } } ])");
  // B wakes because only its component is disabled; C does not, because its object is inactive.
  EXPECT_EQ(TakeStory(), (Lines{"A wakes", "B wakes", "D wakes", "A on", "D on"}));
  game.Step();
  EXPECT_EQ(TakeStory(), (Lines{"A starts", "D starts", "A updates", "D updates"}));
  game.Get<SceneObject>("C").SetActive(true);
  game.Get<Witness>("B").SetEnabled(true);
  // Enabling what is already enabled runs no hook, so "B on" appears once below.
  game.Get<Witness>("B").SetEnabled(true);
  EXPECT_EQ(TakeStory(), (Lines{"C wakes", "C on", "B on"}));
  // B and C go off with their parent, after it, though neither was switched off itself.
  game.Get<SceneObject>("A").SetActive(false);
  EXPECT_EQ(TakeStory(), (Lines{"A off", "B off", "C off"}));
}

TEST(Lifecycle, DestroyedThingsReadAsNoneAtOnceAndAreReadableInTheirLastHooks) {
  TestGame game;
  game.Load(R"([ { "name": "Parent", "components": { "Witness": { "friend_": "Child" } }, "children": [
      { "name": "Child", "components": { "Witness": { "friend_": ".." } } } ] },
      { "name": "Other", "components": { "Witness": { "friend_": "/Parent/Child" } } } ])");
  game.Step();
  TakeStory();
  Witness& other = game.Get<Witness>("Other");
  Ref<SceneObject> parent = &game.Get<SceneObject>("Parent");
  Destroy(parent);
  // No frame has passed since Destroy, yet references and searches already find nothing, for the
  // child as well. The hooks wait for the next Step.
  EXPECT_FALSE(parent);
  EXPECT_FALSE(other.friend_);
  EXPECT_FALSE(SceneManager::FindByName("Child", true));
  EXPECT_EQ(TakeStory(), Lines{});
  game.Step();
  // The dying objects no longer update; their hooks follow the updates of the rest. Inside them
  // friend_ reads as present again, even the Child's reference to a Parent whose last hook has
  // already run.
  EXPECT_EQ(TakeStory(), (Lines{"Other updates", "Parent off", "Child off", "Parent gone, friend there",
                                "Child gone, friend there"}));
}

TEST(Lifecycle, ThingsMayDisableDestroyAndWakeOthersInTheirHooks) {
  TestGame game;
  game.ExpectError("OnUpdate of");
  game.Load(
      R"([ { "name": "A", "components": { "Witness": { "onWake": "wake thing", "thing": "/B", "onStart": "destroy friend", "friend_": "/C" } } },
      { "name": "B", "active": false, "components": { "Witness": { "onUpdate": "fail" } } },
      { "name": "C", "components": { "Witness": {} } },
      { "name": "D", "components": { "Witness": { "onWake": "disable" } } },
      { "name": "E", "components": { "Witness": { "onStart": "deactivate" } } } ])");
  // A's hook wakes B in the middle of the waking pass, so B is awake and on before C wakes. D
  // disables itself while waking and therefore gets neither "on" nor "off".
  EXPECT_EQ(TakeStory(),
            (Lines{"A wakes", "B wakes", "B on", "C wakes", "D wakes", "E wakes", "A on", "C on", "E on"}));
  game.Step();
  // B starts first because it was switched on first. A destroys C before C can start, and E
  // switches itself off before the updates. The exception from B is reported as the expected error
  // and the frame goes on to C's end.
  EXPECT_EQ(TakeStory(),
            (Lines{"B starts", "A starts", "E starts", "E off", "A updates", "B updates", "C off", "C gone"}));
}

TEST(Lifecycle, WhatALastHookPutsOnADyingThingGoesWithIt) {
  // The expected lines begin at the destruction. What the hook adds still gets its full run of
  // hooks, and goes off only after A's own Witness is gone.
  const std::pair<std::string, Lines> cases[] = {
      {"make child", {"A off", "Child wakes", "Child on", "A gone", "Child off", "Child gone"}},
      {"make beside", {"A off", "A wakes", "A on", "A gone", "A off", "A gone"}},
      {"take thing", {"A off", "A gone", "B off", "B gone"}}};
  for (const auto& [action, story] : cases) {
    TestGame game;
    game.Load(R"([ { "name": "A", "components": { "Witness": { "thing": "/B", "onDisabled": ")" + action + R"(" } } },
                   { "name": "B", "components": { "Witness": {} } } ])");
    DestroyNow(&game.Get<SceneObject>("A"));
    // Skips the four lines from loading: A and B wake, then both go on.
    EXPECT_EQ(Lines(Story().begin() + 4, Story().end()), story) << action;
    TakeStory();
    game.Step(2);
    // B lives on for two frames, except where A took it as a child and it was destroyed along with
    // A.
    EXPECT_EQ(TakeStory(), action == "take thing" ? Lines{} : (Lines{"B starts", "B updates", "B updates"})) << action;
  }
}

TEST(Lifecycle, AnObjectThatItsDisabledHookBringsBackIsWhollyOn) {
  TestGame game;
  game.Load(
      R"([ { "name": "A", "components": { "Witness": { "thing": ".", "onDisabled": "wake thing" }, "Witness#2": {} } } ])");
  game.Step();
  TakeStory();
  game.Get<SceneObject>("A").SetActive(false);
  game.Step();
  // The first Witness switches the object on again from its own "off", so the second is never
  // switched off: one "off", one "on", then an update from each. Neither starts again.
  EXPECT_EQ(TakeStory(), (Lines{"A off", "A on", "A updates", "A updates"}));
}

TEST(Lifecycle, CopiesAreWholeAndKeepInnerReferencesInside) {
  TestGame game;
  game->Assets().AddTemplate("Crate",
                             R"({ "components": { "Witness": { "friend_": "Lid", "counted": 3 } }, "children": [
      { "name": "Lid", "position": [0, 1, 0], "components": { "Witness": { "onCount": [
          { "to": "..:Witness", "call": "Count" }, { "to": "..:Witness", "call": "Greet", "args": ["crew", 2] } ] } } } ] })");
  game->Assets().AddTemplate("Big crate",
                             R"({ "template": "Crate", "scale": 2, "components": { "Witness": { "counted": 5 } },
      "overrides": { "Lid": { "name": "Top" } } })");
  // Templates are found whatever the case of the name. The loaded original runs no hooks; the
  // story below holds lines from the copy alone.
  Ref<Witness> original = AssetStore::Load<Witness>("big CRATE");
  Ref<Witness> copy = Copy(original);
  EXPECT_EQ(TakeStory(), (Lines{"Big crate(Clone) wakes", "Top wakes", "Big crate(Clone) on", "Top on"}));
  EXPECT_EQ(copy->counted, 5);
  // The path "Lid" still leads to the child after its override renamed it "Top", and the copy
  // refers to its own child, not to the template's.
  EXPECT_EQ(&copy->friend_->GetObject().Root(), &copy->GetObject());
  // The lid sits 1 above its parent, and the parent's scale of 2 makes that 2 in the world.
  EXPECT_EQ(copy->friend_->Position(), Vector3(0, 2, 0));
  // Count receives the event's 4, so 5 becomes 9 in the copy only. Greet gets the arguments
  // written in the template instead of the 4.
  copy->friend_->onCount.Invoke(4);
  EXPECT_EQ(copy->counted, 9);
  EXPECT_EQ(original->counted, 5);
  EXPECT_EQ(TakeStory(), Lines{"Big crate(Clone) greets crew 2"});
}

TEST(Lifecycle, WhoJoinsDuringAnEventHearsTheNextOne) {
  TestGame game;
  game.Load(
      R"([ { "name": "A", "components": { "Witness": { "onCount": [{ "to": ".:Witness", "call": "Join" }] } } } ])");
  Witness& witness = game.Get<Witness>("A");
  witness.onCount.Invoke(4);
  // Join added Count during this call, too late to hear it. The second Invoke reaches Count once
  // and gives 4.
  EXPECT_EQ(witness.counted, 0);
  witness.onCount.Invoke(4);
  EXPECT_EQ(witness.counted, 4);
}

TEST(Lifecycle, SceneChangesTakeEffectAtTheFramesEndAndSpareKeptObjects) {
  TestGame game;
  game->Assets().AddScene("Next", R"({ "objects": [ { "name": "New", "components": { "Witness": {} } } ] })");
  game.Load(
      R"([ { "name": "Old", "components": { "Witness": {} } }, { "name": "Kept", "components": { "Witness": {} } } ])");
  SceneManager::KeepAcrossLoads(game.Get<SceneObject>("Kept"));
  SceneLoad load = SceneManager::LoadAsync("NEXT");
  load.SetMayActivate(false);
  game.Step(2);
  // While activation is held back, progress stays at 0.9 and the old scene keeps running, however
  // ready the new one is.
  EXPECT_FLOAT_EQ(load.Progress(), 0.9f);
  EXPECT_FALSE(load.IsDone());
  load.SetMayActivate(true);
  TakeStory();
  game.Step();
  EXPECT_TRUE(load.IsDone());
  EXPECT_EQ(SceneManager::ActiveName(), "Next");
  // The old scene still updates in the frame of the change. New wakes at its end and has neither
  // started nor updated yet, and Kept goes through no hook but its update.
  EXPECT_EQ(TakeStory(), (Lines{"Old updates", "Kept updates", "Old off", "Old gone", "New wakes", "New on"}));
  game.ExpectError("no scene \"Nowhere\"");
  SceneManager::Load("Nowhere");
  game.Step();
  // A scene that does not exist is reported as an error and leaves the current one in place.
  EXPECT_EQ(SceneManager::ActiveName(), "Next");
}

TEST(Lifecycle, WhatASceneDestroysAsItGoesIsGoneBeforeTheNextOneWakes) {
  TestGame game;
  game->Assets().AddScene("Next", R"({ "objects": [ { "name": "New", "components": { "Witness": {} } } ] })");
  game.Load(R"([ { "name": "Old", "components": { "Witness": { "thing": "/Kept", "onDisabled": "destroy thing" } } },
                 { "name": "Kept", "components": { "Witness": {} } } ])");
  // Being kept spares an object from the scene change, not from Destroy: Old's last hook still
  // ends it, and its hooks finish before New wakes.
  SceneManager::KeepAcrossLoads(game.Get<SceneObject>("Kept"));
  game.Step();
  TakeStory();
  SceneManager::Load("Next");
  game.Step();
  EXPECT_EQ(TakeStory(), (Lines{"Old updates", "Kept updates", "Old off", "Old gone", "Kept off", "Kept gone",
                                "New wakes", "New on"}));
}

TEST(Lifecycle, WrongContentIsRefusedWithFileLineAndName) {
  struct {
    const char* scene;
    const char* message;
  } const cases[] = {
      {"[ { \"name\": \"A\",\n \"components\": { \"Nothing\": {} } } ]",
       "scene:2: there is no component class \"Nothing\""},
      {"[ { \"name\": \"A\", \"components\": { \"Witness\": {\n\"counte\": 1 } } } ]",
       "scene:2: \"A\": Witness has no field \"counte\""},
      {"[ { \"components\": { \"Witness\": { \"counted\": \"x\" } } } ]", "Witness.counted: expected a whole number"},
      {"[ { \"components\": { \"Witness\": { \"thing\": \"Nobody\" } } } ]", "no object is at \"Nobody\""},
      {"[ { \"components\": { \"Witness\": { \"onCount\": [ { \"to\": \".:Witness\", \"call\": \"Sing\" } ] } } } ]",
       "Witness has no operation \"Sing\""},
      {"[ { \"components\": { \"Witness\": { \"onCount\": [ { \"to\": \".:Witness\", \"call\": \"Greet\", \"args\": "
       "[1, 2] } ] } } } ]",
       "expected a text"},
      {"[ { \"components\": { \"Witness\": { \"counted\": 1, \"counted\": 2 } } } ]", "counted"},
      {"[ { \"tag\": \"Hero\" } ]", "no tag is named \"Hero\""},
      {"[ { \"components\": { \"Witness\": { \"\": 1 } } } ]", "Witness has no field \"\""},
      {"[ { \"colour\": 1 } ]", "an object has no \"colour\""},
  };
  TestGame game;
  for (const auto& wrong : cases) {
    try {
      game.Load(wrong.scene);
      // Reached only if Load did not throw. One game serves all cases, so a refused scene must not
      // keep the next from being read.
      ADD_FAILURE() << "accepted: " << wrong.scene;
    } catch (const JsonError& error) {
      EXPECT_NE(std::string(error.what()).find(wrong.message), std::string::npos) << error.what();
    }
  }
}

TEST(Lifecycle, ACopyThatKeepsItsWorldPoseKeepsItsSizeAndTemplatesTakeNoChildren) {
  TestGame game;
  game->Assets().AddTemplate("Thing", "{}");
  game.Load(R"([ { "name": "Big", "scale": 4, "children": [ { "name": "Inner", "position": [1, 0, 0] } ] },
                 { "name": "Double", "scale": 2 } ])");
  Ref<SceneObject> copy =
      Copy(&game.Get<SceneObject>("Inner"), {.parent = &game.Get<SceneObject>("Double"), .keepWorldPose = true});
  // Inner's 1 under a scale of 4 is 4 in the world. Under Double the copy needs a local scale of 4
  // / 2 = 2 to keep its size.
  EXPECT_EQ(copy->Position(), Vector3(4, 0, 0));
  EXPECT_EQ(copy->WorldScale(), Vector3(4, 4, 4));

  Ref<SceneObject> original = AssetStore::Load<SceneObject>("Thing");
  game.ExpectError("into or out of a template");
  // SetParent reports an error and changes nothing, whereas NewObject throws. The template has no
  // child after either.
  copy->SetParent(original);
  EXPECT_THROW(NewObject("Stray", original), std::logic_error);
  EXPECT_EQ(original->ChildCount(), 0);
}

namespace {

class Subscriber : public Component {
  ENGINE_CLASS(Subscriber, Component)

 public:
  Chain<void(int)> chain;
  int sum = 0;
  bool isShy = false;  // switches itself off

 private:
  // Subscribes anew each time the component goes on. A shy one is already off again when it
  // reaches WhileEnabled, and that late subscription must not last either.
  void OnEnabled() override {
    if (isShy) SetEnabled(false);
    WhileEnabled(chain, {this, &Self::Hear});
  }
  void Hear(int value) { sum += value; }
};
DESCRIBE(Subscriber) {}

}  // namespace

TEST(Lifecycle, ASubscriptionLastsWhileItsComponentIsEnabled) {
  TestGame game;
  game.Load(R"([ { "name": "Ear", "components": { "Subscriber": {} } } ])");
  Subscriber& ear = game.Get<Subscriber>("Ear");
  ear.chain(1);
  ear.SetEnabled(false);
  ear.chain(10);
  ear.SetEnabled(true);
  ear.SetActive(false);
  ear.SetActive(true);
  ear.chain(100);
  // 1 + 100: the 10 fell while the ear was off. A subscription left over from before the switching
  // would have counted the 100 twice.
  EXPECT_EQ(ear.sum, 101);
  ear.SetEnabled(false);
  ear.isShy = true;
  ear.SetEnabled(true);
  ear.chain(1000);
  ear.isShy = false;
  ear.SetEnabled(true);
  Destroy(&ear.GetObject());
  // No frame has passed since Destroy, so the component can still be reached here, but its
  // subscription has already ended.
  ear.chain(10000);
  EXPECT_EQ(ear.sum, 101);
}
