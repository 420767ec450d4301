#pragma once
#include "game/core/Core.h"

namespace gearlock {

class CharacterController;
class ConnectibleDirection;
class GrabableComponent;

/// Shows which way a carried belt piece would run.
class GridVisualArrow : public Component {
  ENGINE_CLASS(GridVisualArrow, Component)

 public:
  void SetVisual(Ref<ConnectibleDirection> dirFrom, Ref<ConnectibleDirection> dirTo, bool isNextConnected,
                 bool isPrevConnected);
};

/// A character's floor cursor: the cell where the held item would go, the throw's arc and its range.
class GridVisualTester : public Component {
  ENGINE_CLASS(GridVisualTester, Component)

 public:
  void InitBaseColor(Color baseColor);
  void SetVisualActive(bool isActive);
  void SetPosition(Vector3 position, bool client_push);
  void UpdateThrowHologram(Vector3 targetPosition, Ref<GrabableComponent> thrownItem);
  void EnableThrowIndicator(bool isEnabled, bool client_push);
  void SetThrowIndicator(Vector3 initialPosition, Vector3 targetPosition, bool client_push);
  void ShowThrowLimitIndicator(Vector3 centerPosition, int throwLimitDistance);
  void ShowDefaultLine();

  Ref<CharacterController> characterController;
  Ref<GridVisualArrow> gridVisualArrow;
  bool isAllowToShownInNetwork = false;  // in a session: the character is this peer's
};

}  // namespace gearlock
