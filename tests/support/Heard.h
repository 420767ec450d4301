#pragma once
#include "game/core/events/GameEvent.h"

namespace gearlock {

/// Notes the names of the channels that are raised while it lives.
class Heard {
 public:
  Heard() { GameEventRelayer::OnRelay() += _note; }
  ~Heard() { GameEventRelayer::OnRelay() -= _note; }

  /// Since the last call, with blanks between them.
  std::string Take() { return std::exchange(_names, {}); }

 private:
  std::string _names;
  Callback<void(std::string)> _note = [this](const std::string& name) { _names += (_names.empty() ? "" : " ") + name; };
};

}  // namespace gearlock
