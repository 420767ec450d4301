#include "engine/render/Text.h"

#include <SDL2/SDL_ttf.h>
#include <fcntl.h>
#include <fts.h>
#include <hb.h>
#include <sys/mman.h>
#include <unistd.h>

#include <filesystem>
#include <limits>
#include <mutex>

#include "engine/data/Text.h"
#include "engine/math/Palette.h"
#include "engine/object/Scratch.h"

namespace engine {
namespace {

constexpr int kMeasureSize = 200;
constexpr const char* kFontFolders[] = {"content/fonts/", "/usr/share/fonts/truetype/", "/usr/share/fonts/opentype/"};

/// By file name: systems other than Debian sort their fonts into other folders, some of them links.
const std::unordered_map<std::string, std::string>& InstalledFonts() {
  static const auto fonts = [] {
    std::unordered_map<std::string, std::string> found;
    char top[] = "/usr/share/fonts";
    char* const folders[] = {top, nullptr};
    FTS* walk = fts_open(folders, FTS_LOGICAL | FTS_NOCHDIR, nullptr);
    while (const FTSENT* entry = fts_read(walk))
      if (entry->fts_info == FTS_F) found.try_emplace(entry->fts_name, entry->fts_path);
    fts_close(walk);
    return found;
  }();
  return fonts;
}

/// A font file of the machine. All games of this program share them.
struct Face {
  std::string file;
  int index = 0;
  TTF_Font *measuring = nullptr, *painting = nullptr;
  hb_font_t* shaping = nullptr;
  int paintingSize = 0;
  float ascent = 0, descent = 0;                 // shares of the size; the latter below 0
  std::unordered_map<uint32_t, float> advances;  // below 0: no such letter
  std::unordered_map<uint64_t, float> kernings;  // by pair of letters
};

std::vector<Face>& Faces() {
  static std::vector<Face> faces;
  return faces;
}

/// Held while a font is opened or a letter painted: measuring goes on meanwhile, with fonts of its own.
std::mutex& PaintingFonts() {
  static std::mutex mutex;
  return mutex;
}

/// Maps the file into memory for good: read as a file, each letter would take dozens of calls to the system.
TTF_Font* OpenFont(const std::string& path, int pixels, int index) {
  const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) return nullptr;
  const auto size = static_cast<size_t>(lseek(file, 0, SEEK_END));
  const void* bytes = mmap(nullptr, size, PROT_READ, MAP_PRIVATE, file, 0);
  close(file);
  return bytes == MAP_FAILED ? nullptr : TTF_OpenFontIndexRW(SDL_RWFromConstMem(bytes, int(size)), 1, pixels, index);
}

/// "file.ttc#2" names the third font of a collection. -1 when there is no such file.
int OpenFace(const std::string& name) {
  const size_t sign = name.find('#');
  const std::string file = name.substr(0, sign);
  const int index = sign == std::string::npos ? 0 : std::atoi(name.c_str() + sign + 1);
  std::string path = file;
  std::error_code error;  // a folder that can't be read holds no font
  for (const char* folder : kFontFolders)
    if (!std::filesystem::exists(path, error)) path = folder + file;
  if (!std::filesystem::exists(path, error))
    if (const auto found = InstalledFonts().find(file.substr(file.rfind('/') + 1)); found != InstalledFonts().end())
      path = found->second;
  const std::lock_guard lock(PaintingFonts());
  auto& faces = Faces();
  for (size_t i = 0; i < faces.size(); ++i)
    if (faces[i].file == path && faces[i].index == index) return int(i);
  if (!TTF_WasInit() && TTF_Init() != 0) return -1;
  Face face{path, index};
  face.measuring = OpenFont(path, kMeasureSize, index);
  if (!face.measuring) return -1;
  TTF_SetFontHinting(face.measuring, TTF_HINTING_NONE);
  face.shaping = hb_font_create(hb_face_create(hb_blob_create_from_file(path.c_str()), index));
  // Fonts differ in the room that they leave above and below; lines should stand equally far apart in all languages.
  const float ascent = float(TTF_FontAscent(face.measuring)), descent = float(TTF_FontDescent(face.measuring));
  const float room = 1.22f / std::max(1.0f, ascent - descent);
  face.ascent = ascent * room;
  face.descent = descent * room;
  faces.push_back(std::move(face));
  return int(faces.size()) - 1;
}

float Advance(int face, uint32_t code) {
  Face& f = Faces()[face];
  const auto found = f.advances.find(code);
  if (found != f.advances.end()) return found->second;
  int advance = 0;
  const bool isThere = TTF_GlyphIsProvided32(f.measuring, code) &&
                       TTF_GlyphMetrics32(f.measuring, code, nullptr, nullptr, nullptr, nullptr, &advance) == 0;
  return f.advances[code] = isThere ? float(advance) / kMeasureSize : -1;
}

struct Mark {
  Color color;
  float left = 0, right = 0, top = 0, bottom = 0;
};

/// One letter or picture with all that the tags around it say.
struct Item {
  uint32_t code = 0;
  int face = 0;
  float size = 0;
  float width = 0;
  Color color;
  const Drawing* drawing = nullptr;
  bool isStruck = false;
  int mark = -1;
};

struct State {
  float size;
  Color color;
  bool isBold, isStruck = false;
  int mark = -1;
};

std::optional<Color> ReadColor(std::string_view value) {
  static const std::pair<std::string_view, Color> names[] = {
      {"black", Color::Black()},   {"white", Color::White()},
      {"red", Color::Red()},       {"green", Color::Green()},
      {"blue", Color::Blue()},     {"yellow", Color::Yellow()},
      {"orange", {1, 0.5f, 0, 1}}, {"purple", {0.63f, 0.13f, 0.94f}},
      {"grey", Color::Gray()},     {"gray", Color::Gray()},
      {"cyan", Color::Cyan()}};
  for (const auto& [name, color] : names)
    if (name == value) return color;
  return value.starts_with('#') ? ParseColor(value) : Palette::Find(value);
}

/// Letters that each fill a square, such as Japanese ones.
bool IsWide(uint32_t code) {
  return (code >= 0x2E80 && code < 0xD7B0) || (code >= 0xF900 && code < 0xFAFF) || code >= 0xFF00;
}

/// How much nearer or further apart than their advance two letters stand, as a share of the size.
float Kerning(int face, uint32_t before, uint32_t code) {
  Face& f = Faces()[face];
  const auto [found, isNew] = f.kernings.try_emplace(uint64_t(before) << 32 | code);
  if (!isNew) return found->second;
  // Newer fonts keep it where only HarfBuzz finds it.
  const auto widthOf = [&](std::initializer_list<uint32_t> letters) {
    const std::unique_ptr<hb_buffer_t, decltype(&hb_buffer_destroy)> word(hb_buffer_create(), hb_buffer_destroy);
    hb_buffer_add_utf32(word.get(), letters.begin(), int(letters.size()), 0, -1);
    hb_buffer_guess_segment_properties(word.get());
    constexpr hb_feature_t kLettersStayApart{HB_TAG('l', 'i', 'g', 'a'), 0, 0, HB_FEATURE_GLOBAL_END};
    hb_shape(f.shaping, word.get(), &kLettersStayApart, 1);
    unsigned count;
    const hb_glyph_position_t* letter = hb_buffer_get_glyph_positions(word.get(), &count);
    int width = 0;
    for (unsigned i = 0; i < count; ++i) width += letter[i].x_advance;
    return width;
  };
  const int kerning = widthOf({before, code}) - widthOf({before}) - widthOf({code});
  return found->second = float(kerning) / float(hb_face_get_upem(hb_font_get_face(f.shaping)));
}

/// The value of "name=value" or "name="value"" within a tag.
std::optional<std::string_view> Attribute(std::string_view tag, std::string_view name) {
  size_t at = 0;
  while ((at = tag.find(name, at)) != std::string_view::npos) {
    const bool isWhole = at == 0 || tag[at - 1] == ' ';
    at += name.size();
    if (!isWhole || at >= tag.size() || tag[at] != '=') continue;
    ++at;
    if (at < tag.size() && tag[at] == '"') {
      const size_t end = tag.find('"', at + 1);
      return tag.substr(at + 1, end == std::string_view::npos ? end : end - at - 1);
    }
    return tag.substr(at, tag.find(' ', at) - at);
  }
  return std::nullopt;
}

class Reader {
 public:
  Reader(const TextStyle& style, float size) : _style(style), _font(style.font ? *style.font : TextFont::Default()) {
    _states.push_back({size, style.color, style.isBold});
  }

