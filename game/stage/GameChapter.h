#pragma once
#include "game/core/Core.h"

namespace engine {
class Sprite;
}

namespace gearlock {

class CutsceneData;

struct ChapterEvent {
  std::string stageName;  // empty for any
  int eventActivatorId = 0;
  List<std::string> cutscenes;  // played as one; without any, the action runs
  WiredEvent<> action;
  bool playOnce = true;
  ENGINE_STRUCT(ChapterEvent, stageName, eventActivatorId, cutscenes, action, playOnce)
};

struct MultiStateOjectData {
  Vector3 position;
  bool isActivated = false;
};

/// Something on a stage that a chapter remembers while the players are elsewhere.
class IMultiStateObject {
 public:
  virtual ~IMultiStateObject() = default;
  virtual void LoatState(const MultiStateOjectData& state) = 0;
  virtual void SetObjectId(int id) = 0;
};

/// A piece of story that plays on the battle's stages: its opening, the events that triggers fire by number, and how
/// the players have left each stage.
class GameChapter : public DataAsset {
  ENGINE_CLASS(GameChapter, DataAsset)

 public:
  /// Makes it the current chapter. A starting chapter forgets its last run and plays its opening.
  Routine Initialize(bool isStartingChapter);
  /// The same for wiring.
  void Begin(bool isStartingChapter);
  void MinimumInitialization();
  void ResetChapterEventFlags() { chapterEventFlags.Clear(); }

  /// Without such an event, or for one that has been played, nothing happens and nothing completes.
  void InvokeChapterEvent(int evtId, Callback<void()> onComplete);
  void InvokeChapterEvent(int evtId) { InvokeChapterEvent(evtId, {}); }
  void InvokeVantorEvent(const WiredEvent<>& event, Callback<void()> onComplete = {});
  /// Plays it, and holds the running event open meanwhile.
  void CutsceneEvent(Ref<CutsceneData> data);

  void DeactivateEnemiesAggro();
  void ActivateEnemiesAggro();

  void SaveObjectState(int objectId, Vector3 position, bool isActivated);
  /// An object's id is its place in the list.
  void InitializeStatedStageObjects(const List<Ref<IMultiStateObject>>& objects);
  void DeactivateAllMultiStateObjects();

  void CheckContent(ContentFaults& faults) const override;

  std::string chapterIndexName, chapterName, loadingDescription;
  Ref<Sprite> thumbnailImage;
  bool isStageRandomed = false;
  List<Ref<SceneObject>> playableCharacters;
  bool isRunningOpeningSequence = false;

 private:
  /// Plays the cutscenes as one, or else runs the action, and completes when all that they started is over.
  Routine InvokeEvents(List<std::string> cutscenes, WiredEvent<> action, Callback<void()> onComplete);

  List<std::string> startingCutscenes;
  WiredEvent<> onChapterStart;    // the opening when there are no starting cutscenes
  std::string startingStageName;  // empty keeps the stage
  List<ChapterEvent> events;

  int actionCounter = 0;
  Map<std::string, Map<int, MultiStateOjectData>> multiStateObjectPool;  // by the stage's name
  List<int> chapterEventFlags;
};

}  // namespace gearlock
