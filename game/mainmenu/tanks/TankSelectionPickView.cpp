/*
 * Lays the tank options out as pages of cells and moves the cursor among them. Each jump ends in
 * MoveTo, which selects a cell; the cell's focus handler then tells the model. So CurrentTankIdx
 * is changed through the cells, and the jumps only read it. The grid needs a model that offers a
 * choice, because a forced tank leaves CurrentTankIdx at -1.
 */
#include "game/mainmenu/tanks/TankSelectionPickView.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/core/events/GameEvent.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/TankVariable.h"
#include "game/mainmenu/ui/MenuWidgets.h"
#include "game/presentation/widgets/UIIndentation.h"
#include "game/presentation/widgets/UIStaticFunction.h"

namespace gearlock {

DESCRIBE(TankSelectionPickItemView) {
  FIELDS(_button, _tankAtlas, _fillAtlas, _progressText, _onHighlighted, _onPressed, _onError);
  REQUIRED(_button, _tankAtlas, _fillAtlas, _progressText);
}
DESCRIBE(TankSelectionPickView) {
  FIELDS(_templateItem, _scrolledBox, _indentation, _pageButtons, _maxGridSize, _cellStep);
  REQUIRED(_templateItem, _scrolledBox, _indentation);
  OPERATIONS(JumpTo, ButtonBack, TimerCoroutine);
}

void TankSelectionPickItemView::OnWake() {
  OnFocus(_button, {this, &Self::OnHover});
  _button->onClick += {this, &Self::OnClick};
}

void TankSelectionPickItemView::Init(Shared<TankSelectionModel> model, int index) {
  _model = model;
  _index = index;
  const TankSelectionData& option = model->TankOptions[index];
  const Ref<TankVariable> tank = model->GetTank(index);
  _tankAtlas->ChangeSprite(tank->IconID());
  _tankAtlas->ApplyColor(option.Discovered ? Color::White() : Color(0, 0, 0));
  _fillAtlas->ChangeSprite(tank->IconID());
  _fillAtlas->SetActive(!option.Discovered);
  // The cast keeps the fraction: whole numbers would give 0 until the parts are complete.
  _fillAtlas->GetImage()->SetFillAmount(static_cast<float>(option.PartGained) / defaultTankPartComplete);
  _progressText->SetActive(!option.Discovered && option.PartGained > 0);
  _progressText->SetText(FormatPattern("{0} / {1}", option.PartGained, defaultTankPartComplete));
}

void TankSelectionPickItemView::Select() { _button->Select(); }

void TankSelectionPickItemView::OnHover() {
  RaiseIfSet(_onHighlighted);
  _model->HoverTankSelection(_index);
}

void TankSelectionPickItemView::OnClick() {
  if (!_model->TankOptions[_index].Discovered) return RaiseIfSet(_onError);
  // The hover brings the model and the tank's screen to this cell even if it had no focus.
  // SelectNewTank comes last because its listeners leave the grid.
  _model->HoverTankSelection(_index);
  RaiseIfSet(_onPressed);
  _model->SelectNewTank(_index);
}

void TankSelectionPickView::Invalidate() {
  if (!Model()) return;
  const int count = Model()->MaxTankOption();
  ShowCopies(_instantiatedItem, _templateItem, count);
  for (int i = 0; i < count; ++i) {
    // Cells fill a column from top to bottom before the next one: with 3 rows, index 7 lands in
    // column 2, row 1.
    const int column = i / _maxGridSize.y, row = i % _maxGridSize.y;
    _instantiatedItem[i]->Init(Model(), i);
    _instantiatedItem[i]->Find<Rectangle>()->SetAnchoredPosition({column * _cellStep.x, -row * _cellStep.y});
  }
  for (const Ref<SceneObject>& button : _pageButtons) button->SetActive(count > PageSize());
  // Rounds up, so that a page only partly filled counts: with 6 to a page, 13 tanks make (13 + 5)
  // / 6 = 3 pages.
  _indentation->Init((count + PageSize() - 1) / PageSize());
}

void TankSelectionPickView::OnUpdate() {
  if (!TakesInput() || !Model()) return;
  if (TakePress(InputButtons::UICancel)) return ButtonBack();
  const int across = MenuInput::Direction(InputButtons::UIHorizontal, 0.3f);
  const int up = MenuInput::Direction(InputButtons::UIVertical, 0.3f);
  if (across == 0 && up == 0) {
    delay_time = 0;
    return;
  }
  // Letting go sets the delay to 0, so a new press moves at once, while a held one waits for
  // delay_time_max between steps.
  if ((delay_time -= Time::Delta()) > 0) return;
  delay_time = delay_time_max;
  if (across != 0)
    JumpToHorizontal(across > 0);
  else
    JumpToVertical(up > 0);
}

void TankSelectionPickView::HoverToSelectedTank() {
  UIStaticFunction::SelectQuietly(_instantiatedItem[Model()->CurrentTankIdx]);
  MoveTo(Model()->CurrentTankIdx);
}

void TankSelectionPickView::JumpToHorizontal(bool toRight) {
  const int index = Model()->CurrentTankIdx;
  if (!toRight) return MoveTo(index - _maxGridSize.y);
  // A step past the end is cut to the last tank by MoveTo, and only from there does the next one
  // wrap to 0. With 10 tanks in 3 rows, 8 goes to 11, cut to 9, and then to 0.
  MoveTo(index < Model()->MaxTankOption() - 1 ? index + _maxGridSize.y : 0);
}

void TankSelectionPickView::JumpToVertical(bool toUp) {
  const int index = Model()->CurrentTankIdx;
  // Down wraps from the last tank to the first, while up from 0 gives -1, which MoveTo keeps at 0.
  MoveTo(toUp ? index - 1 : (index + 1) % Model()->MaxTankOption());
}

void TankSelectionPickView::JumpTo(bool toRight) {
  MoveTo(Model()->CurrentTankIdx + (toRight ? PageSize() : -PageSize()));
}

void TankSelectionPickView::MoveTo(int index) {
  index = Clamp(index, 0, Model()->MaxTankOption() - 1);
  _instantiatedItem[index]->Select();
  const int page = index / PageSize();
  _scrolledBox->SetAnchoredPosition({-page * _maxGridSize.x * _cellStep.x, _scrolledBox->AnchoredPosition().y});
  _indentation->MoveTo(page);
}

// An owned tank is chosen after two seconds, and an unowned one cancels a choice that is still
// waiting.
void TankSelectionPickView::TimerCoroutine(int index) {
  if (Model()->TankOptions[index].Discovered)
    StartRoutine(ChooseLater(index));
  else
    StopAllRoutines();
}

Routine TankSelectionPickView::ChooseLater(int index) {
  co_await Seconds(2);
  Model()->SelectNewTank(index);
}

void TankSelectionPickView::ButtonBack() {
  UIStaticFunction::OnButtonNegative();
  OnBack();
}

}  // namespace gearlock
