#pragma once
#include "engine/quest/QuestJournal.h"
#include "game/mainmenu/missions/QuestExtension.h"

namespace gearlock {

/// Puts the quest of the chosen mission into the players' journal.
/// Unfinished: it doesn't draft or offer missions yet.
class QuestPicker : public Component {
  ENGINE_CLASS(QuestPicker, Component)

 public:
  /// The main quest that was under way fails.
  void TakeQuest(Ref<Quest> takenQuest);

 private:
  void OnStart() override;

  Ref<QuestJournal> _playerJournal;
};

}  // namespace gearlock
