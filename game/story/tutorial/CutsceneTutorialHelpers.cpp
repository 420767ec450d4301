/*
 * Plays story cutscenes around a screen's lessons, raising one event channel as a cutscene begins
 * and another when it is over. The base class waits in a coroutine until the screen is free; the
 * derived helpers pass it names from their fields, begin with one cutscene in OnStart and partly
 * offer more as operations. PlayAndFinish also clears the playing tutorial before its end channel,
 * while Play leaves that variable alone. The expedition helper puts the gift of a tank part
 * between its second cutscene and the end channel.
 */
#include "game/story/tutorial/CutsceneTutorialHelpers.h"

#include "engine/object/Describe.h"
#include "engine/ui/ScreenLock.h"
#include "game/core/util/GlobalFunction.h"
#include "game/core/util/RandomItem.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"
#include "game/presentation/transitions/FaderTransitionView.h"
#include "game/rewards/gains/TankPartGainView.h"
#include "game/story/cutscene/CutscenePlayer.h"

namespace gearlock {

DESCRIBE(CutsceneTutorialHelper) {}

void CutsceneTutorialHelper::Play(const std::string& cutscene, const std::string& startChannel,
                                  Callback<void()> onComplete) {
  // For a name seen before, neither channel is raised and onComplete is dropped uncalled, so
  // nothing may wait for the end of a repeat. The list lives in this component and isn't saved: a
  // new helper starts with an empty one.
  if (_played.Contains(cutscene)) return;
  // Noted at the request and not at the end, so a second call while the first still waits for the
  // screen is passed over too.
  _played.Add(cutscene);
  StartRoutine(PlayWhenFree(cutscene, startChannel, std::move(onComplete)));
}

// Takes its strings by value because it outlives the call: references to the caller's strings
// could dangle after the first wait.
Routine CutsceneTutorialHelper::PlayWhenFree(std::string cutscene, std::string startChannel,
                                             Callback<void()> onComplete) {
  const Ref<FaderTransitionView> fader = FaderTransitionView::FaderInstance;
  // The wait comes before the test, so at least one frame passes even on a free screen. Without a
  // fader only a playing cutscene holds it up.
  do co_await NextFrame();
  while (CutsceneExtension::IsCutscenePlaying() || (fader && fader->IsOnTransition()));
  if (const Ref<ScreenLock> lock = FindBelow<ScreenLock>()) lock->SetActive(false);  // the cutscene has its own
  Raise(startChannel);
  CutscenePlayer::Play(CutscenePlayer::GetCutsceneData(cutscene), std::move(onComplete));
}

void CutsceneTutorialHelper::PlayAndFinish(const std::string& cutscene, const std::string& startChannel,
                                           const std::string& endChannel) {
  Play(cutscene, startChannel, {this, [this, endChannel] {
                                  // Cleared before the end channel is raised, so its listeners
                                  // already find no tutorial playing.
                                  TutorialExtension::GetPlayingTutorialVariable()->SetValue("");
                                  Raise(endChannel);
                                }});
}

void CutsceneTutorialHelper::Raise(const std::string& channel) const {
  // Nothing is put between the parts, so a folder has to end in a slash: "Tutorial/Tutorial
  // Research Trigger/" and "X" load "EventTrigger/Tutorial/Tutorial Research Trigger/X". A helper
  // with an empty folder needs the whole path in its channel fields. An empty channel is skipped.
  if (!channel.empty()) RaiseIfSet(LoadData<GameEvent>("EventTrigger/" + Folder() + channel));
}

DESCRIBE(TutorialSingleCutsceneHelper) {
  FIELDS(_startTrigger, _endTrigger, _cutsceneName);
  description.Names("cutscene", "_cutsceneName", _cutsceneName);
}

void TutorialSingleCutsceneHelper::OnStart() {
  Play(_cutsceneName, _startTrigger, {this, [this] { Raise(_endTrigger); }});
}

DESCRIBE(TutorialOpeningDoneHelper) {
  FIELDS(_cutsceneName);
  description.Names("cutscene", "_cutsceneName", _cutsceneName);
}

void TutorialOpeningDoneHelper::OnStart() {
  PlayAndFinish(_cutsceneName, "Trigger_Tutorial_OpeningEnd_Start", "Trigger_Tutorial_OpeningEnd_End");
}

DESCRIBE(TutorialResearchHelper) {
  FIELDS(_firstCutscene, _onOpenResearchCutscene, _buyOrderCutscene, _onBuyCutscene, _firstCutsceneStartTrigger,
         _firstCutsceneEndTrigger, _tabletCutsceneStartTrigger, _tabletCutsceneEndTrigger,
         _orderBuyCutsceneStartTrigger, _orderBuyCutsceneEndTrigger, _boughtItemCutsceneStartTrigger,
         _boughtItemCutsceneEndTrigger);
  OPERATIONS(PlayTabletCutscene, PlayOrderBuyCutscene, PlayBoughtItemCutscene);
}

void TutorialResearchHelper::OnStart() {
  PlayAndFinish(_firstCutscene, _firstCutsceneStartTrigger, _firstCutsceneEndTrigger);
}

void TutorialResearchHelper::PlayTabletCutscene() {
  PlayAndFinish(_onOpenResearchCutscene, _tabletCutsceneStartTrigger, _tabletCutsceneEndTrigger);
}

void TutorialResearchHelper::PlayOrderBuyCutscene() {
  PlayAndFinish(_buyOrderCutscene, _orderBuyCutsceneStartTrigger, _orderBuyCutsceneEndTrigger);
}

void TutorialResearchHelper::PlayBoughtItemCutscene() {
  PlayAndFinish(_onBuyCutscene, _boughtItemCutsceneStartTrigger, _boughtItemCutsceneEndTrigger);
}

DESCRIBE(TutorialExpeditionHelper) {
  FIELDS(_firstCutscene, _onOpenExpeditionCutscene, _firstCutsceneStartTrigger, _firstCutsceneEndTrigger,
         _tabletTutorialTrigger, _openExpeditionCutsceneStartTrigger, _openExpeditionCutsceneEndTrigger,
         _tankPartGainView);
  REQUIRED(_tankPartGainView);
  OPERATIONS(RaiseTabletTrigger, PlayExpeditionExplanationCutscene);
}

void TutorialExpeditionHelper::OnStart() {
  _tankPartGainView->Deactivate();
  Play(_firstCutscene, _firstCutsceneStartTrigger, {this, [this] { Raise(_firstCutsceneEndTrigger); }});
}

void TutorialExpeditionHelper::RaiseTabletTrigger() {
  // The flag is set at once and the channel raised later, so a second call within the same frame
  // does nothing.
  if (!std::exchange(_tabletTriggerDone, true))
    GlobalFunction::StartCoroutineWaitAFrame({this, [this] { Raise(_tabletTutorialTrigger); }});
}

void TutorialExpeditionHelper::PlayExpeditionExplanationCutscene() {
  // GiveTankPart takes the place of the usual end: it has to raise the end channel itself on each
  // of its paths.
  Play(_onOpenExpeditionCutscene, _openExpeditionCutsceneStartTrigger, {this, &Self::GiveTankPart});
}

void TutorialExpeditionHelper::GiveTankPart() {
  // The mark is kept among the completed tutorials under a name derived from the cutscene: "Intro"
  // would give "Intro_Given". Renaming the cutscene therefore makes the gift available again.
  const std::string given = _onOpenExpeditionCutscene + "_Given";  // also when the game is closed during the reveal
  SaveGameStringsVariable& lessons = *SaveGameExtension::GetCompletedTutorial();
  const List<std::string> missing = SaveGameTankDiscoveryVariable::Get()->GetTankList(false);
  // With the gift already made or no tank missing, the lesson still has to end, so the channel is
  // raised without a reveal. The test also keeps RandomItem from drawing from an empty list.
  if (lessons.IsUnlocked(given) || missing.IsEmpty()) return Raise(_openExpeditionCutsceneEndTrigger);
  lessons.Unlock(given, true);
  _tankPartGainView->ShowPartGainAnimation(Make<TankPartGainModel>(TankVariable::Get(RandomItem(missing))),
                                           {this, [this] {
                                              _tankPartGainView->Deactivate();
                                              Raise(_openExpeditionCutsceneEndTrigger);
                                            }});
}

}  // namespace gearlock
