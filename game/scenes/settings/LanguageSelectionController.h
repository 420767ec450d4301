#pragma once
#include "game/core/ui/BaseView.h"
#include "game/scenes/settings/StepSelector.h"

namespace engine {
class Label;
}

namespace gearlock {

class LanguageSelectionModel : public ChangeableBaseModel {
 public:
  LanguageSelectionModel(List<std::string> options, const std::string& current);

  /// Empty without options.
  std::string CurrentLanguage() const { return _languageOptions.IsEmpty() ? "" : _languageOptions[_currentIndex]; }
  /// The first one for a name that is not among the options.
  void SetLanguage(const std::string& name);
  // Both go round, and answer false when there is no other language.
  bool MoveRight() { return Move(1); }
  bool MoveLeft() { return Move(-1); }

 private:
  bool Move(int direction);

  List<std::string> _languageOptions;
  int _currentIndex = 0;
};

/// Shows a language under the name that it has for itself: the text "language-name" of its file.
class LanguageSelectionView : public View<LanguageSelectionModel> {
  ENGINE_CLASS(LanguageSelectionView, BaseView)

 public:
  void Invalidate() override;

 private:
  Ref<Label> _name;
};

/// Goes through the languages that have a file in content/texts/Languages.
class LanguageSelectionController : public StepSelector {
  ENGINE_CLASS(LanguageSelectionController, StepSelector)

 public:
  void Init(Callback<void()> onChanged);
  void SetLanguage(const std::string& name);
  std::string GetLanguage() const { return _model ? _model->CurrentLanguage() : ""; }
  /// Saves the language, loads its texts and tells all labels.
  static void TriggerChangeLanguageEvent(const std::string& name);

 private:
  void Step(int direction) override;

  Ref<LanguageSelectionView> _view;

  Shared<LanguageSelectionModel> _model;
};

}  // namespace gearlock
