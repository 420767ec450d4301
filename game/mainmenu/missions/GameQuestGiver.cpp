#include "game/mainmenu/missions/GameQuestGiver.h"

#include "engine/object/Describe.h"
#include "engine/quest/QuestMessage.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/util/Completion.h"
#include "game/mainmenu/missions/QuestActions.h"
#include "game/mainmenu/missions/QuestExtension.h"

namespace gearlock {

DESCRIBE(GameQuestGiver) { OPERATIONS(SetUp); }

static void PlayThen(const Shared<CutsceneDialogueAction>& dialogue, Callback<void()> next) {
  if (dialogue)
    dialogue->ExecuteCutscene(next);
  else
    next();
}

void GameQuestGiver::SetUp(const std::string& npcID) {
  _id = npcID;
  _quests = AllQuests()->quests;
  _quests.RemoveWhere(
      [&](const Ref<Quest>& quest) { return quest->giverId != npcID || !QuestExtension::IsSideQuest(*quest); });
}

void GameQuestGiver::StartDialogueWithPlayer(Callback<void()> onFinished) {
  _onFinished = onFinished;
  StartDialogue(nullptr);
}

void GameQuestGiver::StartDialogue(Ref<SceneObject> quester) {
  if (!GetObject().IsActiveInHierarchy() || !FindQuester(quester)) return _onFinished();
  RecordQuestsByState();
  SendQuestMessage(QuestMessage::kGreet);
  StartRoutine(Talk());
}

/// Over copies of the lists: every accepted offer records them anew.
Routine GameQuestGiver::Talk() {
  for (const Ref<Quest>& quest : List(_activeQuests)) {
    const Completion shown;
    ShowActiveQuest(quest, shown.Report());
    co_await NextFrame();
    co_await shown;
  }
  for (const Ref<Quest>& quest : List(_offerableQuests)) {
    const Completion shown;
    ShowOfferQuest(quest, shown.Report());
    co_await NextFrame();
    co_await shown;
  }
  OnTalkFinished();
}

void GameQuestGiver::ShowActiveQuest(Ref<Quest> quest, Callback<void()> continuation) {
  if (!quest) return continuation();
  BeginTopic(*quest);
  PlayThen(QuestExtension::GetCutsceneDialogByNode(quest),
           {this, [this, id = quest->id, continuation] { EndTopic(id, continuation); }});
}

void GameQuestGiver::ShowOfferQuest(Ref<Quest> quest, Callback<void()> continuation) {
  if (!quest || !_questerJournal) return continuation();
  BeginTopic(*quest);
  _questerJournal->DeleteQuest(quest->id);
  const auto accept = [this, quest, continuation] {
    OnAcceptQuest(quest);
    EndTopic(quest->id, continuation);
  };
  PlayThen(QuestExtension::GetCutsceneDialog(quest, QuestState::WaitingToStart), {this, accept});
}

void GameQuestGiver::BeginTopic(Quest& quest) {
  quest.greeterId = _questerId;
  SendQuestMessage(QuestMessage::kDiscussQuest, quest.id);
}

void GameQuestGiver::EndTopic(const std::string& questID, Callback<void()> continuation) {
  SendQuestMessage(QuestMessage::kDiscussedQuest, questID);
  const Ref<Quest> quest = _questerJournal->FindQuest(questID);
  if (quest && quest->State() == QuestState::Successful)
    OnQuestSuccess(quest, continuation);
  else
    continuation();
}

void GameQuestGiver::OnAcceptQuest(Ref<Quest> quest) {
  GiveQuestToQuester(quest, _questerId, _questerJournal);
  RecordQuestsByState();
}

void GameQuestGiver::OnQuestSuccess(Ref<Quest> quest, Callback<void()> continuation) {
  QuestSuccessTrigger()->Raise({quest, continuation});
}

void GameQuestGiver::OnTalkFinished() {
  SendQuestMessage(QuestMessage::kGreeted);
  _onFinished();
}

}  // namespace gearlock
