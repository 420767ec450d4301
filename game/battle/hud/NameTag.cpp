#include "engine/object/CopyName.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rectangle.h"
#include "game/battle/camera/BattleScreenLayout.h"
#include "game/battle/hud/Danger.h"
#include "game/battle/hud/FloorSights.h"
#include "game/battle/hud/Named.h"
#include "game/battle/hud/UIPlayerOnboardingView.h"
#include "game/character/CharacterView.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/ProjectileScrapSet.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grab/ChannelableComponent.h"
#include "game/presentation/text/GameTextLektReplacer.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/tank/scrap/ProjectileCrafter.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "game/tank/scrap/ScrapAbsorber.h"

namespace gearlock {

/// On a child of a thing on the floor: tells its use, or else its name, while a hero stands by it and takes no aim,
/// until that has been read once. It touches the thing, and waits while there is no place about it that hides nothing.
/// The opening's lessons have other things to point at.
class NameTag : public Component {
  ENGINE_CLASS(NameTag, Component)

 protected:
  void OnEnabled() override { _all->Add(this); }
  void OnDisabled() override { _all->Remove(this); }

  void OnStart() override {
    if (TutorialExtension::IsInFirstTutorial() || !Describe(GetObject().Parent())) SetActive(false);
  }

  /// False when there is nothing to tell, or nothing new.
  bool Describe(const Ref<SceneObject>& thing) {
    const std::string id = OriginalName(thing->Name()), use = id + "-use";
    const std::string text = GameTextManager::HasText(use) ? use : id + "-name";
    if (IsNamed(id) || !GameTextManager::HasText(text)) return false;
    _thing = thing;
    if (std::exchange(_id, id) == id) return true;
    _name->SetText(text);
    _seconds = 0;
    return true;
  }

  void OnUpdate() override {
    constexpr float kSecondsToRead = 4, kSecondsBeside = 2, kBeside = 7.5f, kAtHand = 4.5f;
    const bool isNear = WayToHero(*_thing, true) < _range || (_givesScrap && CallsForScrap());
    const bool isOfUse =
        (!_isWeapon || WayToHero(*_thing) < kAtHand || IsBoarderInReach()) && !(_givesScrap && IsAsleep());
    Show(isNear && isOfUse && (_sign->GetObject().IsActiveSelf() || IsFirstOfItsKind()));
    // What can be read from afar is needed once the thing has come near, but scrap at once. A weapon is only called to
    // mind, in each battle until then.
    const bool isBeside = _givesScrap || WayToHero(*_thing) <= kBeside;
    if (!isBeside && !_isWeapon) _seconds = std::min(_seconds, kSecondsToRead - kSecondsBeside);
    if (_seconds < kSecondsToRead) return;
    if (isBeside || !_isWeapon) SetNamed(_id);
    const List<Ref<NameTag>> all = *_all;
    for (const Ref<NameTag>& tag : all)
      if (tag && tag->_id == _id) tag->SetActive(false);
  }

  void Show(bool isShown) {
    _sign->SetActive(isShown);
    if (!isShown) _place.reset();
    if (_place) _seconds += Time::Delta();
  }

  static float WayToHero(const SceneObject& thing, bool hasFreeEyes = false) {
    float shortest = std::numeric_limits<float>::max();
    for (const Ref<CharacterView>& hero : VariableGetter::GetActiveGameCharacterSet()->items)
      if (hero && hero->IsOwnedHere() && !(hasFreeEyes && hero->IsInState("Throwing")))
        shortest = std::min(shortest, Distance(hero->Position(), thing.Position()));
    return shortest;
  }

  bool IsBoarderInReach() const {
    constexpr float kThrow = 15, kAtHero = 9;
    return Danger::All().Any([&](const Ref<Danger>& danger) {
      return danger && danger->GetObject().Layer() == LayerByName("Enemy") &&
             Distance(danger->Position(), _thing->Position()) < kThrow && WayToHero(danger->GetObject()) < kAtHero;
    });
  }

  bool IsAsleep() const {
    const Ref<ProjectileCrafter> spawner = _thing->FindAbove<ProjectileCrafter>();
    return spawner && spawner->IsAsleep();
  }

  /// Long enough to be read, and only while there is nothing else to read. A lesson's line stays until the crew has
  /// done what it says, which takes scrap.
  bool CallsForScrap() {
    constexpr float kInNeed = 1, kToRead = 4;  // seconds
    if (!IsScrapMissed())
      _hadScrapAt = Time::Now();
    else if (Time::Now() - _hadScrapAt > kInNeed)
      _callsUntil = Time::Now() + kToRead;
    const bool isNewsRead = GetFloorFoot() && TutorialExtension::GetPlayingTutorial().empty();
    return Time::Now() < _callsUntil && !isNewsRead &&
           !_all->Any([this](const Ref<NameTag>& other) { return other && other != this && other->_place; });
  }

  /// Somebody has empty hands, and no piece near them goes with a recipe.
  static bool IsScrapMissed() {
    constexpr float kNear = 7;
    const List<Ref<ProjectileScrapController>>& scraps = ProjectileScrapSet::Variable()->scraps();
    return VariableGetter::GetActiveGameCharacterSet()->items.Any([&](const Ref<CharacterView>& hero) {
      return hero && hero->IsOwnedHere() && hero->IsInState("Idle") && !scraps.Any([&](const auto& scrap) {
        return scrap && Distance(scrap->Position(), hero->Position()) < kNear &&
               !ScrapAbsorber::IsUseless(*scrap->compGrabable());
      });
    });
  }

  /// Two of them would say the same.
  bool IsFirstOfItsKind() const {
    return !_all->Any([&](const Ref<NameTag>& other) {
      if (!other || other == this || other->_id != _id) return false;
      return other->_sign->GetObject().IsActiveSelf() || WayToHero(*other->_thing) < WayToHero(*_thing);
    });
  }

