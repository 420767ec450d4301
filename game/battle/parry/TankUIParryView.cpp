#include "game/battle/parry/TankUIParryView.h"

#include "engine/animation/Animator.h"
#include "engine/physics/Collider2D.h"
#include "engine/scene/Activity.h"

namespace gearlock {

DESCRIBE(TankUIParryView) {
  FIELDS(_animator, _parryArea);
  REQUIRED(_animator, _parryArea);
  OPERATIONS(OnParryFinished);
}

DESCRIBE(TankUIParryController) {
  FIELDS(_isEnemy, _view);
  REQUIRED(_view);
  OPERATIONS(ActivateParry, DisableParry);
}

void TankUIParryView::OnStart() { _parryArea->SetEnabled(false); }

void TankUIParryView::StartParryAnimation(Callback<void()> onFinishAnimation) {
  if (GetObject().IsActiveInHierarchy())
    StartRoutine(Parry(onFinishAnimation));
  else
    onFinishAnimation();
}

Routine TankUIParryView::Parry(Callback<void()> onFinishAnimation) {
  Activity parry(*this);
  parry.Switch(_parryArea, &Collider2D::SetEnabled, true);
  _onParry = true;
  _animator->SetTrigger("Parry");
  co_await While([this] { return _onParry; });
  parry.End();
  onFinishAnimation();
}

}  // namespace gearlock
