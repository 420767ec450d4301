/*
 * Fills the parts of a mission page: pay, difficulty stars, route and faction power. The parts
 * built on FocusedMissionView listen to the focused mission while enabled and redraw themselves
 * through Show, whereas the reward view waits for its owner to hand it a mission. The pause route
 * replaces the enabling step, so it reads the mission of the current run once and does not listen.
 * Rows of repeated pictures are kept in lists that ShowCopies brings to the wanted count before a
 * loop fills them by index.
 */
#include "game/mainmenu/selection/MissionPageParts.h"

#include <algorithm>
#include <cmath>

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/core/observable/Variables.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/FactionExtension.h"
#include "game/data/registry/MainMenuEventExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameFactionPowerVariable.h"
#include "game/mainmenu/treasure/TreasureDrafting.h"
#include "game/mainmenu/ui/MenuWidgets.h"

namespace gearlock {

DESCRIBE(MissionRewardView) {
  FIELDS(_factionTemplate, _treasureImage, _startCoins, _rewardCoins);
  REQUIRED(_factionTemplate, _treasureImage, _startCoins, _rewardCoins);
}
DESCRIBE(FocusedMissionView) {}
DESCRIBE(MissionDifficultyView) {
  FIELDS(_starTemplate);
  REQUIRED(_starTemplate);
}
DESCRIBE(MissionRouteView) {
  FIELDS(_sectionTemplate);
  REQUIRED(_sectionTemplate);
}
DESCRIBE(PauseMissionRouteView) {
  FIELDS(_arrowTransform, _canvasGroup);
  REQUIRED(_arrowTransform, _canvasGroup);
}
DESCRIBE(MissionFactionView) {
  FIELDS(_faction, _flag, _nameText, _progressesBar, _effectBar, _factionMilestoneIndicatorTemplate,
         _currentFactionPower, _targetFactionPower, _lossColor, _gainColor, _indicatorEmptyColor);
  REQUIRED(_flag, _nameText, _progressesBar, _effectBar, _factionMilestoneIndicatorTemplate, _currentFactionPower,
           _targetFactionPower);
}

void MissionRewardView::ShowReward(const MissionData& mission) {
  _treasureImage->SetActive(!TreasureDrafting(mission.Treasure).IsEmpty());
  _startCoins->SetNumber(mission.MoneyStart());
  _rewardCoins->SetNumber(mission.MoneyReward());
  // The parent is switched rather than the label, so what surrounds the number disappears with it
  // when the mission pays nothing.
  _rewardCoins->GetObject().Parent()->SetActive(mission.MoneyReward() > 0);

  // This is a copy, because the filter below removes entries and the mission must keep its own
  // list. Rewards of zero and those of locked factions are dropped.
  List<FactionReward> rewards = mission.factionRewards;
  rewards.RemoveWhere(
      [](const FactionReward& reward) { return reward.powerGained == 0 || !reward.faction->Unlocked(); });
  ShowCopies(_factionImages, _factionTemplate, rewards.Count());
  for (int i = 0; i < rewards.Count(); ++i) {
    const int gain = rewards[i].powerGained;
    _factionImages[i]->ChangeSprite(rewards[i].faction->GetImage());
    // A negative number brings its own sign, so only a gain needs one added: 3 reads "+3" and -2
    // reads "-2".
    _factionImages[i]->FindBelow<Label>(true)->SetText(FormatPattern("{0}{1}", gain > 0 ? "+" : "", gain));
  }
}

void FocusedMissionView::OnEnabled() {
  const Ref<MissionSingle> focused = MainMenuEventExtension::GetSelectedMission();
  // The subscription reports later changes only, so the present mission has to be shown by hand
  // right after it.
  WhileEnabled(focused->OnMissionChanged, {this, &Self::Show});
  Show(focused->Mission);
}

void MissionDifficultyView::Show(Shared<MissionData> mission) {
  ShowCopies(_instantiatedStar, _starTemplate, mission->Difficulty());
}

void MissionRouteView::Show(Shared<MissionData> mission) {
  const List<std::string> biomes = mission->BiomeTypes();
  ShowCopies(_sections, _sectionTemplate, biomes.Count());
  for (int i = 0; i < biomes.Count(); ++i) _sections[i]->ChangeSprite("ui_mission_route-" + biomes[i]);
}

void PauseMissionRouteView::OnEnabled() {
  const Shared<MissionData> mission = VariableGetter::GetCurrentMission()->Mission;
  Show(mission);
  // Without a quest the route is made transparent, while the object itself stays active.
  _canvasGroup->SetAlpha(mission->Quest() ? 1 : 0);
  // Sections count from 1 here, and a stored 0 is treated as the first. The arrow goes to the
  // middle of its section: section 2 of 4 gives (2 - 0.5) / 4 = 0.375 of the width. A length of 0
  // is raised to 1 to keep the division valid.
  const int section = std::max(VariableGetter::GetCurrentSectionID()->Value(), 1);
  // By its anchor, as the road is not yet laid out.
  const Vector2 place{(section - 0.5f) / std::max(mission->MissionLength(), 1), 1};
  _arrowTransform->SetAnchors(place, place);
  const Ref<TankVariable> tank = TankData::GetAllyTank()->TankVariable();
  if (const auto icon = _arrowTransform->FindBelow<AtlasPicker>(); icon && tank) icon->ChangeSprite(tank->IconID());
}

void MissionFactionView::Show(Shared<MissionData> mission) {
  const Ref<FactionData> faction = FactionExtension::GetFaction(_faction);
  if (!faction || !faction->Unlocked()) return SetActive(false);
  const int reward =
      mission->factionRewards.FindIndex([&](const FactionReward& entry) { return entry.faction == faction; });
  // A mission that does not touch this faction gives index -1 and so an effect of 0. Current and
  // target are then equal, which hides the effect bar and the milestone rings as well.
  const int effect = reward < 0 ? 0 : mission->factionRewards[reward].powerGained;
  const int limit = SaveGameFactionPowerVariable::Get()->Limit();
  const int current = Clamp(SaveGameFactionPowerVariable::Get()->GetFactionPower(_faction), 0, limit);
  // The target stays within the bar: with a limit of 10, a power of 9 and an effect of 3, it is 10
  // and not 12. The label's visibility and colour follow the unclamped effect.
  const int target = Clamp(current + effect, 0, limit);

  _flag->ChangeSprite(faction->GetImage());
  _nameText->SetText(faction->GetName());
  _progressesBar->SetColor(faction->FactionColor);
  _progressesBar->SetFillAmount(static_cast<float>(current) / limit);
  _currentFactionPower->SetNumber(current);
  _targetFactionPower->SetActive(effect != 0);
  _targetFactionPower->SetText(FormatPattern("→ {0}", target));
  _targetFactionPower->SetColor(effect > 0 ? _gainColor : _lossColor);
  ShowEffect(current, target, limit);
  ShowMilestones(*faction, current, target);
}

// Lays a strip over the stretch between the two powers. With a bar 200 wide and a limit of 10, one
// unit is 20, so going from 4 to 7 gives a strip 60 wide at 80. A loss from 7 to 4 covers the same
// stretch but fills from the right, so both grow away from the present power.
void MissionFactionView::ShowEffect(int current, int target, int limit) {
  // A fill still running from the last mission would otherwise compete with the new one for the
  // same bar.
  _effectBarTween.Kill();
  _effectBar->SetActive(target != current);
  const bool isGain = target > current;
  _effectBar->SetColor(isGain ? _gainColor : _lossColor);
  _effectBar->fillSide = isGain ? FillSide::Left : FillSide::Right;
  const float unit = _progressesBar->GetRectangle().Width() / limit;
  _effectBar->GetRectangle().SetWidth(std::abs(target - current) * unit);
  _effectBar->GetRectangle().SetAnchoredPosition({std::min(current, target) * unit, 0});
  _effectBarTween = Tween::Fill(_effectBar, 1, 0.3f).SetFrom(0);
}

void MissionFactionView::ShowMilestones(const FactionData& faction, int current, int target) {
  const Ref<SaveGameFactionPowerVariable> powers = SaveGameFactionPowerVariable::Get();
  const auto milestones = powers->GetMilestoneData(_faction);
  const float unit = _progressesBar->GetRectangle().Width() / powers->Limit();
  ShowCopies(_activeFactionMilestoneIndicator, _factionMilestoneIndicatorTemplate, milestones.Count());
  for (int i = 0; i < milestones.Count(); ++i) {
    const int threshold = milestones[i].threshold;
    Image& indicator = *_activeFactionMilestoneIndicator[i];
    indicator.GetRectangle().SetAnchoredPosition({threshold * unit, 0});
    indicator.SetColor(milestones[i].isReached ? faction.MilestoneColor : _indicatorEmptyColor);
    const Ref<SceneObject> ring = indicator.GetObject().Child(0);
    // The ring marks a milestone that the mission would cross in either direction. Going from 4 to
    // 7, thresholds 5 and 7 are ringed as gains, while 3 and 8 are not ringed.
    ring->SetActive((current >= threshold) != (target >= threshold));
    ring->Find<Image>()->SetColor(target >= threshold ? _gainColor : _lossColor);
  }
}

}  // namespace gearlock
