/*
 * Takes a rectangle's pose once, on waking or at the first question, and answers from that copy
 * from then on.
 */
#include "game/core/ui/RectTransformDefaultValueSaver.h"

namespace gearlock {

DESCRIBE(RectTransformDefaultValueSaver) { REQUIRES(Rectangle); }

const RectTransformDefaultValueSaver::Pose& RectTransformDefaultValueSaver::Defaults() {
  // Filled once and not refreshed, so the first call has to come before a tween moves the
  // rectangle: whatever pose it has then counts as the resting one.
  if (!_defaults) {
    const Ref<Rectangle> rectangle = Find<Rectangle>();
    _defaults = {rectangle->AnchoredPosition(), rectangle->SizeDelta(), GetObject().LocalScale(),
                 GetObject().LocalRotation()};
  }
  return *_defaults;
}

Ref<RectTransformDefaultValueSaver> RectTransformDefaultValueSaverExtension::GetSaverFrom(Ref<Rectangle> rt) {
  if (const auto saver = rt->Find<RectTransformDefaultValueSaver>()) return saver;
  const auto saver = rt->GetObject().Add<RectTransformDefaultValueSaver>();
  saver->anchoredPositionDefault();  // on an inactive object it would wake too late
  return saver;
}

}  // namespace gearlock
