#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// On the frame of a cursor that several players share: it appears in the colour of the one who moves it.
class MoverColor : public Component {
  ENGINE_CLASS(MoverColor, Component)

 public:
  void Show();

 private:
  void OnEnabled() override { Show(); }

  std::optional<Color> _ownColor;  // for one who plays alone
};

}  // namespace gearlock
