#include "game/tank/scrap/ScrapAbsorber.h"

#include "engine/animation/Animator.h"
#include "engine/net/Describe.h"
#include "engine/render/Light.h"
#include "engine/render/ParticleSystem.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/SetQueries.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/session/Role.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "game/tank/scrap/ScrapColorQueue.h"

namespace gearlock {

DESCRIBE(ScrapAbsorber) {
  FIELDS(_scrapAbsorbedEvent, absorbEffect, animator, projectileScrapSetOnQueue, voltLight, voltParticles,
         maxLightIntensity, lightBlinkDuration);
  REQUIRED(absorbEffect, animator, voltLight, voltParticles);
  OPERATIONS(AbsorbScrap, OnBlueprintFail, UpdateScrapView);
  REPLICATED(_networkAbsorbed);
  REMOTE(Rpc_RequestAbsorbScrap, Host, Everyone);
  REMOTE(Rpc_BroadcastAbsorbScrap, Host, Everyone);
  REMOTE(Rpc_BroadcastAbsorbColor, Host, Clients);
}

Ref<ScrapAbsorber> ScrapAbsorber::GetNearestActiveAbsorber(const Vector3& epicentrum) {
  return members::Nearest(*_activeScrapAbsorber, epicentrum);
}

Ref<ScrapAbsorber> ScrapAbsorber::GetRandomActiveAborber() { return members::PickOne(*_activeScrapAbsorber); }

void ScrapAbsorber::OnEnabled() {
  WhileEnabled(projectileScrapSetOnQueue->onValueChange, {this, &Self::UpdateScrapView});
  _activeScrapAbsorber->Add(this);
}

void ScrapAbsorber::OnStart() { UpdateScrapView(); }

void ScrapAbsorber::OnDisabled() {
  _activeScrapAbsorber->Remove(this);
  if (voltLight) voltLight->SetActive(false);  // nothing dims it any more
}

// Swallowing.

void ScrapAbsorber::AbsorbScrap(Ref<GrabableComponent> absorbed) {
  if (Role::IsConnected())
    Rpc_RequestAbsorbScrap(absorbed);
  else
    AbsorbScrapAction(absorbed);
}

void ScrapAbsorber::Rpc_RequestAbsorbScrap(Ref<GrabableComponent> absorbed) {
  REMOTE_CALL(Rpc_RequestAbsorbScrap, absorbed);
  _networkAbsorbed = absorbed;
  if (HasStateAuthority()) Rpc_BroadcastAbsorbScrap();
}

void ScrapAbsorber::Rpc_BroadcastAbsorbScrap() {
  REMOTE_CALL(Rpc_BroadcastAbsorbScrap);
  AbsorbScrapAction(*_networkAbsorbed);
}

void ScrapAbsorber::AbsorbScrapAction(Ref<GrabableComponent> absorbed) {
  if (const auto piece = absorbed ? absorbed->FindBelow<ProjectileScrapController>(true) : nullptr)
    projectileScrapSetOnQueue->AddItem({piece->ScrapType(), piece->GetCurrentVariationColor()});
  RaiseIfSet(_scrapAbsorbedEvent ? _scrapAbsorbedEvent : VariableGetter::GetAbsorbedScrapTrigger());
  // Clients hear of the item's end from the item itself.
  if (absorbed && (HasStateAuthority() || !IsSpawned())) absorbed->Absorbed();
  animator->SetTrigger("action");
  absorbEffect->Emit(1);
  UpdateScrapView();
}

void ScrapAbsorber::OnBlueprintFail() { animator->SetTrigger("damaged"); }

// Showing the queue.

void ScrapAbsorber::UpdateScrapView() {
  if (!projectileScrapSetOnQueue) return;
  const List<QueuedScrap>& queue = projectileScrapSetOnQueue->scraps();
  const Color color = queue.IsEmpty() ? Color::White() : queue.First().color;
  ShowQueue(color, !queue.IsEmpty());
  if (HasStateAuthority()) Rpc_BroadcastAbsorbColor(color, !queue.IsEmpty());
}

void ScrapAbsorber::Rpc_BroadcastAbsorbColor(Color currentColor, bool voltOn) {
  REMOTE_CALL(Rpc_BroadcastAbsorbColor, currentColor, voltOn);
  if (!voltOn) projectileScrapSetOnQueue->Clear();  // else a client's light would never go out
  ShowQueue(currentColor, voltOn);
}

void ScrapAbsorber::ShowQueue(const Color& color, bool isFilled) {
  voltParticles->SetActive(isFilled);
  if (!isFilled) return;
  voltLight->SetActive(true);
  voltLight->SetColor(color);
  lightCounter = lightBlinkDuration;
  for (const Ref<ParticleSystem>& sparks : voltParticles->GetObject().FindAllBelow<ParticleSystem>()) {
    sparks->Clear(false);
    sparks->SetColor(color);
    sparks->Play(false);
  }
}

void ScrapAbsorber::OnUpdate() {
  if (!voltLight->GetObject().IsActiveInHierarchy()) return;
  // The flash fades to half, and stays there while scrap is queued.
  const bool isFilled = projectileScrapSetOnQueue && !projectileScrapSetOnQueue->scraps().IsEmpty();
  const float least = isFilled ? lightBlinkDuration / 2 : 0;
  lightCounter = std::max(lightCounter - Time::Delta(), least);
  if (lightCounter <= 0)
    voltLight->SetActive(false);
  else
    voltLight->SetIntensity(lightCounter * maxLightIntensity / lightBlinkDuration);
}

}  // namespace gearlock
