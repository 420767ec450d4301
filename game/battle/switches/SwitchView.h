#pragma once
#include "game/core/Core.h"

namespace engine {
class Animator;
class Image;
class ParticleSystem;
}  // namespace engine

namespace gearlock {

class GameEvent;

/// Seconds. A switch that acts at once has no duration.
struct SwitchModel {
  float duration = 0, cooldown = 0;
};

/// Shows a switch's round: its gauge drains while it works, and fills again while it rests.
class SwitchView : public Component {
  ENGINE_CLASS(SwitchView, Component)

 public:
  /// Runs one round, in place of any under way.
  void Init(SwitchModel model, Callback<void()> onDurationFinished, Callback<void()> onCooldownFinished);

 private:
  void OnStart() override;
  Routine Round(SwitchModel model, Callback<void()> onDurationFinished, Callback<void()> onCooldownFinished);
  void Show(const Color& color, float share);

  Ref<Image> _barFill;
  float minFillValue = 0, maxFillValue = 1;
  Color _colorFull, _colorAction, _colorCooldown;
  Ref<Animator> _animator;  // trigger damaged; flags actionLoop, cooldown
  Ref<ParticleSystem> ps;   // optional: a puff as it sets off
  Ref<GameEvent> onActivatedEvent, onReadyEvent;

  Routine _round;
};

}  // namespace gearlock
