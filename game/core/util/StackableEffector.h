#pragma once
#include "engine/object/Describe.h"
#include "engine/object/Log.h"
#include "engine/object/Struct.h"
#include "game/core/Core.h"

namespace gearlock {

/// A change to a number such as speed or damage, which a StackableEffectorManager applies to its holder.
template <class T>
class StackableEffector : public DataAsset {
  ENGINE_TEMPLATE(StackableEffector, DataAsset) { FIELDS(IsStacking, Value); }

 public:
  bool IsStacking = false;  // each copy counts, not only the first
  T Value{};
};

struct AdditionMultiplicationPair {
  float AdditionValue = 0;
  float MultiplicationValue = 1;
  ENGINE_STRUCT(AdditionMultiplicationPair, AdditionValue, MultiplicationValue)
};

class StackableEffectorAdditionMultiplicationPair : public StackableEffector<AdditionMultiplicationPair> {
  ENGINE_CLASS(StackableEffectorAdditionMultiplicationPair, StackableEffector<AdditionMultiplicationPair>)

 public:
  /// A new asset that lives as long as the game: make one and keep it.
  static Ref<StackableEffectorAdditionMultiplicationPair> Create(float addition, float multiplication,
                                                                 bool isStackable);
};

/// The effectors on one holder. One that was added twice has to be removed twice.
template <class T>
class StackableEffectorManager {
 public:
  using Effector = Ref<StackableEffector<T>>;
  using Effectors = List<Effector>;

  /// In order of adding; one that doesn't stack is there once.
  const Effectors& AppliedEffects() const { return _applied; }

  /// Replaces the callback and calls it at once.
  void SetOnEffectorChange(Callback<void(const Effectors&)> onEffectorChange) {
    _onEffectorChange = std::move(onEffectorChange);
    OnEffectorChange();
  }
  void OnEffectorChange() const {
    if (_onEffectorChange) _onEffectorChange(Effectors(_applied));
  }

  void AddEffector(Effector addition) {
    if (!addition) return LogInfo("Adding NULL effector");
    if (addition->IsStacking || !_applied.Contains(addition)) _applied.Add(addition);
    _stacked.Add(addition);
    OnEffectorChange();
  }

  void RemoveEffector(Effector removed) {
    if (!removed) return LogInfo("Removing NULL effector");
    if (!_stacked.Remove(removed)) LogInfo("removing nothing");
    if (removed->IsStacking || !_stacked.Contains(removed)) _applied.Remove(removed);
    OnEffectorChange();
  }

  /// Every copy of one effector.
  void RemoveAllEffector(Effector removed) {
    if (!removed) return LogInfo("Removing NULL effector");
    const auto isCopy = [&](const Effector& effector) { return effector == removed; };
    _stacked.RemoveWhere(isCopy);
    _applied.RemoveWhere(isCopy);
    OnEffectorChange();
  }

  void ClearEffector() {
    _stacked.Clear();
    _applied.Clear();
    OnEffectorChange();
  }

 private:
  Effectors _applied;
  Effectors _stacked;  // every copy that was added
  Callback<void(const Effectors&)> _onEffectorChange;
};

using PairEffectorManager = StackableEffectorManager<AdditionMultiplicationPair>;

/// (base + all additions) × all multiplications.
float ApplyEffectors(float base, const PairEffectorManager::Effectors& effectors);

}  // namespace gearlock
