#pragma once
#include "game/core/Core.h"

namespace gearlock {

class TankAIState;

/// The enemy tanks' states by name.
class StateDatabase : public DataAsset {
  ENGINE_CLASS(StateDatabase, DataAsset)

 public:
  List<Ref<TankAIState>> Datas;

  Ref<TankAIState> Get(const std::string& name) const;
};

}  // namespace gearlock
