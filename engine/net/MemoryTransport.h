#pragma once
#include <map>
#include <random>
#include <set>

#include "engine/net/Discovery.h"
#include "engine/net/Transport.h"

namespace engine {

/// A network inside one process, with its own clock, for tests and for play on one device. Who has missed a goodbye
/// hears nothing more: no machine or room server answers here for a peer that has gone.
class MemoryNetwork {
 public:
  struct Conditions {
    double delay = 0;   // seconds one way
    double jitter = 0;  // seconds more or less, even chances
    double loss = 0;    // share of datagrams that vanish
  };

  explicit MemoryNetwork(uint32_t seed = 1) : _random(seed) {}

  std::unique_ptr<Transport> MakeTransport();
  /// Finds the sessions of this network's peers.
  std::unique_ptr<Discovery> MakeDiscovery();
  /// Lets time pass. Nothing arrives otherwise, not even without delay.
  void Step(double seconds) { _now += seconds; }
  double Now() const { return _now; }
  /// Nothing gets in or out of the peer at this address until it is plugged in again.
  void SetUnplugged(const std::string& address, bool isUnplugged);

  Conditions conditions;
  bool isReachable = true;  // beyond it, as far as its peers know
  uint64_t bytesSent = 0;
  uint64_t datagramsSent = 0;

 private:
  friend class MemoryTransport;
  friend class MemoryDiscovery;
  struct Parcel {
    TransportEvent event;
    int to = 0;
  };
  struct End {
    int peer = 0;
    LinkId link = 0;
  };

  void Post(int from, int to, TransportEvent event, bool canBeLost);

  double _now = 0;
  std::mt19937 _random;
  int _peers = 0;
  std::map<int, class MemoryTransport*> _alive;
  std::set<std::string> _unplugged;
  std::multimap<double, Parcel> _underWay;
  std::vector<class MemoryDiscovery*> _offering;
};

}  // namespace engine
