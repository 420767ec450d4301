/*
 * Gives merchants their relic threshold, takes payments from the run's coins, and hands out the
 * relay on the host alone.
 */
#include "game/mainmenu/merchant/MerchantExtension.h"

#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/mainmenu/merchant/MerchantRelay.h"
#include "game/session/Role.h"

namespace gearlock {

float MerchantExtension::RandomRelicStrengthRequirement() {
  // Without the variable the threshold is 0.
  return RelicPowerRequirement() ? RelicPowerRequirement()->Value() : 0;
}

bool MerchantExtension::TryPay(int price) {
  MoneyRegulator money;
  // A price equal to the purse is accepted and leaves 0.
  if (money.Current() < price) return false;
  money.AddMoney(-price);
  return true;
}

Ref<MerchantRelay> MerchantExtension::Guests() { return Role::IsHost() ? MerchantRelay::Instance.Get() : nullptr; }

}  // namespace gearlock
