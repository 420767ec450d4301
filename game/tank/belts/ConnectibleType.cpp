/*
 * Picks a random piece from the templates listed in an asset, and registers the fields of both
 * template types with the engine.
 */
#include "game/tank/belts/ConnectibleType.h"

#include "game/data/registry/SetQueries.h"
#include "game/tank/belts/ConnectibleObject.h"

namespace gearlock {

DESCRIBE(ConnectibleType) { FIELDS(possibleTemplate); }
DESCRIBE(ConnectibleObjectDatabase) { FIELDS(_allConnectibleAsset); }

Ref<ConnectibleObject> ConnectibleType::GetRandomTemplate() const { return members::PickOne(possibleTemplate); }

}  // namespace gearlock
