#include "engine/net/EnetTransport.h"

#include <enet/enet.h>
#include <linux/errqueue.h>
#include <netinet/in.h>

#include <charconv>
#include <cstring>
#include <ctime>
#include <map>
#include <set>
#include <utility>

namespace engine {
namespace {

// The channel above decides when silence has lasted too long; ENet only has to wait longer.
constexpr enet_uint32 SilenceLimit = 120000;  // ms
constexpr enet_uint32 PingInterval = 5000;    // ms
constexpr size_t LinksPerAddress = 6;         // a crew behind one router and a few who are turned away, not all links

/// Unlike the game's clock, this one goes on while the device sleeps.
double SecondsSinceBoot() {
  timespec now{};
  clock_gettime(CLOCK_BOOTTIME, &now);
  return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) / 1e9;
}

class EnetTransport : public Transport {
 public:
  explicit EnetTransport(double longestAbsence) : longestAbsence(longestAbsence) { ready = enet_initialize() == 0; }

  ~EnetTransport() override {
    if (host != nullptr) enet_host_destroy(host);
    if (ready) enet_deinitialize();
  }

  bool Listen(int links) override {
    ENetAddress any{ENET_HOST_ANY, ENET_PORT_ANY};
    return Open(&any, static_cast<size_t>(links));
  }

  std::string Address() const override {
    ENetAddress bound{};
    if (host == nullptr || enet_socket_get_address(host->socket, &bound) != 0) return "";
    return "127.0.0.1:" + std::to_string(bound.port);
  }

  LinkId Connect(const std::string& address) override {
    size_t colon = address.rfind(':');
    ENetAddress target{};
    if (colon == std::string::npos || !Open(nullptr, 4)) return 0;
    auto end = address.data() + address.size();
    auto [stop, error] = std::from_chars(address.data() + colon + 1, end, target.port);
    if (error != std::errc() || stop != end) return 0;
    if (enet_address_set_host_ip(&target, address.substr(0, colon).c_str()) != 0) return 0;
    ENetPeer* peer = enet_host_connect(host, &target, 1, 0);
    return peer == nullptr ? 0 : Adopt(peer);
  }

  void Send(LinkId link, std::span<const uint8_t> datagram) override {
    auto peer = peers.find(link);
    if (peer == peers.end() || datagram.size() > MaxDatagram) return;
    ENetPacket* packet = enet_packet_create(datagram.data(), datagram.size(), ENET_PACKET_FLAG_UNSEQUENCED);
    if (packet != nullptr && enet_peer_send(peer->second, 0, packet) != 0) enet_packet_destroy(packet);
  }

  void Close(LinkId link) override {
    auto peer = peers.find(link);
    if (peer == peers.end()) return;
    peer->second->data = nullptr;
    enet_peer_disconnect_now(peer->second, 0);
    peers.erase(peer);
  }

  bool Poll(TransportEvent& event) override {
    if (host == nullptr) return false;
    NoticeOwnAbsence();
    ReadBounces();
    ENetEvent happened;
    int result;
    while ((result = enet_host_service(host, &happened, 0)) > 0) {
      auto link = static_cast<LinkId>(reinterpret_cast<uintptr_t>(happened.peer->data));
      switch (happened.type) {
        case ENET_EVENT_TYPE_CONNECT:
          if (link == 0) link = Adopt(happened.peer);
          Tune(happened.peer);
          event = {TransportEvent::Kind::Connected, link, {}};
          return true;
        case ENET_EVENT_TYPE_DISCONNECT:
          happened.peer->data = nullptr;
          if (peers.erase(link) == 0) continue;
          event = {TransportEvent::Kind::Closed, link, {}};
          return true;
        case ENET_EVENT_TYPE_RECEIVE: {
          ENetPacket* packet = happened.packet;
          event = {TransportEvent::Kind::Received, link, {packet->data, packet->data + packet->dataLength}};
          enet_packet_destroy(packet);
          if (peers.contains(link)) return true;
          continue;
        }
        case ENET_EVENT_TYPE_NONE:
          break;
      }
    }
    // Only when all that has arrived is handed out: a peer's last words may be among it.
    return result == 0 && CloseDeserted(event);
  }

