#pragma once
#include "game/core/Core.h"

namespace gearlock {

class IntVariable;
class MissionData;
class ModifierData;

/// Sets up the players' tank for a new run, and keeps its health and armour within their limits.
class TankStatusInitiator : public Component {
  ENGINE_CLASS(TankStatusInitiator, Component)

 public:
  void StartInit() { StartInit(false); }
  /// With the default tank, whichever was selected.
  void StartInit(bool isUsingDefault);
  void SetToBaseHealth();

 private:
  void OnStart() override;
  void OnMaxHealthChanged();
  void OnMaxArmorChanged();

  static void ChooseTank(bool isUsingDefault);
  static void FillProjectileBank(const Shared<MissionData>& mission, bool isTutorial);
  void AddStartingModifiers(const Shared<MissionData>& mission) const;

  Ref<IntVariable> _currentHealthVariable, _maxHealthVariable, _currentArmorVariable, _maxArmorVariable;
  List<Ref<ModifierData>> _forcedModifier;  // in every run but the tutorial
};

}  // namespace gearlock
