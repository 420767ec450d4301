#pragma once
#include "game/core/Core.h"

namespace engine {
class Button;
class Selectable;
}  // namespace engine

namespace gearlock {

/// Keeps a dialog usable by keyboard and gamepad: one of the controls below it is always selected, also after the
/// selected one has been hidden or locked, and "cancel" presses its back button.
class ScreenFocus : public Component {
  ENGINE_CLASS(ScreenFocus, Component)

 public:
  /// Whether the players' buttons answer a modal one, such as a question.
  static bool IsAsking();

 private:
  void OnEnabled() override;
  void OnStart() override;
  void OnUpdate() override;

  bool CanUse(const Ref<Selectable>& control) const;

  List<Ref<Selectable>> _preferred;  // the first that can be used is selected; without any, of all
  Ref<Button> _back;
  bool _isModal = false;  // all others rest while it shows

  static inline GameLocal<Ref<ScreenFocus>> _modal;

  float _lastUsable = -1;    // when the selected control could last be used
  Ref<SceneObject> _chosen;  // by this component; gives way to a better one until the player has moved
};

}  // namespace gearlock
