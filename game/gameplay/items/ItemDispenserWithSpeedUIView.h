#pragma once
#include "engine/math/Curve.h"
#include "game/core/ui/BaseView.h"

namespace engine {
class Rectangle;
}

namespace gearlock {

class FloatVariable;
class ItemResInstanceDataBankVar;
class ItemResourceInstanceData;

/// A dispenser's queue as slots, with a pipe through which the next projectile travels while it loads.
class ItemDispenserWithSpeedUIView : public BaseView {
  ENGINE_CLASS(ItemDispenserWithSpeedUIView, BaseView)

 public:
  /// Redraws the queue, and moves every slot up by one place.
  void AddItemToQueue(Shared<ItemResourceInstanceData> instance);
  /// None shows an empty slot.
  void SetProjectileImage(Ref<Rectangle> target, Shared<ItemResourceInstanceData> instance);
  void Activate() override;
  void Deactivate() override;

 private:
  void OnStart() override;
  void OnUpdate() override;

  Shared<ItemResourceInstanceData> Queued(int place) const;
  Routine Shift();
  void PlaceSlots(float share);

  List<Ref<Rectangle>> imageOnQueue;  // the last shows the next projectile
  Ref<Rectangle> imageOnPipePreview, imageOnPipeBuldge;
  Curve queueItemScale, queueItemYPos;       // by place
  Curve nextItemScale, nextItemBuldgeScale;  // by the share that is loaded
  Color BGColorEmpty, BGColorFilled;
  Ref<ItemResInstanceDataBankVar> nextItemInQueue;
  Ref<FloatVariable> varItemDispenseCounter;
};

}  // namespace gearlock
