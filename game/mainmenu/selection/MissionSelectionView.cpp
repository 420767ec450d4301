/*
 * Draws the page of the selected mission and plays the animations for turning or leaving it.
 * Invalidate reads everything anew from the bound model, so a redraw does not depend on which page
 * was open before turning. The two transitions change no selection: they run for set times and
 * then call back, leaving the next step to the caller. The menu camera loses its focus target when
 * the page is enabled and gets the tank camera on the way out.
 */
#include "game/mainmenu/selection/MissionSelectionView.h"

#include "engine/animation/Animator.h"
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
         _tankOverrideName, _modAdditionAtlasPicker, _modAdditionName, _stampAtlas, _heroBanner, _bookmarkTemplate,
         _importantMission, _tankOverrideContainer, _modAdditionContainer, _missionRewardView,
         _UIMissionSelectionArrowObj, animator, animSwitchHeroDur, animSelectHeroDur, animSelectHeroTransitionToTankDur,
         onSelectHeroTransitionStartEvent, onViewEnter, onViewExit, transitionToTankCam);
  REQUIRED(_heroNameText, _missionTitle, _missionDescription, _heroPosterAtlasPicker, _tankOverrideAtlasPicker,
           _tankOverrideName, _modAdditionAtlasPicker, _modAdditionName, _stampAtlas, _heroBanner, _bookmarkTemplate,
           _importantMission, _tankOverrideContainer, _modAdditionContainer, _missionRewardView, animator);
}

void MissionSelectionView::OnEnabled() {
  MenuScreen::OnEnabled();
  MainMenuCameraView::SetFocusOnCam(nullptr);
  RaiseIfSet(onViewEnter);
}

void MissionSelectionView::OnDisabled() { RaiseIfSet(onViewExit); }

void MissionSelectionView::Invalidate() {
  // A refresh may come before a model is bound.
  if (!Model()) return;
  const Shared<MissionData> mission = Model()->GetSelectedMission();
  if (mission->Hero()) ShowHero(*mission->Hero());
  _missionTitle->SetText(mission->MissionTitle() +
                         (Model()->GetSelectedMissionIsCompleted() ? " <sprite index=0>" : ""));
  _missionDescription->SetText(mission->MissionDescription());
  _importantMission->SetActive(mission->Priority > 0);
  _stampAtlas->SetActive(!mission->StampID().empty());
  _stampAtlas->ChangeSprite(mission->StampID());
  _missionRewardView->ShowReward(*mission);
  ShowConditions(*mission);
  ShowBookmarks();
  for (const Ref<SceneObject>& arrow : _UIMissionSelectionArrowObj) arrow->SetActive(Model()->GetTotalChoices() > 1);
  // A tank id left in the matchmaker does not outlast a refresh of the page.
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
  // Hiding the container is enough when there is no tank, as the old icon and name inside it are
  // then out of sight. The modifier below works the same way.
  _tankOverrideContainer->SetActive(static_cast<bool>(tank));
  if (tank) {
    _tankOverrideAtlasPicker->ChangeSprite(tank->IconID());
    _tankOverrideName->SetText(tank->GetName());
  }
  const Ref<ModifierData> modifier = mission.AddModifier();
  _modAdditionContainer->SetActive(static_cast<bool>(modifier));
  if (modifier) {
    _modAdditionAtlasPicker->ChangeSprite(modifier->iconName);
    _modAdditionName->SetText(modifier->ModifierName());
  }
}

/// A tab for each page, with its giver's colour and face; the open one stands out.
void MissionSelectionView::ShowBookmarks() {
  const List<Shared<MissionData>>& missions = Model()->DraftedMissions();
  const int tabs = missions.Count() > 1 ? missions.Count() : 0;  // a single page has nothing to turn to
  ShowCopies(_bookmarks, _bookmarkTemplate, tabs);
  // The slot is the mission's index counted backwards around the row. With 4 missions, indices 0,
  // 1, 2 and 3 go to slots 0, 3, 2 and 1; the remainder turns the 4 computed for index 0 back into
  // 0.
  for (int i = 0; i < tabs; ++i) {
    const Ref<NPCData> hero = missions[i]->Hero();
    // The way to the right leads to the previous page, so the tabs run backwards from the first.
    Image& tab = *_bookmarks[(missions.Count() - i) % missions.Count()];
    const bool isOpen = i == Model()->HeroSelectedIndex();
    tab.SetColor((hero ? hero->HeroColor : Color::White()).WithAlpha(isOpen ? 1 : 0.55f));
    // The size is derived from the template and not from the tab, since tabs are reused and the
    // factor 1.3 would otherwise build up with each refresh.
    tab.GetRectangle().SetSize(_bookmarkTemplate->GetRectangle().Size() * (isOpen ? 1.3f : 1));
    const Ref<AtlasUIPicker> face = tab.FindBelow<AtlasUIPicker>(true);
    face->SetActive(static_cast<bool>(hero));
    if (hero) face->ChangeSprite(hero->PortraitName());
  }
}

// The callback follows a fixed delay, not the end of the animation, so animSwitchHeroDur has to be
// kept in step with the clip.
void MissionSelectionView::PlayTransition(Callback<void()> onFinished) {
  PageTransitionStartEvent()->Raise();
  animator->SetTrigger("switchHero");
  CallLater(animSwitchHeroDur, onFinished);
}

void MissionSelectionView::PlayEndTransition(Callback<void()> onFinished) { StartRoutine(Leave(onFinished)); }

// The callback is taken by value because the routine outlives the call that started it; a
// reference could dangle after the first wait. With the default times it runs after 0.1 + 0.25 =
// 0.35 seconds, the camera moving after the first 0.1.
Routine MissionSelectionView::Leave(Callback<void()> onFinished) {
  animator->SetTrigger("selectHero");
  co_await Seconds(animSelectHeroDur);
  MainMenuCameraView::SetFocusOnCam(transitionToTankCam);
  RaiseIfSet(onSelectHeroTransitionStartEvent);
  co_await Seconds(animSelectHeroTransitionToTankDur);
  onFinished();
}

}  // namespace gearlock
