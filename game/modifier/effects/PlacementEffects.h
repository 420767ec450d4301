#pragma once
#include "game/modifier/ModifierEffect.h"

namespace gearlock {

class StagePrefabReplacer;
class TankEnvironmentSet;

/// Puts an object on the floor when a stage is entered: in the place of a placeholder, or on any free cell when it can
/// be carried. In a session the host spawns one that has a NetworkObject; any other is copied on each peer.
class ModifierEffectStagePrefabInstantiator : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectStagePrefabInstantiator, ModifierEffect)
  void CheckContent(ContentFaults& faults) const override;
  void ExecuteEffectOnStage(Ref<GameStage> stage, Data data, Controller controller) override;
  Ref<StagePrefabReplacer> FindPlaceholder() const;
  void Replace(Ref<StagePrefabReplacer> target, Ref<SceneObject> objectTemplate, Ref<GameStage> stage) const;

  std::string prefabResourcePath;
  Vector2Int prefabSize;        // in cells
  bool isInteractible = false;  // players must be able to reach it
  bool isGrabablePrefab = false;
  Ref<TankEnvironmentSet> environmentItemSet;  // what gives way to it
};

/// Mounts an object on the tank's picture.
class ModifierEffectTankPrefabInstantiator : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectTankPrefabInstantiator, ModifierEffect)
  void CheckContent(ContentFaults& faults) const override;
  void ExecuteEffectOnModOnTank(Ref<ModifierOnTankController> holder, Data data, Controller controller) override;

  std::string prefabResourcePath, attachedBodyPart;
};

}  // namespace gearlock
