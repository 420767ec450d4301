// The real gameplay scene, played through the controllers.

#include <fmt/format.h>
#include <malloc.h>

#include <deque>

#include "engine/audio/Audio.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderSystem.h"
#include "engine/render/Text.h"
#include "engine/scene/RoutineScheduler.h"
#include "engine/tween/TweenSystem.h"
#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/battle/hud/UIPlayerOnboardingController.h"
#include "game/character/CharacterHands.h"
#include "game/character/CharacterView.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/pool/GlobalPool.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/FSMData.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/ItemResourceSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/ProjectileScrapSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/GrabableIndicator.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/gameplay/items/ItemResourceView.h"
#include "game/scenes/pause/UIPauseView.h"
#include "game/tank/belts/ConnectibleObject.h"
#include "game/tank/scrap/ProjectileBlueprintController.h"
#include "game/tank/scrap/ProjectileBlueprintItemView.h"
#include "game/tank/scrap/ProjectileCrafter.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "tests/support/ScriptedPlayer.h"
#include "tests/support/Texts.h"

namespace gearlock {
namespace {

using Grid = ItemGridPositionManager;

struct GameplayScene : testing::Test {
  GameplayScene() {
    GameEventRelayer::OnRelay() += [this](const std::string& channel) { ++raised[channel]; };
  }

  /// Without scripted players the keyboard takes the first seat.
  void Enter(int scriptedPlayers) {
    for (int i = 0; i < scriptedPlayers; ++i) crew.emplace_back(game);
    TankData::GetEnemyTank()->SetTank("Empty Enemy");
    SceneManager::Load("GameplayScene");
    game.StepSeconds(1.5f);
    ASSERT_EQ(Raised("Start"), 1);
  }
  void Step() {
    for (ScriptedPlayer& player : crew) player.Play();
    game.Step();
  }
  template <class Condition>
  bool PlayUntil(Condition isMet, int seconds) {
    for (int frame = 0; frame < seconds * 60 && !isMet(); ++frame) Step();
    return isMet();
  }

  int Raised(const std::string& channel) { return raised["Trigger_Gameplay_" + channel]; }
  int Shots() { return raised["Tank Ally Shoot Event"]; }
  const List<Ref<ItemResourceView>>& Projectiles() { return GlobalConstant::instance()->itemResActiveSet->items; }
  Vector3 HeroPosition() { return SceneManager::FindFirst<CharacterView>()->Position(); }

