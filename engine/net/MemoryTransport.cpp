#include "engine/net/MemoryTransport.h"

#include <charconv>

namespace engine {

static std::string AddressOf(int peer) { return "memory:" + std::to_string(peer); }

class MemoryTransport : public Transport {
 public:
  MemoryTransport(MemoryNetwork& network, int id) : _network(network), _id(id) {}
  ~MemoryTransport() override { _network._alive.erase(_id); }

  bool Listen(int links) override {
    _places = links;
    return true;
  }

  std::string Address() const override { return AddressOf(_id); }

  LinkId Connect(const std::string& address) override {
    int other = 0;
    if (!address.starts_with("memory:")) return 0;
    std::from_chars(address.data() + 7, address.data() + address.size(), other);
    auto found = _network._alive.find(other);
    LinkId link = ++_lastLink;
    if (found == _network._alive.end() || found->second->_ends.size() >= static_cast<size_t>(found->second->_places)) {
      _network.Post(other, _id, {TransportEvent::Kind::Closed, link, {}}, false);
      return link;
    }
    MemoryTransport& host = *found->second;
    LinkId there = ++host._lastLink;
    _ends[link] = {other, there};
    host._ends[there] = {_id, link};
    _network.Post(_id, other, {TransportEvent::Kind::Connected, there, {}}, false);
    _network.Post(other, _id, {TransportEvent::Kind::Connected, link, {}}, false);
    return link;
  }

  uint64_t Origin(LinkId link) const override {
    const auto end = _ends.find(link);
    return end == _ends.end() ? 0 : static_cast<uint64_t>(end->second.peer);
  }

  void Send(LinkId link, std::span<const uint8_t> datagram) override {
    auto end = _ends.find(link);
    if (end == _ends.end() || datagram.size() > MaxDatagram) return;
    _network.bytesSent += datagram.size();
    _network.datagramsSent++;
    _network.Post(_id, end->second.peer,
                  {TransportEvent::Kind::Received, end->second.link, {datagram.begin(), datagram.end()}}, true);
  }

  void Close(LinkId link) override {
    auto end = _ends.find(link);
    if (end == _ends.end()) return;
    _network.Post(_id, end->second.peer, {TransportEvent::Kind::Closed, end->second.link, {}}, false);
    _ends.erase(end);
  }

  bool Poll(TransportEvent& event) override {
    for (auto parcel = _network._underWay.begin();
         parcel != _network._underWay.end() && parcel->first <= _network._now;) {
      if (parcel->second.to != _id) {
        ++parcel;
        continue;
      }
      event = std::move(parcel->second.event);
      parcel = _network._underWay.erase(parcel);
      if (event.kind == TransportEvent::Kind::Closed) {
        _ends.erase(event.link);
        return true;
      }
      if (_ends.contains(event.link)) return true;
    }
    return false;
  }

 private:
  friend class MemoryNetwork;
  MemoryNetwork& _network;
  int _id;
  int _places = 0;
  LinkId _lastLink = 0;
  std::map<LinkId, MemoryNetwork::End> _ends;
};

class MemoryDiscovery : public Discovery {
 public:
  explicit MemoryDiscovery(MemoryNetwork& network) : _network(network) {}
  ~MemoryDiscovery() override { std::erase(_network._offering, this); }

  void Offer(const SessionOffer& offer) override {
    _offer = offer;
    if (std::find(_network._offering.begin(), _network._offering.end(), this) == _network._offering.end())
      _network._offering.push_back(this);
  }
  void Ask(const SessionWanted& wanted) override {
    for (auto* other : _network._offering) {
      const SessionOffer& made = other->_offer;
      bool isMeant = wanted.name.empty() ? made.isOpen && made.isVisible && !made.isFull : made.name == wanted.name;
      if (!isMeant) continue;
      if (made.build == wanted.build)
        _found.push_back({made.address, made.isOpen, made.isFull});
      else
        _found.push_back({.isOtherBuild = true});
    }
  }
  std::vector<SessionFound> Poll() override { return std::exchange(_found, {}); }
  bool IsReachable() const override { return _network.isReachable; }

 private:
  MemoryNetwork& _network;
  SessionOffer _offer;
  std::vector<SessionFound> _found;
};

std::unique_ptr<Discovery> MemoryNetwork::MakeDiscovery() { return std::make_unique<MemoryDiscovery>(*this); }

std::unique_ptr<Transport> MemoryNetwork::MakeTransport() {
  int id = ++_peers;
  auto made = std::make_unique<MemoryTransport>(*this, id);
  _alive[id] = made.get();
  return made;
}

void MemoryNetwork::SetUnplugged(const std::string& address, bool isUnplugged) {
  if (isUnplugged)
    _unplugged.insert(address);
  else
    _unplugged.erase(address);
}

void MemoryNetwork::Post(int from, int to, TransportEvent event, bool canBeLost) {
  auto chance = [&] { return static_cast<double>(_random()) / 4294967296.0; };
  double jitter = (chance() * 2 - 1) * conditions.jitter;
  bool lost = canBeLost && chance() < conditions.loss;
  const auto isUnplugged = [&](int peer) { return !_unplugged.empty() && _unplugged.contains(AddressOf(peer)); };
  if (lost || isUnplugged(from) || isUnplugged(to)) return;
  // Links open before and close after whatever was sent over them.
  if (event.kind == TransportEvent::Kind::Connected) jitter = -conditions.jitter;
  if (event.kind == TransportEvent::Kind::Closed) jitter = conditions.jitter;
  _underWay.emplace(_now + std::max(0.0, conditions.delay + jitter), Parcel{std::move(event), to});
}

}  // namespace engine
