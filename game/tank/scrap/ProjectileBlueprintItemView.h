#pragma once
#include "game/core/Core.h"

namespace engine {
class Animator;
class Image;
class Sprite;
}  // namespace engine

namespace gearlock {

class AtlasUIPicker;
class ItemColorView;
class ProjectileBluprintItem;
struct QueuedScrap;

/// One blueprint card: the projectile, and a slot for each piece of scrap that it takes.
class ProjectileBlueprintItemView : public Component {
  ENGINE_CLASS(ProjectileBlueprintItemView, Component)

 public:
  ProjectileBlueprintItemView();
  ~ProjectileBlueprintItemView() override;

  void Init(Shared<ProjectileBluprintItem> blueprint);
  bool IsDataEqual(const Shared<ProjectileBluprintItem>& blueprint) const { return model == blueprint; }
  /// Lights the slots that the recycler's scrap fills, or shows that the recipe can't take it.
  void UpdateInfo(const List<QueuedScrap>& scraps);
  void SetMoving(bool isMoving);
  void Consume();
  void FailAnimation();
  /// Where the card lay when this was first asked.
  Vector2 initialPosition();

  // What a card's mirror reads.
  Ref<Image> IngridientsImage1() const { return ingridientsImage[0]; }
  Ref<Image> IngridientsImage2() const { return ingridientsImage[1]; }
  Ref<Image> EmblemBG1() const { return emblemBG[0]; }
  Ref<Image> EmblemBG2() const { return emblemBG[1]; }
  Ref<Image> IngridientIconImages1() const { return ingridientIconImages[0]; }
  Ref<Image> IngridientIconImages2() const { return ingridientIconImages[1]; }
  Ref<engine::Animator> Animator() const { return _animator; }
  const List<int>& ActivatedIngridients() const { return activatedIngridients; }

  Chain<void(std::string)> onTrigger;  // the animator consumes its triggers before anybody could read them

  Ref<AtlasUIPicker> atlasPicker;
  Ref<ItemColorView> itemColorView;
  List<Ref<Sprite>> ingridientSprites;  // by scrap type

 private:
  void Trigger(const std::string& name);
  void PaintSlot(int slot, const Color& background, const Color& icon, const Color& emblem);

  List<Ref<Image>> ingridientsImage, emblemBG, ingridientIconImages;  // by slot
  Color bgInactiveColor, bgActiveColor;
  Color ingridientBgIdleColor, ingridientBgInsertedColor, ingridientBgInvalidColor;
  Color emblemIdleColor, emblemInsertedColor, emblemInvalidColor;
  Ref<engine::Animator> _animator;

  Shared<ProjectileBluprintItem> model;
  std::optional<Vector2> _initialPosition;
  List<int> activatedIngridients;  // filled slots that have had their animation
};

}  // namespace gearlock