  std::map<std::string, int> raised;
  TestGame game{WithContent()};
  std::deque<ScriptedPlayer> crew;
};

TEST_F(GameplayScene, ThrownScrapBecomesAProjectileThatRidesTheBeltsAndIsFired) {
  Enter(1);
  EXPECT_TRUE(Audio::Current().CurrentMusic());
  ASSERT_TRUE(PlayUntil([&] { return Raised("Blueprint_Success") > 0; }, 40));
  EXPECT_EQ(Raised("ThrowObject"), 2);
  EXPECT_EQ(Raised("Blueprint_Fail"), 0);
  crew[0].isResting = true;
  EXPECT_TRUE(SceneManager::FindAll<ProjectileBlueprintItemView>().Any([](const auto& card) {
    return card->ActivatedIngridients().Count() == 2;
  })) << "the finished card leaves with both pieces ticked";

  ASSERT_TRUE(PlayUntil([&] { return Projectiles().Count() == 1; }, 2));
  const Ref<ItemResourceView> projectile = Projectiles().First();
  const std::string picture = projectile->GetData()->currentData->MidAirSpriteName;
  List<Vector2Int> passed;
  ASSERT_TRUE(PlayUntil(
      [&] {
        if (Shots() == 0) passed.Add(Grid::GetIntGridPositionAt(projectile->Position()));
        return Shots() == 1;
      },
      20));
  for (const BeltHome& belt : BeltHome::OfAllBelts()) EXPECT_TRUE(passed.Contains(belt.cell));
  EXPECT_TRUE(Projectiles().IsEmpty());

  const Ref<SceneObject> shot = SceneManager::FindByName("FlyingProjectile(Clone)");
  ASSERT_TRUE(shot);
  EXPECT_EQ(shot->FindBelow<AtlasPicker>()->AssetName(), picture);
  const float muzzle = shot->Position().x;
  game.StepSeconds(0.5f);
  EXPECT_GT(shot->Position().x, muzzle + 0.5f);
  game.StepSeconds(10);
  EXPECT_FALSE(shot);
}

TEST_F(GameplayScene, ScrapStaggersAHeroOnlyWhenSomebodyThrewIt) {
  Enter(2);
  for (const auto& spawner : SceneManager::FindAll<ProjectileCrafter>()) spawner->SetSpawnActive(false);
  game.StepSeconds(1);
  const List<Ref<CharacterView>> heroes = SceneManager::FindAll<CharacterView>();
  const Ref<GrabableComponent> piece = ProjectileScrapSet::Variable()->scraps().First()->compGrabable();
  const auto isSecondStaggered = [&] { return heroes[1]->stateMachine()->ActiveStateName() == "Staggered"; };
  for (ScriptedPlayer& player : crew) player.isResting = true;

  piece->TossToPosition(heroes[1]->Position());
  EXPECT_FALSE(PlayUntil(isSecondStaggered, 3));

  crew[0].isResting = false;
  ASSERT_TRUE(PlayUntil([&] { return heroes[0]->IsHoldingItem(); }, 10));
  // Empty hands would catch it.
  heroes[1]->itemGrabber()->GrabItem(Copy(AssetStore::Load<GrabableComponent>("ProjectileScrap/BasicScrap")));
  game.StepSeconds(0.2f);  // what has just been picked up can't fly yet
  heroes[0]->Hands().ThrowHeldItemTo(heroes[1]->Position());
  EXPECT_TRUE(PlayUntil(isSecondStaggered, 3));
}

TEST_F(GameplayScene, APointerOrAFingerCanPause) {
  Enter(0);
  for (const char* tap : {"click 60 40", "touch 60 40\nwait 2\nlift"}) {
    game.Play(fmt::format("{}\nwait 5", tap));
    EXPECT_TRUE(SceneManager::FindFirst<UIPauseView>()) << tap;
    game.Play("press Return\nwait 30");  // it shrinks away
    EXPECT_FALSE(SceneManager::FindFirst<UIPauseView>());
  }
}

TEST_F(GameplayScene, TheWholeFloorIsInViewOnPhonesAndTablets) {
  Enter(0);
  for (const int width : {2400, 1920, 1440}) {
    RenderSystem::Current().SetResolution(width, 1080, false);
    game.Step(2);
    for (const Vector3& corner : {Vector3(0, 0, 0), Vector3(36, 0, 21)}) {
      const Vector3 seen = Camera::Main()->WorldToViewportPoint(corner);
      EXPECT_TRUE(seen.x > 0 && seen.x < 1 && seen.y > 0 && seen.y < 1) << width;
    }
  }
}

TEST_F(GameplayScene, ThePauseStopsTheGameUntilItIsAnswered) {
  Enter(0);
  for (const char* answer : {"Escape", "Return", "Backspace"}) {
    SCOPED_TRACE(answer);
    game.Play("hold A\nwait 1\npress Escape");
    const Vector3 before = HeroPosition();
    game.Step(5);
    EXPECT_TRUE(SceneManager::FindFirst<UIPauseView>());
    EXPECT_EQ(Time::Scale(), 0);
    EXPECT_EQ(HeroPosition(), before);

    game.Play(fmt::format("press {}\nwait 8\nrelease A\nwait 20", answer));
    EXPECT_FALSE(SceneManager::FindFirst<UIPauseView>());
    EXPECT_LT(HeroPosition().x, before.x);
  }
}

TEST_F(GameplayScene, GivingUpIsADefeatWithItsBillAndTheNextBattleBeginsAfresh) {
  Enter(0);
  game.StepSeconds(8);
  ASSERT_GT(ProjectileScrapSet::Variable()->ScrapCount(), 2);
  game.Play("press Escape\nwait 15\npress Down\nwait 5\npress Down\nwait 5\npress Return");
  game.Play("wait 5\npress Right\nwait 5\npress Return");
  game.Play("await text DEFEAT", 5);
  bool hasSeenBill = false;
  for (int second = 0; second < 40 && SceneManager::ActiveName() != "MainMenuScene"; ++second) {
    game.Play("press Return", 60);
    hasSeenBill |= Shows("Gasket's bill");
  }
  EXPECT_TRUE(hasSeenBill);
  ASSERT_EQ(SceneManager::ActiveName(), "MainMenuScene");
  EXPECT_EQ(Time::Scale(), 1);

  game.StepSeconds(2);
  raised.clear();
  VariableGetter::GetPlayerData(1)->SetUsedCharacter("Wren");  // as the menu would
  Enter(0);
  EXPECT_EQ(ProjectileScrapSet::Variable()->ScrapCount(), 2) << "the first card's pieces";
  EXPECT_EQ(SceneManager::FindAll<CharacterView>().Count(), 1);
  EXPECT_EQ(SceneManager::FindAll<ProjectileBlueprintItemView>().Count(), 3);
}

/// What the game holds while the crew rests, apart from the scrap that happens to lie about, its marks and prompts, and
/// shots in the air.
struct Census {
  int activeObjects = 0, objects = 0;
  int assets = AssetStore::Current().Count();
  int tweens = static_cast<int>(TweenSystem::Current().All().size());
  int routines = RoutineScheduler::Current().Count();
  size_t heap = mallinfo2().uordblks;  // bytes; the sanitizers' heap reads as 0

