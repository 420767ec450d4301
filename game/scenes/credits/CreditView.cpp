#include "game/scenes/credits/CreditView.h"

#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/util/Completion.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/presentation/widgets/MenuInput.h"
#include "game/scenes/credits/CreditPage.h"

namespace gearlock {

static std::string Translated(const std::string& text) { return GameTextManager::GetTextOr(text, text); }

DESCRIBE(CreditView) {
  FIELDS(_fadeDuration, _durationPerSection, _distanceBetweenPage, _creditData, _creditPageTemplate, _creditTransform,
         _scheneryAnimator, _sectionTitleAnimator, _sectionTitleLekt, _fadeImage, _gameLogo, _allyTankContainer,
         _endingImageCanvasGroup, _endingButtonPrompt);
  REQUIRED(_creditData, _creditPageTemplate, _creditTransform, _scheneryAnimator, _sectionTitleAnimator,
           _sectionTitleLekt, _fadeImage, _gameLogo, _allyTankContainer, _endingImageCanvasGroup, _endingButtonPrompt);
  OPERATIONS(Confirm);
}

void CreditView::OnEnabled() {
  if (_currentAllyTank) Destroy(_currentAllyTank);
  const Ref<TankVariable> tank = TankData::GetAllyTank()->TankVariable();
  if (!tank || !tank->LoadPrefab()) return;
  _currentAllyTank = Copy(tank->LoadPrefab(), {.parent = _allyTankContainer});
  if (const auto animator = _currentAllyTank->FindBelow<Animator>()) animator->SetBool("Walk", true);
}

Routine CreditView::ShowAllCorout(Callback<void()> onFinish) {
  _fadeImage->SetColor(Color::White());
  co_await Tween::Alpha(_fadeImage, 0, _fadeDuration);
  _fadeImage->SetActive(false);
  co_await ShowLogo();

  const List<CreditPageData> pages = _creditData->_creditPages;
  for (int i = 0; i < pages.Count(); ++i)
    co_await ShowPagesCorout(pages[i], i + 1 < pages.Count() && pages[i + 1]._sectionGroup == pages[i]._sectionGroup);

  _fadeImage->SetColor(Color::Black().WithAlpha(0));
  _fadeImage->SetActive(true);
  co_await Tween::Alpha(_fadeImage, 1, _fadeDuration);
  co_await ShowFinalImageCorout(onFinish);
}

Routine CreditView::ShowLogo() {
  constexpr float kWay = 200, kSlide = 0.5f, kStay = 5;
  const Ref<Rectangle> logo = _gameLogo->Find<Rectangle>();
  logo->SetAnchoredPosition({kWay, 0});
  Tween::Color(_gameLogo, Color::White(), kSlide);
  Tween::AnchoredPositionX(logo, 0, kSlide).SetEase(Ease::OutSine);
  co_await Seconds(kSlide + kStay);
  Tween::Alpha(_gameLogo, 0, kSlide);
  Tween::AnchoredPositionX(logo, -kWay, kSlide).SetEase(Ease::OutSine);
  co_await Seconds(kSlide);
  _gameLogo->SetActive(false);
  co_await NextFrame();
}

Routine CreditView::ShowPagesCorout(CreditPageData data, bool isSectionGoingOn) {
  const List<Ref<CreditPage>> pages = MakePages(data);
  if (!data.animationTrigger.empty()) _scheneryAnimator->SetTrigger(data.animationTrigger);
  const bool hasTitle = data._sectionGroup.size() > 1;
  if (const std::string title = Translated(data._sectionGroup); hasTitle && _sectionTitleLekt->GetText() != title) {
    _sectionTitleLekt->SetText(title);
    _sectionTitleAnimator->SetTrigger("Show");
  }
  for (const Ref<CreditPage>& page : pages) {
    Completion shown;
    page->Show(shown.Report());
    co_await shown;
  }
  co_await Seconds(_durationPerSection);

  if (hasTitle && !isSectionGoingOn) {
    _sectionTitleLekt->SetText("");
    _sectionTitleAnimator->SetTrigger("Hide");
  }
  Completion hidden;
  for (const Ref<CreditPage>& page : pages) page->Hide(hidden.Report());
  if (!pages.IsEmpty()) co_await hidden;
  for (const Ref<CreditPage>& page : pages) Destroy(&page->GetObject());
  co_await NextFrame();
}

/// One below the other, about the middle.
List<Ref<CreditPage>> CreditView::MakePages(const CreditPageData& data) {
  List<Ref<CreditPage>> pages;
  float height = -_distanceBetweenPage;
  for (const CreditContent& content : data._contents) {
    List<std::string> lines;
    for (const std::string& line : content.contents) lines.Add(Translated(line));
    pages.Add(Copy(_creditPageTemplate, {.parent = _creditTransform}));
    pages.Last()->Init(Translated(content.title), lines, content.contentImages);
    height += pages.Last()->GetHeight() + _distanceBetweenPage;
  }
  float top = height / 2;
  for (const Ref<CreditPage>& page : pages) {
    page->Find<Rectangle>()->SetAnchoredPosition({0, top});
    top -= page->GetHeight() + _distanceBetweenPage;
  }
  return pages;
}

Routine CreditView::ShowFinalImageCorout(Callback<void()> onFinish) {
  constexpr float kFadePerSecond = 0.7f, kSecondsBeforePrompt = 7.4f;
  Audio::Current().PauseMusic(1);
  _endingImageCanvasGroup->SetActive(true);
  if (const auto animator = _endingImageCanvasGroup->FindBelow<Animator>(true)) animator->SetTrigger("animate");
  for (float alpha = 0; alpha < 1; alpha += kFadePerSecond * Time::Delta()) {
    _endingImageCanvasGroup->SetAlpha(alpha);
    co_await NextFrame();
  }
  _endingImageCanvasGroup->SetAlpha(1);
  co_await Seconds(kSecondsBeforePrompt);
  _endingButtonPrompt->SetActive(true);
  while (!_isConfirmed && !MenuInput::TakePress(InputButtons::UISubmit)) co_await NextFrame();
  onFinish();
}

}  // namespace gearlock
