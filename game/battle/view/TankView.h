#pragma once
#include "game/battle/status/TankModel.h"
#include "game/core/events/EventPayloads.h"
#include "game/core/ui/BaseView.h"

namespace engine {
class Animator;
}  // namespace engine

namespace gearlock {

class AnimationHelper;
class AnimatorAssistanceScript;
class BoolVariable;
class GameEventBool;
class SpriteRecolor;
class TankBuff;
class TankEffectView;
class TankViewSet;

/// Shows the tank of a slot, in the battle, on the world map and in the menus.
class TankView : public View<TankModel> {
  ENGINE_CLASS(TankView, BaseView)

 public:
  /// The one in the battle.
  static Ref<TankView> OfSide(bool isAlly);

  /// Without a model the view shows nothing.
  void Init(Shared<TankModel> model);
  /// With the model that content gave it.
  void ReInit() { Init(_model); }
  void ChangeTank(std::string tankName);
  void Invalidate() override;

  bool IsTankNull() const { return !Model(); }
  Ref<SceneObject> CurrentTankModel() const { return _currentTankModel; }
  Ref<Animator> TankAnimator() const;
  Ref<AnimationHelper> GetAnimationHelper() const;
  Ref<AnimatorAssistanceScript> AnimatorAssist() const;
  Ref<SpriteRecolor> GetSpriteRecolor() const;

  // These do nothing on a client. A move takes as long as the tank's acceleration makes it, and replaces one under way.
  void SetPosition(Vector3 localPosition);
  void MoveTo(Vector3 target, float duration, Callback<void()> onFinished = {});
  /// The move's callback is not called.
  void ForceStopMove();
  void TankMoveAnimation(bool isMove);
  void SetChargeWalk(bool isCharging);
  /// Along a path, on every peer.
  void MoveTo(List<Vector3> targets, float duration, Callback<void()> onFinished = {});
  bool IsDriving() const { return _move.IsRunning(); }

  void GetDamagedAnimation();
  void ShootProjectileAnimation() { SetAnimationTrigger("Shoot"); }
  void CheckResult();
  void TankDestroyedAnimation();
  void TankLoseStateAnimation(bool active) { SetFlag("Destroyed", active); }
  void AnimateFrontCannonStandby(bool active) { SetFlag("FrontCannonStandby", active); }
  void AnimateBackCannonStandby(bool active) { SetFlag("BackCannonStandby", active); }
  void SetAnimationTrigger(std::string triggerName);
  void RequestTimeAnimation(AnimationReplacer animParam);
  /// A clip of the folder "Animation" takes the place of a state's own.
  void OverrideAnimation(const std::string& state, const std::string& clipName);

  void DisplayBuffVFX(Ref<TankBuff> buff);
  void RemoveBuffVFX(Ref<TankBuff> buff);
  void CleanBuffVFX();
  /// Level 0 has none.
  void SetHardAura(int hardLevel);

  // For the mirror: an animator forgets a trigger within the frame.
  Chain<void(std::string)> OnTrigger;
  Chain<void(std::string, std::string)> OnOverride;  // state and clip

  bool isTankAlly = false;
  bool isTankDying = false;
  bool _reinitOnEnable = false;
  bool _onInitForceReplaceTank = true;  // also when the same tank is shown already

 private:
  void PostAwake() override;
  void OnEnabled() override;
  void OnDisabled() override;
  Ref<TankViewSet> OwnSet() const;

  void ReplaceVisual(Ref<SceneObject> prefab);
  void SetFlag(const std::string& name, bool value);
  void UpdateAim();
  void OnAngryStomp();
  Routine SlowDown();

  void ShowMoving(bool isMoving);
  void StartMove(List<Vector3> targets, bool walks, Callback<void()> onFinished);
  Routine Travel(List<Vector3> targets, bool walks, Callback<void()> onFinished);
  Routine Drive(Vector3 target, bool stopsInTheEnd);

  static inline GameLocal<List<Ref<TankView>>> _activeTankViews;

  Shared<TankModel> _model;
  Ref<SceneObject> _visualParent;          // the own object unless set
  Ref<BoolVariable> _variableTankIsAimUp;  // the side's unless set
  bool _initOnAwake = true;
  std::string _forcedLayer;
  bool isDisableAnimation = false;
  Ref<GameEventBool> _moveEvent;
  Ref<SceneObject> stompVFX;

  Ref<SceneObject> _currentTankPrefab, _currentTankModel;
  Ref<TankEffectView> _effectView;
  bool _currentIsAimUp = false;
  float _currentSpeed = 0;
  Routine _move, _dying;
};

}  // namespace gearlock
