#include "game/stage/GameStage.h"

#include "engine/object/Describe.h"
#include "engine/render/Light.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/stage/GameStageData.h"
#include "game/stage/GameStageManager.h"
#include "game/story/cutscene/GameCharacterManager.h"

namespace gearlock {

DESCRIBE(GameStage) {
  FIELDS(data, stageEdgeColliders);
  OPERATIONS(ActivateStage);
}

void GameStage::OnEnabled() {
  if (GameStageManager::instance) ActivateStage();
}

void GameStage::ActivateStage() {
  GameStageManager::SetCurrentActiveStage(this);
  if (data) Light::SetAmbient(data->ambientLight);
  RaiseIfSet(GlobalConstant::instance()->stageDataActivated, data);
  RaiseIfSet(GlobalConstant::instance()->stageActivated, this);
}

bool GameStage::TryGetNPC(const std::string& name, Ref<SceneObject>& npc) const {
  npc = _npcs.Get(name);
  return static_cast<bool>(npc);
}

Ref<SceneObject> GameStage::AddNPC(const Ref<SceneObject>& npcTemplate, int id) {
  const Ref<SceneObject> npc = Copy(npcTemplate, {.parent = &GetObject(), .position = Vector3()});
  npc->SetName(GameCharacterManager::FormatObjectName(npcTemplate->Name(), id));
  return _npcs.Set(npc->Name(), npc);
}

void GameStage::AddExistingNPC(const Ref<SceneObject>& npc, int id) {
  const std::string name = GameCharacterManager::FormatObjectName(npc->Name(), id);
  if (!_npcs.Get(name)) _npcs.Set(name, npc);
}

void GameStage::OnDisabled() {
  RaiseIfSet(GlobalConstant::instance()->stageDeactivated, this);
  RaiseIfSet(GlobalConstant::instance()->stageDataDeactivated, data);
  if (GameStageManager::currentActiveStage() == this) GameStageManager::SetCurrentActiveStage(nullptr);
}

}  // namespace gearlock
