#include "engine/net/Channel.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace engine {
namespace {

constexpr size_t kLiveSegment = 540;  // two of them and the header fit a datagram
constexpr size_t kLargeSegment = 1000;
constexpr size_t kPacketsPerFlush = 16;
constexpr uint32_t kSendWindow = 512;      // segments under way in one lane
constexpr uint32_t kReceiveWindow = 1024;  // segments ahead of the expected one that are kept
constexpr size_t kReportBytes = 32;        // 256 segments after the expected one
constexpr double kKeepAlive = 0.25;        // seconds
constexpr double kOvertaken = 0.05;  // seconds by which a later packet was sent, when an earlier one is held for lost
constexpr double kReportWait = 0.1;  // seconds for which a thrifty side waits for something to report beside
constexpr double kLossMemory = 60;   // seconds for which it repeats after a loss
constexpr size_t kSegmentHeader = 4;
constexpr size_t kMostLargeWaiting = 4096;  // messages, however short

void Put16(Channel::Bytes& to, uint16_t value) {
  to.push_back(static_cast<uint8_t>(value));
  to.push_back(static_cast<uint8_t>(value >> 8));
}

bool Get16(std::span<const uint8_t>& from, uint16_t& value) {
  if (from.size() < 2) return false;
  value = static_cast<uint16_t>(from[0] | from[1] << 8);
  from = from.subspan(2);
  return true;
}

bool Get8(std::span<const uint8_t>& from, uint8_t& value) {
  if (from.empty()) return false;
  value = from[0];
  from = from.subspan(1);
  return true;
}

void PutCount(Channel::Bytes& to, uint64_t value) {
  for (; value >= 0x80; value >>= 7) to.push_back(static_cast<uint8_t>(value | 0x80));
  to.push_back(static_cast<uint8_t>(value));
}

enum class Count { Whole, Partial, Bad };

Count GetCount(std::span<const uint8_t> from, size_t& length, uint64_t& value) {
  value = 0;
  for (length = 0; length < from.size() && length < 9; length++) {
    value |= static_cast<uint64_t>(from[length] & 0x7f) << (7 * length);
    if (from[length] < 0x80) {
      length++;
      return Count::Whole;
    }
  }
  return length == 9 ? Count::Bad : Count::Partial;
}

/// The full number that ends in these 16 bits and lies nearest to one that is known.
uint32_t Expand(uint16_t low, uint32_t near) {
  return near + static_cast<uint32_t>(static_cast<int16_t>(static_cast<uint16_t>(low - static_cast<uint16_t>(near))));
}

}  // namespace

Channel::Bytes Channel::Lane::Take(size_t length) {
  length = std::min(length, Unsent());
  Bytes taken_(unsent.begin() + static_cast<ptrdiff_t>(taken), unsent.begin() + static_cast<ptrdiff_t>(taken + length));
  taken += length;
  if (taken == unsent.size()) {
    unsent.clear();
    taken = 0;
  } else if (taken > 64 * 1024 && taken > unsent.size() / 2) {
    unsent.erase(unsent.begin(), unsent.begin() + static_cast<ptrdiff_t>(taken));
    taken = 0;
  }
  return taken_;
}

void Channel::Send(std::span<const uint8_t> message) {
  PutCount(_live.unsent, message.size());
  _live.unsent.insert(_live.unsent.end(), message.begin(), message.end());
  _liveQueued++;
}

void Channel::SendLarge(std::span<const uint8_t> message) {
  PutCount(_large.unsent, message.size());
  PutCount(_large.unsent, _liveQueued);
  _large.unsent.insert(_large.unsent.end(), message.begin(), message.end());
}

size_t Channel::Backlog() const {
  return _live.Unsent() + _large.Unsent() + _live.flying.size() * kLiveSegment + _large.flying.size() * kLargeSegment;
}

/// Whether the other side has a packet that was sent well after the segment, but not the segment.
bool Channel::IsOvertaken(const Segment& segment) const {
  return !segment.arrived && _newestReportedSentAt > segment.lastSent + kOvertaken;
}

bool Channel::IsMissing(const Segment& segment, double now) const {
  if (segment.arrived) return false;
  if (IsOvertaken(segment)) return true;
  double patience = _roundTrip > 0 ? _roundTrip + 4 * _deviation + 0.05 : 0.5;
  if (_isThrifty) patience += kReportWait;
  return now - segment.lastSent > patience;
}

