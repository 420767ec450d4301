// The modifiers that the game ships, in the real scene: each does what its description says.
#include <set>

#include "engine/audio/Audio.h"
#include "engine/render/Text.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rectangle.h"
#include "game/battle/buffs/TankBuffController.h"
#include "game/battle/camera/BattleScreenLayout.h"
#include "game/battle/combo/ComboExtension.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/battle/flight/ProjectileDataView.h"
#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/battle/hud/Named.h"
#include "game/battle/status/TankStatusInitiator.h"
#include "game/battle/switches/SwitchController.h"
#include "game/character/CharacterView.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/core/util/RandomItem.h"
#include "game/data/definitions/DifficultyVariable.h"
#include "game/data/registry/EnemySet.h"
#include "game/data/registry/FactionExtension.h"
#include "game/data/registry/GameplayExtension.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/MainMenuEventExtension.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/ProjectileScrapSet.h"
#include "game/data/registry/QueuePopUpExtension.h"
#include "game/data/registry/StringsVariable.h"
#include "game/data/registry/TankBattleVariable.h"
#include "game/data/save/SaveGameProgression.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/gameplay/damage/DamageableComponent.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grab/InteractionNotification.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/gameplay/items/ItemDispenserController.h"
#include "game/gameplay/items/ItemResourceView.h"
#include "game/modifier/icons/UIModIconOnBattleManager.h"
#include "game/modifier/icons/UIModIconOnBattleView.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/stage/GameStageManager.h"
#include "game/tank/belts/BeltSystemManagerSetting.h"
#include "game/tank/belts/ConveyorBeltSet.h"
#include "game/tank/devices/AngryStompTrigger.h"
#include "game/tank/devices/ArmorGenerator.h"
#include "game/tank/devices/BeltDevice.h"
#include "game/tank/devices/ModifierOnTankReactiveArmor.h"
#include "game/tank/scrap/ProjectileCrafter.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "tests/game/modifier/ModifierSteps.h"
#include "tests/support/Keys.h"
#include "tests/support/ScriptedCrew.h"
#include "tests/support/TestRoom.h"
#include "tests/support/Texts.h"
#include "tests/support/Yard.h"

namespace gearlock {
namespace {

using Ids = List<std::string>;

List<Ref<ModifierData>> Shipped() { return AssetStore::LoadFolder<ModifierData>("Game/Variable/Modifiers/Type"); }

struct FloorSteps : ModifierSteps {
  /// A battle in which nothing happens by itself, once it has started.
  static void LoadQuietBattle(const Ids& ids) {
    TankData::GetAllyTank()->SetTank(TankVariable::DefaultTank());
    TankData::GetEnemyTank()->SetTank("Empty Enemy");
    MaxHealth().SetValue(50);
    Health().SetValue(30);
    SceneManager::Load("GameplayScene");
    Copy(AssetStore::Load<SceneObject>("Modifier/Loader"));
    for (const auto& controller : {Ally(), Enemy()}) SceneManager::KeepAcrossLoads(controller->GetObject());
    for (const std::string& id : ids) Add(id);
  }
  static void Calm() {
    EnemyBehaviourManager::ReduceBuffer(1e6f);
    for (const auto& spawner : SceneManager::FindAll<ProjectileCrafter>()) spawner->SetActive(false);
    TankData::GetTankMaxHealth(true)->SetValue(100);
    EnemyHealth().SetValue(100);
  }
  static Ref<GrabableComponent> NewScrap(int type = 0) {
    return ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(), {13.5f, 0, 1.5f}, type)
        ->compGrabable();
  }
  static Ref<SceneObject> Machine(const std::string& name) { return SceneManager::FindByName(name + "(Clone)"); }
  static void Punch(const std::string& name) { Machine(name)->Find<DamageableComponent>()->TryGetDamaged(1); }
  static void Feed(const std::string& name, int type = 0) { NewScrap(type)->TossToPosition(Machine(name)->Position()); }
  static int InFlight() {
    const auto& shots = VariableGetter::GetOnAirProjectiles()->projectiles();
    return static_cast<int>(std::ranges::count_if(shots, [](const auto& shot) { return !shot->IsDead(); }));
  }
  static float BeltSpeed() { return VariableGetter::GetCurrentConveyorBeltSpeed()->Value(); }
};

struct ModifiersInBattle : testing::Test, FloorSteps {
  void Start(const Ids& ids = {}, const std::string& power = "") {
    bool hasStarted = false;
    const Callback<void()> note = [&] { hasStarted = true; };
    VariableGetter::GetGameplayStartTrigger()->RegisterOnRaise(note);
    LoadQuietBattle(ids);
    if (!power.empty()) FactionExtension::GetAddModifierTrigger()->Raise(power);
    for (int frame = 0; frame < 900 && !hasStarted; ++frame) game.Step();
    VariableGetter::GetGameplayStartTrigger()->UnregisterOnRaise(note);
    ASSERT_TRUE(hasStarted);
    Calm();
  }
  /// Wipes the shots in flight first.
  int Bonus(const std::string& kind) {
    Raise("MedusaPower");
    game.Step(3);
    return Fire(kind)->Damage - Kind(kind)->Damage();
  }
  /// What a hit of 4 takes.
  int Harm(bool onEnemy) {
    const Ref<IntVariable> health = TankData::GetTankHealth(onEnemy);
    const int before = health->Value();
    const Shot shot = NewShot("Trash");
    shot->Damage = 4;
    (onEnemy ? VariableGetter::GetEventTankEnemyGetShot() : VariableGetter::GetEventTankAllyGetShot())->Raise(shot);
    game.Step(3);
    return before - health->Value();
  }
  Ref<EnemyBehaviour> Board() {
    const auto mite =
        EnemyBehaviourManager::SpawnEnemyWithRandomPosition("Mite", EnemyBehaviourManager::kBoardingPoint);
    for (int frame = 0; frame < 600 && !GlobalConstant::instance()->activeEnemySet->items.Contains(mite); ++frame)
      game.Step();
    game.Step(2);
    return mite;
  }
  /// The kinds on a device's belt after one projectile has passed its middle.
  std::string PassThrough(const std::string& name) {
    const Ref<PipeAssembler> belt = Machine(name)->Find<PipeAssembler>();
    std::string kinds;
    const auto item = ItemResourceView::FetchPooledResourceItem(Kind("IceSpike"));
    item->SetPosition(belt->GetItemTargetPosition(belt->CompConnectible()->connectibleState.InwardDirection(),
                                                  belt->CompConnectible()->connectibleState.OutwardDirection(), 0.4f));
    item->AssignItemToHandler(belt);
    game.StepSeconds(0.2f / BeltSpeed());
    for (const auto& each : SceneManager::FindAll<ItemResourceView>()) {
      kinds += each->GetData()->currentData->GetID();
      each->Consume();
    }
    return kinds;
  }

