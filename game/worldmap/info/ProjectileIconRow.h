#pragma once
#include "game/core/Core.h"

namespace engine {
class Image;
class Sprite;
}  // namespace engine

namespace gearlock {

class ItemResourceData;

/// A row of projectiles, each on a plate of its colour. It hides while it has none.
class ProjectileIconRow : public Component {
  ENGINE_CLASS(ProjectileIconRow, Component)

 public:
  using Projectiles = List<Ref<ItemResourceData>>;

  void Show(const Projectiles& projectiles) { Reveal(projectiles, {}, true); }
  /// Those that are not among the ids show as a question mark.
  void Reveal(const Projectiles& projectiles, const List<std::string>& discoveredIds, bool revealsAll);

 private:
  Ref<Image> _slot;  // inactive; copied beside itself, with a picker below
  Ref<Sprite> _unkownSprite;
  List<Ref<Image>> _slots;
};

}  // namespace gearlock
