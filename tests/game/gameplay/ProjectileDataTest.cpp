/*
 * Checks projectile kinds (ItemResourceData) and the single projectiles made from them
 * (ItemResourceInstanceData) against a small set of data. The fixture adds constants with
 * straight-line curves and a chain of kinds from A over B to C, so that the expected numbers can
 * be worked out by hand. A projectile starts from a kind, keeps its own working copy in
 * currentData and lays effectors over the numbers. Kinds loaded by id are shared within a test, so
 * a change to one is seen by later loads. Two tests do without the fixture: one ends its game
 * itself, the other goes through the game's content.
 */
#include "game/battle/TypedListeners.h"
#include "game/battle/buffs/TankBuff.h"
#include "game/battle/flight/TankProjectileState.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ItemResInstanceDataBankVar.h"
#include "game/data/registry/ProjectileAssetManager.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/gameplay/items/ProjectileType.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

struct ProjectileDataTest : testing::Test {
  ProjectileDataTest() {
    // Some entries are odd on purpose: A has a null debuff, a tier that no tier entry has and a
    // negative research price, while Rise and Fall lead to each other. The tests below rely on
    // these.
    AssetStore::Current().AddData("", R"({
      "GlobalConstant": { "class": "GlobalConstant", "FinalProjectileAttributeMultiplier": 2,
        "ProjectileSpeedCurve": [[0, 0], [10, 10]], "ProjectileSpeedValueMultiplier": 1,
        "ProjectileDurabilityCurve": [[0, 0], [10, 10]], "ProjectileDurabilityValueMultiplier": 2,
        "ProjectileDamageCurve": [[0, 0], [10, 10]], "ProjectileDamageValueMultiplier": 0.5,
        "ProjectileTierDatas": [ { "TierID": 0, "OptimalAttributeValue": 2, "BuyingPrice": 10, "ResearchPrice": 5 },
                                 { "TierID": 1, "OptimalAttributeValue": 6, "BuyingPrice": 20 } ] },
      "Burn": { "class": "TankBuff", "valueConst": 1, "opportunityValueMultiplier": 0.5 },
      "Red": { "class": "ItemResourceColor", "TintColor": "#f00" },
      "Fire": { "class": "ProjectileType", "ItemColor": "Red" },
      "Rise": { "class": "TankProjectileState", "transitions": [ { "targetTrueState": "Fall", "targetFalseState": "Hover" } ] },
      "Fall": { "class": "TankProjectileState", "transitions": [ { "targetTrueState": "Rise" } ] },
      "Hover": "TankProjectileState",
      "A": { "class": "ItemResourceData", "upgradableInto": "B", "debuffs": [null, "Burn"], "projectileType": "Fire",
        "_tier": 9, "_additionalResearchPrice": -8, "defaultState": "Rise",
        "_airSpeed": { "_floatStaticValue": 3 }, "_damage": { "_intStaticValue": 4 }, "_durability": { "_intStaticValue": 5 } },
      "B": { "class": "ItemResourceData", "upgradableFrom": "A", "upgradableInto": "C", "_tier": 1 },
      "C": { "class": "ItemResourceData", "upgradableFrom": "B" } })");
  }
  static Ref<ItemResourceData> Kind(const char* id) { return AssetStore::Load<ItemResourceData>(id); }
  static auto Effector(float addition, float factor, bool stacks = true) {
    return StackableEffectorAdditionMultiplicationPair::Create(addition, factor, stacks);
  }
  // Joins the names in list order, so one string comparison checks content, order and duplicates
  // together.
  template <class T>
  static std::string Names(const List<Ref<T>>& assets) {
    std::string names;
    for (const Ref<T>& asset : assets) names += asset->Name();
    return names;
  }

  TestGame game;
};

