#include "game/tank/scrap/ProjectileScrapController.h"

#include "engine/net/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/SpriteRenderer.h"
#include "game/core/events/GameEvent.h"
#include "game/core/util/RandomItem.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/ProjectileScrapSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/presentation/effects/BlobShadowCaster.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/tank/belts/BeltSystemManagerSetting.h"
#include "game/tank/scrap/ProjectileBlueprintController.h"
#include "game/tank/scrap/ProjectileBlueprintItemSet.h"
#include "game/tank/tiles/TileEffector.h"

namespace gearlock {

DESCRIBE(ProjectileScrapController) {
  FIELDS(_scrapType, activeScrapSet, heldScrapSet, onGroundScrapSet, onCarryParticle, scrapSprite, midairSprite,
         midairTrail, variationSprites, variationColors, _scrapSpawnedEvent);
  REQUIRED(activeScrapSet, heldScrapSet, onGroundScrapSet);
  OPERATIONS(SetScrapType, OnScrapCarried, OnScrapDropped, OnScrapAirborne, OnScrapLanded, ConveyorDamageOnLanding,
             CheckAndAddTileEffector, ClearEffectors, GetTossed, SpawnToRandomPos, Hide);
  REPLICATED(NetworkedScrapType);
  REPLICATED_WITH_NOTICE(_isHidden, FollowHostHiding);
  REMOTE(RPC_SetNetworkedScrapType, Host, Everyone);
}

namespace {

using Grid = ItemGridPositionManager;

}  // namespace

ProjectileScrapController::ProjectileScrapController() = default;
ProjectileScrapController::~ProjectileScrapController() = default;

Ref<GrabableComponent> ProjectileScrapController::compGrabable() const { return Find<GrabableComponent>(); }

// Making a piece.

Ref<ProjectileScrapController> ProjectileScrapController::GetScrapPrefab() {
  ASSET(ProjectileScrapController, Template, "/ProjectileScrap/BasicScrap");
  return Template();
}

Ref<ProjectileScrapController> ProjectileScrapController::Spawn(const Ref<ProjectileScrapController>& scrapTemplate,
                                                                const Vector3& position, int scrapType,
                                                                const Ref<SceneObject>& parent) {
  if (!Role::IsConnected()) {
    const Ref<Self> piece =
        Copy(scrapTemplate, {.parent = parent, .position = position, .rotation = Quaternion(), .active = false});
    piece->SetScrapType(scrapType);
    piece->SetActive(true);
    return piece;
  }
  if (Role::IsClient()) return {};
  const Ref<NetworkObject> spawned = Matchmaker::Instance->Runner()->Spawn(scrapTemplate, position);
  if (!spawned) {
    Logger::LogWarning("Fail To Spawn Scrap as Network Object: Failed");
    return {};
  }
  const Ref<Self> piece = spawned->Find<Self>();
  piece->RPC_SetNetworkedScrapType(scrapType < 0 ? piece->GetScrapTypeWhenMinus() : scrapType);
  return piece;
}

Ref<ProjectileScrapController> ProjectileScrapController::InstantiateScrap(
    Shared<ItemResourceInstanceData> instanceLocked) {
  const Ref<Self> piece = Copy(GetScrapPrefab());
  if (piece) piece->Init(instanceLocked);
  return piece;
}

void ProjectileScrapController::Init(Shared<ItemResourceInstanceData> instanceLocked) {
  _enemyItemProjectile = instanceLocked;
}

void ProjectileScrapController::OnWake() {
  if (!Find<NetworkObject>()) GetObject().Add<NetworkObject>();
  compGrabable()->SetOnAbsorbed({this, &Self::Absorbed});
}

void ProjectileScrapController::OnEnabled() {
  if (!Role::IsConnected()) InitScrap();
}

void ProjectileScrapController::OnSpawned() {
  // For a peer that was not there to hear the host's call.
  if (*NetworkedScrapType >= 0) RPC_BroadcastNetworkedScrapType();
}

void ProjectileScrapController::RPC_SetNetworkedScrapType(int scrapType) {
  REMOTE_CALL(RPC_SetNetworkedScrapType, scrapType);
  if (!IsSpawned()) return;
  NetworkedScrapType = scrapType;
  RPC_BroadcastNetworkedScrapType();
}

void ProjectileScrapController::RPC_BroadcastNetworkedScrapType() {
  SetScrapType(NetworkedScrapType);
  InitScrap();
}

void ProjectileScrapController::InitScrap() {
  if (activeScrapSet->scraps().Contains(this)) return;
  if (activeScrapSet->ScrapCount() >= MAX_SCRAP_COUNT_LIMIT) {
    if (!IsSpawned())
      Destroy(&GetObject());
    else if (HasStateAuthority())
      Runner()->Despawn(Network());
    return;
  }
  SetScrapType(_scrapType < 0 ? ChooseUsefulType() : _scrapType);
  RaiseIfSet(_scrapSpawnedEvent ? _scrapSpawnedEvent : VariableGetter::GetScrapSpawnTrigger());
  Join(activeScrapSet);
}

int ProjectileScrapController::GetScrapTypeWhenMinus() {
  if (Role::IsConnected()) _scrapType = ChooseUsefulType();
  return _scrapType;
}

/// One that the recipes need and that doesn't lie about yet, else any that they need.
int ProjectileScrapController::ChooseUsefulType() const {
  const List<int> needed = ProjectileBlueprintController::blueprintOnQueueSet()->AllColors();
  if (needed.IsEmpty()) return Random::Current().Range(0, kTypeCount);
  List<int> missing = needed;
  for (const Ref<Self>& piece : activeScrapSet->scraps())
    if (piece) missing.Remove(piece->_scrapType);
  return RandomItem(missing.IsEmpty() ? needed : missing);
}

void ProjectileScrapController::SetScrapType(int scrapType) {
  if (scrapType < 0 || scrapType >= kTypeCount) return;
  _scrapType = scrapType;
  ApplyScrapVisuals();
}

void ProjectileScrapController::ApplyScrapVisuals() {
  if (_scrapType < 0) return;
  const Color color = GetCurrentVariationColor();
  if (scrapSprite) scrapSprite->SetSprite(variationSprites[_scrapType]);
  if (midairSprite) midairSprite->SetColor(color);
  if (midairTrail) midairTrail->SetGradient({{{0, color}, {1, color}}, {{0, 0}, {0.4f, 1}, {1, 0.2f}}});
}

Color ProjectileScrapController::GetCurrentVariationColor() const {
  return _scrapType >= 0 && _scrapType < variationColors.Count() ? variationColors[_scrapType] : Color::White();
}

/// What lies about hides neither heroes nor dangers, and looks carried by nobody.
void ProjectileScrapController::OnLateUpdate() {
  constexpr float kLowestHands = 1;
  if (scrapSprite) scrapSprite->sortingOrder = Position().y < kLowestHands ? -1 : 0;
}

// Carried, thrown and landed.

void ProjectileScrapController::Join(const Ref<ProjectileScrapSet>& set) {
  if (!set->scraps().Contains(this)) set->AddItem(this);
}

void ProjectileScrapController::OnScrapCarried() {
  Join(heldScrapSet);
  onGroundScrapSet->RemoveItem(this);
  if (onCarryParticle) onCarryParticle->SetActive(true);
}

void ProjectileScrapController::OnScrapDropped() {
  heldScrapSet->RemoveItem(this);
  if (onCarryParticle) onCarryParticle->SetActive(false);
}

void ProjectileScrapController::OnScrapAirborne() { onGroundScrapSet->RemoveItem(this); }

void ProjectileScrapController::OnScrapLanded() { Join(onGroundScrapSet); }

void ProjectileScrapController::ConveyorDamageOnLanding() {
  const int damage = BeltSystemManagerSetting::Instance()->conveyorDamageOnDrop +
                     ModifierExtension::GetWholeSum("Conv Belt Slam Damage Addition");
  compGrabable()->ObjectDamageOnLanding({Position().x, 0, Position().z}, damage, this);
}

void ProjectileScrapController::CheckAndAddTileEffector() {
  for (const Ref<TileEffector>& tile : TileEffector::Below(Position())) {
    if (currentEffectors.Contains(tile)) continue;
    currentEffectors.Add(tile);
    tile->OnScrapEnter(this);
  }
}

void ProjectileScrapController::ClearEffectors() {
  List<Ref<TileEffector>> tiles = std::exchange(currentEffectors, {});
  tiles.Reverse();
  for (const Ref<TileEffector>& tile : tiles)
    if (tile) tile->OnScrapExit(this);
}

void ProjectileScrapController::GetTossed() {
  const Vector2Int here = Grid::GetIntGridPositionAt(Position());
  Grid::Cells taken{here};
  for (const Ref<Self>& piece : onGroundScrapSet->scraps())
    if (piece) taken.Add(Grid::GetIntGridPositionAt(piece->Position()));
  const float distance = 5 + ModifierExtension::GetWholeSum("Scrap Reflected Distance Addition");
  if (Vector3 target; Grid::GetRandomEmptyTileWithEpicenter(target, Position(), distance,
                                                            {.allowOnGrabable = true, .exceptions = taken}))
    compGrabable()->TossToPosition(target);
  else
    compGrabable()->TossToRandomPositon({here}, distance);
}

void ProjectileScrapController::SpawnToRandomPos(float optimalDistance) {
  compGrabable()->TossToRandomPositon(optimalDistance);
}

void ProjectileScrapController::FollowHostHiding() {
  if (!HasStateAuthority() && compGrabable()->IsEnabled() == _isHidden) Hide(_isHidden);
}

void ProjectileScrapController::Hide(bool isHidden) {
  if (HasStateAuthority()) _isHidden = isHidden;
  if (scrapSprite) scrapSprite->SetEnabled(!isHidden);
  Find<BoxCollider>()->SetEnabled(!isHidden);
  compGrabable()->SetEnabled(!isHidden);
  if (const Ref<BlobShadowCaster> shadow = FindBelow<BlobShadowCaster>(true)) shadow->SetShadowActive(!isHidden);
  if (!isHidden) return Join(onGroundScrapSet);
  onGroundScrapSet->RemoveItem(this);
  SetPosition({});
}

bool ProjectileScrapController::IsValidAsTarget() { return onGroundScrapSet->scraps().Contains(this); }

// The end.

void ProjectileScrapController::Absorbed() {
  RaiseIfSet(VariableGetter::GetScrapAbsorbedTrigger());
  // Without a session an absorbed item is only switched off, and a long battle would pile them up.
  if (!IsSpawned()) Destroy(&GetObject(), 0);
}

void ProjectileScrapController::OnDisabled() {
  if (const auto card = std::exchange(_enemyItemProjectile, nullptr)) card->EnemyKilled();  // also from a furnace
  ClearEffectors();
  LeaveSets();
}

void ProjectileScrapController::LeaveSets() {
  for (const Ref<ProjectileScrapSet>& set : {activeScrapSet, heldScrapSet, onGroundScrapSet})
    if (set) set->RemoveItem(this);
}

}  // namespace gearlock
