#pragma once
#include "game/core/AssetPath.h"

namespace engine {
class Animator;
class ParticleSystem;
class SpriteRenderer;
}  // namespace engine

namespace gearlock {

class ConnectibleObject;
class ItemResourceInstanceData;

/// The machine where crafted projectiles come out, onto a belt of its own.
class ItemDispenserView : public Component {
  ENGINE_CLASS(ItemDispenserView, Component)

 public:
  /// The one that was enabled first.
  static Ref<ItemDispenserView> GetRandomActiveDispenser();

  void DispenseItem(Shared<ItemResourceInstanceData> itemData);
  /// The cell just past the fixed belts that follow it.
  Vector2Int GetNextEmptyGridPositionAfterStatics() const;
  void SetLightColor(Color color);
  /// Shows where items come out while somebody carries a belt.
  void UpdateExitIndicator();

 private:
  void OnWake() override;
  void OnEnabled() override;
  void OnStart() override { SetLightColor(Color::White().WithAlpha(0)); }
  void OnUpdate() override;
  void OnDisabled() override;
  void Flash(Color sparkColor);

  ASSET(SceneObject, ExitIndicator, "/VFX/DispenserExitIndicator");
  static inline GameLocal<List<Ref<ItemDispenserView>>> activeItemDispenser;

  List<Ref<SpriteRenderer>> lights;
  Ref<ConnectibleObject> thisConnectible;
  Ref<ParticleSystem> voltParticle;

  Ref<Animator> animator;
  List<Ref<SceneObject>> _exitIndicator;
  float lightColorCounter = 0;  // alpha of the lamps
};

}  // namespace gearlock
