#include "game/stage/rooms/PortalManager.h"

#include "engine/net/Describe.h"
#include "engine/scene/Activity.h"
#include "game/battle/camera/CameraManager.h"
#include "game/battle/camera/LockedAreaCamera.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/CutsceneExtension.h"
#include "game/gameplay/GameplayManager.h"
#include "game/presentation/transitions/FaderTransitionView.h"
#include "game/session/Role.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageManager.h"
#include "game/stage/rooms/GameStagePortal.h"

namespace gearlock {

DESCRIBE(PortalManager) {
  FIELDS(eventTeleportOutStart, eventTeleportInFinish, isCurrentlyOnCutscene);
  OVERLOAD(Teleport, void(std::string, int, float));
  REPLICATED(Trips, ArrivalPortal, Direction, Room, OpenDoorways);
}

namespace {

constexpr float kWipeTime = 0.2f;

CameraManager& Cameras() { return *GameplayManager::Instance()->cameraManager; }

}  // namespace

Ref<PortalManager> PortalManager::Current() {
  const Ref<GameplayManager> battle = GameplayManager::Instance();
  return battle ? battle->portalManager : nullptr;
}

void PortalManager::Teleport(std::string stageName, int portalID, float delay) {
  Teleport({}, portalID, 0, stageName, delay);
}

void PortalManager::Teleport(Ref<GameStage> targetStage, int portalID, float portalDirection,
                             const std::string& stageName, float delay) {
  if (isInTransition || Role::IsClient()) return;
  const Ref<GameStage> target = targetStage ? targetStage : GameStage::LoadGameStage(stageName);
  if (!target) return LogWarning("Stage Not Found : " + stageName);
  if (IsSpawned()) {
    Trips = ++_tripsFollowed;
    Room = NetworkText<64>(target->Name());
    ArrivalPortal = portalID;
    Direction = portalDirection;
  }
  StartRoutine(TeleportCoroutine(target, portalID, portalDirection, delay));
}

void PortalManager::OnUpdate() {
  if (!IsSpawned() || *Trips == _tripsFollowed || isInTransition || !GameStageManager::currentActiveStage()) return;
  // Who has missed the way out and back stands in a room whose things have gone with the host's.
  const bool hasMissedTrips = int64_t{Trips} - _tripsFollowed > 1;
  _tripsFollowed = Trips;
  if (const Ref<GameStage> target = GameStage::LoadGameStage(Room->Text()))
    StartRoutine(TeleportCoroutine(target, ArrivalPortal, Direction, 0.5f, hasMissedTrips));
}

void PortalManager::OnNetworkTick() {
  const Ref<GameStage> stage = GameStageManager::currentActiveStage();
  if (!HasStateAuthority() || !stage) return;
  List<int> open;
  for (const Ref<GameStagePortal>& portal : stage->Portals())
    if (portal->IsOpen()) open.Add(portal->id);
  if (*OpenDoorways != open) OpenDoorways = open;
}

Routine PortalManager::TeleportCoroutine(Ref<GameStage> target, int portalID, float direction, float delay,
                                         bool buildsAnew) {
  const Ref<FaderTransitionView> fader = *FaderTransitionView::FaderInstance;
  Activity trip(*this);
  trip.Set(this, &Self::isInTransition, true);
  Activity stillCamera(*this);
  CameraManager::StandStillDuring(stillCamera);
  RaiseIfSet(eventTeleportOutStart);
  if (fader) co_await fader->DirectionalFadeOut(kWipeTime, direction);

  GameStageManager::ChangeStageTo(target, buildsAnew);
  co_await PlaceCrew(portalID);
  if (const Ref<GameStagePortal> portal = GetPortalByID(portalID)) portal->onArrival();
  for (float time = 0; time < delay && !CutsceneExtension::IsCutscenePlaying(); time += Time::Delta())
    co_await NextFrame();

  stillCamera.End();
  co_await NextFrame();
  co_await RestoreCamera();
  if (fader) co_await fader->DirectionalFadeIn(kWipeTime, direction);
  trip.End();
  if (!isCurrentlyOnCutscene) RaiseIfSet(eventTeleportInFinish);
}

/// Never for long: the following camera doesn't come to rest while the heroes run.
Routine PortalManager::RestoreCamera() {
  const Ref<SceneObject> stage = GameStageManager::ActiveStageObject();
  const auto isDone = std::make_shared<bool>(false);
  if (const auto arena = stage ? stage->FindBelow<LockedAreaCamera>() : nullptr; arena && arena->activateOnStageEnter) {
    arena->SetOnActivate([isDone] { *isDone = true; });
    Cameras().SetLensrigBlendTime(0);
    arena->ActivateArena();
  } else {
    Cameras().RestoreCameraState(true, [isDone] { *isDone = true; });
  }
  for (float time = 0; !*isDone && time < kWipeTime; time += Time::UnscaledDelta()) co_await NextFrame();
}

Ref<GameStagePortal> PortalManager::GetPortalByID(int portalID) const {
  const Ref<GameStage> stage = GameStageManager::currentActiveStage();
  if (!stage) return {};
  for (const Ref<GameStagePortal>& portal : stage->Portals())
    if (portal->id == portalID) return portal;
  Logger::Log("No portal found");
  return {};
}

Routine PortalManager::PlaceCrew(int portalID) {
  for (int attempt = 0; attempt < 3 && !SpawnPlayersAtPortal(GetPortalByID(portalID)); ++attempt) co_await NextFrame();
}

bool PortalManager::SpawnPlayersAtPortal(Ref<GameStagePortal> portal) {
  const Ref<GameStage> stage = GameStageManager::currentActiveStage();
  if (!stage || !portal) return false;
  for (const Ref<GameStagePortal>& each : stage->Portals()) each->ActivatePortal();
  portal->DeactivatePortal();

  bool areAllPlaced = true;
  int place = 0;
  for (const Ref<CharacterView>& hero : Crew()) {
    const Vector3 position = portal->GetPlayerSpawnPosition(place);
    if (place++ < 2) portal->Receive(hero);  // the second row stands before the doorway
    if (!hero->IsOwnedHere()) continue;
    areAllPlaced &= hero->Warp(position);
    hero->SetDirection(portal->GetObject().Right().XZ());
  }
  if (!areAllPlaced) Logger::Log("warning : spawn player at portal failed");
  return areAllPlaced;
}

}  // namespace gearlock
