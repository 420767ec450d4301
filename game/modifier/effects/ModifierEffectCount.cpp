/*
 * Counts its own runs and uses the count to pick which list of effects a run gets and how often
 * that list is repeated. The counters live in the effect and last until ClearValue.
 */
#include "game/modifier/effects/ModifierEffectCount.h"

#include "engine/object/Describe.h"
#include "game/modifier/ModifierController.h"

namespace gearlock {

DESCRIBE(ModifierEffectCount) {
  FIELDS(_executeEveryFactorOf, _isHaveUsageLimit, _maximumUsageTimes, _isEffectStacking, _maximumStack,
         _appliedEffectPerCount, _isStackUsedAsStack, _isFactorUsedAsCounter);
}

void ModifierEffectCount::Decide(Data data, Controller controller, const Run& run) {
  CountProcess(run);
  UpdateModStats(data, controller);
}

// With _executeEveryFactorOf at 3, successive runs take places 0, 1, 2, 0. If only place 0 has a
// list, it runs the first, fourth and seventh time.
void ModifierEffectCount::CountProcess(const Run& run) {
  const int before = _count++;
  // Keeps the remainder below from dividing by zero. The run has been counted by then.
  if (_executeEveryFactorOf < 1 || !HasUsesLeft()) return;
  // A use is spent even when the place turns out to have no list.
  ++_usageCount;
  _stackCount = _isEffectStacking ? StackCount() : 1;
  // A maximum below 1 means no cap.
  if (_maximumStack >= 1) _stackCount = std::min(_stackCount, _maximumStack);
  const int place = before % _executeEveryFactorOf;
  if (place >= _appliedEffectPerCount.Count()) return;
  // Counted down apart from the member: an effect may trigger this node again.
  for (int left = _stackCount; left > 0; --left) run(_appliedEffectPerCount[place]._list);
}

void ModifierEffectCount::UpdateModStats(Data data, Controller controller) {
  if (_isStackUsedAsStack) controller->OnModUpdateStack(data, _stackCount);
  if (_isFactorUsedAsCounter) controller->OnModUpdateCounter(data, _count, _executeEveryFactorOf);
  controller->OnModUpdateInEffect(data, HasUsesLeft());
}

void ModifierEffectCount::GetCounterHandlerInfo(Data, Controller, int& current, int& max) {
  current = _count;
  max = _executeEveryFactorOf;
}

void ModifierEffectCount::GetAllModifier(Effects& all) {
  all.Add(this);
  for (const ModifierEffectList& place : _appliedEffectPerCount) Flatten(place._list, all);
}

void ModifierEffectCount::ClearValue(Data data, Controller controller) {
  _count = _usageCount = _stackCount = 0;
  // Reports the zeros at once, so the icon doesn't keep the old numbers until the next run.
  UpdateModStats(data, controller);
}

}  // namespace gearlock
