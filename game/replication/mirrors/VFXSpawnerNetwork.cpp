/*
 * Shows the clients a visual effect that lives on the host. The host sends the effect's path,
 * pose, tint and line points; each client finds the template by that path, copies it under the
 * mirror and switches the copy on and off as the host does. Sync calls ShowEffect before it
 * mirrors tint and line, because on a client these belong to the copy.
 */
#include "game/replication/mirrors/VFXSpawnerNetwork.h"

#include "engine/net/Describe.h"
#include "engine/render/LineRenderer.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/enemy/spawn/EnemySpawnIndicator.h"
#include "game/replication/ProjectileMgrRPC.h"

namespace gearlock {

DESCRIBE(VFXSpawnerNetwork) {
  REPLICATED(HostPosition, HostRotation, HostScale, VFX_Active, HostTint, HostLinePoints, VfxPath, isAura,
             meteor_visual_name, HostCountdown);
}

void VFXSpawnerNetwork::InitForHost(Ref<SceneObject> effect, const std::string& path, bool aura) {
  VfxPath = path;
  isAura = aura;
  if (effect && path.find("TankProjectileMeteor") != std::string::npos)
    if (const auto picture = effect->FindBelow<SpriteRenderer>(true)) meteor_visual_name = NameOf(picture->GetSprite());
  if (const auto mark = effect ? effect->Find<EnemySpawnIndicator>() : nullptr) HostCountdown = mark->Seconds();
  // Comes last, because the base call marks the mirror as ready and takes the first step; path and
  // aura flag must be set by then.
  ViewMirror::InitForHost(effect);
}

void VFXSpawnerNetwork::Sync(SceneObject& view) {
  Mirror(HostPosition, &view, aspect::Position);
  Mirror(HostRotation, &view, aspect::Angles);
  Mirror(HostScale, &view, aspect::WorldScale);
  if (HasStateAuthority())
    Mirror(VFX_Active, &view, aspect::Active);
  else
    ShowEffect();
  const Ref<SceneObject> effect = HasStateAuthority() ? &view : VfxClient;
  if (!effect) return;
  Mirror(HostTint, effect->Find<SpriteRenderer>(), aspect::Tint);
  Mirror(HostLinePoints, effect->Find<LineRenderer>(), Aspect{&LineRenderer::Points, &LineRenderer::SetPoints});
}

void VFXSpawnerNetwork::ShowEffect() {
  // With no relay yet, _shownActive stays empty and the lookup is tried again at the next step.
  // Once made, it is not repeated, even if no template was found.
  if (!_shownActive && ProjectileMgrRPC::Instance) {
    CreateEffect(FindEffectTemplate());
    // Matches the copy, which is made inactive, so an effect that is already on at the host is
    // switched on just below.
    _shownActive = false;
  }
  // Only when the host's word changes: an effect that has played out a little sooner here must not begin again.
  if (!VfxClient || _shownActive == *VFX_Active) return;
  _shownActive = *VFX_Active;
  VfxClient->SetActive(VFX_Active);
  if (const auto mark = VfxClient->Find<EnemySpawnIndicator>(); mark && VFX_Active)
    mark->StartDisplaySpawnDelay(HostCountdown);
}

Ref<SceneObject> VFXSpawnerNetwork::FindEffectTemplate() const {
  const std::string& path = VfxPath;
  if (isAura) return ProjectileMgrRPC::Instance->GetAuraVfx(path);
  if (const Ref<SceneObject> found = ProjectileMgrRPC::FindVfx(path)) return found;
  // The last part of the path is tried as an aura's name: "A/B/Glow" gives "Glow". Without a
  // slash, npos + 1 wraps to 0 and the whole path is used.
  return ProjectileMgrRPC::Instance->GetAuraVfx(path.substr(path.rfind('/') + 1));
}

void VFXSpawnerNetwork::CreateEffect(const Ref<SceneObject>& effectTemplate) {
  if (!effectTemplate) return;
  // The mirror has the whole pose of the host's effect, the template's own turn and size included.
  VfxClient = Copy(effectTemplate, {.parent = &GetObject(), .active = false});
  VfxClient->SetLocalPosition({});
  VfxClient->SetLocalRotation({});
  VfxClient->SetLocalScale(Vector3::One());
  if (!meteor_visual_name->IsEmpty()) ShowSprite(VfxClient->FindBelow<AtlasPicker>(true), *meteor_visual_name);
}

}  // namespace gearlock
