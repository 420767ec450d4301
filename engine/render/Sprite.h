#pragma once
#include <memory>

#include "engine/asset/Asset.h"
#include "engine/object/List.h"
#include "engine/object/Map.h"
#include "engine/render/Picture.h"

namespace engine {

struct IndexEntry;

/// A drawing from content/sprites. Its path is its place there, without the ending.
class Sprite : public Asset {
  ENGINE_CLASS(Sprite, Asset)

 public:
  static Ref<Sprite> Of(const std::string& file, const std::string& name);
  static std::unique_ptr<Asset> Import(const IndexEntry& entry);

  const Drawing& GetDrawing() const;
  /// In the drawing's own units, which images on screens take as their natural size.
  Vector2 Size() const { return GetDrawing().size; }
  /// In the world, about the pivot.
  Rect WorldRect() const;

 private:
  friend class SpriteAtlas;
  std::shared_ptr<const Drawing> _drawing;  // copies of a sprite share it
};

/// Sprites that are chosen by name. Content lists single ones or whole folders.
class SpriteAtlas : public DataAsset {
  ENGINE_CLASS(SpriteAtlas, DataAsset)

 public:
  /// A copy named with "(Clone)", the same one each time; none for an unknown name.
  Ref<Sprite> GetSprite(const std::string& name);
  /// Such copies of all, in order.
  List<Ref<Sprite>> GetSprites();
  int Count();

 private:
  void Open();

  List<std::string> folders;
  List<Ref<Sprite>> sprites;

  bool _isOpen = false;
  List<Ref<Sprite>> _all;
  Map<std::string, Ref<Sprite>> _copies;
};

/// The pictures that texts show with the sprite tag.
class GlyphSheet : public DataAsset {
  ENGINE_CLASS(GlyphSheet, DataAsset)

 public:
  /// By name, or by place when the name is empty. Null when there is none.
  const Drawing* Find(std::string_view name, int index);

 private:
  void Open();

  std::string folder;
  Map<std::string, Ref<Sprite>> glyphs;  // names that differ from their sprite's

  bool _isOpen = false;
  Map<std::string, Ref<Sprite>> _all;
};

}  // namespace engine
