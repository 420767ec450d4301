#include "engine/object/Describe.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceData.h"

namespace gearlock {

/// Shows what the recycler makes of scrap that fits no recipe. Relics can change that.
class MisfitSign : public Component {
  ENGINE_CLASS(MisfitSign, Component)

  void OnEnabled() override { _result->ChangeSprite(VariableGetter::GetTankAIDefaultProjectile()->TankSpriteName); }

  Ref<AtlasPicker> _result;
};

DESCRIBE(MisfitSign) {
  FIELDS(_result);
  REQUIRED(_result);
}

}  // namespace gearlock
