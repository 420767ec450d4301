#include "game/enemy/species/EnemySpecies.h"

#include "engine/navigation/NavMeshAgent.h"
#include "engine/net/NetworkObject.h"
#include "game/character/combat/SuperArmor.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/presentation/effects/SpriteRecolor.h"

namespace gearlock {

DESCRIBE(EnemySpecies) {}

void EnemySpecies::OnWake() {
  _main = FindAbove<EnemyBehaviour>(true);
  if (!_main || _main->Find<NetworkObject>()) SetEnabled(false);
}

void EnemySpecies::Tint(const Color& color) const {
  if (!_main->spriteRecolor) return;
  _main->spriteRecolor->FadeTo(color, 0);  // ends a blink, which would go back to white
  _main->spriteRecolor->SetColor(color);
}

SuperArmor& EnemySpecies::PutOnArmor() {
  TakeOffArmor();
  _addedArmor = _main->GetObject().Add<SuperArmor>();
  return *_addedArmor;
}

void EnemySpecies::TakeOffArmor() {
  if (_addedArmor) Destroy(_addedArmor);
}

void EnemySpecies::Hurry(float speed) {
  if (!_usualSpeed) _usualSpeed = _main->agent->Speed();
  _main->agent->SetSpeed(speed);
}

void EnemySpecies::RestoreSpeed() {
  if (_usualSpeed) _main->agent->SetSpeed(*std::exchange(_usualSpeed, {}));
}

}  // namespace gearlock
