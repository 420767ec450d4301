/*
 * Watches a trigger for living heroes, passes those within reach to the enemy's senses and
 * announces the find. OnUpdate keeps the trigger on just while there is no target, so the search
 * resumes when the target is lost.
 */
#include "game/enemy/senses/EnemyAggroDetector.h"

#include "engine/navigation/NavMesh.h"
#include "engine/physics/Collider.h"
#include "game/character/CharacterView.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/EnemyBehaviourManager.h"

namespace gearlock {

DESCRIBE(EnemyAggroDetector) {
  FIELDS(isEnabled);
  OPERATIONS(EnableDetector, DisableDetector, ExpandAggroRange);
}

namespace {
constexpr float kNoticeGap = 3;  // seconds
}

void EnemyAggroDetector::OnWake() {
  eb = FindAbove<EnemyBehaviour>(true);
  _collider = Find<Collider>();
}

void EnemyAggroDetector::OnUpdate() {
  if (isEnabled && eb && _collider) _collider->SetEnabled(!eb->GetTarget());
  if (notifDisplayTimer > 0) notifDisplayTimer -= Time::Delta();
}

void EnemyAggroDetector::OnTriggerEntered(Collider& other) {
  const Ref<CharacterView> hero = other.Find<CharacterView>();
  if (!eb || !hero || hero->IsDead() || !CanReach(*hero)) return;
  eb->senses->NoticeCharacter(hero);
  // The gap limits the announcements; the hero is noticed either way.
  if (notifDisplayTimer <= 0) {
    EnemyBehaviourManager::NotifyAggro(eb);
    notifDisplayTimer = kNoticeGap;
  }
  _collider->SetEnabled(false);
}

bool EnemyAggroDetector::CanReach(const CharacterView& hero) const {
  // Within attack range no path is needed; beyond it, the path must lead all the way.
  return Distance(hero.Position(), eb->Position()) <= eb->attackRange ||
         NavMesh::CalculatePath(eb->Position(), hero.Position()).status == NavMeshPathStatus::Complete;
}

void EnemyAggroDetector::Switch(bool isOn) {
  isEnabled = isOn;
  if (_collider) _collider->SetEnabled(isOn);
}

void EnemyAggroDetector::ExpandAggroRange(float multiplier) {
  // Works on a box trigger alone, and repeated calls multiply: 1.5 twice gives 2.25 times the
  // size.
  if (const Ref<BoxCollider> box = _collider.As<BoxCollider>()) box->SetSize(box->Size() * multiplier);
}

}  // namespace gearlock
