// Machines that modifiers put on the floor.
#include "game/battle/switches/SwitchController.h"
#include "game/character/CharacterView.h"
#include "game/data/definitions/DifficultySettingExtension.h"
#include "game/data/registry/ModifierExtension.h"
#include "game/data/registry/StringsVariable.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/stage/GameStageManager.h"
#include "game/stage/StageDataVariable.h"
#include "game/stage/objects/SlidingProps.h"
#include "game/stage/objects/Traps.h"
#include "game/tank/belts/BeltSystemManagerSetting.h"
#include "game/tank/devices/AngryStompTrigger.h"
#include "game/tank/devices/ArmorGenerator.h"
#include "game/tank/devices/BeltDevice.h"
#include "tests/game/modifier/ModifiersInBattle.h"

namespace gearlock {
namespace {

struct ModifierMachines : ModifiersInBattle {};

TEST_F(ModifierMachines, SwitchesChangeTheDamageForTheirTime) {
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
  EXPECT_EQ(Machine("PowerBuff")->Find<DamageableComponent>()->TryGetDamaged(1, Board()), DamageHitInfo::ignored)
      << "boarders work no machine";
}

TEST_F(ModifierMachines, SwitchesStopWipeAndParryShots) {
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

TEST_F(ModifierMachines, ThoseThatLieAboutStayBehindInARaid) {
  Start({"Replacer"}, "Modifier_Raid");
  EXPECT_FALSE(Machine("Replacer"));
}

TEST_F(ModifierMachines, NoneThatLiesAboutBeginsOnAHeroAPuckOrATrap) {
  StageDataVariable::Get()->ChangeGameStage("Icehouse");
  StageDataVariable::Get()->LockArena = true;
  Start({"Replacer"});
  for (int i = 0; i < 99; ++i) Ally()->OnEnterCurrentStage();  // until the floor is full
  List<Ref<SceneObject>> spared = SceneManager::FindAllByTag("Respawn");
  for (const auto& puck : SceneManager::FindAll<StompableBouncingObject>()) spared.Add(&puck->GetObject());
  for (const auto& trap : SceneManager::FindAll<IcicleTrap>()) spared.Add(&trap->GetObject());
  for (const auto& machine : SceneManager::FindAll<BeltDevice>())
    for (const auto& thing : spared) EXPECT_GT(Distance(machine->Position(), thing->Position()), 2) << thing->Name();
}

TEST_F(ModifierMachines, TheOverdriveGivesItsScrapBackAndEndsWithTheScene) {
  Start({"BeltSpeed", "EggTimer"});
  const float plain = BeltSpeed();
  const auto scrap = NewScrap();
  const auto overdrive = Machine("BeltSpeed");
  scrap->TossToPosition(overdrive->Position());
  game.StepSeconds(2);
  EXPECT_FLOAT_EQ(BeltSpeed(), plain * 2);
  EXPECT_FALSE(scrap->IsActiveAndEnabled());
  const auto sleeps = [&] { return overdrive->FindChild("Asleep")->IsActiveSelf(); };
  EXPECT_FALSE(sleeps());
  game.StepSeconds(7);
  EXPECT_TRUE(sleeps());
  game.StepSeconds(22.5f);
  EXPECT_FALSE(sleeps());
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

TEST_F(ModifierMachines, DevicesMakeArmourAndShots) {
  Start({"ArmorGenerator", "ReactiveArmor", "AutoCannon"});
  const auto press = SceneManager::FindFirst<ArmorGenerator>();
  Feed("ArmorGenerator", press->CurrentAcceptedScrap());
  game.StepSeconds(2);
  EXPECT_EQ(Armor().Value(), 2);
  Feed("ArmorGenerator", (press->CurrentAcceptedScrap() + 1) % 4);
  game.StepSeconds(2);
  EXPECT_EQ(Armor().Value(), 2);
  EXPECT_FALSE(press->Find<GrabableAbsorber>()->IsEnabled());
  for (const bool isOn : {false, true}) press->SetActive(isOn);
  EXPECT_TRUE(press->Find<GrabableAbsorber>()->IsEnabled()) << "a rest that is cut short is over";

  EXPECT_EQ(Harm(false), 2);
  game.StepSeconds(1);
  EXPECT_EQ(Armor().Value(), 2);

  EXPECT_EQ(InFlight(), 0);
  game.StepSeconds(15.2f);
  EXPECT_EQ(InFlight(), 1);
  EXPECT_TRUE(Machine("Casing"));
  game.StepSeconds(4);
  EXPECT_FALSE(Machine("Casing"));
  EXPECT_TRUE(press->Find<GrabableAbsorber>()->IsEnabled()) << "a wrong piece stops it only for a while";
}

TEST_F(ModifierMachines, BeltDevicesWorkOnceAndRest) {
  const auto timesReady = std::make_shared<int>(0);
  VariableGetter::GetEventTrigger("Gameplay/Trigger_Gameplay_Machine_Ready")->RegisterOnRaise([=] { ++*timesReady; });
  Start({"Upgrader", "Splitter", "Replacer"});
  game.Step(2);
  const std::pair<const char*, const char*> cases[] = {
      {"Upgrader", "Glacier"}, {"Splitter", "IceSpikeIceSpike"}, {"Replacer", "BlazeBomb"}};
  EXPECT_EQ(PassThrough("Upgrader", true), "Glacier") << "which is no work, and needs no rest";
  for (const auto& [device, result] : cases) {
    EXPECT_EQ(PassThrough(device), result);
    EXPECT_EQ(PassThrough(device), "IceSpike");
  }
  game.StepSeconds(20);
  for (const auto& device : SceneManager::FindAll<BeltDevice>()) EXPECT_TRUE(device->IsReady()) << device->Name();
  EXPECT_EQ(*timesReady, 2);  // the replacer is heard when it turns
  EXPECT_EQ(PassThrough("Splitter", true), "GlacierGlacier");
}

TEST_F(ModifierMachines, TheSplitterWearsItsBeltEachTimeAfterAFewCuts) {
  Start({"Splitter"});
  BeltSystemManagerSetting::Instance()->convBeltIsOccasionalBreak = true;
  const auto splitter = Machine("Splitter")->Find<BeltDevice>();
  const auto belt = splitter->Find<PipeAssembler>();
  const auto cutsUntilWorn = [&] {
    belt->CopyBreakStateFrom({});
    game.Step();
    int cuts = 0;
    for (; cuts < 20 && splitter->IsReady(); ++cuts) {
      PassThrough("Splitter");
      for (int rest = 0; rest < 999 && !splitter->IsReady() && !belt->IsWarning(); ++rest) game.StepSeconds(0.1f, 0.1f);
    }
    return cuts;
  };
  const int usual = cutsUntilWorn();
  EXPECT_GT(usual, 1);
  DifficultySettingExtension::CurrentSetting()->SpecialBeltBonusDurability += 2;
  EXPECT_EQ(cutsUntilWorn(), usual);
  EXPECT_EQ(cutsUntilWorn(), usual + 2) << "an easier game spares it";
}

TEST_F(ModifierMachines, TheThumperFiresOnceItsHalvesLieRight) {
  Start({"AngryStompTrigger"});
  SceneManager::FindFirst<CharacterView>()->SetActive(false);  // who would catch a half that flies by
  const auto put = [&](const char* half, float x) {
    Machine(half)->Find<GrabableComponent>()->TossToPosition({x, 0, 1.5f});
    game.StepSeconds(3);
  };
  put("StompSocket", 22.5f);
  put("StompPlug", 19.5f);
  put("StompSocket", 16.5f);  // before they are charged
  game.StepSeconds(4);
  EXPECT_EQ(InFlight(), 0);
  put("StompSocket", 22.5f);
  game.StepSeconds(4);
  EXPECT_EQ(InFlight(), 1);
  EXPECT_FALSE(SceneManager::FindFirst<AngryStompTrigger>());
  EXPECT_TRUE(Ally()->GetAllActiveModifier().IsEmpty());
}

TEST_F(ModifierMachines, TheThumpersHalvesNeverBeginSideBySide) {
  Start({"AngryStompTrigger"});
  for (int battle = 0; battle < 300; ++battle) {
    for (const char* half : {"StompPlug", "StompSocket"}) DestroyNow(Machine(half));
    Ally()->OnEnterCurrentStage();
    ASSERT_GT(Distance(Machine("StompSocket")->Position(), Machine("StompPlug")->Position() + Vector3(3, 0, 0)), 1);
  }
}

struct MachinesOnAStage : ModifiersInBattle, testing::WithParamInterface<std::string> {};

TEST_P(MachinesOnAStage, AllFindACellOfTheirOwnToWhichNothingIsThrown) {
  using Grid = ItemGridPositionManager;
  Ids ids = LoadData<StringsVariable>("Variable/Modifiers/Pools/Machines")->Values;
  ids = {"AutoCannon", "ArmorGenerator", "Rockets", "PowerBuff", "BeltSpeed", "Upgrader", "Splitter"};
  Start(ids, GetParam() == "Workshop" ? "" : "Modifier_" + GetParam());
  ASSERT_TRUE(GameStageManager::ActiveStageObject()->Name().starts_with(GetParam()));

  Grid::Cells taken;
  for (const std::string& id : ids) {
    ASSERT_TRUE(Machine(id)) << id;
    const Vector2Int cell = Grid::GetIntGridPositionAt(Machine(id)->Position());
    EXPECT_FALSE(taken.Contains(cell)) << id;
    EXPECT_FALSE(Grid::GetAllEmptyTilePositions({.allowOnGrabable = true}).Contains(cell)) << id;
    taken.Add(cell);
  }
}

INSTANTIATE_TEST_SUITE_P(Stages, MachinesOnAStage,
                         testing::Values("Workshop", "WeightLimit", "Portal", "Hologram", "Trampoline", "Recycler"));

}  // namespace
}  // namespace gearlock
