#pragma once
#include <functional>
#include <future>
#include <unordered_map>

#include "engine/render/Picture.h"

namespace engine {

/// Where a picture stands on the shared pages: its own part without the clear rim, in shares of a page.
struct AtlasPlace {
  Rect part;  // y runs down
  float page = 0;
  float dot = 0;  // share of a page that one of its pixels takes
  bool IsEmpty() const { return part.width <= 0; }
};

/// Drawings and letters, painted at the size at which they are seen, all on the pages of one texture. So a whole
/// screen is drawn in one go. What is on the pages is thrown away when they are full.
class Atlas {
 public:
  static constexpr int PageSize = 2048;
  static constexpr float OutlineRoom = 3.5f;  // pixels around a picture in which its outline is drawn
  static constexpr int Rim = 7;               // clear pixels around each picture: an outline looks 3 beyond its room

  /// `beforeDrop` has to draw all that still waits with a place on the pages.
  explicit Atlas(std::function<void()> beforeDrop);
  ~Atlas();
  Atlas(const Atlas&) = delete;
  Atlas& operator=(const Atlas&) = delete;

  /// `pixels`: the width at which the whole drawing is seen.
  AtlasPlace Find(const Drawing& drawing, float pixels, const Recolor& recolor = {});
  AtlasPlace Find(uint64_t group, uint64_t key, const std::function<Picture()>& paint);
  /// One white dot, for plain areas.
  AtlasPlace White();
  /// Forgets all pictures and gives back the pages that few scenes need.
  void Drop();
  /// In a hurry large drawings are painted beside the game, and a coarser picture stands in until they are there.
  void SetHurried(bool value) { isHurried = value; }

  size_t Bytes() const { return size_t(pageCount) * PageSize * PageSize * 4; }
  unsigned Texture() const { return texture; }

 private:
  struct Key {
    uint64_t group, key;
    bool operator==(const Key&) const = default;
  };
  struct KeyHash {
    size_t operator()(const Key& k) const { return size_t(k.group * 0x9E3779B97F4A7C15ull ^ (k.key + (k.group << 6))); }
  };
  struct Shelf {
    int page, y, height, used;
  };

  AtlasPlace Add(const Picture& picture);
  Shelf* FindShelf(int width, int height);
  AtlasPlace FindLarge(const Drawing& drawing, uint64_t colors, int step, const Recolor& recolor);
  void Grow(int count);

  unsigned texture = 0;
  int pageCount = 0;
  bool isHurried = false;
  std::function<void()> beforeDrop;
  std::vector<int> filled;  // height taken on each page
  std::vector<Shelf> shelves;
  std::unordered_map<Key, AtlasPlace, KeyHash> places;
  std::unordered_map<Key, std::future<Picture>, KeyHash> painting;
};

}  // namespace engine
