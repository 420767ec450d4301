/*
 * Turns the JSON of an animation into tracks and events, and reads and writes the animated values
 * on live objects. Reading resolves each property name to a transform value, the active flag or a
 * component member, then parses its keys in the property's type. Keys from plain lists carry
 * negative placeholder times until OnLoaded knows the clip's length, so sampling has to wait for
 * it. In play, a track yields a number or a key for a time, the property finds its target and
 * writes to it, and events call operations on the components beside the animator.
 */
#include "engine/animation/AnimationClip.h"

#include <algorithm>

#include "engine/animation/Tracks.h"
#include "engine/object/Describe.h"
#include "engine/object/Log.h"
#include "engine/scene/ObjectBuilder.h"

namespace engine {

DESCRIBE(AnimationClip) { FIELDS(length, loops, ease, keys, events); }

namespace {

/// The values that change gradually.
template <class Visit>
bool VisitNumeric(const Type* type, Visit&& visit) {
  // The visitor gets a default value only to learn the type T. The comma makes the result true on
  // a match, whatever the visitor returns, and the chain of || stops there.
  auto is = [&]<class T>(T) { return type == &TypeOf<T>() && (visit(T()), true); };
  return is(Vector3()) || is(float()) || is(Color()) || is(Vector2()) || is(Vector4()) || is(double());
}

// Leading underscores go and the first letter is raised: "_color" and "color" both give
// "SetColor". A name of underscores alone stays "Set", which the size check leaves untouched.
std::string SetterName(std::string_view field) {
  while (field.starts_with('_')) field.remove_prefix(1);
  std::string name = "Set" + std::string(field);
  if (name.size() > 3) name[3] = static_cast<char>(std::toupper(static_cast<unsigned char>(name[3])));
  return name;
}

// Looks for a field and for a one-parameter setter, and is content with either. Where both exist,
// the setter must take exactly the field's type, or it is passed over and the field is written
// directly. A property with a setter alone can be written but not read back.
void FindMember(AnimatedProperty& property, std::string_view className, const std::string& member, const Json& node) {
  property.component = Class::Find(className);
  if (!property.component || !property.component->IsA(Component::StaticClass()))
    ThrowContentError(node, "there is no component class \"" + std::string(className) + "\"");
  property.field = property.component->FindField(member);
  const std::string setter = SetterName(member);
  for (const Operation& operation : property.component->Operations())
    if (operation.name == setter && operation.parameters.size() == 1 &&
        (!property.field || operation.parameters[0] == property.field->type))
      property.operation = &operation;
  if (!property.field && !property.operation)
    ThrowContentError(node, property.component->name + " has no field \"" + member + "\"");
  property.type = property.field ? property.field->type : property.operation->parameters[0];
}

/// "position", "position.y", "SpriteRenderer.color", "SpriteRenderer.color.a"
AnimatedProperty ParseProperty(std::string path, const std::string& name, const Json& node) {
  AnimatedProperty property;
  property.path = path == "." ? "" : std::move(path);
  std::string_view rest = name;
  // Takes a one-letter part off the end: "position.y" leaves "position" with part 1, and
  // "SpriteRenderer.color.a" leaves "SpriteRenderer.color" with part 3. Another letter stays in
  // the name and is looked up as a member.
  if (rest.size() > 2 && rest[rest.size() - 2] == '.') {
    static constexpr std::string_view kParts[] = {"xr", "yg", "zb", "wa"};
    for (int i = 0; i < 4; ++i)
      if (kParts[i].find(rest.back()) != std::string_view::npos) property.part = i;
    if (property.part >= 0) rest.remove_suffix(2);
  }
  // The last dot parts class from member, so this must run after the part is cut off, or "color.a"
  // would be split in the wrong place.
  const size_t dot = rest.rfind('.');
  if (dot != std::string_view::npos) {
    FindMember(property, rest.substr(0, dot), std::string(rest.substr(dot + 1)), node);
  } else if (rest == "active") {
    property.kind = AnimatedProperty::Kind::Active;
    property.type = &TypeOf<bool>();
  } else {
    property.type = &TypeOf<Vector3>();
    if (rest == "position")
      property.kind = AnimatedProperty::Kind::Position;
    else if (rest == "rotation")
      property.kind = AnimatedProperty::Kind::Rotation;
    else if (rest == "scale")
      property.kind = AnimatedProperty::Kind::Scale;
    else
      ThrowContentError(node, "an object has no \"" + name + "\": write \"Component.field\"");
  }
  if (property.part >= 0 && (!property.IsNumeric() || property.type == &TypeOf<float>()))
    ThrowContentError(node, "\"" + name + "\" has no such part");
  return property;
}

// A key for a part holds just one number, which SetNumber later takes from parts[0]. Other keys
// are read in the property's own type, and numeric ones are copied into key.number as well, since
// NumberAt blends only that. For other types the number stays empty and key.value counts.
AnimationTrack::Key ParseKey(const AnimatedProperty& property, float time, const Json& node) {
  AnimationTrack::Key key{time, {}, {}};
  if (property.part >= 0) {
    key.number = node.AsNumber();
  } else if (property.kind == AnimatedProperty::Kind::Scale && node.IsNumber()) {
    // A single number scales evenly: 2 becomes (2, 2, 2).
    const float size = static_cast<float>(node.AsNumber());
    key.number = Vector3(size, size, size);
  } else {
    AssetContext context;
    key.value = NewValue(*property.type);
    property.type->Read(key.value.get(), node, context);
    VisitNumeric(property.type, [&]<class T>(T) { key.number = *static_cast<T*>(key.value.get()); });
  }
  return key;
}

std::shared_ptr<AnimationTrack> ParseTrack(AnimatedProperty property, const Json& node) {
  auto track = std::make_shared<AnimationTrack>();
  track->property = std::move(property);
  if (node.IsArray()) {
    // Times are shares of the clip's length until that is known.
    const auto& items = node.Items();
    // Gradual values reach from start to end, so three of them stand at shares 0, 0.5 and 1.
    // Others hold until the next, so three sprites stand at 0, 1/3 and 2/3 and the last keeps its
    // third. Counting at least two items avoids dividing by zero for a single number.
    const float steps =
        static_cast<float>(track->property.IsNumeric() ? std::max<size_t>(items.size(), 2) - 1 : items.size());
    // A share is stored as -1 - share, so 0, 0.5 and 1 become -1, -1.5 and -2. As real times can't
    // be below zero, the sign alone tells the two apart.
    for (size_t i = 0; i < items.size(); ++i)
      track->keys.push_back(ParseKey(track->property, -1 - static_cast<float>(i) / steps, items[i]));
  } else {
    // Here the names are times in seconds, except "ease", which sets the track's own easing and
    // adds no key.
    for (const auto& [time, value] : node.Members()) {
      if (time == "ease") {
        engine::Ease ease{};
        AssetContext context;
        TypeOf<engine::Ease>().Read(&ease, value, context);
        track->ease = static_cast<int>(ease);
        continue;
      }
      const std::optional<Json> seconds = Json::TryParse(time);
      if (!seconds || !seconds->IsNumber() || seconds->AsNumber() < 0)
        ThrowContentError(value, "\"" + time + "\" is no time in seconds");
      track->keys.push_back(ParseKey(track->property, static_cast<float>(seconds->AsNumber()), value));
    }
  }
  if (track->keys.empty()) ThrowContentError(node, "there are no keys");
  // Keys may be written in any order, but At searches them by halves and needs them sorted.
  // Comparing without the sign also keeps placeholders in order, as -1, -1.5, -2 grow in size.
  // Keys at equal times keep their written order.
  std::stable_sort(track->keys.begin(), track->keys.end(),
                   [](const auto& a, const auto& b) { return std::abs(a.time) < std::abs(b.time); });
  return track;
}

}  // namespace

// Everything is read into a local first, so an error thrown on the way leaves the old value as it
// was. The node is kept because WriteValue gives it back instead of rebuilding it from the tracks.
void ReadValue(AnimationTracks& value, const Json& node) {
  AnimationTracks read;
  for (const auto& [path, properties] : node.Members())
    for (const auto& [name, keys] : properties.Members())
      read.tracks.push_back(ParseTrack(ParseProperty(path, name, keys), keys));
  read.source = std::make_shared<Json>(node);
  value = std::move(read);
}
Json WriteValue(const AnimationTracks& value) { return value.source ? *value.source : Json::MakeObject(); }

void ReadValue(AnimationEvents& value, const Json& node) {
  AnimationEvents read;
  for (const Json& item : node.Items()) {
    auto event = std::make_shared<AnimationEvent>();
    for (const auto& [name, part] : item.Members()) {
      if (name == "at") {
        event->at = static_cast<float>(part.AsNumber());
      } else if (name == "call") {
        event->operation = part.AsText();
      } else if (name == "with") {
        event->argument = part;
        event->hasArgument = true;
      } else {
        ThrowContentError(part, "an event has no \"" + name + "\"");
      }
    }
    if (event->operation.empty()) ThrowContentError(item, "an event needs \"call\"");
    read.events.push_back(std::move(event));
  }
  // Events at the same time keep the order they have in content.
  std::stable_sort(read.events.begin(), read.events.end(), [](const auto& a, const auto& b) { return a->at < b->at; });
  read.source = std::make_shared<Json>(node);
  value = std::move(read);
}
Json WriteValue(const AnimationEvents& value) { return value.source ? *value.source : Json::MakeArray(); }

// Without a length the clip lasts to its latest key or event. Lists can't add to that, since their
// placeholder times are negative and lose to max. If nothing gives a length it stays 0, and all
// keys of a list fall on time 0.
void AnimationClip::OnLoaded() {
  if (length <= 0) {
    for (const auto& track : keys.tracks) length = std::max(length, track->keys.back().time);
    for (const auto& event : events.events) length = std::max(length, event->at);
  }
  for (auto& track : keys.tracks) {
    if (track->keys.front().time >= 0) continue;
    // The tracks are shared as const, so a copy is timed and put in the old one's place. With
    // length 0.8, a key at -1.5 becomes 0.5 * 0.8 = 0.4. The first key becomes 0, so a second pass
    // would skip the track.
    auto timed = std::make_shared<AnimationTrack>(*track);
    for (AnimationTrack::Key& key : timed->keys) key.time = (-1 - key.time) * length;
    track = std::move(timed);
  }
}

bool AnimatedProperty::IsNumeric() const {
  return VisitNumeric(type, [](auto) {});
}

// Gives the object itself for transform values and the active flag, and for members the first
// component of the wanted class or one derived from it. The result is empty if the path or the
// component isn't there. GetWhole and the setters cast it by kind without a check, so pass them
// only what this returned for the same property.
Ref<Object> AnimatedProperty::FindIn(const SceneObject& animated) const {
  Ref<SceneObject> object =
      path.empty() ? Ref<SceneObject>(const_cast<SceneObject*>(&animated)) : animated.FindChild(path);
  if (!object || kind != Kind::Member) return object;
  for (Component* candidate : object->Components())
    if (candidate->GetClass().IsA(*component)) return candidate;
  return {};
}

TweenValue AnimatedProperty::GetWhole(Object& target) const {
  switch (kind) {
    case Kind::Position:
      return static_cast<SceneObject&>(target).LocalPosition();
    case Kind::Rotation:
      return static_cast<SceneObject&>(target).LocalEulerAngles();
    case Kind::Scale:
      return static_cast<SceneObject&>(target).LocalScale();
    default:
      break;
  }
  TweenValue whole;
  // A property known only by its setter has no field to read, so the default value is returned.
  if (field) VisitNumeric(type, [&]<class T>(T) { whole = *static_cast<const T*>(field->In(&target)); });
  return whole;
}

TweenValue AnimatedProperty::GetNumber(Object& target) const {
  const TweenValue whole = GetWhole(target);
  return part < 0 ? whole : TweenValue(whole.parts[part]);
}

// With a part, the present whole is read first and one number exchanged: writing 5 to "position.y"
// of an object at (1, 2, 3) sets (1, 5, 3). The other parts thus keep what else moves them.
void AnimatedProperty::SetNumber(Object& target, const TweenValue& value) const {
  TweenValue whole = value;
  if (part >= 0) {
    whole = GetWhole(target);
    whole.parts[part] = value.parts[0];
  }
  switch (kind) {
    case Kind::Position:
      static_cast<SceneObject&>(target).SetLocalPosition(whole.As<Vector3>());
      break;
    case Kind::Rotation:
      static_cast<SceneObject&>(target).SetLocalEulerAngles(whole.As<Vector3>());
      break;
    case Kind::Scale:
      static_cast<SceneObject&>(target).SetLocalScale(whole.As<Vector3>());
      break;
    default:
      VisitNumeric(type, [&]<class T>(T) {
        T typed = whole.As<T>();
        // Goes through SetValue so that a described setter is used for gradual changes too.
        SetValue(target, &typed);
      });
  }
}

// Null means the value can't be read, as with a property that has only a setter.
std::shared_ptr<void> AnimatedProperty::GetValue(Object& target) const {
  std::shared_ptr<void> value = NewValue(*type);
  if (kind == Kind::Active)
    *static_cast<bool*>(value.get()) = static_cast<SceneObject&>(target).IsActiveSelf();
  else if (!field || !type->Convert(value.get(), *type, field->In(&target)))
    return nullptr;
  return value;
}

// The setter comes before the field, so a component can react to the change. A plain field is
// overwritten without its component being told.
void AnimatedProperty::SetValue(Object& target, void* value) const {
  if (kind == Kind::Active) {
    static_cast<SceneObject&>(target).SetActive(*static_cast<bool*>(value));
  } else if (operation) {
    void* arguments[] = {value};
    operation->Call(target, arguments);
  } else {
    type->Convert(field->In(&target), *type, value);
  }
}

// Gives the last key at or before the time: with keys at 0, 0.4 and 0.8, time 0.5 gives the one at
// 0.4. Before the first key it gives the first. The track must have keys, which ParseTrack
// ensures.
const AnimationTrack::Key& AnimationTrack::At(float time) const {
  auto later = std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& key) { return t < key.time; });
  return later == keys.begin() ? keys.front() : *(later - 1);
}

