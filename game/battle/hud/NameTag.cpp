#include "engine/data/Text.h"
#include "engine/object/CopyName.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/battle/camera/BattleScreenLayout.h"
#include "game/battle/flight/ProjectileDataView.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/GrabableSet.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameFlagVariable.h"
#include "game/gameplay/grab/GrabableComponent.h"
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
/// read once.
class NameTag : public Component {
  ENGINE_CLASS(NameTag, Component)

 private:
  void OnStart() override {
    _id = OriginalName(GetObject().Parent()->Name());
    const std::string use = _id + "-use", text = GameTextManager::HasText(use) ? use : _id + "-name";
    if (IsNamed(_id) || !GameTextManager::HasText(text)) return SetActive(false);
    _name->SetText(text);
  }

  void OnUpdate() override {
    constexpr float kNear = 4.5f, kSecondsToRead = 4;
    const bool isSeen = Crew().Any([&](const Ref<CharacterView>& hero) {
      return hero->IsOwnedHere() && Distance(hero->Position(), GetObject().Parent()->Position()) < kNear;
    });
    _sign->SetActive(isSeen);
    if (isSeen) _seconds += Time::Delta();
    if (_seconds < kSecondsToRead) return;
    SetNamed(_id);
    SetActive(false);
  }

  void OnLateUpdate() override {
    if (!_sign->GetObject().IsActiveSelf()) return;
    const Camera& camera = *Camera::Main();
    if (HidesAnything(_offset, camera)) _offset = FreeOffset(camera);
    Find<CanvasGroup>()->alpha = HidesAnything(_offset, camera) ? 0.2f : 1;
    PlaceOverFloor(*_sign, GetObject().Parent()->Position() + _offset, camera);
  }

  /// Over the thing, beside it or below it.
  Vector3 FreeOffset(const Camera& camera) const {
    constexpr float kGap = 2, kBelow = 1.5f;
    const float unit = camera.WorldToViewportPoint(Vector3::Right()).x - camera.WorldToViewportPoint({}).x;
    const float aside = AreaOverFloor(*_sign, {}, camera).width / unit / 2 + kGap;
    for (const Vector3& offset : {kAbove, kAbove + Vector3::Right() * aside, kAbove + Vector3::Left() * aside,
                                  Vector3::Down() * kBelow, Vector3::Right() * aside, Vector3::Left() * aside})
      if (!HidesAnything(offset, camera)) return offset;
    return kAbove;
  }

  /// A hero, or what lies there to be picked up. What lies beyond the edges of the screen is hidden as well.
  bool HidesAnything(const Vector3& offset, const Camera& camera) const {
    constexpr Vector3 kMiddleOfPiece{0, 0.6f, 0}, kFeet{0, 0.5f, 0}, kFromHandsToFace{0, -1.3f, 0};
    const Rect area = AreaOverFloor(*_sign, GetObject().Parent()->Position() + offset, camera);
    const auto hides = [&](const Vector3& point) { return area.Contains(camera.WorldToViewportPoint(point).XY()); };
    return area.x < 0 || area.Max().x > 1 || Crew().Any([&](const Ref<CharacterView>& hero) {
      return hides(hero->Position() + kFeet) ||
             hides(hero->itemGrabber()->itemCarrySlot->Position() + kFromHandsToFace);
    }) || GlobalConstant::instance()->grabableOnGroudSet->items.Any([&](const Ref<GrabableComponent>& item) {
      return item && hides(item->Position() + kMiddleOfPiece);
    });
  }

  static constexpr Vector3 kAbove{0, 4, 0};

  Ref<Rectangle> _sign;
  Ref<GameTextLektReplacer> _name;

  std::string _id;
  float _seconds = 0;
  Vector3 _offset = kAbove;
};

DESCRIBE(NameTag) {
  REQUIRES(CanvasGroup);
  FIELDS(_sign, _name);
  REQUIRED(_sign, _name);
}

/// Tells of the relics and machines whose icons stand under the heart: one after the other, each in the first battle
/// that it is in. What a relic does is told once more when it first does it, and so is whatever else changes a shot's
/// damage and has its icon beside that. The opening's lessons have enough to say.
class RelicNames : public Component {
  ENGINE_CLASS(RelicNames, Component)

 public:
  void Begin() {
    _telling.Stop();
    if (IsEnabled()) _telling = StartRoutine(Tell());
  }

 private:
  static std::string NamedId(const ModifierData& relic) { return "icon_" + relic.Name(); }
  static std::string ToldId(const ModifierData& relic) { return "deed_" + relic.Name(); }

  Routine Tell() {
    constexpr float kSecondsForName = 4, kSecondsForDeed = 7, kBetweenLooks = 0.3f;
    if (TutorialExtension::IsInFirstTutorial()) co_return;
    const List<Ref<ModifierData>> relics = VariableGetter::GetAllyActiveModifier()->Modifiers();
    for (const Ref<ModifierData>& relic : relics) {
      if (relic->IsHidden() || IsNamed(NamedId(*relic))) continue;
      _picture->ChangeSprite(relic->iconName);
      _name->SetText(relic->ModifierName());
      _sign->SetActive(true);
      ShowUse(*relic);
      co_await Seconds(kSecondsForName);
      SetNamed(NamedId(*relic));
    }
    _sign->SetActive(false);
    _deed->SetActive(false);
    ProjectileDataView::LatestReason().clear();

    for (;;) {
      if (const Ref<ModifierData> relic = FindNewDeed()) {
        ShowUse(*relic);
        co_await Seconds(kSecondsForDeed);
        _deed->SetActive(false);
        SetNamed(ToldId(*relic));
      }
      co_await Seconds(kBetweenLooks);
    }
  }

  void ShowUse(const ModifierData& relic) {
    _does->SetText(
        FormatPattern("<color=brass-light>{0}:</color> {1}", relic.ModifierName(), relic.ModifierDescription()));
    _deed->SetActive(true);
  }

  Ref<ModifierData> FindNewDeed() const {
    if (const std::string& reason = ProjectileDataView::LatestReason(); !reason.empty())
      if (const auto modifier = ModifierExtension::GetModifier(reason); !IsNamed(ToldId(*modifier))) return modifier;
    for (const SceneObject* child : _icons->ChildObjects()) {
      const Ref<UIModIconOnBattleView> icon = child->Find<UIModIconOnBattleView>();
      if (!icon || !icon->IsActiveAndEnabled() || icon->Figures().activations == 0) continue;
      const Ref<ModifierData> relic = icon->Modifier();
      if (relic->Type() == ModifierType::Mod && !IsNamed(ToldId(*relic))) return relic;
    }
    return nullptr;
  }

  Ref<SceneObject> _sign, _deed;
  Ref<SceneObject> _icons;  // the strip under the heart
  Ref<AtlasPicker> _picture;
  Ref<Label> _name, _does;

  Routine _telling;
};

DESCRIBE(RelicNames) {
  FIELDS(_sign, _picture, _name, _icons, _deed, _does);
  REQUIRED(_sign, _picture, _name, _icons, _deed, _does);
  OPERATIONS(Begin);
}

}  // namespace gearlock
