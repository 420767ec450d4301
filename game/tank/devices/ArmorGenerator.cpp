#include "game/tank/devices/ArmorGenerator.h"

#include "engine/animation/Animator.h"
#include "engine/net/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Activity.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/session/Role.h"
#include "game/tank/scrap/ProjectileScrapController.h"

namespace gearlock {

DESCRIBE(ArmorGenerator) {
  FIELDS(_armorGeneratedEvent, _armorGeneratedFaildEvent, _tankAllyArmor, _armorAdditionPerScrap, _cooldown,
         _scrapVisual, animator, _scrapSprites, _absorber);
  REQUIRED(_tankAllyArmor, _scrapVisual, animator, _scrapSprites, _absorber);
  OPERATIONS(SetCurrentAcceptedScrap, AbsorbScrap);
  REPLICATED(_hostAcceptedScrap);
  REMOTE(Rpc_Digest, Host, Everyone);
}

void ArmorGenerator::OnEnabled() {
  if (currentAcceptedScrap < 0) SetCurrentAcceptedScrap();
}

void ArmorGenerator::SetCurrentAcceptedScrap() {
  currentAcceptedScrap = ChooseWantedScrap();
  ShowWantedScrap();
}

void ArmorGenerator::OnLateUpdate() {
  if (Share(_hostAcceptedScrap, currentAcceptedScrap)) ShowWantedScrap();
}

void ArmorGenerator::ShowWantedScrap() {
  if (currentAcceptedScrap >= 0 && currentAcceptedScrap < _scrapSprites.Count())
    _scrapVisual->SetSprite(_scrapSprites[currentAcceptedScrap]);
}

void ArmorGenerator::AbsorbScrap(Ref<GrabableComponent> absorbed) {
  if (Role::IsClient()) return;
  const bool isWanted = absorbed->Find<ProjectileScrapController>()->ScrapType() == currentAcceptedScrap;
  absorbed->Absorbed();
  if (isWanted) _tankAllyArmor->SetValue(_tankAllyArmor->Value() + _armorAdditionPerScrap);
  Rpc_Digest(isWanted);
  SetCurrentAcceptedScrap();
}

void ArmorGenerator::Rpc_Digest(bool wasWanted) {
  REMOTE_CALL(Rpc_Digest, wasWanted);
  RaiseIfSet(wasWanted ? _armorGeneratedEvent : _armorGeneratedFaildEvent);
  if (wasWanted)
    animator->SetTrigger("action");
  else
    StartRoutine(CoolDown());
}

Routine ArmorGenerator::CoolDown() {
  Activity rest(*this);
  rest.Switch(_absorber, &GrabableAbsorber::SetEnabled, false);
  animator->SetBool("cooldown", true);
  rest.AtEnd({animator.Get(), [this] { animator->SetBool("cooldown", false); }});
  co_await Seconds(_cooldown);
}

}  // namespace gearlock
