#include "engine/object/Describe.h"
#include "engine/scene/Game.h"
#include "game/core/Core.h"

namespace gearlock {

/// Lets a button end the game, as closing its window does.
class ApplicationQuitter : public Component {
  ENGINE_CLASS(ApplicationQuitter, Component)

 public:
  void Quit() { Game::Current().Quit(); }
};

DESCRIBE(ApplicationQuitter) { OPERATIONS(Quit); }

}  // namespace gearlock
