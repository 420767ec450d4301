#include "engine/animation/Animator.h"
#include "engine/data/Text.h"
#include "engine/object/CopyName.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/battle/camera/BattleScreenLayout.h"
#include "game/battle/flight/ProjectileDataView.h"
#include "game/battle/hud/FloorSights.h"
#include "game/battle/hud/UIPlayerOnboardingView.h"
#include "game/character/CharacterView.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameFlagVariable.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/VariableModifiers.h"
#include "game/modifier/icons/UIModIconOnBattleView.h"
#include "game/presentation/text/GameTextLektReplacer.h"
#include "game/presentation/text/GameTextManager.h"

namespace gearlock {

/// What the players of this device have been told the name of.
static bool IsNamed(const std::string& id) { return SaveGameExtension::GetGameFlags()->GetFlag("Named_" + id); }
static void SetNamed(const std::string& id) { SaveGameExtension::GetGameFlags()->SetFlag("Named_" + id, true); }

/// On a child of a thing on the floor: tells its use, or else its name, while a hero stands by it, until that has been
/// read once. It touches the thing, and waits while there is no place about it that hides nothing. The opening's
/// lessons have other things to point at.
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
    if (std::exchange(_id, id) != id) _name->SetText(text);
    return true;
  }

  void OnUpdate() override {
    constexpr float kSecondsToRead = 4;
    Show(WayToHero(*_thing) < _range && (_sign->GetObject().IsActiveSelf() || IsFirstOfItsKind()));
    if (_seconds < kSecondsToRead) return;
    SetNamed(_id);
    const List<Ref<NameTag>> all = *_all;
    for (const Ref<NameTag>& tag : all)
      if (tag && tag->_id == _id) tag->SetActive(false);
  }

  void Show(bool isShown) {
    _sign->SetActive(isShown);
    if (!isShown) _place.reset();
    if (_place) _seconds += Time::Delta();
  }

  static float WayToHero(const SceneObject& thing) {
    float shortest = std::numeric_limits<float>::max();
    for (const Ref<CharacterView>& hero : VariableGetter::GetActiveGameCharacterSet()->items)
      if (hero && hero->IsOwnedHere()) shortest = std::min(shortest, Distance(hero->Position(), thing.Position()));
    return shortest;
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
    const auto* found = std::ranges::find_if(kPlaces, isFree);
    _place = found == std::end(kPlaces) ? std::nullopt : std::optional(*found);
  }

  /// What lies beyond the edges of the floor's picture is hidden as well.
  static bool HidesSomebody(const Rect& area) {
    return area.x < 0 || area.Max().x > 1 || area.y < 0 || area.Max().y > GetFloorTop() || FloorSights::HasHero(area) ||
           FloorSights::HasDanger(area);
  }

  /// The list may name an egg that has gone in this frame.
  bool HidesAnother(const Rect& area) const {
    return _all->Any([&](const Ref<NameTag>& other) {
      return other && other != this && other->_place && other->_thing && other->AreaAt(*other->_place).Overlaps(area);
    });
  }

  static inline GameLocal<List<Ref<NameTag>>> _all;

  Ref<Rectangle> _sign;
  Ref<GameTextLektReplacer> _name;
  float _range = 4.5f;  // to a hero who stands by it

  Ref<SceneObject> _thing;
  std::string _id;
  float _seconds = 0;
  std::optional<Vector2> _place;
};

DESCRIBE(NameTag) {
  REQUIRES(CanvasGroup);
  FIELDS(_sign, _name, _range);
  REQUIRED(_sign, _name);
}

/// On what somebody has to see to.
class Trouble : public Component {
  ENGINE_CLASS(Trouble, Component)

 public:
  static inline GameLocal<List<Ref<Trouble>>> All;

