#include "engine/physics/Collider.h"
#include "game/character/combat/Skill.h"
#include "game/enemy/attacks/PulseSpawner.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/props/HelpingHandReceiver.h"
#include "game/gameplay/props/ItemDispenserPushTrigger.h"
#include "game/gameplay/props/TankThrowableHazzard.h"
#include "tests/game/enemy/Deck.h"

namespace gearlock {

namespace {

struct SmallProps : Deck {
  template <class Prop>
  Ref<Prop> Place(const std::string& components, const Vector3& position) {
    const std::string path = "Test/Prop" + std::to_string(++count);
    AssetStore::Current().AddTemplate(path, R"({ "layer": "Pickupables", "components": { )" + components + " } }");
    return Copy(AssetStore::Load<Prop>(path), {.position = position});
  }

  int count = 0;
};

constexpr char kLooseBody[] = R"("Rigidbody": { "isKinematic": true }, "BoxCollider": { "center": [0, 0.5, 0] },
  "AirborneComponent": { "enabled": false },
  "GrabableComponent": { "_grabableType": "Game/Variable/Grabable/GrabableType_Tool" }, )";

TEST_F(SmallProps, APulseSpawnerHitsAHeroOnEveryBeatAndLeavesNoRings) {
  int warnings = 0;
  AssetStore::Current().AddData("Test", R"({ "WindUp": "GameEvent" })");
  AssetStore::Load<GameEvent>("Test/WindUp")->RegisterOnRaise([&] { ++warnings; });
  const auto spawner = Place<PulseSpawner>(R"("PulseSpawner": { "pulseAtk": "template:Enemy/Things/Pulse", "delay": 4,
    "_onWindUp": [{ "to": "asset:Test/WindUp", "call": "Raise" }],
    "pulseDamage": 4, "pulseKnockback": 1, "pulseMaxSize": 10, "pulseExpandDuration": 0.6, "layerMask": ["Player"] })",
                                           hero->Position() + Vector3(0, 0, -2));
  const auto isHit = [&] { return hero->IsInState("Staggered"); };
  EXPECT_FALSE(PlayUntil(isHit, 3.9f));
  EXPECT_TRUE(PlayUntil(isHit, 0.8f));
  Play(2.5f);
  EXPECT_EQ(spawner->GetObject().ChildCount(), 0);
  EXPECT_FALSE(isHit());
  EXPECT_TRUE(PlayUntil(isHit, 2));
  EXPECT_EQ(warnings, 2);
}

TEST_F(SmallProps, AThrownHazardHurtsOnlyWhomItIsMeantFor) {
  for (const bool hurtsEnemies : {false, true}) {
    const Ref<EnemyBehaviour> plant = Board("Stinkbloom");
    const auto hazard = Place<TankThrowableHazzard>(
        kLooseBody + fmt::format(R"("TankThrowableHazzard": {{ "isDamangeEnemy": {}, "isDestroyOnLanding": true }})",
                                 hurtsEnemies),
        plant->Position() + Vector3(5, 0, 0));
    AirborneComponent::ApplyTargetedToss(&hazard->GetObject(), plant->Position(), false);
    EXPECT_FALSE(hazard->Find<Collider>()->IsEnabled());
    ASSERT_TRUE(PlayUntil([&] { return !hazard; }, 3));
    EXPECT_EQ(plant->health->GetHealth() < plant->health->GetMaxHealth(), hurtsEnemies);
  }
}

TEST_F(SmallProps, AHazardKnocksAwayTheBeltThatItLandsOn) {
  const BeltHome home = BeltHome::OfAllBelts().Last();
  const auto hazard = Place<TankThrowableHazzard>(R"("TankThrowableHazzard": { "isTossConveyor": true })", {});
  hazard->ConveyorDamageOnLanding(home.belt->Position());
  Play(2);
  EXPECT_FALSE(home.IsInPlace());
}

