/*
 * Draws the open page of a tutorial and hands the players' input back to the model. Init binds the
 * model and listens to it: an opened page leads to ShowNewTutorial, a close to ClearTutorial.
 * While a page is open, OnUpdate rewrites its text when the glyphs or the keyboard layout change,
 * and turns next and previous input into calls on the model.
 */
#include "game/story/tutorial/TutorialView.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Rectangle.h"
#include "game/core/pool/GlobalPool.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/core/ui/TextImageByPlatform.h"
#include "game/presentation/text/GameTextManager.h"

namespace gearlock {

DESCRIBE(TutorialView) {}

DESCRIBE(GameplayTutorialView) {
  FIELDS(_textBackground, _textCharacterPotrait, _text, _textTutorialPanel, _previous, _next, _end,
         _worldTutorialParent, _reactiveActivateEvent);
  REQUIRED(_textBackground, _textCharacterPotrait, _text, _textTutorialPanel, _previous, _next, _end,
           _worldTutorialParent);
  OPERATIONS(Next, Previous, ClearTutorial, SpawnSuccessParticle);
}

void GameplayTutorialView::Init(Shared<GameplayTutorialModel> model) {
  Bind(model);
  model->OnClose += {this, &Self::ClearTutorial};
  model->OnOpen += {this, &Self::ShowNewTutorial};
}

void GameplayTutorialView::EventTriggered(const std::string& eventName) {
  for (const Ref<SceneObject>& marker : _reactiveActivateEvent.Get(eventName))
    if (marker) marker->SetActive(true);
}

void GameplayTutorialView::ShowNewTutorial(const TutorialPage& page) {
  const GameplayTutorialModel& model = *Model();
  _textBackground->SetActive(true);
  ShowText(page);
  // The label is shared by all pages, so a page with size 0 gets the size that the last sized page
  // left behind.
  if (page.FontSize > 0) _text->SetFontSize(page.FontSize);
  _text->SetAlignment(page.TextAligntment);

  _previous->SetActive(model.HasPrevious());
  // A page with a countdown offers neither next nor end, because Next refuses the players until it
  // turns by itself; going back stays possible.
  _next->SetActive(model.HasNext() && !model.HasCountdown());
  _end->SetActive(model.IsEnd() && !model.HasCountdown());
  _textTutorialPanel->SetActive(_previous->IsActiveSelf() || _next->IsActiveSelf() || _end->IsActiveSelf());
  // The last page's countdown has to stop before a new one starts, or it would turn this page too
  // early.
  _activeCountdown.Stop();
  if (model.HasCountdown()) _activeCountdown = StartRoutine(AutoNext(model.GetAutoNextTime()));

  _textCharacterPotrait->SetActive(!page.CharacterPotraitName.empty());
  _textCharacterPotrait->ChangeSprite(page.CharacterPotraitName);
  _textBackground->SetPivot(page.PivotPosition);
  _textBackground->SetAnchoredPosition(page.BorderPosition);
  _textBackground->LayOutNow();
  // The pop of the page before may still be running; two tweens would fight over the scale of the
  // box.
  Tween::KillAllOf(_textBackground);
  Tween::Scale(_textBackground, 1, 0.2f).SetFrom(Vector3()).SetEase(Ease::OutBack);
}

/// Where two thumbs need other words than keys, they have this name.
static std::string TextFor(const TutorialPage& page) {
  // A page text "Jump" is looked up as "Jump-touch" on a touch device that has such a text,
  // otherwise as "Jump"; if that is no id either, "Jump" itself is shown.
  const std::string touchText = page.Text + "-touch";
  const bool isForTouch = TextImageByPlatform::IsTouching() && GameTextManager::HasText(touchText);
  return GameTextManager::GetTextOr(isForTouch ? touchText : page.Text, page.Text);
}

void GameplayTutorialView::ShowText(const TutorialPage& page) {
  // Kept for OnUpdate, which compares it with the current layout to know when the key names in the
  // text are out of date.
  _shownLayout = Input::Current().KeyboardLayout();
  _text->SetGlyphs(TextImageByPlatform::GetSpriteByPlatform_Static(true));
  _text->SetText(TextImageByPlatform::ChangeTextButtonsWithMappingIDs(TextFor(page), page.TextButtonMappingIds, true,
                                                                      "000000", "[", "]"));
}

void GameplayTutorialView::ClearTutorial() {
  _activeCountdown.Stop();
  _textBackground->SetActive(false);
  // Goes by parent and not by _reactiveActivateEvent, so a marker must be a direct child of
  // _worldTutorialParent to be hidden here.
  for (const Ref<SceneObject>& marker : _worldTutorialParent->Children()) marker->SetActive(false);
}

void GameplayTutorialView::OnUpdate() {
  const Shared<GameplayTutorialModel> model = Model();
  if (!model || !model->OpenPage()) return;
  if (_text->GetGlyphs() != TextImageByPlatform::GetSpriteByPlatform_Static(true) ||
      Input::Current().KeyboardLayout() != _shownLayout)
    ShowText(*model->OpenPage());
  if (model->IsNext())
    Next();
  else if (model->IsPrevious())
    Previous();
}

void GameplayTutorialView::Next() {
  if (const auto model = Model(); model && !model->HasCountdown()) model->Next();
}

void GameplayTutorialView::Previous() {
  if (const auto model = Model()) model->Previous();
}

Routine GameplayTutorialView::AutoNext(float seconds) {
  co_await Seconds(seconds);
  // Goes straight to the model, since the view's own Next does nothing on a page with a countdown.
  Model()->Next();
}

void GameplayTutorialView::SpawnSuccessParticle() {
  const Ref<SceneObject> effect =
      GlobalPool::Instance ? GlobalPool::Instance->Fetch("Prefab_VFX_Tutorial_Success", "VFX/Tutorial", 10) : nullptr;
  if (!effect) return;
  effect->SetParent(&GetObject());
  effect->SetLocalScale({1, 1, 1});
  effect->Find<Rectangle>()->SetAnchoredPosition(_textBackground->AnchoredPosition());
}

}  // namespace gearlock
