#pragma once
#include "game/core/ui/BaseModel.h"

namespace gearlock {

/// For how long buttons have been held. A negative id stands for the other direction of an axis.
class InputHold : public ChangeableBaseModel {
 public:
  /// Gives the seconds so far.
  float Pressed(int button, float deltaTime) {
    const float held = _holdData.GetOrAdd(button) += deltaTime;
    SetDirty();
    return held;
  }
  void Release(int button) {
    _holdData.Set(button, 0);
    SetDirty();
  }
  void Clear() {
    _holdData.Clear();
    SetDirty();
  }
  float GetProgress(int button) const { return _holdData.Get(button); }

 private:
  Map<int, float> _holdData;
};

}  // namespace gearlock
