/*
 * Keeps the game's clocks: Advance adds a frame's seconds to the scaled and unscaled sums, while
 * real and wall time are read from the machine on demand unless a fixed value of 0 or more
 * replaces them.
 */
#include "engine/scene/Time.h"

#include <chrono>
#include <ctime>

#include "engine/scene/Game.h"

namespace engine {

Time& Time::Current() { return Game::Current().Time(); }

double Time::RealTime() const {
  if (fixedRealTime >= 0) return fixedRealTime;
  double clock = std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
  // The first reading becomes the zero point, so that first call returns 0.
  if (_start < 0) const_cast<Time*>(this)->_start = clock;
  return clock - _start;
}

void Time::Advance(float seconds) {
  if (seconds < 0) seconds = 0;
  ++frame;
  unscaledDelta = seconds;
  // At a scale of 0.5 a frame of 0.04 s gives a delta of 0.02.
  delta = seconds * scale;
  unscaledNow += seconds;
  now += delta;
  physicsRest += delta;
  if (fixedRealTime >= 0) fixedRealTime += seconds;
}

Time::Local Time::LocalNow() {
  const Time& time = Current();
  std::time_t seconds = time.fixedLocalTime >= 0 ? time.fixedLocalTime : std::time(nullptr);
  std::tm parts{};
  if (time.fixedLocalTime >= 0)
    gmtime_r(&seconds, &parts);
  else
    localtime_r(&seconds, &parts);
  return {parts.tm_year + 1900, parts.tm_mon + 1, parts.tm_mday, parts.tm_hour, parts.tm_min, parts.tm_sec, seconds};
}

std::string Time::TimeZoneName() {
  if (Current().fixedLocalTime >= 0) return "UTC";
  std::time_t seconds = std::time(nullptr);
  std::tm parts{};
  localtime_r(&seconds, &parts);
  return parts.tm_zone ? parts.tm_zone : "UTC";
}

}  // namespace engine
