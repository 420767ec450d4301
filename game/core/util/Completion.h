#pragma once
#include <memory>

#include "game/core/Core.h"

namespace gearlock {

/// A callback that notes its call, for a routine to wait on: `Work(done.Report()); co_await done;`
/// The call may come after the routine has ended.
class Completion {
 public:
  Callback<void()> Report() const {
    return [isDone = _isDone] { *isDone = true; };
  }
  bool IsDone() const { return *_isDone; }

 private:
  std::shared_ptr<bool> _isDone = std::make_shared<bool>(false);
};

}  // namespace gearlock
