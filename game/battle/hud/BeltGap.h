#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// On the paint under a loose belt or trampoline: what lies over it must not hide that the piece is gone.
class BeltGap : public Component {
  ENGINE_CLASS(BeltGap, Component)

 public:
  /// While no shot reaches the cannon, each gap shows through whatever lies, stands or flies over it.
  static void Warn(bool isLineBroken);
  static bool IsLineBroken() { return *_isLineBroken; }
  /// `area`: in shares of the main camera's picture.
  static bool ShowsWithin(const Rect& area);
  /// The line needs a trampoline, or else a belt, on that cell.
  static bool IsFor(bool isTrampoline, const Vector3& place);
  /// Its piece is missing.
  bool IsOpen() const;

 private:
  void OnEnabled() override { _all->Add(this); }
  void OnDisabled() override { _all->Remove(this); }
  bool IsBeingFilled() const;

  Ref<SceneObject> _aboveAll;
  bool _isForTrampoline = false;

  static inline GameLocal<List<Ref<BeltGap>>> _all;
  static inline GameLocal<bool> _isLineBroken;
};

}  // namespace gearlock
