/*
 * Holds colours in two forms, Color with float parts for calculation and Color32 with one byte for
 * each part. Arithmetic on Color clamps nothing, so results may leave 0..1, while Color32 clamps
 * and rounds what it takes in. Both conversions are implicit, so either form can be passed where
 * the other is expected, and going through Color32 loses precision and brightness above 1.
 */
#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/math/Vector.h"

namespace engine {

/// Parts may exceed 1: bright blinks do.
struct Color {
  // Default construction gives transparent black, while three given parts make an opaque colour.
  float r = 0, g = 0, b = 0, a = 0;

  constexpr Color() = default;
  constexpr Color(float r, float g, float b, float a = 1) : r(r), g(g), b(b), a(a) {}

  static constexpr Color White() { return {1, 1, 1}; }
  static constexpr Color Black() { return {0, 0, 0}; }
  static constexpr Color Clear() { return {0, 0, 0, 0}; }
  static constexpr Color Red() { return {1, 0, 0}; }
  static constexpr Color Green() { return {0, 1, 0}; }
  static constexpr Color Blue() { return {0, 0, 1}; }
  static constexpr Color Yellow() { return {1, 0.92156863f, 0.015686275f}; }
  static constexpr Color Cyan() { return {0, 1, 1}; }
  static constexpr Color Magenta() { return {1, 0, 1}; }
  static constexpr Color Gray() { return {0.5f, 0.5f, 0.5f}; }

  constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }

  constexpr Color operator+(const Color& o) const { return {r + o.r, g + o.g, b + o.b, a + o.a}; }
  constexpr Color operator-(const Color& o) const { return {r - o.r, g - o.g, b - o.b, a - o.a}; }
  constexpr Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
  // Alpha is scaled too: half of White() is also half transparent. WithAlpha puts back an opacity
  // that should stay.
  constexpr Color operator*(float f) const { return {r * f, g * f, b * f, a * f}; }
  constexpr Color operator/(float f) const { return {r / f, g / f, b / f, a / f}; }
  // Rests on Vector4's equality, whereas Color32 compares its bytes exactly.
  constexpr bool operator==(const Color& o) const { return Vector4(r, g, b, a) == Vector4(o.r, o.g, o.b, o.a); }
};

// A share outside 0..1 runs past the ends: from 0 to 1 with a share of 1.5 gives 1.5.
constexpr Color LerpUnclamped(const Color& from, const Color& to, float share) { return from + (to - from) * share; }
constexpr Color Lerp(const Color& from, const Color& to, float share) {
  return LerpUnclamped(from, to, Clamp01(share));
}

struct Color32 {
  uint8_t r = 0, g = 0, b = 0, a = 0;

  constexpr Color32() = default;
  constexpr Color32(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255) : r(r), g(g), b(b), a(a) {}
  Color32(const Color& c) : r(Byte(c.r)), g(Byte(c.g)), b(Byte(c.b)), a(Byte(c.a)) {}
  // A byte survives the way to float and back: 51 becomes 0.2, and Byte turns that into 51 again.
  constexpr operator Color() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }
  constexpr bool operator==(const Color32&) const = default;

 private:
  // Clamping comes before the cast, as 1.5 * 255 wouldn't fit into a byte.
  static uint8_t Byte(float part) { return static_cast<uint8_t>(RoundToInt(Clamp01(part) * 255)); }
};

/// "#RRGGBB", "#RRGGBBAA", "#RGB" or "#RGBA"; the sign may be missing.
std::optional<Color> ParseColor(std::string_view text);
/// "RRGGBBAA", or "RRGGBB" without alpha.
std::string ColorToHex(const Color& color, bool withAlpha = true);

}  // namespace engine
