#pragma once
#include "game/core/Core.h"

namespace engine {
class Image;
class Rectangle;
}  // namespace engine

namespace gearlock {

class EnemyBehaviour;

/// A boss's wide health bar, with a second one that trails behind it. The boss drives it.
class BossHealthUI : public Component {
  ENGINE_CLASS(BossHealthUI, Component)

 public:
  void SetBoss(Ref<EnemyBehaviour> _boss) { boss = _boss; }
  void UpdateHealth();
  /// Ignored while it fades.
  void ToggleDisplay(bool toggle);

 private:
  void OnWake() override;
  void OnUpdate() override;
  Routine Fade(bool isShown);
  void SetOpacity(float opacity);

  Ref<Rectangle> healthBar, healthBarDecay;
  Ref<Image> backgroundBar;

  Ref<EnemyBehaviour> boss;
  float maxBarWidth = 0, defaultBGAlpha = 1;
  bool isVisible = false;
  Routine _fade;
};

}  // namespace gearlock
