#pragma once
#include <string>

#include "engine/quest/QuestJournal.h"

namespace engine {

/// A character that hands out quests. The talk itself is the game's, in a derived class.
class QuestGiver : public Component {
  ENGINE_CLASS(QuestGiver, Component)

 public:
  const std::string& Id() const { return _id; }
  const List<Ref<Quest>>& Quests() const { return _quests; }
  const List<Ref<Quest>>& ActiveQuests() const { return _activeQuests; }
  const List<Ref<Quest>>& OfferableQuests() const { return _offerableQuests; }
  const List<Ref<Quest>>& CompletedQuests() const { return _completedQuests; }

  /// Starts a talk; without a quester with the player's object.
  virtual void StartDialogue(Ref<SceneObject> quester);
  /// Puts an active copy of the quest into the journal, in place of an older one.
  void GiveQuestToQuester(const Ref<Quest>& quest, const std::string& questerId, const Ref<QuestJournal>& journal);

 protected:
  /// Remembers the quester, or the player's object without one, and its journal. False when either is missing.
  bool FindQuester(Ref<SceneObject> quester);
  /// Fills the lists of active, completed and offerable quests.
  void RecordQuestsByState();
  /// The rule for the active and completed ones.
  virtual void RecordRelevantPlayerQuests();
  /// A message between quester and giver, with the giver's id as its parameter.
  void SendQuestMessage(const char* message, const std::string& questId = {}, bool fromQuester = true);

  std::string _id;  // quests name it as their giver
  List<Ref<Quest>> _quests;

  Ref<SceneObject> _quester;
  std::string _questerId, _questerName;
  Ref<QuestJournal> _questerJournal;
  List<Ref<Quest>> _activeQuests, _offerableQuests, _completedQuests;
};

}  // namespace engine