TEST_F(SmallProps, ATossedReceiverRisesAndComesDownAgain) {
  const auto receiver = Place<HelpingHandReceiver>(kLooseBody + std::string(R"("HelpingHandReceiver": {})"),
                                                   hero->Position() + Vector3(-2.5f, 0, -4));
  EXPECT_TRUE(receiver->TossedUpward());
  EXPECT_TRUE(PlayUntil([&] { return receiver->Position().y > 1; }, 1));
  EXPECT_TRUE(PlayUntil([&] { return !receiver->Find<AirborneComponent>()->IsEnabled(); }, 4));
  EXPECT_NEAR(receiver->Position().y, 0, 0.4f);
}

TEST_F(SmallProps, APunchPushesAButtonOnce) {
  Place<ItemDispenserPushTrigger>(R"("BoxCollider": { "center": [0, 1, 0] }, "ItemDispenserPushTrigger": {
    "pushTrigger": "Game/EventTrigger/Gameplay/Trigger_Gameplay_Monster_Attack" })",
                                  hero->Position() + hero->rotatedTransform->Forward() * 1.6f);
  hero->TransitionFSM("Attack");
  Play(1);
  EXPECT_EQ(Raised("Monster_Attack"), 1);
}

TEST_F(SmallProps, AScarecrowHoldsUpAChaseUnlessChanceSparesIt) {
  for (const int chance : {1, 0}) {
    const Ref<EnemyBehaviour> mite = Board("Mite");
    ASSERT_TRUE(PlayUntil([&] { return mite->IsInState("Chasing"); }, 5));
    mite->movement->SetWalkmapAgentPos(hero->Position() + Vector3(-8, 0, -4));
    game.Load(fmt::format(R"([ {{ "template": "Props/Scarecrow", "position": [{}, 0, {}], "overrides": {{
      "Lure": {{ "components": {{ "EnemyAggroManipulator": {{ "playerRedirectionChance": {} }} }} }} }} }} ])",
                          mite->Position().x, mite->Position().z, chance));
    Play(0.1f);
    EXPECT_EQ(PlayUntil([&] { return mite->IsInState("Chasing"); }, 1.3f), chance == 1);
    mite->TryGetDamaged(100);
    Destroy(SceneManager::FindByName("Scarecrow"));
    Play(3);
  }
}

TEST_F(SmallProps, AStunningBulletPassesItsCasterAndHurtsTheFirstBoarder) {
  AssetStore::Current().AddTemplate("Test/Bullet",
                                    R"({ "components": { "SphereCollider": {}, "BasicProjectile": {} } })");
  const auto manager =
      Place<SkillCasterManager>(R"("SkillCasterManager": { "basicProjectile": "template:Test/Bullet" })", {});
  const Ref<EnemyBehaviour> bat = Board("Bat");
  hero->SetDirection((bat->Position() - hero->Position()).XZ().Normalized());
  manager->CastSkill(hero, {.effect = SkillEffect::stunning});
  Play(0.8f);
  EXPECT_EQ(bat->health->GetHealth(), bat->health->GetMaxHealth() - 3);
  EXPECT_EQ(manager->GetObject().ChildCount(), 0);

  const auto skill = Place<Skill>(R"("SkillProjectile": {})", {});
  skill->StartRoutine(skill->CastSkill(hero, {1, 0}));
  Play(0.3f);
  ASSERT_EQ(manager->GetObject().ChildCount(), 1);
  EXPECT_NEAR(manager->GetObject().Child(0)->Position().x, hero->Position().x + 3, 0.4f);
}

TEST_F(SmallProps, AVentJoltsWhenItTossesAPot) {
  const Vector3 place = hero->Position() + Vector3(0, 0, -6);
  const auto vent = Copy(AssetStore::Load<SceneObject>("Props/Vent"), {.position = place});
  const auto pot = Copy(AssetStore::Load<SceneObject>("Props/Pot"), {.position = place});
  const Ref<SceneObject> look = vent->FindChild("Look");
  const Vector3 atRest = look->LocalScale();
  EXPECT_TRUE(PlayUntil([&] { return look->LocalScale() != atRest; }, 5));
  EXPECT_TRUE(PlayUntil([&] { return pot->Position().y > 1; }, 2));
}

}  // namespace

}  // namespace gearlock
