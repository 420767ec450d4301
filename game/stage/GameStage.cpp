#include "game/stage/GameStage.h"

#include "engine/net/NetworkRunner.h"
#include "engine/net/Placing.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/scene/Activity.h"
#include "game/character/CharacterView.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/util/RandomItem.h"
#include "game/data/definitions/GameAssetSetting.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/CutsceneExtension.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/spawn/EnemySpawner.h"
#include "game/gameplay/GameplayManager.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/replication/PlaceShared.h"
#include "game/session/Role.h"
#include "game/stage/GameCharacterManager.h"
#include "game/stage/GameStageData.h"
#include "game/stage/GameStageManager.h"
#include "game/stage/IReferenceHolder.h"
#include "game/stage/StageDataVariable.h"
#include "game/stage/rooms/GameStagePortal.h"
#include "game/stage/weather/WeatherEffectScript.h"
#include "game/tank/belts/BeltSystemManagerSetting.h"
#include "game/tank/belts/ConnectibleObject.h"
#include "game/tank/belts/ConnectibleType.h"

namespace gearlock {

DESCRIBE(GameStage) {
  FIELDS(data, presetBelts, directionalLight, stageEdgeColliders);
  OPERATIONS(ActivateStage, SetWeather, RestoreReferences, TogglePortals, ClearNPCList,
             DespawnNetworkObjectSpawnedList);
}

namespace {

constexpr const char* hierarchyNamePrefabObject = "PrefabObjects";
constexpr const char* hierarchyNamePrefabNPC = "PrefabNPC";

void MeetInTheMiddle(float& low, float& high) {
  if (low > high) low = high = (low + high) / 2;
}

}  // namespace

Ref<GameStage> GameStage::LoadGameStage(const std::string& stageName) {
  return AssetStore::Load<GameStage>(GameAssetSetting::GameStageResourcePath() + "/" + stageName);
}

Ref<GameStage> GameStage::Build(const Ref<GameStage>& stageTemplate, const Ref<SceneObject>& parent) {
  const Ref<GameStage> stage = Copy(stageTemplate, {.parent = parent, .active = false});
  stage->GetObject().SetName(stageTemplate->Name());
  PlaceForAllPeers(stage->GetObject(), "Stage " + stageTemplate->Name());
  stage->SetActive(true);
  return stage;
}

void GameStage::OnEnabled() {
  // First, so that the floor grid is this stage's when belts and enemies are put on it.
  StageDataVariable::Get()->SetCurrentGameStageData(data);
  StageVariable::GetCurrentStageVariable()->SetValue(this);
  StartRoutine(ActivateWithCamera());
}

Routine GameStage::ActivateWithCamera() {
  co_await Until([] { return static_cast<bool>(Camera::Main()); });
  if (GameStageManager::instance) ActivateStage();
}

void GameStage::ActivateStage() {
  if (GameStageManager::currentActiveStage() != this) GameStageManager::SetCurrentActiveStage(this);
  GenerateObjects();
  // A late guest's room may come after the cutscene that plays in it.
  if (CutsceneExtension::IsCutscenePlaying()) TogglePortals(false);
  SpawnNPCs();
  if (data) {
    Light::SetAmbient(data->ambientLight);
    SetWeather(data->weatherEffect);
    InitializeCameraBoundaryData();
    if (!presetBelts.IsEmpty() && BeltSystemManagerSetting::Instance()->isSpawnConveyorFromTileInfo)
      ScatterPresetBelts();
  }
  if (GameplayManager::Instance()) {
    SpawnEnemies();
    if (data && data->roomClearMandatory) StartRoutine(RoomLockCoroutine());
  }
  RaiseIfSet(GlobalConstant::instance()->stageDataActivated, data);
  RaiseIfSet(GlobalConstant::instance()->stageActivated, this);
}

void GameStage::OnDisabled() {
  RaiseIfSet(GlobalConstant::instance()->stageDeactivated, this);
  RaiseIfSet(GlobalConstant::instance()->stageDataDeactivated, data);
  const Ref<StageVariable> current = StageVariable::GetCurrentStageVariable();
  if (current->Value() && current->Value() != this) return;  // the next one is there already
  current->SetValue(nullptr);
  Light::SetAmbient(Light::kUsualAmbient);
}

// What stands on it.

Ref<SceneObject> GameStage::Folder(const std::string& name) {
  const Ref<SceneObject> folder = GetObject().FindChild(name);
  return folder ? folder : NewObject(name, &GetObject());
}

void GameStage::ValidateHierarchy() {
  for (const char* name : {hierarchyNamePrefabObject, hierarchyNamePrefabNPC, "NonPrefabObjects", "Colliders"})
    Folder(name);
}

void GameStage::RestoreReferences() {
  for (const Ref<IReferenceHolder>& holder : GetObject().FindAllBelow<IReferenceHolder>(true))
    holder->InstallReference();
}

void GameStage::Place(const Ref<SceneObject>& original, const Vector3& position, const Quaternion& rotation,
                      const Vector3& scale) {
  const Ref<SceneObject> object = PlaceShared(original, Folder(hierarchyNamePrefabObject), position, rotation);
  if (!object) return;
  object->SetLocalScale(scale);
  if (const auto shared = object->Find<NetworkObject>(); shared && shared->IsValid()) AddNetworkSpawnToList(shared);
}

void GameStage::GenerateObjects() {
  if (std::exchange(isObjectInstantiated, true)) return Logger::Log("WARNING : instantiating stage obejct twice");
  ValidateHierarchy();
  if (!data) return;
  for (const StageObject& prop : data->stageObjects)
    if (prop._template) Place(prop._template, prop._position, {}, prop._scale);
}

void GameStage::ScatterPresetBelts() {
  if (Role::IsClient()) return;
  List<Vector3> places;
  for (const TileInformation& tile : data->tileInformations)
    if (tile.type == GlobalConstant::instance()->tileTypePossibleConvPos)
      places.Add(ItemGridPositionManager::GetWorldPositionByGrid(tile.pos));

  for (const ConnectibleStock& stock : presetBelts) {
    for (int i = 0; i < stock.num; ++i) {
      if (places.IsEmpty()) places = ItemGridPositionManager::GetRandomEmptyTilePosition(1, {});
      if (places.IsEmpty()) return Logger::Log("NO POSSIBLE SOLUTION FOR SPAWN");
      const Vector3 place = RandomItem(places);
      places.Remove(place);
      SceneObject& belt = stock.template_->GetRandomTemplate()->GetObject();
      Place(&belt, place, belt.Rotation(), belt.LocalScale());
    }
  }
}

void GameStage::DespawnNetworkObjectSpawnedList() {
  if (!Role::IsHost()) return;
  for (const Ref<NetworkObject>& object : List(networkObjectSpawnedList))
    if (object && object->IsValid()) object->Runner()->Despawn(object);
}

void GameStage::SetWeather(Ref<SceneObject> weather) {
  const Ref<SceneObject> container = Folder("weatherContainer");
  for (const Ref<SceneObject>& old : container->Children()) Destroy(old);
  if (!weather) return;
  const Ref<SceneObject> made =
      Copy(weather, {.parent = container, .position = container->Position(), .rotation = Quaternion()});
  for (const Ref<WeatherEffectScript>& effect : made->FindAllBelow<WeatherEffectScript>())
    effect->ActivateWeatherEffect(this);
}

Ref<Light> GameStage::GetDirectionalLight() const {
  if (directionalLight) return directionalLight;
  for (const Ref<Light>& light : SceneManager::FindAll<Light>())
    if (light->kind == LightKind::Directional) return light;
  return {};
}

// The camera.

void GameStage::InitializeCameraBoundaryData(std::optional<float> camYOverride,
                                             std::optional<float> orthoSizeOverride) {
  const Ref<Camera> camera = Camera::Main();
  if (!camera || !data) return;
  const Vector3 view = camera->GetObject().Forward();
  const float sinPitch = -view.y, cosPitch = view.XZ().Length();
  if (sinPitch <= 0) return;  // it doesn't look at the floor

  const float size = orthoSizeOverride.value_or(camera->orthographicSize);
  const Vector2 halfView(size * camera->Aspect(), size / sinPitch);
  const Vector2 shift(0, camYOverride.value_or(camera->Position().y) * cosPitch / sinPitch);
  bottomLeftStageCamera = data->bottomLeftCameraBoundary.XZ() + halfView - shift;
  topRightStageCamera = data->topRightCameraBoundary.XZ() - halfView - shift;
  MeetInTheMiddle(bottomLeftStageCamera.x, topRightStageCamera.x);
  MeetInTheMiddle(bottomLeftStageCamera.y, topRightStageCamera.y);
}

Vector3 GameStage::GetStageCameraPositionCorrection(Vector3 cameraPosition, std::optional<float> camYOverride,
                                                    std::optional<float> orthoSizeOverride) {
  if (!data) return cameraPosition;
  InitializeCameraBoundaryData(camYOverride, orthoSizeOverride);
  return {Clamp(cameraPosition.x, bottomLeftStageCamera.x, topRightStageCamera.x), cameraPosition.y,
          Clamp(cameraPosition.z, bottomLeftStageCamera.y, topRightStageCamera.y)};
}

// Enemies and portals.

void GameStage::SpawnEnemies() {
  const List<Ref<EnemySpawner>> spawners = GetObject().FindAllBelow<EnemySpawner>();
  int id = 0;
  for (const Ref<EnemySpawner>& spawner : spawners)
    for (EnemySpawnerData& entry : spawner->getSpawnData()) entry.SetSpawnerId(id++);
  for (const Ref<EnemySpawner>& spawner : spawners) spawner->Spawn(false);
}

/// A client's enemies are mirrors and tell it of no deaths, so only the host's portals lock.
Routine GameStage::RoomLockCoroutine() {
  if (Role::IsClient()) co_return;
  _enemiesToClear = 0;
  for (const Ref<EnemySpawner>& spawner : GetObject().FindAllBelow<EnemySpawner>()) {
    for (EnemySpawnerData& entry : spawner->getSpawnData()) {
      _enemiesToClear += !entry.isRespawning;
      entry.onKilled += {this, [this] { --_enemiesToClear; }};
    }
  }
  if (_enemiesToClear < 1) co_return;

  Activity lock(*this);
  for (const Ref<GameStagePortal>& portal : Portals())
    lock.Set(portal.Get(), &GameStagePortal::portalActiveFlag, false);
  co_await Until([this] { return _enemiesToClear < 1; });
}

List<Ref<GameStagePortal>> GameStage::Portals() const { return GetObject().FindAllBelow<GameStagePortal>(true); }

void GameStage::TogglePortals(bool isActive) {
  for (const Ref<GameStagePortal>& portal : Portals()) portal->SetActive(isActive);
}

// Figures.

void GameStage::SpawnNPCs() {
  npcDict.Clear();
  for (const StageNPC& npc : data ? data->stageNPCs : List<StageNPC>()) {
    if (!npc._template) continue;
    npcDict.Set(npc._template->Name(), Copy(npc._template, {.parent = Folder(hierarchyNamePrefabNPC),
                                                            .position = npc._position,
                                                            .rotation = Quaternion::Euler(0, npc._YRotation, 0)}));
  }
  for (const Ref<CharacterView>& hero : VariableGetter::GetActiveGameCharacterSet()->items)
    if (hero && !npcDict.Get(hero->Name())) npcDict.Set(hero->Name(), &hero->GetObject());
}

bool GameStage::TryGetNPC(const std::string& name, Ref<SceneObject>& npc) const {
  npc = npcDict.Get(name);
  return static_cast<bool>(npc);
}

Ref<SceneObject> GameStage::AddNPC(const Ref<SceneObject>& npcTemplate, int id) {
  const Ref<SceneObject> npc = Copy(npcTemplate, {.parent = Folder(hierarchyNamePrefabNPC), .position = Vector3()});
  npc->SetName(GameCharacterManager::FormatObjectName(npcTemplate->Name(), id));
  return npcDict.Set(npc->Name(), npc);
}

void GameStage::AddExistingNPC(const Ref<SceneObject>& npc, int id) {
  const std::string name = GameCharacterManager::FormatObjectName(npc->Name(), id);
  if (!npcDict.Get(name)) npcDict.Set(name, npc);
}

}  // namespace gearlock
