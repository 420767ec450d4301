#include "game/stage/StageArranger.h"

#include "engine/render/Light.h"
#include "game/stage/GameStage.h"
#include "game/stage/rooms/GameStagePortal.h"

namespace gearlock {

DESCRIBE(StageArranger) {
  FIELDS(stages, currentActiveStageId, distangeBetweenStages);
  OPERATIONS(RefreshDictionary, ArrangeStages, ReturnToNormal);
}

void StageArranger::RefreshDictionary() {
  stageDicts.Clear();
  for (const Ref<GameStage>& stage : stages) stageDicts.Set(stage->Name(), stage);
}

void StageArranger::ArrangeStages() {
  if (stages.IsEmpty()) return;
  RefreshDictionary();
  currentActiveStageId = std::max(0, currentActiveStageId) % stages.Count();
  const Ref<GameStage> first = stages[currentActiveStageId];
  first->SetActive(true);
  first->SetPosition({});
  SetDirectionalLightActive(*first, true);

  List<Ref<GameStage>> placed{first};
  for (int i = 0; i < placed.Count(); ++i) {
    for (const Ref<GameStagePortal>& departure : placed[i]->GetObject().FindAllBelow<GameStagePortal>(true)) {
      const Ref<GameStage> target = stageDicts.Get(departure->targetStageName);
      if (target && !placed.Contains(target) && PlaceBehind(*departure, *target)) placed.Add(target);
    }
  }
}

bool StageArranger::PlaceBehind(const GameStagePortal& departure, GameStage& target) const {
  const Ref<GameStagePortal> arrival = getConnectedPortal(target, departure.targetPortalId);
  if (!arrival) {
    LogWarning(FormatPattern("{0} has no doorway {1}", target.Name(), departure.targetPortalId));
    return false;
  }
  const Vector3 withinRoom = arrival->Position() - target.Position();
  target.SetPosition(departure.Position() - withinRoom - departure.GetObject().Right() * distangeBetweenStages);
  target.SetActive(true);
  SetDirectionalLightActive(target, false);
  return true;
}

void StageArranger::ReturnToNormal() {
  for (int i = 0; i < stages.Count(); ++i) {
    SetDirectionalLightActive(*stages[i], true);
    stages[i]->SetActive(i == currentActiveStageId);
    stages[i]->SetPosition({});
  }
}

void StageArranger::SetDirectionalLightActive(const GameStage& stage, bool isActive) {
  for (const Ref<Light>& light : stage.GetObject().FindAllBelow<Light>(true))
    if (light->kind == LightKind::Directional) light->SetActive(isActive);
}

Ref<GameStagePortal> StageArranger::getConnectedPortal(const GameStage& stage, int id) {
  const List<Ref<GameStagePortal>> portals = stage.GetObject().FindAllBelow<GameStagePortal>(true);
  for (const Ref<GameStagePortal>& portal : portals)
    if (portal->id == id) return portal;
  return id >= 0 && id < portals.Count() ? portals[id] : nullptr;
}

}  // namespace gearlock
