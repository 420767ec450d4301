/*
 * Finds the enemy that a species belongs to and offers it temporary changes of speed, colour and
 * armour. Each change registers its own undoing on the activity passed in, so the caller has
 * nothing to put back.
 */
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
  // Without an enemy above, or with a NetworkObject on it, the species is switched off.
  if (!_main || _main->Find<NetworkObject>()) SetEnabled(false);
}

void EnemySpecies::Hurry(Activity& activity, float speed) const {
  const Ref<NavMeshAgent> agent = _main->agent;
  // The usual speed is read here, before it is changed, so that the end of the activity can
  // restore it.
  activity.AtEnd({agent.Get(), [agent, usual = agent->Speed()] { agent->SetSpeed(usual); }});
  agent->SetSpeed(speed);
}

void EnemySpecies::Tint(Activity& activity, const Color& color) const {
  const Ref<SpriteRecolor> sprites = _main->spriteRecolor;
  if (!sprites) return;
  const auto show = [sprites](const Color& shown) {
    sprites->FadeTo(shown, 0);  // ends a blink, which would go back to white
    sprites->SetColor(shown);
  };
  show(color);
  activity.AtEnd({sprites.Get(), [show] { show(Color::White()); }});
}

// Each call adds a separate piece of armour, which is destroyed with the activity; the reference
// must not be used after that.
SuperArmor& EnemySpecies::PutOnArmor(Activity& activity) const {
  const Ref<SuperArmor> armor = _main->GetObject().Add<SuperArmor>();
  activity.AtEnd({armor.Get(), [armor] { Destroy(armor); }});
  return *armor;
}

}  // namespace gearlock
