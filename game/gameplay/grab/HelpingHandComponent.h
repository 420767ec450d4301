#pragma once
#include "game/core/Core.h"

namespace gearlock {

class HelpingHandComponent;

/// Something that a helping hand can toss.
class IHelpinghandable {
 public:
  virtual ~IHelpinghandable() = default;
  virtual bool IsHelpinghandableNow(Ref<HelpingHandComponent> actor) = 0;
  /// False when it has not been tossed after all.
  virtual bool TossedUpward() { return false; }
};

ENGINE_ENUM(HelpingHandCompType, player, environment, enemy);

/// A trigger zone that tosses what enters it, as soon as that is ready. Its owner says how.
class HelpingHandComponent : public Component {
  ENGINE_CLASS(HelpingHandComponent, Component)

 public:
  void TimedActivation(float delay);
  void ForceTossExternally(Ref<IHelpinghandable> target);

  /// Gets the target and the zone's height.
  Chain<bool(Ref<IHelpinghandable>, float)> onHelpingHand;
  HelpingHandCompType type = HelpingHandCompType::environment;
  bool isTimed = false;

 private:
  void OnTriggerEntered(Collider& other) override;
  void OnUpdate() override;
  void OnTriggerLeft(Collider& other) override;
  void OnDisabled() override { _waiting.Clear(); }
  Routine ReachOut(float seconds);

  List<Ref<IHelpinghandable>> _waiting;
  Routine _reaching;
};

}  // namespace gearlock
