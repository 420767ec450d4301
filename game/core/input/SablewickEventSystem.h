#pragma once
#include "engine/ui/EventSystem.h"
#include "engine/ui/Selectable.h"
#include "game/core/Core.h"

namespace gearlock {

/// One player's own selection on a screen that several use at once.
class SablewickEventSystem : public EventSystem {
  ENGINE_CLASS(SablewickEventSystem, EventSystem)

 public:
  void UpdateEvents() override;
};

/// Tells the control beside it whose it is and where that player can go from it.
class SablewickEventSystemProvider : public Component {
  ENGINE_CLASS(SablewickEventSystemProvider, Component)

 public:
  Ref<EventSystem> eventSystem;
  Ref<Selectable> upSelectable, downSelectable, leftSelectable, rightSelectable;
};

}  // namespace gearlock
