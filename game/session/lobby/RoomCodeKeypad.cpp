#include "game/session/lobby/RoomCodeKeypad.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"

namespace gearlock {

static constexpr size_t kLongestCode = 8;

DESCRIBE(RoomCodeKeypad) {
  FIELDS(_field);
  REQUIRED(_field);
  OPERATIONS(Erase, ResumeTyping);
}

void RoomCodeKeypad::OnStart() {
  for (const Ref<Button>& key : GetObject().FindAllBelow<Button>(true)) {
    key->GetObject().FindBelow<Label>()->SetText(key->Name());
    key->onClick += {this, [this, letter = key->Name()] { Type(letter); }};
  }
}

void RoomCodeKeypad::ResumeTyping() {
  if (_isInUse) return;
  _field->Select();
  _field->BeginEdit();
}

void RoomCodeKeypad::Type(const std::string& letter) {
  _isInUse = true;
  if (_field->GetText().size() < kLongestCode) _field->SetText(_field->GetText() + letter);
}

void RoomCodeKeypad::Erase() {
  const std::string& code = _field->GetText();
  if (!code.empty()) _field->SetText(std::string(CutText(code, code.size() - 1)));
}

}  // namespace gearlock
