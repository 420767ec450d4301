#include "game/modifier/icons/UIModIconOnBattleView.h"

#include "game/replication/ProjectileMgrRPC.h"

namespace gearlock {

DESCRIBE(UIModIconOnBattleView) { OPERATIONS(SendModData); }

void UIModIconOnBattleView::SendModData() {
  if (const auto relay = ProjectileMgrRPC::OnHost()) relay->SpawnModNetwork(&GetObject());
}

}  // namespace gearlock
