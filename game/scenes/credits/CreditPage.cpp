#include "game/scenes/credits/CreditPage.h"

#include "engine/animation/Animator.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace gearlock {

constexpr float INITIAL_X_OFFSET = 500, SPACE_BETWEEN_CONTENT = 5, SPACE_BETWEEN_TITLE = 30;
constexpr float DELAY_PER_LINE = 0.1f, LINE_FADE_DUR = 0.1f, kSlideSeconds = 0.25f;

DESCRIBE(CreditData) { FIELDS(_creditPages); }

DESCRIBE(CreditPage) {
  FIELDS(titleAnimator, contentTransform, contentTemplate, contentImageTemplate);
  REQUIRED(titleAnimator, contentTransform, contentTemplate, contentImageTemplate);
  REQUIRES(Rectangle);
}

void CreditPage::Init(const std::string& title, const List<std::string>& texts, const List<Ref<Sprite>>& images) {
  titleAnimator->FindBelow<Label>(true)->SetText(title);
  const auto newLine = [&](const Ref<SceneObject>& original) {
    const Ref<SceneObject> line = Copy(original, {.parent = contentTransform});
    line->SetActive(true);
    line->Find<Graphic>()->SetAlpha(0);
    return line;
  };
  for (const std::string& text : texts) newLine(contentTemplate)->Find<Label>()->SetText(text);
  for (const Ref<Sprite>& image : images) newLine(contentImageTemplate)->Find<Image>()->SetSprite(image);
  for (const Ref<SceneObject>& original : {contentTemplate, contentImageTemplate}) {
    original->SetAsLastSibling();
    original->SetActive(false);
  }
  AutoLayout();
}

void CreditPage::AutoLayout() {
  float offset = 0;
  for (const Ref<SceneObject>& child : contentTransform->Children()) {
    if (!child->IsActiveSelf()) continue;
    Rectangle& line = *child->Find<Rectangle>();
    line.SetAnchoredPosition({line.AnchoredPosition().x, -offset});
    offset += line.Height() + SPACE_BETWEEN_CONTENT;
  }
  Find<Rectangle>()->SetHeight(titleAnimator->Find<Rectangle>()->Height() + SPACE_BETWEEN_TITLE + offset);
}

float CreditPage::GetHeight() const { return Find<Rectangle>()->Height(); }

void CreditPage::Show(Callback<void()> onComplete) {
  titleAnimator->SetTrigger("Show");
  Tween slide;
  for (int i = 0; i < contentTransform->ChildCount(); ++i) {
    const Ref<SceneObject> line = contentTransform->Child(i);
    const float delay = static_cast<float>(i) * DELAY_PER_LINE;
    slide = Tween::AnchoredPositionX(line->Find<Rectangle>(), 0, kSlideSeconds)
                .SetFrom(INITIAL_X_OFFSET)
                .SetEase(Ease::OutSine)
                .SetDelay(delay);
    Tween::Alpha(line->Find<Graphic>(), 1, LINE_FADE_DUR).SetFrom(0).SetDelay(delay);
  }
  slide.OnEnd(std::move(onComplete));
}

void CreditPage::Hide(Callback<void()> onComplete) {
  titleAnimator->SetTrigger("Hide");
  Tween slide;
  for (int i = 0; i < contentTransform->ChildCount(); ++i) {
    const Ref<SceneObject> line = contentTransform->Child(i);
    slide = Tween::AnchoredPositionX(line->Find<Rectangle>(), -INITIAL_X_OFFSET, kSlideSeconds)
                .SetEase(Ease::OutSine)
                .SetDelay(DELAY_PER_LINE);
    const float fadeDelay = line->Find<Image>() ? static_cast<float>(i) * DELAY_PER_LINE : DELAY_PER_LINE;
    Tween::Alpha(line->Find<Graphic>(), 0, LINE_FADE_DUR).SetDelay(fadeDelay);
  }
  slide.OnEnd(std::move(onComplete));
}

}  // namespace gearlock
