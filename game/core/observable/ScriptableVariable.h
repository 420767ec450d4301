#pragma once
#include "engine/object/Describe.h"
#include "game/core/Core.h"

namespace gearlock {

/// A data asset that tells its listeners when it has changed.
class ObservableAsset : public DataAsset {
  ENGINE_CLASS(ObservableAsset, DataAsset)

 public:
  /// Assigning an empty chain drops all listeners.
  Chain<void()>& OnValueChange() { return _onValueChange; }
  void SetOnValueChange(Callback<void()> action) { _onValueChange += std::move(action); }
  void UnsetOnValueChange(const Callback<void()>& action) { _onValueChange -= action; }
  void InvokeValueChange() { _onValueChange(); }

 private:
  Chain<void()> _onValueChange;
};

/// One value that components share. It outlasts scenes and lives in memory only.
template <class T>
class ScriptableVariable : public ObservableAsset {
  ENGINE_TEMPLATE(ScriptableVariable, ObservableAsset) {
    FIELDS(_value);
    OPERATIONS(SetValue);
  }

 public:
  virtual T Value() const { return _value; }
  /// Always notifies, also when the value stays the same.
  virtual void SetValue(T value) {
    _value = std::move(value);
    InvokeValueChange();
  }
  /// Whether the stored value is one that an author may give.
  virtual bool ValidateValue() const { return true; }

 protected:
  T _value{};
};

}  // namespace gearlock
