#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "engine/net/Replicated.h"
#include "engine/quest/QuestJournal.h"
#include "game/core/Core.h"

namespace gearlock {

/// Tells guests what the host's quests ask for, which are those of the run.
class QuestMirror : public NetworkBehaviour {
  ENGINE_CLASS(QuestMirror, NetworkBehaviour)

 public:
  List<QuestTask> Tasks() const { return IsSpawned() ? *_hostTasks : List<QuestTask>(); }

 private:
  void OnLateUpdate() override;

  Replicated<List<QuestTask>> _hostTasks;
};

}  // namespace gearlock
