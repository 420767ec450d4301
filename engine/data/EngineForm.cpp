/*
 * Writes described objects and values as JSON and overwrites them from such text, guided by the
 * descriptions of their fields. Overwriting parses the text, cuts its whole numbers, reads into a
 * fresh trial and only then into the target. AssetsByPath serves both directions, so assets are
 * named and found in the same way.
 */
#include "engine/data/EngineForm.h"

#include <algorithm>
#include <climits>

#include "engine/data/ForeignNumber.h"
#include "engine/scene/ObjectBuilder.h"

namespace engine {

namespace {

struct AssetsByPath : ContentContext {
  Ref<Object> Resolve(const Json& node, const Type& wanted) override { return ResolveAsset(node, wanted); }
  Json NameOf(const Ref<Object>& target) override { return NameOfAsset(target); }
  bool IgnoresUnknownNames() const override { return true; }
};

void CutForeignNumbers(Json& node) {
  // Clamped to an int before the cut, as the cast alone would turn 4294967296 into 0. Numbers with
  // a fraction stay as they are.
  if (node.kind() == Json::Kind::Int)
    node = CutForeignNumber(static_cast<int>(std::clamp<int64_t>(node.AsInt(), INT_MIN, INT_MAX)));
  if (node.IsArray())
    for (Json& item : node.Items()) CutForeignNumbers(item);
  if (node.IsObject())
    for (Json::Member& member : node.Members()) CutForeignNumbers(member.second);
}

/// Reads into `trial` first, so that a fault halfway through leaves `target` whole.
template <class Read>
bool ReadAllOrNothing(std::string_view text, void* trial, void* target, Read read) {
  AssetsByPath context;
  try {
    Json node = Json::Parse(text);
    CutForeignNumbers(node);
    // The trial begins with its own defaults, not with the target's values. Only a JsonError
    // counts as a refusal; other exceptions pass through.
    read(trial, node, context);
    read(target, node, context);
    return true;
  } catch (const JsonError&) {
    return false;
  }
}

}  // namespace

Json EngineForm::ObjectToJson(const Object& object) {
  AssetsByPath context;
  return WriteFields(&object, object.GetClass().Fields(), context);
}

Json EngineForm::ValueToJson(const void* value, const Type& type) {
  AssetsByPath context;
  return type.Write(value, context);
}

bool EngineForm::OverwriteObject(Object& object, std::string_view text) {
  const Class& kind = object.GetClass();
  const std::unique_ptr<Object> trial(kind.create());
  return ReadAllOrNothing(text, trial.get(), &object, [&](void* into, const Json& node, ContentContext& context) {
    ReadFields(into, kind.Fields(), kind.name, node, context);
  });
}

bool EngineForm::OverwriteValue(void* value, const Type& type, std::string_view text) {
  // The trial from NewValue lives until this whole expression ends, and so through both reads.
  return ReadAllOrNothing(
      text, NewValue(type).get(), value,
      [&](void* into, const Json& node, ContentContext& context) { type.Read(into, node, context); });
}

}  // namespace engine
