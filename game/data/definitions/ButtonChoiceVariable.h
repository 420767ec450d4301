#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

struct ChoiceData {
  Callback<void()> Action;
  std::string Text;
};

/// "Cancel" means no.
struct YesNoQuestion {
  std::string Text;
  Callback<void()> OnYes, OnNo;
  Callback<bool()> MakesSense;  // as below
};

/// The question that the confirmation pop-up shows.
class ButtonChoiceVariable : public DataAsset {
  ENGINE_CLASS(ButtonChoiceVariable, DataAsset)

 public:
  ASSET(ButtonChoiceVariable, Get, "Variable/Global/Pop_Up_Variable");

  /// The first choice is selected. A question that no longer makes sense closes without an answer.
  void ShowConfirmation(std::string description, List<ChoiceData> newChoices, int cancelIndex,
                        Callback<bool()> makesSense = {});
  void Ask(YesNoQuestion question);
  std::optional<ChoiceData> GetCancelChoice() const;
  bool MakesSense() const;

  List<ChoiceData> Choices;
  std::string Description;
  int cancelChoiceIndex = 0;

 private:
  Callback<bool()> _makesSense;
};

}  // namespace gearlock
