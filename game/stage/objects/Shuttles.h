#pragma once
#include "game/core/Core.h"

namespace gearlock {

// Level objects that go from stop to stop over the mesh, for ever.

/// Begins where it stands, and after its last stop drives or jumps back there.
class MerchantTrain : public Component {
  ENGINE_CLASS(MerchantTrain, Component)

 public:
  /// Does nothing while it runs.
  void StartTrain();

 private:
  void OnStart() override;
  Routine TrainCoroutine();

  List<Vector3> trainStops;  // in the world
  bool isLooping = true;

  List<Vector3> trainStopsList;
  int currentStop = 0;
  Routine _drive;
};

struct PlatformBugStop {
  Vector3 position;        // in the world
  float stopDuration = 0;  // seconds
  ENGINE_STRUCT(PlatformBugStop, position, stopDuration)
};

/// Begins at its first stop, and rests at each.
class PlatformBug : public Component {
  ENGINE_CLASS(PlatformBug, Component)

 public:
  /// Does nothing while it runs.
  void StartMoving();

 private:
  void OnStart() override;
  Routine MoveCoroutine();
  void ShowMoving(bool isMoving);

  List<PlatformBugStop> bugStops;

  int currentStop = 0;
  Routine _walk;
};

}  // namespace gearlock
