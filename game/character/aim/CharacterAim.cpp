/*
 * Starts and stops a hero's throwing and pointing, and draws pings. Both activities are made on
 * first use and kept for later ones, so stopping one that never started does nothing. A ping is a
 * pooled flash plus one lasting mark, which moves to each new place.
 */
#include "game/character/aim/CharacterAim.h"

#include "engine/render/ParticleSystem.h"
#include "game/character/CharacterView.h"
#include "game/character/aim/PointPing.h"
#include "game/character/aim/Pointing.h"
#include "game/character/aim/Throwing.h"
#include "game/core/events/GameEvent.h"
#include "game/core/pool/GlobalPool.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/replication/CharacterPosSynch.h"

namespace gearlock {

CharacterAim::CharacterAim(Ref<CharacterView> hero) : _hero(hero) {}

// Defined here, where Throwing and Pointing are complete types; the header just declares them.
CharacterAim::~CharacterAim() = default;

void CharacterAim::CleanUp() {
  // The mark is an object of its own, made by this class, so it is destroyed here.
  if (_currentActivePing) Destroy(&_currentActivePing->GetObject());
}

void CharacterAim::StartThrowing() {
  if (!_throwingActivity) _throwingActivity = Make<Throwing>(_hero);
  _throwingActivity->StartThrowing();
}

void CharacterAim::StopThrowing() {
  if (_throwingActivity) _throwingActivity->StopThrowing();
}

void CharacterAim::ExitThrow() {
  if (_hero->IsOwnedHere()) RaiseIfSet(VariableGetter::GetPlayerThrowCancelTrigger());  // the others hear it from here
  // Switches the indicator off directly, without relying on the throwing routine to have done so.
  if (const Ref<GridVisualTester> cursor = _hero->itemGrabber()->gridVisualTester)
    cursor->EnableThrowIndicator(false, false);
}

void CharacterAim::StartPointing() {
  if (!_pointingActivity) _pointingActivity = Make<Pointing>(_hero);
  _pointingActivity->StartPointing();
}

void CharacterAim::StopPointing() {
  if (_pointingActivity) _pointingActivity->StopPointing();
}

void CharacterAim::PlacePing(Vector3 place) {
  // Peers are told before anything is drawn, so they get the ping even if no flash can be fetched
  // here.
  if (_hero->SendsToPeers()) _hero->characterPosSynch->RPCPlacePing(_hero->Authority, place);
  const Ref<GlobalPool> pool = *GlobalPool::Instance;
  const Ref<SceneObject> flash = pool ? pool->Fetch("VFX_Ping", "VFX/Battle", 10) : Ref<SceneObject>();
  if (!flash) return;
  flash->FindBelow<PointPing>()->SetColor(_hero->CharacterColor());
  flash->SetPosition(place);

  const Ref<PointPing> mark = CurrentActivePing();
  mark->SetPosition(place);
  mark->SetActive(true);
  if (const Ref<ParticleSystem> particles = mark->FindBelow<ParticleSystem>()) {
    // The mark may still be playing at its former place; stopping first makes it start over.
    particles->Stop();
    particles->Play();
  }
}

Ref<PointPing> CharacterAim::CurrentActivePing() {
  if (!_currentActivePing) {
    ASSET(PointPing, Template, "/VFX/Battle/VFX_Ping Ground");
    // Copied inactive, so it isn't seen uncoloured or at the template's place before PlacePing has
    // put it down.
    _currentActivePing = Copy(Template(), {.active = false});
    _currentActivePing->SetColor(_hero->CharacterColor());
  }
  return _currentActivePing;
}

}  // namespace gearlock
