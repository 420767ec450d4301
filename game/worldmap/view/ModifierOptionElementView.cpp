#include "game/worldmap/view/ModifierOptionElementView.h"

#include "engine/object/Describe.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "game/core/input/HoldProgressView.h"
#include "game/core/input/InputHold.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/ButtonChoiceVariable.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/presentation/widgets/UIStaticFunction.h"

namespace gearlock {

DESCRIBE(ModifierOptionElementView) {
  FIELDS(_button, _imagePicker, _textName, _textDescription, _holdProgressImage);
  REQUIRED(_imagePicker, _textName, _textDescription);
  OPERATIONS(OnConfirmed, Select, Deselect, ResetHold);
}

void ModifierOptionElementView::OnWake() {
  _holdData = Make<InputHold>();
  if (_holdProgressImage) _holdProgressImage->Init(_holdData, {this, &Self::OnConfirmed});
  if (!_button) return;
  _button->onClick += {this, &Self::Ask};
  _button->GetObject().Add<ControlEvents>()->onDeselect += {this, &Self::ResetHold};
}

void ModifierOptionElementView::SetupView(const std::string& title, const std::string& body,
                                          const std::string& imageName, const std::string& atlasName) {
  _textName->SetText(title);
  _textDescription->SetText(body);
  if (!atlasName.empty()) _imagePicker->ChangeAtlas(atlasName);
  _imagePicker->ChangeSprite(imageName);
}

void ModifierOptionElementView::Ask() {
  if (!_pressedAction || !std::exchange(_receiveInput, false)) return;
  UIStaticFunction::OnButtonConfirm();
  ButtonChoiceVariable::Get()->Ask({
      .Text = FormatPattern(GameTextManager::GetText("mechanic-confirmation"), _textName->GetText()),
      .OnYes = {this, &Self::OnConfirmed},
      .OnNo = {this, [this] { StartRoutine(TakeInputAgain()); }},
  });
}

Routine ModifierOptionElementView::TakeInputAgain() {
  co_await NextFrame();
  UIStaticFunction::SkipFirstSelect();
  Select();
  _receiveInput = true;
}

void ModifierOptionElementView::OnConfirmed() {
  if (!_pressedAction) return;
  _receiveInput = false;
  UIStaticFunction::OnButtonConfirm();
  _pressedAction();
}

void ModifierOptionElementView::ResetHold() {
  if (_holdData) _holdData->Clear();
}

void ModifierOptionElementView::Select() {
  if (_button) EventSystem::Focus(&_button->GetObject());
}

void ModifierOptionElementView::Deselect() {
  if (_button && _button->IsSelected()) EventSystem::ClearFocus();
}

}  // namespace gearlock
