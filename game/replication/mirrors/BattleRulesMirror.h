#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/battle/effects/BattleEffectVariable.h"

namespace gearlock {

/// While a battle lasts, guests go by the host's difficulty, and by the effects that the host's modifiers have.
class BattleRulesMirror : public NetworkBehaviour {
  ENGINE_CLASS(BattleRulesMirror, NetworkBehaviour)

  void OnSpawned() override { OnLateUpdate(); }
  void OnLateUpdate() override;
  void OnDespawned() override;

  Replicated<int> _difficulty;
  Replicated<List<BattleEffect>> _effects;
};

}  // namespace gearlock
