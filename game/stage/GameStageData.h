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

struct StageObject {
  Ref<SceneObject> _template;
  Vector3 _position;  // in the world
  Vector3 _scale{1, 1, 1};
  ENGINE_STRUCT(StageObject, _template, _position, _scale)
};

struct StageNPC {
  Ref<SceneObject> _template;
  Vector3 _position;
  float _YRotation = 0;  // degrees
  ENGINE_STRUCT(StageNPC, _template, _position, _YRotation)
};

/// What is known of a stage without building it. It has the name of the stage's template.
class GameStageData : public DataAsset {
  ENGINE_CLASS(GameStageData, DataAsset)

 public:
  void ClearNullStageObject();

  Vector2Int size;  // in cells
  List<StageObject> stageObjects;
  List<StageNPC> stageNPCs;
  List<TileInformation> tileInformations;
  Color ambientLight = Color::White();
  Ref<PostProfile> postProcessingProfile;
  float cameraOrthographicSize = 10;
  Vector3 bottomLeftCameraBoundary, topRightCameraBoundary;  // x and z of what the camera may show
  Ref<SceneObject> weatherEffect;
  bool roomClearMandatory = false;  // its portals stay locked until its enemies are gone
};

ENGINE_ENUM(EGameStageDifficulty, Easy, Medium, Hard);

/// Notes of whoever lays out stages; the game doesn't read them.
class GameStageTag : public DataAsset {
  ENGINE_CLASS(GameStageTag, DataAsset)

  EGameStageDifficulty StageDifficulty = EGameStageDifficulty::Easy;
  List<std::string> Heroes, Obstacle, Biome;
};

}  // namespace gearlock
