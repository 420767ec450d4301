#pragma once
#include "game/core/Core.h"

namespace gearlock {

struct ReactiveDecoration {
  std::string requirement;  // a tag of the world's state; empty always holds
  std::string instantiatedPrefab;
  ENGINE_STRUCT(ReactiveDecoration, requirement, instantiatedPrefab)
};

/// Shows the first of its variants that fits the state of the world.
class HexDecoration : public Component {
  ENGINE_CLASS(HexDecoration, Component)

 public:
  bool IsShowReactive() const { return IsReactive; }

 private:
  void OnStart() override;

  bool IsReactive = true;
  List<ReactiveDecoration> reactiveDecorations;
};

/// Marks the object of a mission's item.
class MissionItemView : public Component {
  ENGINE_CLASS(MissionItemView, Component)
};

}  // namespace gearlock
