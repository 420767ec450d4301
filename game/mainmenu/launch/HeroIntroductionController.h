#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

class GameEvent;
class HeroIntroductionView;
class TankSelectionController;

/// From the chosen mission to the road: tank selection, lobby, briefing and launch. Guests take part from the lobby on.
class HeroIntroductionController : public Component {
  ENGINE_CLASS(HeroIntroductionController, Component)

 public:
  /// Whether the crew is to gather in a room, and not at this device.
  void SetHosting(bool isHosting) { _isHosting = isHosting; }
  void Open();
  /// For the tutorial, which needs no tank selection.
  void InstantPlayerSelect();
  void Close();

  void OpenPlayerSelect();
  void DonePlayerSelect();
  void CancelPlayerSelect();
  void HeroTalkedFinished();
  void PlayStartMissionAnimation();

 private:
  ASSET(GameEvent, SinglePlayerTrigger, "EventTrigger/Main Menu/Trigger_MainMenu_SinglePlayer");
  ASSET(GameEvent, RestartTutorialCancel, "EventTrigger/Main Menu/Trigger_MainMenu_RestartTutorialCancel");
  static constexpr const char* MULTIPLAYER_CURTAIN_SCENE = "WorldMap_Multiplayer_Curtain";

  static void LeaveMenu();

  Ref<HeroIntroductionView> _view;
  Ref<TankSelectionController> _tankSelectionController;
  WiredEvent<> _onRoomWanted;  // in place of the lobby, which opens when the room exists
  WiredEvent<> _onGuestLeft;

  bool _tutorialFlow = false, _isHosting = false;
};

}  // namespace gearlock
