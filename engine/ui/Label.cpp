#include "engine/ui/Label.h"

#include "engine/object/Describe.h"
#include "engine/render/Painter.h"
#include "engine/render/Sprite.h"

namespace engine {

DESCRIBE(Font) { FIELDS(files, boldFiles, hasChineseForms); }
DESCRIBE(Label) {
  DescribeText(description);
  OVERLOAD(SetText, void(std::string));
  OVERLOAD(SetNumber, void(int));
}
DESCRIBE(WorldLabel) {
  DescribeText(description);
  FIELDS(color, size);
  OPERATIONS(SetColor);
  OVERLOAD(SetText, void(std::string));
}

void TextBody::DescribeText(Description& description) {
  FIELDS(text, font, glyphs, fontSize, smallestSize, alignment, lineSpacing, isBold, wraps);
}

const TextFont& Font::GetTextFont() {
  if (!_font) {
    _font =
        std::make_unique<TextFont>(TextFont::Of({files.begin(), files.end()}, {boldFiles.begin(), boldFiles.end()}));
    const TextFont& rest = TextFont::Default(hasChineseForms);
    _font->regular.insert(_font->regular.end(), rest.regular.begin(), rest.regular.end());
    _font->bold.insert(_font->bold.end(), rest.bold.begin(), rest.bold.end());
  }
  return *_font;
}

void TextBody::SetText(std::string value) { text = std::move(value); }
void TextBody::SetFont(const Ref<Font>& value) { font = value; }
void TextBody::SetGlyphs(const Ref<GlyphSheet>& value) { glyphs = value; }
void TextBody::SetFontSize(float value) { fontSize = value; }
void TextBody::SetAlignment(LabelAlignment value) { alignment = value; }
void TextBody::SetLineSpacing(float value) { lineSpacing = value; }

TextStyle TextBody::Style() const {
  TextStyle style;
  style.font = font ? &font->GetTextFont() : nullptr;
  style.size = fontSize;
  style.smallestSize = smallestSize;
  style.isBold = isBold;
  style.color = TextColor().WithAlpha(1);
  const int place = static_cast<int>(alignment);
  style.alignment = static_cast<TextAlignment>(place % 3);
  style.anchor = static_cast<TextAnchor>(place / 3);
  style.lineSpacing = lineSpacing;
  style.box = BoxSize();
  style.wraps = wraps;
  return style;
}

const TextLayout& TextBody::Layout() const {
  TextStyle style = Style();
  const auto same = [](const TextStyle& a, const TextStyle& b) {
    return a.font == b.font && a.size == b.size && a.smallestSize == b.smallestSize && a.isBold == b.isBold &&
           a.color == b.color && a.alignment == b.alignment && a.anchor == b.anchor && a.lineSpacing == b.lineSpacing &&
           a.box == b.box && a.wraps == b.wraps;
  };
  if (_isOld || _laidOut != text || _usedGlyphs != glyphs || !same(style, _style)) {
    _isOld = false;
    _laidOut = text;
    _usedGlyphs = glyphs;
    _layout = LayOut(style);
    _style = std::move(style);
  }
  return _layout;
}

TextLayout TextBody::LayOut(TextStyle style) const {
  if (glyphs)
    style.findSprite = [sheet = glyphs](std::string_view name, int index) { return sheet->Find(name, index); };
  return LayOutText(text, style);
}

namespace {

/// Containers ask for the sizes of their texts several times in each frame, and mostly for the same.
struct Measured {
  std::string text;
  std::tuple<size_t, size_t, float, float, float, bool, bool> style;
  Vector2 size;
};
GameLocal<std::vector<Measured>> latestMeasured(std::vector<Measured>(512));

}  // namespace

Vector2 TextBody::Preferred(float width) const {
  TextStyle style = Style();
  style.smallestSize = 0;
  style.box = {std::max(0.0f, width), 0};
  style.wraps = style.wraps && width > 0;

  const std::tuple key(font.Identity(), glyphs.Identity(), fontSize, lineSpacing, style.box.x, isBold, style.wraps);
  const size_t hash = std::hash<std::string>()(text) ^ std::hash<float>()(style.box.x + fontSize);
  Measured& measured = (*latestMeasured)[hash % latestMeasured->size()];
  if (measured.text != text || measured.style != key) measured = {text, key, LayOut(style).preferred};
  return measured.size;
}
float TextBody::PreferredHeight() const { return Preferred(BoxSize().x).y * UnitsPerPoint(); }

Rect TextBody::TextBounds() const {
  const Rect& bounds = Layout().bounds;
  const Vector2 box = BoxSize(), pivot = BoxPivot();
  const float scale = UnitsPerPoint();
  return {(bounds.x - pivot.x * box.x) * scale, (bounds.y + (1 - pivot.y) * box.y) * scale, bounds.width * scale,
          bounds.height * scale};
}

void TextBody::PaintText(Painter& painter, const Tint& tint) const {
  const Vector2 box = BoxSize(), pivot = BoxPivot();
  painter.DrawText(Layout(), {-pivot.x * box.x, (1 - pivot.y) * box.y}, tint);
}

Label::Label() { receivesPointer = false; }
Vector2 Label::BoxSize() const { return GetRectangle().Size(); }
Vector2 Label::BoxPivot() const { return GetRectangle().Pivot(); }
Vector2 Label::PreferredSize(float width) const { return Preferred(width); }

void Label::Paint(Painter& painter) {
  if (GetText().empty() || color.a <= 0) return;
  // The text's own colour is in the letters already, where tags can change it.
  Tint tint = GetTint(Color::White().WithAlpha(color.a));
  PaintText(painter, tint);
}

Vector2 WorldLabel::BoxSize() const { return size / UnitsPerPoint(); }
Bounds WorldLabel::GetBounds() const {
  const Rect rect = TextBounds();
  const Vector3 low = GetObject().TransformPoint(rect.Min());
  Bounds bounds(low, {});
  bounds.Encapsulate(GetObject().TransformPoint(rect.Max()));
  return bounds;
}
void WorldLabel::Paint(Painter& painter, const View&) {
  if (GetText().empty() || color.a <= 0) return;
  painter.Transform(GetObject().LocalToWorld() * Matrix4::Scale(Vector3::One() * UnitsPerPoint()));
  PaintText(painter, GetTint(Color::White().WithAlpha(color.a)));
}

}  // namespace engine
