#pragma once
#include <optional>

#include "game/core/ui/BaseView.h"

namespace engine {
class Image;
class Label;
class Rectangle;
}  // namespace engine

namespace gearlock {

class AtlasPicker;

struct ProjectileNumbers {
  int damage = 0, durability = 0, mostDurability = 0;
  int harm = 0;  // the damage to the tank that it flies at, which may be weak to it
  bool isFromEnemy = false;
  bool meetsAnother = false;  // in its lane
  int advantage = 0;          // that its element gives it there
  int reserve = 0;            // what it breaks there beyond its own durability
  int stoppedBy = 0;          // once it has lost such a meeting: the other's toughness, and its own as durability
  bool isAbove = false;       // so that its label and another's don't cover each other
  std::string reason;         // why the damage isn't what shots of its kind do: a modifier's icon
  std::string enemysKind;     // the id of an enemy shot's kind
  bool operator==(const ProjectileNumbers&) const = default;
  ENGINE_STRUCT(ProjectileNumbers, damage, durability, mostDurability, harm, isFromEnemy, meetsAnother, advantage,
                reserve, stoppedBy, isAbove, reason, enemysKind)
};

class ProjectileDataModel : public IBaseModel {
 public:
  ProjectileDataModel(Ref<SceneObject> projectileTransform, Callback<ProjectileNumbers()> numbers)
      : ProjectileTransform(projectileTransform), Numbers(std::move(numbers)) {}

  Ref<SceneObject> ProjectileTransform;
  Callback<ProjectileNumbers()> Numbers;
};

/// The panel that follows a flying projectile with its damage, and while a player asks with its durability. It is the
/// projectile's sibling.
class ProjectileDataView : public View<ProjectileDataModel> {
  ENGINE_CLASS(ProjectileDataView, BaseView)

 public:
  /// For as long as the projectile lives. Then it goes back.
  static Ref<ProjectileDataView> Fetch(SceneObject& projectile, Callback<ProjectileNumbers()> numbers);
  static void GiveBack(Ref<ProjectileDataView> panel);
  /// The modifier whose icon has come up last beside a damage, by its id.
  static std::string& LatestReason() { return *_latestReason; }
  /// The kinds that the enemy has fired.
  static List<std::string>& EnemysKinds() { return *_enemysKinds; }
  /// Of either side.
  static bool DoesAnyFly() { return *_flying > 0; }
  static bool HasToSay(const ProjectileNumbers& numbers) { return numbers.mostDurability > 0; }
  /// Hides when there is nothing to say.
  void Show(bool isAskedFor);
  void Invalidate() override;

 private:
  void OnEnabled() override {
    ++*_flying;
    Invalidate();
  }
  void OnDisabled() override { --*_flying; }
  void OnLateUpdate() override { Invalidate(); }

  void FitDamagePlate();
  void Place(const ProjectileNumbers& numbers);
  static std::string Worth(const ProjectileNumbers& numbers);
  static std::string Toughness(const ProjectileNumbers& numbers);

  Ref<Rectangle> _panel;
  Ref<Image> _damagePlate;
  Color _crewsColor, _enemysColor;
  Ref<SceneObject> _durabilityPlate;
  Ref<AtlasPicker> _reason;
  Ref<Label> _damageInfo, _durabilityInfo;
  Ref<Image> _shieldFill;
  Ref<SceneObject> _defeat;  // whose shield was tougher
  Ref<Label> _defeatInfo;
  std::optional<ProjectileNumbers> _shown;
  bool _isAskedFor = false;

  static inline GameLocal<List<Ref<ProjectileDataView>>> _idle;  // made in earlier frames, each of which costs
  static inline GameLocal<int> _flying;
  static inline GameLocal<std::string> _latestReason;
  static inline GameLocal<List<std::string>> _enemysKinds;
};

}  // namespace gearlock
