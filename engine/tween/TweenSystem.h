#pragma once
#include <memory>
#include <vector>

#include "engine/scene/System.h"
#include "engine/tween/Tween.h"

namespace engine {

/// Plays the tweens of a running game in the order in which they were started.
class TweenSystem : public System {
  ENGINE_SYSTEM(TweenSystem)

 public:
  void OnGameEnding() override { _playing.clear(); }
  void AdvanceTweens() override;

  static TweenSystem& Current();

  /// Puts it last, also when it is there already.
  void Enter(const std::shared_ptr<TweenState>& tween);
  /// What is playing now, parts of sequences included; for operations on many.
  std::vector<std::shared_ptr<TweenState>> All() const;

 private:
  struct Entry {
    std::shared_ptr<TweenState> tween;
    uint64_t turn;  // differs from the tween's own when it has been started anew since
  };
  std::vector<Entry> _playing;
  uint64_t _turns = 0;
};

}  // namespace engine
