#pragma once
#include "game/tank/belts/IItemResourceHandler.h"

namespace engine {
class Animator;
}

namespace gearlock {

class GameEvent;

/// Bounces the projectiles that come to it two cells on.
class Trampoline : public IItemResourceHandler {
  ENGINE_CLASS(Trampoline, IItemResourceHandler)

 public:
  static const List<Ref<Trampoline>>& Active() { return *_activeTrampolines; }
  static int ActiveTrampolineCount() { return _activeTrampolines->Count(); }

  bool IsAcceptingItemFrom(Vector3) const override { return true; }
  void AddItemResources(Ref<ItemResourceView> item) override;
  /// It has itself come to rest, after being carried or thrown.
  void OnLanding();
  void SetTutorialMode(bool isOn) { _isTutorialMode = isOn; }

 private:
  void OnEnabled() override;
  void OnUpdate() override;
  void OnDisabled() override;

  static inline GameLocal<List<Ref<Trampoline>>> _activeTrampolines;

  Ref<Animator> _animator;
  Ref<GameEvent> _eventOnBouncingObject, _eventOnGrounded;
  Ref<GameEvent> _eventOnLandingInFrontOfDispenser;  // only in tutorial mode
  bool _isTutorialMode = false;
  Vector3 _place;
};

}  // namespace gearlock
