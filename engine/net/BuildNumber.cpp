#include "engine/net/BuildNumber.h"

#include "engine/data/Json.h"
#include "engine/object/Class.h"
#include "engine/object/Types.h"

namespace engine {

/// Names and kinds only: they are the same on every device.
static std::string ShapeOf(const Json& value) {
  std::string shape = std::to_string(static_cast<int>(value.kind()));
  if (value.IsArray())
    for (const Json& item : value.Items()) shape += " " + ShapeOf(item);
  if (value.IsObject())
    for (const auto& [name, member] : value.Members()) shape += " " + name + ":" + ShapeOf(member);
  return shape + ";";
}

std::string LayoutOf(const Type& type) {
  struct Nowhere : ContentContext {
    Ref<Object> Resolve(const Json&, const Type&) override { return {}; }
    Json NameOf(const Ref<Object>&) override { return {}; }
  } context;
  const std::shared_ptr<void> sample = NewValue(type);
  try {
    type.Read(sample.get(), Json::Parse("[{}]"), context);
  } catch (const JsonError&) {  // no list of records
  }
  return type.name + " " + ShapeOf(type.Write(sample.get(), context));
}

uint64_t BuildNumber(const Map<std::string, int>& properties) {
  uint64_t hash = 0xcbf29ce484222325;
  auto mix = [&](std::string_view text) {
    for (char c : text) hash = (hash ^ static_cast<uint8_t>(c)) * 0x100000001b3;
    hash = (hash ^ 0x1f) * 0x100000001b3;
  };
  static const uint64_t classes = [&] {
    for (const Class* each : Class::All()) {
      if (each->Replicated().empty() && each->Remotes().empty()) continue;
      mix(each->name);
      for (const ReplicatedMember& member : each->Replicated()) {
        mix(member.name);
        if (const Field* field = each->FindField(member.name)) mix(LayoutOf(*field->type));
      }
      for (const RemoteOperation& remote : each->Remotes()) {
        mix(remote.name);
        mix(std::to_string(remote.callers * 8 + remote.targets));
        for (const Type* type : each->Operations()[remote.operation].parameters) mix(LayoutOf(*type));
      }
    }
    return hash;
  }();
  hash = classes;
  for (const auto& property : properties) {
    // The order in which properties were given doesn't count.
    uint64_t before = std::exchange(hash, 0xcbf29ce484222325);
    mix(property.key);
    mix(std::to_string(property.value));
    hash = before + hash;
  }
  return hash;
}

}  // namespace engine
