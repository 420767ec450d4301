#pragma once
#include "engine/object/Struct.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Image.h"
#include "game/core/Core.h"

namespace gearlock {

struct AssetModel {
  Ref<Sprite> AssetImage;
  std::string AssetValue;
  ENGINE_STRUCT(AssetModel, AssetImage, AssetValue)
};

/// Shows the sprite that its list gives for a value, and none for a value that isn't listed.
class AssetChanger : public Component {
  ENGINE_CLASS(AssetChanger, Component)

 public:
  void SetValue(const std::string& value);
  void Refresh();
  Ref<Image> GetImage() const { return TargetImage; }
  Ref<SpriteRenderer> GetSpriteRenderer() const { return TargetSpriteRenderer; }

  bool IsAutoRefresh = true;
  Ref<Image> TargetImage;
  Ref<SpriteRenderer> TargetSpriteRenderer;
  bool IsAutoDetectTarget = true;  // empty targets are looked for beside it
  bool IsAutoSetNativeSize = false;
  std::string AssetValue;

 private:
  void OnWake() override { DetectTargets(); }
  void DetectTargets();

  List<AssetModel> _provider;
};

}  // namespace gearlock
