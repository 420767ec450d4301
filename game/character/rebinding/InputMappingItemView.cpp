/*
 * Draws one row of the key list from the shared model: the action's name, its key or a text for a
 * missing key, and its gamepad button. A click passes on the row itself.
 */
#include "game/character/rebinding/InputMappingItemView.h"

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/core/ui/TextImageByPlatform.h"
#include "game/presentation/text/GameTextLektReplacer.h"
#include "game/presentation/text/GameTextManager.h"

namespace gearlock {

DESCRIBE(InputMappingItemView) {
  FIELDS(_fieldName, _keyboardButton, _controllerButton, _button, _buttonNotAssignedTranslator);
  REQUIRED(_fieldName, _keyboardButton, _controllerButton, _button, _buttonNotAssignedTranslator);
}

void InputMappingItemView::Init(Shared<InputMappingModel> model, std::string id) {
  // Set before the model is bound, because a redraw does its work once there is a model and then
  // needs this name.
  _actionName = std::move(id);
  Bind(std::move(model));
}

void InputMappingItemView::SetupOnClick(OnClick onClick) {
  // The listener gets the row and asks for its id at the click, as the same row may stand for
  // another action by then.
  _button->onClick += {this, [this, onClick] { onClick(this); }};
}

void InputMappingItemView::Invalidate() {
  if (!Model()) return;
  _fieldName->SetText(GameTextManager::GetText(_actionName));
  if (const auto key = Model()->GetAssignedKey(_actionName))
    _keyboardButton->SetText(*key);
  else
    _buttonNotAssignedTranslator->Translate();
  _controllerButton->SetMappingID({_actionName});
  _controllerButton->UpdateCheck();
  BaseView::Invalidate();
}

std::string InputMappingItemView::FieldName() const { return _fieldName->GetText(); }
std::string InputMappingItemView::KeyboardKey() const { return _keyboardButton->GetText(); }

}  // namespace gearlock
