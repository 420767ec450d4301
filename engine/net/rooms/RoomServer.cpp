#include "engine/net/rooms/RoomServer.h"

#include <sodium.h>

#include <algorithm>
#include <cstring>
#include <ranges>
#include <stdexcept>

#include "engine/net/rooms/Secret.h"

namespace engine::rooms {
namespace {

constexpr double kPassLife = 60;                 // seconds; a pass also holds while the next is given out
constexpr double kSilence = 30;                  // seconds until a room or seat is forgotten
constexpr double kRefusal = 3.5;                 // seconds for which a machine has to refuse
constexpr double kPause = 1.5, kHostsPause = 6;  // seconds; players say something more often, hosts without guests too
constexpr double kWelcome = 3;                   // seconds; hosts say something to their guests more often
constexpr size_t kSeats = 100;                   // of a room
constexpr size_t kFound = 64;                    // rooms that are drawn from a list
constexpr size_t kRooms = 10'000;                // far more than a machine can carry
// A provider may put many behind one address, and somebody may have all addresses of a small one.
constexpr int kRoomsOfHousehold = 50, kRoomsOfProvider = 500;
constexpr size_t kHeaders = 48;  // bytes that IPv6 and UDP add to a datagram
constexpr double kBusy = 0.8;    // share of all traffic, carried for players, that leaves no room for new rooms
// What a household can always have carried: a share of all traffic, and a crew's at least, in guests' traffic.
constexpr double kShare = 1 / 16.0, kCrew = 1.5, kShareOfAnswers = 1 / 64.0;
// New rooms and seats. With a seat goes a guess of a code.
constexpr Limit kBeginnings{5, 1500}, kBeginningsOfProvider{8, 3000};
// Bytes that a guest may send to a host who doesn't answer. Each answer allows him more.
constexpr Limit kTrafficToHost{700, 30'000};
constexpr double kAtOnce = 500, kAnswerWorth = 2000;
constexpr Limit kTrafficToGuest{200, 2000};  // who still looks for his room hears many hosts
constexpr Limit kKnocks{7000, 300'000};      // for all guests of a household together, until a host welcomes them
constexpr size_t kHouseholdSlots = 16'384;

/// None for datagrams that are not for the other side.
std::optional<ShortLink> LinkOfCarried(std::span<const uint8_t> datagram) {
  rooms::Carry start;  // a share's link begins with the same digits
  if (datagram.size() < sizeof start) return {};
  std::memcpy(&start, datagram.data(), sizeof start);
  if (start.kind != Kind::Share && start.kind != Kind::Carry) return {};
  return start.link;
}

}  // namespace

RoomServer::RoomServer(Sender send, double traffic, double guestTraffic)
    : _send(std::move(send)),
      _households(kHouseholdSlots),
      _mostTraffic(traffic),
      _guestTraffic{guestTraffic, 5 * guestTraffic},
      _householdTraffic{std::max(traffic * kShare, kCrew * guestTraffic),
                        std::max(traffic * kShare, kCrew * guestTraffic)},
      _answers{traffic * kShareOfAnswers, traffic * kShareOfAnswers},
      _traffic(traffic, traffic) {
  if (sodium_init() < 0) throw std::runtime_error("No source of random numbers");
  crypto_shorthash_keygen(_secret.data());
}

void RoomServer::Receive(double now, const Address& from, std::span<const uint8_t> datagram) {
  if (Request question; Read(datagram, question))
    Answer(now, from, question);
  else if (const std::optional<ShortLink> link = LinkOfCarried(datagram))
    Carry(now, from, *link, datagram);
}

// What games ask.

void RoomServer::Answer(double now, const Address& from, const Request& question) {
  if (question.pass != PassFor(from, now) && question.pass != PassFor(from, now - kPassLife))
    return AskWho(now, from, ShortOf(question.link));
  Request reply = question;
  reply.kind = Kind::Reply;
  reply.pass = reply.count = 0;
  switch (question.action) {
    case Action::Host:
      reply.room = RoomOf(question.link);
      reply.count = Host(now, from, question.link, question.list);
      break;
    case Action::Find: {
      const auto [count, room] = Find(question, now);
      reply.count = count;
      reply.room = room;
      break;
    }
    case Action::Join:
      reply.count = Join(now, from, question.link, question.room, question.index == 1);
      break;
    case Action::Leave:
      Leave(now, from, question.link);
      break;
  }
  Reply(now, from, BytesOf(reply), 0.5);
}

/// Hosts repeat it, so that their room is not forgotten, and when something has changed.
bool RoomServer::Host(double now, const Address& from, uint64_t link, uint64_t list) {
  const uint64_t number = RoomOf(link);
  if (!_rooms.contains(number)) {
    if (_isBusy || !MayBegin(now, from)) return false;
    const HouseholdNumber household = HouseholdOf(from), provider = HouseholdOf(from, true);
    int neighbours = 0, customers = 0;
    bool isFirst = true;
    for (const Room& other : std::views::values(_rooms)) {
      neighbours += other.household == household;
      customers += other.provider == provider;
      isFirst &= other.provider != provider || other.firstOn != list;
    }
    const int most = _rooms.size() < kRooms ? kRoomsOfHousehold : 1;  // nobody can fill it for others
    if (neighbours >= most || customers >= kRoomsOfProvider) return false;
    _rooms[number] = {.household = household, .provider = provider, .firstOn = isFirst ? list : 0};
  }
  Room& room = _rooms[number];
  const bool isTalking =
      std::ranges::any_of(room.seats, [&](const Seat* seat) { return now - seat->welcomedAt <= kWelcome; });
  if (!MayMove(room.host, from, isTalking ? kPause : kHostsPause, now)) return false;
  room.host = {.address = from, .heardAt = now};
  PutOnList(number, room, list);
  return true;
}

/// Each asker meets them in another order, and in another one each second: no room can stand before others.
std::pair<uint8_t, uint64_t> RoomServer::Find(const Request& question, double now) const {
  const auto found = _lists.find(question.list);
  if (found == _lists.end()) return {0, 0};
  const auto& [rooms, firsts] = found->second;
  const size_t count = std::min(rooms.size(), kFound), index = question.index;
  if (index >= count) return {count, 0};
  const std::array<uint64_t, 2> text{question.link, static_cast<uint64_t>(now)};
  uint64_t start;
  crypto_shorthash(reinterpret_cast<uint8_t*>(&start), reinterpret_cast<const uint8_t*>(text.data()), sizeof text,
                   _secret.data());
  start %= kRooms;
  return {count, index < firsts ? rooms[(start + index) % firsts]
                                : rooms[firsts + (start + index - firsts) % (rooms.size() - firsts)]};
}

/// Guests repeat it too. One whose address has changed keeps his seat by his link.
bool RoomServer::Join(double now, const Address& from, uint64_t link, uint64_t number, bool isChosen) {
  const auto found = _rooms.find(number);
  if (found == _rooms.end()) return false;
  Room& room = found->second;
  auto seat = _seats.find(ShortOf(link));
  if (seat == _seats.end()) {
    if (!MayBegin(now, from) || !MakePlace(room, now)) return false;
    seat = _seats.try_emplace(ShortOf(link), Seat{.link = link, .room = room, .begunAt = now, .answeredAt = now}).first;
    seat->second.toHost.Take(kTrafficToHost.most - kAtOnce, kTrafficToHost, now);
    room.seats.push_back(&seat->second);
  }
  if (seat->second.link != link || &seat->second.room != &room) return false;
  if (!MayMove(seat->second.guest, from, kPause, now)) return false;
  seat->second.guest = {.address = from, .heardAt = now};
  seat->second.isChosen = isChosen;
  return true;
}

/// Whoever listens on the way knows the numbers of links too, but can't take over from one who is still there.
bool RoomServer::MayMove(const Player& player, const Address& to, double pause, double now) {
  return player.address == to || now - player.heardAt > pause;
}

/// Strangers can take all seats, but not keep them: whoever comes next gets the oldest one, of those that the host
/// doesn't talk to, from the household that has most.
bool RoomServer::MakePlace(Room& room, double now) {
  if (room.seats.size() < kSeats) return true;
  std::map<HouseholdNumber, std::vector<const Seat*>> strangers;
  for (const Seat* seat : room.seats)
    if (now - seat->welcomedAt > kWelcome) strangers[HouseholdOf(seat->guest.address)].push_back(seat);
  const auto most = std::ranges::max_element(strangers, {}, [](const auto& each) { return each.second.size(); });
  if (most == strangers.end()) return false;
  const Seat* oldest = most->second.front();
  std::erase(room.seats, oldest);
  _seats.erase(ShortOf(oldest->link));
  return true;
}

/// `ForgetTheSilent` does the rest.
void RoomServer::Leave(double now, const Address& from, uint64_t link) {
  const auto seat = _seats.find(ShortOf(link));
  if (seat != _seats.end() && seat->second.link == link && seat->second.guest.address == from)
    seat->second.guest.heardAt = -kNever;
  const auto room = _rooms.find(RoomOf(link));
  if (room == _rooms.end() || room->second.host.address != from) return;
  // A guest whose line is down just now asks for it later, and has to be told.
  PutOnList(room->first, room->second, 0);
  room->second.firstOn = 0;
  room->second.host = {.address = from, .heardAt = now, .refusedAt = -kNever};
}

// What host and guests say to each other.

void RoomServer::Carry(double now, const Address& from, ShortLink link, std::span<const uint8_t> datagram) {
  const auto found = _seats.find(link);
  const bool isFromHost = found != _seats.end() && from == found->second.room.host.address;
  const bool isFromGuest = found != _seats.end() && from == found->second.guest.address;
  if (!isFromHost && !isFromGuest) {
    if (datagram.size() >= sizeof(Who)) AskWho(now, from, link);
    return;
  }
  Seat& seat = found->second;
  Player& sender = isFromHost ? seat.room.host : seat.guest;
  const Player& receiver = isFromHost ? seat.guest : seat.room.host;
  sender.heardAt = now;
  sender.refusedAt = kNever;
  if (now - receiver.refusedAt >= kRefusal) return Send(now, from, BytesOf(Gone{.link = link}), 0);

  Share key;
  if (isFromGuest && Read(datagram, key)) {
    if (now - seat.begunAt > GreetingLimit) return;
    key.household = HouseholdOf(from);
    datagram = BytesOf(key);
  }
  const auto size = static_cast<double>(datagram.size() + kHeaders);
  const double left = seat.traffic.Left(_guestTraffic, now);
  if (left < size || !IsWanted(seat, isFromHost, size, now)) {
    ++_figures.dropped;
    return;
  }
  seat.traffic.Take(size, _guestTraffic, now);
  if (isFromHost) seat.answeredAt = now;
  if (isFromHost && datagram[0] == static_cast<uint8_t>(Kind::Carry)) {
    seat.welcomedAt = now;
    seat.toHost.Take(-kAnswerWorth, kTrafficToHost, now);
  }
  // Others may fill the line, but nobody waits for them.
  const bool isGame =
      left > _guestTraffic.most - _guestTraffic.rate && Behind(from).traffic.Spend(size, _householdTraffic, now);
  if (isGame) _toCarry += size;
  Send(now, receiver.address, datagram, isGame ? 0 : _mostTraffic * 3 / 4);
}

/// Nobody can flood others through the server.
bool RoomServer::IsWanted(Seat& seat, bool isFromHost, double size, double now) {
  if (isFromHost) return seat.isChosen || seat.toGuest.Spend(size, kTrafficToGuest, now);
  const bool isWelcome = seat.welcomedAt > -kNever || Behind(seat.guest.address).knocks.Spend(size, kKnocks, now);
  return isWelcome && seat.toHost.Spend(size, kTrafficToHost, now);
}

/// An IPv4 address, or the part of an IPv6 address that a household shares; a provider may give it a whole /48, and has
/// a /32 itself.
RoomServer::HouseholdNumber RoomServer::HouseholdOf(const Address& address, bool isProvider) const {
  std::array<uint8_t, 16> shared = address.host;
  const bool isOld = std::all_of(shared.begin(), shared.begin() + 10, [](uint8_t byte) { return byte == 0; });
  if (!isOld) std::fill(shared.begin() + (isProvider ? 4 : 6), shared.end(), 0);
  HouseholdNumber number;
  crypto_shorthash(reinterpret_cast<uint8_t*>(&number), shared.data(), shared.size(), _secret.data());
  return number;
}

void RoomServer::HearRefusal(double now, const Address& from, std::span<const uint8_t> datagram) {
  const std::optional<ShortLink> link = LinkOfCarried(datagram);
  const auto seat = link ? _seats.find(*link) : _seats.end();
  if (seat == _seats.end()) return;
  for (Player* player : {&seat->second.room.host, &seat->second.guest})
    if (player->address == from) player->refusedAt = std::min(player->refusedAt, now);
}

void RoomServer::ForgetTheSilent(double now) {
  auto isSilent = [&](const Player& player) { return now - player.heardAt > kSilence; };
  std::erase_if(_seats, [&](const auto& each) {
    const Seat& seat = each.second;
    const bool isOver = isSilent(seat.guest) || isSilent(seat.room.host) || now - seat.answeredAt > GreetingLimit;
    if (isOver) std::erase(seat.room.seats, &seat);
    return isOver;
  });
  for (auto room = _rooms.begin(); room != _rooms.end();) {
    const bool isOver = isSilent(room->second.host);
    if (isOver) PutOnList(room->first, room->second, 0);
    room = isOver ? _rooms.erase(room) : std::next(room);
  }
  _isBusy = std::exchange(_toCarry, 0) > _mostTraffic * kBusy;
}

RoomServer::Figures RoomServer::Now() const {
  Figures figures = _figures;
  figures.rooms = _rooms.size();
  figures.guests = _seats.size();
  return figures;
}

// The rules behind it.

/// Shows that its sender gets what is sent to the address, and needs no memory here.
uint64_t RoomServer::PassFor(const Address& address, double now) const {
  std::array<uint8_t, sizeof address + sizeof(int64_t)> text;
  const auto minute = static_cast<int64_t>(now / kPassLife);
  std::memcpy(text.data(), &address, sizeof address);
  std::memcpy(&text[sizeof address], &minute, sizeof minute);
  uint64_t pass;
  crypto_shorthash(reinterpret_cast<uint8_t*>(&pass), text.data(), text.size(), _secret.data());
  return pass;
}

void RoomServer::AskWho(double now, const Address& from, ShortLink link) {
  Reply(now, from, BytesOf(Who{.link = link, .pass = PassFor(from, now), .you = from}), 0.6);
}

/// Nobody can fill the server with rooms and seats.
bool RoomServer::MayBegin(double now, const Address& from) {
  Household &household = Behind(from), &provider = Behind(from, true);
  return household.beginnings.Spend(1, kBeginnings, now) &&
         (&household == &provider || provider.beginnings.Spend(1, kBeginningsOfProvider, now));
}

void RoomServer::PutOnList(uint64_t number, Room& room, uint64_t list) {
  if (room.list == list) return;
  if (const auto old = _lists.find(room.list); old != _lists.end()) {
    auto& [rooms, firsts] = old->second;
    rooms.erase(std::ranges::find(rooms, number));
    firsts -= room.firstOn == room.list;
    if (rooms.empty()) _lists.erase(old);
  }
  room.list = list;
  if (list == 0) return;
  auto& [rooms, firsts] = _lists[list];
  const bool isFirst = room.firstOn == list;
  rooms.insert(isFirst ? rooms.begin() : rooms.end(), number);
  firsts += isFirst;
}

/// Whoever asks most gives way to others, and so do those who have no pass: they may be made up.
void RoomServer::Reply(double now, const Address& to, std::span<const uint8_t> datagram, double reserve) {
  const bool isFair = Behind(to, true).answers.Spend(static_cast<double>(datagram.size() + kHeaders), _answers, now);
  Send(now, to, datagram, _mostTraffic * (isFair ? reserve : 0.75));
}

void RoomServer::Send(double now, const Address& to, std::span<const uint8_t> datagram, double reserve) {
  const auto size = static_cast<double>(datagram.size() + kHeaders);
  if (_traffic.Left(now) < reserve + size) {
    ++_figures.dropped;
    return;
  }
  _traffic.Take(size, now);
  ++_figures.datagrams;
  _figures.bytes += datagram.size() + kHeaders;
  _send(to, datagram);
}

}  // namespace engine::rooms
