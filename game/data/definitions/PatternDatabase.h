#pragma once
#include "game/core/Core.h"

namespace gearlock {

class TankAIPattern;

/// The enemy tanks' patterns by name.
class PatternDatabase : public DataAsset {
  ENGINE_CLASS(PatternDatabase, DataAsset)

 public:
  List<Ref<TankAIPattern>> Datas;

  Ref<TankAIPattern> Get(const std::string& name) const;
};

}  // namespace gearlock
