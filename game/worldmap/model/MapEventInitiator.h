#pragma once
#include <array>
#include <span>

#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

/// Carries the event objects of the host's world map to the clients, as five lists, and acts on the clients' copies.
class MapEventInitiator : public NetworkBehaviour {
  ENGINE_CLASS(MapEventInitiator, NetworkBehaviour)

 public:
  /// Points are written "x#y#z", and read back exactly.
  struct EventTankData {
    std::string position, scale, name;
  };
  /// The numbers of the lists' messages.
  enum Code { kTanks = 11, kCoins, kRelics, kNPCs, kDrops };

  static inline GameLocal<Ref<MapEventInitiator>> Instance;

  /// Any unknown number stands for the drops.
  List<EventTankData>& EventList(int code) {
    return _lists[(code >= kTanks && code < kDrops ? code : kDrops) - kTanks];
  }
  /// For a new map.
  void ClearDataList();

  // The host.
  /// Sends all that stands below the map view's event parent and has not been used up.
  void SerializeEventData_();
  static std::vector<uint8_t> SerializeEventData(const List<EventTankData>& list);

  // Clients.
  /// Replaces one list; bytes that can't be read leave it empty. Once the map is open, what is new shows at once.
  void DeserializeEventData(std::span<const uint8_t> data, int code);
  /// Puts up the entries that have no object yet. One that makes no sense is skipped.
  void SpawnMapEvent();
  /// `action` is "npc", "coin" or "gift".
  void SetActionAnimator(Vector3 position, const std::string& action);
  void CheckTankDestroyed(Vector3 position);
  void SetGiftData(Vector3 position);

 private:
  void OnWake() override;
  void Collect(SceneObject& event);
  /// False when it has to wait for another list.
  bool Spawn(int code, const EventTankData& entry);
  void SpawnTank(const Vector3& position, const std::string& name);
  void SpawnNPC(const Vector3& position, const std::string& name);
  bool SpawnDrop(const EventTankData& entry);
  Ref<SceneObject> Place(const Ref<SceneObject>& original, const Vector3& position) const;
  List<Ref<SceneObject>> EventsAt(const Vector3& position) const;
  Ref<SceneObject> TankAt(const Vector3& position) const;

  Vector3 _tankScale{-0.3f, 0.394f, 0.3f};

  std::array<List<EventTankData>, 5> _lists;
  List<std::string> _spawned;      // the positions of entries
  Ref<SceneObject> _eventsParent;  // from the first spawn pass on
};

}  // namespace gearlock
