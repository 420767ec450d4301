#include "engine/asset/ContentCheck.h"

#include <set>

#include "engine/animation/Animator.h"
#include "engine/animation/Tracks.h"
#include "engine/asset/Assets.h"
#include "engine/data/WholeFile.h"
#include "engine/object/ContentFaults.h"
#include "engine/object/ContentReport.h"
#include "engine/render/DrawingFaults.h"
#include "engine/render/Sprite.h"
#include "engine/scene/ObjectBuilder.h"

namespace engine {

namespace {

using Place = ContentReport::Place;

class Check {
 public:
  std::vector<std::string> Run() {
    const std::vector<Ref<SceneObject>> templates = LoadAssets();
    CheckScenes();
    // A template that others build on may leave gaps for them to fill: it is judged where it is used.
    for (const Ref<SceneObject>& root : templates)
      if (root) CheckTree(*root, {}, !_report.IsBuiltUpon(*root));
    for (size_t i = 0; i < _report.Origins().size(); ++i)
      CheckAssetOrRecord(ContentReport::Origin(_report.Origins()[i]));
    return _report.Faults();
  }

 private:
  std::vector<Ref<SceneObject>> LoadAssets() {
    std::vector<Ref<SceneObject>> templates;
    for (const auto& entry : _store.Index().All()) {
      const Ref<Object> loaded = _store.LoadKind(entry->path, *entry->kind);
      if (const Ref<SceneObject> root = loaded.As<SceneObject>()) templates.push_back(root);
      if (entry->kind != &Sprite::StaticClass()) continue;
      for (const DrawingFault& fault : FindDrawingFaults(ReadWholeFile(entry->file).value_or("")))
        _report.Add({entry->file, fault.line}, fault.text);
    }
    return templates;
  }

  void CheckScenes() {
    const ContentIndex& index = _store.Index();
    for (const auto& [key, entry] : index.Scenes()) {
      const ContentReport::Reading reading(entry.file);
      ObjectBuilder builder;
      ContentReport::GoOnAfterFault([&] { builder.BuildScene(entry.content); });
      for (SceneObject* root : builder.Roots()) CheckTree(*root, {entry.file, 1}, true);
      for (SceneObject* root : builder.Roots()) delete root;
    }
    for (const std::string& name : index.SceneOrder())
      if (!index.Scene(name, nullptr, nullptr))
        _report.Add({index.Folder() + "/scenes/order.json", 1}, fmt::format("there is no scene \"{}\"", name));
  }

  /// What a template has brought is told at the place that uses the template.
  void CheckTree(const SceneObject& object, Place place, bool isWhole) {
    if (const Place* own = _report.FindPlace(object)) place = *own;
    for (const Component* component : object.Components()) {
      const Place* own = _report.FindPlace(*component);
      if (isWhole) CheckObject(*component, own ? *own : place);
      if (dynamic_cast<const Animator*>(component)) NoteAnimated(object, "");
    }
    for (const SceneObject* child : object.ChildObjects()) CheckTree(*child, place, isWhole);
  }

  void NoteAnimated(const SceneObject& object, const std::string& path) {
    _animated.emplace(path, nullptr);
    for (const Component* component : object.Components())
      for (const Class* kind = &component->GetClass(); kind; kind = kind->base) _animated.emplace(path, kind);
    for (const SceneObject* child : object.ChildObjects())
      NoteAnimated(*child, path.empty() ? child->Name() : path + "/" + child->Name());
  }

  void CheckAssetOrRecord(const ContentReport::Origin& origin) {
    if (!origin.object.As<Asset>() && !origin.object.As<Record>()) return;
    CheckObject(*origin.object, origin.place);
    if (const Ref<AnimationClip> clip = origin.object.As<AnimationClip>()) CheckClip(*clip, origin.place);
  }

  /// Clips are shared by figures that lack some of the parts, so one figure that has a part is enough.
  void CheckClip(const AnimationClip& clip, const Place& place) {
    for (const auto& track : clip.Keys().tracks) {
      const AnimatedProperty& property = track->property;
      if (property.path.empty() || _animated.contains({property.path, property.component})) continue;
      const Json* keys = clip.Keys().source->Find(property.path);
      _report.Add({place.file, keys ? keys->line() : place.line},
                  fmt::format("{}: no animator has {} at \"{}\"", clip.Name(),
                              property.component ? "a " + property.component->name : "an object", property.path));
    }
  }

  void CheckObject(const Object& object, const Place& place) {
    ContentFaults faults;
    try {
      for (const FieldCheck& check : object.GetClass().Checks())
        check.run(check, reinterpret_cast<const char*>(&object) + check.offset, faults);
      object.CheckContent(faults);
    } catch (const std::exception& error) {
      faults.Add(error.what());
    }
    for (const std::string& fault : faults.All())
      _report.Add(place, fmt::format("{} \"{}\": {}", object.GetClass().name, object.DisplayName(), fault));
  }

  AssetStore& _store = AssetStore::Current();
  ContentReport _report;
  std::set<std::pair<std::string, const Class*>> _animated;  // paths below animators, and the components there
};

}  // namespace

std::vector<std::string> CheckContent() { return Check().Run(); }

}  // namespace engine
