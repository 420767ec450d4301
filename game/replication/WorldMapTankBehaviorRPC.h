#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "engine/net/Replicated.h"
#include "engine/net/Session.h"
#include "engine/net/Words.h"
#include "game/core/Core.h"

namespace engine {
class NetworkRunner;
}  // namespace engine

namespace gearlock {

/// Repeats the host's journey on the clients. One for each session. Things on the map are named by their position.
/// It only hands on what arrives: what a call does is written with whom it concerns. Other subjects have relays of
/// their own beside it.
class WorldMapTankBehaviorRPC : public NetworkBehaviour {
  ENGINE_CLASS(WorldMapTankBehaviorRPC, NetworkBehaviour)

 public:
  static constexpr int kMostStepsInAMove = 40;  // what fits into one call
  static inline GameLocal<Ref<WorldMapTankBehaviorRPC>> Instance;
  // None in any other role.
  static Ref<WorldMapTankBehaviorRPC> OnHost();
  static Ref<WorldMapTankBehaviorRPC> OnClient();
  /// One of the relays beside it.
  template <class Relay>
  static Ref<Relay> OnHost() {
    const Ref<WorldMapTankBehaviorRPC> journey = OnHost();
    return journey ? journey->Find<Relay>() : nullptr;
  }
  template <class Relay>
  static Ref<Relay> OnClient() {
    const Ref<WorldMapTankBehaviorRPC> journey = OnClient();
    return journey ? journey->Find<Relay>() : nullptr;
  }

  Replicated<int> worldMapCoin;
  Replicated<bool> ArenaInitiated;  // the host has chosen the arena of the coming battle
  Replicated<NetworkText<64>> ArenaName;
  void SentArenaName(std::string name);

  // The journey.
  void RPC_SetSection(int number, std::string biome, std::string nextBiome);
  /// A move of any length.
  void SendMove(const List<Vector3>& points, Vector3 start);
  void RPC_MoveTank(List<Vector3> targetPositions, Vector3 from_path);
  /// The steps that follow come before those of the next move.
  void RPC_BeginLongMove(List<Vector3> targetPositions);
  void RPC_SetTankPos(Vector3 pos);
  /// Where the host's tank stands or is driving to, for a client whose map comes later.
  const Vector3& TankGoal() const { return _tankGoal; }
  void RPC_AllyFigetingAnim();
  void RPC_SetWorldMapCoin(int value);

  // Events.
  void RPC_WorldMapNpcFalse(Vector3 targetPositions);
  void RPC_WorldMapGiftAction(Vector3 targetPositions);
  void RPC_WorldMapCoinAction(Vector3 targetPositions);
  void RPC_SendGiftData(Vector3 targetPositions);
  void RPC_CheckTankDestroyed(Vector3 from_path);

 private:
  void OnWake() override;
  void OnShutdown(Ref<NetworkRunner> runner, SessionEnd reason);

  List<Vector3> _stepsAhead;
  Vector3 _tankGoal;
};

}  // namespace gearlock
