/*
 * Stress-tests the order of component hooks by letting a component disturb the scene from inside
 * its own hooks, routines and tween callbacks. Each hook tells Play whether it is due; Play notes
 * a violation in fault and then, by chance and within a shared budget, makes one random change,
 * which may set off further hooks before it returns. The test does this for thirty seeds, then
 * unloads all scenes and expects present at zero and fault empty.
 */
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "engine/tween/Tween.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

/// Makes, moves, switches and destroys whatever there is in all of its hooks, and knows which hook may come when.
class Imp : public Component {
  ENGINE_CLASS(Imp, Component)

 public:
  static inline GameLocal<int> pranksLeft, present;
  static inline GameLocal<std::string> fault;

  Routine Roam(int way) {
    // Five values in a row meet each remainder once, so a run that isn't stopped comes to the
    // nested Roam. From 3 it goes 3, 4, then Roam(6) with 6, 7, 8, 9, then Roam(11): it nests
    // deeper and deeper and doesn't return by itself.
    for (int i = way; i < way + 5; ++i) {
      Play("a routine", true);
      if (i % 5 == 0) co_await NextFrame();
      if (i % 5 == 1) co_await NextPhysicsStep();
      if (i % 5 == 2) co_await EndOfFrame();
      if (i % 5 == 3) co_await AnyRoaming();
      if (i % 5 == 4) co_await Roam(i + 2);
    }
  }

 private:
  static int Draw(int count) { return Random::Current().Range(0, count); }
  template <class T>
  static Ref<T> Any() {
    const List<Ref<T>> all = SceneManager::FindAll<T>(true);
    return all[Draw(all.Count())];
  }

  static void Send(Imp& imp) { imp._roaming = imp.StartRoutine(imp.Roam(Draw(5))); }
  static Routine AnyRoaming() {
    // Any draws an index below the count, so it must not be asked when there is no imp.
    const Ref<Imp> imp = SceneManager::FindFirst<Imp>(true) ? Any<Imp>() : Ref<Imp>();
    return imp ? imp->_roaming : Routine();
  }

  // The hooks change their flags in the argument for isDue, before this body runs, so hooks set
  // off by the prank already see the new state.
  void Play(const char* hook, bool isDue) {
    if (!isDue || _isGone) *fault = hook;
    if (*pranksLeft <= 0 || Draw(3) > 0 || !SceneManager::FindFirst<Imp>(true)) return;
    // Paid before the prank, so nested hooks share what is left and the recursion comes to an end.
    --*pranksLeft;
    const Ref<SceneObject> object = Draw(3) ? Any<SceneObject>() : Ref<SceneObject>(&GetObject());
    const Ref<SceneObject> other = Any<SceneObject>();
    const Ref<Imp> imp = Any<Imp>();
    if (!object) return;
    const bool hasRoom = SceneManager::FindAll<SceneObject>(true).Count() < 50;
    switch (Draw(16)) {
      case 0:
        return object->SetActive(false);
      case 1:
      case 2:
        return object->SetActive(true);
      case 3:
        return imp->SetEnabled(!imp->IsEnabled());
      case 4:
        return Destroy(object);
      case 5:
        return DestroyNow(object);
      case 6:
        return Draw(2) ? Destroy(Ref<Component>(imp)) : DestroyNow(Ref<Component>(imp));
      case 7:
        // An object can't hang below its own descendant, or the tree would become a ring.
        if (!other->IsBelow(*object)) object->SetParent(Draw(3) ? other : Ref<SceneObject>(), Draw(2));
        return;
      case 8:
      case 9:
        if (hasRoom) NewObject("Imp", Draw(2) ? object : Ref<SceneObject>(&GetObject()))->Add<Imp>();
        return;
      case 10:
        if (hasRoom) Copy(object, {.parent = Draw(2) ? other : Ref<SceneObject>()});
        return;
      case 11:
      case 12:
        return Send(*imp);
      case 13:
        return imp->StopAllRoutines();
      case 14:
        // Passes true, so only _isGone can make this a fault: it catches a callback that comes
        // after the imp's end.
        Tween::Position(object, {1, 2, 3}, 0.05f).OnEnd({&*imp, [imp] { imp->Play("a tween", true); }});
        return;
      case 15:
        if (Draw(5) == 0) SceneManager::Load("Den");
        return;
    }
  }

  void OnWake() override { Play("wake", !std::exchange(_hasWoken, true)); }
  // Only the first enabling counts the imp, while OnDestroyed takes it off each time, so a missing
  // or doubled end shows in present.
  void OnEnabled() override {
    *present += !std::exchange(_wasOn, true);
    Play("enabled", _hasWoken && !std::exchange(_isOn, true));
  }
  void OnStart() override { Play("start", _isOn && !std::exchange(_hasStarted, true)); }
  void OnPhysicsStep() override { Play("physics step", _isOn && _hasStarted); }
  void OnUpdate() override { Play("update", _isOn && _hasStarted); }
  void OnLateUpdate() override { Play("late update", _isOn && _hasStarted); }
  void OnTriggerEntered(Collider&) override { Play("contact", _isOn && _hasStarted); }
  void OnTriggerInside(Collider&) override { Play("contact", _isOn && _hasStarted); }
  void OnDisabled() override { Play("disabled", std::exchange(_isOn, false)); }
  void OnDestroyed() override {
    --*present;
    Play("destroyed", !_isOn);
    // Set after Play, so the last prank isn't a fault itself but whatever this imp plays later is.
    _isGone = true;
  }

  bool _hasWoken = false, _wasOn = false, _isOn = false, _hasStarted = false, _isGone = false;
  Routine _roaming;
};
DESCRIBE(Imp) {}

}  // namespace

TEST(MischiefInHooks, BreaksNoOrderAndLeavesNothingBehind) {
  for (uint64_t seed = 1; seed <= 30; ++seed) {
    TestGame game({.randomSeed = seed});
    AssetStore::Current().AddScene("Den", R"({ "objects": [
        { "name": "A", "components": { "Imp": {}, "Imp#2": {}, "BoxCollider": { "isTrigger": true } }, "children": [
          { "name": "B", "components": { "Imp": {} } } ] },
        { "name": "C", "components": { "Imp": {}, "BoxCollider": {}, "Rigidbody": { "isKinematic": true } } } ] })");
    for (int frame = 0; frame < 150; ++frame) {
      if (!SceneManager::FindFirst<Imp>()) SceneManager::Load("Den");
      *Imp::pranksLeft = 12;
      game.Step();
    }
    // Pranks left over from the last frame can still be played during the unloading.
    game->Scenes().UnloadAll();
    EXPECT_EQ(*Imp::present, 0) << "seed " << seed;
    EXPECT_EQ(*Imp::fault, "") << "seed " << seed;
  }
}
