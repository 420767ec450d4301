// The modifiers that the game ships, in the real scene: each does what its description says.
#include "game/battle/ai/TankAIPattern.h"
#include "game/battle/ai/TankAIVar.h"
#include "game/battle/buffs/TankBuffController.h"
#include "game/battle/combo/ComboExtension.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/core/util/RandomItem.h"
#include "game/data/definitions/DifficultyVariable.h"
#include "game/data/registry/EnemySet.h"
#include "game/data/registry/FactionExtension.h"
#include "game/data/registry/GameEconomySetting.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/ProjectileScrapSet.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/modifier/icons/UIModIconOnBattleView.h"
#include "game/tank/belts/BeltSystemManagerSetting.h"
#include "game/tank/belts/ConveyorBeltSet.h"
#include "game/tank/scrap/ProjectileCrafter.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "tests/game/modifier/ModifiersInBattle.h"
#include "tests/support/ScriptedCrew.h"

namespace gearlock {
namespace {

TEST_F(ModifiersInBattle, RelicsAddDamageWhenTheySayAndNoLongerOnceTheyAreGone) {
  Start();
  Enemy()->RemoveAllModifierCategory(ModifierType::AIMod);  // with it, every fifth shot would add some
  const auto nothing = [] {};
  const auto hit = [] { Fire("Trash", VariableGetter::GetEventTankAllyGetShot()); };
  // A row holds the bonus right after the modifier is added, a change to the battle, and the bonus
  // after that change. Flywheel, for example, gives 0 at first and 2 once the combo count is 6.
  // The rows run in order in one battle and their changes are not undone, so a new row has to
  // reckon with the coins, health, scrap and combo that earlier rows have left.
  const struct {
    const char *id, *kind;
    int before;
    std::function<void()> change;
    int after;
  } cases[] = {
      {"Kindling", "EmberShell", 1, nothing, 1},
      {"Kindling", "IceSpike", 0, nothing, 0},
      {"LiveWire", "SparkCell", 1, nothing, 1},
      {"Venom", "Creeper", 2, nothing, 2},
      {"Venom", "IceSpike", 0, nothing, 0},
      {"Underdog", "IceSpike", 1, nothing, 1},
      {"Underdog", "Glacier", 0, nothing, 0},
      {"Modifier_Forge", "EmberShell", 2, nothing, 2},
      {"LoneWolf", "Trash", 2, nothing, 2},
      {"Compost", "Trash", 1,
       [] {
         // With the one that Bonus fires itself, seven shots follow the first measurement, and
         // they lift the bonus from 1 to 4.
         for (int i = 0; i < 6; ++i) Fire("Trash");
       },
       4},
      {"Grudge", "Trash", 0, [&] { hit(), hit(); }, 4},
      {"Opener", "Wisp", 0, [] { Ally()->OnBattleStart(); }, Kind("Wisp")->Damage()},
      {"SlamDunk", "Wisp", Kind("Wisp")->Damage(), nothing, Kind("Wisp")->Damage()},
      {"Flywheel", "Trash", 0, [] { ComboExtension::GetComboCountVariable()->SetValue(6); }, 2},
      {"BatteringRam", "Trash", 0, [] { Armor().SetValue(14); }, 2},
      {"HighGround", "Trash", 1, [] { TankData::GetTankAllyAimUpVar()->SetValue(false); }, 0},
      {"Stoker", "Trash", 0, [] { TankBuffController::TryAddBuff(LoadData<TankBuff>("Buffs/Burn"), false); }, 2},
      {"LuckyFive", "Trash", 0, [] { Money().SetValue(15); }, 2},
      {"Desperation", "Trash", 1, [] { Health().SetValue(12); }, 3},
      {"Hoarder", "Trash", 0,
       [] {
         for (int i = 0; i < 6; ++i) NewScrap();
       },
       3},
      {"Avarice", "Piledriver", -5, [] { Money().SetValue(65); }, 5},
      {"Crescendo", "Piledriver", -8, nothing, -6},
      {"Crescendo", "Piledriver", -8, [] { Ally()->OnBattleStart(); }, -8},
      {"Adrenaline", "Trash", 0, [&] { Board(), Board(); }, 2},
  };
  // HighGround needs the aim to be up for its first measurement; its own row then lowers it, and
  // the bonus falls from 1 to 0.
  TankData::GetTankAllyAimUpVar()->SetValue(true);
  // Starting without coins keeps LuckyFive at 0 until its row sets 15. Those coins are still there
  // when Avarice is first measured at -5; 50 more bring it to 5.
  Money().SetValue(0);
  for (const auto& [id, kind, before, change, after] : cases) {
    Add(id);
    // Three measurements per row: with the modifier, after the change, and after its removal, when
    // nothing may be left of the bonus even though the change still stands.
    EXPECT_EQ(Bonus(kind), before) << id;
    change();
    EXPECT_EQ(Bonus(kind), after) << id;
    Remove(id);
    EXPECT_EQ(Bonus(kind), 0) << id;
  }
  Money().SetValue(0);
  Add("Avarice");
  EXPECT_EQ(Fire("Trash")->Speed, Kind("Trash")->AirSpeed());  // shots that stood still would wall the tank in
  Remove("Avarice");
  Add("Scrapyard");
  // The scrap is counted rather than written as a number, since earlier rows have spawned some.
  // Six pieces would give 3 * 6 - 10 = 8.
  EXPECT_EQ(Bonus("Piledriver"), 3 * ProjectileScrapSet::Variable()->ScrapCount() - 10);
}

TEST_F(ModifiersInBattle, BothTanksHitHarderAfterEveryFifthShot) {
  Start();
  for (const auto& tank : {VariableGetter::GetEventAllyShoot(), VariableGetter::GetEventEnemyShoot()}) {
    for (int i = 0; i < 4; ++i) EXPECT_EQ(Fire("Piledriver", tank)->Damage, 10);
    const int fifth = Fire("Piledriver", tank)->Damage;
    EXPECT_GT(fifth, 9);
    // Shots six to nine match the fifth, so the bonus stays between steps instead of marking the
    // fifth shot alone.
    for (int i = 0; i < 4; ++i) EXPECT_EQ(Fire("Piledriver", tank)->Damage, fifth);
    // Nine shots are out by now and these make twenty. The next one is the 21st, with the steps of
    // the 10th, 15th and 20th behind it, hence more than 2 above the fifth.
    for (int i = 0; i < 11; ++i) Fire("Piledriver", tank);
    EXPECT_GT(Fire("Piledriver", tank)->Damage, fifth + 2);
  }
}

TEST_F(ModifiersInBattle, EnemiesHitHarderAsTheCampaignGoesOn) {
  const auto won = SaveGameExtension::GetCompletedMission();
  won->Unlock("MQ-ScrapRun", true);  // no part of it
  for (const auto& [missions, bonus] : {std::pair(2, 0), {3, 1}, {6, 3}}) {
    // The entry unlocked above is counted too, so the loop stops at one more than the number of
    // missions: for 2 it adds "Won 1" and "Won 2" and ends at three entries. The cases must rise,
    // because entries are only ever added.
    while (won->PlaythroughData.Count() <= missions)
      won->Unlock(fmt::format("Won {}", won->PlaythroughData.Count()), true);
    Start();
    game.Step(2);
    EXPECT_EQ(Fire("Trash", VariableGetter::GetEventEnemyShoot())->Damage, Kind("Trash")->Damage() + bonus) << missions;
  }
}

TEST_F(ModifiersInBattle, LaterEnemiesFireHarderShotsAtACrewThatIsNearlyWhole) {
  Start();
  Enemy()->RemoveAllModifierCategory(ModifierType::AIMod);
  VariableGetter::GetEnemySetModifierTrigger()->Raise("WakeUpCall");
  const auto shot = [&](int health) {
    Health().SetValue(health);
    const Shot fired = Fire("Piledriver", VariableGetter::GetEventEnemyShoot());
    return std::pair(fired->Damage, fired->Durability);
  };
  // Only the crew's health differs between the two shots, 30 and then 50 out of 50, so any gain
  // comes from that.
  const auto usual = shot(30), harder = shot(50);
  EXPECT_GT(harder.first, usual.first);
  EXPECT_GT(harder.second, usual.second);
}

TEST_F(ModifiersInBattle, RelicsChangeShotsInFlight) {
  Start({"Permafrost", "ThornCoat", "Modifier_Tailwind", "Convoy", "Jam"});
  EXPECT_EQ(Fire("IceSpike")->Durability, Kind("IceSpike")->MidAirDamage() + 2);
  const Shot thorn = Fire("ThornBall");
  game.Step(2);
  EXPECT_TRUE(thorn->IsDivineShield);
  EXPECT_EQ(thorn->Damage, Kind("ThornBall")->Damage() + 1);
  EXPECT_FLOAT_EQ(thorn->Speed, Kind("ThornBall")->AirSpeed() * 1.3f);
  for (int i = 0; i < 3; ++i) Fire("Trash");
  // Five shots have been fired so far, the IceSpike, the ThornBall and three of Trash, yet only
  // three may still be alive while Jam is held.
  EXPECT_EQ(InFlight(), 3);

  Remove("Jam");
  Add("Metronome");
  for (int i = 0; i < 5; ++i) Fire("Trash");
  // Three shots are left from before, and five more become six because Metronome adds a twin. Just
  // one of all these may start in direction 1, and that is the twin.
  EXPECT_EQ(InFlight(), 3 + 6);
  const auto& shots = VariableGetter::GetOnAirProjectiles()->projectiles();
  const auto isBelow = [](const auto& shot) { return shot->data->StartDirection == 1; };
  EXPECT_EQ(std::ranges::count_if(shots, isBelow), 1) << "the twin takes the other lane";
}

TEST_F(ModifiersInBattle, BothSeedsOfAPodAreShotsToRelicsAndPowers) {
  Start({"Avarice", "Desperation", "ThornCoat"}, "Modifier_Tailwind");
  Money().SetValue(90);
  const Shot pod = Fire("SeedPod");
  EXPECT_GT(pod->Damage, Kind("SeedPod")->Damage());
  // Two seconds are enough for the pod to split, after which the list must hold the two seeds and
  // nothing else.
  game.StepSeconds(2);
  const auto& seeds = VariableGetter::GetOnAirProjectiles()->projectiles();
  ASSERT_EQ(seeds.Count(), 2);
  for (const auto& seed : seeds) {
    // The seeds must equal the changed pod, not the plain kind: they carry the same bonus and
    // speed, neither without the modifiers nor with them applied a second time.
    EXPECT_EQ(seed->data->Damage, pod->Damage);
    EXPECT_FLOAT_EQ(seed->data->Speed, pod->Speed);
    EXPECT_TRUE(seed->data->IsDivineShield);
  }
}

TEST_F(ModifiersInBattle, RelicsOfTheHullHealAndShield) {
  Start({"Rivets", "Plating", "HotCocoa", "PatchKit", "ThreeOfAKind", "Magnet", "LastStand", "CleanRun"});
  EXPECT_EQ(MaxHealth().Value(), 58);
  // The maximum grows by 8, from 50 to 58, and health grows with it from 30 to 38; another 7 make
  // 45.
  EXPECT_EQ(Health().Value(), 38 + 7);
  const int armor = Armor().Value();
  EXPECT_EQ(armor, 5);
  for (int i = 0; i < 6; ++i) NewScrap();
  EXPECT_EQ(Armor().Value(), armor + 1);
  // Three kinds are fired twice each, and health goes from 45 to 51.
  for (const char* kind : {"EmberShell", "EmberShell", "IceSpike", "IceSpike", "Glacier", "Glacier"}) Fire(kind);
  EXPECT_EQ(Health().Value(), 51);

  // Measured before the crew is hit, because the hit ends the faster belts: what was 1.4 becomes
  // 1.
  const float clean = BeltSpeed();
  Add("BareHull");
  EXPECT_EQ(Harm(false), 4);
  const float plain = BeltSpeed();
  EXPECT_FLOAT_EQ(clean, plain * 1.4f);
  // At 20 health the belts run at 1.5 times the plain speed. The end of the battle then heals 4,
  // and at 24 the speed is plain again.
  Health().SetValue(20);
  EXPECT_FLOAT_EQ(BeltSpeed(), plain * 1.5f);
  Ally()->OnBattleEnd();
  EXPECT_EQ(Health().Value(), 24);
  EXPECT_FLOAT_EQ(BeltSpeed(), plain);

  // Two shots of one kind and the end of a battle, both tried above as ways to heal, must do
  // nothing at 0 health.
  Health().SetValue(0);
  for (int i = 0; i < 2; ++i) Fire("EmberShell");
  Ally()->OnBattleEnd();
  EXPECT_EQ(Health().Value(), 0) << "a wreck stays one";
}

TEST_F(ModifiersInBattle, RelicsAndCursesChangeTheRun) {
  Start();
  const Ref<ItemResDataBankVar> bank = VariableGetter::GetCurrentCurrentProjectileBank();
  // The bank is set before the modifiers are added, since they work on what it holds at that
  // moment: four kinds become five, and none of them can be upgraded further.
  bank->CreateNew({Kind("IceSpike"), Kind("Wisp"), Kind("SparkCell"), Kind("IceSpike")});
  Money().SetValue(100);
  for (const char* id : {"Overhaul", "SpringClean", "SpareShells", "Windfall", "24", "LeakyPurse", "Scavenger"})
    Add(id);
  EXPECT_EQ(bank->Value().Count(), 5);
  EXPECT_FALSE(bank->Value().Any([](const auto& kind) { return static_cast<bool>(kind->upgradableInto); }));
  EXPECT_EQ(Health().Value(), 35);
  EXPECT_EQ(Ally()->OwnFallbackProjectileID(), "ThornBall");
  Ally()->OnBattleEnd();
  // The 100 coins set above have become 135 by now.
  EXPECT_EQ(Money().Value(), 135);
  // Coins are set anew so that the effect of the removal stands alone: 35 become 50.
  Money().SetValue(35);
  Remove("LeakyPurse");
  EXPECT_EQ(Money().Value(), 50);

  Add("Tinder");
  const auto burn = LoadData<TankBuff>("Buffs/Burn");
  Fire("Trash");
  EXPECT_EQ(TankBuffController::IsBuffApplied(burn, true), 0);
  // The first shot sets nothing alight while the belts are whole. One broken belt is enough for
  // the next shot to do so.
  VariableGetter::GetAllConveyorBeltSet()->GetRandomConveyor()->ForceBreak();
  Fire("Trash");
  EXPECT_EQ(TankBuffController::IsBuffApplied(burn, true), 1);
}

TEST_F(ModifiersInBattle, AScavengerChangesNoShotOfAnEnemy) {
  // With a kind that is in no enemy's list, a pattern that picked up the override would fail the
  // check below.
  ModifierController::FailedItemIDOverrideVariable()->SetValue("Wisp");  // which no enemy fires
  for (const Ref<TankVariable>& tank : AssetStore::LoadFolder<TankVariable>("Game/Variable/Tank")) {
    for (const TankAI& entry : tank->AI) {
      // The tank's own projectiles are handed to its AI before the patterns are read, so the
      // patterns are checked with the list they are given in battle.
      entry.AIVariable()->SetProjectiles(tank->TankProjectiles);
      for (const auto& pattern : entry.AIVariable()->GetAllPattern())
        for (const auto& shot : pattern->GetProjectiles())
          EXPECT_TRUE(tank->TankProjectiles.Contains(shot)) << tank->Name() << ": " << shot->Name();
    }
  }
}

TEST_F(ModifiersInBattle, BoardersPayAndGrow) {
  Start({"Bounty", "Vendetta", "Shrapnel", "EssenceLaser"});
  // One boarder's death pays one coin here, so 29 become 30.
  Money().SetValue(29);
  const Ref<EnemyBehaviour> other = Board(), mite = Board();
  const int health = mite->health->GetHealth();
  Fire("Trash");
  // The loss is summed over both mites, so it does not matter which of them was hit.
  EXPECT_EQ(mite->health->GetHealth() + other->health->GetHealth(), 2 * health - 4);
  // Clears the shots in flight, so that they cannot add to the enemy's losses counted below.
  Raise("MedusaPower");
  game.StepSeconds(1);
  mite->TryGetDamaged(999);
  game.StepSeconds(5);
  EXPECT_EQ(Money().Value(), 30);
  // One death costs the enemy 1 and 3, which leaves 96. After the three deaths that follow it is
  // four times that, leaving 84.
  EXPECT_EQ(EnemyHealth().Value(), 100 - 1 - 3);
  // The list is built before the loop begins, so all three are aboard before the first one dies.
  for (const auto& boarder : {Board(), Board(), Board()}) boarder->TryGetDamaged(999);
  game.StepSeconds(5);
  EXPECT_EQ(EnemyHealth().Value(), 100 - 4 * (1 + 3)) << "a beam for each";

  Add("Greed");
  EXPECT_EQ(Board()->health->GetHealth(), health + 3);
  Remove("Greed");
  FactionExtension::GetAddModifierTrigger()->Raise("Modifier_Giants");
  const Ref<EnemyBehaviour> giant = Board();
  // The same hit of 6 must leave the giant with more than an ordinary mite would have left.
  giant->TryGetDamaged(6, DamageSourceType::Normal);
  EXPECT_GT(giant->health->GetHealth(), health - 6);
}

TEST_F(ModifiersInBattle, TheDeathsAboardDoNotWinABattleThatIsLost) {
  Start({"Vendetta"});
  Board();
  // Each side has 1 health left. The hit of 4 loses the battle for the crew, and if the boarder's
  // death then cost the enemy anything, its last point would be gone.
  EnemyHealth().SetValue(1);
  Health().SetValue(1);
  Harm(false);
  EXPECT_EQ(EnemyHealth().Value(), 1);
}

TEST_F(ModifiersInBattle, AnIconTellsWhetherItsModifierWorksNow) {
  Start({"Tinder", "CleanRun", "LuckyFive", "Bounty"});
  std::map<std::string, bool> works;
  // The subscription is tied to this object, so it is kept in a local variable until the end of
  // the test.
  const Shared<Record> listening = Make<Record>();
  Ally()->OnModUpdateInEffect +=
      {listening.Get(), [&](Ref<ModifierData> modifier, bool isOn) { works[modifier->ID()] = isOn; }};
  // One coin short: the boarder killed below pays the fifteenth through Bounty, and LuckyFive
  // begins to work at 15.
  Money().SetValue(14);
  VariableGetter::GetAllConveyorBeltSet()->GetRandomConveyor()->ForceBreak();
  Harm(false);
  Board()->TryGetDamaged(999);
  game.Step(2);
  // The whole map is compared, so Bounty must not report at all. CleanRun is off because of the
  // hit, and Tinder is on because a belt is broken.
  EXPECT_EQ(works, (std::map<std::string, bool>{{"Tinder", true}, {"CleanRun", false}, {"LuckyFive", true}}));
}

TEST_F(ModifiersInBattle, RocketsHuntAStowaway) {
  Start({"Stowaway", "Rockets"});
  const auto& aboard = GlobalConstant::instance()->activeEnemySet->items;
  for (int frame = 0; frame < 600 && aboard.IsEmpty(); ++frame) game.Step();
  ASSERT_EQ(aboard.Count(), 1);
  // The stowaway is held in place, so its end depends on the rockets and not on where it walks.
  aboard.First()->movement->SetDefaultSpeed(0);
  Punch("Rockets");
  game.StepSeconds(8);
  EXPECT_TRUE(aboard.IsEmpty());
  Punch("Rockets");
  game.StepSeconds(1);
  // This looks for "Rocket(Clone)", a rocket in flight, and not for the machine, which is
  // "Rockets(Clone)".
  EXPECT_FALSE(Machine("Rocket")) << "they rest";
}

TEST_F(ModifiersInBattle, EnemyTanksAnswer) {
  Start();
  for (const char* id : {"Bristle", "Saboteur", "Horn"}) VariableGetter::GetEnemySetModifierTrigger()->Raise(id);
  int calls = 0;
  float interruption = 0;
  VariableGetter::GetSpawnEnemyFromBufferTrigger()->RegisterOnRaise([&] { ++calls; });
  GameplayExtension::GetInteruptionStartEvent()->RegisterOnRaise([&](float strength) { interruption += strength; });
  // Harm raises the hits as events without firing anything, so the shots in flight counted below
  // are the enemy's answers alone. Twelve hits and one failed blueprint must come to four shots,
  // one call for boarders and an interruption of 2 in sum.
  for (int i = 0; i < 12; ++i) Harm(true);
  Raise("Blueprint_Fail");
  EXPECT_EQ(InFlight(), 4);
  EXPECT_EQ(calls, 1);
  EXPECT_EQ(interruption, 2);
}

TEST_F(ModifiersInBattle, WearAndASaboteurReachTheBelts) {
  const auto worn = [] {
    const auto belts = SceneManager::FindAll<PipeAssembler>();
    return std::ranges::count_if(belts, [](const auto& belt) { return belt->IsWarning() || belt->IsBreak(); });
  };
  const auto secondsUntilWorn = [&](const std::string& power) {
    // The difficulty is fixed before each start, so the two runs that are compared differ only in
    // the power. If no belt wears, the count ends at 100.
    VariableGetter::GetDifficultyData()->ForceBattleDifficulty(1);
    Start({}, power);
    int seconds = 0;
    for (; seconds < 100 && worn() == 0; ++seconds) game.StepSeconds(1, 0.1f);
    return seconds;
  };
  const int usually = secondsUntilWorn("");
  // The halving is in whole seconds: if belts usually wear after 41, the power may take 19 to 21.
  EXPECT_NEAR(secondsUntilWorn("Modifier_Wear"), usually / 2, 1);

  Start({}, "");  // with sound belts, since chance may pick a worn one again
  game.StepSeconds(3);
  // Three seconds without wear come first, so wear within the three seconds after the failed
  // blueprint can be put down to the saboteur.
  ASSERT_EQ(worn(), 0);
  VariableGetter::GetEnemySetModifierTrigger()->Raise("Saboteur");
  Raise("Blueprint_Fail");
  game.StepSeconds(3);
  EXPECT_GT(worn(), 0);
}

TEST_F(ModifiersInBattle, LosingOneOfTheCrewsTricksLeavesTheOthers) {
  Start({"Sights", "Lunge", "SlamDunk"});
  Ally()->DisableModifier("Sights");
  // The tricks are named switches in one shared variable, so turning a modifier off may clear its
  // own name and no other.
  const BattleEffectVariable& effects = *BattleEffectVariable::Get();
  EXPECT_FALSE(effects.GetBoolValue("Throw Auto Aim"));
  for (const char* trick : {"Player Weapon Movement Dash", "Slamdunk Scrap"})
    EXPECT_TRUE(effects.GetBoolValue(trick)) << trick;
}

TEST_F(ModifiersInBattle, RelicsEaseTheCrewsWorkAndRewardItsHits) {
  Start({"CastIron", "Grapnel", "Polish"});
  for (int hits = 1; hits <= 3; ++hits) {
    // The first two hits give nothing and the third gives 2 armor.
    Harm(true);
    EXPECT_EQ(Armor().Value(), hits < 3 ? 0 : 2);
  }
  Armor().SetValue(0);

  Ref<ProjectileCrafter> spawner;
  // Calm has switched the spawners off, so the search has to take in inactive ones. Whichever
  // comes last is used.
  for (const auto& each : SceneManager::FindAll<ProjectileCrafter>(true)) spawner = each;
  spawner->SetActive(true);
  spawner->ForceSpawnScrap(0);
  EXPECT_TRUE(SceneManager::FindAll<ProjectileScrapController>().Last()->Name().starts_with("HeavyScrap"));
  spawner->SetActive(false);

  const Ref<ItemResDataBankVar> bank = VariableGetter::GetCurrentCurrentProjectileBank();
  bank->AddNewProjectile(Kind("EmberShell"));
  // The bank must hold the upgraded form, although the plain shell was added.
  EXPECT_EQ(bank->Value().Last(), Kind("EmberShell")->upgradableInto);
}

TEST_F(ModifiersInBattle, ASecondRelicForCoinsPaysMoreInEitherOrder) {
  const auto pay = [&](const Ids& ids) {
    Start(ids);
    return GameEconomySetting::Get()->BattleWinCoinReward(1, false, false);
  };
  const int alone = pay({"BigGame"});
  EXPECT_GT(pay({"BigGame", "PiggyBank"}), alone);
  // Both orders are tried because, if one relic's bonus replaced the other's, the pair could still
  // pay more in one order and not in the other.
  EXPECT_GT(pay({"PiggyBank", "BigGame"}), alone);
}

TEST_F(ModifiersInBattle, TheyLastFromBattleToBattleAndNotIntoTheNextRun) {
  Ids all;
  for (const Ref<ModifierData>& modifier : Shipped()) all.Add(modifier->ID());
  // Read before any modifier is held, since the setting has to be back at this value at the end,
  // whichever it was.
  const bool doBeltsWear = BeltSystemManagerSetting::Instance()->convBeltIsOccasionalBreak;
  // With every shipped modifier held, none of these sums may be 0. A new number belongs here only
  // if some modifier changes it.
  const Ids numbers{"Player Speed Addition Percentage", "Conv Belt Speed Addition Percentage",
                    "Player Damage Addition",           "Throw Distance Addition",
                    "Scrap Spawn Addition On Hit",      "Machine Cooldown Addition Percentage",
                    "Merchant Always Discount",         "Battle Win Coin Bonus"};
  Start(all);
  const int held = Ally()->GetAllActiveModifier().Count();
  // The second load stands for the next battle: the controllers are kept, so modifiers and their
  // numbers must still be there.
  SceneManager::Load("GameplayScene");
  game.StepSeconds(5);
  EXPECT_EQ(SceneManager::FindAll<UIModIconOnBattleView>().Count(), held);  // the raid is hidden, the enemy has one
  for (const std::string& number : numbers) EXPECT_NE(ModifierExtension::GetValueSum(number), 0) << number;

  // A faction's power comes in through another trigger than the relics, so one is added to see
  // that the clearing takes it too.
  FactionExtension::GetAddModifierTrigger()->Raise("Modifier_Wear");
  VariableGetter::GetEventTrigger("Trigger_GameplayEvent_ClearModifier")->Raise();
  EXPECT_TRUE(Ally()->GetAllActiveModifier().IsEmpty()) << "nor do the factions' powers";
  for (const std::string& number : numbers) EXPECT_EQ(ModifierExtension::GetValueSum(number), 0) << number;
  // A listener left behind would let a cleared modifier go on acting in the next run.
  for (const auto& signal : Ally()->GetAllSignalListener()) EXPECT_TRUE(signal->Listeners().IsEmpty());
  EXPECT_EQ(Ally()->OwnFallbackProjectileID(), "Trash");
  EXPECT_EQ(BeltSystemManagerSetting::Instance()->convBeltIsOccasionalBreak, doBeltsWear);
}

TEST_F(ModifiersInBattle, ATailwindIsNoShotInFlight) {
  Start({"LoneWolf"});
  ComboExtension::GetComboCountVariable()->SetValue(6);
  game.Step(3);
  // The combo of 6 has put something among the shots in flight, yet LoneWolf must still give its
  // full 2, as it does with an empty sky.
  EXPECT_EQ(InFlight(), 1);
  EXPECT_EQ(Fire("Trash")->Damage, Kind("Trash")->Damage() + 2);
}

// Has no game of its own, unlike the fixture above, because the game needs the seed, which is the
// test's parameter.
struct RandomModifiers : testing::TestWithParam<int>, FloorSteps {};

TEST_P(RandomModifiers, FightAWholeBattleOnBothSides) {
  TestGame game{WithContent(static_cast<uint64_t>(GetParam()))};
  // The crew gets the same seed as the game, so a failing case can be run again by its number.
  ScriptedCrew crew(game, 2, GetParam());
  int shots = 0;
  for (const auto& channel : {VariableGetter::GetEventAllyShoot(), VariableGetter::GetEventEnemyShoot()})
    channel->RegisterOnRaise([&](Shot) { ++shots; });
  // The scene is loaded directly and Calm is not called, so spawners and boarders act as in a
  // normal battle.
  SceneManager::Load("GameplayScene");
  game.Step(10);
  const List<Ref<ModifierData>> shipped = Shipped();
  std::string drawn;
  for (int i = 0; i < 16; ++i) {
    // Drawing takes nothing from the list, so the same modifier may come up twice. The first ten
    // go to the crew and the last six, marked with "!", to the enemy.
    const std::string id = RandomItem(shipped)->ID();
    (i < 10 ? Ally() : Enemy())->AddModifier(id);
    drawn += (i < 10 ? " " : " !") + id;
  }
  SCOPED_TRACE(drawn);
  Health().SetValue(20);  // keeps the battle short
  EnemyHealth().SetValue(20);

  EXPECT_TRUE(crew.Fight(300).has_value()) << Health().Value() << " to " << EnemyHealth().Value() << ", " << shots;
  // A bound that grows with time catches modifiers that keep setting off each other's shots: a
  // fight of 30 seconds must stay under 60 + 2 * 30 = 120.
  EXPECT_LT(shots, 60 + 2 * crew.FightSeconds());
  // Whatever was drawn, no number may fall below 0 or run away to 1000.
  for (const int number : {Health().Value(), Armor().Value(), EnemyHealth().Value(), Money().Value()})
    EXPECT_TRUE(number >= 0 && number < 1000) << number;
}

INSTANTIATE_TEST_SUITE_P(Seed, RandomModifiers, testing::Values(1, 2, 8));

}  // namespace
}  // namespace gearlock
