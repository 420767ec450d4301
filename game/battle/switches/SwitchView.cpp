/*
 * Plays a switch's round as a routine: drain the gauge, report, fill it, report. The callbacks
 * drive the owner's phases, so the timing here is the real timing and not mere decoration.
 */
#include "game/battle/switches/SwitchView.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/render/ParticleSystem.h"
#include "engine/ui/Image.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/core/events/GameEvent.h"

namespace gearlock {

DESCRIBE(SwitchView) {
  FIELDS(_barFill, minFillValue, maxFillValue, _colorFull, _colorAction, _colorCooldown, _animator, ps,
         onActivatedEvent, onReadyEvent);
  REQUIRED(_barFill, _animator);
}

void SwitchView::OnStart() {
  // A round begun before the start keeps its own colour and fill.
  if (_round.IsDone()) Show(_colorFull, 1);
}

void SwitchView::Init(SwitchModel model, Callback<void()> onDurationFinished, Callback<void()> onCooldownFinished) {
  // The old round's callbacks are not called; the owner has to close its phases first.
  _round.Stop();
  _round = StartRoutine(Round(model, onDurationFinished, onCooldownFinished));
}

Routine SwitchView::Round(SwitchModel model, Callback<void()> onDurationFinished, Callback<void()> onCooldownFinished) {
  _animator->SetTrigger("damaged");
  if (ps) ps->Emit(5);
  RaiseIfSet(onActivatedEvent);

  _animator->SetBool("actionLoop", true);
  // With 3 of 4 seconds left the share is 0.75. A duration of 0 skips the loop, and with it the
  // division.
  for (float left = model.duration; left > 0; left -= Time::Delta()) {
    Show(_colorAction, left / model.duration);
    co_await NextFrame();
  }
  _animator->SetBool("actionLoop", false);
  _animator->SetBool("cooldown", true);
  SpecialEffects::Poof(Position());
  onDurationFinished();

  // Counts up, so the gauge fills; a cooldown of 0 skips this too.
  for (float t = 0; t < model.cooldown; t += Time::Delta()) {
    Show(_colorCooldown, t / model.cooldown);
    co_await NextFrame();
  }
  _animator->SetBool("cooldown", false);
  Show(_colorFull, 1);
  RaiseIfSet(onReadyEvent);
  SpecialEffects::AttackWarning(Position() + Vector3::Up(), 1.5f);
  onCooldownFinished();
}

void SwitchView::Show(const Color& color, float share) {
  _barFill->SetColor(color);
  // Limits of 0.2 and 0.8 turn a share of 0.75 into 0.65.
  _barFill->SetFillAmount(Lerp(minFillValue, maxFillValue, share));
}

}  // namespace gearlock
