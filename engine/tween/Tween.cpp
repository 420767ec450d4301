/*
 * Plays changes of values over time. A Tween or Sequence handle shares a TweenState, which Enter
 * puts on the system's list under a fresh turn number. AdvanceTweens adds the frame's seconds to
 * the listed states and calls MoveTo, which begins the tween once its delay is over, works out
 * loop and eased share, shows the value and runs the callbacks. Members of a sequence are skipped
 * there; their sequence moves them through MovePartsTo. Setters and callbacks may stop, complete
 * or restart tweens in the middle of a move, hence the repeated checks of status and turn.
 */
#include "engine/tween/Tween.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/math/Random.h"
#include "engine/object/Log.h"
#include "engine/scene/Game.h"
#include "engine/scene/Time.h"
#include "engine/tween/TweenSystem.h"

namespace engine {

ENGINE_SYSTEM_NODE(TweenSystem, 50)

/// One tween or sequence. Its time line runs from 0 through the delay and all loops.
struct TweenState {
  enum class Status : uint8_t { Playing, Paused, Ended };
  /// A member of a sequence: a tween, or a call without one.
  struct Part {
    double time;
    std::shared_ptr<TweenState> tween;
    Callback<void()> call;
    // Keeps a part from being moved or called again within a loop; RewindParts clears it for the
    // next one.
    bool isDone = false;
  };

  // Clocks add up many small steps; a wait of the same length must not end first.
  static constexpr double kTolerance = 1e-5;

  std::function<TweenValue()> get;
  std::function<void(const TweenValue&)> set;
  TweenValue start, end;
  Ref<Tracked> target;
  // Tells a tween that never had a target from one whose target is gone. Only the latter is lost.
  bool hasTarget = false;
  bool hasFrom = false;
  bool isTurn = false;  // values are quaternions
  bool isUnscaled = false;
  bool isSequence = false;
  bool isPart = false;  // a sequence moves it
  bool snaps = false;   // a shake shows whole numbers
  bool hasStarted = false;
  bool isAtEnd = false;  // shows its end value; what its callbacks ask for now must not begin the last step anew
  Status status = Status::Playing;
  Ease ease = Ease::OutQuad;
  Loop way = Loop::Restart;
  int loops = 1;
  double delay = 0, length = 0;  // of one loop
  // Counts the delay too.
  double elapsed = 0;
  uint64_t madeIn = 0;  // frame; time runs from the next one
  // Equal to the number in the list entry that counts. A restart enters the state under a new
  // number, which makes the older entry stale.
  uint64_t turn = 0;
  Chain<void()> onStart, onStep, onEnd;
  std::vector<Vector3> swings;  // offsets that a shake passes on its way back to its start

  std::vector<Part> parts;  // by time
  double lastStart = 0;     // of the part appended last
  // The loop that a sequence's parts stand in; MoveParts brings it up to the loop of the present
  // time.
  int loop = 0;

  bool IsEnded() const { return status == Status::Ended; }
  /// With its parts, which nobody moves any more.
  void End() {
    status = Status::Ended;
    for (const Part& part : parts)
      if (part.tween) part.tween->End();
  }
  bool IsLost() const { return hasTarget && !target; }
  // Without a length an endless tween would never get anywhere, so it counts as a single loop and
  // ends on its first move.
  bool IsEndless() const { return loops < 0 && length > 0; }
  int Loops() const { return loops < 0 ? 1 : std::max(loops, 1); }
  // The delay is spent once, not before every loop: 0.5 s of delay and 3 loops of 2 s make 6.5 s.
  double TotalLength() const { return delay + length * Loops(); }

