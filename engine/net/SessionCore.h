#pragma once
#include <functional>
#include <limits>
#include <map>
#include <set>

#include "engine/net/Channel.h"
#include "engine/net/Discovery.h"
#include "engine/net/Guesses.h"
#include "engine/net/NetworkRunner.h"
#include "engine/net/Replication.h"

namespace engine {

/// What messages between peers begin with.
enum class Message : uint8_t {
  Challenge,  // host: a nonce for the proof of the session's name
  Hello,      // client: who wants to join what, and a nonce for the host's proof
  Refusal,    // host: why not
  Welcome,    // host: its proof, the newcomer's id and the players
  Joined,     // host: a player's id
  Left,       // host: a player's id
  Flags,      // host: whether the session is open and visible
  Name,       // host: a template's path or a scene's name. They are numbered as they come, from 1 on
  Spawn,      // host: an object with the network objects below it: template or scene, parent, pose, holders and members
  Despawn,    // host: an object, and how it goes
  Changes,    // host: objects, each with the members that have changed
  Parent,     // host: an object, its scene, parent and pose
  Authority,  // host: an object, and the player who holds it now
  Call,       // both: object, component, operation and arguments; from the host, first who calls
  Data,       // both: who is at the other end, the sender or the target; key and bytes
  Input,      // client: how its input differs from the last
  Goodbye,    // both
};

inline BinaryWriter Begin(Message type) {
  BinaryWriter writer;
  writer.WriteUInt8(static_cast<uint8_t>(type));
  return writer;
}

/// A session while it runs: links, players and everything that travels between them.
class SessionCore {
 public:
  SessionCore(NetworkRunner& runner, const SessionSettings& settings);
  ~SessionCore();

  void Begin();
  /// Step 1 of a frame. The session may end in it.
  void Receive();
  /// The end of a frame.
  void Send();
  void End(SessionEnd reason);
  /// Gives up a start that is still pending.
  void Cancel() { _settings.cancellation.Cancel(); }

  bool IsPending() const { return _state != State::Joined && _state != State::Ended && _state != State::Failed; }
  bool IsJoined() const { return _state == State::Joined; }
  bool IsHost() const { return _settings.isHost; }
  /// Whether anybody listens to what the host sends.
  bool HasPeers() const { return _peerCount > 0; }
  double RoundTripTime(PlayerRef player) const;
  void SetFlags(bool isOpen, bool isVisible);
  void SendAway(PlayerRef player);

  /// Host: to every other player.
  void Broadcast(std::span<const uint8_t> message);
  void SendData(PlayerRef target, const DataKey& key, std::span<const uint8_t> data);

  bool MayCall(RemoteCaller callers, PlayerRef player, const Replica& replica) const;
  bool IsTarget(RemoteTarget targets, PlayerRef player, const Replica& replica) const;
  void SendCall(Replica& replica, int place, const RemoteOperation& operation, std::span<const uint32_t> arguments);
  std::span<const uint32_t> InputOf(PlayerRef player) const;
  bool HasEnded() const { return _state == State::Ended; }

  static constexpr size_t kWordsPerCall = 126;  // 512 bytes with the header of 8

  NetworkRunner& runner;
  Replication replication;
  SessionStart start;
  PlayerRef localPlayer;
  std::vector<PlayerRef> players;  // in order of joining
  std::string name;
  bool isOpen = true, isVisible = true;
  bool sawOtherBuild = false;
  bool isLocalOnly = false;

  // The remote call whose body is about to run, and who called.
  const NetworkBehaviour* arrivedFor = nullptr;
  std::string_view arrivedOperation;
  PlayerRef arrivedFrom;
  PlayerRef sender;
  bool isInBodyOfAll = false;  // of a remote call that every peer runs

 private:
  enum class State { Searching, Greeting, Hosting, Joined, Failed, Ended };

