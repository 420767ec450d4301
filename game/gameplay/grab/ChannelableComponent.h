#pragma once
#include "game/gameplay/grab/GrabInteractible.h"

namespace engine {
class Animator;
}

namespace gearlock {

class CharacterView;

/// Something that a player repairs by holding the grab button. Its owner supplies the step and reports the progress.
///
/// In a session the steps run on the repairing player's peer, which tells the others through the host how far it is.
class ChannelableComponent : public GrabInteractible {
  ENGINE_CLASS(ChannelableComponent, GrabInteractible)

 public:
  /// One frame of repair; it calls its argument when the repair is done.
  using Step = Callback<void(Callback<void()>)>;

  ChannelableComponent() { interactionType = GrabInteractibleType::channeling; }

  void Channel(Ref<CharacterView> charView);
  void BreakChanneling();
  /// Runs one step without waiting for its end.
  void GetChannelProgress() { onChanelling({}); }
  /// 0 to 1.
  void SetChanellingProgress(float progressPercentage);
  /// The furthest that any peer has come.
  float ChannelProgress() const { return std::max(_channelProgress, IsSpawned() ? _sharedProgress.Get() : 0); }
  /// One frame of a repair that takes so long in all; true when it is done.
  bool Advance(float seconds);
  /// A step has just run, here or on another peer.
  bool IsBeingWorkedOn() const;
  void NoteWork();

  /// Highlights it and tells that player's prompts what it is, until the player leaves or it is gone.
  void ShowHint(const Ref<SceneObject>& player, const std::string& hint);
  void HideHint(const Ref<SceneObject>& player);
  void SetHighlighted(bool isHighlighted);

  static Ref<SceneObject> IndicatorTemplate();
  Ref<SceneObject> chanellableIndicator();
  Ref<Animator> indicatorAnimator();

  Step onChanelling;
  Ref<CharacterView> currentChanneler;

 private:
  void OnEnabled() override;
  void OnUpdate() override;
  void OnDisabled() override;

  void RPC_ReportProgress(float progress);
  void OnSharedProgress();
  void ShowProgress();

  Ref<SceneObject> _chanellableIndicator;  // made overhead unless content gives one
  Replicated<float> _sharedProgress;
  float _reportedProgress = 0;
  double _workedUntil = -1;
  List<int> _hintedPlayers;
  float _channelProgress = 0;
  bool finish_hazard = false;  // the host has been told
};

}  // namespace gearlock
