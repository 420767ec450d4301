/*
 * Shows tips that fit the present state of the game and turns them by button or by time. Each time
 * it is enabled, the controller builds a model, which gathers the matching texts and picks a
 * starting point, and binds it to the view. The view fades between tips and takes no further turn
 * while a fade runs.
 */
#include "game/story/tutorial/HintController.h"

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "game/core/AssetPath.h"
#include "game/core/input/InputButtons.h"
#include "game/core/rules/GameplayEvent.h"
#include "game/core/rules/ScriptableRules.h"
#include "game/core/ui/TextImageByPlatform.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/text/GameTextManager.h"

namespace gearlock {

DESCRIBE(HintData) {
  FIELDS(_hint, _requirements);
  TEXT_IDS(_hint);
}

List<Ref<HintData>> HintData::GetAllHint() { return AssetStore::LoadFolder<HintData>(DataPath("Variable/Hint")); }

std::string HintData::Hint() const { return GameTextManager::GetText(_hint); }

bool HintData::IsPickable() const {
  return _requirements.IsEmpty() ||
         _requirements.Any([](const HintRequirement& group) { return GameplayEvent::IsMatch(group.Requirements); });
}

void HintModel::GenerateHints() {
  activeHints.Clear();
  // The texts are looked up here and stored, so changes in the requirements or the language show
  // only after the tips are gathered again.
  for (const Ref<HintData>& hint : HintData::GetAllHint())
    if (hint->IsPickable()) activeHints.Add(hint->Hint());
  _currentIndex = Random::Current().Range(0, HintCount());
}

std::string HintModel::Step(int way) {
  // The count is added because % keeps the sign of a negative number in C++. With 4 tips, a step
  // back from 0 gives (0 - 1 + 4) % 4 = 3, and a step on from 3 gives 8 % 4 = 0.
  if (HintCount() > 0) _currentIndex = (_currentIndex + way + HintCount()) % HintCount();
  return GetHint();
}

DESCRIBE(HintView) {
  FIELDS(_hintText, _changeTime, _hintButtonTutorialParent);
  REQUIRED(_hintText);
  OPERATIONS(Next, Previous);
}

void HintView::Invalidate() {
  _changeHintTimer = _changeTime;
  if (_hintButtonTutorialParent) _hintButtonTutorialParent->SetActive(Model()->HintCount() > 1);
  // A running fade is ended before the new tip is shown. It may leave the text half transparent,
  // hence the full alpha below.
  _transition.Stop();
  Tween::KillAllOf(_hintText);
  ShowHint();
  _hintText->SetAlpha(1);
  BaseView::Invalidate();
}

void HintView::ShowHint() {
  _hintText->SetGlyphs(TextImageByPlatform::GetSpriteByPlatform_Static(true));
  _hintText->SetText(TextImageByPlatform::ChangeTextButtonsWithMappingIDs(Model()->GetHint(), {}, true, "", "", ""));
}

void HintView::OnUpdate() {
  // The time stands still during a fade and with fewer than two tips. Below, a button goes before
  // the timer, so a frame turns at most one tip.
  if (!CanTurn()) return;
  PlayerDataSet& players = *VariableGetter::GetActivePlayerDataSet();
  _changeHintTimer -= Time::Delta();
  if (players.IsAnyButtonDown(InputButtons::UIJumpNext))
    Next();
  else if (players.IsAnyButtonDown(InputButtons::UIJumpPrevious))
    Previous();
  else if (_changeHintTimer <= 0)
    Next();
}

bool HintView::CanTurn() const { return Model() && Model()->HintCount() > 1 && !_transition.IsRunning(); }

void HintView::Turn(std::string (HintModel::*step)()) {
  if (!CanTurn()) return;
  (*Model().*step)();
  // Filled up again after a turn by hand too, so the new tip gets its whole time.
  _changeHintTimer = _changeTime;
  _transition = StartRoutine(AnimateTransition());
}

Routine HintView::AnimateTransition() {
  // The model has already moved on; the text is exchanged while it is invisible, and the whole
  // change takes 0.4 seconds.
  constexpr float kFadeTime = 0.2f;
  co_await Tween::Alpha(_hintText, 0, kFadeTime);
  ShowHint();
  co_await Tween::Alpha(_hintText, 1, kFadeTime);
}

DESCRIBE(HintController) {
  FIELDS(_view, _activeRule);
  REQUIRED(_view);
}

void HintController::OnEnabled() {
  // Tested before the model is made, so the tips aren't loaded at all when the rule fails.
  if (_activeRule && !GameplayEvent::IsMatch(_activeRule->Requirements())) return _view->Deactivate();
  const auto model = Make<HintModel>();
  if (model->HintCount() == 0) return _view->Deactivate();
  _view->Activate();
  _view->Bind(model);
}

}  // namespace gearlock
