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

}  // namespace gearlock
