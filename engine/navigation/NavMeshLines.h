#pragma once
#include "engine/render/DebugLines.h"

namespace engine {

/// Shows the polygons of the navigation mesh, as it changes.
class NavMeshLines : public DebugLines {
  ENGINE_CLASS(NavMeshLines, DebugLines)

 private:
  void OnLateUpdate() override;

  int _shownVersion = -1;
};

}  // namespace engine
