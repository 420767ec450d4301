#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

class TutorialData;

/// The tutorials, and which one is playing.
class TutorialExtension {
 public:
  /// What the names of all steps of the opening tutorial contain.
  static std::string GetFirstTutorialName() { return "Tutorial_Opening_"; }
  static std::string GetFirstTutorialCompleteName() { return "Tutorial_Opening_Complete"; }
  static std::string GetFirstTutorialCompleteCutsceneName() { return "Tutorial_Opening_CutsceneComplete"; }
  static std::string GetOpeningTutorialFinishedCutscene();

  static Ref<TutorialData> GetTutorial(const std::string& tutorialName);
  /// Empty while tutorials are switched off.
  static std::string GetPlayingTutorial();
  /// A battle of the opening is practice and no part of a run: it pays nothing, counts for nothing and can't be lost.
  static bool IsInFirstTutorial();
  /// Whether lessons are given, and this one hasn't been.
  static bool IsLeft(const std::string& tutorialName);

  // clang-format off
  ASSET(GameEvent, GetFirstTutorialEndTrigger, "EventTrigger/Tutorial/Trigger_Opening_Tutorial_End");
  ASSET(GameEvent, GetMoveSuccessTrigger, "EventTrigger/Tutorial/Trigger_Tutorial_Running_Success");
  ASSET(GameEvent, GetRotateSuccessTrigger, "EventTrigger/Tutorial/Trigger_Tutorial_Rotate_Success");
  ASSET(GameEvent, GetTutorialOpeningStartEvent, "EventTrigger/Opening/Trigger_Begin_Opening_Tutorial");
  ASSET(StringVariable, GetPlayingTutorialVariable, "Variable/Gamestate/Variable_State_PlayingTutorial");
  ASSET(BoolVariable, IsEnableTutorialVariable, "Variable/Gamestate/Variable_State_EnableTutorial");
  // clang-format on

 private:
  // clang-format off
  ASSET(StringVariable, OpeningCutscene, "Variable/Tutorial/Tutorial_Opening_Cutscene");
  // clang-format on
};

}  // namespace gearlock
