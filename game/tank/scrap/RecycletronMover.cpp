#include "game/tank/scrap/RecycletronMover.h"

#include "engine/animation/Animator.h"
#include "engine/net/Describe.h"
#include "engine/physics/Collider.h"
#include "game/core/util/RandomItem.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/presentation/effects/ObjectMaterialController.h"
#include "game/session/Role.h"
#include "game/tank/scrap/ScrapAbsorber.h"

namespace gearlock {

DESCRIBE(RecycletronMover) {
  FIELDS(recyclertron, _animator, _lid, maxCraftBeforeMove);
  REQUIRED(recyclertron, _animator, _lid);
  OPERATIONS(ActivateRandomRecyclertron, SetRecyclertronActive);
  REPLICATED_WITH_NOTICE(_isActiveOnHost, OnHostChose);
  REPLICATED_WITH_NOTICE(_wayToNextOnHost, OnHostChose);
}

void RecycletronMover::OnEnabled() {
  if (Role::IsHostOrOffline()) activeRecycletronMover->Add(this);
  moveCounter = 0;
}

void RecycletronMover::OnStart() {
  Show();
  ActivateRandomRecyclertron();
}

void RecycletronMover::OnUpdate() {
  constexpr float kOpening = 1;  // seconds
  if (_dueSince) MoveOnceFed();
  if (moveCounter == 1 && !_next && IsManager() && Time::NowExact() - _movedAt > kOpening) WarnBeforeLast();
  const Ref<ScrapAbsorber> open = IsWorking() ? nullptr : ScrapAbsorber::GetNearestActiveAbsorber(Position());
  if (open) _lid->SetRotation(Quaternion::LookRotation(open->Position() - Position()));
}

void RecycletronMover::OnDisabled() {
  activeRecycletronMover->Remove(this);
  _dueSince.reset();
}

bool RecycletronMover::IsManager() const { return activeRecycletronMover->IndexOf(this) == 0; }

void RecycletronMover::ActivateRandomRecyclertron() {
  if (!IsManager()) return;
  if (--moveCounter > 0) return;
  if (!_dueSince) _dueSince = Time::NowExact();
  MoveOnceFed();
}

/// What has been thrown at an open recycler still goes in.
void RecycletronMover::MoveOnceFed() {
  constexpr float kLongest = 1.5f;  // seconds: others may go on throwing
  const bool isAwaited = activeRecycletronMover->Any([](const Ref<RecycletronMover>& spot) {
    const Ref<ScrapAbsorber> recycler = spot->IsWorking() ? spot->Find<ScrapAbsorber>() : nullptr;
    return recycler && recycler->IsAwaitingThrow();
  });
  if (isAwaited && Time::NowExact() - *_dueSince < kLongest) return;
  _dueSince.reset();
  MoveOn();
}

void RecycletronMover::MoveOn() {
  moveCounter = Random::Current().Range(1, maxCraftBeforeMove + 1);
  if (!_next || !activeRecycletronMover->Contains(_next)) _next = DrawNext();
  for (const Ref<RecycletronMover>& spot : *activeRecycletronMover) {
    spot->SetRecyclertronActive(spot == _next);
    spot->SetWayToNext({});
  }
  _next = {};
  _movedAt = Time::NowExact();
}

Ref<RecycletronMover> RecycletronMover::DrawNext() {
  List<Ref<RecycletronMover>> rested = *activeRecycletronMover;
  rested.RemoveWhere([](const Ref<RecycletronMover>& spot) { return spot->IsWorking(); });
  return rested.IsEmpty() ? nullptr : RandomItem(rested);
}

void RecycletronMover::WarnBeforeLast() {
  _next = DrawNext();
  for (const Ref<RecycletronMover>& spot : *activeRecycletronMover)
    if (_next && spot->IsWorking()) spot->SetWayToNext(_next->Position() - spot->Position());
}

void RecycletronMover::SetRecyclertronActive(bool isOn) {
  isCurrentlyActive = isOn;
  if (HasStateAuthority()) _isActiveOnHost = isOn;
  Show();
}

void RecycletronMover::SetWayToNext(const Vector3& way) {
  if (HasStateAuthority()) _wayToNextOnHost = way;
  _animator->SetBool("closesNext", way != Vector3());
  if (way != Vector3()) _lid->SetRotation(Quaternion::LookRotation(way));
}

void RecycletronMover::OnHostChose() {
  if (!HasStateAuthority()) SetWayToNext(_wayToNextOnHost);
  SetRecyclertronActive(HasStateAuthority() ? isCurrentlyActive : _isActiveOnHost.Get());
}

void RecycletronMover::Show() {
  for (const Ref<Component>& part :
       List<Ref<Component>>{recyclertron, recyclertron->Find<BoxCollider>(), recyclertron->Find<ScrapAbsorber>(),
                            recyclertron->Find<ObjectMaterialController>()})
    if (part) part->SetEnabled(IsWorking());
  _animator->SetBool("active", IsWorking());
}

}  // namespace gearlock
