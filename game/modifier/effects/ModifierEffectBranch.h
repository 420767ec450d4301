#pragma once
#include "game/modifier/ModifierEffect.h"

namespace gearlock {

/// An effect that decides whether and how often the effects inside it run. They get what it got: the shot, the stage,
/// the tank or the monster.
class ModifierEffectBranch : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectBranch, ModifierEffect)

 public:
  void ExecuteEffect(Data data, Controller controller) override;
  void ExecuteEffectOnProjectile(Shot itemData, Data data, Controller controller) override;
  void ExecuteEffectOnStage(Ref<GameStage> stage, Data data, Controller controller) override;
  void ExecuteEffectOnModOnTank(Ref<ModifierOnTankController> modifierOnTank, Data data,
                                Controller controller) override;
  void ExecuteEffectOnMonster(Ref<EnemyBehaviour> enemyBehavior, Data data, Controller controller) override;

 protected:
  using Run = Callback<void(const Effects&)>;
  virtual void Decide(Data data, Controller controller, const Run& run) = 0;

 private:
  template <class EntryPoint, class... Subject>
  void PassOn(EntryPoint entryPoint, Data data, Controller controller, const Subject&... subject);
};

}  // namespace gearlock