  void Flush() override {
    if (host != nullptr) enet_host_flush(host);
  }

 private:
  bool Open(const ENetAddress* address, size_t links) {
    if (host != nullptr) return true;
    if (!ready) return false;
    host = enet_host_create(address, links, 1, 0, 0);
    if (host == nullptr) return false;
    host->maximumPacketSize = MaxDatagram;
    host->maximumWaitingData = 256 * 1024;
    host->duplicatePeers = std::min(links, LinksPerAddress);
    const int yes = 1;
    setsockopt(host->socket, IPPROTO_IP, IP_RECVERR, &yes, sizeof yes);
    return true;
  }

  /// The others' word that they have given up came while nobody listened.
  void NoticeOwnAbsence() {
    const double now = SecondsSinceBoot();
    if (now - std::exchange(lastPoll, now) <= longestAbsence) return;
    for (const auto& [link, peer] : peers) deserted.insert(link);
  }

  /// A machine whose game has crashed answers that nobody has the port any more, which spares the others the long
  /// silence. Other bounces may pass, as those of a sleeping device do, and end nothing.
  void ReadBounces() {
    while (true) {
      sockaddr_in to{};
      alignas(cmsghdr) char details[256];
      msghdr bounce{
          .msg_name = &to, .msg_namelen = sizeof to, .msg_control = details, .msg_controllen = sizeof details};
      if (recvmsg(host->socket, &bounce, MSG_ERRQUEUE) < 0) return;
      if (!IsRefusal(bounce)) continue;
      for (const auto& [link, peer] : peers)
        if (peer->address.host == to.sin_addr.s_addr && peer->address.port == ntohs(to.sin_port)) deserted.insert(link);
    }
  }

  static bool IsRefusal(msghdr& bounce) {
    for (cmsghdr* detail = CMSG_FIRSTHDR(&bounce); detail != nullptr; detail = CMSG_NXTHDR(&bounce, detail)) {
      if (detail->cmsg_level != IPPROTO_IP || detail->cmsg_type != IP_RECVERR) continue;
      sock_extended_err error;
      std::memcpy(&error, CMSG_DATA(detail), sizeof error);
      return error.ee_errno == ECONNREFUSED;
    }
    return false;
  }

  bool CloseDeserted(TransportEvent& event) {
    while (!deserted.empty()) {
      const LinkId link = deserted.extract(deserted.begin()).value();
      if (!peers.contains(link)) continue;
      Close(link);
      event = {TransportEvent::Kind::Closed, link, {}};
      return true;
    }
    return false;
  }

  LinkId Adopt(ENetPeer* peer) {
    peers[++lastLink] = peer;
    peer->data = reinterpret_cast<void*>(static_cast<uintptr_t>(lastLink));
    return lastLink;
  }

  static void Tune(ENetPeer* peer) {
    enet_peer_timeout(peer, ENET_PEER_TIMEOUT_LIMIT, SilenceLimit, SilenceLimit);
    enet_peer_ping_interval(peer, PingInterval);
    // ENet would throw datagrams away on a bad line; the channel above needs each of them then.
    peer->packetThrottleDeceleration = 0;
  }

  const double longestAbsence;
  double lastPoll = SecondsSinceBoot();
  bool ready = false;
  ENetHost* host = nullptr;
  LinkId lastLink = 0;
  std::map<LinkId, ENetPeer*> peers;
  std::set<LinkId> deserted;
};

}  // namespace

std::unique_ptr<Transport> MakeEnetTransport(double longestAbsence) {
  return std::make_unique<EnetTransport>(longestAbsence);
}

}  // namespace engine
