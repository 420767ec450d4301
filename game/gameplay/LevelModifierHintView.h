#pragma once
#include "game/core/Core.h"

namespace engine {
class Animator;
class Label;
}  // namespace engine

namespace gearlock {

class AtlasUIPicker;
class ModifierData;

/// Names the modifier which has changed the stage's layout, unless a lesson does.
class LevelModifierHintView : public Component {
  ENGINE_CLASS(LevelModifierHintView, Component)

 private:
  void OnEnabled() override;
  Routine Show(Ref<ModifierData> modifier);

  Ref<AtlasUIPicker> _iconAtlasPicker;
  Ref<Label> _titleText, _descText;
  Ref<Animator> _animator;
  float _showDelay = 0;  // seconds
};

}  // namespace gearlock
