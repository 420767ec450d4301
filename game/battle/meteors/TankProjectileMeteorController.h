#pragma once
#include "game/core/ui/BaseController.h"

namespace gearlock {

class CharacterView;
class TankProjectileMeteorView;
class TankProjectileMidAirSet;
class TankProjectileMidAirView;

/// Lets a meteor fall towards the players' floor in step with each enemy projectile that comes near. It explodes when
/// the projectile hits, and vanishes when that is stopped. It comes down on whoever stands about, and knocks over who
/// is still there.
class TankProjectileMeteorController : public BaseControllerScenebound {
  ENGINE_CLASS(TankProjectileMeteorController, BaseControllerScenebound)

 public:
  void ClearAllProjectile();

 private:
  struct MeteorPairData {
    Ref<TankProjectileMidAirView> midair;
    Ref<TankProjectileMeteorView> meteor;
    Ref<SceneObject> mark;
  };
  struct Stay {
    Ref<CharacterView> hero;
    Vector3 place;
    double since = 0, sparedUntil = 0;
  };

  void OnUpdate() override;
  void TryAddMeteor(const Ref<TankProjectileMidAirView>& projectile);
  void NoteWhoStands();
  std::optional<Vector3> AimAtAnIdler();
  Routine Strike(Vector3 place);
  void KnockOver(CharacterView& hero, Vector3 place) const;

  Ref<TankProjectileMeteorView> meteorPrefab;
  Ref<SceneObject> _markTemplate;  // where one will knock heroes over
  Ref<TankProjectileMidAirSet> tpMidAirEnemySet;
  float minDistance = 0.5f;  // share of the strip at which a meteor appears
  float _patience = 3;       // seconds that a hero may stand about
  float _pause = 10;         // seconds that one is spared afterwards
  float _blastRadius = 1.4f, _knockback = 12;

  List<MeteorPairData> managedProjectile;
  List<Stay> _stays;
};

}  // namespace gearlock
