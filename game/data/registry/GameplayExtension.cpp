/*
 * Hands out the event channels of each player, keyed by name in the PlayerEvents map. The named
 * getters build a key from the player id and a topic, and FindOrMakeChannel returns the stored
 * channel or makes one. Raisers and listeners thus meet on the same object without an asset on
 * disk.
 */
#include "game/data/registry/GameplayExtension.h"

#include "game/core/events/TypedEvents.h"
#include "game/data/registry/ExpectClass.h"

namespace gearlock {

namespace {

template <class Channel>
Ref<Channel> PlayerChannel(int playerId, std::string_view topic) {
  // Player 2 with the topic "Idle" gives the key "Player2Idle_Trigger".
  Ref<Channel> channel = GameplayExtension::GetPlayerEvent<Channel>(fmt::format("Player{}{}_Trigger", playerId, topic));
  channel->PrintStack(false);
  return channel;
}

}  // namespace

Ref<GameEventBool> GameplayExtension::GetPlayerSeenItemTrigger(int playerId) {
  return PlayerChannel<GameEventBool>(playerId, "SeeItem");
}

Ref<GameEventBool> GameplayExtension::GetPlayerHoldItemTrigger(int playerId) {
  return PlayerChannel<GameEventBool>(playerId, "HoldItem");
}

Ref<GameEventBool> GameplayExtension::GetPlayerThrowAimTrigger(int playerId) {
  return PlayerChannel<GameEventBool>(playerId, "ThrowAim");
}

Ref<GameEventString> GameplayExtension::GetPlayerSeenDebuffTrigger(int playerId) {
  return PlayerChannel<GameEventString>(playerId, "SeeDebuff");
}

Ref<GameEventBool> GameplayExtension::GetPlayerIdleTrigger(int playerId) {
  return PlayerChannel<GameEventBool>(playerId, "Idle");
}

Ref<Asset> GameplayExtension::FindOrMakeChannel(const std::string& key, const Class& kind) {
  // A reference into the map, so assigning to it below stores the new channel for later calls.
  Ref<Asset>& channel = PlayerEvents->GetOrAdd(key);
  if (!channel) {
    channel = AssetStore::Current().CreateKind(kind).As<Asset>();
    channel->SetName(key);
  }
  // Checks channels found in the map too, before GetPlayerEvent casts them to its own type.
  ExpectClass(*channel, kind);
  return channel;
}

}  // namespace gearlock
