/*
 * Draws one faction's power as a filled bar with a number and milestone marks, and moves them
 * together when the power changes. Init has to come first, as it sets the scale and makes the
 * marks that SetProgress goes through. A call of SetProgress without animation then sets the
 * starting point, and AnimateBarProgress runs on from there, feeding each step of the tween back
 * into SetProgress.
 */
#include "game/rewards/faction/UIFactionBarView.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/core/events/GameEvent.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/FactionData.h"
#include "game/data/registry/FactionExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/SaveGameFlagVariable.h"
#include "game/rewards/faction/UIFactionMilestoneView.h"

namespace gearlock {

// The first entry of that name decides, even when it says false. The saved flags are asked only
// when the list has no such entry.
static bool IsFlagOn(const std::string& name, const List<StringBoolPair>& changedFlags) {
  for (const StringBoolPair& flag : changedFlags)
    if (flag.x == name) return flag.y;
  return SaveGameExtension::GetGameFlags()->GetFlag(name);
}

DESCRIBE(UIFactionBarView) {
  FIELDS(_flag, _progressesBar, _progressBarBG, _milestoneIndicatorTemplate, _factionPowerText, _barwidth,
         _BGdarkRatio);
  REQUIRED(_flag, _progressesBar, _progressBarBG, _milestoneIndicatorTemplate);
}

void UIFactionBarView::Init(Ref<FactionData> faction, int maximum, const List<int>& milestones) {
  const Color color = faction->FactionColor;
  // Kept at 1 or more, because the positions of the marks and the fill amount are divided by it.
  _maxValue = std::max(1, maximum);
  _milestones = milestones;
  _flag->ChangeSprite(faction->GetImage());
  _progressBarBG->SetColor({color.r * _BGdarkRatio, color.g * _BGdarkRatio, color.b * _BGdarkRatio, 1});
  _progressesBar->SetColor(color);
  for (const Ref<Label>& label : _factionPowerText) label->SetColor(color);

  _milestoneIndicatorTemplate->SetActive(false);
  for (int i = 0; i < milestones.Count(); ++i) {
    // A mark is copied only when the list is too short, so another Init uses the earlier marks
    // again.
    if (i == _milestoneImages.Count())
      _milestoneImages.Add(
          Copy(_milestoneIndicatorTemplate, {.parent = _milestoneIndicatorTemplate->GetObject().Parent()}));
    _milestoneImages[i]->SetFaction(faction, i);
    Rectangle& marker = *_milestoneImages[i]->Find<Rectangle>();
    // With a width of 400, a milestone of 25 and a maximum of 100, the mark stands at 400 * 25 /
    // 100 = 100. The float width makes this a float division, so nothing is cut off.
    marker.SetAnchoredPosition({_barwidth * milestones[i] / _maxValue, marker.AnchoredPosition().y});
  }
}

void UIFactionBarView::SetProgress(float value, const List<StringBoolPair>& changedFlags, bool isAnimating) {
  for (const Ref<Image>& fill : _progressesBar->GetObject().FindAllBelow<Image>(true))
    fill->SetFillAmount(value / _maxValue);
  for (const Ref<Label>& label : _factionPowerText) label->SetText(PowerText(value, isAnimating));
  for (int i = 0; i < _milestones.Count(); ++i) {
    const bool isReached = value >= _milestones[i];
    // While animating, a mark changes only in the step that crosses it: going from 24.6 to 25.3
    // passes a milestone of 25. Without this test every step would raise a trigger for every mark.
    if (isAnimating && isReached == (_currentValue >= _milestones[i])) continue;
    _milestoneImages[i]->SetStatus(isReached, IsFlagOn(_milestoneImages[i]->FlagName(), changedFlags));
    if (isAnimating)
      RaiseIfSet(isReached ? FactionExtension::GetFactionBarMilestoneGetTrigger()
                           : FactionExtension::GetFactionBarMilestoneLostTrigger());
  }
  // Stored after the loop, which needs the value of the step before. It is also where the next
  // tween starts.
  _currentValue = value;
}

/// While it changes, with what is still to come: the two always add up to the new power.
std::string UIFactionBarView::PowerText(float value, bool isAnimating) const {
  // Rounds away from the goal, so that the goal isn't shown too early. Rising from 40 to 50, 43.6
  // gives "43 +7"; falling from 50 to 40, 46.4 gives "47 -7", where the minus sign comes from the
  // number itself.
  const bool isLosing = isAnimating && value > _progressAnimationFinalValue;
  const int shown = isLosing ? CeilToInt(value) : FloorToInt(value);
  const int toCome = _progressAnimationFinalValue - shown;
  if (!isAnimating || toCome == 0) return std::to_string(shown);
  return FormatPattern(toCome > 0 ? "{0} +{1}" : "{0} {1}", shown, toCome);
}

void UIFactionBarView::AnimateBarProgress(int finalValue, float duration, List<StringBoolPair> changedFlags,
                                          Callback<void()> onComplete) {
  // Set before the tween starts, as PowerText measures each step against it.
  _progressAnimationFinalValue = finalValue;
  Tween::To(
      this, [this] { return _currentValue; },
      [this, changedFlags](float value) { SetProgress(value, changedFlags, true); }, finalValue, duration)
      .SetEase(Ease::OutSine)
      .OnEnd(onComplete);
}

}  // namespace gearlock
