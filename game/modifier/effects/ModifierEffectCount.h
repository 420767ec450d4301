#pragma once
#include "game/modifier/effects/ModifierEffectBranch.h"

namespace gearlock {

struct ModifierEffectList {
  ModifierEffect::Effects _list;
  ENGINE_STRUCT(ModifierEffectList, _list)
};

/// Counts its triggers round and round, and runs the list of the place that it has come to; the first trigger that of
/// the first place.
class ModifierEffectCount : public ModifierEffectBranch,
                            public IModifierEffectCounterHandler,
                            public IModifierEffectStackHandler,
                            public IModifierEffectBoolConditionHandler {
  ENGINE_CLASS(ModifierEffectCount, ModifierEffectBranch)

 public:
  void UpdateModStats(Data data, Controller controller) override;
  void GetAllModifier(Effects& all) override;
  void ClearValue(Data data, Controller controller) override;

  /// Rounds completed.
  int StackCount() const { return _executeEveryFactorOf == 0 ? 0 : _count / _executeEveryFactorOf; }
  bool IsUsedAsCounterHandler() const override { return _isFactorUsedAsCounter; }
  void GetCounterHandlerInfo(Data, Controller, int& current, int& max) override;
  bool IsUsedAsStackHandler() const override { return _isStackUsedAsStack; }
  void GetStackHandlerInfo(Data, Controller, int& current) override { current = _stackCount; }
  bool IsUsedAsBoolConditionHandler() const override { return _isFactorUsedAsCounter; }
  void GetBoolConditionHandlerInfo(Data, Controller, bool& isActive) override { isActive = HasUsesLeft(); }

 private:
  void Decide(Data data, Controller controller, const Run& run) override;
  void CountProcess(const Run& run);
  bool HasUsesLeft() const { return !_isHaveUsageLimit || _usageCount < _maximumUsageTimes; }

  int _executeEveryFactorOf = 1;  // places in a round
  bool _isHaveUsageLimit = false;
  int _maximumUsageTimes = 0;      // a place without a list uses one up too
  bool _isEffectStacking = false;  // a list runs once for each round completed
  int _maximumStack = 0;           // 0 for any number
  List<ModifierEffectList> _appliedEffectPerCount;
  bool _isStackUsedAsStack = false, _isFactorUsedAsCounter = true;  // on the icon

  int _count = 0, _usageCount = 0, _stackCount = 0;
};

}  // namespace gearlock
