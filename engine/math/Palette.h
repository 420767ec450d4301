#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/math/Color.h"

namespace engine {

/// The colours that content knows by name, from "palette.json". Like the content, all games of a process share them.
class Palette {
 public:
  static void Add(std::string name, const Color& color);
  /// "fire", or "fire/0.5" with an opacity.
  static std::optional<Color> Find(std::string_view text);
  /// An SVG text with numbers in place of the names in its fills and strokes. `unknown` gets the last name not found.
  static std::string ResolveInDrawing(std::string_view svg, std::string* unknown = nullptr);
};

}  // namespace engine
