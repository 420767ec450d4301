#include "game/enemy/EnemyBehaviourManager.h"

#include "engine/object/CopyName.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/character/CharacterView.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/DifficultyVariable.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/EnemySet.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/SetQueries.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/spawn/EnemyFlyIn.h"
#include "game/enemy/spawn/EnemySpawner.h"
#include "game/enemy/spawn/MonsterPool.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/session/Role.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageManager.h"

namespace gearlock {

DESCRIBE(EnemyBehaviourManager) {
  FIELDS(aggroNotifier, _enemyLimitPerKindData);
  OPERATIONS(Begin, Initiate, SpawnEnemyFromBuffer, AddMonsterBuffer, SetTimerToInstantSpawn, KillAllEnemy,
             ToggleAllCustomBehaviours, QuitCutscene);
}

void EnemyBehaviourManager::OnEnabled() {
  VariableGetter::GetSpawnEnemyFromBufferTrigger()->RegisterOnRaise({this, &Self::SpawnUnforced});
  VariableGetter::GetSpawnEnemyFromBufferForceTrigger()->RegisterOnRaise({this, &Self::OnForcedSpawnAsked});
}

void EnemyBehaviourManager::OnDisabled() {
  VariableGetter::GetSpawnEnemyFromBufferTrigger()->UnregisterOnRaise({this, &Self::SpawnUnforced});
  VariableGetter::GetSpawnEnemyFromBufferForceTrigger()->UnregisterOnRaise({this, &Self::OnForcedSpawnAsked});
}

// The budget.

void EnemyBehaviourManager::Begin() {
  if (Role::IsConnected() || TutorialExtension::GetPlayingTutorial().empty()) Initiate();
}

void EnemyBehaviourManager::Initiate() {
  _initiated = true;
  _stageMonsters.Clear();
  if (const Ref<BiomeVariable> biome = BiomeVariable::GetBiome(VariableGetter::GetCurrentBiomeID()->Value()))
    _stageMonsters = biome->GetMonsterSpawnDatas(VariableGetter::GetCurrentSectionID()->Value() - 1);
  _spawnDelay = VariableGetter::GetDifficultyData()->MinimumMonsterSpawnTime();
}

void EnemyBehaviourManager::OnUpdate() {
  if (!_initiated || Role::IsClient()) return;
  const BattleEffectVariable& effects = *BattleEffectVariable::Get();
  const double rate = (VariableGetter::GetDifficultyData()->MonsterDifficultyValue() +
                       effects.GetValueSum("Monster Modifier Addition")) *
                      effects.GetValueProduct("Monster Modifier Multiplier");
  _monsterValueBuffer += Time::Delta() * static_cast<float>(rate);
  lastEnemySpawnCounter += Time::Delta();
  if (_spawnDelay < lastEnemySpawnCounter) SpawnEnemyFromBuffer();

  if (isAttackTicketAvailable) return;
  refreshTimer += Time::Delta();
  isAttackTicketAvailable = refreshTimer >= GlobalConstant::instance()->attackTicketRefreshTime;
}

void EnemyBehaviourManager::SpawnEnemyFromBuffer(bool isForced) {
  const GlobalConstant& constants = *GlobalConstant::instance();
  bool alwaysUpgrade = BattleEffectVariable::Get()->GetBoolValue("Monster Always Upgrade");
  float delay = 0;
  for (const BiomeMonsterSpawnData& monster : GetValidMonster(isForced)) {
    const float upgradeCost = monster.MonsterValue() * (constants.bossEnemyValueMultiplier - 1);
    const bool isBoss = std::exchange(alwaysUpgrade, false) || _monsterValueBuffer >= upgradeCost;
    if (isBoss) _monsterValueBuffer -= upgradeCost;
    StartRoutine(SpawnEnemyWithDelay(monster.MonsterId(), isBoss, delay));
    delay += constants.enemySpawningDelayPerMonster;
    lastEnemySpawnCounter = 0;
  }
}

/// Pays for them. The maximum is tested only between rounds over the candidates.
List<BiomeMonsterSpawnData> EnemyBehaviourManager::GetValidMonster(bool isForced) {
  const GlobalConstant& constants = *GlobalConstant::instance();
  List<BiomeMonsterSpawnData> chosen;
  int before = 0;
  do {
    before = chosen.Count();
    for (const BiomeMonsterSpawnData& monster : _stageMonsters) {
      if (_monsterValueBuffer < monster.MonsterValue() && !(isForced && chosen.IsEmpty())) continue;
      chosen.Add(monster);
      _monsterValueBuffer -= monster.MonsterValue();
    }
  } while (chosen.Count() > before &&
           constants.activeEnemySet->items.Count() + chosen.Count() < constants.enemyMaximumSpawned());
  return chosen;
}

void EnemyBehaviourManager::ReduceBuffer(float amount) {
  if (instance) instance->_monsterValueBuffer -= amount;
}

float EnemyBehaviourManager::GetMonsterValue(const std::string& monsterName) {
  if (instance)
    for (const BiomeMonsterSpawnData& monster : instance->_stageMonsters)
      if (monster.MonsterId() == monsterName) return monster.MonsterValue();
  return 0;
}

void EnemyBehaviourManager::SetTimerToInstantSpawn() {
  lastEnemySpawnCounter = _spawnDelay;
  if (!_stageMonsters.IsEmpty()) _monsterValueBuffer = _stageMonsters.First().MonsterValue();
}

// Boarding.

Routine EnemyBehaviourManager::SpawnEnemyWithDelay(std::string monsterId, bool isBoss, float delay) {
  co_await Seconds(delay);
  SpawnEnemyWithRandomPosition(monsterId, kBoardingPoint, isBoss, true, GlobalConstant::instance()->enemySpawningTime,
                               [] { RaiseIfSet(VariableGetter::GetRandomSpawnTrigger()); });
}

Ref<EnemyBehaviour> EnemyBehaviourManager::SpawnEnemyWithRandomPosition(const std::string& monsterName,
                                                                        Vector3 startPosition, bool isAsBoss, bool,
                                                                        float spawnDelay, Callback<void()> onStart) {
  if (Role::IsClient() || !instance || !instance->IsActiveAndEnabled() || !MonsterPool::Instance) return {};
  const std::string kind = OriginalName(monsterName);
  Vector3 tile;
  if (instance->IsEnemyKindReachLimit(kind) ||
      !ItemGridPositionManager::GetRandomEmptyTilePosition(tile, {.allowOnGrabable = true}))
    return {};

  const Ref<EnemyBehaviour> enemy = MonsterPool::Instance->FetchPooledMonster(kind);
  if (enemy) {
    enemy->SetActive(false);
    NoteEnemySetPerKind(kind, true, enemy);
    enemy->InitializeEnemy();
  }
  NewObject("Fly-in", &instance->GetObject())
      ->Add<EnemyFlyIn>()
      ->Launch({.enemy = enemy,
                .from = startPosition,
                .tile = tile,
                .delay = spawnDelay,
                .isBoss = isAsBoss,
                .onTakeOff = std::move(onStart)});
  return enemy;
}

void EnemyBehaviourManager::NoteEnemySetPerKind(const std::string& kind, bool isActive, Ref<EnemyBehaviour> enemy) {
  List<Ref<EnemyBehaviour>>& enemies = _enemySetPerKind->GetOrAdd(kind);
  enemies.RemoveWhere([&](const Ref<EnemyBehaviour>& each) { return !each || each == enemy; });
  if (isActive) enemies.Add(enemy);
}

int EnemyBehaviourManager::GetEnemyLimit(const std::string& kind) const {
  int limit = DEFAULT_ENEMY_LIMIT_COUNT;
  for (const EnemyLimitPerKindData& entry : _enemyLimitPerKindData)
    if (entry.enemyName == kind) limit = entry.limit;
  return limit;
}

bool EnemyBehaviourManager::IsEnemyKindReachLimit(const std::string& kind) const {
  return members::Living(_enemySetPerKind->Get(kind)).Count() >= GetEnemyLimit(kind);
}

// All who are aboard.

void EnemyBehaviourManager::SubscribeEnemy(Ref<EnemyBehaviour> enemy) {
  if (instance) members::AddOnce(instance->managedEnemies, enemy);
}

void EnemyBehaviourManager::UnsubscribeEnemy(Ref<EnemyBehaviour> enemy) {
  if (instance)
    instance->managedEnemies.RemoveWhere([&](const Ref<EnemyBehaviour>& each) { return !each || each == enemy; });
}

List<Ref<EnemyBehaviour>> EnemyBehaviourManager::ManagedEnemies() {
  return instance ? members::Living(instance->managedEnemies) : List<Ref<EnemyBehaviour>>();
}

void EnemyBehaviourManager::KillAllEnemy() {
  for (const Ref<SceneObject>& tagged : SceneManager::FindAllByTag("Enemy"))
    if (const Ref<EnemyBehaviour> enemy = tagged ? tagged->Find<EnemyBehaviour>() : nullptr)
      enemy->health->Damage(100000, DamageSourceType::Nothing);
}

void EnemyBehaviourManager::NoticeAllEnemy() {
  for (const Ref<EnemyBehaviour>& enemy : ManagedEnemies())
    enemy->senses->NoticeCharacter(GetNearestCharacterFrom(enemy->Position()));
}

Ref<CharacterView> EnemyBehaviourManager::GetNearestCharacterFrom(const Vector3& position) {
  return instance ? VariableGetter::GetActiveGameCharacterSet()->GetNearestCharacterFrom(position) : nullptr;
}

void EnemyBehaviourManager::ToggleAllCustomBehaviours(bool isOn) {
  for (const Ref<EnemyBehaviour>& enemy : ManagedEnemies()) enemy->ToggleCustomBehaviours(isOn);
}

void EnemyBehaviourManager::QuitCutscene() {
  for (const Ref<EnemyBehaviour>& enemy : ManagedEnemies()) enemy->ExitCutscene();
}

void EnemyBehaviourManager::NotifyAggro(Ref<EnemyBehaviour> enemy) {
  if (!instance || !instance->aggroNotifier || !enemy || enemy->IsOnCutscene()) return;
  Copy(instance->aggroNotifier,
       {.parent = enemy->GetGameObject(), .position = enemy->Position() + Vector3::Up() * AGGRO_NOTIF_FLOATING_OFFSET});
}

bool EnemyBehaviourManager::RequestAttackTicket() {
  if (!instance || !std::exchange(instance->isAttackTicketAvailable, false)) return false;
  instance->refreshTimer = 0;
  return true;
}

// Spawners' cooldowns.

EnemyBehaviourManager::RespawnerData EnemyBehaviourManager::CooldownOf(const EnemySpawnerData& entry) {
  const Ref<GameStage> stage = GameStageManager::currentActiveStage();
  return {entry.spawnerId, stage ? stage->data : nullptr};
}

void EnemyBehaviourManager::ManageRespawn(const EnemySpawnerData& entry) {
  if (!instance || entry.isContinuous || IsRespawning(entry)) return;
  const RespawnerData cooldown = instance->respawnerPool.Add(CooldownOf(entry));
  instance->CallLater(entry.spawnInterval, [cooldown] { instance->respawnerPool.Remove(cooldown); });
}

bool EnemyBehaviourManager::IsRespawning(const EnemySpawnerData& entry) {
  return instance && instance->respawnerPool.Contains(CooldownOf(entry));
}

}  // namespace gearlock
