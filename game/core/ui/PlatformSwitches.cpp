/*
 * Describes the platform components and fills the label of TextByPlatform.
 */
#include "game/core/ui/PlatformSwitches.h"

namespace gearlock {

DESCRIBE(PlatformDetector) { FIELDS(_targetPlatform, _reverseTarget); }
DESCRIBE(StandaloneActionInvoker) { FIELDS(actionInvokers); }
DESCRIBE(MouseBlocker) {}
DESCRIBE(TextByPlatform) {
  FIELDS(_keyboardText, _xboxText, _ps4Text, _switchText, _targetText);
  OPERATIONS(ChangeTextTo);
}

void TextByPlatform::ChangeTextTo(bool isController) {
  if (!_targetText) _targetText = Find<Label>();
  // A controller empties the label; otherwise it gets the keyboard text.
  if (_targetText) _targetText->SetText(GetTextByPlatform(isController));
}

}  // namespace gearlock
