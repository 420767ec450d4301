#pragma once
#include <string>

#include "engine/quest/QuestJournal.h"

namespace engine {

/// A sign over somebody whom an active quest asks for: the tank to destroy, the character to talk to.
class QuestIndicator : public Component {
  ENGINE_CLASS(QuestIndicator, Component)

 public:
  /// `entityId` is what quest counters name as their parameter.
  void SetUp(const std::string& entityId, const Ref<QuestJournal>& journal);
  /// Shows the sign or hides it, by the journal's present state.
  void Refresh();
  void Hide();

  static void RefreshAll();

 protected:
  void OnWake() override;

 private:
  bool IsAskedFor() const;

  Ref<SceneObject> _sign;
  std::string _entityId;
  Ref<QuestJournal> _journal;
};

/// Shows the steps to do as lines of text.
class QuestJournalDisplay : public Component {
  ENGINE_CLASS(QuestJournalDisplay, Component)

 public:
  void Show(const Ref<QuestJournal>& journal);
  /// For a journal that is kept elsewhere.
  void ShowTasks(const List<QuestTask>& tasks);
  void Hide();
  std::string Text() const;

  Callback<std::string(std::string)> Translate;  // for quests that hold the ids of their texts

 protected:
  void OnUpdate() override;

 private:
  Ref<SceneObject> _panel;
  std::string _titleColor;                 // as a text's <color=…> names it; empty for none
  WiredEvent<std::string> _onTextChanged;  // content wires a label here
  Ref<QuestJournal> _journal;
  List<QuestTask> _tasks;  // of a journal elsewhere
  std::string _text;
};

}  // namespace engine
