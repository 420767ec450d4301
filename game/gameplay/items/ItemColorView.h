#pragma once
#include "game/core/ui/BaseView.h"

namespace engine {
class Image;
class MaterialValues;
class SpriteRenderer;
}  // namespace engine

namespace gearlock {

class ItemResourceModel;

/// Outlines a projectile's picture in its element's colour, and lets a durable one shine.
class ItemColorView : public BaseView {
  ENGINE_CLASS(ItemColorView, BaseView)

 public:
  void Init(Shared<ItemResourceModel> model);
  void Invalidate() override;
  Color ItemColor() const { return _color; }
  int ItemDurability() const { return _durability; }
  void SetItemColor(Color color);
  void SetItemDurability(int durability);
  void StopAnimation() { StopAllRoutines(); }

 private:
  void OnEnabled() override { Invalidate(); }
  List<MaterialValues*> Looks() const;

  Ref<SpriteRenderer> _visualSprite;
  Ref<Image> _visualImage;

  Color _color = Color::Clear();
  int _durability = 0;
};

}  // namespace gearlock
