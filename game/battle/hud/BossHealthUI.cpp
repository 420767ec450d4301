/*
 * Shows a boss's health as one bar that UpdateHealth sets at once and a second that OnUpdate draws
 * after it. OnWake keeps the designed width and background alpha, on which later widths and fades
 * are based, so it has to run before them.
 */
#include "game/battle/hud/BossHealthUI.h"

#include "engine/tween/Ease.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rectangle.h"
#include "game/enemy/EnemyBehaviour.h"

namespace gearlock {

DESCRIBE(BossHealthUI) {
  FIELDS(healthBar, healthBarDecay, backgroundBar);
  REQUIRED(healthBar, healthBarDecay, backgroundBar);
  OPERATIONS(UpdateHealth, ToggleDisplay);
}

namespace {
constexpr float kFadeTime = 0.4f;
constexpr float kLeastDecay = 30, kDecayOfGap = 10;  // a second
}  // namespace

void BossHealthUI::OnWake() {
  defaultBGAlpha = backgroundBar->GetColor().a;
  maxBarWidth = healthBar->Width();
  // Comes last, as it overwrites the alpha that was just read.
  SetOpacity(0);
}

void BossHealthUI::UpdateHealth() {
  if (boss) healthBar->SetWidth(boss->health->GetHealthPercentage() * maxBarWidth);
}

void BossHealthUI::OnUpdate() {
  const float trailing = healthBarDecay->Width(), gap = std::abs(trailing - healthBar->Width());
  // At a gap of 50 the bar moves at 500 a second. Below a gap of 3 the floor of 30 takes over, so
  // it closes fully instead of creeping.
  if (gap > 0)
    healthBarDecay->SetWidth(
        MoveTowards(trailing, healthBar->Width(), Time::Delta() * std::max(kLeastDecay, gap * kDecayOfGap)));
}

void BossHealthUI::ToggleDisplay(bool toggle) {
  if (_fade.IsRunning() || toggle == isVisible) return;
  isVisible = toggle;
  _fade = StartRoutine(Fade(toggle));
}

Routine BossHealthUI::Fade(bool isShown) {
  for (float share = 0; share < 1;) {
    co_await NextFrame();
    share = Clamp01(share + Time::Delta() / kFadeTime);
    const float eased = Evaluate(Ease::OutQuad, share);
    SetOpacity(isShown ? eased : 1 - eased);
  }
}

void BossHealthUI::SetOpacity(float opacity) {
  for (const Ref<Graphic>& graphic : GetObject().FindAllBelow<Graphic>()) {
    Color color = graphic->GetColor();
    // The background fades only up to its designed alpha, everything else to 1.
    color.a = graphic.Get() == backgroundBar.Get() ? opacity * defaultBGAlpha : opacity;
    graphic->SetColor(color);
  }
}

}  // namespace gearlock
