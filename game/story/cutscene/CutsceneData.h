#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// A cutscene in the folder "Cutscenes", known by its asset's name.
/// Unfinished: it has no commands yet.
class CutsceneData : public DataAsset {
  ENGINE_CLASS(CutsceneData, DataAsset)

 public:
  bool IsUsingCustomCameraDepth() const { return _isUsingCustomCameraDepth; }
  float CustomCameraDepth() const { return _customCameraDepth; }

 private:
  bool _isUsingCustomCameraDepth = false;
  float _customCameraDepth = 100;
};

}  // namespace gearlock
