/*
 * Keeps a ring of flies turning while enabled and hands them out to heroes at its trigger. Both
 * trigger events go through SendFly, which picks a fly by its present owner: nobody on entry, the
 * leaving hero on exit.
 */
#include "game/enemy/species/EnemyCorpseFlowerBehaviour.h"

#include "engine/physics/Collider.h"
#include "game/character/CharacterView.h"
#include "game/enemy/attacks/OrbiterManager.h"

namespace gearlock {

DESCRIBE(EnemyCorpseFlowerBehaviour) {
  FIELDS(orbitingParent, flyPref, fliesCount, orbitRadius, orbitSpeed);
  REQUIRED(orbitingParent, flyPref);
}

void EnemyCorpseFlowerBehaviour::SpawnFlies() {
  for (const Ref<SceneObject>& fly : OrbiterManager::BuildRing(orbitingParent, flyPref, fliesCount, orbitRadius, 2))
    flies.Add({fly, {}});
  orbitTween = OrbiterManager::Spin(orbitingParent, orbitSpeed);
}

void EnemyCorpseFlowerBehaviour::OnTriggerEntered(Collider& other) { SendFly({}, other.Find<CharacterView>()); }

void EnemyCorpseFlowerBehaviour::OnTriggerLeft(Collider& other) {
  SendFly(other.Find<CharacterView>(), other.Find<CharacterView>());
}

// Nothing happens for a collider without a hero or when no fly matches, as with an emptied ring.
// On exit both arguments are the same hero, so their fly keeps its owner and is told to join the
// orbit again.
void EnemyCorpseFlowerBehaviour::SendFly(const Ref<CharacterView>& from, const Ref<CharacterView>& to) {
  const int index = flies.FindIndex([&](const Fly& fly) { return fly.flyObject && fly.targetChar == from; });
  if (!to || index < 0) return;
  flies[index].targetChar = to;
  OrbiterManager::JoinOrbit(flies[index].flyObject, to);
}

void EnemyCorpseFlowerBehaviour::OnDisabled() {
  orbitTween.Kill();
  // Flies that circle a hero are spared; only those still in the ring go.
  for (const Fly& fly : std::exchange(flies, {}))
    if (fly.flyObject && !fly.targetChar) Destroy(fly.flyObject);
}

}  // namespace gearlock
