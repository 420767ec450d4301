#include "engine/net/rooms/RoomServer.h"

#include <sodium.h>

#include <algorithm>
#include <cstring>
#include <optional>
#include <stdexcept>

#include "engine/net/rooms/Secret.h"

namespace engine::rooms {
namespace {

constexpr double kPassLife = 60;  // seconds; a pass also holds while the next is given out
constexpr double kSilence = 30;   // seconds until a room or seat is forgotten
constexpr double kRefusal = 3.5;  // seconds for which a machine has to refuse
constexpr size_t kSeats = 100;    // of a room: a few households must not keep friends out
constexpr int kSeatsOfHousehold = 6;
constexpr uint8_t kFound = 16;         // rooms of one list that can be found
constexpr size_t kRooms = 10'000;      // far more than a machine can carry
constexpr int kRoomsOfHousehold = 50;  // a provider may put many behind one address
constexpr size_t kHeaders = 48;        // bytes that IPv6 and UDP add to a datagram
constexpr double kBusy = 0.8;          // share of all traffic, carried for players, that leaves no room for new rooms
constexpr int kBeginnings = 60;        // new rooms and seats of a household at once; one grows back each second
constexpr size_t kHouseholds = 65'536;

/// An IPv4 address, or the part of an IPv6 address that a household shares.
std::array<uint8_t, 16> HouseholdOf(const Address& address) {
  std::array<uint8_t, 16> household = address.host;
  const bool isOld = std::all_of(household.begin(), household.begin() + 10, [](uint8_t byte) { return byte == 0; });
  if (!isOld) std::fill(household.begin() + 7, household.end(), 0);
  return household;
}

/// None for datagrams that are not for the other side.
std::optional<ShortLink> LinkOfCarried(std::span<const uint8_t> datagram) {
  rooms::Carry start;  // a share's link begins with the same digits
  if (datagram.size() < sizeof start) return {};
  std::memcpy(&start, datagram.data(), sizeof start);
  if (start.kind != Kind::Share && start.kind != Kind::Carry) return {};
  return start.link;
}

}  // namespace

RoomServer::RoomServer(Sender send, double traffic)
    : _send(std::move(send)), _mostTraffic(traffic), _traffic(traffic, traffic) {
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
      const auto [count, room] = Find(question.list, question.index);
      reply.count = count;
      reply.room = room;
      break;
    }
    case Action::Join:
      reply.count = Join(now, from, question.link, question.room);
      break;
    case Action::Leave:
      Leave(question.link);
      break;
  }
  Send(now, from, BytesOf(reply), _mostTraffic / 2);
}

/// Hosts repeat it, so that their room is not forgotten, and when something has changed.
bool RoomServer::Host(double now, const Address& from, uint64_t link, uint64_t list) {
  const uint64_t number = RoomOf(link);
  if (!_rooms.contains(number)) {
    if (_isBusy || _rooms.size() >= kRooms || !MayBegin(from)) return false;
    const auto household = HouseholdOf(from);
    const auto neighbours =
        std::ranges::count_if(_rooms, [&](const auto& room) { return room.second.household == household; });
    if (neighbours >= kRoomsOfHousehold) return false;
    _rooms[number] = {.household = household, .neighbours = static_cast<uint64_t>(neighbours)};
  }
  Room& room = _rooms[number];
  room.host = {.address = from, .heardAt = now};
  PutOnList(number, room, list);
  return true;
}

std::pair<uint8_t, uint64_t> RoomServer::Find(uint64_t list, uint8_t index) const {
  uint8_t count = 0;
  uint64_t room = 0;
  for (auto at = _lists.lower_bound({list}); at != _lists.end() && at->first[0] == list && count < kFound; ++at)
    if (count++ == index) room = at->second;
  return {count, room};
}

