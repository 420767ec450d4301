#pragma once
#include "engine/ui/Selectable.h"
#include "game/core/Core.h"

namespace gearlock {

/// Chains those of a screen's controls that can be used, for keyboard and gamepad. The ends don't wrap.
class UINavigatorSetter : public Component {
  ENGINE_CLASS(UINavigatorSetter, Component)

 public:
  void SetNavigation();
  void SelectFirstButton();
  static void CleanNavigation(ControlNavigation& navigation);

  List<Ref<Selectable>> Selectables;
  NavigationMode Mode = NavigationMode::Vertical;  // or Horizontal; others link nothing

 private:
  List<Ref<Selectable>> Usable() const;
};

}  // namespace gearlock
