#include "engine/net/Describe.h"
#include "engine/net/NetworkBehaviour.h"
#include "engine/ui/Image.h"
#include "game/battle/buffs/TankBuffController.h"
#include "game/battle/view/TankView.h"
#include "game/presentation/effects/ColorEffector.h"
#include "game/session/Role.h"

namespace gearlock {

/// What one tank suffers from, as an icon whose ring runs out with it. It also tints the tank.
class TankStatusIcon : public NetworkBehaviour {
  ENGINE_CLASS(TankStatusIcon, NetworkBehaviour)

 private:
  void OnUpdate() override {
    constexpr float kSteps = 24;  // each is sent to the clients
    int steps = static_cast<int>(std::ceil(TankBuffController::ShareLeft(_buff, _isAlly) * kSteps));
    if (Role::IsClient()) steps = IsSpawned() ? *_hostSteps : 0;
    if (Role::IsHost() && IsSpawned()) _hostSteps = steps;
    const float left = static_cast<float>(steps) / kSteps;
    const bool isNewlyShown = left > 0 && !_look->IsActiveSelf();
    if (isNewlyShown) TintTank();
    _look->SetActive(left > 0);
    if (left > 0) _ring->SetFillAmount(isNewlyShown ? left : MoveTowards(_ring->FillAmount(), left, Time::Delta()));
  }

  void TintTank() {
    if (const Ref<TankView> tank = TankView::OfSide(_isAlly)) _tint->SetTarget(tank->GetSpriteRecolor());
  }

  Ref<TankBuff> _buff;
  bool _isAlly = true;
  Ref<SceneObject> _look;
  Ref<ColorEffector> _tint;  // on the look
  Ref<Image> _ring;

  Replicated<int> _hostSteps;
};

DESCRIBE(TankStatusIcon) {
  FIELDS(_buff, _isAlly, _look, _tint, _ring);
  REQUIRED(_buff, _look, _tint, _ring);
  REPLICATED(_hostSteps);
}

}  // namespace gearlock
