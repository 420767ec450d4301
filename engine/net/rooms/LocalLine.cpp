#include "engine/net/rooms/LocalLine.h"

namespace engine::rooms {
namespace {

// Hosts take the first free port of a small range, so that several on one device are found.
constexpr uint16_t kFirstPort = 47310, kPorts = 16;
constexpr int kMostAtOnce = 1000;  // datagrams; a flood must not stop the game
// Host and server of one device, to each other.
constexpr Address kHost{}, kServer{.port = 1};

bool IsHostsPort(uint16_t port) { return port >= kFirstPort && port < kFirstPort + kPorts; }

}  // namespace

LocalLine::LocalLine(bool isHost, const std::string& code, uint64_t build)
    : _line(
          isHost, code, build,
          [this](const Address& to, std::span<const uint8_t> datagram) {
            if (!_server)
              _socket->Send(to, datagram);
            else if (to == kServer)  // its guests have no other address for it
              _server->Receive(_now, kHost, datagram);
          },
          true) {
  if (isHost) {
    constexpr double kNoLimit = 1e9;  // bytes a second
    _server.emplace(
        [this](const Address& to, std::span<const uint8_t> datagram) {
          if (to == kHost)
            _fromServer.emplace_back(datagram.begin(), datagram.end());
          else
            _socket->Send(to, datagram);
        },
        kNoLimit, kNoLimit);
    _line.AddServer(kServer);
  }
  for (uint16_t i = 0; isHost && i < kPorts && !(_socket && _socket->IsOpen()); ++i)
    _socket = std::make_unique<UdpSocket>(static_cast<uint16_t>(kFirstPort + i));
  if (!_socket || !_socket->IsOpen()) _socket = std::make_unique<UdpSocket>();
  _socket->AllowBroadcast();
  _socket->KeepRefused();
}

LocalLine::~LocalLine() { _line.Leave(); }

void LocalLine::Ask() {
  for (Address place : Neighbourhood())
    for (place.port = kFirstPort; IsHostsPort(place.port); ++place.port) _line.AskAt(place);
}

void LocalLine::Work(double now) {
  _now = now;
  Address from;
  std::span<const uint8_t> datagram;
  for (int i = 0; i < kMostAtOnce && !(datagram = _socket->Receive(from)).empty(); ++i) Hear(from, datagram);
  for (int i = 0; i < kMostAtOnce && !(datagram = _socket->ReceiveRefused(from)).empty(); ++i)
    HearRefusal(from, datagram);
  HandOver();
  _line.Tick(now);
  HandOver();
  if (_server && now - _forgotAt >= 1) _server->ForgetTheSilent(_forgotAt = now);
}

void LocalLine::Hear(const Address& from, std::span<const uint8_t> datagram) {
  if (_server) {
    AnswerOldGame(from, datagram);
    Request question;
    const bool isForeign = Read(datagram, question) && question.action == Action::Host;  // it serves its own room alone
    return isForeign ? void() : _server->Receive(_now, from, datagram);
  }
  Who who;
  if (Read(datagram, who) && IsHostsPort(from.port)) _line.AddServer(from);
  _line.Receive(_now, from, datagram);
}

/// The machine of a game that has crashed answers that nobody listens any more. A room server would tell of it.
void LocalLine::HearRefusal(const Address& from, std::span<const uint8_t> datagram) {
  Carry head;
  if (datagram.size() < sizeof head || datagram[0] != static_cast<uint8_t>(head.kind)) return;
  std::memcpy(&head, datagram.data(), sizeof head);
  _line.Receive(_now, _server ? kServer : from, BytesOf(Gone{.link = head.link}));
}

/// Older games ask for rooms in another way. To this answer they tell their players that there is another version.
void LocalLine::AnswerOldGame(const Address& from, std::span<const uint8_t> question) {
  struct {
    std::array<uint8_t, 8> kind{'G', 'L', 'S', 'Q'};
    std::array<uint8_t, 8> number{};
  } start;
  constexpr size_t kLength = 40;
  if (question.size() != kLength || std::memcmp(question.data(), start.kind.data(), start.kind.size()) != 0) return;
  std::memcpy(start.number.data(), question.data() + start.kind.size(), start.number.size());
  start.kind[3] = 'A';
  _socket->Send(from, {start.kind.data(), sizeof start});
}

void LocalLine::HandOver() {
  for (; !_fromServer.empty(); _fromServer.pop_front()) _line.Receive(_now, kServer, _fromServer.front());
}

}  // namespace engine::rooms
