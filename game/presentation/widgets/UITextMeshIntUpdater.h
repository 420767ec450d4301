#pragma once
#include "game/core/Core.h"

namespace engine {
class Label;
}  // namespace engine

namespace gearlock {

class IntVariable;

/// Keeps a variable's number on a label.
class UITextMeshIntUpdater : public Component {
  ENGINE_CLASS(UITextMeshIntUpdater, Component)

 public:
  void UpdateTextMesh();

 private:
  void OnEnabled() override;

  Ref<Label> textmesh;
  Ref<IntVariable> watchedVar;
  std::string prefix, afix;  // before and after the number
};

}  // namespace gearlock
