#include "engine/scene/ObjectBuilder.h"

#include <algorithm>

#include "engine/asset/Assets.h"
#include "engine/object/ContentReport.h"
#include "engine/object/LayerMask.h"
#include "engine/object/Scratch.h"
#include "engine/scene/Scenes.h"

namespace engine {

SceneObject* ObjectBuilder::Build(const Json& node, SceneObject* parent) {
  if (!node.IsObject()) ThrowContentError(node, "expected an object");
  SceneObject* object;
  if (const Json* path = node.Find("template")) {
    Ref<SceneObject> original = AssetStore::Load<SceneObject>(path->AsText());
    if (!original) ThrowContentError(*path, "there is no template \"" + path->AsText() + "\"");
    ContentReport::NoteBuiltUpon(*original);
    ObjectCopies copies;
    object = CopyTree(*original, copies);
  } else {
    object = new SceneObject;
  }
  if (parent)
    object->Attach(parent, 1 << 30);
  else
    _roots.push_back(object);
  ContentReport::NoteOrigin(*object, node.line());
  ContentReport::GoOnAfterFault([&] { Apply(*object, node, false); });
  return object;
}

void ObjectBuilder::BuildScene(const Json& scene) {
  if (!scene.IsObject() || !scene.Find("objects")) ThrowContentError(scene, "a scene needs \"objects\"");
  for (const auto& [member, value] : scene.Members())
    if (member != "objects") ThrowContentError(value, "a scene has no \"" + member + "\"");
  for (const Json& object : scene.Find("objects")->Items())
    ContentReport::GoOnAfterFault([&] { Build(object, nullptr); });
  ReadFields();
}

void ObjectBuilder::Apply(SceneObject& object, const Json& node, bool isOverride) {
  for (const auto& [name, value] : node.Members()) {
    if (name == "name") {
      object._name = value.AsText();
    } else if (name == "template") {
      if (isOverride) ThrowContentError(value, "an override can't change the template");
    } else if (name == "active") {
      ReadValue(object._isActiveSelf, value);
    } else if (name == "tag") {
      object._tag = value.AsText();
      if (!AssetStore::Current().Index().HasTag(object._tag))
        ThrowContentError(value, "no tag is named \"" + object._tag + "\"");
    } else if (name == "layer") {
      object._layer = LayerByName(value.AsText());
      if (object._layer < 0) ThrowContentError(value, "no layer is named \"" + value.AsText() + "\"");
    } else if (name == "position") {
      ReadValue(object._localPosition, value);
    } else if (name == "rotation") {
      ReadValue(object._localRotation, value);
    } else if (name == "scale") {
      if (value.IsNumber())
        object._localScale = Vector3::One() * static_cast<float>(value.AsNumber());
      else
        ReadValue(object._localScale, value);
    } else if (name == "components") {
      for (const auto& [key, fields] : value.Members())
        ContentReport::GoOnAfterFault([&] { _pending.push_back({&FindOrAdd(object, key, fields), &fields}); });
    } else if (name == "children") {
      for (const Json& child : value.Items()) ContentReport::GoOnAfterFault([&] { Build(child, &object); });
    } else if (name == "overrides") {
      for (const auto& [path, change] : value.Members()) {
        Ref<SceneObject> target = object.FindChild(path);
        if (!target) ThrowContentError(change, "\"" + object._name + "\" has no child \"" + path + "\"");
        Apply(*target, change, true);
      }
    } else {
      ThrowContentError(value, "an object has no \"" + name + "\"");
    }
  }
}

Component& ObjectBuilder::AddComponent(SceneObject& object, const Class& componentClass) {
  for (const Class* required : componentClass.Required())
    if (std::none_of(object._components.begin(), object._components.end(),
                     [&](Component* component) { return component->GetClass().IsA(*required); }))
      AddComponent(object, *required);
  auto* component = static_cast<Component*>(componentClass.create());
  component->_object = &object;
  object._components.push_back(component);
  return *component;
}

Component& ObjectBuilder::FindOrAdd(SceneObject& object, const std::string& name, const Json& node) {
  size_t hash = name.find('#');
  const Class* componentClass = Class::Find(name.substr(0, hash));
  if (!componentClass || !componentClass->IsA(Component::StaticClass()))
    ThrowContentError(node, "there is no component class \"" + name.substr(0, hash) + "\"");
  if (componentClass->IsAbstract()) ThrowContentError(node, name + " is abstract");
  int number = hash == std::string::npos ? 1 : std::atoi(name.c_str() + hash + 1);
  // A template, or another component's demand, may have brought it already.
  for (Component* component : object._components)
    if (&component->GetClass() == componentClass && --number == 0) return *component;
  if (number != 1) ThrowContentError(node, name + " comes before the one with the number below it");
  return AddComponent(object, *componentClass);
}

void ObjectBuilder::ReadFields() {
  for (size_t i = 0; i < _pending.size(); ++i) {
    auto [component, node] = _pending[i];
    _object = component->_object;
    const Class& componentClass = component->GetClass();
    ContentReport::NoteOrigin(*component, node->line());
    try {
      engine::ReadFields(component, componentClass.Fields(), componentClass.name, *node, *this);
    } catch (const JsonError& error) {
      throw ContentError("\"" + _object->_name + "\": " + error.what(), error.line);
    }
  }
  _pending.clear();
}

SceneObject* ObjectBuilder::FindObject(std::string_view path, const Json& node) {
  SceneObject* object = _object;
  if (path.starts_with('/')) {
    path.remove_prefix(1);
    SceneObject* top = nullptr;
    if (_isTemplate) {
      top = _roots.front();
    } else {
      std::string_view first = path.substr(0, path.find('/'));
      for (SceneObject* root : _roots)
        if (!top && root->_name == first) top = root;
      path.remove_prefix(std::min(path.size(), first.size() + 1));
    }
    object = top;
  }
  while (object && !path.empty()) {
    size_t slash = path.find('/');
    std::string_view step = path.substr(0, slash);
    path = slash == std::string_view::npos ? std::string_view() : path.substr(slash + 1);
    if (step == "..")
      object = object->_parent;
    else if (step != ".")
      object = object->FindChild(step).Get();
  }
  if (!object) ThrowContentError(node, "no object is at \"" + node.AsText() + "\"");
  return object;
}

Ref<Object> ObjectBuilder::Resolve(const Json& node, const Type& wanted) {
  const std::string& text = node.AsText();
  const Class* kind = wanted.ReferencedClass();
  bool isAsset = kind && kind->IsA(Asset::StaticClass());
  if (isAsset || text.starts_with("asset:") || text.starts_with("template:")) return ResolveAsset(node, wanted);

  std::string_view path = text, className;
  if (size_t colon = text.rfind(':'); colon != std::string::npos && (colon == 0 || text[colon - 1] != ':')) {
    className = path.substr(colon + 1);
    path = path.substr(0, colon);
  }
  SceneObject* object = FindObject(path, node);
  if (!className.empty()) {
    const Class* componentClass = Class::Find(className);
    if (!componentClass) ThrowContentError(node, "there is no class \"" + std::string(className) + "\"");
    for (Component* component : object->_components)
      if (component->GetClass().IsA(*componentClass)) return component;
    ThrowContentError(node, "\"" + object->_name + "\" has no " + std::string(className));
  }
  const auto& reference = static_cast<const ReferenceType&>(wanted);
  if (reference.Accepts(*object)) return object;
  for (Component* component : object->_components)
    if (reference.Accepts(*component)) return component;
  ThrowContentError(node, "\"" + object->_name + "\" has no " + wanted.name);
}

Json ObjectBuilder::NameOf(const Ref<Object>& target) { return NameOfAsset(target); }

Ref<Object> ResolveAsset(const Json& node, const Type& wanted) {
  std::string_view path = node.AsText();
  const auto& reference = static_cast<const ReferenceType&>(wanted);
  const Class* kind = wanted.ReferencedClass();
  bool wantsTemplate = kind && (kind == &SceneObject::StaticClass() || kind->IsA(Component::StaticClass()));
  if (path.starts_with("template:")) {
    path.remove_prefix(9);
    wantsTemplate = true;
  }
  bool wantsAsset = kind && kind->IsA(Asset::StaticClass());
  if (path.starts_with("asset:")) {
    path.remove_prefix(6);
    wantsAsset = true;
  }
  if (!wantsTemplate) {
    const Class& assetKind = kind && kind->IsA(Asset::StaticClass()) ? *kind : Asset::StaticClass();
    if (Ref<Object> asset = AssetStore::Current().LoadKind(path, assetKind)) return asset;
    if (wantsAsset) ThrowContentError(node, "there is no " + assetKind.name + " \"" + std::string(path) + "\"");
  }
  Ref<SceneObject> root = AssetStore::Load<SceneObject>(path);
  if (!root) ThrowContentError(node, "there is no template \"" + std::string(path) + "\"");
  if (reference.Accepts(*root)) return root;
  for (Component* component : root->Components())
    if (reference.Accepts(*component)) return component;
  ThrowContentError(node, "the template \"" + std::string(path) + "\" has no " + wanted.name);
}

Ref<Object> AssetContext::Resolve(const Json& node, const Type& wanted) {
  if (!node.IsObject()) return ResolveAsset(node, wanted);
  const Json* className = node.Find("class");
  if (!className || !className->IsText()) ThrowContentError(node, "this doesn't say its \"class\"");
  const Class* kind = Class::Find(className->AsText());
  if (!kind || !kind->IsA(DataAsset::StaticClass()) || kind->IsAbstract())
    ThrowContentError(node, "there is no asset class \"" + className->AsText() + "\"");
  const Ref<Asset> part = AssetStore::Current().Adopt(std::unique_ptr<Asset>(static_cast<Asset*>(kind->create())),
                                                      holderName + "/" + std::to_string(parts.Count() + 1));
  parts.Add(part);
  ContentReport::NoteOrigin(*part, node.line());
  ReadFields(part.Get(), kind->Fields(), kind->name, node, *this, "class");
  return part;
}

Json NameOfAsset(const Ref<Object>& target) {
  if (Ref<Asset> asset = target.As<Asset>()) return asset->Path();
  Ref<SceneObject> object = target.As<SceneObject>();
  if (Ref<Component> component = target.As<Component>()) object = &component->GetObject();
  return object ? Json("template:" + AssetStore::PathOf(object->Root())) : Json();
}

SceneObject* ObjectBuilder::CopyTree(const SceneObject& original, ObjectCopies& copies) {
  struct Tree : CopyContext {
    explicit Tree(ObjectCopies& copies) : copies(copies) {}
    ObjectCopies& copies;
    Scratch<std::pair<const Component*, Component*>> components;

    SceneObject* Make(const SceneObject& from) {
      auto* object = new SceneObject;
      copies.Add(from, *object);
      object->_name = from._name;
      object->_tag = from._tag;
      object->_layer = from._layer;
      object->_isActiveSelf = from._isActiveSelf;
      object->_localPosition = from._localPosition;
      object->_localRotation = from._localRotation;
      object->_localScale = from._localScale;
      object->_components.reserve(from._components.size());
      for (const Component* component : from._components) {
        auto* copy = static_cast<Component*>(component->GetClass().create());
        copy->_object = object;
        object->_components.push_back(copy);
        copies.Add(*component, *copy);
        components.emplace_back(component, copy);
      }
      object->_children.reserve(from._children.size());
      for (const SceneObject* child : from._children) {
        SceneObject* copy = Make(*child);
        copy->_parent = object;
        object->_children.push_back(copy);
      }
      return object;
    }
    Ref<Object> CopyOf(const Ref<Object>& target) override {
      Object* copy = copies.Find(target.Get());
      return copy ? copy : target;
    }
  } tree(copies);
  SceneObject* root = tree.Make(original);
  for (auto [from, to] : tree.components) CopyFields(to, from, from->GetClass().Fields(), tree);
  return root;
}

}  // namespace engine
