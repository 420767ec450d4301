#include "game/battle/view/TankView.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/scene/Activity.h"
#include "game/battle/buffs/TankBuff.h"
#include "game/battle/effects/AnimatorAssistanceScript.h"
#include "game/battle/view/TankEffectView.h"
#include "game/battle/view/TankViewSet.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/modifier/ModifierOnTankController.h"
#include "game/presentation/animation/AnimationHelper.h"
#include "game/presentation/effects/SpriteRecolor.h"
#include "game/presentation/effects/VFXSpawner.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(TankView) {
  FIELDS(_model, isTankAlly, _visualParent, _variableTankIsAimUp, _initOnAwake, _reinitOnEnable,
         _onInitForceReplaceTank, _forcedLayer, isDisableAnimation, _moveEvent, stompVFX);
  OPERATIONS(ReInit, ChangeTank, ForceStopMove, TankMoveAnimation, SetChargeWalk, GetDamagedAnimation,
             ShootProjectileAnimation, CheckResult, TankDestroyedAnimation, TankLoseStateAnimation,
             AnimateFrontCannonStandby, AnimateBackCannonStandby, SetAnimationTrigger, RequestTimeAnimation,
             DisplayBuffVFX, RemoveBuffVFX, CleanBuffVFX, SetHardAura);
}

namespace {

constexpr char kHardAura[] = "Hard Aura";

template <class T>
Ref<T> FindOrAdd(SceneObject& object) {
  const Ref<T> found = object.Find<T>();
  return found ? found : object.Add<T>();
}

}  // namespace

void TankView::PostAwake() {
  if (_initOnAwake && !Model()) ReInit();
}

void TankView::OnEnabled() {
  if (_reinitOnEnable) Init(_model ? _model : Model());
  if (!_variableTankIsAimUp) _variableTankIsAimUp = TankData::GetTankIsAimUp(!isTankAlly);
  UpdateAim();
  if (_variableTankIsAimUp) WhileEnabled(_variableTankIsAimUp->OnValueChange(), {this, &Self::UpdateAim});
  _activeTankViews->Add(this);
  if (OwnSet()) OwnSet()->AddItem(this);
}

void TankView::OnDisabled() {
  _activeTankViews->RemoveWhere([this](const Ref<TankView>& view) { return !view || view.Get() == this; });
  if (OwnSet()) OwnSet()->RemoveItem(this);
}

Ref<TankViewSet> TankView::OwnSet() const {
  return isTankAlly ? TankViewSet::AllyRuntimeSet() : TankViewSet::EnemyRuntimeSet();
}

void TankView::Init(Shared<TankModel> model) {
  if (model) model->FollowSlot();
  Bind(model);
  if (!model) ReplaceVisual(nullptr);
}

void TankView::ChangeTank(std::string tankName) {
  if (!Model()) Init(Make<TankModel>());
  Model()->ChangeTank(tankName);
}

void TankView::Invalidate() {
  const Ref<SceneObject> prefab = Model() ? Model()->TankPrefab() : nullptr;
  if (_onInitForceReplaceTank || prefab != _currentTankPrefab) ReplaceVisual(prefab);
  if (Model())
    FindOrAdd<VFXSpawner>(GetObject())
        ->SetNewID({Model()->IsPlayer() ? "TankViewAllyVFX" : "TankViewEnemyVFX", "TankViewVFX"});
  if (_currentTankModel) ModifierOnTankController::SetOnTank(&GetObject(), isTankAlly);
  BaseView::Invalidate();
}

void TankView::ReplaceVisual(Ref<SceneObject> prefab) {
  if (_currentTankModel) _currentTankModel->SetActive(false);
  Destroy(std::exchange(_currentTankModel, nullptr));
  _currentTankPrefab = prefab;
  _effectView = nullptr;
  _dying.Stop();
  if (!prefab) return;

  _currentTankModel = Copy(prefab, {.parent = _visualParent ? _visualParent : &GetObject()});
  if (!_forcedLayer.empty()) {
    _currentTankModel->SetLayer(_forcedLayer);
    _currentTankModel->SetLayerBelow(_currentTankModel->Layer());
  }
  _effectView = _currentTankModel->FindBelow<TankEffectView>(true);
  if (GetSpriteRecolor()) GetSpriteRecolor()->SetColor(Color::White());
  isTankDying = false;
  _currentSpeed = 0;

  const Ref<Animator> animator = TankAnimator();
  if (!animator) return;
  animator->SetEnabled(!isDisableAnimation);
  animator->SetBool("AimUp", _currentIsAimUp);
  if (!Model()->IsPlayer()) GetAnimationHelper()->SetOnAnimationEvent("angryStomp", {this, &Self::OnAngryStomp});
}

