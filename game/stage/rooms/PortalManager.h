#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

class GameEvent;
class GameStage;
class GameStagePortal;

/// Takes the crew from room to room behind a wipe. Clients follow the host, also when they are late.
class PortalManager : public NetworkBehaviour {
  ENGINE_CLASS(PortalManager, NetworkBehaviour)

 public:
  /// That of the gameplay scene.
  static Ref<PortalManager> Current();

  /// To the template, or else to the stage of that name. Ignored during another, and on a client.
  /// The direction is the wipe's, in degrees; the screen stays covered for `delay` seconds.
  void Teleport(Ref<GameStage> targetStage, int portalID, float portalDirection, const std::string& stageName,
                float delay);
  void Teleport(std::string stageName, int portalID, float delay);
  bool IsInTransition() const { return isInTransition; }
  /// In the host's room.
  bool IsDoorwayOpen(int portalID) const { return IsSpawned() && OpenDoorways->Contains(portalID); }

  /// Of the active stage.
  Ref<GameStagePortal> GetPortalByID(int portalID) const;
  /// Each peer places its own heroes.
  bool SpawnPlayersAtPortal(Ref<GameStagePortal> portal);
  /// The same, tried in up to three frames.
  Routine PlaceCrew(int portalID);

 private:
  void OnUpdate() override;
  void OnNetworkTick() override;
  Routine TeleportCoroutine(Ref<GameStage> target, int portalID, float direction, float delay, bool buildsAnew = false);
  Routine RestoreCamera();

  Ref<GameEvent> eventTeleportOutStart, eventTeleportInFinish;
  bool isCurrentlyOnCutscene = false;  // keeps the finish quiet

  bool isInTransition = false;
  // The host's last trip.
  Replicated<int> Trips, ArrivalPortal;
  Replicated<float> Direction;
  Replicated<NetworkText<64>> Room;
  Replicated<List<int>> OpenDoorways;  // by number
  int _tripsFollowed = 0;
};

}  // namespace gearlock
