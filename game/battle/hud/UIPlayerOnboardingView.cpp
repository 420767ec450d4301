#include "game/battle/hud/UIPlayerOnboardingView.h"

#include "engine/animation/Animator.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rectangle.h"
#include "game/battle/camera/BattleScreenLayout.h"
#include "game/battle/hud/BeltGap.h"
#include "game/battle/hud/FloorSights.h"
#include "game/character/CharacterView.h"
#include "game/core/ui/TextImageByPlatform.h"
#include "game/data/registry/GameCharacterVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grid/GridVisualTester.h"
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
  const CharacterView& view = *hero->Value;
  const Rect box = Box();
  // Whoever touches the screen sees the buttons themselves, and there they pulse.
  if (box.width <= 0 || TextImageByPlatform::IsTouching(Model()->playerId() - 1)) {
    _area = {};
    Find<CanvasGroup>()->alpha = 0;
    return;
  }
  const Vector2 feet =
      camera->WorldToViewportPoint({FloorSights::FeetDrawnAt(view), view.Position().y, view.Position().z}).XY();
  const Vector2 screen = own.Parent()->Size();
  const auto anchor = [&](const Place& place) {
    return feet + Vector2(place.isLeft ? -_offsetFromCharacter.x : _offsetFromCharacter.x,
                          _offsetFromCharacter.y + place.rise);
  };
  const auto areaAt = [&](const Place& place) {
    const Vector2 start = anchor(place), size(box.width / screen.x, box.height / screen.y);
    return Rect({place.isLeft ? start.x - size.x : start.x, start.y + box.y / screen.y}, size);
  };

  const Ref<GridVisualTester> aim = _prompts.throwConfirmAndCancel ? view.itemGrabber()->gridVisualTester : nullptr;
  const float way = aim ? aim->Target().x - view.Position().x : view.direction.x;
  const bool wasBehindLeft = _isBehindLeft;
  if (std::abs(way) > 0.5f) _isBehindLeft = way > 0;

  constexpr int kFramesBetweenLooks = 6;  // and no two players look in the same one
  const bool isTime = (Time::FrameCount() + Model()->playerId()) % kFramesBetweenLooks == 0;
  if (isTime || !_hasLooked || wasBehindLeft != _isBehindLeft || (_area.height > 0 && !IsFree(areaAt(_place)))) {
    _isShown = false;
    Harm least = Harm::TooMuch;
    for (const bool isLeft : {_isBehindLeft, !_isBehindLeft}) {
      for (const float rise : {0.0f, -0.06f, 0.06f}) {
        if (least == Harm::None) break;
        const Place place{isLeft, rise};
        const Harm harm = HarmIn(areaAt(place));
        if (harm >= least) continue;
        least = harm;
        _place = place;
        _isShown = true;
      }
    }
    _hasLooked = true;
  }
  _area = _isShown ? areaAt(_place) : Rect();
  Find<CanvasGroup>()->alpha = _isShown ? 1 : 0;

  const float edge = _place.isLeft ? box.Max().x : box.x;
  own.SetAnchors(anchor(_place), anchor(_place));
  own.SetAnchoredPosition({-edge, 0});
  _tail->SetAnchoredPosition({edge, _tail->AnchoredPosition().y});
  _tail->GetObject().SetLocalScale({_place.isLeft ? -1.0f : 1.0f, 1, 1});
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
  return area.x >= FloorSights::kCounterOfHits && area.Max().x <= 1 && area.Max().y <= GetFloorTop() &&
         !_all->Any(isInTheWay) && !FloorSights::HasHero(area) && !BeltGap::ShowsWithin(area);
}

UIPlayerOnboardingView::Harm UIPlayerOnboardingView::HarmIn(const Rect& area) const {
  using enum FloorSights::Thing;
  if (!IsFree(area)) return Harm::TooMuch;
  const Harm ofHiding = _prompts.debuffId.empty() ? Harm::TooMuch : Harm::Little;
  if (FloorSights::HasDanger(area)) return ofHiding;
  const FloorSights::Thing hidden = FloorSights::FindThing(area);
  return hidden == None ? Harm::None : hidden == Belt ? Harm::Little : ofHiding;
}

OnboardingPrompts UIPlayerOnboardingView::ShownTo(int playerId) {
  for (const Ref<UIPlayerOnboardingView>& view : *_all)
    if (view && view->Model() && view->Model()->playerId() == playerId) return view->_prompts;
  return {};
}

}  // namespace gearlock