Ref<Animator> TankView::TankAnimator() const {
  return _currentTankModel ? _currentTankModel->FindBelow<Animator>(true) : Find<Animator>();
}

Ref<AnimationHelper> TankView::GetAnimationHelper() const {
  const Ref<Animator> animator = TankAnimator();
  return animator ? FindOrAdd<AnimationHelper>(animator->GetObject()) : nullptr;
}

Ref<AnimatorAssistanceScript> TankView::AnimatorAssist() const {
  const Ref<Animator> animator = TankAnimator();
  return animator ? FindOrAdd<AnimatorAssistanceScript>(animator->GetObject()) : nullptr;
}

Ref<TankView> TankView::OfSide(bool isAlly) {
  for (const Ref<TankView>& view : *_activeTankViews)
    if (view && view->isTankAlly == isAlly && view->Name() == "TankContainer") return view;
  return {};
}

Ref<SpriteRecolor> TankView::GetSpriteRecolor() const {
  return _currentTankModel ? _currentTankModel->FindBelow<SpriteRecolor>(true) : nullptr;
}

// Animation

void TankView::SetFlag(const std::string& name, bool value) {
  if (const Ref<Animator> animator = TankAnimator()) animator->SetBool(name, value);
}

void TankView::SetAnimationTrigger(std::string triggerName) {
  const Ref<Animator> animator = TankAnimator();
  if (!animator) return;
  animator->SetTrigger(triggerName);
  OnTrigger(triggerName);
}

void TankView::UpdateAim() {
  const bool isAimUp = _variableTankIsAimUp && _variableTankIsAimUp->Value();
  SetFlag("AimUp", isAimUp);
  if (std::exchange(_currentIsAimUp, isAimUp) != isAimUp) SetAnimationTrigger("ChangeAim");
}

void TankView::GetDamagedAnimation() {
  SetAnimationTrigger("GetDamaged");
  if (!isTankDying && GetSpriteRecolor()) GetSpriteRecolor()->Blink({2, 2, 2, 2}, 0.3f);
}

void TankView::RequestTimeAnimation(AnimationReplacer animParam) {
  switch (animParam.Type) {
    case EReplaceAnimType::SetOverrideOneTime:
      OverrideAnimation("Animation_Tank_Action", animParam.AnimationName);
      return SetAnimationTrigger("Action");
    case EReplaceAnimType::SetOverrideLoop:
      OverrideAnimation("Animation_Tank_OverideIdle", animParam.AnimationName);
      return SetFlag("OverrideIdle", true);
    case EReplaceAnimType::RemoveOverrideOneTime:
      if (TankAnimator()) TankAnimator()->ResetTrigger("Action");
      return;
    case EReplaceAnimType::RemoveOverrideLoop:
      return SetFlag("OverrideIdle", false);
    case EReplaceAnimType::None:
      return;
  }
}

void TankView::OverrideAnimation(const std::string& state, const std::string& clipName) {
  const Ref<AnimationHelper> helper = GetAnimationHelper();
  if (!helper) return;
  helper->OverrideAnimation(state, AssetStore::Load<AnimationClip>("Animation/" + clipName));
  OnOverride(state, clipName);
}

void TankView::OnAngryStomp() {
  RaiseIfSet(VariableGetter::GetEnemyStompEvent());
  if (stompVFX) Copy(stompVFX, {.parent = &GetObject()});
}

void TankView::CheckResult() {
  if (!Model() || !Model()->IsWin()) TankDestroyedAnimation();
}

void TankView::TankDestroyedAnimation() {
  if (!TankAnimator()) return;
  SetFlag("Dying", true);
  if (const Ref<SpriteRecolor> colors = GetSpriteRecolor()) {
    colors->SetColor(Color::White());
    colors->FadeTo(Color::Black(), 1);
  }
  isTankDying = true;
  _dying.Stop();
  _dying = StartRoutine(SlowDown());
}

Routine TankView::SlowDown() {
  const float duration = VariableGetter::GetGameplayWinLoseAnimationDuration()->Value();
  co_await Seconds(0.3f * duration);
  for (float share = 0; share < 1;) {
    share += duration > 0 ? Time::Delta() / (0.7f * duration) : 1;
    TankAnimator()->SetSpeed(Lerp(1.0f, 0.3f, share));
    co_await NextFrame();
  }
}

