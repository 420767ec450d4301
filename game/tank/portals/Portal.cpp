/*
 * Carries projectiles and heroes between two portals with the same pairID, and lets use break
 * them. Enabled portals share the list activePortals, where a portal looks up its pair afresh each
 * time, and one of them is manager and runs the clock for breaking. The clock only puts a pair
 * under warning; the next passage breaks both ends, and mending one end mends both. Journeys are
 * routines of the entry portal, so disabling it stops them.
 */
#include "game/tank/portals/Portal.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Activity.h"
#include "game/character/CharacterAnimation.h"
#include "game/character/CharacterInput.h"
#include "game/character/CharacterView.h"
#include "game/core/events/GameEvent.h"
#include "game/core/util/RandomItem.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/SetQueries.h"
#include "game/gameplay/items/ItemResourceView.h"
#include "game/presentation/effects/ObjectMaterialController.h"
#include "game/replication/PortalNetwork.h"
#include "game/session/Role.h"
#include "game/tank/portals/PortalFixer.h"

namespace gearlock {

DESCRIBE(Portal) {
  FIELDS(pairID, isBrokenable, itemSpawnPosition, characterAbsorbDuration, characterAppearDuration, itemAbsorbDuration,
         itemAppearDuration);
  FIELDS(_portalBreakEvent, _portalWarningEvent, _portalFixedEvent, _visualMaterialController, animator, portalFixer);
  OPERATIONS(BreakPortals, SetAsBrokenable, OnPortalFixed);
}

void Portal::OnWake() {
  if (portalFixer) portalFixer->Init({this, &Self::OnPortalFixed});
}

void Portal::OnEnabled() {
  activePortals->Add(this);
  AddActiveHandlerSet(this);
  // The first enabling comes before the start, which then makes this call itself; a later enabling
  // has no start to follow, so the search for a manager is repeated by hand.
  if (HasStarted()) OnStart();
}

void Portal::OnStart() {
  if (!activePortals->Any([](const Ref<Portal>& portal) { return portal && portal->isManager; })) SetAsPortalManager();
}

void Portal::OnDisabled() {
  // Dead entries go too, so that the heir picked below is not one of them.
  activePortals->RemoveWhere([this](const Ref<Portal>& portal) { return !portal || portal == this; });
  RemoveActiveHandlerSet(this);
  StopAllRoutines();
  // The routines have just been stopped, the breaking clock among them, so a manager hands its
  // role to the first portal left, which starts a clock of its own.
  if (!std::exchange(isManager, false) || activePortals->IsEmpty()) return;
  if (activePortals->First()->IsActiveAndEnabled() && !activePortals->First()->IsBeingDestroyed())
    activePortals->First()->SetAsPortalManager();
}

void Portal::SetAsPortalManager() {
  isManager = true;
  StartRoutine(BreakNowAndThen());
}

// Only enabled portals are in the list, so a portal whose partner is disabled has no pair.
Ref<Portal> Portal::pairPortal() const {
  for (const Ref<Portal>& other : *activePortals)
    if (other && other.Get() != this && other->pairID == pairID) return other;
  return {};
}

Vector3 Portal::GetItemSpawnPosition() const { return Position() + GetObject().TransformDirection(itemSpawnPosition); }

// Projectiles.

bool Portal::IsAcceptingItemFrom(Vector3 sourceDirection) const {
  // The two directions must cancel out: a portal that faces (1, 0, 0) takes items only from (-1,
  // 0, 0).
  return !isBroken && pairPortal() && (sourceDirection + GetObject().Forward()).Length() < 0.0001f;
}

void Portal::AddItemResources(Ref<ItemResourceView> item) {
  // An item already held is ignored, or a second journey would start for it.
  if (!members::AddOnce(managedItem, item)) return;
  item->AssignItemToHandler(this);
  if (const Ref<Portal> exit = pairPortal())
    StartRoutine(TransportItem(item, exit));
  else
    item->TossByDirection(GetObject().Forward() * GlobalConstant::instance()->gridSize);
}

void Portal::RemoveItemResource(Ref<ItemResourceView> item) {
  if (managedItem.Remove(item)) item->RemoveHandler(this);
}

// Lifts the item on the toss curve into this portal while it shrinks, then moves it to the exit,
// where it grows during its toss.
Routine Portal::TransportItem(Ref<ItemResourceView> item, Ref<Portal> exit) {
  const Ref<GlobalConstant> rules = GlobalConstant::instance();
  const Vector3 start = item->Position();
  for (float time = 0; time < itemAbsorbDuration; time += Time::Delta()) {
    const float share = time / itemAbsorbDuration;
    item->SetPosition(Lerp(start, GetItemSpawnPosition(), share) +
                      Vector3::Up() * rules->itemResTossHeight * rules->itemResTossCurve.Evaluate(share));
    item->GetObject().SetLocalScale(Vector3::One() * (1 - share));
    co_await NextFrame();
    // Either may have been destroyed during the wait, so both are checked before the next use.
    if (!item || !exit) co_return;
  }

  item->SetPosition(exit->GetItemSpawnPosition());
  // Lands just past the edge of the exit's cell: with gridSize 1, 0.8 from its centre.
  item->TossToPosition(exit->Position() + exit->GetObject().Forward() * (rules->gridSize / 2 + 0.3f));
  AnnounceTransport();
  co_await Grow(&item->GetObject(), itemAppearDuration);
}

Routine Portal::Grow(Ref<SceneObject> object, float seconds) {
  for (float time = 0; time < seconds && object; time += Time::Delta()) {
    object->SetLocalScale(Vector3::One() * (time / seconds));
    co_await NextFrame();
  }
  // The last step of the loop stays below full size.
  if (object) object->SetLocalScale(Vector3::One());
}

void Portal::AnnounceTransport() {
  // With a relay the announcement is left to it, and this method neither shows the passage nor
  // wears the portal itself.
  if (const Ref<PortalNetwork> relay = Relay()) return relay->RPCShowTransport();
  ShowTransport();
  WearOut();
}

void Portal::ShowTransport() {
  for (const Ref<Portal>& end : {Ref(this), pairPortal()})
    if (end && end->animator) end->animator->SetTrigger("transport");
  RaiseIfSet(TransportedEvent());
}

// Heroes. Each is carried by the peer that plays it.

void Portal::OnTriggerEntered(Collider& other) {
  if (const Ref<CharacterView> hero = other.Find<CharacterView>()) members::AddOnce(charOnPortal, hero);
}

void Portal::OnTriggerLeft(Collider& other) { charOnPortal.Remove(other.Find<CharacterView>()); }

void Portal::OnUpdate() {
  // Backwards, because a hero who is taken leaves the list inside the loop.
  for (int i = charOnPortal.Count() - 1; i >= 0; --i) {
    const Ref<CharacterView> hero = charOnPortal[i];
    Vector3 way;
    if (!hero || !hero->IsOwnedHere() || !hero->IsInputEnabled() || !hero->CanWalk() ||
        !hero->Input().IsPlayerIntentToMove(way))
      continue;
    // Only a step against the facing counts as walking in; standing by the mouth or moving along
    // it does nothing.
    if (Dot(way, GetObject().Forward()) >= -0.00001f || !pairPortal()) continue;
    if (!Find<Collider>()->Inside().Contains(hero->CharCollider())) continue;  // left while their collider was off
    // Taken out before the journey starts, or the next update could start another.
    charOnPortal.RemoveAt(i);
    StartRoutine(TransportCharacter(hero, pairPortal()));
  }
}

Routine Portal::TransportCharacter(Ref<CharacterView> hero, Ref<Portal> exit) {
  Vector3 target = exit->Position() + exit->GetObject().Forward() * GlobalConstant::instance()->gridSize;
  // The hero keeps their own height, whatever the exit's is.
  target.y = hero->Position().y;
  Activity passage(*this);
  // OnUpdate passes over heroes without input, so no portal takes this one again on the way.
  passage.Set(hero.Get(), &CharacterView::isInputEnabled, false);
  hero->Animation().ShrinkAndGrow(characterAbsorbDuration, characterAppearDuration);
  co_await Seconds(characterAbsorbDuration);
  if (!hero) co_return;

  hero->Warp(target);
  AnnounceTransport();
  co_await Seconds(characterAppearDuration);
}

// Breaking and mending.

Routine Portal::BreakNowAndThen() {
  while (true) {
    // With a delay of 20 and a duration of 10, pairs are picked at 20, 50 and 80 seconds.
    co_await Seconds(GlobalConstant::instance()->portalBrokenDelay);
    BreakPortals(1);
    co_await Seconds(GlobalConstant::instance()->portalBrokenDuration);
  }
}

void Portal::BreakPortals(int amount) {
  // A client's manager runs the clock as well, but its picks end here.
  if (!isManager || Role::IsClient()) return;
  List<Ref<Portal>> candidates =
      members::Where(*activePortals, [](const Portal& portal) { return portal.isBrokenable; });
  for (; amount > 0 && !candidates.IsEmpty(); --amount) {
    const Ref<Portal> chosen = RandomItem(candidates);
    for (const Ref<Portal>& end : {chosen, chosen->pairPortal()}) {
      // Both ends leave the candidates, so an amount of 1 means one pair and no pair is drawn
      // twice.
      candidates.Remove(end);
      if (end) end->SetWarningBroke(true);
    }
  }
}

void Portal::WearOut() {
  if (Role::IsHostOrOffline()) StartRoutine(BreakIfWarned());
}

Routine Portal::BreakIfWarned() {
  co_await Seconds(std::max(characterAppearDuration, itemAppearDuration));  // what has gone through comes out whole
  // Read after the wait, so a warning raised meanwhile still counts. When two passages overlap,
  // the first to finish clears the warning and the second stops here.
  if (!isBrokenWarning) co_return;
  for (const Ref<Portal>& end : {Ref(this), pairPortal()}) {
    if (!end) continue;
    end->SetWarningBroke(false);
    end->SetBrokenVisual(true);
  }
}

void Portal::OnPortalFixed() {
  if (const Ref<Portal> pair = pairPortal()) pair->SetBrokenVisual(false);
  SetBrokenVisual(false);
}

// A relay that isn't spawned counts as none, and the portal then works locally.
Ref<PortalNetwork> Portal::Relay() const {
  const Ref<PortalNetwork> relay = FindAbove<PortalNetwork>();
  return relay && relay->IsSpawned() ? relay : nullptr;
}

void Portal::SetWarningBroke(bool isWarning) {
  // Only a change goes further, so a repeated warning doesn't raise the event again.
  if (std::exchange(isBrokenWarning, isWarning) == isWarning) return;
  if (isWarning) RaiseIfSet(_portalWarningEvent);
  if (_visualMaterialController)
    _visualMaterialController->SetColor("_Color", isWarning ? Color(1, 235 / 255.0f, 4 / 255.0f, 1) : Color::White());
  if (animator) animator->SetBool("warning", isWarning);
}

void Portal::SetBrokenVisual(bool broken) {
  if (std::exchange(isBroken, broken) == broken) return;
  RaiseIfSet(broken ? _portalBreakEvent : _portalFixedEvent);
  if (const Ref<BoxCollider> mouth = Find<BoxCollider>()) mouth->SetEnabled(!broken);
  if (animator) animator->SetBool("broken", broken);
  // With the mouth switched off, heroes noted in it are forgotten and must enter anew.
  if (broken) charOnPortal.Clear();
  if (portalFixer) portalFixer->SetActive(broken);
}

DESCRIBE(PortalBrokenSetter) {}

// Marks each portal less than 1 unit away as breakable, then destroys its own object. If none is
// near it tries again on later updates, as portals may join the list after it, and gives up once
// trial passes 3.
void PortalBrokenSetter::OnUpdate() {
  bool hasFound = false;
  for (const Ref<Portal>& portal : *Portal::activePortals) {
    if (Distance(portal->Position(), Position()) >= 1) continue;
    portal->SetAsBrokenable();
    hasFound = true;
  }
  if (hasFound || ++trial > 3) Destroy(&GetObject());
}

}  // namespace gearlock
