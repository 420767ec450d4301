#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GameEvent;

/// A trigger below a room that catches who falls.
class Trench : public Component {
  ENGINE_CLASS(Trench, Component)

 public:
  /// Puts the crew back at portal 0.
  void ResetToPortal() { StartRoutine(PutBack()); }

 private:
  void OnTriggerEntered(Collider& other) override;
  Routine PutBack();

  Ref<GameEvent> playerEnterEvent;
};

/// A trigger over a gap in the mesh. In it, heroes walk on their own feet: over whatever is solid, and off its edge.
class WalkmapLinkEntrance : public Component {
  ENGINE_CLASS(WalkmapLinkEntrance, Component)

  void OnTriggerInside(Collider& other) override;
  void OnTriggerLeft(Collider& other) override;
};

}  // namespace gearlock
