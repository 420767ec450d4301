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
  /// A yes takes away what can't be had again, or gives what nobody has asked for. Then "No" is selected at first; else
  /// "Yes", since somebody has just pressed for it.
  bool IsLoss = false;
  Callback<bool()> MakesSense;  // as below
};

/// The question that the confirmation pop-up shows.
class ButtonChoiceVariable : public DataAsset {
  ENGINE_CLASS(ButtonChoiceVariable, DataAsset)

 public:
  ASSET(ButtonChoiceVariable, Get, "Variable/Global/Pop_Up_Variable");

  /// The likely answer is selected at first. A question that no longer makes sense closes without an answer.
  void ShowConfirmation(std::string description, List<ChoiceData> newChoices, int cancelIndex, int likelyIndex = 0,
                        Callback<bool()> makesSense = {});
  void Ask(YesNoQuestion question);
  std::optional<ChoiceData> GetCancelChoice() const;
  bool MakesSense() const;

  List<ChoiceData> Choices;
  std::string Description;
  int cancelChoiceIndex = 0, likelyChoiceIndex = 0;

 private:
  Callback<bool()> _makesSense;
};

}  // namespace gearlock
