#pragma once
#include <cstring>
#include <memory>
#include <utility>
#include <vector>

#include "engine/object/Ref.h"

namespace engine {

/// What callbacks of all signatures have in common. Chains keep just this, which makes a new signature cheap to
/// compile.
class AnyCallback {
 public:
  explicit operator bool() const { return _invoke && !IsDead(); }
  bool IsDead() const { return _owned && !_owner; }
  bool IsSameAs(const AnyCallback& other) const;

 protected:
  template <class Signature>
  friend class Callback;

  template <class Function>
  void Keep(Function function) {
    Keep(new Function(std::move(function)), [](void* kept) { delete static_cast<Function*>(kept); });
  }
  void Keep(void* function, void (*destroy)(void*));

  void (*_invoke)() = nullptr;  // of the type that the signature gives it
  Ref<Tracked> _owner;
  bool _owned = false;
  void* _target = nullptr;
  char _operation[16] = {};
  std::shared_ptr<void> _function;
};

template <class Signature>
class Callback;
template <class Signature>
class Chain;

/// An operation of an owner. Two are equal when owner and operation are the same.
/// A function object is equal to copies of its own callback alone, so whoever wants to take it off keeps one.
/// It keeps nothing alive, and calling it after its owner's death does nothing.
template <class R, class... A>
class Callback<R(A...)> : public AnyCallback {
 public:
  Callback() = default;
  Callback(std::nullptr_t) {}

  template <class T, class U>
  requires std::convertible_to<T*, U*> Callback(T* owner, R (U::*operation)(A...)) { Bind(owner, operation); }
  template <class T, class U>
  requires std::convertible_to<T*, const U*> Callback(T* owner, R (U::*operation)(A...) const) {
    Bind(owner, operation);
  }
  /// An operation that takes the arguments in another way, by reference for instance, or has a result that nobody
  /// wants.
  template <class T, class Operation>
  requires(std::is_member_function_pointer_v<Operation>&& std::is_invocable_r_v<R, Operation, T*, A...>)
      Callback(T* owner, Operation operation) {
    Bind(owner, operation);
  }
  /// A function object that is skipped once the owner is gone. A callback has an owner already, and needs both.
  template <class Function>
  requires(!std::is_member_function_pointer_v<Function> && std::is_invocable_r_v<R, Function&, A...>)
      Callback(const Tracked* owner, Function function) {
    Wrap(std::move(function));
    _owner = const_cast<Tracked*>(owner);
    _owned = true;
  }
  /// A function object that nobody owns.
  template <class Function>
  requires(!std::same_as<std::decay_t<Function>, Callback> && std::is_invocable_r_v<R, Function&, A...>)
      Callback(Function function) {
    Wrap(std::move(function));
  }

  R operator()(A... a) const {
    if (!*this) return R();
    const AnyCallback keep = *this;  // the call may destroy the place that holds this callback
    return Run(keep, std::forward<A>(a)...);
  }

  bool operator==(const Callback& other) const { return IsSameAs(other); }

 private:
  friend class Chain<R(A...)>;
  using Invoke = R (*)(const AnyCallback&, A...);

  static R Run(const AnyCallback& callback, A... a) {
    return reinterpret_cast<Invoke>(callback._invoke)(callback, std::forward<A>(a)...);
  }
  void SetInvoke(Invoke invoke) { _invoke = reinterpret_cast<void (*)()>(invoke); }

  template <class Function>
  void Wrap(Function function) {
    Keep(std::move(function));
    SetInvoke([](const AnyCallback& self, A... a) -> R {
      return static_cast<R>((*static_cast<Function*>(self._function.get()))(std::forward<A>(a)...));
    });
  }
  template <class T, class Operation>
  void Bind(T* owner, Operation operation) {
    static_assert(sizeof operation <= sizeof _operation);
    if (!owner) return;
    _owner = const_cast<std::remove_const_t<T>*>(owner);
    _owned = true;
    _target = const_cast<std::remove_const_t<T>*>(owner);
    std::memcpy(_operation, &operation, sizeof operation);
    SetInvoke([](const AnyCallback& self, A... a) -> R {
      Operation call;
      std::memcpy(&call, self._operation, sizeof call);
      return static_cast<R>((static_cast<T*>(self._target)->*call)(std::forward<A>(a)...));
    });
  }
};

/// What chains of all signatures have in common.
class AnyChain {
 public:
  void Clear() { _links.reset(); }
  bool IsEmpty() const { return Count() == 0; }
  int Count() const;

 protected:
  using Links = std::shared_ptr<std::vector<AnyCallback>>;

  void Add(const AnyCallback& link);
  void Remove(const AnyCallback& link);
  /// The living links as they are now, whatever happens to the chain afterwards. Null when it never had any.
  Links Snapshot() const;

 private:
  std::vector<AnyCallback>& Writable() const;
  void DropDead() const;

  mutable Links _links;
};

/// Callbacks in order of adding. A run calls the chain as it was when the run began.
template <class R, class... A>
class Chain<R(A...)> : public AnyChain {
 public:
  using Link = Callback<R(A...)>;

  Chain() = default;
  Chain(Link link) { Add(link); }

  void Add(const Link& link) { AnyChain::Add(link); }
  /// Takes off the last equal one; a missing one changes nothing.
  void Remove(const Link& link) { AnyChain::Remove(link); }
  Chain& operator+=(const Link& link) {
    Add(link);
    return *this;
  }
  Chain& operator-=(const Link& link) {
    Remove(link);
    return *this;
  }

  /// Of several results the last counts.
  R Invoke(A... a) const {
    const Links links = Snapshot();
    if (!links) return R();
    if constexpr (std::is_void_v<R>) {
      for (const AnyCallback& link : *links)
        if (link) Link::Run(link, a...);
    } else {
      R result = R();
      for (const AnyCallback& link : *links)
        if (link) result = Link::Run(link, a...);
      return result;
    }
  }
  R operator()(A... a) const { return Invoke(a...); }
};

}  // namespace engine