  TestGame game{WithContent()};
};

TEST_F(ModifiersInBattle, EveryModifierHasItsTextsAndItsOwnIcon) {
  for (const Ref<ModifierData>& modifier : Shipped()) {
    EXPECT_NE(modifier->ModifierName(), "!notFound") << modifier->ID();
    EXPECT_NE(modifier->ModifierDescription(), "!notFound") << modifier->ID();
    EXPECT_EQ(modifier->iconName, modifier->ID());
    EXPECT_TRUE(AssetStore::Current().Index().Find("Modifiers/" + modifier->iconName)) << modifier->ID();
  }
}

TEST_F(ModifiersInBattle, RelicsAddDamageWhenTheySayAndNoLongerOnceTheyAreGone) {
  Start();
  Enemy()->RemoveAllModifierCategory(ModifierType::AIMod);  // with it, every fifth shot would add some
  const auto nothing = [] {};
  const auto hit = [] { Fire("Trash", VariableGetter::GetEventTankAllyGetShot()); };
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
      {"Compost", "Trash", 1, nothing, 2},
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
      {"Adrenaline", "Trash", 0, [&] { Board(), Board(); }, 2},
  };
  TankData::GetTankAllyAimUpVar()->SetValue(true);
  Money().SetValue(0);
  for (const auto& [id, kind, before, change, after] : cases) {
    Add(id);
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
  EXPECT_EQ(Bonus("Piledriver"), 3 * ProjectileScrapSet::Variable()->ScrapCount() - 10);
}

TEST_F(ModifiersInBattle, IconsFollowTheCoinsAndStayLitWithoutACondition) {
  Start({"LuckyFive", "Avarice", "LoneWolf"});
  std::map<std::string, bool> lit{{"LoneWolf", true}};
  const auto listening = Make<Record>();
  Ally()->OnModUpdateInEffect +=
      {listening.Get(), [&](Ref<ModifierData> modifier, bool isInEffect) { lit[modifier->ID()] = isInEffect; }};
  const struct {
    int coins;
    bool luckyFive, avarice;
  } cases[] = {{30, true, true}, {31, false, true}, {25, true, false}, {0, false, false}};
  for (const auto& [coins, luckyFive, avarice] : cases) {
    Money().SetValue(coins);
    EXPECT_EQ(lit["LuckyFive"], luckyFive) << coins;
    EXPECT_EQ(lit["Avarice"], avarice) << coins;
  }
  Fire("EmberShell");
  EXPECT_TRUE(lit["LoneWolf"]);
}

TEST_F(ModifiersInBattle, BothTanksHitHarderAfterEveryFifthShot) {
  Start();
  for (const auto& tank : {VariableGetter::GetEventAllyShoot(), VariableGetter::GetEventEnemyShoot()}) {
    for (int i = 0; i < 4; ++i) EXPECT_EQ(Fire("Piledriver", tank)->Damage, 10);
    const int fifth = Fire("Piledriver", tank)->Damage;
    EXPECT_GT(fifth, 9);
    for (int i = 0; i < 4; ++i) EXPECT_EQ(Fire("Piledriver", tank)->Damage, fifth);
    for (int i = 0; i < 11; ++i) Fire("Piledriver", tank);
    EXPECT_GT(Fire("Piledriver", tank)->Damage, fifth + 2);
  }
}

TEST_F(ModifiersInBattle, TheFirstEnemiesHitAHealthyCrewThatFiresFastHarderAndSpareABatteredOne) {
  Start();
  Enemy()->RemoveAllModifierCategory(ModifierType::AIMod);
  VariableGetter::GetEnemySetModifierTrigger()->Raise("GoodSport");
  const struct {
    int health, enemyHealth, crewsShots;
    const char* kind;
    int damage;
  } cases[] = {
      {50, 100, 0, "Piledriver", 10}, {50, 100, 1, "Piledriver", 12}, {50, 100, 2, "Piledriver", 14},
      {50, 10, 3, "Piledriver", 14},  {20, 100, 3, "Piledriver", 5},  {20, 10, 0, "Piledriver", 5},
      {20, 100, 0, "Trash", 1},       {10, 100, 0, "Piledriver", 2},  {10, 100, 0, "Trash", 1},
  };
  for (const auto& [health, enemyHealth, crewsShots, kind, damage] : cases) {
    Raise("MedusaPower");
    game.Step(3);
    Health().SetValue(health);
    EnemyHealth().SetValue(enemyHealth);
    for (int shot = 0; shot < crewsShots; ++shot) Fire("Trash");
    EXPECT_EQ(Fire(kind, VariableGetter::GetEventEnemyShoot())->Damage, damage)
        << kind << " at " << health << " by one with " << enemyHealth << ", " << crewsShots << " shots";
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
  const auto usual = shot(30), harder = shot(50);
  EXPECT_GT(harder.first, usual.first);
  EXPECT_GT(harder.second, usual.second);
}

TEST_F(ModifiersInBattle, InALongBattleTheCrewHitsHarderEveryHalfMinute) {
  Start();
  const int atFirst = Fire("Piledriver")->Damage;
  game.StepSeconds(185);
  const int later = Fire("Piledriver")->Damage;
  EXPECT_GT(later, atFirst);
  game.StepSeconds(30);
  EXPECT_GT(Fire("Piledriver")->Damage, later);
  EXPECT_EQ(Fire("Piledriver", VariableGetter::GetEventEnemyShoot())->Damage, atFirst);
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
  EXPECT_EQ(InFlight(), 3);

  Remove("Jam");
  Add("Metronome");
  for (int i = 0; i < 5; ++i) Fire("Trash");
  EXPECT_EQ(InFlight(), 3 + 6);
}

TEST_F(ModifiersInBattle, RelicsOfTheHullHealAndShield) {
  Start({"Rivets", "Plating", "HotCocoa", "PatchKit", "ThreeOfAKind", "Magnet", "LastStand", "CleanRun"});
  EXPECT_EQ(MaxHealth().Value(), 58);
  EXPECT_EQ(Health().Value(), 38 + 7);
  const int armor = Armor().Value();
  EXPECT_EQ(armor, 5);
  for (int i = 0; i < 6; ++i) NewScrap();
  EXPECT_EQ(Armor().Value(), armor + 1);
  for (const char* kind : {"EmberShell", "EmberShell", "IceSpike", "IceSpike", "Glacier"}) Fire(kind);
  EXPECT_EQ(Health().Value(), 49);

  const float clean = BeltSpeed();
  Add("BareHull");
  EXPECT_EQ(Harm(false), 4);
  const float plain = BeltSpeed();
  EXPECT_FLOAT_EQ(clean, plain * 1.4f);
  Health().SetValue(20);
  EXPECT_FLOAT_EQ(BeltSpeed(), plain * 1.5f);
  Ally()->OnBattleEnd();
  EXPECT_EQ(Health().Value(), 24);
  EXPECT_FLOAT_EQ(BeltSpeed(), plain);
}

TEST_F(ModifiersInBattle, RelicsAndCursesChangeTheRun) {
  Start();
  const Ref<ItemResDataBankVar> bank = VariableGetter::GetCurrentCurrentProjectileBank();
  bank->CreateNew({Kind("IceSpike"), Kind("Wisp"), Kind("SparkCell"), Kind("IceSpike")});
  Money().SetValue(100);
  for (const char* id : {"Overhaul", "SpringClean", "SpareShells", "Windfall", "24", "LeakyPurse", "Scavenger"})
    Add(id);
  EXPECT_EQ(bank->Value().Count(), 5);
  EXPECT_FALSE(bank->Value().Any([](const auto& kind) { return static_cast<bool>(kind->upgradableInto); }));
  EXPECT_EQ(Health().Value(), 35);
  EXPECT_EQ(Ally()->OwnFallbackProjectileID(), "ThornBall");
  Ally()->OnBattleEnd();
  EXPECT_EQ(Money().Value(), 135);
  Money().SetValue(35);
  Remove("LeakyPurse");
  EXPECT_EQ(Money().Value(), 50);

  Add("Tinder");
  const auto burn = LoadData<TankBuff>("Buffs/Burn");
  Fire("Trash");
  EXPECT_EQ(TankBuffController::IsBuffApplied(burn, true), 0);
  VariableGetter::GetAllConveyorBeltSet()->GetRandomConveyor()->ForceBreak();
  Fire("Trash");
  EXPECT_EQ(TankBuffController::IsBuffApplied(burn, true), 1);
}

TEST_F(ModifiersInBattle, BoardersPayAndGrow) {
  Start({"Bounty", "Vendetta", "Shrapnel", "EssenceLaser"});
  Money().SetValue(29);
  const Ref<EnemyBehaviour> mite = Board();
  const int health = mite->GetHealth();
  Fire("Trash");
  EXPECT_EQ(mite->GetHealth(), health - 4);
  Raise("MedusaPower");
  game.StepSeconds(1);
  mite->TryGetDamaged(999);
  game.StepSeconds(5);
  EXPECT_EQ(Money().Value(), 30);
  EXPECT_EQ(EnemyHealth().Value(), 100 - 1 - 3);

  Add("Greed");
  EXPECT_EQ(Board()->GetHealth(), health + 3);
  Remove("Greed");
  FactionExtension::GetAddModifierTrigger()->Raise("Modifier_Giants");
  const Ref<EnemyBehaviour> giant = Board();
  giant->TryGetDamaged(6, DamageSourceType::Normal);
  EXPECT_GT(giant->GetHealth(), health - 6);
}

TEST_F(ModifiersInBattle, RocketsHuntAStowaway) {
  Start({"Stowaway", "Rockets"});
  const auto& aboard = GlobalConstant::instance()->activeEnemySet->items;
  for (int frame = 0; frame < 600 && aboard.IsEmpty(); ++frame) game.Step();
  ASSERT_EQ(aboard.Count(), 1);
  aboard.First()->SetDefaultSpeed(0);
  Punch("Rockets");
  game.StepSeconds(8);
  EXPECT_TRUE(aboard.IsEmpty());
  EXPECT_FALSE(Machine("Rocket"));
}

TEST_F(ModifiersInBattle, EnemyTanksAnswer) {
  Start();
  for (const char* id : {"Bristle", "Saboteur", "Horn"}) VariableGetter::GetEnemySetModifierTrigger()->Raise(id);
  int calls = 0;
  float interruption = 0;
  VariableGetter::GetSpawnEnemyFromBufferTrigger()->RegisterOnRaise([&] { ++calls; });
  GameplayExtension::GetInteruptionStartEvent()->RegisterOnRaise([&](float strength) { interruption += strength; });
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
    VariableGetter::GetDifficultyData()->ForceBattleDifficulty(1);
    Start({}, power);
    int seconds = 0;
    for (; seconds < 100 && worn() == 0; ++seconds) game.StepSeconds(1, 0.1f);
    return seconds;
  };
  const int usually = secondsUntilWorn("");
  EXPECT_NEAR(secondsUntilWorn("Modifier_Wear"), usually / 2, 1);

  Start({}, "");  // with sound belts, since chance may pick a worn one again
  game.StepSeconds(3);
  ASSERT_EQ(worn(), 0);
  VariableGetter::GetEnemySetModifierTrigger()->Raise("Saboteur");
  Raise("Blueprint_Fail");
  game.StepSeconds(3);
  EXPECT_GT(worn(), 0);
}

TEST_F(ModifiersInBattle, SwitchesChangeTheDamageForTheirTime) {
  Start({"PowerBuff", "EnhancedDefense", "ArmoredSkin"});
  Punch("PowerBuff");
  Punch("EnhancedDefense");
  EXPECT_EQ(Harm(true), 8);
  EXPECT_EQ(Harm(false), 2);
  game.StepSeconds(6);
  Punch("PowerBuff");  // resting
  EXPECT_EQ(Harm(true), 4);

  Punch("ArmoredSkin");
  EXPECT_EQ(Harm(false), 0);
  game.StepSeconds(6);
  EXPECT_EQ(Harm(false), 8);
  game.StepSeconds(12);
  EXPECT_EQ(Harm(false), 4);
}

TEST_F(ModifiersInBattle, SwitchesStopWipeAndParryShots) {
  Start({"BulletTime", "MedusaPower", "Dodge"});
  Fire("Trash", VariableGetter::GetEventEnemyShoot());
  const auto shot = VariableGetter::GetOnAirProjectiles()->projectiles().First();
  Punch("BulletTime");
  game.Step(2);
  const Vector3 position = shot->Position();
  game.StepSeconds(5);
  EXPECT_NEAR(shot->Position().x, position.x, 0.01f);

  for (int frame = 0; frame < 1200 && shot->Position().x > -5; ++frame) game.Step();
  Punch("Dodge");
  game.StepSeconds(3);
  EXPECT_EQ(Health().Value(), 30);
  EXPECT_EQ(InFlight(), 0);

  Fire("Trash", VariableGetter::GetEventEnemyShoot());
  Feed("MedusaPower");
  game.StepSeconds(2);
  EXPECT_EQ(InFlight(), 0);
}

TEST_F(ModifiersInBattle, TheOverdriveGivesItsScrapBackAndEndsWithTheScene) {
  Start({"BeltSpeed", "EggTimer"});
  const float plain = BeltSpeed();
  const auto scrap = NewScrap();
  const auto overdrive = Machine("BeltSpeed");
  scrap->TossToPosition(overdrive->Position());
  game.StepSeconds(2);
  EXPECT_FLOAT_EQ(BeltSpeed(), plain * 2);
  for (const Ref<PipeAssembler>& belt : SceneManager::FindAll<PipeAssembler>())
    EXPECT_GE(belt->currentScrollingSpeed(), BeltSpeed()) << "also where no shot lies";
  EXPECT_FALSE(scrap->IsActiveAndEnabled());
  game.StepSeconds(6 + 22.5f + 1);
  EXPECT_FLOAT_EQ(BeltSpeed(), plain);
  ASSERT_TRUE(scrap->IsActiveAndEnabled());
  EXPECT_GT((scrap->Position() - overdrive->Position()).Length(), 2);

  Feed("BeltSpeed");
  game.StepSeconds(2);
  ASSERT_TRUE(overdrive->Find<SwitchController>()->IsOnCooldown());
  SceneManager::Load("EmptyScene");
  game.Step(2);
  EXPECT_EQ(ModifierExtension::GetValueSum("Conv Belt Speed Addition Percentage"), 0);
}

TEST_F(ModifiersInBattle, DevicesMakeArmourAndShots) {
  Start({"ArmorGenerator", "ReactiveArmor", "AutoCannon"});
  const auto press = SceneManager::FindFirst<ArmorGenerator>();
  Feed("ArmorGenerator", press->CurrentAcceptedScrap());
  game.StepSeconds(2);
  EXPECT_EQ(Armor().Value(), 2);
  Feed("ArmorGenerator", (press->CurrentAcceptedScrap() + 1) % 4);
  game.StepSeconds(2);
  EXPECT_EQ(Armor().Value(), 2);
  EXPECT_FALSE(press->Find<GrabableAbsorber>()->IsEnabled());

  EXPECT_EQ(Harm(false), 2);
  game.StepSeconds(1);
  EXPECT_EQ(Armor().Value(), 2);

  EXPECT_EQ(InFlight(), 0);
  game.StepSeconds(15.2f);
  EXPECT_EQ(InFlight(), 1);
  EXPECT_TRUE(Machine("Casing"));
  game.StepSeconds(4);
  EXPECT_FALSE(Machine("Casing"));
}

TEST_F(ModifiersInBattle, LosingOneOfTheCrewsTricksLeavesTheOthers) {
  Start({"Sights", "Lunge", "SlamDunk"});
  Ally()->DisableModifier("Sights");
  const BattleEffectVariable& effects = *BattleEffectVariable::Get();
  EXPECT_FALSE(effects.GetBoolValue("Throw Auto Aim"));
  for (const char* trick : {"Player Weapon Movement Dash", "Slamdunk Scrap"})
    EXPECT_TRUE(effects.GetBoolValue(trick)) << trick;
}

TEST_F(ModifiersInBattle, ABannerTellsOfAChangedFloorAndGoesAgain) {
  Start({}, "Modifier_Portal");
  const CanvasGroup& banner = game.Get<CanvasGroup>("Floor plan");
  game.StepSeconds(2);
  EXPECT_EQ(banner.GetAlpha(), 1);
  EXPECT_EQ(game.Get<Label>("Floor plan/Title").GetText(), "Portals");
  EXPECT_TRUE(game.Get<Image>("Floor plan/Icon").GetSprite());
  game.StepSeconds(5);
  EXPECT_LT(banner.GetAlpha(), 0.01f);
}

TEST_F(ModifiersInBattle, BeltDevicesWorkOnceAndRest) {
  const auto timesReady = std::make_shared<int>(0);
  VariableGetter::GetEventTrigger("Gameplay/Trigger_Gameplay_Machine_Ready")->RegisterOnRaise([=] { ++*timesReady; });
  Start({"Upgrader", "Splitter", "Replacer"});
  game.Step(2);
  const std::pair<const char*, const char*> cases[] = {
      {"Upgrader", "Glacier"}, {"Splitter", "IceSpikeIceSpike"}, {"Replacer", "BlazeBomb"}};
  for (const auto& [device, result] : cases) {
    EXPECT_EQ(PassThrough(device), result);
    EXPECT_EQ(PassThrough(device), "IceSpike");
  }
  game.StepSeconds(20);
  for (const auto& device : SceneManager::FindAll<BeltDevice>()) EXPECT_TRUE(device->IsReady()) << device->Name();
  EXPECT_EQ(*timesReady, 2);  // the replacer is heard when it turns
}

TEST_F(ModifiersInBattle, TheThumperFiresOnceItsHalvesLieRight) {
  Start({"AngryStompTrigger"});
  const auto put = [&](const char* half, float x) {
    Machine(half)->Find<GrabableComponent>()->TossToPosition({x, 0, 1.5f});
    game.StepSeconds(3);
  };
  put("StompSocket", 16.5f);
  put("StompPlug", 19.5f);
  game.StepSeconds(4);
  EXPECT_EQ(InFlight(), 0);
  put("StompSocket", 22.5f);
  game.StepSeconds(4);
  EXPECT_EQ(InFlight(), 1);
  EXPECT_FALSE(SceneManager::FindFirst<AngryStompTrigger>());
  EXPECT_TRUE(Ally()->GetAllActiveModifier().IsEmpty());
}

struct MachinesOnAStage : ModifiersInBattle, testing::WithParamInterface<std::string> {};

TEST_P(MachinesOnAStage, AllFindACellOfTheirOwnToWhichNothingIsThrown) {
  using Grid = ItemGridPositionManager;
  Ids ids = LoadData<StringsVariable>("Variable/Modifiers/Pools/Machines")->Values;
  ids.Remove("AngryStompTrigger");                         // comes in halves
  ids.Remove("ReactiveArmor");                             // is outside
  ids.Reverse();                                           // the belts come before those that stand
  while (ids.Count() > 14) ids.RemoveAt(ids.Count() - 1);  // by bad luck there is no room for more
  Start(ids, GetParam() == "Workshop" ? "" : "Modifier_" + GetParam());
  ASSERT_TRUE(GameStageManager::ActiveStageObject()->Name().starts_with(GetParam()));

  Grid::Cells taken;
  for (const std::string& id : ids) {
    ASSERT_TRUE(Machine(id)) << id;
    const Vector2Int cell = Grid::GetIntGridPositionAt(Machine(id)->Position());
    EXPECT_FALSE(taken.Contains(cell)) << id;
    EXPECT_FALSE(Grid::GetAllEmptyTilePositions(false, true).Contains(cell)) << id;
    taken.Add(cell);
  }
}

INSTANTIATE_TEST_SUITE_P(Stages, MachinesOnAStage,
                         testing::Values("Workshop", "WeightLimit", "Portal", "Hologram", "Trampoline", "Recycler"));

TEST_F(ModifiersInBattle, RelicsEaseTheCrewsWorkAndRewardItsHits) {
  Start({"CastIron", "Grapnel", "Polish"});
  for (int hits = 1; hits <= 3; ++hits) {
    Harm(true);
    EXPECT_EQ(Armor().Value(), hits < 3 ? 0 : 2);
  }
  Armor().SetValue(0);

  Ref<ProjectileCrafter> spawner;
  for (const auto& each : SceneManager::FindAll<ProjectileCrafter>(true)) spawner = each;
  spawner->SetActive(true);
  spawner->ForceSpawnScrap(0);
  EXPECT_TRUE(SceneManager::FindAll<ProjectileScrapController>().Last()->Name().starts_with("HeavyScrap"));
  spawner->SetActive(false);

  const Ref<ItemResDataBankVar> bank = VariableGetter::GetCurrentCurrentProjectileBank();
  bank->AddNewProjectile(Kind("EmberShell"));
  EXPECT_EQ(bank->Value().Last(), Kind("EmberShell")->upgradableInto);
}

TEST_F(ModifiersInBattle, TheyLastFromBattleToBattleAndNotIntoTheNextRun) {
  Ids all;
  for (const Ref<ModifierData>& modifier : Shipped()) all.Add(modifier->ID());
  const bool doBeltsWear = BeltSystemManagerSetting::Instance()->convBeltIsOccasionalBreak;
  const Ids numbers{"Player Speed Addition Percentage", "Conv Belt Speed Addition Percentage",
                    "Player Damage Addition",           "Throw Distance Addition",
                    "Scrap Spawn Addition On Hit",      "Machine Cooldown Addition Percentage",
                    "Merchant Always Discount",         "Battle Win Coin Bonus"};
  Start(all);
  const int held = Ally()->GetAllActiveModifier().Count();
  SceneManager::Load("GameplayScene");
  game.StepSeconds(5);
  EXPECT_EQ(SceneManager::FindAll<UIModIconOnBattleView>().Count(), held);  // the raid is hidden, the enemy has one
  for (const std::string& number : numbers) EXPECT_NE(ModifierExtension::GetValueSum(number), 0) << number;

  VariableGetter::GetEventTrigger("Trigger_GameplayEvent_ClearModifier")->Raise();
  for (const std::string& number : numbers) EXPECT_EQ(ModifierExtension::GetValueSum(number), 0) << number;
  for (const auto& signal : Ally()->GetAllSignalListener()) EXPECT_TRUE(signal->Listeners().IsEmpty());
  EXPECT_EQ(Ally()->OwnFallbackProjectileID(), "Trash");
  EXPECT_EQ(BeltSystemManagerSetting::Instance()->convBeltIsOccasionalBreak, doBeltsWear);
}

TEST_F(ModifiersInBattle, ATailwindIsNoShotInFlight) {
  Start({"LoneWolf"});
  ComboExtension::GetComboCountVariable()->SetValue(6);
  game.Step(3);
  EXPECT_EQ(InFlight(), 1);
  EXPECT_EQ(Fire("Trash")->Damage, Kind("Trash")->Damage() + 2);
}

TEST_F(ModifiersInBattle, IconsStayWhileOthersComeAndGo) {
  Start({"LoneWolf", "Grudge"});
  const auto icons = [] {
    Map<std::string, Ref<UIModIconOnBattleView>> shown;
    for (const auto& icon : SceneManager::FindAll<UIModIconOnBattleView>())
      if (icon->IsAlly() && icon->Figures().isShown) shown.Add(icon->Modifier()->ID(), icon);
    return shown;
  };
  game.StepSeconds(1);
  const Ref<UIModIconOnBattleView> kept = icons().Get("Grudge");
  ASSERT_TRUE(kept);
  Remove("LoneWolf");
  Add("Scavenger");
  game.StepSeconds(1);
  const auto now = icons();
  EXPECT_EQ(now.Count(), 2);
  EXPECT_TRUE(now.Get("Scavenger"));
  EXPECT_EQ(now.Get("Grudge"), kept);
}

TEST_F(ModifiersInBattle, EachIsNamedOnceInItsFirstBattle) {
  Start({"LoneWolf", "Grudge"});
  SetNamed("trouble-Asleep");  // stands in the same place
  const auto namesInABattle = [&] {
    SceneManager::Load("GameplayScene");
    List<std::string> names;
    for (int second = 0; second < 18; ++second, game.StepSeconds(1)) {
      const Ref<SceneObject> sign = SceneManager::FindByName("Relic");
      if (!sign || !sign->IsActiveInHierarchy()) continue;
      const std::string text = PlainText(sign->FindChild("Text")->Find<Label>()->GetText());
      const std::string name = text.substr(0, text.find(':'));
      EXPECT_GT(text.size(), name.size() + 2) << "and what it does";
      if (names.IsEmpty() || names.Last() != name) names.Add(name);
    }
    return names;
  };
  EXPECT_EQ(namesInABattle(), (List<std::string>{"Lone Wolf", "Grudge"}));
  EXPECT_TRUE(namesInABattle().IsEmpty());
}

TEST_F(ModifiersInBattle, ARelicThatHasBeenNamedIsNotToldAgainWhenItActs) {
  for (int battle = 0; battle < 2; ++battle) {
    Start({"LoneWolf"});
    game.StepSeconds(8);
    EXPECT_EQ(Bonus("Trash"), 2);
    game.StepSeconds(1);
    EXPECT_FALSE(game.Get<SceneObject>("Relic").IsActiveSelf()) << battle;
  }
}

TEST_F(ModifiersInBattle, WhatAnyOfThemDoesFitsItsLineInEveryLanguage) {
  Start();
  Label& line = *game.Get<SceneObject>("Relic").FindChild("Text")->Find<Label>();
  line.SetFontSize(line.smallestSize);
  for (const char* language : {"English", "Germany", "France"}) {
    GameTextManager::LoadLanguage(language);
    for (const Ref<ModifierData>& modifier : Shipped()) {
      line.SetText(modifier->ModifierName() + ": " + modifier->ModifierDescription());
      EXPECT_LE(line.wraps ? 0 : line.PreferredWidth(), line.GetRectangle().Width()) << line.GetText();
      EXPECT_LE(line.PreferredHeight(), line.GetRectangle().Height()) << line.GetText();
    }
  }
}

TEST_F(ModifiersInBattle, WhatARelicDoesIsToldWhenNothingMoreUrgentIs) {
  Start({"LoneWolf"});
  const auto& sign = game.Get<SceneObject>("Relic");
  game.StepSeconds(3);
  EXPECT_TRUE(sign.IsActiveSelf());
  AssetStore::Current().AddTemplate("Lesson", R"({ "components": { "FloorFoot": { "_height": 100 } } })");
  const auto lesson = Copy(AssetStore::Load<SceneObject>("Lesson"));
  game.StepSeconds(6);
  EXPECT_FALSE(sign.IsActiveSelf());
  lesson->SetActive(false);
  game.StepSeconds(1);
  EXPECT_TRUE(sign.IsActiveSelf());
}

TEST_F(ModifiersInBattle, WhatElseChangesAShotsDamageIsToldAsWell) {
  Start();
  game.StepSeconds(5);
  for (int shot = 0; shot < 10; ++shot) {
    EXPECT_FALSE(game.Get<SceneObject>("Relic").IsActiveSelf()) << shot;
    Fire("Piledriver");
    game.StepSeconds(1);
  }
  EXPECT_TRUE(Shows(GameTextManager::GetText("FullSteam-desc")));
}

TEST_F(ModifiersInBattle, AnIconOfTheEnemysIsToldAfterAWhileWithoutOtherNews) {
  Start({"LoneWolf"});
  game.StepSeconds(15);
  EXPECT_FALSE(game.Get<SceneObject>("Relic").IsActiveSelf());
  game.StepSeconds(15);
  EXPECT_TRUE(Shows(GameTextManager::GetText("FullSteam-desc")));
  game.StepSeconds(30);
  EXPECT_FALSE(game.Get<SceneObject>("Relic").IsActiveSelf());
}

TEST_F(ModifiersInBattle, AMachineIsNamedWhileSomebodyFirstStandsByIt) {
  ScriptedPlayer player(game);
  Start({"BeltSpeed"});
  const Ref<SceneObject> sign = Machine("BeltSpeed")->FindChild("Name tag")->FindChild("Sign");
  game.StepSeconds(1);
  EXPECT_FALSE(sign->IsActiveInHierarchy());
  SceneManager::FindFirst<CharacterView>()->Warp(Machine("BeltSpeed")->Position() + Vector3::Back() * 3);
  game.StepSeconds(1);
  EXPECT_TRUE(sign->IsActiveInHierarchy());
  EXPECT_EQ(sign->FindBelow<Label>(true)->GetText(), GameTextManager::GetText("BeltSpeed-use"));
  game.StepSeconds(4);
  EXPECT_FALSE(sign->IsActiveInHierarchy());
}

TEST_F(ModifiersInBattle, ASignLeavesTheLineBelowTheFloorToBeRead) {
  Start();
  const Ref<SceneObject> anvil = SceneManager::FindByName("Anvil");
  for (int x : {-1, 0, 1})  // so that only the place below it is free
    for (int z : {0, 1})
      if (x || z)
        ProjectileScrapController::Spawn(ProjectileScrapController::GetScrapPrefab(),
                                         anvil->Position() + Vector3(float(3 * x), 0, float(3 * z)), 0);
  SceneManager::FindFirst<CharacterView>()->Warp(anvil->Position() + Vector3(0, 0, 2));
  const Ref<SceneObject> tag = anvil->FindChild("Name tag");
  const Rectangle& sign = *tag->FindChild("Sign")->Find<Rectangle>();
  for (int frame = 0; frame < 60; ++frame) {
    game.Step();
    if (!sign.GetObject().IsActiveSelf() || tag->Find<CanvasGroup>()->alpha == 0) continue;
    const float bottom = sign.AnchorMin().y - sign.Height() / sign.Parent()->Height() / 2;
    ASSERT_GE(bottom, GetFloorBottom()) << frame;
  }
}

struct RandomModifiers : testing::TestWithParam<int>, FloorSteps {};

TEST_P(RandomModifiers, FightAWholeBattleOnBothSides) {
  TestGame game{WithContent(static_cast<uint64_t>(GetParam()))};
  ScriptedCrew crew(game, 2, GetParam());
  int shots = 0;
  for (const auto& channel : {VariableGetter::GetEventAllyShoot(), VariableGetter::GetEventEnemyShoot()})
    channel->RegisterOnRaise([&](Shot) { ++shots; });
  SceneManager::Load("GameplayScene");
  game.Step(10);
  const List<Ref<ModifierData>> shipped = Shipped();
  std::string drawn;
  for (int i = 0; i < 16; ++i) {
    const std::string id = RandomItem(shipped)->ID();
    (i < 10 ? Ally() : Enemy())->AddModifier(id);
    drawn += (i < 10 ? " " : " !") + id;
  }
  SCOPED_TRACE(drawn);
  Health().SetValue(20);  // keeps the battle short
  EnemyHealth().SetValue(20);

  EXPECT_TRUE(crew.Fight(300).has_value()) << Health().Value() << " to " << EnemyHealth().Value() << ", " << shots;
  EXPECT_LT(shots, 60 + 2 * crew.FightSeconds());
  for (const int number : {Health().Value(), Armor().Value(), EnemyHealth().Value(), Money().Value()})
    EXPECT_TRUE(number >= 0 && number < 1000) << number;
}

INSTANTIATE_TEST_SUITE_P(Seed, RandomModifiers, testing::Values(1, 2, 8));

struct ModifiersInSession : testing::Test, FloorSteps {
  /// The modifiers and figures of the icons that show.
  static std::string Icons() {
    std::string seen;
    for (const auto& strip : SceneManager::FindAll<UIModIconOnBattleManager>())
      for (const auto& icon : strip->GetObject().FindAllBelow<UIModIconOnBattleView>())
        seen += FormatPattern("{0}{1} {2}/{3} x{4};", strip->IsAlly() ? "" : "!", icon->Modifier()->ID(),
                              icon->Figures().counter, icon->Figures().maxCounter, icon->Figures().stack);
    return seen;
  }
  /// Of the enemy's icons.
  static int Rows() {
    std::set<float> heights;
    for (const auto& strip : SceneManager::FindAll<UIModIconOnBattleManager>())
      if (!strip->IsAlly())
        for (const auto& icon : strip->GetObject().FindAllBelow<UIModIconOnBattleView>())
          heights.insert(icon->GetObject().LocalPosition().y);
    return static_cast<int>(heights.size());
  }
  template <class Look>
  void ExpectEverywhere(Look look, const decltype(look())& expected) {
    room.StepSeconds(1.5f);
    for (int peer = 0; peer < 2; ++peer) EXPECT_EQ(room.On(peer, look), expected) << peer;
  }

