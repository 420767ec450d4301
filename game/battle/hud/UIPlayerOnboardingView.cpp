#include "game/battle/hud/UIPlayerOnboardingView.h"

#include "engine/animation/Animator.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rectangle.h"
#include "game/battle/hud/BeltGap.h"
#include "game/battle/hud/Danger.h"
#include "game/character/CharacterView.h"
#include "game/core/ui/TextImageByPlatform.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/GameCharacterVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/presentation/text/GameTextLektReplacer.h"

namespace gearlock {

DESCRIBE(UIPlayerOnboardingView) {
  FIELDS(_keyboardContainer, _gamepadContainer, _gamepadFaceButtonsEmpty, _attackTutorial, _grabItemTutorial,
         _dropItemTutorial, _rotateTutorial, _throwTutorial, _throwCancelTutorial, _throwConfirmTutorial,
         _pointConfirmTutorial, _moveTutorial, _debuffActionTutorial, _debuffTutorialText, _rims, _tail,
         _offsetFromCharacter, _animator);
  REQUIRES(Rectangle, CanvasGroup);
  REQUIRED(_tail);
}

namespace {

/// `low` and `high`: opposite corners of something that stands upright.
Rect InPicture(const Vector3& low, const Vector3& high) {
  const Ref<Camera> camera = Camera::Main();
  return Rect::MinMax(camera->WorldToViewportPoint(low).XY(), camera->WorldToViewportPoint(high).XY());
}

bool HidesDanger(const Rect& area) {
  constexpr Vector3 kHalf{0.8f, 0.6f, 0}, kHeight{0, 1.5f, 0};
  const auto isBehindIt = [&](const Ref<Danger>& danger) {
    return danger && area.Overlaps(InPicture(danger->Position() - kHalf, danger->Position() + kHalf + kHeight));
  };
  return Danger::All().Any(isBehindIt);
}

/// Something on the floor that hands or scrap might go to.
bool HidesThings(const Rect& area) {
  for (const float x : {0.1f, 0.5f, 0.9f}) {
    for (const float y : {0.05f, 0.5f, 0.95f}) {
      const Ray sight = Camera::Main()->ViewportPointToRay({area.x + x * area.width, area.y + y * area.height, 0});
      if (Physics::RayCast(sight.origin, sight.direction, Physics::kAnyLength,
                           ItemGridPositionManager::OccupyingLayers(), false))
        return true;
    }
  }
  return false;
}

/// Heroes on one spot are drawn side by side. What moves their hands may put these back until the end of the frame.
float DrawnAt(const CharacterView& hero) { return hero.visual->Child(0)->FindChild("Picture")->Position().x; }

}  // namespace

void UIPlayerOnboardingView::OnEnabled() {
  View::OnEnabled();
  _all->Add(this);
}

void UIPlayerOnboardingView::OnDisabled() {
  _all->RemoveWhere([this](const Ref<UIPlayerOnboardingView>& each) { return !each || each == this; });
  View::OnDisabled();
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
  _prompts = prompts;
  _hasLooked = false;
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
  show(_throwCancelTutorial, prompts.throwConfirmAndCancel || prompts.pointConfirmAndCancel);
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
  if (!hero || !hero->Value || !camera || !own.Parent()) return;

  for (const Ref<Image>& rim : _rims) rim->SetColor(hero->Value->CharacterColor());
  const ItemGrabber& hands = *hero->Value->itemGrabber();
  const Vector3 stand = hero->Value->Position();
  const Vector2 feet = camera->WorldToViewportPoint({DrawnAt(*hero->Value), stand.y, stand.z}).XY();
  const Rect box = Box();
  // Whoever touches the screen sees the buttons themselves, and there they pulse.
  if (box.width <= 0 || TextImageByPlatform::IsTouching(Model()->playerId() - 1)) {
    _area = {};
    Find<CanvasGroup>()->alpha = 0;
    return;
  }
  const Vector2 screen = own.Parent()->Size();
  const auto anchor = [&](bool isLeft) {
    return feet + Vector2(isLeft ? -_offsetFromCharacter.x : _offsetFromCharacter.x, _offsetFromCharacter.y);
  };
  const auto areaAt = [&](bool isLeft) {
    const float width = box.width / screen.x;
    const Vector2 place = anchor(isLeft);
    return Rect(isLeft ? place.x - width : place.x, place.y + box.y / screen.y, width, box.height / screen.y);
  };
  const auto isFree = [&](bool isLeft) { return IsFree(areaAt(isLeft)) && !BeltGap::ShowsWithin(areaAt(isLeft)); };
  const auto isClear = [&](bool isLeft) {
    // All buttons together cover more than a cell.
    return isFree(isLeft) && !HidesDanger(areaAt(isLeft)) && !(_prompts.move && HidesThings(areaAt(isLeft)));
  };

  const Ref<GridVisualTester> aim = _prompts.throwConfirmAndCancel ? hands.gridVisualTester : nullptr;
  const float way = aim ? aim->Target().x - stand.x : hero->Value->direction.x;
  if (std::abs(way) > 0.5f) _isAtLeft = way > 0;
  bool isShown = isClear(_isAtLeft);
  if (!isShown) {
    isShown = isClear(!_isAtLeft);
    if (isShown || !isFree(_isAtLeft)) _isAtLeft = !_isAtLeft;
    if (!isShown && !_prompts.debuffId.empty()) isShown = isFree(_isAtLeft);
  }
  _area = isShown ? areaAt(_isAtLeft) : Rect();
  _hasLooked = true;
  Find<CanvasGroup>()->alpha = isShown ? 1 : 0;

  const float edge = _isAtLeft ? box.Max().x : box.x;
  own.SetAnchors(anchor(_isAtLeft), anchor(_isAtLeft));
  own.SetAnchoredPosition({-edge, 0});
  _tail->SetAnchoredPosition({edge, _tail->AnchoredPosition().y});
  _tail->GetObject().SetLocalScale({_isAtLeft ? -1.0f : 1.0f, 1, 1});
}

/// Around all buttons that show, in units of the screen.
Rect UIPlayerOnboardingView::Box() const {
  std::optional<Rect> all;
  for (const Ref<SceneObject>& prompt : GetObject().Children()) {
    const Rectangle& box = *prompt->Find<Rectangle>();
    if (!prompt->IsActiveSelf() || &box == _tail.Get()) continue;
    const Vector2 min = box.AnchoredPosition() - box.Size() / 2, max = min + box.Size();
    all = all ? Rect::MinMax(Min(all->Min(), min), Max(all->Max(), max)) : Rect::MinMax(min, max);
  }
  return all.value_or(Rect());
}

bool UIPlayerOnboardingView::IsFree(const Rect& area) const {
  const auto isInTheWay = [&](const Ref<UIPlayerOnboardingView>& other) {
    if (!other || other.Get() == this || other->_area.height <= 0 || !other->_area.Overlaps(area)) return false;
    return std::pair(other->_area.height, other->Model()->playerId()) < std::pair(area.height, Model()->playerId());
  };
  const auto isBehindIt = [&](const Ref<CharacterView>& hero) {
    constexpr Vector3 kNumber{-1.25f, -0.2f, 0}, kHalfNumber{0.4f, 0.5f, 0};
    if (!hero) return false;
    const Vector3 hands = hero->itemGrabber()->itemCarrySlot->Position();
    const Vector3 feet(DrawnAt(*hero), hero->Position().y, hero->Position().z);
    const float load = hero->IsHoldingItem() ? 1.2f : -0.5f;
    return area.Overlaps(InPicture(feet - Vector3(0.8f, 0, 0), {feet.x + 0.8f, hands.y + load, hands.z})) ||
           area.Overlaps(InPicture(feet + kNumber - kHalfNumber, feet + kNumber + kHalfNumber));
  };
  return area.x >= 0 && area.Max().x <= 1 && !_all->Any(isInTheWay) &&
         !VariableGetter::GetActiveGameCharacterSet()->items.Any(isBehindIt);
}

OnboardingPrompts UIPlayerOnboardingView::ShownTo(int playerId) {
  for (const Ref<UIPlayerOnboardingView>& view : *_all)
    if (view && view->Model() && view->Model()->playerId() == playerId) return view->_prompts;
  return {};
}

}  // namespace gearlock