  void OnLateUpdate() override {
    constexpr int kFramesBetweenLooks = 8;
    if (!_sign->GetObject().IsActiveSelf() || !_thing || !Camera::Main()) return;
    const bool isInTheWay = _place && HidesSomebody(AreaAt(*_place));
    if (isInTheWay || Time::FrameCount() % kFramesBetweenLooks == 0) FindPlace();
    Find<CanvasGroup>()->alpha = _place ? 1 : 0;
    if (!_place) return;
    const Vector2 middle = AreaAt(*_place).Center();
    _sign->SetAnchors(middle, middle);
    _sign->SetAnchoredPosition({});
  }

  /// `place`: from the thing's middle, -1 and 1 being where the two just touch.
  Rect AreaAt(const Vector2& place) const {
    constexpr Vector3 kMiddle{0, 1, 0}, kHalf{1.3f, 1.1f, 1.1f};
    const Camera& camera = *Camera::Main();
    const Vector3 thing = _thing->Position() + kMiddle;
    const Vector2 middle = camera.WorldToViewportPoint(thing).XY();
    const Vector2 half = camera.WorldToViewportPoint(thing + kHalf).XY() - middle;
    const Vector2 size(_sign->Width() / _sign->Parent()->Width(), _sign->Height() / _sign->Parent()->Height());
    const Vector2 away = half + size / 2;
    return {middle + Vector2(place.x * away.x, place.y * away.y) - size / 2, size};
  }

  void FindPlace() {
    constexpr Vector2 kPlaces[] = {{0, 1},  {0.5f, 1},  {-0.5f, 1},  {1, 0.5f},  {-1, 0.5f},  {1, 0},    {-1, 0},
                                   {0, -1}, {0.5f, -1}, {-0.5f, -1}, {1, -0.5f}, {-1, -0.5f}, {0.9f, 1}, {-0.9f, 1}};
    const auto isFree = [&](const Vector2& place) {
      const Rect area = AreaAt(place);
      return !HidesSomebody(area) && !UIPlayerOnboardingView::AnyWithin(area) && !HidesAnother(area) &&
             FloorSights::FindThing(area) == FloorSights::Thing::None;
    };
    if (_place && isFree(*_place)) return;
    if (IsBesideHero() && IsAnotherRead()) return _place.reset();
    const auto* found = std::ranges::find_if(kPlaces, isFree);
    _place = found == std::end(kPlaces) ? std::nullopt : std::optional(*found);
  }

  /// What lies beyond the edges of the floor's picture is hidden as well.
  static bool HidesSomebody(const Rect& area) {
    return area.x < FloorSights::kCounterOfHits || area.Max().x > 1 || area.y < GetFloorBottom() ||
           area.Max().y > GetFloorTop() || FloorSights::HasHero(area) || FloorSights::HasDanger(area);
  }

  /// The list may name an egg that has gone in this frame.
  bool HidesAnother(const Rect& area) const {
    return _all->Any([&](const Ref<NameTag>& other) {
      return other && other != this && other->_place && other->_thing && other->AreaAt(*other->_place).Overlaps(area);
    });
  }

  /// Trouble calls from further away.
  bool IsBesideHero() const { return _thing && WayToHero(*_thing) < _range; }

  /// One is enough to read at a time.
  bool IsAnotherRead() const {
    return _all->Any(
        [&](const Ref<NameTag>& other) { return other && other != this && other->_place && other->IsBesideHero(); });
  }

  static inline GameLocal<List<Ref<NameTag>>> _all;

  Ref<Rectangle> _sign;
  Ref<GameTextLektReplacer> _name;
  float _range = 4.5f;     // to a hero who stands by it
  bool _isWeapon = false;  // called to mind while a boarder is at a hero
  bool _givesScrap = false;

  Ref<SceneObject> _thing;
  std::string _id;
  float _seconds = 0;
  double _hadScrapAt = 0, _callsUntil = 0;
  std::optional<Vector2> _place;
};

DESCRIBE(NameTag) {
  REQUIRES(CanvasGroup);
  FIELDS(_sign, _name, _range, _isWeapon, _givesScrap);
  REQUIRED(_sign, _name);
}

/// One tag for all trouble aboard. It can be read from afar, at the nearest of each kind, until the first hero has come
/// to one: from there on the buttons at their side say the same.
class TroubleCall : public NameTag {
  ENGINE_CLASS(TroubleCall, NameTag)

 private:
  void OnStart() override {}

  void OnUpdate() override {
    constexpr int kFramesBetweenLooks = 8;
    if (Time::FrameCount() % kFramesBetweenLooks == 0) Look();
    Show(static_cast<bool>(_thing));
  }

  void Look() {
    Ref<SceneObject> nearest;
    for (const Ref<ChannelableComponent>& trouble : ChannelableComponent::All()) {
      if (!trouble) continue;  // gone in this frame
      const Ref<SceneObject> place = &trouble->GetObject();
      const std::string kind = OriginalName(place->Name());
      if (!GameTextManager::HasText(kind + "-use")) continue;
      const float way = WayToHero(*place);
      if (way < _range && _seconds > 0 && kind == _id) {
        SetNamed(kind);
        _seconds = 0;
        _thing = nullptr;
      }
      if (way >= _range && (!nearest || way < WayToHero(*nearest)) && !IsNamed(kind)) nearest = place;
    }
    if (_thing && WayToHero(*_thing) < _range) _thing = nullptr;
    if (!_thing && nearest) Describe(nearest);
  }
};
DESCRIBE(TroubleCall) {}

}  // namespace gearlock
