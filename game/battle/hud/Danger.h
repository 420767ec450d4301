#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// On what harms the crew: buttons at heroes leave it to be seen.
class Danger : public Component {
  ENGINE_CLASS(Danger, Component)

 public:
  static const List<Ref<Danger>>& All() { return *_all; }

 private:
  void OnEnabled() override { _all->Add(this); }
  void OnDisabled() override { _all->Remove(this); }

  static inline GameLocal<List<Ref<Danger>>> _all;
};

}  // namespace gearlock
