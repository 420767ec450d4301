#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"
#include "game/gameplay/damage/Damage.h"

namespace engine {
class ParticleSystem;
}

namespace gearlock {

class HelpingHandComponent;

/// Drives a spike out of the floor shortly after somebody has stepped on it; in a session, when the host has seen it.
class IcicleTrap : public NetworkBehaviour, public IDamageSource {
  ENGINE_CLASS(IcicleTrap, NetworkBehaviour)

 public:
  Ref<SceneObject> GetGameObject() override { return &GetObject(); }
  DamageSourceType GetSourceType() override { return DamageSourceType::Environmental; }

 private:
  void OnStart() override { _trapSpike->SetActive(false); }
  void OnTriggerEntered(Collider& other) override;
  void OnTriggerInside(Collider& other) override;
  void RPCSetOff();
  Routine Cycle();

  Ref<SceneObject> _trapBase, _trapSpike;
  float _spikeHeight = 0;                                // how deep the hidden spike sits
  float _anticipation = 0, _sustain = 0, _cooldown = 0;  // seconds
  int _damagePerHit = 0;
  WiredEvent<> _onStrike;

  bool _isFlameOn = false, _isFlameTriggered = false;
  Routine _cycle;
  List<Ref<IDamageable>> damagedDamageables;  // in this cycle
};

/// A vent that blows at a steady beat, in a session the host's, and tosses what is over it then.
class HelpingHandTrap : public NetworkBehaviour {
  ENGINE_CLASS(HelpingHandTrap, NetworkBehaviour)

  void OnStart() override;
  void OnUpdate() override;
  void RPCSwitch(bool isBlowing);

  float _delay = 0, _duratation = 0;  // seconds off and on
  Ref<ParticleSystem> _ps;
  Ref<HelpingHandComponent> _hHComp;

  float t = 0;
  bool isOn = false;
};

/// A beam that sweeps along a line and stings whom it meets.
class LazerTrapTest : public NetworkBehaviour {
  ENGINE_CLASS(LazerTrapTest, NetworkBehaviour)

  void OnStart() override { initialPosition = Position(); }
  void OnUpdate() override;
  void RPCSetOut();  // again, with the host's
  void OnTriggerEntered(Collider& other) override;

  Vector3 movement;
  float moveTime = 1;   // seconds for one way
  bool isYoyo = false;  // else it jumps back

  Vector3 initialPosition;
  float currentTime = 0;  // in ways
};

/// A trigger in which heroes slip.
class SlipperyGround : public Component {
  ENGINE_CLASS(SlipperyGround, Component)

  void OnTriggerInside(Collider& other) override;
  void OnTriggerLeft(Collider& other) override;
};

}  // namespace gearlock
