#include "game/character/CharacterSoundView.h"

#include "game/core/events/GameEvent.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

DESCRIBE(CharacterSoundView) { OPERATIONS(Attack, Damaged); }

void CharacterSoundView::Init(const std::string& characterName) {
  _charAttackEvent = VariableGetter::GetEventTrigger("Gameplay/Trigger_Gameplay_Attack_" + characterName);
  _charDamagedEvent = VariableGetter::GetEventTrigger("Gameplay/Trigger_Gameplay_Damaged_" + characterName);
}

void CharacterSoundView::Attack() { RaiseIfSet(_charAttackEvent); }
void CharacterSoundView::Damaged() { RaiseIfSet(_charDamagedEvent); }

}  // namespace gearlock
