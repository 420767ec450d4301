#pragma once
#include "engine/tween/Tween.h"
#include "game/core/ui/BaseView.h"
#include "game/data/definitions/TankVariable.h"
#include "game/mainmenu/tanks/TankSelectionItemModel.h"

namespace engine {
class Button;
class Image;
class Label;
class Rectangle;
}  // namespace engine

namespace gearlock {

class AtlasPicker;
class GameEvent;
class ProjectileStatsView;

/// The card that tells of the selected item of a loadout.
class TankSelectionDetailItemView : public View<TankSelectionItemModel> {
  ENGINE_CLASS(TankSelectionDetailItemView, BaseView)

 public:
  void Invalidate() override;
  void SpawnAt(const SceneObject& source);

 private:
  Ref<Label> _nameText, _descriptionText, _extraDescriptionText;
  Ref<SceneObject> _fromResearchObject;
  bool _followsItem = true;  // else it has a place of its own

  Tween _inTween;
};

class TankSelectionDetailProjectileView : public TankSelectionDetailItemView {
  ENGINE_CLASS(TankSelectionDetailProjectileView, TankSelectionDetailItemView)

 public:
  void Invalidate() override;

 private:
  Ref<ProjectileStatsView> _stats;
};

class TankSelectionDetailRelicView : public TankSelectionDetailItemView {
  ENGINE_CLASS(TankSelectionDetailRelicView, TankSelectionDetailItemView)

 public:
  void Invalidate() override;

 private:
  Ref<SceneObject> _purseParent;
  Ref<Label> _modifierPrice;
};

/// One cell of a loadout or of the mod merchant; it may be empty.
class TankSelectionItemView : public View<TankSelectionItemModel> {
  ENGINE_CLASS(TankSelectionItemView, BaseView)

 public:
  void Init(Shared<TankSelectionItemModel> model, Ref<TankSelectionDetailItemView> detailView);
  void Invalidate() override;
  Callback<void()> OnClick;

 private:
  void PostAwake() override;
  void OnSelect();
  void OnDeselect();
  Color Background() const;

  Ref<Button> _button;
  Ref<Image> _background;
  Ref<AtlasPicker> _itemAtlas;
  Ref<SceneObject> _crossEmpty;
  Ref<GameEvent> _cursorEvent;  // optional
  Color _filledColor, _emptyColor, _selectedColor, _conflictColor;

  Ref<TankSelectionDetailItemView> _detailView;
};

/// A row of cells with one category of a tank's loadout.
class TankSelectionListItemController : public Component {
  ENGINE_CLASS(TankSelectionListItemController, Component)

 public:
  void UpdateSelectedTank(Ref<TankVariable> tank);
  void Fill();
  /// False once there is one for each item that it may show.
  bool MakeCellAhead();

 private:
  void OnEnabled() override;
  void OnDisabled() override;

  Ref<TankSelectionItemView> _template;
  int _maxContent = 6;
  ETankSelectionItemCategory _category = ETankSelectionItemCategory::Projectile;
  Vector2 _detailPivot{1.12f, 0.46f};  // the place of a cell in the explanation beside it

  Ref<TankVariable> _currentSelectedTank;
  List<Ref<TankSelectionItemView>> _cells;
  Ref<TankSelectionDetailItemView> _detailView;
};

/// A tank's health, and what its own relics add.
class TankSelectionHealthView : public Component {
  ENGINE_CLASS(TankSelectionHealthView, Component)

 public:
  void UpdateSelectedTank(const TankVariable& tank);

 private:
  Ref<Rectangle> _barRectTransform;
  Ref<Label> _healthValue;
  std::string _healthAdditionColor = "#6fd08c", _healthReductionColor = "#f0605a";
  int _healthAdditionFontSize = 24;
  float _minHealthBarLength = 65, _maxHealthBarLength = 211;
  float _healthForMinLength = 10, _healthForMaxLength = 110;
};

/// Shows a tank in all loadout lists and health bars below an object.
void ShowLoadout(const SceneObject& parent, const Ref<TankVariable>& tank);

/// The stocked money, and what the basket will take of it.
class TankSelectionMoneyView : public Component {
  ENGINE_CLASS(TankSelectionMoneyView, Component)

  void OnEnabled() override;
  void CountToStock();
  void ShowStock();
  void ShowSpent();

  Ref<Label> _currentMoneyText;
  Ref<Label> _spentMoneyText;  // optional

  int _currentMoney = 0;
  Tween _count;
};

}  // namespace gearlock
