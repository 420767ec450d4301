#include "game/modifier/ModifierRelay.h"

#include "engine/net/Describe.h"
#include "engine/object/Describe.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/registry/FactionExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"

namespace gearlock {

DESCRIBE(ModifierRelay) {
  REMOTE(RPC_SendModifier, Host, Clients);
  REMOTE(RPC_RemoveModifier, Host, Clients);
  REMOTE(RPC_SetLevelModifier, Host, Clients);
}

void ModifierRelay::Add(const std::string& id) {
  VariableGetter::GetAddModifierTrigger()->Raise(id);
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost<ModifierRelay>()) relay->RPC_SendModifier(id);
}

void ModifierRelay::RPC_SendModifier(std::string itemID) {
  REMOTE_CALL(RPC_SendModifier, itemID);
  Add(itemID);
}

void ModifierRelay::Remove(const std::string& id) {
  VariableGetter::GetRemoveModifierTrigger()->Raise(id);
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost<ModifierRelay>()) relay->RPC_RemoveModifier(id);
}

void ModifierRelay::RPC_RemoveModifier(std::string itemID) {
  REMOTE_CALL(RPC_RemoveModifier, itemID);
  Remove(itemID);
}

void ModifierRelay::SetLevelModifier(const std::string& id, bool holds) {
  (holds ? FactionExtension::GetAddModifierTrigger() : FactionExtension::GetRemoveModifierTrigger())->Raise(id);
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost<ModifierRelay>()) relay->RPC_SetLevelModifier(id, holds);
}

void ModifierRelay::RPC_SetLevelModifier(std::string id, bool holds) {
  REMOTE_CALL(RPC_SetLevelModifier, id, holds);
  SetLevelModifier(id, holds);
}

}  // namespace gearlock
