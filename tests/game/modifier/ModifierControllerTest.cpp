// The rules of controllers and effect trees, with modifiers of the tests' own.
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/registry/FactionExtension.h"
#include "game/data/registry/MainMenuEventExtension.h"
#include "game/data/registry/StringsVariable.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableListStringInt.h"
#include "game/data/save/SaveGameProgression.h"
#include "game/modifier/MissionStageModifierReplacer.h"
#include "game/modifier/ModifierDataAutoLoader.h"
#include "game/modifier/VariableModifiers.h"
#include "game/modifier/effects/ValueSources.h"
#include "tests/game/modifier/ModifierSteps.h"

namespace gearlock {
namespace {

constexpr std::string_view kCoin =
    R"({ "class": "ModifierEffectAddInt", "_value": 1, "_intVariable": "Game/Variable/Gamestate/Variable_State_Money" })";

struct Modifiers : testing::Test, ModifierSteps {
  Modifiers() {
    game.Load(R"({ "objects": [{ "template": "Modifier/Loader" }] })");
    game.Step();
    MaxHealth().SetValue(40);
    Health().SetValue(40);
    Money().SetValue(0);
  }
  /// COIN stands for an effect that pays one coin.
  static void Define(const std::string& id, std::string_view fields) {
    AssetStore::Current().AddData("Game/Variable/Modifiers/Type", R"({ ")" + id + R"(": { "class": "ModifierData", )" +
                                                                      Replace(fields, "COIN", kCoin) + " } }");
  }
  static void AddNew(std::string_view fields) {
    Define("Test", fields);
    Add("Test");
  }
  static std::string Ids(const List<Ref<ModifierData>>& modifiers) {
    std::string ids;
    for (const auto& modifier : modifiers) ids += modifier->ID();
    return ids;
  }
  /// What each of so many shots pays.
  static std::string CoinsOfShots(int count) {
    std::string coins;
    for (int i = 0; i < count; ++i) {
      Money().SetValue(0);
      Fire("EmberShell");
      coins += std::to_string(Money().Value());
    }
    return coins;
  }

  TestGame game{WithContent()};
};

TEST_F(Modifiers, AHeldOneIsAddedOnceAndAOneTimeOneEachTime) {
  Define("Kept", R"("FirstTimeEffects": [COIN])");
  Define("Once", R"("OneTimeUse": true, "FirstTimeEffects": [COIN])");
  for (const char* id : {"Kept", "Kept", "Once", "Once"}) Add(id);
  EXPECT_EQ(Money().Value(), 3);
  EXPECT_EQ(Ids(Ally()->GetAllActiveModifier()), "Kept");
}

TEST_F(Modifiers, BothSidesRunAFactionsPowerAsTheirOwnAndHiddenShotsRunNothing) {
  Define("Power",
         R"("_type": "Level", "AllyShotEffects": [{ "class": "ModifierEffectTankArmorAdd", "_armorAdded": 2.9 }])");
  FactionExtension::GetAddModifierTrigger()->Raise("Power");
  Fire("EmberShell", VariableGetter::GetEventEnemyShoot());
  Fire("Beam");
  EXPECT_EQ(TankData::GetTankArmor(true)->Value(), 2);
  EXPECT_EQ(Armor().Value(), 0);

  Enemy()->ClearModifier();
  Fire("EmberShell");
  EXPECT_EQ(Armor().Value(), 2);
  Raise("BattleEnd");
  EXPECT_EQ(Ids(Ally()->GetAllActiveModifier()), "");
}

TEST_F(Modifiers, ALayoutCapsThePlayedCounts) {
  VariableGetter::GetPlayedStageModifier()->SetValue({{"A", 5}, {"B", 2}});
  AddNew(R"("IsChangeLayout": true)");
  EXPECT_EQ(VariableGetter::GetPlayedStageModifier()->Value(), (List<StringIntPair>{{"A", 3}, {"B", 2}}));
}

TEST_F(Modifiers, ARunBeginsWithTheBasketPaidAndTheMissionsModifierOnce) {
  Define("Bought", R"("_additionalStartingMissionPrice": 5)");
  Define("Given", R"("_type": "Mod")");
  Define("Studied", R"("_type": "Mod")");
  SaveGameProgression::Get()->SetLastResearchedRelic("Studied");
  AssetStore::Current().AddData("Test", R"({ "Tank": "TankVariable", "Mission": { "class": "MissionSingle",
      "Mission": { "_addModifier": "Game/Variable/Modifiers/Type/Given" } } })");
  VariableGetter::GetCurrentMission()->SetMissionData(AssetStore::Load<MissionSingle>("Test/Mission")->Mission);
  MoneyRegulator::GetStockedMoneyVariable()->SetValue(500);
  for (const char* id : {"Bought", "Grease"}) MainMenuEventExtension::GetRelicBasket()->Add(id);
  Add("Bought");  // left from an earlier run

