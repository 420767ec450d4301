#include "engine/net/rooms/RoomLine.h"

namespace engine::rooms {
namespace {

constexpr double kAskInterval = 0.15;  // seconds, until it is answered
constexpr int kPatience = 30;          // questions, after which the server is asked now and then only
constexpr double kRefreshInterval = 5;
constexpr double kPingInterval = 0.3;   // what the game says stands for a ping, and it says something more often
constexpr double kLongestPause = 1;     // for the server, of those who don't need it
constexpr double kPathLimit = 0.75;     // without a sign of life the direct path counts as lost
constexpr double kLongestRefusal = 3;   // of a host whose guest's address has changed
constexpr double kLongestAbsence = 59;  // after which the others have given this device up
constexpr size_t kMostDoors = 64, kMostDoorsHere = 1000;  // of a server, and of all on the local network
constexpr size_t kMostServers = 256;
constexpr size_t kDoorsAtRandom = 12;             // at once
constexpr double kDoorLimit = 1.4;                // seconds, then the next is tried
constexpr double kHeadStart = 0.5;                // seconds for which rooms that were named later wait for one
constexpr double kWalkInterval = 0.5;             // between two walks along a server's list
constexpr uint64_t kPublicHere = 1;               // the list of all public rooms on the local network
constexpr double kGreetings = 60, kGuesses = 24;  // at once: of all, and of a household, which may be a school
constexpr size_t kHouseholds = 4096;

// What is sealed begins with these, and is a ping or a datagram of the game.
enum Flag : uint8_t { IsPing = 1, HeardDirectly = 2, IsOpen = 4, IsFull = 8, IsPlaying = 16, IsLast = 32 };
struct Ping {
  uint8_t flags = IsPing;
  uint8_t unused = 0;
  Number build;
  Address self;  // where the sender may be reached directly
  Number echo;   // directly: to be sent back
  Number back;   // the last one that came directly
};

}  // namespace

RoomLine::RoomLine(bool isHost, std::string code, uint64_t build, Post post, bool isLocal)
    : _isHost(isHost),
      _code(std::move(code)),
      _build(build),
      _post(std::move(post)),
      _isLocal(isLocal),
      _greetingCost(_code.empty() ? 0.25 : 1),
      _greetings(10, kGreetings),
      _lastLink(isLocal ? 0 : FirstLink) {}

void RoomLine::AddServer(const Address& address) {
  if (std::ranges::find(_servers, address, &Server::address) != _servers.end()) return;
  if (_servers.size() < kMostServers) {
    _servers.push_back({.address = address});
  } else if (!_hasChosen) {  // however many false ones answer on the local network, the true one has a chance
    const size_t place = MakeNumber() % kMostServers;
    for (auto link = _links.begin(); link != _links.end();)
      link = link->second.server == place ? Remove(link) : std::next(link);
    _servers[place] = {.address = address};
  }
}

void RoomLine::Rest(bool isResting) {
  for (auto link = _links.begin(); isResting && link != _links.end();) link = Remove(link);
  _hasChosen = isResting;
}

void RoomLine::Leave() {
  if (_home) Ask(_servers[*_home], Action::Leave, _own, _room);
  for (auto link = _links.begin(); link != _links.end();) link = Remove(link);
}

void RoomLine::Tick(double now) {
  Advance(now);
  for (size_t i = 0; i < _servers.size(); i++)
    if (_isHost ? _home.value_or(i) == i && !_servers[i].isFull : !_hasChosen) Register(_servers[i]);
  for (auto link = _links.begin(); link != _links.end();) {
    const bool isOver = IsOver(link->second);
    if (!isOver) Tend(link->second);
    link = isOver ? Remove(link) : std::next(link);
  }
}

/// Only a room that was asked for by its code is worth any wait.
bool RoomLine::IsOver(const Link& link) const {
  if (link.isPlaying) return false;
  if (_isHost) return _now - link.begunAt > GreetingLimit;
  return _code.empty() && _now - std::max(link.begunAt, link.heardAt) > kDoorLimit;
}

/// The others' word that they have given up came while nobody listened.
void RoomLine::Advance(double now) {
  const bool wasAway = now - std::exchange(_now, now) > kLongestAbsence;
  for (auto link = _links.begin(); wasAway && link != _links.end();) link = Lose(link);
}

void RoomLine::Receive(double now, const Address& from, std::span<const uint8_t> datagram) {
  Advance(now);
  const auto server = std::ranges::find(_servers, from, &Server::address);
  if (server == _servers.end()) return ReadSealed(from, true, datagram);
  const auto number = static_cast<size_t>(server - _servers.begin());
  if (Who who; Read(datagram, who)) return Renew(number, who);
  if (Request reply{.kind = Kind::Reply}; Read(datagram, reply)) return ReadReply(number, reply);
  if (Share share; Read(datagram, share)) return Greet(number, share);
  if (Gone gone; Read(datagram, gone)) {
    // Who can forge a refusal can make the server believe it.
    const auto link = Find(gone.link);
    if (link != _links.end() && _now - link->second.heardAt > kPathLimit) Lose(link);
    return;
  }
  ReadSealed(from, false, datagram);
}

// The servers.

bool RoomLine::HasServer() const {
  if (_isHost) return _isListed && _servers[*_home].unanswered < kPatience;
  return std::ranges::any_of(_servers, [](const Server& server) { return server.pass != 0; });
}

void RoomLine::Offer(bool isOpen, bool isFull) {
  if (_home && (isOpen != _isOpen || isFull != _isFull)) _servers[*_home].isSeated = false;
  _isOpen = isOpen;
  _isFull = isFull;
}

void RoomLine::Withdraw() {
  _isWithdrawn = true;
  if (_home) _servers[*_home].isSeated = false;
}

/// Keeps telling of the host's room, or asking for others.
void RoomLine::Register(Server& server) {
  const bool isUrgent = (!server.isSeated || server.unanswered > 1) && server.unanswered < kPatience;
  if (_now - server.askedAt < (isUrgent ? kAskInterval : kRefreshInterval)) return;
  server.askedAt = _now;
  server.unanswered++;
  Ask(server, _isHost ? Action::Host : Action::Find, _own, _isHost ? _room : 0);
}

void RoomLine::Ask(const Server& server, Action action, uint64_t link, uint64_t room, uint8_t index) const {
  // Friends are told why they can't come in, strangers pass by.
  const bool isHidden = _isWithdrawn || (_isHost && _code.empty() && (!_isOpen || _isFull));
  const uint64_t list = !_code.empty() ? ListOf(_code) : _isLocal ? kPublicHere : _build;
  _post(server.address, BytesOf(Request{.action = action,
                                        .index = index,
                                        .pass = server.pass,
                                        .link = link,
                                        .list = isHidden ? 0 : list,
                                        .room = room}));
}

/// The server has forgotten this device, or never met it at its present address.
void RoomLine::Renew(size_t number, const Who& who) {
  Server& server = _servers[number];
  const bool isAnswer = who.link == ShortOf(_own) || Find(who.link) != _links.end();
  const bool isRepeated = _now - server.renewedAt < kAskInterval;
  if (!isAnswer || isRepeated) return;
  server.pass = who.pass;
  server.self = who.you;
  server.renewedAt = _now;
  server.unanswered = 0;
  if (_isHost && !_home) _home = number;
  if (_isHost ? _home == number : !_hasChosen) {
    server.isSeated = false;
    server.askedAt = -1e9;
    Register(server);
  }
  for (auto& [id, link] : _links) {
    if (link.server != number) continue;
    link.saidAt = -1e9;  // with the new address
    if (_isHost) continue;
    link.isSeated = false;
    Join(link);
  }
}

void RoomLine::ReadReply(size_t number, const Request& reply) {
  Server& server = _servers[number];
  const bool isDone = reply.count > 0;
  server.unanswered = 0;
  if (reply.action == Action::Host && reply.link == _own && _home.value_or(number) == number) {
    server.isSeated = isDone;
    _isListed |= isDone;
    server.isFull = !_isListed;
    _home = _isListed ? std::optional(number) : std::nullopt;
  } else if (reply.action == Action::Find && reply.link == _own && !_hasChosen && isDone) {
    Enter(number, reply.room);
    if (reply.index > 0 || _now - server.walkedAt < kWalkInterval) return;
    server.walkedAt = _now;
    for (uint8_t index = 1; index < reply.count; ++index) Ask(server, Action::Find, _own, 0, index);
  } else if (const auto link = Find(ShortOf(reply.link)); reply.action == Action::Join && link != _links.end()) {
    link->second.isSeated = isDone && link->second.isPlaying == (reply.index == 1);
    if (isDone) return;
    if (!link->second.isPlaying) {
      if (_code.empty()) Remove(link);  // another room will do
    } else if (_isLocal && _now - link->second.heardAt > kLongestRefusal) {
      Lose(link);  // the host has another room by now
    }
  }
}

/// Goes to a room's door. Several may share a list, and a false host behind one can test a guess of the code.
void RoomLine::Enter(size_t server, uint64_t room) {
  size_t& doors = _servers[server].doors;
  // On the local network a host serves its own room alone.
  const bool isEnough = _isLocal        ? doors > 0 || _entered.size() >= kMostDoorsHere
                        : _code.empty() ? _links.size() >= kDoorsAtRandom
                                        : doors >= kMostDoors;
  if (isEnough || !_entered.emplace(server, room).second) return;
  ++doors;
  Join(Add(MakeNumber(), room, server)->second);
}

// The links.

void RoomLine::Join(Link& link) {
  link.joinedAt = _now;
  Ask(_servers[link.server], Action::Join, link.number, link.room, link.isPlaying);
}

void RoomLine::Tend(Link& link) {
  if (!_isHost && _now - link.joinedAt >= (link.isSeated ? kRefreshInterval : kAskInterval)) Join(link);
  const Address& server = _servers[link.server].address;
  // Strangers hear one sealed word: friends can read it, and lose no time.
  const bool isSilent = IsStranger(link) && link.saidAt >= link.begunAt;
  if (link.seal && !isSilent && _now - link.saidAt >= (IsDirect(link) ? kLongestPause : kPingInterval)) {
    link.saidAt = _now;
    SendPing(link, server);
  } else if (!link.seal && link.isSeated && _now - link.saidAt >= kAskInterval) {
    link.saidAt = _now;
    _post(server, BytesOf(Share{.link = link.number, .share = link.agreement->Share()}));
  }
  // Both sides open their translators for each other by talking at the same time.
  const bool isHopeful = _now - std::max(link.candidateAt, link.heardDirectlyAt) < kRefreshInterval;
  if (link.candidate.port == 0 || _now - link.sentDirectlyAt < (isHopeful ? kPingInterval : kRefreshInterval)) return;
  link.sentDirectlyAt = _now;
  SendPing(link, HearsDirectly(link) ? link.direct : link.candidate);
}

void RoomLine::Greet(size_t server, const Share& share) {
  auto found = Find(ShortOf(share.link));
  if (_isHost && found == _links.end()) {
    if (_isWithdrawn || !MayGreet(share.household)) return;
    found = Add(share.link, _room, server);
    found->second.household = share.household;
  }
  if (found == _links.end()) return;
  Link& link = found->second;
  if (!link.seal) {
    link.theirShare = share.share;
    link.seal = link.agreement->Finish(share.share, _isHost);
    link.saidAt = -1e9;
  }
  if (_isHost && link.theirShare == share.share)  // it may have missed the first answer
    _post(_servers[server].address, BytesOf(Share{.link = link.number, .share = link.agreement->Share()}));
}

/// A few households can't keep others out by guessing codes: who has guessed least comes first.
bool RoomLine::MayGreet(uint64_t household) {
  if (_households.size() >= kHouseholds) _households.clear();  // the limit for all holds still
  Allowance& guesses = _households.try_emplace(household, 0.25, kGuesses).first->second;
  const double missing = 1 - guesses.Left(_now) / kGuesses;
  if (guesses.Left(_now) < 1 || _greetings.Left(_now) < 1 + missing * kGreetings) return false;
  return guesses.Take(_greetingCost, _now) && _greetings.Take(_greetingCost, _now);
}

void RoomLine::ReadSealed(const Address& from, bool isDirect, std::span<const uint8_t> datagram) {
  Carry head;
  if (datagram.size() <= sizeof head || datagram[0] != static_cast<uint8_t>(head.kind)) return;
  std::memcpy(&head, datagram.data(), sizeof head);
  const auto found = Find(head.link);
  if (found == _links.end() || !found->second.seal) return;
  auto& [id, link] = *found;
  if (!link.seal->Open(datagram.subspan(sizeof head), _text) || _text.empty()) return;
  if (IsStranger(link)) {
    _greetings.Take(-_greetingCost, _now);
    if (const auto own = _households.find(link.household); own != _households.end())
      own->second.Take(-_greetingCost, _now);
  }
  link.heardAt = _now;
  if (isDirect && !_code.empty()) {
    if (std::exchange(link.direct, from) != from) {
      link.echo = MakeNumber();
      link.hasEchoed = false;
    }
    link.heardDirectlyAt = _now;
  }
  link.reachedDirectlyAt = _text[0] & HeardDirectly ? _now : -1e9;
  if (_text[0] & IsPing) return ReadPing(found);
  if (!_isHost && !link.isPlaying) return;  // it has not chosen this room
  Begin(id, link);
  _events.push_back({TransportEvent::Kind::Received, id, {_text.begin() + 1, _text.end()}});
}

void RoomLine::ReadPing(Links::iterator found) {
  Ping ping;
  if (_text.size() != sizeof ping) return;
  std::memcpy(&ping, _text.data(), sizeof ping);
  auto& [id, link] = *found;
  if (ping.flags & IsLast) {
    Lose(found);
    return;
  }
  if (!_code.empty() && link.candidate != ping.self) {  // strangers don't learn where one lives, nor do they tell
    link.candidate = ping.self;
    link.candidateAt = _now;
  }
  if (ping.echo != 0) {
    link.theirEcho = ping.echo;
    link.reachedDirectlyAt = -1e9;  // not before the other side has it back, and only pings carry it
  }
  link.hasEchoed |= ping.back == link.echo;
  if (_isHost && ping.flags & IsPlaying) Begin(id, link);
  if (_isHost || _hasChosen) return;
  _found[id] = ping.build == _build
                   ? SessionFound{AddressOf(link), (ping.flags & IsOpen) != 0, (ping.flags & IsFull) != 0}
                   : SessionFound{.isOtherBuild = true};
}

std::vector<SessionFound> RoomLine::TakeFound() {
  for (const auto& [id, link] : _links) {
    if (_found.contains(id)) break;
    if (_code.empty() && _now - link.begunAt < kHeadStart) return {};
  }
  std::vector<SessionFound> found;
  for (auto& [id, room] : std::exchange(_found, {})) found.push_back(std::move(room));
  return found;
}

bool RoomLine::IsDirect(const Link& link) const {
  return HearsDirectly(link) && link.hasEchoed && _now - link.reachedDirectlyAt < kPathLimit;
}

bool RoomLine::HearsDirectly(const Link& link) const { return _now - link.heardDirectlyAt < kPathLimit; }

void RoomLine::SendPing(Link& link, const Address& to, uint8_t flags) {
  flags |= IsPing;
  if (HearsDirectly(link)) flags |= HeardDirectly;
  if (_isOpen) flags |= IsOpen;
  if (_isFull) flags |= IsFull;
  if (link.isPlaying) flags |= IsPlaying;
  SendSealed(link, to,
             BytesOf(Ping{.flags = flags,
                          .build = _build,
                          .self = _code.empty() ? Address() : _servers[link.server].self,
                          .echo = to == link.direct && !link.hasEchoed ? link.echo : 0,
                          .back = link.theirEcho}));
}

void RoomLine::SendSealed(Link& link, const Address& to, std::span<const uint8_t> text) {
  const Carry head{.link = link.number};
  _datagram.assign(BytesOf(head).begin(), BytesOf(head).end());
  link.seal->Close(text, _datagram);
  _post(to, _datagram);
}

// As a transport.

LinkId RoomLine::Connect(const std::string& address) {
  const auto chosen = std::ranges::find_if(
      _links, [&](const auto& link) { return link.second.seal && AddressOf(link.second) == address; });
  if (chosen == _links.end()) return 0;
  const LinkId id = chosen->first;
  _hasChosen = true;
  if (_code.empty()) {  // should it come to nothing, the others are tried again
    _entered = {{chosen->second.server, chosen->second.room}};
    for (Server& server : _servers) server.doors = 0;
  }
  for (auto link = _links.begin(); link != _links.end();) link = link == chosen ? std::next(link) : Remove(link);
  Begin(id, chosen->second);
  chosen->second.saidAt = -1e9;
  chosen->second.isSeated = false;  // the server doesn't know yet
  Join(chosen->second);
  return id;
}

uint64_t RoomLine::Origin(LinkId id) const {
  const auto link = _links.find(id);
  return link == _links.end() ? 0 : link->second.household;
}

void RoomLine::Send(LinkId id, std::span<const uint8_t> datagram) {
  const auto found = _links.find(id);
  if (found == _links.end() || datagram.size() > Transport::MaxDatagram) return;
  Link& link = found->second;
  _text.assign(1, HearsDirectly(link) ? HeardDirectly : 0);
  _text.insert(_text.end(), datagram.begin(), datagram.end());
  const bool isDirect = IsDirect(link);
  (isDirect ? link.sentDirectlyAt : link.saidAt) = _now;
  SendSealed(link, isDirect ? link.direct : _servers[link.server].address, _text);
}

void RoomLine::Close(LinkId id) {
  const auto link = _links.find(id);
  if (link == _links.end()) return;
  for (int i = 0; i < 3; i++)
    SendPing(link->second, _servers[link->second.server].address, IsLast);  // nobody will be here to repeat it
  Remove(link);
}

bool RoomLine::Poll(TransportEvent& event) {
  if (_events.empty()) return false;
  event = std::move(_events.front());
  _events.pop_front();
  return true;
}

bool RoomLine::IsDirect(LinkId id) const {
  const auto link = _links.find(id);
  return link != _links.end() && IsDirect(link->second);
}

std::string RoomLine::AddressOf(const Link& link) { return "room:" + std::to_string(link.room); }

void RoomLine::Begin(LinkId id, Link& link) {
  if (!std::exchange(link.isPlaying, true)) _events.push_back({TransportEvent::Kind::Connected, id, {}});
}

RoomLine::Links::iterator RoomLine::Lose(Links::iterator link) {
  if (link->second.isPlaying) _events.push_back({TransportEvent::Kind::Closed, link->first, {}});
  return Remove(link);
}

RoomLine::Links::iterator RoomLine::Add(uint64_t number, uint64_t room, size_t server) {
  const auto added = _links.try_emplace(++_lastLink).first;
  Link& link = added->second;
  link.number = number;
  link.room = room;
  link.server = server;
  link.begunAt = _now;
  link.agreement.emplace(_code, room, number);
  return added;
}

RoomLine::Links::iterator RoomLine::Find(ShortLink number) {
  return std::ranges::find_if(_links, [&](const auto& link) { return ShortOf(link.second.number) == number; });
}

RoomLine::Links::iterator RoomLine::Remove(Links::iterator link) {
  if (!_isHost) Ask(_servers[link->second.server], Action::Leave, link->second.number, link->second.room);
  if (link->second.isPlaying) _hasChosen = false;
  return _links.erase(link);
}

}  // namespace engine::rooms
