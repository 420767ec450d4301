#pragma once
#include "game/core/observable/RuntimeSet.h"
#include "game/tank/belts/PipeAssembler.h"

namespace gearlock {

/// `opposite`: the belt there gives towards the one that asks.
ENGINE_ENUM(ConveyorSeachResultType, connected, disconnected, opposite, notFound);

struct ConveyorSearchInfo {
  ConveyorSeachResultType searchResult = ConveyorSeachResultType::notFound;
  Ref<PipeAssembler> conveyorBelt;
};

/// Belts keep their own membership. A query without a candidate answers none.
class ConveyorBeltSet : public RuntimeSet<Ref<PipeAssembler>> {
  ENGINE_CLASS(ConveyorBeltSet, RuntimeSet)

 public:
  List<Ref<PipeAssembler>> GetArray();

  // Fresh belts are neither broken nor charging.
  Ref<PipeAssembler> GetRandomConveyor();
  Ref<PipeAssembler> GetRandomFreshConveyor();
  Ref<PipeAssembler> GetRandomConnectedConveyor();
  Ref<PipeAssembler> GetRandomFreshConnectedConveyor();
  Ref<PipeAssembler> GetRandomBrokenConveyor();
  List<Ref<PipeAssembler>> GetAllBrokenConveyor(bool isWarningCounted);
  List<Ref<PipeAssembler>> GetAllBrokenConveyorOrWarning() { return GetAllBrokenConveyor(true); }

  Ref<PipeAssembler> FindOnGridPosition(Vector2Int cell);
  /// Infinite for an empty set.
  float GetNearestCharacterDistanceFrom(Vector3 position);
  Ref<PipeAssembler> GetNearestConveyorBelt(Vector3 position);
  /// Never one that lies right there.
  Ref<PipeAssembler> GetFurthestConveyorBelt(Vector3 position);

  /// What an item meets when it leaves that belt.
  ConveyorSearchInfo GetNextConveyorFrom(Ref<PipeAssembler> belt);
  ConveyorSearchInfo GetNextConveyor(Vector3 expectedPosition, Vector3 sourceForwardDir);
};

}  // namespace gearlock
