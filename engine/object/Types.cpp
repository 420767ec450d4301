/*
 * Moves field values between memory and content, and copies and converts them. ReadFields finds
 * the described field for a member of an object node and hands the member's node to that field's
 * Type, which may come back to ReadFields for a nested record or struct; WriteFields and
 * CopyFields walk the field list in the same way. Plain values end in the ReadValue and WriteValue
 * overloads. Faults are thrown as ContentError with the line of a node, and finding or naming the
 * target of a reference is left to the context that is passed along.
 */
#include "engine/object/Types.h"

#include <charconv>

#include "engine/math/Color.h"
#include "engine/math/Curve.h"
#include "engine/math/Gradient.h"
#include "engine/math/Palette.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Rect.h"
#include "engine/object/ContentReport.h"
#include "engine/object/LayerMask.h"

namespace engine {

void ThrowContentError(const Json& node, const std::string& message) { throw ContentError(message, node.line()); }

namespace {

// The number is read as 64 bits and then checked against T, so nothing wraps: 300 for a uint8_t or
// -1 for a uint16_t is an error, not 44 or 65535.
template <class T>
void ReadWhole(T& value, const Json& node) {
  if (node.kind() != Json::Kind::Int) ThrowContentError(node, "expected a whole number");
  int64_t number = node.AsInt();
  if (!std::in_range<T>(number)) ThrowContentError(node, "the number is out of range");
  value = static_cast<T>(number);
}

// The length is checked first, so the indexing below stays inside the list. The comma fold runs
// from left to right, which gives item 0 to the first part and item 1 to the second.
template <class... T>
void ReadNumbers(const Json& node, T&... parts) {
  if (!node.IsArray() || node.Items().size() != sizeof...(T))
    ThrowContentError(node, "expected a list of " + std::to_string(sizeof...(T)) + " numbers");
  size_t i = 0;
  (ReadValue(parts, node.Items()[i++]), ...);
}

template <class... T>
Json WriteNumbers(T... parts) {
  Json array = Json::MakeArray();
  (array.Add(Json(parts)), ...);
  return array;
}

}  // namespace

void ReadValue(bool& value, const Json& node) {
  if (!node.IsBool()) ThrowContentError(node, "expected true or false");
  value = node.AsBool();
}
void ReadValue(int8_t& value, const Json& node) { ReadWhole(value, node); }
void ReadValue(uint8_t& value, const Json& node) { ReadWhole(value, node); }
void ReadValue(int16_t& value, const Json& node) { ReadWhole(value, node); }
void ReadValue(uint16_t& value, const Json& node) { ReadWhole(value, node); }
void ReadValue(int32_t& value, const Json& node) { ReadWhole(value, node); }
void ReadValue(uint32_t& value, const Json& node) { ReadWhole(value, node); }
void ReadValue(int64_t& value, const Json& node) { ReadWhole(value, node); }
void ReadValue(float& value, const Json& node) {
  if (!node.IsNumber()) ThrowContentError(node, "expected a number");
  value = static_cast<float>(node.AsNumber());
}
void ReadValue(double& value, const Json& node) {
  if (!node.IsNumber()) ThrowContentError(node, "expected a number");
  value = node.AsNumber();
}
void ReadValue(std::string& value, const Json& node) {
  if (node.IsNull()) {
    value.clear();
    return;
  }
  if (!node.IsText()) ThrowContentError(node, "expected a text");
  value = node.AsText();
}
void ReadValue(Vector2& value, const Json& node) { ReadNumbers(node, value.x, value.y); }
void ReadValue(Vector3& value, const Json& node) { ReadNumbers(node, value.x, value.y, value.z); }
void ReadValue(Vector4& value, const Json& node) { ReadNumbers(node, value.x, value.y, value.z, value.w); }
void ReadValue(Vector2Int& value, const Json& node) { ReadNumbers(node, value.x, value.y); }
void ReadValue(Vector3Int& value, const Json& node) { ReadNumbers(node, value.x, value.y, value.z); }
// Four numbers are x, y, z and w as they stand, which is the form WriteValue gives; anything else
// must be three angles for Quaternion::Euler. A list of five therefore fails with a message that
// asks for 3 numbers.
void ReadValue(Quaternion& value, const Json& node) {
  if (node.IsArray() && node.Items().size() == 4) {
    ReadNumbers(node, value.x, value.y, value.z, value.w);
    return;
  }
  Vector3 degrees;
  ReadValue(degrees, node);
  value = Quaternion::Euler(degrees);
}
void ReadValue(Color& value, const Json& node) {
  if (node.IsText()) {
    // The palette is asked before ParseColor, so a palette name wins over a text that would also
    // parse as a colour.
    std::optional<Color> color = Palette::Find(node.AsText());
    if (!color) color = ParseColor(node.AsText());
    if (!color) ThrowContentError(node, node.Write() + " is no colour such as \"#FF8800\", nor a name of the palette");
    value = *color;
  } else if (node.IsArray() && node.Items().size() == 3) {
    ReadNumbers(node, value.r, value.g, value.b);
    value.a = 1;
  } else {
    ReadNumbers(node, value.r, value.g, value.b, value.a);
  }
}
void ReadValue(Color32& value, const Json& node) {
  Color color;
  ReadValue(color, node);
  value = color;
}
void ReadValue(Rect& value, const Json& node) { ReadNumbers(node, value.x, value.y, value.width, value.height); }
void ReadValue(LayerMask& value, const Json& node) {
  if (node.kind() == Json::Kind::Int) {
    value.bits = static_cast<uint32_t>(node.AsInt());
    return;
  }
  if (node.IsText() && node.AsText() == "all") {
    value = LayerMask::All();
    return;
  }
  if (!node.IsArray()) ThrowContentError(node, "expected a list of layer names or \"all\"");
  // The named layers are gathered from an empty mask: layers 0 and 3 give 1 | 8 = 9, and an empty
  // list gives 0.
  value.bits = 0;
  for (const Json& name : node.Items()) {
    int layer = LayerByName(name.AsText());
    if (layer < 0) ThrowContentError(name, "no layer is named \"" + name.AsText() + "\"");
    value.bits |= 1u << layer;
  }
}

/// [[time, value], [time, value, slope], [time, value, slope before, slope after], …], or one number for a level line.
void ReadValue(Curve& value, const Json& node) {
  if (node.IsNumber()) {
    value = Curve::Constant(static_cast<float>(node.AsNumber()));
    return;
  }
  if (!node.IsArray()) ThrowContentError(node, "expected a number or a list of keys [time, value]");
  value.Clear();
  for (const Json& item : node.Items()) {
    CurveKey key;
    if (item.IsArray() && item.Items().size() == 2) {
      ReadNumbers(item, key.time, key.value);
    } else if (item.IsArray() && item.Items().size() == 3) {
      ReadNumbers(item, key.time, key.value, key.inSlope);
      key.outSlope = key.inSlope;
    } else {
      ReadNumbers(item, key.time, key.value, key.inSlope, key.outSlope);
    }
    value.AddKey(key);
  }
}
/// { "colors": [[time, "#FF8800"], …], "alphas": [[time, alpha], …] }
void ReadValue(Gradient& value, const Json& node) {
  if (!node.IsObject()) ThrowContentError(node, "expected an object with \"colors\" and \"alphas\"");
  value = {};
  for (const Json::Member& member : node.Members()) {
    if (member.first != "colors" && member.first != "alphas")
      ThrowContentError(member.second, "a gradient has no \"" + member.first + "\"");
    for (const Json& key : member.second.Items()) {
      if (!key.IsArray() || key.Items().size() != 2) ThrowContentError(key, "expected [time, value]");
      float time;
      ReadValue(time, key.Items()[0]);
      // The key is added with its time and a filler value, then the read goes straight into the
      // new element; the reference is used up before another key is added.
      if (member.first == "colors")
        ReadValue(value.colorKeys.emplace_back(Gradient::ColorKey{time, {}}).color, key.Items()[1]);
      else
        ReadValue(value.alphaKeys.emplace_back(Gradient::AlphaKey{time, 1}).alpha, key.Items()[1]);
    }
  }
}

Json WriteValue(const bool& value) { return value; }
Json WriteValue(const int8_t& value) { return static_cast<int>(value); }
Json WriteValue(const uint8_t& value) { return static_cast<int>(value); }
Json WriteValue(const int16_t& value) { return static_cast<int>(value); }
Json WriteValue(const uint16_t& value) { return static_cast<int>(value); }
Json WriteValue(const int32_t& value) { return value; }
// Widened to 64 bits because values above 2147483647 don't fit an int: 4294967295 stays itself and
// doesn't become -1.
Json WriteValue(const uint32_t& value) { return static_cast<int64_t>(value); }
Json WriteValue(const int64_t& value) { return value; }
Json WriteValue(const float& value) { return value; }
Json WriteValue(const double& value) { return value; }
Json WriteValue(const std::string& value) { return value; }
Json WriteValue(const Vector2& value) { return WriteNumbers(value.x, value.y); }
Json WriteValue(const Vector3& value) { return WriteNumbers(value.x, value.y, value.z); }
Json WriteValue(const Vector4& value) { return WriteNumbers(value.x, value.y, value.z, value.w); }
Json WriteValue(const Vector2Int& value) { return WriteNumbers(value.x, value.y); }
Json WriteValue(const Vector3Int& value) { return WriteNumbers(value.x, value.y, value.z); }
Json WriteValue(const Quaternion& value) { return WriteNumbers(value.x, value.y, value.z, value.w); }
Json WriteValue(const Color& value) { return WriteNumbers(value.r, value.g, value.b, value.a); }
Json WriteValue(const Color32& value) { return WriteValue(Color(value)); }
Json WriteValue(const Rect& value) { return WriteNumbers(value.x, value.y, value.width, value.height); }
Json WriteValue(const LayerMask& value) {
  if (value == LayerMask::All()) return "all";
  Json names = Json::MakeArray();
  for (int layer = 0; layer < 32; ++layer)
    if (value.Contains(layer)) names.Add(std::string(LayerName(layer)));
  return names;
}

Json WriteValue(const Curve& value) {
  Json keys = Json::MakeArray();
  for (const CurveKey& key : value.Keys()) {
    // NaN on both sides marks a key without slopes of its own, which is written as [time, value];
    // otherwise both slopes are written, even when they are equal.
    bool straight = std::isnan(key.inSlope) && std::isnan(key.outSlope);
    keys.Add(straight ? WriteNumbers(key.time, key.value)
                      : WriteNumbers(key.time, key.value, key.inSlope, key.outSlope));
  }
  return keys;
}
Json WriteValue(const Gradient& value) {
  Json colors = Json::MakeArray(), alphas = Json::MakeArray();
  for (const auto& key : value.colorKeys) colors.Add(Json::MakeArray()).Items() = {key.time, WriteValue(key.color)};
  for (const auto& key : value.alphaKeys) alphas.Add(Json::MakeArray()).Items() = {key.time, key.alpha};
  Json gradient = Json::MakeObject();
  gradient.Set("colors", std::move(colors));
  gradient.Set("alphas", std::move(alphas));
  return gradient;
}

// Numbers the enumerators as C++ does: "None, Fire = 4, Ice" gives None 0, Fire 4 and Ice 5. The
// names are views into source, so that text must live as long as this object.
EnumNames::EnumNames(const char* name, const char* source) : name(name) {
  std::string_view rest = source;
  long long next = 0;
  auto trim = [](std::string_view text) {
    size_t from = text.find_first_not_of(" \t\n"), to = text.find_last_not_of(" \t\n");
    return from == std::string_view::npos ? std::string_view() : text.substr(from, to - from + 1);
  };
  while (!rest.empty()) {
    size_t comma = rest.find(',');
    std::string_view entry = trim(rest.substr(0, comma));
    rest = comma == std::string_view::npos ? std::string_view() : rest.substr(comma + 1);
    // A comma after the last enumerator can leave an empty entry, which gets no number.
    if (entry.empty()) continue;
    size_t equals = entry.find('=');
    if (equals != std::string_view::npos) {
      std::string_view number = trim(entry.substr(equals + 1));
      bool hex = number.starts_with("0x");
      // from_chars doesn't take a 0x prefix, so it is cut off and the base is given instead:
      // "0x10" becomes "10" in base 16, which is 16.
      if (hex) number.remove_prefix(2);
      std::from_chars(number.data(), number.data() + number.size(), next, hex ? 16 : 10);
      entry = trim(entry.substr(0, equals));
    }
    values.emplace_back(entry, next++);
  }
}

// Content may leave out an underscore at the end of an enumerator: default_ is found by "default_"
// and by "default". The result points into values and is null when nothing matches.
const std::pair<std::string_view, long long>* EnumNames::Find(std::string_view wanted) const {
  for (const auto& value : values)
    if (value.first == wanted ||
        (value.first.ends_with('_') && value.first.substr(0, value.first.size() - 1) == wanted))
      return &value;
  return nullptr;
}
// Where two enumerators share a number, the first one declared gives the name. An empty result
// means that no enumerator has the number, and WriteEnum then writes the number itself.
std::string_view EnumNames::NameOf(long long wanted) const {
  for (const auto& value : values)
    if (value.second == wanted)
      return value.first.ends_with('_') ? value.first.substr(0, value.first.size() - 1) : value.first;
  return {};
}

void ReadEnum(long long& value, const Json& node, const EnumNames& names) {
  // A whole number is taken without a look at the names, so that the unnamed values that WriteEnum
  // writes as numbers can be read back.
  if (node.kind() == Json::Kind::Int) {
    value = node.AsInt();
    return;
  }
  const auto* found = node.IsText() ? names.Find(node.AsText()) : nullptr;
  if (!found) {
    std::string choice;
    for (const auto& each : names.values) choice.append(choice.empty() ? "" : ", ").append(names.NameOf(each.second));
    ThrowContentError(node, "expected one of " + choice);
  }
  value = found->second;
}
Json WriteEnum(long long value, const EnumNames& names) {
  std::string_view name = names.NameOf(value);
  return name.empty() ? Json(static_cast<int64_t>(value)) : Json(name);
}

// Copies between equal types and turns int into float; for any other pair it returns false and
// leaves the target untouched. Types are compared by address, which works because TypeOf<T>()
// keeps one object for each T.
bool Type::Convert(void* to, const Type& type, const void* from) const {
  // Copy() needs a context; this one answers a reference with itself, so the result names the same
  // objects as the source.
  struct Nowhere : CopyContext {
    Ref<Object> CopyOf(const Ref<Object>& original) override { return original; }
  } context;
  if (&type == this) {
    Copy(to, from, context);
    return true;
  }
  if (this == &TypeOf<float>() && &type == &TypeOf<int>()) {
    *static_cast<float*>(to) = static_cast<float>(*static_cast<const int*>(from));
    return true;
  }
  return false;
}

// An empty reference fits every reference type. One with a target fits only if that object is
// accepted, so a reference to a base class converts to a derived one when the object itself is of
// that class.
bool ReferenceType::Convert(void* to, const Type& type, const void* from) const {
  Ref<Object> storage;
  if (!type.AsReference(from, storage)) return false;
  if (storage && !Accepts(*storage)) return false;
  Set(to, storage);
  return true;
}
void ReferenceType::Read(void* value, const Json& node, ContentContext& context) const {
  if (node.IsNull() || (node.IsText() && node.AsText().empty())) {
    Set(value, {});
    return;
  }
  Ref<Object> target = context.Resolve(node, *this);
  if (!target) ThrowContentError(node, "this leads nowhere: " + node.Write());
  if (!Accepts(*target)) ThrowContentError(node, node.Write() + " is a " + target->GetClass().name + ", not a " + name);
  Set(value, target);
}
Json ReferenceType::Write(const void* value, ContentContext& context) const {
  Ref<Object> target = Get(value);
  return target ? context.NameOf(target) : Json();
}
void ReferenceType::Copy(void* to, const void* from, CopyContext& context) const {
  Ref<Object> target = Get(from);
  Set(to, target ? context.CopyOf(target) : target);
}

void RecordType::Read(void* value, const Json& node, ContentContext& context) const {
  if (node.IsNull()) {
    Set(value, nullptr);
    return;
  }
  if (!node.IsObject()) ThrowContentError(node, "expected an object with the fields of a " + name);
  // The declared class is the default; "class" may replace it with the same class or one derived
  // from it.
  const Class* kind = ReferencedClass();
  if (const Json* written = node.Find("class")) {
    kind = written->IsText() ? Class::Find(written->AsText()) : nullptr;
    if (!kind || !kind->IsA(*ReferencedClass())) ThrowContentError(*written, written->Write() + " is no " + name);
  }
  if (kind->IsAbstract()) ThrowContentError(node, kind->name + " is abstract: say which \"class\"");
  // The local Shared holds the new record, so the record is deleted if a read below throws. Set()
  // gives the field a hold of its own before this one is released.
  Shared<Record> record(static_cast<Record*>(kind->create()));
  ContentReport::NoteOrigin(*record, node.line());
  ReadFields(record.Get(), kind->Fields(), kind->name, node, context, "class");
  Set(value, record.Get());
}
Json RecordType::Write(const void* value, ContentContext& context) const {
  const Record* record = Get(value);
  if (!record) return {};
  Json object = Json::MakeObject();
  // Written only when the record's class isn't the declared one, since Read() falls back on the
  // declared one.
  if (&record->GetClass() != ReferencedClass()) object.Set("class", record->GetClass().name);
  // Goes by the record's actual class, so that the fields of a derived record are written too.
  Json fields = WriteFields(record, record->GetClass().Fields(), context);
  for (Json::Member& member : fields.Members()) object.Set(member.first, std::move(member.second));
  return object;
}
// The copy is a new record of the same actual class, not another hold on the original. Two fields
// that share one record end up with a record each.
void RecordType::Copy(void* to, const void* from, CopyContext& context) const {
  const Record* record = Get(from);
  if (!record) {
    Set(to, nullptr);
    return;
  }
  Shared<Record> copy(static_cast<Record*>(record->GetClass().create()));
  CopyFields(copy.Get(), record, record->GetClass().Fields(), context);
  Set(to, copy.Get());
}

void StructType::Read(void* value, const Json& node, ContentContext& context) const {
  // A record that begins with a number may be written as that number alone.
  if (node.IsNumber()) return Fields()[0].type->Read(Fields()[0].In(value), node, context);
  ReadFields(value, Fields(), name, node, context);
}
Json StructType::Write(const void* value, ContentContext& context) const {
  return WriteFields(value, Fields(), context);
}
// Goes field by field so that references inside can reach the context; members that ENGINE_STRUCT
// doesn't name aren't copied.
void StructType::Copy(void* to, const void* from, CopyContext& context) const {
  CopyFields(to, from, Fields(), context);
}

// The deleter destroys the value and then frees the memory with the alignment that operator new
// was given, as C++ requires. It keeps a reference to type, so the type must outlive the value.
std::shared_ptr<void> NewValue(const Type& type) {
  void* memory = ::operator new(type.size, std::align_val_t(type.alignment));
  type.Construct(memory);
  return {memory, [&type](void* value) {
            type.Destroy(value);
            ::operator delete(value, std::align_val_t(type.alignment));
          }};
}

static void ReadField(void* object, const std::vector<Field>& fields, const std::string& owner,
                      const Json::Member& member, ContentContext& context) {
  const Field* field = nullptr;
  // Searches from the back, so where a derived struct names a field that its base has too, the
  // derived one is found: ENGINE_STRUCT_OF lists the base's fields first.
  for (size_t i = fields.size(); i-- > 0 && !field;)
    if (fields[i].name == member.first) field = &fields[i];
  if (!field) {
    if (context.IgnoresUnknownNames()) return;
    ThrowContentError(member.second, owner + " has no field \"" + member.first + "\"");
  }
  try {
    field->type->Read(field->In(object), member.second, context);
  } catch (const JsonError& error) {
    // Each level puts its owner and field in front, so a fault that passes up through nested
    // fields shows its path. The inner line is kept, as it lies closest to the fault; the member's
    // own line serves when there is none.
    throw ContentError(owner + "." + member.first + ": " + error.what(),
                       error.line ? error.line : member.second.line());
  }
}

// Fields that content doesn't mention keep the values they have. Each member is read in a
// GoOnAfterFault() call of its own.
void ReadFields(void* object, const std::vector<Field>& fields, const std::string& owner, const Json& node,
                ContentContext& context, std::string_view skip) {
  if (!node.IsObject()) ThrowContentError(node, "expected an object with the fields of a " + owner);
  // An empty skip means that nothing is skipped; without this test a member named "" would be
  // passed over instead of being looked up.
  for (const Json::Member& member : node.Members())
    if (skip.empty() || member.first != skip)
      ContentReport::GoOnAfterFault([&] { ReadField(object, fields, owner, member, context); });
}
Json WriteFields(const void* object, const std::vector<Field>& fields, ContentContext& context) {
  Json node = Json::MakeObject();
  for (const Field& field : fields) node.Set(field.name, field.type->Write(field.In(object), context));
  return node;
}
void CopyFields(void* to, const void* from, const std::vector<Field>& fields, CopyContext& context) {
  for (const Field& field : fields) field.type->Copy(field.In(to), field.In(from), context);
}

}  // namespace engine
