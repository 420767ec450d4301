#pragma once
#include "engine/quest/QuestJournal.h"
#include "game/core/Core.h"

namespace gearlock {

/// The players' journal: turns what happens on a run into the progress of quests and of the saved game.
class GameQuestJournal : public QuestJournal {
  ENGINE_CLASS(GameQuestJournal, QuestJournal)

 public:
  /// None when no main quest is active.
  Ref<Quest> GetMainQuest() const;

  void TankEnemyDestroyed();
  void OnMissionFinished(bool success);
  // The story is the host's: these do nothing for a guest.
  void CompleteMission();
  void UpdateGameFlags();

 private:
  void OnWake() override;
};

}  // namespace gearlock