  void Start(const Ids& ids) {
    room.AddGames(2);
    room.Join();
    for (int peer = 0; peer < 2; ++peer)
      room.On(peer, [&] {
        VariableGetter::GetActivePlayerDataSet()->Clean();
        VariableGetter::GetActivePlayerDataSet()->Add(VariableGetter::GetPlayerData(peer + 1));
        VariableGetter::GetGameplayStartTrigger()->RegisterOnRaise([this] { ++started; });
        LoadQuietBattle(ids);
      });
    ASSERT_TRUE(room.StepUntil([&] { return started == 2; }, 20));
    room.On(0, Calm);
  }

  /// The host asks for a hero beside the machine.
  void PunchAsGuest(const std::string& machine) {
    room.On(1, [&] { HeroOfPlayer(2).Warp(Machine(machine)->Position() + Vector3::Back() * 3); });
    room.StepSeconds(0.5f);
    room.On(1, [&] { Punch(machine); });
  }

  int started = 0;
  TestRoom room{kBadLine};
};

TEST_F(ModifiersInSession, AClientSeesTheHostsIconsAndMachinesAndWorksASwitch) {
  Start({"Metronome", "Grudge", "PowerBuff", "ArmorGenerator", "Rockets", "Upgrader"});
  room.On(0, [] {
    VariableGetter::GetEnemySetModifierTrigger()->Raise("Bristle");
    for (int i = 0; i < 3; ++i) Fire("Trash");
    Fire("Trash", VariableGetter::GetEventTankAllyGetShot());
  });
  ExpectEverywhere(Icons,
                   "Metronome 3/5 x0;Grudge 0/0 x1;PowerBuff 0/0 x0;ArmorGenerator 0/0 x0;Rockets 0/0 x0;"
                   "Upgrader 0/0 x0;!FullSteam 0/0 x0;!Bristle 0/3 x0;");
  ExpectEverywhere(Rows, 1);
  for (int peer = 0; peer < 2; ++peer) room.On(peer, [] { Remove("Metronome"); });
  ExpectEverywhere(Icons,
                   "Grudge 0/0 x1;PowerBuff 0/0 x0;ArmorGenerator 0/0 x0;Rockets 0/0 x0;Upgrader 0/0 x0;"
                   "!FullSteam 0/0 x0;!Bristle 0/3 x0;");
  const auto wanted = [] { return SceneManager::FindFirst<ArmorGenerator>()->CurrentAcceptedScrap(); };
  ExpectEverywhere(wanted, room.On(0, wanted));
  const auto places = [] { return List<Vector3>{Machine("PowerBuff")->Position(), Machine("Upgrader")->Position()}; };
  ExpectEverywhere(places, room.On(0, places));
  ExpectEverywhere([] { return SceneManager::FindFirst<BeltDevice>()->IsReady(); }, true);

  const auto hold = [&](KeyCode key, float seconds) {
    for (const bool isDown : {true, false}) {
      room.On(1, [&] {
        Input::Current().GetPlayer(1)->AddController(Input::Current().Keyboard());
        SetKeyDown(key, isDown);
      });
      room.StepSeconds(seconds);
    }
  };
  room.On(1, [] {
    for (const auto& hero : SceneManager::FindAll<CharacterView>())
      if (hero->IsOwnedHere()) hero->SetPosition(Machine("PowerBuff")->Position() + Vector3::Right() * 3);
  });
  hold(KeyCode::A, 0.5f);
  const auto prompts = [] { return SceneManager::FindAll<InteractionNotification>().Count(); };
  EXPECT_EQ(room.On(0, prompts), 0);
  EXPECT_EQ(room.On(1, prompts), 1);
  hold(KeyCode::J, 0.1f);
  ExpectEverywhere(prompts, 0);
  ExpectEverywhere([] { return Machine("PowerBuff")->Find<SwitchController>()->IsOnCooldown(); }, true);
  EXPECT_EQ(room.On(0, [] { return GlobalConstant::instance()->EnemyDamageModifier; }), 2);

  PunchAsGuest("Rockets");
  ExpectEverywhere([] { return static_cast<bool>(Machine("Rocket")); }, true);
  room.StepSeconds(4);
  ExpectEverywhere([] { return static_cast<bool>(Machine("Rocket")); }, false);
}

TEST_F(ModifiersInSession, BesideAShotsDamageStandsWhatHasChangedIt) {
  Start({"LoneWolf", "Underdog"});
  const auto reasons = [] {
    std::string seen;
    for (const auto& panel : SceneManager::FindAll<ProjectileDataView>())
      if (const Ref<SceneObject> reason = panel->GetObject().FindChild("Panel/Damage/Reason"); reason->IsActiveSelf())
        seen += reason->Find<AtlasUIPicker>()->AssetName() + ";";
    return seen;
  };
  room.On(0, [] { Fire("Glacier", VariableGetter::GetEventEnemyShoot()); });
  ExpectEverywhere(reasons, "");
  room.On(0, [] { Fire("IceSpike"); });
  ExpectEverywhere(reasons, "LoneWolf;");  // which adds more than the other
  room.On(0, [] { Fire("IceSpike"); });
  ExpectEverywhere(reasons, "LoneWolf;Underdog;");
  room.On(0, [] {
    Raise("MedusaPower");
    VariableGetter::GetEnemySetModifierTrigger()->Raise("GoodSport");
    Health().SetValue(20);
    Fire("Trash", VariableGetter::GetEventEnemyShoot());  // gains as much as it loses
  });
  ExpectEverywhere(reasons, "");
}

TEST_F(ModifiersInSession, FedMachinesWorkOnceAndShowItToAClient) {
  Start({"BeltSpeed", "MedusaPower", "ArmorGenerator", "BulletTime"});
  const auto scraps = [] { return SceneManager::FindAll<ProjectileScrapController>().Count(); };
  const int lying = room.On(0, scraps);
  const float plain = room.On(0, BeltSpeed);
  room.On(0, [] {
    Fire("Trash", VariableGetter::GetEventEnemyShoot());
    Feed("BeltSpeed");
    Feed("MedusaPower");
    Feed("ArmorGenerator", SceneManager::FindFirst<ArmorGenerator>()->CurrentAcceptedScrap());
  });
  PunchAsGuest("BulletTime");
  room.StepSeconds(1);
  ExpectEverywhere(BeltSpeed, 2 * plain);
  for (const char* name : {"MedusaPower", "BulletTime"})
    ExpectEverywhere([&] { return Machine(name)->Find<SwitchController>()->IsOnCooldown(); }, true);
  ExpectEverywhere(scraps, lying);
  EXPECT_EQ(room.On(0, InFlight), 0);
  EXPECT_EQ(room.On(0, [] { return Armor().Value(); }), 2);

  room.StepSeconds(31);
  ExpectEverywhere(BeltSpeed, plain);
  const auto thrownOut = [] { return SceneManager::FindAll<ProjectileScrapController>().Last()->Position(); };
  ExpectEverywhere(scraps, lying + 1);
  EXPECT_LT(Distance(room.On(0, thrownOut), room.On(1, thrownOut)), 0.3f);
}

/// It would see and hear its own armour break as soon as the host's is here.
TEST_F(ModifiersInSession, AGuestLeavesTheArmourToTheHost) {
  Start({"Plating"});
  ExpectEverywhere([] { return Armor().Value(); }, 5);
  room.On(1, [] {
    ModifierController::TryGetActiveController(false)->OnBattleStart();
    EXPECT_EQ(Armor().Value(), 5);
  });
}

TEST_F(ModifiersInSession, ThePaintShopGivesTheNextColourAndAGuestHearsItWorkAndTheScrapLand) {
  Start({"PaintShop", "Sights"});
  ExpectEverywhere([] { return BattleEffectVariable::Get()->GetBoolValue("Throw Auto Aim"); }, true);
  const auto scraps = [] { return SceneManager::FindAll<ProjectileScrapController>(); };
  const int lying = room.On(0, scraps).Count();
  room.On(0, [] { Feed("PaintShop", 3); });
  for (const char* sound : {"Scrap Painted", "Gear Lands"})
    EXPECT_TRUE(room.StepUntil([&] { return room.On(1, [&] { return Audio::Current().IsPlaying(sound); }); }, 3))
        << sound;
  ExpectEverywhere([&] { return scraps().Count(); }, lying + 1);
  ExpectEverywhere([&] { return scraps().Last()->ScrapType(); }, 0);
}

TEST_F(ModifiersInSession, TheShotClockDispensesByItselfSoonerAfterBlowsAndShowsAGuestItsShots) {
  Start({"ShotClock"});
  const auto shots = [] { return SceneManager::FindAll<ItemResourceView>().Count(); };
  const auto queue = [] {
    List<std::string> ids;
    for (const Shot& card : Machine("ShotClock")->Find<ItemDispenserController>()->Queue())
      ids.Add(card ? card->initialData->GetID() : "");
    return ids;
  };
  room.StepSeconds(6);
  EXPECT_NE(room.On(0, queue).First(), "");
  ExpectEverywhere(queue, room.On(0, queue));
  EXPECT_EQ(room.On(0, shots), 0);

  for (int blow = 0; blow < 40; ++blow) room.On(0, [] { Machine("ShotClock")->Find<IDamageable>()->TryGetDamaged(4); });
  room.StepSeconds(1);
  EXPECT_EQ(room.On(0, shots), 1);
  ExpectEverywhere(queue, room.On(0, queue));
}

TEST_F(ModifiersInSession, EachHearsWhatTheOtherTakesInHand) {
  Start({});
  for (const int doer : {0, 1}) {
    room.On(doer, [] { VariableGetter::GetGrabObjectSuccessEvent()->Raise(); });
    const auto hears = [&] { return room.On(1 - doer, [] { return Audio::Current().IsPlaying("Pick Up"); }); };
    EXPECT_TRUE(room.StepUntil(hears, 3)) << "of " << doer;
    room.StepSeconds(2);  // until it is quiet again
  }
}

TEST_F(ModifiersInSession, AClientSeesTheArmourCatchDebris) {
  Start({"ReactiveArmor"});
  const auto pieces = [] {
    return SceneManager::FindFirst<ModifierOnTankReactiveArmor>()->GetObject().FindAllBelow<SpriteRenderer>().Count();
  };
  const int atRest = room.On(1, pieces);
  room.On(0, [] { VariableGetter::GetEventTankAllyGetShot()->Raise(NewShot("Trash")); });
  EXPECT_TRUE(room.StepUntil([&] { return room.On(1, pieces) > atRest; }, 1));
}

TEST_F(ModifiersInSession, DevicesFireOnceAndShowItToAClient) {
  Start({"AutoCannon", "EssenceLaser", "AngryStompTrigger"});
  int shots[2] = {}, beams[2] = {};
  for (int peer = 0; peer < 2; ++peer)
    room.On(peer, [&] {
      VariableGetter::GetEventAllyShoot()->RegisterOnRaise([&, peer](Shot) { ++shots[peer]; });
      LoadData<GameEvent>("EventTrigger/Gameplay/Trigger_Gameplay_Laser_Beam")->RegisterOnRaise([&, peer] {
        ++beams[peer];
      });
    });
  const Ref<EnemyBehaviour> mite = room.On(0, [] {
    Machine("StompPlug")->Find<GrabableComponent>()->TossToPosition({19.5f, 0, 1.5f});
    Machine("StompSocket")->Find<GrabableComponent>()->TossToPosition({22.5f, 0, 1.5f});
    return EnemyBehaviourManager::SpawnEnemyWithRandomPosition("Mite", EnemyBehaviourManager::kBoardingPoint);
  });
  room.StepSeconds(3.5f);
  room.On(0, [&] { mite->TryGetDamaged(999); });
  room.StepSeconds(3);
  ExpectEverywhere([] { return static_cast<bool>(SceneManager::FindFirst<AngryStompTrigger>()); }, false);
  ExpectEverywhere(Held, "AutoCannon EssenceLaser ");
  EXPECT_EQ(beams[0], 1);
  EXPECT_EQ(beams[1], 1);

  EXPECT_TRUE(room.StepUntil([&] { return room.On(1, [] { return static_cast<bool>(Machine("Casing")); }); }, 15));
  EXPECT_EQ(shots[0], 2);
  EXPECT_EQ(shots[1], 0);

  room.On(1, [] {  // where there is no room for it
    Machine("Casing")->Find<GrabableComponent>()->ForceTossToPosition(Machine("AutoCannon")->Position());
  });
  EXPECT_TRUE(room.StepUntil([&] { return room.On(1, [] { return !Machine("Casing"); }); }, 5));
}

TEST_F(ModifiersInSession, AGuestWhoIsLateForTheRunHasTheHostsRelicsAndShots) {
  room.AddGames(2, [] {
    TankData::GetAllyTank()->SetTank(TankVariable::DefaultTank());
    Copy(AssetStore::Load<SceneObject>("Modifier/Loader"));
  });
  room.Join();
  room.StepSeconds(3);
  for (int peer = 0; peer < 2; ++peer) {
    room.On(peer, [&] {
      MainMenuEventExtension::GetRelicBasket()->Add(peer == 0 ? "Grease" : "Plating");
      SaveGameProgression::Get()->SetLastResearchedProjectile("Ramrod");
      Copy(AssetStore::Load<SceneObject>("Tutorial/LessonTank"))->Find<TankStatusInitiator>()->StartInit();
    });
    room.StepSeconds(1);
  }
  ExpectEverywhere(Held, "BeltSpeed Grease ");
  for (int peer = 0; peer < 2; ++peer) room.On(peer, [&] { MaxHealth().SetValue(peer == 0 ? 58 : 66); });
  ExpectEverywhere([] { return MaxHealth().Value(); }, 58);
  const auto isKept = [] { return SaveGameProgression::Get()->Data().LastResearchedProjectile == "Ramrod"; };
  EXPECT_FALSE(room.On(0, isKept));
  EXPECT_TRUE(room.On(1, isKept));

  room.On(0, [] {
    for (int i = 0; i < 30; ++i) VariableGetter::GetCurrentCurrentProjectileBank()->AddNewProjectile(Kind("SparkCell"));
  });
  for (const char* id : {"Overhaul", "SpringClean", "SpareShells"})
    for (int peer = 0; peer < 2; ++peer) room.On(peer, [&] { Add(id); });
  const auto bank = [] {
    Ids ids;
    for (const auto& kind : VariableGetter::GetCurrentCurrentProjectileBank()->Value()) ids.Add(kind->GetID());
    return ids;
  };
  ExpectEverywhere(bank, room.On(0, bank));

  std::string noticed;
  room.On(1, [&] {
    QueuePopUpExtension::GetPopUpUpgradeEvent()->RegisterOnRaise(
        [&](const Ref<ItemResourceData>& upgrade) { noticed += upgrade->GetID() + " "; });
  });
  room.On(0, [] { VariableGetter::GetCurrentCurrentProjectileBank()->UpgradeProjectile(Kind("SparkCell")); });
  room.StepSeconds(1);
  EXPECT_EQ(noticed, Kind("SparkCell")->upgradableInto->GetID() + " ");
}

}  // namespace
}  // namespace gearlock
