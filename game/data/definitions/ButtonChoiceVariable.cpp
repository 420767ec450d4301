#include "game/data/definitions/ButtonChoiceVariable.h"

#include "game/core/events/GameEvent.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/text/GameTextManager.h"

namespace gearlock {

DESCRIBE(ButtonChoiceVariable) { FIELDS(Description, cancelChoiceIndex); }

void ButtonChoiceVariable::ShowConfirmation(std::string description, List<ChoiceData> newChoices, int cancelIndex,
                                            Callback<bool()> makesSense) {
  Choices = std::move(newChoices);
  Description = std::move(description);
  cancelChoiceIndex = cancelIndex;
  _makesSense = std::move(makesSense);
  VariableGetter::GetPopUpOpenTrigger()->Raise();
}

void ButtonChoiceVariable::Ask(YesNoQuestion question) {
  ShowConfirmation(std::move(question.Text),
                   {{std::move(question.OnNo), GameTextManager::GetText("confirmation-no")},
                    {std::move(question.OnYes), GameTextManager::GetText("confirmation-yes")}},
                   0, std::move(question.MakesSense));
}

/// Always, when nobody has said otherwise, but not after the death of whoever has.
bool ButtonChoiceVariable::MakesSense() const { return !_makesSense.IsDead() && (!_makesSense || _makesSense()); }

std::optional<ChoiceData> ButtonChoiceVariable::GetCancelChoice() const {
  if (cancelChoiceIndex < 0 || cancelChoiceIndex >= Choices.Count()) return std::nullopt;
  return Choices[cancelChoiceIndex];
}

}  // namespace gearlock
