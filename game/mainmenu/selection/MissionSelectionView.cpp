#include "game/mainmenu/selection/MissionSelectionView.h"

#include "engine/animation/Animator.h"
#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/events/GameEvent.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/TankVariable.h"
#include "game/mainmenu/selection/MissionPageParts.h"
#include "game/mainmenu/title/MainMenuCameraView.h"
#include "game/mainmenu/ui/MenuWidgets.h"
#include "game/modifier/ModifierData.h"
#include "game/session/matchmaking/Matchmaker.h"

namespace gearlock {

DESCRIBE(MissionSelectionView) {
  FIELDS(_heroNameText, _missionTitle, _missionDescription, _heroPosterAtlasPicker, _tankOverrideAtlasPicker,
         _modAdditionAtlasPicker, _stampAtlas, _heroBanner, _bookmarkTemplate, _importantMission, _completedMark,
         _tankOverrideContainer, _modAdditionContainer, _missionRewardView, _UIMissionSelectionArrowObj, animator,
         animSwitchHeroDur, animSelectHeroDur, animSelectHeroTransitionToTankDur, onSelectHeroTransitionStartEvent,
         onViewEnter, onViewExit, transitionToTankCam);
  REQUIRED(_heroNameText, _missionTitle, _missionDescription, _heroPosterAtlasPicker, _tankOverrideAtlasPicker,
           _modAdditionAtlasPicker, _stampAtlas, _heroBanner, _bookmarkTemplate, _importantMission, _completedMark,
           _tankOverrideContainer, _modAdditionContainer, _missionRewardView, animator);
}

void MissionSelectionView::OnEnabled() {
  MenuScreen::OnEnabled();
  MainMenuCameraView::SetFocusOnCam(nullptr);
  RaiseIfSet(onViewEnter);
}

void MissionSelectionView::OnDisabled() { RaiseIfSet(onViewExit); }

void MissionSelectionView::Invalidate() {
  if (!Model()) return;
  const Shared<MissionData> mission = Model()->GetSelectedMission();
  if (mission->Hero()) ShowHero(*mission->Hero());
  _missionTitle->SetText(mission->MissionTitle());
  _missionDescription->SetText(mission->MissionDescription());
  _completedMark->SetActive(Model()->GetSelectedMissionIsCompleted());
  _importantMission->SetActive(mission->Priority > 0);
  _stampAtlas->SetActive(!mission->StampID().empty());
  _stampAtlas->ChangeSprite(mission->StampID());
  _missionRewardView->ShowReward(*mission);
  ShowConditions(*mission);
  ShowBookmarks();
  for (const Ref<SceneObject>& arrow : _UIMissionSelectionArrowObj) arrow->SetActive(Model()->GetTotalChoices() > 1);
  if (Matchmaker::Instance) Matchmaker::Instance->TankId.clear();
  BaseView::Invalidate();
}

void MissionSelectionView::ShowHero(const NPCData& hero) {
  _heroNameText->SetText(hero.HeroName());
  _heroPosterAtlasPicker->ChangeSprite(hero.ResearchStationImageID());
  _heroBanner->SetColor(hero.HeroColor);
}

void MissionSelectionView::ShowConditions(const MissionData& mission) {
  const Ref<TankVariable> tank = TankVariable::Get(mission.ForcedTank());
  _tankOverrideContainer->SetActive(static_cast<bool>(tank));
  if (tank) _tankOverrideAtlasPicker->ChangeSprite(tank->IconID());
  const Ref<ModifierData> modifier = mission.AddModifier();
  _modAdditionContainer->SetActive(static_cast<bool>(modifier));
  if (modifier) _modAdditionAtlasPicker->ChangeSprite(modifier->iconName);
}

/// A tab for each page, with its giver's colour and initial, and a star for the story; the open one stands out.
void MissionSelectionView::ShowBookmarks() {
  const List<Shared<MissionData>>& missions = Model()->DraftedMissions();
  ShowCopies(_bookmarks, _bookmarkTemplate, missions.Count());
  for (int i = 0; i < missions.Count(); ++i) {
    const Ref<NPCData> hero = missions[i]->Hero();
    const std::string name = hero ? hero->HeroName() : "?";
    // The way to the right leads to the previous page, so the tabs run backwards from the first.
    Image& tab = *_bookmarks[(missions.Count() - i) % missions.Count()];
    const bool isOpen = i == Model()->HeroSelectedIndex();
    tab.SetColor((hero ? hero->HeroColor : Color::White()).WithAlpha(isOpen ? 1 : 0.55f));
    tab.GetRectangle().SetHeight(_bookmarkTemplate->GetRectangle().Height() * (isOpen ? 1.3f : 1));
    tab.FindBelow<Label>(true)->SetText(name.substr(0, Utf8Length(name, 0)));
    tab.GetObject().FindChild("Story")->SetActive(!missions[i]->StampID().empty());
  }
}

void MissionSelectionView::PlayTransition(Callback<void()> onFinished) {
  PageTransitionStartEvent()->Raise();
  animator->SetTrigger("switchHero");
  CallLater(animSwitchHeroDur, onFinished);
}

void MissionSelectionView::PlayEndTransition(Callback<void()> onFinished) { StartRoutine(Leave(onFinished)); }

Routine MissionSelectionView::Leave(Callback<void()> onFinished) {
  animator->SetTrigger("selectHero");
  co_await Seconds(animSelectHeroDur);
  MainMenuCameraView::SetFocusOnCam(transitionToTankCam);
  RaiseIfSet(onSelectHeroTransitionStartEvent);
  co_await Seconds(animSelectHeroTransitionToTankDur);
  onFinished();
}

}  // namespace gearlock
