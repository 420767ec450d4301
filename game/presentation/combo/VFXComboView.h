#pragma once
#include "game/core/Core.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace gearlock {

/// The combo counter on the screen.
/// Unfinished: it has the parts that its mirror copies, but doesn't fill them yet.
class VFXComboView : public Component {
  ENGINE_CLASS(VFXComboView, Component)

 public:
  Ref<Label> comboText;
  Ref<Image> delayBar;
  List<Ref<SceneObject>> enabledObjectOnComboLevel;
  Ref<SceneObject> bonusEffectText;  // shown while the combo speeds the belts up
};

}  // namespace gearlock
