#pragma once
#include "game/core/Core.h"

namespace engine {
class Quest;
}  // namespace engine

namespace gearlock {

class ActionTrigger;

/// Fetches quests and walks to whatever the second word of their active step names.
class GoalAI : public Component {
  ENGINE_CLASS(GoalAI, Component)

 public:
  /// None without one.
  Ref<Quest> ActiveQuest() const;
  void DecideNextMove();
  /// One of the available triggers of that name, by chance.
  Ref<SceneObject> ChooseQuestTarget(const std::string& internalName) const;
  void GoTo(Vector3 position);

 private:
  void OnStart() override { DecideNextMove(); }
  void OnTriggerEntered(Collider& other) override;
  Routine UseActionTrigger(Ref<ActionTrigger> trigger);
};

/// Something that an agent uses by walking into it. Quests hear of that.
class ActionTrigger : public Component {
  ENGINE_CLASS(ActionTrigger, Component)

 public:
  Routine UseBy(Ref<GoalAI> user);
  virtual void DoAction(Ref<GoalAI> user);
  /// Shows or hides it, collider included.
  void SetAvailability(bool isAvailable);
  void MakeAvailable() { SetAvailability(true); }
  void MakeUnavailable() { SetAvailability(false); }

 private:
  bool playAttackAnimation = false;
  float useTime = 1;  // seconds
  bool hasDowntime = false;
  float downtime = 2;
  std::string message, parameter;
};

/// Hands an idle agent one of the quests of the giver beside it.
class QuestGiverTrigger : public ActionTrigger {
  ENGINE_CLASS(QuestGiverTrigger, ActionTrigger)

 public:
  void DoAction(Ref<GoalAI> user) override;
};

}  // namespace gearlock
