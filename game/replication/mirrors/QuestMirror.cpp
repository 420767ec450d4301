/*
 * Publishes the tasks of the host's quest journal whenever they differ from the shared list, which
 * stays as it is while there is no journal.
 */
#include "game/replication/mirrors/QuestMirror.h"

#include "engine/net/Describe.h"
#include "game/data/registry/QuestJournalVariable.h"

namespace gearlock {

DESCRIBE(QuestMirror) { REPLICATED(_hostTasks); }

void QuestMirror::OnLateUpdate() {
  const Ref<QuestJournal> journal = QuestJournalVariable::Get()->Value();
  if (!HasStateAuthority() || !journal) return;
  if (List<QuestTask> tasks = journal->Tasks(); tasks != *_hostTasks) _hostTasks = tasks;
}

}  // namespace gearlock
