#pragma once
#include <chrono>
#include <functional>
#include <list>
#include <unordered_map>

#include "engine/render/BackgroundPainter.h"
#include "engine/render/Picture.h"
#include "engine/render/Text.h"

namespace engine {

/// Where a picture stands on the shared pages: its own part without the clear rim, in shares of a page.
struct AtlasPlace {
  Rect part;  // y runs down
  float page = 0;
  float dot = 0;           // share of a page that one of its pixels takes
  Rect inked{0, 0, 1, 1};  // the share of the part outside of which all is clear
  Rect hole;               // the clear share around its middle; often none
  bool IsEmpty() const { return part.width <= 0; }
};

/// One letter as it is painted.
struct Letter {
  int face = 0;
  uint32_t code = 0;
  int pixels = 0, outline = 0;
  bool operator==(const Letter&) const = default;
};

struct AtlasLetter {
  AtlasPlace place;
  Vector2 corner;  // as in GlyphPicture
  int pixels = 0;  // the size at which it is painted; 0: it is still missing
};

/// Drawings and letters, painted at the size at which they are seen, all on the pages of one texture. So a whole
/// screen is drawn in one go. When the pages are full, what is no longer seen gives its room back. If that is not
/// enough, the shelves with the least in use make room, and what is new comes a little coarser until the scene ends.
class Atlas {
 public:
  static constexpr int PageSize = 2048;
  static constexpr int PageCount = 6;  // of 16 MiB each, taken at once: a texture that grows costs several frames
  static constexpr float OutlineRoom = 3.5f;  // pixels around a picture in which its outline is drawn
  static constexpr int Rim = 7;               // clear pixels around each picture: an outline looks 3 beyond its room

  /// `beforeLoss` has to draw all that still waits with a place on the pages.
  explicit Atlas(std::function<void()> beforeLoss);
  ~Atlas();
  Atlas(const Atlas&) = delete;
  Atlas& operator=(const Atlas&) = delete;

  /// `pixels`: the width at which the whole drawing is seen.
  AtlasPlace Find(const Drawing& drawing, float pixels, const Recolor& recolor = {});
  AtlasPlace Find(uint64_t group, uint64_t key, const std::function<Picture()>& paint);
  /// In a hurry only a few new letters are painted in a frame, and the others beside the game, mostly by the next one.
  /// Until then the largest other size stands in; what is new in any size is missing.
  AtlasLetter FindLetter(Letter letter);
  /// One white dot, for plain areas.
  AtlasPlace White();
  /// Gives back what was not seen in the last frame. What covers the change of scenes stays, and so stays sharp.
  void BeginScene();
  void BeginFrame();
  void EndFrame();
  void SkipFrame() { ++_frame; }
  /// In a hurry large drawings are painted beside the game and small ones a few in each frame. Until a picture is
  /// there, one of another size stands in, or none.
  void SetHurried(bool value) { _isHurried = value; }

  size_t Bytes() const { return size_t(PageCount) * PageSize * PageSize * 4; }
  unsigned Texture() const { return _texture; }

 private:
  struct Key {
    uint64_t group, key;
    bool operator==(const Key&) const = default;
  };
  static Key LetterKey(const Letter& letter);
  struct KeyHash {
    size_t operator()(const Key& k) const { return size_t(k.group * 0x9E3779B97F4A7C15ull ^ (k.key + (k.group << 6))); }
  };
  struct Shelf {
    int page, y, height, used = 0;
    int lastFrame = 0;  // in which one of its pictures was seen
  };
  struct Entry {
    AtlasPlace place;
    Shelf* shelf = nullptr;  // none for an empty picture
    int lastFrame = 0;       // in which it was seen
    Vector2 corner;          // of a letter
  };

  /// A large picture on its way.
  struct Wish {
    int firstFrame = 0, lastFrame = 0;  // in a row
    std::future<Picture> picture;
  };
  using Clock = std::chrono::steady_clock;

  struct PaintedLetter {
    Letter letter;
    GlyphPicture glyph;  // with its rim
  };
  static PaintedLetter PaintLetter(const Letter& letter);

  AtlasPlace Add(const Key& key, const std::function<Picture()>& paintWithRim);
  void Add(PaintedLetter painted);
  bool UseLetter(const Letter& letter, AtlasLetter& found);
  Shelf* FindShelf(int width, int height);
  Shelf* AddShelf(int height);
  void FreeShelvesUnseenFor(int frames);
  void MakeRoom(int height);
  static void See(Entry& entry, int frame);
  const AtlasPlace* Use(const Key& key);
  const AtlasPlace* FindNearest(const Drawing& drawing, uint64_t colors, int step, int reach);
  AtlasPlace FindAt(const Drawing& drawing, uint64_t colors, int step, const Recolor& recolor);
  AtlasPlace FindSmall(const Drawing& drawing, uint64_t colors, int step, const Recolor& recolor);
  AtlasPlace FindLarge(const Drawing& drawing, uint64_t colors, int step, const Recolor& recolor);

  unsigned _texture = 0;
  bool _isHurried = false;
  int _frame = 0, _frameOfScene = 0;
  int _coarser = 0;                         // steps
  Clock::duration _timeLeft{};              // for new pictures in this frame
  int _lettersLeft = 0, _picturesLeft = 0;  // as many new ones may still come in this frame
  std::vector<Letter> _wantedLetters;
  std::future<std::vector<PaintedLetter>> _lettersOnTheWay;
  std::function<void()> _beforeLoss;
  std::list<Shelf> _shelves;  // by page, and from the top
  std::unordered_map<Key, Entry, KeyHash> _places;
  std::unordered_map<Key, Wish, KeyHash> _wishes;
  std::unordered_map<uint64_t, Letter> _largestLetters;  // by the key without its size
  BackgroundPainter _background;
};

}  // namespace engine
