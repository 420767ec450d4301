#pragma once
#include "engine/math/Curve.h"
#include "game/tank/devices/Device.h"

namespace engine {
class Image;
class ParticleSystem;
}  // namespace engine

namespace gearlock {

class ItemResourceData;
class ItemResourceView;
class PipeAssembler;

/// Sits on a belt, does something to a projectile that passes its middle, and then rests.
class BeltDevice : public Device {
  ENGINE_CLASS(BeltDevice, Device)

 public:
  float CurrentCooldown() const { return ScaledCooldown(cooldown); }
  bool IsReady() const { return _shown.isReady; }

 protected:
  void OnEnabled() override;

  /// Whether the belt's state lets it work.
  virtual bool CanWork() const { return true; }
  /// False when it has left the item alone, and stays ready.
  virtual bool Process(Ref<ItemResourceView> item) = 0;
  virtual void OnRested() {}
  // On every peer.
  virtual void ShowReady(bool isReady) = 0;
  virtual void ShowWork() = 0;
  /// By the share of the cooldown that is left.
  virtual float Fill(float left) const { return 1 - left; }

  static Ref<ItemResourceView> MakeItem(Ref<ItemResourceData> kind, const Vector3& position);
  /// Where belts wear out.
  void WearBelt() const;

  Ref<PipeAssembler> conveyorBelt;

 private:
  struct Shown {
    float fill = 1;
    bool isReady = true, isResting = false;
    bool operator==(const Shown&) const = default;
    ENGINE_STRUCT(Shown, fill, isReady, isResting)
  };

  void OnUpdate() override;
  void OnItemPassingBelt(Ref<ItemResourceView> itemPassing);
  void Rpc_Worked();
  void SetFill(float fill);

  float cooldown = 0;  // seconds
  List<Ref<Image>> fills;
  Color readyColor, cooldownColor;
  Ref<ParticleSystem> upgradeEffect;
  List<Ref<SceneObject>> positiveRotationArms, negativeRotationArms;
  float maxArmRotation = 35;  // degrees
  Curve armRotationBasedOnFill;

  float t = 0;  // seconds of rest to go
  Shown _shown;
  Replicated<Shown> _hostShown;
};

}  // namespace gearlock
