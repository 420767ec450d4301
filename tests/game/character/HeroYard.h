#pragma once
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/gameplay/damage/DamageableComponent.h"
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
  void CountHits() {
    game.Get<DamageableComponent>("Dummy").SetOnDamageNumber([this](int damage) { hits.push_back(damage); });
  }
  std::vector<int> hits;
};

}  // namespace gearlock
