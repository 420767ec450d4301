#pragma once
#include "game/core/Core.h"

namespace engine {
class Sprite;
class SpriteRenderer;
}  // namespace engine

namespace gearlock {

/// A player's ring round the item that the character could grab. In a crew it bears the number, each player's in a
/// corner of its own.
class GrabableIndicator : public Component {
  ENGINE_CLASS(GrabableIndicator, Component)

 public:
  /// What to put on the item.
  Ref<SceneObject> WorldParent() const { return worldParent; }
  /// Gives it the player's colour and, in a crew, the number.
  void ShowPlayer(int number, Color color);
  void ShowRing(bool isShown);
  /// Draws it once more, faintly, in front of whoever hides it.
  void ShowThrough(const Ref<SpriteRenderer>& picture);
  /// A bar that fills while the button is held, for what doesn't come at once.
  void ShowHold(bool isNeeded, float share);

 private:
  void OnWake() override;
  void OnStart() override;

  Ref<SceneObject> worldParent;
  List<Ref<SpriteRenderer>> _rings;  // round the item, and in front of whoever hides it
  Ref<SpriteRenderer> _badge, _through;
  Ref<SceneObject> _hold, _held;
  List<Ref<Sprite>> _numbers;
};

}  // namespace gearlock
