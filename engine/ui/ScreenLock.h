#pragma once
#include "engine/object/GameLocal.h"
#include "engine/scene/Component.h"

namespace engine {

/// Below a canvas: while it is enabled, no control on a canvas of a lower order can be used.
class ScreenLock : public Component {
  ENGINE_CLASS(ScreenLock, Component)

 public:
  static bool IsLockedOut(const SceneObject& object);

 protected:
  void OnEnabled() override { _locks->Add(this); }
  void OnDisabled() override { _locks->Remove(this); }

 private:
  static inline GameLocal<List<Ref<ScreenLock>>> _locks;
};

}  // namespace engine
