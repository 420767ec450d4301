#include "engine/data/Text.h"
#include "engine/object/CopyName.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/battle/camera/BattleScreenLayout.h"
#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/GrabableSet.h"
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
    constexpr Vector3 kAbove{0, 4, 0}, kBelow{0, -1.5f, 0}, kFromHandsToFace{0, -1.3f, 0};
    if (!_sign->GetObject().IsActiveSelf()) return;
    const Camera& camera = *Camera::Main();
    PlaceOverFloor(*_sign, GetObject().Parent()->Position() + (_isBelow ? kBelow : kAbove), camera);
    if (!_isBelow) _isBelow = HidesAnything(camera);
    const bool coversFace = Crew().Any([&](const Ref<CharacterView>& hero) {
      const Vector3 face = hero->itemGrabber()->itemCarrySlot->Position() + kFromHandsToFace;
      return _sign->ContainsScreenPoint(camera.WorldToScreenPoint(face).XY());
    });
    Find<CanvasGroup>()->alpha = coversFace ? 0.2f : 1;
  }

  /// Of what lies there to be picked up.
  bool HidesAnything(const Camera& camera) const {
    constexpr Vector3 kMiddle{0, 0.6f, 0};
    return GlobalConstant::instance()->grabableOnGroudSet->items.Any([&](const Ref<GrabableComponent>& item) {
      return item && _sign->ContainsScreenPoint(camera.WorldToScreenPoint(item->Position() + kMiddle).XY());
    });
  }

  Ref<Rectangle> _sign;
  Ref<GameTextLektReplacer> _name;

  std::string _id;
  float _seconds = 0;
  bool _isBelow = false;
};

DESCRIBE(NameTag) {
  REQUIRES(CanvasGroup);
  FIELDS(_sign, _name);
  REQUIRED(_sign, _name);
}

/// Names the relics whose icons stand under the heart: one after the other, each in the first battle that it is in.
/// Tells what each does when it first does it, since nothing else shows why one shot hits harder than the next. The
/// opening's lessons have enough to say.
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
    constexpr float kSecondsForName = 3, kSecondsForDeed = 7, kBetweenLooks = 0.3f;
    if (TutorialExtension::IsInFirstTutorial()) co_return;
    const List<Ref<ModifierData>> relics = VariableGetter::GetAllyActiveModifier()->Modifiers();
    for (const Ref<ModifierData>& relic : relics) {
      if (relic->IsHidden() || IsNamed(NamedId(*relic))) continue;
      _picture->ChangeSprite(relic->iconName);
      _name->SetText(relic->ModifierName());
      _sign->SetActive(true);
      co_await Seconds(kSecondsForName);
      SetNamed(NamedId(*relic));
    }
    _sign->SetActive(false);

    for (;;) {
      if (const Ref<ModifierData> relic = FindNewDeed()) {
        _does->SetText(
            FormatPattern("<color=brass-light>{0}:</color> {1}", relic->ModifierName(), relic->ModifierDescription()));
        _deed->SetActive(true);
        co_await Seconds(kSecondsForDeed);
        _deed->SetActive(false);
        SetNamed(ToldId(*relic));
      }
      co_await Seconds(kBetweenLooks);
    }
  }

  Ref<ModifierData> FindNewDeed() const {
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
