#pragma once
#include "game/core/Core.h"

namespace gearlock {

class RectVariable;
class TankProjectileMidAirView;

/// A question that a transition asks about a flying projectile.
class TankProjectileDecision : public DataAsset {
  ENGINE_CLASS(TankProjectileDecision, DataAsset)

 public:
  virtual bool Decide(const TankProjectileMidAirView& projectile) const = 0;
};

class PositionXLessThan : public TankProjectileDecision {
  ENGINE_CLASS(PositionXLessThan, TankProjectileDecision)

 public:
  bool Decide(const TankProjectileMidAirView& projectile) const override;

 private:
  float comparator = 0;  // in the strip's units, whichever side has fired
};

class TPDElapsedTime : public TankProjectileDecision {
  ENGINE_CLASS(TPDElapsedTime, TankProjectileDecision)

 public:
  bool Decide(const TankProjectileMidAirView& projectile) const override;

 private:
  float comparator = 0;  // seconds in the state
};

/// Further than a share of the way from its own tank to the other.
class TPDPositionPercentage : public TankProjectileDecision {
  ENGINE_CLASS(TPDPositionPercentage, TankProjectileDecision)

 public:
  bool Decide(const TankProjectileMidAirView& projectile) const override;

 private:
  Ref<RectVariable> tankProjectileArea;  // the battle's unless set
  float comparator = 0;
};

class TPDPositionPercentageLessThan : public TankProjectileDecision {
  ENGINE_CLASS(TPDPositionPercentageLessThan, TankProjectileDecision)

 public:
  bool Decide(const TankProjectileMidAirView& projectile) const override;

 private:
  Ref<RectVariable> tankProjectileArea;  // the battle's unless set
  float comparator = 0;
};

}  // namespace gearlock
