#pragma once
#include "game/battle/ai/TankAIState.h"
#include "game/core/AssetPath.h"

namespace gearlock {

/// A state, and how it is left.
struct TankAIStateData {
  Ref<TankAIState> aiState;
  bool isFlipping = false;                // its shots go to the other lane
  bool isOverrideNextStateIndex = false;  // for whatever reason it is left, but a signal with a target of its own
  int targetStateIndex = -1;
  List<TankAIStateExitSignal> exitSignals;
  ENGINE_STRUCT(TankAIStateData, aiState, isFlipping, isOverrideNextStateIndex, targetStateIndex, exitSignals)
};

/// How an enemy tank fights: its states in order. After the last comes the default state.
class TankAIVar : public DataAsset {
  ENGINE_CLASS(TankAIVar, DataAsset)

 public:
  /// For a tank that has none of its own.
  ASSET(TankAIVar, Default, "Variable/Default/AI_Default");

  TankAIStateData GetStateData(int index) const;
  Ref<TankAIState> GetState(int index) const { return GetStateData(index).aiState; }
  bool IsStateFlipping(int index) const { return GetStateData(index).isFlipping; }
  List<Ref<TankAIPattern>> GetAllPattern() const;
  void SetProjectiles(const List<Ref<ItemResourceData>>& newProjectileBank);

  /// With states, patterns and actions of its own, which a battle may change.
  Ref<TankAIVar> Copy();
  /// Of a copy: ends it with all that is its own.
  void DestroyCopy();

  /// For balancing: the worth of its shots a second, each stretch of states weighed by the health that it covers.
  float GetAIDifficulty(bool isTryMaxValue) const;

  List<TankAIStateData> OrderedAIState;
  bool TraceStack = false;  // logs every change of state

 private:
  float BonusDifficulty = 0;
  Vector2 OverrideDifficulty{-1, -1};  // least and most, in place of the estimate
};

}  // namespace gearlock
