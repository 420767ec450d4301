/*
 * Gives a session its transport and its discovery, which work on one shared uplink: a line on the
 * local network and, if servers are given, a second one through them. The factories run in pairs,
 * transport first, since the discovery takes over the uplink that the transport's factory made.
 * The lines exist from the first Offer or Ask on; until then Connect returns 0. Polling either
 * object drives the work: it reads datagrams, ticks the lines and hands out what has gathered. A
 * link's number tells which line it belongs to.
 */
#include "engine/net/OnlineRooms.h"

#include "engine/net/Discovery.h"
#include "engine/net/Transport.h"
#include "engine/net/rooms/LocalLine.h"

namespace engine {
namespace {

using rooms::LocalLine;
using rooms::RoomLine;
constexpr int kMostAtOnce = 1000;   // datagrams; a flood must not stop the game
constexpr double kLongestWait = 2;  // seconds for which a host's room waits for a server

/// One session's lines: on the local network, and to the room servers if any are known. Its transport and its discovery
/// share them.
class Uplink {
 public:
  Uplink(const std::vector<std::string>& servers, std::function<double()> clock) : _clock(std::move(clock)) {
    // The lookups run as futures, so neither this constructor nor the game loop waits for them;
    // Work collects the answers.
    for (const std::string& server : servers) _sought.push_back(rooms::LookUp(server));
    if (!servers.empty()) _socket.emplace();
  }

  ~Uplink() {
    if (_far) _far->Leave();
  }

  void Open(bool isHost, const std::string& code, uint64_t build) {
    // The first call decides role, code and build. Later offers and questions reuse the open
    // lines.
    if (_near) return;
    _openedAt = _clock();
    _near.emplace(isHost, code, build);
    // The callback keeps `this`, so an uplink must stay where it was made; the shared pointers see
    // to that.
    if (_socket)
      _far.emplace(isHost, code, build,
                   [this](const rooms::Address& to, std::span<const uint8_t> bytes) { _socket->Send(to, bytes); });
  }

  LocalLine* Near() { return _near ? &*_near : nullptr; }
  RoomLine* Far() { return _far ? &*_far : nullptr; }
  RoomLine& LineOf(LinkId link) { return IsFar(link) ? *_far : _near->Line(); }
  static bool IsFar(LinkId link) { return link >= RoomLine::FirstLink; }

  void Work() {
    const double now = _clock();
    if (_near) _near->Work(now);
    if (!_far) return;
    // Asks with no waiting time whether a lookup has finished. A future yields its value once, so
    // it is erased right after.
    std::erase_if(_sought, [&](auto& server) {
      if (server.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return false;
      for (const rooms::Address& address : server.get()) _far->AddServer(address);
      return true;
    });
    for (int i = 0; i < kMostAtOnce; i++) {
      rooms::Address from;
      const std::span<const uint8_t> datagram = _socket->Receive(from);
      // An empty result ends the reading for this turn; what exceeds the limit waits for the next
      // one.
      if (datagram.empty()) break;
      _far->Receive(now, from, datagram);
    }
    _far->Tick(now);
  }

  // The far line is asked only once the near one has no event left.
  bool Poll(TransportEvent& event) { return (_near && _near->Line().Poll(event)) || (_far && _far->Poll(event)); }
  bool IsReachable() const { return !_far || _far->HasServer(); }
  // Opened at 10.0, a session without a server's answer waits until just before 12.0, then counts
  // as ready with the local line alone.
  bool IsWaiting() const { return !IsReachable() && _clock() - _openedAt < kLongestWait; }

 private:
  std::function<double()> _clock;
  std::optional<rooms::UdpSocket> _socket;  // for the servers
  std::vector<std::future<std::vector<rooms::Address>>> _sought;
  double _openedAt = 0;
  std::optional<LocalLine> _near;
  std::optional<RoomLine> _far;
};

class OnlineTransport : public Transport {
 public:
  explicit OnlineTransport(std::shared_ptr<Uplink> uplink) : _uplink(std::move(uplink)) {}

