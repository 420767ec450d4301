#pragma once
#include "game/core/ui/BaseView.h"

namespace engine {
class Label;
}  // namespace engine

namespace gearlock {

class ProjectileIconRow;
class TankData;

/// What is known of the tank in a battle slot, as of each time that it is shown.
class DiscoveryInfoView : public BaseView {
  ENGINE_CLASS(DiscoveryInfoView, BaseView)

  void OnEnabled() override;

  Ref<TankData> _enemyTankData;
  Ref<ProjectileIconRow> _weakContainer, _immunitiesContainer;
  Ref<Label> _tankName;
  bool _forceDisplayInfo = false;
};

/// Which of the players' projectiles are known to hurt that tank most, or to bounce off. An empty row hides.
class DiscoveryComparerView : public BaseView {
  ENGINE_CLASS(DiscoveryComparerView, BaseView)

  void OnEnabled() override;

  bool isEnemy = true;
  Ref<ProjectileIconRow> _weakContainer, _immunitiesContainer;
};

}  // namespace gearlock
