#include "game/mainmenu/missions/QuestPicker.h"

#include "game/data/registry/QuestJournalVariable.h"

namespace gearlock {

DESCRIBE(QuestPicker) {
  FIELDS(_playerJournal);
  OPERATIONS(TakeQuest);
}

void QuestPicker::OnStart() { QuestJournalVariable::Get()->SetValue(_playerJournal); }

void QuestPicker::TakeQuest(Ref<Quest> takenQuest) {
  if (const Ref<Quest> main = QuestExtension::GetMainQuest(*_playerJournal)) main->SetState(QuestState::Failed, false);
  const Ref<Quest> instance = takenQuest->Clone();
  instance->SetState(QuestState::Active);
  instance->timesAccepted = 1;
  QuestExtension::TakeQuest(instance, *_playerJournal);
}

Ref<Quest> QuestExtension::GetMainQuest(const QuestJournal& journal) {
  for (const Ref<Quest>& quest : journal.Quests())
    if (quest->State() == QuestState::Active && quest->id.find("MQ-") != std::string::npos) return quest;
  return {};
}

void QuestExtension::TakeQuest(Ref<Quest> questInstance, QuestJournal& journal) {
  const std::string id = questInstance->id;
  if (const Ref<Quest> earlier = journal.FindQuest(id); earlier && earlier->State() != QuestState::Active) {
    ++questInstance->timesAccepted;
    journal.DeleteQuest(id);
  }
  journal.DeletedStaticQuests().Remove(id);
  journal.AddQuest(questInstance);
  questInstance->SetState(QuestState::Active);
  journal.RefreshIndicators();
}

}  // namespace gearlock
