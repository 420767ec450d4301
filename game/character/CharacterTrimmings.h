#pragma once
#include "engine/render/Light.h"
#include "game/core/Core.h"

namespace gearlock {

class GameEvent;

/// Tints the sprites below its object.
class CharacterColorer : public Component {
  ENGINE_CLASS(CharacterColorer, Component)

 private:
  void OnStart() override;

  Color color = Color::White();
};

/// The disc of shadow under a hero: small in the air, grey while down.
class CharacterGroundView : public Component {
  ENGINE_CLASS(CharacterGroundView, Component)

 public:
  void SetAirborne(bool isAirborne) { _isAirborne = isAirborne; }
  void SetDead(bool isDead) { _isDead = isDead; }

 private:
  void OnStart() override;
  void OnUpdate() override;

  Ref<Projector> radiusProjector;

  Color radiusColor;
  float radiusProjectorInitialSize = 1, airBorneRadiusSize = 0.3f;
  bool _isAirborne = false, _isDead = false;
};

/// Raises the channels on which one hero's voice is heard.
class CharacterSoundView : public Component {
  ENGINE_CLASS(CharacterSoundView, Component)

 public:
  void Init(const std::string& characterName);
  void Attack();
  void Damaged();

 private:
  Ref<GameEvent> _charAttackEvent, _charDamagedEvent;
};

}  // namespace gearlock
