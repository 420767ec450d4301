#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Matrix.h"
#include "engine/object/Class.h"
#include "engine/object/List.h"
#include "engine/object/Ref.h"

namespace engine {

class Component;
class Scene;

/// A thing in a scene: name, place, children and components. Also the root of a template, which never comes to life.
/// An object has exactly one transform, so a reference to the transform is a reference to the object.
class SceneObject final : public Object {
  ENGINE_CLASS(SceneObject, Object)

 public:
  SceneObject();
  ~SceneObject() override;

  const std::string& Name() const { return _name; }
  void SetName(std::string name) { _name = std::move(name); }
  std::string DisplayName() const override { return _name; }
  const std::string& Tag() const { return _tag; }
  void SetTag(std::string_view tag);
  bool HasTag(std::string_view tag) const { return _tag == tag; }
  int Layer() const { return _layer; }
  void SetLayer(int layer) { _layer = layer; }
  void SetLayer(std::string_view name);
  void SetLayerBelow(int layer);  // for the whole subtree

  /// The own flag; the answer for the hierarchy asks all ancestors too.
  bool IsActiveSelf() const { return _isActiveSelf; }
  bool IsActiveInHierarchy() const { return _isActiveInHierarchy; }
  /// Runs the hooks of all components that this brings to life or stops, within the call.
  void SetActive(bool active);

  // Transform. Angles are Euler degrees, 0..360.
  Vector3 LocalPosition() const { return _localPosition; }
  Quaternion LocalRotation() const { return _localRotation; }
  Vector3 LocalEulerAngles() const;
  Vector3 LocalScale() const { return _localScale; }
  void SetLocalPosition(const Vector3& position);
  void SetLocalRotation(const Quaternion& rotation);
  void SetLocalEulerAngles(const Vector3& degrees);
  void SetLocalScale(const Vector3& scale);
  Vector3 Position() const { return LocalToWorld().Position(); }
  Quaternion Rotation() const;
  Vector3 EulerAngles() const;
  Vector3 WorldScale() const;
  void SetPosition(const Vector3& position);
  void SetRotation(const Quaternion& rotation);
  void SetEulerAngles(const Vector3& degrees);
  void SetPose(const Vector3& position, const Quaternion& rotation);
  Vector3 Right() const { return Rotation() * Vector3::Right(); }
  Vector3 Up() const { return Rotation() * Vector3::Up(); }
  Vector3 Forward() const { return Rotation() * Vector3::Forward(); }
  void SetForward(const Vector3& direction);
  void LookAt(const Vector3& point, const Vector3& up = Vector3::Up());
  void Translate(const Vector3& way, bool inWorld = false);
  void Rotate(const Vector3& degrees, bool inWorld = false);
  const Matrix4& LocalToWorld() const;
  Matrix4 WorldToLocal() const { return LocalToWorld().Inverse(); }
  Vector3 TransformPoint(const Vector3& local) const { return LocalToWorld().TransformPoint(local); }
  Vector3 InverseTransformPoint(const Vector3& world) const { return WorldToLocal().TransformPoint(world); }
  Vector3 TransformDirection(const Vector3& local) const { return Rotation() * local; }
  Vector3 InverseTransformDirection(const Vector3& world) const { return Rotation().Inverse() * world; }

  // Hierarchy.
  Ref<SceneObject> Parent() const { return _parent; }
  /// Keeps the world pose unless told to keep the local values.
  void SetParent(const Ref<SceneObject>& parent, bool keepWorldPose = true);
  SceneObject& Root();
  int ChildCount() const { return static_cast<int>(_children.size()); }
  Ref<SceneObject> Child(int index) const;
  /// A direct child, or one further below by a path "a/b".
  Ref<SceneObject> FindChild(std::string_view path) const;
  List<Ref<SceneObject>> Children() const;
  bool IsBelow(const SceneObject& other) const;  // itself included
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  void SetAsFirstSibling() { SetSiblingIndex(0); }
  void SetAsLastSibling() { SetSiblingIndex(1 << 30); }

  // Components. Adding one first adds those that it requires, and runs its wake and enabled hooks.
  template <class T>
  Ref<T> Add() {
    return static_cast<T*>(&AddComponent(T::StaticClass()));
  }
  Component& AddComponent(const Class& componentClass);
  /// The first of a class or interface: on this object; on it and below; on it and its ancestors.
  template <class T>
  Ref<T> Find() const;
  template <class T>
  Ref<T> FindBelow(bool withInactive = false) const;
  template <class T>
  Ref<T> FindAbove(bool withInactive = false) const;
  template <class T>
  List<Ref<T>> FindAll() const;
  template <class T>
  List<Ref<T>> FindAllBelow(bool withInactive = false) const;
  template <class T>
  List<Ref<T>> FindAllAbove(bool withInactive = false) const;

  /// Alive components in order, for the engine; game code looks them up by class.
  const std::vector<Component*>& Components() const { return _components; }
  const std::vector<SceneObject*>& ChildObjects() const { return _children; }

  Scene* GetScene() const { return _scene; }
  /// Templates are read and copied, but never wake.
  bool IsTemplate() const { return _scene == nullptr; }
  /// True while its scene, an ancestor or it itself is being torn down.
  bool IsBeingDestroyed() const { return _isDying; }
  /// Changes with every change of the world pose.
  uint32_t PoseVersion() const { return _poseVersion; }
  /// From now on the game notes when the pose changes; see SceneManager::TakeMoved.
  void WatchPose() { _isPoseWatched = true; }

 private:
  friend class Component;
  friend class ObjectBuilder;
  friend class Scene;
  friend class SceneManager;

  void MarkMoved();
  void UpdateActive(std::vector<Component*>& woken, std::vector<Component*>& stopped);
  void Attach(SceneObject* parent, int index);
  void Detach();

  template <class T, class Visit>
  static bool Search(const SceneObject& object, bool withInactive, Visit&& visit);

  std::string _name;
  std::string _tag;
  int _layer = 0;
  bool _isActiveSelf = true;
  bool _isActiveInHierarchy = false;
  bool _isDying = false;
  bool _isPoseWatched = false;
  bool _isInMovedList = false;
  bool _isTornDown = false;
  mutable bool _isMatrixOld = true;
  uint32_t _poseVersion = 0;

  Vector3 _localPosition;
  Quaternion _localRotation;
  Vector3 _localScale{1, 1, 1};
  mutable Matrix4 _localToWorld;

  SceneObject* _parent = nullptr;
  Scene* _scene = nullptr;
  std::vector<SceneObject*> _children;
  std::vector<Component*> _components;
};

}  // namespace engine
