#pragma once
#include "game/battle/ai/TankAIState.h"

namespace gearlock {

class ItemResourceData;

/// A state, and how it is left.
struct TankAIStateData {
  Ref<TankAIState> aiState;
  bool isFlipping = false;  // its shots go to the other lane
  bool isOverrideNextStateIndex = false;
  int targetStateIndex = -1;
  List<TankAIStateExitSignal> exitSignals;
  ENGINE_STRUCT(TankAIStateData, aiState, isFlipping, isOverrideNextStateIndex, targetStateIndex, exitSignals)
};

/// How an enemy tank fights: its states in order.
/// Unfinished: it keeps its projectiles itself, since patterns have no shots yet.
class TankAIVar : public DataAsset {
  ENGINE_CLASS(TankAIVar, DataAsset)

 public:
  /// What it fires.
  const List<Ref<ItemResourceData>>& Projectiles() const { return _projectiles; }
  void SetProjectiles(const List<Ref<ItemResourceData>>& newProjectileBank) { _projectiles = newProjectileBank; }
  /// With states and patterns of its own, which a battle may change.
  Ref<TankAIVar> Copy();

  List<TankAIStateData> OrderedAIState;

 private:
  List<Ref<ItemResourceData>> _projectiles;
};

}  // namespace gearlock
