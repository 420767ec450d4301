#pragma once
#include "game/core/AssetPath.h"
#include "game/core/ui/BaseView.h"

namespace gearlock {

class GenericObjectGainView;

/// Reveals what research has found.
class GenericObjectGainController : public BaseView {
  ENGINE_CLASS(GenericObjectGainController, BaseView)

 public:
  void ShowGainMod(const std::string& modID);
  void ShowGainProjectile(const std::string& projectileID);
  /// With the picture and texts that the view has been given.
  void ShowPartGainAnimation(Callback<void()> onFinished = {});
  void Hide();
  /// Made on first use.
  Ref<GenericObjectGainView> View();

 private:
  // clang-format off
  ASSET(SceneObject, ViewTemplate, "/UI/ItemGain/Prefab_UI_ItemUnlocked");
  ASSET(GameEvent, EndTrigger, "EventTrigger/UI/Result Screen/Tank Part/Trigger_Global_TankPartGain_End");
  // clang-format on

  Ref<GenericObjectGainView> _genericObjectGainView;
};

}  // namespace gearlock