  void Read(std::string_view text) {
    size_t at = 0;
    while (at < text.size()) {
      if (text[at] == '<') {
        const size_t end = text.find('>', at);
        if (end != std::string_view::npos && ReadTag(text.substr(at + 1, end - at - 1))) {
          at = end + 1;
          continue;
        }
      }
      if (const char32_t code = NextCharacter(text, at); code != '\r') Add(code);
    }
  }

  Scratch<Item> items;
  std::vector<Mark> marks;

 private:
  void Add(uint32_t code) {
    const State& state = _states.back();
    Item item{code, 0, state.size, 0, state.color, nullptr, state.isStruck, state.mark};
    if (code == '\t') code = item.code = ' ';
    if (code >= 32) {
      const auto& faces = state.isBold && !_font.bold.empty() ? _font.bold : _font.regular;
      float advance = -1;
      for (const int face : faces)
        if (advance = Advance(face, code); advance >= 0) {
          item.face = face;
          break;
        }
      if (advance < 0) {
        if (faces.empty()) return;
        item.face = faces[0];
        item.code = '?';
        advance = std::max(0.0f, Advance(faces[0], '?'));
      }
      item.width = advance * state.size;
      if (Item* last = items.empty() ? nullptr : &items.back();
          last && last->code > ' ' && !last->drawing && last->face == item.face && !IsWide(item.code))
        last->width += Kerning(item.face, last->code, item.code) * state.size;
    }
    items.push_back(item);
  }

