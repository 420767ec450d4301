/*
 * Carries a tutorial's authored settings into the shared game state. Each Apply method writes one
 * of them, the stage, enemy, modifiers, next tutorial or next scene, and none calls another, so
 * the caller decides which take effect and when. CheckContent tests the ids and texts beforehand.
 */
#include "game/data/definitions/TutorialData.h"

#include "engine/object/Describe.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/TransitionExtension.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/stage/StageDataVariable.h"

namespace gearlock {

DESCRIBE(TutorialData) {
  FIELDS(_autoPlay, _forcedStageId, _setEnemy, _forcedEnemyId, _forcedMOD, _nextTutorial, _nextScene, _transitionType,
         _helperPrefab, _datas);
  description.Names("tank", "_forcedEnemyId", _forcedEnemyId);
  description.Names("modifier", "_forcedMOD", _forcedMOD);
  description.Names("stage with template and data", "_forcedStageId", _forcedStageId);
}

void TutorialData::CheckContent(ContentFaults& faults) const {
  // An empty name means no helper and is no fault.
  if (!_helperPrefab.empty() && !HelperPrefab()) faults.Add("there is no template Tutorial/" + _helperPrefab);
  for (const TutorialSection& section : _datas) {
    for (const TutorialPage& page : section._sectionTutorials) faults.ExpectText(page.Text);
    for (const List<std::string>& channels : {section.ForcePlayOnEvent, section.ForceEndOnEvent})
      for (const std::string& name : channels) faults.ExpectName("channel", name);
  }
}

Ref<SceneObject> TutorialData::HelperPrefab() const {
  return AssetStore::Load<SceneObject>("Tutorial/" + _helperPrefab);
}

void TutorialData::ApplyStage() const {
  // Without a forced stage, both the current stage and its arena lock stay as they are.
  if (_forcedStageId.empty()) return;
  StageDataVariable::Get()->ChangeGameStage(_forcedStageId);
  StageDataVariable::Get()->LockArena = true;
}

void TutorialData::ApplyEnemy() const {
  // This overload sets the tank without an AI, so one has to be chosen separately.
  if (_setEnemy) TankData::GetEnemyTank()->SetTank(_forcedEnemyId);
}

void TutorialData::ApplyMOD() const {
  // Raises the trigger once per entry, so an id listed twice is raised twice.
  for (const std::string& id : _forcedMOD) VariableGetter::GetAddModifierTrigger()->Raise(id);
}

void TutorialData::ApplyNextTutorial() const {
  // Written even when no tutorial follows, which replaces the one now playing.
  TutorialExtension::GetPlayingTutorialVariable()->SetValue(_nextTutorial);
}

void TutorialData::ApplyNextScene() const {
  // Without a next scene, target and type keep their earlier values.
  if (!IsHasNextScene()) return;
  TransitionExtension::GetSceneLoadTargetVariable()->SetValue(_nextScene);
  TransitionExtension::GetSceneLoadTypeVariable()->SetValue(static_cast<int>(_transitionType));
}

}  // namespace gearlock
