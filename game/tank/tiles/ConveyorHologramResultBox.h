#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

class ConnectibleObject;
class ConveyorScanStation;
class HologramResultBoxSet;
class PipeAssembler;

/// The cell on which a scan station projects its belt. A cannon keeps its entrance on that side open.
/// The host decides what it shows.
class ConveyorHologramResultBox : public NetworkBehaviour {
  ENGINE_CLASS(ConveyorHologramResultBox, NetworkBehaviour)

 public:
  /// Shows a hologram that runs as this belt does.
  void ActivateBox(Ref<PipeAssembler> belt);
  void DeactivateBox();
  /// On this peer, whatever its role.
  void SetDeActivateBox();
  /// The hologram is as worn as this belt; fresh without one.
  void UpdateConveyorState(Ref<PipeAssembler> source);
  /// None while it shows nothing.
  Ref<PipeAssembler> Hologram() const;

  Ref<ConveyorScanStation> PairedScanStation;

 private:
  void OnWake() override;
  void OnEnabled() override;
  void OnSpawned() override;
  void OnDisabled() override;
  void OnHologramPassed();
  void OnHostChose();
  void Show(int variant);

  List<Ref<ConnectibleObject>> connectibles;  // a fixed belt for each way; its first child is its look
  float animationDuration = 0.5f;
  Ref<SceneObject> baseForm;  // sinks while a hologram shows
  Ref<HologramResultBoxSet> runtimeSetActive;

  Replicated<int> dir{-1};  // among the connectibles
  int _shown = -1;
};

}  // namespace gearlock