  bool Close(std::string_view name) {
    for (size_t i = _opened.size(); i-- > 0;)
      if (_opened[i] == name) {
        // Tags may cross: what was opened later keeps its own part.
        _opened.erase(_opened.begin() + ptrdiff_t(i));
        const State outer = _states[i];
        State& last = _states.back();
        if (name == "color") last.color = outer.color;
        if (name == "size") last.size = outer.size;
        if (name == "b") last.isBold = outer.isBold;
        if (name == "s") last.isStruck = outer.isStruck;
        if (name == "mark") last.mark = outer.mark;
        if (i + 1 < _states.size()) _states.erase(_states.begin() + ptrdiff_t(i));
        return true;
      }
    return name == "color" || name == "size" || name == "b" || name == "s" || name == "mark";
  }

  bool ReadTag(std::string_view tag) {
    if (tag.starts_with('/')) return Close(tag.substr(1));
    if (tag == "br" || tag == "br/") {
      Add('\n');
      return true;
    }
    const std::string_view name = tag.substr(0, tag.find_first_of(" ="));
    State state = _states.back();
    if (name == "sprite") {
      const auto sprite = Attribute(tag, "name");
      const auto index = Attribute(tag, "index");
      if (!sprite && !index) return false;
      const Drawing* drawing =
          _style.findSprite
              ? _style.findSprite(sprite.value_or(""), index ? std::atoi(std::string(*index).c_str()) : -1)
              : nullptr;
      if (drawing && !drawing->IsEmpty()) {
        Item item{0xFFFC, _font.regular.empty() ? 0 : _font.regular[0], state.size, 0, state.color, drawing};
        item.width = drawing->size.x / drawing->size.y * state.size * 1.2f;
        items.push_back(item);
      }
      return true;
    }
    if (name == "color") {
      const auto color = ReadColor(Attribute(tag, "color").value_or(""));
      if (!color) return false;
      state.color = color->WithAlpha(color->a * _style.color.a);
    } else if (name == "size") {
      const std::string value(Attribute(tag, "size").value_or(""));
      char* end = nullptr;
      const float size = std::strtof(value.c_str(), &end);
      if (end == value.c_str() || size <= 0) return false;
      // Sizes in texts go with the label's own when that shrinks.
      state.size = *end == '%' ? _states[0].size * size / 100 : size * _states[0].size / std::max(1.0f, _style.size);
    } else if (name == "mark") {
      const auto color = ReadColor(Attribute(tag, "mark").value_or(""));
      if (!color) return false;
      Mark mark{*color};
      const std::string padding(Attribute(tag, "padding").value_or(""));
      std::sscanf(padding.c_str(), "%f,%f,%f,%f", &mark.left, &mark.right, &mark.top, &mark.bottom);
      state.mark = int(marks.size());
      marks.push_back(mark);
    } else if (tag == "b") {
      state.isBold = true;
    } else if (tag == "s") {
      state.isStruck = true;
    } else {
      return false;
    }
    _opened.emplace_back(name);
    _states.push_back(state);
    return true;
  }

