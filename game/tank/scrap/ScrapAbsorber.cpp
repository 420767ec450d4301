#include "game/tank/scrap/ScrapAbsorber.h"

#include "engine/animation/Animator.h"
#include "engine/net/Describe.h"
#include "engine/render/Light.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/SpriteRenderer.h"
#include "game/character/CharacterController.h"
#include "game/character/CharacterView.h"
#include "game/character/aim/Throwing.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/ProjectileScrapSet.h"
#include "game/data/registry/SetQueries.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/modifier/ModifierController.h"
#include "game/session/Role.h"
#include "game/tank/scrap/ProjectileBlueprintController.h"
#include "game/tank/scrap/ProjectileBlueprintItemSet.h"
#include "game/tank/scrap/ScrapColorQueue.h"

namespace gearlock {

DESCRIBE(ScrapAbsorber) {
  FIELDS(_scrapAbsorbedEvent, absorbEffect, animator, projectileScrapSetOnQueue, voltLight, voltParticles, _call,
         _throwSign, maxLightIntensity, lightBlinkDuration);
  REQUIRED(absorbEffect, animator, voltLight, voltParticles);
  OPERATIONS(AbsorbScrap, OnBlueprintFail, UpdateScrapView);
  REPLICATED(_networkAbsorbed, _networkComingIn);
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

void ScrapAbsorber::OnDisabled() { _activeScrapAbsorber->Remove(this); }

// Swallowing.

void ScrapAbsorber::AbsorbScrap(Ref<GrabableComponent> absorbed) {
  const auto piece = absorbed ? absorbed->FindBelow<ProjectileScrapController>(true) : nullptr;
  if (piece && IsEarly(*piece)) {
    _early.Add(piece);
    piece->Hide(true);
  } else if (Role::IsConnected()) {
    Rpc_RequestAbsorbScrap(absorbed);
  } else {
    AbsorbScrapAction(absorbed);
  }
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
  if (const auto piece = absorbed ? absorbed->FindBelow<ProjectileScrapController>(true) : nullptr) {
    GrabableAbsorber::scrapSetOnHeld()->RemoveItem(piece);  // a slam puts it in straight from the hands
    _comingIn.Remove(piece);
    projectileScrapSetOnQueue->AddItem({piece->ScrapType(), piece->GetCurrentVariationColor()});
  }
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

bool ScrapAbsorber::IsUseless(const GrabInteractible& thing) {
  const Ref<ProjectileScrapController> scrap = thing.Find<ProjectileScrapController>();
  const Ref<ScrapAbsorber> recycler = scrap ? GetNearestActiveAbsorber(thing.Position()) : nullptr;
  return recycler && !recycler->FitsARecipe(scrap->ScrapType());
}

bool ScrapAbsorber::FitsARecipe(const Ref<GrabableComponent>& item) const {
  const auto piece = item ? item->FindBelow<ProjectileScrapController>(true) : nullptr;
  return !piece || FitsARecipe(piece->ScrapType());
}

bool ScrapAbsorber::Welcomes(const Ref<GrabableComponent>& item) const {
  return FitsARecipe(item) || !ModifierController::FailedItemIDOverrideVariable()->Value().empty();
}

bool ScrapAbsorber::ComesTooLate(const Ref<GrabableComponent>& item, const Vector3& place) {
  constexpr float kReaction = 0.3f;  // seconds
  using Grid = ItemGridPositionManager;
  const Ref<ScrapAbsorber> recycler = GetNearestActiveAbsorber(place);
  const auto piece = item ? item->FindBelow<ProjectileScrapController>(true) : nullptr;
  return recycler && piece && piece->ScrapType() >= 0 &&
         Grid::GetIntGridPositionAt(recycler->Position()) == Grid::GetIntGridPositionAt(place) &&
         !recycler->Welcomes(item) && Time::NowExact() - recycler->_fittedAt[piece->ScrapType()] < kReaction;
}

static bool HasUseFor(int type, const List<QueuedScrap>& scraps) {
  return ProjectileBlueprintController::blueprintOnQueueSet()->Items().Any(
      [&](const auto& recipe) { return recipe->Takes(type, scraps); });
}

List<QueuedScrap> ScrapAbsorber::ScrapAfter(const Pieces& pieces) const {
  const auto& recipes = ProjectileBlueprintController::blueprintOnQueueSet()->Items();
  List<QueuedScrap> scraps = projectileScrapSetOnQueue->scraps();
  for (const Ref<ProjectileScrapController>& piece : pieces) {
    if (!piece) continue;
    const int type = piece->ScrapType();
    const bool isKept = HasUseFor(type, scraps);
    scraps.Add({type, {}});
    // A shot, or trash, takes all that has been swallowed.
    if (!isKept || recipes.Any([&](const auto& recipe) {
          return recipe->recipe.Count() == scraps.Count() && recipe->SlotsFilledBy(scraps);
        }))
      scraps.Clear();
  }
  return scraps;
}

bool ScrapAbsorber::FitsARecipe(int scrapType) const {
  return ProjectileBlueprintController::blueprintOnQueueSet()->Items().IsEmpty() ||
         HasUseFor(scrapType, ScrapAfter(_comingIn));
}

bool ScrapAbsorber::HasEnoughOf(int scrapType) const {
  return !FitsARecipe(scrapType) &&
         ScrapAfter(_comingIn).Any([&](const QueuedScrap& scrap) { return scrap.type == scrapType; });
}

/// Nothing takes it yet, but its signs have promised that it fits after what a friend has thrown in before.
bool ScrapAbsorber::IsEarly(const ProjectileScrapController& piece) const {
  return !HasUseFor(piece.ScrapType(), projectileScrapSetOnQueue->scraps()) &&
         HasUseFor(piece.ScrapType(), ScrapAfter(InFlightHere()));
}

void ScrapAbsorber::TakeEarlyOnes() {
  if (_early.IsEmpty() || (_early.First() && IsEarly(*_early.First()))) return;
  const Ref<ProjectileScrapController> piece = _early.First();
  _early.RemoveAt(0);
  if (piece) AbsorbScrap(piece->compGrabable());
}

ScrapAbsorber::Pieces ScrapAbsorber::InFlightHere() const {
  const Vector2Int own = ItemGridPositionManager::GetIntGridPositionAt(Position());
  return members::Where(ProjectileScrapSet::Variable()->scraps(), [&](const ProjectileScrapController& piece) {
    const Ref<AirborneComponent> flight = piece.Find<AirborneComponent>();
    const std::optional<Vector3> target = flight ? flight->Target() : std::nullopt;
    return target && ItemGridPositionManager::GetIntGridPositionAt(*target) == own;
  });
}

ScrapAbsorber::Pieces ScrapAbsorber::ComingIn() const {
  Pieces pieces = InFlightHere();
  pieces.AddRange(_early);
  return pieces;
}

List<int> ScrapAbsorber::TypesOnTheirWay() {
  Pieces pieces = GrabableAbsorber::scrapSetOnHeld()->scraps();
  for (const Ref<ScrapAbsorber>& recycler : *_activeScrapAbsorber)
    if (recycler) pieces.AddRange(recycler->ComingIn());
  List<int> types;
  for (const Ref<ProjectileScrapController>& piece : pieces)
    if (piece) types.Add(piece->ScrapType());
  return types;
}

bool ScrapAbsorber::IsComingIn(const GrabInteractible& thing) {
  const Ref<ProjectileScrapController> piece = thing.Find<ProjectileScrapController>();
  return piece && _activeScrapAbsorber->Any([&](const Ref<ScrapAbsorber>& recycler) {
    return recycler && recycler->_comingIn.Contains(piece);
  });
}

void ScrapAbsorber::LookForThrows() {
  if (IsSpawned() && !HasStateAuthority()) {  // only the host tosses scrap
    _comingIn = *_networkComingIn;
    return;
  }
  _comingIn = ComingIn();
  if (IsSpawned()) _networkComingIn = _comingIn;
}

static Ref<CharacterView> HeroWith(const ProjectileScrapController& piece) {
  const Ref<ItemGrabber> hands = piece.compGrabable()->GetCurrentGrabber();
  return hands && hands->characterController ? hands->characterController->characterView() : nullptr;
}

/// Whether a throw gets there: the one that is being aimed, or else any from where the hands are.
static bool CanThrowInto(const Vector2Int& recycler, const ProjectileScrapController& piece) {
  using Grid = ItemGridPositionManager;
  const Ref<ItemGrabber> hands = piece.compGrabable()->GetCurrentGrabber();
  const Ref<CharacterView> hero = HeroWith(piece);
  if (hero && hero->IsInState("Throwing")) return Grid::GetIntGridPositionAt(hands->Cursor()->Target()) == recycler;
  const Vector2Int start = Grid::GetIntGridPositionAt(hands ? hands->Position() : piece.Position());
  return Throwing::GetThrowDistance(start, recycler) <= Throwing::GetRangeToRecycler();
}

void ScrapAbsorber::CallForScrap() {
  const List<Ref<ProjectileScrapController>>& held = GrabableAbsorber::scrapSetOnHeld()->scraps();
  const Vector2Int own = ItemGridPositionManager::GetIntGridPositionAt(Position());
  bool isCalling = held.IsEmpty();
  int throwers = 0;
  Ref<CharacterView> thrower;
  for (const Ref<ProjectileScrapController>& piece : held) {
    if (!piece || !FitsARecipe(piece->ScrapType())) continue;
    isCalling = true;
    if (piece->ScrapType() >= 0) _fittedAt[piece->ScrapType()] = Time::NowExact();  // a guest may not know it yet
    if (!CanThrowInto(own, *piece)) continue;
    ++throwers;
    thrower = HeroWith(*piece);
  }
  for (const Ref<SceneObject>& part : _call) part->SetActive(isCalling);
  if (!_throwSign) return;
  _throwSign->SetActive(throwers > 0);
  // Where others hold scrap, too, it tells whom it means.
  _throwSign->SetColor(throwers == 1 && held.Count() > 1 && thrower ? thrower->CharacterColor() : Color::White());
}

void ScrapAbsorber::OnUpdate() {
  TakeEarlyOnes();
  LookForThrows();
  CallForScrap();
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
