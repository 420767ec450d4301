/*
 * Drives an agent around a loop of quests. DecideNextMove picks a place, either the quest giver or
 * a trigger named by the active quest, and GoTo sends the agent there. Entering a trigger's
 * collider halts it, UseBy runs the trigger's DoAction, and then the next move is decided. A plain
 * trigger's DoAction sends a quest message, while a QuestGiverTrigger puts a new quest into the
 * agent's journal.
 */
#include "game/story/prototype/GoalAI.h"

#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Collider.h"
#include "engine/quest/Quest.h"
#include "engine/quest/QuestGiver.h"
#include "engine/quest/QuestJournal.h"
#include "engine/quest/QuestMessage.h"
#include "game/core/util/RandomItem.h"

namespace gearlock {

DESCRIBE(GoalAI) { REQUIRES(NavMeshAgent, QuestJournal); }

Ref<Quest> GoalAI::ActiveQuest() const {
  for (const Ref<Quest>& quest : Find<QuestJournal>()->Quests())
    if (quest->State() == QuestState::Active) return quest;
  return {};
}

void GoalAI::DecideNextMove() {
  const Ref<Quest> quest = ActiveQuest();
  if (!quest) {
    LogInfo(Name() + " moving to quest giver.");
    if (const Ref<QuestGiver> giver = SceneManager::FindFirst<QuestGiver>()) GoTo(giver->Position());
    return;
  }
  const Shared<QuestNode> node = quest->FirstActiveNode();
  if (!node) return LogError(Name() + "'s quest " + quest->title + " doesn't have an active node.");
  const Ref<SceneObject> target = ChooseQuestTarget(node->internalName);
  if (!target) return;
  LogInfo(Name() + " moving to " + target->Name());
  GoTo(target->Position());
}

// The second word is matched against the trigger's whole name: "Collect Wood" looks for triggers
// called exactly "Wood". A disabled collider rules a trigger out, which is how one in its downtime
// is passed over.
Ref<SceneObject> GoalAI::ChooseQuestTarget(const std::string& internalName) const {
  const std::vector<std::string> words = Split(internalName, " ");
  const std::string targetName = words.size() > 1 ? words[1] : "";
  List<Ref<SceneObject>> candidates;
  for (const Ref<ActionTrigger>& trigger : SceneManager::FindAll<ActionTrigger>()) {
    const Ref<Collider> collider = trigger->Find<Collider>();
    if (trigger->Name() == targetName && collider && collider->IsEnabled()) candidates.Add(&trigger->GetObject());
  }
  if (!candidates.IsEmpty()) return RandomItem(candidates);
  LogWarning(Name() + " can't complete quest. The scene doesn't have " + targetName);
  return {};
}

void GoalAI::GoTo(Vector3 position) {
  Find<NavMeshAgent>()->SetDestination(position);
  Find<NavMeshAgent>()->SetIsStopped(false);
}

void GoalAI::OnTriggerEntered(Collider& other) {
  if (const Ref<ActionTrigger> trigger = other.Find<ActionTrigger>()) StartRoutine(UseActionTrigger(trigger));
}

// The agent stands still during the use. Deciding waits for UseBy to end, so a quest just given
// already counts, and a trigger that went into downtime is no longer a candidate.
Routine GoalAI::UseActionTrigger(Ref<ActionTrigger> trigger) {
  Find<NavMeshAgent>()->SetIsStopped(true);
  co_await trigger->StartRoutine(trigger->UseBy(this));
  DecideNextMove();
}

DESCRIBE(ActionTrigger) {
  FIELDS(playAttackAnimation, useTime, hasDowntime, downtime, message, parameter);
  OPERATIONS(SetAvailability, MakeAvailable, MakeUnavailable);
}

Routine ActionTrigger::UseBy(Ref<GoalAI> user) {
  if (const Ref<Animator> animator = user->FindBelow<Animator>(); animator && playAttackAnimation)
    animator->SetTrigger("Attack");
  co_await Seconds(useTime);
  // The agent may be gone after the wait. Then there is neither an action nor a downtime.
  if (!user) co_return;
  DoAction(user);
  if (!hasDowntime) co_return;
  MakeUnavailable();
  // Downtime starts after the action: with a useTime of 1 and a downtime of 2, the trigger
  // vanishes after 1 second and is back after 3.
  CallLater(downtime, {this, &Self::MakeAvailable});
}

void ActionTrigger::DoAction(Ref<GoalAI> user) {
  QuestMessage::Send({.sender = &user->GetObject(), .message = message, .parameter = parameter});
}

void ActionTrigger::SetAvailability(bool isAvailable) {
  for (const Ref<Renderer>& renderer : GetObject().FindAllBelow<Renderer>()) renderer->SetEnabled(isAvailable);
  if (const Ref<Collider> collider = Find<Collider>()) collider->SetEnabled(isAvailable);
}

DESCRIBE(QuestGiverTrigger) { REQUIRES(QuestGiver); }

// Replaces the quest message of the base class. An agent that is already on a quest gets nothing.
void QuestGiverTrigger::DoAction(Ref<GoalAI> user) {
  const Ref<QuestGiver> giver = Find<QuestGiver>();
  if (user->ActiveQuest() || giver->Quests().IsEmpty()) return;
  const Ref<Quest> quest = RandomItem(giver->Quests());
  LogInfo("Giving quest " + quest->title + " to " + user->Name());
  giver->GiveQuestToQuester(quest, user->Name(), user->Find<QuestJournal>());
}

}  // namespace gearlock
