#pragma once
#include "game/core/Core.h"

namespace engine {
class Collider;
class SpriteRenderer;
}  // namespace engine

namespace gearlock {

class CharacterView;

/// Below a hero: lights the boarder, or the cannon's lever, that a blow would hit now.
class BlowMark : public Component {
  ENGINE_CLASS(BlowMark, Component)

 public:
  /// None while the hands are full. The button's sign beside the hero goes by it.
  Ref<SceneObject> Target() const { return _target; }

 private:
  void OnLateUpdate() override;
  void OnDisabled() override { _target = {}, _body = {}, _picture = {}; }
  void Look();

  Ref<CharacterView> _hero;
  Ref<SceneObject> _ring;
  Ref<SceneObject> _target;
  Ref<Collider> _body;
  Ref<SpriteRenderer> _picture;
};

}  // namespace gearlock
