/*
 * Looks up the sprite of the child "Body" once at start; without such a child, `Body()` stays
 * null.
 */
#include "game/battle/hud/Danger.h"

#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "game/core/util/TransformExtension.h"

namespace gearlock {

DESCRIBE(Danger) {}

void Danger::OnStart() {
  if (const Ref<SceneObject> body = TransformExtension::FindDeepChild(&GetObject(), "Body"))
    _body = body->Find<SpriteRenderer>();
}

}  // namespace gearlock