// Effects

void TankView::DisplayBuffVFX(Ref<TankBuff> buff) {
  if (_effectView) _effectView->DisplayBuffVFX(buff);
  if (buff->animationSpeedEffector && AnimatorAssist())
    AnimatorAssist()->AddAnimationSpeedEffector(buff->animationSpeedEffector);
}

void TankView::RemoveBuffVFX(Ref<TankBuff> buff) {
  if (_effectView) _effectView->RemoveBuffVFX(buff);
  if (buff->animationSpeedEffector && AnimatorAssist())
    AnimatorAssist()->RemoveAnimationSpeedEffector(buff->animationSpeedEffector);
}

void TankView::CleanBuffVFX() {
  if (AnimatorAssist()) AnimatorAssist()->ClearAnimationSpeedEffector();
}

void TankView::SetHardAura(int hardLevel) {
  if (!_effectView) return;
  const auto& auras = GlobalConstant::instance()->HardEnemyAura;
  if (hardLevel < 1 || auras.IsEmpty()) return _effectView->HideVFX(kHardAura);
  _effectView->AddVFX(kHardAura, auras[std::min(hardLevel, auras.Count()) - 1]);
  _effectView->DisplayVFX(kHardAura);
}

// Moving

void TankView::SetPosition(Vector3 localPosition) {
  if (Role::IsHostOrOffline()) GetObject().SetLocalPosition(localPosition);
}

void TankView::TankMoveAnimation(bool isMove) {
  if (Role::IsHostOrOffline()) SetFlag("Walk", isMove);
}

void TankView::SetChargeWalk(bool isCharging) {
  if (Role::IsHostOrOffline()) SetFlag("ChargeWalk", isCharging);
}

void TankView::MoveTo(Vector3 target, float, Callback<void()> onFinished) {
  if (Role::IsHostOrOffline()) StartMove({target}, false, std::move(onFinished));
}

void TankView::MoveTo(List<Vector3> targets, float, Callback<void()> onFinished) {
  if (targets.IsEmpty()) return onFinished();
  StartMove(std::move(targets), true, std::move(onFinished));
}

void TankView::ForceStopMove() {
  if (Role::IsClient()) return;
  _move.Stop();
  _currentSpeed = 0;
  TankMoveAnimation(false);
}

void TankView::ShowMoving(bool isMoving) {
  RaiseIfSet(_moveEvent, isMoving);
  if (_effectView) _effectView->TankMove(isMoving);
}

void TankView::StartMove(List<Vector3> targets, bool walks, Callback<void()> onFinished) {
  _move.Stop();
  _move = StartRoutine(Travel(std::move(targets), walks, std::move(onFinished)));
}

Routine TankView::Travel(List<Vector3> targets, bool walks, Callback<void()> onFinished) {
  Activity journey(*this);
  journey.Switch(Ref(this), &Self::ShowMoving, true);
  if (walks) {
    SetFlag("Walk", true);
    journey.AtEnd({this, [this] { SetFlag("Walk", false); }});
  }
  for (int i = 0; i < targets.Count(); ++i) co_await Drive(targets[i], i == targets.Count() - 1);
  journey.End();
  onFinished();
}

Routine TankView::Drive(Vector3 target, bool stopsInTheEnd) {
  const Ref<GlobalConstant> constants = GlobalConstant::instance();
  const Vector3 start = Position(), direction = (target - start).Normalized();
  const float length = Distance(start, target);
  float acceleration = constants->TankAcceleration, travelled = 0;
  bool isBraking = false;
  while (travelled < length) {
    if (!PauseExtension::GetPauseVariable()->Value()) {
      const float remaining = length - travelled;
      if (stopsInTheEnd && !isBraking && remaining < length * constants->DecelerationDistance) {
        isBraking = true;
        acceleration = -_currentSpeed * _currentSpeed / (2 * remaining);
      }
      _currentSpeed = Clamp(_currentSpeed + acceleration * Time::Delta(), 0.0f, constants->TankMaxSpeed);
      if (isBraking && _currentSpeed <= 0) break;
      travelled += _currentSpeed * Time::Delta();
      GetObject().SetPosition(start + direction * travelled);
    }
    co_await NextFrame();
  }
  if (!stopsInTheEnd) co_return;
  _currentSpeed = 0;
  GetObject().SetPosition(target);
}

}  // namespace gearlock
