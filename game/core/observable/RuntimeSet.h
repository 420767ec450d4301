#pragma once
#include "game/core/observable/ScriptableVariable.h"

namespace gearlock {

/// The live things of one kind, in order of adding and each once. Members add and remove themselves; nothing clears a
/// set on a scene change. T is a Ref or a Shared.
template <class T>
class RuntimeSet : public ObservableAsset {
  ENGINE_TEMPLATE(RuntimeSet, ObservableAsset) { OPERATIONS(ClearItem); }

 public:
  /// The live list: walk a copy where callbacks may change it. Writing to it notifies nobody.
  List<T>& Items() { return _items; }
  const List<T>& Items() const { return _items; }

  void AddItem(T itemAdded) {
    if (_items.Contains(itemAdded)) return;
    _items.Add(itemAdded);
    _onValueAdded(itemAdded);
    InvokeValueChange();
  }
  void RemoveItem(T itemRemoved) {
    if (!_items.Remove(itemRemoved)) return;
    _onValueRemoved(itemRemoved);
    InvokeValueChange();
  }
  /// One by one from the front, each with its notices.
  void ClearItem() {
    while (!_items.IsEmpty()) RemoveItem(_items.First());
  }

  Chain<void(T)>& OnValueAdded() { return _onValueAdded; }
  Chain<void(T)>& OnValueRemoved() { return _onValueRemoved; }
  void SetOnValueAdded(Callback<void(T)> action) { _onValueAdded += std::move(action); }
  void UnsetOnValueAdded(const Callback<void(T)>& action) { _onValueAdded -= action; }
  void SetOnValueRemoved(Callback<void(T)> action) { _onValueRemoved += std::move(action); }
  void UnsetOnValueRemoved(const Callback<void(T)>& action) { _onValueRemoved -= action; }

 protected:
  List<T> _items;

 private:
  Chain<void(T)> _onValueAdded, _onValueRemoved;
};

class RuntimeSetGameobject : public RuntimeSet<Ref<SceneObject>> {
  ENGINE_CLASS(RuntimeSetGameobject, RuntimeSet)
};

}  // namespace gearlock
