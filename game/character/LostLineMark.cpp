#include "game/character/CharacterView.h"
#include "game/replication/CharacterPosSynch.h"

namespace gearlock {

/// Over a hero whose player's device has fallen silent: nobody need wait for them to catch anything.
class LostLineMark : public Component {
  ENGINE_CLASS(LostLineMark, Component)

  void OnUpdate() override { _sign->SetActive(_hero->characterPosSynch && _hero->characterPosSynch->HasLostOwner()); }

  Ref<CharacterView> _hero;
  Ref<SceneObject> _sign;
};

DESCRIBE(LostLineMark) {
  FIELDS(_hero, _sign);
  REQUIRED(_hero, _sign);
}

}  // namespace gearlock
