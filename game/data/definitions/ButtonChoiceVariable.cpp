/*
 * Fills in the question and its choices, then signals the pop-up to open. Each new question
 * replaces the previous one.
 */
#include "game/data/definitions/ButtonChoiceVariable.h"

#include "game/core/events/GameEvent.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/text/GameTextManager.h"

namespace gearlock {

DESCRIBE(ButtonChoiceVariable) { FIELDS(Description, cancelChoiceIndex); }

void ButtonChoiceVariable::ShowConfirmation(std::string description, List<ChoiceData> newChoices, int cancelIndex) {
  Choices = std::move(newChoices);
  Description = std::move(description);
  cancelChoiceIndex = cancelIndex;
  // Raised last, so that listeners find the new text, choices and cancel index in place.
  VariableGetter::GetPopUpOpenTrigger()->Raise();
}

void ButtonChoiceVariable::Ask(YesNoQuestion question) {
  // No sits at index 0, which the last argument names as the cancel choice; swapping the two
  // entries would make cancelling mean yes.
  ShowConfirmation(std::move(question.Text),
                   {{std::move(question.OnNo), GameTextManager::GetText("confirmation-no")},
                    {std::move(question.OnYes), GameTextManager::GetText("confirmation-yes")}},
                   0);
}

std::optional<ChoiceData> ButtonChoiceVariable::GetCancelChoice() const {
  // An index outside the list, such as -1, means there is no cancel choice.
  if (cancelChoiceIndex < 0 || cancelChoiceIndex >= Choices.Count()) return std::nullopt;
  return Choices[cancelChoiceIndex];
}

}  // namespace gearlock
