#pragma once
#include <cstring>
#include <memory>
#include <utility>
#include <vector>

#include "engine/object/Ref.h"

namespace engine {

template <class Signature>
class Callback;

/// An operation of an owner. Two are equal when owner and operation are the same.
/// A function object is equal to copies of its own callback alone, so whoever wants to take it off keeps one.
/// It keeps nothing alive, and calling it after its owner's death does nothing.
template <class R, class... A>
class Callback<R(A...)> {
 public:
  Callback() = default;
  Callback(std::nullptr_t) {}

  template <class T, class U>
    requires std::convertible_to<T*, U*>
  Callback(T* owner, R (U::*operation)(A...)) {
    Bind(owner, operation);
  }
  template <class T, class U>
    requires std::convertible_to<T*, const U*>
  Callback(T* owner, R (U::*operation)(A...) const) {
    Bind(owner, operation);
  }
  /// An operation that takes the arguments in another way, by reference for instance, or has a result that nobody
  /// wants.
  template <class T, class Operation>
    requires(std::is_member_function_pointer_v<Operation> && std::is_invocable_r_v<R, Operation, T*, A...>)
  Callback(T* owner, Operation operation) {
    Bind(owner, operation);
  }
  /// A function object that is skipped once the owner is gone.
  template <class Function>
    requires(!std::is_member_function_pointer_v<Function> && std::is_invocable_r_v<R, Function&, A...>)
  Callback(const Tracked* owner, Function function) : Callback(std::move(function)) {
    _owner = const_cast<Tracked*>(owner);
    _owned = true;
  }
  /// A function object that nobody owns.
  template <class Function>
    requires(!std::same_as<std::decay_t<Function>, Callback> && std::is_invocable_r_v<R, Function&, A...>)
  Callback(Function function) {
    _function = std::make_shared<Function>(std::move(function));
    _invoke = [](const Callback& self, A... a) -> R {
      return static_cast<R>((*static_cast<Function*>(self._function.get()))(std::forward<A>(a)...));
    };
  }

  explicit operator bool() const { return _invoke && !IsDead(); }
  bool IsDead() const { return _owned && !_owner; }

  R operator()(A... a) const {
    if (!*this) return R();
    Callback keep = *this;  // the call may destroy the place that holds this callback
    return keep._invoke(keep, std::forward<A>(a)...);
  }

  bool operator==(const Callback& other) const {
    return _invoke == other._invoke && _target == other._target && _function == other._function &&
           _owner.IsSameAs(other._owner) && std::memcmp(_operation, other._operation, sizeof _operation) == 0;
  }

 private:
  template <class T, class Operation>
  void Bind(T* owner, Operation operation) {
    static_assert(sizeof operation <= sizeof _operation);
    if (!owner) return;
    _owner = const_cast<std::remove_const_t<T>*>(owner);
    _owned = true;
    _target = const_cast<std::remove_const_t<T>*>(owner);
    std::memcpy(_operation, &operation, sizeof operation);
    _invoke = [](const Callback& self, A... a) -> R {
      Operation call;
      std::memcpy(&call, self._operation, sizeof call);
      return static_cast<R>((static_cast<T*>(self._target)->*call)(std::forward<A>(a)...));
    };
  }

  R (*_invoke)(const Callback&, A...) = nullptr;
  Ref<Tracked> _owner;
  bool _owned = false;
  void* _target = nullptr;
  char _operation[16] = {};
  std::shared_ptr<void> _function;
};

template <class Signature>
class Chain;

/// Callbacks in order of adding. A run calls the chain as it was when the run began.
template <class R, class... A>
class Chain<R(A...)> {
 public:
  using Link = Callback<R(A...)>;

  Chain() = default;
  Chain(Link link) { Add(std::move(link)); }

  void Add(Link link) {
    if (!link) return;
    Writable().push_back(std::move(link));
  }
  /// Takes off the last equal one; a missing one changes nothing.
  void Remove(const Link& link) {
    if (!_links) return;
    for (size_t i = _links->size(); i-- > 0;) {
      if ((*_links)[i] == link) {
        std::vector<Link>& links = Writable();
        links.erase(links.begin() + static_cast<std::ptrdiff_t>(i));
        return;
      }
    }
  }
  Chain& operator+=(Link link) {
    Add(std::move(link));
    return *this;
  }
  Chain& operator-=(const Link& link) {
    Remove(link);
    return *this;
  }
  void Clear() { _links.reset(); }
  bool IsEmpty() const { return !_links || _links->empty(); }
  int Count() const { return _links ? static_cast<int>(_links->size()) : 0; }

  /// Of several results the last counts.
  R Invoke(A... a) const {
    if (!_links) return R();
    DropDead();
    const std::shared_ptr<std::vector<Link>> links = _links;  // a callback may change or destroy the chain
    if constexpr (std::is_void_v<R>) {
      for (const Link& link : *links) link(a...);
    } else {
      R result = R();
      for (const Link& link : *links)
        if (!link.IsDead()) result = link(a...);
      return result;
    }
  }
  R operator()(A... a) const { return Invoke(a...); }

 private:
  std::vector<Link>& Writable() const {
    if (!_links)
      _links = std::make_shared<std::vector<Link>>();
    else if (_links.use_count() > 1)
      _links = std::make_shared<std::vector<Link>>(*_links);
    return *_links;
  }
  void DropDead() const {
    for (const Link& link : *_links) {
      if (!link.IsDead()) continue;
      std::erase_if(Writable(), [](const Link& other) { return other.IsDead(); });
      return;
    }
  }

  mutable std::shared_ptr<std::vector<Link>> _links;
};

}  // namespace engine
