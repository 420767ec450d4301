#pragma once
#include "game/data/registry/CutsceneExtension.h"
#include "game/story/cutscene/CutsceneCommand.h"

namespace engine {
class AnimationClip;
class Camera;
class Image;
class Label;
class SpriteRenderer;
class Tween;
}  // namespace engine

namespace gearlock {

class ActorCommands;
class CutsceneData;
class DialogueBox;
class DialogueCommands;
class GameEvent;
class GameplayCommands;
class IAnimatable;
class SceneCommands;
class SkipConfirmationBox;
class VNObjectCommands;

/// Plays the cutscenes, one at a time. The first one lives as long as the game.
///
/// Commands start in groups: one and all after it that are marked as parallel. The next group waits until they have
/// completed and, if there is dialogue, until a player goes on. In a session the host has the clients play along, each
/// at its own pace, and the host's end ends it for all.
class CutscenePlayer : public Component {
  ENGINE_CLASS(CutscenePlayer, Component)

 public:
  static inline GameLocal<Ref<CutscenePlayer>> instance;

  CutscenePlayer();
  ~CutscenePlayer() override;

  /// None for an unknown name.
  static Ref<CutsceneData> GetCutsceneData(const std::string& cutsceneName);
  static void PreloadCutsceneData(const std::string& cutsceneName);
  /// Loads one that was not preloaded.
  static Ref<CutsceneData> TryGetPreloadCutsceneData(const std::string& cutsceneName);
  static void ClearAllPreloadedCutsceneData() { _preloaded->Clear(); }

  /// `onComplete` is called once, however the cutscene ends, and may start the next. It is called at once if there is
  /// no cutscene, or if another is still running.
  void PlayCutscene(Ref<CutsceneData> data, Callback<void()> onComplete = {}, int timelineIdx = 0);
  /// The same for callers that may find no player.
  static void Play(Ref<CutsceneData> data, Callback<void()> onComplete = {});
  /// Stops what is playing, unless the name is empty.
  void PlayCutscene(std::string cutsceneName);
  /// The same on a client at the host's word. Who has read it first waits for the host.
  void PlayWithHost(std::string cutsceneName);
  /// Likewise, for a visit on the map: greeting and farewell as one cutscene.
  void SetCutsceneFromRPC(std::string opening, std::string closing);
  void StopCutsceneFromRPC();
  /// On a client, who may be some lines behind: leaves the stage as the cutscene would have.
  void EndWithHost();
  /// On the host: stops the cutscene of every peer.
  void SendCutSceneStop();
  /// On the host: starts the opening anew for all if no dialogue shows in a while. Nothing calls it.
  void CheckStuckCutscene(std::string opening, std::string closing);
  /// On every peer: switches the player off and on, and the host starts the cutscene anew.
  static Routine HandleStuckCutscene(std::string cutsceneName);
  /// For authors: shows the state before a command without playing up to it.
  void UpdateTimelineViewer(Ref<CutsceneData> data, int timelineIdx, Callback<void()> onComplete);

  bool IsCutscenePlaying() const { return isCutscenePlaying; }
  bool IsRunning() const { return isMainCoroutineRunning; }
  /// The cutscene plays on, but gives way to the next one that is asked for.
  void StopRunning() { isMainCoroutineRunning = false; }
  bool HasUntimedDialogueBoxes() const;
  bool HasControls() const;

  // For buttons on the screen.
  void RequestContinue() { _continueFrame = Time::FrameCount(); }
  void RequestSkip() { _skipFrame = Time::FrameCount(); }

  /// Lifts the player's own fader.
  void FadeIn(float duration);
  void Flag();
  /// Of the letterbox bars: 0 is out, 1 is in.
  float GetAnamorphicPosition() const;
  void SetAnamorphicPosition(float t);
  /// In half heights of the portraits' picture.
  Vector3 GetWorldToScreenPosition(const Vector3& position) const;
  /// Plays a clip once on a figure that has no action controller.
  Routine CustomAnimCorout(Ref<IAnimatable> figure, Ref<AnimationClip> clip, Callback<void()> onComplete);

