#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Stands beside the matchmaker, so that a device always enters a session unpaused.
class OnJoinedResetData : public Component {
  ENGINE_CLASS(OnJoinedResetData, Component)

 public:
  void OnJoinedResetValues();
};

}  // namespace gearlock