  TankData::GetAllyTank()->SetTank(AssetStore::Load<TankVariable>("Test/Tank"));
  Add("Given");
  VariableGetter::GetAllyTankInitializedTrigger()->Raise();
  EXPECT_EQ(Ids(Ally()->GetAllActiveModifier()), "GivenStudiedBoughtGrease");
  EXPECT_EQ(SaveGameProgression::Get()->Data().LastResearchedRelic, "") << "it comes along once";
  const auto price = [](const char* id) { return ModifierData::LoadModifierByID(id)->StartingMissionPrice(); };
  EXPECT_EQ(MoneyRegulator::GetStockedMoneyVariable()->Value(), 500 - price("Bought") - price("Grease"));
  EXPECT_TRUE(MainMenuEventExtension::GetRelicBasket()->Values.IsEmpty());
}

TEST_F(Modifiers, ALessonTakenBetweenRunsUsesNothingUp) {
  Define("Bought", R"("_additionalStartingMissionPrice": 5)");
  MoneyRegulator::GetStockedMoneyVariable()->SetValue(500);
  MainMenuEventExtension::GetRelicBasket()->Add("Bought");
  SaveGameProgression::Get()->SetLastResearchedRelic("Grease");

  TutorialExtension::IsEnableTutorialVariable()->SetValue(true);
  TutorialExtension::GetPlayingTutorialVariable()->SetValue("Tutorial_Opening_1");
  TankData::GetAllyTank()->SetTank(TankVariable::DefaultTank());
  VariableGetter::GetAllyTankInitializedTrigger()->Raise();
  EXPECT_EQ(Ids(Ally()->GetAllActiveModifier()), "BeltSpeed");
  EXPECT_EQ(MoneyRegulator::GetStockedMoneyVariable()->Value(), 500);
  EXPECT_EQ(MainMenuEventExtension::GetRelicBasket()->Values, List<std::string>{"Bought"});
  EXPECT_EQ(SaveGameProgression::Get()->Data().LastResearchedRelic, "Grease");
}

TEST_F(Modifiers, AMissionsStageModifiersStandInForTheFactions) {
  for (const char* id : {"A", "B", "C"}) Define(id, R"("_type": "Level")");
  AssetStore::Current().AddData("Test", R"({ "Mission": { "class": "MissionSingle",
      "Mission": { "Biomes": [{ "_stageModifiersOnNormalEnemy": ["C"] }] } } })");
  VariableGetter::GetCurrentMission()->SetMissionData(AssetStore::Load<MissionSingle>("Test/Mission")->Mission);
  for (const char* id : {"A", "B"}) Ally()->AddFactionModifier(id);
  const auto replacer = Ally()->Find<MissionStageModifierReplacer>();

  for (const auto& [section, during] : {std::pair{0, "AB"}, {1, "C"}}) {
    VariableGetter::GetCurrentSectionID()->SetValue(section);
    replacer->ForceFactionModReplaceWithMissionMod();
    EXPECT_EQ(Ids(Enemy()->GetAllActiveModifier()), during);
    replacer->RevertFactionMod();
    EXPECT_EQ(Ids(Enemy()->GetAllActiveModifier()), "AB");
  }
}

