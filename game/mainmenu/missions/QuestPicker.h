#pragma once
#include "engine/quest/QuestJournal.h"
#include "game/core/Core.h"

namespace gearlock {

/// Puts the quest of the chosen mission into the players' journal.
class QuestPicker : public Component {
  ENGINE_CLASS(QuestPicker, Component)

 public:
  /// The main quest that was under way fails.
  void TakeQuest(Ref<Quest> takenQuest);

 private:
  void OnStart() override;

  Ref<QuestJournal> _playerJournal;
};

class QuestExtension {
 public:
  /// None when no main quest is active.
  static Ref<Quest> GetMainQuest(const QuestJournal& journal);
  /// Replaces earlier attempts at the same quest, and counts them as times accepted.
  static void TakeQuest(Ref<Quest> questInstance, QuestJournal& journal);
};

}  // namespace gearlock
