#include "game/character/CharacterColorer.h"

#include "game/presentation/effects/SpriteRecolor.h"

namespace gearlock {

DESCRIBE(CharacterColorer) { FIELDS(color); }

void CharacterColorer::OnStart() {
  if (const Ref<SpriteRecolor> recolor = FindBelow<SpriteRecolor>()) recolor->SetColor(color);
}

}  // namespace gearlock
