#pragma once
#include <concepts>
#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <string_view>
#include <type_traits>
#include <utility>

#include "engine/object/Tracked.h"

namespace engine {

class Component;
class Routine;
struct RoutineState;

/// What a routine waits for.
struct Wait {
  enum class Kind : uint8_t { Frames, Seconds, RealSeconds, PhysicsStep, EndOfFrame, Condition };
  Kind kind = Kind::Frames;
  double amount = 1;
  std::function<bool()> condition;
};

inline Wait NextFrame() { return {Wait::Kind::Frames, 1, {}}; }
inline Wait Frames(int count) { return {Wait::Kind::Frames, static_cast<double>(count), {}}; }
/// Scaled time; 0 or fewer seconds cost one frame.
inline Wait Seconds(float seconds) { return {Wait::Kind::Seconds, seconds, {}}; }
inline Wait RealSeconds(float seconds) { return {Wait::Kind::RealSeconds, seconds, {}}; }
inline Wait NextPhysicsStep() { return {Wait::Kind::PhysicsStep, 0, {}}; }
inline Wait EndOfFrame() { return {Wait::Kind::EndOfFrame, 0, {}}; }
/// Goes on at once when the condition already holds.
inline Wait Until(std::function<bool()> condition) { return {Wait::Kind::Condition, 0, std::move(condition)}; }
inline Wait While(std::function<bool()> condition) {
  return {Wait::Kind::Condition, 0, [condition = std::move(condition)] { return !condition(); }};
}

/// Something with a result to come: a tween, a load, a request.
template <class T>
concept PendingResult = requires(const T& pending) {
  { pending.IsDone() } -> std::convertible_to<bool>;
};

/// A flow that takes time, written as one function: a coroutine member that takes values, never references.
///
/// It is made unstarted and runs once, on the component that starts it (Component::StartRoutine) or, when it is
/// awaited before that, as part of the routine that awaits it. Copies name the same routine.
class Routine {
 public:
  struct promise_type;

  Routine() = default;
  Routine(const Routine& other);
  Routine(Routine&& other) noexcept : _state(std::exchange(other._state, nullptr)) {}
  Routine& operator=(Routine other) noexcept {
    std::swap(_state, other._state);
    return *this;
  }
  ~Routine();

  /// False for an empty handle.
  explicit operator bool() const { return _state != nullptr; }
  /// Finished, stopped, or never there.
  bool IsDone() const;
  bool IsRunning() const;
  /// Without effect on a finished or empty one. A routine that stops itself runs on to its next wait.
  void Stop() const;
  bool operator==(const Routine& other) const { return _state == other._state; }

 private:
  friend class RoutineScheduler;
  friend struct RoutineState;
  explicit Routine(RoutineState* state);

  RoutineState* _state = nullptr;
};

struct Routine::promise_type {
  promise_type() = default;
  /// The object whose member function this is stays in memory as long as the routine exists.
  template <class Self, class... A>
  requires std::derived_from<std::remove_cvref_t<Self>, Tracked>
  explicit promise_type(Self& self, A&&...) : _object(const_cast<std::remove_cvref_t<Self>*>(&self)) {
    _object->Hold();
  }
  ~promise_type() {
    if (_object) _object->Release();
  }

  Routine get_return_object();
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception();

  struct Awaiter {
    RoutineState* state;
    Wait wait;
    bool await_ready();
    void await_suspend(std::coroutine_handle<>) {}
    void await_resume() {}
  };
  struct RoutineAwaiter {
    RoutineState* state;
    Routine awaited;
    bool await_ready();
    void await_suspend(std::coroutine_handle<>) {}
    void await_resume() {}
  };
  Awaiter await_transform(Wait wait) { return {state, std::move(wait)}; }
  RoutineAwaiter await_transform(Routine routine) { return {state, std::move(routine)}; }
  template <PendingResult T>
  requires(!std::same_as<std::remove_cvref_t<T>, Routine>) Awaiter await_transform(T&& pending) {
    return {state, Until([pending = std::forward<T>(pending)] { return pending.IsDone(); })};
  }

  RoutineState* state = nullptr;

 private:
  Tracked* _object = nullptr;
};

/// Whether a routine's parameter is still good after the first wait.
template <class T>
inline constexpr bool kOutlivesItsCall = !std::is_reference_v<T> && !std::is_same_v<T, std::string_view>;

}  // namespace engine

/// The first of a member function's parameters is its object, which the routine keeps.
template <class First, class... Others>
struct std::coroutine_traits<engine::Routine, First, Others...> {
  static_assert((engine::kOutlivesItsCall<First> ||
                 std::derived_from<std::remove_cvref_t<First>, engine::Tracked>)&&(engine::kOutlivesItsCall<Others> &&
                                                                                   ...),
                "A routine takes values: a reference or string_view would dangle after the first wait. For the same "
                "reason it is no lambda, and no member of a class that the engine doesn't track.");
  using promise_type = engine::Routine::promise_type;
};
