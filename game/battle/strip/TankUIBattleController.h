#pragma once
#include "game/core/ui/BaseController.h"

namespace gearlock {

class TankProjectileMidAirView;
class TankUIBattleView;

/// Binds the strip's view, and shows the numbers of all projectiles while somebody asks for them.
class TankUIBattleController : public BaseControllerScenebound {
  ENGINE_CLASS(TankUIBattleController, BaseControllerScenebound)

 public:
  /// In every frame in which they are wanted.
  void RequestShowAllProjectileInfo() { _requestShowInfo = true; }

 private:
  void OnStart() override;
  void OnLateUpdate() override;
  void OnNewProjectile(Ref<TankProjectileMidAirView> projectile);

  Ref<TankUIBattleView> _view;
  bool _requestShowInfo = false, _showInfo = false;
};

}  // namespace gearlock
