#include "engine/object/Describe.h"
#include "game/battle/switches/SwitchController.h"
#include "game/gameplay/grab/InteractibleDetector.h"
#include "game/gameplay/props/ItemDispenserPushTrigger.h"
#include "game/tank/devices/ModifierObjectDamageMitigationController.h"

namespace gearlock {

/// On a trigger round a machine: tells a hero who steps up to it that a punch starts or hurries it, unless it rests.
class PunchPrompt : public Component, public IInteractible {
  ENGINE_CLASS(PunchPrompt, Component)

 public:
  bool isInteractionAvailable() override {
    if (const auto machine = FindAbove<SwitchController>()) return !machine->IsOnCooldown();
    if (const auto launcher = FindAbove<ModifierObjectDamageMitigationController>()) return !launcher->IsOnCooldown();
    return bool(FindAbove<ItemDispenserPushTrigger>());
  }
};

DESCRIBE(PunchPrompt) {}

}  // namespace gearlock
