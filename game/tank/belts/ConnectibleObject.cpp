/*
 * Links pieces on neighbouring cells and works out which of them form a line from a source to a
 * consumer. An enabled piece joins the active set, links with neighbours whose sides fit and walks
 * the line both ways; the result goes to its status listeners. A change of the set makes the
 * pieces walk again, so a status can change while the piece itself stays as it was. Links are
 * stored at both ends, but the walks don't use them: they read cells and sides afresh.
 */
#include "game/tank/belts/ConnectibleObject.h"

#include "game/core/events/GameEvent.h"
#include "game/data/registry/SetQueries.h"
#include "game/data/registry/zuEventMonitor.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/tank/belts/BeltSystemManagerSetting.h"
#include "game/tank/belts/ConnectibleSet.h"
#include "game/tank/belts/PipeAssembler.h"

namespace gearlock {

DESCRIBE(ConnectibleObject) {
  FIELDS(isPowerSource, isPowerConsumer, connectibleState, onConnected, onDetached, onPoweredOn, onPoweredDown);
  OPERATIONS(Initiate, DetectNearbyConnection, UpdateConnectionStatus);
}

namespace {

bool AnyFaces(const ConnectibleDirections& sides, const Ref<ConnectibleDirection>& other) {
  // The tested direction is the neighbour's own side: one that gives to the east fits a side here
  // whose opposite is east, which is the west side.
  return sides.Any([&](const Ref<ConnectibleDirection>& side) { return side->compatibleDirections == other; });
}

}  // namespace

void ConnectibleObject::OnEnabled() { Initiate(); }

void ConnectibleObject::Initiate() {
  ConnectibleSet& pieces = *ConnectibleSet::ActiveSet();
  // Dropped before it is set again, so a second call leaves one registration. A notice raised by
  // the joining itself doesn't reach this piece, which refreshes its status below instead.
  pieces.UnsetOnValueChange({this, &Self::UpdateConnectionStatus});
  pieces.AddItem(this);
  pieces.SetOnValueChange({this, &Self::UpdateConnectionStatus});
  UpdateConnectionStatus();
  DetectNearbyConnection();
}

void ConnectibleObject::OnDisabled() {
  ConnectibleSet& pieces = *ConnectibleSet::ActiveSet();
  pieces.UnsetOnValueChange({this, &Self::UpdateConnectionStatus});
  // It leaves the set before the neighbours are told, so one that reacts by searching its cells no
  // longer finds it.
  pieces.RemoveItem(this);
  Publish(ConnectibleConnectionStatus::open);
  DetachFromAll();
}

void ConnectibleObject::ChangeState(ConnectibleState state) {
  connectibleState = std::move(state);
  // The old links belong to the old sides. Without this, ConnectedWith would take the neighbours
  // for known ones and skip them.
  DetachFromAll();
  // A piece that is off the floor just keeps its new state; Initiate links it when it is enabled
  // again.
  if (!ConnectibleSet::ActiveSet()->Items().Contains(this)) return;
  DetectNearbyConnection();
  ConnectibleSet::ActiveSet()->InvokeValueChange();  // lines that ran through it have changed as well
}

bool ConnectibleObject::IsStaticConveyor() const {
  const Ref<PipeAssembler> belt = Find<PipeAssembler>();
  return belt && belt->IsStaticConveyor();
}

// Neighbours.

Vector2Int ConnectibleObject::Cell() const { return ItemGridPositionManager::GetIntGridPositionAt(Position()); }

ConnectibleObject::Line ConnectibleObject::PiecesTowards(const Ref<ConnectibleDirection>& side) const {
  // A direction with a zero vector leads to the piece's own cell, so the answer can contain the
  // piece itself.
  return ConnectibleSet::ActiveSet()->GetConnectiblesOnGridPos(CellTowards(side));
}

ConnectibleObject::Line ConnectibleObject::GetNextConnectedConnectibles() const {
  Line next;
  // Takes whatever lies on those cells, whether or not it would accept anything from here.
  for (const Ref<ConnectibleDirection>& side : outwardDirections())
    for (const Ref<ConnectibleObject>& piece : PiecesTowards(side)) members::AddOnce(next, piece);
  return next;
}

bool ConnectibleObject::IsCompatibleReceiving(Ref<ConnectibleDirection> testedDirection) const {
  return AnyFaces(inwardDirections(), testedDirection);
}

bool ConnectibleObject::IsCompatibleGiving(Ref<ConnectibleDirection> testedDirection) const {
  return AnyFaces(outwardDirections(), testedDirection);
}

void ConnectibleObject::DetectNearbyConnection() {
  // The sides are cleared but the links are not. A neighbour that is still linked is passed over
  // by ConnectedWith, so its side isn't entered again.
  _connectedDir.Clear();
  const ConnectibleState state = connectibleState;  // a reaction to a link may turn the piece
  // An output is tested against the neighbour's inputs, and below an input against its outputs, so
  // two outputs face to face make no link.
  for (const Ref<ConnectibleDirection>& side : state.outwardDirections)
    for (const Ref<ConnectibleObject>& piece : PiecesTowards(side))
      if (piece->IsCompatibleReceiving(side)) LinkWith(piece, side);
  for (const Ref<ConnectibleDirection>& side : state.inwardDirections)
    for (const Ref<ConnectibleObject>& piece : PiecesTowards(side))
      if (piece->IsCompatibleGiving(side)) LinkWith(piece, side);
  CheckAllConnected();
}

void ConnectibleObject::LinkWith(const Ref<ConnectibleObject>& neighbour, const Ref<ConnectibleDirection>& side) {
  ConnectedWith(neighbour, side);
  // The neighbour notes the same link from its own end: what is east here is west there.
  neighbour->ConnectedWith(this, side->compatibleDirections);
}

void ConnectibleObject::ConnectedWith(Ref<ConnectibleObject> newConnection, Ref<ConnectibleDirection> sourceDir) {
  // A neighbour that is already linked adds no side and raises no event, so both ends may find
  // each other in the same frame.
  if (!members::AddOnce(_connectedObjects, newConnection)) return;
  _connectedDir.Add(sourceDir);
  onConnected();
}

void ConnectibleObject::DetachWith(Ref<ConnectibleObject> detachedConnection) {
  if (!_connectedObjects.Remove(detachedConnection)) return;
  // Both ends are removed here, but just the piece on which this is called raises its event.
  detachedConnection->_connectedObjects.Remove(this);
  onDetached();
}

void ConnectibleObject::DetachFromAll() {
  // The list is emptied before the loop, because DetachWith removes this piece and its partner
  // from each other's lists and would otherwise change the list being walked. The neighbours raise
  // onDetached; this piece doesn't.
  for (const Ref<ConnectibleObject>& neighbour : std::exchange(_connectedObjects, {}))
    if (neighbour) neighbour->DetachWith(this);
}

// Lines.

/// `line` gets the pieces that were passed, the nearest first. A ring leads nowhere.
bool ConnectibleObject::Walk(Towards end, bool isSearchConflicted, Line& line) {
  const bool toSource = end == Towards::Source;
  // These two choose which side is followed and which one the next piece must turn towards us, so
  // one loop serves both ways.
  const auto ahead = toSource ? &ConnectibleState::InwardDirection : &ConnectibleState::OutwardDirection;
  const auto behind = toSource ? &ConnectibleState::OutwardDirection : &ConnectibleState::InwardDirection;

  line.Clear();
  // A piece that is itself the wanted end succeeds at once with an empty line.
  for (Ref<ConnectibleObject> piece = this; !(toSource ? piece->isPowerSource : piece->isPowerConsumer);) {
    // The conflicted search leaves through the wrong side on its first step alone. Towards a
    // source it goes out by this piece's output, needs a neighbour whose output faces it, and from
    // there follows inputs as usual.
    const auto side = (piece->connectibleState.*(isSearchConflicted && line.IsEmpty() ? behind : ahead))();
    const Line there = piece->PiecesTowards(side);
    const int facing = there.FindIndex([&](const Ref<ConnectibleObject>& other) {
      return (other->connectibleState.*behind)()->compatibleDirections == side;
    });
    // Ends at a gap, on returning to the start, or at a piece passed before; without the last two
    // tests a ring would be walked forever. Pieces passed so far stay in the line.
    if (facing < 0 || there[facing] == this || line.Contains(there[facing])) return false;
    piece = line.Add(there[facing]);
  }
  return true;
}

bool ConnectibleObject::CheckSourceAndConsumerConnected(Line& connectedLine,
                                                        ConnectibleConnectionStatus& connectionStatus) {
  Line onward;
  const bool hasSource = Walk(Towards::Source, false, connectedLine);
  const bool meetsSource = !hasSource && Walk(Towards::Source, true, connectedLine);
  const bool hasConsumer = Walk(Towards::Consumer, false, onward);
  // The wrong-way search is run just where the ordinary one has failed.
  const bool meetsConsumer = !hasConsumer && Walk(Towards::Consumer, true, onward);
  // The walk lists the nearest piece first. In a line S, A, B, C seen from B, it gives A, S, which
  // is turned to S, A; then come B itself and C.
  connectedLine.Reverse();
  connectedLine.Add(this);
  connectedLine.AddRange(onward);

  using enum ConnectibleConnectionStatus;
  // A conflict outranks a connection, so a piece fed by a source still shows conflicted if its
  // output runs into a consumer's line the wrong way. One end is enough for connected, while the
  // result needs both.
  connectionStatus = meetsSource || meetsConsumer ? conflicted : hasSource || hasConsumer ? connected : open;
  return hasSource && hasConsumer;
}

void ConnectibleObject::UpdateConnectionStatus() {
  // Publishes without sparking, since this also runs on pieces that a change elsewhere in the set
  // has not touched.
  Line line;
  ConnectibleConnectionStatus status;
  CheckSourceAndConsumerConnected(line, status);
  Publish(status);
}

void ConnectibleObject::CheckAllConnected() {
  Line line;
  ConnectibleConnectionStatus status;
  const bool isComplete = CheckSourceAndConsumerConnected(line, status);
  Publish(status);
  // The stored frame is replaced and compared in one step: the first complete line in frame 500
  // finds an older number and goes on, the next finds 500 and stops. An incomplete line leaves the
  // number alone.
  if (!isComplete || std::exchange(*_sparkFrame, Time::FrameCount()) == Time::FrameCount()) return;
  zuEventMonitor::SetInputLock();
  StartRoutine(Spark(line));
}

// The line is taken by value because the routine outlives the caller's local list.
Routine ConnectibleObject::Spark(Line line) {
  RaiseIfSet(GetConnectedEvent());
  const Ref<SceneObject> effect = BeltSystemManagerSetting::Instance()->convAllConnectedEffect;
  for (const Ref<ConnectibleObject>& piece : line) {
    // A piece may vanish while the routine waits; it then gets no effect but keeps its beat.
    // Twenty pieces take about two seconds.
    if (piece && effect) Copy(effect, {.position = piece->Position() + Vector3::Up(), .rotation = Quaternion()});
    co_await Seconds(0.1f);
  }
}

void ConnectibleObject::Publish(ConnectibleConnectionStatus status) {
  _connectionStatus = status;
  // Listeners are called even when the status is the same as before, so they must bear repeated
  // calls.
  _onConnectionStatusUpdated(status);
}

void ConnectibleObject::RegisterOnConnectionStatusChange(StatusListener listener) {
  _onConnectionStatusUpdated += listener;
  listener(_connectionStatus);
}

}  // namespace gearlock
