#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/gameplay/grab/GrabableComponent.h"

namespace engine {
class Animator;
class Light;
class ParticleSystem;
}  // namespace engine

namespace gearlock {

class ScrapColorQueue;
class GameEvent;

/// The recycler: swallows scrap into the colour queue, and shows the queue with a light and sparks.
class ScrapAbsorber : public NetworkBehaviour {
  ENGINE_CLASS(ScrapAbsorber, NetworkBehaviour)

 public:
  /// Of equally near ones the one that was enabled first.
  static Ref<ScrapAbsorber> GetNearestActiveAbsorber(const Vector3& epicentrum);
  static Ref<ScrapAbsorber> GetRandomActiveAborber();

  /// In a session only the host's call counts.
  void AbsorbScrap(Ref<GrabableComponent> absorbed);
  void AbsorbScrapAction(Ref<GrabableComponent> absorbed);
  void OnBlueprintFail();
  void UpdateScrapView();

  void Rpc_RequestAbsorbScrap(Ref<GrabableComponent> absorbed);
  void Rpc_BroadcastAbsorbScrap();
  void Rpc_BroadcastAbsorbColor(Color currentColor, bool voltOn);

 private:
  void OnEnabled() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnDisabled() override;
  void ShowQueue(const Color& color, bool isFilled);

  static inline GameLocal<List<Ref<ScrapAbsorber>>> _activeScrapAbsorber;

  Ref<GameEvent> _scrapAbsorbedEvent;
  Ref<ParticleSystem> absorbEffect;
  Ref<Animator> animator;
  Ref<ScrapColorQueue> projectileScrapSetOnQueue;
  Ref<Light> voltLight;
  Ref<ParticleSystem> voltParticles;
  float maxLightIntensity = 4;
  float lightBlinkDuration = 0.5f;  // seconds

  Replicated<Ref<GrabableComponent>> _networkAbsorbed;
  float lightCounter = 0;  // seconds left of the flash
};

}  // namespace gearlock
