/*
 * Picks the tween curve for a command's ease, and ties a command's completion to the end of a
 * tween through a routine that the player runs.
 */
#include "game/story/cutscene/commands/CommandFamily.h"

#include "game/story/cutscene/CutscenePlayer.h"

namespace gearlock {

namespace {

Ease Pick(MoveEase ease, Ease in, Ease out, Ease inOut) {
  if (ease == MoveEase::easeIn) return in;
  if (ease == MoveEase::easeOut) return out;
  if (ease == MoveEase::easeInOut) return inOut;
  // What is left over, such as MoveEase::none, gets OutQuad.
  return ease == MoveEase::linear ? Ease::Linear : Ease::OutQuad;
}

}  // namespace

Ease CommandFamily::SineEase(MoveEase ease) { return Pick(ease, Ease::InSine, Ease::OutSine, Ease::InOutSine); }
Ease CommandFamily::ExponentialEase(MoveEase ease) { return Pick(ease, Ease::InExpo, Ease::OutExpo, Ease::InOutExpo); }

void CommandFamily::Complete(const Command& command) { _player.CompleteCommand(command); }

void CommandFamily::CompleteAfter(const Tween& tween, const Command& command) {
  // A tween without duration, as in a preview, reaches its end values here, before the routine
  // starts to wait for it.
  if (tween.Duration() <= 0) tween.Complete();
  _player.StartRoutine(Await(_player.Own(tween), _player.CompletionOf(command)));
}

Routine CommandFamily::Await(Tween tween, Callback<void()> then) {
  co_await tween;
  then();
}

}  // namespace gearlock