TEST_F(Modifiers, ACountRunsThePlaceThatItHasComeTo) {
  const struct {
    const char *fields, *coins;
  } cases[] = {
      {R"("_executeEveryFactorOf": 3)", "1101101"},
      {R"("_executeEveryFactorOf": 3, "_isHaveUsageLimit": true, "_maximumUsageTimes": 4)", "1101000"},
      {R"("_executeEveryFactorOf": 2, "_isEffectStacking": true)", "0112233"},
      {R"("_executeEveryFactorOf": 2, "_isEffectStacking": true, "_maximumStack": 2)", "0112222"},
      {R"("_executeEveryFactorOf": 0)", "0000000"},
  };
  for (const auto& [fields, coins] : cases) {
    Define(coins, std::string(R"("AllyShotEffects": [{ "class": "ModifierEffectCount", )") + fields +
                      R"(, "_appliedEffectPerCount": [{ "_list": [COIN] }, { "_list": [COIN] }] }])");
    Add(coins);
    EXPECT_EQ(CoinsOfShots(7), coins);
    Remove(coins);
  }
}

TEST_F(Modifiers, AListenerRunsOnceAStackAndGoesWholeAtItsLimitOrTheBattlesEnd) {
  AddNew(R"("AllyGetShotEffects": [{ "class": "ModifierEffectListenerOnTankShoot", "isAutoDestroy": true,
      "_isClearOnBattleEnd": true, "effectAppliedOnSignal": [COIN] }])");
  const auto getHit = [] { Fire("Trash", VariableGetter::GetEventTankAllyGetShot()); };
  getHit();
  EXPECT_EQ(CoinsOfShots(2), "10");
  getHit();
  getHit();
  EXPECT_EQ(CoinsOfShots(2), "20");
  getHit();
  Raise("BattleEnd");
  EXPECT_EQ(CoinsOfShots(1), "0");
  getHit();
  Remove("Test");
  EXPECT_EQ(CoinsOfShots(1), "0");
}

TEST_F(Modifiers, AConditionOnAVariableAppliesAndRemovesOnceForEachChange) {
  AddNew(R"("FirstTimeEffects": [{ "class": "ModifierEffectAddListenerValueChanged",
      "_onPlayerValue": "Game/Variable/Tank Battle/AllyTankHealth", "effectAppliedOnSignal": [
        { "class": "ModifierEffectConditionTankHealthPercentage", "_maxHealthPercentage": 0.5, "_isValueChangeOnMet": true,
          "_effectApplied": [COIN, { "class": "ModifierEffectBuffDebuffEffect", "_buffID": "Rage", "_value": 2 }] } ] }])");
  const struct {
    int health, coins, rage;
  } steps[] = {{21, 0, 0}, {20, 1, 2}, {5, 1, 2}, {30, 1, 0}, {10, 2, 2}, {40, 2, 0}};
  for (const auto& [health, coins, rage] : steps) {
    Health().SetValue(health);
    EXPECT_EQ(Money().Value(), coins) << health;
    EXPECT_EQ(BattleEffectVariable::Get()->GetValueSum("Rage"), rage) << health;
  }
  Remove("Test");
  Health().SetValue(1);
  EXPECT_EQ(Money().Value(), 2);
}

TEST_F(Modifiers, AShotThatBringsShotsEndsWithinItsFrame) {
  AddNew(R"("AllyShotEffects": [COIN, { "class": "ModifierEffectBonusShot" }])");
  EXPECT_EQ(CoinsOfShots(1), "32");
  EXPECT_EQ(CoinsOfShots(1), "1");
  game.Step();
  EXPECT_EQ(CoinsOfShots(1), "32");
}

TEST_F(Modifiers, ShotsLeaveNoEffectorsBehind) {
  AddNew(R"("AllyShotEffects": [{ "class": "ModifierEffectPowerUpShot", "_additionDamage": 1 },
                                { "class": "ModifierEffectPowerUpShot", "_additionDamage": 1 }])");
  EXPECT_EQ(Fire("EmberShell")->Damage, Kind("EmberShell")->Damage() + 2);
  game.Step(2);
  const int assets = AssetStore::Current().Count();
  CoinsOfShots(50);
  game.Step(2);
  EXPECT_EQ(AssetStore::Current().Count(), assets);
}