  void Run(const Chain<void()>& calls) {
    if (!calls.IsEmpty()) Guard([&] { calls(); });
  }
  // Keeps an error from one tween away from the rest of the pass. MoveTo ends the tween on false;
  // Run ignores the result, so a failing callback does not stop it.
  template <class Function>
  bool Guard(Function&& function) {
    try {
      function();
      return true;
    } catch (...) {
      Report();
      return false;
    }
  }
  // To be called from a catch block only: the bare throw below raises the present error again to
  // learn its type, and without one it would terminate the program.
  void Report() {
    if (Ref<Object> object = target.As<Object>()) {
      ComponentHooks::Report(*object, "a tween");
      return;
    }
    try {
      throw;
    } catch (const std::exception& error) {
      LogError(std::string("Error in a tween: ") + error.what());
    } catch (...) {
      LogError("Unknown error in a tween");
    }
  }

  void Begin() {
    // Set before the callback, so that a Complete from onStart goes straight to the end instead of
    // beginning a second time.
    hasStarted = true;
    Run(onStart);
    // Checked after onStart, which may have killed the tween, destroyed its target or given it a
    // start through SetFrom.
    if (!IsEnded() && !IsLost() && get && !hasFrom) start = get();
  }

  // A share may leave 0 to 1: from 0 to 10, a share of 2.5 in the third incremental loop shows 25.
  // Exactly 1 sets the stored end itself, free of rounding.
  void Show(double share) {
    if (!set) return;
    if (!swings.empty()) {
      // With 4 swings a share of 0.6 gives place 2.4, which is an eased 0.4 of the way from
      // swings[1] to swings[2].
      const double place = share * static_cast<double>(swings.size());
      // A share of 1 gives a place one past the last swing, so the index is held at the last and
      // the part becomes 1.
      const size_t next = std::min(static_cast<size_t>(place), swings.size() - 1);
      const Vector3 from = next ? swings[next - 1] : Vector3();
      const float part = Evaluate(Ease::InOutSine, static_cast<float>(place - static_cast<double>(next)));
      const Vector3 offset = LerpUnclamped(from, swings[next], part);
      TweenValue value = start;
      // At a share of 1 no offset is added and nothing is rounded, so a shake ends on its exact
      // start value.
      for (int i = 0; i < 3 && share < 1; ++i) {
        value.parts[i] += offset[i];
        if (snaps) value.parts[i] = std::nearbyint(value.parts[i]);
      }
      set(value);
    } else if (share == 1) {
      set(end);
    } else if (isTurn) {
      // Mixing the four numbers one by one would not keep the quaternion at unit length.
      const Quaternion turned = SlerpUnclamped(Turned(start), Turned(end), static_cast<float>(share));
      set(Vector4(turned.x, turned.y, turned.z, turned.w));
    } else {
      TweenValue value;
      for (int i = 0; i < 4; ++i) value.parts[i] = start.parts[i] + (end.parts[i] - start.parts[i]) * share;
      set(value);
    }
  }
  static Quaternion Turned(const TweenValue& v) { return {v.Part(0), v.Part(1), v.Part(2), v.Part(3)}; }

