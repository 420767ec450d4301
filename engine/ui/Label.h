#pragma once
#include <memory>
#include <string>

#include "engine/render/Renderer.h"
#include "engine/render/Text.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"

namespace engine {

class GlyphSheet;

ENGINE_ENUM(LabelAlignment, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight);

/// The faces of a text, below the system's font folders; the readable ones that come with the engine follow.
class Font : public DataAsset {
  ENGINE_CLASS(Font, DataAsset)

 public:
  List<std::string> files, boldFiles;
  bool hasChineseForms = false;

  const TextFont& GetTextFont();

 private:
  std::unique_ptr<TextFont> _font;
};

/// What labels on screens and in the world have in common. Tags: see LayOutText.
class TextBody {
 public:
  virtual ~TextBody() = default;

  const std::string& GetText() const { return text; }
  void SetText(std::string value);
  void SetNumber(int value) { SetText(std::to_string(value)); }
  void SetFont(const Ref<Font>& value);
  Ref<GlyphSheet> GetGlyphs() const { return glyphs; }
  void SetGlyphs(const Ref<GlyphSheet>& value);
  float FontSize() const { return fontSize; }
  void SetFontSize(float value);
  LabelAlignment Alignment() const { return alignment; }
  void SetAlignment(LabelAlignment value);
  float LineSpacing() const { return lineSpacing; }
  void SetLineSpacing(float value);

  /// Of the whole text at the present width, at the full font size.
  float PreferredHeight() const;
  /// Around the letters, about the pivot. Always that of the present text.
  Rect TextBounds() const;
  /// What the next frame would do.
  void RebuildNow() { Layout(); }

  // Fields of content.
  bool isBold = false;
  bool wraps = true;
  float smallestSize = 0;  // above 0 the text shrinks down to it until it fits

 protected:
  void DescribeText(Description& description);
  const TextLayout& Layout() const;
  TextStyle Style() const;
  Vector2 Preferred(float width) const;
  void PaintText(Painter& painter, const Tint& tint) const;
  virtual Vector2 BoxSize() const = 0;
  virtual Vector2 BoxPivot() const = 0;
  virtual Color TextColor() const = 0;
  virtual float UnitsPerPoint() const { return 1; }

  std::string text;
  Ref<Font> font;
  Ref<GlyphSheet> glyphs;
  float fontSize = 32;
  LabelAlignment alignment = LabelAlignment::Center;
  float lineSpacing = 1;

 private:
  TextLayout LayOut(TextStyle style) const;

  mutable TextLayout _layout;
  mutable TextStyle _style;  // that _layout was made with
  mutable std::string _laidOut;
  mutable Ref<GlyphSheet> _usedGlyphs;
  mutable bool _isOld = true;
};

/// Text on a screen, inside its rectangle.
class Label : public Graphic, public TextBody, public ILayoutSized {
  ENGINE_CLASS(Label, Graphic)

 public:
  Label();
  void Paint(Painter& painter) override;
  Vector2 PreferredSize(float width) const override;

 protected:
  Vector2 BoxSize() const override;
  Vector2 BoxPivot() const override;
  Color TextColor() const override { return color; }
};

/// Text in the world, centred on its object. One unit of the font's size is a hundredth of a unit there.
class WorldLabel : public Renderer, public TextBody, public IColored {
  ENGINE_CLASS(WorldLabel, Renderer)

 public:
  Vector2 size{0, 0};  // of the box in the world; a width of 0 wraps nothing

  Color GetColor() const override { return color; }
  void SetColor(const Color& value) override { color = value; }
  Bounds GetBounds() const override;
  void Paint(Painter& painter, const View& view) override;

 protected:
  Vector2 BoxSize() const override;
  Vector2 BoxPivot() const override { return {0.5f, 0.5f}; }
  Color TextColor() const override { return color; }
  float UnitsPerPoint() const override { return 0.01f; }

 private:
  Color color = Color::White();
};

}  // namespace engine
