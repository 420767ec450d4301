/*
 * Answers questions about quests by scanning their lists in order, and puts a taken quest into a
 * journal. The cutscene and reward lookups share FirstOf, so the first matching action in a list
 * wins and later ones are ignored. A missing quest, node or action gives null, or an empty list
 * for rewards.
 */
#include "game/mainmenu/missions/QuestExtension.h"

#include "game/mainmenu/missions/QuestActions.h"

namespace gearlock {

template <class Action>
static Shared<Action> FirstOf(const List<Shared<QuestAction>>& actions) {
  for (const Shared<QuestAction>& action : actions)
    if (const Shared<Action> found = action.As<Action>()) return found;
  return nullptr;
}

Ref<Quest> QuestExtension::GetMainQuest(const QuestJournal& journal) {
  for (const Ref<Quest>& quest : journal.Quests())
    if (quest->State() == QuestState::Active && IsMainQuest(*quest)) return quest;
  return {};
}

void QuestExtension::TakeQuest(Ref<Quest> questInstance, QuestJournal& journal) {
  const std::string id = questInstance->id;
  // An ended attempt with the same ID is deleted before the new one is added, so that a lookup by
  // ID can't return the old one. QuestPicker fails the active main quest beforehand, which lets a
  // main quest taken again pass this test.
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
  return quest ? FirstOf<CutsceneDialogueAction>(quest->Actions(state)) : nullptr;
}

Shared<CutsceneDialogueAction> QuestExtension::GetNodeDialog(const Shared<QuestNode>& node, QuestNodeState nodeState) {
  return node ? FirstOf<CutsceneDialogueAction>(node->Actions(nodeState)) : nullptr;
}

Shared<CutsceneDialogueAction> QuestExtension::GetCutsceneDialogByNode(const Ref<Quest>& quest) {
  if (!quest) return nullptr;
  if (quest->State() != QuestState::Active) return GetCutsceneDialog(quest, quest->State());
  return GetNodeDialog(quest->FirstActiveNode(), QuestNodeState::Active);
}

List<TreasureReward> QuestExtension::GetReward(const Ref<Quest>& quest) {
  const Shared<RewardAction> action = quest ? FirstOf<RewardAction>(quest->Actions(QuestState::Successful)) : nullptr;
  return action ? action->Rewards() : List<TreasureReward>();
}

}  // namespace gearlock
