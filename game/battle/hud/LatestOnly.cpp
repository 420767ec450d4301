#include "engine/ui/Canvas.h"

namespace gearlock {

/// On a sign that several things show at once with the same words: only the latest can be seen.
class LatestOnly : public Component {
  ENGINE_CLASS(LatestOnly, Component)

 private:
  void OnEnabled() override {
    if (*_latest) (*_latest)->Find<Canvas>()->SetEnabled(false);
    Find<Canvas>()->SetEnabled(true);
    *_latest = this;
  }

  static inline GameLocal<Ref<LatestOnly>> _latest;
};

DESCRIBE(LatestOnly) { REQUIRES(Canvas); }

}  // namespace gearlock
