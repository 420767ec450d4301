#pragma once
#include <array>
#include <deque>
#include <functional>
#include <limits>
#include <map>
#include <span>
#include <vector>

#include "engine/net/Allowance.h"
#include "engine/net/Transport.h"

namespace engine {

/// An ordered, reliable stream of messages to one peer, over datagrams that get lost, late and mixed up.
///
/// Each datagram repeats what the one before carried unless that has been confirmed, so a single loss delays
/// nothing. What is missing even then is sent again as soon as the other side's reports show it. Large data
/// has a lane of its own beside the live messages and arrives when its last piece does.
///
/// Whoever is at the other end may be hostile: lengths, windows and rates are limited.
class Channel {
 public:
  using Bytes = std::vector<uint8_t>;
  using Sender = std::function<void(std::span<const uint8_t>)>;

  static constexpr size_t MaxMessage = 64 * 1024;
  static constexpr size_t MaxLarge = 8 * 1024 * 1024 + 64;

  void Send(std::span<const uint8_t> message);
  /// Arrives after everything that was sent before it, but lets later messages pass.
  void SendLarge(std::span<const uint8_t> message);
  /// While it is set, large data from the other side breaks the rules.
  void RefuseLarge(bool refuses) { _refusesLarge = refuses; }
  /// For a link over the internet, where a small datagram is mostly headers and every byte is carried twice: repeats
  /// only while the line loses something, and doesn't report each datagram by itself. Both sides have to set it.
  void BeThrifty() { _isThrifty = true; }
  /// True while large data is on its way, confirmed or not.
  bool IsLargeBusy() const { return !_large.unsent.empty() || !_large.flying.empty(); }

  /// Sends what is due. Called once a network tick; times are seconds of one clock that never goes back.
  void Flush(double now, const Sender& send);
  /// Sends everything that is not confirmed, three times over, because nobody will be here to repeat it.
  void FlushLast(double now, const Sender& send);

  /// Takes a datagram. False when it breaks the rules of the protocol or the limits: end the link then.
  bool Receive(double now, std::span<const uint8_t> datagram);
  /// The next message in order, or false.
  bool Next(Bytes& message);

  double LastHeard() const { return _lastHeard; }
  /// Seconds; 0 until it has been measured.
  double RoundTripTime() const { return _roundTrip; }
  /// Bytes that wait to be sent or confirmed.
  size_t Backlog() const;

 private:
  static constexpr double kNever = std::numeric_limits<double>::infinity();

  struct Segment {
    Bytes bytes;
    uint32_t lastPacket = 0;  // the last packet that carried it
    double lastSent = 0;
    bool arrived = false;
  };

  struct Lane {
    // Out.
    Bytes unsent;
    size_t taken = 0;  // bytes at the front of `unsent` that are in segments already
    std::deque<Segment> flying;
    uint32_t first = 0;  // number of flying.front()
    // In.
    uint32_t expected = 0;
    std::map<uint32_t, Bytes> early;
    Bytes stream;
    size_t read = 0;

    size_t Unsent() const { return unsent.size() - taken; }
    Bytes Take(size_t length);
  };

  void WriteReport(Bytes& packet, const Lane& lane) const;
  bool ReadReport(std::span<const uint8_t>& from, Lane& lane);
  bool Accept(Lane& lane, uint16_t number, std::span<const uint8_t> bytes);
  bool IsOvertaken(const Segment& segment) const;
  bool IsMissing(const Segment& segment, double now) const;
  bool BuildPacket(double now, bool isFirst, Bytes& packet);
  void Put(Bytes& packet, Lane& lane, uint32_t number, double now);
  void FinishPacket(double now, const Bytes& packet, const Sender& send);
  bool CutMessages();
  bool CutLarge();

  Lane _live, _large;
  std::vector<uint32_t> _fresh;  // live segments that the packet before carried for the first time

  uint32_t _nextPacket = 1;
  uint32_t _newestReported = 0;  // newest packet that the other side says it has
  double _newestReportedSentAt = -1e9;
  uint32_t _newestHeard = 0;  // newest packet from the other side
  double _newestHeardAt = 0;
  std::array<double, 256> _sentAt{};
  double _roundTrip = 0, _deviation = 0;
  double _lastHeard = 0, _lastSent = -1;
  double _reportDueAt = kNever;
  double _lostAt = -kNever;  // when the line last lost something, as far as this side can tell
  bool _refusesLarge = false;
  bool _isThrifty = false;

  double _largeWindow = 32 * 1024;  // bytes of large data that may be under way
  int _largeSent = 0, _largeLost = 0;

  // What a peer may send: several times what play and large data need.
  Allowance _mayReceive{8000, 16000}, _mayReceiveBytes{8e6, 16e6};

  uint64_t _liveQueued = 0, _liveTaken = 0;
  std::deque<Bytes> _ready;
  struct Arrived {
    uint64_t after = 0;  // live messages that come first
    Bytes bytes;
  };
  std::deque<Arrived> _largeReady;
  size_t _largeWaiting = 0;  // bytes in it
};

}  // namespace engine
