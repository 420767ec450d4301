#pragma once
#include "game/core/Core.h"

namespace engine {
class PostProfile;
}

namespace gearlock {

class GameStageTileType : public DataAsset {
  ENGINE_CLASS(GameStageTileType, DataAsset)

 public:
  bool isColliding = false;                     // the floor grid counts the cell as blocked
  List<Ref<GameStageTileType>> stackableTypes;  // that may share its cell
};

struct TileInformation {
  Vector2Int pos;
  Ref<GameStageTileType> type;
  ENGINE_STRUCT(TileInformation, pos, type)
};

/// What is known of a stage without building it. It has the name of the stage's template.
class GameStageData : public DataAsset {
  ENGINE_CLASS(GameStageData, DataAsset)

 public:
  Vector2Int size;  // in cells
  List<TileInformation> tileInformations;
  Color ambientLight = Color::White();
  Ref<PostProfile> postProcessingProfile;
  float cameraOrthographicSize = 10;
};

}  // namespace gearlock
