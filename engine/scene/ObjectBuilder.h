#pragma once
#include <memory_resource>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/object/Types.h"
#include "engine/scene/Component.h"

namespace engine {

/// Which copy stands for which original. Most trees are small enough for its own room.
class ObjectCopies {
 public:
  void Add(const Object& original, Object& copy) { _copies[&original] = &copy; }
  /// Null for what was not copied.
  Object* Find(const Object* original) const {
    const auto found = _copies.find(original);
    return found == _copies.end() ? nullptr : found->second;
  }

 private:
  std::byte _room[8192];
  std::pmr::monotonic_buffer_resource _memory{_room, sizeof _room};
  std::pmr::unordered_map<const Object*, Object*> _copies{&_memory};
};

/// Makes object trees from content and from other trees. Nothing that it makes wakes.
///
/// An object in content:
///   { "name": "North door", "active": false, "tag": "…", "layer": "…", "position": [x, y, z], "rotation": [x, y, z],
///     "scale": [x, y, z] or one number, "components": { "Door": { fields } }, "children": [ … ],
///     "template": "Stage/Door", "overrides": { "Leaf/Hinge": { what an object has } } }
/// A second component of one class is written "Door#2". References name objects by path: "Leaf" or "Leaf/Hinge" below
/// the own object, ".." its parent, "." itself, "/North door" from the top of the scene or template; ":Door" picks a
/// component. "template:Stage/Door" and "asset:Folder/Name" name content where the field alone doesn't tell.
///
/// The template file "Mirrors" with { "forEach": "Door", … } stands for many: "Mirrors/Oak" is built on "Door/Oak" and
/// has its name, and so on for all templates in that folder.
class ObjectBuilder : public ContentContext {
 public:
  /// `roots` are what "/" leads to: the scene's roots while they are made, or the template's own.
  ObjectBuilder() = default;

  SceneObject* Build(const Json& node, SceneObject* parent);
  /// All objects of a scene file, with their fields read.
  void BuildScene(const Json& scene);
  /// Reads all fields once every object exists.
  void ReadFields();
  std::vector<SceneObject*>& Roots() { return _roots; }
  void SetIsTemplate() { _isTemplate = true; }

  static SceneObject* CopyTree(const SceneObject& original, ObjectCopies& copies);

  Ref<Object> Resolve(const Json& node, const Type& wanted) override;
  Json NameOf(const Ref<Object>& target) override;

 private:
  struct Pending {
    Component* component;
    const Json* node;
  };

  void Apply(SceneObject& object, const Json& node, bool isOverride);
  Component& AddComponent(SceneObject& object, const Class& componentClass);
  Component& FindOrAdd(SceneObject& object, const std::string& name, const Json& node);
  SceneObject* FindObject(std::string_view path, const Json& node);

  std::vector<SceneObject*> _roots;
  std::vector<Pending> _pending;
  SceneObject* _object = nullptr;  // whose component is being read
  bool _isTemplate = false;
};

/// Resolves references in data assets: assets and templates by path.
Ref<Object> ResolveAsset(const Json& node, const Type& wanted);
Json NameOfAsset(const Ref<Object>& target);

/// Data assets know other assets by path. One that nobody else needs may be written out in place of its path, as
/// { "class": …, fields }; it has no path and is named after its holder: "Relic/1", "Relic/2".
struct AssetContext : ContentContext {
  std::string holderName;
  List<Ref<Object>> parts;

  Ref<Object> Resolve(const Json& node, const Type& wanted) override;
  Json NameOf(const Ref<Object>& target) override { return NameOfAsset(target); }
};

}  // namespace engine