  /// Moves to a time on its line. Ends itself there; an error in a getter or setter ends it too.
  void MoveTo(double time) {
    if (IsEnded()) return;
    if (IsLost()) return End();
    const double played = time - delay;
    // Still in the delay: nothing begins, and onStart has yet to run.
    if (played < -kTolerance) return;
    // A Restart from a callback changes the turn. Comparing with this copy keeps the present call
    // from ending the new run.
    const uint64_t ownTurn = turn;
    bool isOver = false;
    const bool isFine = Guard([&] {
      if (!hasStarted) Begin();
      if (IsEnded() || IsLost()) return;
      // Three loops of 2 s are over from 5.99999 s on. isAtEnd is set before the value is shown
      // because the setter itself may call Complete.
      isOver = isAtEnd = !IsEndless() && played >= length * Loops() - kTolerance;
      // With loops of 2 s, 5 s played is loop 2 at a share of 0.5. Within the tolerance, played
      // may be slightly below 0, hence the limits.
      int nowIn = length > 0 ? static_cast<int>(std::max(0.0, played) / length) : 0;
      double share = length > 0 ? std::clamp(played / length - nowIn, 0.0, 1.0) : 1;
      // Dividing at the very end would name a loop that doesn't exist: 6 s of three 2 s loops
      // gives loop 3 at share 0. It has to be loop 2 at share 1.
      if (isOver) {
        nowIn = Loops() - 1;
        share = 1;
      }
      if (isSequence) {
        MoveParts(nowIn, share);
        return;
      }
      // Odd loops run the share down, so two loops end at share 0, back on the start value.
      if (way == Loop::BackAndForth && nowIn % 2 == 1) share = 1 - share;
      const double eased = Evaluate(ease, static_cast<float>(share));
      Show(way == Loop::Incremental ? nowIn + eased : eased);
    });
    // An error, or a target destroyed during the move, ends the tween with neither onStep nor
    // onEnd.
    if (!isFine || IsLost()) End();
    if (IsEnded()) return;
    Run(onStep);
    if (!isOver || IsEnded() || turn != ownTurn) return;  // a callback may have started it anew
    // Ending comes before onEnd, so that a Restart from that callback stands: nothing after it
    // touches the status.
    End();
    if (!IsLost()) Run(onEnd);
  }

  // A long step may pass over whole loops. The parts are first taken to the end of each of them,
  // so that their calls are made, and are then rewound unless the next loop goes back over them.
  void MoveParts(int nowIn, double share) {
    while (loop < nowIn && !IsEnded()) {
      MovePartsTo(IsBackwards() ? 0 : length);
      ++loop;
      if (way != Loop::BackAndForth) RewindParts();
    }
    if (IsEnded()) return;
    const double eased = Evaluate(ease, static_cast<float>(share));
    // MoveTo does not turn the share round for sequences, so it happens here: on the way back
    // through 4 s, an eased share of 0.25 is second 3.
    MovePartsTo(length * (IsBackwards() ? 1 - eased : eased));
  }
  bool IsBackwards() const { return way == Loop::BackAndForth && loop % 2 == 1; }
  void MovePartsTo(double time) {
    // Goes from last to first: where two parts set the same value, the earlier one has the last
    // word, as the later one would only show its start before its time.
    if (IsBackwards()) {
      // Only what is shown goes back; calls were made on the way there.
      for (size_t i = parts.size(); i-- > 0;)
        if (parts[i].tween && parts[i].tween->hasStarted) parts[i].tween->ShowAt(time - parts[i].time);
      return;
    }
    for (size_t i = 0; i < parts.size() && !IsEnded(); ++i) {
      if (parts[i].isDone || time < parts[i].time - kTolerance) continue;
      if (parts[i].tween) {
        // A copy, since a callback may add parts to this sequence and make the vector move its
        // storage.
        const std::shared_ptr<TweenState> part = parts[i].tween;
        part->MoveTo(time - parts[i].time);
        parts[i].isDone = part->IsEnded();
      } else {
        // Marked before the call, so that a call which completes the sequence is not made again
        // from within itself.
        parts[i].isDone = true;
        const Callback<void()> call = parts[i].call;
        Guard([&] { call(); });
      }
    }
  }
  // Shows the value of a time without touching status, clock or callbacks. Times outside the line
  // are clamped: before the delay is over the start value shows.
  void ShowAt(double time) {
    if (IsLost() || isSequence) return;
    Guard([&] {
      // The lower limit on the length avoids a division by 0 for a tween without one.
      const double played =
          std::clamp((time - delay) / std::max(length, kTolerance), 0.0, static_cast<double>(Loops()));
      // At the end of three loops played is 3, which becomes loop 2 at share 1.
      const int nowIn = std::min(static_cast<int>(played), Loops() - 1);
      const double share = way == Loop::BackAndForth && nowIn % 2 == 1 ? 1 - (played - nowIn) : played - nowIn;
      Show(Evaluate(ease, static_cast<float>(share)) + (way == Loop::Incremental ? nowIn : 0));
    });
  }

