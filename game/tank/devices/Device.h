#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

/// Something that a modifier brings onto the floor. In a session the host works it, and clients show what it tells
/// them.
class Device : public NetworkBehaviour {
  ENGINE_CLASS(Device, NetworkBehaviour)

 public:
  // With the battle effects that stretch or shorten them, to no less than a share `least`.
  static float ScaledCooldown(float seconds, float least = 1e-6f);
  static float ScaledDuration(float seconds, float least = 1e-6f);

 protected:
  /// The host sends its value, a client takes it over. True on a client whose value has changed.
  template <class T>
  bool Share(Replicated<T>& shared, T& own) {
    if (!IsSpawned() || *shared == own) return false;
    if (HasStateAuthority())
      shared = own;
    else
      own = *shared;
    return !HasStateAuthority();
  }
  /// Takes its object out of the game, on the host for every peer.
  void Remove();
  /// One that the queued recipes need, or any while there are none.
  static int ChooseWantedScrap();
};

}  // namespace gearlock
