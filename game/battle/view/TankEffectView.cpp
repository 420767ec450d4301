/*
 * Creates a tank's effects on first need and afterwards switches the same copies on and off. Trail
 * and muzzle flash have a field each, while buff effects are found by their buff and others by a
 * name. A new buff effect is also announced through the host's relay.
 */
#include "game/battle/view/TankEffectView.h"

#include "engine/object/Describe.h"
#include "game/battle/buffs/TankBuff.h"
#include "game/replication/ProjectileMgrRPC.h"

namespace gearlock {

DESCRIBE(TankEffectView) {
  FIELDS(VFXParent, MuzzleParent, MoveTrailParent);
  REQUIRED(VFXParent, MuzzleParent, MoveTrailParent);
  OPERATIONS(TankMove, Explosion1Start, Explosion1End, Explosion2Start, Explosion2End, TankShotVFX, DisplayVFX,
             HideVFX);
}

namespace {
constexpr char kFolder[] = "VFX/Tank VFX/";
}

Ref<SceneObject> TankEffectView::LoadEffect(const std::string& name) {
  return AssetStore::Load<SceneObject>(kFolder + name);
}

// Takes the instance by reference, so the copy is kept for the next call. Without an effect to
// copy it stays null, and nothing is shown.
void TankEffectView::Show(Ref<SceneObject>& instance, Ref<SceneObject> effect, Ref<SceneObject> parent) {
  if (!instance && effect) instance = Copy(effect, {.parent = parent});
  if (instance) instance->SetActive(true);
}

void TankEffectView::Hide(Ref<SceneObject> instance) {
  if (instance) instance->SetActive(false);
}

void TankEffectView::TankMove(bool isMoving) {
  Show(_trail, LoadEffect("Prefab_VFX_Wind2"), MoveTrailParent);
  if (_trail) _trail->SetLocalScale(Vector3::One() * 0.5f);
  // The trail stays active itself; its parent decides whether it is seen.
  MoveTrailParent->SetActive(isMoving);
}

void TankEffectView::TankShotVFX() {
  // Ends the earlier flash's wait. With shots at 0 and 0.6 seconds, the old routine would
  // otherwise hide the second flash at 1.0 and not at 1.6.
  _flash.Stop();
  _flash = StartRoutine(Flash());
}

Routine TankEffectView::Flash() {
  Hide(_muzzle);  // a second shot within the second flashes too
  Show(_muzzle, LoadEffect("Prefab_VFX_Muzzle"), MuzzleParent);
  co_await Seconds(1);
  Hide(_muzzle);
}

void TankEffectView::DisplayBuffVFX(Ref<TankBuff> buff) {
  if (!buff || !buff->vfxOnDebuff) return;
  Ref<SceneObject> instance = _buffEffects.Get(buff);
  // Noted before Show, which fills the instance in.
  const bool isNew = !instance;
  Show(instance, buff->vfxOnDebuff, VFXParent);
  // Show worked on a local reference, so a new copy must be stored, or the next call would make
  // another.
  _buffEffects.Set(buff, instance);
  // Only the first display is sent; showing the same copy again isn't.
  if (const auto relay = ProjectileMgrRPC::OnHost(); relay && isNew)
    relay->SpawnVFXNetwork(instance, kFolder + buff->vfxOnDebuff->Name(), false);
}

void TankEffectView::AddVFX(const std::string& vfxID, Ref<SceneObject> effect) {
  // The first effect under an id stays; a later one with that id is ignored.
  if (effect && !_namedEffects.Get(vfxID)) _namedEffects.Set(vfxID, Copy(effect, {.parent = VFXParent}));
}

void TankEffectView::AddVFX(const std::string& effectPath) {
  // The path doubles as the id, so adding it again only shows the copy that is there.
  AddVFX(effectPath, LoadEffect(effectPath));
  DisplayVFX(effectPath);
}

void TankEffectView::DisplayVFX(std::string vfxID) {
  // An unknown id does nothing.
  if (const Ref<SceneObject> instance = _namedEffects.Get(vfxID)) instance->SetActive(true);
}

}  // namespace gearlock
