#include "engine/render/Atlas.h"

#include <epoxy/gl.h>

namespace engine {
namespace {

constexpr int MostPages = 12;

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

Atlas::Atlas() { Grow(2); }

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

AtlasPlace Atlas::Add(const Picture& picture) {
  const int width = picture.width + 2 * Rim, height = picture.height + 2 * Rim;
  if (picture.IsEmpty() || width > PageSize || height > PageSize) return {};
  Shelf* shelf = nullptr;
  for (Shelf& s : shelves)
    if (s.height >= height && s.height <= height + height / 4 + 4 && s.used + width <= PageSize &&
        (!shelf || s.height < shelf->height))
      shelf = &s;
  if (!shelf) {
    int page = 0;
    while (page < pageCount && filled[page] + height > PageSize) ++page;
    if (page == pageCount) {
      if (pageCount >= MostPages) {
        isFull = true;
        return {};
      }
      Grow(std::min(MostPages, pageCount * 2));
    }
    shelf = &shelves.emplace_back(Shelf{page, filled[page], height, 0});
    filled[page] += height;
  }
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
  if (!isFull) places[{group, key}] = place;
  return place;
}

AtlasPlace Atlas::Find(const Drawing& drawing, float pixels, const Recolor& recolor) {
  if (drawing.IsEmpty()) return {};
  // Steps of the square root of two: sharp, and a growing sprite is painted anew only a few times.
  const float longest = std::max(drawing.size.x, drawing.size.y);
  const float most = (PageSize - 2 * Rim - 1) / longest;
  const float scale = std::clamp(pixels / drawing.size.x, std::min(most, 4 / longest), most);
  const int step = static_cast<int>(std::ceil(std::log2(scale) * 2 - 0.02f));
  uint64_t colors = 0;  // 18 bits each, so that fading ones are painted anew in few steps only
  if (!recolor.ChangesNothing()) {
    colors = 1;  // so that three times black differs from no change
    for (const Color32& c : {recolor.red, recolor.green, recolor.blue})
      colors = colors << 18 | uint64_t(c.r >> 2) << 12 | uint64_t(c.g >> 2) << 6 | uint64_t(c.b >> 2);
  }
  const auto key = [&](int size) { return colors << 8 | uint64_t(size + 100); };
  if (const auto larger = places.find({drawing.id, key(step + 1)}); larger != places.end()) return larger->second;
  return Find(drawing.id, key(step), [&] {
    const float size = std::min(most, std::exp2(step / 2.0f));
    Picture picture = drawing.Paint(std::max(1, int(std::lround(drawing.size.x * size))),
                                    std::max(1, int(std::lround(drawing.size.y * size))));
    if (colors) recolor.Apply(picture);
    return picture;
  });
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

void Atlas::DropWhenFull() {
  if (!isFull) return;
  isFull = false;
  places.clear();
  shelves.clear();
  std::fill(filled.begin(), filled.end(), 0);
}

}  // namespace engine
