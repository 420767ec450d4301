/*
 * Registers the quests, looks for the scene's journal and only then loads the stored text into it.
 * Changes are found by comparing the journal's text with the one from the last load or save.
 */
#include "game/data/save/SaveDataGlobalQuest.h"

namespace gearlock {

DESCRIBE(SaveDataGlobalQuest) {}

void SaveDataGlobalQuest::Initialize(bool async, Callback<void()> onComplete) {
  StartRoutine(RegisterQuestsAndLoad(async, onComplete));
}

Routine SaveDataGlobalQuest::RegisterQuestsAndLoad(bool async, Callback<void()> onComplete) {
  constexpr std::string_view path = "Quest/Gearlock Quest Database";
  // The result is not used; waiting here only brings the asset in before the plain load below
  // fetches it.
  if (async) co_await AssetStore::LoadAsync<QuestDatabase>(path);
  if (const Ref<QuestDatabase> database = AssetStore::Load<QuestDatabase>(path))
    for (const Ref<Quest>& quest : database->quests) QuestDatabase::Register(quest);
  _questJournal = SceneManager::FindFirst<QuestJournal>();
  DocumentModule::Initialize(async, onComplete);
}

void SaveDataGlobalQuest::Apply(std::optional<std::string> stored) {
  if (!_questJournal) return;
  if (stored && !stored->empty() && !_questJournal->ApplyText(*stored)) ReportDamage(FileName());
  // Taken from the journal, not from the stored text, so a refused or differently written text
  // does not count as a change.
  _storedRecord = Collect();
}

void SaveDataGlobalQuest::Listen() {
  if (!_questJournal) return;
  Watch(_questJournal->QuestAdded);
  Watch(_questJournal->NodeChangedState);
}

bool SaveDataGlobalQuest::HasUnsavedChanges() const { return _questJournal && Collect() != _storedRecord; }

void SaveDataGlobalQuest::ProcessSave() {
  // The base returns at once without this mark. A save under way still blocks the call, but the
  // mark then remains.
  MarkDirty();
  DocumentModule::ProcessSave();
}

void SaveDataGlobalQuest::Save(Callback<void()> afterSave) {
  if (!_questJournal) return afterSave();
  _storedRecord = Collect();
  DocumentModule::Save(afterSave);
}

}  // namespace gearlock
