#pragma once
#include "game/core/ui/BaseView.h"

namespace engine {
class Animator;
class Collider2D;
}  // namespace engine

namespace gearlock {

class TankUIParryModel : public IBaseModel {
 public:
  explicit TankUIParryModel(bool isEnemy) : IsEnemy(isEnemy) {}

  bool IsEnemy;
};

/// The zone before a tank in which the other side's projectiles break while the parry animation plays.
class TankUIParryView : public View<TankUIParryModel> {
  ENGINE_CLASS(TankUIParryView, BaseView)

 public:
  void Init(Shared<TankUIParryModel> model) { Bind(model); }
  bool IsEnemy() const { return Model() && Model()->IsEnemy; }
  void StartParryAnimation(Callback<void()> onFinishAnimation = {});
  /// The animation's last event.
  void OnParryFinished() { _onParry = false; }

 private:
  void OnStart() override;
  Routine Parry(Callback<void()> onFinishAnimation);

  Ref<Animator> _animator;
  Ref<Collider2D> _parryArea;  // tagged "Parry"
  bool _onParry = false;
};

class TankUIParryController : public Component {
  ENGINE_CLASS(TankUIParryController, Component)

 public:
  void ActivateParry() { _view->StartParryAnimation(); }
  void DisableParry() { _view->Deactivate(); }

 private:
  void OnStart() override { _view->Init(Make<TankUIParryModel>(_isEnemy)); }

  bool _isEnemy = false;
  Ref<TankUIParryView> _view;
};

}  // namespace gearlock
