#include <arpa/inet.h>
#include <fcntl.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sodium.h>
#include <sys/socket.h>
#include <unistd.h>

#include <charconv>
#include <chrono>
#include <cstring>
#include <random>

#include "engine/net/Discovery.h"
#include "engine/net/Guesses.h"

namespace engine {
namespace {

// Hosts take the first free port of a small range, so that several on one machine are found.
constexpr uint16_t FirstPort = 47310;
constexpr uint16_t Ports = 16;
constexpr int AnswersPerPoll = 64;

// Question and answer must stay as they are: by them different builds learn of each other.
struct Question {
  uint32_t kind = 0x51534c47;
  uint32_t padding = 0;
  Nonce nonce{};
  uint64_t build = 0;
  uint64_t proof = 0;  // of the wanted name; 0 for any session
};

// Shorter than the question, so that nobody can use a host to flood others.
struct Answer {
  uint32_t kind = 0x41534c47;
  uint16_t port = 0;  // 0 for another build than the one that asks
  uint8_t isOpen = 0;
  uint8_t isFull = 0;
  uint64_t seal = 0;
};

/// Shows that the answer is for this question, and comes from a host who knows the name if there was one.
uint64_t SealOf(const Answer& answer, const Nonce& nonce, const std::string& name) {
  if (name.empty() || answer.port == 0) return nonce[0];
  const int flags = answer.isOpen + 2 * answer.isFull;
  return ProveName(nonce, std::to_string(answer.port) + ":" + std::to_string(flags) + " of " + name);
}

class LocalDiscovery : public Discovery {
 public:
  ~LocalDiscovery() override {
    if (_socket >= 0) close(_socket);
  }

  void Offer(const SessionOffer& offer) override {
    _offer = offer;
    size_t colon = offer.address.rfind(':');
    if (colon != std::string::npos)
      std::from_chars(offer.address.data() + colon + 1, offer.address.data() + offer.address.size(), _port);
    for (uint16_t i = 0; i < Ports && !_isOffering; i++) _isOffering = Open(static_cast<uint16_t>(FirstPort + i));
  }

  void Ask(const SessionWanted& wanted) override {
    if (_socket < 0 && !Open(0)) return;
    if (_nonce == Nonce{}) _nonce = MakeNonce();
    _wanted = wanted.name;
    Question question{.nonce = _nonce, .build = wanted.build};
    if (!wanted.name.empty()) question.proof = ProveName(_nonce, wanted.name);

    std::vector<in_addr_t> targets{htonl(INADDR_LOOPBACK)};
    ifaddrs* interfaces = nullptr;
    if (getifaddrs(&interfaces) == 0) {
      for (ifaddrs* at = interfaces; at != nullptr; at = at->ifa_next)
        if (at->ifa_addr != nullptr && at->ifa_addr->sa_family == AF_INET && at->ifa_flags & IFF_BROADCAST &&
            at->ifa_broadaddr != nullptr)
          targets.push_back(reinterpret_cast<sockaddr_in*>(at->ifa_broadaddr)->sin_addr.s_addr);
      freeifaddrs(interfaces);
    }
    for (in_addr_t target : targets)
      for (uint16_t i = 0; i < Ports; i++)
        Send(&question, sizeof question, target, htons(static_cast<uint16_t>(FirstPort + i)));
  }

  std::vector<SessionFound> Poll() override {
    std::vector<SessionFound> found;
    for (int i = 0; _socket >= 0 && i < AnswersPerPoll; i++) {
      char bytes[64];
      sockaddr_in from{};
      socklen_t fromLength = sizeof from;
      ssize_t length = recvfrom(_socket, bytes, sizeof bytes, 0, reinterpret_cast<sockaddr*>(&from), &fromLength);
      if (length < 0) break;
      Question question;
      Answer answer;
      if (length == sizeof question && std::memcmp(bytes, &question.kind, 4) == 0) {
        std::memcpy(&question, bytes, sizeof question);
        Reply(question, from);
      } else if (length == sizeof answer && std::memcmp(bytes, &answer.kind, 4) == 0) {
        std::memcpy(&answer, bytes, sizeof answer);
        char text[INET_ADDRSTRLEN];
        if (answer.seal != SealOf(answer, _nonce, _wanted) ||
            inet_ntop(AF_INET, &from.sin_addr, text, sizeof text) == nullptr)
          continue;
        if (answer.port == 0)
          found.push_back({.isOtherBuild = true});
        else
          found.push_back(
              {std::string(text) + ":" + std::to_string(answer.port), answer.isOpen != 0, answer.isFull != 0});
      }
    }
    return found;
  }

 private:
  bool Open(uint16_t port) {
    int made = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    if (made < 0) return false;
    int yes = 1;
    sockaddr_in any{};
    any.sin_family = AF_INET;
    any.sin_port = htons(port);
    if (setsockopt(made, SOL_SOCKET, SO_BROADCAST, &yes, sizeof yes) != 0 || fcntl(made, F_SETFL, O_NONBLOCK) != 0 ||
        bind(made, reinterpret_cast<sockaddr*>(&any), sizeof any) != 0) {
      close(made);
      return false;
    }
    if (_socket >= 0) close(_socket);
    _socket = made;
    return true;
  }

  void Send(const void* bytes, size_t length, in_addr_t address, in_port_t port) {
    sockaddr_in to{};
    to.sin_family = AF_INET;
    to.sin_addr.s_addr = address;
    to.sin_port = port;
    sendto(_socket, bytes, length, 0, reinterpret_cast<sockaddr*>(&to), sizeof to);
  }

  void Reply(const Question& question, const sockaddr_in& from) {
    if (!_isOffering) return;
    const bool isNamed = question.proof != 0;
    const std::chrono::duration<double> now = std::chrono::steady_clock::now().time_since_epoch();
    if (isNamed ? !_guesses.Hears(from.sin_addr.s_addr, question.proof,
                                  question.proof == ProveName(question.nonce, _offer.name), now.count())
                : !_offer.isOpen || !_offer.isVisible || _offer.isFull)
      return;
    Answer answer;
    if (question.build == _offer.build) answer = {.port = _port, .isOpen = _offer.isOpen, .isFull = _offer.isFull};
    answer.seal = SealOf(answer, question.nonce, isNamed ? _offer.name : "");
    Send(&answer, sizeof answer, from.sin_addr.s_addr, from.sin_port);
  }

  int _socket = -1;
  bool _isOffering = false;
  SessionOffer _offer;
  uint16_t _port = 0;
  Guesses _guesses;
  Nonce _nonce{};
  std::string _wanted;
};

}  // namespace

std::unique_ptr<Discovery> MakeLocalDiscovery() { return std::make_unique<LocalDiscovery>(); }

Nonce MakeNonce() {
  std::random_device random;
  auto draw = [&] { return static_cast<uint64_t>(random()) << 32 | random(); };
  return {draw(), draw() | 1};
}

uint64_t ProveName(const Nonce& nonce, std::string_view name) {
  static_assert(sizeof nonce == crypto_shorthash_KEYBYTES);
  uint64_t proof;
  crypto_shorthash(reinterpret_cast<uint8_t*>(&proof), reinterpret_cast<const uint8_t*>(name.data()), name.size(),
                   reinterpret_cast<const uint8_t*>(nonce.data()));
  return proof == 0 ? 1 : proof;
}

}  // namespace engine
