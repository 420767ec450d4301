#pragma once
#include "engine/render/OwnMesh.h"
#include "game/stage/GameStageData.h"
#include "game/stage/terrain/GTSquare.h"

namespace gearlock {

/// Ground with cliffs, made from a grid of heights when its object wakes, with colliders for the floor, for colliding
/// cells and around the stage. Then it removes itself. In content, rows run from north to south:
///
///   "heights": [ [8, 8, 8], [0, 0, 2], [0, 0, 0] ],   a number a point
///   "paint": [ "...", ".1.", "..." ],                 a point's layer, from 1
///   "cells": [ "##", ".o" ], "legend": { "#": "Stage/Wall", "o": "Stage/Hole" }
class GameTerrain : public Component {
  ENGINE_CLASS(GameTerrain, Component)

 public:
  /// In points.
  Vector2Int size() const { return _size; }
  void SetSize(Vector2Int newSize);
  /// Keeps the points that still fit. Less than 2 by 2 is refused.
  void InitPoints(Vector2Int newSize);
  void Generate();
  void UpdateCollider();
  void CheckAndValidateStageEdgeCollider();

  /// Joins the cell's types if all of them allow it, and replaces them otherwise.
  void SetTileType(int x, int y, Ref<GameStageTileType> newType);
  Ref<GameStageTileType> GetTileType(int x, int y) const;
  void DeleteTileType(int x, int y);
  void RemoveAllHole();

  // These show with the next Generate.
  void SetBaseTexture(Ref<GTBaseTextureData> value) { baseTexture = value; }
  void RemoveTextureLayer(int layerId);
  void SwapTextureLayer(int layer1, int layer2);
  void RandomizeHeight();

  static int GetPointsID(int x, int z, Vector2Int currentSize) { return x + z * currentSize.x; }
  GTPoint& GetPoints(int x, int z) { return points[GetPointsID(x, z, _size)]; }
  /// The terrain's own position for a point outside.
  Vector3 GetPointPosition(Vector2Int pointId) const;

  List<GTPoint> points;
  List<Ref<GTTextureData>> textures;
  List<TileInformation> tileInfos;

 private:
  void CheckContent(ContentFaults& faults) const override;
  void OnWake() override;
  void OnStart() override;
  void ReadRows();
  void ResizePoints(Vector2Int newSize);
  MeshData BuildMesh();
  void ShowMesh(const MeshData& data);
  void UpdateFloorColliders(MeshData data);

  Vector2Int _size{2, 2};
  Ref<GTBaseTextureData> baseTexture;
  List<List<float>> heights;  // steps
  List<std::string> paint, cells;
  Map<std::string, Ref<GameStageTileType>> legend;
  bool isWalkedOnByShape = false;  // the mesh collides, in place of a flat floor at height 0
  bool staysInPlay = false;        // so that its operations can be called

  OwnMesh _mesh, _collisionMesh;
};

/// Marks an object of the terrain.
class GTEM : public Component {
  ENGINE_CLASS(GTEM, Component)
};

/// Objects that are strewn over terrain together.
class ObjectBrushPack : public DataAsset {
  ENGINE_CLASS(ObjectBrushPack, DataAsset)

 public:
  List<Ref<SceneObject>> objectVariants;
  bool isFlippable = false;
  int sizeVariance = 0;
};

}  // namespace gearlock
