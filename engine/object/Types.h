/*
 * Describes C++ types at run time, so that one set of virtual calls can construct, destroy, read,
 * write and copy a field. TypeOf<T>() picks the TypeImpl that fits T: plain values with their
 * ReadValue and WriteValue pair, enums, containers, references, records, structs or events; what
 * fits none of them falls to the general template, which content can't write. Containers and
 * structs call TypeOf for their parts, so descriptions nest as the types do. The context that is
 * handed through resolves references on reading and chooses their targets on copying.
 */
#pragma once
#include <array>
#include <new>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/data/Json.h"
#include "engine/object/Class.h"
#include "engine/object/Enum.h"
#include "engine/object/List.h"
#include "engine/object/Map.h"
#include "engine/object/Shared.h"
#include "engine/object/WiredEvent.h"

namespace engine {

/// Content is wrong; the message names file, line and name.
struct ContentError : JsonError {
  using JsonError::JsonError;
};
[[noreturn]] void ThrowContentError(const Json& node, const std::string& message);

// Plain values, each with its form in content. Add a pair to make a value type usable in fields.
#define ENGINE_PLAIN_VALUE(T)                 \
  void ReadValue(T& value, const Json& node); \
  Json WriteValue(const T& value);
// Forward declarations are enough for the signatures below, but code that asks TypeOf for one of
// these needs the full type, because sizeof(T) and T() are used.
struct Vector2;
struct Vector3;
struct Vector4;
struct Vector2Int;
struct Vector3Int;
struct Quaternion;
struct Color;
struct Color32;
struct Rect;
struct LayerMask;
class Curve;
struct Gradient;
ENGINE_PLAIN_VALUE(bool)
ENGINE_PLAIN_VALUE(int8_t)
ENGINE_PLAIN_VALUE(uint8_t)
ENGINE_PLAIN_VALUE(int16_t)
ENGINE_PLAIN_VALUE(uint16_t)
ENGINE_PLAIN_VALUE(int32_t)
ENGINE_PLAIN_VALUE(uint32_t)
ENGINE_PLAIN_VALUE(int64_t)
ENGINE_PLAIN_VALUE(float)
ENGINE_PLAIN_VALUE(double)
ENGINE_PLAIN_VALUE(std::string)
ENGINE_PLAIN_VALUE(Vector2)
ENGINE_PLAIN_VALUE(Vector3)
ENGINE_PLAIN_VALUE(Vector4)
ENGINE_PLAIN_VALUE(Vector2Int)
ENGINE_PLAIN_VALUE(Vector3Int)
ENGINE_PLAIN_VALUE(Quaternion)
ENGINE_PLAIN_VALUE(Color)
ENGINE_PLAIN_VALUE(Color32)
ENGINE_PLAIN_VALUE(Rect)
ENGINE_PLAIN_VALUE(LayerMask)
ENGINE_PLAIN_VALUE(Curve)
ENGINE_PLAIN_VALUE(Gradient)

/// Construction and destruction for every kind of value.
template <class T>
class TypeWithValue : public Type {
 public:
  explicit TypeWithValue(std::string name) : Type(std::move(name), sizeof(T), alignof(T)) {}
  // The memory must already have the type's size and alignment. T() sets plain numbers to zero
  // rather than leaving them undefined.
  void Construct(void* value) const override { new (value) T(); }
  void Destroy(void* value) const override { static_cast<T*>(value)->~T(); }
  // Assigns the value whole without asking the context, which is why lists, arrays and maps
  // override it to copy part by part. A type that can't be assigned leaves the target as it was.
  void Copy(void* to, const void* from, CopyContext&) const override {
    if constexpr (std::is_copy_assignable_v<T>) *static_cast<T*>(to) = *static_cast<const T*>(from);
  }
};

std::string ShortTypeName(std::string_view pretty);

/// What content can't write: callbacks and the like, which only code passes.
template <class T>
class TypeImpl : public TypeWithValue<T> {
 public:
  // Lists, arrays and maps take this flag over from their parts, so a list of callbacks counts as
  // out of content too.
  static constexpr bool kInContent = false;
  TypeImpl() : TypeWithValue<T>(ShortTypeName(PrettyNameOf<T>())) {}
  void Read(void*, const Json& node, ContentContext&) const override {
    ThrowContentError(node, "a value of type " + this->name + " can't be given in content");
  }
  Json Write(const void*, ContentContext&) const override { return {}; }
};

// A type qualifies by having both functions. ReadValue takes its value by non-const reference, so
// a number type without its own pair can't slip in through a conversion. Enums are left out so
// that they match the enum specialisation alone.
template <class T>
concept PlainValue = requires(T& value, const Json& node) {
  ReadValue(value, node);
  { WriteValue(value) } -> std::same_as<Json>;
} && !std::is_enum_v<T>;

template <PlainValue T>
class TypeImpl<T> : public TypeWithValue<T> {
 public:
  static constexpr bool kInContent = true;
  TypeImpl() : TypeWithValue<T>(ShortTypeName(PrettyNameOf<T>())) {}
  void Read(void* value, const Json& node, ContentContext&) const override { ReadValue(*static_cast<T*>(value), node); }
  Json Write(const void* value, ContentContext&) const override { return WriteValue(*static_cast<const T*>(value)); }
};

void ReadEnum(long long& value, const Json& node, const EnumNames& names);
Json WriteEnum(long long value, const EnumNames& names);

template <class E>
  requires std::is_enum_v<E>
class TypeImpl<E> : public TypeWithValue<E> {
 public:
  static constexpr bool kInContent = true;
  TypeImpl() : TypeWithValue<E>(ShortTypeName(PrettyNameOf<E>())) {}
  void Read(void* value, const Json& node, ContentContext&) const override {
    long long number = 0;
    ReadEnum(number, node, EngineEnumNames(E()));
    *static_cast<E*>(value) = static_cast<E>(number);
  }
  Json Write(const void* value, ContentContext&) const override {
    return WriteEnum(static_cast<long long>(*static_cast<const E*>(value)), EngineEnumNames(E()));
  }
};

template <class T>
class TypeImpl<std::optional<T>> : public TypeWithValue<std::optional<T>> {
 public:
  static constexpr bool kInContent = true;
  TypeImpl() : TypeWithValue<std::optional<T>>(TypeOf<T>().name + "?") {}
  // null means no value; anything else fills a fresh T, so fields that content leaves out get
  // their defaults and not what the optional held before.
  void Read(void* value, const Json& node, ContentContext& context) const override {
    auto& optional = *static_cast<std::optional<T>*>(value);
    if (node.IsNull())
      optional.reset();
    else
      TypeOf<T>().Read(&optional.emplace(), node, context);
  }
  Json Write(const void* value, ContentContext& context) const override {
    const auto& optional = *static_cast<const std::optional<T>*>(value);
    return optional ? TypeOf<T>().Write(&*optional, context) : Json();
  }
};

template <class T>
class TypeImpl<List<T>> : public TypeWithValue<List<T>> {
 public:
  static constexpr bool kInContent = TypeImpl<T>::kInContent;
  TypeImpl() : TypeWithValue<List<T>>("List<" + TypeOf<T>().name + ">") {}
  // Content replaces the list and doesn't add to it. The items go into a local list that is moved
  // over at the end, so an exception on the way leaves the old list as it was.
  void Read(void* value, const Json& node, ContentContext& context) const override {
    if (!node.IsArray()) ThrowContentError(node, "expected a list");
    List<T> list;
    for (const Json& item : node.Items()) TypeOf<T>().Read(&static_cast<T&>(list.Add(T())), item, context);
    *static_cast<List<T>*>(value) = std::move(list);
  }
  Json Write(const void* value, ContentContext& context) const override {
    Json array = Json::MakeArray();
    const auto& list = *static_cast<const List<T>*>(value);
    for (int i = 0; i < list.Count(); ++i) array.Add(TypeOf<T>().Write(&list[i], context));
    return array;
  }
  // Copies item by item, so that references ask the context and records are duplicated; assigning
  // the list whole would leave both lists holding the same records.
  void Copy(void* to, const void* from, CopyContext& context) const override {
    const auto& source = *static_cast<const List<T>*>(from);
    List<T> list;
    for (int i = 0; i < source.Count(); ++i) TypeOf<T>().Copy(&static_cast<T&>(list.Add(T())), &source[i], context);
    *static_cast<List<T>*>(to) = std::move(list);
  }
};

template <class T, size_t N>
class TypeImpl<std::array<T, N>> : public TypeWithValue<std::array<T, N>> {
 public:
  static constexpr bool kInContent = TypeImpl<T>::kInContent;
  TypeImpl() : TypeWithValue<std::array<T, N>>(TypeOf<T>().name + "[" + std::to_string(N) + "]") {}
  // The count must be exactly N. Items are read in place, so a struct among them keeps its values
  // for fields that content leaves out.
  void Read(void* value, const Json& node, ContentContext& context) const override {
    if (!node.IsArray() || node.Items().size() != N)
      ThrowContentError(node, "expected " + std::to_string(N) + " values");
    for (size_t i = 0; i < N; ++i)
      TypeOf<T>().Read(&(*static_cast<std::array<T, N>*>(value))[i], node.Items()[i], context);
  }
  Json Write(const void* value, ContentContext& context) const override {
    Json array = Json::MakeArray();
    for (const T& item : *static_cast<const std::array<T, N>*>(value)) array.Add(TypeOf<T>().Write(&item, context));
    return array;
  }
  void Copy(void* to, const void* from, CopyContext& context) const override {
    for (size_t i = 0; i < N; ++i)
      TypeOf<T>().Copy(&(*static_cast<std::array<T, N>*>(to))[i], &(*static_cast<const std::array<T, N>*>(from))[i],
                       context);
  }
};

/// An object with a member a key; where the keys are no texts, a list of [key, value].
template <class K, class V>
class TypeImpl<Map<K, V>> : public TypeWithValue<Map<K, V>> {
 public:
  static constexpr bool kInContent = TypeImpl<K>::kInContent && TypeImpl<V>::kInContent;
  TypeImpl() : TypeWithValue<Map<K, V>>("Map<" + TypeOf<K>().name + ", " + TypeOf<V>().name + ">") {}
  void Read(void* value, const Json& node, ContentContext& context) const override {
    Map<K, V> map;
    auto add = [&](const Json& keyNode, const Json& valueNode) {
      K key{};
      TypeOf<K>().Read(&key, keyNode, context);
      // Checked after the key has been read, so two spellings of one key count as the same.
      if (map.Contains(key)) ThrowContentError(keyNode, "this key is there already");
      TypeOf<V>().Read(&map.Add(key, V()), valueNode, context);
    };
    if (node.IsObject()) {
      for (const Json::Member& member : node.Members()) {
        // Member names are texts, so for a number key the name is parsed: "12" becomes 12. A name
        // that doesn't parse goes on as a text and fails in the key's own Read().
        if constexpr (std::is_arithmetic_v<K>) {
          if (std::optional<Json> number = Json::TryParse(member.first)) {
            add(*number, member.second);
            continue;
          }
        }
        add(Json(member.first), member.second);
      }
    } else if (node.IsArray()) {
      for (const Json& pair : node.Items()) {
        if (!pair.IsArray() || pair.Items().size() != 2) ThrowContentError(pair, "expected [key, value]");
        add(pair.Items()[0], pair.Items()[1]);
      }
    } else {
      ThrowContentError(node, "expected an object or a list of [key, value]");
    }
    *static_cast<Map<K, V>*>(value) = std::move(map);
  }
  Json Write(const void* value, ContentContext& context) const override {
    const auto& map = *static_cast<const Map<K, V>*>(value);
    // Both forms are built side by side, because a key that is neither a text nor a whole number
    // may turn up late. From then on only the array grows, and it already has the entries before
    // it.
    bool texts = true;
    Json object = Json::MakeObject(), array = Json::MakeArray();
    for (const auto& entry : map) {
      Json key = TypeOf<K>().Write(&entry.key, context), written = TypeOf<V>().Write(&entry.value, context);
      texts = texts && (key.IsText() || key.kind() == Json::Kind::Int);
      // A whole-number key 7 becomes the member "7". The value is copied here because the array
      // still needs it below.
      if (texts) object.Set(key.IsText() ? key.AsText() : key.Write(), written);
      array.Add(Json::MakeArray()).Items() = {std::move(key), std::move(written)};
    }
    return texts ? object : array;
  }
  void Copy(void* to, const void* from, CopyContext& context) const override {
    Map<K, V> map;
    for (const auto& entry : *static_cast<const Map<K, V>*>(from)) {
      K key{};
      TypeOf<K>().Copy(&key, &entry.key, context);
      // Two keys can become equal when the context answers different references with one target;
      // the first entry is kept and the later one dropped.
      if (!map.Contains(key)) TypeOf<V>().Copy(&map.Add(key, V()), &entry.value, context);
    }
    *static_cast<Map<K, V>*>(to) = std::move(map);
  }
};

/// What all references have in common; finding their targets is the content context's work.
class ReferenceType : public Type {
 public:
  using Type::Type;
  bool IsReference() const override { return true; }
  bool Convert(void* to, const Type& type, const void* from) const override;
  void Read(void* value, const Json& node, ContentContext& context) const override;
  Json Write(const void* value, ContentContext& context) const override;
  void Copy(void* to, const void* from, CopyContext& context) const override;

