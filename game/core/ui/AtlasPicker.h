#pragma once
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Image.h"
#include "game/core/Core.h"

namespace gearlock {

/// Shows the sprite of a name in an atlas.
class AtlasPicker : public Component {
  ENGINE_CLASS(AtlasPicker, Component)

 public:
  Ref<SpriteAtlas> Atlas() const { return _atlas; }
  const std::string& AssetName() const { return _assetName; }
  Ref<SpriteRenderer> GetSprite() const { return _spriteRenderer; }

  void ChangeAtlas(Ref<SpriteAtlas> newAtlas) { _atlas = newAtlas; }
  /// From the folder "Atlas".
  void ChangeAtlas(const std::string& newAtlasName);
  void RemoveCurrentAtlas() { _atlas = nullptr; }

  virtual void ChangeSprite(const std::string& newSpriteName);
  /// Without an atlas the picture stays; a name that the atlas lacks clears it.
  virtual void ApplySprite();
  virtual void RemoveSprite();
  virtual void ApplyColor(Color newTint);

 private:
  void OnStart() override;
  Ref<SpriteRenderer> Target();

  Ref<SpriteAtlas> _atlas;
  std::string _assetName;
  Ref<SpriteRenderer> _spriteRenderer;  // the one beside it unless set
  bool _applyOnStart = true;
  bool _autoApply = true;  // a new name shows at once
};

/// The same for an image on a screen.
class AtlasUIPicker : public AtlasPicker {
  ENGINE_CLASS(AtlasUIPicker, AtlasPicker)

 public:
  Ref<Image> GetImage();

  void ApplySprite() override;
  void RemoveSprite() override;
  void ApplyColor(Color newTint) override;
  /// To the sprite's own size, within the limit if there is one.
  void AutoResize();

 private:
  bool _autoResize = false;
  Ref<Image> _image;  // the one beside it unless set
  bool _resizeHasMaxSize = false;
  Vector2 _resizeMaxSize;
};

class ImageResizer {
 public:
  /// Shrinks until it fits, keeping the aspect; never enlarges.
  static Vector2 ResizeByMax(Vector2 resizeMaxSize, Vector2 originalSize);
};

}  // namespace gearlock
