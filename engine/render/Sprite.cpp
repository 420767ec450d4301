#include "engine/render/Sprite.h"

#include "engine/asset/Assets.h"
#include "engine/data/WholeFile.h"
#include "engine/math/Palette.h"
#include "engine/object/ContentReport.h"
#include "engine/object/Describe.h"

namespace engine {

DESCRIBE(Sprite) {}
DESCRIBE(SpriteAtlas) { FIELDS(folders, sprites); }
DESCRIBE(GlyphSheet) { FIELDS(folder, glyphs); }

static const ImporterNode spriteImporter("sprites", ".svg", &Sprite::StaticClass, &Sprite::Import);

std::unique_ptr<Asset> Sprite::Import(const IndexEntry& entry) {
  std::string unknown;
  if (ContentReport::Current()) Palette::ResolveInDrawing(ReadWholeFile(entry.file).value_or(""), &unknown);
  if (!unknown.empty()) throw ContentError("the palette has no colour \"" + unknown + "\"", 1);

  auto sprite = std::make_unique<Sprite>();
  sprite->_drawing = std::make_shared<Drawing>(Drawing::Open(entry.file));
  return sprite;
}

Ref<Sprite> Sprite::Of(const std::string& file, const std::string& name) {
  Ref<Sprite> sprite = AssetStore::Create<Sprite>();
  sprite->_drawing = std::make_shared<Drawing>(Drawing::Open(file));
  sprite->SetName(name);
  return sprite;
}

const Drawing& Sprite::GetDrawing() const {
  static const Drawing none;
  return _drawing ? *_drawing : none;
}

Rect Sprite::WorldRect() const {
  const Drawing& drawing = GetDrawing();
  const Vector2 size = drawing.size / drawing.unitsPerWorldUnit;
  return {-size.x * drawing.pivot.x, -size.y * drawing.pivot.y, size.x, size.y};
}

void SpriteAtlas::Open() {
  if (_isOpen) return;
  const auto add = [&](const Ref<Sprite>& original) {
    if (!original) return;
    if (const Ref<Sprite> copy = GetSprite(original->Name()); !_all.Contains(copy)) _all.Add(copy);
  };
  for (int i = 0; i < sprites.Count(); ++i) add(sprites[i]);
  for (int i = 0; i < folders.Count(); ++i)
    for (const Ref<Sprite>& sprite : AssetStore::LoadFolder<Sprite>(folders[i])) add(sprite);
  _isOpen = true;
}

/// Loads no other sprite: the first one may be wanted in the middle of play.
Ref<Sprite> SpriteAtlas::GetSprite(const std::string& name) {
  if (const Ref<Sprite>* found = _copies.Find(name)) return *found;
  if (_isOpen || name.empty()) return {};
  const auto isWanted = [&](const Ref<Sprite>& sprite) { return sprite && sprite->Name() == name; };
  const int own = sprites.FindIndex(isWanted);
  Ref<Sprite> original = own >= 0 ? sprites[own] : Ref<Sprite>();
  for (int i = 0; i < folders.Count() && !isWanted(original); ++i)
    original = AssetStore::Load<Sprite>(folders[i] + "/" + name);
  if (!isWanted(original)) return {};
  const Ref<Sprite> copy = AssetStore::Copy(original);
  copy->_drawing = original->_drawing;
  _copies.Add(name, copy);
  return copy;
}

List<Ref<Sprite>> SpriteAtlas::GetSprites() {
  Open();
  return _all;
}

int SpriteAtlas::Count() {
  Open();
  return _all.Count();
}

void GlyphSheet::Open() {
  if (_isOpen) return;
  _isOpen = true;
  _all = glyphs;
  if (!folder.empty())
    for (const Ref<Sprite>& sprite : AssetStore::LoadFolder<Sprite>(folder))
      if (!_all.Contains(sprite->Name())) _all.Add(sprite->Name(), sprite);
}

const Drawing* GlyphSheet::Find(std::string_view name, int index) {
  Open();
  int place = 0;
  for (const auto& [key, sprite] : _all)
    if (name.empty() ? place++ == index : key == name) return sprite ? &sprite->GetDrawing() : nullptr;
  return nullptr;
}

}  // namespace engine
