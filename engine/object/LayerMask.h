#pragma once
#include <cstdint>
#include <initializer_list>
#include <string_view>

namespace engine {

/// A set of the 32 layers that objects lie on.
struct LayerMask {
  uint32_t bits = 0;

  static constexpr LayerMask All() { return {~0u}; }
  static constexpr LayerMask None() { return {0}; }
  static LayerMask Of(std::initializer_list<std::string_view> names);
  static constexpr LayerMask Of(int layer) { return {1u << layer}; }

  constexpr bool Contains(int layer) const { return (bits >> layer & 1) != 0; }
  constexpr LayerMask operator~() const { return {~bits}; }
  constexpr LayerMask operator|(LayerMask other) const { return {bits | other.bits}; }
  constexpr LayerMask operator&(LayerMask other) const { return {bits & other.bits}; }
  constexpr bool operator==(const LayerMask&) const = default;
};

/// The number of a layer; an unknown name gives -1, matches nothing and logs an error.
int LayerByName(std::string_view name);
std::string_view LayerName(int layer);

}  // namespace engine
