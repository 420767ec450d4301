/*
 * Polls the binders once per update and drops those whose Refresh returns false.
 */
#include "game/presentation/widgets/ObserverManager.h"

#include "engine/object/Describe.h"
#include "game/core/util/Singleton.h"

namespace gearlock {

DESCRIBE(ObserverManager) {}

void ObserverManager::OnWake() { ClaimInstance(instance, this); }

void ObserverManager::OnUpdate() {
  // By index: a callback may bind another value.
  for (int i = 0; i < observerBinders.Count(); ++i)
    if (!observerBinders[i]->Refresh()) observerBinders[i] = nullptr;
  // Finished binders were just set to null above, so that no index shifted during the loop.
  observerBinders.RemoveWhere([](const Shared<IObserverBinder>& binder) { return !binder; });
}

}  // namespace gearlock
