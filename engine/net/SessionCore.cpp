#include "engine/net/SessionCore.h"

#include <algorithm>

#include "engine/asset/Assets.h"
#include "engine/net/BuildNumber.h"
#include "engine/net/Farewell.h"
#include "engine/net/Packing.h"
#include "engine/net/Transport.h"
#include "engine/object/Log.h"
#include "engine/scene/Game.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Time.h"

namespace engine {

namespace {

constexpr double kTick = 1 / 30.0;
constexpr double kAskInterval = 0.5;  // seconds between questions for sessions
constexpr double kSearchLimit = 3;    // without an answer there is no such session
constexpr double kGreetingLimit = 8;  // from the first packet to being a player
constexpr double kHostSilence = 1;    // after which clients stop rendering
constexpr double kLongestGap = 1;     // in what one hears of a game that is there
constexpr size_t kLiveData = 4096;    // longer data goes in pieces beside the live messages
constexpr size_t kLongestData = 8 * 1024 * 1024;
constexpr size_t kLongestBacklog = 48 * 1024 * 1024;
constexpr int kLinks = 128;         // strangers' too: an address can hold only a few, whether it says a word or not
constexpr size_t kMostTaken = 112;  // the rest is for those who come next
constexpr PlayerRef kHost{PlayerRef::kHostId};

/// Happens in every game: the receiver is still loading the object's scene, or the object has just ended.
struct StrayCall : MessageError {
  using MessageError::MessageError;
};

/// A client asks more of the host or the others than play ever does.
struct Flood : MessageError {
  using MessageError::MessageError;
};

void WriteWide(BinaryWriter& writer, uint64_t value) {
  writer.WriteUInt32(static_cast<uint32_t>(value));
  writer.WriteUInt32(static_cast<uint32_t>(value >> 32));
}
uint64_t ReadWide(BinaryReader& reader) {
  uint64_t low = reader.ReadUInt32();
  return low | static_cast<uint64_t>(reader.ReadUInt32()) << 32;
}

Nonce ReadNonce(BinaryReader& reader) { return {ReadWide(reader), ReadWide(reader)}; }

/// Differs from a client's proof, so that no client can be made to work it out for a false host.
uint64_t ProveHost(const Nonce& nonce, const std::string& name) { return ProveName(nonce, "host of " + name); }

uint64_t ProveRefusal(const Nonce& nonce, SessionEnd reason, const std::string& name) {
  return ProveName(nonce, std::to_string(static_cast<int>(reason)) + " from host of " + name);
}

/// Tells this game from others behind the same connection until it ends. By a lasting mark, strangers could recognise a
/// device.
uint64_t OwnMark() {
  static GameLocal<uint64_t> mark;
  if (*mark == 0) *mark = MakeNonce()[1];
  return *mark;
}

std::string MadeUpName() {
  uint64_t number = MakeNonce()[0];
  std::string name;
  for (int i = 0; i < 12; i++, number >>= 5) name += "ABCDEFGHJKLMNPQRSTUVWXYZ23456789"[number & 31];
  return name;
}

}  // namespace

SessionCore::SessionCore(NetworkRunner& runner, const SessionSettings& settings)
    : runner(runner), replication(*this), _settings(settings) {
  start = SessionStart(_result);
  name = settings.name;
  isOpen = settings.isOpen;
  isVisible = settings.isVisible;
}

SessionCore::~SessionCore() = default;

double SessionCore::Now() const { return Time::Current().unscaledNow; }

void SessionCore::Begin() {
  NetworkServices& services = NetworkServices::Current();
  _silenceLimit = services.silenceLimit;
  _build = BuildNumber(_settings.properties) ^ AssetStore::Current().Index().ObjectsDigest();
  _startedAt = Now();
  _transport = services.makeTransport();
  _discovery = services.makeDiscovery();
  if (!IsHost()) return;
  _state = State::Hosting;
  if (name.empty()) name = MadeUpName();
  if (!_transport->Listen(kLinks)) {
    _transport.reset();
    return;
  }
  PublishOffer();
}

void SessionCore::PublishOffer() {
  bool isFull = static_cast<int>(players.size()) >= _settings.places;
  _discovery->Offer({name, _transport->Address(), _build, isOpen, isVisible, isFull});
}

// The start and the end.

void SessionCore::Succeed() {
  _state = State::Joined;
  _result->isDone = true;
}

void SessionCore::Fail(SessionEnd reason) {
  _state = State::Failed;
  _failure = reason;
  _failedIn = Time::Current().frame;
  _result->isDone = true;
  _result->result = reason;
  for (const auto& [link, peer] : _peers) _transport->Close(link);
  _transport.reset();
  _discovery.reset();
  _peers.clear();
  if (!IsHost()) Tell([&](SessionCallbacks& callbacks, auto& self) { callbacks.OnConnectionFailed(self, reason); });
}

void SessionCore::End(SessionEnd reason) {
  if (std::exchange(_isEnding, true)) return;
  if (!_result->isDone) *_result = {.isDone = true, .result = SessionEnd::Cancelled};
  bool wasJoined = IsJoined();
  std::map<LinkId, Channel> unheard;
  if (wasJoined && reason != SessionEnd::TimedOut && reason != SessionEnd::EndedByHost) {
    if (IsHost()) replication.SendChanges();
    BinaryWriter goodbye = engine::Begin(Message::Goodbye);
    for (auto& [link, peer] : _peers) {
      if (IsHost() && !peer.player) {  // on the way in, a goodbye isn't understood
        _transport->Close(link);
        continue;
      }
      SendTo(peer, goodbye.Bytes());
      peer.channel.FlushLast(Now(), [&](auto datagram) { _transport->Send(link, datagram); });
      unheard.emplace(link, std::move(peer.channel));
    }
    _transport->Flush();
  }
  if ((!wasJoined || reason == SessionEnd::EndedByHost) && _transport)
    for (const auto& [link, peer] : _peers) _transport->Close(link);
  _peers.clear();
  _peerCount = 0;
  if (wasJoined && IsHost())
    Tell([&](SessionCallbacks& callbacks, auto& self) { callbacks.OnPlayerLeft(self, localPlayer); });
  _state = State::Ended;
  Tell([&](SessionCallbacks& callbacks, auto& self) { callbacks.OnSessionEnded(self, reason); });
  ComponentHooks::Guard(runner, "session end", [&] { runner.Ended(&runner, reason); });
  replication.End();
  _discovery.reset();
  if (!unheard.empty()) KeepSaying({std::move(_transport), std::move(unheard), Now()});
  _transport.reset();
  if (!runner.IsBeingDestroyed()) Destroy(&runner.GetObject());
}

// A frame.

void SessionCore::Receive() {
  if (_state == State::Ended) return;
  if (_state == State::Failed) {
    if (Time::Current().frame > _failedIn) End(_failure);
    return;
  }
  if (IsPending() && _settings.cancellation.IsCancelled()) return Fail(SessionEnd::Cancelled);
  if (_state == State::Hosting) {
    if (!_transport) return Fail(SessionEnd::Other);
    if (!_transport->IsReady()) {
      _discovery->Poll();
      return;
    }
    localPlayer = kHost;
    players = {kHost};
    Succeed();
    replication.EnterScenes();
    Tell([&](SessionCallbacks& callbacks, auto& self) { callbacks.OnPlayerJoined(self, kHost); });
  }
  if (!IsHost() && IsPending()) Search();
  if (_state == State::Failed || _state == State::Ended) return;
  ReadLinks();
  if (IsJoined()) {
    for (OwnData& data : std::exchange(_ownData, {}))
      Tell([&](SessionCallbacks& callbacks, auto& self) {
        callbacks.OnReliableData(self, localPlayer, data.key, data.bytes);
      });
  }
  if (_state != State::Ended && _state != State::Failed) RunTicks();
}

void SessionCore::RunTicks() {
  _tickRest += Time::UnscaledDelta();
  while (_tickRest >= kTick - 1e-6 && _state != State::Ended) {
    _tickRest = std::max(0.0, _tickRest - kTick);
    _ranTick = true;
    if (!IsJoined()) continue;
    if (runner._providesInput) {
      NetworkInput input;
      Tell([&](SessionCallbacks& callbacks, auto& self) { callbacks.OnInput(self, input); });
      if (!IsHost() && input.words != _ownInput && !_peers.empty()) {
        BinaryWriter writer = engine::Begin(Message::Input);
        WriteNumber(writer, static_cast<uint32_t>(input.words.size()));
        PackWords(writer, input.words, _ownInput);
        SendTo(_peers.begin()->second, writer.Bytes());
      }
      _ownInput = std::move(input.words);
    }
    replication.Tick();
  }
  if (!IsHost() && IsJoined() && !_peers.empty() && Now() - _peers.begin()->second.channel.LastHeard() < kHostSilence)
    replication.Render();
}

void SessionCore::Send() {
  replication.FreeGone();
  if (!_ranTick || !_transport) return;
  _ranTick = false;
  if (IsHost() && IsJoined()) {
    replication.SendChanges();
    replication.RunNotices();
    if (!_transport) return;
  }
  for (auto& [link, peer] : _peers)
    if (peer.since >= 0)
      peer.channel.Flush(Now(), [&, link = link](auto datagram) { _transport->Send(link, datagram); });
  _transport->Flush();
}

// Finding and joining.

void SessionCore::Search() {
  double now = Now();
  if (_state == State::Greeting) {
    if (now - _startedAt <= kGreetingLimit + kSearchLimit) return;
    TryAnotherHost();
    _sawSilent = true;
  }
  if (_askedAt < 0 || now - _askedAt >= kAskInterval) {
    _askedAt = now;
    _discovery->Ask({_settings.name, _build});
  }
  for (const SessionFound& found : _discovery->Poll()) {
    sawOtherBuild |= found.isOtherBuild;
    if (found.isOtherBuild) continue;
    _sawClosed |= !found.isOpen;
    _sawFull |= found.isOpen && found.isFull;
    bool isNew = std::find(_tried.begin(), _tried.end(), found.address) == _tried.end();
    const bool mayBeOurs = !_settings.name.empty();  // the seat that keeps it full: the host tells
    if (!found.isOpen || (found.isFull && !mayBeOurs) || !isNew) continue;
    _tried.push_back(found.address);
    LinkId link = _transport->Connect(found.address);
    if (link == 0) continue;
    _peers[link].since = -1;
    _state = State::Greeting;
    _startedAt = now;
    return;
  }
  bool isNamed = !_settings.name.empty();
  isLocalOnly = !_discovery->IsReachable();
  _sawSilent |= now - _startedAt > kSearchLimit && !sawOtherBuild && isLocalOnly;
  if (now - _startedAt > kSearchLimit || (isNamed && (_sawClosed || _sawFull)))
    Fail(_sawFull     ? SessionEnd::SessionFull
         : _sawClosed ? SessionEnd::SessionClosed
         : _sawSilent ? SessionEnd::TimedOut
                      : SessionEnd::SessionNotFound);
}

void SessionCore::ReadLinks() {
  if (IsHost()) {
    _discovery->Poll();  // answers those who search
    isLocalOnly = !_discovery->IsReachable();
  }
  TransportEvent event;
  while (_transport && _transport->Poll(event)) {
    if (event.kind == TransportEvent::Kind::Connected) {
      if (IsHost() && _peers.size() >= kMostTaken) DropAStranger();
      Peer& peer = _peers[event.link];
      peer.since = Now();
      peer.nonce = MakeNonce();
      if (_transport->IsFar(event.link)) peer.channel.BeThrifty();
      if (IsHost()) {
        peer.origin = _transport->Origin(event.link);
        peer.channel.RefuseLarge(true);
        BinaryWriter writer = engine::Begin(Message::Challenge);
        for (uint64_t half : peer.nonce) WriteWide(writer, half);
        SendTo(peer, writer.Bytes());
      }
    } else if (event.kind == TransportEvent::Kind::Closed) {
      LinkLost(event.link);
    } else if (auto peer = _peers.find(event.link); peer != _peers.end()) {
      if (peer->second.channel.Receive(Now(), event.bytes)) {
        ReadMessages(event.link);
      } else if (IsHost()) {
        LogWarning("A client broke the rules of the connection and was dropped");
        Drop(event.link, true);
      } else {
        LinkLost(event.link);
      }
    }
  }
  if (!_transport) return;

  std::vector<LinkId> silent;
  for (auto& [link, peer] : _peers) {
    double heard = std::max(peer.since, peer.channel.LastHeard());
    bool isStranger = IsHost() && !peer.player && Now() - peer.since > kGreetingLimit;
    const bool isSilent = peer.since >= 0 && Now() - heard > _silenceLimit;
    if (isStranger || isSilent || peer.channel.Backlog() > kLongestBacklog || Now() > peer.mayStayUntil)
      silent.push_back(link);
  }
  for (LinkId link : silent) {
    if (_transport) _transport->Close(link);
    LinkLost(link);
  }
}

/// Host: the oldest link of the machine that holds most of them without having joined.
void SessionCore::DropAStranger() {
  std::map<uint64_t, std::vector<LinkId>> strangers;
  for (const auto& [link, peer] : _peers)
    if (!peer.player) strangers[peer.origin].push_back(link);
  const auto most = std::ranges::max_element(strangers, {}, [](const auto& each) { return each.second.size(); });
  if (most != strangers.end()) Drop(most->second.front(), true);
}

void SessionCore::LinkLost(LinkId link) {
  if (!_peers.contains(link)) return;
  if (IsHost()) return Drop(link, false);
  if (IsJoined()) {
    _peers.erase(link);
    return End(SessionEnd::TimedOut);
  }
  TryAnotherHost();
  _sawSilent = true;
}

/// Host: a client has left, is lost or has to go.
void SessionCore::Drop(LinkId link, bool tellsPeer) {
  auto found = _peers.find(link);
  if (found == _peers.end()) return;
  PlayerRef player = found->second.player;
  if (player) _meansOfLeavers.emplace(found->second.origin, found->second.means);
  if (tellsPeer && _transport) _transport->Close(link);
  _peers.erase(found);
  if (!player) return;
  _peerCount--;
  std::erase(players, player);
  BinaryWriter writer = engine::Begin(Message::Left);
  writer.WriteUInt8(static_cast<uint8_t>(player.id));
  Broadcast(writer.Bytes());
  PublishOffer();
  Tell([&](SessionCallbacks& callbacks, auto& self) { callbacks.OnPlayerLeft(self, player); });
  if (_state == State::Ended) return;
  replication.ReleaseAuthorityOf(player);
  runner._playerObjects.Remove(player);
}

void SessionCore::Greet(Peer& peer, BinaryReader& reader) {
  uint64_t build = ReadWide(reader), proof = ReadWide(reader);
  const Nonce theirs = ReadNonce(reader);
  peer.device = reader.Left() > 0 ? ReadWide(reader) : 0;
  const bool knowsName = proof == ProveName(peer.nonce, name);
  peer.hasGreeted = true;
  // Silence keeps the link for a while, and an address has few.
  if (proof != 0 && !_guesses.Hears(peer.origin, proof, knowsName, Now())) return;
  auto refuse = [&](SessionEnd reason) {
    BinaryWriter writer = engine::Begin(Message::Refusal);
    writer.WriteUInt8(static_cast<uint8_t>(reason));
    WriteWide(writer, knowsName ? ProveRefusal(theirs, reason, name) : 0);
    SendTo(peer, writer.Bytes());
  };
  if (build != _build) return refuse(SessionEnd::SessionNotFound);
  const bool isAdmitted = isOpen && (proof != 0 || isVisible) && !WasSentAway(peer);
  if (!isAdmitted) return refuse(SessionEnd::SessionClosed);
  FreeOldSeatOf(peer);
  if (_state == State::Ended) return;
  if (static_cast<int>(players.size()) >= _settings.places) return refuse(SessionEnd::SessionFull);
  if (!TakeUpMeans(peer)) return refuse(SessionEnd::SessionClosed);

  PlayerRef player{2};
  while (std::find(players.begin(), players.end(), player) != players.end()) player.id++;
  replication.SendChanges();
  BinaryWriter joined = engine::Begin(Message::Joined);
  joined.WriteUInt8(static_cast<uint8_t>(player.id));
  Broadcast(joined.Bytes());
  players.push_back(player);

  BinaryWriter welcome = engine::Begin(Message::Welcome);
  WriteWide(welcome, ProveHost(theirs, name));
  welcome.WriteUInt8(static_cast<uint8_t>(player.id));
  welcome.WriteUInt8(static_cast<uint8_t>(isOpen | isVisible << 1));
  welcome.WriteText(name);
  welcome.WriteUInt8(static_cast<uint8_t>(players.size()));
  for (PlayerRef each : players) welcome.WriteUInt8(static_cast<uint8_t>(each.id));
  SendTo(peer, welcome.Bytes());
  replication.WriteAll([&](const std::vector<uint8_t>& message) { SendTo(peer, message); });
  peer.player = player;
  peer.channel.RefuseLarge(false);
  _peerCount++;
  PublishOffer();
  Tell([&](SessionCallbacks& callbacks, auto& self) { callbacks.OnPlayerJoined(self, player); });
}

/// Whoever comes back has left before, though the line has swallowed the goodbye.
void SessionCore::FreeOldSeatOf(const Peer& peer) {
  const auto seat = std::ranges::find_if(_peers, [&](const auto& other) {
    return other.second.player && other.second.device == peer.device &&
           Now() - other.second.channel.LastHeard() > kLongestGap;
  });
  if (peer.device != 0 && seat != _peers.end()) Drop(seat->first, true);
}

/// False for one who has kept the others busy a moment ago. They hear a lot of each newcomer: seats, mission and hero.
bool SessionCore::TakeUpMeans(Peer& peer) {
  constexpr double kAnnouncement = 50e3;
  std::erase_if(_meansOfLeavers, [&](const auto& each) { return each.second.relayed.IsFull(Now()); });
  const auto earlier = _meansOfLeavers.find(peer.origin);
  if (earlier != _meansOfLeavers.end()) {
    if (earlier->second.relayed.Left(Now()) < kAnnouncement) return false;
    peer.means = earlier->second;
    _meansOfLeavers.erase(earlier);
  }
  return peer.means.relayed.Take(kAnnouncement, Now());
}

void SessionCore::TryAnotherHost() {
  _transport->Close(_peers.begin()->first);
  _peers.clear();
  _state = State::Searching;
  _startedAt = Now();
}

void SessionCore::ReadWelcome(BinaryReader& reader) {
  const uint64_t proof = ReadWide(reader);
  if (!_settings.name.empty() && proof != ProveHost(_peers.begin()->second.nonce, _settings.name))
    return TryAnotherHost();
  const PlayerRef own{reader.ReadUInt8()};
  const uint8_t flags = reader.ReadUInt8();
  std::string hostsName(reader.ReadText());
  std::vector<PlayerRef> present;
  for (int count = reader.ReadUInt8(); count > 0; count--) present.push_back({reader.ReadUInt8()});
  if (own == kHost || std::ranges::count(present, own) != 1 || std::ranges::count(present, kHost) != 1)
    return TryAnotherHost();

  localPlayer = own;
  isOpen = flags & 1;
  isVisible = flags & 2;
  name = std::move(hostsName);
  players = std::move(present);
  _discovery.reset();
  Succeed();
  Tell([&](SessionCallbacks& callbacks, auto& self) { callbacks.OnConnected(self); });
  for (PlayerRef player : std::vector<PlayerRef>(players))
    Tell([&](SessionCallbacks& callbacks, auto& self) { callbacks.OnPlayerJoined(self, player); });
}

// Messages.

void SessionCore::ReadMessages(LinkId link) {
  Channel::Bytes message;
  while (_state != State::Ended && _state != State::Failed) {
    auto found = _peers.find(link);
    if (found == _peers.end() || !found->second.channel.Next(message)) return;
    Peer& peer = found->second;
    try {
      if (IsHost() && !peer.means.messages.Take(1, Now())) throw Flood("too many messages");
      BinaryReader reader(message);
      auto type = static_cast<Message>(reader.ReadUInt8());
      if (!IsHost())
        ReadFromHost(type, reader);
      else if (!peer.player)
        ReadFromStranger(link, peer, type, reader);
      else
        ReadFromClient(link, peer, type, reader);
      continue;
    } catch (const Flood& flood) {
      LogWarning(std::string("A client asked more than anybody can play and was dropped: ") + flood.what());
      return Drop(link, true);
    } catch (const StrayCall& stray) {
      LogInfo(std::string("A message between peers was ignored: ") + stray.what());
      continue;  // after a long silence there are thousands of them
    } catch (const std::runtime_error& error) {
      LogWarning(std::string("A message between peers was ignored: ") + error.what());
    }
    if (auto still = _peers.find(link);
        IsHost() && still != _peers.end() && (!still->second.player || !still->second.means.nonsense.Take(1, Now())))
      return Drop(link, true);
  }
}

void SessionCore::ReadFromStranger(LinkId link, Peer& peer, Message type, BinaryReader& reader) {
  if (type != Message::Hello || peer.hasGreeted) return Drop(link, true);  // one greeting a link
  Greet(peer, reader);
}

void SessionCore::ReadFromClient(LinkId link, Peer& peer, Message type, BinaryReader& reader) {
  switch (type) {
    case Message::Call:
      return ReadCall(reader, peer.player);
    case Message::Data:
      return ReadData(reader, peer.player);
    case Message::Input: {
      uint32_t count = ReadNumber(reader);
      if (count > kWordsPerCall) throw MessageError("an input record that is too long");
      peer.input = UnpackWords(reader, count, peer.input);
      return;
    }
    case Message::Goodbye:
      return Drop(link, true);
    default:
      throw MessageError("only the host may say this");
  }
}

/// What is said before the host lets this client in, or doesn't.
void SessionCore::ReadAtTheDoor(Message type, BinaryReader& reader) {
  if (type == Message::Challenge) {
    const Nonce nonce = ReadNonce(reader);
    BinaryWriter writer = engine::Begin(Message::Hello);
    WriteWide(writer, _build);
    WriteWide(writer, _settings.name.empty() ? 0 : ProveName(nonce, _settings.name));
    for (uint64_t half : _peers.begin()->second.nonce) WriteWide(writer, half);
    WriteWide(writer, OwnMark());
    SendTo(_peers.begin()->second, writer.Bytes());
  } else if (type == Message::Welcome) {
    ReadWelcome(reader);
  } else if (type == Message::Refusal) {
    const auto reason = static_cast<SessionEnd>(reader.ReadUInt8());
    const uint64_t proof = ReadWide(reader);
    const bool isMeant =
        _settings.name.empty() || proof == ProveRefusal(_peers.begin()->second.nonce, reason, _settings.name);
    TryAnotherHost();
    _sawFull |= isMeant && reason == SessionEnd::SessionFull;
    _sawClosed |= isMeant && reason == SessionEnd::SessionClosed;
  }
}

void SessionCore::ReadFromHost(Message type, BinaryReader& reader) {
  if (!IsJoined()) return ReadAtTheDoor(type, reader);
  switch (type) {
    case Message::Joined: {
      PlayerRef player{reader.ReadUInt8()};
      if (std::ranges::count(players, player) != 0) throw MessageError("a player who is here already");
      players.push_back(player);
      return Tell([&](SessionCallbacks& callbacks, auto& self) { callbacks.OnPlayerJoined(self, player); });
    }
    case Message::Left: {
      PlayerRef player{reader.ReadUInt8()};
      std::erase(players, player);
      Tell([&](SessionCallbacks& callbacks, auto& self) { callbacks.OnPlayerLeft(self, player); });
      runner._playerObjects.Remove(player);
      return;
    }
    case Message::Flags: {
      uint8_t flags = reader.ReadUInt8();
      isOpen = flags & 1;
      isVisible = flags & 2;
      return;
    }
    case Message::Name:
      return replication.ReadName(reader);
    case Message::Spawn:
      return replication.ReadSpawn(reader);
    case Message::Despawn:
      return replication.ReadDespawn(reader);
    case Message::Changes:
      return replication.ReadChanges(reader);
    case Message::Parent:
      return replication.ReadParent(reader);
    case Message::Authority:
      return replication.ReadAuthority(reader);
    case Message::Call:
      return ReadCall(reader, {});
    case Message::Data:
      return ReadData(reader, {});
    case Message::Goodbye:
      return End(SessionEnd::EndedByHost);
    default:
      throw MessageError("a host doesn't say this");
  }
}

void SessionCore::SendTo(Peer& peer, std::span<const uint8_t> message, bool canBeLarge) {
  if (canBeLarge && (message.size() > kLiveData || peer.channel.IsLargeBusy()))
    peer.channel.SendLarge(message);
  else if (message.size() <= Channel::MaxMessage)
    peer.channel.Send(message);
  else
    LogError("A network object has more content than a message can hold");
}

/// What a client has others read costs it as much as them, whether it says it or has the host say it.
void SessionCore::Charge(PlayerRef sender, size_t bytes) {
  if (!PeerOf(sender)->means.relayed.Take(static_cast<double>(bytes), Now()))
    throw Flood("too much for others to read");
}

void SessionCore::Broadcast(std::span<const uint8_t> message) {
  for (auto& [link, peer] : _peers)
    if (peer.player) SendTo(peer, message);
}

SessionCore::Peer* SessionCore::PeerOf(PlayerRef player) {
  for (auto& [link, peer] : _peers)
    if (IsHost() ? peer.player == player : player == kHost) return &peer;
  return nullptr;
}

double SessionCore::RoundTripTime(PlayerRef player) const {
  // A client's own line is the one to the host.
  const PlayerRef heard = !IsHost() && player == localPlayer ? kHost : player;
  const Peer* peer = const_cast<SessionCore*>(this)->PeerOf(heard);
  if (peer == nullptr) return 0;
  const double silence = Now() - peer->channel.LastHeard();  // an answer that is still out takes that long at least
  return silence > kHostSilence ? silence : peer->channel.RoundTripTime();
}

void SessionCore::SetFlags(bool open, bool visible) {
  if (!IsHost() || (open == isOpen && visible == isVisible)) return;
  isOpen = open;
  isVisible = visible;
  if (!_transport) return;
  BinaryWriter writer = engine::Begin(Message::Flags);
  writer.WriteUInt8(static_cast<uint8_t>(isOpen | isVisible << 1));
  Broadcast(writer.Bytes());
  PublishOffer();
}

void SessionCore::SendAway(PlayerRef player) {
  constexpr double kMoment = 2;
  Peer* const peer = IsHost() ? PeerOf(player) : nullptr;
  if (peer == nullptr) return;
  peer->mayStayUntil = Now() + kMoment;
  if (!isVisible) return;  // only friends know the name
  constexpr double kFirstPause = 60;
  Household& household = _households[peer->origin];
  household.closedUntil = Now() + std::ldexp(kFirstPause, static_cast<int>(household.sentAway.size()));
  household.sentAway.insert(peer->device);
}

bool SessionCore::WasSentAway(const Peer& peer) const {
  const auto household = _households.find(peer.origin);
  return household != _households.end() &&
         (Now() < household->second.closedUntil || household->second.sentAway.contains(peer.device));
}

// Remote calls.

bool SessionCore::MayCall(RemoteCaller callers, PlayerRef player, const Replica& replica) const {
  switch (callers) {
    case RemoteCaller::Host:
      return player == kHost;
    case RemoteCaller::Clients:
      return player != kHost;
    case RemoteCaller::Holder:
      return player == replica.inputAuthority;
    case RemoteCaller::Anyone:
      return true;
  }
  return false;
}

bool SessionCore::IsTarget(RemoteTarget targets, PlayerRef player, const Replica& replica) const {
  switch (targets) {
    case RemoteTarget::Host:
      return player == kHost;
    case RemoteTarget::Clients:
      return player != kHost;
    case RemoteTarget::Holder:
      return player == replica.inputAuthority;
    case RemoteTarget::Others:
      return player != kHost && player != replica.inputAuthority;
    case RemoteTarget::Everyone:
      return true;
  }
  return false;
}

void SessionCore::SendCall(Replica& replica, int place, const RemoteOperation& operation,
                           std::span<const uint32_t> arguments) {
  auto targets = static_cast<RemoteTarget>(operation.targets);
  bool isWanted = std::any_of(players.begin(), players.end(), [&](PlayerRef player) {
    return player != localPlayer && IsTarget(targets, player, replica);
  });
  if (!isWanted) return;
  if (IsHost()) replication.SendChanges();
  BinaryWriter writer = engine::Begin(Message::Call);
  if (IsHost()) writer.WriteUInt8(static_cast<uint8_t>(localPlayer.id));
  WriteNumber(writer, replica.id);
  writer.WriteUInt8(static_cast<uint8_t>(place));
  writer.WriteUInt8(operation.number);
  WriteNumber(writer, static_cast<uint32_t>(arguments.size()));
  PackWords(writer, arguments, {});
  for (auto& [link, peer] : _peers) {
    if (IsHost() && !(peer.player && IsTarget(targets, peer.player, replica))) continue;
    SendTo(peer, writer.Bytes());
    _bytesCalled += writer.Bytes().size();
  }
}

void SessionCore::ReadCall(BinaryReader& reader, PlayerRef caller) {
  if (!IsHost()) caller = {reader.ReadUInt8()};
  NetworkId id = ReadNumber(reader);
  size_t place = reader.ReadUInt8();
  size_t number = reader.ReadUInt8();
  uint32_t count = ReadNumber(reader);
  if (count > kWordsPerCall) throw MessageError("a call that is too long");
  std::vector<uint32_t> arguments = UnpackWords(reader, count, {});

  Replica* replica = replication.Find(id);
  if (replica == nullptr || !replica->object) throw StrayCall("a call to an object that isn't here");
  if (place >= replica->behaviours.size() || !replica->behaviours[place])
    throw MessageError("a call to a component that isn't here");
  Ref<NetworkBehaviour> behaviour = replica->behaviours[place];
  const auto& operations = behaviour->GetClass().Remotes();
  if (number >= operations.size()) throw MessageError("a call that " + behaviour->GetClass().name + " doesn't know");
  const RemoteOperation& operation = operations[number];
  if (!MayCall(static_cast<RemoteCaller>(operation.callers), caller, *replica))
    throw MessageError("player " + caller.ToText() + " may not call " + behaviour->GetClass().name + "." +
                       std::string(operation.name));

  auto targets = static_cast<RemoteTarget>(operation.targets);
  if (IsHost()) {
    replication.SendChanges();
    BinaryWriter writer = engine::Begin(Message::Call);
    writer.WriteUInt8(static_cast<uint8_t>(caller.id));
    WriteNumber(writer, id);
    writer.WriteUInt8(static_cast<uint8_t>(place));
    writer.WriteUInt8(static_cast<uint8_t>(number));
    WriteNumber(writer, count);
    PackWords(writer, arguments, {});
    std::vector<Peer*> others;
    for (auto& [link, peer] : _peers)
      if (peer.player && peer.player != caller && IsTarget(targets, peer.player, *replica)) others.push_back(&peer);
    Charge(caller, others.size() * writer.Bytes().size());
    for (Peer* peer : others) SendTo(*peer, writer.Bytes());
  }
  if (!IsTarget(targets, localPlayer, *replica)) return;
  _bytesCalled = 0;
  RunCall(*behaviour, static_cast<int>(number), caller, arguments);
  if (IsHost() && PeerOf(caller) != nullptr) Charge(caller, _bytesCalled);  // what the host answers to all
}

void SessionCore::RunCall(NetworkBehaviour& behaviour, int number, PlayerRef caller,
                          std::span<const uint32_t> arguments) {
  ComponentHooks::EnsureStarted(behaviour);
  if (!behaviour.IsAlive() || !behaviour.IsSpawned()) return;
  const RemoteOperation& operation = behaviour.GetClass().Remotes()[static_cast<size_t>(number)];
  WordReader reader(arguments, &replication, caller != kHost);
  arrivedFor = &behaviour;
  arrivedOperation = operation.name;
  arrivedFrom = caller;
  try {
    operation.receive(behaviour, behaviour.GetClass().Operations()[operation.operation].member, reader);
    if (arrivedFor != nullptr)
      LogError(behaviour.GetClass().name + "." + std::string(operation.name) + " does not begin with REMOTE_CALL");
  } catch (const MessageError&) {
    arrivedFor = nullptr;
    throw;
  } catch (...) {
    ComponentHooks::Report(behaviour, operation.name.data());
  }
  arrivedFor = nullptr;
}

std::span<const uint32_t> SessionCore::InputOf(PlayerRef player) const {
  if (!player) return {};
  if (player == localPlayer) return _ownInput;
  Peer* peer = IsHost() ? const_cast<SessionCore*>(this)->PeerOf(player) : nullptr;
  return peer == nullptr ? std::span<const uint32_t>() : peer->input;
}

// Reliable data.

void SessionCore::SendData(PlayerRef target, const DataKey& key, std::span<const uint8_t> data) {
  if (!IsJoined()) return;
  if (data.size() > kLongestData) return LogError("Reliable data is longer than 8 MB and was not sent");
  if (target == localPlayer) {
    _ownData.push_back({key, {data.begin(), data.end()}});
    return;
  }
  Peer* peer = PeerOf(IsHost() ? target : kHost);
  if (peer == nullptr || std::find(players.begin(), players.end(), target) == players.end()) return;
  if (IsHost()) replication.SendChanges();
  BinaryWriter writer = engine::Begin(Message::Data);
  writer.WriteUInt8(static_cast<uint8_t>(IsHost() ? localPlayer.id : target.id));
  for (int32_t part : {key.a, key.b, key.c, key.d}) writer.WriteInt32(part);
  writer.WriteRaw(data);
  SendTo(*peer, writer.Bytes(), true);
}

void SessionCore::ReadData(BinaryReader& reader, PlayerRef from) {
  PlayerRef other{reader.ReadUInt8()};
  DataKey key;
  for (int32_t* part : {&key.a, &key.b, &key.c, &key.d}) *part = reader.ReadInt32();
  std::span<const uint8_t> bytes = reader.ReadRaw(reader.Left());
  if (IsHost() && other != kHost) {
    Peer* peer = PeerOf(other);
    if (peer == nullptr) return;
    Charge(from, bytes.size());
    replication.SendChanges();
    BinaryWriter writer = engine::Begin(Message::Data);
    writer.WriteUInt8(static_cast<uint8_t>(from.id));
    for (int32_t part : {key.a, key.b, key.c, key.d}) writer.WriteInt32(part);
    writer.WriteRaw(bytes);
    return SendTo(*peer, writer.Bytes(), true);
  }
  PlayerRef sender_ = IsHost() ? from : other;
  Tell([&](SessionCallbacks& callbacks, auto& self) { callbacks.OnReliableData(self, sender_, key, bytes); });
}

}  // namespace engine
