#pragma once
#include "game/core/Core.h"

namespace gearlock {

template <class... Payload>
class IEventListener {
 public:
  virtual ~IEventListener() = default;
  virtual void OnEventRaised(Payload... payload) = 0;
};

/// The listeners of one channel. The highest priority hears first, and among equals the latest to register.
template <class... Payload>
class ListenerList {
 public:
  using Listener = Ref<IEventListener<Payload...>>;

  void Add(const Listener& listener, int priority) {
    // Not during a raise: closing the gaps would make it call some twice, or the one that is added here.
    if (_raisesUnderWay == 0) _entries.RemoveWhere([](const Entry& entry) { return !entry.listener; });
    const int higher = _entries.FindIndex([&](const Entry& entry) { return entry.priority > priority; });
    _entries.Insert(higher < 0 ? _entries.Count() : higher, {listener, priority});
  }
  void Remove(const Listener& listener) {
    const int index = _entries.FindIndex([&](const Entry& entry) { return entry.listener.IsSameAs(listener); });
    if (index >= 0) _entries.RemoveAt(index);
  }
  void Clear() { _entries.Clear(); }

  /// By position in the live list: responses may register and unregister listeners meanwhile.
  void Call(const Payload&... payload) {
    const Counted raise(_raisesUnderWay);
    for (int i = _entries.Count() - 1; i >= 0; --i)
      if (i < _entries.Count() && _entries[i].listener) _entries[i].listener->OnEventRaised(payload...);
  }

 private:
  struct Entry {
    Listener listener;
    int priority;
  };
  /// Counts down again also when a response fails.
  struct Counted {
    explicit Counted(int& counter) : count(++counter) {}
    ~Counted() { --count; }
    int& count;
  };

  List<Entry> _entries;
  int _raisesUnderWay = 0;
};

/// Repeats the name of every raised channel, for sounds, texts and tutorials.
class GameEventRelayer {
 public:
  static WiredEvent<std::string>& OnRelay();
};

/// What all channels have in common.
class EventChannel : public DataAsset {
  ENGINE_CLASS(EventChannel, DataAsset)

 public:
  void PrintStack(bool print) { printStackTrace = print; }

 protected:
  void Relay() const;
  /// As "name_detail".
  void Relay(std::string_view detail) const;

 private:
  bool printStackTrace = true;
  std::string info;  // a designer's note
};

/// A channel without payload. Its listeners and callbacks outlast scenes until they take themselves off.
class GameEvent : public EventChannel {
  ENGINE_CLASS(GameEvent, EventChannel)

 public:
  /// Listeners, then code callbacks, then the relay.
  void Raise();

  void RegisterListener(const Ref<IEventListener<>>& listener, int priority = 0);
  void UnregisterListener(const Ref<IEventListener<>>& listener);
  void RegisterOnRaise(Callback<void()> onRaise);
  void UnregisterOnRaise(const Callback<void()>& onRaise);

  Chain<void()> RuntimeActions;

 private:
  ListenerList<> _listeners;
};

/// Raises a channel that content may have left unset.
template <class Channel, class... Payload>
void RaiseIfSet(const Ref<Channel>& channel, Payload&&... payload) {
  if (channel) channel->Raise(std::forward<Payload>(payload)...);
}

}  // namespace gearlock
