#pragma once
#include "game/core/Core.h"

namespace gearlock {

class CharacterController;
class CharacterPosSynch;
class GrabableAbsorber;
class GrabableComponent;
class GrabableIndicator;
class GridVisualTester;

/// The character or enemy that a pair of hands belongs to.
class IItemGrabberOwner {
 public:
  virtual ~IItemGrabberOwner() = default;
  virtual Ref<SceneObject> GetTransform() = 0;
};

/// The hands of a character or an enemy. With empty hands, dropping and throwing do nothing and answer false.
class ItemGrabber : public Component {
  ENGINE_CLASS(ItemGrabber, Component)

 public:
  Ref<GrabableComponent> HeldItem() const { return _heldItem; }
  void SetHeldItem(Ref<GrabableComponent> item);
  void SetIndicator(bool isShown);
  void SetPosSync(Ref<CharacterPosSynch> posSync);
  Ref<CharacterPosSynch> PosSync() const { return _characterPosSync; }
  void InitColor(Color color);
  /// The drop cursor, made on first need; none without a template.
  Ref<GridVisualTester> Cursor();

  /// Without a session the item goes below `parent`, or below the carry slot; in one below the networked carry parent.
  void GrabItem(Ref<GrabableComponent> grabbedItem, Ref<SceneObject> parent = {});
  /// Records a grab that the host has decided, without moving the item.
  void NoteGrabbingNearestItem(Ref<GrabableComponent> grabbedItem);
  bool TryToGrabItemOnChild();

  Ref<GrabableComponent> ReleaseItem();
  bool TryDropHeldItem(Vector2 direction);
  void DropHeldItem(Vector2 direction) { TryDropHeldItem(direction); }
  /// The cell in front, if there is ground.
  bool GetDropSnapPosition(Vector2 direction, Vector3& snap) const;
  /// The same, and before a wall or a machine the cell underfoot. A machine that takes the item is fed. Whoever has
  /// just picked something up puts it back where it was.
  bool GetPutDownPosition(Vector2 direction, Vector3& cell) const;
  /// The cell, or one beside it while a friend's belt is being mended there.
  Vector3 SpareMending(const Vector3& cell, Vector2 direction) const;
  /// Where the item lies that the owner is about to pick up.
  void RememberPlace(const Vector3& place);
  bool TrySnapDropHeldItem(Vector2 direction);
  /// Puts the item down on the target's cell, where it lands at once.
  bool DropAction(Vector3 target);
  bool DropAction(Vector3 target, Vector3& droppedItemPosition);
  void ThrowToPosition(Vector3 target);
  void ThrowForward();
  void DropToRandomPosition(bool isNearestFirst = false);
  bool RotateCarriedObject(int direction);
  void OnDestroyHeldItem();
  void UpdateArrowVisual();
  /// The one that takes what is held and that the hero touches or nearly reaches, unless he looks away from it.
  Ref<GrabableAbsorber> MachineToFeed(Vector2 direction, float furthest = 4) const;

  Ref<SceneObject> itemCarrySlot;
  Ref<GridVisualTester> gridVisualTemplate, gridVisualTester;
  Ref<GrabableIndicator> indicator;
  Ref<CharacterController> characterController;
  Ref<IItemGrabberOwner> owner;
  Vector2 charDirection;
  bool autoUpdateGridindicator = true;

  Callback<void()> onDestroyHeldItem;
  Chain<void()> onReceiveTossedItem;
  Chain<void(bool)> OnHoldItem, OnThrowAim;

 private:
  std::optional<Vector3> StationToUse(Vector2 direction) const;
  bool IsFloorMeant(Vector2 direction) const;
  void ShowTaking(const GrabableComponent& item) const;
  Vector3 BesideWhatIsThere(const Vector3& place, Vector2 direction) const;
  void OnWake() override;
  void OnUpdate() override;
  void OnTriggerEntered(Collider& other) override;
  template <class Send>
  bool LetGo(Send&& send);

  /// Until the owner turns or walks.
  struct Origin {
    Vector3 place, stand;
    Vector2 facing;
  };

  Ref<GrabableComponent> _heldItem;
  std::optional<Origin> _origin;
  Ref<GrabableAbsorber> _litMachine;  // where the cursor says that the item goes
  std::optional<Origin> _floorLit;    // likewise, and the last place from which the hero was steered there
  bool _isHolding = false;            // outlasts an item that is destroyed in the hand
  Ref<CharacterPosSynch> _characterPosSync;
};

}  // namespace gearlock
