/*
 * Declares a list row that can stand for any action: Init may be called again with another name,
 * so rows are reused between categories, while the click handler is added once per row.
 */
#pragma once
#include "game/character/rebinding/InputMappingModel.h"
#include "game/core/ui/BaseView.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

namespace gearlock {

class GameTextLektReplacer;
class TextImageByPlatform;

/// One action with its key and its button on the gamepad.
class InputMappingItemView : public View<InputMappingModel> {
  ENGINE_CLASS(InputMappingItemView, BaseView)

 public:
  using OnClick = Callback<void(Ref<InputMappingItemView>)>;

  void Init(Shared<InputMappingModel> model, std::string id);
  void SetupOnClick(OnClick onClick);
  void Invalidate() override;

  const std::string& Id() const { return _actionName; }
  // Read from the label, so it is as fresh as the last redraw.
  std::string FieldName() const;
  std::string KeyboardKey() const;

 private:
  Ref<Label> _fieldName, _keyboardButton;
  Ref<TextImageByPlatform> _controllerButton;
  Ref<Button> _button;
  Ref<GameTextLektReplacer> _buttonNotAssignedTranslator;

  // Serves both as the key into the model and as the id of the translated name.
  std::string _actionName;
};

}  // namespace gearlock
