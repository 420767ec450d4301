#pragma once
#include "game/data/definitions/BiomeVariable.h"

namespace gearlock {

class CharacterView;
class EnemyBehaviour;
class GameStageData;
struct EnemySpawnerData;

struct EnemyLimitPerKindData {
  std::string enemyName;
  int limit = 0;
  ENGINE_STRUCT(EnemyLimitPerKindData, enemyName, limit)
};

/// Brings boarders onto the tank from a budget that fills during the battle, and knows all who are aboard.
/// The static operations do nothing without a manager.
class EnemyBehaviourManager : public Component {
  ENGINE_CLASS(EnemyBehaviourManager, Component)

 public:
  static constexpr float AGGRO_NOTIF_FLOATING_OFFSET = 3.5f;
  static constexpr int DEFAULT_ENEMY_LIMIT_COUNT = 20;
  static constexpr Vector3 kBoardingPoint{48, -3, 31};  // ahead of the tank
  static inline GameLocal<Ref<EnemyBehaviourManager>> instance;

  // The budget.
  /// Starts it, except in a tutorial.
  void Begin();
  void Initiate();
  /// Spends it on the dearest kinds that it covers. Forced, it buys one kind on credit.
  void SpawnEnemyFromBuffer(bool isForced = false);
  void AddMonsterBuffer(float value) { _monsterValueBuffer += value; }
  static void ReduceBuffer(const std::string& monsterId) { ReduceBuffer(GetMonsterValue(monsterId)); }
  static void ReduceBuffer(float amount);
  float MonsterBuffer() const { return _monsterValueBuffer; }
  /// 0 for a kind that doesn't board in this battle.
  static float GetMonsterValue(const std::string& monsterName);
  void SetTimerToInstantSpawn();

  // Boarding.
  /// The manager is switched off when a tank is destroyed. Nobody boards or hatches after that.
  static bool IsFightOver() { return instance && !instance->IsEnabled(); }
  Routine SpawnEnemyWithDelay(std::string monsterId, bool isBoss, float delay);
  /// The enemy is inactive until it lands on a free cell, a flight after `spawnDelay`. None on a client, without a free
  /// cell, after the fight, and when the kind is unknown or at its limit.
  static Ref<EnemyBehaviour> SpawnEnemyWithRandomPosition(const std::string& monsterName, Vector3 startPosition,
                                                          bool isAsBoss = false, bool useSpawnAnimation = true,
                                                          float spawnDelay = 0, Callback<void()> onStart = {});
  static void NoteEnemySetPerKind(const std::string& kind, bool isActive, Ref<EnemyBehaviour> enemy);
  int GetEnemyLimit(const std::string& kind) const;
  /// Those still in the air count.
  bool IsEnemyKindReachLimit(const std::string& kind) const;

  // All who are aboard.
  static void SubscribeEnemy(Ref<EnemyBehaviour> enemy);
  static void UnsubscribeEnemy(Ref<EnemyBehaviour> enemy);
  static List<Ref<EnemyBehaviour>> ManagedEnemies();
  void KillAllEnemy();
  static void NoticeAllEnemy();
  static Ref<CharacterView> GetNearestCharacterFrom(const Vector3& position);
  void ToggleAllCustomBehaviours(bool isOn);
  void QuitCutscene();
  // Called around cutscenes and at the end of the game. No enemy reacts to them.
  static void DeactivateAllEnemiesAggro() {}
  static void ActivateAllEnemiesAggro() {}
  static void NotifyAggro(Ref<EnemyBehaviour> enemy);
  /// One enemy at a time may start a raid's jump. Asking uses the ticket up.
  static bool RequestAttackTicket();

  // A spawner's killed enemy stays away from its stage for a while.
  static void ManageRespawn(const EnemySpawnerData& entry);
  static bool IsRespawning(const EnemySpawnerData& entry);

 private:
  struct RespawnerData {
    int respawnerId = 0;
    Ref<GameStageData> stage;
    bool operator==(const RespawnerData&) const = default;
  };

  void OnWake() override { instance = this; }
  void OnEnabled() override;
  void OnUpdate() override;
  void OnDisabled() override;
  void SpawnUnforced() { SpawnEnemyFromBuffer(); }
  void OnForcedSpawnAsked(bool) { SpawnEnemyFromBuffer(); }
  List<BiomeMonsterSpawnData> GetValidMonster(bool isForced);
  static RespawnerData CooldownOf(const EnemySpawnerData& entry);

  static inline GameLocal<Map<std::string, List<Ref<EnemyBehaviour>>>> _enemySetPerKind;

  Ref<SceneObject> aggroNotifier;  // an effect that ends itself
  List<EnemyLimitPerKindData> _enemyLimitPerKindData;

  List<Ref<EnemyBehaviour>> managedEnemies;
  List<RespawnerData> respawnerPool;
  List<BiomeMonsterSpawnData> _stageMonsters;  // the dearest first
  bool _initiated = false;
  float _monsterValueBuffer = 0;
  float _spawnDelay = 0, lastEnemySpawnCounter = 0;  // seconds
  bool isAttackTicketAvailable = true;
  float refreshTimer = 0;
};

}  // namespace gearlock
