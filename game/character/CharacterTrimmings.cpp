#include "game/character/CharacterTrimmings.h"

#include "engine/render/Material.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/effects/SpriteRecolor.h"

namespace gearlock {

DESCRIBE(CharacterColorer) { FIELDS(color); }

void CharacterColorer::OnStart() {
  if (const Ref<SpriteRecolor> recolor = FindBelow<SpriteRecolor>()) recolor->SetColor(color);
}

DESCRIBE(CharacterGroundView) {
  FIELDS(radiusProjector);
  OPERATIONS(SetAirborne, SetDead);
}

void CharacterGroundView::OnStart() {
  radiusProjectorInitialSize = radiusProjector->orthographicSize;
  airBorneRadiusSize = 0.3f * radiusProjectorInitialSize;
  radiusColor = radiusProjector->OwnMaterial()->GetMainColor();
}

void CharacterGroundView::OnUpdate() {
  float& size = radiusProjector->orthographicSize;
  const float target = _isAirborne ? airBorneRadiusSize : radiusProjectorInitialSize;
  size = MoveTowards(size, target, std::max(10 * Time::Delta(), std::abs(target - size) / 2));
  radiusProjector->OwnMaterial()->SetMainColor(_isDead ? Color::Gray() : radiusColor);
}

DESCRIBE(CharacterSoundView) { OPERATIONS(Attack, Damaged); }

void CharacterSoundView::Init(const std::string& characterName) {
  _charAttackEvent = VariableGetter::GetEventTrigger("Gameplay/Trigger_Gameplay_Attack_" + characterName);
  _charDamagedEvent = VariableGetter::GetEventTrigger("Gameplay/Trigger_Gameplay_Damaged_" + characterName);
}

void CharacterSoundView::Attack() { RaiseIfSet(_charAttackEvent); }
void CharacterSoundView::Damaged() { RaiseIfSet(_charDamagedEvent); }

}  // namespace gearlock
