#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Slides open when it is unlocked or when enough seals are released.
class Door : public Component {
  ENGINE_CLASS(Door, Component)

 public:
  void Unlock() { SetOpening(true); }
  void Lock() { SetOpening(false); }
  void Unseal();
  void Seal();

 private:
  void OnUpdate() override;
  void SetOpening(bool opens);

  int sealsForUnlocking = 1;
  Ref<SceneObject> _doorRenderer, _doorCollision;
  Vector3 _openPosition;
  float _openAnimationTime = 1;  // seconds
  float _openThreshold = 0.5f;   // share from which the way is free
  WiredEvent<> _onOpening;

  int seal = 0;
  bool isOpening = false;
  float openOffset = 0;
};

}  // namespace gearlock
