#pragma once
#include "game/core/ui/BaseView.h"
#include "game/scenes/credits/CreditData.h"

namespace engine {
class Animator;
class CanvasGroup;
class Image;
class Label;
}  // namespace engine

namespace gearlock {

class CreditPage;

/// The crew's tank drives home while the logo and the pages pass; the ending's picture waits for a press.
class CreditView : public BaseView {
  ENGINE_CLASS(CreditView, BaseView)

 public:
  void Show(Callback<void()> onFinish) { StartRoutine(ShowAllCorout(std::move(onFinish))); }

 private:
  void OnEnabled() override;
  Routine ShowAllCorout(Callback<void()> onFinish);
  Routine ShowLogo();
  Routine ShowPagesCorout(CreditPageData data, bool isSectionGoingOn);
  List<Ref<CreditPage>> MakePages(const CreditPageData& data);
  Routine ShowFinalImageCorout(Callback<void()> onFinish);
  /// For a click or a tap.
  void Confirm() { _isConfirmed = _endingButtonPrompt->IsActiveSelf(); }

  float _fadeDuration = 1, _durationPerSection = 10;  // seconds
  float _distanceBetweenPage = 30;
  Ref<CreditData> _creditData;
  Ref<CreditPage> _creditPageTemplate;
  Ref<SceneObject> _creditTransform;  // holds the pages
  Ref<Animator> _scheneryAnimator, _sectionTitleAnimator;
  Ref<Label> _sectionTitleLekt;
  Ref<Image> _fadeImage, _gameLogo;
  Ref<SceneObject> _allyTankContainer;
  Ref<CanvasGroup> _endingImageCanvasGroup;
  Ref<SceneObject> _endingButtonPrompt;

  Ref<SceneObject> _currentAllyTank;
  bool _isConfirmed = false;
};

}  // namespace gearlock
