/*
 * Answers which tutorial is playing and which are still due, from shared variables and the save
 * game. The enable switch overrides both: with it off, nothing counts as playing or left.
 */
#include "game/data/registry/TutorialExtension.h"

#include "game/core/observable/Variables.h"
#include "game/data/definitions/TutorialData.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/SaveGameStringsVariable.h"

namespace gearlock {

std::string TutorialExtension::GetOpeningTutorialFinishedCutscene() { return OpeningCutscene()->Value(); }

Ref<TutorialData> TutorialExtension::GetTutorial(const std::string& tutorialName) {
  return LoadData<TutorialData>("Variable/Tutorial/" + tutorialName);
}

std::string TutorialExtension::GetPlayingTutorial() {
  return IsEnableTutorialVariable()->Value() ? GetPlayingTutorialVariable()->Value() : "";
}

bool TutorialExtension::IsInFirstTutorial() {
  // "Tutorial_Opening_1" contains the common part and matches. The empty name given while
  // tutorials are off doesn't.
  return GetPlayingTutorial().find(GetFirstTutorialName()) != std::string::npos;
}

bool TutorialExtension::IsLeft(const std::string& tutorialName) {
  return IsEnableTutorialVariable()->Value() && !SaveGameExtension::GetCompletedTutorial()->IsUnlocked(tutorialName);
}

}  // namespace gearlock
