#pragma once
#include "game/core/ui/BaseView.h"
#include "game/mainmenu/research/ResearchItemModel.h"
#include "game/mainmenu/ui/MenuScreen.h"

namespace engine {
class Button;
class Label;
class Scroller;
}  // namespace engine

namespace gearlock {

class AtlasPicker;
class GameEvent;
class ProjectileStatsView;

/// The card of one offer.
class ResearchItemView : public View<ResearchItemModel> {
  ENGINE_CLASS(ResearchItemView, BaseView)

 public:
  void Invalidate() override;
  Ref<Button> GetButton() const { return _button; }

 private:
  void PostAwake() override;
  void OnSelect();

  Ref<Button> _button;
  Ref<Label> _nameText, _descriptionText, _priceText, _reshuffleInfo;
  Ref<AtlasPicker> _itemAtlas, _buyerAtlas;
  Ref<SceneObject> _seenGameobject, _priceParent, _boughtGameobject;
  Ref<ProjectileStatsView> _stats;  // on the cards of projectiles
};

/// The cards of one category, from which the player buys.
class ResearchItemListView : public MenuScreen {
  ENGINE_CLASS(ResearchItemListView, MenuScreen)

 public:
  void Open(const List<Shared<ResearchItemModel>>& items);
  void Refresh();
  /// After the reveal of a shot, relic or machine.
  void OnUnlockAnimationDone();

 private:
  Routine AddCards(List<Shared<ResearchItemModel>> items);
  void OnClick(Ref<ResearchItemView> card);
  void ShowBuyComplete(const ResearchItemModel& item);
  void BuyFinish();

  Ref<SceneObject> _listContentTransform;
  Ref<Scroller> _scrollRect;
  Ref<GameEvent> _researchListOpenedTrigger;  // optional

  List<Ref<ResearchItemView>> _itemList;
  Routine _adding;
  bool _waitsForUnlockAnimation = false;
};

}  // namespace gearlock
