#pragma once
#include "game/core/Core.h"

namespace gearlock {

class CharacterView;

/// Makes an arena of what a standing camera sees: gathers the crew in it, and keeps them there until it is released.
/// The first hero to enter its trigger begins that, or a boss or portal does. Each peer looks after its own heroes.
class LockedAreaCamera : public Component {
  ENGINE_CLASS(LockedAreaCamera, Component)

 public:
  /// With a triggerer the others are walked in.
  void ActivateArena(Ref<CharacterView> triggerer = {});
  void SetOnActivate(Callback<void()> listener) { onActivate += listener; }
  /// Unless it is activatable, its trigger stays spent.
  void DeactivateArena(bool isActivatable);
  void LimitPlayerMovement(Ref<CharacterView> character);

  bool activateOnStageEnter = false;

 private:
  void OnTriggerEntered(Collider& other) override;
  void OnUpdate() override;
  Routine Welcome(Ref<CharacterView> hero);
  Routine ArenaSetup(Ref<CharacterView> triggerer);
  Routine WalkIn(Ref<CharacterView> hero);
  void WarpIn(CharacterView& hero) const;
  bool IsInView(const CharacterView& hero) const;
  void MeasureBounds();
  Vector2 CorrectionAt(const Vector3& position) const;

  Vector3 cameraPosition;
  float cameraOrthographicSize = 0;  // 0 keeps that of the following camera
  bool disableTransition = false;    // heroes are warped in, not walked

  bool isActivated = false;
  Vector3 arenaCenter;
  float arenaBoundX = 0, arenaBoundYUpper = 0, arenaBoundYLower = 0;  // from the centre
  Chain<void()> onActivate;
  Routine _setup;
};

}  // namespace gearlock
