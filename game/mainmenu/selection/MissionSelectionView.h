/*
 * Declares the page that presents the selected mission of a HeroSelectionModel. Its owner binds
 * the model, asks for a transition and continues in the callback, while the page itself handles
 * the drawing and its enter and exit events. The widgets are assigned from outside through the
 * described fields.
 */
#pragma once
#include "game/core/AssetPath.h"
#include "game/core/ui/BaseView.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/NPCData.h"
#include "game/mainmenu/selection/HeroSelectionModel.h"
#include "game/mainmenu/ui/MenuScreen.h"

namespace engine {
class Animator;
class Image;
class Label;
}  // namespace engine

namespace gearlock {

class AtlasPicker;
class GameEvent;
class MissionRewardView;

/// The page of one mission.
class MissionSelectionView : public View<HeroSelectionModel, MenuScreen> {
  ENGINE_CLASS(MissionSelectionView, MenuScreen)

 public:
  void Invalidate() override;
  // Returns at once; onFinished comes later, and the page is not redrawn by this call.
  void PlayTransition(Callback<void()> onFinished);
  void PlayEndTransition(Callback<void()> onFinished);

 private:
  ASSET(GameEvent, PageTransitionStartEvent, "EventTrigger/Main Menu/Trigger_MainMenu_PageTransition_Start");

  void OnEnabled() override;
  void OnDisabled() override;
  void ShowHero(const NPCData& hero);
  void ShowConditions(const MissionData& mission);
  void ShowBookmarks();
  Routine Leave(Callback<void()> onFinished);

  Ref<Label> _heroNameText, _missionTitle, _missionDescription, _tankOverrideName, _modAdditionName;
  Ref<AtlasPicker> _heroPosterAtlasPicker, _tankOverrideAtlasPicker, _modAdditionAtlasPicker, _stampAtlas;
  Ref<Image> _heroBanner, _bookmarkTemplate;
  Ref<SceneObject> _importantMission, _tankOverrideContainer, _modAdditionContainer;
  Ref<MissionRewardView> _missionRewardView;
  // Shown only while there is more than one mission to turn to.
  List<Ref<SceneObject>> _UIMissionSelectionArrowObj;
  Ref<Animator> animator;
  // In seconds.
  float animSwitchHeroDur = 0.25f, animSelectHeroDur = 0.1f, animSelectHeroTransitionToTankDur = 0.25f;
  // Optional.
  Ref<GameEvent> onSelectHeroTransitionStartEvent, onViewEnter, onViewExit;
  Ref<SceneObject> transitionToTankCam;

  // Copies of _bookmarkTemplate, kept between refreshes for reuse.
  List<Ref<Image>> _bookmarks;
};

}  // namespace gearlock