void Channel::Put(Bytes& packet, Lane& lane, uint32_t number, double now) {
  Segment& segment = lane.flying[number - lane.first];
  Put16(packet, static_cast<uint16_t>(number));
  Put16(packet, static_cast<uint16_t>(segment.bytes.size() | (&lane == &_large ? 0x8000 : 0)));
  packet.insert(packet.end(), segment.bytes.begin(), segment.bytes.end());
  segment.lastPacket = _nextPacket;
  segment.lastSent = now;
}

/// The next segment that is expected, how many bytes follow, and in them a bit for each later segment that is here.
void Channel::WriteReport(Bytes& packet, const Lane& lane) const {
  Put16(packet, static_cast<uint16_t>(lane.expected));
  size_t countAt = packet.size();
  packet.push_back(0);
  for (auto& [number, bytes] : lane.early) {
    size_t bit = number - lane.expected - 1;
    if (bit / 8 >= kReportBytes) break;
    packet.resize(std::max(packet.size(), countAt + 2 + bit / 8));
    packet[countAt + 1 + bit / 8] |= static_cast<uint8_t>(1 << bit % 8);
  }
  packet[countAt] = static_cast<uint8_t>(packet.size() - countAt - 1);
}

bool Channel::ReadReport(std::span<const uint8_t>& from, Lane& lane) {
  uint16_t low;
  uint8_t length;
  if (!Get16(from, low) || !Get8(from, length) || length > kReportBytes || from.size() < length) return false;
  auto bits = from.first(length);
  from = from.subspan(length);

  uint32_t expected = Expand(low, lane.first);
  uint32_t end = lane.first + static_cast<uint32_t>(lane.flying.size());
  if (static_cast<int32_t>(expected - end) > 0) return false;        // reports what was never sent
  if (static_cast<int32_t>(expected - lane.first) < 0) return true;  // an old packet
  while (lane.first != expected) {
    lane.flying.pop_front();
    lane.first++;
  }
  for (size_t bit = 0; bit < bits.size() * 8 && bit + 1 < lane.flying.size(); bit++)
    if (bits[bit / 8] >> bit % 8 & 1) lane.flying[bit + 1].arrived = true;
  return true;
}

/// Fills the next packet. False when there is nothing worth sending. In it are, each number in 16 bits, low byte first:
///   its number, that of the newest from the other side, and the milliseconds since that one came;
///   the reports on the live and the large lane;
///   segments up to its end, each with its number, its length (0x8000 more in the large lane) and its bytes.
/// Of the numbers of packets and segments only the lower 16 bits travel. The segments of a lane, put together, hold its
/// messages, each with its length, in the large lane also the number of live messages that come first, and its bytes.
/// `PutCount` writes these two.
bool Channel::BuildPacket(double now, bool isFirst, Bytes& packet) {
  packet.clear();
  Put16(packet, static_cast<uint16_t>(_nextPacket));
  Put16(packet, static_cast<uint16_t>(_newestHeard));
  double held = _newestHeard == 0 ? 0 : (now - _newestHeardAt) * 1000;
  Put16(packet, static_cast<uint16_t>(std::clamp(held, 0.0, 65535.0)));
  WriteReport(packet, _live);
  WriteReport(packet, _large);

  auto fits = [&](size_t length) { return packet.size() + kSegmentHeader + length <= Transport::MaxDatagram; };
  bool hasWork = false;

  const bool repeats = !_isThrifty || now - _lostAt < kLossMemory;
  if (!repeats) _fresh.clear();
  for (uint32_t number : _fresh) {
    uint32_t place = number - _live.first;
    if (static_cast<int32_t>(place) < 0 || place >= _live.flying.size() || _live.flying[place].arrived) continue;
    if (!fits(_live.flying[place].bytes.size())) continue;
    Put(packet, _live, number, now);
    hasWork |= isFirst;  // with nothing new beside it, a repetition waits for the next tick
  }
  _fresh.clear();

  for (uint32_t i = 0; i < _live.flying.size(); i++) {
    Segment& segment = _live.flying[i];
    if (segment.lastPacket == _nextPacket || !IsMissing(segment, now)) continue;
    if (!fits(segment.bytes.size())) break;
    if (IsOvertaken(segment)) _lostAt = now;
    Put(packet, _live, _live.first + i, now);
    hasWork = true;
  }

  if (_live.Unsent() > 0 && _live.flying.size() < kSendWindow && fits(std::min(_live.Unsent(), kLiveSegment))) {
    _live.flying.push_back({_live.Take(kLiveSegment)});
    uint32_t number = _live.first + static_cast<uint32_t>(_live.flying.size()) - 1;
    Put(packet, _live, number, now);
    _fresh.push_back(number);
    hasWork = true;
  }

  for (uint32_t i = 0; i < _large.flying.size(); i++) {
    Segment& segment = _large.flying[i];
    if (segment.lastPacket == _nextPacket || !IsMissing(segment, now)) continue;
    if (!fits(segment.bytes.size())) break;
    Put(packet, _large, _large.first + i, now);
    _largeLost++;
    hasWork = true;
  }
  while (_large.Unsent() > 0 && _large.flying.size() < kSendWindow &&
         static_cast<double>(_large.flying.size() * kLargeSegment) < _largeWindow &&
         fits(std::min(_large.Unsent(), kLargeSegment))) {
    _large.flying.push_back({_large.Take(kLargeSegment)});
    Put(packet, _large, _large.first + static_cast<uint32_t>(_large.flying.size()) - 1, now);
    _largeSent++;
    hasWork = true;
  }
  return hasWork || (isFirst && (now >= _reportDueAt || now - _lastSent >= kKeepAlive));
}

