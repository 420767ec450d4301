#pragma once
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/object/Callback.h"

namespace engine {

class Class;
class ContentContext;
class CopyContext;
class Json;
class Object;
class Type;
struct Operation;

/// One listener that content wires: a target, one of its operations, and constants or the event's payload.
class WiredListener {
 public:
  Ref<Object> target;
  const Operation* operation = nullptr;
  bool passesPayload = false;
  std::vector<std::shared_ptr<void>> constants;

  void Call(const std::vector<const Type*>& payloadTypes, void* const* payload) const;
};

/// The part of serialised events that doesn't depend on their payload.
class WiredListeners {
 public:
  void Read(const Json& node, const std::vector<const Type*>& payload, ContentContext& context);
  Json Write(ContentContext& context) const;
  void Copy(const WiredListeners& from, CopyContext& context);
  void Invoke(const std::vector<const Type*>& payloadTypes, void* const* payload) const;
  int Count() const { return _listeners ? static_cast<int>(_listeners->size()) : 0; }
  /// Wires a listener from code, as scene data would.
  void Add(const Ref<Object>& target, std::string_view operation, const std::vector<const Type*>& payload);

 private:
  const std::vector<WiredListener>& All() const;
  void Set(std::vector<WiredListener> listeners);

  std::shared_ptr<const std::vector<WiredListener>> _listeners;  // replaced as a whole, so that a run keeps its own
};

/// An event that content wires by name and code can join at run time. Wired listeners come first.
///   "onEnter": [ { "to": "/North door:Door", "call": "Unseal" } ]
template <class... A>
class WiredEvent {
 public:
  void Invoke(A... a) const {
    if (_wired.Count() == 0) return _listeners.Invoke(a...);
    const Chain<void(A...)> listeners = _listeners;  // what the wired ones add or take off counts from the next run on
    void* const payload[] = {const_cast<void*>(static_cast<const void*>(&a))..., nullptr};
    _wired.Invoke(PayloadTypes(), payload);
    listeners.Invoke(a...);
  }
  void operator()(A... a) const { Invoke(a...); }

  void Add(Callback<void(A...)> listener) { _listeners.Add(std::move(listener)); }
  void Remove(const Callback<void(A...)>& listener) { _listeners.Remove(listener); }
  /// Moves it to the end if it is there already.
  void AddOnce(Callback<void(A...)> listener) {
    Remove(listener);
    Add(std::move(listener));
  }
  WiredEvent& operator+=(Callback<void(A...)> listener) {
    Add(std::move(listener));
    return *this;
  }
  WiredEvent& operator-=(const Callback<void(A...)>& listener) {
    Remove(listener);
    return *this;
  }
  /// Takes off the listeners that code added; content's stay.
  void RemoveAll() { _listeners.Clear(); }

  WiredListeners& Wired() { return _wired; }
  const WiredListeners& Wired() const { return _wired; }
  static const std::vector<const Type*>& PayloadTypes();

 private:
  WiredListeners _wired;
  Chain<void(A...)> _listeners;
};

}  // namespace engine
