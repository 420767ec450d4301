/*
 * Keeps a single notice that gathers text ids and shows their texts one to a line. Tell copies it
 * from the template when there is none, and the update destroys it once its time runs out.
 */
#include "game/data/save/SaveNoticeView.h"

#include "game/core/AssetPath.h"
#include "game/presentation/text/GameTextManager.h"

namespace gearlock {

DESCRIBE(SaveNoticeView) {
  FIELDS(_text, _showTime);
  REQUIRED(_text);
}

void SaveNoticeView::Tell(const std::string& textID) {
  if (!*_instance) {
    ASSET(SaveNoticeView, Template, "/UI/Save/Prefab_Save_Notice");
    const Ref<SaveNoticeView> original = Template();
    if (!original) return LogError("The notice about saved data is missing: " + textID);
    _instance = Copy(original);
    SceneManager::KeepAcrossLoads(_instance->GetObject());
  }
  SaveNoticeView& notice = **_instance;
  if (!notice._messages.Contains(textID)) notice._messages.Add(textID);
  // Each call starts the full time again, even for a known id: with 12 seconds, a call after 5
  // keeps the notice up for 17 in all.
  notice._remaining = notice._showTime;
  notice.Invalidate();
}

void SaveNoticeView::Invalidate() {
  std::vector<std::string> lines;
  for (const std::string& id : _messages) lines.push_back(GameTextManager::GetText(id));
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
