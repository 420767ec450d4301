/*
 * Fades colours, moves the cameras, changes the stage and plays sound for a cutscene. Kinds that
 * take time build a tween and leave the completion to CompleteAfter, while those that break out of
 * the switch in Execute complete at once. What is needed to restore the game is put aside: the
 * main camera's view in _gameView for End, and a stage put up here in _ownStage for
 * DestroyOwnStage. Moving and shaking the cutscene camera share their tweens, so each first
 * finishes what is still running.
 */
#include "game/story/cutscene/commands/SceneCommands.h"

#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/VirtualCamera.h"
#include "engine/ui/Image.h"
#include "game/core/events/GameEvent.h"
#include "game/data/definitions/GameAssetSetting.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageManager.h"
#include "game/story/cutscene/CutscenePlayer.h"

namespace gearlock {

namespace {

void TogglePortals(bool areOpen) {
  if (const Ref<GameStage> stage = GameStageManager::currentActiveStage()) stage->TogglePortals(areOpen);
}

/// Virtual cameras have no say while the brain is off.
void SetBrain(const Camera& camera, bool isOn) {
  if (const Ref<CameraBrain> brain = camera.Find<CameraBrain>()) brain->SetEnabled(isOn);
}

}  // namespace

bool SceneCommands::Execute(const Command& command, bool isPreview) {
  using enum CutsceneCommandType;
  switch (command->_commandType) {
    case fadeColor:
      Fade(_player.fader, command, isPreview);
      return true;
    case backgroundColor:
      Fade(_player.backgroundVNOverlay, command, isPreview);
      return true;
    case cameraTransform:
      MoveMainCamera(command, isPreview);
      return true;
    case vnCameraPosition:
      MoveVNCamera(command, isPreview);
      return true;
    case vnCameraShake:
      ShakeVNCamera(command, isPreview);
      return true;
    case changeScene:
      SpawnStage(command->targetStageName());
      break;
    case playSFX:
    case playBGM:
      PlayAudio(command->audioClip(), command->_commandType == playBGM);
      break;
    case resetCutscene:
      _player.ResetCutsceneObjects(true);
      break;
    case raiseEvent:
      if (!isPreview) RaiseIfSet(command->gameEvent());
      break;
    case showAnamorphic:
      // The flag runs opposite to the command: an active one sets it to false.
      _player.isCutsceneOnInteraction = !command->isActive();
      break;
    default:
      return false;
  }
  Complete(command);
  return true;
}

void SceneCommands::Begin() { TogglePortals(false); }

void SceneCommands::End() {
  _music.Stop();
  TogglePortals(true);
  // Taken out of the member, so the next cutscene saves the view afresh and a second End moves
  // nothing.
  const View view = std::exchange(_gameView, {});
  if (!view.camera) return;
  view.camera->SetPosition(view.position);
  view.camera->SetOrthographicSize(view.size);
  // Last, so that the virtual cameras take over from the restored view.
  SetBrain(*view.camera, true);
}

void SceneCommands::ResetLayer() {
  // Tweens that are still running would overwrite the values set below.
  FinishVNCameraTweens();
  Tween::KillAllOf(_player.backgroundVNOverlay);
  _player.backgroundVNOverlay->SetAlpha(0);
  _player.cutsceneCamera->GetObject().SetLocalPosition(CutsceneCommand::kDefaultCameraPosition);
  _player.cutsceneCamera->SetOrthographicSize(CutsceneCommand::kDefaultCameraSize);
}

void SceneCommands::SpawnStage(const std::string& stageName) {
  const auto stage = AssetStore::Load<GameStage>(GameAssetSetting::GameStageResourcePath() + "/" + stageName);
  if (!stage || !GameStageManager::instance) return;
  const Ref<GameStage> standing = GameStageManager::currentActiveStage();
  // If a stage of that name already stands, _ownStage isn't touched, so DestroyOwnStage won't take
  // the game's own stage for one of the cutscene's.
  if (standing && standing->Name() == stage->Name()) return;
  _ownStage = GameStageManager::ChangeStageTo(stage, true);
}

void SceneCommands::DestroyOwnStage() {
  if (!_ownStage) return;
  // Done before the stage is destroyed, and only if no other stage has taken its place meanwhile.
  if (GameStageManager::currentActiveStage() == _ownStage) GameStageManager::SetCurrentActiveStage(nullptr);
  Destroy(&_ownStage->GetObject());
}

void SceneCommands::Fade(const Ref<IColored>& shown, const Command& command, bool isPreview) {
  Tween fade = Tween::Color(shown, command->color(), DurationOf(command, isPreview));
  CompleteAfter(fade.SetEase(SineEase(command->ease())).SetUnscaled(), command);
}

void SceneCommands::MoveMainCamera(const Command& command, bool isPreview) {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return Complete(command);
  // Only the first move saves the view. If the game's size is 5 and two commands set 8 and then 3,
  // End goes back to 5, not to 8.
  if (!_gameView.camera) _gameView = {camera, camera->Position(), camera->GetOrthographicSize()};
  SetBrain(*camera, false);
  const float seconds = DurationOf(command, isPreview);
  const Ease ease = SineEase(command->ease());
  Sequence move = Sequence::New();
  move.Append(Tween::Position(camera, command->objPosition(), seconds).SetEase(ease));
  // Joined, so position and size change at the same time and the command waits for both.
  move.Join(Tween::OrthographicSize(camera, command->cameraOrthoSize(), seconds).SetEase(ease));
  CompleteAfter(move.SetUnscaled(), command);
}

void SceneCommands::MoveVNCamera(const Command& command, bool isPreview) {
  constexpr float kLeastSize = 0.1f;
  FinishVNCameraTweens();
  const Ref<Camera> camera = _player.cutsceneCamera;
  // An orthographic size of 0 would leave nothing to see, so 0 becomes 0.1.
  const float seconds = DurationOf(command, isPreview), size = std::max(command->cameraOrthoSize(), kLeastSize);
  // SineEase would turn none into OutQuad, but this camera then moves evenly.
  const Ease ease = command->ease() == MoveEase::none ? Ease::Linear : SineEase(command->ease());
  vnCameraMoveTween = Tween::LocalPosition(camera, command->objPosition(), seconds).SetEase(ease);
  vnCameraOrthoTween = Tween::OrthographicSize(camera, size, seconds).SetEase(ease);
  // CompleteAfter brings only the move to its end, so without this the size would not be set at
  // once.
  if (seconds <= 0) FinishVNCameraTweens();
  CompleteAfter(vnCameraMoveTween, command);
}

// A move in progress is finished first, so the shake starts from the place where it was to end.
void SceneCommands::ShakeVNCamera(const Command& command, bool isPreview) {
  FinishVNCameraTweens();
  const float seconds = DurationOf(command, isPreview);
  const Vector3& strength = command->objPosition();
  // Compares the squared length: a strength of 0.003 along one axis gives 0.000009 and counts as
  // none, while 0.01 gives 0.0001 and shakes.
  if (seconds <= 0 || Dot(strength, strength) <= 0.00001f) return Complete(command);
  vnCameraMoveTween = Tween::ShakePosition(_player.cutsceneCamera, seconds, strength);
  CompleteAfter(vnCameraMoveTween, command);
}

void SceneCommands::FinishVNCameraTweens() {
  vnCameraMoveTween.Complete();
  vnCameraOrthoTween.Complete();
}

void SceneCommands::PlayAudio(const std::string& id, bool isMusic) {
  const auto item = Audio::Current().FindItem(id);
  // An unknown id or one of the other sort plays nothing, and Execute completes the command all
  // the same.
  if (!item || item->IsMusic() != isMusic) return;
  // Music goes through _music, which End stops. Other sounds are not tracked here.
  if (isMusic)
    _music.Play(id);
  else
    Audio::Current().Play(id);
}

}  // namespace gearlock
