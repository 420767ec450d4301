#pragma once
#include "engine/object/Struct.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rectangle.h"
#include "game/core/Core.h"

namespace gearlock {

/// One change within a preset. Applying it shows its start value at once and gives the tween to its end value; a
/// reversed one swaps the two. A shake has neither and ends where it began. All of them run in real time.
struct LumapaneTweenCommand {
  float StartTimeOffset = 0;     // share of the total duration
  float DurationPercentage = 1;  // the same
  Ease CommandEase = Ease::Linear;
  ENGINE_STRUCT(LumapaneTweenCommand, StartTimeOffset, DurationPercentage, CommandEase)

 protected:
  Tween Timed(Tween tween, float totalDuration) const;
  template <class T, class MakeTween>
  Tween Between(T start, T end, float totalDuration, bool isReversed, MakeTween tweenTo) const;
};

/// Values are added to the rectangle's resting position.
struct LPTCRectTransformAnchoredPosition : LumapaneTweenCommand {
  bool IsShake = false;
  Vector3 _startPosition{0, 100, 0}, _endPosition;
  Vector2 _shakePower{10, 10};
  int _shakeVibrato = 60;
  ENGINE_STRUCT_OF(LPTCRectTransformAnchoredPosition, LumapaneTweenCommand, IsShake, _startPosition, _endPosition,
                   _shakePower, _shakeVibrato)
  Tween ApplyCommandOn(Ref<Rectangle> target, float totalDuration, bool isReversed) const;
};

/// Values are added to the resting size.
struct LPTCRectTransformSizeDelta : LumapaneTweenCommand {
  Vector2 _startSize{-100, -100}, _endSize;
  ENGINE_STRUCT_OF(LPTCRectTransformSizeDelta, LumapaneTweenCommand, _startSize, _endSize)
  Tween ApplyCommandOn(Ref<Rectangle> target, float totalDuration, bool isReversed) const;
};

/// Values multiply the resting scale.
struct LPTCRectTransformScale : LumapaneTweenCommand {
  bool IsShake = false;
  Vector3 _startScale, _endScale{1, 1, 1}, _shakePower{0.05f, 0.05f, 0.05f};
  ENGINE_STRUCT_OF(LPTCRectTransformScale, LumapaneTweenCommand, IsShake, _startScale, _endScale, _shakePower)
  Tween ApplyCommandOn(Ref<Rectangle> target, float totalDuration, bool isReversed) const;
};

/// Degrees are added to the resting rotation.
struct LPTCRectTransformRotation : LumapaneTweenCommand {
  bool IsShake = false;
  Vector3 _startRotation{0, 0, 30}, _endRotation, _shakePower{0, 0, 5};
  int _shakeVibrato = 60;
  ENGINE_STRUCT_OF(LPTCRectTransformRotation, LumapaneTweenCommand, IsShake, _startRotation, _endRotation, _shakePower,
                   _shakeVibrato)
  Tween ApplyCommandOn(Ref<Rectangle> target, float totalDuration, bool isReversed) const;
};

/// Colours count as they stand.
struct LPTCImageColor : LumapaneTweenCommand {
  Color _startColor = Color::Clear(), _endColor = Color::White();
  ENGINE_STRUCT_OF(LPTCImageColor, LumapaneTweenCommand, _startColor, _endColor)
  Tween ApplyCommandOn(Ref<Image> target, float totalDuration, bool isReversed) const;
};

/// How something on a screen comes or goes, whatever its size and place.
class LumapaneTweenPreset : public DataAsset {
  ENGINE_CLASS(LumapaneTweenPreset, DataAsset)

 public:
  Tween PlaySequence(Ref<SceneObject> target, float totalDuration, float delay = 0, bool isReversed = false,
                     Callback<void()> onComplete = {}) const;

 private:
  bool useRectTransform = false;
  List<LPTCRectTransformAnchoredPosition> rectTransformAnchoredPos;
  List<LPTCRectTransformSizeDelta> rectTransformSizeDelta;
  List<LPTCRectTransformRotation> rectTransformRotation;
  List<LPTCRectTransformScale> rectTransformScale;
  bool useImage = false;
  List<LPTCImageColor> imageColor;
};

}  // namespace gearlock
