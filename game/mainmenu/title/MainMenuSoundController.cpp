#include "engine/audio/Audio.h"
#include "engine/object/Describe.h"
#include "game/core/Core.h"
#include "game/data/save/SaveGameFactionPowerVariable.h"

namespace gearlock {

/// Plays the music of the leading faction.
class MainMenuSoundController : public Component {
  ENGINE_CLASS(MainMenuSoundController, Component)

 public:
  void Begin() {
    const std::string faction = SaveGameFactionPowerVariable::Get()->GetLeadingFactionID();
    if (!faction.empty()) Audio::Current().PlayMusic("BGM Main Menu " + faction);
  }
};
DESCRIBE(MainMenuSoundController) { OPERATIONS(Begin); }

}  // namespace gearlock