  // For the commands.
  /// A line of dialogue stays in its group until the players go on, unless that is ignored.
  void CompleteCommand(const Shared<CutsceneCommand>& command, bool ignoreBlockChecking = false);
  /// Does that when called, unless the cutscene is over by then.
  Callback<void()> CompletionOf(const Shared<CutsceneCommand>& command, bool ignoreBlockChecking = false);
  /// The tween is killed when the cutscene ends.
  Tween Own(const Tween& tween);
  /// Whoever hears it goes on; nobody else does.
  bool GetContinueBtnDown();
  /// Portraits, boxes and screens go. The hard form also takes a stage that a cutscene put up, and lifts the fader.
  void ResetCutsceneObjects(bool hardDestroy);
  void Execute(const Shared<CutsceneCommand>& command, bool isPreview);

  std::string CutscenePlayed;  // the name; empty when none plays
  bool wasLastCutsceneSkipped = false;
  bool isCutsceneOnInteraction = false;  // keeps the bars out

  Ref<SceneObject> rootTransform;  // of all that it shows
  Ref<Camera> cutsceneCamera;
  Ref<Image> fader;
  Ref<SpriteRenderer> backgroundVNOverlay;
  Ref<DialogueBox> dialogueBoxPref;
  Color dimmedColor{0.4f, 0.4f, 0.4f, 1};  // tints the portraits of those who listen
  float dialogueSpeed = 240;               // characters a second
  Ref<GameEvent> _eventOnDialogueSkip, _eventOnDialogueContinue;

 private:
  void OnWake() override;
  void OnUpdate() override;
  void OnDisabled() override;

  void Begin(const CutsceneData& data);
  Routine Run(CutsceneCommands commands, int next);
  Routine StartCommand(Shared<CutsceneCommand> command);
  Routine ExecuteAfterDelay(Shared<CutsceneCommand> command);
  Routine FinishGroup();
  Routine AskToSkip();
  Routine SkipToEnd(CutsceneCommands commands, int next);
  void End(bool isStopped);
  void Interrupt();
  Routine AwaitHost();
  void ShowControls();
  void ShowHostNote();
  Routine WatchForStuck(std::string opening);

  static inline GameLocal<Map<std::string, Ref<CutsceneData>>> _preloaded;

  Ref<SkipConfirmationBox> confirmationBox;
  Ref<SceneObject> _controls;    // locks the screens below and takes taps; hidden while a command's screen is open
  Ref<SceneObject> _skipButton;  // optional
  Ref<Label> _hostNote;          // tells a client why nothing moves
  bool _canSkip = true;
  Ref<GameEvent> eventCutsceneStart, eventCutsceneEnd;
  List<Ref<Image>> anamorphicUI;
  float anamorphicAnimationTime = 0.3f;  // seconds
  /// Optional: covers what the camera leaves out of narrow and very wide windows.
  Ref<SceneObject> _unseenArea;

  Shared<SceneCommands> _scene;
  Shared<ActorCommands> _actors;
  Shared<VNObjectCommands> _objects;
  Shared<DialogueCommands> _dialogue;
  Ref<GameplayCommands> _gameplay;  // beside it

  bool isCutscenePlaying = false, isMainCoroutineRunning = false;
  bool _isSkipped = false;
  bool _endsWithHost = false, _isAheadOfHost = false;
  int _plays = 0;  // tells a late completion of one cutscene from the next
  int _continueFrame = -1, _skipFrame = -1;
  float _ownCameraDepth = 0;
  CutsceneCommands _commands;  // of the latest cutscene
  CutsceneCommands currentlyRunning;
  CutsceneCommands _delayed;  // started, but not yet executed
  Callback<void()> onCompleteEvent;
  List<Tween> _tweens;
};

}  // namespace gearlock
