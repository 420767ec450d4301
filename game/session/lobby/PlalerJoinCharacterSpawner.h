#pragma once
#include "engine/tween/Tween.h"
#include "game/core/Core.h"

namespace gearlock {

/// A seat's place on the lobby's stage, where its hero stands once the player is ready.
class PlalerJoinCharacterSpawner : public Component {
  ENGINE_CLASS(PlalerJoinCharacterSpawner, Component)

 public:
  void SetCharacter(const std::string& characterName);
  void Unsetcharacter();

 private:
  float _inOutAnimationTime = 0.3f;
  Vector3 _offScreenPosition{7, 0, 0};

  Tween _activeTween;
  Ref<SceneObject> _currentCharacterGO;
  std::string _currentChar;
};

}  // namespace gearlock
