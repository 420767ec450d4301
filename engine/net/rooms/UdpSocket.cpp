/*
 * Moves datagrams over one UDP socket and finds addresses to send to: the broadcast addresses of
 * local networks and those behind a server's name. SystemAddress converts between the system's
 * structures and Address, which holds IPv4 in its mapped IPv6 form. The constructor decides once
 * whether the socket speaks both families or IPv4 alone, and Send goes by that. Receive and
 * ReceiveRefused fill the same buffer, so a call of either overwrites what the other returned.
 */
#include "engine/net/rooms/UdpSocket.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <linux/errqueue.h>
#include <net/if.h>
#include <netdb.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <charconv>
#include <cstring>
#include <thread>
#include <utility>

namespace engine::rooms {
namespace {

constexpr std::array<uint8_t, 12> kOldPrefix{0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0xff, 0xff};

bool IsOld(const Address& address) { return std::equal(kOldPrefix.begin(), kOldPrefix.end(), address.host.begin()); }

/// An address as the system has it, for either family.
union SystemAddress {
  sockaddr any;
  sockaddr_in old;
  sockaddr_in6 modern;

  // Zeroing the largest member clears the whole union, so fields that are not set below stay 0 for
  // either family.
  SystemAddress() : modern{} {}
  SystemAddress(const Address& address, bool isOld) : modern{} {
    if (isOld) {
      old.sin_family = AF_INET;
      old.sin_port = htons(address.port);
      std::memcpy(&old.sin_addr, &address.host[kOldPrefix.size()], sizeof old.sin_addr);
    } else {
      modern.sin6_family = AF_INET6;
      modern.sin6_port = htons(address.port);
      std::memcpy(&modern.sin6_addr, address.host.data(), sizeof modern.sin6_addr);
    }
  }
  operator Address() const {
    Address address;
    if (any.sa_family == AF_INET) {
      std::copy(kOldPrefix.begin(), kOldPrefix.end(), address.host.begin());
      std::memcpy(&address.host[kOldPrefix.size()], &old.sin_addr, sizeof old.sin_addr);
      address.port = ntohs(old.sin_port);
    } else {
      std::memcpy(address.host.data(), &modern.sin6_addr, sizeof modern.sin6_addr);
      address.port = ntohs(modern.sin6_port);
    }
    return address;
  }
};

std::vector<Address> Resolve(const std::string& host, uint16_t port, int flags) {
  const addrinfo wanted{.ai_flags = flags, .ai_socktype = SOCK_DGRAM};
  addrinfo* first = nullptr;
  std::vector<Address> found;
  if (getaddrinfo(host.c_str(), nullptr, &wanted, &first) != 0) return found;
  for (const addrinfo* at = first; at != nullptr; at = at->ai_next) {
    SystemAddress address;
    std::memcpy(&address, at->ai_addr, std::min<size_t>(sizeof address, at->ai_addrlen));
    found.push_back(address);
    found.back().port = port;
  }
  freeaddrinfo(first);
  return found;
}

}  // namespace

UdpSocket::UdpSocket(uint16_t port) {
  constexpr int kKind = SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC;
  _socket = socket(AF_INET6, kKind, 0);
  if (_socket < 0) {
    _isOld = true;
    _socket = socket(AF_INET, kKind, 0);
  }
  const int no = 0, room = 4 << 20;
  // With this off, one IPv6 socket takes IPv4 too. On an IPv4 socket the call fails and changes
  // nothing.
  setsockopt(_socket, IPPROTO_IPV6, IPV6_V6ONLY, &no, sizeof no);
  setsockopt(_socket, SOL_SOCKET, SO_RCVBUF, &room, sizeof room);
  setsockopt(_socket, SOL_SOCKET, SO_SNDBUF, &room, sizeof room);
  const SystemAddress any({.port = port}, _isOld);
  if (_socket < 0 || bind(_socket, &any.any, sizeof any) == 0) return;
  // close may change errno, so the reason that bind gave is kept across it. The -1 makes IsOpen
  // false and keeps the destructor from closing twice.
  const int reason = errno;
  close(std::exchange(_socket, -1));
  errno = reason;
}

UdpSocket::~UdpSocket() {
  if (_socket >= 0) close(_socket);
}

uint16_t UdpSocket::Port() const {
  SystemAddress own;
  socklen_t length = sizeof own;
  return getsockname(_socket, &own.any, &length) == 0 ? Address(own).port : uint16_t(0);
}

void UdpSocket::Send(const Address& to, std::span<const uint8_t> datagram) {
  if (_isOld && !IsOld(to)) return;
  const SystemAddress target(to, _isOld);
  // When the buffer is full, EAGAIN, the datagram is dropped rather than tried again.
  auto send = [&] { return sendto(_socket, datagram.data(), datagram.size(), 0, &target.any, sizeof target); };
  // The system tells here that an earlier datagram, perhaps to somebody else, was refused or found no way. This one has
  // not left then.
  if (send() < 0 && errno != EAGAIN) send();
}

std::span<uint8_t> UdpSocket::Receive(Address& from) {
  SystemAddress sender;
  ssize_t size = -1;
  // News that somebody was out of reach come before datagrams, one at a time. A broken socket has no end of them.
  for (int tries = 0; tries < 100; ++tries) {
    socklen_t length = sizeof sender;
    size = recvfrom(_socket, _datagram.data(), _datagram.size(), 0, &sender.any, &length);
    if (size >= 0 || errno == EAGAIN) break;
  }
  if (size < 0) return {};
  from = sender;
  if (size == 0) _datagram[static_cast<size_t>(size++)] = 0;
  return std::span(_datagram).first(static_cast<size_t>(size));
}

void UdpSocket::AllowBroadcast() const {
  const int yes = 1;
  setsockopt(_socket, SOL_SOCKET, SO_BROADCAST, &yes, sizeof yes);
}

void UdpSocket::KeepRefused() const {
  const int yes = 1;
  // A socket for both families reports IPv4 refusals at the IPv4 level, so both options are set;
  // on an IPv4 socket the first fails unheeded.
  setsockopt(_socket, IPPROTO_IPV6, IPV6_RECVERR, &yes, sizeof yes);
  setsockopt(_socket, IPPROTO_IP, IP_RECVERR, &yes, sizeof yes);
}

std::span<uint8_t> UdpSocket::ReceiveRefused(Address& to) {
  constexpr int kMostOthers = 1000;  // at once: other things go wrong too, and strangers can pretend that they do
  for (int i = 0; i < kMostOthers; ++i) {
    SystemAddress target;
    iovec text{_datagram.data(), _datagram.size()};
    alignas(cmsghdr) char details[256];
    msghdr bounce{.msg_name = &target,
                  .msg_namelen = sizeof target,
                  .msg_iov = &text,
                  .msg_iovlen = 1,
                  .msg_control = details,
                  .msg_controllen = sizeof details};
    // The error queue gives back the datagram that was sent, with its destination as the name, and
    // taking it removes it. This doesn't wait, whatever the socket's mode.
    const ssize_t size = recvmsg(_socket, &bounce, MSG_ERRQUEUE);
    if (size < 0) return {};
    for (cmsghdr* detail = CMSG_FIRSTHDR(&bounce); detail != nullptr; detail = CMSG_NXTHDR(&bounce, detail)) {
      if (detail->cmsg_type != (detail->cmsg_level == IPPROTO_IP ? IP_RECVERR : IPV6_RECVERR)) continue;
      sock_extended_err error;
      std::memcpy(&error, CMSG_DATA(detail), sizeof error);
      // What is skipped here is gone from the queue. An empty datagram can't be reported, because
      // an empty span means that there are none left.
      if (error.ee_errno != ECONNREFUSED || size == 0) continue;
      to = target;
      return std::span(_datagram).first(static_cast<size_t>(size));
    }
  }
  return {};
}

void UdpSocket::Wait(int milliseconds) const {
  // poll also wakes for errors without being asked, so a kept refusal ends the wait too.
  pollfd waiting{_socket, POLLIN, 0};
  poll(&waiting, 1, milliseconds);
}

std::vector<Address> Neighbourhood() {
  SystemAddress own;
  own.old = {.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
  std::vector<Address> places{own};
  ifaddrs* interfaces = nullptr;
  if (getifaddrs(&interfaces) != 0) return places;
  for (const ifaddrs* at = interfaces; at != nullptr; at = at->ifa_next) {
    // ifa_broadaddr shares its place with the far end of a point-to-point link, so the flag has to
    // tell which it is.
    const bool isNetwork = at->ifa_addr != nullptr && at->ifa_addr->sa_family == AF_INET &&
                           (at->ifa_flags & IFF_BROADCAST) != 0 && at->ifa_broadaddr != nullptr;
    if (!isNetwork) continue;
    std::memcpy(&own.old, at->ifa_broadaddr, sizeof own.old);
    own.old.sin_port = 0;
    places.push_back(own);
  }
  freeifaddrs(interfaces);
  return places;
}

std::future<std::vector<Address>> LookUp(const std::string& server) {
  // "name", "name:port", "[2001:db8::5]:port" or a bare "2001:db8::5".
  std::string host = server;
  uint16_t port = UsualPort;
  const size_t colon = server.rfind(':');
  // A single colon, or one after a bracket, starts a port. In 2001:db8::5 the last colon has
  // others before it and no bracket, so all of it is the host.
  const bool hasPort = colon != std::string::npos && (server.find(':') == colon || server[colon - 1] == ']');
  if (hasPort) {
    host.resize(colon);
    const char* end = server.data() + server.size();
    const auto [last, error] = std::from_chars(server.data() + colon + 1, end, port);
    // "name:70000", "name:80x" and "name:" all give port 0, and with it an empty result.
    if (last != end || error != std::errc()) port = 0;
  }
  if (host.starts_with('[') && host.ends_with(']')) host = host.substr(1, host.size() - 2);

  // This future doesn't wait in its destructor, as one from std::async would, so the caller may
  // drop it while the thread still looks.
  std::promise<std::vector<Address>> promise;
  std::future<std::vector<Address>> result = promise.get_future();
  std::vector<Address> found;
  if (port != 0 && !host.empty()) found = Resolve(host, port, AI_NUMERICHOST);
  if (port == 0 || host.empty() || !found.empty())
    promise.set_value(found);
  else
    std::thread([host, port, promise = std::move(promise)]() mutable {
      promise.set_value(Resolve(host, port, 0));
    }).detach();
  return result;
}

}  // namespace engine::rooms
