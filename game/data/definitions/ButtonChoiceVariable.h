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
};

/// The question that the confirmation pop-up shows.
class ButtonChoiceVariable : public DataAsset {
  ENGINE_CLASS(ButtonChoiceVariable, DataAsset)

 public:
  ASSET(ButtonChoiceVariable, Get, "Variable/Global/Pop_Up_Variable");

  /// The first choice is selected.
  void ShowConfirmation(std::string description, List<ChoiceData> newChoices, int cancelIndex);
  void Ask(YesNoQuestion question);
  std::optional<ChoiceData> GetCancelChoice() const;

  List<ChoiceData> Choices;
  std::string Description;
  int cancelChoiceIndex = 0;
};

}  // namespace gearlock
