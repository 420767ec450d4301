#pragma once
#include "game/core/Core.h"

namespace engine {
class Label;
}  // namespace engine

namespace gearlock {

class GameplayManager;
class GrabableComponent;

namespace prototype {

/// A number of things to gather.
struct Quest {
  /// Completes it once, with the last one.
  void Increment();

  std::string title, description;
  int target = 0, current = 0;
  bool isComplete = false;
  Chain<void()> onComplete;
};

}  // namespace prototype

/// The prototype's one quest, whose end lets the story go on. The first manager counts.
class QuestManager : public Component {
  ENGINE_CLASS(QuestManager, Component)

 public:
  static void ToggleDisplay(bool isShown);
  /// True when this has completed it.
  static bool Increment(int questId);

 private:
  void OnWake() override;
  void OnStart() override;
  void ShowProgress();

  static inline GameLocal<Ref<QuestManager>> _instance;

  Ref<Label> questTitleUI, questProgressUI;

  List<prototype::Quest> questList;
};

/// Takes what is handed in for a quest.
class QuestTurnInBox : public Component {
  ENGINE_CLASS(QuestTurnInBox, Component)

 public:
  void Receive(Ref<GrabableComponent> item);

 private:
  void OnStart() override;

  int questId = 0;
  WiredEvent<> onQuestComplete;
  Ref<GameplayManager> gameplayManager;  // optional
};

}  // namespace gearlock