  // Read, Convert, Write and Copy are built on these three, so a concrete reference type has only
  // the casts to supply.
  virtual bool Accepts(Object& target) const = 0;
  virtual void Set(void* reference, const Ref<Object>& target) const = 0;
  virtual Ref<Object> Get(const void* reference) const = 0;
  // Returns a pointer even when the reference is empty, so an empty reference can be told from a
  // value that is no reference. The pointer leads to storage and is good only as long as that is.
  const Ref<Object>* AsReference(const void* value, Ref<Object>& storage) const override {
    storage = Get(value);
    return &storage;
  }
};

template <class T>
class TypeImpl<Ref<T>> : public ReferenceType {
 public:
  static constexpr bool kInContent = true;
  TypeImpl() : ReferenceType(ShortTypeName(PrettyNameOf<T>()), sizeof(Ref<T>), alignof(Ref<T>)) {}
  void Construct(void* value) const override { new (value) Ref<T>(); }
  void Destroy(void* value) const override { static_cast<Ref<T>*>(value)->~Ref<T>(); }
  // The dynamic_cast lets T be an interface that the object's class implements.
  bool Accepts(Object& target) const override { return dynamic_cast<T*>(&target) != nullptr; }
  // A target that isn't a T gives none and not an error; Read() and Convert() ask Accepts()
  // beforehand.
  void Set(void* reference, const Ref<Object>& target) const override {
    *static_cast<Ref<T>*>(reference) = target ? Ref<T>(dynamic_cast<T*>(target.Get())) : Ref<T>();
  }
  Ref<Object> Get(const void* reference) const override {
    T* target = static_cast<const Ref<T>*>(reference)->Get();
    // A T derived from Object converts by itself; from an interface it takes a dynamic_cast across
    // to Object, which gives none when the thing isn't an Object.
    if constexpr (std::is_base_of_v<Object, T>)
      return target;
    else
      return dynamic_cast<Object*>(target);
  }
  // Null when T isn't derived from Object, as an interface has no class description to name.
  const Class* ReferencedClass() const override {
    if constexpr (std::is_base_of_v<Object, T>) return &T::StaticClass();
    return nullptr;
  }
};

/// Records are written out where they are used; "class" names a derived one.
class RecordType : public Type {
 public:
  using Type::Type;
  void Read(void* value, const Json& node, ContentContext& context) const override;
  Json Write(const void* value, ContentContext& context) const override;
  void Copy(void* to, const void* from, CopyContext& context) const override;
  // Set() makes the field hold the record and releases the one it had. Get() lends the record
  // without a hold, so the pointer is good only while something keeps the record.
  virtual void Set(void* shared, Record* record) const = 0;
  virtual Record* Get(const void* shared) const = 0;
};

template <class T>
class TypeImpl<Shared<T>> : public RecordType {
 public:
  static constexpr bool kInContent = true;
  TypeImpl() : RecordType(ShortTypeName(PrettyNameOf<T>()), sizeof(Shared<T>), alignof(Shared<T>)) {}
  void Construct(void* value) const override { new (value) Shared<T>(); }
  void Destroy(void* value) const override { static_cast<Shared<T>*>(value)->~Shared<T>(); }
  // A record that isn't a T makes the field empty; RecordType::Read() rules that out beforehand
  // with IsA().
  void Set(void* shared, Record* record) const override { *static_cast<Shared<T>*>(shared) = dynamic_cast<T*>(record); }
  Record* Get(const void* shared) const override { return static_cast<const Shared<T>*>(shared)->Get(); }
  // Never null, unlike for Ref: RecordType::Read() uses the result unchecked as the default class.
  const Class* ReferencedClass() const override { return &T::StaticClass(); }
};

/// Plain records carried by value (ENGINE_STRUCT).
class StructType : public Type {
 public:
  using Type::Type;
  void Read(void* value, const Json& node, ContentContext& context) const override;
  Json Write(const void* value, ContentContext& context) const override;
  void Copy(void* to, const void* from, CopyContext& context) const override;
  /// Collected on first use, because a record may hold a list of its own kind.
  const std::vector<Field>& Fields() const {
    // The constructor can't do this: for a struct Node with a List<Node>, collecting asks for
    // TypeOf<List<Node>>(), whose constructor asks for TypeOf<Node>(), and that static would still
    // be under construction.
    if (_fields.empty()) Collect(_fields);
    return _fields;
  }

