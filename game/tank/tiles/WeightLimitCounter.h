#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/AssetPath.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace gearlock {

class GameEvent;
class WeightLimitTile;
class WeightTileRuntimeSet;

/// The panel that shows the load on the weight-limit tiles nearest to it. One a scene; clients show the host's.
class WeightLimitCounter : public NetworkBehaviour {
  ENGINE_CLASS(WeightLimitCounter, NetworkBehaviour)

 public:
  static constexpr const char* kOverloaded = "!!!";
  static inline GameLocal<Ref<WeightLimitCounter>> Instance;

  /// What the tiles still bear.
  const std::string& Text() const { return _text; }

  void RPC_ShowEjection(Vector3 tilePosition);

  Replicated<Color> tileMatColor;  // the tiles' glow, while it is spawned

 private:
  ASSET(GameEvent, WeightInDanger, "EventTrigger/Gameplay/Trigger_Gameplay_Weight_Danger");

  void OnWake() override { Instance = this; }
  void OnEnabled() override;
  void OnStart() override { TryInitObservedTile(); }
  void OnUpdate() override;
  void OnDisabled() override { Observe(nullptr); }
  void SetPanic(bool isOn);
  void ShareWithPeers();
  void TryInitObservedTile();
  void Observe(Ref<WeightLimitTile> tile);
  void UpdateVisualBasedOnObservedTile();

  Ref<WeightTileRuntimeSet> activeWeightTileSet;
  Ref<Label> tmpText;
  Ref<Image> imageFill;
  Ref<GameEvent> _eventOnEnteringPanicMode, _eventOnExitingPanicMode;

  Ref<WeightLimitTile> observedTile;
  bool isPanic = false;
  float _pulse = 0;
  std::string _text;
  Color _color = Color::White();
  float _fill = 0;
  Replicated<Color> tmpTextColor;  // of the bar too
  Replicated<float> imageFillAmount;
  Replicated<NetworkText<16>> stringtmpText;
};

}  // namespace gearlock
