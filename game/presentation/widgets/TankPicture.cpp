/*
 * Draws a copy of a tank's prefab as part of the UI. Show builds the copy and sorts its sprites,
 * and Paint later draws them in that order.
 */
#include "game/presentation/widgets/TankPicture.h"

#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "game/data/definitions/TankVariable.h"

namespace gearlock {

DESCRIBE(TankPicture) {}

void TankPicture::Show(const TankVariable& tank) {
  if (_tank) Destroy(_tank);
  _parts.Clear();
  const Ref<SceneObject> look = tank.LoadPrefab();
  // Without a prefab the picture stays empty, since the former parts are already cleared.
  if (!look) return;
  _tank = Copy(look);
  _parts = _tank->FindAllBelow<SpriteRenderer>(true);
  for (const Ref<SpriteRenderer>& part : _parts) part->SetEnabled(false);
  // Greatest z comes first: 5 becomes -5 and sorts before 1, which becomes -1, so the sprite at 1
  // is painted over it. Equal depths keep their order.
  const auto nearness = [](const Ref<SpriteRenderer>& part) { return -part->Position().z; };
  std::ranges::stable_sort(_parts, {}, nearness);
  _tank->SetParent(&GetObject(), false);
}

void TankPicture::Paint(Painter& painter) {
  for (const Ref<SpriteRenderer>& part : _parts)
    if (part && part->GetObject().IsActiveInHierarchy()) part->Paint(painter, engine::View());
}

}  // namespace gearlock
