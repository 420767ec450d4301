#pragma once
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/gameplay/damage/DamageableComponent.h"
#include "game/tank/scrap/ProjectileBlueprintController.h"
#include "game/tank/scrap/ProjectileBlueprintItemSet.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "tests/support/Yard.h"

namespace gearlock {

/// The yard, with what heroes take, feed and hit.
struct HeroYard : YardTest {
  /// Something to hit, in the cell below player 1, with two colliders.
  static constexpr const char* kDummy = R"({ "name": "Dummy", "position": [16.5, 0.5, 13.9], "components": {
    "BoxCollider": { "isTrigger": true }, "SphereCollider": { "isTrigger": true }, "DamageableComponent": {} } })";

  static void AddEffect(const std::string& name, double value) {
    BattleEffectVariable::Get()->AddEffect(name, name, value);
  }
  /// Its only recipe takes the types 0 and 1.
  void EnterBesideARecycler(int players = 1) {
    Enter(players, R"({ "template": "Tank/Recycler", "position": [25.5, 0, 25.5] })");
    const auto recipe = Make<ProjectileBluprintItem>();
    recipe->recipe = {0, 1};
    ProjectileBlueprintController::blueprintOnQueueSet()->AddItem(recipe);
  }
  /// `way`: from where player 1 begins.
  static Ref<GrabableComponent> Scrap(int type, const Vector3& way) {
    return ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(), Cell(5, 5) + way, type)
        ->compGrabable();
  }
  void CountHits() {
    game.Get<DamageableComponent>("Dummy").SetOnDamageNumber([this](int damage) { hits.push_back(damage); });
  }
  std::vector<int> hits;
};

}  // namespace gearlock
