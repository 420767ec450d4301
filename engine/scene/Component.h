#pragma once
#include <string>
#include <string_view>

#include "engine/object/Callback.h"
#include "engine/object/Enum.h"
#include "engine/object/GameLocal.h"
#include "engine/object/Map.h"
#include "engine/object/Shared.h"
#include "engine/object/WiredEvent.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"

namespace engine {

class Collider;
class Collider2D;
struct Collision;

/// Base of all behaviour in a scene. Constructors set defaults only; work begins in the hooks, which the engine calls.
class Component : public Object {
  ENGINE_CLASS(Component, Object)

 public:
  Component() = default;

  SceneObject& GetObject() const { return *_object; }
  const std::string& Name() const { return _object->Name(); }
  std::string DisplayName() const override;

  bool IsEnabled() const { return _isEnabled; }
  /// Writing the present value runs nothing.
  void SetEnabled(bool enabled);
  bool IsActiveAndEnabled() const { return _isEnabled && _object && _object->IsActiveInHierarchy(); }
  bool HasStarted() const { return _hasStarted; }
  bool IsBeingDestroyed() const { return _isDying || (_object && _object->IsBeingDestroyed()); }

  // Shorthands for the own object.
  Vector3 Position() const { return _object->Position(); }
  void SetPosition(const Vector3& position) { _object->SetPosition(position); }
  void SetActive(bool active) { _object->SetActive(active); }
  template <class T>
  Ref<T> Find() const {
    return _object->Find<T>();
  }
  template <class T>
  Ref<T> FindBelow(bool withInactive = false) const {
    return _object->FindBelow<T>(withInactive);
  }
  template <class T>
  Ref<T> FindAbove(bool withInactive = false) const {
    return _object->FindAbove<T>(withInactive);
  }

  /// Runs it up to its first wait before this returns. It ends when this component is destroyed or its object becomes
  /// inactive; on an inactive object nothing runs.
  Routine StartRoutine(Routine routine);
  void StopRoutine(const Routine& routine) { routine.Stop(); }
  void StopAllRoutines();
  /// A single call, put off by scaled seconds.
  void CallLater(float seconds, Callback<void()> call);

 protected:
  /// In OnEnabled: the callback is on the chain until this component is disabled or destroyed.
  template <class R, class... A>
  void WhileEnabled(Chain<R(A...)>& chain, std::type_identity_t<Callback<R(A...)>> callback) {
    if (_isSwitchedOn) chain += {&EnabledSpan(), std::move(callback)};
  }
  template <class... A>
  void WhileEnabled(WiredEvent<A...>& event, std::type_identity_t<Callback<void(A...)>> callback) {
    if (_isSwitchedOn) event += {&EnabledSpan(), std::move(callback)};
  }
  /// The same for changes of what lives longer than this component: it may have changed before, so the callback also
  /// runs now.
  template <class Changes>
  void Follow(Changes& changes, const Callback<void()>& callback) {
    WhileEnabled(changes, callback);
    callback();
  }

  // The hooks, in the order of a component's life. An error in one ends that one call.
  virtual void OnWake() {}
  virtual void OnEnabled() {}
  virtual void OnStart() {}
  virtual void OnPhysicsStep() {}
  virtual void OnUpdate() {}
  virtual void OnLateUpdate() {}
  virtual void OnDisabled() {}
  virtual void OnDestroyed() {}

  // Contacts name the other collider. They reach the components on the collider's own object and on its body's.
  virtual void OnTriggerEntered(Collider& other) {}
  virtual void OnTriggerInside(Collider& other) {}
  virtual void OnTriggerLeft(Collider& other) {}
  virtual void OnCollisionBegan(const Collision& collision) {}
  virtual void OnCollisionEnded(const Collision& collision) {}
  virtual void OnTriggerEntered2D(Collider2D& other) {}
  virtual void OnTriggerInside2D(Collider2D& other) {}
  virtual void OnTriggerLeft2D(Collider2D& other) {}

  virtual void OnRectangleChanged() {}  // size or place of the own UI rectangle
  virtual void OnApplicationFocus(bool hasFocus) {}
  virtual void OnApplicationPause(bool isPaused) {}

 private:
  friend class ObjectBuilder;
  friend class RoutineScheduler;
  friend class SceneManager;
  friend class SceneObject;
  friend struct ComponentHooks;

  Record& EnabledSpan();

