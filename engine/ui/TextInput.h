#pragma once
#include <string>

#include "engine/ui/Selectable.h"
#include "engine/ui/UiSystem.h"

namespace engine {

class Label;

ENGINE_ENUM(TextContent, Any, Integer, Decimal, Name, Code);  // a code: digits and letters, which become capitals

/// A line of text that the player types while it is selected.
class TextInput : public Selectable {
  ENGINE_CLASS(TextInput, Selectable)

 public:
  WiredEvent<std::string> onValueChanged;
  WiredEvent<std::string> onEndEdit;  // Return, Escape, or another thing was selected
  WiredEvent<> onConfirm, onCancel;   // after it: Return; Escape or a gamepad's "cancel"

  const std::string& GetText() const { return text; }
  void SetText(const std::string& value);
  void SetTextWithoutNotice(const std::string& value);
  bool IsEditing() const { return _isEditing; }

  void BeginEdit();
  void EndEdit(bool keepsText = true);

  /// From the keyboard, or one on the screen.
  void Type(const std::string& letters);
  void Press(UiSystem::EditKey key);

  void OnSelect(const UiEvent& event) override;
  void OnDeselect(const UiEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;
  bool OnSubmit(const UiEvent& event) override;
  void OnMove(const MoveEvent& event) override;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;

 private:
  bool Accepts(const std::string& value) const;
  void Change(std::string value);
  void Show();

  std::string text;
  int characterLimit = 0;  // 0: none
  TextContent content = TextContent::Any;
  Ref<Label> label;
  Ref<SceneObject> placeholder;  // shown while the text is empty

  size_t _caret = 0;  // in bytes
  bool _isEditing = false;
  float _blink = 0;
  std::string _before;
};

}  // namespace engine
