#include "game/data/save/SaveNoticeView.h"

#include "game/presentation/text/GameTextManager.h"

namespace gearlock {

DESCRIBE(SaveNoticeView) {
  FIELDS(_text, _showTime);
  REQUIRED(_text);
}

namespace {

std::vector<std::string> Translated(const List<std::string>& ids) {
  std::vector<std::string> texts;
  for (const std::string& id : ids) texts.push_back(GameTextManager::GetText(id));
  return texts;
}

}  // namespace

void SaveNoticeView::Tell(const std::string& textID) { Show(&Self::_messages, textID); }

void SaveNoticeView::TellOfDamage(const std::string& titleID) { Show(&Self::_damagedTitles, titleID); }

void SaveNoticeView::Show(List<std::string> SaveNoticeView::*list, const std::string& id) {
  if (!*_instance) {
    const auto original = AssetStore::Load<SaveNoticeView>("UI/Save/Prefab_Save_Notice");
    if (!original) return LogError("The notice about saved data is missing: " + id);
    _instance = Copy(original);
    SceneManager::KeepAcrossLoads(_instance->GetObject());
  }
  SaveNoticeView& notice = **_instance;
  if (!(notice.*list).Contains(id)) (notice.*list).Add(id);
  notice._remaining = notice._showTime;
  notice.Invalidate();
}

void SaveNoticeView::Invalidate() {
  std::vector<std::string> lines = Translated(_messages);
  if (!_damagedTitles.IsEmpty())
    lines.push_back(
        FormatPattern(GameTextManager::GetText("save-notice-damaged"), Join(Translated(_damagedTitles), ", ")));
  _text->SetText(Join(lines, "\n"));
  _shownLanguage = *GameTextManager::currentLanguage;
  BaseView::Invalidate();
}

void SaveNoticeView::OnUpdate() {
  if (_shownLanguage != *GameTextManager::currentLanguage) Invalidate();
  _remaining -= Time::UnscaledDelta();
  if (_remaining <= 0) Destroy(Ref(&GetObject()));
}

}  // namespace gearlock
