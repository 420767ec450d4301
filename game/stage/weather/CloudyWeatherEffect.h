#pragma once
#include "game/stage/weather/WeatherEffectScript.h"

namespace gearlock {

/// Drifts, and fades in and out over its life.
class CloudIndividu : public Component {
  ENGINE_CLASS(CloudIndividu, Component)

 public:
  void InitCloud(bool randomInitialLifeTime, Vector3 speed, float size, float lifeTime, Vector3 minPos, Vector3 maxPos);
  /// Called when its life is over or it has left its box.
  void SetOnDead(Callback<void()> onDead) { _onDead = std::move(onDead); }

 private:
  void OnUpdate() override;
  void UpdateMaterial();

  float _maxLifeTime = 1, _lifeTimeCounter = 0;
  Vector3 _speedVector, _minPos, _maxPos;
  Callback<void()> _onDead;
};

/// Keeps clouds drifting between the stage and its light.
class CloudyWeatherEffect : public Component, public WeatherEffectScript {
  ENGINE_CLASS(CloudyWeatherEffect, Component)

 public:
  void ActivateWeatherEffect(Ref<GameStage> stage) override;

 private:
  Vector3 Wind() const;
  void MeasureSky(const GameStage& stage);
  void Launch(CloudIndividu& cloud, bool isFirstLife) const;

  Ref<CloudIndividu> cloudPrefabTemplate;
  float cloudDensity = 0;  // for each square unit
  float minSpeed = 1, maxSpeed = 1;
  float minSize = 1, maxSize = 1;
  float minLifetime = 1, maxLifetime = 1;
  float windDirection = 0;  // degrees; 0 blows north

  Vector3 _minPos, _maxPos;
};

}  // namespace gearlock
