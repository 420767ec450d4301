#pragma once
#include <utility>

#include "engine/net/Words.h"

namespace engine {

struct ReplicatedLink;

/// What all replicated members have in common, for the session.
class ReplicatedBase {
 public:
  ReplicatedBase() = default;
  ReplicatedBase(const ReplicatedBase&) {}
  ReplicatedBase& operator=(const ReplicatedBase&) { return *this; }
  virtual ~ReplicatedBase() = default;

  virtual void Encode(WordWriter& writer) const = 0;
  virtual void Decode(WordReader& reader) = 0;

 protected:
  void CheckLive() const {
    if (_link == nullptr) [[unlikely]]
      ThrowNotSpawned();
  }
  void NoteWrite() {
    CheckLive();
    Mark();
  }

 private:
  friend class Replication;
  [[noreturn]] void ThrowNotSpawned() const;
  void Mark();

  ReplicatedLink* _link = nullptr;  // while its object is spawned
};

/// A member whose value the host repeats on every peer. It can be used from the spawned hook to the end of the
/// despawned hook. What a client writes stays on that client until the host's next value arrives.
///
///   Replicated<int> worldMapCoin;      and in the description:  REPLICATED(worldMapCoin)
template <class T>
class Replicated : public ReplicatedBase {
 public:
  Replicated() = default;
  Replicated(T initial) : _value(std::move(initial)) {}

  const T& Get() const {
    CheckLive();
    return _value;
  }
  operator const T&() const { return Get(); }
  const T* operator->() const { return &Get(); }
  const T& operator*() const { return Get(); }

  Replicated& operator=(const T& value) {
    NoteWrite();
    _value = value;
    return *this;
  }
  Replicated& operator=(const Replicated& other) { return *this = other.Get(); }
  Replicated(const Replicated& other) : ReplicatedBase(), _value(other._value) {}

  /// For changes within lists, maps and records: `options.Edit()[2] = "";`
  T& Edit() {
    NoteWrite();
    return _value;
  }

  /// The value outside of a session: what content gives and copies take along.
  T& Raw() { return _value; }
  const T& Raw() const { return _value; }

  void Encode(WordWriter& writer) const override { WriteWords(writer, _value); }
  void Decode(WordReader& reader) override {
    T value{};
    ReadWords(reader, value);
    _value = std::move(value);
  }

 private:
  T _value{};
};

}  // namespace engine