  SceneObject* _object = nullptr;
  Shared<Record> _enabledSpan;  // owns the callbacks of WhileEnabled
  bool _isEnabled = true;
  bool _isDying = false;
  bool _isTornDown = false;
  bool _hasWoken = false;
  bool _isWaking = false;
  bool _isSwitchedOn = false;  // the enabled hook has run, the disabled one has not
  bool _hasBeenOn = false;
  bool _hasStarted = false;
  bool _isRunning = false;  // gets updates: switched on and started
  int _routineCount = 0;
};

/// For engine services that call hooks of their own; errors are caught and logged.
struct ComponentHooks {
  /// Before a first contact or remote call: the start hook runs, and those of all others who wait for theirs, since it
  /// may rely on its children and neighbours.
  static void EnsureStarted(Component& component);
  template <class Function>
  static void Guard(Component& component, const char* hook, Function&& call) {
    try {
      call();
    } catch (...) {
      Report(component, hook);
    }
  }
  /// Call inside a catch block: logs the error with class, object and operation.
  static void Report(const Object& object, const char* hook);

  static void TriggerEntered(Component& c, Collider& other) { c.OnTriggerEntered(other); }
  static void TriggerInside(Component& c, Collider& other) { c.OnTriggerInside(other); }
  static void TriggerLeft(Component& c, Collider& other) { c.OnTriggerLeft(other); }
  static void CollisionBegan(Component& c, const Collision& collision) { c.OnCollisionBegan(collision); }
  static void CollisionEnded(Component& c, const Collision& collision) { c.OnCollisionEnded(collision); }
  static void TriggerEntered(Component& c, Collider2D& other) { c.OnTriggerEntered2D(other); }
  static void TriggerInside(Component& c, Collider2D& other) { c.OnTriggerInside2D(other); }
  static void TriggerLeft(Component& c, Collider2D& other) { c.OnTriggerLeft2D(other); }
  static void RectangleChanged(Component& c) { c.OnRectangleChanged(); }
  static void ApplicationFocus(Component& c, bool hasFocus) { c.OnApplicationFocus(hasFocus); }
  static void ApplicationPause(Component& c, bool isPaused) { c.OnApplicationPause(isPaused); }
};

namespace detail {
/// By a class or interface; null if it isn't one. Searches ask thousands of components, and a class knows its ancestors
/// far sooner than a cast finds out.
template <class T>
T* CastTo(Component* component) {
  if constexpr (requires { requires std::is_same_v<decltype(&T::GetClass), const Class& (T::*)() const>; })
    return component->GetClass().IsA(T::StaticClass()) ? static_cast<T*>(component) : nullptr;
  else
    return dynamic_cast<T*>(component);
}
}  // namespace detail

template <class T, class Visit>
bool SceneObject::Search(const SceneObject& object, bool withInactive, Visit&& visit) {
  if (!withInactive && !object._isActiveInHierarchy && !object.IsTemplate()) return false;
  if constexpr (std::is_same_v<T, SceneObject>) {
    if (visit(const_cast<SceneObject*>(&object))) return true;
  } else {
    for (size_t i = 0; i < object._components.size(); ++i)
      if (T* match = detail::CastTo<T>(object._components[i]); match && visit(match)) return true;
  }
  return false;
}

namespace detail {
template <class Visit>
bool WalkBelow(const SceneObject& object, bool withInactive, Visit&& visit) {
  if (!withInactive && !object.IsActiveInHierarchy() && !object.IsTemplate()) return false;  // nor is what lies below
  if (visit(object)) return true;
  for (size_t i = 0; i < object.ChildObjects().size(); ++i)
    if (WalkBelow(*object.ChildObjects()[i], withInactive, visit)) return true;
  return false;
}
}  // namespace detail

template <class T>
Ref<T> SceneObject::Find() const {
  Ref<T> found;
  Search<T>(*this, true, [&](T* match) { return found = match, true; });
  return found;
}
template <class T>
Ref<T> SceneObject::FindBelow(bool withInactive) const {
  Ref<T> found;
  detail::WalkBelow(*this, withInactive, [&](const SceneObject& object) {
    return Search<T>(object, withInactive, [&](T* match) { return found = match, true; });
  });
  return found;
}
template <class T>
Ref<T> SceneObject::FindAbove(bool withInactive) const {
  Ref<T> found;
  for (const SceneObject* object = this; object && !found; object = object->_parent)
    Search<T>(*object, withInactive, [&](T* match) { return found = match, true; });
  return found;
}
template <class T>
List<Ref<T>> SceneObject::FindAll() const {
  List<Ref<T>> found;
  Search<T>(*this, true, [&](T* match) { return found.Add(match), false; });
  return found;
}
template <class T>
List<Ref<T>> SceneObject::FindAllBelow(bool withInactive) const {
  List<Ref<T>> found;
  detail::WalkBelow(*this, withInactive, [&](const SceneObject& object) {
    return Search<T>(object, withInactive, [&](T* match) { return found.Add(match), false; });
  });
  return found;
}
template <class T>
List<Ref<T>> SceneObject::FindAllAbove(bool withInactive) const {
  List<Ref<T>> found;
  for (const SceneObject* object = this; object; object = object->_parent)
    Search<T>(*object, withInactive, [&](T* match) { return found.Add(match), false; });
  return found;
}

}  // namespace engine
