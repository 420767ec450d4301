#include "game/enemy/attacks/AuraEmitter.h"

#include "engine/physics/Collider.h"
#include "game/enemy/EnemyBehaviour.h"

namespace gearlock {

DESCRIBE(AuraEmitter) { FIELDS(auraRadius); }

void AuraEmitter::OnTriggerEntered(Collider& other) {
  if (!other.Find<EnemyBehaviour>()) return;
  if (const Ref<IAuraAffected> affected = other.FindBelow<IAuraAffected>()) affected->Affect(this);
}

}  // namespace gearlock
