/*
 * Runs the life of scenes and their objects, from building and waking through the passes of a
 * frame to tearing down and freeing. Components wake once, are switched on and off with their
 * object's activity, and start before their first update. Destroy marks a thing as dying and
 * queues it, EndFrame runs its last hooks through TearDown, and FreeDead deletes it once nothing
 * holds it. Requested loads wait in a queue until FinishLoads. Hooks may make, move or destroy
 * things in the middle of all this, so flags are set before a hook and checked again after it, and
 * tearing down repeats in a limited number of rounds.
 */
#include "engine/scene/Scenes.h"

#include <algorithm>
#include <span>

#include "engine/asset/Assets.h"
#include "engine/data/Text.h"
#include "engine/object/CopyName.h"
#include "engine/object/Log.h"
#include "engine/object/Scratch.h"
#include "engine/scene/Game.h"
#include "engine/scene/ObjectBuilder.h"
#include "engine/scene/ParentChanges.h"
#include "engine/scene/RoutineScheduler.h"
#include "engine/scene/System.h"
#include "engine/scene/Time.h"

namespace engine {

namespace {

// Rounds count from 0 up to and including this, so there are nine; in the ninth, RunLastHooks and
// Dismantle skip the components' hooks.
constexpr int kLastRounds = 8;  // in which last hooks may make something new; whoever does it each time is cut off

// Appends, parents before children, so several trees can share the lists. The callers work on this
// snapshot while hooks change the tree itself.
void CollectTree(SceneObject& object, std::vector<SceneObject*>& objects, std::vector<Component*>& components) {
  objects.push_back(&object);
  components.insert(components.end(), object.Components().begin(), object.Components().end());
  for (SceneObject* child : object.ChildObjects()) CollectTree(*child, objects, components);
}

void CollectTagged(SceneObject& object, std::string_view tag, List<Ref<SceneObject>>& found) {
  // Nothing below an inactive object can be active, so the whole branch is skipped.
  if (!object.IsActiveInHierarchy()) return;
  if (object.HasTag(tag)) found.Add(&object);
  for (SceneObject* child : object.ChildObjects()) CollectTagged(*child, tag, found);
}

// One hold anywhere in the tree counts for all of it, because deleting the root deletes everything
// below.
bool IsHeld(const SceneObject& object) {
  if (static_cast<const Tracked&>(object).IsHeld()) return true;
  for (const Component* component : object.Components())
    if (static_cast<const Tracked*>(component)->IsHeld()) return true;
  return std::any_of(object.ChildObjects().begin(), object.ChildObjects().end(),
                     [](SceneObject* child) { return IsHeld(*child); });
}

}  // namespace

List<Ref<SceneObject>> Scene::Roots() const { return List<Ref<SceneObject>>(_roots.begin(), _roots.end()); }

// An empty scene without a name is there from the start, so _active always points to one. The kept
// scene isn't in _scenes, which is why loading another scene leaves it alone.
SceneManager::SceneManager() {
  _kept._isKept = true;
  _kept._name = "Kept";
  _scenes.push_back(std::make_unique<Scene>());
  _active = _scenes.back().get();
}
SceneManager::~SceneManager() { FreeDead(); }

SceneManager& SceneManager::Current() { return Game::Current().Scenes(); }
Scene& SceneManager::Active() { return *_active; }
Scene& SceneManager::Kept() { return _kept; }

// Bringing to life and stopping.

void SceneManager::SwitchOn(const std::vector<Component*>& components) {
  // All wake before the first is enabled, so an OnEnabled can rely on the others of its batch
  // having woken.
  for (Component* component : components)
    if (!component->_hasWoken && !component->_isDying && component->_object->IsActiveInHierarchy()) Enter(*component);
  // Everything is checked again, since a hook may have disabled, destroyed or already switched on
  // a later one.
  for (Component* component : components) {
    if (!component->_hasWoken || component->_isSwitchedOn || component->_isDying || !component->IsActiveAndEnabled())
      continue;
    component->_isSwitchedOn = component->_hasBeenOn = true;
    // Runs at once when it was started earlier; otherwise updates wait for Start.
    component->_isRunning = component->_hasStarted;
    // Switched off and on again before its start, a component is queued twice; Start ignores the
    // second entry because of _hasStarted.
    if (!component->_hasStarted) _toStart.push_back(component);
    ComponentHooks::Guard(*component, "OnEnabled", [&] { component->OnEnabled(); });
  }
}

// Called once per component, guarded by _hasWoken, which is set before the hook so that a nested
// SwitchOn doesn't wake it again. The pass lists take only classes that have the hook, and entries
// stay there while switched off, until FreeDead removes them.
void SceneManager::Enter(Component& component) {
  component._hasWoken = component._isWaking = true;
  uint32_t hooks = component.GetClass().Hooks();
  if (hooks & kHookUpdate) _updates.push_back(&component);
  if (hooks & kHookLateUpdate) _lateUpdates.push_back(&component);
  if (hooks & kHookPhysicsStep) _physicsSteps.push_back(&component);
  _awake.push_back(&component);
  ComponentHooks::Guard(component, "OnWake", [&] { component.OnWake(); });
  component._isWaking = false;
}

// The flags change before the hook, so an OnDisabled that switches its own object off again
// doesn't run twice. _hasStarted stays set, and OnStart isn't repeated later.
void SceneManager::SwitchOff(Component& component) {
  component._isRunning = false;
  if (!component._isSwitchedOn) return;
  component._isSwitchedOn = false;
  component._enabledSpan = nullptr;
  ComponentHooks::Guard(component, "OnDisabled", [&] { component.OnDisabled(); });
}

// First settles the activity of the whole subtree, then runs hooks: those that stop before those
// that wake.
void SceneManager::ActivityChanged(SceneObject& object) {
  if (!object._scene || object._isDying) return;
  Scratch<Component*> woken, stopped;
  object.UpdateActive(woken, stopped);
  std::vector<Routine> routines;
  for (Component* component : stopped) {
    // A hook may have brought the object back.
    if (component->_isDying || component->_object->IsActiveInHierarchy()) continue;
    // Gathered before OnDisabled, so the list holds what ran before the hook.
    RoutineScheduler::Current().Gather(*component, routines);
    SwitchOff(*component);
  }
  RoutineScheduler::StopTogether(routines);
  // SwitchOn asks for the activity anew, so what the hooks above have switched off again stays
  // asleep.
  if (!woken.empty()) SwitchOn(woken);
}

// Changes the scene pointers only. For a root, the caller detaches before and attaches after, as
// both find the list of roots through _scene.
void SceneManager::Place(SceneObject& root, Scene& scene) {
  root._scene = &scene;
  for (SceneObject* child : root._children) Place(*child, scene);
}

// A new object counts as inactive in the hierarchy, so an active one shows up as a change and
// wakes.
void SceneManager::Awaken(SceneObject& root) { ActivityChanged(root); }

void SceneManager::Start(Component& component) {
  if (component._hasStarted || !component._isSwitchedOn || component._isDying) return;
  // Set before the hook: if OnStart switches its component off, SwitchOff clears _isRunning, and
  // setting it afterwards would undo that.
  component._hasStarted = component._isRunning = true;
  ComponentHooks::Guard(component, "OnStart", [&] { component.OnStart(); });
}

// Passes of a frame. Objects are freed at a frame's end only, so the lists hold plain pointers.

void SceneManager::RunStarts() {
  // The size is read anew each time, so what an OnStart brings to life starts in the same pass.
  for (size_t i = 0; i < _toStart.size(); ++i) Start(*_toStart[i]);
  _toStart.clear();
}
void SceneManager::RunUpdates() {
  // Components lie scattered between their objects, where the processor can't guess the next one.
  constexpr size_t kAhead = 24;
  // The count is fixed: a component that joins during the pass gets its first update in the next
  // one. Access is by index because joining may move the vector's storage.
  for (size_t i = 0, count = _updates.size(); i < count; ++i) {
    if (i + kAhead < count) {
      // Two addresses, since the start of the object and the flag may lie in different cache
      // lines. The check above keeps the look ahead inside the list.
      __builtin_prefetch(_updates[i + kAhead]);
      __builtin_prefetch(&_updates[i + kAhead]->_isRunning);
    }
    Component* component = _updates[i];
    // One flag covers switched off, not yet started and dying.
    if (!component->_isRunning) continue;
    // An exception costs this component its update; the pass goes on with the next.
    try {
      component->OnUpdate();
    } catch (...) {
      ComponentHooks::Report(*component, "OnUpdate");
    }
  }
}
void SceneManager::RunLateUpdates() {
  for (size_t i = 0, count = _lateUpdates.size(); i < count; ++i) {
    Component* component = _lateUpdates[i];
    if (component->_isRunning) ComponentHooks::Guard(*component, "OnLateUpdate", [&] { component->OnLateUpdate(); });
  }
}
void SceneManager::RunPhysicsSteps() {
  for (size_t i = 0, count = _physicsSteps.size(); i < count; ++i) {
    Component* component = _physicsSteps[i];
    if (!component->_isSwitchedOn) continue;
    // A physics step may come before RunStarts has reached the component, and OnStart has to come
    // first. It may also switch the component off, hence the check after it.
    Start(*component);
    if (component->_isRunning) ComponentHooks::Guard(*component, "OnPhysicsStep", [&] { component->OnPhysicsStep(); });
  }
}
// Reaches whatever is switched on, even before its OnStart. Components that wake during the loop
// aren't told.
void SceneManager::ApplicationFocus(bool hasFocus) {
  for (size_t i = 0, count = _awake.size(); i < count; ++i)
    if (Component* component = _awake[i]; component->_isSwitchedOn)
      ComponentHooks::Guard(*component, "OnApplicationFocus", [&] { component->OnApplicationFocus(hasFocus); });
}
void SceneManager::ApplicationPause(bool isPaused) {
  for (size_t i = 0, count = _awake.size(); i < count; ++i)
    if (Component* component = _awake[i]; component->_isSwitchedOn)
      ComponentHooks::Guard(*component, "OnApplicationPause", [&] { component->OnApplicationPause(isPaused); });
}

// Hands the list over and clears the flags, without which a later move of the same object wouldn't
// be noted.
std::vector<SceneObject*> SceneManager::TakeMoved() {
  std::vector<SceneObject*> moved = std::exchange(_moved, {});
  _moved.reserve(moved.size());  // the next frame will move about as many
  for (SceneObject* object : moved) object->_isInMovedList = false;
  return moved;
}

// Destruction.

void SceneManager::Doom(SceneObject& object) {
  // Marks the whole subtree as dying and stops its routines at once, while the last hooks wait for
  // TearDown. Collected first, so that all parts are marked before any routine's end can run other
  // code.
  std::vector<SceneObject*> objects;
  std::vector<Component*> components;
  CollectTree(object, objects, components);
  // Leaves the list of siblings, but _parent stays set: TearDown still needs it for the world
  // pose.
  object.Detach();
  for (SceneObject* below : objects) {
    below->_isDying = true;
    below->SetAlive(false);
  }
  std::vector<Routine> routines;
  for (Component* component : components) {
    component->_isDying = true;
    component->_isRunning = false;
    component->SetAlive(false);
    RoutineScheduler::Current().Gather(*component, routines);
  }
  RoutineScheduler::StopTogether(routines);
}

/// Hooks that hear of it may make or move others, also to below what has been announced already: then once more.
static void AnnounceAll(std::span<SceneObject* const> objects, bool withScene, const std::vector<Component*>& awake) {
  // Between two calls of FreeDead both numbers can only grow, so an equal sum means that no
  // component woke and nothing got a new parent.
  const auto changes = [&] { return ParentChangeCount() + awake.size(); };
  for (int round = 0; round <= kLastRounds; ++round) {
    const uint64_t before = changes();
    // After a change all are announced again, so a system may hear of the same object several
    // times. One that is destroyed on the way is left out from then on.
    for (SceneObject* object : objects)
      for (const auto& system : Game::Current().Systems())
        if (object->IsAlive()) system->OnDestroying(*object, withScene);
    if (changes() == before) return;
  }
}
void SceneManager::Announce(SceneObject& object, bool withScene) {
  AnnounceAll(std::array{&object}, withScene, _awake);
}

void SceneManager::Destroy(SceneObject& object) {
  if (object._isDying || !object._scene) return;
  Announce(object, false);
  // A system may have destroyed it during the announcement; without this check it would be queued
  // twice.
  if (object._isDying) return;
  Doom(object);
  _doomed.push_back(&object);
}
// Runs the last hooks within the call, but the memory still waits for FreeDead, since the pass
// lists may point to it.
void SceneManager::DestroyNow(SceneObject& object) {
  if (object._isDying || !object._scene) return;
  Announce(object, false);
  if (object._isDying) return;
  Doom(object);
  TearDown(object);
}
void SceneManager::Destroy(Component& component) {
  if (component._isDying || !component._object->_scene) return;
  component._isDying = true;
  component._isRunning = false;
  component.SetAlive(false);
  RoutineScheduler::Current().StopAll(component);
  std::erase(component._object->_components, &component);
  // The component leaves its object's list but still points to the object, which therefore has to
  // outlive it. FreeDead releases this hold.
  component._object->Hold();
  _doomed.push_back(&component);
}
void SceneManager::DestroyNow(Component& component) {
  if (component._isDying || !component._object->_scene) return;
  Destroy(component);
  // Destroy has done the marking and the hold; left in the queue, the component would be torn down
  // a second time.
  std::erase(_doomed, static_cast<Object*>(&component));
  TearDown(component);
}

// Each round handles a batch in fixed steps: mark, stop routines, OnDisabled for all, OnDestroyed
// for all, mark as torn down. What the hooks have attached meanwhile forms the next batch.
void SceneManager::RunLastHooks(const std::vector<SceneObject*>& tree, const std::vector<Component*>& parts) {
  std::vector<SceneObject*> objects = tree;
  std::vector<Component*> components = parts;
  for (int round = 0; !objects.empty() || !components.empty(); ++round) {
    // The hooks may name the thing and ask its parts.
    for (SceneObject* object : objects) {
      // Stays dying although alive again, so a Destroy from a hook has no effect on it.
      object->_isDying = true;
      object->SetAlive(true);
    }
    std::vector<Routine> routines;
    for (Component* component : components) {
      component->_isDying = true;
      component->_isRunning = false;
      component->SetAlive(true);
      RoutineScheduler::Current().Gather(*component, routines);
      // SwitchOff then returns early and OnDestroyed is passed over.
      if (round == kLastRounds) component->_isSwitchedOn = component->_hasBeenOn = false;  // no hooks any more
    }
    RoutineScheduler::StopTogether(routines);
    // A loop of its own, so that all are switched off before the first OnDestroyed.
    for (Component* component : components) SwitchOff(*component);
    // A component that was never enabled isn't told of its end either.
    for (Component* component : components)
      if (component->_hasBeenOn) ComponentHooks::Guard(*component, "OnDestroyed", [&] { component->OnDestroyed(); });
    for (Component* component : components) {
      component->_isTornDown = true;
      component->SetAlive(false);
      // Catches routines that the last hooks have started on it.
      RoutineScheduler::Current().StopAll(*component);
    }
    for (SceneObject* object : objects) {
      object->_isTornDown = true;
      object->_isActiveInHierarchy = false;
      object->_scene = &_kept;  // its own may be gone before a routine lets go of it
      object->SetAlive(false);
    }

    // What the hooks have put on or below it goes too.
    std::vector<SceneObject*> lateObjects;
    // Parts already torn down still stand in these lists, so the flag tells old from new.
    for (const SceneObject* object : objects)
      std::ranges::copy_if(object->_children, std::back_inserter(lateObjects),
                           [](auto* child) { return !child->_isTornDown; });
    AnnounceAll(lateObjects, false, _awake);
    // Collected afresh, because the announcement may have added, moved or destroyed some.
    lateObjects.clear();
    std::vector<Component*> late;
    for (const SceneObject* object : objects) {
      std::ranges::copy_if(object->_components, std::back_inserter(late),
                           [](auto* part) { return !part->_isTornDown; });
      for (SceneObject* child : object->_children)
        if (!child->_isTornDown) CollectTree(*child, lateObjects, late);
    }
    objects = std::move(lateObjects);
    components = std::move(late);
  }
}

// Expects something already taken out of its list of siblings or components. It runs the last
// hooks and then files it for FreeDead.
void SceneManager::TearDown(Object& doomed) {
  std::vector<SceneObject*> objects;
  std::vector<Component*> components;
  if (auto* object = dynamic_cast<SceneObject*>(&doomed)) {
    CollectTree(*object, objects, components);
    RunLastHooks(objects, components);
    // Its old parent may be gone before a routine lets go of it: from here on it stands alone.
    Vector3 position = object->Position();
    // Position and rotation are read while the parent is still set, then stored as local values,
    // which for an object without a parent are the world values.
    Quaternion rotation = object->Rotation();
    object->_parent = nullptr;
    object->_localPosition = position;
    object->_localRotation = rotation;
    object->_isMatrixOld = true;
    _deadObjects.push_back(object);
  } else {
    components.push_back(static_cast<Component*>(&doomed));
    RunLastHooks(objects, components);
    _deadComponents.push_back(components.front());
  }
}

// Deletes what is torn down and no longer held; the rest stays for a later call. The pass lists
// are cleaned before the first delete, as the conditions read flags from the objects themselves.
void SceneManager::FreeDead() {
  if (_deadObjects.empty() && _deadComponents.empty()) return;
  auto isGone = [](const Component* component) { return component->_isTornDown; };
  std::erase_if(_updates, isGone);
  std::erase_if(_lateUpdates, isGone);
  std::erase_if(_physicsSteps, isGone);
  std::erase_if(_awake, isGone);
  std::erase_if(_toStart, isGone);
  std::erase_if(_moved, [](const SceneObject* object) { return object->_isTornDown; });
  // Components that died alone hold their object, so they go first. Running routines hold either.
  std::erase_if(_deadComponents, [](Component* component) {
    if (static_cast<Tracked*>(component)->IsHeld()) return false;
    // Matches the Hold in Destroy. It may be the last one on an object that is dead as well, which
    // can then go in the same call.
    component->_object->Release();
    delete component;
    return true;
  });
  std::erase_if(_deadObjects, [&](SceneObject* object) {
    // What was destroyed after the frame's tearing down still stands below its parent until the next one.
    const auto isBelow = [&](Object* doomed) {
      // Such a child is out of the parent's list, but its _parent still points here and TearDown
      // will follow it.
      const auto* child = dynamic_cast<SceneObject*>(doomed);
      return child && child->IsBelow(*object);
    };
    if (IsHeld(*object) || std::ranges::any_of(_doomed, isBelow)) return false;
    delete object;
    return true;
  });
}

// Scenes.

Scene& SceneManager::Open(const std::string& name, const Json& content, const std::string& file) {
  // Builds a scene and places its objects, but wakes none; WakeScene does that.
  ObjectBuilder builder;
  try {
    builder.BuildScene(content);
  } catch (const JsonError& error) {
    // The roots belong to no scene yet and have run no hooks, so they are simply deleted.
    for (SceneObject* root : builder.Roots()) delete root;
    throw ContentError(file + ":" + std::to_string(error.line) + ": " + error.what(), error.line);
  }
  auto scene = std::make_unique<Scene>();
  scene->_name = name;
  scene->_roots = builder.Roots();
  for (SceneObject* root : scene->_roots) Place(*root, *scene);
  // The scene itself lies on the heap, so the objects' pointers to it hold when _scenes grows.
  _scenes.push_back(std::move(scene));
  return *_scenes.back();
}

Scene& SceneManager::LoadText(std::string_view json, const std::string& name, const std::string& file) {
  Json content = Json::Parse(json, file);
  // A bare list is short for a scene with nothing but objects: [...] becomes {"objects": [...]}.
  if (content.IsArray()) {
    Json scene = Json::MakeObject();
    scene.Set("objects", std::move(content));
    content = std::move(scene);
  }
  Scene& scene = Open(name, content, file);
  // The first scene with content takes over from the empty one that the constructor made.
  if (_active->_roots.empty() && _active->_name.empty()) _active = &scene;
  WakeScene(scene);
  return scene;
}

// Systems see the complete scene before any hook runs. The activity of all roots is then settled
// first, so that one SwitchOn wakes the whole scene before it enables any of it.
void SceneManager::WakeScene(Scene& scene) {
  for (const auto& system : Game::Current().Systems()) system->OnSceneBuilt(scene);
  std::vector<Component*> woken, stopped;
  for (SceneObject* root : scene._roots) root->UpdateActive(woken, stopped);
  SwitchOn(woken);
}

// Empties the given scenes together with the queue of doomed things, round by round until nothing
// is left or the rounds are used up. The Scene objects remain and are up to the caller.
void SceneManager::Dismantle(const std::vector<Scene*>& scenes) {
  // What is made or destroyed meanwhile goes too, before others wake.
  for (int round = 0; round <= kLastRounds; ++round) {
    std::vector<SceneObject*> going;
    for (Scene* scene : scenes) going.insert(going.end(), scene->_roots.begin(), scene->_roots.end());
    if (going.empty() && _doomed.empty()) break;
    AnnounceAll(going, true, _awake);
    std::vector<SceneObject*> roots, objects;
    std::vector<Component*> components;
    for (SceneObject* root : going) {
      // During the announcement a root may have been destroyed, put below another object or moved
      // to a scene that stays. If its new parent goes too, it goes with that.
      if (!root->IsAlive() || root->_parent || std::ranges::find(scenes, root->_scene) == scenes.end()) continue;
      root->Detach();
      roots.push_back(root);
      CollectTree(*root, objects, components);
    }
    if (round == kLastRounds)
      for (Component* component : components) component->_isSwitchedOn = component->_hasBeenOn = false;
    RunLastHooks(objects, components);
    _deadObjects.insert(_deadObjects.end(), roots.begin(), roots.end());
    // By index and with a fresh size, since last hooks may destroy more.
    for (size_t i = 0; i < _doomed.size(); ++i) TearDown(*_doomed[i]);
    _doomed.clear();
  }
}

void SceneManager::Unload(Scene& scene) {
  Dismantle({&scene});
  // The active scene is emptied but not removed, so _active stays valid. Without a name it no
  // longer counts as loaded.
  if (&scene == _active) {
    scene._name.clear();
    return;
  }
  std::erase_if(_scenes, [&](const auto& owned) { return owned.get() == &scene; });
}

// Includes the kept scene, and all go in one Dismantle, so what a hook moves from one to another
// is caught in a later round.
void SceneManager::UnloadAll() {
  for (size_t i = 0; i < _doomed.size(); ++i) TearDown(*_doomed[i]);
  _doomed.clear();
  std::vector<Scene*> scenes;
  for (auto& scene : _scenes) scenes.push_back(scene.get());
  scenes.push_back(&_kept);
  Dismantle(scenes);
  FreeDead();
}

// What was destroyed during the frame goes before loads are finished, so its last hooks still run
// in the old scenes. The second loop takes what the loading destroyed.
void SceneManager::EndFrame() {
  for (size_t i = 0; i < _doomed.size(); ++i) TearDown(*_doomed[i]);
  _doomed.clear();
  FinishLoads();
  // Scene changes may have destroyed more.
  for (size_t i = 0; i < _doomed.size(); ++i) TearDown(*_doomed[i]);
  _doomed.clear();
}

void SceneManager::FinishLoads() {
  uint64_t frame = Time::Current().frame;
  // Taken out first: a load that a hook requests below lands in the new list and waits for the
  // next call.
  std::vector<std::shared_ptr<SceneLoad::State>> loads = std::exchange(_loads, {});
  for (auto& load : loads) {
    // An asynchronous load requested in frame 7 is put back at the end of 7 and can finish from 8
    // on, once it may activate. Others finish at the end of the frame that asked.
    if (load->isAsync && (load->requestedIn >= frame || !load->mayActivate)) {
      load->progress = 0.9f;
      _loads.push_back(load);
      continue;
    }
    std::string file, properName;
    const Json* content = Game::Current().Assets().SceneContent(load->name, &file, &properName);
    try {
      // Built before the old scenes go, so unreadable content leaves the game in the scenes it
      // has.
      Scene& scene = Open(properName, *content, file);
      if (!load->beside) {
        std::vector<Scene*> old;
        for (auto& other : _scenes)
          if (other.get() != &scene) old.push_back(other.get());
        Dismantle(old);
        // Without a new home these would point to a scene that is deleted a few lines below.
        for (Scene* other : old)  // from somebody who makes something each time
          for (SceneObject* root : std::exchange(other->_roots, {})) {
            Place(*root, scene);
            scene._roots.push_back(root);
          }
        // Set before the old scenes are deleted, so _active doesn't point to a deleted one.
        _active = &scene;
        std::erase_if(_scenes, [&](const auto& other) { return other.get() != &scene; });
      }
      WakeScene(scene);
    } catch (const std::exception& error) {
      LogError("The scene \"" + load->name + "\" can't be loaded: " + error.what());
    }
    // Also after an error, so nobody waits for ever; being done doesn't mean that the scene is
    // there.
    load->progress = 1;
    load->isDone = true;
  }
}

// Only queues the load. An unknown name is logged and comes back as already done, so that a
// routine waiting for it goes on.
SceneLoad SceneManager::Request(std::string_view name, bool beside, bool isAsync) {
  auto state = std::make_shared<SceneLoad::State>();
  state->name = name;
  state->beside = beside;
  state->isAsync = isAsync;
  SceneManager& manager = Current();
  state->requestedIn = Time::Current().frame;
  if (Exists(name)) {
    manager._loads.push_back(state);
  } else {
    LogError("There is no scene \"" + std::string(name) + "\"");
    state->progress = 1;
    state->isDone = true;
  }
  return SceneLoad(state);
}
void SceneManager::Load(std::string_view name, bool beside) { Request(name, beside, false); }
void SceneManager::Load(int buildIndex) { Request(NameOf(buildIndex), false, false); }
SceneLoad SceneManager::LoadAsync(std::string_view name, bool beside) { return Request(name, beside, true); }

bool SceneManager::Exists(std::string_view name) {
  return Game::Current().Assets().SceneContent(name, nullptr, nullptr) != nullptr;
}
bool SceneManager::IsLoaded(std::string_view name) {
  return std::any_of(Current()._scenes.begin(), Current()._scenes.end(), [&](const auto& scene) {
    // Scenes without a name are the one from the start and an active one that was unloaded.
    return !scene->_name.empty() && EqualsIgnoringCase(scene->_name, name);
  });
}
std::string SceneManager::ActiveName() { return Current()._active->_name; }
int SceneManager::ActiveIndex() {
  std::vector<std::string> order = Game::Current().Assets().SceneOrder();
  for (size_t i = 0; i < order.size(); ++i)
    if (EqualsIgnoringCase(order[i], ActiveName())) return static_cast<int>(i);
  return -1;
}
std::string SceneManager::NameOf(int buildIndex) {
  std::vector<std::string> order = Game::Current().Assets().SceneOrder();
  return buildIndex >= 0 && static_cast<size_t>(buildIndex) < order.size() ? order[static_cast<size_t>(buildIndex)]
                                                                           : std::string();
}
List<Ref<SceneObject>> SceneManager::ActiveRoots() { return Current()._active->Roots(); }
void SceneManager::MoveToActiveScene(SceneObject& root) {
  if (root._parent || root._isDying) return;
  // Detach needs the old scene and Attach the new one, so Place has to stand between them.
  root.Detach();
  Current().Place(root, *Current()._active);
  root.Attach(nullptr, 1 << 30);
  CountParentChange();
}
void SceneManager::KeepAcrossLoads(SceneObject& root) {
  if (root._parent) {
    LogWarning("Only root objects outlive scenes, and \"" + root.Name() + "\" has a parent");
    return;
  }
  // One that is kept already isn't moved, which would put it last among the kept roots.
  if (root._isDying || root._scene == &Current()._kept) return;
  root.Detach();
  Current().Place(root, Current()._kept);
  root.Attach(nullptr, 1 << 30);
  CountParentChange();
}
// Concerns assets; dead scene objects are freed by FreeDead of this class.
void SceneManager::CollectGarbage() { Game::Current().Assets().FreeDead(); }

// Stops at the first root for which visit returns true. The kept scene comes last, so a match in a
// loaded scene wins.
bool SceneManager::VisitRoots(const std::function<bool(const SceneObject&)>& visit) const {
  for (const auto& scene : _scenes)
    for (size_t i = 0; i < scene->_roots.size(); ++i)
      if (visit(*scene->_roots[i])) return true;
  for (size_t i = 0; i < _kept._roots.size(); ++i)
    if (visit(*_kept._roots[i])) return true;
  return false;
}

Ref<SceneObject> SceneManager::FindByName(std::string_view name, bool withInactive) {
  Ref<SceneObject> found;
  Current().VisitRoots([&](const SceneObject& root) {
    return detail::WalkBelow(root, withInactive, [&](const SceneObject& object) {
      if (object.Name() != name) return false;
      found = const_cast<SceneObject*>(&object);
      return true;
    });
  });
  // For "a/b" an object of that very name is looked for first, then the first "a" and the path "b"
  // below it. The recursion ends after one step, as the part before the first slash contains none.
  // FindChild doesn't ask for activity.
  size_t slash = name.find('/');
  if (found || slash == std::string_view::npos) return found;
  Ref<SceneObject> top = FindByName(name.substr(0, slash), withInactive);
  return top ? top->FindChild(name.substr(slash + 1)) : top;
}
List<Ref<SceneObject>> SceneManager::FindAllByTag(std::string_view tag) {
  List<Ref<SceneObject>> found;
  if (!AssetStore::Current().Index().HasTag(tag)) LogError("There is no tag \"" + std::string(tag) + "\"");
  Current().VisitRoots([&](const SceneObject& root) {
    CollectTagged(const_cast<SceneObject&>(root), tag, found);
    // Goes on to the next root, so that all matches are found.
    return false;
  });
  return found;
}

// What game code calls.

void Destroy(const Ref<SceneObject>& object) {
  if (object) SceneManager::Current().Destroy(*object);
}
void Destroy(const Ref<Component>& component) {
  if (component) SceneManager::Current().Destroy(*component);
}
// The parameters are values because the routine goes on long after the call has returned.
static Routine DestroyLater(Ref<SceneObject> object, float delay) {
  co_await Seconds(delay);
  Destroy(object);
}
// Runs on the game and not on a component, so the end of the caller doesn't call it off. Even a
// delay of 0 costs a frame.
void Destroy(const Ref<SceneObject>& object, float delay) { Game::Current().StartRoutine(DestroyLater(object, delay)); }
void DestroyNow(const Ref<SceneObject>& object) {
  if (object) SceneManager::Current().DestroyNow(*object);
}
void DestroyNow(const Ref<Component>& component) {
  if (component) SceneManager::Current().DestroyNow(*component);
}

// Takes over a new object that has no scene yet, and deletes it if it can't be placed. The order
// matters: scene, parent, pose, then waking, so that OnWake finds everything in place.
Ref<SceneObject> SceneManager::Enter(SceneObject* object, const CopyPlace& place) {
  if (place.parent && !place.parent->_scene) {
    delete object;
    throw std::logic_error("nothing can be made below a template");
  }
  // Before Awaken, so that a copy meant to be inactive runs no hooks.
  if (place.active) object->_isActiveSelf = *place.active;
  Place(*object, place.parent ? *place.parent->_scene : *_active);
  object->Attach(place.parent.Get(), 1 << 30);
  // After Attach, because world values are converted through the parent.
  if (place.position) object->SetPosition(*place.position);
  if (place.rotation) object->SetRotation(*place.rotation);
  Awaken(*object);
  return object;
}

Ref<SceneObject> NewObject(std::string name, const Ref<SceneObject>& parent) {
  auto* object = new SceneObject;
  object->SetName(std::move(name));
  CopyPlace place;
  place.parent = parent;
  return SceneManager::Current().Enter(object, place);
}

static SceneObject* CopyForScene(const SceneObject& original, const CopyPlace& place, ObjectCopies& copies) {
  SceneObject* copy = ObjectBuilder::CopyTree(original, copies);
  copy->SetName(original.Name() + kCopySuffix);
  // Keeps the size in the world: an original of scale 3 below a parent of 2 gives a copy of 6
  // without a parent. Otherwise the copied local scale stays.
  if (!place.parent || place.keepWorldPose) copy->SetLocalScale(ScaleBelow(place.parent, original.WorldScale()));
  return copy;
}
/// Without a parent, or when told to, a copy stands where its original does.
static CopyPlace PlaceFor(const SceneObject& original, CopyPlace place) {
  // A given position or rotation wins. Below a parent without keepWorldPose both may stay empty,
  // and Enter then leaves the local values as they are.
  if (!place.parent || place.keepWorldPose) {
    if (!place.position) place.position = original.Position();
    if (!place.rotation) place.rotation = original.Rotation();
  }
  return place;
}
Ref<SceneObject> Copy(const Ref<SceneObject>& original, const CopyPlace& place) {
  ObjectCopies copies;
  return SceneManager::Current().Enter(CopyForScene(*original, place, copies), PlaceFor(*original, place));
}
Ref<Component> CopyComponent(const Ref<Component>& original, const CopyPlace& place) {
  ObjectCopies copies;
  SceneObject* copy = CopyForScene(original->GetObject(), place, copies);
  // Looked up before Enter, whose hooks may already change or destroy the copy.
  Ref<Component> component = static_cast<Component*>(copies.Find(original.Get()));
  SceneManager::Current().Enter(copy, PlaceFor(original->GetObject(), place));
  return component;
}

}  // namespace engine
