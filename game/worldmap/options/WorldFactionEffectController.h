#pragma once
#include "game/core/Core.h"

namespace engine {
class Animator;
}  // namespace engine

namespace gearlock {

class WorldFactionEffectController {
 public:
  /// The powers that the factions' milestones have opened; one that several name is there several times.
  static List<std::string> GetAllPossibleLevelModifier();
};

class WorldFactionEffectView : public Component {
  ENGINE_CLASS(WorldFactionEffectView, Component)

 public:
  void ShowFactionEffect();

 private:
  Ref<Animator> _animator;
};

}  // namespace gearlock
