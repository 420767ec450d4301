#pragma once
#include "game/core/Core.h"

namespace engine {
class Button;
class Image;
class Sprite;
}  // namespace engine

namespace gearlock {

/// A button with the icon of a skill.
class UISkillMapBtn : public Component {
  ENGINE_CLASS(UISkillMapBtn, Component)

 public:
  void ChangeIcon(Ref<Sprite> sprite);
  void ChangeIconColor(Color color);
  void OnClick(Callback<void()> action);
  /// Also when keys select it. Needs a ControlEvents beside it.
  void OnHover(Callback<void()> action);

 private:
  Ref<Image> icon;
  Ref<Button> btn;
};

}  // namespace gearlock
