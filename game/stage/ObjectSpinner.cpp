#include "game/stage/ObjectSpinner.h"

namespace gearlock {

DESCRIBE(ObjectSpinner) { FIELDS(rotationAmplitude, rotationDuration, isLoopX, isLoopY, isLoopZ, loopCurve); }

void ObjectSpinner::OnStart() { _angles = _initialRotation = GetObject().EulerAngles(); }

/// It keeps its angles: read back from the object, a turn about x would stick at a quarter.
void ObjectSpinner::OnUpdate() {
  for (const auto& [axis, isLoop] : {std::pair{&Vector3::x, isLoopX}, {&Vector3::y, isLoopY}, {&Vector3::z, isLoopZ}}) {
    const float duration = rotationDuration.*axis, amplitude = rotationAmplitude.*axis;
    if (duration <= 0) continue;
    float& time = _time.*axis;
    time += Time::Delta();
    if (time > duration) time -= duration;
    if (isLoop)
      _angles.*axis = _initialRotation.*axis + loopCurve.Evaluate(time / duration) * amplitude;
    else
      _angles.*axis = Repeat(_angles.*axis + Time::Delta() * amplitude / duration, 360);
  }
  GetObject().SetEulerAngles(_angles);
}

}  // namespace gearlock
