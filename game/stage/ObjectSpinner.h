#pragma once
#include "engine/math/Curve.h"
#include "game/core/Core.h"

namespace gearlock {

/// Turns a decoration about each axis steadily, or swings it along a curve.
class ObjectSpinner : public Component {
  ENGINE_CLASS(ObjectSpinner, Component)

  void OnStart() override;
  void OnUpdate() override;

  Vector3 rotationAmplitude;  // degrees in one duration
  Vector3 rotationDuration;   // seconds; an axis with 0 stands still
  bool isLoopX = false, isLoopY = false, isLoopZ = false;
  Curve loopCurve;  // shares of the amplitude, over 0 to 1

  Vector3 _time, _initialRotation, _angles;
};

}  // namespace gearlock
