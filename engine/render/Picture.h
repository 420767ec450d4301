#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Rect.h"

namespace engine {

/// Pixels in memory: red, green, blue and alpha bytes, rows from the top. Colours are not multiplied by alpha.
struct Picture {
  int width = 0, height = 0;
  std::vector<uint8_t> bytes;

  Picture() = default;
  Picture(int width, int height) : width(width), height(height), bytes(size_t(width) * height * 4) {}
  bool IsEmpty() const { return bytes.empty(); }
  /// Clear outside the picture.
  Color32 At(int x, int y) const;
};

/// Takes the place of pure red, green and blue in a drawing; mixtures and shades follow, greys stay.
struct Recolor {
  Color32 red{255, 0, 0}, green{0, 255, 0}, blue{0, 0, 255};
  bool operator==(const Recolor&) const = default;
  bool ChangesNothing() const { return *this == Recolor(); }
  void Apply(Picture& picture) const;
};

/// A drawing on disk from which pictures of any size are made. What a sprite shows.
///
/// An SVG file may say more in its first tag: `data-border="left bottom right top"` (what a stretched panel keeps as it
/// is, in the drawing's units), `data-pivot="0.5 0"` (shares of the size, from the lower left) and
/// `data-units="100"` (how many of the drawing's units make one unit of the world).
struct Drawing {
  std::string file;
  Vector2 size;  // in the drawing's own units
  Vector4 border;
  Vector2 pivot{0.5f, 0.5f};
  float unitsPerWorldUnit = 100;
  uint64_t id = 0;  // of this running program, never used twice

  /// Without border, pivot and units when the file says nothing about them. Empty size when there is no such drawing.
  static Drawing Open(const std::string& file);
  bool IsEmpty() const { return size.x <= 0; }
  /// Fits the drawing into this many pixels.
  Picture Paint(int width, int height) const;
};

bool SavePng(const Picture& picture, const std::string& file);
Picture ReadPicture(const std::string& file);

}  // namespace engine
