#pragma once
#include "game/gameplay/grab/GrabInteractible.h"

namespace engine {
class Animator;
}

namespace gearlock {

class CharacterView;

/// Something that a player repairs by holding the grab button. Its owner supplies the step and reports the progress.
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
  float ChannelProgress() const { return _channelProgress; }
  void SetHighlighted(bool isHighlighted);

  Ref<SceneObject> chanellableIndicator();
  Ref<Animator> indicatorAnimator();

  Step onChanelling;
  Ref<CharacterView> currentChanneler;

 private:
  void OnEnabled() override;
  void OnUpdate() override;
  void OnDisabled() override;

  Ref<SceneObject> _chanellableIndicator;
  float _channelProgress = 0;
  bool finish_hazard = false;  // the host has been told
};

}  // namespace gearlock
