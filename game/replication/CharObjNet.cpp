/*
 * Hangs objects that belong to a player into the scene and points the player's widgets at that
 * player. Placing and binding are separate operations, registered by name below, and neither calls
 * the other. They read the replicated ObjName and currentPlayerId at the moment of the call, so
 * these values must have arrived before the event fires.
 */
#include "game/replication/CharObjNet.h"

#include "engine/net/Describe.h"
#include "engine/ui/Canvas.h"
#include "game/battle/hud/UICharHealthController.h"
#include "game/battle/hud/UIPlayerOnboardingController.h"
#include "game/gameplay/GameplayPlayerCharacterManager.h"

namespace gearlock {

DESCRIBE(CharObjNet) {
  REPLICATED(ObjName);
  OPERATIONS(SetParentAndName);
}
DESCRIBE(CharObjNetController) {}
DESCRIBE(CharObjNetWidget) {
  REPLICATED(currentPlayerId);
  OPERATIONS(SetParentAndName);
}
DESCRIBE(CharObjNetHealthController) { OPERATIONS(InitPlayerCharacter); }
DESCRIBE(CharObjNetOnBoardingController) { OPERATIONS(InitPlayerCharacter); }

void CharObjNet::SetParentAndName() {
  GetObject().SetParent(&GameplayPlayerCharacterManager::InScene()->GetObject());
  GetObject().SetName(ObjName->Text());
}

void CharObjNetController::SetParentAndName() {
  // The base moves the object first; read before that, the parent would still be the old one.
  CharObjNet::SetParentAndName();
  parent = GetObject().Parent();
}

void CharObjNetWidget::SetParentAndName() {
  const Ref<GameplayPlayerCharacterManager> manager = GameplayPlayerCharacterManager::InScene();
  parent = &manager->GetObject();
  parentobj = &manager->playerCanvas->GetObject();
  GetObject().SetParent(parentobj, false);
}

void CharObjNetHealthController::InitPlayerCharacter() {
  // Binds the id of this moment: a later change of currentPlayerId needs another call.
  Find<UICharHealthController>()->SetModel(UICharHealthModel::OfPlayer(currentPlayerId));
}

void CharObjNetOnBoardingController::InitPlayerCharacter() {
  Find<UIPlayerOnboardingController>()->Init(currentPlayerId);
}

}  // namespace gearlock
