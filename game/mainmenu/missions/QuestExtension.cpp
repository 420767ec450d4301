#include "game/mainmenu/missions/QuestExtension.h"

namespace gearlock {

DESCRIBE(CutsceneDialogueAction) { FIELDS(_baseCutsceneID); }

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

Shared<CutsceneDialogueAction> QuestExtension::GetCutsceneDialog(const Ref<Quest>& quest, QuestState state) {
  if (!quest) return nullptr;
  for (const Shared<QuestAction>& action : quest->Actions(state))
    if (const auto dialogue = action.As<CutsceneDialogueAction>()) return dialogue;
  return nullptr;
}

}  // namespace gearlock
