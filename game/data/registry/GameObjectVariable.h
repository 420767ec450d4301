#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// A scene object that several components follow. Unlike other variables it notifies of real changes only.
class GameObjectVariable : public DataAsset {
  ENGINE_CLASS(GameObjectVariable, DataAsset)

 public:
  const Ref<SceneObject>& Value() const { return _value; }
  void SetValue(const Ref<SceneObject>& value);

  /// A callback that is there already moves to the end.
  void SetOnValueChange(const Callback<void()>& onValueChange);
  void RemoveOnValueChange(const Callback<void()>& onValueChange) { onValueChanged -= onValueChange; }
  void InvokeValueChange() { onValueChanged(); }

 private:
  Chain<void()> onValueChanged;
  Ref<SceneObject> _value;
};

}  // namespace gearlock
