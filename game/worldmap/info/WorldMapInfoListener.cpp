#include "game/worldmap/info/WorldMapInfoListener.h"

#include "engine/object/Describe.h"
#include "game/core/observable/RuntimeSet.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/worldmap/info/WorldInfoPanel.h"
#include "game/worldmap/info/WorldMapInfoCursorView.h"
#include "game/worldmap/model/WorldMapExtension.h"

namespace gearlock {

DESCRIBE(WorldMapInfoListener) {
  FIELDS(_panelTemplate, _radius);
  REQUIRED(_panelTemplate);
}
DESCRIBE(WorldMapTankInfoListener) { FIELDS(_isAlly); }
DESCRIBE(WorldMapNPCInfoListener) {}

void WorldMapInfoListener::OnUpdate() {
  const bool isTouched =
      WorldMapExtension::GetActiveWorldCursorSet()->Items().Any([this](const Ref<SceneObject>& cursor) {
        return cursor->Find<WorldMapInfoCursorView>()->hasMoved &&
               Distance(cursor->Position().XZ(), Position().XZ()) < _radius;
      });
  if (!isTouched) return OnDisabled();
  if (_panel) return;
  _panel = Copy(_panelTemplate);
  Fill(*_panel);
  if (const auto guests = WorldMapTankBehaviorRPC::OnHost()) Tell(*guests);
}

void WorldMapInfoListener::OnDisabled() {
  if (!_panel) return;
  Destroy(_panel);
  if (const auto guests = WorldMapTankBehaviorRPC::OnHost()) guests->RPC_PointAway(Position());
}

Ref<TankVariable> WorldMapTankInfoListener::Tank() const {
  return _isAlly ? TankData::GetAllyTank()->TankVariable() : TankVariable::Get(_tankName);
}

void WorldMapTankInfoListener::Fill(SceneObject& panel) {
  const Ref<WorldTankInfoView> view = panel.Find<WorldTankInfoView>();
  view->ShowLoot(_shots, _relics);
  view->Open(*Tank(), &GetObject());
}

void WorldMapTankInfoListener::Tell(WorldMapTankBehaviorRPC& guests) const {
  guests.RPC_PointAtTank(Position(), Tank()->GetID(), _shots, _relics);
}

void WorldMapNPCInfoListener::Fill(SceneObject& panel) {
  panel.Find<WorldNPCInfoView>()->Open(NPCData::Get(_npcId), &GetObject());
}

void WorldMapNPCInfoListener::Tell(WorldMapTankBehaviorRPC& guests) const {
  guests.RPC_PointAtCharacter(Position(), _npcId);
}

}  // namespace gearlock
