/*
 * Edits a text at a caret, with letters coming in through Type and keys through Press; both act
 * only between BeginEdit and EndEdit. BeginEdit makes this the edited field of the UiSystem and
 * keeps the old text for a cancel. Type and the erasing keys build a changed copy, which Change
 * takes over only if Accepts allows it. Show writes the text and the blinking caret into the
 * label.
 */
#include "engine/ui/TextInput.h"

#include <cctype>

#include "engine/data/Text.h"
#include "engine/input/SdlEvents.h"
#include "engine/object/Describe.h"
#include "engine/scene/Game.h"
#include "engine/scene/Time.h"
#include "engine/ui/Label.h"

namespace engine {

DESCRIBE(TextInput) {
  FIELDS(text, characterLimit, content, label, placeholder, onValueChanged, onEndEdit, onConfirm, onCancel);
  OPERATIONS(SetText, SetTextWithoutNotice, BeginEdit);
}

static bool IsInside(const std::string& text, size_t at) {
  // In UTF-8 the bytes after the first of a letter have the form 10xxxxxx. A letter of two bytes
  // thus counts once, and the caret, which is a byte offset, can step over the whole of it.
  return at < text.size() && (static_cast<uint8_t>(text[at]) & 0xC0) == 0x80;
}
static int LetterCount(const std::string& text) {
  int count = 0;
  for (size_t i = 0; i < text.size(); ++i) count += !IsInside(text, i);
  return count;
}

void TextInput::OnEnabled() {
  Super::OnEnabled();
  Show();
}
void TextInput::OnDisabled() {
  EndEdit();
  Super::OnDisabled();
}

bool TextInput::Accepts(const std::string& value) const {
  if (characterLimit > 0 && LetterCount(value) > characterLimit) return false;
  if (content == TextContent::Any) return true;
  int points = 0;
  for (size_t i = 0; i < value.size(); ++i) {
    // The functions of cctype need an unsigned value; a negative char would be undefined
    // behaviour.
    const auto letter = static_cast<unsigned char>(value[i]);
    if (content == TextContent::Name) {
      // Bytes from 128 on pass, so a name may hold letters beyond ASCII.
      if (letter < 128 && !std::isalnum(letter) && letter != ' ' && letter != '_' && letter != '-') return false;
    } else if (content == TextContent::Code) {
      if (letter >= 128 || !std::isalnum(letter)) return false;
    } else if (letter == '.' && content == TextContent::Decimal) {
      if (++points > 1) return false;
    } else if (!std::isdigit(letter) && !(letter == '-' && i == 0)) {
      return false;
    }
  }
  return true;
}

void TextInput::SetTextWithoutNotice(const std::string& value) {
  text = value;
  _caret = text.size();
  Show();
}
void TextInput::SetText(const std::string& value) {
  // Accepts isn't asked here; it holds for what is typed or erased.
  if (value == text) return;
  SetTextWithoutNotice(value);
  onValueChanged.Invoke(text);
}

void TextInput::BeginEdit() {
  UiSystem& ui = UiSystem::Current();
  if (_isEditing || !IsInteractable() || !IsActiveAndEnabled()) return;
  // The other field ends first, keeping its text and invoking its onEndEdit, before this one takes
  // its place.
  if (ui.edited) ui.edited->EndEdit();
  _isEditing = true;
  _before = text;
  _caret = text.size();
  _blink = 0;
  ui.edited = this;
  ui.ForgetTyped();
  if (Game::Current().Settings().hasWindow) SDL_StartTextInput();  // brings up a phone's keyboard
  Show();
}

void TextInput::EndEdit(bool keepsText) {
  if (!_isEditing) return;
  // Cleared first, so that EndEdit returns at once when a listener of the events below calls it
  // again.
  _isEditing = false;
  UiSystem& ui = UiSystem::Current();
  if (ui.edited == this) ui.edited = {};
  if (Game::Current().Settings().hasWindow) SDL_StopTextInput();
  if (!keepsText) SetText(_before);
  Show();
  onEndEdit.Invoke(text);
}

void TextInput::Change(std::string value) {
  if (value == text || !Accepts(value)) return;
  text = std::move(value);
  onValueChanged.Invoke(text);
}

void TextInput::Type(const std::string& letters) {
  if (!_isEditing) return;
  std::string next = text;
  next.insert(_caret, content == TextContent::Code ? ToUpper(letters) : letters);
  if (!Accepts(next)) return;
  // Moved before Change, so that a listener that calls SetText has the last word on the caret.
  _caret += letters.size();
  Change(std::move(next));
  _caret = std::min(_caret, text.size());  // a listener may have shortened the text
  Show();
}

void TextInput::Press(UiSystem::EditKey key) {
  if (!_isEditing) return;
  // Byte offsets of the next letter borders to the left and right. At an end of the text they
  // equal the caret, so erasing there removes nothing.
  size_t before = _caret, after = _caret;
  if (before > 0) do
      --before;
    while (before > 0 && IsInside(text, before));
  if (after < text.size()) do
      ++after;
    while (IsInside(text, after));
  using Key = UiSystem::EditKey;
  switch (key) {
    case Key::Erase:
    case Key::EraseNext: {
      const size_t from = key == Key::Erase ? before : _caret, to = key == Key::Erase ? _caret : after;
      std::string next = text;
      next.erase(from, to - from);
      _caret = from;
      Change(std::move(next));
      _caret = std::min(_caret, text.size());
      break;
    }
    case Key::Left:
      _caret = before;
      break;
    case Key::Right:
      _caret = after;
      break;
    case Key::Home:
      _caret = 0;
      break;
    case Key::End:
      _caret = text.size();
      break;
    case Key::Confirm:
      EndEdit();
      return onConfirm.Invoke();
    case Key::Cancel:
      // Puts the old text back, which invokes onValueChanged if it differs; onEndEdit and then
      // onCancel follow.
      EndEdit(false);
      return onCancel.Invoke();
    case Key::None:
      break;
  }
  // Restarts the blinking with the caret visible, so that its new place shows at once.
  _blink = 0;
  Show();
}

void TextInput::OnSelect(const UiEvent& event) { Super::OnSelect(event); }
void TextInput::OnDeselect(const UiEvent& event) {
  Super::OnDeselect(event);
  EndEdit();
}
void TextInput::OnPointerClick(const PointerEvent&) { BeginEdit(); }
bool TextInput::OnSubmit(const UiEvent&) {
  BeginEdit();
  return true;
}
void TextInput::OnMove(const MoveEvent& event) {
  // While editing, moves don't carry the selection away from the field.
  if (!_isEditing) Super::OnMove(event);
}

void TextInput::OnUpdate() {
  if (!_isEditing) return;
  _blink += Time::UnscaledDelta();
  Show();
}

void TextInput::Show() {
  if (placeholder) placeholder->SetActive(text.empty());
  if (!label) return;
  // A copy, so that the caret never gets into the text itself.
  std::string shown = text;
  // The caret is a letter of no colour while it is off, so that the text stands still.
  if (_isEditing)
    shown.insert(std::min(_caret, shown.size()), std::fmod(_blink, 1.0f) < 0.5f ? "|" : "<color=#00000000>|</color>");
  label->SetText(std::move(shown));
}

}  // namespace engine
