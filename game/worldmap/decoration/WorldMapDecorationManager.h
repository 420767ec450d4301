#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Makes the map's decorations and knows on which cells they stand. It is made on first use and outlives scenes.
class WorldMapDecorationManager : public Component {
  ENGINE_CLASS(WorldMapDecorationManager, Component)

 public:
  static Ref<WorldMapDecorationManager> Instance();
  static bool IsInstanceAvailable() { return static_cast<bool>(*_instance); }
  /// Ends the manager with all that it holds.
  static void Clear();

  void Show() { SetActive(true); }
  void Hide() { SetActive(false); }
  void ClearDecorations();

  // From "World/Decorations"; none for an unknown name.
  Ref<SceneObject> InstantiateDecoration(const std::string& name, const Vector3& position);
  Ref<SceneObject> InstantiateDecoration(const std::string& name, Vector2Int hex);
  /// Makes one and has it take the cell.
  Ref<SceneObject> Place(const std::string& name, Vector2Int hex);

  // Destroys what had the cell before. Clients keep no account.
  void SetDecoration(Ref<SceneObject> decoration, Vector2Int hex);
  void SetDecoration(Ref<SceneObject> decoration, const List<Vector2Int>& hexes);
  void ClearDecorationOnPos(Vector2Int hex) { SetDecoration(nullptr, hex); }
  Ref<SceneObject> GetDecoOnPos(Vector2Int hex) const { return _activeDecorations.Get(hex); }
  /// Also true of a cell that has been cleared.
  bool IsPositionOccupied(Vector2Int hex) const { return _activeDecorations.Contains(hex); }

 private:
  void OnWake() override;

  static inline GameLocal<Ref<WorldMapDecorationManager>> _instance;
  Map<Vector2Int, Ref<SceneObject>> _activeDecorations;
  Ref<SceneObject> _decoParent;
};

}  // namespace gearlock
