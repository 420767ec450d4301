/*
 * Counts the holders of a record through the record's own Hold() and Release(), so a Shared made
 * from a raw pointer joins the count that is already there. Each non-empty Shared stands for one
 * hold, and when the count falls to zero Record::OnReleased() deletes the record.
 */
#pragma once
#include <concepts>
#include <cstddef>
#include <utility>

#include "engine/object/Object.h"
#include "engine/object/Ref.h"

namespace engine {

/// Counted reference to a record. Unlike Ref it keeps what it names.
template <class T>
class Shared {
 public:
  using Target = T;

  Shared() = default;
  Shared(std::nullptr_t) {}
  template <class U>
    requires std::convertible_to<U*, T*>
  Shared(U* target) : _target(target), _record(target) {
    if (_record) _record->Hold();
  }
  Shared(const Shared& other) : _target(other._target), _record(other._record) {
    if (_record) _record->Hold();
  }
  // The hold moves along with the pointers, so the count isn't touched; the source is left empty
  // and releases nothing.
  Shared(Shared&& other) noexcept
      : _target(std::exchange(other._target, nullptr)), _record(std::exchange(other._record, nullptr)) {}
  template <class U>
    requires(!std::same_as<U, T> && std::convertible_to<U*, T*>)
  Shared(const Shared<U>& other) : _target(other._target), _record(other._record) {
    if (_record) _record->Hold();
  }
  ~Shared() {
    if (_record) _record->Release();
  }
  // The argument carries a hold of its own, and after the swap it releases the old record as it
  // goes. Assigning a Shared to itself therefore never drops the last hold.
  Shared& operator=(Shared other) noexcept {
    std::swap(_target, other._target);
    std::swap(_record, other._record);
    return *this;
  }

  explicit operator bool() const { return _record != nullptr; }
  T* Get() const { return _target; }
  T* operator->() const {
    if (!_record) [[unlikely]]
      ThrowEmptyReference(PrettyNameOf<T>());
    return _target;
  }
  T& operator*() const { return *operator->(); }
  // Gives an empty Shared when the record isn't a U; otherwise the result takes its own hold.
  template <class U>
  Shared<U> As() const {
    return Shared<U>(dynamic_cast<U*>(_target));
  }
  // Uses the record's address, because _target can point to different base parts of one object.
  size_t Identity() const { return reinterpret_cast<size_t>(_record); }

  template <class U>
  friend bool operator==(const Shared& a, const Shared<U>& b) {
    return a.Identity() == b.Identity();
  }
  template <class U>
    requires std::convertible_to<U*, const Record*>
  friend bool operator==(const Shared& a, U* b) {
    return a.Identity() == reinterpret_cast<size_t>(static_cast<const Record*>(b));
  }
  friend bool operator==(const Shared& a, std::nullptr_t) { return !a._record; }

 private:
  template <class>
  friend class Shared;

  T* _target = nullptr;
  Record* _record = nullptr;
};

template <class T, class... Arguments>
Shared<T> Make(Arguments&&... arguments) {
  return Shared<T>(new T(std::forward<Arguments>(arguments)...));
}

}  // namespace engine
