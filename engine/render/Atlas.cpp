#include "engine/render/Atlas.h"

#include <epoxy/gl.h>

#include "engine/object/Log.h"

namespace engine {
namespace {

constexpr int FirstPages = 2, UsualPages = 4, MostPages = 6;  // of 16 MiB each
constexpr float LargeArea = 160 * 160;                        // pixels; painting more takes over a millisecond

uint64_t KeyOf(uint64_t colors, int step) { return colors << 8 | uint64_t(step + 100); }

float LargestScale(const Drawing& drawing) {
  return (Atlas::PageSize - 2 * Atlas::Rim - 1) / std::max(drawing.size.x, drawing.size.y);
}

Picture PaintAt(const Drawing& drawing, int step, const Recolor& recolor) {
  const float scale = std::min(LargestScale(drawing), std::exp2(step / 2.0f));
  Picture picture = drawing.Paint(std::max(1, int(std::lround(drawing.size.x * scale))),
                                  std::max(1, int(std::lround(drawing.size.y * scale))));
  if (!recolor.ChangesNothing()) recolor.Apply(picture);
  return picture;
}

float AreaAt(const Drawing& drawing, int step) { return drawing.size.x * drawing.size.y * std::exp2(float(step)); }

/// Colours multiplied by alpha, so that edges blend without dark seams, with the clear rim around.
std::vector<uint8_t> WithRim(const Picture& picture) {
  const int width = picture.width + 2 * Atlas::Rim, height = picture.height + 2 * Atlas::Rim;
  std::vector<uint8_t> bytes(size_t(width) * height * 4);
  for (int y = 0; y < picture.height; ++y) {
    const uint8_t* from = &picture.bytes[size_t(y) * picture.width * 4];
    uint8_t* to = &bytes[(size_t(y + Atlas::Rim) * width + Atlas::Rim) * 4];
    for (int x = 0; x < picture.width; ++x, from += 4, to += 4) {
      for (int i = 0; i < 3; ++i) to[i] = uint8_t(from[i] * from[3] / 255);
      to[3] = from[3];
    }
  }
  return bytes;
}

}  // namespace

Atlas::Atlas(std::function<void()> beforeDrop) : beforeDrop(std::move(beforeDrop)) { Grow(FirstPages); }

Atlas::~Atlas() { glDeleteTextures(1, &texture); }

void Atlas::Grow(int count) {
  unsigned larger = 0;
  glGenTextures(1, &larger);
  glBindTexture(GL_TEXTURE_2D_ARRAY, larger);
  glTexStorage3D(GL_TEXTURE_2D_ARRAY, 1, GL_RGBA8, PageSize, PageSize, count);
  for (const auto side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
    glTexParameteri(GL_TEXTURE_2D_ARRAY, side, GL_CLAMP_TO_EDGE);
  for (const auto filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
    glTexParameteri(GL_TEXTURE_2D_ARRAY, filter, GL_LINEAR);
  if (texture) {
    unsigned source = 0;
    glGenFramebuffers(1, &source);
    int before = 0;
    glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &before);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, source);
    for (int page = 0; page < pageCount; ++page) {
      glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, texture, 0, page);
      glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, page, 0, 0, PageSize, PageSize);
    }
    glBindFramebuffer(GL_READ_FRAMEBUFFER, before);
    glDeleteFramebuffers(1, &source);
    glDeleteTextures(1, &texture);
  }
  texture = larger;
  pageCount = count;
  filled.resize(count);
}

Atlas::Shelf* Atlas::FindShelf(int width, int height) {
  Shelf* shelf = nullptr;
  for (Shelf& s : shelves)
    if (s.height >= height && s.height <= height + height / 4 + 4 && s.used + width <= PageSize &&
        (!shelf || s.height < shelf->height))
      shelf = &s;
  if (shelf) return shelf;

  int page = 0;
  while (page < pageCount && filled[page] + height > PageSize) ++page;
  if (page == MostPages) {
    LogWarning("The pictures of this scene don't fit into the atlas: all are painted anew");
    Drop();
    page = 0;
  } else if (page == pageCount) {
    Grow(pageCount + 2);
  }
  shelf = &shelves.emplace_back(Shelf{page, filled[page], height, 0});
  filled[page] += height;
  return shelf;
}

