#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GameStage;

/// A part of a stage's weather template.
class WeatherEffectScript {
 public:
  virtual ~WeatherEffectScript() = default;
  virtual void ActivateWeatherEffect(Ref<GameStage> stage) = 0;
};

}  // namespace gearlock