TEST_F(ProjectileDataTest, UpgradeChainsAreWalkedBothWaysAndARingEnds) {
  EXPECT_EQ(Kind("C")->Level(), 3);
  EXPECT_EQ(Kind("B")->GetMostBasicForm(), Kind("A"));
  EXPECT_EQ(Kind("A")->GetMostAdvanceForm(), Kind("C"));
  // The kind itself comes first, then those it was upgraded from, then those it leads to.
  EXPECT_EQ(Names(Kind("B")->GetAllLinkedItemData()), "BAC");
  EXPECT_FALSE(Kind("B")->IsTetrisable());
  // Rise leads to Fall and Hover, and Fall back to Rise; each state is listed once in spite of the
  // loop.
  EXPECT_EQ(Names(Kind("A")->GetAllProjectileStateUsed()), "RiseFallHover");

  // Closes a ring of B and C. B still names A as its origin, so the new link from C has no
  // matching link back.
  Kind("C")->upgradableInto = Kind("B");
  EXPECT_EQ(Names(Kind("A")->GetAllLinkedItemData()), "ABC");
  EXPECT_TRUE(Kind("C")->IsUpgradableToInvalid());
}

TEST_F(ProjectileDataTest, WorthGoesFromSumToProductWithTheRatios) {
  GlobalConstant& rules = *GlobalConstant::instance();
  // Speed scores 3, durability 10, damage 2; the debuff adds 1 and half of the doubled score of the first two.
  for (const auto& [ratio, value] : {std::pair{0.0f, 30 + 14.0f}, {1, 120 + 31}, {7, 120 + 31}}) {
    rules.MultiplicationRatioDurabilityWithSpeed = rules.MultiplicationRatioDamageWithDurabilityAndSpeed = ratio;
    EXPECT_NEAR(Kind("A")->GetProjectileValue(), value, 1e-3);
  }
  // The optimal values are 2 and 6, so 4 lies halfway and goes to the lower tier; just above it
  // the upper one is nearer.
  EXPECT_EQ(ItemResourceData::GetProjectileTier(4), 0);
  EXPECT_EQ(ItemResourceData::GetProjectileTier(4.1f), 1);
}

TEST_F(ProjectileDataTest, WhatIsMissingHasAStandIn) {
  EXPECT_EQ(Kind("B")->GetProjectileBuyPrice(), 20);
  // No tier has the ID 9, so the price is that of tier 0.
  EXPECT_EQ(Kind("A")->GetProjectileBuyPrice(), 10);
  // 5 for the tier and -8 on top would be -3; the price stops at 0.
  EXPECT_EQ(Kind("A")->ResearchPrice(), 0);
  EXPECT_EQ(Kind("A")->GetName(), "!notFound");
  EXPECT_EQ(AssetStore::Copy(Kind("A"))->GetID(), "A");
  // B has no projectile type and so no colour, and sorts before A.
  EXPECT_EQ(CompareByColor::Compare(Kind("B"), Kind("A")), -1);
  GlobalConstant::instance()->ProjectileTierDatas.Clear();
  EXPECT_EQ(Kind("A")->GetProjectileBuyPrice(), 0);
}

TEST_F(ProjectileDataTest, NumbersFollowTheSharedVariablesThatTheyAreLinkedTo) {
  const std::string folder = "TankBattle/ItemResourceData/ProjectileAttributeClass/Damage";
  AssetStore::Current().AddData(folder, R"({ "Heavy": { "class": "IntVariable", "_value": 4 },
                                             "Light": { "class": "IntVariable", "_value": 1 } })");
  // A has a damage of 4, which is the value of Heavy and not of Light, so it is linked to Heavy
  // and follows it to 9.
  Kind("A")->AutoFindAttributeClass();
  AssetStore::Load<IntVariable>(folder + "/Heavy")->SetValue(9);
  EXPECT_EQ(Kind("A")->Damage(), 9);
}

