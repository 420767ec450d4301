/*
 * Casts spells as routines: a wind-up, the effect, then a recovery. CastSkill does the timing and
 * Cast the effect, which in the base class strikes each area at once and in SkillHealSelf spreads
 * over several frames. Bullets are copied from the template of SkillCasterManager, whose instance
 * must have woken before FireBullet is called; the fireball uses its own shooter instead.
 */
#include "game/character/combat/Skill.h"

#include "engine/animation/AnimationClip.h"
#include "engine/physics/Physics.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Activity.h"
#include "engine/tween/Ease.h"
#include "game/character/CharacterView.h"
#include "game/character/combat/BasicProjectile.h"
#include "game/character/combat/ProjectileShooter.h"
#include "game/core/util/GlobalFunction.h"
#include "game/stage/GameStageManager.h"

namespace gearlock {

namespace {

Vector3 OnFloor(Vector2 direction) { return {direction.x, 0, direction.y}; }

Ref<BasicProjectile> FireBullet(const Vector3& start, Vector2 direction) {
  const Ref<BasicProjectile> bullet = SkillCasterManager::instance->GetBasicProjectile(start);
  // The direction isn't normalised here, so its length scales the speed: a unit direction flies at
  // 10, half of one at 5.
  bullet->Launch(0.4f, OnFloor(direction) * 10);
  return bullet;
}

Ref<SceneObject> Show(const Ref<SceneObject>& effect, const Vector3& position) {
  return effect ? Copy(effect, {.parent = GameStageManager::ActiveStageObject(), .position = position}) : nullptr;
}

}  // namespace

LayerMask SkillEffectData::Layers() const {
  // Stays empty for SkillTarget::none, so such an entry is cast on no layer.
  LayerMask layers;
  if (target == SkillTarget::enemy || target == SkillTarget::both) layers = LayerMask::Of({"Enemy"});
  if (target == SkillTarget::ally || target == SkillTarget::both) layers = layers | LayerMask::Of({"Player"});
  return layers;
}

DESCRIBE(Skill) {
  FIELDS(name, description, skillData, manaSlotCost, icon, iconInactive, skillColor, tAnticipation, tAction, tOvershoot,
         facingType, frontAnimation, backAnimation, sideAnimation);
}

void Skill::Cast(Ref<CharacterView> caster, Vector2 direction) {
  for (const SkillEffectData& data : skillData) {
    for (const Ref<Collider>& collider :
         Physics::OverlapSphere(caster->Position() + OnFloor(direction) * data.range, data.areaRadius, data.Layers())) {
      // The collider is checked because an earlier hit in the same sweep may have destroyed it.
      const Ref<IDamageable> target = collider ? collider->Find<IDamageable>() : nullptr;
      // The sign chooses: -5 heals 5, while 0 still counts as a hit and goes to TryGetDamaged.
      if (target && data.damage < 0) target->GetHealed(-data.damage);
      if (target && data.damage >= 0) target->TryGetDamaged(data.damage);
    }
  }
}

DESCRIBE(SkillFireball) {
  FIELDS(damage, shooter, onFireParticle);
  REQUIRED(shooter);
}

Routine SkillFireball::CastSkill(Ref<CharacterView> caster, Vector2 direction) {
  Activity cast(*this);
  cast.Set(this, &Self::isSkillCoroutineRunning, true);
  co_await Seconds(tAnticipation);
  // The caster may have gone during the wind-up.
  if (!caster) co_return;
  Cast(caster, direction);
  const Vector3 ahead = OnFloor(direction.Normalized());
  Show(onFireParticle, caster->Position() + Vector3::Up() * 1.5f + ahead);
  // The shot leaves even if the cast is cut short now.
  GlobalFunction::StartCoroutineWaitASecond({this,
                                             [=, this] {
                                               // The position is read when the wait is over, so the
                                               // shot leaves from where the caster stands by then,
                                               // but in the direction chosen at the cast.
                                               if (caster)
                                                 shooter->Shoot(damage, caster->Position() + ahead, caster,
                                                                caster->Position() + Vector3::Up());
                                             }},
                                            tAction);
  // Covers the delayed shot too: with an action of 0.3 and an overshoot of 0.2 seconds, the shot
  // leaves 0.3 into this wait of 0.5.
  co_await Seconds(tAction + tOvershoot);
}

DESCRIBE(SkillHealSelf) { FIELDS(_anticipationEffect, _actionEffect, _onHealEffect, colliderOffsetFromGround); }

Routine SkillHealSelf::CastSkill(Ref<CharacterView> caster, Vector2 direction) {
  Activity cast(*this);
  cast.Set(this, &Self::isSkillCoroutineRunning, true);
  // Takes the shown effects away when the cast ends. CancelSkill makes no use of the caster, so an
  // empty one will do.
  cast.AtEnd({this, [this] { CancelSkill({}); }});
  _shownEffects.Add(Show(_anticipationEffect, caster->Position()));
  co_await Seconds(tAnticipation);
  if (!caster) co_return;
  _shownEffects.Add(Show(_actionEffect, caster->Position()));
  Cast(caster, direction);
  co_await Seconds(tAction + tOvershoot);
}

void SkillHealSelf::Cast(Ref<CharacterView> caster, Vector2 direction) {
  if (skillData.IsEmpty()) return Logger::Log("No data on heal cast");
  // Only the first entry counts here. Its damage has to be negative to heal, for the sign isn't
  // checked as it is in Skill::Cast.
  const SkillEffectData& data = skillData.First();
  StartRoutine(
      Spread(caster->Position() + Vector3(direction.x, colliderOffsetFromGround, direction.y) * data.range, data));
}

// Center and data are taken by value because the routine runs on after Cast has returned.
Routine SkillHealSelf::Spread(Vector3 center, SkillEffectData data) {
  List<Ref<IDamageable>> healed;
  for (float share = 0; share < 1;) {
    co_await NextFrame();
    // With an action of 0.5 seconds, a frame of 0.1 adds 0.2. An action of zero reaches the full
    // circle in one step and avoids the division.
    share = tAction > 0 ? Clamp01(share + Time::Delta() / tAction) : 1;
    for (const Ref<Collider>& collider :
         Physics::OverlapSphere(center, data.areaRadius * Evaluate(Ease::OutSine, share), data.Layers())) {
      const Ref<IDamageable> target = collider->Find<IDamageable>();
      // The circle is searched anew each frame, so whoever stays inside would otherwise be healed
      // again each time.
      if (!target || healed.Contains(target)) continue;
      healed.Add(target)->GetHealed(-data.damage);
      if (const Ref<SceneObject> effect = Show(_onHealEffect, collider->Position())) Destroy(effect, 5);
    }
  }
}

void SkillHealSelf::CancelSkill(Ref<CharacterView>) {
  // The list is emptied as it is read, so a second call, such as the one at the end of the cast,
  // finds nothing left to destroy.
  for (const Ref<SceneObject>& effect : std::exchange(_shownEffects, {}))
    if (effect) Destroy(effect);
  isSkillCoroutineRunning = false;
}

DESCRIBE(SkillProjectile) {}

Routine SkillProjectile::CastSkill(Ref<CharacterView> caster, Vector2 direction) {
  FireBullet(caster->Position() + Vector3::Up() * 0.5f, direction);
  co_await NextFrame();
}

DESCRIBE(SkillCasterManager) {
  FIELDS(basicProjectile, skillBank);
  REQUIRED(basicProjectile);
}

Ref<BasicProjectile> SkillCasterManager::GetBasicProjectile(const Vector3& position) {
  // The bullet becomes a child of this object and would take on any other scale.
  GetObject().SetLocalScale(Vector3::One());
  return Copy(basicProjectile, {.parent = &GetObject(), .position = position, .rotation = Quaternion()});
}

// Only the effect of the data is used; the amounts are fixed at 2 healed and 3 hurt.
void SkillCasterManager::CastSkill(Ref<CharacterView> caster, SkillEffectData data) {
  const Ref<BasicProjectile> bullet = FireBullet(caster->Position() + Vector3::Up() * 1.5f, caster->direction);
  bullet->SetOnTriggerEnter([=](Collider& other) {
    const Ref<IDamageable> target = other.Find<IDamageable>();
    const Ref<CharacterView> hero = other.Find<CharacterView>();
    if (!target || (hero && hero == caster)) return;
    if (hero && data.effect == SkillEffect::healing)
      hero->GetHealed(2);
    else if (!hero && data.effect == SkillEffect::stunning)
      target->TryGetDamaged(3);
    else
      return;
    bullet->Vanish();
  });
}

}  // namespace gearlock
