/*
 * Shows one player's button prompts beside the hero and moves them every frame to a side where
 * they fit. Show stores the prompts and switches their groups on or off; the late update then
 * picks left or right, measures the visible prompts with AreaAt and asks IsFree whether that place
 * will do. All enabled views share a list and publish the area they occupy, by which they avoid
 * each other. Areas are in shares of the picture, from 0 to 1.
 */
#include "game/presentation/hud/UIPlayerOnboardingView.h"

#include "engine/animation/Animator.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rectangle.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
#include "game/core/ui/TextImageByPlatform.h"
#include "game/data/registry/GameCharacterVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/presentation/hud/BeltGap.h"
#include "game/story/text/GameTextLektReplacer.h"

namespace gearlock {

DESCRIBE(UIPlayerOnboardingView) {
  FIELDS(_keyboardContainer, _gamepadContainer, _gamepadFaceButtonsEmpty, _attackTutorial, _grabItemTutorial,
         _dropItemTutorial, _rotateTutorial, _throwTutorial, _throwCancelTutorial, _throwConfirmTutorial,
         _pointConfirmTutorial, _moveTutorial, _debuffActionTutorial, _debuffTutorialText, _rims, _offsetFromCharacter,
         _animator);
  REQUIRES(Rectangle, CanvasGroup);
}

void UIPlayerOnboardingView::OnEnabled() {
  View::OnEnabled();
  _all->Add(this);
}

void UIPlayerOnboardingView::OnDisabled() {
  // Sweeps out references to views that are already gone along with this one.
  _all->RemoveWhere([this](const Ref<UIPlayerOnboardingView>& each) { return !each || each == this; });
  View::OnDisabled();
}

void UIPlayerOnboardingView::Invalidate() {
  // Player ids count from 1 and seats from 0, so player 1 has seat 0.
  const int seat = Model()->playerId() - 1;
  const InputPlayer* player = Input::Current().GetPlayer(seat);
  const bool hasKeyboard = player && player->Has(ControllerType::Keyboard);
  if (_keyboardContainer) _keyboardContainer->SetActive(hasKeyboard);
  // A seat without an input player gets the gamepad prompts as well.
  if (_gamepadContainer) _gamepadContainer->SetActive(!hasKeyboard);
  for (const auto& glyphs : GetObject().FindAllBelow<TextImageByPlatform>(true)) glyphs->SetCheckByPlayer(seat);
  Show({});
  BaseView::Invalidate();
}

// Replaces the whole set: a group that the new prompts don't name is switched off.
void UIPlayerOnboardingView::Show(const OnboardingPrompts& prompts) {
  _prompts = prompts;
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
  show(_pointConfirmTutorial, prompts.pointConfirmAndCancel);
  // Throwing and pointing share the cancel prompt, so either one shows it.
  show(_throwCancelTutorial, prompts.throwConfirmAndCancel || prompts.pointConfirmAndCancel);
  show(_gamepadFaceButtonsEmpty, prompts.emptyFaceButtons);
  show(_debuffActionTutorial, !prompts.debuffId.empty());
  if (!prompts.debuffId.empty())
    for (const Ref<GameTextLektReplacer>& text : _debuffTutorialText) text->SetText("tuts-legend-" + prompts.debuffId);
  // Fires on every call, even when the prompts are the same as before.
  if (_animator) _animator->SetTrigger("newPrompt");
}

void UIPlayerOnboardingView::OnLateUpdate() {
  const Ref<GameCharacterVariable> hero = Model() ? VariableGetter::GetPlayer(Model()->playerId()) : nullptr;
  const Ref<Camera> camera = Camera::Main();
  Rectangle& own = *Find<Rectangle>();
  if (!hero || !hero->Value || !camera || !own.Parent()) return;

  for (const Ref<Image>& rim : _rims) rim->SetColor(hero->Value->CharacterColor());
  const Vector2 feet = camera->WorldToViewportPoint(hero->Value->Position()).XY();
  const auto beside = [&](bool isLeft) {
    return feet + Vector2(isLeft ? -_offsetFromCharacter.x : _offsetFromCharacter.x, _offsetFromCharacter.y);
  };
  // While a throw is being aimed the target decides the side, otherwise the hero's direction does.
  const Ref<GridVisualTester> aim =
      _prompts.throwConfirmAndCancel ? hero->Value->itemGrabber()->gridVisualTester : nullptr;
  const float way = aim ? aim->Target().x - hero->Value->Position().x : hero->Value->direction.x;
  // The prompts go behind the hero: left when the way leads right. Between -0.5 and 0.5 the last
  // side stays, so small movements don't make them jump.
  if (std::abs(way) > 0.5f) _isAtLeft = way > 0;
  const Rect area = AreaAt(beside(_isAtLeft)), opposite = AreaAt(beside(!_isAtLeft));
  // A free side is still given up if the prompts would cover an open belt gap there and the other
  // side is free and covers none.
  const bool isBetterOpposite = BeltGap::ShowsWithin(area) && IsFree(opposite) && !BeltGap::ShowsWithin(opposite);
  // The other side may be taken too; the check below then hides the prompts.
  if (!IsFree(area) || isBetterOpposite) _isAtLeft = !_isAtLeft;
  const Vector2 place = beside(_isAtLeft);
  // Whoever touches the screen sees the buttons themselves, and there they pulse.
  const bool isShown = !TextImageByPlatform::IsTouching(Model()->playerId() - 1) && IsFree(AreaAt(place));
  // An empty area tells the other views that hidden prompts take up no room.
  _area = isShown ? AreaAt(place) : Rect();
  // Only made transparent, since switching the object off would also stop this update and the
  // prompts could not come back.
  Find<CanvasGroup>()->alpha = isShown ? 1 : 0;
  // The anchors are shares of the parent, as are viewport positions, so the place needs no
  // conversion.
  own.SetAnchors(place, place);
}

// Bounds the active children and turns their sizes into shares of the parent. In a parent 1000
// wide, a prompt 200 wide centred 50 to the right of a place at 0.4 reaches from 0.35 to 0.55.
Rect UIPlayerOnboardingView::AreaAt(const Vector2& place) const {
  Vector2 min, max;
  for (const Ref<SceneObject>& prompt : GetObject().Children()) {
    if (!prompt->IsActiveSelf()) continue;
    const Rectangle& box = *prompt->Find<Rectangle>();
    min = Min(min, box.AnchoredPosition() - box.Size() / 2);
    max = Max(max, box.AnchoredPosition() + box.Size() / 2);
  }
  const Ref<Rectangle> parent = Find<Rectangle>()->Parent();
  const Vector2 screen = parent->Size();
  return {place.x + min.x / screen.x, place.y + min.y / screen.y, (max.x - min.x) / screen.x,
          (max.y - min.y) / screen.y};
}

// Checks the left and right edges of the picture, the other views and the heroes' heads; the upper
// and lower edges are not looked at.
bool UIPlayerOnboardingView::IsFree(const Rect& area) const {
  const auto isInTheWay = [&](const Ref<UIPlayerOnboardingView>& other) {
    if (!other || other.Get() == this || other->_area.height <= 0 || !other->_area.Overlaps(area)) return false;
    // Of two overlapping views just one gives way: the taller, or at equal height the one with the
    // higher player id. Were both to yield, both would move or vanish.
    return std::pair(other->_area.height, other->Model()->playerId()) < std::pair(area.height, Model()->playerId());
  };
  const auto isBehindIt = [&](const Ref<CharacterView>& hero) {
    constexpr Vector3 kToHead{0, -1.3f, 0}, kToCheek{0.8f, 0.8f, 0};
    // The head is taken to be 1.3 below the carry slot, with 0.8 to each side, above and below.
    // For a slot at height 3 that covers heights 0.9 to 2.5.
    const Vector3 head = hero->itemGrabber()->itemCarrySlot->Position() + kToHead;
    const Vector2 low = Camera::Main()->WorldToViewportPoint(head - kToCheek).XY();
    const Vector2 high = Camera::Main()->WorldToViewportPoint(head + kToCheek).XY();
    return area.Overlaps({low.x, low.y, high.x - low.x, high.y - low.y});
  };
  return area.x >= 0 && area.Max().x <= 1 && !_all->Any(isInTheWay) && !Crew().Any(isBehindIt);
}

// Without a view for this player the answer is an empty set of prompts.
OnboardingPrompts UIPlayerOnboardingView::ShownTo(int playerId) {
  for (const Ref<UIPlayerOnboardingView>& view : *_all)
    if (view && view->Model() && view->Model()->playerId() == playerId) return view->_prompts;
  return {};
}

}  // namespace gearlock
