#pragma once
#include "engine/quest/QuestJournal.h"
#include "game/core/AssetPath.h"

namespace gearlock {

/// Where the main menu leaves the players' journal for rules and world-map events.
class QuestJournalVariable : public DataAsset {
  ENGINE_CLASS(QuestJournalVariable, DataAsset)

 public:
  ASSET(QuestJournalVariable, Get, "Variable/Gamestate/Variable_State_PlayerJournal");

  const Ref<QuestJournal>& Value() const { return _value; }
  void SetValue(const Ref<QuestJournal>& journal) { _value = journal; }

 private:
  Ref<QuestJournal> _value;
};

}  // namespace gearlock
