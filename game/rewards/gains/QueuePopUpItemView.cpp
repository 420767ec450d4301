#include "game/rewards/gains/QueuePopUpItemView.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/core/events/GameEvent.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/presentation/text/GameTextManager.h"

namespace gearlock {

constexpr float kSlideSeconds = 0.5f;

DESCRIBE(QueuePopUpItemView) {
  REQUIRES(Rectangle);
  FIELDS(onEnteringEvent, onExitingEvent, _targetXAnchorPosition, _staySeconds);
}

// A slide that is killed, as by a cutscene's end, counts as done: the slot is always given back.
Routine QueuePopUpItemView::IEAnimation(Callback<void()> afterFinished) {
  const Ref<Rectangle> notice = Find<Rectangle>();
  notice->SetAnchoredPosition({});
  RaiseIfSet(onEnteringEvent);
  co_await Tween::AnchoredPositionX(notice, _targetXAnchorPosition, kSlideSeconds);
  notice->SetAnchoredPosition({_targetXAnchorPosition, 0});
  // While a talk or another screen hides it, nobody reads it.
  const Ref<CanvasGroup> group = FindAbove<CanvasGroup>();
  for (float seen = 0; seen < _staySeconds; seen += !group || group->alpha > 0 ? Time::Delta() : 0)
    co_await NextFrame();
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
  FIELDS(_previousProjectileAtlas, _afterProjectileAtlas, _name, _changes, _description);
  REQUIRED(_previousProjectileAtlas, _afterProjectileAtlas, _name);
}

void QueuePopUpUpgradeView::Show(Ref<ItemResourceData> upgradedProjectile, Callback<void()> afterFinished) {
  if (!upgradedProjectile || !upgradedProjectile->upgradableFrom) return afterFinished();
  const ItemResourceData& previous = *upgradedProjectile->upgradableFrom;
  _previousProjectileAtlas->ChangeSprite(previous.TankSpriteName);
  _afterProjectileAtlas->ChangeSprite(upgradedProjectile->TankSpriteName);
  _name->SetText(upgradedProjectile->GetName());
  if (_changes)
    _changes->SetText(FormatPattern(GameTextManager::GetText("notice-upgrade"), previous.GetName(),
                                    upgradedProjectile->Damage(), previous.Damage()));
  if (_description) _description->SetText(upgradedProjectile->GetDescription());
  PlayAnimation(afterFinished);
}

}  // namespace gearlock
