#include "engine/ui/Image.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/BiomeVariable.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

/// Tints an image with the colour of the biome.
class TankBattleUIMiddleBackground : public Component {
  ENGINE_CLASS(TankBattleUIMiddleBackground, Component)

  void OnStart() override {
    if (const auto biome = BiomeVariable::GetBiome(VariableGetter::GetCurrentBiomeID()->Value()))
      backgroundImage->SetColor(biome->BiomeColor);
  }

  Ref<Image> backgroundImage;
};

DESCRIBE(TankBattleUIMiddleBackground) {
  FIELDS(backgroundImage);
  REQUIRED(backgroundImage);
}

}  // namespace gearlock
