#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"

namespace engine {

class Json;
class SceneManager;

/// Root objects that were loaded together.
class Scene {
 public:
  const std::string& Name() const { return _name; }
  List<Ref<SceneObject>> Roots() const;
  bool IsKept() const { return _isKept; }

 private:
  friend class ObjectBuilder;
  friend class SceneManager;
  friend class SceneObject;
  std::string _name;
  std::vector<SceneObject*> _roots;
  bool _isKept = false;  // holds what outlives scene loads
};

/// A scene on its way.
class SceneLoad {
 public:
  struct State {
    std::string name;
    bool beside = false;
    bool mayActivate = true;
    bool isAsync = false;
    uint64_t requestedIn = 0;
    float progress = 0;
    bool isDone = false;
  };
  SceneLoad() = default;
  explicit SceneLoad(std::shared_ptr<State> state) : _state(std::move(state)) {}

  /// Stops at 0.9 while activation is held back.
  float Progress() const { return _state ? _state->progress : 1; }
  bool IsDone() const { return !_state || _state->isDone; }
  void SetMayActivate(bool may) {
    if (_state) _state->mayActivate = may;
  }

 private:
  std::shared_ptr<State> _state;
};

/// The scenes of a running game, and their objects' life.
class SceneManager {
 public:
  SceneManager();
  ~SceneManager();

  // What game code calls is static and acts on the current game.

  /// In place of all others, or beside them; takes effect at the frame's end. An unknown name is logged and changes
  /// nothing. Letter case does not matter.
  static void Load(std::string_view name, bool beside = false);
  static void Load(int buildIndex);
  static SceneLoad LoadAsync(std::string_view name, bool beside = false);
  static bool Exists(std::string_view name);
  static bool IsLoaded(std::string_view name);
  static std::string ActiveName();
  static int ActiveIndex();
  static std::string NameOf(int buildIndex);  // empty for an unknown index
  static List<Ref<SceneObject>> ActiveRoots();
  static void MoveToActiveScene(SceneObject& root);
  /// Survives scene loads from now on; only roots can.
  static void KeepAcrossLoads(SceneObject& root);
  /// Frees destroyed assets now. Pictures, sounds and templates stay once loaded: references to them are not counted.
  static void CollectGarbage();

  /// In the loaded scenes, in load order, kept objects last.
  template <class T>
  static Ref<T> FindFirst(bool withInactive = false) {
    Ref<T> found;
    Current().VisitRoots([&](const SceneObject& root) {
      found = root.FindBelow<T>(withInactive);
      return static_cast<bool>(found);
    });
    return found;
  }
  template <class T>
  static List<Ref<T>> FindAll(bool withInactive = false) {
    List<Ref<T>> found;
    Current().VisitRoots([&](const SceneObject& root) {
      found.AddRange(root.FindAllBelow<T>(withInactive));
      return false;
    });
    return found;
  }
  /// By exact name, or by a path "a/b"; active objects only.
  static Ref<SceneObject> FindByName(std::string_view name, bool withInactive = false);
  static List<Ref<SceneObject>> FindAllByTag(std::string_view tag);

  // For the engine and tests.

  static SceneManager& Current();
  /// A scene from text, live when this returns. `file` is named in errors.
  Scene& LoadText(std::string_view json, const std::string& name = "Test", const std::string& file = "scene");
  void Unload(Scene& scene);
  void UnloadAll();
  Scene& Active();
  Scene& Kept();

  /// Brings an object tree to life: all wakes, then all enabled hooks, in content order.
  void Awaken(SceneObject& root);
  void Place(SceneObject& root, Scene& scene);
  /// Puts a new tree into its place and wakes it.
  Ref<SceneObject> Enter(SceneObject* object, const struct CopyPlace& place);

  void Destroy(SceneObject& object);
  void Destroy(Component& component);
  void DestroyNow(SceneObject& object);
  void DestroyNow(Component& component);

  /// Objects that watch their pose and have moved since the last call. Reading their pose arms them anew.
  std::vector<SceneObject*> TakeMoved();

  void RunStarts();
  void RunUpdates();
  void RunLateUpdates();
  void RunPhysicsSteps();
  void EndFrame();
  void FreeDead();
  void ApplicationFocus(bool hasFocus);
  void ApplicationPause(bool isPaused);

 private:
  friend class Component;
  friend class ObjectBuilder;
  friend class SceneObject;
  friend struct ComponentHooks;

  bool VisitRoots(const std::function<bool(const SceneObject&)>& visit) const;
  void SwitchOn(const std::vector<Component*>& components);
  void SwitchOff(Component& component);
  /// Brings to life or stops what a change of an own flag or parent concerns.
  void ActivityChanged(SceneObject& object);
  void Enter(Component& component);
  void Start(Component& component);
  void Announce(SceneObject& object, bool withScene);
  void Doom(SceneObject& object);
  void TearDown(Object& doomed);
  void RunLastHooks(const std::vector<SceneObject*>& objects, const std::vector<Component*>& components);
  void Dismantle(const std::vector<Scene*>& scenes);
  void FinishLoads();
  static SceneLoad Request(std::string_view name, bool beside, bool isAsync);
  void WakeScene(Scene& scene);
  Scene& Open(const std::string& name, const Json& content, const std::string& file);

  std::vector<std::unique_ptr<Scene>> _scenes;
  Scene* _active = nullptr;
  Scene _kept;
  std::vector<std::shared_ptr<SceneLoad::State>> _loads;

  std::vector<Component*> _updates, _lateUpdates, _physicsSteps, _awake;
  std::vector<Component*> _toStart;
  std::vector<Object*> _doomed;
  std::vector<SceneObject*> _deadObjects;
  std::vector<Component*> _deadComponents;
  std::vector<SceneObject*> _moved;
};

/// From the call's return the thing reads as none; its last hooks run at the frame's end.
void Destroy(const Ref<SceneObject>& object);
void Destroy(const Ref<Component>& component);
/// After scaled seconds.
void Destroy(const Ref<SceneObject>& object, float delay);
/// Runs the last hooks inside the call.
void DestroyNow(const Ref<SceneObject>& object);
void DestroyNow(const Ref<Component>& component);

/// An empty object in the active scene, or below a parent.
Ref<SceneObject> NewObject(std::string name, const Ref<SceneObject>& parent = {});

/// The local scale that looks like this world scale below a parent.
Vector3 ScaleBelow(const Ref<SceneObject>& parent, const Vector3& worldScale);

/// How a copy is placed: below a parent it keeps the original's local values, or its world pose.
struct CopyPlace {
  Ref<SceneObject> parent;
  bool keepWorldPose = false;
  std::optional<Vector3> position;     // in the world
  std::optional<Quaternion> rotation;  // in the world
  std::optional<bool> active;          // else as the original
};
/// Copies a template or an existing object with all below it. An active copy has woken and been enabled, not started.
Ref<SceneObject> Copy(const Ref<SceneObject>& original, const CopyPlace& place = {});
/// Copies the component's whole object and gives the copy's component.
Ref<Component> CopyComponent(const Ref<Component>& original, const CopyPlace& place = {});
template <class T>
requires(std::is_base_of_v<Component, T>) Ref<T> Copy(const Ref<T>& original, const CopyPlace& place = {}) {
  return CopyComponent(original, place).template As<T>();
}

}  // namespace engine