  /// Back to the start of its line, with the start values in place.
  void Rewind() {
    RewindParts();
    // Before the tween has started there may be no start value to put back.
    if (hasStarted && !IsLost() && set) Guard([&] { set(start); });
    hasStarted = isAtEnd = false;
    elapsed = 0;
    loop = 0;
    status = Status::Playing;
  }
  void RewindParts() {
    // Last to first, so that where several parts change the same value, the start value of the
    // earliest is put in place last. Rewind also sets ended parts to Playing; otherwise MoveTo
    // would pass them over in the next loop.
    for (size_t i = parts.size(); i-- > 0;) {
      parts[i].isDone = false;
      if (parts[i].tween) parts[i].tween->Rewind();
    }
  }

  // Goes through MoveTo, so a tween still in its delay runs onStart and reads its start value
  // before it shows the end.
  void Complete() {
    if (IsEnded() || isAtEnd) return;
    if (IsEndless())
      End();
    else
      MoveTo(TotalLength());
  }
};

TweenSystem& TweenSystem::Current() { return Game::Current().Get<TweenSystem>(); }

void TweenSystem::Enter(const std::shared_ptr<TweenState>& tween) {
  // State and entry get the same new number; an entry left from an earlier run no longer matches
  // and is dropped in the next pass.
  tween->turn = ++_turns;
  tween->madeIn = Time::Current().frame;
  _playing.push_back({tween, tween->turn});
}

void TweenSystem::AdvanceTweens() {
  const Time& time = Time::Current();
  // The count is taken beforehand, so tweens that callbacks add wait for the next pass. The index
  // and the copied pointer hold when the list grows and moves its storage.
  for (size_t i = 0, count = _playing.size(); i < count; ++i) {
    const std::shared_ptr<TweenState> tween = _playing[i].tween;
    if (tween->turn != _playing[i].turn || tween->isPart || tween->status != TweenState::Status::Playing) continue;
    // Adding 0 seconds would not be enough: MoveTo would still begin the tween and run onStep
    // every frame.
    if (!tween->isUnscaled && time.scale == 0) continue;
    // The frame's seconds had passed before a tween made in it existed, so its first move is at 0.
    if (tween->madeIn != time.frame) tween->elapsed += tween->isUnscaled ? time.unscaledDelta : time.delta;
    tween->MoveTo(tween->elapsed);
  }
  // Paused tweens stay listed, so Play needs no new entry. A part leaves the list for good and is
  // kept alive by its sequence.
  std::erase_if(_playing, [](const Entry& entry) {
    return entry.tween->turn != entry.turn || entry.tween->isPart || entry.tween->IsEnded() || entry.tween->IsLost();
  });
}

// Returns a list of its own, with a sequence ahead of its parts, so callers can end or complete
// tweens while callbacks change _playing.
std::vector<std::shared_ptr<TweenState>> TweenSystem::All() const {
  std::vector<std::shared_ptr<TweenState>> found;
  found.reserve(2 * _playing.size());
  auto add = [&](auto& self, const std::shared_ptr<TweenState>& tween) -> void {
    if (tween->IsEnded()) return;
    found.push_back(tween);
    for (const TweenState::Part& part : tween->parts)
      if (part.tween) self(self, part.tween);
  };
  for (const Entry& entry : _playing)
    if (entry.tween->turn == entry.turn && !entry.tween->isPart) add(add, entry.tween);
  return found;
}

Tween Tween::Start(const TweenTarget& target, std::function<TweenValue()> get,
                   std::function<void(const TweenValue&)> set, const TweenValue& end, float seconds) {
  auto state = std::make_shared<TweenState>();
  state->get = std::move(get);
  state->set = std::move(set);
  state->end = end;
  // A length of 0 is allowed: the end value shows on the first move after the delay.
  state->length = std::max(0.0f, seconds);
  TweenSystem::Current().Enter(state);
  Tween tween(std::move(state));
  // SetTarget marks the tween as having a target even when given null, which would make it lost at
  // once. A tween without one skips the call.
  if (static_cast<const Ref<Tracked>&>(target)) tween.SetTarget(target);
  return tween;
}

namespace {

using GetVector = Vector3 (SceneObject::*)() const;
using SetVector = void (SceneObject::*)(const Vector3&);

// The lambdas hold a bare pointer. The IsLost checks made before getting and setting keep them off
// a destroyed object, so the object has to remain the tween's target.
Tween Axis(const Ref<SceneObject>& object, GetVector get, SetVector set, int axis, float end, float seconds) {
  SceneObject* target = &*object;
  return Tween::To(
      target, [=] { return (target->*get)()[axis]; },
      [=](float value) {
        // Reads the whole vector anew, so that tweens of different axes can run on one object
        // without undoing each other.
        Vector3 vector = (target->*get)();
        vector[axis] = value;
        (target->*set)(vector);
      },
      end, seconds);
}

}  // namespace

Tween Tween::Position(const TransformOf& object, const Vector3& end, float seconds) {
  return To(Ref<SceneObject>(object), &SceneObject::Position, &SceneObject::SetPosition, end, seconds);
}
Tween Tween::LocalPosition(const TransformOf& object, const Vector3& end, float seconds) {
  return To(Ref<SceneObject>(object), &SceneObject::LocalPosition, &SceneObject::SetLocalPosition, end, seconds);
}
Tween Tween::Scale(const TransformOf& object, const Vector3& end, float seconds) {
  return To(Ref<SceneObject>(object), &SceneObject::LocalScale, &SceneObject::SetLocalScale, end, seconds);
}

// Defines the X, Y and Z forms of a tween, which differ only in the axis index handed to Axis.
#define AXES(Name, Get, Set)                                                    \
  Tween Tween::Name##X(const TransformOf& object, float end, float seconds) {   \
    return Axis(object, &SceneObject::Get, &SceneObject::Set, 0, end, seconds); \
  }                                                                             \
  Tween Tween::Name##Y(const TransformOf& object, float end, float seconds) {   \
    return Axis(object, &SceneObject::Get, &SceneObject::Set, 1, end, seconds); \
  }                                                                             \
  Tween Tween::Name##Z(const TransformOf& object, float end, float seconds) {   \
    return Axis(object, &SceneObject::Get, &SceneObject::Set, 2, end, seconds); \
  }
