#pragma once
#include "game/gameplay/grab/HelpingHandComponent.h"

namespace gearlock {

class EnemyBehaviour;

/// Lets a helping hand toss an enemy whose state takes the signal "Tossed".
class TossableEnemyComponent : public Component, public IHelpinghandable {
  ENGINE_CLASS(TossableEnemyComponent, Component)

 public:
  void SetEnemyParameters(Ref<EnemyBehaviour> main) { _main = main; }
  void SetOnLand(Callback<void()> action) { onLand = std::move(action); }
  bool IsHelpinghandableNow(Ref<HelpingHandComponent>) override { return true; }
  bool TossedUpward() override;
  bool IsBeingTossed() const { return _toss.IsRunning(); }

 private:
  Routine Toss(Vector2 direction);

  Ref<EnemyBehaviour> _main;
  Callback<void()> onLand;
  Routine _toss;
};

}  // namespace gearlock
