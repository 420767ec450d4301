/*
 * Looks up the sprite listed for a value and hands it to an image, a sprite renderer or both.
 * SetValue stores the value and, without auto refresh, leaves the drawing to a later Refresh.
 */
#include "game/core/ui/AssetChanger.h"

namespace gearlock {

DESCRIBE(AssetChanger) {
  FIELDS(IsAutoRefresh, TargetImage, TargetSpriteRenderer, IsAutoDetectTarget, IsAutoSetNativeSize, AssetValue,
         _provider);
  OPERATIONS(SetValue, Refresh);
}

void AssetChanger::DetectTargets() {
  if (!IsAutoDetectTarget) return;
  // A target that is already set is kept; only empty ones are looked up.
  if (!TargetImage) TargetImage = Find<Image>();
  if (!TargetSpriteRenderer) TargetSpriteRenderer = Find<SpriteRenderer>();
}

void AssetChanger::SetValue(const std::string& value) {
  AssetValue = value;
  if (IsAutoRefresh) Refresh();
}

void AssetChanger::Refresh() {
  DetectTargets();  // screens are filled before they are first shown
  const int index = _provider.FindIndex([&](const AssetModel& entry) { return entry.AssetValue == AssetValue; });
  const Ref<Sprite> sprite = index < 0 ? nullptr : _provider[index].AssetImage;
  if (TargetImage) {
    TargetImage->SetSprite(sprite);
    // Comes after the sprite, from which the native size is taken.
    if (IsAutoSetNativeSize) TargetImage->SetNativeSize();
  }
  if (TargetSpriteRenderer) TargetSpriteRenderer->SetSprite(sprite);
}

}  // namespace gearlock
