#pragma once
#include "engine/math/Gradient.h"
#include "game/battle/hud/UICharHealthController.h"

namespace engine {
class Image;
}

namespace gearlock {

/// The bar above a hero. With a fifth of their health or less it glows red.
class UICharHealthView : public View<UICharHealthModel> {
  ENGINE_CLASS(UICharHealthView, BaseView)

 public:
  void Init(Shared<UICharHealthModel> model);
  void Invalidate() override;
  /// Not for a hero who can't lose health.
  void Activate() override;
  void Deactivate() override { ShowImages(false); }
  void UpdateHealthFill();

 private:
  void OnEnabled() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnDisabled() override { Unsubscribe(); }
  void Unsubscribe();
  void ShowImages(bool areShown);

  Gradient healthColorGradation;
  Ref<Image> healthFill, healthFrame, healthRedBG, healthRedGlow;
  float yOffsetFromCharacter = 0;  // in the world

  Shared<UICharHealthModel> _heard;
  bool isDying = false;
  float glowTimer = 0;
};

}  // namespace gearlock
