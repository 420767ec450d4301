/*
 * Links a boss to its enemy and its health bar, and turns changes of the pose into effects. Slam
 * changes the pose through SetPose, which calls ShowPose with the old one, so the crack is shown
 * by comparing the two.
 */
#include "game/enemy/bosses/BossScript.h"

#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/battle/hud/BossHealthUI.h"
#include "game/character/CharacterView.h"
#include "game/enemy/EnemyBehaviour.h"

namespace gearlock {

DESCRIBE(BossScript) { FIELDS(bossUI); }

void BossScript::OnWake() {
  _main = FindAbove<EnemyBehaviour>(true);
  if (bossUI) bossUI->SetBoss(_main);
}

bool BossScript::IsFighting() const { return _main && !_main->IsMirror(); }

void BossScript::OnLateUpdate() {
  if (!bossUI || !_main) return;
  bossUI->UpdateHealth();
  bossUI->ToggleDisplay(_main->health->GetHealth() > 0);
}

void BossScript::ShowPose(const BossPose& before) {
  // The count is compared, not the scale, so two equal slams in a row both crack the ground.
  if (_pose.slams != before.slams) SpecialEffects::GroundCrack(Position(), _pose.crackScale);
}

void BossScript::Slam(int damage, float reach, float crackScale) {
  BossPose pose = _pose;
  // Counted up before SetPose, or ShowPose would see no change.
  ++pose.slams;
  pose.crackScale = crackScale;
  SetPose(pose);
  for (const Ref<Collider>& collider :
       Physics::OverlapBox(Position() + Vector3::Up() * 2, {reach, 0.5f, reach}, {}, LayerMask::Of({"Player"})))
    if (const auto hero = collider->Find<CharacterView>()) hero->TryGetDamaged(damage, _main);
}

}  // namespace gearlock