AXES(Position, Position, SetPosition)
AXES(LocalPosition, LocalPosition, SetLocalPosition)
AXES(Scale, LocalScale, SetLocalScale)
#undef AXES

namespace {

TweenValue ValueOf(const Quaternion& turn) { return Vector4(turn.x, turn.y, turn.z, turn.w); }

}  // namespace

Tween Tween::Rotation(const TransformOf& named, const Vector3& degrees, float seconds, Turn way) {
  const Ref<SceneObject>& object = named;
  // As plain numbers, 0 to 720 degrees are two whole turns. As a quaternion 720 is the same
  // rotation as 0, and nothing would move.
  if (way == Turn::Full) return To(object, &SceneObject::EulerAngles, &SceneObject::SetEulerAngles, degrees, seconds);
  SceneObject* target = &*object;
  Tween tween = Start(
      object, [=] { return ValueOf(target->Rotation()); },
      [=](const TweenValue& value) { target->SetRotation(TweenState::Turned(value)); },
      ValueOf(Quaternion::Euler(degrees)), seconds);
  // Makes Show use a slerp and SetFrom take degrees. Setting it after Start is early enough, as no
  // value is shown before the first move.
  tween._state->isTurn = true;
  return tween;
}
Tween Tween::LocalRotation(const TransformOf& named, const Vector3& degrees, float seconds, Turn way) {
  const Ref<SceneObject>& object = named;
  if (way == Turn::Full)
    return To(object, &SceneObject::LocalEulerAngles, &SceneObject::SetLocalEulerAngles, degrees, seconds);
  SceneObject* target = &*object;
  Tween tween = Start(
      object, [=] { return ValueOf(target->LocalRotation()); },
      [=](const TweenValue& value) { target->SetLocalRotation(TweenState::Turned(value)); },
      ValueOf(Quaternion::Euler(degrees)), seconds);
  tween._state->isTurn = true;
  return tween;
}

