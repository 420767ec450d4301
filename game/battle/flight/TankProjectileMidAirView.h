#pragma once
#include "game/core/ui/BaseView.h"

namespace gearlock {

/// A projectile on its way from one tank to the other.
/// Unfinished: it doesn't fly, collide or show anything yet.
class TankProjectileMidAirView : public BaseView {
  ENGINE_CLASS(TankProjectileMidAirView, BaseView)
};

}  // namespace gearlock
