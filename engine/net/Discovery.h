#pragma once
#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// What a host tells of its session.
struct SessionOffer {
  std::string name;
  std::string address;  // where the host's transport listens
  uint64_t build = 0;   // peers with another number can't play together
  bool isOpen = true;
  bool isVisible = true;
  bool isFull = false;
};

struct SessionWanted {
  std::string name;  // empty for any open and visible session with a free place
  uint64_t build = 0;
};

struct SessionFound {
  std::string address;
  bool isOpen = true;
  bool isFull = false;
  bool isOtherBuild = false;  // it would be the one, but can't be joined; it has no address
};

/// Finds sessions by name or at random. Never tells a session's name: who asks must have it, and who answers too.
class Discovery {
 public:
  virtual ~Discovery() = default;
  /// Makes a session known, or what has changed about it, until this object goes.
  virtual void Offer(const SessionOffer& offer) = 0;
  /// Asks once; answers come from `Poll`.
  virtual void Ask(const SessionWanted& wanted) = 0;
  /// Answers others and gives the sessions that have been found since the last call.
  virtual std::vector<SessionFound> Poll() = 0;
  /// False when it should reach beyond the local network, but has not.
  virtual bool IsReachable() const { return true; }
};

using Nonce = std::array<uint64_t, 2>;
Nonce MakeNonce();
/// Shows to somebody who knows a session's name that one knows it too, without saying it. Never 0.
uint64_t ProveName(const Nonce& nonce, std::string_view name);

}  // namespace engine
