/*
 * Plays a preset's tween on its object and starts the same pop on the nested elements at staggered
 * delays. Begin ends the pop before it and sets a count of one for the element itself plus one for
 * each child. The sequence and the children report to CountDown, and the last report runs the
 * completion callback.
 */
#include "game/core/tweens/LumapanePopupElement.h"

#include "game/core/events/GameEvent.h"
#include "game/core/tweens/LumapaneTweenPreset.h"

namespace gearlock {

DESCRIBE(LumapanePopupElement) {
  FIELDS(_tweenPreset, _popInDuration, _delayBetweenChilds, _onPopInEvent, _tweenPresetOut, _popOutDuration,
         _delayBetweenChildsOut, _onPopOutEvent);
  REQUIRED(_tweenPreset);
  OPERATIONS(ForceComplete);
}

void LumapanePopupElement::PopIn(Callback<void()> onStart, Callback<void()> onComplete, float delay) {
  Begin(onStart, _onPopInEvent, std::move(onComplete));
  _sequence = _tweenPreset->PlaySequence(&GetObject(), _popInDuration, delay, false, {this, &Self::CountDown});
  for (const auto& child : Elements(Nested())) {
    // With a delay of 0 and the default step of 0.05, the children start at 0.05, 0.10 and 0.15.
    child->PopIn({}, {this, &Self::CountDown}, delay += _delayBetweenChilds);
    // Set after the child's pop has begun, because the child's Begin clears the flag.
    child->_isAwaitedByOuter = true;
  }
}

void LumapanePopupElement::PopOut(Callback<void()> onStart, Callback<void()> onComplete, float maxDelay) {
  // Three childless children with the default step of 0.03 give 0.09 here; they then leave at
  // 0.06, 0.03 and 0, last child latest.
  float delay = maxDelay < 0 ? GetMaximumNestedDelay(0, true) : maxDelay;
  Begin(onStart, _onPopOutEvent, std::move(onComplete));
  const Ref<LumapaneTweenPreset> preset = _tweenPresetOut ? _tweenPresetOut : _tweenPreset;
  _sequence = preset->PlaySequence(&GetObject(), _popOutDuration, delay, !_tweenPresetOut, {this, &Self::CountDown});
  for (const auto& child : Elements(Nested())) {
    delay = std::max(0.0f, delay - _delayBetweenChildsOut);  // below 0 the child would choose its own
    child->PopOut({}, {this, &Self::CountDown}, delay);
    child->_isAwaitedByOuter = true;
  }
}

void LumapanePopupElement::Begin(const Callback<void()>& onStart, Ref<GameEvent> announcement,
                                 Callback<void()> onComplete) {
  ForceComplete();
  // The callback of the pop that was cut short may have begun another, which gives way without being reported.
  _currentOnCompleteAction = {};
  ForceComplete();
  _isAwaitedByOuter = false;
  onStart();
  RaiseIfSet(announcement);
  _currentOnCompleteAction = std::move(onComplete);
  // Must be set before the sequence and the children start, since each of them counts it down.
  _unfinished = Nested().Count() + 1;
}

void LumapanePopupElement::CountDown() {
  if (--_unfinished == 0 && !IsBeingDestroyed()) std::exchange(_currentOnCompleteAction, {})();
}

void LumapanePopupElement::OnDestroyed() {
  if (_isAwaitedByOuter) std::exchange(_currentOnCompleteAction, {})();
}

void LumapanePopupElement::ForceComplete() {
  // Taken out first, so that a count reaching zero during the steps below finds nothing to run and
  // the callback runs once, at the end.
  const Callback<void()> onComplete = std::exchange(_currentOnCompleteAction, {});
  _sequence.Complete();
  for (const auto& child : Elements(Nested())) child->ForceComplete();
  onComplete();
}

float LumapanePopupElement::GetMaximumNestedDelay(float parentDelay, bool isOut) {
  float latest = parentDelay;
  for (const auto& child : Nested()) {
    parentDelay += isOut ? _delayBetweenChildsOut : _delayBetweenChilds;
    latest = std::max(latest, child->GetMaximumNestedDelay(parentDelay, isOut));
  }
  return latest;
}

const LumapanePopupElement::Elements& LumapanePopupElement::Nested() {
  if (!_elementsOnChild) CollectNested(GetObject(), _elementsOnChild.emplace());
  _elementsOnChild->RemoveWhere([](const auto& child) { return !child; });
  return *_elementsOnChild;
}

void LumapanePopupElement::CollectNested(const SceneObject& parent, Elements& found) {
  for (const SceneObject* child : parent.ChildObjects()) {
    // A branch ends at its first element, which pops what lies below it; searching on would pop
    // those twice.
    if (const auto element = child->Find<LumapanePopupElement>())
      found.Add(element);
    else
      CollectNested(*child, found);
  }
}

}  // namespace gearlock
