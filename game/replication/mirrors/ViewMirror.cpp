#include "game/replication/mirrors/ViewMirror.h"

#include "engine/net/Describe.h"
#include "engine/net/NetworkRunner.h"
#include "engine/object/CopyName.h"
#include "engine/render/Sprite.h"
#include "game/core/ui/AtlasPicker.h"

namespace gearlock {

DESCRIBE(ViewMirror) { REPLICATED(isInit); }

void ViewMirror::InitForHost(Ref<SceneObject> listened) {
  if (!HasStateAuthority()) return;
  ObjToListen = listened;
  isInit = true;
  if (listened != &GetObject()) {
    GetObject().SetLocalScale(Vector3::Zero());
    for (const Ref<SceneObject>& child : GetObject().Children()) child->SetActive(false);
  }
  if (listened) Step(*listened);  // the values leave with the spawn
}

void ViewMirror::OnSpawned() {
  if (!HasStateAuthority() && isInit) Step(GetObject());
}

void ViewMirror::OnLateUpdate() {
  if (!IsSpawned() || !isInit) return;
  if (!HasStateAuthority()) return Step(GetObject());
  // Values leave once a tick. One that is written in between would be pushed out by any remote call, for nothing.
  const bool isTick = std::exchange(_isTickFrame, false), hasLeft = std::exchange(_hasLeft, _hasLeft || isTick);
  if (ObjToListen && !HasEnded(*ObjToListen)) {
    if (isTick) Step(*ObjToListen);
  } else if (hasLeft) {  // a shot that hits at once is heard by clients too
    Runner()->Despawn(Network());
  }
}

void ViewMirror::Step(SceneObject& view) {
  if (!std::exchange(_hasComponents, true)) CacheComponents(view);
  Sync(view);
}

std::string ViewMirror::NameOf(const Ref<Sprite>& sprite) { return sprite ? OriginalName(sprite->Name()) : ""; }

void ViewMirror::ShowSprite(const Ref<AtlasPicker>& picker, const std::string& name) {
  if (!picker || picker->AssetName() == name) return;
  picker->ChangeSprite(name);
  picker->ApplySprite();
}

}  // namespace gearlock
