/*
 * Keeps one object of the hierarchy consistent: its place, its slot among siblings, its activity
 * and its components. Transform setters store local values and call MarkMoved, which marks the
 * cached matrices of the subtree as old; LocalToWorld rebuilds them on demand, parents first.
 * World setters convert into the parent's space and end in the local ones. Sibling lists belong to
 * the parent or, for a root, to the scene, so a move is Detach, then the new scene, then Attach.
 * Activity changes and new components go to the SceneManager, which runs the hooks.
 */
#include "engine/scene/SceneObject.h"

#include <algorithm>

#include "engine/asset/Assets.h"
#include "engine/object/Describe.h"
#include "engine/object/GameLocal.h"
#include "engine/object/LayerMask.h"
#include "engine/object/Log.h"
#include "engine/scene/Component.h"
#include "engine/scene/ParentChanges.h"
#include "engine/scene/Scenes.h"

namespace engine {

DESCRIBE(SceneObject) {
  OPERATIONS(SetActive, SetName, SetLocalPosition, SetLocalEulerAngles, SetLocalScale, SetAsFirstSibling,
             SetAsLastSibling);
}

SceneObject::SceneObject() = default;

// A dying child doesn't take itself out of _children, so the loop runs over an unchanging list. An
// object deleted alone must be detached first.
SceneObject::~SceneObject() {
  for (SceneObject* child : _children) delete child;
  for (Component* component : _components) delete component;
}

void SceneObject::SetTag(std::string_view tag) {
  if (AssetStore::Current().Index().HasTag(tag))
    _tag = tag;
  else
    LogError("There is no tag \"" + std::string(tag) + "\"");
}
void SceneObject::SetLayer(std::string_view name) {
  int layer = LayerByName(name);
  if (layer >= 0) _layer = layer;
}
void SceneObject::SetLayerBelow(int layer) {
  _layer = layer;
  for (SceneObject* child : _children) child->SetLayerBelow(layer);
}

// Stopping at an old matrix is right because LocalToWorld refreshes the parent before the child:
// below an old matrix there is no fresh one. Several moves without a read in between walk the
// subtree once.
void SceneObject::MarkMoved() {
  ++_poseVersion;
  if (_isPoseWatched && !_isInMovedList) {
    _isInMovedList = true;
    SceneManager::Current()._moved.push_back(this);
  }
  if (_isMatrixOld) return;  // so are those of all below
  _isMatrixOld = true;
  for (SceneObject* child : _children) child->MarkMoved();
}

const Matrix4& SceneObject::LocalToWorld() const {
  if (_isMatrixOld) {
    Matrix4 own = Matrix4::TRS(_localPosition, _localRotation, _localScale);
    // With the parent at x = 10 and scale 2, a local x of 3 gives 10 + 2 * 3 = 16.
    _localToWorld = _parent ? _parent->LocalToWorld() * own : own;
    _isMatrixOld = false;
  }
  return _localToWorld;
}

Vector3 SceneObject::LocalEulerAngles() const { return _localRotation.EulerAngles(); }
Vector3 SceneObject::EulerAngles() const { return Rotation().EulerAngles(); }
// Multiplied up the chain on each call and not taken from the matrix, where scale is mixed in.
Quaternion SceneObject::Rotation() const { return _parent ? _parent->Rotation() * _localRotation : _localRotation; }
Vector3 SceneObject::WorldScale() const {
  if (!_parent) return _localScale;
  // What remains of the matrix once the turn is taken out.
  const Matrix4& world = LocalToWorld();
  Quaternion back = Rotation().Inverse();
  // Takes one component per axis, so skew from uneven scale above a turned object is dropped.
  // Unturned scales of 2 and 3 give 6.
  return {(back * world.TransformVector(Vector3::Right())).x, (back * world.TransformVector(Vector3::Up())).y,
          (back * world.TransformVector(Vector3::Forward())).z};
}

void SceneObject::SetLocalPosition(const Vector3& position) {
  _localPosition = position;
  MarkMoved();
}
void SceneObject::SetLocalRotation(const Quaternion& rotation) {
  _localRotation = rotation;
  MarkMoved();
}
void SceneObject::SetLocalEulerAngles(const Vector3& degrees) { SetLocalRotation(Quaternion::Euler(degrees)); }
void SceneObject::SetLocalScale(const Vector3& scale) {
  _localScale = scale;
  MarkMoved();
}
void SceneObject::SetPosition(const Vector3& position) {
  SetLocalPosition(_parent ? _parent->InverseTransformPoint(position) : position);
}
void SceneObject::SetRotation(const Quaternion& rotation) {
  // Solves world = parent * local for local; normalizing keeps rounding errors from growing over
  // many calls.
  SetLocalRotation(_parent ? (_parent->Rotation().Inverse() * rotation).Normalized() : rotation);
}
void SceneObject::SetEulerAngles(const Vector3& degrees) { SetRotation(Quaternion::Euler(degrees)); }
void SceneObject::SetPose(const Vector3& position, const Quaternion& rotation) {
  SetPosition(position);
  SetRotation(rotation);
}
void SceneObject::SetForward(const Vector3& direction) {
  // Below a length of 0.00001 there is no usable direction, and the rotation stays as it is.
  if (direction.LengthSquared() > 1e-10f) SetRotation(Quaternion::LookRotation(direction));
}
void SceneObject::LookAt(const Vector3& point, const Vector3& up) {
  Vector3 way = point - Position();
  if (way.LengthSquared() > 1e-10f) SetRotation(Quaternion::LookRotation(way, up));
}
void SceneObject::Translate(const Vector3& way, bool inWorld) {
  // A local way is turned but not scaled: (0, 0, 1) moves one world unit forward at any scale.
  SetPosition(Position() + (inWorld ? way : Rotation() * way));
}
void SceneObject::Rotate(const Vector3& degrees, bool inWorld) {
  Quaternion turn = Quaternion::Euler(degrees);
  if (inWorld)
    SetRotation(turn * Rotation());
  else
    SetLocalRotation((_localRotation * turn).Normalized());
}

SceneObject& SceneObject::Root() {
  SceneObject* root = this;
  while (root->_parent) root = root->_parent;
  return *root;
}
Ref<SceneObject> SceneObject::Child(int index) const {
  if (index < 0 || index >= ChildCount()) ThrowOutOfRange(index, ChildCount());
  return _children[static_cast<size_t>(index)];
}
// The whole path is tried as a name first, then split at its first slash. If two children are
// called "a" and the first has no "b", "a/b" is still found below the second.
Ref<SceneObject> SceneObject::FindChild(std::string_view path) const {
  for (SceneObject* child : _children)
    if (child->_name == path) return child;
  size_t slash = path.find('/');
  if (slash == std::string_view::npos) return {};
  for (SceneObject* child : _children)
    if (child->_name == path.substr(0, slash))
      if (Ref<SceneObject> found = child->FindChild(path.substr(slash + 1))) return found;
  return {};
}
List<Ref<SceneObject>> SceneObject::Children() const {
  return List<Ref<SceneObject>>(_children.begin(), _children.end());
}
bool SceneObject::IsBelow(const SceneObject& other) const {
  for (const SceneObject* object = this; object; object = object->_parent)
    if (object == &other) return true;
  return false;
}

namespace {
// Null for the root of a template, which has no list. Without a parent, `children` is a mere
// placeholder and isn't used.
std::vector<SceneObject*>* SiblingsOf(SceneObject* parent, Scene* scene, std::vector<SceneObject*>& children,
                                      std::vector<SceneObject*>* roots) {
  return parent ? &children : scene ? roots : nullptr;
}
}  // namespace

// Must run while _parent and _scene still name the list that the object is in; it changes neither.
void SceneObject::Detach() {
  auto* siblings =
      SiblingsOf(_parent, _scene, _parent ? _parent->_children : _children, _scene ? &_scene->_roots : nullptr);
  if (siblings) std::erase(*siblings, this);
}
void SceneObject::Attach(SceneObject* parent, int index) {
  _parent = parent;
  auto* siblings =
      SiblingsOf(_parent, _scene, _parent ? _parent->_children : _children, _scene ? &_scene->_roots : nullptr);
  if (!siblings) return;
  // Out of range means first or last, so 1 << 30 appends.
  index = std::clamp(index, 0, static_cast<int>(siblings->size()));
  siblings->insert(siblings->begin() + index, this);
}

int SceneObject::SiblingIndex() const {
  const std::vector<SceneObject*>* siblings = _parent ? &_parent->_children : _scene ? &_scene->_roots : nullptr;
  if (!siblings) return 0;
  return static_cast<int>(std::find(siblings->begin(), siblings->end(), this) - siblings->begin());
}
// The index counts without the object itself: in A, B, C, moving A to 1 leaves B, C and then gives
// B, A, C. A dying object must not get back into a list.
void SceneObject::SetSiblingIndex(int index) {
  if (_isDying) return;
  Detach();
  Attach(_parent, index);
}

// The local scale that yields worldScale below the parent, axis by axis: 6 below 2 gives 3, and
// anything below 0 gives 0.
Vector3 ScaleBelow(const Ref<SceneObject>& parent, const Vector3& worldScale) {
  const Vector3 above = parent ? parent->WorldScale() : Vector3::One();
  auto share = [](float own, float above) { return above == 0 ? 0 : own / above; };
  return {share(worldScale.x, above.x), share(worldScale.y, above.y), share(worldScale.z, above.z)};
}

// Compared before and after a round of announcements in Scenes.cpp, to see whether a hook has
// moved something.
static GameLocal<uint64_t> parentChanges;
uint64_t ParentChangeCount() { return parentChanges; }
void CountParentChange() { ++parentChanges.Get(); }

void SceneObject::SetParent(const Ref<SceneObject>& parent, bool keepWorldPose) {
  if (_isDying || parent == _parent) return;
  if (parent && parent->IsBelow(*this)) {
    LogError("\"" + _name + "\" can't be put below itself");
    return;
  }
  // Either both have a scene or neither has, so `*scene` below is valid whenever the two scenes
  // differ.
  if (parent && !parent->_scene != !_scene) {
    LogError("\"" + _name + "\" can't be moved into or out of a template");
    return;
  }
  // Read before Attach, since all three are computed through the old parent.
  Vector3 position = Position(), scale = WorldScale();
  Quaternion rotation = Rotation();
  Detach();
  Scene* scene = parent ? parent->_scene : _scene;
  if (scene != _scene) SceneManager::Current().Place(*this, *scene);
  Attach(parent.Get(), 1 << 30);
  CountParentChange();
  if (keepWorldPose) {
    SetPose(position, rotation);
    SetLocalScale(ScaleBelow(_parent, scale));
  } else {
    MarkMoved();
  }
  // Comes last, so that the hooks see the final parent and pose.
  SceneManager::Current().ActivityChanged(*this);
}

void SceneObject::SetActive(bool active) {
  if (_isActiveSelf == active) return;
  _isActiveSelf = active;
  if (_scene && !_isDying) SceneManager::Current().ActivityChanged(*this);
}

// Only gathers and runs no hooks, so the tree can't change under the recursion. Parents are
// settled before children, and where an object's state stays the same, so does that of all below.
void SceneObject::UpdateActive(std::vector<Component*>& woken, std::vector<Component*>& stopped) {
  bool active = _isActiveSelf && (!_parent || _parent->_isActiveInHierarchy);
  if (active == _isActiveInHierarchy) return;
  _isActiveInHierarchy = active;
  auto& changed = active ? woken : stopped;
  changed.insert(changed.end(), _components.begin(), _components.end());
  for (SceneObject* child : _children) child->UpdateActive(woken, stopped);
}

// Requirements are added first and looked up one at a time: if A needs B and C, and B needs C,
// then C comes with B and isn't added twice. They must not form a circle, as a component joins the
// list after what it requires.
Component& SceneObject::AddComponent(const Class& componentClass) {
  if (componentClass.IsAbstract()) throw std::logic_error(componentClass.name + " is abstract and can't be added");
  for (const Class* required : componentClass.Required()) {
    bool present = std::any_of(_components.begin(), _components.end(),
                               [&](Component* component) { return component->GetClass().IsA(*required); });
    if (!present) AddComponent(*required);
  }
  auto* component = static_cast<Component*>(componentClass.create());
  component->_object = this;
  _components.push_back(component);
  // On an inactive object no hook runs yet; UpdateActive picks the component up later.
  if (_isActiveInHierarchy) SceneManager::Current().SwitchOn({component});
  return *component;
}

}  // namespace engine
