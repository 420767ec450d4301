#pragma once
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace engine {

/// One link of a transport; 0 is none. Numbers are not reused while the transport lives.
using LinkId = uint32_t;

struct TransportEvent {
  enum class Kind { Connected, Received, Closed };
  Kind kind = Kind::Closed;
  LinkId link = 0;
  std::vector<uint8_t> bytes;
};

/// Moves datagrams between peers. They may be lost, late, doubled or out of order; `Channel` mends that.
class Transport {
 public:
  /// The largest datagram that a transport has to carry.
  static constexpr size_t MaxDatagram = 1200;

  virtual ~Transport() = default;

  /// Accepts links from others, up to `links` at a time. Only an address that has answered takes one of them, and no
  /// answer to others is longer than their question. False when no address could be had.
  virtual bool Listen(int links) = 0;
  /// False while it still looks for a way on which others far away can reach it. That takes two seconds at most.
  virtual bool IsReady() const { return true; }
  /// Where others reach this peer once it listens, in the form that `Connect` takes.
  virtual std::string Address() const = 0;
  /// Begins a link; "connected" or "closed" follows from `Poll`. 0 when the address makes no sense.
  virtual LinkId Connect(const std::string& address) = 0;
  /// Stands for the machine at the other end; all its links have the same.
  virtual uint64_t Origin(LinkId link) const = 0;
  /// Whether it leads over the internet.
  virtual bool IsFar(LinkId) const { return false; }
  virtual void Send(LinkId link, std::span<const uint8_t> datagram) = 0;
  /// Ends a link without an event here. The other side is told if it can be reached.
  virtual void Close(LinkId link) = 0;
  /// The next thing that happened, or false.
  virtual bool Poll(TransportEvent& event) = 0;
  /// Puts on the wire what `Send` has collected.
  virtual void Flush() {}
};

}  // namespace engine