TEST_F(ProjectileDataTest, EffectorsAddFirstThenMultiply) {
  ItemResourceInstanceData shot(Kind("A"));
  shot.AddDamageEffector(Effector(2, 1.5f));
  shot.AddDamageEffector(Effector(0, 0.5f));
  // (4 + 2 + 0) * 1.5 * 0.5 is 4.5, which becomes the whole number 4.
  EXPECT_EQ(shot.Damage, 4);

  // Damage already taken stays taken: 2 of 5 are left, and adding 3 makes that 5 of 8.
  shot.ReduceCurrentDurability(3);
  shot.AddDurabilityEffector(Effector(3, 1));
  EXPECT_EQ(std::pair(shot.Durability, shot.MaxDurability), std::pair(5, 8));
  // The additions now sum to -7, which would leave -2; both numbers stop at 1.
  shot.AddDurabilityEffector(Effector(-10, 1));
  EXPECT_EQ(std::pair(shot.Durability, shot.MaxDurability), std::pair(1, 1));

  // The effector that doesn't stack counts once although it is added twice, so the speed is 3 + 1
  // = 4. The factor 0 of the other brings it down to the smallest speed, not to zero, and removing
  // that effector restores the 4.
  const auto once = Effector(1, 1, false), halt = Effector(0, 0);
  for (const auto& effector : {once, once, halt}) shot.AddSpeedEffector(effector);
  EXPECT_EQ(shot.Speed, 1e-5f);
  shot.RemoveSpeedEffector(halt);
  EXPECT_EQ(shot.Speed, 4);
}

TEST_F(ProjectileDataTest, AChangedProjectileKeepsItsEffectorsAndItsOrigin) {
  const auto shot = Make<ItemResourceInstanceData>(Kind("A"));
  shot->AddDamageEffector(Effector(2, 1));
  shot->ChangeTo(Kind("B"));
  // B gives no damage of its own, which counts as 1. The effector is kept but is left out of the
  // number until OnDataChange works it out again as 1 + 2.
  EXPECT_EQ(shot->Damage, 1);
  EXPECT_TRUE(shot->Debuffs.IsEmpty());
  shot->OnDataChange();
  EXPECT_EQ(shot->Damage, 3);
  // A projectile made from another starts at the kind that one began as, here A with 4, and
  // without its effectors.
  EXPECT_EQ(ItemResourceInstanceData(shot).Damage, 4);
}

TEST_F(ProjectileDataTest, TheFirstDurabilityEffectorBuildsOnTheKindAlone) {
  ItemResourceInstanceData shot(Kind("A"));
  shot.AddCurrentDurability(4);
  shot.AddDurabilityEffector(Effector(3, 1));
  // 5 + 3 from the kind; the 4 gained before are not carried over, whereas the loss in the
  // effector test above is.
  EXPECT_EQ(std::pair(shot.Durability, shot.MaxDurability), std::pair(8, 8));
}

TEST_F(ProjectileDataTest, WhatIsWrittenToAProjectilesDataReachesNoOther) {
  ItemResourceInstanceData card(Kind("A"));
  // Expects a blank working copy of this kind, writes to it and checks that the shared asset stays
  // blank. The second call for A also shows that a reset gives a fresh copy, without the earlier
  // "Imp".
  const auto scribble = [&](const char* id) {
    EXPECT_EQ(card.currentData->GetID(), id);
    EXPECT_EQ(card.currentData->SpawnedEnemyName, "");
    card.currentData->SpawnedEnemyName = "Imp";
    EXPECT_EQ(Kind(id)->SpawnedEnemyName, "");
  };
  scribble("A");
  card.ChangeTo(card.currentData->upgradableInto);
  scribble("B");
  card.ResetToInitialData();
  scribble("A");
}

TEST_F(ProjectileDataTest, AWorkingCopyGoesWithTheLastProjectileThatHoldsIt) {
  auto card = Make<ItemResourceInstanceData>(Kind("A"));
  // A Ref doesn't keep its target alive and turns false once that is gone, which is how this test
  // sees the copies go.
  const Ref<ItemResourceData> first = card->currentData;
  card->ChangeTo(Kind("B"));
  EXPECT_FALSE(first);

  const Ref<ItemResourceData> upgraded = card->currentData;
  auto shot = Make<ItemResourceInstanceData>(upgraded);
  const Ref<ItemResourceData> flying = shot->currentData;
  card = nullptr;
  game.Step();
  // The card is gone, yet the projectile built from its copy can still serve as the source of
  // another.
  EXPECT_EQ(ItemResourceInstanceData(shot).currentData->GetID(), "B");

  const Ref<ItemResourceData> asset = Kind("C");
  // Replacing the data drops the working copy that was there. The shared asset put in its place
  // outlives the projectile.
  shot->currentData = asset;
  EXPECT_FALSE(flying);
  shot = nullptr;
  EXPECT_FALSE(upgraded);
  EXPECT_TRUE(asset);
}

