#pragma once
#include "game/core/Core.h"

namespace engine {
class Collider;
}  // namespace engine

namespace gearlock {

/// A spawner's tray. It fills the cell behind the spawner, which hides it, so a blow at it works the spawner.
class ScrapBin : public Component {
  ENGINE_CLASS(ScrapBin, Component)

 public:
  /// What a blow at this body reaches.
  static Ref<Collider> StruckThrough(const Ref<Collider>& body);
  static List<Ref<Collider>> StruckThrough(List<Ref<Collider>> bodies);

 private:
  Ref<Collider> FindSpawner() const;
};

}  // namespace gearlock
