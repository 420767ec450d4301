#pragma once
#include "game/core/AssetPath.h"
#include "game/core/ui/BaseView.h"

namespace engine {
class Rectangle;
}

namespace gearlock {

class AtlasPicker;
class FloatVariable;
class ItemColorView;
class ItemResourceInstanceData;

/// One icon of a dispenser's queue.
class ItemDispenserUIItemView : public BaseView {
  ENGINE_CLASS(ItemDispenserUIItemView, BaseView)

 public:
  void Invalidate() override;

 private:
  Ref<AtlasPicker> _atlasPicker;
  Ref<ItemColorView> _colorView;
};

/// A dispenser's queue as a column in which icons rise until they meet the one before them.
class ItemDispenserUIView : public BaseView {
  ENGINE_CLASS(ItemDispenserUIView, BaseView)

 public:
  /// A gap in the queue gets no icon.
  void AddItemToQueue(Shared<ItemResourceInstanceData> instance);
  void DispenseItem(Shared<ItemResourceInstanceData> instance);
  Ref<Rectangle> CreateItemOnUI(Shared<ItemResourceInstanceData> instance);
  void Activate() override;
  void Deactivate() override;

 private:
  struct Icon {
    Ref<Rectangle> rectangle;
    float position = 0;  // places that it has risen
  };

  void OnUpdate() override { Reposition(Time::Delta()); }
  void Reposition(float seconds);

  ASSET(SceneObject, ItemTemplate, "/TankBattle/Prefab_Dispenser_Item_UI");

  Ref<Rectangle> itemUIParent;
  Ref<FloatVariable> varConveyorBeltSpeed, varItemDispenserCooldown;

  List<Icon> _icons;  // the oldest first
};

}  // namespace gearlock
