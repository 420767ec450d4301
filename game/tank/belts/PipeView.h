#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/AssetPath.h"

namespace engine {
class Animator;
class ParticleSystem;
}  // namespace engine

namespace gearlock {

class GameEvent;
class ObjectMaterialController;
class PipeAssembler;

/// What a client's copy of a belt can't work out for itself.
struct NetworkBeltState {
  bool isOnFloor = true;
  Vector3 restingPlace;
  bool isBreak = false, isWarning = false;
  float scrollingSpeed = 0;  // load, combos and battle effects are the host's

  bool operator==(const NetworkBeltState&) const = default;
  ENGINE_STRUCT(NetworkBeltState, isOnFloor, restingPlace, isBreak, isWarning, scrollingSpeed)
};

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

  void OnMidAirStarted();
  void OnMidAirFinished();
  void SetCritMidair(bool isCrit);
  void OnReflected();
  void OnLanded();
  void SetVisualMidAir(bool isMidAir, bool forceExecute);
  void SetShadowOnGround(bool isGrounded);

  /// In a session the host decides, and the others show what it sends.
  void SetBreakVisual(bool isBreak, bool isWarning, bool isFromNetwork);
  void OnRepair();

  void RPCMidAirStarted();
  void RPCMidAirFinished();
  void RPCSetBreakVisual(bool isBreak, bool isWarning);
  void RPCUpdateLightAnimation(Color color);

 private:
  void OnSpawned() override;
  void OnStart() override;
  void OnLateUpdate() override;

  /// This is a client's copy.
  bool IsFollowing() const { return IsSpawned() && !HasStateAuthority(); }
  void ShareState();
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
  Replicated<bool> isMidAirVisualEnabled;
  Replicated<NetworkBeltState> _state;

  Ref<PipeAssembler> pipeAssembler;
  Ref<SceneObject> _brokeWarningSprite;
  bool isCurrentlyBoosted = false, isCurrentlyCarried = false, isCurrentlyMidair = false;
  bool isBroke = false;
  float _silentUntil = std::numeric_limits<float>::infinity();  // a stage that builds itself makes no noise
};

}  // namespace gearlock
