#pragma once
#include <string>

#include "engine/object/Struct.h"
#include "engine/quest/Quest.h"
#include "engine/scene/Component.h"

namespace engine {

struct QuestMessage;

/// What an active quest asks for now, in the quest's own words or the ids of its texts.
struct QuestTask {
  std::string title, text, counts;
  ENGINE_STRUCT(QuestTask, title, text, counts)
  bool operator==(const QuestTask&) const = default;
};

/// The quests that a player has taken. It hears messages from its first activation to its end.
class QuestJournal : public Component {
  ENGINE_CLASS(QuestJournal, Component)

 public:
  const List<Ref<Quest>>& Quests() const { return _quests; }
  /// None when it holds no quest of that id.
  Ref<Quest> FindQuest(const std::string& id) const;
  void AddQuest(const Ref<Quest>& quest);
  /// A quest that the journal held from the start stays deleted when its state is loaded.
  void DeleteQuest(const std::string& id);
  List<std::string>& DeletedStaticQuests() { return _deletedStaticQuests; }
  void RefreshIndicators();
  List<QuestTask> Tasks() const;

  /// The state of all quests as text, and back. An empty text is ignored, and so are quests that are unknown by now.
  /// Answers false, and changes nothing, for a text that no journal wrote.
  std::string RecordText() const;
  bool ApplyText(const std::string& text);

  Chain<void(Ref<Quest>)> QuestAdded;
  Chain<void(Ref<Quest>, Shared<QuestNode>)> NodeChangedState;

 protected:
  void OnWake() override;
  void OnDestroyed() override;

 private:
  friend class Quest;

  void Hear(const QuestMessage& message);
  void OnNodeStateChanged(const Ref<Quest>& quest, const Shared<QuestNode>& node);
  void Take(const Ref<Quest>& quest);
  static void Free(const List<Ref<Quest>>& quests);

  List<Ref<Quest>> _staticQuests;  // originals that the scene puts into it
  List<Ref<Quest>> _quests;
  List<std::string> _deletedStaticQuests;
};

}  // namespace engine
