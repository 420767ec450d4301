#pragma once
#include "engine/quest/QuestJournal.h"
#include "game/core/Core.h"

namespace gearlock {

/// Names the cutscene that goes with a state of a quest. Whoever talks about the quest plays it.
class CutsceneDialogueAction : public QuestAction {
  ENGINE_CLASS(CutsceneDialogueAction, QuestAction)

 public:
  std::string GetEditorName() override { return "Play Cutscene " + _baseCutsceneID; }

 private:
  std::string _baseCutsceneID;
};

class QuestExtension {
 public:
  /// None when no main quest is active.
  static Ref<Quest> GetMainQuest(const QuestJournal& journal);
  /// Replaces earlier attempts at the same quest, and counts them as times accepted.
  static void TakeQuest(Ref<Quest> questInstance, QuestJournal& journal);
  /// The first one of that state; none without a quest.
  static Shared<CutsceneDialogueAction> GetCutsceneDialog(const Ref<Quest>& quest, QuestState state);
};

}  // namespace gearlock
