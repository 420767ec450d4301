#pragma once
#include "game/replication/mirrors/ViewMirror.h"

namespace engine {
class Image;
}

namespace gearlock {

class ProjectileBlueprintItemView;

/// One card of the blueprint queue. A client's copy is a card itself, which lies in that client's own strip.
class BlueprintItemViewNetwork : public ViewMirror {
  ENGINE_CLASS(BlueprintItemViewNetwork, ViewMirror)

 public:
  void RpcSetTriggerAnim(std::string triggerName);

 private:
  void CacheComponents(SceneObject& view) override;
  void Sync(SceneObject& view) override;
  void SyncPlace(SceneObject& view);
  void SyncIcon(Replicated<NetworkText<64>>& name, const Ref<Image>& icon);

  Replicated<Vector3> HostPosition, HostRotation, HostScale;
  Replicated<Color> ImageParentColor, IngredientColor1, IngredientColor2, EmblemColor1, EmblemColor2;
  Replicated<NetworkText<64>> AmmoImageName, ingridientIcon1, ingridientIcon2;
  Replicated<Color> AmmoImageColor, _ammoOutline, ingridientColor1, ingridientColor2;
  Replicated<bool> isMoving;
  Replicated<bool> _hasLeft;

  Ref<ProjectileBlueprintItemView> _card;
};

}  // namespace gearlock
