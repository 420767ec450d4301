#include "game/story/cutscene/CutscenePlayer.h"

#include "engine/animation/AnimationClip.h"
#include "engine/input/Input.h"
#include "engine/math/Scalar.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "game/character/control/IAnimatable.h"
#include "game/core/ui/ScreenFocus.h"
#include "game/core/util/Singleton.h"
#include "game/data/definitions/GameAssetSetting.h"
#include "game/data/registry/PauseExtension.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/presentation/transitions/FaderTransitionView.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/story/cutscene/CutsceneData.h"
#include "game/story/cutscene/CutsceneRelay.h"
#include "game/story/cutscene/CutsceneTimeline.h"
#include "game/story/cutscene/SkipConfirmationBox.h"
#include "game/story/cutscene/commands/ActorCommands.h"
#include "game/story/cutscene/commands/DialogueCommands.h"
#include "game/story/cutscene/commands/GameplayCommands.h"
#include "game/story/cutscene/commands/SceneCommands.h"
#include "game/story/cutscene/commands/VNObjectCommands.h"
#include "game/story/cutscene/dialogue/DialogueBox.h"

namespace gearlock {

DESCRIBE(CutscenePlayer) {
  FIELDS(rootTransform, cutsceneCamera, fader, backgroundVNOverlay, confirmationBox, dialogueBoxPref, dimmedColor,
         dialogueSpeed, _controls, _skipButton, _hostNote, _canSkip, _eventOnDialogueSkip, _eventOnDialogueContinue,
         eventCutsceneStart, eventCutsceneEnd, anamorphicUI, anamorphicAnimationTime, _unseenArea);
  REQUIRED(rootTransform, cutsceneCamera, fader, backgroundVNOverlay, confirmationBox, dialogueBoxPref, _controls,
           _hostNote);
  REQUIRES(GameplayCommands);
  OVERLOAD(PlayCutscene, void(std::string));
  OPERATIONS(StopCutsceneFromRPC, SendCutSceneStop, CheckStuckCutscene, RequestContinue, RequestSkip, FadeIn, Flag,
             StopRunning);
}

namespace {

constexpr float kSkipFadeTime = 0.2f;

/// On any device, since cutscenes also play where nobody has joined yet.
bool TakePress(std::string_view action) {
  if (ScreenFocus::IsAsking() || PauseExtension::GetIsControllerDisconnectedVariable()->Value()) return false;
  bool isPressed = false;
  for (InputPlayer* player : Input::Current().Everybody()) isPressed |= player->TakePress(action);
  return isPressed;
}

/// A finger counts when it is lifted: it may be on its way to "Skip".
bool IsAnyKeyDown() {
  const Input& input = Input::Current();
  return input.IsAnyDown() && !input.GetMouseButtonDown(0);
}

/// Guests read along with the host, and nothing more after the run.
bool IsRunOver() { return Role::IsConnected() && Matchmaker::Instance->IsGameFinished(); }
Ref<CutsceneRelay> Guests() { return IsRunOver() ? nullptr : WorldMapTankBehaviorRPC::OnHost<CutsceneRelay>(); }

/// What a button on the screen has asked for in this frame.
bool TakeRequest(int& frame) { return std::exchange(frame, -1) == Time::FrameCount(); }

}  // namespace

CutscenePlayer::CutscenePlayer() = default;
CutscenePlayer::~CutscenePlayer() = default;

void CutscenePlayer::OnWake() {
  if (!ClaimInstance(instance, this)) return;
  KeepAcrossLoadsIfRoot(GetObject());
  _scene = Make<SceneCommands>(*this);
  _actors = Make<ActorCommands>(*this);
  _objects = Make<VNObjectCommands>(*this);
  _dialogue = Make<DialogueCommands>(*this, *_objects);
  _gameplay = Find<GameplayCommands>();
  _ownCameraDepth = cutsceneCamera->depth;
  SetAnamorphicPosition(0);
  rootTransform->SetActive(false);
}

// Its routines end with the object's activity, and nobody may go on waiting for them.
void CutscenePlayer::OnDisabled() {
  if (!IsBeingDestroyed() && !GetObject().IsActiveInHierarchy()) StopCutsceneFromRPC();
}

// Loading

Ref<CutsceneData> CutscenePlayer::GetCutsceneData(const std::string& cutsceneName) {
  return AssetStore::Load<CutsceneData>(GameAssetSetting::CutsceneResourcePath() + "/" + cutsceneName);
}

static const NameKind cutsceneNames("cutscene", [](std::string_view name) {
  return CutscenePlayer::GetCutsceneData(std::string(name)) != nullptr;
});

void CutscenePlayer::PreloadCutsceneData(const std::string& cutsceneName) {
  _preloaded->Set(cutsceneName, TryGetPreloadCutsceneData(cutsceneName));
}

Ref<CutsceneData> CutscenePlayer::TryGetPreloadCutsceneData(const std::string& cutsceneName) {
  const Ref<CutsceneData>* preloaded = _preloaded->Find(cutsceneName);
  return preloaded ? *preloaded : GetCutsceneData(cutsceneName);
}

// Starting

void CutscenePlayer::Play(Ref<CutsceneData> data, Callback<void()> onComplete) {
  if (instance)
    instance->PlayCutscene(data, onComplete);
  else
    onComplete();
}

void CutscenePlayer::PlayCutscene(std::string cutsceneName) {
  if (cutsceneName.empty()) return;
  const Ref<CutsceneData> data = GetCutsceneData(cutsceneName);
  if (!data) return LogWarning("There is no cutscene \"" + cutsceneName + "\"");
  StopCutsceneFromRPC();
  PlayCutscene(data);
}

void CutscenePlayer::PlayWithHost(std::string cutsceneName) {
  if (IsRunOver()) return;
  PlayCutscene(cutsceneName);
  _endsWithHost = isCutscenePlaying;
}

void CutscenePlayer::SetCutsceneFromRPC(std::string opening, std::string closing) {
  if ((opening.empty() && closing.empty()) || IsRunOver()) return;
  const Ref<CutsceneData> visit = CutsceneData::Create();
  visit->Concatenate(TryGetPreloadCutsceneData(opening));
  visit->Concatenate(TryGetPreloadCutsceneData(closing));
  StopCutsceneFromRPC();
  PlayCutscene(visit, [visit] { AssetStore::Destroy(visit); });
  _endsWithHost = isCutscenePlaying;
}

void CutscenePlayer::PlayCutscene(Ref<CutsceneData> data, Callback<void()> onComplete, int timelineIdx) {
  const bool isOutOfPlace = isMainCoroutineRunning || !GetObject().IsActiveInHierarchy();
  if (!data || isOutOfPlace || (Role::IsClient() && IsRunOver())) return onComplete();
  StopCutsceneFromRPC();
  if (const auto guests = Guests()) guests->RPC_SendCutscene(data->Name());
  onCompleteEvent = std::move(onComplete);
  Begin(*data);
  RaiseIfSet(eventCutsceneStart);
  _commands = data->Commands();
  StartRoutine(Run(_commands, std::max(timelineIdx, 0)));
}

void CutscenePlayer::Begin(const CutsceneData& data) {
  Interrupt();
  ResetCutsceneObjects(true);
  CutscenePlayed = data.Name();
  isCutscenePlaying = isMainCoroutineRunning = true;
  isCutsceneOnInteraction = wasLastCutsceneSkipped = _isSkipped = _endsWithHost = _isAheadOfHost = false;
  cutsceneCamera->depth = data.IsUsingCustomCameraDepth() ? data.CustomCameraDepth() : _ownCameraDepth;
  _scene->Begin();
  rootTransform->SetActive(true);
  ShowControls();
}

// The executor

Routine CutscenePlayer::Run(CutsceneCommands commands, int next) {
  const int play = _plays;
  bool hasUncovered = false;
  while (next < commands.Count() && !_isSkipped) {
    do {
      co_await StartCommand(commands[next++]);
      if (play != _plays) co_return;  // what the command set off has stopped the cutscene
    } while (next < commands.Count() && (currentlyRunning.IsEmpty() || commands[next]->IsParallelWithPrevious()));

    const Ref<FaderTransitionView> sceneFader = FaderTransitionView::FaderInstance;
    if (!std::exchange(hasUncovered, true) && sceneFader && sceneFader->IsFadedOut() && !sceneFader->IsOnTransition())
      sceneFader->FadeIn(0);
    _dialogue->LightSpeakers();
    co_await FinishGroup();
  }
  if (_isSkipped) co_await SkipToEnd(commands, next);
  if (play == _plays && _endsWithHost) co_await AwaitHost();
  if (play == _plays) End(false);
}

Routine CutscenePlayer::AwaitHost() {
  _isAheadOfHost = true;
  FadeIn(kSkipFadeTime);
  co_await While(&Role::IsConnected);
}

Routine CutscenePlayer::StartCommand(Shared<CutsceneCommand> command) {
  command->_isCompleted = false;
  currentlyRunning.Add(command);
  if (command->GetActivationDelay() > 0) {
    StartRoutine(ExecuteAfterDelay(command));
    co_return;
  }
  // An actor that has just been put on the stage finds its ground a frame later.
  if (command->_commandType == CutsceneCommandType::charMove) co_await NextFrame();
  Execute(command, false);
}

Routine CutscenePlayer::ExecuteAfterDelay(Shared<CutsceneCommand> command) {
  _delayed.Add(command);
  co_await RealSeconds(command->GetActivationDelay() / 1000);
  if (!_isSkipped && _delayed.Remove(command)) Execute(command, false);
}

void CutscenePlayer::Execute(const Shared<CutsceneCommand>& command, bool isPreview) {
  try {
    if (_scene->Execute(command, isPreview) || _actors->Execute(command, isPreview) ||
        _objects->Execute(command, isPreview) || _dialogue->Execute(command, isPreview) || _gameplay->Execute(command))
      return;
  } catch (...) {
    ComponentHooks::Report(*this, "Execute");
  }
  CompleteCommand(command, true);
}

void CutscenePlayer::CompleteCommand(const Shared<CutsceneCommand>& command, bool ignoreBlockChecking) {
  command->Complete();
  if (ignoreBlockChecking || !command->BlocksInput()) currentlyRunning.Remove(command);
}

Callback<void()> CutscenePlayer::CompletionOf(const Shared<CutsceneCommand>& command, bool ignoreBlockChecking) {
  return {this, [=, this, play = _plays] {
            if (play == _plays) CompleteCommand(command, ignoreBlockChecking);
          }};
}

Tween CutscenePlayer::Own(const Tween& tween) {
  _tweens.RemoveWhere([](const Tween& other) { return other.IsDone(); });
  return _tweens.Add(tween);
}

Routine CutscenePlayer::FinishGroup() {
  while (!currentlyRunning.IsEmpty() && !_isSkipped) {
    const bool isAllShown = AreAllCommandsCompleted(currentlyRunning);
    _dialogue->ShowPrompts(isAllShown);
    co_await NextFrame();
    if (!HasControls()) continue;
    if (_canSkip && (TakePress("Pause") || TakeRequest(_skipFrame)))
      co_await AskToSkip();
    else if (isAllShown && GetContinueBtnDown())
      break;
    else if (IsAnyKeyDown() || TakeRequest(_continueFrame))
      _actors->FinishTalk();
  }
  currentlyRunning.Clear();
  co_await _dialogue->EndGroup();
}

bool CutscenePlayer::GetContinueBtnDown() { return TakePress("UISubmit") || TakeRequest(_continueFrame); }

/// A pause that was opened as the cutscene began comes first.
bool CutscenePlayer::HasControls() const {
  return isCutscenePlaying && !_isAheadOfHost && !_gameplay->IsScreenOpen() &&
         !PauseExtension::GetPauseVariable()->Value();
}

bool CutscenePlayer::HasUntimedDialogueBoxes() const { return _dialogue->HasUntimedBoxes(); }

Vector3 CutscenePlayer::GetWorldToScreenPosition(const Vector3& position) const {
  const float size = cutsceneCamera->GetOrthographicSize();
  return {position.x / size, position.y / size, position.z};
}

Routine CutscenePlayer::CustomAnimCorout(Ref<IAnimatable> figure, Ref<AnimationClip> clip,
                                         Callback<void()> onComplete) {
  figure->OverrideAnimatorClip("c_cs_action", clip);
  figure->SetAnimatorBool("csAction", true);
  co_await Seconds(clip->Length());
  if (figure) figure->SetAnimatorBool("csAction", false);
  onComplete();
}

// Skipping

Routine CutscenePlayer::AskToSkip() {
  const auto answer = Make<SkipReturnValue>();
  co_await confirmationBox->SkipConfirmation(answer);
  if (!answer->isSkipped) co_return;
  _isSkipped = wasLastCutsceneSkipped = true;
  Tween::KillAllOf(fader);
  fader->SetColor(Color::Black().WithAlpha(fader->GetAlpha()));
  co_await Own(Tween::Alpha(fader, 1, kSkipFadeTime).SetUnscaled());
}

/// Skips the telling, but not what the players get: gifts are given, and a merchant still opens shop.
Routine CutscenePlayer::SkipToEnd(CutsceneCommands commands, int next) {
  const int play = _plays;
  CutsceneCommands untold = std::exchange(_delayed, {});
  for (int i = next; i < commands.Count(); ++i) untold.Add(commands[i]);
  ResetCutsceneObjects(false);
  for (const Shared<CutsceneCommand>& command : untold) {
    if (!command->HasLastingEffect() || play != _plays) continue;
    command->_isCompleted = false;
    Execute(command, false);
    if (command->IsCompleted()) continue;
    FadeIn(kSkipFadeTime);
    while (!command->IsCompleted()) co_await NextFrame();
  }
  if (play == _plays) CutsceneTimeline(*this, commands).ShowEnd();
}

void CutscenePlayer::UpdateTimelineViewer(Ref<CutsceneData> data, int timelineIdx, Callback<void()> onComplete) {
  if (timelineIdx <= data->Commands().Count()) {
    StopCutsceneFromRPC();
    Begin(*data);
    CutsceneTimeline(*this, data->Commands()).ShowStateBefore(timelineIdx);
  }
  onComplete();
}

// Ending

void CutscenePlayer::StopCutsceneFromRPC() {
  if (isCutscenePlaying) End(true);
}

void CutscenePlayer::EndWithHost() {
  if (isCutscenePlaying && Role::IsClient()) CutsceneTimeline(*this, _commands).ShowEnd();
  StopCutsceneFromRPC();
}

void CutscenePlayer::SendCutSceneStop() {
  if (const auto guests = Guests()) guests->RPC_StopCutscene();
}

void CutscenePlayer::End(bool isStopped) {
  const Callback<void()> onComplete = std::exchange(onCompleteEvent, {});
  isCutscenePlaying = isMainCoroutineRunning = isCutsceneOnInteraction = false;
  CutscenePlayed.clear();
  Interrupt();
  ResetCutsceneObjects(isStopped);
  _scene->End();
  _gameplay->End();
  ShowControls();
  Flag();
  if (!isStopped) SendCutSceneStop();
  if (!Role::IsClient() || IsRunOver()) RaiseIfSet(eventCutsceneEnd);
  onComplete();
}

void CutscenePlayer::Interrupt() {
  ++_plays;
  StopAllRoutines();
  for (const Tween& tween : std::exchange(_tweens, {})) tween.Kill();
  _delayed.Clear();
  confirmationBox->Hide();
}

void CutscenePlayer::ResetCutsceneObjects(bool hardDestroy) {
  if (hardDestroy) {
    _scene->DestroyOwnStage();
    Tween::KillAllOf(fader);
    fader->SetAlpha(0);
  }
  _scene->ResetLayer();
  _dialogue->Reset();
  _objects->Reset();
  _actors->Reset();
  _gameplay->CloseScreens();
  currentlyRunning.Clear();
}

void CutscenePlayer::CheckStuckCutscene(std::string opening, std::string) { StartRoutine(WatchForStuck(opening)); }

Routine CutscenePlayer::WatchForStuck(std::string opening) {
  co_await Seconds(2);
  const auto relay = WorldMapTankBehaviorRPC::OnHost<CutsceneRelay>();
  if (relay && isCutscenePlaying && !_dialogue->HasBoxes()) relay->RPC_HandleStuckCutscene(opening);
}

Routine CutscenePlayer::HandleStuckCutscene(std::string cutsceneName) {
  constexpr float kPause = 0.15f;
  const Ref<CutscenePlayer> player = SceneManager::FindFirst<CutscenePlayer>();
  if (!player) co_return;
  player->SetActive(false);
  co_await Seconds(kPause);
  player->SetActive(true);
  if (!Role::IsHost()) co_return;
  player->PlayCutscene(cutsceneName);
  co_await Seconds(kPause);
  player->PlayCutscene(cutsceneName);
}

// Fader and bars

void CutscenePlayer::FadeIn(float duration) {
  if (fader->GetAlpha() > 0) Own(Tween::Alpha(fader, 0, duration).SetUnscaled());
}

void CutscenePlayer::Flag() { FadeIn(kSkipFadeTime); }

void CutscenePlayer::OnUpdate() {
  if (!rootTransform->IsActiveSelf()) return;
  ShowControls();
  const float wanted =
      cutsceneCamera->IsEnabled() && !isCutsceneOnInteraction ? 1 : 0;  // they hide the portraits' ends
  const float step = anamorphicAnimationTime > 0 ? Time::UnscaledDelta() / anamorphicAnimationTime : 1;
  SetAnamorphicPosition(MoveTowards(GetAnamorphicPosition(), wanted, step));
  if (!isCutscenePlaying && GetAnamorphicPosition() <= 0 && fader->GetAlpha() <= 0) rootTransform->SetActive(false);
}

/// The screens that commands open lie among the game's own, below this camera's picture.
void CutscenePlayer::ShowControls() {
  _controls->SetActive(HasControls());
  ShowHostNote();
  cutsceneCamera->SetEnabled(HasControls() || _hostNote->GetObject().IsActiveInHierarchy());
  if (_unseenArea) _unseenArea->SetActive(cutsceneCamera->IsEnabled());
  // On a bar: without one it would lie on what the game shows in that corner.
  if (_skipButton) _skipButton->SetActive(_canSkip && (anamorphicUI.IsEmpty() || GetAnamorphicPosition() > 0.9f));
}

void CutscenePlayer::ShowHostNote() {
  SceneObject& note = *_hostNote->GetObject().Parent();
  note.SetActive((isCutscenePlaying && _isAheadOfHost) || _gameplay->IsWaitingForHost());
  if (note.IsActiveSelf()) _hostNote->SetText(GameTextManager::GetText("cutscene-awaitHost"));
}

float CutscenePlayer::GetAnamorphicPosition() const {
  return anamorphicUI.IsEmpty() ? 0 : anamorphicUI.First()->GetObject().LocalScale().y;
}

void CutscenePlayer::SetAnamorphicPosition(float t) {
  for (const Ref<Image>& bar : anamorphicUI) bar->GetObject().SetLocalScale({1, t, 1});
}

}  // namespace gearlock
