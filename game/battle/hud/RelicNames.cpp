#include "engine/animation/Animator.h"
#include "engine/ui/Label.h"
#include "game/battle/camera/BattleScreenLayout.h"
#include "game/battle/flight/ProjectileDataView.h"
#include "game/battle/hud/RelicNews.h"
#include "game/core/observable/Variables.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/modifier/VariableModifiers.h"
#include "game/modifier/icons/UIModIconOnBattleView.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/tank/portals/Portal.h"
#include "game/tank/scrap/ProjectileCrafter.h"

namespace gearlock {

/// Tells of the relics and machines whose icons stand under the heart: one after the other, each once, while its icon
/// flashes. The versus screen has told of some already. Whatever else changes a shot's damage, and has its icon beside
/// that, is told as soon as it has. After a while without news, an icon under the enemy's heart has its turn, one in
/// each battle. What has not mattered yet waits until nothing flies, and makes way for what is on screen for the first
/// time: trouble, armour, a spawner that sleeps, an enemy shot that does more than fly ahead. The opening's lessons
/// have enough to say.
class RelicNames : public Component {
  ENGINE_CLASS(RelicNames, Component)

 public:
  void Begin() {
    _telling.Stop();
    _showing.Stop();
    ProjectileDataView::EnemysKinds().Clear();
    if (IsEnabled()) _telling = StartRoutine(Tell());
  }

 private:
  static constexpr float kSecondsToRead = 7, kSecondsToGlance = 4;

  Routine Tell() {
    constexpr float kUntilFirst = 1.5f, kBetweenLooks = 0.3f, kBetweenNews = 6, kWithoutNews = 20;
    if (TutorialExtension::IsInFirstTutorial()) co_return;
    co_await Seconds(kUntilFirst);
    ProjectileDataView::LatestReason().clear();

    double latestNews = Time::Now();
    for (bool isFirst = true, hasToldOfEnemy = false;;) {
      co_await TellOfTrouble();
      const double pause = Time::Now() - latestNews;
      Ref<ModifierData> news;
      if (isFirst || pause > kBetweenNews) news = FindNewDeed();
      if (!news && IsQuiet() && (isFirst || pause > kBetweenNews)) {
        news = FindNewRelic();
        if (!news && !hasToldOfEnemy && pause > kWithoutNews) hasToldOfEnemy = static_cast<bool>(news = FindNewTrait());
      }
      if (news) {
        Word(*news);
        co_await (_showing = StartRoutine(Show(kSecondsToGlance)));
        SetTold(*news);
        latestNews = Time::Now();
        isFirst = false;
      }
      co_await Seconds(kBetweenLooks);
    }
  }

  /// With their hands full, players read nothing.
  static bool IsQuiet() { return !ProjectileDataView::DoesAnyFly(); }

  Routine TellOfTrouble() {
    std::string trouble = FindNewTrouble(), text = GameTextManager::GetText(trouble);
    if (const Ref<ItemResourceData> shot = FindNewShot(); shot && trouble.empty()) {
      trouble = NamedId(*shot);
      text = FormatPattern("<color=bad>{0}:</color> {1}", shot->GetName(), shot->GetDescription());
    }
    if (trouble.empty()) co_return;
    _picture->SetActive(false);
    _text->SetText(text);
    co_await (_showing = StartRoutine(Show(kSecondsToRead)));
    SetNamed(trouble);
  }

  static std::string NamedId(const ItemResourceData& shot) { return "enemys_" + shot.GetID(); }
  Ref<ItemResourceData> FindNewShot() const {
    const int found = _trickyShots.FindIndex([](const Ref<ItemResourceData>& shot) {
      return ProjectileDataView::EnemysKinds().Contains(shot->GetID()) && !IsNamed(NamedId(*shot));
    });
    return found < 0 ? nullptr : _trickyShots[found];
  }

  /// The id of its text, by the name of its icon: "trouble-Burning" for "Ally Burning".
  std::string FindNewTrouble() const {
    constexpr const char *kArmor = "trouble-Armour", *kAsleep = "trouble-Asleep", *kPortal = "trouble-Portal";
    const auto isAsleep = [](const Ref<ProjectileCrafter>& spawner) { return spawner->IsAsleep(); };
    const auto isWorn = [](const Ref<Portal>& portal) { return portal && (portal->IsWarned() || portal->IsBroken()); };
    if (!IsNamed(kPortal) && Portal::activePortals->Any(isWorn)) return kPortal;
    for (const Ref<SceneObject>& icon : _troubles) {
      const std::string name = icon->Name(), text = "trouble-" + name.substr(name.rfind(' ') + 1);
      if (icon->FindChild("Look")->IsActiveSelf() && !IsNamed(text)) return text;
    }
    if (!IsNamed(kArmor) && TankData::GetTankArmor(true)->Value() > 0) return kArmor;
    if (!IsNamed(kAsleep) && ProjectileCrafter::ActiveProjectileCrafter().Any(isAsleep)) return kAsleep;
    return {};
  }

  /// Until it could be read, or for `least` seconds once there is trouble to tell of. It makes way for what is more
  /// urgent, and comes back.
  Routine Show(float least) {
    constexpr int kFramesBetweenLooks = 20;
    for (float shown = 0; shown < kSecondsToRead;) {
      const bool isLookDue = shown >= least && Time::FrameCount() % kFramesBetweenLooks == 0;
      if (isLookDue && (!FindNewTrouble().empty() || FindNewShot())) break;
      const Ref<SceneObject> foot = GetFloorFoot();
      const bool hasPlace = (!foot || foot == _sign) &&
                            !_moreUrgent.Any([](const Ref<SceneObject>& hint) { return hint->IsActiveSelf(); });
      _sign->SetActive(hasPlace);
      if (hasPlace) shown += Time::Delta();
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
    _text->SetText(WordsFor(relic, color));
  }

  static Ref<ModifierData> FindNewRelic() {
    for (const Ref<ModifierData>& relic : VariableGetter::GetAllyActiveModifier()->Modifiers())
      if (!relic->IsHidden() && IsNews(*relic) && !IsNamed(relic->Name())) return relic;
    return {};
  }

  Ref<ModifierData> FindNewTrait() const {
    for (const Ref<UIModIconOnBattleView>& icon : _enemyIcons->FindAllBelow<UIModIconOnBattleView>())
      if (icon->Modifier() && IsNews(*icon->Modifier())) return icon->Modifier();
    return {};
  }

  static Ref<ModifierData> FindNewDeed() {
    const std::string& reason = ProjectileDataView::LatestReason();
    const Ref<ModifierData> modifier = reason.empty() ? nullptr : ModifierExtension::GetModifier(reason);
    return modifier && IsNews(*modifier) ? modifier : nullptr;
  }

  Ref<SceneObject> _icons, _enemyIcons;  // the strips under the hearts
  Ref<SceneObject> _sign;
  Ref<AtlasPicker> _picture;
  Ref<Label> _text;
  List<Ref<SceneObject>> _troubles, _moreUrgent;
  List<Ref<ItemResourceData>> _trickyShots;

  Routine _telling, _showing;
};

DESCRIBE(RelicNames) {
  FIELDS(_icons, _enemyIcons, _sign, _picture, _text, _troubles, _moreUrgent, _trickyShots);
  REQUIRED(_icons, _enemyIcons, _sign, _picture, _text);
  OPERATIONS(Begin);
}

}  // namespace gearlock
