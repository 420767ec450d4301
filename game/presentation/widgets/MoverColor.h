#pragma once
#include "game/core/Core.h"

namespace gearlock {

class InputController;
class PlayerDataVariable;

/// On the frame of a cursor that several players share: it appears in the colour of the one who moves it.
class MoverColor : public Component {
  ENGINE_CLASS(MoverColor, Component)

 public:
  void Show();
  /// In the colour of whoever this is, where several play.
  void ShowPlayer(const InputController& player);

 private:
  void OnEnabled() override { Show(); }
  void Paint(const Ref<PlayerDataVariable>& player);

  std::optional<Color> _ownColor;  // for one who plays alone
};

}  // namespace gearlock
