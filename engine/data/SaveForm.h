#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/object/Macros.h"
#include "engine/object/Types.h"

namespace engine {

/// JSON as saved games have it: members in their order under their exact names, enumerations as numbers. Reading passes
/// over unknown members and leaves absent ones at their defaults, so one version reads what another wrote.
///
/// Knows plain values, optionals, lists, maps by text, value records (ENGINE_STRUCT) and shared records. These say what
/// is saved of them, virtually where derived classes add to it:
///   void Chest::ListSaved(SaveForm& form) {
///     SAVED(name, timesOpened);
///     form("Kind", _kind);
///     form.Computed("IsEmpty", [&] { return IsEmpty(); });
///   }
class SaveForm {
 public:
  template <class T>
  static std::string Write(const T& value) {
    return ToJson(value).Write();
  }
  /// Nothing for malformed text, null or another shape.
  template <class T>
  static std::optional<T> Read(std::string_view text) {
    try {
      const Json node = Json::Parse(text);
      if (node.IsNull()) return std::nullopt;
      T value{};
      FromJson(value, node);
      return value;
    } catch (const JsonError&) {
      return std::nullopt;
    }
  }

  /// A member that is written and read.
  template <class T>
  void operator()(const char* name, T& member) {
    if (_written)
      _written->Set(name, ToJson(member));
    else if (const Json* node = _read->Find(name))
      FromJson(member, *node);
  }
  /// A member that is written, but never read back.
  template <class Getter>
  void Computed(const char* name, Getter getter) {
    if (_written) _written->Set(name, ToJson(getter()));
  }

 private:
  SaveForm(Json* written, const Json* read) : _written(written), _read(read) {}

  template <class T>
  void Visit(T& record) {
    if constexpr (VisitedStruct<T>)
      record.VisitFields(*this);
    else
      record.ListSaved(*this);
  }

  static Json ToJson(const Json& value) { return value; }
  template <class T>
  static Json ToJson(const T& value) {
    if constexpr (std::is_enum_v<T>) {
      return static_cast<int>(value);
    } else if constexpr (PlainValue<T>) {
      return WriteValue(value);
    } else {
      Json object = Json::MakeObject();
      SaveForm(&object, nullptr).Visit(const_cast<T&>(value));  // one listing serves both ways; this one only reads
      return object;
    }
  }
  template <class T>
  static Json ToJson(const std::optional<T>& value) {
    return value ? ToJson(*value) : Json();
  }
  template <class T>
  static Json ToJson(const Shared<T>& value) {
    return value ? ToJson(*value) : Json();
  }
  template <class T>
  static Json ToJson(const List<T>& list) {
    Json array = Json::MakeArray();
    for (const T& item : list) array.Add(ToJson(item));
    return array;
  }
  template <class T>
  static Json ToJson(const Map<std::string, T>& map) {
    Json object = Json::MakeObject();
    for (const auto& [key, value] : map) object.Set(key, ToJson(value));
    return object;
  }

  template <class T>
  static void FromJson(T& value, const Json& node) {
    if constexpr (std::is_enum_v<T>) {
      int number = 0;
      ReadValue(number, node);
      value = static_cast<T>(number);
    } else if constexpr (PlainValue<T>) {
      ReadValue(value, node);
    } else {
      if (!node.IsObject()) node.Fail("expected an object");
      SaveForm(nullptr, &node).Visit(value);
    }
  }
  template <class T>
  static void FromJson(std::optional<T>& value, const Json& node) {
    value.reset();
    if (!node.IsNull()) FromJson(value.emplace(), node);
  }
  template <class T>
  static void FromJson(Shared<T>& value, const Json& node) {
    value = node.IsNull() ? nullptr : Make<T>();
    if (value) FromJson(*value, node);
  }
  template <class T>
  static void FromJson(List<T>& list, const Json& node) {
    list.Clear();
    if (node.IsNull()) return;
    for (const Json& item : node.Items()) FromJson(list.Add(T()), item);
  }
  template <class T>
  static void FromJson(Map<std::string, T>& map, const Json& node) {
    map.Clear();
    if (node.IsNull()) return;
    for (const auto& [key, item] : node.Members()) FromJson(map.GetOrAdd(key), item);
  }

  Json* _written;
  const Json* _read;
};

}  // namespace engine

#define SAVED(...) ENGINE_EACH(ENGINE_SAVED_, __VA_ARGS__)
#define ENGINE_SAVED_(member) form(#member, member);
