#pragma once
#include "game/core/Core.h"

namespace gearlock {

class CharacterController;
class CharacterPosSynch;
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
  bool TrySnapDropHeldItem(Vector2 direction);
  /// Puts the item down on the target's cell, where it lands at once.
  bool DropAction(Vector3 target);
  bool DropAction(Vector3 target, Vector3& droppedItemPosition);
  void ThrowToPosition(Vector3 target);
  void ThrowForward();
  /// The argument has no effect.
  void DropToRandomPosition(bool isNearestFirst = false);
  bool RotateCarriedObject(int direction);
  void OnDestroyHeldItem();
  void UpdateArrowVisual();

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
  void ShowTaking(const GrabableComponent& item) const;
  void OnWake() override;
  void OnUpdate() override;
  void OnTriggerEntered(Collider& other) override;
  template <class Send>
  bool LetGo(Send&& send);

  Ref<GrabableComponent> _heldItem;
  bool _isHolding = false;  // outlasts an item that is destroyed in the hand
  Ref<CharacterPosSynch> _characterPosSync;
};

}  // namespace gearlock
