#pragma once
#include <cstdint>
#include <string>

namespace engine {

/// The clocks of a running game. They advance once, at the start of a frame.
class Time {
 public:
  static constexpr float kPhysicsStep = 0.02f;  // scaled seconds
  static constexpr float kLongestFrame = 0.1f;  // the main loop never reports more

  static Time& Current();

  // Seconds of the present frame.
  static float Delta() { return Current().delta; }
  static float UnscaledDelta() { return Current().unscaledDelta; }
  // Since start-up.
  static float Now() { return static_cast<float>(Current().now); }
  static double NowExact() { return Current().now; }
  static float UnscaledNow() { return static_cast<float>(Current().unscaledNow); }
  /// Never stops, and moves within a frame too unless a test has set it.
  static double RealNow() { return Current().RealTime(); }
  static int FrameCount() { return static_cast<int>(Current().frame); }

  /// 0 stops scaled time: no physics steps, scaled waits and tweens stand still, updates go on.
  static float Scale() { return Current().scale; }
  static void SetScale(float scale) { Current().scale = scale < 0 ? 0 : scale; }

  /// Local wall clock.
  struct Local {
    int year, month, day, hour, minute, second;
    int64_t secondsSince1970;
  };
  static Local LocalNow();
  static std::string TimeZoneName();

  float delta = 0, unscaledDelta = 0, scale = 1;
  double now = 0, unscaledNow = 0;
  uint64_t frame = 0;
  double physicsRest = 0;  // scaled seconds not yet simulated

  // Tests set these; untouched they follow the machine.
  double fixedRealTime = -1;
  int64_t fixedLocalTime = -1;

  double RealTime() const;
  void Advance(float seconds);

 private:
  double _start = -1;
};

}  // namespace engine
