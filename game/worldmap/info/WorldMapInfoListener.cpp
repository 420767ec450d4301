/*
 * Opens a panel while an active cursor is near this object and destroys it once none is. The base
 * class checks this each frame; a subclass looks up its own data and hands it to the panel's view
 * in Fill.
 */
#include "game/worldmap/info/WorldMapInfoListener.h"

#include "engine/object/Describe.h"
#include "game/core/observable/RuntimeSet.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/worldmap/info/WorldInfoPanel.h"
#include "game/worldmap/model/WorldMapExtension.h"

namespace gearlock {

DESCRIBE(WorldMapInfoListener) {
  FIELDS(_panelTemplate, _radius);
  REQUIRED(_panelTemplate);
}
DESCRIBE(WorldMapTankInfoListener) { FIELDS(_isAlly); }
DESCRIBE(WorldMapNPCInfoListener) {}

void WorldMapInfoListener::OnUpdate() {
  // Heights are dropped, so a cursor that floats above the ground still counts. Exactly _radius
  // away is already outside.
  const bool isTouched = WorldMapExtension::GetActiveWorldCursorSet()->Items().Any(
      [this](const Ref<SceneObject>& cursor) { return Distance(cursor->Position().XZ(), Position().XZ()) < _radius; });
  if (!isTouched) return OnDisabled();
  if (_panel) return;
  _panel = Copy(_panelTemplate);
  Fill(*_panel);
}

// OnUpdate leaves through here too when no cursor is near, so a listener that is switched off
// leaves no panel behind.
void WorldMapInfoListener::OnDisabled() {
  if (_panel) Destroy(_panel);
}

void WorldMapTankInfoListener::Fill(SceneObject& panel) {
  const Ref<TankVariable> tank = _isAlly ? TankData::GetAllyTank()->TankVariable() : TankVariable::Get(_tankName);
  panel.Find<WorldTankInfoView>()->Open(*tank, &GetObject(), _isAlly);
}

void WorldMapNPCInfoListener::Fill(SceneObject& panel) {
  panel.Find<WorldNPCInfoView>()->Open(*NPCData::Get(_npcId), &GetObject());
}

}  // namespace gearlock
