#pragma once
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/battle/strip/TankUIBattleView.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/TankBattleVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "tests/support/TestGame.h"

namespace gearlock {

/// The duel without floor, crew or strip: two tanks of 100 health, of which the enemy is weak to "T/Fire" and its
/// upgrade "T/Blaze", and resists "T/Frost". Its AI is prepared, but not started.
struct Arena : testing::Test {
  using Projectile = Ref<TankProjectileMidAirView>;

  Arena() {
    GameEventRelayer::OnRelay() += [this](const std::string& channel) { ++raised[channel]; };
    AssetStore::Current().AddData("T", R"({
      "Fire": { "class": "ItemResourceData", "projectileType": "Game/Projectiles/Elements/Fire", "upgradableInto": "T/Blaze" },
      "Blaze": { "class": "ItemResourceData", "upgradableFrom": "T/Fire" },
      "Frost": { "class": "ItemResourceData", "projectileType": "Game/Projectiles/Elements/Frost" },
      "Size": { "class": "TankClass", "_initialHealthPerSection": [[1, 194]], "_bonusHealthOnHardPerSection": [[1, 40]] },
      "Foe": { "class": "TankVariable", "_tankClass": "T/Size", "Weaknesses": ["T/Fire"], "Immunities": ["T/Frost"],
               "TankProjectiles": ["T/Fire", "T/Frost"] } })");
    TankData::GetEnemyTank()->SetTank(AssetStore::Load<TankVariable>("T/Foe"));
    game.Load(R"([{ "template": "Battle/Duel" }])");
    game.Step();
    TankData::GetTankMaxHealth(false)->SetValue(100);
    TankData::GetTankHealth(false)->SetValue(100);
    Raise("SceneCreated");
    Raise("StartCountdown1(...)");
  }

  static void Raise(const std::string& step) {
    VariableGetter::GetEventTrigger("Gameplay/Trigger_Gameplay_" + step)->Raise();
  }
  static int Health(bool isEnemy) { return TankData::GetTankHealth(isEnemy)->Value(); }
  static List<Projectile> InTheAir() {
    List<Projectile> alive = VariableGetter::GetOnAirProjectiles()->projectiles();
    alive.RemoveWhere([](const Projectile& projectile) { return projectile->IsDead(); });
    return alive;
  }

  /// One of the game's kinds, or of the test's own ("T/…"), with numbers that balancing doesn't change.
  static Shared<ItemResourceInstanceData> Shot(const std::string& kind, int damage, int durability = 1,
                                               float speed = 3) {
    const auto original =
        AssetStore::Load<ItemResourceData>(kind.starts_with("T/") ? kind : "Game/Projectiles/" + kind);
    const auto shot = Make<ItemResourceInstanceData>(original);
    const auto up = [](auto wanted, auto given) {
      return StackableEffectorAdditionMultiplicationPair::Create(static_cast<float>(wanted - given), 1, false);
    };
    shot->AddDamageEffector(up(damage, original->Damage()));
    shot->AddDurabilityEffector(up(durability, original->MidAirDamage()));
    shot->AddSpeedEffector(up(speed, original->AirSpeed()));
    return shot;
  }
  static Projectile Fire(const Shared<ItemResourceInstanceData>& shot, bool isFromEnemy, bool isTop = true) {
    shot->SetInitialAirShotDirection(isTop ? 0 : 1);
    return TankUIBattleView::instance->GenericTankFire(shot, isFromEnemy);
  }

  std::map<std::string, int> raised;
  TestGame game{WithContent()};
};

}  // namespace gearlock
