#pragma once
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <type_traits>

#include "engine/object/Tracked.h"

namespace engine {

template <class T>
constexpr const char* PrettyNameOf() {
  return __PRETTY_FUNCTION__;
}

/// Raises the error for the use of a reference that reads as none.
[[noreturn]] void ThrowEmptyReference(const char* prettyType);

inline LifeSlot kNoLife;

/// Checked reference to an object, component or asset that somebody else owns.
/// Reads as none when it is empty or its target is destroyed; T may be an interface.
template <class T>
class Ref {
 public:
  using Target = T;

  Ref() = default;
  Ref(std::nullptr_t) {}

  template <class U>
    requires std::convertible_to<U*, T*>
  Ref(U* target) {
    if (target) Bind(target);
  }
  template <class U>
    requires(!std::same_as<U, T> && std::convertible_to<U*, T*>)
  Ref(const Ref<U>& other) : _target(other._target), _slot(other._slot), _generation(other._generation) {}

  explicit operator bool() const { return _slot->live == _generation; }
  T* Get() const { return *this ? _target : nullptr; }
  T* operator->() const {
    if (!*this) [[unlikely]]
      ThrowEmptyReference(PrettyNameOf<T>());
    return _target;
  }
  T& operator*() const { return *operator->(); }

  /// The same thing by another class or interface, none if it isn't one.
  template <class U>
  Ref<U> As() const {
    return *this ? Ref<U>(dynamic_cast<U*>(_target)) : Ref<U>();
  }

  /// Keeps telling things apart after their death, which == does not: two dead references are equal.
  template <class U>
  bool IsSameAs(const Ref<U>& other) const {
    return _slot == other._slot && _generation == other._generation;
  }
  size_t Identity() const { return reinterpret_cast<size_t>(_slot) * 31 + _generation; }

  template <class U>
  friend bool operator==(const Ref& a, const Ref<U>& b) {
    return a.IsSameAs(b) || (!a && !b);
  }
  template <class U>
    requires(std::convertible_to<U*, const T*> || std::convertible_to<T*, const U*>)
  friend bool operator==(const Ref& a, U* b) {
    return a.Get() == b;
  }
  friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }

 private:
  template <class>
  friend class Ref;

  template <class U>
  void Bind(U* target) {
    const Tracked* tracked;
    if constexpr (std::is_base_of_v<Tracked, U>)
      tracked = target;
    else
      tracked = dynamic_cast<const Tracked*>(target);
    if (!tracked) return;
    _target = target;
    _slot = tracked->_slot;
    _generation = tracked->_generation;
  }

  T* _target = nullptr;
  LifeSlot* _slot = &kNoLife;
  uint32_t _generation = 1;
};

template <class T>
Ref(T*) -> Ref<T>;

}  // namespace engine
