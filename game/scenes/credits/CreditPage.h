#pragma once
#include "game/scenes/credits/CreditData.h"

namespace engine {
class Animator;
}

namespace gearlock {

/// A title with lines of text and pictures that slide in one after the other.
class CreditPage : public Component {
  ENGINE_CLASS(CreditPage, Component)

 public:
  void Init(const std::string& title, const List<std::string>& texts, const List<Ref<Sprite>>& images);
  void Show(Callback<void()> onComplete);
  void Hide(Callback<void()> onComplete);
  void AutoLayout();
  float GetHeight() const;

 private:
  Ref<Animator> titleAnimator;  // the title's label is below it
  Ref<SceneObject> contentTransform, contentTemplate, contentImageTemplate;
};

}  // namespace gearlock