  const TextStyle& _style;
  const TextFont& _font;
  Scratch<State> _states;  // one more than `_opened`: the state outside each open tag, then the present one
  std::vector<std::string> _opened;
};

/// Full stops, closing brackets and small letters stay with what they follow.
bool StartsNoLine(uint32_t code) {
  constexpr std::u32string_view signs =
      U"、。，．・：；？！ー」』）】〕〉》”’…ぁぃぅぇぉっゃゅょァィゥェォッャュョ,.!?:;)]}%";
  return signs.find(char32_t(code)) != signs.npos;
}
bool EndsNoLine(uint32_t code) {
  return std::u32string_view(U"「『（【〔〈《“‘([{").find(char32_t(code)) != std::u32string_view::npos;
}

struct Line {
  size_t begin, end;
  bool endsInAWord = false;
  float width = 0, ascent = 0, height = 0;
};

Scratch<Line> BreakLines(const std::vector<Item>& items, float width) {
  Scratch<Line> lines;
  size_t begin = 0, lastBreak = 0;
  float used = 0;
  const float most = width > 0 ? width * 1.0001f : std::numeric_limits<float>::max();
  size_t i = 0;
  while (i < items.size()) {
    const Item& item = items[i];
    if (item.code == '\n') {
      lines.push_back({begin, i});
      begin = lastBreak = ++i;
      used = 0;
      continue;
    }
    if (i > begin) {
      const uint32_t before = items[i - 1].code;
      const bool isAfterSpace = before == ' ' || before == 0x3000;
      const bool isAfterHyphen = before == '-' && i > begin + 1 && items[i - 2].code != ' ';
      if (((isAfterSpace || isAfterHyphen) && item.code != ' ') ||
          ((IsWide(item.code) || IsWide(before)) && !StartsNoLine(item.code) && !EndsNoLine(before) &&
           item.code != ' '))
        lastBreak = i;
    }
    if (used + item.width > most && i > begin && item.code != ' ') {
      const size_t next = lastBreak > begin ? lastBreak : i;  // a word wider than the box is cut
      lines.push_back({begin, next, lastBreak <= begin});
      begin = lastBreak = i = next;
      used = 0;
      continue;
    }
    used += item.width;
    ++i;
  }
  lines.push_back({begin, items.size()});
  return lines;
}

/// No paragraph ends with a short word alone: it gets the last one of the line above for company.
void KeepCompany(std::vector<Line>& lines, const std::vector<Item>& items, float width) {
  constexpr float kShort = 0.25f;  // of the width
  constexpr int kLeastAbove = 3;   // words
  for (size_t i = 1; i < lines.size(); ++i) {
    Line &above = lines[i - 1], &last = lines[i];
    const bool endsParagraph = last.end == items.size() || items[last.end].code == '\n';
    if (!endsParagraph || above.end != last.begin || above.endsInAWord) continue;
    size_t end = last.end;
    while (end > last.begin && items[end - 1].code == ' ') --end;
    float used = 0;
    bool isOneWord = end > last.begin;
    for (size_t at = last.begin; at < end; ++at) {
      used += items[at].width;
      isOneWord = isOneWord && items[at].code != ' ' && !IsWide(items[at].code);
    }
    if (!isOneWord || used > width * kShort) continue;

    int words = 1;
    size_t lastWord = above.begin;
    for (size_t at = above.begin + 1; at < above.end; ++at) {
      if (items[at - 1].code != ' ' || items[at].code == ' ') continue;
      ++words;
      lastWord = at;
    }
    for (size_t at = lastWord; at < above.end; ++at) used += items[at].width;
    if (words >= kLeastAbove && used <= width) above.end = last.begin = lastWord;
  }
}

struct Attempt : TextLayout {
  bool cutsAWord = false;
};

/// Without the blanks at its end. `size`: of an empty line's letters.
void Measure(Line& line, const std::vector<Item>& items, const Face& main, float size, float spacing) {
  size_t end = line.end;
  while (end > line.begin && items[end - 1].code == ' ') --end;
  float largest = line.begin == line.end ? size : 0;
  for (size_t i = line.begin; i < line.end; ++i) {
    if (i < end) line.width += items[i].width;
    largest = std::max(largest, items[i].size);
  }
  line.ascent = main.ascent * largest;
  line.height = (main.ascent - main.descent) * largest * spacing;
}

/// How far the marked letters reach that begin with this one.
float MarkedWidth(const std::vector<Item>& items, size_t first, size_t end) {
  float width = 0;
  for (size_t i = first; i < end && items[i].mark == items[first].mark; ++i) width += items[i].width;
  return width;
}

/// Its letters from `x` on along `base`, with what is marked or struck out.
void PlaceLine(TextLayout& layout, const Line& line, const Reader& reader, float x, float base, float top) {
  for (size_t i = line.begin; i < line.end; ++i) {
    const Item& item = reader.items[i];
    if (item.drawing) {
      const float tall = item.size * 1.2f;
      layout.glyphs.push_back(
          {0, 0, item.size, {x, base - tall * 0.22f}, item.color, item.drawing, {item.width, tall}});
    } else if (item.code > ' ' && item.code != 0x3000 && item.code != 0xA0) {
      layout.glyphs.push_back({item.code, item.face, item.size, {x, base}, item.color});
    }
    if (item.mark >= 0 && (i == line.begin || reader.items[i - 1].mark != item.mark)) {
      const Mark& mark = reader.marks[item.mark];
      const float width = MarkedWidth(reader.items, i, line.end) + mark.left + mark.right;
      layout.boxes.push_back(
          {Rect(x - mark.left, top - line.height - mark.bottom, width, line.height + mark.top + mark.bottom),
           mark.color});
    }
    if (item.isStruck)
      layout.boxes.push_back({Rect(x, base + item.size * 0.26f, item.width, item.size * 0.07f), item.color});
    x += item.width;
  }
}

Attempt LayOut(std::string_view text, const TextStyle& style, float size) {
  Reader reader(style, size);
  reader.Read(text);
  const auto& items = reader.items;
  const TextFont& font = style.font ? *style.font : TextFont::Default();
  Attempt layout;
  layout.fontSize = size;
  if (items.empty() || font.regular.empty()) return layout;
  const Face& main = Faces()[font.regular[0]];

  Scratch<Line> lines = BreakLines(items, style.wraps ? style.box.x : 0);
  if (style.wraps && style.box.x > 0) KeepCompany(lines, items, style.box.x);
  layout.glyphs.reserve(items.size());
  float height = 0, widest = 0;
  for (Line& line : lines) {
    layout.cutsAWord = layout.cutsAWord || line.endsInAWord;
    Measure(line, items, main, size, style.lineSpacing);
    height += line.height;
    widest = std::max(widest, line.width);
  }
  float natural = 0, row = 0;
  for (const Item& item : items) {
    row = item.code == '\n' ? 0 : row + item.width;
    natural = std::max(natural, row);
  }
  layout.lines = int(lines.size());
  layout.preferred = {natural, height};

  const float room = style.box.y - height;
  float y = style.anchor == TextAnchor::Top ? 0 : style.anchor == TextAnchor::Middle ? -room / 2 : -room;
  float left = std::numeric_limits<float>::max();
  const float top = y;
  for (const Line& line : lines) {
    const float free = style.box.x - line.width;
    const float x = style.alignment == TextAlignment::Left     ? 0
                    : style.alignment == TextAlignment::Center ? free / 2
                                                               : free;
    left = std::min(left, x);
    const float base = y - line.ascent - (line.height - line.height / std::max(0.01f, style.lineSpacing)) / 2;
    PlaceLine(layout, line, reader, x, base, y);
    y -= line.height;
  }
  layout.bounds = {left, top - height, widest, height};
  return layout;
}

}  // namespace

