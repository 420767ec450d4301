#pragma once
#include "engine/math/Curve.h"
#include "game/core/AssetPath.h"

namespace gearlock {

class FloatVariable;
class GameEventConveyor;

/// The tuning of all belts. Speeds are cells a second.
class BeltSystemManagerSetting : public DataAsset {
  ENGINE_CLASS(BeltSystemManagerSetting, DataAsset)

 public:
  ASSET(BeltSystemManagerSetting, Instance, "Variable/ConveyorBelt/ConveyorBeltSystemSetting");

  float beltHeight = 1;
  float convBeltDefaultSpeed = 1;
  float convBeltLowPowerSpeed = 0.1f;       // of broken belts, and of the surface of empty ones
  Ref<FloatVariable> currentConvBeltSpeed;  // with battle effects
  bool isSpawnConveyorFromTileInfo = true;
  Ref<GameEventConveyor> convEventItemPass;
  Ref<SceneObject> convAllConnectedEffect;

  // Wear.
  bool convBeltIsOccasionalBreak = false;
  bool convBreakOnlyWhenPassingItem = false;  // else by the clock
  bool convBeltIsRechargable = false;
  float convBeltDefaultBreakDelay = 30;  // seconds
  Curve breakDelayMultiplierPerPlayer;
  int convBeltDurabilityAfterWarning = 3;  // items
  float convMaxPower = 0;
  float convPowerDischargeSpeed = 0;  // for each item
  float convPowerChargeSpeed = 0;     // a second

  // Thrown belts.
  int conveyorDamageOnDrop = 99;
  float conveyorCritHeightTrigger = 4;
  float conveyorCritDamageMultiplier = 3;
  float convBeltMaxReflectedDistance = 3;
};

}  // namespace gearlock
