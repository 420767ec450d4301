/*
 * Mirrors a projectile's pose, picture and colours through one replicated record. The components
 * are looked up when a view is cached, and each sync then pairs every field of the record with the
 * property it stands for.
 */
#include "game/replication/mirrors/AmmoViewNetwork.h"

#include "engine/net/Describe.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/gameplay/items/ItemColorView.h"

namespace gearlock {

DESCRIBE(AmmoViewNetwork) { REPLICATED(State); }

void AmmoViewNetwork::CacheComponents(SceneObject& view) {
  _renderer = view.FindBelow<SpriteRenderer>(true);
  _picker = view.FindBelow<AtlasPicker>(true);
  _colorView = view.FindBelow<ItemColorView>(true);
}

void AmmoViewNetwork::Sync(SceneObject& view) {
  // The sprite is read straight from the renderer below, so without one nothing is mirrored, not
  // even the position.
  if (!_renderer) return;
  MirrorRecord(State, [&](NetworkAmmoState& state) {
    Mirror(state.position, &view, aspect::Position);
    Mirror(state.rotation, &view, aspect::Angles);
    Mirror(state.scale, &view, aspect::Scale);
    MirrorSprite(state.spriteName, _renderer->GetSprite(), _picker);
    Mirror(state.color, _renderer, aspect::Tint);
    // The picture's own tilt and size are kept apart from those of the whole view above.
    Mirror(state.pictureRotation, ObjectOf(_renderer), aspect::LocalAngles);
    Mirror(state.pictureScale, ObjectOf(_renderer), aspect::Scale);
    Mirror(state.outline, _colorView, Aspect{&ItemColorView::ItemColor, &ItemColorView::SetItemColor});
    Mirror(state.durability, _colorView, Aspect{&ItemColorView::ItemDurability, &ItemColorView::SetItemDurability});
  });
}

}  // namespace gearlock
