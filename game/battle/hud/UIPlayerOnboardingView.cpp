#include "game/battle/hud/UIPlayerOnboardingView.h"

#include "engine/animation/Animator.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/ui/Rectangle.h"
#include "game/character/CharacterView.h"
#include "game/core/ui/TextImageByPlatform.h"
#include "game/data/registry/GameCharacterVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/text/GameTextLektReplacer.h"

namespace gearlock {

DESCRIBE(UIPlayerOnboardingView) {
  FIELDS(_keyboardContainer, _gamepadContainer, _gamepadFaceButtonsEmpty, _attackTutorial, _grabItemTutorial,
         _dropItemTutorial, _rotateTutorial, _throwTutorial, _throwCancelTutorial, _throwConfirmTutorial, _moveTutorial,
         _debuffActionTutorial, _debuffTutorialText, _offsetFromCharacter, _animator);
  REQUIRES(Rectangle);
}

void UIPlayerOnboardingView::Invalidate() {
  const int seat = Model()->playerId() - 1;
  const InputPlayer* player = Input::Current().GetPlayer(seat);
  const bool hasKeyboard = player && player->Has(ControllerType::Keyboard);
  if (_keyboardContainer) _keyboardContainer->SetActive(hasKeyboard);
  if (_gamepadContainer) _gamepadContainer->SetActive(!hasKeyboard);
  for (const auto& glyphs : GetObject().FindAllBelow<TextImageByPlatform>(true)) glyphs->SetCheckByPlayer(seat);
  Show({});
  BaseView::Invalidate();
}

void UIPlayerOnboardingView::Show(const OnboardingPrompts& prompts) {
  const auto show = [](const Group& group, bool isShown) {
    for (const Ref<SceneObject>& prompt : group) prompt->SetActive(isShown);
  };
  show(_attackTutorial, prompts.attack);
  show(_grabItemTutorial, prompts.grab);
  show(_dropItemTutorial, prompts.drop);
  show(_rotateTutorial, prompts.rotate);
  show(_throwTutorial, prompts.throwing);
  show(_moveTutorial, prompts.move);
  show(_throwConfirmTutorial, prompts.throwConfirmAndCancel);
  show(_throwCancelTutorial, prompts.throwConfirmAndCancel);
  show(_gamepadFaceButtonsEmpty, prompts.emptyFaceButtons);
  show(_debuffActionTutorial, !prompts.debuffId.empty());
  if (!prompts.debuffId.empty())
    for (const Ref<GameTextLektReplacer>& text : _debuffTutorialText) text->SetText("tuts-legend-" + prompts.debuffId);
  if (_animator) _animator->SetTrigger("newPrompt");
}

void UIPlayerOnboardingView::OnLateUpdate() {
  const Ref<GameCharacterVariable> hero = Model() ? VariableGetter::GetPlayer(Model()->playerId()) : nullptr;
  const Ref<Camera> camera = Camera::Main();
  Rectangle& own = *Find<Rectangle>();
  if (!hero || !hero->Value || !camera) return;
  const Vector3 point = camera->WorldToViewportPoint(hero->Value->Position());
  Vector2 anchor = point.XY() + _offsetFromCharacter;
  anchor.x = std::min(anchor.x, 0.92f);  // narrow screens end soon after the floor
  own.SetAnchors(anchor, anchor);
}

}  // namespace gearlock
