#pragma once
#include <cstdint>

namespace engine {

/// Tells references whether a thing still lives. Slots are reused, generations are not.
struct LifeSlot {
  uint32_t live = 0;  // generation of the living thing, 0 when there is none
  uint32_t last = 0;  // generation given out last
};

/// Anything that a checked reference can name and that can own callbacks.
/// A copy is a thing of its own.
class Tracked {
 public:
  Tracked();
  Tracked(const Tracked&) : Tracked() {}
  Tracked& operator=(const Tracked&) { return *this; }
  virtual ~Tracked();

  bool IsAlive() const { return _slot->live == _generation; }

  /// Whoever holds a thing keeps its memory, not its life: routines hold the object whose code they run.
  void Hold() { ++_holds; }
  void Release() {
    if (--_holds == 0) OnReleased();
  }
  bool IsHeld() const { return _holds != 0; }

 protected:
  void SetAlive(bool alive) { _slot->live = alive ? _generation : 0; }
  virtual void OnReleased() {}

 private:
  template <class>
  friend class Ref;
  friend class AssetStore;
  friend class SceneManager;

  LifeSlot* _slot;
  uint32_t _generation;
  uint32_t _holds = 0;
};

}  // namespace engine
