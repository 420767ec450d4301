/*
 * Runs the start-up steps of a scene in their listed order and raises the end event afterwards.
 * OnWake claims the single instance, clears the run-time assets and then starts one of two
 * routines: one executes all steps in a row, the other waits for each step to report that it is
 * done. The later restart and the clearing at the end are left to the instance that made the
 * claim.
 */
#include "game/scenes/startup/GameInitiator.h"

#include "game/core/events/GameEvent.h"
#include "game/core/observable/IDynamicScriptable.h"
#include "game/core/util/Singleton.h"
#include "game/scenes/startup/InitiatorFunction.h"

namespace gearlock {

DESCRIBE(GameInitiator) {
  FIELDS(_orderedFunction, _clearedData, _initiateEndEvent, loadAsync);
  OPERATIONS(RestartInitatorFunctions);
}

void GameInitiator::OnWake() {
  Logger::Log("Enter Game Awake");
  // An initiator that fails to claim the place stops here, before it could clear data that the
  // running one has prepared.
  if (!ClaimInstance(Instance, this)) return;
  ClearData();
  KeepAcrossLoadsIfRoot(GetObject());
  StartRoutine(loadAsync ? RunOneAfterAnother() : RunAllAtOnce());
}

void GameInitiator::ClearData() {
  Logger::Log("Clear Initiator Scriptables");
  // Assets in the list that are not IDynamicScriptable are passed over.
  for (const Ref<DataAsset>& asset : _clearedData)
    if (auto dynamic = asset.As<IDynamicScriptable>()) dynamic->Clear();
}

Routine GameInitiator::RunAllAtOnce() {
  for (const Ref<InitiatorFunction>& step : _orderedFunction)
    if (step) ComponentHooks::Guard(*this, step->Name().c_str(), [&] { step->Execute(this); });
  // The end event comes a frame after the last step, so other objects can finish waking before
  // they hear it.
  co_await NextFrame();
  Finish();
}

Routine GameInitiator::RunOneAfterAnother() {
  Logger::Log("Start executing initiators");
  for (const Ref<InitiatorFunction>& step : _orderedFunction) {
    if (!step) continue;
    Logger::Log("Start executing " + step->Name());
    // Set before the step starts, because a step may report back at once; set afterwards, it would
    // undo that report and the wait below would never end.
    _waitsForStep = true;
    co_await StartRoutine(step->ExecuteAsync(this, {this, [this] { _waitsForStep = false; }}));
    // A step's routine may end before its work does, so the report is awaited as well.
    co_await While([this] { return _waitsForStep; });
    Logger::Log("Done executing " + step->Name());
  }
  Logger::Log("Done executing initiators");
  Finish();
}

void GameInitiator::Finish() { RaiseIfSet(_initiateEndEvent); }

void GameInitiator::RestartInitatorFunctions() {
  if (Instance != this) return;
  for (const Ref<InitiatorFunction>& step : _orderedFunction) {
    // Caught for each step, so that one failure does not keep the later steps from restarting.
    try {
      if (step) step->OnRestartGame();
    } catch (const std::exception& error) {
      LogError(fmt::format("The start-up step {} failed: {}", step->Name(), error.what()));
    }
  }
}

void GameInitiator::OnDestroyed() {
  // A surplus initiator is destroyed while the real one still works, and must not clear its data
  // or its claim.
  if (Instance != this) return;
  ClearData();
  Instance = nullptr;
}

}  // namespace gearlock