  /// What a client may ask of the host and the others: some five times what play needs, which is 60 messages and 4 kB a
  /// second, and a minute's worth after a silence. What it has others read counts once for each of them.
  struct Means {
    Allowance messages{300, 4000}, relayed{20e3, 500e3};
    // Messages that make no sense. Calls to objects that have just ended are none of them.
    Allowance nonsense{30, 300};
  };

  /// Several devices may share a connection. Whoever is sent away can say to be another one of them, but gains nothing
  /// by it at once: for a while nobody comes in from there.
  struct Household {
    std::set<uint64_t> sentAway;  // devices
    double closedUntil = 0;
  };

  /// The other end of a link: a client, or the host.
  struct Peer {
    Channel channel;
    Nonce nonce{};  // ours, for the other side's proof that it knows the name
    bool hasGreeted = false;
    double since = 0;
    double mayStayUntil = std::numeric_limits<double>::infinity();
    PlayerRef player;  // none until it has joined
    std::vector<uint32_t> input;
    uint64_t origin = 0, device = 0;
    Means means;
  };

  double Now() const;
  void Fail(SessionEnd reason);
  void Succeed();
  void Search();
  void ReadLinks();
  void ReadMessages(LinkId link);
  void ReadFromStranger(LinkId link, Peer& peer, Message type, BinaryReader& reader);
  void ReadFromClient(LinkId link, Peer& peer, Message type, BinaryReader& reader);
  void ReadAtTheDoor(Message type, BinaryReader& reader);
  void ReadFromHost(Message type, BinaryReader& reader);
  void Greet(Peer& peer, BinaryReader& reader);
  void FreeOldSeatOf(const Peer& peer);
  bool TakeUpMeans(Peer& peer);
  void TryAnotherHost();
  void Charge(PlayerRef sender, size_t bytes);
  void ReadWelcome(BinaryReader& reader);
  void ReadCall(BinaryReader& reader, PlayerRef caller);
  void RunCall(NetworkBehaviour& behaviour, int number, PlayerRef caller, std::span<const uint32_t> arguments);
  void ReadData(BinaryReader& reader, PlayerRef from);
  void Drop(LinkId link, bool tellsPeer);
  void DropAStranger();
  bool WasSentAway(const Peer& peer) const;
  void LinkLost(LinkId link);
  void RunTicks();
  void PublishOffer();
  void SendTo(Peer& peer, std::span<const uint8_t> message, bool canBeLarge = false);
  Peer* PeerOf(PlayerRef player);

  /// Calls one callback of everybody who registered.
  template <class Function>
  void Tell(Function&& call) {
    auto listeners = runner._listeners;
    Ref<NetworkRunner> self = &runner;
    for (auto& listener : listeners) {
      if (!listener.owner) continue;
      try {
        call(*listener.callbacks, self);
      } catch (...) {
        ComponentHooks::Report(*listener.owner, "session callback");
      }
    }
  }

  SessionSettings _settings;
  State _state = State::Searching;
  std::shared_ptr<SessionStart::State> _result = std::make_shared<SessionStart::State>();
  SessionEnd _failure = SessionEnd::Normal;
  uint64_t _failedIn = 0;
  bool _isEnding = false;

  std::unique_ptr<Transport> _transport;
  std::unique_ptr<Discovery> _discovery;
  std::map<LinkId, Peer> _peers;
  int _peerCount = 0;
  size_t _bytesCalled = 0;                         // in this peer's own calls, since somebody else's began
  std::multimap<uint64_t, Means> _meansOfLeavers;  // by origin; whoever comes back goes on with them
  std::map<uint64_t, Household> _households;       // by origin, where somebody was sent away
  uint64_t _build = 0;
  double _silenceLimit = 60;

  double _startedAt = 0, _askedAt = -1;
  bool _sawClosed = false, _sawFull = false, _sawSilent = false;
  Guesses _guesses;
  std::vector<std::string> _tried;

  double _tickRest = 0;
  bool _ranTick = false;
  struct OwnData {
    DataKey key;
    std::vector<uint8_t> bytes;
  };
  std::vector<OwnData> _ownData;
  std::vector<uint32_t> _ownInput;
};

}  // namespace engine
