/*
 * Gives fixed asset paths to the events of three result-screen scenes, with one group of getters
 * for each. The class holds no state and enforces no order, so the sequence is up to those who
 * raise the events. Some getters are named differently from their assets, so follow an event by
 * its path as well as by its name.
 */
#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

/// The stages of the result screen's tank-part, map-piece and money scenes.
class ResultScreenExtension {
 public:
  // clang-format off
  ASSET(GameEvent, GetTankPartSceneStartEvent, "EventTrigger/UI/Result Screen/Tank Part/Trigger_TankPartGain_Start");
  ASSET(GameEvent, GetTankPartStartEvent, "EventTrigger/UI/Result Screen/Tank Part/Trigger_TankPartGain_GetPart_Start");
  ASSET(GameEvent, GetTankPartInEvent, "EventTrigger/UI/Result Screen/Tank Part/Trigger_TankPartGain_GetPart_In");
  ASSET(GameEvent, GetTankPartSceneEndEvent, "EventTrigger/UI/Result Screen/Tank Part/Trigger_TankPartGain_End");
  // The events for a tank share the folder of the tank-part events.
  ASSET(GameEvent, GetTankStartEvent, "EventTrigger/UI/Result Screen/Tank Part/Trigger_GetTank_Start");
  ASSET(GameEvent, GetTankShowEvent, "EventTrigger/UI/Result Screen/Tank Part/Trigger_GetTank_Show");

  ASSET(GameEvent, GetMapPieceSceneStartEvent, "EventTrigger/UI/Result Screen/Map/Trigger_MapPiece_Scene_Start");
  ASSET(GameEvent, GetMapPieceStartEvent, "EventTrigger/UI/Result Screen/Map/Trigger_MapPiece_Start");
  // This "In" getter loads an asset that ends in "End"; the end of the scene is a different event,
  // further down.
  ASSET(GameEvent, GetMapPieceInEvent, "EventTrigger/UI/Result Screen/Map/Trigger_MapPiece_End");
  ASSET(GameEvent, GetMapCompleteStartEvent, "EventTrigger/UI/Result Screen/Map/Trigger_MapComplete_Start");
  ASSET(GameEvent, GetMapCompleteInEvent, "EventTrigger/UI/Result Screen/Map/Trigger_MapComplete_End");
  ASSET(GameEvent, GetMapPieceSceneEndEvent, "EventTrigger/UI/Result Screen/Map/Trigger_MapPiece_Scene_End");

  // Differs from the next path only by the word "Scene". Both are of the same type, so a mix-up
  // would still compile.
  ASSET(GameEvent, GetMoneySceneStartEvent, "EventTrigger/UI/Result Screen/Money/Trigger_Result_GetMoneyScene_Start");
  ASSET(GameEvent, GetMoneyStartEvent, "EventTrigger/UI/Result Screen/Money/Trigger_Result_GetMoney_Start");
  ASSET(GameEvent, GetMoneyLoseEvent, "EventTrigger/UI/Result Screen/Money/Trigger_Result_GetMoney_Lose");
  ASSET(GameEvent, GetMoneyEndEvent, "EventTrigger/UI/Result Screen/Money/Trigger_Result_GetMoney_End");
  ASSET(GameEvent, GetMoneySceneEndEvent, "EventTrigger/UI/Result Screen/Money/Trigger_Result_GetMoneyScene_End");
  // clang-format on
};

}  // namespace gearlock
