#pragma once
#include "game/core/AssetPath.h"
#include "game/tank/belts/ConnectibleDirection.h"

namespace engine {
class MeshRenderer;
}

namespace gearlock {

class GameStageData;
class PipeStateChanger;

struct TankCannonIntakeDirectionData {
  Ref<ConnectibleDirection> direction;
  Ref<SceneObject> scrollTexture, connectible;  // shown while that entrance is open
  ENGINE_STRUCT(TankCannonIntakeDirectionData, direction, scrollTexture, connectible)
};

/// Opens those entrances of a cannon's intake that belts can reach on this stage. It looks only during its first
/// frames, while the stage is being built.
class TankCannonReactiveIntakeManager : public Component {
  ENGINE_CLASS(TankCannonReactiveIntakeManager, Component)

 public:
  void UpdateIntakeDirection() { isDirty = true; }
  /// Points at the open entrances while somebody carries a belt.
  void UpdateAbsoberIndicator();
  const ConnectibleDirections& ValidDirections() const { return validDirections; }

 private:
  void OnEnabled() override;
  void OnLateUpdate() override;
  void OnDisabled() override;

  void OnStageChange(Ref<GameStageData>) { UpdateIntakeDirection(); }
  bool IsOpen(const Ref<ConnectibleDirection>& side) const;
  void OpenEntrances();
  void MakeIndicators();

  ASSET(SceneObject, IndicatorTemplate, "/VFX/CannonEntranceIndicator");

  Ref<PipeStateChanger> baseStateChanger;
  List<TankCannonIntakeDirectionData> intakeDirections;
  Ref<MeshRenderer> light;
  Color lightColor = Color::White();

  bool isDirty = false;
  int nonCheckingCounter = 0;  // frames since it was enabled
  ConnectibleDirections validDirections;
  List<Ref<SceneObject>> _absorberIndicator;
};

}  // namespace gearlock
