/*
 * Lists a character's name and menu position as fields.
 */
#include "game/data/definitions/CharacterData.h"

namespace gearlock {

DESCRIBE(CharacterData) { FIELDS(_name, MainMenuPosition); }

}  // namespace gearlock