const TextFont& TextFont::Default(bool hasChineseForms) {
  const auto make = [](const char* form) {
    const std::string cjk = "noto/NotoSansCJK-Bold.ttc#" + std::string(form);
    return Of({"lato/Lato-Bold.ttf", cjk, "dejavu/DejaVuSans-Bold.ttf"},
              {"lato/Lato-Black.ttf", cjk, "dejavu/DejaVuSans-Bold.ttf"});
  };
  static const TextFont japanese = make("0"), chinese = make("2");
  return hasChineseForms ? chinese : japanese;
}

TextFont TextFont::Of(const std::vector<std::string>& files, const std::vector<std::string>& boldFiles) {
  TextFont font;
  for (const auto& [names, faces] : {std::pair(&files, &font.regular), std::pair(&boldFiles, &font.bold)})
    for (const std::string& name : *names)
      if (const int face = OpenFace(name); face >= 0) faces->push_back(face);
  return font;
}

TextLayout LayOutText(std::string_view text, const TextStyle& style) {
  Attempt layout = LayOut(text, style, style.size);
  if (style.smallestSize <= 0 || style.smallestSize >= style.size) return layout;
  const auto fits = [&](const Attempt& l) {
    return !l.cutsAWord && l.bounds.width <= style.box.x * 1.001f && l.bounds.height <= style.box.y * 1.001f;
  };
  if (fits(layout)) return layout;
  float small = style.smallestSize, large = style.size;
  layout = LayOut(text, style, small);
  while (large - small > 0.5f) {
    const float middle = (small + large) / 2;
    Attempt tried = LayOut(text, style, middle);
    if (fits(tried)) {
      small = middle;
      layout = std::move(tried);
    } else {
      large = middle;
    }
  }
  return layout;
}

