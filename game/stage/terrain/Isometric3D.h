#pragma once
#include "engine/render/OwnMesh.h"
#include "game/core/Core.h"

namespace engine {
class Material;
}  // namespace engine

namespace gearlock {

/// Cells of one unit that a click switches on and off. Those that are on are drawn as flat ground.
class Isometric3D : public Component {
  ENGINE_CLASS(Isometric3D, Component)

 public:
  void GetClick(Vector3 clickPos);
  void CreateGround();

 private:
  void OnStart() override { CreateGround(); }

  Ref<Material> material;
  Vector3 size;  // x and z count cells

  List<List<bool>> image;  // by x and z; made at the first click
  OwnMesh mesh;
};

/// Stretches an upright picture, so that it shows its whole height under the isometric camera.
class IsoBillboardObjectHeight : public Component {
  ENGINE_CLASS(IsoBillboardObjectHeight, Component)

 public:
  void AdjustHeightToIsoMetric();

 private:
  void OnStart() override;

  bool adjustHeightOnPlay = false;
};

}  // namespace gearlock
