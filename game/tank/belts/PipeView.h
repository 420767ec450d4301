#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/AssetPath.h"
#include "game/tank/belts/NetworkBeltState.h"

namespace engine {
class Animator;
class ParticleSystem;
}  // namespace engine

namespace gearlock {

class GameEvent;
class ObjectMaterialController;
class PipeAssembler;

/// How a belt looks and sounds: on the floor, carried or flying; fresh, warned or broken.
class PipeView : public NetworkBehaviour {
  ENGINE_CLASS(PipeView, NetworkBehaviour)

 public:
  void Carried();
  void Dropped();
  void Connected();
  void SetHighlight(bool isHighlighted);
  void SetConflicted(bool isConflicted);
  void OnRotate();

  void OnMidAirStarted() { SetMidAir(true); }
  void OnMidAirFinished() { SetMidAir(false); }
  bool IsMidAir() const { return isCurrentlyMidair; }
  void SetCritMidair(bool isCrit);
  void OnReflected();
  void OnLanded();
  void SetShadowOnGround(bool isGrounded);

  void SetBreakVisual(bool isBreak, bool isWarning);
  void OnRepair();

 private:
  void OnSpawned() override;
  void OnStart() override;
  void OnLateUpdate() override;

  void SetMidAir(bool isMidAir);
  void UpdateSign();
  void Sound(const Ref<GameEvent>& event) const;

  ASSET(SceneObject, SignTemplate, "/UI/Battle/Prefab_UI_Battle_Conveyor_Broken_Warning");

  Ref<SceneObject> conveyorBeltVisual, midAirVisual;
  Ref<SceneObject> blobShadow;
  Ref<ParticleSystem> breakParticle, fixedParticle;
  Ref<ObjectMaterialController> objMaterialController;
  Ref<Animator> animator;
  Color _brokenColor = Color::White(), _warningColor = Color::White();
  Replicated<NetworkBeltState> _state;

  Ref<PipeAssembler> pipeAssembler;
  Ref<SceneObject> _brokeWarningSprite;
  bool isCurrentlyBoosted = false, isCurrentlyCarried = false, isCurrentlyMidair = false;
  bool isBroke = false;
  float _silentUntil = std::numeric_limits<float>::infinity();  // a stage that builds itself makes no noise
};

}  // namespace gearlock
