#pragma once
#include "game/tank/devices/BeltDevice.h"

namespace gearlock {

class AtlasPicker;
class ConnectibleDirection;
class GameEvent;

/// Throws out copies of a passing projectile, and wears its belt by it.
class ModifierObjectProjectileSplitterController : public BeltDevice {
  ENGINE_CLASS(ModifierObjectProjectileSplitterController, BeltDevice)
  void OnWake() override { RefreshDurability(); }
  void OnEnabled() override;
  void RefreshDurability();
  bool CanWork() const override;
  bool Process(Ref<ItemResourceView> item) override;
  void SplitToSides(Ref<ItemResourceData> kind, const Vector3& from) const;
  void OnRested() override;
  float Fill(float left) const override { return left; }
  void ShowReady(bool isReady) override;
  void ShowWork() override;

  Ref<GameEvent> eventOnUpgrade, eventOnReady;
  Ref<ItemResourceData> overrideItemData;       // else what the passing one began as
  List<Ref<SceneObject>> spawnSource;           // the last active one; else where the passing one is
  List<Ref<AtlasPicker>> _spawnedAtlasPickers;  // shown while it is ready
  bool isSpawnToPassingItemPosition = false;
  WiredEvent<> onSplitPerformed;
  int _numberOfUseBeforeBreaking = 1;
  bool isSplitToAllDirection = false;  // to each of _allDirections that the belt doesn't use
  List<Ref<ConnectibleDirection>> _allDirections;

  int _currentDurability = 0;
};

}  // namespace gearlock
