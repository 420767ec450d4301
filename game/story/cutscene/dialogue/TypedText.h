#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// A text that appears letter by letter. "{300}" in it is a pause of that many milliseconds, and is not shown.
class TypedText {
 public:
  explicit TypedText(const std::string& text);

  void Advance(float seconds, float lettersPerSecond);
  bool IsDone() const { return _typed == _whole.size() && _pauses.IsEmpty() && _time >= 0; }
  const std::string& Whole() const { return _whole; }
  /// What is still to come is laid out, but invisible, so that words don't jump between lines.
  std::string Shown() const;

 private:
  struct Pause {
    size_t place;
    float seconds;
  };

  /// In bytes: a whole character, or a whole tag.
  size_t NextLetter() const;

  std::string _whole;
  List<Pause> _pauses;  // still to come
  size_t _typed = 0;    // bytes
  float _time = 0;      // seconds not yet spent on letters; below 0 during a pause
};

}  // namespace gearlock
