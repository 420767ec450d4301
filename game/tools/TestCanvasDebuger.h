#pragma once
#include "game/core/Core.h"

namespace engine {
class Button;
}  // namespace engine

namespace gearlock {

class Weapon;

/// Switches for trying out how heroes handle.
class TestCanvasDebuger : public Component {
  ENGINE_CLASS(TestCanvasDebuger, Component)

 public:
  void SetCanvasOn(bool isOn);

 private:
  void OnStart() override;
  void OnAttackLoop();
  void OnSkid();
  void OnStagger();
  void OnSkillPrepMana();

  bool isAttackLooping = false;
  Ref<Button> attackLoopToggle, skidAnimationToggle, enemyStaggerToggle, skillPrepRegenMana;
  List<Ref<Weapon>> playerWeapons;  // none: those of all heroes
  List<Ref<SceneObject>> canvases;
};

}  // namespace gearlock
