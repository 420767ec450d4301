#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct DrawingFault {
  int line;
  std::string text;
};

/// What is malformed in the text of an SVG file, or would silently not be drawn.
std::vector<DrawingFault> FindDrawingFaults(std::string_view svg);

}  // namespace engine