  Census() {
    for (const Ref<SceneObject>& root : SceneManager::ActiveRoots()) Count(*root);
    for (const Ref<GlobalPool>& pool : SceneManager::FindAll<GlobalPool>()) Count(pool->GetObject());
  }
  void Count(const SceneObject& object) {
    if (object.Find<ProjectileScrapController>() || object.Find<GrabableIndicator>() ||
        object.Find<UIPlayerOnboardingController>() || object.Find<TankProjectileMidAirView>())
      return;
    ++objects;
    activeObjects += object.IsActiveInHierarchy();
    for (const Ref<SceneObject>& child : object.Children()) Count(*child);
  }
};

struct Soak : GameplayScene {
  /// Without a share of mischief the crew rests.
  void Run(int seconds, std::optional<float> mischief) {
    for (ScriptedPlayer& player : crew) {
      player.isResting = !mischief;
      player.mischief = mischief.value_or(0);
    }
    for (int frame = 0; frame < seconds * 60; ++frame) {
      Step();
      for (const Ref<ProjectileScrapController>& piece : ProjectileScrapSet::Variable()->scraps())
        if (!scrap.Contains(piece)) scrap.Add(piece);
      scrapGone += scrap.RemoveWhere([](const auto& piece) { return !piece; });
    }
  }

  static bool IsAnybodyBusy() {
    return SceneManager::FindAll<CharacterView>().Any([](const auto& hero) { return hero->IsHoldingItem(); });
  }

