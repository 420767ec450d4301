#pragma once
#include "game/core/Core.h"

namespace gearlock {

class ProjectileScrapSet;

/// Clears the scrap sets of what an earlier scene has left in them.
class ProjectileScrapManager : public Component {
  ENGINE_CLASS(ProjectileScrapManager, Component)

 private:
  void OnEnabled() override;

  List<Ref<ProjectileScrapSet>> nullCheckList;
};

}  // namespace gearlock
