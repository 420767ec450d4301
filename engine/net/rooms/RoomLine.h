#pragma once
#include <deque>
#include <functional>
#include <map>
#include <set>
#include <utility>

#include "engine/net/Allowance.h"
#include "engine/net/Discovery.h"
#include "engine/net/Transport.h"
#include "engine/net/rooms/Secret.h"
#include "engine/net/rooms/Wire.h"

namespace engine::rooms {

/// A game's end of the line to a room: the host's, or that of somebody who looks for it. All links begin through a
/// server, which carries them; in private rooms they go directly while both sides hear each other that way.
/// Has neither socket nor clock. Times are seconds of one clock, which goes on while the device sleeps.
class RoomLine {
 public:
  using Post = std::function<void(const Address& to, std::span<const uint8_t> datagram)>;
  static constexpr LinkId FirstLink = 0x80000000;  // lower numbers are another transport's

  /// Without a code the room is public, or any public one of this build is looked for. On the local network the numbers
  /// of links are lower, and people hear of public rooms of other builds too.
  RoomLine(bool isHost, std::string code, uint64_t build, Post post, bool isLocal = false);

  /// A host takes the server that answers first; who looks for a room asks all of them.
  void AddServer(const Address& address);
  /// Asks for rooms where there may be a server. Add it when it answers.
  void AskAt(const Address& place) const { Ask({.address = place}, Action::Find, _own, 0); }
  /// The game has found its room on another line, or gives it up again.
  void Rest(bool isResting);
  void Receive(double now, const Address& from, std::span<const uint8_t> datagram);
  /// Sends what is due. Called every frame.
  void Tick(double now);
  /// Gives back what it has on the servers. The last call.
  void Leave();

  /// Whether a server answers; to a host, that it has the room.
  bool HasServer() const;
  void Offer(bool isOpen, bool isFull);
  /// Nobody finds the host's room any more. Who is in it still hears what is said.
  void Withdraw();
  /// Rooms whose hosts have shown since the last call that they know the code, in the order in which the servers named
  /// them: a single host who answers before all others must not get everybody who looks for a public room.
  std::vector<SessionFound> TakeFound();

  // As `Transport` has them.
  LinkId Connect(const std::string& address);
  uint64_t Origin(LinkId id) const;
  void Send(LinkId id, std::span<const uint8_t> datagram);
  void Close(LinkId id);
  bool Poll(TransportEvent& event);

  bool IsDirect(LinkId id) const;

 private:
  struct Server {
    Address address;
    Address self;  // this device, as the server sees it
    uint64_t pass = 0;
    double renewedAt = -1e9, askedAt = -1e9;
    double walkedAt = -1e9;  // along its whole list
    size_t doors = 0;        // of rooms there, at which it has been
    int unanswered = 0;      // questions
    bool isSeated = false;   // it knows the host's room as it is now
    bool isFull = false;
  };
  struct Link {
    uint64_t number = 0, room = 0;  // as the server knows them
    uint64_t household = 0;         // the guest's
    size_t server = 0;
    bool isSeated = false;   // the server carries it
    bool isPlaying = false;  // the game uses it
    std::optional<Agreement> agreement;
    std::optional<Seal> seal;
    Key theirShare{};
    double begunAt = 0, joinedAt = -1e9;
    double saidAt = -1e9;   // something, through the server
    double heardAt = -1e9;  // when the other side last showed that it knows the code
    // The other side as its server sees it, and where its direct datagrams come from.
    Address candidate, direct;
    double candidateAt = 0, sentDirectlyAt = -1e9, heardDirectlyAt = -1e9, reachedDirectlyAt = -1e9;
    // Said directly, it comes back from who really gets what is sent there: a sender's address can be forged.
    uint64_t echo = MakeNumber(), theirEcho = 0;
    bool hasEchoed = false;
  };
  using Links = std::map<LinkId, Link>;

  void Advance(double now);
  void Register(Server& server);
  void Ask(const Server& server, Action action, uint64_t link, uint64_t room, uint8_t index = 0) const;
  void Renew(size_t server, const Who& who);
  void ReadReply(size_t server, const Request& reply);
  void Enter(size_t server, uint64_t room);

  bool IsOver(const Link& link) const;
  bool IsStranger(const Link& link) const { return _isHost && link.heardAt < link.begunAt; }
  bool MayGreet(uint64_t household);
  void Join(Link& link);
  void Tend(Link& link);
  void Greet(size_t server, const Share& share);
  void ReadSealed(const Address& from, bool isDirect, std::span<const uint8_t> datagram);
  void ReadPing(Links::iterator link);
  void Begin(LinkId id, Link& link);
  bool IsDirect(const Link& link) const;
  bool HearsDirectly(const Link& link) const;
  void SendPing(Link& link, const Address& to, uint8_t flags = 0);
  void SendSealed(Link& link, const Address& to, std::span<const uint8_t> text);

  static std::string AddressOf(const Link& link);
  Links::iterator Add(uint64_t number, uint64_t room, size_t server);
  Links::iterator Find(ShortLink number);
  Links::iterator Remove(Links::iterator link);
  Links::iterator Lose(Links::iterator link);

  const bool _isHost;
  const std::string _code;
  const uint64_t _build;
  const Post _post;
  const bool _isLocal;
  const uint64_t _own = MakeNumber(), _room = RoomOf(_own);

  double _now = 0;
  std::vector<Server> _servers;
  std::optional<size_t> _home;  // the server that has the host's room
  bool _isListed = false, _isOpen = true, _isFull = false, _isWithdrawn = false;
  // Each greeting may be a guess of the code, or in a public room a little work. Right ones cost nothing in the end.
  const double _greetingCost;
  Allowance _greetings;
  std::map<uint64_t, Allowance> _households;

  Links _links;
  LinkId _lastLink;
  // Servers with rooms that it has greeted there. A false server may claim to have another's room.
  std::set<std::pair<size_t, uint64_t>> _entered;
  bool _hasChosen = false;  // who looked for a room plays in one
  std::map<LinkId, SessionFound> _found;
  std::deque<TransportEvent> _events;
  std::vector<uint8_t> _text, _datagram;
};

}  // namespace engine::rooms
