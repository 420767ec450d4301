#include "engine/render/Picture.h"

#include <SDL2/SDL_image.h>

#include <atomic>
#include <cstdlib>
#include <fstream>

#include "engine/data/WholeFile.h"
#include "engine/math/Palette.h"

namespace engine {
namespace {

std::string ReadFirstTag(const std::string& file) {
  std::ifstream stream(file, std::ios::binary);
  std::string head(4096, '\0');
  stream.read(head.data(), static_cast<std::streamsize>(head.size()));
  head.resize(static_cast<size_t>(stream.gcount()));
  const size_t start = head.find("<svg");
  return start == std::string::npos ? "" : head.substr(start, head.find('>', start) - start);
}

/// The numbers of one attribute, in order; 0 for those that are missing.
Vector4 Numbers(const std::string& tag, const std::string& attribute, int* count = nullptr) {
  Vector4 numbers;
  int found = 0;
  const size_t at = tag.find(" " + attribute + "=\"");
  if (at != std::string::npos) {
    const size_t begin = at + attribute.size() + 3;
    const std::string text = tag.substr(begin, tag.find('"', begin) - begin);
    const char* next = text.c_str();
    while (found < 4) {
      while (*next == ' ' || *next == ',') ++next;
      char* end = nullptr;
      const float value = std::strtof(next, &end);
      if (end == next) break;
      numbers[found++] = value;
      next = end;
    }
  }
  if (count) *count = found;
  return numbers;
}

Picture FromSurface(SDL_Surface* surface) {
  if (!surface) return {};
  SDL_Surface* rgba = SDL_ConvertSurfaceFormat(surface, SDL_PIXELFORMAT_RGBA32, 0);
  SDL_FreeSurface(surface);
  if (!rgba) return {};
  Picture picture(rgba->w, rgba->h);
  for (int y = 0; y < rgba->h; ++y)
    std::memcpy(&picture.bytes[size_t(y) * rgba->w * 4], static_cast<uint8_t*>(rgba->pixels) + size_t(y) * rgba->pitch,
                size_t(rgba->w) * 4);
  SDL_FreeSurface(rgba);
  return picture;
}

uint64_t NextId() {
  static std::atomic<uint64_t> last{0};
  return ++last;
}

}  // namespace

Color32 Picture::At(int x, int y) const {
  if (x < 0 || y < 0 || x >= width || y >= height) return {};
  const uint8_t* p = &bytes[(size_t(y) * width + x) * 4];
  return {p[0], p[1], p[2], p[3]};
}

void Recolor::Apply(Picture& picture) const {
  for (size_t i = 0; i < picture.bytes.size(); i += 4) {
    uint8_t* dot = &picture.bytes[i];
    const int grey = std::min({dot[0], dot[1], dot[2]});
    const int r = dot[0] - grey, g = dot[1] - grey, b = dot[2] - grey;
    const auto mix = [&](uint8_t Color32::*part) {
      return uint8_t(std::min(255, grey + (r * (red.*part) + g * (green.*part) + b * (blue.*part)) / 255));
    };
    const uint8_t mixed[] = {mix(&Color32::r), mix(&Color32::g), mix(&Color32::b)};
    std::copy_n(mixed, 3, dot);
  }
}

Drawing Drawing::Open(const std::string& file) {
  Drawing drawing;
  drawing.file = file;
  drawing.id = NextId();
  if (!file.ends_with(".svg")) {
    const Picture picture = ReadPicture(file);
    drawing.size = {float(picture.width), float(picture.height)};
    return drawing;
  }
  const std::string tag = ReadFirstTag(file);
  const Vector4 box = Numbers(tag, "viewBox");
  const float width = Numbers(tag, "width").x, height = Numbers(tag, "height").x;
  drawing.size = {width > 0 ? width : box.z, height > 0 ? height : box.w};
  drawing.border = Numbers(tag, "data-border");
  int count = 0;
  const Vector4 pivot = Numbers(tag, "data-pivot", &count);
  if (count == 2) drawing.pivot = {pivot.x, pivot.y};
  if (const float units = Numbers(tag, "data-units").x; units > 0) drawing.unitsPerWorldUnit = units;
  return drawing;
}

Picture Drawing::Paint(int width, int height) const {
  if (!file.ends_with(".svg")) return ReadPicture(file);
  const std::string svg = Palette::ResolveInDrawing(ReadWholeFile(file).value_or(""));
  SDL_RWops* source = SDL_RWFromConstMem(svg.data(), static_cast<int>(svg.size()));
  if (!source) return {};
  Picture picture = FromSurface(IMG_LoadSizedSVG_RW(source, width, height));
  SDL_RWclose(source);
  return picture;
}

bool SavePng(const Picture& picture, const std::string& file) {
  if (picture.IsEmpty()) return false;
  SDL_Surface* surface =
      SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint8_t*>(picture.bytes.data()), picture.width, picture.height, 32,
                                         picture.width * 4, SDL_PIXELFORMAT_RGBA32);
  const bool saved = surface && IMG_SavePNG(surface, file.c_str()) == 0;
  SDL_FreeSurface(surface);
  return saved;
}

Picture ReadPicture(const std::string& file) { return FromSurface(IMG_Load(file.c_str())); }

}  // namespace engine
