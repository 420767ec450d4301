/*
 * Gives commands their starting values by kind, copies them and answers questions about them.
 * Copying goes through the fields described here, so a member that is not among them has to be
 * copied by hand, as the completion flag is.
 */
#include "game/story/cutscene/CutsceneCommand.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/modifier/ModifierData.h"

namespace gearlock {

DESCRIBE(CutsceneCommand) {
  FIELDS(_isParallelWithPrevious, _activationDelay, _commandType, _string1, _string2, _object1, _object2, _vectorThree1,
         _float1, _float2, _int1, _int2, _int3, _bool1, _bool2, _color1, _intArray1);
}

CutsceneCommand::CutsceneCommand(CutsceneCommandType type) : _commandType(type) {
  // The slot starts at 0, which would scale the effect down to nothing.
  if (type == CutsceneCommandType::vnVFX) _float2 = 1;
  if (type != CutsceneCommandType::vnCameraPosition) return;
  _vectorThree1 = kDefaultCameraPosition;
  _float2 = kDefaultCameraSize;
}

Shared<CutsceneCommand> CutsceneCommand::Clone() const {
  const auto copy = Make<CutsceneCommand>();
  struct : CopyContext {
    // Returns the original, so the copy points at the same objects and does not duplicate them.
    Ref<Object> CopyOf(const Ref<Object>& original) override { return original; }
  } sameTargets;
  CopyFields(copy.Get(), this, StaticClass().Fields(), sameTargets);
  copy->_isCompleted = _isCompleted;
  return copy;
}

bool CutsceneCommand::HasLastingEffect() const {
  using enum CutsceneCommandType;
  // A kind that changes the game has to be listed here, or it counts as having no lasting effect.
  return List{raiseEvent,    setModifier,      modifierInfo,        modifierDraft,     projectileUpgrade,
              mechanicEvent, projectilePicker, merchantInteraction, projectileGainInfo}
      .Contains(_commandType);
}

Ref<GameEvent> CutsceneCommand::gameEvent() const { return _object1.As<GameEvent>(); }
Ref<ModifierData> CutsceneCommand::gameModifier() const { return _object1.As<ModifierData>(); }

bool AreAllCommandsCompleted(const CutsceneCommands& commands) {
  // An empty list counts as completed.
  return !commands.Any([](const Shared<CutsceneCommand>& command) { return !command->IsCompleted(); });
}

}  // namespace gearlock
