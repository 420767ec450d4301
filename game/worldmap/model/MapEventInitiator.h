#pragma once
#include <array>
#include <span>

#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

/// Carries the event objects of the host's world map to the clients, as five lists.
/// Unfinished: it receives the lists, but doesn't send them or make objects of them yet.
class MapEventInitiator : public NetworkBehaviour {
  ENGINE_CLASS(MapEventInitiator, NetworkBehaviour)

 public:
  struct EventTankData {
    std::string position, scale, name;
  };

  static inline GameLocal<Ref<MapEventInitiator>> Instance;

  /// By the number of its message: 11 enemy tanks, 12 coins, 13 relics, 14 NPCs, any other the drops.
  List<EventTankData>& EventList(int code) { return _lists[code >= 11 && code <= 14 ? code - 11 : 4]; }
  /// Replaces one list; bytes that can't be read leave it empty.
  void DeserializeEventData(std::span<const uint8_t> data, int code);

 private:
  void OnWake() override;

  std::array<List<EventTankData>, 5> _lists;
};

}  // namespace gearlock
