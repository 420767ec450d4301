/*
 * Shows particles for the current biome, one effect per biome and intensity, and raises the
 * intensity by one each time the interval runs out. A new world or section reads the biome afresh
 * and starts again at intensity 1. Both paths end in ShowWeather, which picks the effect.
 */
#include "game/worldmap/view/WorldMapParticleController.h"

#include "engine/object/Describe.h"
#include "engine/render/ParticleSystem.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

DESCRIBE(WorldMapParticleController) {
  FIELDS(_intensityIncreaseTime);
  OPERATIONS(OnWorldCreated, OnEnterSectionIntersection);
}

void WorldMapParticleController::OnWorldCreated() {
  _biome = VariableGetter::GetCurrentBiomeID()->Value();
  _intensity = 1;
  _timeElapsed = 0;
  ShowWeather();
}

void WorldMapParticleController::OnUpdate() {
  _timeElapsed += Time::Delta();
  if (_timeElapsed < _intensityIncreaseTime) return;
  _timeElapsed = 0;
  ++_intensity;
  ShowWeather();
}

void WorldMapParticleController::ShowWeather() {
  // The component can be enabled before OnWorldCreated has read a biome.
  if (_biome.empty()) return;
  const std::string key = fmt::format("{}_{}", _biome, _intensity);
  // A failed load is kept as null, so it is not tried again. If intensity 3 has no template, the
  // effect of intensity 2 plays on.
  if (!_biomeParticles.Contains(key)) {
    const Ref<SceneObject> original = AssetStore::Load<SceneObject>("VFX/Map Environment/Prefab_Particle_" + key);
    _biomeParticles.Add(key,
                        original ? Copy(original, {.parent = &GetObject()})->FindBelow<ParticleSystem>(true) : nullptr);
  }
  if (const Ref<ParticleSystem> weather = _biomeParticles[key]; weather && weather != _currentParticle) {
    if (_currentParticle) _currentParticle->Stop();
    _currentParticle = weather;
  }
  if (_currentParticle && !_currentParticle->IsEmitting()) _currentParticle->Play();
}

}  // namespace gearlock
