#pragma once
#include <memory>
#include <utility>

namespace engine {

class GameLocalBase {
 public:
  struct Holder {
    virtual ~Holder() = default;
  };

 protected:
  GameLocalBase();
  /// This running game's value, made by `make` on first use.
  Holder& Find(std::unique_ptr<Holder> (*make)(const GameLocalBase&)) const;

 private:
  int _index;
};

/// Stands where a static variable would: each running game has its own value, which starts at its default.
///   static inline GameLocal<Ref<Matchmaker>> Instance;
template <class T>
class GameLocal : GameLocalBase {
 public:
  GameLocal() = default;
  explicit GameLocal(T initial) : _initial(std::move(initial)) {}
  GameLocal(const GameLocal&) = delete;

  T& Get() const {
    return static_cast<Value&>(Find([](const GameLocalBase& self) -> std::unique_ptr<Holder> {
             return std::make_unique<Value>(static_cast<const GameLocal&>(self)._initial);
           }))
        .value;
  }
  T& operator*() const { return Get(); }
  operator T&() const { return Get(); }
  auto operator->() const {
    if constexpr (requires(T& value) { value.operator->(); })
      return Get().operator->();
    else
      return &Get();
  }
  template <class U>
  const GameLocal& operator=(U&& value) const {
    Get() = std::forward<U>(value);
    return *this;
  }
  explicit operator bool() const
    requires requires(T& value) { static_cast<bool>(value); }
  {
    return static_cast<bool>(Get());
  }
  template <class U>
  friend bool operator==(const GameLocal& a, const U& b) {
    return a.Get() == b;
  }

 private:
  struct Value : Holder {
    explicit Value(const T& initial) : value(initial) {}
    T value;
  };
  T _initial{};
};

}  // namespace engine
