/*
 * Scales the whole picture in steps and keeps the choice in the saved settings. The view polls the
 * model for input each frame; a step goes through the model, which shows the new scale and stores
 * it in the same call. Confirming therefore has nothing left to store, while cancelling writes
 * back the scale noted when the screen opened. StartAdjust must bind the model before it notes
 * that scale.
 */
#include "game/presentation/screens/ScreenAdjustController.h"

#include "engine/render/Material.h"
#include "engine/render/RenderSystem.h"
#include "engine/render/Window.h"
#include "game/core/events/GameEvent.h"
#include "game/data/save/SaveGameSettingVariable.h"
#include "game/presentation/widgets/MenuInput.h"

namespace gearlock {
namespace {

ASSET(Material, ScalerMaterial, "/UI/Screen Adjust/Mat_Screen_Adjust");

}  // namespace

ScreenAdjustModel::ScreenAdjustModel() {
  if (Aspect() <= 0) SetAspect(1);
}

bool ScreenAdjustModel::IsPushed(int direction) {
  return MenuInput::Direction(InputButtons::UIHorizontal, 0.1f) == direction ||
         MenuInput::Direction(InputButtons::UIVertical, 0.1f) == direction;
}

bool ScreenAdjustModel::IsConfirm() const { return MenuInput::TakePress(InputButtons::UISubmit); }
bool ScreenAdjustModel::IsCancel() const { return MenuInput::TakePress(InputButtons::UICancel); }
float ScreenAdjustModel::Aspect() const { return SaveGameSettingVariable::Get()->Data().CurrentAspectRatio; }

void ScreenAdjustModel::AddAspect(float step) {
  const float hundredths = RoundHalfEven((Aspect() + step) * 100);  // so that the steps come back to exactly 1
  // At 1.1 a further step up gives 115 hundredths, or 1.15, and is held at 1.1.
  SetAspect(Clamp(hundredths / 100, kLeast, kMost));
}

void ScreenAdjustModel::SetAspect(float scale) {
  ScreenAdjustController::ApplyScale(scale);
  SaveGameSettingVariable::Get()->SetNewAspectRatio(scale);
}

DESCRIBE(ScreenAdjustView) {
  FIELDS(_cooldownTime);
  OPERATIONS(Increase, Reduce, Confirm, Cancel);
}

void ScreenAdjustView::OnUpdate() {
  if (!Model()) return;
  // Unscaled time lets the cooldown run out even while the game's time scale is 0. Confirm and
  // cancel don't wait for it.
  _cooldownAxis -= Time::UnscaledDelta();
  if (_cooldownAxis <= 0 && Model()->IsIncrease())
    Increase();
  else if (_cooldownAxis <= 0 && Model()->IsReduce())
    Reduce();
  else if (Model()->IsConfirm())
    Confirm();
  else if (Model()->IsCancel())
    Cancel();
}

void ScreenAdjustView::Step(float step) {
  _cooldownAxis = _cooldownTime;
  Model()->AddAspect(step);
}

void ScreenAdjustView::Confirm() {
  ScreenAdjustModel::ScreenAdjustVariable()->Raise();
  Finish();
}

void ScreenAdjustView::Cancel() {
  // From 1, two steps down have stored 0.9 by now; this stores and shows 1 again.
  Model()->RevertAspect();
  Finish();
}

void ScreenAdjustView::Finish() {
  // Emptied before the call, so that one opening reports its end once.
  std::exchange(_onComplete, {})();
  Deactivate();
}

DESCRIBE(ScreenAdjustController) {
  FIELDS(_view);
  OPERATIONS(ApplySavedScale);
}

void ScreenAdjustController::OnStart() {
  // A view that StartAdjust has already bound stays open.
  if (_view && !_view->Model()) _view->Deactivate();
}

void ScreenAdjustController::OnDisabled() {
  if (_view && !IsBeingDestroyed()) _view->Deactivate();
}

float ScreenAdjustController::Scale() { return ScalerMaterial()->GetFloat("_Scale"); }

void ScreenAdjustController::ApplyScale(float scale) {
  ScalerMaterial()->SetFloat("_Scale", scale);
  if (Window* window = RenderSystem::Current().GetWindow()) window->pictureScale = scale;
}

void ScreenAdjustController::ApplySavedScale() {
  if (const float saved = SaveGameSettingVariable::Get()->Data().CurrentAspectRatio; saved > 0) ApplyScale(saved);
}

void ScreenAdjustController::StartAdjust(Callback<void()> onComplete) {
  if (!_view) _view = Copy(ViewTemplate(), {.parent = &GetObject()})->Find<ScreenAdjustView>();
  _view->Bind(Make<ScreenAdjustModel>());
  // The model's constructor has by now replaced an unset scale with 1, so a usable one is noted.
  _view->Model()->SaveCurrentAspect();
  _view->SetupEvent(std::move(onComplete));
  _view->Activate();
}

}  // namespace gearlock