Tween Tween::Color(const Ref<IColored>& shown, const engine::Color& end, float seconds) {
  return To(shown, &IColored::GetColor, &IColored::SetColor, end, seconds);
}
Tween Tween::Alpha(const Ref<IColored>& shown, float end, float seconds) {
  return To(shown, &IColored::GetAlpha, &IColored::SetAlpha, end, seconds);
}

namespace {

/// Offsets to swing between, the last one back at the start. They have a random source of their own: what is shown must
/// not change the draws of the game's rules.
std::vector<Vector3> Swings(const Vector3& strength, float seconds, int oscillations, float randomness, bool fadesOut) {
  static constexpr uint64_t kSeed = 0x5eed;
  // Shakes made in the same frame share a seed, so with equal settings they swing alike.
  Random random(kSeed + static_cast<uint64_t>(Time::Current().frame));
  // 10 oscillations a second over 0.5 s make 5 swings. Two is the least that leaves one offset
  // besides the closing return.
  const int count = std::max(2, RoundToInt(static_cast<float>(oscillations) * seconds));
  Vector3 side;
  for (int axis = 0; axis < 3; ++axis) side[axis] = random.Unit() < 0.5f ? -1.0f : 1.0f;
  std::vector<Vector3> swings(static_cast<size_t>(count));
  for (int i = 0; i + 1 < count; ++i) {
    // With 5 swings the fading forces are 1, 0.8, 0.6 and 0.4; the fifth swing is left at its
    // initial value.
    const float force = fadesOut ? 1 - static_cast<float>(i) / static_cast<float>(count) : 1;
    for (int axis = 0; axis < 3; ++axis) {
      // The cosine weakens each axis at random: an angle range of 0 keeps full strength, 60 keeps
      // at least half, 90 allows anything down to nothing.
      const float aside = random.Range(-randomness, randomness) * DegreesToRadians;
      swings[static_cast<size_t>(i)][axis] = strength[axis] * side[axis] * force * std::cos(aside);
    }
    side = -side;
  }
  return swings;
}

}  // namespace

