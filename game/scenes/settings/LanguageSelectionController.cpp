/*
 * Offers the languages found in a folder and puts the chosen one in force. The controller moves
 * the model's index, the view shows the name, and TriggerChangeLanguageEvent saves, loads and
 * announces the choice. Until Init has made the model, steps and SetLanguage do nothing.
 */
#include "game/scenes/settings/LanguageSelectionController.h"

#include "engine/ui/Label.h"
#include "game/core/events/GameEvent.h"
#include "game/data/save/SaveGameSettingVariable.h"
#include "game/presentation/text/GameTextManager.h"

namespace gearlock {
namespace {

ASSET(GameEvent, LanguageChanged, "EventTrigger/Language/Trigger_Language_Changed");

}  // namespace

LanguageSelectionModel::LanguageSelectionModel(List<std::string> options, const std::string& current)
    : _languageOptions(std::move(options)) {
  SetLanguage(current);
}

void LanguageSelectionModel::SetLanguage(const std::string& name) {
  // A name that isn't in the list falls back to the first option.
  _currentIndex = std::max(0, _languageOptions.IndexOf(name));
  SetDirty();
}

bool LanguageSelectionModel::Move(int direction) {
  const int count = _languageOptions.Count();
  if (count < 2) return false;
  // Adding count keeps a step left from going negative: with 3 languages, (0 - 1 + 3) % 3 is 2.
  _currentIndex = (_currentIndex + direction + count) % count;
  SetDirty();
  return true;
}

DESCRIBE(LanguageSelectionView) {
  FIELDS(_name);
  REQUIRED(_name);
}

void LanguageSelectionView::Invalidate() {
  if (!Model()) return;
  const std::string language = Model()->CurrentLanguage();
  // The name comes from the language's own table, not the loaded one; without a table the file's
  // name is shown.
  const std::optional<GameTextManager::Table> texts = GameTextManager::ParseTextData(language);
  _name->SetText(texts ? texts->Get("language-name", language) : language);
  BaseView::Invalidate();
}

DESCRIBE(LanguageSelectionController) {
  FIELDS(_view);
  REQUIRED(_view);
  OPERATIONS(SetLanguage);
}

void LanguageSelectionController::Init(Callback<void()> onChanged) {
  _onChanged = std::move(onChanged);
  const std::string& saved = SaveGameSettingVariable::Get()->Data().Language;
  // A repeated Init only returns to the saved language, and the bound model stays.
  if (_model) return _model->SetLanguage(saved);
  List<std::string> languageNames;
  for (const Ref<TextAsset>& file : AssetStore::LoadFolder<TextAsset>("Languages")) languageNames.Add(file->Name());
  _model = Make<LanguageSelectionModel>(languageNames, saved);
  _view->Bind(_model);
}

void LanguageSelectionController::Step(int direction) {
  if (_model && (direction > 0 ? _model->MoveRight() : _model->MoveLeft())) TriggerChangeLanguageEvent(GetLanguage());
}

void LanguageSelectionController::SetLanguage(const std::string& name) {
  if (!_model) return;
  _model->SetLanguage(name);
  // Passes on the model's language, as an unknown name has been replaced.
  TriggerChangeLanguageEvent(GetLanguage());
}

void LanguageSelectionController::TriggerChangeLanguageEvent(const std::string& name) {
  SaveGameSettingVariable::Get()->SetLanguage(name);
  // Loaded before the event, so that listeners find the new texts.
  GameTextManager::LoadLanguage(name);
  LanguageChanged()->Raise();
}

}  // namespace gearlock
