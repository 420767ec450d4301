#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/core/Core.h"
#include "game/presentation/text/GameTextManager.h"

namespace gearlock {

/// Tells a guest what somebody on the road asks of the host, who decides.
class HostQuestionView : public Component {
  ENGINE_CLASS(HostQuestionView, Component)

  void Show(int coins) {
    SetActive(coins > 0);
    _text->SetText(FormatPattern(GameTextManager::GetText("map-hostAsked"), coins));
  }

  Ref<Label> _text;
};

DESCRIBE(HostQuestionView) {
  FIELDS(_text);
  REQUIRED(_text);
  OPERATIONS(Show);
}

}  // namespace gearlock