  /// The discovery opens the lines: it is told the code.
  bool Listen(int) override { return true; }
  bool IsReady() const override { return !_uplink->IsWaiting(); }
  std::string Address() const override { return ""; }

  LinkId Connect(const std::string& address) override {
    if (!_uplink->Near()) return 0;
    // The local network is tried first. Whichever line yields the link, the other is put to rest
    // until Close wakes both.
    if (const LinkId link = _uplink->Near()->Line().Connect(address)) {
      if (_uplink->Far()) _uplink->Far()->Rest(true);
      return link;
    }
    const LinkId link = _uplink->Far() ? _uplink->Far()->Connect(address) : 0;
    if (link != 0) _uplink->Near()->Line().Rest(true);
    return link;
  }
  uint64_t Origin(LinkId link) const override { return _uplink->LineOf(link).Origin(link); }
  bool IsFar(LinkId link) const override { return Uplink::IsFar(link); }
  void Send(LinkId link, std::span<const uint8_t> datagram) override { _uplink->LineOf(link).Send(link, datagram); }
  void Close(LinkId link) override {
    _uplink->LineOf(link).Close(link);
    _uplink->Near()->Line().Rest(false);
    if (_uplink->Far()) _uplink->Far()->Rest(false);
  }
  bool Poll(TransportEvent& event) override {
    // Events already queued go out before new datagrams are read, so a caller that polls until
    // false gets them in turn.
    if (_uplink->Poll(event)) return true;
    _uplink->Work();
    return _uplink->Poll(event);
  }

 private:
  std::shared_ptr<Uplink> _uplink;
};

class OnlineDiscovery : public Discovery {
 public:
  explicit OnlineDiscovery(std::shared_ptr<Uplink> uplink) : _uplink(std::move(uplink)) {}
  ~OnlineDiscovery() override {
    if (_uplink->Near()) _uplink->Near()->Line().Withdraw();
    if (_uplink->Far()) _uplink->Far()->Withdraw();
  }

  void Offer(const SessionOffer& offer) override {
    // A visible room is opened with an empty code, a hidden one with its name as the code.
    _uplink->Open(true, offer.isVisible ? "" : offer.name, offer.build);
    _uplink->Near()->Line().Offer(offer.isOpen, offer.isFull);
    if (_uplink->Far()) _uplink->Far()->Offer(offer.isOpen, offer.isFull);
  }
  void Ask(const SessionWanted& wanted) override {
    _uplink->Open(false, wanted.name, wanted.build);
    _uplink->Near()->Ask();
  }
  std::vector<SessionFound> Poll() override {
    _uplink->Work();
    std::vector<SessionFound> found;
    if (_uplink->Near()) found = _uplink->Near()->Line().TakeFound();
    if (_uplink->Far())
      for (SessionFound& far : _uplink->Far()->TakeFound()) found.push_back(std::move(far));
    return found;
  }
  bool IsReachable() const override { return _uplink->IsReachable(); }

 private:
  std::shared_ptr<Uplink> _uplink;
};

}  // namespace

NetworkServices OnlineRooms(std::vector<std::string> servers, std::function<double()> clock) {
  // A session makes its transport first, then its discovery.
  const auto latest = std::make_shared<std::shared_ptr<Uplink>>();
  // Has to be read before `servers` is moved into the lambda below, which leaves the list without
  // its content.
  const bool hasServers = !servers.empty();
  return {.makeTransport =
              [latest, servers = std::move(servers), clock = std::move(clock)] {
                *latest = std::make_shared<Uplink>(servers, clock);
                // The uplink stays in `latest` until makeDiscovery takes it out, so the two
                // objects share it and the next session starts with its own.
                return std::make_unique<OnlineTransport>(*latest);
              },
          .makeDiscovery = [latest] { return std::make_unique<OnlineDiscovery>(std::exchange(*latest, nullptr)); },
          .hasServers = hasServers};
}

}  // namespace engine
