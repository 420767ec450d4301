#include "game/character/combat/Weapon.h"

#include "engine/object/LayerMask.h"
#include "engine/physics/Collider.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/character/CharacterView.h"
#include "game/character/combat/SuperArmor.h"
#include "game/core/AssetPath.h"
#include "game/core/util/GlobalFunction.h"
#include "game/data/definitions/FSMData.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/gameplay/grab/HeroReach.h"

namespace gearlock {

DESCRIBE(WeaponHitBox) {}

DESCRIBE(Weapon) {
  FIELDS(static1, static2, static3, forward1, forward2, isAttackLooping, wielderType, _hitsWhileWindingUp, _owner,
         superArmorOverride);
  OPERATIONS(TryHeavyAttack, Stop, Transition, SetOwner, OverrideSuperArmor);
}

namespace {

ASSET(FSMData, WeaponMachine, "Variable/FSM/FSM_Weapon");

void FireOnce(Callback<void()>& hook) { std::exchange(hook, {})(); }

}  // namespace

void Weapon::OnWake() {
  _char = FindAbove<IDamageSource>(true);
  _director = FindAbove<IMotionHandler>(true);
  weaponFSM = AssetStore::Copy(WeaponMachine());
  if (weaponFSM) weaponFSM->Init();
  hitboxes = GetObject().FindAllBelow<WeaponHitBox>(true);
  for (const Ref<WeaponHitBox>& box : hitboxes) box->onCollide = {this, &Self::Hit};
  SetHitBoxes(false);
}

void Weapon::OnDisabled() {
  if (!IsBeingDestroyed()) StopSwing();
}

void Weapon::OnDestroyed() {
  if (weaponFSM) AssetStore::Destroy(weaponFSM);
}

Ref<CharacterView> Weapon::Hero() const { return _char.As<CharacterView>(); }

// False while the weapon takes no requests.
bool Weapon::PrepareWielder() {
  if (Hero()) Hero()->ToggleAgentMovement(true);
  return atkInputEnabled;
}

void Weapon::Attack(Callback<void()> onComplete, DamageSourceType attackType) {
  if (!PrepareWielder()) return;
  if (isAttacking) {
    queuedAction = "Attack";
    return;
  }
  weaponDmgType = attackType;
  StartSwing(static1, std::move(onComplete));
}

bool Weapon::TryHeavyAttack() {
  if (!PrepareWielder()) return false;
  if (isAttacking) {
    onInterrupt = {};
    queuedAction = "HeavyAttack";
    return false;
  }
  weaponDmgType = DamageSourceType::Heavy;
  StartSwing(static3);
  return true;
}

bool Weapon::Interrupt(const std::string& stateAction, Callback<void()> onAtkInterrupt) {
  if (!atkInputEnabled || !isAttacking) return false;
  queuedAction = stateAction;
  onInterrupt = std::move(onAtkInterrupt);
  return true;
}

bool Weapon::Transition(const std::string& eventName) {
  try {
    if (!weaponFSM || !weaponFSM->TriggerEvent(eventName)) return false;
    EnterState(weaponFSM->ActiveStateName());
    return true;
  } catch (const std::exception&) {
    Logger::Log("-------Catch Error-------");
    return false;
  }
}

void Weapon::EnterState(const std::string& state) {
  if (state == "Idle") EnterIdle();
  for (const auto& [name, swing] : {std::pair{"Static1", &static1},
                                    {"Static2", &static2},
                                    {"Static3", &static3},
                                    {"Forward1", &forward1},
                                    {"Forward2", &forward2}})
    if (state == name) StartSwing(*swing);
}

void Weapon::StartSwing(const WeaponSwing& swing, Callback<void()> onComplete) {
  StopSwing();
  activeCoroutine = Swing(swing, std::move(onComplete));
  _swing.Run(activeCoroutine);
}

void Weapon::StopSwing() {
  activeCoroutine = {};
  _blow.End();
  _swing.End();
}

Routine Weapon::Swing(WeaponSwing swing, Callback<void()> onComplete) {
  OnSwingAttack();
  _blow.Set(this, &Self::isAttacking, true);
  PutOnArmor();
  currentSwing = swing;
  _char->UpdateSwingAnimation(swing);
  _swing.Set(this, &Self::atkInputEnabled, false);
  queuedAction.clear();
  onInterrupt = {};
  hitColliders.Clear();
  _swing.AtEnd({this, [this] { SetHitBoxes(false); }});  // so that the next swing meets anew whatever stands in them
  SetHitBoxes(_hitsWhileWindingUp);
  co_await Seconds(swing.tAnticipation);

  SetHitBoxes(true);
  FireOnce(onAnticipationFinish);
  atkInputEnabled = true;
  const Vector2 facing = _director ? _director->GetDirection().Normalized() : Vector2();
  for (float t = 0; t <= swing.tAction;) {
    t += Time::Delta();
    const float speed = swing.movementCurve.Evaluate(swing.tAction > 0 ? Clamp01(t / swing.tAction) : 1);
    if (_director) _director->SetVelocity(Vector3(facing.x, 0, facing.y) * speed);
    co_await NextFrame();
  }
  onAttack(GetDamage(swing));
  FireOnce(onActionFinish);
  _blow.End();

  for (float t = 0; t <= swing.tOvershoot; t += Time::Delta()) {
    if (!queuedAction.empty() && onInterrupt) {
      StopSwing();
      FireOnce(onInterrupt);
      co_return;
    }
    co_await NextFrame();
  }
  const Routine own = activeCoroutine;
  onComplete();
  FireOnce(onAttackFinish);
  if (activeCoroutine == own) EnterIdle();  // else one of the two has begun the next swing
}

void Weapon::PutOnArmor() {
  const Ref<SceneObject> body = _char->GetGameObject();
  if (!body->Find<EnemyBehaviour>()) return;
  const Ref<SuperArmor> armor = body->Add<SuperArmor>();
  armor->damageReduction = superArmorOverride ? superArmorOverride->damageReduction : 0;
  armor->knockbackReduction = superArmorOverride ? superArmorOverride->knockbackReduction : 0;
  armor->isStaggerable = superArmorOverride && superArmorOverride->isStaggerable;
  _blow.AtEnd({armor.Get(), [armor] { Destroy(Ref<Component>(armor)); }});
}

void Weapon::SetHitBoxes(bool isOn) {
  for (const Ref<WeaponHitBox>& box : hitboxes) {
    box->damageType = weaponDmgType;
    box->Find<Collider>()->SetEnabled(isOn);
  }
}

void Weapon::Hit(Collider& other) {
  const Ref<SceneObject> body = &other.GetObject();
  const Ref<IDamageable> target = body->Find<IDamageable>();
  const bool isOwnSide = LayerName(body->Layer()) == (wielderType == WeaponWielderType::character ? "Player" : "Enemy");
  if (isOwnSide || !target || !currentSwing || hitColliders.Contains(&other)) return;
  if (Hero() && !Hero()->IsOwnedHere() && !MayReach({Hero()->Authority}, Hero()->Position())) return;
  hitColliders.Add(&other);

  // The target may be gone after the blow, and its answer may end the swing.
  const WeaponSwing swing = *currentSwing;
  const Vector3 center = other.GetBounds().center;
  const bool staggersWielder = SuperArmor::GetAttackerStaggerValue(body, weaponDmgType);
  const DamageHitInfo result = target->TryGetDamaged(GetDamage(swing), _char);
  if (result == DamageHitInfo::success) {
    // Every peer swings the heroes' weapons, but only the host those of the boarders.
    if (wielderType == WeaponWielderType::character)
      SpecialEffects::Impact(center, 1);
    else
      SpecialEffects::ShowAll(&SpecialEffects::Impact, center, 1);
    if (target) GlobalFunction::ApplyKnockback(target, _owner ? _owner : _char->GetGameObject(), swing.knockback);
    onSuccessSwing(swing, target);
  }
  if (result != DamageHitInfo::reflected && target) target->HitSound();
  if (staggersWielder && Hero()) Hero()->ExternalStagger();
}

int Weapon::GetDamage(const WeaponSwing& swing) const {
  if (!Hero()) return swing.damage;
  const BattleEffectVariable& effects = *BattleEffectVariable::Get();
  const auto percentage = static_cast<float>(effects.GetValueSum("Player Damage Addition Percentage"));
  const auto addition = static_cast<float>(effects.GetValueSum("Player Damage Addition"));
  const auto multiplier = static_cast<float>(effects.GetValueProduct("Player Damage Multiplier"));
  return RoundToInt(((1 + percentage) * static_cast<float>(swing.damage) + addition) * multiplier);
}

void Weapon::EnterIdle() {
  StopSwing();
  currentSwing.reset();
  onAnticipationFinish = onActionFinish = onAttackFinish = {};
  if (_char) _char->ExitActionAttacking();
}

DESCRIBE(PlayerWeaponController) {
  FIELDS(weapon, weaponMovements, defaultWeaponMovement, dashWeaponMovement);
  REQUIRED(weapon);
}

void PlayerWeaponController::OnEnabled() {
  const bool dashes = BattleEffectVariable::Get()->GetBoolValue("Player Weapon Movement Dash");
  weapon->static1.movementCurve = dashes ? dashWeaponMovement : defaultWeaponMovement;
}

}  // namespace gearlock
