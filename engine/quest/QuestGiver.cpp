#include "engine/quest/QuestGiver.h"

#include "engine/object/Describe.h"
#include "engine/object/Log.h"
#include "engine/quest/QuestMessage.h"
#include "engine/scene/Scenes.h"

namespace engine {

DESCRIBE(QuestGiver) { FIELDS(_id, _quests); }

bool QuestGiver::FindQuester(Ref<SceneObject> quester) {
  const Ref<QuestJournal> inScene = SceneManager::FindFirst<QuestJournal>(true);
  if (!quester) {
    const List<Ref<SceneObject>> players = SceneManager::FindAllByTag("Player");
    if (!players.IsEmpty())
      quester = players[0];
    else if (inScene)
      quester = &inScene->GetObject();
  }
  _quester = quester;
  _questerJournal = quester ? quester->Find<QuestJournal>() : Ref<QuestJournal>();
  if (!_questerJournal) _questerJournal = inScene;
  _questerId = _questerName = quester ? quester->Name() : "";
  if (_quester && _questerJournal) return true;
  LogWarning(DisplayName() + (_quester ? ": no quest journal to talk about" : ": nobody to talk to"));
  return false;
}

void QuestGiver::StartDialogue(Ref<SceneObject> quester) {
  if (!FindQuester(quester)) return;
  RecordQuestsByState();
  SendQuestMessage(QuestMessage::kGreet);
  SendQuestMessage(QuestMessage::kGreeted);
}

void QuestGiver::GiveQuestToQuester(const Ref<Quest>& quest, const std::string& questerId,
                                    const Ref<QuestJournal>& journal) {
  if (!quest || !journal) return;
  const Ref<Quest> taken = quest->Clone();
  const Ref<Quest> old = journal->FindQuest(quest->id);
  taken->timesAccepted = (old ? old->timesAccepted : 0) + 1;
  taken->giverId = _id;
  taken->greeterId = questerId;
  journal->DeleteQuest(quest->id);
  journal->DeletedStaticQuests().Remove(quest->id);
  journal->AddQuest(taken);
  taken->SetState(QuestState::Active);
}

void QuestGiver::RecordQuestsByState() {
  RecordRelevantPlayerQuests();
  _offerableQuests.Clear();
  for (const Ref<Quest>& quest : _quests) {
    if (!quest) continue;
    const Ref<Quest> held = _questerJournal ? _questerJournal->FindQuest(quest->id) : Ref<Quest>();
    if (!held || (held->State() != QuestState::Active && held->State() != QuestState::Successful))
      _offerableQuests.Add(quest);
  }
}

void QuestGiver::RecordRelevantPlayerQuests() {
  _activeQuests.Clear();
  _completedQuests.Clear();
  if (!_questerJournal) return;
  for (const Ref<Quest>& quest : _questerJournal->Quests()) {
    if (!quest || quest->giverId != _id) continue;
    if (quest->State() == QuestState::Active) _activeQuests.Add(quest);
    if (quest->State() == QuestState::Successful || quest->State() == QuestState::Failed) _completedQuests.Add(quest);
  }
}

void QuestGiver::SendQuestMessage(const char* message, const std::string& questId, bool fromQuester) {
  QuestMessage sent{_quester, this, message, _id, {}};
  if (!fromQuester) std::swap(sent.sender, sent.target);
  if (!questId.empty()) sent.values.push_back(questId);
  QuestMessage::Send(sent);
}

}  // namespace engine
