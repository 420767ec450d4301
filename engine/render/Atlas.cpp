#include "engine/render/Atlas.h"

#include <epoxy/gl.h>

#include <limits>

#include "engine/object/Log.h"

namespace engine {
namespace {

using namespace std::chrono_literals;

constexpr float kLargeArea = 160 * 160;      // pixels; painting more takes over a millisecond
constexpr float kLargestArea = 2048 * 1080;  // more takes half a frame to send
constexpr int kAnySize = 16;                 // steps
// For new pictures in one frame. A scene begins behind a fade, where a long frame is not seen.
constexpr auto kTimeInPlay = 1500us, kTimeAtFirst = 15'000us;
constexpr int kFirstFrames = 10;
constexpr int kLetterSizeBits = 12;  // the lowest of a letter's key
constexpr int kLettersInPlay = 6, kPicturesInPlay = 2, kAnyNumber = std::numeric_limits<int>::max();

uint64_t KeyOf(uint64_t colors, int step) { return colors << 8 | uint64_t(step + 100); }

float LargestScale(const Drawing& drawing) {
  return std::min((Atlas::PageSize - 2 * Atlas::Rim - 1) / std::max(drawing.size.x, drawing.size.y),
                  std::sqrt(kLargestArea / (drawing.size.x * drawing.size.y)));
}

Vector2Int SizeAt(const Drawing& drawing, int step) {
  const float scale = std::min(LargestScale(drawing), std::exp2(step / 2.0f));
  return {std::max(1, int(std::lround(drawing.size.x * scale))), std::max(1, int(std::lround(drawing.size.y * scale)))};
}

Picture PaintAt(const Drawing& drawing, int step, const Recolor& recolor) {
  const Vector2Int size = SizeAt(drawing, step);
  Picture picture = drawing.Paint(size.x, size.y);
  if (!recolor.ChangesNothing()) recolor.Apply(picture);
  return picture;
}

float AreaAt(const Drawing& drawing, int step) { return drawing.size.x * drawing.size.y * std::exp2(float(step)); }

/// Colours multiplied by alpha, so that edges blend without dark seams, with the clear rim around.
Picture WithRim(const Picture& picture) {
  if (picture.IsEmpty()) return {};
  Picture framed(picture.width + 2 * Atlas::Rim, picture.height + 2 * Atlas::Rim);
  for (int y = 0; y < picture.height; ++y) {
    const uint8_t* from = &picture.bytes[size_t(y) * picture.width * 4];
    uint8_t* to = &framed.bytes[(size_t(y + Atlas::Rim) * framed.width + Atlas::Rim) * 4];
    for (int x = 0; x < picture.width; ++x, from += 4, to += 4) {
      for (int i = 0; i < 3; ++i) to[i] = uint8_t(from[i] * from[3] / 255);
      to[3] = from[3];
    }
  }
  return framed;
}

Picture PaintWithRim(const Drawing& drawing, int step, const Recolor& recolor) {
  return WithRim(PaintAt(drawing, step, recolor));
}

/// Whether a dot of the picture within its rim is.
bool IsClear(const Picture& framed, int x, int y) {
  return framed.bytes[(size_t(y + Atlas::Rim) * framed.width + x + Atlas::Rim) * 4 + 3] == 0;
}

/// In shares of the picture within its rim.
Rect FindInked(const Picture& framed) {
  const int width = framed.width - 2 * Atlas::Rim, height = framed.height - 2 * Atlas::Rim;
  const auto isClear = [&](int x, int y) { return IsClear(framed, x, y); };
  const auto isRowClear = [&](int y) {
    for (int x = 0; x < width; ++x)
      if (!isClear(x, y)) return false;
    return true;
  };
  int top = 0, bottom = height, left = 0, right = width;
  while (top < bottom && isRowClear(top)) ++top;
  while (top < bottom && isRowClear(bottom - 1)) --bottom;
  const auto isColumnClear = [&](int x) {
    for (int y = top; y < bottom; ++y)
      if (!isClear(x, y)) return false;
    return true;
  };
  while (left < right && isColumnClear(left)) ++left;
  while (left < right && isColumnClear(right - 1)) --right;
  return {float(left) / width, float(top) / height, float(right - left) / width, float(bottom - top) / height};
}

/// Grows from the middle of the picture to all sides, as long as it meets no ink. Only small ones are worth the time.
Rect FindHole(const Picture& framed) {
  const int width = framed.width - 2 * Atlas::Rim, height = framed.height - 2 * Atlas::Rim;
  int left = width / 2, right = left + 1, top = height / 2, bottom = top + 1;
  if (width * height > kLargeArea || !IsClear(framed, left, top)) return {};
  const auto isRowClear = [&](int y) {
    for (int x = left; x < right; ++x)
      if (!IsClear(framed, x, y)) return false;
    return true;
  };
  const auto isColumnClear = [&](int x) {
    for (int y = top; y < bottom; ++y)
      if (!IsClear(framed, x, y)) return false;
    return true;
  };
  for (bool grows = true; grows;) {
    const int before = right - left + bottom - top;
    if (left > 0 && isColumnClear(left - 1)) --left;
    if (right < width && isColumnClear(right)) ++right;
    if (top > 0 && isRowClear(top - 1)) --top;
    if (bottom < height && isRowClear(bottom)) ++bottom;
    grows = right - left + bottom - top > before;
  }
  // A dot at its edge takes colour from its neighbour.
  ++left;
  --right;
  ++top;
  --bottom;
  return {float(left) / width, float(top) / height, float(right - left) / width, float(bottom - top) / height};
}

bool IsReady(const auto& future) { return future.wait_for(0s) == std::future_status::ready; }

}  // namespace

Atlas::Atlas(std::function<void()> beforeLoss) : _beforeLoss(std::move(beforeLoss)) {
  glGenTextures(1, &_texture);
  glBindTexture(GL_TEXTURE_2D_ARRAY, _texture);
  glTexStorage3D(GL_TEXTURE_2D_ARRAY, 1, GL_RGBA8, PageSize, PageSize, PageCount);
  for (const auto side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
    glTexParameteri(GL_TEXTURE_2D_ARRAY, side, GL_CLAMP_TO_EDGE);
  for (const auto filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
    glTexParameteri(GL_TEXTURE_2D_ARRAY, filter, GL_LINEAR);
}

Atlas::~Atlas() { glDeleteTextures(1, &_texture); }

void Atlas::BeginScene() {
  FreeShelvesUnseenFor(1);
  std::erase_if(_wishes, [this](const auto& entry) { return entry.second.lastFrame < _frame; });
  _frameOfScene = _frame;
  _coarser = 0;
}

void Atlas::EndFrame() {
  if (_wantedLetters.empty()) return;
  _lettersOnTheWay = std::async(std::launch::async, [letters = std::move(_wantedLetters)] {
    std::vector<PaintedLetter> painted;
    painted.reserve(letters.size());
    for (const Letter& letter : letters) painted.push_back(PaintLetter(letter));
    return painted;
  });
  _wantedLetters.clear();
}

void Atlas::BeginFrame() {
  const bool isFirst = ++_frame - _frameOfScene <= kFirstFrames;
  _timeLeft = isFirst ? kTimeAtFirst : kTimeInPlay;
  _lettersLeft = isFirst ? kAnyNumber : kLettersInPlay;
  _picturesLeft = isFirst ? kAnyNumber : kPicturesInPlay;
  if (_lettersOnTheWay.valid() && IsReady(_lettersOnTheWay))
    for (PaintedLetter& painted : _lettersOnTheWay.get()) Add(std::move(painted));
}

/// Null when there is no room.
Atlas::Shelf* Atlas::FindShelf(int width, int height) {
  Shelf* shelf = nullptr;
  for (Shelf& s : _shelves)
    if (s.height >= height && s.height <= height + height / 4 + 4 && s.used + width <= PageSize &&
        (!shelf || s.height < shelf->height))
      shelf = &s;
  if (shelf) return shelf;

  if ((shelf = AddShelf(height))) return shelf;
  // What was seen a moment ago may come back, but rather that than painting all anew.
  for (const int frames : {60, 2}) {
    FreeShelvesUnseenFor(frames);
    if ((shelf = AddShelf(height))) return shelf;
  }
  return nullptr;
}

/// Low shelves fill the pages from the first and high ones from the last, so that the room which high ones give back
/// is in one piece.
Atlas::Shelf* Atlas::AddShelf(int height) {
  constexpr int high = 256;
  for (int i = 0; i < PageCount; ++i) {
    const int page = height < high ? i : PageCount - 1 - i;
    auto next = std::ranges::find_if(_shelves, [&](const Shelf& s) { return s.page >= page; });
    int y = 0;
    for (; next != _shelves.end() && next->page == page && next->y - y < height; ++next) y = next->y + next->height;
    if (y + height <= PageSize) return &*_shelves.insert(next, {page, y, height, 0, _frame});
  }
  return nullptr;
}

void Atlas::FreeShelvesUnseenFor(int frames) {
  const auto isUnseen = [&](const Shelf& shelf) { return _frame - shelf.lastFrame >= frames; };
  std::erase_if(_places, [&](const auto& entry) { return entry.second.shelf && isUnseen(*entry.second.shelf); });
  _shelves.remove_if(isUnseen);
}

void Atlas::See(Entry& entry, int frame) {
  entry.lastFrame = frame;
  if (entry.shelf) entry.shelf->lastFrame = frame;
}

const AtlasPlace* Atlas::Use(const Key& key) {
  const auto found = _places.find(key);
  if (found == _places.end()) return nullptr;
  See(found->second, _frame);
  return &found->second.place;
}

AtlasPlace Atlas::Add(const Key& key, const std::function<Picture()>& paintWithRim) {
  const Clock::time_point start = Clock::now();
  const Picture picture = paintWithRim();
  Entry entry;
  if (!picture.IsEmpty() && picture.width <= PageSize && picture.height <= PageSize) {
    if (!FindShelf(picture.width, picture.height)) MakeRoom(picture.height);
    Shelf* shelf = entry.shelf = FindShelf(picture.width, picture.height);
    glBindTexture(GL_TEXTURE_2D_ARRAY, _texture);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, shelf->used, shelf->y, shelf->page, picture.width, picture.height, 1,
                    GL_RGBA, GL_UNSIGNED_BYTE, picture.bytes.data());
    constexpr float dot = 1.0f / PageSize;
    entry.place = {{(shelf->used + Rim) * dot, (shelf->y + Rim) * dot, (picture.width - 2 * Rim) * dot,
                    (picture.height - 2 * Rim) * dot},
                   float(shelf->page),
                   dot,
                   FindInked(picture),
                   FindHole(picture)};
    shelf->used += picture.width;
  }
  _timeLeft -= Clock::now() - start;
  _places[key] = entry;
  return *Use(key);
}

AtlasPlace Atlas::Find(uint64_t group, uint64_t key, const std::function<Picture()>& paint) {
  const AtlasPlace* found = Use({group, key});
  return found ? *found : Add({group, key}, [&] { return WithRim(paint()); });
}

Atlas::Key Atlas::LetterKey(const Letter& letter) {
  constexpr uint64_t letters = 1ull << 63;
  return {letters, uint64_t(letter.code) << 32 | uint64_t(letter.face) << 20 |
                       uint64_t(letter.outline) << kLetterSizeBits | uint64_t(letter.pixels)};
}

Atlas::PaintedLetter Atlas::PaintLetter(const Letter& letter) {
  GlyphPicture glyph = PaintGlyph(letter.face, letter.code, letter.pixels, letter.outline);
  return {letter, {WithRim(glyph.picture), glyph.corner}};
}

void Atlas::Add(PaintedLetter painted) {
  const Key key = LetterKey(painted.letter);
  Add(key, [&] { return std::move(painted.glyph.picture); });
  _places[key].corner = painted.glyph.corner;
  _wishes.erase(key);
  Letter& largest = _largestLetters[key.key >> kLetterSizeBits];
  if (painted.letter.pixels > largest.pixels || !_places.contains(LetterKey(largest))) largest = painted.letter;
}

bool Atlas::UseLetter(const Letter& letter, AtlasLetter& found) {
  const auto entry = _places.find(LetterKey(letter));
  if (entry == _places.end()) return false;
  See(entry->second, _frame);
  found = {entry->second.place, entry->second.corner, letter.pixels};
  return true;
}

AtlasLetter Atlas::FindLetter(Letter letter) {
  AtlasLetter found;
  if (UseLetter(letter, found)) return found;
  if (_isHurried && _lettersLeft < kAnyNumber) {
    const Key key = LetterKey(letter);
    if (UseLetter(_largestLetters[key.key >> kLetterSizeBits], found)) {
      // A text that grows wants each size for one frame only.
      if (std::exchange(_wishes[key].lastFrame, _frame) != _frame - 1) return found;
    } else {
      // A text that pops up is tiny at first, and such letters could stand in for no others.
      constexpr int legibleSize = 24;
      letter.pixels = std::max(letter.pixels, legibleSize);
    }
    const bool isBusy = _lettersOnTheWay.valid();  // with the fonts
    if (isBusy || --_lettersLeft < 0) {
      if (!isBusy && std::ranges::find(_wantedLetters, letter) == _wantedLetters.end())
        _wantedLetters.push_back(letter);
      return found;
    }
  }
  Add(PaintLetter(letter));
  UseLetter(letter, found);
  return found;
}

AtlasPlace Atlas::Find(const Drawing& drawing, float pixels, const Recolor& recolor) {
  if (drawing.IsEmpty()) return {};
  // Steps of the square root of two: sharp, and a growing sprite is painted anew only a few times.
  const float longest = std::max(drawing.size.x, drawing.size.y);
  const float most = LargestScale(drawing);
  const float scale = std::clamp(pixels / drawing.size.x, std::min(most, 4 / longest), most);
  int step = static_cast<int>(std::ceil(std::log2(scale) * 2 - 0.02f));
  for (int i = 0; i < _coarser && AreaAt(drawing, step) > kLargeArea; ++i) --step;
  uint64_t colors = 0;  // 18 bits each, so that fading ones are painted anew in few steps only
  if (!recolor.ChangesNothing()) {
    colors = 1;  // so that three times black differs from no change
    for (const Color32& c : {recolor.red, recolor.green, recolor.blue})
      colors = colors << 18 | uint64_t(c.r >> 2) << 12 | uint64_t(c.g >> 2) << 6 | uint64_t(c.b >> 2);
  }
  return FindAt(drawing, colors, step, recolor);
}

AtlasPlace Atlas::FindAt(const Drawing& drawing, uint64_t colors, int step, const Recolor& recolor) {
  for (const int fitting : {step, step + 1})
    if (const AtlasPlace* found = Use({drawing.id, KeyOf(colors, fitting)})) return *found;
  if (!_isHurried) return Add({drawing.id, KeyOf(colors, step)}, [&] { return PaintWithRim(drawing, step, recolor); });
  return AreaAt(drawing, step) > kLargeArea ? FindLarge(drawing, colors, step, recolor)
                                            : FindSmall(drawing, colors, step, recolor);
}

const AtlasPlace* Atlas::FindNearest(const Drawing& drawing, uint64_t colors, int step, int reach) {
  for (int distance = 1; distance <= reach; ++distance)
    for (const int other : {step + distance, step - distance})
      if (const AtlasPlace* found = Use({drawing.id, KeyOf(colors, other)})) return found;
  return nullptr;
}

AtlasPlace Atlas::FindSmall(const Drawing& drawing, uint64_t colors, int step, const Recolor& recolor) {
  const Key key{drawing.id, KeyOf(colors, step)};
  const auto wish = _wishes.find(key);
  if (wish != _wishes.end() && wish->second.picture.valid() && IsReady(wish->second.picture)) {
    std::future<Picture> picture = std::move(wish->second.picture);
    _wishes.erase(wish);
    return Add(key, [&] { return picture.get(); });
  }
  if (wish == _wishes.end() && _timeLeft > 0s && --_picturesLeft >= 0)
    return Add(key, [&] { return PaintWithRim(drawing, step, recolor); });
  // What this frame has no time for is painted beside the game, and mostly there in the next.
  Wish& later = _wishes[key];
  later.lastFrame = _frame;
  if (!later.picture.valid())
    later.picture =
        _background.Add(std::packaged_task<Picture()>([=] { return PaintWithRim(drawing, step, recolor); }));
  const AtlasPlace* other = FindNearest(drawing, colors, step, kAnySize);
  return other ? *other : AtlasPlace();
}

AtlasPlace Atlas::FindLarge(const Drawing& drawing, uint64_t colors, int step, const Recolor& recolor) {
  const Key key{drawing.id, KeyOf(colors, step)};
  Wish& wish = _wishes[key];
  if (std::exchange(wish.lastFrame, _frame) < _frame - 1) wish.firstFrame = _frame;
  // A zoom would fill the pages with sizes that are seen for a moment.
  constexpr int patience = 20;  // frames
  if (!wish.picture.valid() && _frame - wish.firstFrame < patience)
    if (const AtlasPlace* near = FindNearest(drawing, colors, step, 3)) return *near;
  // Rather a little coarser than pushing out what is seen.
  if (const Vector2Int size = SizeAt(drawing, step); !FindShelf(size.x + 2 * Rim, size.y + 2 * Rim))
    return FindAt(drawing, colors, step - 1, recolor);
  if (!wish.picture.valid())
    wish.picture = _background.Add(std::packaged_task<Picture()>([=] { return PaintWithRim(drawing, step, recolor); }));
  if (_timeLeft > 0s && IsReady(wish.picture)) {
    std::future<Picture> picture = std::move(wish.picture);
    _wishes.erase(key);
    return Add(key, [&] { return picture.get(); });
  }
  if (const AtlasPlace* other = FindNearest(drawing, colors, step, kAnySize)) return *other;
  while (AreaAt(drawing, step) > kLargeArea) --step;
  return FindSmall(drawing, colors, step, recolor);
}

AtlasPlace Atlas::White() {
  AtlasPlace place = Find(0, 0, [] {
    Picture white(4, 4);
    std::fill(white.bytes.begin(), white.bytes.end(), 255);
    return white;
  });
  place.part = {place.part.x + 2 * place.dot, place.part.y + 2 * place.dot, 1e-9f, 0};
  return place;
}

/// Clears neighbouring shelves of one page, those on which the least is seen. What is seen there is painted anew.
void Atlas::MakeRoom(int height) {
  std::unordered_map<const Shelf*, int> widthsSeen;
  for (const auto& [key, entry] : _places)
    if (entry.shelf && _frame - entry.lastFrame < 2)
      widthsSeen[entry.shelf] += int(entry.place.part.width / entry.place.dot) + 2 * Rim;

  auto best = _shelves.begin(), bestEnd = _shelves.end();
  int64_t leastSeen = std::numeric_limits<int64_t>::max();
  for (auto first = _shelves.begin(); first != _shelves.end(); ++first) {
    const bool isLowest = first == _shelves.begin() || std::prev(first)->page != first->page;
    const int top = isLowest ? 0 : std::prev(first)->y + std::prev(first)->height;
    int64_t seen = 0;
    for (auto end = first; end != _shelves.end() && end->page == first->page;) {
      seen += int64_t(widthsSeen[&*end]) * end->height;
      ++end;
      const int bottom = end != _shelves.end() && end->page == first->page ? end->y : PageSize;
      if (bottom - top < height) continue;
      if (seen < leastSeen) std::tie(best, bestEnd, leastSeen) = std::tuple(first, end, seen);
      break;
    }
  }
  _beforeLoss();
  for (auto shelf = best; shelf != bestEnd; ++shelf)
    std::erase_if(_places, [&](const auto& entry) { return entry.second.shelf == &*shelf; });
  _shelves.erase(best, bestEnd);
  if (leastSeen == 0) return;

  _timeLeft = Clock::duration::max();  // the rest of this frame would be missing
  _lettersLeft = _picturesLeft = kAnyNumber;
  if (leastSeen < int64_t(height) * PageSize / 4) return;  // a few letters and icons
  LogWarning("The pictures of this scene don't fit into the atlas: large ones get coarser");
  ++_coarser;
}

}  // namespace engine
