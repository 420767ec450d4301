#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// The way from one room to another.
/// Unfinished: it knows where it leads and whether it is locked, but carries nobody yet.
class GameStagePortal : public Component {
  ENGINE_CLASS(GameStagePortal, Component)

 public:
  int id = 0;  // within its room
  std::string targetStageName;
  int targetPortalId = 0;
  bool portalActiveFlag = true;  // unlocked
};

}  // namespace gearlock
