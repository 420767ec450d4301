#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

class FloatVariable;
class GameEvent;
class MerchantRelay;

/// Channels and settings of the merchants on the road.
class MerchantExtension {
 public:
  /// Weaker relics are offered only from a merchant's own stock.
  static float RandomRelicStrengthRequirement();
  /// Takes it from the coins of the run; false when there are too few.
  static bool TryPay(int price);
  /// What tells the guests; none unless this is the host of a session.
  static Ref<MerchantRelay> Guests();

  // clang-format off
  ASSET(GameEvent, GetStartEvent, "EventTrigger/UI/Merchant/Trigger_Merchant_Start");
  ASSET(GameEvent, GetCloseEvent, "EventTrigger/UI/Merchant/Trigger_Merchant_Close");
  ASSET(GameEvent, GetBuyProjectileEvent, "EventTrigger/UI/Merchant/Trigger_Merchant_Projectile_Buy");
  ASSET(GameEvent, GetRemoveCurseEvent, "EventTrigger/UI/Merchant/Trigger_Merchant_Curse_Remove");
  ASSET(GameEvent, GetDiscardEvent, "EventTrigger/UI/Merchant/Trigger_Merchant_Projectile_Discard");
  ASSET(GameEvent, GetBuyRelicEvent, "EventTrigger/UI/Merchant/Trigger_Merchant_Relic_Buy");
  ASSET(GameEvent, GetHealFinishedEvent, "EventTrigger/UI/Mechanic/Trigger_Mechanic_Heal_Finished");
  // clang-format on

 private:
  ASSET(FloatVariable, RelicPowerRequirement, "Variable/Merchant/Variable_Merchant_RelicPowerRequirement");
};

}  // namespace gearlock
