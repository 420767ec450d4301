#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/math/Color.h"

namespace engine {

/// The colours that content knows by name, from its "palette.json".
class Palette {
 public:
  static void Add(const std::string& contentFolder, std::string name, const Color& color);
  /// A content's colours hold while a game with it runs. Of several contents the last one counts, and without a game
  /// those of no folder.
  static void Begin(const std::string& contentFolder);
  static void End(const std::string& contentFolder);

  /// "fire", or "fire/0.5" with an opacity.
  static std::optional<Color> Find(std::string_view text);
  /// An SVG text with numbers in place of the names in its fills and strokes. `unknown` gets the last name not found.
  static std::string ResolveInDrawing(std::string_view svg, std::string* unknown = nullptr);
};

}  // namespace engine
