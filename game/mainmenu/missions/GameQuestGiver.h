#pragma once
#include "engine/quest/Quest.h"
#include "engine/quest/QuestGiver.h"
#include "game/core/AssetPath.h"

namespace gearlock {

class GameEventQuest;

/// A character on the road who talks about their quests under way, then hands over the new ones; all in cutscenes.
class GameQuestGiver : public QuestGiver {
  ENGINE_CLASS(GameQuestGiver, QuestGiver)

 public:
  ASSET(QuestDatabase, AllQuests, "/Quest/Gearlock Quest Database");

  /// Becomes that character, with the side quests that name them as their giver.
  void SetUp(const std::string& npcID);

  /// Calls back once, also when there is nobody or nothing to talk about.
  void StartDialogueWithPlayer(Callback<void()> onFinished);
  void StartDialogue(Ref<SceneObject> quester) override;

  void ShowActiveQuest(Ref<Quest> quest, Callback<void()> continuation);
  void ShowOfferQuest(Ref<Quest> quest, Callback<void()> continuation);
  void OnAcceptQuest(Ref<Quest> quest);
  /// Whoever shows the reward calls the continuation.
  void OnQuestSuccess(Ref<Quest> quest, Callback<void()> continuation);
  void OnTalkFinished();

 private:
  ASSET(GameEventQuest, QuestSuccessTrigger, "/Quest/Trigger_Quest_Success");

  Routine Talk();
  void BeginTopic(Quest& quest);
  void EndTopic(const std::string& questID, Callback<void()> continuation);

  Callback<void()> _onFinished;
};

}  // namespace gearlock
