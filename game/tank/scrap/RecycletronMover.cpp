#include "game/tank/scrap/RecycletronMover.h"

#include "engine/animation/Animator.h"
#include "engine/net/Describe.h"
#include "engine/physics/Collider.h"
#include "game/core/events/GameEventListener.h"
#include "game/core/util/RandomItem.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/presentation/effects/ObjectMaterialController.h"
#include "game/session/Role.h"
#include "game/tank/scrap/ScrapAbsorber.h"

namespace gearlock {

DESCRIBE(RecycletronMover) {
  FIELDS(recyclertron, _animator, maxCraftBeforeMove);
  REQUIRED(recyclertron, _animator);
  OPERATIONS(ActivateRandomRecyclertron, SetRecyclertronActive);
  REPLICATED_WITH_NOTICE(_isActiveOnHost, OnHostChose);
}

void RecycletronMover::OnEnabled() {
  if (Role::IsHostOrOffline()) activeRecycletronMover->Add(this);
  moveCounter = 0;
}

void RecycletronMover::OnStart() {
  Show();
  ActivateRandomRecyclertron();
}

void RecycletronMover::OnDisabled() { activeRecycletronMover->Remove(this); }

bool RecycletronMover::IsManager() const { return activeRecycletronMover->IndexOf(this) == 0; }

void RecycletronMover::ActivateRandomRecyclertron() {
  if (!IsManager() || --moveCounter > 0) return;
  moveCounter = Random::Current().Range(1, maxCraftBeforeMove + 1);
  List<Ref<RecycletronMover>> rested;
  for (const Ref<RecycletronMover>& spot : *activeRecycletronMover) {
    if (!spot->IsWorking()) rested.Add(spot);
    spot->SetRecyclertronActive(false);
  }
  if (!rested.IsEmpty()) RandomItem(rested)->SetRecyclertronActive(true);
}

void RecycletronMover::SetRecyclertronActive(bool isOn) {
  isCurrentlyActive = isOn;
  if (HasStateAuthority()) _isActiveOnHost = isOn;
  Show();
}

void RecycletronMover::OnHostChose() {
  SetRecyclertronActive(HasStateAuthority() ? isCurrentlyActive : _isActiveOnHost.Get());
}

void RecycletronMover::Show() {
  for (const Ref<Component>& part :
       List<Ref<Component>>{recyclertron, recyclertron->Find<BoxCollider>(), recyclertron->Find<ScrapAbsorber>(),
                            recyclertron->Find<ObjectMaterialController>(),
                            recyclertron->Find<GameEventListener>()})  // its first one answers to spoiled recipes
    if (part) part->SetEnabled(IsWorking());
  _animator->SetBool("active", IsWorking());
}

}  // namespace gearlock
