#pragma once
#include "game/core/Core.h"

namespace engine {
class Animator;
class SpriteRenderer;
}  // namespace engine

namespace gearlock {

class AtlasPicker;
class ItemResDataVar;
class ItemResourceData;
class PlayerDataSet;
class TankData;

/// Sorts all that is drawn below it among the portraits.
class VNSetupRenderer : public Component {
  ENGINE_CLASS(VNSetupRenderer, Component)

 public:
  /// Also puts it before the cutscene camera.
  static void MoveToVNLayer(SceneObject& object);

 private:
  void OnStart() override;
};

/// The heroes of those who play, a portrait in each slot.
class VNPlayerCharacters : public Component {
  ENGINE_CLASS(VNPlayerCharacters, Component)

 public:
  // On its own animator and on the portraits'.
  void SetAnimatorTrigger(std::string paramName);
  void SetAnimatorBool(std::string paramName, bool paramVal);

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  List<Ref<Animator>> Animators() const;

  Ref<PlayerDataSet> activePlayerDataSet;  // the game's own unless set
  List<Ref<SceneObject>> characterSlots;
  List<Ref<SceneObject>> _portraits;
};

/// The tank of one side of the battle.
class VNTank : public Component {
  ENGINE_CLASS(VNTank, Component)

 public:
  Ref<SceneObject> tankObject;
  Ref<Animator> animator;

 private:
  void OnWake() override;

  Ref<TankData> displayerTank;
};

/// The projectile that a variable holds.
class VNCurrentProjectile : public Component {
  ENGINE_CLASS(VNCurrentProjectile, Component)

 private:
  void OnStart() override { OnUpdate(); }
  void OnUpdate() override;

  Ref<ItemResDataVar> _currentSelectedItem;
  Ref<AtlasPicker> _atlasPicker;
  Ref<SpriteRenderer> _preview;  // optional; stands in until there is a projectile
  Ref<ItemResourceData> displayedData;
};

}  // namespace gearlock