 private:
  void OnEnabled() override { All->Add(this); }
  void OnDisabled() override { All->Remove(this); }
};
DESCRIBE(Trouble) {}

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
    for (const Ref<Trouble>& trouble : *Trouble::All) {
      if (!trouble) continue;  // gone in this frame
      const Ref<SceneObject> place = &trouble->GetObject();
      const std::string kind = OriginalName(place->Name());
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

/// Tells of the relics and machines whose icons stand under the heart: one after the other, each in the first battle
/// that it is in, while its icon flashes. Whatever else changes a shot's damage, and has its icon beside that, is told
/// once when it does, and so is what the tank suffers from. After a while without news, an icon under the enemy's heart
/// has its turn, one in each battle. The opening's lessons have enough to say.
class RelicNames : public Component {
  ENGINE_CLASS(RelicNames, Component)

 public:
  void Begin() {
    _telling.Stop();
    _showing.Stop();
    if (IsEnabled()) _telling = StartRoutine(Tell());
  }

 private:
  static std::string NamedId(const ModifierData& relic) { return "icon_" + relic.Name(); }

  Routine Tell() {
    constexpr float kUntilFirst = 1.5f, kSecondsForName = 5, kSecondsForDeed = 7, kBetweenLooks = 0.3f, kQuiet = 20;
    if (TutorialExtension::IsInFirstTutorial()) co_return;
    co_await Seconds(kUntilFirst);
    const List<Ref<ModifierData>> relics = VariableGetter::GetAllyActiveModifier()->Modifiers();
    for (const Ref<ModifierData>& relic : relics) {
      if (relic->IsHidden() || IsNamed(NamedId(*relic)) || IsNamed(relic->Name())) continue;
      Word(*relic);
      co_await (_showing = StartRoutine(Show(kSecondsForName)));
      SetNamed(NamedId(*relic));
    }
    ProjectileDataView::LatestReason().clear();

    double quietSince = Time::Now();
    for (bool hasToldOfEnemy = false;;) {
      Ref<ModifierData> news = FindNewDeed();
      if (!news && !hasToldOfEnemy && Time::Now() - quietSince > kQuiet)
        hasToldOfEnemy = static_cast<bool>(news = FindNewTrait());
      if (news) {
        Word(*news);
        co_await (_showing = StartRoutine(Show(kSecondsForDeed)));
        SetNamed(NamedId(*news));
        quietSince = Time::Now();
      } else if (const std::string trouble = FindNewTrouble(); !trouble.empty()) {
        _picture->SetActive(false);
        _text->SetText(GameTextManager::GetText(trouble));
        co_await (_showing = StartRoutine(Show(kSecondsForDeed)));
        SetNamed(trouble);
      }
      co_await Seconds(kBetweenLooks);
    }
  }

  /// The id of its text, by the name of its icon: "trouble-Burning" for "Ally Burning".
  std::string FindNewTrouble() const {
    for (const Ref<SceneObject>& icon : _troubles) {
      const std::string name = icon->Name(), text = "trouble-" + name.substr(name.rfind(' ') + 1);
      if (icon->FindChild("Look")->IsActiveSelf() && !IsNamed(text)) return text;
    }
    return {};
  }

  /// Until it could be read for that long. It makes way for what is more urgent, and comes back.
  Routine Show(float seconds) {
    while (seconds > 0) {
      const Ref<SceneObject> foot = GetFloorFoot();
      const bool hasPlace = (!foot || foot == _sign) &&
                            !_moreUrgent.Any([](const Ref<SceneObject>& hint) { return hint->IsActiveSelf(); });
      _sign->SetActive(hasPlace);
      if (hasPlace) seconds -= Time::Delta();
      co_await NextFrame();
    }
    _sign->SetActive(false);
  }

  void Word(const ModifierData& relic) {
    _picture->SetActive(true);
    _picture->ChangeSprite(relic.iconName);
    const char* color = "brass-light";
    for (const Ref<SceneObject>& strip : {_icons, _enemyIcons})
      for (const Ref<UIModIconOnBattleView>& icon : strip->FindAllBelow<UIModIconOnBattleView>()) {
        if (icon->Modifier().Get() != &relic) continue;
        icon->Find<Animator>()->SetTrigger("activated");
        if (strip == _enemyIcons) color = "bad";
      }
    _text->SetText(
        FormatPattern("<color={0}>{1}:</color> {2}", color, relic.ModifierName(), relic.ModifierDescription()));
  }

  Ref<ModifierData> FindNewTrait() const {
    for (const Ref<UIModIconOnBattleView>& icon : _enemyIcons->FindAllBelow<UIModIconOnBattleView>())
      if (icon->Modifier() && !IsNamed(NamedId(*icon->Modifier()))) return icon->Modifier();
    return {};
  }

  static Ref<ModifierData> FindNewDeed() {
    const std::string& reason = ProjectileDataView::LatestReason();
    const Ref<ModifierData> modifier = reason.empty() ? nullptr : ModifierExtension::GetModifier(reason);
    return modifier && !IsNamed(NamedId(*modifier)) ? modifier : nullptr;
  }

  Ref<SceneObject> _icons, _enemyIcons;  // the strips under the hearts
  Ref<SceneObject> _sign;
  Ref<AtlasPicker> _picture;
  Ref<Label> _text;
  List<Ref<SceneObject>> _troubles, _moreUrgent;

  Routine _telling, _showing;
};

DESCRIBE(RelicNames) {
  FIELDS(_icons, _enemyIcons, _sign, _picture, _text, _troubles, _moreUrgent);
  REQUIRED(_icons, _enemyIcons, _sign, _picture, _text);
  OPERATIONS(Begin);
}

}  // namespace gearlock
