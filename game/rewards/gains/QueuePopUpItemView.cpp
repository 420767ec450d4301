/*
 * Plays pooled notices: each Show fills in its content and starts the shared slide, which calls
 * afterFinished at its end so that the owner can take the notice back. Every way through Show has
 * to reach that callback, or the notice would keep its slot.
 */
#include "game/rewards/gains/QueuePopUpItemView.h"

#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/core/events/GameEvent.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/gameplay/items/ItemResourceData.h"

namespace gearlock {

constexpr float kSlideSeconds = 0.5f, kStaySeconds = 1.5f;

DESCRIBE(QueuePopUpItemView) {
  REQUIRES(Rectangle);
  FIELDS(onEnteringEvent, onExitingEvent, _targetXAnchorPosition);
}

// A slide that is killed, as by a cutscene's end, counts as done: the slot is always given back.
Routine QueuePopUpItemView::IEAnimation(Callback<void()> afterFinished) {
  const Ref<Rectangle> notice = Find<Rectangle>();
  // A reused notice may still lie where its last slide ended.
  notice->SetAnchoredPosition({});
  RaiseIfSet(onEnteringEvent);
  co_await Tween::AnchoredPositionX(notice, _targetXAnchorPosition, kSlideSeconds);
  // A killed slide can stop halfway, so the notice is put at its target before it stays there.
  notice->SetAnchoredPosition({_targetXAnchorPosition, 0});
  co_await Seconds(kStaySeconds);
  RaiseIfSet(onExitingEvent);
  co_await Tween::AnchoredPositionX(notice, 0, kSlideSeconds);
  afterFinished();
}

DESCRIBE(QueuePopUpTextView) {
  FIELDS(_text);
  REQUIRED(_text);
}

void QueuePopUpTextView::Show(const std::string& text, Callback<void()> afterFinished) {
  _text->SetText(text);
  PlayAnimation(afterFinished);
}

DESCRIBE(QueuePopUpUpgradeView) {
  FIELDS(_previousProjectileAtlas, _afterProjectileAtlas);
  REQUIRED(_previousProjectileAtlas, _afterProjectileAtlas);
}

void QueuePopUpUpgradeView::Show(Ref<ItemResourceData> upgradedProjectile, Callback<void()> afterFinished) {
  // The notice already hangs in its slot at this point, so leaving without the callback would
  // block the slot.
  if (!upgradedProjectile || !upgradedProjectile->upgradableFrom) return afterFinished();
  _previousProjectileAtlas->ChangeSprite(upgradedProjectile->upgradableFrom->TankSpriteName);
  _afterProjectileAtlas->ChangeSprite(upgradedProjectile->TankSpriteName);
  PlayAnimation(afterFinished);
}

}  // namespace gearlock
