// Keeps the mesh up with the scenes and moves the agents. Only sources of this folder include it.
#pragma once
#include <optional>
#include <set>

#include "engine/math/Matrix.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/navigation/NavMeshObstacle.h"
#include "engine/navigation/NavTiles.h"
#include "engine/scene/System.h"

namespace engine {

class NavigationSystem : public System {
  ENGINE_SYSTEM(NavigationSystem)

 public:
  static NavigationSystem& Current();

  void MoveAgents() override;

  /// The mesh of the scenes as they are now. Nothing is built until somebody asks.
  const NavTiles& Tiles();
  /// Changes whenever the mesh does.
  int Version() const { return _version; }
  /// Pushes a walker out of the obstacles that don't carve.
  Vector3 OutsideObstacles(Vector3 point, float radius) const;
  /// Bends a path round those in its way, wherever there is room.
  void LeadRoundObstacles(NavMeshPath& path, float radius) const;

  void Add(NavMeshAgent& agent) { _agents.Add(&agent); }
  void Remove(NavMeshAgent& agent) { _agents.Remove(&agent); }
  void Add(NavMeshObstacle& obstacle);
  void Remove(NavMeshObstacle& obstacle);
  void SurfaceChanged(const SceneObject& object);

 private:
  using Corners = std::array<Vector3, 8>;
  struct Obstacle {
    Ref<NavMeshObstacle> source;
    std::optional<Corners> carved;  // what the mesh knows of it
  };

  void NoteChanges();
  void Touch(const Bounds& box);
  std::vector<NavSolid> SolidsIn(const Bounds& box) const;

  std::optional<NavTiles> _tiles;
  std::set<NavTiles::Tile> _oldTiles;
  int _version = 0;
  void KeepAgentsApart();

  List<Ref<NavMeshAgent>> _agents;
  List<Obstacle> _obstacles;
};

}  // namespace engine
