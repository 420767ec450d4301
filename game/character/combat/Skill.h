#pragma once
#include "engine/object/LayerMask.h"
#include "game/core/Core.h"

namespace engine {
class AnimationClip;
class Sprite;
}  // namespace engine

namespace gearlock {

class BasicProjectile;
class CharacterView;
class IDamageable;
class ProjectileShooter;

ENGINE_ENUM(SkillEffect, none, healing, stunning);
ENGINE_ENUM(SkillTarget, enemy, ally, both, none);
ENGINE_ENUM(VisualFacingType, forceFront, forceFrontSide, force2Ways, force3Ways);

struct SkillEffectData {
  int damage = 0;   // a negative one heals
  float range = 0;  // from the caster to the middle of the area
  float areaRadius = 0;
  SkillEffect effect = SkillEffect::none;
  SkillTarget target = SkillTarget::enemy;
  ENGINE_STRUCT(SkillEffectData, damage, range, areaRadius, effect, target)

  LayerMask Layers() const;
};

/// A spell for a hero, cast in a direction on the floor. No hero has one at present.
class Skill : public Component {
  ENGINE_CLASS(Skill, Component)

 public:
  /// The effect itself: hurts or heals all in each area.
  virtual void Cast(Ref<CharacterView> caster, Vector2 direction);
  /// With wind-up and recovery.
  virtual Routine CastSkill(Ref<CharacterView> caster, Vector2 direction) = 0;
  virtual void CancelSkill(Ref<CharacterView> caster) {}

  std::string name, description;
  List<SkillEffectData> skillData;
  int manaSlotCost = 0;
  Ref<Sprite> icon, iconInactive;
  Color skillColor;
  float tAnticipation = 0, tAction = 0, tOvershoot = 0;
  VisualFacingType facingType = VisualFacingType::forceFront;
  Ref<AnimationClip> frontAnimation, backAnimation, sideAnimation;
  bool isSkillCoroutineRunning = false;
};

class SkillFireball : public Skill {
  ENGINE_CLASS(SkillFireball, Skill)

 public:
  Routine CastSkill(Ref<CharacterView> caster, Vector2 direction) override;

 private:
  int damage = 0;
  Ref<ProjectileShooter> shooter;
  Ref<SceneObject> onFireParticle;
};

/// Heals, once each, all whom a widening circle reaches.
class SkillHealSelf : public Skill {
  ENGINE_CLASS(SkillHealSelf, Skill)

 public:
  void Cast(Ref<CharacterView> caster, Vector2 direction) override;
  Routine CastSkill(Ref<CharacterView> caster, Vector2 direction) override;
  void CancelSkill(Ref<CharacterView> caster) override;

 private:
  Routine Spread(Vector3 center, SkillEffectData data);

  Ref<SceneObject> _anticipationEffect, _actionEffect, _onHealEffect;
  float colliderOffsetFromGround = 2;

  List<Ref<SceneObject>> _shownEffects;
};

/// A bullet that does nothing.
class SkillProjectile : public Skill {
  ENGINE_CLASS(SkillProjectile, Skill)

 public:
  Routine CastSkill(Ref<CharacterView> caster, Vector2 direction) override;
};

class SkillCasterManager : public Component {
  ENGINE_CLASS(SkillCasterManager, Component)

 public:
  static inline GameLocal<Ref<SkillCasterManager>> instance;

  /// None outside the bank.
  Ref<Skill> GetSkill(int index) const { return index >= 0 && index < skillBank.Count() ? skillBank[index] : nullptr; }
  int GetSkillCount() const { return skillBank.Count(); }
  Ref<BasicProjectile> GetBasicProjectile(const Vector3& position);
  /// A bullet that heals the first hero it meets, or hurts the first other thing.
  void CastSkill(Ref<CharacterView> caster, SkillEffectData data);

 private:
  void OnWake() override { instance = this; }

  Ref<BasicProjectile> basicProjectile;
  List<Ref<Skill>> skillBank;
};

}  // namespace gearlock
