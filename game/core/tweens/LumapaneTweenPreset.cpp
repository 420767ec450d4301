/*
 * Builds one sequence from a preset's lists of commands. PlaySequence asks each command for a
 * tween through ApplyCommandOn, which combines the authored values with the target's resting ones,
 * except for colours. Between then sets the start and end, and Timed adds the offset and the ease.
 * Since the resting values are read and not the current ones, a pop that interrupts another
 * doesn't shift the place where the target ends up.
 */
#include "game/core/tweens/LumapaneTweenPreset.h"

#include "game/core/ui/RectTransformDefaultValueSaver.h"

namespace gearlock {

using Resting = RectTransformDefaultValueSaverExtension;

DESCRIBE(LumapaneTweenPreset) {
  FIELDS(useRectTransform, rectTransformAnchoredPos, rectTransformSizeDelta, rectTransformRotation, rectTransformScale,
         useImage, imageColor);
}

Tween LumapaneTweenPreset::PlaySequence(Ref<SceneObject> target, float totalDuration, float delay, bool isReversed,
                                        Callback<void()> onComplete) const {
  Sequence sequence = Sequence::New();
  const auto insert = [&](const auto& commands, const auto& changed) {
    // All commands go in at the same delay, so they overlap unless their own offsets set them
    // apart.
    for (const auto& command : commands)
      sequence.Insert(delay, command.ApplyCommandOn(changed, totalDuration, isReversed));
  };
  if (const Ref<Rectangle> rectangle = target->Find<Rectangle>(); rectangle && useRectTransform) {
    insert(rectTransformAnchoredPos, rectangle);
    insert(rectTransformSizeDelta, rectangle);
    insert(rectTransformScale, rectangle);
    insert(rectTransformRotation, rectangle);
  }
  if (const Ref<Image> image = target->Find<Image>(); image && useImage) insert(imageColor, image);
  // Appended after the inserts, so it follows the command that ends last. That can be later than
  // the total duration: an offset of 0.5 with a duration share of 1 ends at 1.5 times the total.
  if (onComplete) sequence.AppendCall(std::move(onComplete));
  return sequence.SetUnscaled().SetTarget(target);
}

Tween LumapaneTweenCommand::Timed(Tween tween, float totalDuration) const {
  // Offset 0.5 of a total of 0.3 s waits 0.15 s, on top of the delay at which the sequence inserts
  // the tween.
  return tween.SetDelay(StartTimeOffset * totalDuration).SetEase(CommandEase).SetUnscaled();
}

template <class T, class MakeTween>
Tween LumapaneTweenCommand::Between(T start, T end, float totalDuration, bool isReversed, MakeTween tweenTo) const {
  // Only the values swap. Offset, duration and ease stay, so a command that starts late on the way
  // in also starts late on the way back.
  if (isReversed) std::swap(start, end);
  return Timed(tweenTo(end, DurationPercentage * totalDuration).SetFrom(start), totalDuration);
}

Tween LPTCRectTransformAnchoredPosition::ApplyCommandOn(Ref<Rectangle> target, float totalDuration,
                                                        bool isReversed) const {
  const Vector2 rest = Resting::AnchoredPositionDefault(target);
  if (IsShake)
    return Timed(Tween::ShakeAnchoredPosition(target, DurationPercentage * totalDuration, _shakePower, _shakeVibrato),
                 totalDuration);
  // Resting at (20, -40) with a start offset of (0, 100) and no end offset, it moves from (20, 60)
  // to (20, -40). The z of the offsets is not used.
  return Between(rest + Vector2(_startPosition.x, _startPosition.y), rest + Vector2(_endPosition.x, _endPosition.y),
                 totalDuration, isReversed,
                 [&](Vector2 end, float seconds) { return Tween::AnchoredPosition(target, end, seconds); });
}

Tween LPTCRectTransformSizeDelta::ApplyCommandOn(Ref<Rectangle> target, float totalDuration, bool isReversed) const {
  const Vector2 rest = Resting::SizeDeltaDefault(target);
  return Between(rest + _startSize, rest + _endSize, totalDuration, isReversed,
                 [&](Vector2 end, float seconds) { return Tween::SizeDelta(target, end, seconds); });
}

Tween LPTCRectTransformScale::ApplyCommandOn(Ref<Rectangle> target, float totalDuration, bool isReversed) const {
  const Vector3 rest = Resting::LocalScaleDefault(target);
  if (IsShake) return Timed(Tween::ShakeScale(target, DurationPercentage * totalDuration, _shakePower), totalDuration);
  // A resting scale of 2 with a start value of 0.5 begins at 1, so objects of different scales can
  // share a preset.
  return Between(Scale(rest, _startScale), Scale(rest, _endScale), totalDuration, isReversed,
                 [&](Vector3 end, float seconds) { return Tween::Scale(target, end, seconds); });
}

Tween LPTCRectTransformRotation::ApplyCommandOn(Ref<Rectangle> target, float totalDuration, bool isReversed) const {
  // Taken as angles so that the offsets can be added axis by axis: 10 at rest and a start of 30
  // begin at 40.
  const Vector3 rest = Resting::LocalRotationDefault(target).EulerAngles();
  if (IsShake)
    return Timed(Tween::ShakeRotation(target, DurationPercentage * totalDuration, _shakePower, _shakeVibrato),
                 totalDuration);
  return Between(rest + _startRotation, rest + _endRotation, totalDuration, isReversed,
                 [&](Vector3 end, float seconds) { return Tween::LocalRotation(target, end, seconds); });
}

Tween LPTCImageColor::ApplyCommandOn(Ref<Image> target, float totalDuration, bool isReversed) const {
  // The image's own colour is not consulted; it ends at the end colour, or at the start colour
  // when reversed.
  return Between(_startColor, _endColor, totalDuration, isReversed,
                 [&](Color end, float seconds) { return Tween::Color(target, end, seconds); });
}

}  // namespace gearlock
