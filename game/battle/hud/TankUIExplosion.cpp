#include "engine/math/Curve.h"
#include "engine/scene/Activity.h"
#include "game/core/observable/Variables.h"

namespace gearlock {

/// The glow that swallows a dying tank.
class TankUIExplosion : public Component {
  ENGINE_CLASS(TankUIExplosion, Component)

 public:
  void GlowAnimationStart() {
    if (GetObject().IsActiveInHierarchy()) StartRoutine(Glow());
  }

 private:
  Routine Glow() {
    Activity glow(*this);
    for (const Ref<SceneObject>& part : {particleGlow, circleGlow, _audioSnapshotTrigger})
      if (part) glow.Switch(part, &SceneObject::SetActive, true);
    for (float share = 0; share <= 1; share += Time::Delta() / std::max(circleGrowDuration->Value(), 0.01f)) {
      const float size = circleGlowCurve.Evaluate(share) * maxCircleSize;
      circleGlow->SetLocalScale({size, size, 1});
      co_await NextFrame();
    }
  }

  Curve circleGlowCurve;  // share of the size over the share of the time
  float maxCircleSize = 1;
  Ref<FloatVariable> circleGrowDuration;
  Ref<SceneObject> particleGlow, circleGlow, _audioSnapshotTrigger;
};

DESCRIBE(TankUIExplosion) {
  FIELDS(circleGlowCurve, maxCircleSize, circleGrowDuration, particleGlow, circleGlow, _audioSnapshotTrigger);
  REQUIRED(circleGrowDuration, circleGlow);
  OPERATIONS(GlowAnimationStart);
}

}  // namespace gearlock