void Channel::FinishPacket(double now, const Bytes& packet, const Sender& send) {
  _sentAt[_nextPacket % _sentAt.size()] = now;
  _nextPacket++;
  _lastSent = now;
  _reportDueAt = kNever;
  send(packet);
}

void Channel::Flush(double now, const Sender& send) {
  // A line that loses much of the large data is full: leave room for the live messages.
  if (_largeSent + _largeLost >= 64) {
    if (_largeLost * 6 > _largeSent)
      _largeWindow = std::max(8.0 * 1024, _largeWindow / 2);
    else
      _largeWindow = std::min(256.0 * 1024, _largeWindow * 1.5);
    _largeSent = _largeLost = 0;
  }
  Bytes packet;
  for (size_t i = 0; i < kPacketsPerFlush; i++) {
    auto keep = _fresh;
    if (!BuildPacket(now, i == 0, packet)) {
      _fresh = std::move(keep);
      break;
    }
    FinishPacket(now, packet, send);
  }
}

void Channel::FlushLast(double now, const Sender& send) {
  for (int round = 0; round < 3; round++) {
    for (Segment& segment : _live.flying) segment.lastSent = -1e9;
    Bytes packet;
    for (size_t i = 0; i < 4 * kPacketsPerFlush; i++) {
      _fresh.clear();  // the rounds repeat; in a packet that is not sent after all it would count as sent
      if (!BuildPacket(now, false, packet)) break;
      FinishPacket(now, packet, send);
    }
  }
}

bool Channel::Accept(Lane& lane, uint16_t low, std::span<const uint8_t> bytes) {
  uint32_t number = Expand(low, lane.expected);
  uint32_t ahead = number - lane.expected;
  if (static_cast<int32_t>(ahead) < 0) return true;  // a repetition
  if (ahead >= kReceiveWindow || bytes.empty()) return false;
  if (ahead > 0) {
    lane.early.try_emplace(number, bytes.begin(), bytes.end());
    return true;
  }
  lane.stream.insert(lane.stream.end(), bytes.begin(), bytes.end());
  lane.expected++;
  while (!lane.early.empty() && lane.early.begin()->first == lane.expected) {
    Bytes& next = lane.early.begin()->second;
    lane.stream.insert(lane.stream.end(), next.begin(), next.end());
    lane.early.erase(lane.early.begin());
    lane.expected++;
  }
  return true;
}

