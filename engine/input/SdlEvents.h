// For engine sources only: brings in SDL.
#pragma once
#include <SDL.h>

#include <functional>

namespace engine {

/// The one place that takes events from SDL. Window, input and whoever else needs them listen here.
class SdlEvents {
 public:
  using Listener = std::function<void(const SDL_Event&)>;

  /// Listens for as long as it lives.
  class Subscription {
   public:
    Subscription() = default;
    explicit Subscription(Listener listener);
    ~Subscription();
    Subscription(Subscription&& other) noexcept : _id(std::exchange(other._id, 0)) {}
    Subscription& operator=(Subscription&& other) noexcept {
      std::swap(_id, other._id);
      return *this;
    }

   private:
    int _id = 0;
  };

  /// Hands everything that has happened to the listeners, in order. Once a frame, by each running game's input.
  static void Pump();
  /// Adds one that no device has sent, for the next `Pump`. SDL's own queue can't hold texts everywhere.
  static void Push(const SDL_Event& event);

  /// Starts parts of SDL (SDL_INIT_…), unless they run already; false with a logged reason when that fails.
  static bool Start(Uint32 parts);
};

}  // namespace engine
