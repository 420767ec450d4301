#include "game/tank/scrap/ScrapChanger.h"

#include "engine/animation/Animator.h"
#include "engine/net/Describe.h"
#include "engine/render/ParticleSystem.h"
#include "game/core/events/GameEvent.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/session/Role.h"
#include "game/tank/scrap/ProjectileScrapController.h"

namespace gearlock {

DESCRIBE(ScrapChanger) {
  FIELDS(scrapTossDistance, absorbEffect, projectileScrapTemplate, animator, convertionSequence, _onChanged);
  OPERATIONS(AbsorbScrap);
  REMOTE(Rpc_ShowWork, Host, Everyone);
}

void ScrapChanger::AbsorbScrap(Ref<GrabableComponent> absorbed) {
  if (Role::IsClient()) return;
  const int type = NextType(absorbed->FindBelow<ProjectileScrapController>(true)->ScrapType());
  absorbed->Absorbed();
  Rpc_ShowWork();
  // Not onto its own cell, where it would be swallowed again.
  if (const auto piece =
          ProjectileScrapController::Spawn(projectileScrapTemplate, Position(), type, GetObject().Parent()))
    piece->compGrabable()->TossToRandomPositon({ItemGridPositionManager::GetIntGridPositionAt(Position())},
                                               scrapTossDistance);
}

void ScrapChanger::Rpc_ShowWork() {
  REMOTE_CALL(Rpc_ShowWork);
  if (animator) animator->SetTrigger("action");
  if (absorbEffect) absorbEffect->Emit(1);
  RaiseIfSet(_onChanged);
}

int ScrapChanger::NextType(int type) const {
  for (int i = convertionSequence.Count() - 1; i >= 0; --i)
    if (convertionSequence[i] == type) return convertionSequence[(i + 1) % convertionSequence.Count()];
  return type;
}

}  // namespace gearlock
