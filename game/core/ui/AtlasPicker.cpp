/*
 * Fetches a sprite by name from an atlas and puts it on a sprite renderer or, in the screen
 * variant, on an image. Changing the atlas alone leaves the picture as it is until the next
 * ApplySprite, which ChangeSprite calls itself when auto apply is on. The renderer or image is
 * looked up when first needed and then kept.
 */
#include "game/core/ui/AtlasPicker.h"

#include "engine/render/Sprite.h"
#include "engine/ui/Rectangle.h"

namespace gearlock {

DESCRIBE(AtlasPicker) {
  FIELDS(_atlas, _assetName, _spriteRenderer, _applyOnStart, _autoApply);
  OPERATIONS(ChangeSprite, ApplySprite, RemoveSprite, ApplyColor, RemoveCurrentAtlas);
  OVERLOAD(ChangeAtlas, void(const std::string&));
}

DESCRIBE(AtlasUIPicker) {
  FIELDS(_autoResize, _image, _resizeHasMaxSize, _resizeMaxSize);
  OPERATIONS(AutoResize);
}

void AtlasPicker::OnStart() {
  if (_applyOnStart) ApplySprite();
}

void AtlasPicker::ChangeAtlas(const std::string& newAtlasName) {
  // Asking for the atlas that is already held doesn't load it again.
  if (!_atlas || _atlas->Name() != newAtlasName) _atlas = AssetStore::Load<SpriteAtlas>("Atlas/" + newAtlasName);
}

void AtlasPicker::ChangeSprite(const std::string& newSpriteName) {
  _assetName = newSpriteName;
  if (_autoApply) ApplySprite();
}

void AtlasPicker::ApplySprite() {
  if (Target() && _atlas) _spriteRenderer->SetSprite(_atlas->GetSprite(_assetName));
}

void AtlasPicker::RemoveSprite() {
  if (Target()) _spriteRenderer->SetSprite({});
}

void AtlasPicker::ApplyColor(Color newTint) {
  if (_spriteRenderer) _spriteRenderer->SetColor(newTint);
}

Ref<SpriteRenderer> AtlasPicker::Target() {
  if (!_spriteRenderer) _spriteRenderer = Find<SpriteRenderer>();
  return _spriteRenderer;
}

Ref<Image> AtlasUIPicker::GetImage() {
  if (!_image) _image = Find<Image>();
  return _image;
}

// The base class's OnStart and ChangeSprite reach this override too, so they need no variant of
// their own.
void AtlasUIPicker::ApplySprite() {
  if (GetImage() && Atlas()) _image->SetSprite(Atlas()->GetSprite(AssetName()));
  if (_autoResize) AutoResize();
}

void AtlasUIPicker::RemoveSprite() {
  if (GetImage()) _image->SetSprite({});
}

void AtlasUIPicker::ApplyColor(Color newTint) {
  if (GetImage()) _image->SetColor(newTint);
}

void AtlasUIPicker::AutoResize() {
  if (!GetImage()) return;
  // Back to native size first, so that the limit is measured against the new sprite and not the
  // size left by the last one.
  _image->SetNativeSize();
  Rectangle& rectangle = _image->GetRectangle();
  if (_resizeHasMaxSize) rectangle.SetSize(ImageResizer::ResizeByMax(_resizeMaxSize, rectangle.Size()));
}

Vector2 ImageResizer::ResizeByMax(Vector2 resizeMaxSize, Vector2 originalSize) {
  // A limit of 100 by 100 and a size of 200 by 50 give shares of 0.5 and 1; the smaller one
  // applies to both sides, giving 100 by 25.
  const auto share = [](float most, float size) { return size > most && size > 0 ? most / size : 1; };
  return originalSize * std::min(share(resizeMaxSize.x, originalSize.x), share(resizeMaxSize.y, originalSize.y));
}

}  // namespace gearlock
