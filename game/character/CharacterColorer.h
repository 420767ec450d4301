#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Tints the sprites below its object.
class CharacterColorer : public Component {
  ENGINE_CLASS(CharacterColorer, Component)

 private:
  void OnStart() override;

  Color color = Color::White();
};

}  // namespace gearlock
