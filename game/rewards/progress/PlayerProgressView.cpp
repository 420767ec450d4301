/*
 * Turns the tank's place on the map into a fraction of the mission and plays it back as a filling
 * bar. Invalidate has to run before StartAnimate: it empties the bar and places the icons at scale
 * zero, and Animate then brings everything in and out again. Icon positions depend on the model's
 * progress, so that must be set before the redraw.
 */
#include "game/rewards/progress/PlayerProgressView.h"

#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/core/observable/Variables.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/StringsVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/GameResultData.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/session/Role.h"
#include "game/worldmap/model/WorldMapCellVariable.h"

namespace gearlock {

void PlayerProgressModel::SetProgressFromMission() {
  const WorldMapCellVariable& map = *VariableGetter::GetWorldMapData();
  const Vector3Int cell = VariableGetter::GetTankPosition()->Value();
  // Brings the cell to the flat scale of the section's bounds: x 3 and z 4 give 5.
  const float across = cell.x + cell.z / 2.0f;
  // A guest who has lost the host knows the section alone.
  const float ofSection = Role::IsGuestOnRun()
                              ? 0
                              : InverseLerp(map.CurrentSectionMinFlatCoord.x, map.CurrentSectionMaxFlatCoord.x, across);
  // Section ids count from 1. Halfway through section 2 of 4 this is 1 + 0.5 out of 4, so 0.375.
  progress = InverseLerp(0, GetSectionCount(), VariableGetter::GetCurrentSectionID()->Value() - 1 + ofSection);
}

const List<std::string>& PlayerProgressModel::GetDefeatedTanks() const {
  return GameResultData::PlaythroughDefeatedTanks()->Values;
}

int PlayerProgressModel::GetSectionCount() const { return VariableGetter::GetCurrentMission()->GetMissionLenght(); }

DESCRIBE(PlayerProgressView) {
  FIELDS(_group, _tankScale, _progressBarImage, _tankIconTemplate, _defeatedTankContainer, _defeatedTankCount);
  REQUIRED(_group, _progressBarImage, _tankIconTemplate, _defeatedTankContainer, _defeatedTankCount);
}

void PlayerProgressView::Invalidate() {
  if (!Model()) return;
  if (!IsNetworkMultiplayer) SetMissionProgress();
  _progressBarImage->SetFillAmount(0);
  PlaceTanks();
  _defeatedTankCount->SetText(
      FormatPattern(GameTextManager::GetText("gameResult-defeatedtanktitle"), Model()->GetDefeatedTanks().Count()));
  _defeatedTankCount->SetAlpha(0);
}

void PlayerProgressView::PlaceTanks() {
  // The list is emptied as it is handed over, so a redraw starts from no icons instead of adding
  // to the old ones.
  for (const Ref<AtlasUIPicker>& icon : std::exchange(_defeatedTanksUI, {})) Destroy(&icon->GetObject());
  const List<std::string>& ids = Model()->GetDefeatedTanks();
  for (int i = 0; i < ids.Count(); ++i) {
    const Ref<TankVariable> tank = TankVariable::Get(ids[i]);
    // An id without a tank gets no icon but keeps its gap, since i still counts it.
    if (!tank) continue;
    AtlasUIPicker& icon = *_defeatedTanksUI.Add(
        Copy(_tankIconTemplate, {.parent = &_defeatedTankContainer->GetObject(), .active = true}));
    icon.ChangeSprite(tank->IconID());
    // With a width of 400, a progress of 0.5 and 4 tanks, the icons stand at 0, 50, 100 and 150,
    // so the last one stays short of the bar's end.
    icon.Find<Rectangle>()->SetAnchoredPosition({_defeatedTankContainer->Width() * GetProgress() * i / ids.Count(), 0});
    icon.GetObject().SetLocalScale({});
  }
}

void PlayerProgressView::PlaceCheckpoints() {
  const int sections = Model()->GetSectionCount();
  int border = 0;
  // A mission of n sections has n - 1 inner borders. On a bar 400 wide with 4 sections the marks
  // go to 100, 200 and 300, and any further marks are hidden.
  for (const Ref<Image>& mark : _progressBarImage->GetObject().FindAllBelow<Image>(true)) {
    if (mark == _progressBarImage) continue;
    mark->SetActive(++border < sections);
    if (border >= sections) continue;
    Rectangle& place = mark->GetRectangle();
    place.SetAnchoredPosition(
        {_progressBarImage->GetRectangle().Width() * border / sections, place.AnchoredPosition().y});
  }
}

Routine PlayerProgressView::Animate(Callback<void()> afterAnimate) {
  // Gives the newly activated view a frame before PlaceCheckpoints reads the bar's width.
  co_await NextFrame();
  PlaceCheckpoints();
  co_await Fade(1);
  // These tweens are not awaited and run beside the one-second fill. With 4 icons the delays are
  // 0, 0.25, 0.5 and 0.75 seconds.
  for (int i = 0; i < _defeatedTanksUI.Count(); ++i)
    Tween::Scale(_defeatedTanksUI[i], _tankScale, 0.2f)
        .SetEase(Ease::OutBounce)
        .SetDelay(static_cast<float>(i) / _defeatedTanksUI.Count());
  co_await Tween::Fill(_progressBarImage, GetProgress(), 1).SetEase(Ease::OutCubic);
  co_await Seconds(0.5f);
  co_await Tween::Alpha(_defeatedTankCount, 1, 1);
  co_await Seconds(1);
  for (const Ref<AtlasUIPicker>& icon : _defeatedTanksUI) Tween::Scale(icon, 0, 0.2f).SetEase(Ease::InBounce);
  co_await Fade(0);
  co_await Seconds(0.5f);
  // Called after the fade-out, so the caller can close the view without cutting it short.
  afterAnimate();
}

Routine PlayerProgressView::Fade(float alpha) { co_await Tween::To(_group, &CanvasGroup::alpha, alpha, 1); }

void PlayerProgressView::DeactivateCanvas() { _group->SetAlpha(0); }

}  // namespace gearlock
