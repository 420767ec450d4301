#pragma once
#include <string>

#include "engine/asset/Asset.h"
#include "engine/data/Json.h"
#include "engine/object/Enum.h"
#include "engine/object/List.h"
#include "engine/object/Map.h"
#include "engine/object/Shared.h"

namespace engine {

class Quest;
class QuestJournal;
struct QuestMessage;

// Saved games hold the numbers of both: a new state comes last.
ENGINE_ENUM(QuestState, WaitingToStart, Active, Successful, Failed, Abandoned, Disabled);
ENGINE_ENUM(QuestNodeState, Inactive, Active, Done);

/// Runs when the quest or node that holds it enters a state.
class QuestAction : public Record {
  ENGINE_CLASS(QuestAction, Record)

 public:
  virtual std::string GetEditorName() { return "Action"; }
  virtual void Execute() {}

  Ref<Quest> quest;  // the quest that holds it
};

/// Rises by one for each message that it listens for.
class QuestCounter : public Record {
  ENGINE_CLASS(QuestCounter, Record)

 public:
  int Value() const { return value; }
  /// Stays within 0 and the maximum. A full counter may complete its node.
  void SetValue(int newValue);
  bool IsFull() const { return value >= maximum; }

  std::string name;
  int maximum = 1;
  std::string message;    // empty: only code sets the value
  std::string parameter;  // empty: any

 private:
  friend class Quest;
  int value = 0;
  Ref<Quest> _quest;
};

/// A step of a quest. Steps are done one after another, each when its counters are full.
class QuestNode : public Record {
  ENGINE_CLASS(QuestNode, Record)

 public:
  QuestNodeState State() const { return state; }
  const List<Shared<QuestAction>>& Actions(QuestNodeState ofState) const;

  std::string id;
  std::string internalName;
  std::string text;  // what the journal shows while the step is active
  List<std::string> counters;

 private:
  friend class Quest;
  QuestNodeState state = QuestNodeState::Inactive;
  Map<QuestNodeState, List<Shared<QuestAction>>> actions;
};

/// A quest. Assets are the originals; a journal holds copies of its own.
class Quest : public DataAsset {
  ENGINE_CLASS(Quest, DataAsset)

 public:
  QuestState State() const { return state; }
  /// A new state with notice runs that state's actions and tells the journal; without notice only the state changes.
  void SetState(QuestState newState, bool withNotice = true);
  const List<Shared<QuestAction>>& Actions(QuestState ofState) const;

  Ref<Quest> Clone();

  Shared<QuestCounter> FindCounter(const std::string& name) const;
  Shared<QuestNode> FindNode(const std::string& id) const;
  Shared<QuestNode> FirstActiveNode() const;

  /// Counts a message in the active step.
  void Hear(const QuestMessage& message);

  /// What has changed since the original, for the journal's saved state. Unknown and wrong members are passed over.
  Json Progress() const;
  void ApplyProgress(const Json& progress);

  std::string id, title, description;
  std::string giverId;    // who hands it out
  std::string greeterId;  // who has talked about it last
  std::string group;
  int timesAccepted = 0;
  List<Shared<QuestNode>> nodes;
  List<Shared<QuestCounter>> counters;

 private:
  friend class QuestCounter;
  friend class QuestJournal;

  void OnLoaded() override;
  void SetNodeState(QuestNode& node, QuestNodeState newState);
  void Advance();

  QuestState state = QuestState::WaitingToStart;
  Map<QuestState, List<Shared<QuestAction>>> actions;
  Ref<QuestJournal> _journal;
};

/// All quests that saved journals may name. They are registered at start-up.
class QuestDatabase : public DataAsset {
  ENGINE_CLASS(QuestDatabase, DataAsset)

 public:
  static void Register(const Ref<Quest>& quest);
  /// None for an id that was never registered.
  static Ref<Quest> Find(const std::string& id);

  List<Ref<Quest>> quests;
};

}  // namespace engine
