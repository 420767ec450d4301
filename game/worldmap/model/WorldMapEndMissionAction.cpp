#include "game/worldmap/model/WorldMapEndMissionAction.h"

#include "game/core/events/GameEvent.h"
#include "game/core/util/GlobalFunction.h"
#include "game/story/cutscene/CutscenePlayer.h"

namespace gearlock {

DESCRIBE(WorldMapEndMissionAction) {
  FIELDS(_actionType, _beforeAnimationCutscene, _eventRaised, _isUsingDelay, _timeDuration);
}

void WorldMapEndMissionAction::Execute(Vector2Int, Callback<void()> onComplete) {
  const bool raises = _actionType == WorldmapEndMissionActionType::raiseSignal && _eventRaised;
  if (raises) _eventRaised->Raise();
  if (_actionType == WorldmapEndMissionActionType::waitTime || (raises && _isUsingDelay))
    GlobalFunction::StartCoroutineWaitASecond(onComplete, _timeDuration);
  else
    onComplete();
}

void WorldMapEndMissionAction::PreloadAllAssets() {
  if (_actionType == WorldmapEndMissionActionType::playCutscene && !_beforeAnimationCutscene.empty())
    CutscenePlayer::PreloadCutsceneData(_beforeAnimationCutscene);
}

}  // namespace gearlock
