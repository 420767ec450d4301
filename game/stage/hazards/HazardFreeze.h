#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "engine/tween/Tween.h"
#include "game/core/Core.h"
#include "game/gameplay/damage/Damage.h"
#include "game/gameplay/grab/IRepairable.h"

namespace engine {
class BoxCollider;
class NavMeshObstacle;
class Sprite;
class SpriteRenderer;
}  // namespace engine

namespace gearlock {

class ChannelableComponent;
class GameEvent;

/// A block of ice. It falls on whatever stands below, blocks the way, and is chipped away by repair.
class HazardFreeze : public NetworkBehaviour, public IDamageSource, public IRepairable {
  ENGINE_CLASS(HazardFreeze, NetworkBehaviour)

 public:
  void Init(Callback<void()> onDestroyed) { _onDestroyed = std::move(onDestroyed); }
  bool IsStanding() const { return isFreezeActive; }
  int Health() const { return currentHealth; }

  /// A client's block never breaks by itself: it waits for the host's.
  void GetDamaged(int damageReceived);
  void TestDamage() { GetDamaged(1); }
  void OnChanelling(Callback<void()> onComplete);
  void FinishRepair() override { GetDamaged(1000); }
  void OnPlayerEnterFixArea(Ref<SceneObject> player);
  void OnPlayerLeaveFixArea(Ref<SceneObject> player);

  Ref<SceneObject> GetGameObject() override { return &GetObject(); }
  DamageSourceType GetSourceType() override { return DamageSourceType::Heavy; }

 private:
  void OnWake() override;
  void OnStart() override;
  void OnLateUpdate() override;
  void SetSolid(bool isSolid);
  void Land();
  void SetHealth(int health);
  void ShowHit();
  void ShowBreak();
  void Break();
  void RPC_GetDamaged();
  void RPC_GetDestroyed();

  std::string _debuffID = "Freeze";
  int maxHealth = 1;                   // before the difficulty's factor
  float changellingDamagingSpeed = 2;  // hits a second
  float shakeDuration = 0.3f, shakePower = 0.3f;
  float fallDuration = 0.3f;
  float delays = 0.3f;         // the most seconds before it falls
  List<int> healthThresholds;  // falling; each has a sprite
  List<Ref<Sprite>> thresholdSprites;
  Ref<SpriteRenderer> targetRenderer;
  Ref<BoxCollider> boxCollider;
  Ref<NavMeshObstacle> walkmapObstacle;
  Ref<SceneObject> effectOnHit, effectOnDead;
  Ref<GameEvent> eventDamaged, eventDestroyed, eventSpawned, eventSpawnAnimationFinish;
  Ref<SceneObject> _soundFixingGO;

  Ref<ChannelableComponent> channelable;
  int _startHealth = 1, currentHealth = 1;
  float changellingDamageCounter = 1;
  bool isFreezeActive = true;
  Tween shakeTween;
  Callback<void()> _onDestroyed;
};

}  // namespace gearlock
