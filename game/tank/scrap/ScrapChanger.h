#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace engine {
class Animator;
class ParticleSystem;
}  // namespace engine

namespace gearlock {

class GameEvent;
class GrabableComponent;
class ProjectileScrapController;

/// Swallows a piece of scrap and throws out one of the next colour.
class ScrapChanger : public NetworkBehaviour {
  ENGINE_CLASS(ScrapChanger, NetworkBehaviour)

 public:
  /// In a session only the host's call counts.
  void AbsorbScrap(Ref<GrabableComponent> absorbed);

 private:
  /// The same type when the sequence doesn't have it.
  int NextType(int type) const;
  void Rpc_ShowWork();

  float scrapTossDistance = 1;
  Ref<ParticleSystem> absorbEffect;
  Ref<ProjectileScrapController> projectileScrapTemplate;
  Ref<Animator> animator;
  Ref<GameEvent> _onChanged;
  List<int> convertionSequence;  // a cycle of types
};

}  // namespace gearlock
