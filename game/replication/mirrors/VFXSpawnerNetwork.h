#pragma once
#include <optional>

#include "game/replication/mirrors/ViewMirror.h"

namespace gearlock {

/// A visual effect of the host. Each client makes its own copy of the effect under the mirror, which carries it along.
class VFXSpawnerNetwork : public ViewMirror {
  ENGINE_CLASS(VFXSpawnerNetwork, ViewMirror)

 public:
  /// `path` is that of a template, or for an aura a name in the relay's lists.
  void InitForHost(Ref<SceneObject> effect, const std::string& path, bool aura);

 private:
  void Sync(SceneObject& view) override;
  void ShowEffect();
  Ref<SceneObject> FindEffectTemplate() const;
  void CreateEffect(const Ref<SceneObject>& effectTemplate);

  Replicated<Vector3> HostPosition, HostRotation, HostScale;
  Replicated<bool> VFX_Active;
  Replicated<Color> HostTint;                // of a sprite on the effect's root
  Replicated<List<Vector3>> HostLinePoints;  // of a line there
  // State and not a call, so that a newcomer sees a lasting effect too.
  Replicated<std::string> VfxPath;
  Replicated<bool> isAura;
  Replicated<NetworkText<64>> meteor_visual_name;
  Replicated<float> HostCountdown;  // seconds, of a mark where somebody will land

  Ref<SceneObject> VfxClient;
  std::optional<bool> _shownActive;  // none until the effect has been looked up
};

}  // namespace gearlock
