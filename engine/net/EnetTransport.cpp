#include "engine/net/EnetTransport.h"

#include <enet/enet.h>
#include <linux/errqueue.h>
#include <netinet/in.h>

#include <charconv>
#include <cstring>
#include <map>
#include <set>
#include <utility>

#include "engine/net/BootClock.h"
#include "engine/net/Discovery.h"

namespace engine {
namespace {

// The channel above decides when silence has lasted too long; ENet only has to wait longer.
constexpr enet_uint32 SilenceLimit = 120000;  // ms
constexpr enet_uint32 PingInterval = 5000;    // ms
constexpr size_t LinksPerAddress = 6;         // a crew behind one router and a few who are turned away, not all links

// ENet would hold a place for whoever greets, and greet back several times. So it hears only greetings with a ticket,
// which lies at the greeter's address for the asking.
struct TicketRequest {
  uint32_t kind = 0x514c4e47;
  uint32_t number = 0;
  uint32_t padding = 0;
};
struct Ticket {
  uint32_t kind = 0x544c4e47;
  uint32_t number = 0;  // of the question
  uint32_t ticket = 0;
};
static_assert(sizeof(Ticket) <= sizeof(TicketRequest));
constexpr double AskInterval = 0.2;  // seconds

template <class Message>
bool Read(const ENetHost& host, Message& message) {
  if (host.receivedDataLength != sizeof message || std::memcmp(host.receivedData, &message.kind, 4) != 0) return false;
  std::memcpy(&message, host.receivedData, sizeof message);
  return true;
}

bool IsSame(const ENetAddress& a, const ENetAddress& b) { return a.host == b.host && a.port == b.port; }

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
    asking[++lastLink] = {target};
    return lastLink;
  }

  uint64_t Origin(LinkId link) const override {
    const auto peer = peers.find(link);
    return peer == peers.end() ? 0 : peer->second->address.host;
  }

  void Send(LinkId link, std::span<const uint8_t> datagram) override {
    auto peer = peers.find(link);
    if (peer == peers.end() || datagram.size() > MaxDatagram) return;
    ENetPacket* packet = enet_packet_create(datagram.data(), datagram.size(), ENET_PACKET_FLAG_UNSEQUENCED);
    if (packet != nullptr && enet_peer_send(peer->second, 0, packet) != 0) enet_packet_destroy(packet);
  }

  void Close(LinkId link) override {
    asking.erase(link);
    auto peer = peers.find(link);
    if (peer == peers.end()) return;
    peer->second->data = nullptr;
    enet_peer_disconnect_now(peer->second, 0);
    peers.erase(peer);
  }

  bool Poll(TransportEvent& event) override {
    if (host == nullptr) return false;
    NoticeOwnAbsence();
    AskForTickets();
    ReadBounces();
    current = this;
    ENetEvent happened;
    int result;
    while ((result = enet_host_service(host, &happened, 0)) > 0) {
      auto link = static_cast<LinkId>(reinterpret_cast<uintptr_t>(happened.peer->data));
      switch (happened.type) {
        case ENET_EVENT_TYPE_CONNECT:
          if (link == 0) Adopt(happened.peer, link = ++lastLink);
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
    host->intercept = [](ENetHost*, ENetEvent*) { return current->IsForEnet() ? 0 : 1; };
    isListening = address != nullptr;
    const int yes = 1;
    setsockopt(host->socket, IPPROTO_IP, IP_RECVERR, &yes, sizeof yes);
    return true;
  }

  void AskForTickets() {
    const double now = SecondsSinceBoot();
    for (auto& [link, wish] : asking) {
      if (now - wish.askedAt < AskInterval) continue;
      wish.askedAt = now;
      SendRaw(wish.target, TicketRequest{.number = link});
    }
  }

  template <class Message>
  void SendRaw(const ENetAddress& to, Message message) {
    ENetBuffer buffer{.data = &message, .dataLength = sizeof message};
    enet_socket_send(host->socket, &to, &buffer, 1);
  }

  uint32_t TicketFor(const ENetAddress& address) const {
    return static_cast<uint32_t>(ProveName(secret, std::to_string(address.host) + ":" + std::to_string(address.port)));
  }

  /// Looks at what has just arrived, before ENet does.
  bool IsForEnet() {
    const ENetAddress& from = host->receivedAddress;
    if (TicketRequest question; Read(*host, question)) {
      if (isListening) SendRaw(from, Ticket{.number = question.number, .ticket = TicketFor(from)});
      return false;
    }
    if (Ticket answer; Read(*host, answer)) {
      const auto wish = asking.find(answer.number);
      if (wish == asking.end() || !IsSame(wish->second.target, from)) return false;
      asking.erase(wish);
      if (ENetPeer* peer = enet_host_connect(host, &from, 1, answer.ticket)) Adopt(peer, answer.number);
      return false;
    }
    return !IsGreeting() || (isListening && TicketOfGreeting() == TicketFor(from));
  }

  /// Whether it is for none of the present peers.
  bool IsGreeting() const {
    return host->receivedDataLength < 2 ||
           (host->receivedData[0] << 8 | host->receivedData[1]) % 0x1000 == ENET_PROTOCOL_MAXIMUM_PEER_ID;
  }
  uint32_t TicketOfGreeting() const {
    ENetProtocolConnect greeting;
    constexpr size_t Start = sizeof(ENetProtocolHeader);
    if (host->receivedDataLength != Start + sizeof greeting) return 0;
    std::memcpy(&greeting, host->receivedData + Start, sizeof greeting);
    return ENET_NET_TO_HOST_32(greeting.data);
  }

  /// The others' word that they have given up came while nobody listened.
  void NoticeOwnAbsence() {
    const double now = SecondsSinceBoot();
    if (now - std::exchange(lastPoll, now) <= longestAbsence) return;
    for (const auto& [link, peer] : peers) deserted.insert(link);
    for (const auto& [link, wish] : asking) deserted.insert(link);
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
        if (IsSame(peer->address, {to.sin_addr.s_addr, ntohs(to.sin_port)})) deserted.insert(link);
      for (const auto& [link, wish] : asking)
        if (IsSame(wish.target, {to.sin_addr.s_addr, ntohs(to.sin_port)})) deserted.insert(link);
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
      if (!peers.contains(link) && !asking.contains(link)) continue;
      Close(link);
      event = {TransportEvent::Kind::Closed, link, {}};
      return true;
    }
    return false;
  }

  void Adopt(ENetPeer* peer, LinkId link) {
    peers[link] = peer;
    peer->data = reinterpret_cast<void*>(static_cast<uintptr_t>(link));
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
  struct Wish {
    ENetAddress target;
    double askedAt = -1;
  };
  std::map<LinkId, Wish> asking;  // links that wait for their ticket
  const Nonce secret = MakeNonce();
  bool isListening = false;
  static inline thread_local EnetTransport* current = nullptr;  // whose host ENet serves
  std::set<LinkId> deserted;
};

}  // namespace

std::unique_ptr<Transport> MakeEnetTransport(double longestAbsence) {
  return std::make_unique<EnetTransport>(longestAbsence);
}

}  // namespace engine
