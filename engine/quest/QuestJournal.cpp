#include "engine/quest/QuestJournal.h"

#include "engine/asset/Assets.h"
#include "engine/data/Json.h"
#include "engine/object/Describe.h"
#include "engine/object/Log.h"
#include "engine/quest/QuestIndicator.h"
#include "engine/quest/QuestMessage.h"

namespace engine {

DESCRIBE(QuestJournal) { FIELDS(_staticQuests); }

namespace {

Ref<Quest> FindIn(const List<Ref<Quest>>& quests, const std::string& id) {
  for (const Ref<Quest>& quest : quests)
    if (quest && quest->id == id) return quest;
  return {};
}

}  // namespace

void QuestJournal::OnWake() {
  QuestMessage::Listeners().Add({this, &QuestJournal::Hear});
  for (const Ref<Quest>& quest : _staticQuests)
    if (quest) Take(quest->Clone());
}

void QuestJournal::OnDestroyed() { Free(_quests); }

/// Its own copies go with the journal; quests that came from the store stay.
void QuestJournal::Free(const List<Ref<Quest>>& quests) {
  for (const Ref<Quest>& quest : quests)
    if (quest && quest->Path().empty()) AssetStore::Destroy(quest);
}

void QuestJournal::Hear(const QuestMessage& message) {
  const List<Ref<Quest>> quests = _quests;
  for (const Ref<Quest>& quest : quests)
    if (quest) quest->Hear(message);
}

Ref<Quest> QuestJournal::FindQuest(const std::string& id) const { return FindIn(_quests, id); }

void QuestJournal::Take(const Ref<Quest>& quest) {
  quest->_journal = this;
  _quests.Add(quest);
}

void QuestJournal::AddQuest(const Ref<Quest>& quest) {
  if (!quest || _quests.Contains(quest)) return;
  Take(quest);
  QuestAdded(quest);
  RefreshIndicators();
}

void QuestJournal::DeleteQuest(const std::string& id) {
  const Ref<Quest> quest = FindQuest(id);
  if (!quest) return;
  _quests.Remove(quest);
  if (FindIn(_staticQuests, id) && !_deletedStaticQuests.Contains(id)) _deletedStaticQuests.Add(id);
  quest->_journal = {};
  RefreshIndicators();
}

List<QuestTask> QuestJournal::Tasks() const {
  List<QuestTask> tasks;
  for (const Ref<Quest>& quest : _quests) {
    if (!quest || quest->State() != QuestState::Active) continue;
    QuestTask& task = tasks.Add({.title = quest->title});
    const Shared<QuestNode> node = quest->FirstActiveNode();
    if (!node) continue;
    task.text = node->text;
    for (const std::string& name : node->counters)
      if (const Shared<QuestCounter> counter = quest->FindCounter(name);
          counter && counter->maximum > 1 && !counter->message.empty())  // what hears nothing is filled at one go
        task.counts += fmt::format(" {}/{}", counter->Value(), counter->maximum);
  }
  return tasks;
}

void QuestJournal::RefreshIndicators() { QuestIndicator::RefreshAll(); }

void QuestJournal::OnNodeStateChanged(const Ref<Quest>& quest, const Shared<QuestNode>& node) {
  NodeChangedState(quest, node);
  RefreshIndicators();
}

std::string QuestJournal::RecordText() const {
  Json record = Json::MakeObject();
  Json& quests = record.Set("quests", Json::MakeArray());
  for (const Ref<Quest>& quest : _quests)
    if (quest) quests.Add(quest->Progress());
  Json& deleted = record.Set("deleted", Json::MakeArray());
  for (const std::string& id : _deletedStaticQuests) deleted.Add(id);
  return record.Write();
}

bool QuestJournal::ApplyText(const std::string& text) {
  if (text.empty()) return true;
  const std::optional<Json> record = Json::TryParse(text);
  const Json* quests = record ? record->Find("quests") : nullptr;
  if (!quests || !quests->IsArray()) {
    LogWarning("The quest journal's saved state can't be read");
    return false;
  }

  _deletedStaticQuests.Clear();
  if (const Json* deleted = record->Find("deleted"); deleted && deleted->IsArray())
    for (const Json& id : deleted->Items())
      if (id.IsText()) _deletedStaticQuests.Add(id.AsText());

  List<Ref<Quest>> old = std::exchange(_quests, {});
  for (const Json& entry : quests->Items()) {
    const Json* idMember = entry.Find("id");
    const std::string id = idMember && idMember->IsText() ? idMember->AsText() : "";
    Ref<Quest> original = QuestDatabase::Find(id);
    if (!original) original = FindIn(_staticQuests, id);
    if (!original) {
      LogWarning("The saved quest \"" + id + "\" is unknown");
      continue;
    }
    const Ref<Quest> quest = original->Clone();
    quest->ApplyProgress(entry);
    Take(quest);
  }
  // Quests that the scene has gained since the state was saved.
  for (const Ref<Quest>& quest : _staticQuests)
    if (quest && !FindQuest(quest->id) && !_deletedStaticQuests.Contains(quest->id)) Take(quest->Clone());
  Free(old);
  RefreshIndicators();
  return true;
}

}  // namespace engine
