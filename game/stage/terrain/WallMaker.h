#pragma once
#include "engine/render/OwnMesh.h"
#include "game/core/Core.h"

namespace gearlock {

class GTWallTextureData;

/// A wall along x, a cell a panel, made when its object wakes.
class WallMaker : public Component {
  ENGINE_CLASS(WallMaker, Component)

 public:
  void GenerateWall();

 private:
  void OnWake() override { GenerateWall(); }

  Ref<GTWallTextureData> _wallTextureData;
  List<int> _wallType;  // each panel's column of the picture
  float _wallDepth = 0.1f;

  OwnMesh _mesh;
};

class SkewedQuadGenerator : public Component {
  ENGINE_CLASS(SkewedQuadGenerator, Component)
};

}  // namespace gearlock
