/*
 * Plays what the map shows when the tank reaches an event, and tells the controller when it may go
 * on. Invalidate puts a view where its model says and hides the icons of an event that has been
 * executed. Execute then plays the arrival with animator triggers, tweens or timed routines and
 * passes onComplete along to whatever ends last. The controller waits for that callback, so a path
 * that drops it would leave the event open.
 */
#include "game/worldmap/events/WorldMapEventView.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tween/Ease.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "game/core/events/GameEvent.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/util/GlobalFunction.h"
#include "game/data/registry/WorldMapEventExtension.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"

namespace gearlock {

DESCRIBE(WorldMapEventView) {}
DESCRIBE(WorldMapActionEventView) {}
DESCRIBE(WorldMapCoinView) {
  FIELDS(_animator, _animationTime, _coinText);
  REQUIRED(_animator, _coinText);
}
DESCRIBE(WorldMapQueryTriggerEventView) {
  FIELDS(_eventAnimator, _iconParent, _animationTime, _isIconMovementAnimated);
  REQUIRED(_eventAnimator, _iconParent);
}
DESCRIBE(WorldMapGiftView) {}
DESCRIBE(WorldMapHiddenTriggerEventView) { FIELDS(_hiddenIcons); }
DESCRIBE(WorldMapMechanicEventView) {
  FIELDS(_mechanicIcon);
  REQUIRED(_mechanicIcon);
}

void WorldMapEventView::Invalidate() {
  if (Model()) {
    SetPosition(Model()->TransformPosition);
    GetObject().SetName(Model()->GetEventName());
  }
  BaseView::Invalidate();
}

void WorldMapEventView::FlyAway(Ref<SceneObject> icons, float delay, Callback<void()> onComplete) {
  for (const Ref<SpriteRenderer>& sprite : icons->FindAllBelow<SpriteRenderer>())
    Tween::Alpha(sprite, 0, 0.5f).SetDelay(delay + 0.5f);
  // Ends earlier tweens of the icons, such as the endless floating of a character, which would
  // pull at the same height. It must stand before the new rise, or it would end that too.
  Tween::KillAllOf(icons);
  Tween::LocalPositionY(icons, 15, 1).SetDelay(delay).OnEnd([icons, onComplete] {
    icons->SetActive(false);
    onComplete();
  });
}

void WorldMapCoinView::OnEnabled() {
  // Its animator starts anew after each battle.
  if (_isCollected) _animator->SetActive(false);
}

// The wait is fixed by _animationTime and doesn't follow the animator, so a longer animation goes
// on playing while the tank drives.
void WorldMapCoinView::Show(int coins, Callback<void()> onComplete) {
  SetActionAnimator(coins);
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost()) relay->RPC_WorldMapCoinAction(Position());
  StartRoutine(GlobalFunction::WaitASecond(onComplete, _animationTime));
}

void WorldMapCoinView::SetActionAnimator(int coins) {
  _isCollected = true;
  _coinText->SetText("+" + std::to_string(coins));
  _animator->SetTrigger("Action");
}

void WorldMapQueryTriggerEventView::Invalidate() {
  if (HasExecuted()) _iconParent->SetActive(false);
  WorldMapEventView::Invalidate();
}

void WorldMapQueryTriggerEventView::Execute(Callback<void()> onComplete) {
  _eventAnimator->SetTrigger("Action");
  if (_isIconMovementAnimated)
    FlyAway(_iconParent, _animationTime, onComplete);
  else
    onComplete();
}

// If the icon doesn't fly, the base version calls onComplete at once, and the controller's work
// then starts before the relay sends this action.
void WorldMapGiftView::Execute(Callback<void()> onComplete) {
  WorldMapEventExtension::GetGiftStartEvent()->Raise();
  WorldMapQueryTriggerEventView::Execute(onComplete);
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost()) relay->RPC_WorldMapGiftAction(Position());
}

void WorldMapHiddenTriggerEventView::Invalidate() {
  for (const Ref<SceneObject>& icon : _hiddenIcons) {
    icon->SetActive(!HasExecuted());
    // Icons of an event still to come are active but have no size; Reveal grows them from there.
    icon->SetLocalScale({});
  }
  WorldMapEventView::Invalidate();
}

void WorldMapHiddenTriggerEventView::Execute(Callback<void()> onComplete) {
  WorldMapEventExtension::GetBadModifierStartEvent()->Raise();
  StartRoutine(Reveal(onComplete));
}

Routine WorldMapHiddenTriggerEventView::Reveal(Callback<void()> onComplete) {
  for (const Ref<SceneObject>& icon : _hiddenIcons) Tween::Scale(icon, 1, 0.7f).SetEase(Ease::OutBounce);
  co_await Seconds(1);
  for (const Ref<SceneObject>& icon : _hiddenIcons) Tween::Scale(icon, 0, 0.7f).SetEase(Ease::InBounce);
  co_await Seconds(1);
  onComplete();
}

void WorldMapMechanicEventView::Invalidate() {
  if (HasExecuted()) _mechanicIcon->SetActive(false);
  WorldMapEventView::Invalidate();
}

void WorldMapMechanicEventView::Execute(Callback<void()> onComplete) {
  WorldMapEventExtension::GetNPCStartEvent()->Raise("Mechanic");
  FlyAway(_mechanicIcon, 0, onComplete);
}

}  // namespace gearlock
