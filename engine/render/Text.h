#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/Picture.h"

namespace engine {

enum class TextAlignment { Left, Center, Right };
enum class TextAnchor { Top, Middle, Bottom };

/// Faces in the order in which a letter is looked for. Readable ones come with the engine.
struct TextFont {
  std::vector<int> regular, bold;

  /// Latin letters, then Japanese or Chinese forms of the characters that both share.
  static const TextFont& Default(bool hasChineseForms = false);
  /// `files`: below the font folders of the system or a full path; missing ones are left out.
  static TextFont Of(const std::vector<std::string>& files, const std::vector<std::string>& boldFiles = {});
};

struct TextStyle {
  const TextFont* font = nullptr;  // none: the default one
  float size = 24;
  float smallestSize = 0;  // above 0: shrinks down to it until the text fits `box`
  bool isBold = false;
  Color color = Color::White();
  TextAlignment alignment = TextAlignment::Left;
  TextAnchor anchor = TextAnchor::Top;
  float lineSpacing = 1;
  Vector2 box;  // a width of 0 wraps nothing
  bool wraps = true;
  /// A picture by its name, or by its index when the name is empty; may answer none.
  std::function<const Drawing*(std::string_view name, int index)> findSprite;
};

/// Positions run from the upper left corner of the box: right and up, so mostly below 0.
struct TextGlyph {
  uint32_t code = 0;
  int face = 0;
  float fontSize = 0;
  Vector2 position;  // on the base line; of a picture the lower left corner
  Color color;
  const Drawing* drawing = nullptr;
  Vector2 size;  // of the picture
};

struct TextBox {
  Rect area;
  Color color;
};

struct TextLayout {
  std::vector<TextGlyph> glyphs;
  std::vector<TextBox> boxes;  // marks and strokes
  Rect bounds;                 // around all lines
  float fontSize = 0;          // after shrinking
  int lines = 0;
  Vector2 preferred;  // width without wrapping, height with it
};

/// Reads the tags sprite, color, size, b, s, br and mark. Needs no window.
TextLayout LayOutText(std::string_view text, const TextStyle& style);
/// Without tags, as a reader would say it.
std::string PlainText(std::string_view text);

/// One letter in white, for the painter.
struct GlyphPicture {
  Picture picture;
  Vector2 corner;  // of the picture's upper left, from the start of the base line, in pixels
};
GlyphPicture PaintGlyph(int face, uint32_t code, int pixels, int outline);

}  // namespace engine
