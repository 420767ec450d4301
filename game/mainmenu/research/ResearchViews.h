#pragma once
#include "game/core/ui/BaseView.h"
#include "game/mainmenu/research/ResearchModel.h"
#include "game/mainmenu/ui/MenuScreen.h"

namespace engine {
class Button;
class Image;
class Label;
}  // namespace engine

namespace gearlock {

class ExpeditionController;
class GameEvent;
class ResearchController;
class ResearchItemListView;

/// The station's button in the front menu, with the number of offers that are new.
class ResearchFrontView : public View<ResearchModel> {
  ENGINE_CLASS(ResearchFrontView, BaseView)

 public:
  void Invalidate() override;

 private:
  Ref<Button> _buttonResearch;
  Ref<SceneObject> _newItemParent;
  Ref<SceneObject> _tabletOnImage;  // optional
};

/// The station's frame, and its front screen with a button for each category.
class ResearchMainView : public View<ResearchModel, MenuScreen> {
  ENGINE_CLASS(ResearchMainView, MenuScreen)

 public:
  void SetUpEvent(Ref<ResearchController> controller);
  void Invalidate() override;
  void ShowFrontScreen(bool isShown);
  /// The page's name; empty for the front page.
  void SetHeader(const std::string& textId);
  /// Closes the list, or else the station.
  void ButtonBack();

  Ref<ResearchItemListView> GetList() const { return _ResearchItemListView; }
  Ref<ExpeditionController> GetExpedition() const { return _expeditionController; }
  bool IsBackable = true, IsListBackable = true;
  Callback<void()> OnExit;

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;
  void FollowTutorial();

  Ref<SceneObject> _frontScreenTransform;
  Ref<SceneObject> TutialCancelObj;  // the way back, which the tutorial hides for a while
  Ref<Label> _researchHeaderText;
  Ref<Button> _bulletButton, _gadgetButton, _modButton, _engineButton, _generalButton;
  Ref<SceneObject> _unseenBulletParent, _unseenGadgetParent, _unseenModParent;
  Ref<ResearchItemListView> _ResearchItemListView;
  Ref<ExpeditionController> _expeditionController;
  Ref<GameEvent> _researchOpenedTrigger, _researchCloseTrigger;  // optional
};

/// How much of all that can be researched is.
class ResearchProgressBarView : public Component {
  ENGINE_CLASS(ResearchProgressBarView, Component)

 public:
  ENGINE_INNER_ENUM(RPBType, projectile, relic);

 private:
  void OnEnabled() override;

  RPBType _progressBarType = RPBType::projectile;
  Ref<Image> _barFill;
  Ref<Label> _percentageText;
  List<Ref<SceneObject>> _completeObjects;
};

}  // namespace gearlock
