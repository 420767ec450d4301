#include "engine/net/OnlineRooms.h"

#include "engine/net/BootClock.h"
#include "engine/net/Discovery.h"
#include "engine/net/EnetTransport.h"
#include "engine/net/rooms/RoomLine.h"
#include "engine/net/rooms/UdpSocket.h"

namespace engine {
namespace {

using rooms::RoomLine;
constexpr int kMostAtOnce = 1000;   // datagrams; a flood must not stop the game
constexpr double kLongestWait = 2;  // seconds for which a host's room waits for a server

/// One session's line to the servers. Its transport and its discovery share it.
class Uplink {
 public:
  explicit Uplink(const std::vector<std::string>& servers) {
    for (const std::string& server : servers) _sought.push_back(rooms::LookUp(server));
  }

  ~Uplink() {
    if (_line) _line->Leave();
  }

  RoomLine* Line() { return _line ? &*_line : nullptr; }

  void Open(bool isHost, const std::string& code, uint64_t build) {
    if (_line) return;
    _openedAt = SecondsSinceBoot();
    _line.emplace(isHost, code, build,
                  [this](const rooms::Address& to, std::span<const uint8_t> bytes) { _socket.Send(to, bytes); });
  }

  void Work() {
    if (!_line) return;
    std::erase_if(_sought, [&](auto& server) {
      if (server.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return false;
      for (const rooms::Address& address : server.get()) _line->AddServer(address);
      return true;
    });
    const double now = SecondsSinceBoot();
    for (int i = 0; i < kMostAtOnce; i++) {
      rooms::Address from;
      const std::span<const uint8_t> datagram = _socket.Receive(from);
      if (datagram.empty()) break;
      _line->Receive(now, from, datagram);
    }
    _line->Tick(now);
  }

  bool IsWaiting() const { return _line && !_line->HasServer() && SecondsSinceBoot() - _openedAt < kLongestWait; }

 private:
  rooms::UdpSocket _socket;
  std::vector<std::future<std::vector<rooms::Address>>> _sought;
  double _openedAt = 0;
  std::optional<RoomLine> _line;
};

class OnlineTransport : public Transport {
 public:
  explicit OnlineTransport(std::shared_ptr<Uplink> uplink) : _uplink(std::move(uplink)) {}

  bool Listen(int links) override { return _local->Listen(links); }
  bool IsReady() const override { return !_uplink->IsWaiting(); }
  std::string Address() const override { return _local->Address(); }

  LinkId Connect(const std::string& address) override {
    RoomLine* line = _uplink->Line();
    const LinkId link = line ? line->Connect(address) : 0;
    return link != 0 ? link : _local->Connect(address);
  }
  uint64_t Origin(LinkId link) const override {
    return IsFar(link) ? _uplink->Line()->Origin(link) : _local->Origin(link);
  }
  bool IsFar(LinkId link) const override { return link >= RoomLine::FirstLink; }
  void Send(LinkId link, std::span<const uint8_t> datagram) override {
    IsFar(link) ? _uplink->Line()->Send(link, datagram) : _local->Send(link, datagram);
  }
  void Close(LinkId link) override { IsFar(link) ? _uplink->Line()->Close(link) : _local->Close(link); }
  bool Poll(TransportEvent& event) override {
    if (_local->Poll(event)) return true;
    RoomLine* line = _uplink->Line();
    if (!line) return false;
    if (line->Poll(event)) return true;
    _uplink->Work();
    return line->Poll(event);
  }
  void Flush() override { _local->Flush(); }

 private:
  std::shared_ptr<Uplink> _uplink;
  std::unique_ptr<Transport> _local = MakeEnetTransport();
};

class OnlineDiscovery : public Discovery {
 public:
  explicit OnlineDiscovery(std::shared_ptr<Uplink> uplink) : _uplink(std::move(uplink)) {}

  void Offer(const SessionOffer& offer) override {
    _local->Offer(offer);
    _uplink->Open(true, offer.isVisible ? "" : offer.name, offer.build);
    _uplink->Line()->Offer(offer.isOpen, offer.isFull);
  }
  void Ask(const SessionWanted& wanted) override {
    _local->Ask(wanted);
    _uplink->Open(false, wanted.name, wanted.build);
  }
  std::vector<SessionFound> Poll() override {
    std::vector<SessionFound> found = _local->Poll();
    _uplink->Work();
    if (RoomLine* line = _uplink->Line())
      for (SessionFound& far : line->TakeFound()) found.push_back(std::move(far));
    return found;
  }
  bool IsReachable() const override { return _uplink->Line() && _uplink->Line()->HasServer(); }

 private:
  std::shared_ptr<Uplink> _uplink;
  std::unique_ptr<Discovery> _local = MakeLocalDiscovery();
};

}  // namespace

NetworkServices OnlineRooms(std::vector<std::string> servers) {
  // A session makes its transport first, then its discovery.
  const auto latest = std::make_shared<std::shared_ptr<Uplink>>();
  return {.makeTransport =
              [latest, servers = std::move(servers)] {
                *latest = std::make_shared<Uplink>(servers);
                return std::make_unique<OnlineTransport>(*latest);
              },
          .makeDiscovery = [latest] { return std::make_unique<OnlineDiscovery>(std::exchange(*latest, nullptr)); },
          .hasServers = true};
}

}  // namespace engine