bool Channel::Receive(double now, std::span<const uint8_t> datagram) {
  if (!_mayReceive.Take(1, now) || !_mayReceiveBytes.Take(static_cast<double>(datagram.size()), now)) return false;

  uint16_t packetLow, reportedLow, held;
  if (!Get16(datagram, packetLow) || !Get16(datagram, reportedLow) || !Get16(datagram, held)) return false;
  uint32_t reported = Expand(reportedLow, _newestReported);
  if (static_cast<int32_t>(reported - _nextPacket) >= 0) return false;  // reports what was never sent
  if (!ReadReport(datagram, _live) || !ReadReport(datagram, _large)) return false;

  if (static_cast<int32_t>(reported - _newestReported) > 0) {
    if (_nextPacket - reported < _sentAt.size()) {
      double sample = std::max(0.0, now - _sentAt[reported % _sentAt.size()] - held / 1000.0);
      if (_roundTrip == 0) {
        _roundTrip = std::max(sample, 1e-6);
        _deviation = sample / 2;
      } else {
        _deviation += (std::abs(sample - _roundTrip) - _deviation) / 4;
        _roundTrip = std::max(_roundTrip + (sample - _roundTrip) / 8, 1e-6);
      }
    }
    _newestReported = reported;
    if (_nextPacket - reported < _sentAt.size()) _newestReportedSentAt = _sentAt[reported % _sentAt.size()];
  }

  uint32_t packet = Expand(packetLow, _newestHeard);
  if (static_cast<int32_t>(packet - _newestHeard) > 0) {
    if (packet - _newestHeard > 1) _lostAt = now;
    _newestHeard = packet;
    _newestHeardAt = now;
  }
  _lastHeard = now;

  while (!datagram.empty()) {
    uint16_t number, length;
    if (!Get16(datagram, number) || !Get16(datagram, length)) return false;
    Lane& lane = length & 0x8000 ? _large : _live;
    if (&lane == &_large && _refusesLarge) return false;
    length &= 0x7fff;
    if (length > datagram.size() || !Accept(lane, number, datagram.first(length))) return false;
    datagram = datagram.subspan(length);
    // Large data and what waits for something lost go on with the next report.
    const bool canWait = _isThrifty && &lane == &_live && _live.early.empty();
    _reportDueAt = std::min(_reportDueAt, canWait ? now + kReportWait : now);
  }
  return CutMessages() && CutLarge();
}

bool Channel::CutMessages() {
  while (true) {
    auto rest = std::span<const uint8_t>(_live.stream).subspan(_live.read);
    size_t header;
    uint64_t length;
    Count count = GetCount(rest, header, length);
    if (count == Count::Bad || (count == Count::Whole && length > MaxMessage)) return false;
    if (count == Count::Partial || rest.size() - header < length) break;
    auto body = rest.subspan(header, length);
    _ready.emplace_back(body.begin(), body.end());
    _live.read += header + length;
  }
  _live.stream.erase(_live.stream.begin(), _live.stream.begin() + static_cast<ptrdiff_t>(_live.read));
  _live.read = 0;
  return true;
}

bool Channel::CutLarge() {
  while (true) {
    auto rest = std::span<const uint8_t>(_large.stream).subspan(_large.read);
    size_t header, second;
    uint64_t length, after;
    Count count = GetCount(rest, header, length);
    if (count == Count::Bad || (count == Count::Whole && length > MaxLarge)) return false;
    if (count == Count::Partial) break;
    count = GetCount(rest.subspan(header), second, after);
    if (count == Count::Bad) return false;
    header += second;
    if (count == Count::Partial || rest.size() - header < length) break;
    auto body = rest.subspan(header, length);
    _largeWaiting += length;
    if (_largeWaiting > 4 * MaxLarge || _largeReady.size() >= kMostLargeWaiting) return false;
    _largeReady.push_back({after, {body.begin(), body.end()}});
    _large.read += header + length;
  }
  if (_large.read > 0) {
    _large.stream.erase(_large.stream.begin(), _large.stream.begin() + static_cast<ptrdiff_t>(_large.read));
    _large.read = 0;
  }
  return true;
}

bool Channel::Next(Bytes& message) {
  if (!_largeReady.empty() && _largeReady.front().after <= _liveTaken) {
    message = std::move(_largeReady.front().bytes);
    _largeWaiting -= message.size();
    _largeReady.pop_front();
    return true;
  }
  if (_ready.empty()) return false;
  message = std::move(_ready.front());
  _ready.pop_front();
  _liveTaken++;
  return true;
}

}  // namespace engine
