#pragma once
#include <utility>
#include <vector>

#include "engine/scene/Component.h"

namespace engine {

/// A value that several activities may want changed at the same time and that end in any order: the latest wish that
/// still stands counts, and without any the value itself.
template <class T>
class Contested {
 public:
  using Apply = Callback<void(const T&)>;

  /// `apply`, if given, hears each change of what counts: it passes the value on to a body, an animator or an agent.
  explicit Contested(T value = {}, Apply apply = nullptr) : _value(std::move(value)), _apply(std::move(apply)) {}
  Contested(const Contested&) = delete;
  Contested& operator=(const Contested&) = delete;

  const T& Get() const { return _wishes.empty() ? _value : _wishes.back().second; }
  operator const T&() const { return Get(); }
  Contested& operator=(T value) {
    Change([&] { _value = std::move(value); });
    return *this;
  }

 private:
  friend class Activity;

  int Wish(T value) {
    Change([&] { _wishes.emplace_back(++_lastWish, std::move(value)); });
    return _lastWish;
  }
  void Drop(int wish) {
    Change([&] { std::erase_if(_wishes, [wish](const auto& one) { return one.first == wish; }); });
  }
  template <class Step>
  void Change(Step&& step) {
    const T before = Get();
    step();
    const T now = Get();
    if (!(now == before)) _apply(now);
  }

  T _value;
  Apply _apply;
  std::vector<std::pair<int, T>> _wishes;
  int _lastWish = 0;
};

/// Something that goes on for a while: a state, an attack, a pause. All that it sets is taken back when it ends, the
/// last first, however it ends.
///
/// As a local of a routine it ends with the routine, also when that is stopped. A state machine keeps one as a member
/// and ends it between leaving a state and entering the next.
class Activity {
 public:
  explicit Activity(Component& owner) : _owner(owner) {}
  Activity(const Activity&) = delete;
  Activity& operator=(const Activity&) = delete;
  ~Activity() { End(); }

  void AtEnd(Callback<void()> undo) { _undo.push_back(std::move(undo)); }

  /// Gives a member this value until the end, and then the one from before. What two activities may set at the same
  /// time is a Contested.
  template <class T, class Base, class Value>
  void Set(T* target, Value Base::*member, std::type_identity_t<Value> value) {
    AtEnd({target, [=, before = std::exchange(target->*member, std::move(value))] { target->*member = before; }});
  }
  template <class T, class Base, class Value>
  void Set(T* target, Contested<Value> Base::*member, std::type_identity_t<Value> value) {
    const int wish = (target->*member).Wish(std::move(value));
    AtEnd({target, [=] { (target->*member).Drop(wish); }});
  }
  /// Calls a switch such as SetEnabled now, and with the opposite at the end.
  template <class T, class Base>
  void Switch(const Ref<T>& target, void (Base::*operation)(bool), bool isOn) {
    ((*target).*operation)(isOn);
    AtEnd({target.Get(), [target = target.Get(), operation, isOn] { (target->*operation)(!isOn); }});
  }
  /// A routine of the owner that is stopped with this.
  void Run(Routine routine) {
    AtEnd([routine] { routine.Stop(); });  // first: the routine may end this at once
    _owner.StartRoutine(std::move(routine));
  }

  void End() {
    auto undo = std::exchange(_undo, {});  // one of them may begin something new
    for (auto step = undo.rbegin(); step != undo.rend(); ++step)
      ComponentHooks::Guard(_owner, "the end of an activity", *step);
  }

 private:
  Component& _owner;
  std::vector<Callback<void()>> _undo;
};

}  // namespace engine