Tween& Tween::Shake(const Vector3& strength, int oscillations, float randomness, bool snaps, bool fadesOut) {
  // Takes the length as it is now, so the number of swings is settled here. Unlike the public
  // options this needs a tween that has a state.
  _state->swings = Swings(strength, static_cast<float>(_state->length), oscillations, randomness, fadesOut);
  _state->snaps = snaps;
  // Show already eases between swings; the default OutQuad on top would draw out the later ones.
  return SetEase(Ease::Linear);
}
Tween Tween::ShakePosition(const TransformOf& object, float seconds, const Vector3& strength, int oscillations,
                           float randomness, bool snaps, bool fadesOut) {
  // The empty end value is never shown, because Show works from the start value and the offsets
  // once there are swings.
  return LocalPosition(object, {}, seconds).Shake(strength, oscillations, randomness, snaps, fadesOut);
}
Tween Tween::ShakeRotation(const TransformOf& object, float seconds, const Vector3& degrees, int oscillations,
                           float randomness, bool fadesOut) {
  // The offsets are degrees to be added to angles, which takes the Full form; the other one would
  // add them to the numbers of a quaternion.
  return LocalRotation(object, {}, seconds, Turn::Full).Shake(degrees, oscillations, randomness, false, fadesOut);
}
Tween Tween::ShakeScale(const TransformOf& object, float seconds, const Vector3& strength, int oscillations,
                        float randomness, bool fadesOut) {
  return Scale(object, Vector3(), seconds).Shake(strength, oscillations, randomness, false, fadesOut);
}
Tween Tween::PunchScale(const TransformOf& object, const Vector3& strength, float seconds, int oscillations,
                        float elasticity) {
  Tween tween = Scale(object, Vector3(), seconds);
  const int count = std::max(2, RoundToInt(static_cast<float>(oscillations) * seconds));
  std::vector<Vector3> swings(static_cast<size_t>(count));
  // With 5 swings and an elasticity of 0.5 the factors are 1, -0.4, 0.6 and -0.2; the last swing
  // stays as it was made.
  for (int i = 0; i + 1 < count; ++i)
    swings[static_cast<size_t>(i)] =
        strength * ((i % 2 ? -elasticity : 1) * (1 - static_cast<float>(i) / static_cast<float>(count)));
  tween._state->swings = std::move(swings);
  return tween.SetEase(Ease::Linear);
}

Tween& Tween::SetEase(Ease ease) {
  if (_state) _state->ease = ease;
  return *this;
}
Tween& Tween::SetDelay(float seconds) {
  if (_state) _state->delay = std::max(0.0f, seconds);
  return *this;
}
Tween& Tween::SetFrom(const TweenValue& start) {
  // A sequence has no setter, so this does nothing to it.
  if (!_state || !_state->set) return *this;
  // A turn is given in degrees, like its end, and stored as a quaternion.
  _state->start = _state->isTurn ? ValueOf(Quaternion::Euler(start.As<Vector3>())) : start;
  _state->hasFrom = true;
  // Runs outside Guard: an error in the setter reaches the caller.
  if (!_state->IsLost()) _state->set(_state->start);
  return *this;
}
Tween& Tween::SetUnscaled(bool unscaled) {
  if (_state) _state->isUnscaled = unscaled;
  return *this;
}
Tween& Tween::SetLoops(int loops, Loop way) {
  if (!_state) return *this;
  _state->loops = loops;
  _state->way = way;
  return *this;
}
Tween& Tween::SetTarget(const TweenTarget& target) {
  if (!_state) return *this;
  _state->target = target;
  _state->hasTarget = true;
  return *this;
}
Tween& Tween::OnStart(Callback<void()> call) {
  if (_state) _state->onStart += std::move(call);
  return *this;
}
Tween& Tween::OnStep(Callback<void()> call) {
  if (_state) _state->onStep += std::move(call);
  return *this;
}
Tween& Tween::OnEnd(Callback<void()> call) {
  if (_state) _state->onEnd += std::move(call);
  return *this;
}

bool Tween::IsActive() const { return _state && !_state->IsEnded() && !_state->IsLost(); }
bool Tween::IsPlaying() const { return IsActive() && _state->status == TweenState::Status::Playing; }
float Tween::Duration() const {
  if (!_state) return 0;
  if (_state->IsEndless()) return std::numeric_limits<float>::infinity();
  return static_cast<float>(_state->length * _state->Loops());
}

void Tween::Pause() const {
  if (IsPlaying()) _state->status = TweenState::Status::Paused;
}
void Tween::Play() const {
  if (IsActive()) _state->status = TweenState::Status::Playing;
}
void Tween::Restart() const {
  // The time of a part belongs to its sequence, so it cannot be restarted alone.
  if (!_state || _state->isPart || _state->IsLost()) return;
  const std::shared_ptr<TweenState> state = _state;
  // Rewind calls the setter. With the status ended, a Complete from there returns at once; Rewind
  // sets Playing as its last step.
  state->status = TweenState::Status::Ended;
  state->Rewind();
  TweenSystem::Current().Enter(state);
}
void Tween::Complete() const {
  // The copy keeps the state alive when a callback clears the handle this was called on.
  if (const std::shared_ptr<TweenState> state = _state) state->Complete();
}
void Tween::Kill() const {
  if (_state) _state->End();
}

