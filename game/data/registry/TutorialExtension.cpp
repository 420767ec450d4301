#include "game/data/registry/TutorialExtension.h"

#include "game/core/observable/Variables.h"
#include "game/data/definitions/TutorialData.h"

namespace gearlock {

std::string TutorialExtension::GetOpeningTutorialFinishedCutscene() { return OpeningCutscene()->Value(); }

Ref<TutorialData> TutorialExtension::GetTutorial(const std::string& tutorialName) {
  return LoadData<TutorialData>("Variable/Tutorial/" + tutorialName);
}

std::string TutorialExtension::GetPlayingTutorial() {
  return IsEnableTutorialVariable()->Value() ? GetPlayingTutorialVariable()->Value() : "";
}

bool TutorialExtension::IsInFirstTutorial() {
  return GetPlayingTutorial().find(GetFirstTutorialName()) != std::string::npos;
}

}  // namespace gearlock
