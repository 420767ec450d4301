#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GrabableAbsorberSet;
class GrabableComponent;
class GrabableType;
class GridVisualTester;
class ProjectileScrapSet;

/// The mouth of a machine: hands the items of accepted kinds that land on it to its listeners.
/// Its collider lies on the layer "Default".
class GrabableAbsorber : public Component {
  ENGINE_CLASS(GrabableAbsorber, Component)

 public:
  static Ref<GrabableAbsorberSet> activeAbsorberSet();
  static Ref<ProjectileScrapSet> scrapSetOnHeld();
  static Ref<GrabableAbsorber> GetAbsorberOnPosition(const Vector3& position);

  bool isAccepting(const Ref<GrabableType>& type) const;
  void AbsorbGrabable(Ref<GrabableComponent> item) { onAbsorbGrabable(item); }
  void HighlightEnter(const Ref<GridVisualTester>& cursor);
  void HighlightExit(const Ref<GridVisualTester>& cursor);

  List<Ref<GrabableType>> acceptedGrabable;
  WiredEvent<Ref<GrabableComponent>> onAbsorbGrabable;
  WiredEvent<> onHighlighted, onHighlightedExit;

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void RefreshGlow();
  void Forget(const Ref<GridVisualTester>& cursor);

  Ref<SceneObject> absorbEffect;  // glows while anybody holds scrap
  List<Ref<GridVisualTester>> grabberHighlighting;
};

}  // namespace gearlock
