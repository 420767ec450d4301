#pragma once
#include "game/core/AssetPath.h"
#include "game/gameplay/damage/Damage.h"
#include "game/tank/tiles/TileEffector.h"

namespace engine {
class Animator;
class Mesh;
class MeshRenderer;
class ParticleSystem;
class WorldLabel;
}  // namespace engine

namespace gearlock {

class GameEvent;
class WeightTileRuntimeSet;

/// A floor tile that bears only so much. Tiles that share an edge form a cluster, whose manager counts for all: every
/// belt, piece of scrap, hero and boarder weighs one. Overloaded, it flashes and then throws everything off.
/// The host decides; clients show what the counter brings them.
class WeightLimitTile : public TileEffector, public IDamageSource {
  ENGINE_CLASS(WeightLimitTile, TileEffector)

 public:
  Ref<WeightLimitTile> ConnectedManager() { return connectedManager ? connectedManager : this; }
  /// For the whole cluster. A limit never falls.
  void SetWeightLimit(int newMaxWeightLimit);
  int GetMaxWeightLimit() const { return weightLimit; }
  /// Of a manager.
  int GetCurrentWeightOnTile() const;

  void OnConveyorEnter(Ref<PipeAssembler> enteringConveyor) override;
  void OnConveyorExit(Ref<PipeAssembler> exitingConveyor) override;
  void OnScrapEnter(Ref<ProjectileScrapController> enteringScrap) override;
  void OnScrapExit(Ref<ProjectileScrapController> exitingScrap) override;

  /// What is seen and heard when the cluster throws everything off.
  void ShowEjection();

  /// Gives each of `resultMesh` the shape of a corner piece with its quarter of a texture.
  void Generate3DModel();

  Ref<SceneObject> GetGameObject() override { return &GetObject(); }
  DamageSourceType GetSourceType() override { return DamageSourceType::Heavy; }

  Chain<void()> onUpdateVisual;

 private:
  ASSET(GameEvent, EjectEvent, "EventTrigger/Gameplay/Trigger_Gameplay_Weight_Eject");

  /// A hero or a boarder.
  struct Walker {
    Ref<Collider> body;
    int contacts = 0;       // with tiles of the cluster
    bool isCounted = true;  // not once thrown off, until it has left
  };

  void OnEnabled() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnDisabled() override;
  void OnTriggerEntered(Collider& other) override;
  void OnTriggerLeft(Collider& other) override;

  Routine JoinCluster();
  void ConnectToTile(const Ref<WeightLimitTile>& target);
  void SetVisualBasedOnNearbyTile(const List<Ref<WeightLimitTile>>& nearby);
  List<Ref<WeightLimitTile>> Members();
  bool IsInside(const Collider& body);

  // On a manager.
  template <class T>
  void Arrive(List<Ref<T>>& load, const Ref<T>& thing);
  void Touch(const Ref<Collider>& body, int contacts);
  void UpdateVisual();
  void ShowText(const std::string& text, bool isOverweight);
  void SetGlow(const Color& color);
  void ParticleEffectOnEnter();
  void ShareWithPeers();
  Routine WarnAndEject();
  void EjectAllObjectOnTile();

  int weightLimit = 0;
  Ref<WeightTileRuntimeSet> activeWeightTileSet;
  Ref<WorldLabel> weightInfoText;
  Color textDefaultColor = Color::White(), textOverweightColor = Color::White();
  List<Ref<MeshRenderer>> visuals;             // the corners, clockwise from the north-west
  List<Ref<ParticleSystem>> pressedParticles;  // one for each corner
  // As the north-west corner; the straight one has its rim in the north.
  Ref<Mesh> templateCornerOut, templateStraight, templemplateCornerIn, templateInside;
  List<Ref<Mesh>> resultMesh;
  Ref<Animator> _visualAnimator;
  float _glowStrength = 1;  // how much of the glow the plates give off

  Ref<WeightLimitTile> connectedManager;
  List<Ref<WeightLimitTile>> connectedWeightTile;  // of a manager with neighbours, itself included
  List<Ref<PipeAssembler>> pipeOnTile;
  List<Ref<ProjectileScrapController>> scrapOnTile;
  List<Walker> _walkers;
  bool isCurrentlyOverweight = false;
  Routine _ejecting;
  Color _glow = Color::Black();
};

/// Raises the limit of the tile on its cell, and is gone.
class WeightLimitSetter : public Component {
  ENGINE_CLASS(WeightLimitSetter, Component)

  void OnStart() override { StartRoutine(Apply()); }
  Routine Apply();

  int limit = 0;
  Ref<WeightTileRuntimeSet> activeWeightTileSet;
};

}  // namespace gearlock
