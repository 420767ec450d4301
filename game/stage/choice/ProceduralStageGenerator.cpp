#include "game/stage/choice/ProceduralStageGenerator.h"

#include "engine/object/Describe.h"
#include "game/core/util/RandomItem.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageManager.h"
#include "game/stage/rooms/GameStagePortal.h"

namespace gearlock {

DESCRIBE(ProceduralStageGenerator) {
  FIELDS(stageNamesPool, bossStagesPool);
  OPERATIONS(Generate, ModifyStageIndex, ModifyCurrentStagePortals);
  description.Names("stage with template and data", "stageNamesPool", stageNamesPool);
  description.Names("stage with template and data", "bossStagesPool", bossStagesPool);
}

void ProceduralStageGenerator::Generate() {
  randomizedStagePool.Clear();
  List<std::string> pool = stageNamesPool;
  while (!pool.IsEmpty() && randomizedStagePool.Count() < GlobalConstant::instance()->stageCountBeforeBoss)
    pool.Remove(randomizedStagePool.Add(RandomItem(pool)));
  if (!bossStagesPool.IsEmpty()) randomizedStagePool.Add(RandomItem(bossStagesPool));
  stageIdx = 0;
}

void ProceduralStageGenerator::ModifyStageIndex(int increment) {
  stageIdx = Clamp(stageIdx + increment, 0, randomizedStagePool.Count());
}

void ProceduralStageGenerator::ModifyCurrentStagePortals() {
  const Ref<GameStage> stage = GameStageManager::currentActiveStage();
  if (!stage || randomizedStagePool.IsEmpty()) return;
  for (const Ref<GameStagePortal>& portal : stage->Portals()) {
    const bool leadsBack = portal->id == 0;
    portal->targetStageName = NameAt(leadsBack ? stageIdx - 1 : stageIdx + 1);
    portal->targetPortalId = leadsBack ? 1 : 0;
  }
}

std::string ProceduralStageGenerator::NameAt(int index) const {
  return index >= 0 && index < randomizedStagePool.Count() ? randomizedStagePool[index] : "";
}

}  // namespace gearlock
