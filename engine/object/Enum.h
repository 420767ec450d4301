#pragma once
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

/// The names of an enumeration, read from its own source text.
struct EnumNames {
  EnumNames(const char* name, const char* source);
  std::string_view name;
  std::vector<std::pair<std::string_view, long long>> values;

  const std::pair<std::string_view, long long>* Find(std::string_view name) const;
  /// Empty for a number that has no name.
  std::string_view NameOf(long long value) const;
};

/// The name of an enumeration's value, empty when it has none.
template <class E>
std::string_view NameOf(E value) {
  return EngineEnumNames(E()).NameOf(static_cast<long long>(value));
}

}  // namespace engine

// An enumeration that content names: ENGINE_ENUM(GameDirection, Up, Right = 5, Down);
// Values are plain whole numbers. Inside a class use ENGINE_INNER_ENUM.
#define ENGINE_ENUM(Name, ...)                                   \
  enum class Name : int { __VA_ARGS__ };                         \
  inline const ::engine::EnumNames& EngineEnumNames(Name) {      \
    static const ::engine::EnumNames names(#Name, #__VA_ARGS__); \
    return names;                                                \
  }                                                              \
  static_assert(true)
#define ENGINE_INNER_ENUM(Name, ...)                               \
  enum class Name : int { __VA_ARGS__ };                           \
  friend inline const ::engine::EnumNames& EngineEnumNames(Name) { \
    static const ::engine::EnumNames names(#Name, #__VA_ARGS__);   \
    return names;                                                  \
  }                                                                \
  static_assert(true)
