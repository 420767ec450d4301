#include "game/story/cutscene/SkipConfirmationBox.h"

#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "game/presentation/widgets/UIStaticFunction.h"

namespace gearlock {

DESCRIBE(SkipConfirmationBox) {
  FIELDS(yesBtn, noBtn, skipFader);
  REQUIRED(yesBtn, noBtn, skipFader);
}

constexpr float BOX_TWEEN_FADE_DURATION = 0.2f, SKIP_FADER_ALPHA = 0.9f;
constexpr Vector3 kFolded{1.15f, 0, 1};

void SkipConfirmationBox::OnWake() {
  yesBtn->onClick += {this, [this] { Answer(true); }};
  noBtn->onClick += {this, [this] { Answer(false); }};
}

Routine SkipConfirmationBox::SkipConfirmation(Shared<SkipReturnValue> answer) {
  const Ref<EventSystem> events = EventSystem::Current();
  const Ref<SceneObject> selectedBefore = events ? events->Selected() : nullptr;
  SetActive(true);
  _answer = answer;
  answer->isPending = true;
  GetObject().SetLocalScale(kFolded);
  Animate({1, 1, 1}, SKIP_FADER_ALPHA);
  co_await RealSeconds(BOX_TWEEN_FADE_DURATION);
  UIStaticFunction::SelectQuietly(noBtn);
  while (answer->isPending) co_await NextFrame();

  EventSystem::Focus(selectedBefore);
  Animate(kFolded, 0);
  co_await RealSeconds(BOX_TWEEN_FADE_DURATION);
}

void SkipConfirmationBox::Answer(bool isYes) {
  if (!_answer) return;
  _answer->isSkipped = isYes;
  _answer->isPending = false;
  SetActive(false);
}

void SkipConfirmationBox::Hide() {
  Tween::KillAllOf(skipFader);
  skipFader->SetAlpha(0);
  SetActive(false);
}

void SkipConfirmationBox::Animate(const Vector3& scale, float faderAlpha) {
  Tween::Scale(this, scale, BOX_TWEEN_FADE_DURATION).SetEase(Ease::OutExpo).SetUnscaled();
  Tween::Alpha(skipFader, faderAlpha, BOX_TWEEN_FADE_DURATION).SetUnscaled();
}

}  // namespace gearlock
