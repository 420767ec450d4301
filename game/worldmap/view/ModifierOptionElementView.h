#pragma once
#include "game/core/Core.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

namespace gearlock {

class AtlasUIPicker;
class HoldProgressView;
class InputHold;

/// A card with a title, a text and an icon. With a button and an action it can be chosen, after a question.
class ModifierOptionElementView : public Component {
  ENGINE_CLASS(ModifierOptionElementView, Component)

 public:
  /// An empty atlas name keeps the atlas.
  void SetupView(const std::string& title, const std::string& body, const std::string& imageName,
                 const std::string& atlasName = {});
  void SetupEvent(Callback<void()> action) { _pressedAction = std::move(action); }
  /// Runs the action, without the question.
  void OnConfirmed();
  void Select();
  void Deselect();
  void ResetHold();

 private:
  void OnWake() override;
  void OnEnabled() override { _receiveInput = true; }
  void OnDisabled() override { ResetHold(); }
  void Ask();
  Routine TakeInputAgain();

  Ref<Button> _button;
  Ref<AtlasUIPicker> _imagePicker;
  Ref<Label> _textName, _textDescription;
  Ref<HoldProgressView> _holdProgressImage;  // a completed hold confirms

  Callback<void()> _pressedAction;
  Shared<InputHold> _holdData;
  bool _receiveInput = true;
};

}  // namespace gearlock
