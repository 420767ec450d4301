#pragma once
#include <string>
#include <string_view>

#include "engine/object/Types.h"

namespace engine {

/// A record as JSON with all of its described fields, private ones too; assets are named by their paths.
/// T is a described class or anything that a field can hold.
class EngineForm {
 public:
  template <class T>
  static Json ToJson(const T& value) {
    if constexpr (std::is_base_of_v<Object, T>)
      return ObjectToJson(value);
    else
      return ValueToJson(&value, TypeOf<T>());
  }
  template <class T>
  static std::string Write(const T& value) {
    return ToJson(value).Write();
  }

  /// Absent fields keep their values, unknown ones are passed over. The text may come from anywhere: when it is
  /// malformed, of another shape or names an unknown asset, nothing changes and the answer is false.
  template <class T>
  static bool Overwrite(T& value, std::string_view text) {
    if constexpr (std::is_base_of_v<Object, T>)
      return OverwriteObject(value, text);
    else
      return OverwriteValue(&value, TypeOf<T>(), text);
  }

 private:
  static Json ObjectToJson(const Object& object);
  static Json ValueToJson(const void* value, const Type& type);
  static bool OverwriteObject(Object& object, std::string_view text);
  static bool OverwriteValue(void* value, const Type& type, std::string_view text);
};

}  // namespace engine
