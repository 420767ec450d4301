#pragma once
#include "game/core/Core.h"

namespace gearlock {

class TankAIPatternController;

ENGINE_ENUM(TankAIActionThreatType, none, projectile, monster, interuption, debuff);

struct TankAIActionThreatData {
  TankAIActionThreatType threatType = TankAIActionThreatType::none;
  float threatLevel = 0;
};

/// One thing that a tank's AI does, at once. Every battle has copies of its own.
class TankAIAction : public DataAsset {
  ENGINE_CLASS(TankAIAction, DataAsset)

 public:
  virtual void StartAction(TankAIPatternController& controller) {}
  virtual Ref<TankAIAction> Copy() { return AssetStore::Copy(Ref(this)); }
  virtual TankAIActionThreatData GetActionThreatLevel() const { return {}; }
};

}  // namespace gearlock
