/*
 * Forwards every kind of run to the effects nested in a branch. The overrides differ only in the
 * entry point and the subject they give to PassOn. The subclass's Decide then calls back with the
 * lists it wants run, be it never, once or repeatedly.
 */
#include "game/modifier/effects/ModifierEffectBranch.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(ModifierEffectBranch) {}

// The subject goes ahead of data and controller, as the entry points expect; for the plain
// ExecuteEffect the pack is empty. The callback holds references to these parameters, so Decide
// must call it before returning and not keep it.
template <class EntryPoint, class... Subject>
void ModifierEffectBranch::PassOn(EntryPoint entryPoint, Data data, Controller controller, const Subject&... subject) {
  Decide(data, controller, [&](const Effects& effects) { RunAll(effects, entryPoint, subject..., data, controller); });
}

void ModifierEffectBranch::ExecuteEffect(Data data, Controller controller) {
  PassOn(&ModifierEffect::ExecuteEffect, data, controller);
}

void ModifierEffectBranch::ExecuteEffectOnProjectile(Shot itemData, Data data, Controller controller) {
  PassOn(&ModifierEffect::ExecuteEffectOnProjectile, data, controller, itemData);
}

void ModifierEffectBranch::ExecuteEffectOnStage(Ref<GameStage> stage, Data data, Controller controller) {
  PassOn(&ModifierEffect::ExecuteEffectOnStage, data, controller, stage);
}

void ModifierEffectBranch::ExecuteEffectOnModOnTank(Ref<ModifierOnTankController> modifierOnTank, Data data,
                                                    Controller controller) {
  PassOn(&ModifierEffect::ExecuteEffectOnModOnTank, data, controller, modifierOnTank);
}

void ModifierEffectBranch::ExecuteEffectOnMonster(Ref<EnemyBehaviour> enemyBehavior, Data data, Controller controller) {
  PassOn(&ModifierEffect::ExecuteEffectOnMonster, data, controller, enemyBehavior);
}

}  // namespace gearlock
