#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GrabableType;

/// Melts the loose things that come into its trigger.
class ItemDisintegrator : public Component {
  ENGINE_CLASS(ItemDisintegrator, Component)

  void OnTriggerEntered(Collider& other) override;

  List<Ref<GrabableType>> _sparedTypes;  // what a battle can't do without is thrown out again
};

}  // namespace gearlock
