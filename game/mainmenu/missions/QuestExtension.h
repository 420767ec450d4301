#pragma once
#include "engine/quest/Quest.h"
#include "engine/quest/QuestJournal.h"
#include "game/core/AssetPath.h"
#include "game/data/definitions/TreasureReward.h"

namespace gearlock {

class CutsceneDialogueAction;
class GameEventQuest;

/// What the game asks of quests and journals.
class QuestExtension {
 public:
  ASSET(GameEventQuest, GetTakeQuestTrigger, "EventTrigger/Quest/Trigger_Quest_Take");
  ASSET(GameEventQuest, GetQuestRewardTrigger, "EventTrigger/Quest/Trigger_Quest_Get_Reward");

  static bool IsMainQuest(const Quest& quest) { return quest.id.find("MQ-") != std::string::npos; }
  static bool IsSideQuest(const Quest& quest) { return quest.id.find("SQ-") != std::string::npos; }

  /// None when no main quest is active.
  static Ref<Quest> GetMainQuest(const QuestJournal& journal);
  /// Replaces earlier attempts at the same quest, and counts them as times accepted.
  static void TakeQuest(Ref<Quest> questInstance, QuestJournal& journal);

  // The first cutscene of a state; none when there is none.
  static Shared<CutsceneDialogueAction> GetCutsceneDialog(const Ref<Quest>& quest, QuestState state);
  static Shared<CutsceneDialogueAction> GetNodeDialog(const Shared<QuestNode>& node, QuestNodeState nodeState);
  /// That of the step under way, or of the quest's state when it isn't active.
  static Shared<CutsceneDialogueAction> GetCutsceneDialogByNode(const Ref<Quest>& quest);

  /// What its success pays; empty when it names nothing.
  static List<TreasureReward> GetReward(const Ref<Quest>& quest);
};

}  // namespace gearlock
