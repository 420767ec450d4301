#include "engine/net/MemoryTransport.h"

#include <charconv>

namespace engine {

static std::string AddressOf(int peer) { return "memory:" + std::to_string(peer); }

class MemoryTransport : public Transport {
 public:
  MemoryTransport(MemoryNetwork& network, int id) : network(network), id(id) {}
  ~MemoryTransport() override { network.alive.erase(id); }

  bool Listen(int links) override {
    places = links;
    return true;
  }

  std::string Address() const override { return AddressOf(id); }

  LinkId Connect(const std::string& address) override {
    int other = 0;
    if (!address.starts_with("memory:")) return 0;
    std::from_chars(address.data() + 7, address.data() + address.size(), other);
    auto found = network.alive.find(other);
    LinkId link = ++lastLink;
    if (found == network.alive.end() || found->second->ends.size() >= static_cast<size_t>(found->second->places)) {
      network.Post(other, id, {TransportEvent::Kind::Closed, link, {}}, false);
      return link;
    }
    MemoryTransport& host = *found->second;
    LinkId there = ++host.lastLink;
    ends[link] = {other, there};
    host.ends[there] = {id, link};
    network.Post(id, other, {TransportEvent::Kind::Connected, there, {}}, false);
    network.Post(other, id, {TransportEvent::Kind::Connected, link, {}}, false);
    return link;
  }

  uint64_t Origin(LinkId link) const override {
    const auto end = ends.find(link);
    return end == ends.end() ? 0 : static_cast<uint64_t>(end->second.peer);
  }

  void Send(LinkId link, std::span<const uint8_t> datagram) override {
    auto end = ends.find(link);
    if (end == ends.end() || datagram.size() > MaxDatagram) return;
    network.bytesSent += datagram.size();
    network.datagramsSent++;
    network.Post(id, end->second.peer,
                 {TransportEvent::Kind::Received, end->second.link, {datagram.begin(), datagram.end()}}, true);
  }

  void Close(LinkId link) override {
    auto end = ends.find(link);
    if (end == ends.end()) return;
    network.Post(id, end->second.peer, {TransportEvent::Kind::Closed, end->second.link, {}}, false);
    ends.erase(end);
  }

  bool Poll(TransportEvent& event) override {
    for (auto parcel = network.underWay.begin(); parcel != network.underWay.end() && parcel->first <= network.now;) {
      if (parcel->second.to != id) {
        ++parcel;
        continue;
      }
      event = std::move(parcel->second.event);
      parcel = network.underWay.erase(parcel);
      if (event.kind == TransportEvent::Kind::Closed) {
        ends.erase(event.link);
        return true;
      }
      if (ends.contains(event.link)) return true;
    }
    return false;
  }

 private:
  friend class MemoryNetwork;
  MemoryNetwork& network;
  int id;
  int places = 0;
  LinkId lastLink = 0;
  std::map<LinkId, MemoryNetwork::End> ends;
};

class MemoryDiscovery : public Discovery {
 public:
  explicit MemoryDiscovery(MemoryNetwork& network) : network(network) {}
  ~MemoryDiscovery() override { std::erase(network.offering, this); }

  void Offer(const SessionOffer& offer) override {
    this->offer = offer;
    if (std::find(network.offering.begin(), network.offering.end(), this) == network.offering.end())
      network.offering.push_back(this);
  }
  void Ask(const SessionWanted& wanted) override {
    for (auto* other : network.offering) {
      const SessionOffer& made = other->offer;
      bool isMeant = wanted.name.empty() ? made.isOpen && made.isVisible && !made.isFull : made.name == wanted.name;
      if (!isMeant) continue;
      if (made.build == wanted.build)
        found.push_back({made.address, made.isOpen, made.isFull});
      else
        found.push_back({.isOtherBuild = true});
    }
  }
  std::vector<SessionFound> Poll() override { return std::exchange(found, {}); }
  bool IsReachable() const override { return network.isReachable; }

 private:
  MemoryNetwork& network;
  SessionOffer offer;
  std::vector<SessionFound> found;
};

std::unique_ptr<Discovery> MemoryNetwork::MakeDiscovery() { return std::make_unique<MemoryDiscovery>(*this); }

std::unique_ptr<Transport> MemoryNetwork::MakeTransport() {
  int id = ++peers;
  auto made = std::make_unique<MemoryTransport>(*this, id);
  alive[id] = made.get();
  return made;
}

void MemoryNetwork::SetUnplugged(const std::string& address, bool isUnplugged) {
  if (isUnplugged)
    unplugged.insert(address);
  else
    unplugged.erase(address);
}

void MemoryNetwork::Post(int from, int to, TransportEvent event, bool canBeLost) {
  auto chance = [&] { return static_cast<double>(random()) / 4294967296.0; };
  double jitter = (chance() * 2 - 1) * conditions.jitter;
  bool lost = canBeLost && chance() < conditions.loss;
  const auto isUnplugged = [&](int peer) { return !unplugged.empty() && unplugged.contains(AddressOf(peer)); };
  if (lost || isUnplugged(from) || isUnplugged(to)) return;
  // Links open before and close after whatever was sent over them.
  if (event.kind == TransportEvent::Kind::Connected) jitter = -conditions.jitter;
  if (event.kind == TransportEvent::Kind::Closed) jitter = conditions.jitter;
  underWay.emplace(now + std::max(0.0, conditions.delay + jitter), Parcel{std::move(event), to});
}

}  // namespace engine