TEST(ProjectileLifeTest, ProjectilesMayGoOutsideTheirGameAtItsEndAndAfterIt) {
  auto game = std::make_unique<Game>();
  Shared<ItemResourceInstanceData> early, late;
  Ref<ItemResourceData> queued;
  game->Do([&] {
    const auto queue = AssetStore::Create<ItemResInstanceDataBankVar>();
    const auto kind = AssetStore::Create<ItemResourceData>();
    queue->AddNewProjectile(Make<ItemResourceInstanceData>(kind));
    queued = queue->Value().First()->currentData;
    early = Make<ItemResourceInstanceData>(kind);
    late = Make<ItemResourceInstanceData>(kind);
  });
  // The exchanged projectile lives until the end of this statement, so its data is gone by the
  // next line, even outside Game::Do.
  const Ref<ItemResourceData> dropped = std::exchange(early, nullptr)->currentData;
  EXPECT_FALSE(dropped);
  EXPECT_TRUE(queued);
  // The game takes the queue and the working copies with it. The projectile in late still exists
  // and is released after its game, holding an empty Ref.
  game.reset();
  EXPECT_FALSE(queued || late->currentData);
}

TEST_F(ProjectileDataTest, ABuffChannelRelaysTheBuffsName) {
  AssetStore::Current().AddData("", R"({ "Hit": "GameEventTankBuff", "Echo": "GameEventTankBuff" })");
  game.Load(R"([ { "components": { "GameEventListenerTankBuff": { "gameEvent": "Hit",
    "response": [ { "to": "asset:Echo", "call": "Raise" } ] } } } ])");
  std::string relayed;
  GameEventRelayer::OnRelay() += [&](std::string name) { relayed += name + " "; };
  AssetStore::Load<GameEventTankBuff>("Hit")->Raise(AssetStore::Load<TankBuff>("Burn"));
  // Every raise relays the name, the name with the buff, and the name again. Echo comes first
  // because the listener raises it while Hit is still being raised.
  EXPECT_EQ(relayed, "Echo Echo_Burn Echo Hit Hit_Burn Hit ");
}

TEST(ProjectileContentTest, EveryProjectileHasTextsPicturesARecipeAndASoundChain) {
  TestGame game(WithContent());
  const auto all = AssetStore::LoadFolder<ItemResourceData>("Game/Projectiles");
  // An empty folder would otherwise pass, as the loop would check nothing.
  ASSERT_FALSE(all.IsEmpty());
  for (const Ref<ItemResourceData>& kind : all) {
    if (kind->IsInfoHidden()) continue;  // nobody owns or meets these
    SCOPED_TRACE(kind->GetID());
    EXPECT_EQ(VariableGetter::GetProjectileDatabase()->Get(kind->GetID()), kind);
    EXPECT_TRUE(kind->IsNameValid() && kind->IsDescriptionValid());
    EXPECT_TRUE(ProjectileAssetManager::instance()->inTankProjectileAtlas->GetSprite(kind->TankSpriteName));
    EXPECT_TRUE(ProjectileAssetManager::instance()->midAirProjectileAtlas->GetSprite(kind->MidAirSpriteName));
    EXPECT_FALSE(kind->projectileType->secondaryIngridients.IsEmpty());
    EXPECT_FALSE(kind->IsUpgradableToInvalid() || kind->IsUpgradableFromInvalid());
  }
}

}  // namespace
}  // namespace gearlock
