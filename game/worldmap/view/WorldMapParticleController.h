#pragma once
#include "game/core/Core.h"

namespace engine {
class ParticleSystem;
}  // namespace engine

namespace gearlock {

/// The biome's weather, from "VFX/Map Environment". It thickens with time, as far as there are templates for it.
class WorldMapParticleController : public Component {
  ENGINE_CLASS(WorldMapParticleController, Component)

 public:
  void OnWorldCreated();
  void OnEnterSectionIntersection() { OnWorldCreated(); }

 private:
  void OnEnabled() override { ShowWeather(); }
  void OnUpdate() override;
  void ShowWeather();

  float _intensityIncreaseTime = 30;  // seconds

  std::string _biome;
  int _intensity = 1;
  float _timeElapsed = 0;
  Map<std::string, Ref<ParticleSystem>> _biomeParticles;  // none where there is no template
  Ref<ParticleSystem> _currentParticle;
};

}  // namespace gearlock