void Tween::CompleteAllOf(const TweenTarget& named) {
  const Ref<Tracked>& target = named;
  // A null would match the tweens that have no target at all.
  if (!target) return;
  for (const auto& tween : TweenSystem::Current().All())
    if (tween->target == target) tween->Complete();
}
void Tween::KillAllOf(const TweenTarget& named) {
  const Ref<Tracked>& target = named;
  if (!target) return;
  // Parts are found by their own targets as well: one ends alone while its sequence goes on with
  // the others.
  for (const auto& tween : TweenSystem::Current().All())
    if (tween->target == target) tween->End();
}
bool Tween::IsAnyActiveOf(const TweenTarget& named) {
  const Ref<Tracked>& target = named;
  if (!target) return false;
  for (const auto& tween : TweenSystem::Current().All())
    if (tween->target == target) return true;
  return false;
}
void Tween::CompleteAll() {
  // A sequence is listed before its parts and completes them itself; those that ended with it
  // return at once when their turn comes.
  for (const auto& tween : TweenSystem::Current().All()) tween->Complete();
}
void Tween::KillAll() {
  // Setting the status is enough, as the list holds the parts too.
  for (const auto& tween : TweenSystem::Current().All()) tween->status = TweenState::Status::Ended;
}

Sequence Sequence::New() {
  Sequence sequence;
  sequence._state = std::make_shared<TweenState>();
  sequence._state->isSequence = true;
  // The ease of a sequence bends the time of all its parts, so the default OutQuad would distort
  // their own eases.
  sequence._state->ease = Ease::Linear;
  TweenSystem::Current().Enter(sequence._state);
  return sequence;
}

Sequence& Sequence::Insert(float time, const Tween& tween) {
  const std::shared_ptr<TweenState>& part = StateOf(tween);
  // Refuses the sequence itself and tweens that already belong to one, since only one line may
  // move a part.
  if (!_state || !part || part == _state || part->isPart) return *this;
  part->isPart = true;
  if (part->loops < 0) part->loops = 1;  // the rest of the sequence has its turn too
  // Goes in before the first later part, so parts with the same time keep the order in which they
  // were inserted.
  auto later = std::find_if(_state->parts.begin(), _state->parts.end(),
                            [&](const TweenState::Part& other) { return other.time > time; });
  _state->parts.insert(later, {time, part, {}});
  _state->lastStart = time;
  // The part's delay, loops and length are read now; options set on it afterwards do not lengthen
  // the sequence. In a sequence of 1 s, two loops of 0.4 s after a 0.2 s delay, inserted at 0.5,
  // make it 1.5 s.
  _state->length = std::max(_state->length, time + part->TotalLength());
  return *this;
}
Sequence& Sequence::Append(const Tween& tween) {
  return _state ? Insert(static_cast<float>(_state->length), tween) : *this;
}
Sequence& Sequence::Join(const Tween& tween) {
  return _state ? Insert(static_cast<float>(_state->lastStart), tween) : *this;
}
Sequence& Sequence::AppendCall(Callback<void()> call) {
  // No part starts beyond the length, so adding at the back keeps the order by time. lastStart
  // stays, and a Join after this still goes beside the last tween.
  if (_state) _state->parts.push_back({_state->length, nullptr, std::move(call)});
  return *this;
}
Sequence& Sequence::AppendDelay(float seconds) {
  // Moves the place of the next Append; at the end of a sequence it holds back onEnd or the next
  // loop.
  if (_state) _state->length += std::max(0.0f, seconds);
  return *this;
}

}  // namespace engine
