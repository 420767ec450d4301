#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GameEvent;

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