TweenValue AnimationTrack::NumberAt(float time, Ease clipEase) const {
  const Key& from = At(time);
  const Key* to = &from + 1;
  // Before the first key and after the last the value holds still. Past this line the next key is
  // later than the time, so the division below can't be by zero.
  if (time <= from.time || to == keys.data() + keys.size()) return from.number;
  // A negative ease on the track means that the clip's applies. Linearly from 1 at 0 to 2 at 0.4,
  // time 0.1 gives share 0.25 and value 1.25.
  const float share =
      Evaluate(ease < 0 ? clipEase : static_cast<Ease>(ease), (time - from.time) / (to->time - from.time));
  TweenValue value;
  for (int i = 0; i < 4; ++i)
    value.parts[i] = from.number.parts[i] + (to->number.parts[i] - from.number.parts[i]) * share;
  return value;
}

void AnimationEvent::CallOn(SceneObject& object) const {
  bool isHeard = false;
  List<Ref<Component>> components = object.FindAll<Component>();
  for (int i = 0; i < components.Count(); ++i) {
    const Ref<Component> component = components[i];
    if (!component) continue;
    const Operation* found = nullptr;
    // With an argument, an operation that takes one parameter is preferred to one that takes none.
    // Without an argument only those with no parameter fit.
    for (const Operation& candidate : component->GetClass().Operations())
      if (candidate.name == operation && candidate.parameters.size() <= (hasArgument ? 1u : 0u) &&
          (!found || candidate.parameters.size() >= found->parameters.size()))
        found = &candidate;
    if (!found) continue;
    isHeard = true;
    ComponentHooks::Guard(*component, operation.c_str(), [&] {
      void* arguments[1] = {};
      std::shared_ptr<void> value;
      if (!found->parameters.empty()) {
        const Type* type = found->parameters[0];
        // The argument is read from JSON once for each parameter type and kept with the event, so
        // later calls and other components get the same value.
        for (const auto& [known, made] : _arguments)
          if (known == type) value = made;
        if (!value) {
          AssetContext context;
          value = NewValue(*type);
          type->Read(value.get(), argument, context);
          _arguments.emplace_back(type, value);
        }
        arguments[0] = value.get();
      }
      found->Call(*component, arguments);
    });
  }
  // The exchange runs only when no component was found, so the warning appears once for each
  // event, not at each pass of the animation.
  if (!isHeard && !std::exchange(_isReported, true))
    LogWarning("The animation of \"" + object.Name() + "\" calls \"" + operation + "\", which nothing beside it has");
}

}  // namespace engine
