#pragma once
#include "game/core/Core.h"

namespace engine {
class Button;
}  // namespace engine

namespace gearlock {

class Weapon;

/// Switches for trying out how heroes handle. The one for skidding holds for the whole game.
class TestCanvasDebuger : public Component {
  ENGINE_CLASS(TestCanvasDebuger, Component)

 public:
  static bool IsSkiddingEnabled() { return !*_isSkiddingDisabled; }
  static void ToggleSkidding() { _isSkiddingDisabled = IsSkiddingEnabled(); }

  void SetCanvasOn(bool isOn);

 private:
  void OnStart() override;
  void OnAttackLoop();
  void OnSkid();
  void OnStagger();
  void OnSkillPrepMana();

  static inline GameLocal<bool> _isSkiddingDisabled;

  bool isAttackLooping = false;
  Ref<Button> attackLoopToggle, skidAnimationToggle, enemyStaggerToggle, skillPrepRegenMana;
  List<Ref<Weapon>> playerWeapons;  // none: those of all heroes
  List<Ref<SceneObject>> canvases;
};

}  // namespace gearlock
