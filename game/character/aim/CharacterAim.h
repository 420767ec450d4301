#pragma once
#include "game/core/Core.h"

namespace gearlock {

class CharacterView;
class PointPing;
class Pointing;
class Throwing;

/// How a hero shows places to others: with a throw, by pointing, and with the pings that stay on the floor.
class CharacterAim : public Record {
 public:
  explicit CharacterAim(Ref<CharacterView> hero);
  ~CharacterAim() override;
  void CleanUp();

  void StartThrowing();
  void StopThrowing();
  void ExitThrow();
  void StartPointing();
  void StopPointing();
  /// Marks a place on the floor in the hero's colour, on every peer.
  void PlacePing(Vector3 place);
  Ref<PointPing> CurrentActivePing();

 private:
  Ref<CharacterView> _hero;
  Shared<Throwing> _throwingActivity;
  Shared<Pointing> _pointingActivity;
  Ref<PointPing> _currentActivePing;
};

}  // namespace gearlock
