#pragma once
#include "game/core/Core.h"

namespace gearlock {

class AtlasUIPicker;
class StringVariable;

/// One half of the versus screen, on an object named "BG Ally" or "BG Enemy". Shows the biome; in a session the host's.
class VersusBackground : public Component {
  ENGINE_CLASS(VersusBackground, Component)

 private:
  void OnEnabled() override;
  std::string ForOwnSide(const std::string& enemySideName) const;

  Ref<AtlasUIPicker> _atlasPicker;
  std::string _namingFormat;  // {0} is the biome; the two halves differ in one letter, L or R
  Ref<StringVariable> _currentBiomeVariable;

  std::string ui_name;  // the sprite for this device's own biome
};

}  // namespace gearlock