/// Guests repeat it too. One whose address has changed keeps his seat by his link.
bool RoomServer::Join(double now, const Address& from, uint64_t link, uint64_t number) {
  const auto found = _rooms.find(number);
  if (found == _rooms.end()) return false;
  Room& room = found->second;
  auto seat = _seats.find(ShortOf(link));
  if (seat == _seats.end()) {
    auto isNeighbour = [household = HouseholdOf(from)](const Seat* other) {
      return HouseholdOf(other->guest.address) == household;
    };
    if (room.seats.size() >= kSeats ||
        std::count_if(room.seats.begin(), room.seats.end(), isNeighbour) >= kSeatsOfHousehold || !MayBegin(from))
      return false;
    seat = _seats.try_emplace(ShortOf(link), Seat{.link = link, .room = room}).first;
    room.seats.push_back(&seat->second);
  }
  if (seat->second.link != link || &seat->second.room != &room) return false;
  seat->second.guest = {.address = from, .heardAt = now};
  return true;
}

/// The next `ForgetTheSilent` does the rest.
void RoomServer::Leave(uint64_t link) {
  const auto seat = _seats.find(ShortOf(link));
  if (seat != _seats.end() && seat->second.link == link) seat->second.guest.heardAt = -kNever;
  const auto room = _rooms.find(RoomOf(link));
  if (room == _rooms.end()) return;
  PutOnList(room->first, room->second, 0);
  room->second.host.heardAt = -kNever;
}

// What host and guests say to each other.

void RoomServer::Carry(double now, const Address& from, ShortLink link, std::span<const uint8_t> datagram) {
  const auto seat = _seats.find(link);
  const bool isFromHost = seat != _seats.end() && from == seat->second.room.host.address;
  const bool isFromGuest = seat != _seats.end() && from == seat->second.guest.address;
  if (!isFromHost && !isFromGuest) {
    if (datagram.size() >= sizeof(Who)) AskWho(now, from, link);
    return;
  }
  Player& host = seat->second.room.host;
  Player& guest = seat->second.guest;
  Player& sender = isFromHost ? host : guest;
  const Player& receiver = isFromHost ? guest : host;
  sender.heardAt = now;
  sender.refusedAt = kNever;
  if (now - receiver.refusedAt >= kRefusal) return Send(now, from, BytesOf(Gone{.link = link}), 0);
  const auto size = static_cast<double>(datagram.size() + kHeaders);
  const double left = seat->second.traffic.Left(now);
  if (left < size) {
    ++_figures.dropped;
    return;
  }
  seat->second.traffic.Take(size, now);
  const bool isGame = left > 4 * kGuestTraffic;  // others may fill the line, but nobody waits for them
  if (isGame) _toCarry += size;
  Share share;
  if (isFromGuest && Read(datagram, share)) {
    share.household = NumberFor(HouseholdOf(from));
    datagram = BytesOf(share);
  }
  Send(now, receiver.address, datagram, isGame ? 0 : _mostTraffic * 3 / 4);
}

/// By it a host tells strangers apart without learning where they are.
uint64_t RoomServer::NumberFor(const std::array<uint8_t, 16>& household) const {
  uint64_t number;
  crypto_shorthash(reinterpret_cast<uint8_t*>(&number), household.data(), household.size(), _secret.data());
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
    const bool isOver = isSilent(seat.guest) || isSilent(seat.room.host);
    if (isOver) std::erase(seat.room.seats, &seat);
    return isOver;
  });
  std::erase_if(_rooms, [&](const auto& each) {
    const bool isOver = isSilent(each.second.host);
    if (isOver) _lists.erase(each.second.place);
    return isOver;
  });
  for (auto& [household, begun] : _begun) --begun;
  std::erase_if(_begun, [](const auto& household) { return household.second == 0; });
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
  Send(now, from, BytesOf(Who{.link = link, .pass = PassFor(from, now), .you = from}), _mostTraffic / 2);
}

/// Nobody can fill the server with rooms and seats, or try many codes.
bool RoomServer::MayBegin(const Address& from) {
  if (_begun.size() >= kHouseholds) _begun.clear();  // whoever has so many addresses can't be held anyway
  int& begun = _begun[HouseholdOf(from)];
  if (begun >= kBeginnings) return false;
  ++begun;
  return true;
}

/// First come those who have one room, so that nobody can hide others behind many; then the newest.
void RoomServer::PutOnList(uint64_t number, Room& room, uint64_t list) {
  if (room.place[0] == list) return;
  _lists.erase(room.place);
  room.place = {list, room.neighbours, _nextPlace--};
  if (list != 0) _lists[room.place] = number;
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
