#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// In the order of the figure's hierarchy.
struct BonePosture {
  List<Vector3> localPosition;        // of each slot
  List<int> spriteMeshAnimationClip;  // the frame of each SpriteFrames; without any, all show the posture's number
  ENGINE_STRUCT(BonePosture, localPosition, spriteMeshAnimationClip)
};

class BonePostureData : public DataAsset {
  ENGINE_CLASS(BonePostureData, DataAsset)

 public:
  BonePosture frontPosture, sideFrontPosture, backPosture, sideBackPosture;
};

/// Turns a jointed figure to one of four directions, numbered as the postures above.
class BonePostureManager : public Component {
  ENGINE_CLASS(BonePostureManager, Component)

 public:
  static std::string GetPostureName(int postureId);
  /// Null for an unknown number.
  BonePosture* GetPosture(int postureId) const;
  /// The active objects tagged "Slot".
  List<Ref<SceneObject>> GetCurrentSlots() const;
  void SavePosture(int postureId);
  /// Parts that the posture doesn't know stay as they are.
  void LoadPosture(int postureId);

 private:
  Ref<BonePostureData> _postureData;
};

}  // namespace gearlock
