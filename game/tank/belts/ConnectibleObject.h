#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/AssetPath.h"
#include "game/tank/belts/ConnectibleDirection.h"

namespace gearlock {

class GameEvent;

/// `connected`: it reaches a source or a consumer. `conflicted`: such a line meets it the wrong way round.
ENGINE_ENUM(ConnectibleConnectionStatus, open, connected, conflicted);

/// A piece on the floor grid that links with its neighbours, and knows whether it is part of a line from a source to a
/// consumer.
class ConnectibleObject : public NetworkBehaviour {
  ENGINE_CLASS(ConnectibleObject, NetworkBehaviour)

 public:
  using Line = List<Ref<ConnectibleObject>>;
  using StatusListener = Callback<void(ConnectibleConnectionStatus)>;

  ASSET(GameEvent, GetConnectedEvent, "EventTrigger/Gameplay/Trigger_Gameplay_Belt_Connected");

  /// Joins the active pieces, as it does whenever it is enabled. Does no harm a second time.
  void Initiate();
  void DetectNearbyConnection();
  void UpdateConnectionStatus();
  void ChangeState(ConnectibleState state);

  void ConnectedWith(Ref<ConnectibleObject> newConnection, Ref<ConnectibleDirection> sourceDir);
  void DetachWith(Ref<ConnectibleObject> detachedConnection);
  const Line& connectedObjects() const { return _connectedObjects; }
  /// The sides through which links were made since it last looked for neighbours.
  const ConnectibleDirections& connectedDir() const { return _connectedDir; }
  /// Whether it takes from, or gives to, a neighbour's side.
  bool IsCompatibleReceiving(Ref<ConnectibleDirection> testedDirection) const;
  bool IsCompatibleGiving(Ref<ConnectibleDirection> testedDirection) const;

  /// True for a complete line. `connectedLine` runs from the source to the consumer as far as it was found.
  bool CheckSourceAndConsumerConnected(Line& connectedLine, ConnectibleConnectionStatus& connectionStatus);
  /// The pieces on the cells that it gives to.
  Line GetNextConnectedConnectibles() const;

  ConnectibleConnectionStatus ConnectionStatus() const { return _connectionStatus; }
  const ConnectibleDirections& inwardDirections() const { return connectibleState.inwardDirections; }
  const ConnectibleDirections& outwardDirections() const { return connectibleState.outwardDirections; }
  bool IsStaticConveyor() const;
  Vector2Int Cell() const;
  Vector2Int CellTowards(const Ref<ConnectibleDirection>& side) const { return Cell() + side->CellStep(); }

  /// Calls it at once too.
  void RegisterOnConnectionStatusChange(StatusListener listener);
  void UnregisterOnConnectionStatusChange(const StatusListener& listener) { _onConnectionStatusUpdated -= listener; }
  // A listener is never added twice.
  void SetOnConnected(Callback<void()> listener) { (onConnected -= listener) += listener; }
  void SetOnDetached(Callback<void()> listener) { (onDetached -= listener) += listener; }
  void SetOnPoweredOn(Callback<void()> listener) { (onPoweredOn -= listener) += listener; }
  void SetOnPoweredDown(Callback<void()> listener) { (onPoweredDown -= listener) += listener; }

  bool isPowerSource = false;
  bool isPowerConsumer = false;
  bool isConveyorBelt = false;
  ConnectibleState connectibleState;

 private:
  enum class Towards { Source, Consumer };

  void OnEnabled() override;
  void OnDisabled() override;

  Line PiecesTowards(const Ref<ConnectibleDirection>& side) const;
  void LinkWith(const Ref<ConnectibleObject>& neighbour, const Ref<ConnectibleDirection>& side);
  void CheckAllConnected();
  bool Walk(Towards end, bool isSearchConflicted, Line& line);
  void Publish(ConnectibleConnectionStatus status);
  void DetachFromAll();
  Routine Spark(Line line);

  /// All pieces of a line that is closed in one frame find it complete; it sparks once.
  static inline GameLocal<int> _sparkFrame{-1};

  WiredEvent<> onConnected, onDetached, onPoweredOn, onPoweredDown;

  ConnectibleConnectionStatus _connectionStatus = ConnectibleConnectionStatus::open;
  Chain<void(ConnectibleConnectionStatus)> _onConnectionStatusUpdated;
  Line _connectedObjects;
  ConnectibleDirections _connectedDir;
};

}  // namespace gearlock
