#include "game/stage/choice/ProceduralStageGenerator.h"

#include "engine/object/Describe.h"
#include "game/core/util/RandomItem.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/SaveGameFlagVariable.h"
#include "game/session/Role.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageManager.h"
#include "game/stage/rooms/GameStagePortal.h"

namespace gearlock {

DESCRIBE(ProceduralStageGenerator) {
  FIELDS(stageNamesPool, bossStagesPool);
  OPERATIONS(Generate, ModifyStageIndex, ModifyCurrentStagePortals);
}

void ProceduralStageGenerator::Generate() {
  randomizedStagePool.Clear();
  List<std::string> pool = stageNamesPool;
  while (!pool.IsEmpty() && randomizedStagePool.Count() < GlobalConstant::instance()->stageCountBeforeBoss)
    pool.Remove(randomizedStagePool.Add(RandomItem(pool)));
  if (!bossStagesPool.IsEmpty()) randomizedStagePool.Add(PickBoss());
  stageIdx = 0;
}

/// They take turns, from one raid to the next.
std::string ProceduralStageGenerator::PickBoss() const {
  SaveGameFlagVariable& flags = *SaveGameExtension::GetGameFlags();
  const auto flagOf = [](const std::string& boss) { return "Met_" + boss; };
  List<std::string> unmet = bossStagesPool;
  unmet.RemoveWhere([&](const std::string& boss) { return flags.GetFlag(flagOf(boss)); });
  const std::string picked = RandomItem(unmet.IsEmpty() ? bossStagesPool : unmet);
  if (Role::IsClient()) return picked;  // whose host picks another
  if (unmet.Count() < 2)
    for (const std::string& boss : bossStagesPool) flags.SetFlag(flagOf(boss), false);
  flags.SetFlag(flagOf(picked), true);
  return picked;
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
