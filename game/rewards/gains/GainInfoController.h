#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

class GainInfoView;

/// Shows gains one card after the other. The last card stays until it is hidden.
class GainInfoController : public Component {
  ENGINE_CLASS(GainInfoController, Component)

 public:
  void ShowProjectilePopUp(List<std::string> projectilesID, Callback<void()> onFinished = {});
  void ShowModifierPopUp(List<std::string> modifiersID, Callback<void()> onFinished = {});
  void HideProjectilePopUp();
  void HideModifierPopUp();

 private:
  ASSET(SceneObject, ProjectileTemplate, "/UI/ItemGain/Prefab_Projectile_Gain_View");
  ASSET(SceneObject, ModifierTemplate, "/UI/ItemGain/Prefab_Modifier_Gain_View");

  Ref<GainInfoView> MakeView(const Ref<SceneObject>& viewTemplate);
  static void ShowEach(Ref<GainInfoView> view, List<std::string> ids, Callback<void()> onFinished);

  Ref<SceneObject> _viewPivot;  // the own object unless set
  Ref<GainInfoView> _projectileGainView, _modifierGainView;
};

}  // namespace gearlock
