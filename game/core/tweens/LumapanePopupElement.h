#pragma once
#include "engine/tween/Tween.h"
#include "game/core/Core.h"

namespace gearlock {

class GameEvent;
class LumapaneTweenPreset;

/// Pops in or out by a preset, and the pop-up elements nested in it one after the other; also while the game is paused.
class LumapanePopupElement : public Component {
  ENGINE_CLASS(LumapanePopupElement, Component)

 public:
  /// `onComplete` runs once, when this and all nested elements have finished or the pop is cut short.
  void PopIn(Callback<void()> onStart = {}, Callback<void()> onComplete = {}, float delay = 0);
  /// The last child leaves first and this one last, at `maxDelay`; a negative one is as late as the children need.
  void PopOut(Callback<void()> onStart = {}, Callback<void()> onComplete = {}, float maxDelay = -1);
  void ForceComplete();
  /// When the last element of the tree starts.
  float GetMaximumNestedDelay(float parentDelay, bool isOut);

 private:
  using Elements = List<Ref<LumapanePopupElement>>;

  static void CollectNested(const SceneObject& parent, Elements& found);
  const Elements& Nested();
  void Begin(const Callback<void()>& onStart, Ref<GameEvent> announcement, Callback<void()> onComplete);
  void CountDown();
  void OnDestroyed() override;

  Ref<LumapaneTweenPreset> _tweenPreset;
  float _popInDuration = 0.3f;
  float _delayBetweenChilds = 0.05f;
  Ref<GameEvent> _onPopInEvent;
  Ref<LumapaneTweenPreset> _tweenPresetOut;  // without one the way in is reversed
  float _popOutDuration = 0.15f;
  float _delayBetweenChildsOut = 0.03f;
  Ref<GameEvent> _onPopOutEvent;

  std::optional<Elements> _elementsOnChild;  // those with no other element between; found once
  Tween _sequence;
  Callback<void()> _currentOnCompleteAction;
  int _unfinished = 0;
  bool _isAwaitedByOuter = false;  // which must not wait for ever when this one is destroyed on its way
};

}  // namespace gearlock