AtlasPlace Atlas::Add(const Picture& picture) {
  const int width = picture.width + 2 * Rim, height = picture.height + 2 * Rim;
  if (picture.IsEmpty() || width > PageSize || height > PageSize) return {};
  Shelf* shelf = FindShelf(width, height);
  glBindTexture(GL_TEXTURE_2D_ARRAY, texture);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
  glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, shelf->used, shelf->y, shelf->page, width, height, 1, GL_RGBA,
                  GL_UNSIGNED_BYTE, WithRim(picture).data());
  constexpr float dot = 1.0f / PageSize;
  const AtlasPlace place{{(shelf->used + Rim) * dot, (shelf->y + Rim) * dot, picture.width * dot, picture.height * dot},
                         float(shelf->page),
                         dot};
  shelf->used += width;
  return place;
}

AtlasPlace Atlas::Find(uint64_t group, uint64_t key, const std::function<Picture()>& paint) {
  const auto found = places.find({group, key});
  if (found != places.end()) return found->second;
  const AtlasPlace place = Add(paint());
  return places[{group, key}] = place;
}

AtlasPlace Atlas::Find(const Drawing& drawing, float pixels, const Recolor& recolor) {
  if (drawing.IsEmpty()) return {};
  // Steps of the square root of two: sharp, and a growing sprite is painted anew only a few times.
  const float longest = std::max(drawing.size.x, drawing.size.y);
  const float most = LargestScale(drawing);
  const float scale = std::clamp(pixels / drawing.size.x, std::min(most, 4 / longest), most);
  const int step = static_cast<int>(std::ceil(std::log2(scale) * 2 - 0.02f));
  uint64_t colors = 0;  // 18 bits each, so that fading ones are painted anew in few steps only
  if (!recolor.ChangesNothing()) {
    colors = 1;  // so that three times black differs from no change
    for (const Color32& c : {recolor.red, recolor.green, recolor.blue})
      colors = colors << 18 | uint64_t(c.r >> 2) << 12 | uint64_t(c.g >> 2) << 6 | uint64_t(c.b >> 2);
  }
  for (const int fitting : {step, step + 1})
    if (const auto found = places.find({drawing.id, KeyOf(colors, fitting)}); found != places.end())
      return found->second;
  if (isHurried && AreaAt(drawing, step) > LargeArea) return FindLarge(drawing, colors, step, recolor);
  return Find(drawing.id, KeyOf(colors, step), [&] { return PaintAt(drawing, step, recolor); });
}

AtlasPlace Atlas::FindLarge(const Drawing& drawing, uint64_t colors, int step, const Recolor& recolor) {
  const Key key{drawing.id, KeyOf(colors, step)};
  std::future<Picture>& coming = painting[key];
  if (!coming.valid()) coming = std::async(std::launch::async, PaintAt, drawing, step, recolor);
  if (coming.wait_for(std::chrono::seconds(0)) == std::future_status::ready) {
    const Picture picture = coming.get();
    painting.erase(key);
    return Find(key.group, key.key, [&] { return picture; });
  }
  while (AreaAt(drawing, step) > LargeArea && !places.contains({drawing.id, KeyOf(colors, step)})) --step;
  return Find(drawing.id, KeyOf(colors, step), [&] { return PaintAt(drawing, step, recolor); });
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

void Atlas::Drop() {
  beforeDrop();
  places.clear();
  shelves.clear();
  std::erase_if(painting, [](const auto& entry) {
    return entry.second.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
  });
  if (pageCount > UsualPages) {
    glDeleteTextures(1, &texture);
    texture = 0;
    Grow(UsualPages);
  }
  std::fill(filled.begin(), filled.end(), 0);
}

}  // namespace engine