  void ExpectAllAccountedFor() {
    EXPECT_EQ(scrapGone, Raised("Scrap_Reloaded")) << "scrap leaves by the recycler alone";
    EXPECT_EQ(scrap.Count(), SceneManager::FindAll<ProjectileScrapController>(true).Count());
    EXPECT_EQ(Raised("Item_Dispensed"), Raised("Blueprint_Success") + Raised("Blueprint_Fail"));
    EXPECT_EQ(Raised("Item_Dispensed"), Shots() + Raised("Item_Landed") + Projectiles().Count());
    EXPECT_EQ(SceneManager::FindAll<ProjectileBlueprintItemView>().Count(), 3);

    const List<Ref<GrabableComponent>> items = SceneManager::FindAll<GrabableComponent>();
    EXPECT_EQ(items.Count(), scrap.Count() + crew[0].beltsToKeep.Count() + 1);  // the anvil
    List<Vector2Int> taken;
    for (const Ref<GrabableComponent>& item : items) {
      if (item->airborne() && !item->GetLastGrabber()) continue;  // fresh from a spawner
      const Vector2Int cell = Grid::GetIntGridPositionAt(item->Position());
      SCOPED_TRACE(fmt::format("{} on {}, {}", item->Name(), cell.x, cell.y));
      EXPECT_FALSE(item->airborne());
      EXPECT_NEAR(item->Position().y, 0, 0.1f);
      EXPECT_FALSE(Grid::IsPosColliding(cell));
      EXPECT_FALSE(taken.Contains(cell));
      taken.Add(cell);
    }
    for (const Ref<CharacterView>& hero : SceneManager::FindAll<CharacterView>()) {
      EXPECT_EQ(hero->stateMachine()->ActiveStateName(), "Idle");
      EXPECT_TRUE(Grid::IsPuttingConveyorInsideGrid(Grid::GetIntGridPositionAt(hero->Position())));
      EXPECT_NEAR(hero->Position().y, 0, 0.3f);
    }
  }

  List<Ref<ProjectileScrapController>> scrap;
  int scrapGone = 0;
};

// GEARLOCK_SOAK_MINUTES=60 makes an hour of it.
TEST_F(Soak, FourPlayersLoseNothingAndMemoryStaysSteady) {
  const char* wish = std::getenv("GEARLOCK_SOAK_MINUTES");
  const int minutes = wish ? std::atoi(wish) : 2;
  TextFont::Default();  // is kept, and would be opened when a text first needs it
  Enter(4);
  EnemyBehaviourManager::instance->SetEnabled(false);  // boarders would never let the floor come to rest
  for (ScriptedPlayer& player : crew) player.beltsToKeep = BeltHome::OfAllBelts();

  std::optional<Census> first;
  for (int minute = 1; minute <= minutes && !HasFailure(); ++minute) {
    SCOPED_TRACE(fmt::format("minute {}", minute));
    // Half a minute of havoc, after which it must be possible to put things right and fire again.
    Run(30, 0.2f);
    const int shotsBefore = Shots();
    Run(30, 0.01f);
    Run(12, std::nullopt);
    if (IsAnybodyBusy()) Run(12, std::nullopt);  // an errand is given up after 16 seconds
    EXPECT_GT(Shots(), shotsBefore);
    ExpectAllAccountedFor();

    const Census now;
    if (wish)
      fmt::print(
          "minute {}: {} shots, {} failed, {} lost; {} objects ({} active), {} assets, {} tweens, {} routines, {} kB\n",
          minute, Shots(), Raised("Blueprint_Fail"), Raised("Item_Landed"), now.objects, now.activeObjects, now.assets,
          now.tweens, now.routines, now.heap / 1024);
    if (!first) first = now;
    EXPECT_LE(now.activeObjects, first->activeObjects + 24);  // whoever rests beside scrap has a mark on it
    EXPECT_LE(SceneManager::FindAll<TankProjectileMidAirView>().Count(), 8);
    EXPECT_LE(now.tweens, first->tweens + 3);
    EXPECT_LE(now.routines, first->routines + 3);
    // Pools grow to the most that was ever needed at once, and rare effects are loaded late.
    EXPECT_LE(now.objects, first->objects + 150);
    EXPECT_LE(now.assets, first->assets + 350);  // the cards' materials are freed 256 at a time
    EXPECT_LE(now.heap, first->heap + 1'000'000);
  }
}

}  // namespace
}  // namespace gearlock