TEST_F(Modifiers, NumbersAreRoundedLimitedAndRestored) {
  const struct {
    const char* effect;
    int added, removed;  // the health, from 30 of 40
  } cases[] = {
      {R"(AddInt", "_value": 2.5, "_intVariable": HEALTH)", 32, 32},
      {R"(AddInt", "_value": 3e9, "_intVariable": HEALTH)", 2147483647, 2147483647},
      {R"(SetIntByPercentage", "_value": 0.25, "_intVariable": HEALTH)", 8, 32},
      {R"(SetIntByPercentage", "_value": 0, "_intVariable": HEALTH)", 0, 0},
      {R"(SetIntByPercentageAccumulate", "_value": 0.5, "_intVariable": HEALTH)", 15, 30},
      {R"(AddIntOnKillMonster", "_healValue": 3, "_healthVariable": HEALTH)", 33, 33},
      {R"(AddIntPercentageOnKillMonster", "_healValue": 0.2, "_healthVariable": HEALTH,
          "_healthMaxVariable": "Game/Variable/Tank Battle/AllyTankMaxHealth")",
       38, 38},
      {R"(TankHealthAdd", "_healthAdded": -50)", 1, 1},
      {R"(TankHealthAdd", "_healthAdded": 50)", 40, 40},
      {R"(TankMaxHealthAdd", "_maxHealthAdded": -15)", 25, 25},
      {R"(TankHealthAdd", "_healthAdded": { "getter": { "class": "ModifierEffectFloatValueTankHealth" }, "scaler": 2,
          "roundingMethod": "round", "scalerAfterRounding": -3 })",
       24, 24},
  };
  int number = 0;
  for (const auto& [effect, added, removed] : cases) {
    MaxHealth().SetValue(40);
    Health().SetValue(30);
    const std::string id = "Case" + std::to_string(++number);
    Define(id, R"("FirstTimeEffects": [{ "class": "ModifierEffect)" +
                   Replace(effect, "HEALTH", R"("Game/Variable/Tank Battle/AllyTankHealth")") + " }]");
    Add(id);
    EXPECT_EQ(Health().Value(), added) << effect;
    Remove(id);
    EXPECT_EQ(Health().Value(), removed) << effect;
  }
}

TEST_F(Modifiers, ThePlainPowerUpsStrengthenEveryShot) {
  for (const std::string name :
       {"FirstShot", "PowerShotByKillMonster", "PowerShotByMonsterCount", "PowerShotByPercentage", "PowerShotOnDebuff",
        "PowerUpShotByHealth", "PowerUpShotHealthFull", "TrashPowerShotByMonsterCount"}) {
    Define(name, R"("AllyShotEffects": [{ "_additionDamage": 3, "class": "ModifierEffect)" + name + R"(" }])");
    Add(name);
    for (int shot = 0; shot < 2; ++shot)
      EXPECT_EQ(Fire("EmberShell")->Damage, Kind("EmberShell")->Damage() + 3) << name;
    Remove(name);
  }
}

TEST_F(Modifiers, TheValueOfBattleEffectsIsThatOfTheAskingSide) {
  AssetStore::Current().AddData("Test", R"({
    "Sum": { "class": "ModifierEffectFloatValueBuffDebuff", "_variableName": "{0} Luck" },
    "Product": { "class": "ModifierEffectFloatValueBuffDebuff", "_variableName": "{0} Luck", "isValueMultiplied": true,
                 "_isValueFromSelf": false } })");
  BattleEffectVariable::Get()->AddEffect("a", "Ally Luck", 2);
  BattleEffectVariable::Get()->AddEffect("b", "Ally Luck", 3);
  const auto value = AssetStore::Load<ModifierEffectFloatValueBuffDebuff>("Test/Sum");
  EXPECT_EQ(value->GetValue(Ally()), 5);
  EXPECT_EQ(value->GetValue(Enemy()), 0);
  EXPECT_EQ(AssetStore::Load<ModifierEffectFloatValueBuffDebuff>("Test/Product")->GetValue(Enemy()), 6);
}

TEST_F(Modifiers, TheAutoLoaderAddsWhatFitsAndIsNotListedYet) {
  AssetStore::Current().AddData("Test", R"({ "List": "StringsVariable", "Loader": { "class": "ModifierDataAutoLoader",
    "resultingList": "Test/List", "path": "Game/Variable/Modifiers/Type", "specificTypeOnly": true } })");
  const auto list = AssetStore::Load<StringsVariable>("Test/List");
  list->Add("Upgrader");
  AssetStore::Load<ModifierDataAutoLoader>("Test/Loader")->Scan();
  EXPECT_EQ(std::ranges::count(list->Values, "Upgrader"), 1);
  EXPECT_TRUE(list->Exist("Splitter"));
  EXPECT_FALSE(list->Exist("SpringBoots"));
}

}  // namespace
}  // namespace gearlock
