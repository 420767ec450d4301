/*
 * Runs a chapter's opening and events as routines on the global object, and remembers the state of
 * stage objects by stage name and id. The opening, numbered events and directly passed events all
 * end in InvokeEvents, which starts either a joined cutscene or an action and then waits until
 * actionCounter is back at zero. CutsceneEvent raises that counter and the end of its cutscene
 * lowers it. The counter belongs to the chapter, so events that overlap wait for each other's
 * cutscenes.
 */
#include "game/stage/GameChapter.h"

#include "engine/object/ContentFaults.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Activity.h"
#include "game/battle/camera/CameraManager.h"
#include "game/core/util/GlobalFunction.h"
#include "game/data/definitions/GameAssetSetting.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/gameplay/GameplayManager.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageManager.h"
#include "game/stage/rooms/PortalManager.h"
#include "game/story/cutscene/CutsceneData.h"
#include "game/story/cutscene/CutscenePlayer.h"

namespace gearlock {

DESCRIBE(GameChapter) {
  FIELDS(chapterIndexName, chapterName, isStageRandomed, thumbnailImage, loadingDescription, playableCharacters,
         startingCutscenes, onChapterStart, startingStageName, events);
  OPERATIONS(Begin, MinimumInitialization, ResetChapterEventFlags, CutsceneEvent, DeactivateEnemiesAggro,
             ActivateEnemiesAggro, DeactivateAllMultiStateObjects);
  OVERLOAD(InvokeChapterEvent, void(int));
}

namespace {

/// Where it outlives the object that set it off.
void Start(Routine routine) { GlobalFunction::GetGlobalGameobject()->StartRoutine(std::move(routine)); }

}  // namespace

void GameChapter::CheckContent(ContentFaults& faults) const {
  List<std::string> names = startingCutscenes;
  for (const ChapterEvent& event : events) names.AddRange(event.cutscenes);
  for (const std::string& name : names)
    if (!CutscenePlayer::GetCutsceneData(name)) faults.Add("there is no cutscene \"" + name + "\"");
}

void GameChapter::Begin(bool isStartingChapter) { Start(Initialize(isStartingChapter)); }

Routine GameChapter::Initialize(bool isStartingChapter) {
  // Forgetting the flags lets events marked playOnce run again. A chapter that isn't starting
  // keeps both its flags and its saved objects.
  if (isStartingChapter) {
    chapterEventFlags.Clear();
    multiStateObjectPool.Clear();
  }
  if (!GameplayManager::Instance()) co_return;
  actionCounter = 0;
  GameplayManager::Instance()->currentChapter = this;
  if (const auto stage =
          AssetStore::Load<GameStage>(GameAssetSetting::GameStageResourcePath() + "/" + startingStageName)) {
    GameStageManager::ChangeStageTo(stage, false);
    // The crew is placed before the opening starts, because this waits for PlaceCrew to finish.
    if (const Ref<PortalManager> portals = PortalManager::Current()) co_await portals->PlaceCrew(0);
  }
  if (!isStartingChapter) co_return;
  // Set before the routine starts, since GameCharacterManager reads it to tell whether a played
  // hero is met during the opening.
  isRunningOpeningSequence = true;
  Start(InvokeEvents(startingCutscenes, onChapterStart, {}));
}

void GameChapter::MinimumInitialization() {
  if (GameplayManager::Instance()) actionCounter = 0;
}

void GameChapter::InvokeChapterEvent(int evtId, Callback<void()> onComplete) {
  const Ref<GameStage> stage = GameStageManager::currentActiveStage();
  // The first match wins, so an entry for any stage hides a later one for a particular stage with
  // the same number. Without an active stage nothing matches, not even an entry for any stage.
  const int index = events.FindIndex([&](const ChapterEvent& event) {
    return event.eventActivatorId == evtId && stage && (event.stageName.empty() || event.stageName == stage->Name());
  });
  if (index < 0) return;
  const ChapterEvent& event = events[index];
  // Flags hold the number alone, so entries on different stages that share a number and are marked
  // playOnce count as one.
  if (event.playOnce && chapterEventFlags.Contains(evtId)) return;
  // The routine can outlast this call, so playOnce is copied rather than read through the
  // reference into the list. The number is recorded when the event completes, not when it starts.
  Start(InvokeEvents(event.cutscenes, event.action, {this, [=, this, playOnce = event.playOnce] {
                                                       if (playOnce) chapterEventFlags.Add(evtId);
                                                       onComplete();
                                                     }}));
}

// With no cutscenes given, the action is what runs, and no playOnce check applies.
void GameChapter::InvokeVantorEvent(const WiredEvent<>& event, Callback<void()> onComplete) {
  Start(InvokeEvents({}, event, std::move(onComplete)));
}

Routine GameChapter::InvokeEvents(List<std::string> cutscenes, WiredEvent<> action, Callback<void()> onComplete) {
  // Lives as long as the routine, so the camera stands still until the event is over.
  Activity scene(*GlobalFunction::GetGlobalGameobject());
  CameraManager::StandStillDuring(scene);
  const Ref<CutsceneData> joined = cutscenes.IsEmpty() ? nullptr : CutsceneLinker::JoinPieces(cutscenes);
  if (joined)
    CutsceneEvent(joined);
  else
    action();
  while (actionCounter > 0) co_await NextFrame();
  // The joined cutscene was made for this run alone and is destroyed only after the wait, when
  // playing has ended.
  if (joined) AssetStore::Destroy(joined);
  onComplete();
  isRunningOpeningSequence = false;
}

void GameChapter::CutsceneEvent(Ref<CutsceneData> data) {
  ++actionCounter;
  // Initialize and MinimumInitialization can zero the counter while a cutscene still plays. Its
  // late end would then give -1, the next cutscene would raise that only to 0, and its event would
  // not wait; the lower bound prevents this.
  CutscenePlayer::Play(data, {this, [this] { actionCounter = std::max(actionCounter - 1, 0); }});
}

void GameChapter::DeactivateEnemiesAggro() { EnemyBehaviourManager::DeactivateAllEnemiesAggro(); }
void GameChapter::ActivateEnemiesAggro() { EnemyBehaviourManager::ActivateAllEnemiesAggro(); }

void GameChapter::SaveObjectState(int objectId, Vector3 position, bool isActivated) {
  if (const Ref<GameStage> stage = GameStageManager::currentActiveStage())
    multiStateObjectPool.GetOrAdd(stage->Name()).Set(objectId, {position, isActivated});
}

void GameChapter::InitializeStatedStageObjects(const List<Ref<IMultiStateObject>>& objects) {
  const Ref<GameStage> stage = GameStageManager::currentActiveStage();
  // A copy, so an object that saves its state while loading doesn't change the map being read.
  const Map<int, MultiStateOjectData> states = multiStateObjectPool.Get(stage ? stage->Name() : "");
  for (int id = 0; id < objects.Count(); ++id) {
    // Saved states are found by place alone, so the list needs the same order on each visit, or an
    // object gets another's state. One without a saved state just receives its id.
    objects[id]->SetObjectId(id);
    if (const MultiStateOjectData* state = states.Find(id)) objects[id]->LoatState(*state);
  }
}

void GameChapter::DeactivateAllMultiStateObjects() {
  // Positions stay saved; only the activation is cleared, on all remembered stages.
  for (auto& stage : multiStateObjectPool)
    for (auto& object : stage.value) object.value.isActivated = false;
}

}  // namespace gearlock
