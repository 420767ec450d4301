/*
 * Picks a random part that the save does not yet record for a beaten tank, and records it there.
 */
#include "game/data/definitions/TankPartCollector.h"

#include "game/core/util/RandomItem.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"

namespace gearlock {

bool TankPartCollector::IsOwnTank(Ref<TankVariable> collectedTank) const {
  return SaveGameTankDiscoveryVariable::Get()->GetTankDiscoveryData(collectedTank->GetID())->IsTankObtained();
}

std::string TankPartCollector::CollectPart(Ref<TankVariable> collectedTank) const {
  // An owned tank yields nothing, even if its record lacks some parts.
  if (IsOwnTank(collectedTank)) return "";
  SaveGameTankDiscoveryVariable& saved = *SaveGameTankDiscoveryVariable::Get();
  const Shared<TankDiscoveryData> record = saved.GetTankDiscoveryData(collectedTank->GetID());
  // GetParts returns a copy, so the removal below leaves the tank's own list whole.
  List<TankPart> missing = collectedTank->GetParts();
  missing.RemoveWhere([&](const TankPart& part) { return record->gainedPart.Contains(part.PartID()); });
  if (missing.IsEmpty()) return "";
  const std::string partId = RandomItem(missing).PartID();
  // The id is returned only when NoteGainPart reports success.
  return saved.NoteGainPart(collectedTank->GetID(), partId) ? partId : "";
}

}  // namespace gearlock
