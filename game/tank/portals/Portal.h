#pragma once
#include "game/core/AssetPath.h"
#include "game/tank/belts/IItemResourceHandler.h"

namespace engine {
class Animator;
}

namespace gearlock {

class CharacterView;
class GameEvent;
class ObjectMaterialController;
class PortalFixer;
class PortalNetwork;

/// One end of a pair of portals on the tank's floor; its mouth opens forward. Projectiles and heroes that go in come
/// out in front of the other end. A pair that was warned breaks after its next transport.
class Portal : public IItemResourceHandler {
  ENGINE_CLASS(Portal, IItemResourceHandler)

 public:
  /// One of them is the manager, which warns pairs from time to time.
  static inline GameLocal<List<Ref<Portal>>> activePortals;

  /// None while no other portal has its `pairID`.
  Ref<Portal> pairPortal() const;
  Vector3 GetItemSpawnPosition() const;

  bool IsAcceptingItemFrom(Vector3 sourceDirection) const override;
  void AddItemResources(Ref<ItemResourceView> item) override;
  void RemoveItemResource(Ref<ItemResourceView> item) override;

  /// Warns so many random pairs. Only the manager answers, and not on a client.
  void BreakPortals(int amount);
  void SetAsBrokenable() { isBrokenable = true; }
  void OnPortalFixed();
  /// What is seen and heard at both ends, on this peer.
  void ShowTransport();
  /// After a transport: breaks both ends if they were warned. Does nothing on a client.
  void WearOut();
  bool IsBroken() const { return isBroken; }
  bool IsWarned() const { return isBrokenWarning; }
  void SetWarningBroke(bool isWarning);
  void SetBrokenVisual(bool broken);

 private:
  ASSET(GameEvent, TransportedEvent, "EventTrigger/Gameplay/Trigger_Gameplay_Portal_Enter");

  void OnWake() override;
  void OnEnabled() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnDisabled() override;
  void OnTriggerEntered(Collider& other) override;
  void OnTriggerLeft(Collider& other) override;
  void SetAsPortalManager();
  Routine BreakNowAndThen();
  Routine TransportItem(Ref<ItemResourceView> item, Ref<Portal> exit);
  Routine TransportCharacter(Ref<CharacterView> hero, Ref<Portal> exit);
  Routine Grow(Ref<SceneObject> object, float seconds);
  void AnnounceTransport();
  Routine BreakIfWarned();
  Ref<PortalNetwork> Relay() const;

  int pairID = 0;
  bool isBrokenable = false;
  Vector3 itemSpawnPosition;  // along its own axes
  float characterAbsorbDuration = 0.2f, characterAppearDuration = 0.2f;
  float itemAbsorbDuration = 0.2f, itemAppearDuration = 0.2f;
  Ref<GameEvent> _portalBreakEvent, _portalWarningEvent, _portalFixedEvent;
  Ref<ObjectMaterialController> _visualMaterialController;
  Ref<Animator> animator;
  Ref<PortalFixer> portalFixer;

  List<Ref<ItemResourceView>> managedItem;
  List<Ref<CharacterView>> charOnPortal;
  bool isManager = false;
  bool isBroken = false, isBrokenWarning = false;
};

/// Makes the portal at its place breakable, and is gone.
class PortalBrokenSetter : public Component {
  ENGINE_CLASS(PortalBrokenSetter, Component)

  void OnUpdate() override;

  int trial = 0;  // frames
};

}  // namespace gearlock
