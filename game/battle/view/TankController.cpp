/*
 * Passes orders on to one tank view, so that callers needn't hold the view themselves. Every call
 * goes through GetView, which makes it work before Init as well. Beyond that it remembers the
 * aura's level and, when not connected, stores the chosen tank with the matchmaker.
 */
#include "game/battle/view/TankController.h"

#include "engine/object/Describe.h"
#include "game/battle/view/TankView.h"
#include "game/presentation/effects/SpriteRecolor.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"

namespace gearlock {

DESCRIBE(TankController) {
  FIELDS(_view);
  OPERATIONS(Init, ChangeTank, ReinitTank, EmptyTank, PlayChangeTankAnimation, PlayReadyTankAnimation,
             PlayFidgetingAnimation, PlayTankDestroyedAnimation, ChangeColor, EmitHardAura);
}

// Looks the view up on each call until Init or the content has set it.
Ref<TankView> TankController::GetView() const { return _view ? _view : Find<TankView>(); }
bool TankController::IsTankEmpty() const { return GetView()->IsTankNull(); }

void TankController::ChangeTank(std::string tankName) {
  GetView()->ChangeTank(tankName);
  // While connected, the matchmaker's choice stays as it is.
  if (!Role::IsConnected() && Matchmaker::Instance) Matchmaker::Instance->TankId = tankName;
}

void TankController::ReinitTank() { GetView()->ReInit(); }
// A view without a tank, as opposed to ReinitTank, which passes none on.
void TankController::EmptyTank() { GetView()->Init(nullptr); }

void TankController::PlayChangeTankAnimation() { GetView()->SetAnimationTrigger("ChangeTank"); }
void TankController::PlayReadyTankAnimation() { GetView()->SetAnimationTrigger("ReadyTank"); }
void TankController::PlayFidgetingAnimation() { GetView()->SetAnimationTrigger("Fidgeting"); }
void TankController::PlayTankDestroyedAnimation() { GetView()->TankDestroyedAnimation(); }

void TankController::MoveTank(Vector3 target, float duration, Callback<void()> onFinished) {
  GetView()->MoveTo(target, duration, std::move(onFinished));
}

void TankController::MoveTank(List<Vector3> targets, float duration, Callback<void()> onFinished) {
  GetView()->MoveTo(std::move(targets), duration, std::move(onFinished));
}

// Moves the view's object, which may be another than the controller's own.
void TankController::SetPosition(Vector3 position) { GetView()->GetObject().SetPosition(position); }

void TankController::ChangeColor(Color color) {
  // A view without a recolor part keeps its colours.
  if (const Ref<SpriteRecolor> colors = GetView()->GetSpriteRecolor()) colors->SetColor(color);
}

void TankController::SetTankScaleFromDifficulty(bool isHard) {
  SceneObject& tank = GetView()->GetObject();
  const float size = isHard ? 1.3f : 1;
  // The sign of x holds the way the tank faces: a hard tank at x -1 becomes (-1.3, 1.3, 1.3). The
  // size is set and not multiplied, so repeated calls don't make it grow.
  tank.SetLocalScale({tank.LocalScale().x < 0 ? -size : size, size, size});
}

void TankController::EmitHardAura(int hardLevel) {
  GetView()->SetHardAura(hardLevel);
  // Kept for Hard_level.
  _hard_level = hardLevel;
}

}  // namespace gearlock
