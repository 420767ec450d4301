#pragma once
#include "game/core/ui/BaseView.h"
#include "game/mainmenu/tanks/TankSelectionModel.h"
#include "game/mainmenu/ui/MenuScreen.h"

namespace engine {
class Button;
class Label;
class Rectangle;
}  // namespace engine

namespace gearlock {

class AtlasUIPicker;
class GameEvent;
class UIIndentation;

/// One tank of the grid. One that isn't owned is a shadow, filled by as much as its parts have been won.
class TankSelectionPickItemView : public Component {
  ENGINE_CLASS(TankSelectionPickItemView, Component)

 public:
  void Init(Shared<TankSelectionModel> model, int index);
  void Select();

 private:
  static constexpr int defaultTankPartComplete = 5;

  void OnWake() override;
  void OnHover();
  void OnClick();

  Ref<Button> _button;
  Ref<AtlasUIPicker> _tankAtlas, _fillAtlas;
  Ref<Label> _progressText;
  Ref<GameEvent> _onHighlighted, _onPressed, _onError;  // optional

  Shared<TankSelectionModel> _model;
  int _index = 0;
};

/// All tanks that can be owned, column by column, in pages.
class TankSelectionPickView : public View<TankSelectionModel, MenuScreen> {
  ENGINE_CLASS(TankSelectionPickView, MenuScreen)

 public:
  void Invalidate() override;
  void HoverToSelectedTank();
  void JumpToHorizontal(bool toRight);
  void JumpToVertical(bool toUp);
  /// By a whole page.
  void JumpTo(bool toRight);
  void ButtonBack();
  /// Chooses an owned tank after a while; one that is not owned calls that off.
  void TimerCoroutine(int index);

  Callback<void()> OnBack;

 private:
  static constexpr float delay_time_max = 0.4f;  // between the steps of a held stick

  void OnUpdate() override;
  void MoveTo(int index);
  Routine ChooseLater(int index);
  int PageSize() const { return _maxGridSize.x * _maxGridSize.y; }

  Ref<TankSelectionPickItemView> _templateItem;
  Ref<Rectangle> _scrolledBox;
  Ref<UIIndentation> _indentation;
  List<Ref<SceneObject>> _pageButtons;  // shown when there is more than one page
  Vector2Int _maxGridSize{2, 5};        // columns of a page, tanks of a column
  Vector2 _cellStep{240, 160};

  List<Ref<TankSelectionPickItemView>> _instantiatedItem;
  float delay_time = 0;
};

}  // namespace gearlock
