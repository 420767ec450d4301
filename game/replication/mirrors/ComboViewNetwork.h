#pragma once
#include "game/replication/mirrors/ViewMirror.h"

namespace gearlock {

class VFXComboView;

struct NetworkComboState {
  bool comboActive = false, child1Active = false, child2Active = false;
  bool warning1Active = false, warning2Active = false;
  bool speedUpParticleActive = false;
  int comboCount = 0;  // peers may speak different languages
  Vector3 textScale;
  float delayBarFill = 0;

  bool operator==(const NetworkComboState&) const = default;
  ENGINE_STRUCT(NetworkComboState, comboActive, child1Active, child2Active, warning1Active, warning2Active,
                speedUpParticleActive, comboCount, textScale, delayBarFill)
};

/// The combo counter, the belts' speed-up particles and the signs that warn of a projectile. Every peer's scene has its
/// own of these; on clients the mirror drives them.
class ComboViewNetwork : public ViewMirror {
  ENGINE_CLASS(ComboViewNetwork, ViewMirror)

 public:
  void Init() { InitForHost(&GetObject()); }

 private:
  void CacheComponents(SceneObject& view) override;
  void Sync(SceneObject& view) override;
  void SyncCounter(NetworkComboState& state);
  void SyncWarnings(NetworkComboState& state);

  Ref<VFXComboView> _vfxComboView;  // unless the scene has a controller
  Replicated<NetworkComboState> State;
};

}  // namespace gearlock