 protected:
  virtual void Collect(std::vector<Field>& fields) const = 0;

 private:
  mutable std::vector<Field> _fields;
};

// kStructName comes from ENGINE_STRUCT or ENGINE_STRUCT_OF, so using either macro is what marks a
// struct as described.
template <class T>
concept VisitedStruct = requires { T::kStructName; };

template <VisitedStruct T>
class TypeImpl<T> : public StructType {
 public:
  static constexpr bool kInContent = true;
  TypeImpl() : StructType(T::kStructName, sizeof(T), alignof(T)) {}
  void Collect(std::vector<Field>& fields) const override {
    // Offsets are measured on a sample and hold for other objects of T, as they share its layout.
    // With an int player and then a std::string hero aligned to 8 bytes, player is at 0 and hero
    // at 8.
    T sample{};
    auto visitor = [&]<class M>(const char* name, M& member) {
      auto offset = reinterpret_cast<const char*>(&member) - reinterpret_cast<const char*>(&sample);
      fields.push_back({name, &TypeOf<M>(), static_cast<uint32_t>(offset)});
    };
    sample.VisitFields(visitor);
  }
  void Construct(void* value) const override { new (value) T(); }
  void Destroy(void* value) const override { static_cast<T*>(value)->~T(); }
};

template <class T>
const Type& TypeOf() {
  // One object for each T, built on first use. Its address identifies the type, which
  // Type::Convert() relies on.
  static const TypeImpl<T> type;
  return type;
}

template <class... A>
const std::vector<const Type*>& WiredEvent<A...>::PayloadTypes() {
  // decay_t drops const and references, so an argument declared as const std::string& is described
  // as std::string; the order is that of A.
  static const std::vector<const Type*> types{&TypeOf<std::decay_t<A>>()...};
  return types;
}

template <class... A>
class TypeImpl<WiredEvent<A...>> : public TypeWithValue<WiredEvent<A...>> {
  using Event = WiredEvent<A...>;

 public:
  static constexpr bool kInContent = true;
  TypeImpl() : TypeWithValue<Event>("event") {}
  void Read(void* value, const Json& node, ContentContext& context) const override {
    static_cast<Event*>(value)->Wired().Read(node, Event::PayloadTypes(), context);
  }
  Json Write(const void* value, ContentContext& context) const override {
    return static_cast<const Event*>(value)->Wired().Write(context);
  }
  /// Listeners that code added stay with the original.
  void Copy(void* to, const void* from, CopyContext& context) const override {
    static_cast<Event*>(to)->Wired().Copy(static_cast<const Event*>(from)->Wired(), context);
  }
};

/// A default value of a type, freed with its last holder.
std::shared_ptr<void> NewValue(const Type& type);

/// Reads members of content into described fields; an unknown name is an error unless the context allows it.
void ReadFields(void* object, const std::vector<Field>& fields, const std::string& owner, const Json& node,
                ContentContext& context, std::string_view skip = {});
Json WriteFields(const void* object, const std::vector<Field>& fields, ContentContext& context);
void CopyFields(void* to, const void* from, const std::vector<Field>& fields, CopyContext& context);

}  // namespace engine
