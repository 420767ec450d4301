#pragma once
#include <cstdint>
#include <unordered_map>
#include <vector>

#include "engine/scene/Routine.h"

namespace engine {

/// Resumes the routines of a running game at their places in the frame, in the order in which they were started.
class RoutineScheduler {
 public:
  ~RoutineScheduler();

  /// `owner` is null for routines of the running game itself.
  void Start(const Routine& routine, Component* owner);
  void StopAll(Component& owner);
  /// Adds those that run on the owner now.
  void Gather(const Component& owner, std::vector<Routine>& routines);
  /// Ends all of them before any code runs that waits for one.
  static void StopTogether(const std::vector<Routine>& routines);

  void RunFrame();
  void RunPhysicsStep();
  void RunEndOfFrame();
  int Count() const { return static_cast<int>(_running.size()); }

  static RoutineScheduler& Current();

 private:
  friend struct Routine::promise_type;
  friend class Routine;
  template <class IsReady>
  void Run(IsReady isReady);
  static void Resume(RoutineState& state);
  static void Stop(RoutineState& state);
  static void End(RoutineState& state);

  struct Entry {
    Routine routine;
    double sleepsUntil = 0;  // scaled time; so long nobody has to look at the routine itself
  };
  std::vector<Entry> _running;
  bool _hasEnded = false;  // some of them
  std::unordered_map<const Component*, std::vector<RoutineState*>> _byOwner;
  int _pass = 0;
  bool _hasPhysicsWaits = false, _hasEndOfFrameWaits = false;  // few routines ever wait for these
};

}  // namespace engine
