#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// What a view shows. Held by Shared<T>.
class IBaseModel : public Record {};

/// A model that tells its views when to redraw.
class ChangeableBaseModel : public IBaseModel {
 public:
  Chain<void()> OnDirty;

  bool IsDirty() const { return _isDirty; }
  /// Every write of true notifies, also when the model is dirty already.
  void SetIsDirty(bool isDirty) {
    _isDirty = isDirty;
    if (isDirty) OnDirty();
  }
  void SetDirty() { SetIsDirty(true); }

 private:
  bool _isDirty = false;
};

}  // namespace gearlock
