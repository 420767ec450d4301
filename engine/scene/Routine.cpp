#include "engine/scene/Routine.h"

#include <algorithm>

#include "engine/object/Log.h"
#include "engine/scene/Component.h"
#include "engine/scene/Game.h"
#include "engine/scene/RoutineScheduler.h"
#include "engine/scene/Time.h"

namespace engine {

/// Outlives the coroutine's frame, so that a handle of an ended routine is safe to ask.
struct RoutineState {
  enum class Status : uint8_t { Unstarted, Running, Ended };

  int references = 0;
  Status status = Status::Unstarted;
  bool isExecuting = false;
  bool isStopped = false;
  std::coroutine_handle<Routine::promise_type> frame;
  RoutineScheduler* scheduler = nullptr;
  Component* owner = nullptr;
  Wait wait;
  uint64_t waitingSince = 0;
  double waitingUntil = 0;
  Routine awaited;                // the routine that this one waits for
  bool awaitedIsOwnPart = false;  // it was started by the wait and is stopped with this one
  std::vector<RoutineState*> waiters;

  ~RoutineState() {
    if (frame) frame.destroy();
  }
};

Routine::Routine(RoutineState* state) : _state(state) {
  if (_state) ++_state->references;
}
Routine::Routine(const Routine& other) : Routine(other._state) {}
Routine::~Routine() {
  if (_state && --_state->references == 0) delete _state;
}
bool Routine::IsDone() const { return !_state || _state->status == RoutineState::Status::Ended; }
bool Routine::IsRunning() const { return _state && _state->status == RoutineState::Status::Running; }
void Routine::Stop() const {
  Routine keep = *this;
  if (_state) RoutineScheduler::Stop(*_state);
}

Routine Routine::promise_type::get_return_object() {
  state = new RoutineState;
  state->frame = std::coroutine_handle<promise_type>::from_promise(*this);
  return Routine(state);
}

void Routine::promise_type::unhandled_exception() {
  const Object* object = state->owner;
  if (!object) object = dynamic_cast<Object*>(_object);
  if (object) {
    ComponentHooks::Report(*object, "a routine");
    return;
  }
  try {
    throw;
  } catch (const std::exception& error) {
    LogError(std::string("Error in a routine of the game: ") + error.what());
  } catch (...) {
    LogError("Unknown error in a routine of the game");
  }
}

bool Routine::promise_type::Awaiter::await_ready() {
  if (state->isStopped) return false;  // here it ends, whatever it would wait for
  if (wait.kind == Wait::Kind::Condition && wait.condition()) return !state->isStopped;
  const Time& time = Time::Current();
  state->waitingSince = time.frame;
  // A tolerance, because the clock adds up many small steps.
  constexpr double kTolerance = 1e-5;
  if (wait.kind == Wait::Kind::Seconds) state->waitingUntil = time.now + wait.amount - kTolerance;
  if (wait.kind == Wait::Kind::RealSeconds) state->waitingUntil = time.unscaledNow + wait.amount - kTolerance;
  if (wait.kind == Wait::Kind::PhysicsStep || wait.kind == Wait::Kind::EndOfFrame)
    wait.amount = state->scheduler->_pass;  // that pass is over for it
  if (wait.kind == Wait::Kind::PhysicsStep) state->scheduler->_hasPhysicsWaits = true;
  if (wait.kind == Wait::Kind::EndOfFrame) state->scheduler->_hasEndOfFrameWaits = true;
  state->wait = std::move(wait);
  return false;
}

bool Routine::promise_type::RoutineAwaiter::await_ready() {
  if (state->isStopped) return false;
  if (awaited.IsDone()) return true;
  state->awaitedIsOwnPart = !awaited.IsRunning();
  if (state->awaitedIsOwnPart) {
    RoutineScheduler::Current().Start(awaited, state->owner);
    if (awaited.IsDone()) return !state->isStopped;
  }
  awaited._state->waiters.push_back(state);
  state->awaited = awaited;
  return false;
}

RoutineScheduler& RoutineScheduler::Current() { return Game::Current().Routines(); }

RoutineScheduler::~RoutineScheduler() {
  for (const Entry& entry : _running) entry.routine._state->isStopped = true;
  for (const Entry& entry : std::vector(_running)) entry.routine.Stop();
}

void RoutineScheduler::Start(const Routine& routine, Component* owner) {
  RoutineState* state = routine._state;
  if (!state || state->status != RoutineState::Status::Unstarted) return;
  state->status = RoutineState::Status::Running;
  state->owner = owner;
  state->scheduler = this;
  if (owner) {
    ++owner->_routineCount;
    _byOwner[owner].push_back(state);
  }
  _running.push_back({routine});
  Resume(*state);
}

void RoutineScheduler::Resume(RoutineState& state) {
  Routine keep(&state);
  state.isExecuting = true;
  state.frame.resume();
  state.isExecuting = false;
  if (state.frame.done() || state.isStopped) End(state);
}

void RoutineScheduler::End(RoutineState& state) {
  if (state.status == RoutineState::Status::Ended) return;
  Routine keep(&state);
  state.status = RoutineState::Status::Ended;
  state.scheduler->_hasEnded = true;
  if (state.owner) {
    std::erase(state.scheduler->_byOwner[state.owner], &state);
    if (--state.owner->_routineCount == 0) state.scheduler->_byOwner.erase(state.owner);
  }
  state.owner = nullptr;
  if (state.awaited) {
    std::erase(state.awaited._state->waiters, &state);
    Routine part = std::exchange(state.awaited, {});
    if (state.awaitedIsOwnPart) part.Stop();
  }
  state.wait = {};
  std::exchange(state.frame, {}).destroy();
  std::vector<Routine> waiters;
  for (RoutineState* waiter : std::exchange(state.waiters, {})) waiters.push_back(Routine(waiter));
  for (Routine& waiter : waiters) {
    if (!waiter.IsRunning() || waiter._state->isStopped || !(waiter._state->awaited == keep)) continue;
    waiter._state->awaited = {};
    Resume(*waiter._state);
  }
}

void RoutineScheduler::Stop(RoutineState& state) {
  if (state.status == RoutineState::Status::Ended) return;
  if (state.status == RoutineState::Status::Unstarted) {
    state.status = RoutineState::Status::Ended;
    std::exchange(state.frame, {}).destroy();
    return;
  }
  state.isStopped = true;
  if (!state.isExecuting) End(state);
}

void RoutineScheduler::StopAll(Component& owner) {
  std::vector<Routine> routines;
  Gather(owner, routines);
  StopTogether(routines);
}

void RoutineScheduler::Gather(const Component& owner, std::vector<Routine>& routines) {
  if (owner._routineCount == 0) return;
  for (RoutineState* state : _byOwner[&owner]) routines.push_back(Routine(state));
}

void RoutineScheduler::StopTogether(const std::vector<Routine>& routines) {
  // First all are marked, or the end of one would resume another that waits for it.
  for (const Routine& routine : routines) routine._state->isStopped = true;
  for (const Routine& routine : routines) Stop(*routine._state);
}

template <class IsReady>
void RoutineScheduler::Run(IsReady isReady) {
  const double now = Time::Current().now;
  ++_pass;
  for (size_t i = 0, count = _running.size(); i < count; ++i) {
    if (now < _running[i].sleepsUntil) continue;
    Routine routine = _running[i].routine;
    RoutineState& state = *routine._state;
    if (state.status != RoutineState::Status::Running || state.isExecuting || state.awaited) continue;
    bool ready = false;
    try {
      ready = isReady(state);
    } catch (...) {
      state.frame.promise().unhandled_exception();  // in the condition that it waits for
      Stop(state);
      continue;
    }
    if (ready)
      Resume(state);
    else if (state.wait.kind == Wait::Kind::Seconds)
      _running[i].sleepsUntil = state.waitingUntil;
  }
  if (std::exchange(_hasEnded, false))
    std::erase_if(_running, [](const Entry& entry) { return entry.routine.IsDone(); });
}

void RoutineScheduler::RunFrame() {
  const Time& time = Time::Current();
  Run([&](RoutineState& state) {
    if (state.waitingSince >= time.frame) return false;
    switch (state.wait.kind) {
      case Wait::Kind::Frames:
        return time.frame >=
               state.waitingSince + std::max<uint64_t>(1, static_cast<uint64_t>(std::max(0.0, state.wait.amount)));
      case Wait::Kind::Seconds:
        return time.now >= state.waitingUntil;
      case Wait::Kind::RealSeconds:
        return time.unscaledNow >= state.waitingUntil;
      case Wait::Kind::Condition: {
        std::function<bool()> condition = state.wait.condition;  // it may stop its own routine
        return condition() && state.status == RoutineState::Status::Running;
      }
      default:
        return false;
    }
  });
}
void RoutineScheduler::RunPhysicsStep() {
  if (!std::exchange(_hasPhysicsWaits, false)) return;
  Run([&](RoutineState& state) { return state.wait.kind == Wait::Kind::PhysicsStep && state.wait.amount < _pass; });
}
void RoutineScheduler::RunEndOfFrame() {
  if (!std::exchange(_hasEndOfFrameWaits, false)) return;
  Run([&](RoutineState& state) { return state.wait.kind == Wait::Kind::EndOfFrame && state.wait.amount < _pass; });
}

}  // namespace engine
