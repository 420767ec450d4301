#include "game/character/CharacterView.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/effects/CoveredBody.h"

namespace gearlock {

/// Its sprites show through a hero who stands right in front of them.
class SeenBehindHeroes : public CoveredBody {
  ENGINE_CLASS(SeenBehindHeroes, CoveredBody)

  float Cover() const override {
    constexpr float kWidth = 1.6f, kEdge = 0.6f;  // the edge: over which it comes and goes
    float cover = 0;
    for (const Ref<CharacterView>& hero : VariableGetter::GetActiveGameCharacterSet()->items) {
      if (!hero || !hero->GetObject().IsActiveInHierarchy()) continue;
      const Vector3 behind = Position() - hero->Position();
      if (behind.z <= 0) continue;
      const float room = std::min(kWidth - std::abs(behind.x), _depth - behind.z - std::abs(behind.y));
      cover = std::max(cover, Clamp01(room / kEdge));
    }
    return cover;
  }

  float _depth = 2.6f;  // behind a hero and above their feet, together
};
DESCRIBE(SeenBehindHeroes) { FIELDS(_depth); }

}  // namespace gearlock
