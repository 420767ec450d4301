#pragma once
#include <optional>

#include "game/gameplay/damage/Damage.h"
#include "game/tank/belts/IItemResourceHandler.h"
#include "game/tank/belts/NetworkBeltState.h"

namespace engine {
class BoxCollider;
class Material;
class MeshRenderer;
}  // namespace engine

namespace gearlock {

class AirborneComponent;
class GrabableComponent;
class PipeStateChanger;
class PipeView;
class TileEffector;

/// A conveyor belt on one floor cell. It carries items from its input side to its output side and hands them on. Loose
/// ones can be carried, turned and thrown. Belts wear out: fresh, then warned, then broken and slow until repaired.
class PipeAssembler : public IItemResourceHandler, public IDamageSource {
  ENGINE_CLASS(PipeAssembler, IItemResourceHandler)

 public:
  ASSET(GameEvent, GetBreakEvent, "EventTrigger/Gameplay/Trigger_Break_Conveyor");
  ASSET(GameEvent, GetRepairEvent, "EventTrigger/Gameplay/Trigger_Fix_Conveyor");
  ASSET(SceneObject, InteruptVFXPrefab, "/VFX/Intra Tank/VFX_InteruptIntraTankApply");

  // Items. An offset is 0 at the input edge and 1 at the output edge.
  void AddItemResources(Ref<ItemResourceView> item) override;
  void RemoveItemResource(Ref<ItemResourceView> item) override;
  void RemoveItemResource(Ref<ItemResourceView> item, Vector3 tossDirection, bool isToGround);
  void RemoveItemResources(bool isThrowing);
  List<Ref<ItemResourceView>> ManagedItems() const;
  Vector3 GetItemTargetPosition(Ref<ConnectibleDirection> initialDir, Ref<ConnectibleDirection> targetDir,
                                float offset) const;
  float GetItemOffsetFromPosition(Vector3 position) const;
  void SetItemPositionOnBelt(Ref<ItemResourceView> item, float offset) const;
  void SetSpeedMultiplier(float multiplier) { scrollSpeedMultiplier = multiplier; }
  /// Wears the belt as an item would.
  void SimulateItemPassingConveyor() { OnItemPassingConveyor(); }

  // Wear and repair.
  bool IsBreak() const { return _isBreak; }
  bool IsWarning() const { return _isWarningToBreak; }
  bool IsWarningFromInteruption() const { return _isWarningBreakFromInteruption; }
  /// Warned or broken.
  bool IsWorn() const { return _isBreak || _isWarningToBreak; }
  bool IsCharging() const { return isCharging; }
  float GetChargeValue() const { return _currentChargeValue; }
  static float GetChargeMaxValue();
  void SetOnCharge(bool isOnCharge);
  void SetBreak(bool isBreaking);
  void ForceBreak();
  /// A warning from an interruption comes half a second later, with an effect.
  void SetWarningBreak(bool isWarningBreak, bool isFromInteruption);
  void ForceWarningBreak() { SetWarningBreak(true, false); }
  void ReducePower();
  /// One frame of charging.
  void Repair();
  /// From broken back to warned.
  void ForceTemporaryRepair();
  /// Without a source it is fresh again: this mends a belt at once.
  void CopyBreakStateFrom(Ref<PipeAssembler> source);

  // The piece on the floor.
  bool IsStaticConveyor() const { return isStaticConveyor; }
  Ref<ConnectibleObject> CompConnectible() const;
  Ref<GrabableComponent> CompGrabable() const { return compGrabable; }
  ConnectibleConnectionStatus ConnectionStatus() const { return CompConnectible()->ConnectionStatus(); }
  void RandomizeIntakeDirection();
  void GetReflected();
  void ConveyorDamageOnLanding(Vector3 position);
  /// Tells the floor tiles under the belt that it has come, and that it has left.
  void CheckAndAddTileEffector();
  void ClearEffectors();

  // In a session. Items ride, wear comes and belts fly on the host alone.
  NetworkBeltState StateForClients() const;
  void FollowHost(const NetworkBeltState& host);

  // Its surface and lights.
  float currentScrollingSpeed() const;
  void UpdateLightColorBasedOnConnectionStatus(ConnectibleConnectionStatus status);

  Ref<SceneObject> GetGameObject() override { return &GetObject(); }
  DamageSourceType GetSourceType() override { return DamageSourceType::Heavy; }

  WiredEvent<Ref<ItemResourceView>> onItemCentered;
  Chain<void()> OnItemPassingConveyorAction;
  Chain<void()> OnBreakStateChanged;

 private:
  struct Rider {
    Ref<ItemResourceView> item;
    float offset = 0;
  };

  void OnWake() override;
  void OnEnabled() override;
  void OnUpdate() override;
  void OnDisabled() override;
  void OnDestroyed() override;

  int IndexOf(const Ref<ItemResourceView>& item) const;
  float TransportSpeed() const;
  void ManageItemPositionOnBelt();
  /// Returns how often that wears the belt.
  int HandOn(Ref<ItemResourceView> item, float overshoot);
  void OnItemPassingConveyor();

  Routine Interupt();
  void AnnounceRepair();

  void LeaveFloor();
  void OnGrabbed();
  void OnDropped();
  void OnAirborneStarted();
  void OnAirborneLanded();
  void OnAirborneFinished();
  bool IsCarried() const;
  void ManageMidairDamageBoost();
  void InformSetOnChangeGrounded(bool isGrounded);
  void SetInGroundedSets(bool isGrounded);
  void SetCollisions(bool areOn);
  void UpdateColliderSize();

  void FollowHostWear();
  void FollowHostPlace();

  void ScrollSurface();
  void AnimateLights();
  void BreakStateChanged();
  void SetLightColor(Color color);

  bool isStaticConveyor = false;  // fixed to the floor
  Ref<PipeView> pipeView;
  List<Ref<BoxCollider>> colliders;  // one for each direction; made when content gives none
  List<Ref<MeshRenderer>> scrollingTexture, lightRenderer;
  Color colorDefault, colorPowered, colorWarning, colorBroken, colorConflicted;
  float scrollSpeedMultiplier = 1;
  float _surfaceTilesPerCell = 1;  // how often the surface's picture repeats along the belt

  Ref<ConnectibleObject> _compConnectible;
  Ref<AirborneComponent> _compAirborne;
  Ref<GrabableComponent> compGrabable;
  Ref<PipeStateChanger> compStateChanger;
  List<Rider> _riders;  // in order of arrival
  List<Ref<TileEffector>> currentEffectors;
  bool _isOnFloor = true;
  bool isCurrentlyBoosted = false;  // thrown high: lands harder

  float _maxChargeValue = 0, _currentChargeValue = 0;
  int warningDurability = 0;  // items that a warned belt still lets pass
  bool isCharging = false;
  bool _isBreak = false, _isWarningToBreak = false, _isWarningBreakFromInteruption = false;

  Ref<Material> _scrollingMaterialInstance;  // one copy for all of this belt's surfaces
  float _lightPhase = 0;                     // once a second from the pulse colour to the base colour
  Color _baseColor, _shownColor;
  std::optional<NetworkBeltState> _host;  // on a client, what the host's belt is like
};

}  // namespace gearlock
