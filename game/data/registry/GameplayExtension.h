#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

class GameEventBool;
class GameEventString;

/// Buffs, interruptions and per-player channels of a battle.
class GameplayExtension {
 public:
  // Made on first use, one for each player id.
  static Ref<GameEventBool> GetPlayerSeenItemTrigger(int playerId);
  static Ref<GameEventBool> GetPlayerHoldItemTrigger(int playerId);
  static Ref<GameEventBool> GetPlayerThrowAimTrigger(int playerId);
  static Ref<GameEventString> GetPlayerSeenDebuffTrigger(int playerId);
  static Ref<GameEventBool> GetPlayerIdleTrigger(int playerId);

  /// The channel of that name, made in memory on first use. Asking for it by another class later is an error.
  template <class T>
  static Ref<T> GetPlayerEvent(const std::string& key) {
    return FindOrMakeChannel(key, T::StaticClass()).template As<T>();
  }

  // clang-format off
  ASSET(StringsVariable, GetEnemyBuff, "Variable/Tank Battle/Gameplay_Current_Buff_Enemy");
  ASSET(StringsVariable, GetAllyBuff, "Variable/Tank Battle/Gameplay_Current_Buff_Ally");
  ASSET(GameEventFloat, GetInteruptionStartEvent, "EventTrigger/Gameplay/Interuption/Trigger_Interuption_Start");
  ASSET(GameEventInt, GetInteruptionBreakConveyorEvent, "EventTrigger/Gameplay/Interuption/Trigger_Interuption_BreakConveyor");
  ASSET(GameEventInt, GetInteruptionBreakPortalEvent, "EventTrigger/Gameplay/Interuption/Trigger_Interuption_BreakPortal");
  ASSET(GameEvent, GetInteruptionHologramShuffleEvent, "EventTrigger/Gameplay/Interuption/Trigger_Interuption_ShuffleHologram");
  ASSET(GameEventFloat, GetInteruptionExtraMonsterEvent, "EventTrigger/Gameplay/Interuption/Trigger_Interuption_ExtraMonsterBuffer");
  // clang-format on

 private:
  static Ref<Asset> FindOrMakeChannel(const std::string& key, const Class& kind);

  static inline GameLocal<Map<std::string, Ref<Asset>>> PlayerEvents;
};

}  // namespace gearlock