std::string PlainText(std::string_view text) {
  TextStyle style;
  Reader reader(style, style.size);
  reader.Read(text);
  std::string plain;
  for (const Item& item : reader.items)
    if (!item.drawing) AppendUtf8(plain, item.code);
  return plain;
}

GlyphPicture PaintGlyph(int face, uint32_t code, int pixels, int outline) {
  const std::lock_guard lock(PaintingFonts());
  if (face < 0 || face >= int(Faces().size())) return {};
  Face& f = Faces()[face];
  if (!f.painting) f.painting = OpenFont(f.file, pixels, f.index);
  if (!f.painting) return {};
  if (f.paintingSize != pixels) TTF_SetFontSize(f.painting, f.paintingSize = pixels);
  TTF_SetFontHinting(f.painting, TTF_HINTING_LIGHT);
  int left = 0, top = 0;
  if (TTF_GetFontOutline(f.painting) != 0) TTF_SetFontOutline(f.painting, 0);
  TTF_GlyphMetrics32(f.painting, code, &left, nullptr, nullptr, &top, nullptr);
  if (outline > 0) TTF_SetFontOutline(f.painting, outline);
  SDL_Surface* surface = TTF_RenderGlyph32_Blended(f.painting, code, {255, 255, 255, 255});
  if (!surface) return {};
  // The surface holds the whole line; only the letter itself is kept.
  const auto alpha = [&](int x, int y) {
    return reinterpret_cast<const uint32_t*>(static_cast<uint8_t*>(surface->pixels) + size_t(y) * surface->pitch)[x] >>
           24;
  };
  int minX = surface->w, minY = surface->h, maxX = -1, maxY = -1;
  for (int y = 0; y < surface->h; ++y)
    for (int x = 0; x < surface->w; ++x)
      if (alpha(x, y)) {
        minX = std::min(minX, x);
        maxX = std::max(maxX, x);
        minY = std::min(minY, y);
        maxY = std::max(maxY, y);
      }
  GlyphPicture result;
  if (maxX >= 0) {
    result.picture = Picture(maxX - minX + 1, maxY - minY + 1);
    uint8_t* to = result.picture.bytes.data();
    for (int y = minY; y <= maxY; ++y)
      for (int x = minX; x <= maxX; ++x, to += 4) {
        to[0] = to[1] = to[2] = 255;
        to[3] = uint8_t(alpha(x, y));
      }
    result.corner = {float(left - outline), float(top + outline)};
  }
  SDL_FreeSurface(surface);
  return result;
}

}  // namespace engine
