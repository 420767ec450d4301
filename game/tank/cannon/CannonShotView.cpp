#include "game/tank/cannon/CannonShotView.h"

#include "engine/net/Describe.h"
#include "engine/render/LineRenderer.h"
#include "engine/tween/Tween.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemColorView.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"

namespace gearlock {

DESCRIBE(CannonShotView) {
  FIELDS(_muzzle, _shotTemplate, _range, _flightTime, _onLaunched);
  OPERATIONS(Launch);
  REMOTE(RPC_Launch, Host, Everyone);
}

void CannonShotView::Launch(Shared<ItemResourceInstanceData> shot) { RPC_Launch(shot->currentData->GetID()); }

void CannonShotView::RPC_Launch(std::string projectileID) {
  REMOTE_CALL(RPC_Launch, projectileID);
  const Ref<ItemResourceData> projectile = VariableGetter::GetProjectileDatabase()->Get(projectileID);
  if (!projectile) return;
  const Ref<SceneObject> shot = Copy(_shotTemplate, {.position = _muzzle->Position(), .rotation = _muzzle->Rotation()});
  shot->FindBelow<AtlasPicker>()->ChangeSprite(projectile->MidAirSpriteName);
  shot->FindBelow<ItemColorView>()->SetItemColor(projectile->GetColor());
  shot->FindBelow<TrailRenderer>()->SetColor(projectile->GetColor());
  Tween::Position(shot, _muzzle->Position() + _muzzle->Right() * _range, _flightTime).SetEase(Ease::Linear);
  Destroy(shot, _flightTime);
  _onLaunched();
}

}  // namespace gearlock
