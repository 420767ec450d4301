/*
 * Fills the registries of scene members by hand and checks what their queries answer, which
 * repeats they accept and when they notify. Most tests work on a fresh set asset and on components
 * whose objects sleep, so the members are exactly those a test added. The last two tests run in a
 * yard instead, because they need a floor to stand on or heroes that can walk. Random choices are
 * repeated until a biased answer would almost surely show.
 */
#include "game/character/CharacterView.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/EnemySet.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/PrefabReplacerSet.h"
#include "game/data/registry/ProjectileScrapSet.h"
#include "game/data/registry/TankEnvironmentSet.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/stage/StageMarkers.h"
#include "game/tank/environment/TankEnvironmentObject.h"
#include "game/tank/scrap/ProjectileScrapController.h"
#include "tests/support/TestGame.h"
#include "tests/support/Yard.h"

namespace gearlock {

namespace {

struct MemberSetsTest : testing::Test {
  /// It sleeps, so that it joins no set by itself.
  template <class T>
  Ref<T> Place(const Vector3& position = {}) {
    const Ref<SceneObject> object = NewObject("Member");
    // Sleep has to come before the component is added, because a component on an awake object
    // could join its set at once and upset the counts.
    object->SetActive(false);
    object->SetPosition(position);
    return object->Add<T>();
  }

  TestGame game;
};

TEST_F(MemberSetsTest, DistancesAreInThreeDimensionsAndTiesGoToTheEarlier) {
  const auto set = AssetStore::Create<TankEnvironmentSet>();
  // An empty set answers with null, and with an infinite distance, so a caller comparing distances
  // needs no special case.
  EXPECT_FALSE(set->GetNearestObject({}));
  EXPECT_FALSE(set->GetRandomObject());
  EXPECT_TRUE(std::isinf(set->GetNearestItemDistanceFrom({})));

  const auto left = Place<TankEnvironmentObject>({-2, 0, 0});
  set->Add(left);
  EXPECT_EQ(set->GetNearestObject({-2, 0, 0}), left);
  // A sole member at the very point asked about is the nearest at distance 0, yet it does not
  // count as the furthest.
  EXPECT_FALSE(set->GetFurthestObject({-2, 0, 0}));

  const auto right = Place<TankEnvironmentObject>({2, 0, 0}), above = Place<TankEnvironmentObject>({0, 5, 0});
  // The second adding of left is ignored and does not move it to the end, which leaves four
  // members with left still first.
  for (const auto& member : {right, above, Place<TankEnvironmentObject>({0, 0, 5}), left}) set->Add(member);
  EXPECT_EQ(set->ItemCount(), 4);
  // Both left and right lie 2 from the origin, and left was added earlier. In the same way above
  // beats the member at z = 5, since both lie 5 away.
  EXPECT_EQ(set->GetNearestObject({}), left);
  EXPECT_EQ(set->GetFurthestObject({}), above);
  // From (0, 8, 4) to above at (0, 5, 0) the distance is the root of 9 + 16, so 5. Were height
  // left out, the member at z = 5 would win with a distance of 1.
  EXPECT_EQ(set->GetNearestItemDistanceFrom({0, 8, 4}), 5);

  Destroy(left);
  EXPECT_EQ(set->GetNearestObject({}), right) << "the dead are passed over";
}

TEST_F(MemberSetsTest, SeveralRandomMembersAreAllDifferentAndAnyCanComeFirst) {
  const auto set = AssetStore::Create<TankEnvironmentSet>();
  for (int i = 0; i < 3; ++i) set->Add(Place<TankEnvironmentObject>());
  EXPECT_EQ(set->GetRandomObject(2).Count(), 2);

  Map<Ref<TankEnvironmentObject>, int> firsts;
  // If each of the three is equally likely to come first, the chance that one never does in 40
  // rounds is about 3 × (2/3)^40, less than one in a million.
  for (int round = 0; round < 40; ++round) {
    const auto picked = set->GetRandomObject(5);
    // Asking for five of three gives three. As each member is also contained, none can be there
    // twice.
    ASSERT_EQ(picked.Count(), 3);
    for (const auto& member : set->items) ASSERT_TRUE(picked.Contains(member));
    ++firsts.GetOrAdd(picked.First());
  }
  EXPECT_EQ(firsts.Count(), 3);
}

TEST_F(MemberSetsTest, FurnitureIsFoundByItsCell) {
  // With cells 3 wide, the lamp at x = 4, z = 7 falls into cell (1, 2), and its height of 2 plays
  // no part. The other object has x and z swapped and falls into (2, 1).
  AssetStore::Current().AddData("", R"({ "GlobalConstant": { "class": "GlobalConstant", "gridSize": 3 } })");
  const auto set = AssetStore::Create<TankEnvironmentSet>();
  const auto lamp = Place<TankEnvironmentObject>({4, 2, 7});
  set->Add(Place<TankEnvironmentObject>({7, 0, 4}));
  set->Add(lamp);
  EXPECT_EQ(set->GetObjectsAtTile({1, 2}), List<Ref<TankEnvironmentObject>>{lamp});
}

TEST_F(MemberSetsTest, APlaceIsChosenAmongTheBestOfItsSize) {
  const auto set = AssetStore::Create<PrefabReplacerSet>();
  auto add = [&](Vector2Int size, int priority) {
    const auto place = Place<StagePrefabReplacer>();
    place->prefabSize = size;
    place->priority = priority;
    set->Add(place);
    return place;
  };
  add({2, 1}, 1);
  // The first two tie at the highest priority for their size and must share the choice. The entry
  // of size (1, 2) with priority 9 must not win, since a size is not turned round to fit.
  const auto one = add({2, 1}, 3), other = add({2, 1}, 3), negative = add({1, 1}, -5);
  add({1, 2}, 9);
  add({3, 3}, -100000);

  Map<Ref<StagePrefabReplacer>, int> chosen;
  // With two equal candidates, 30 rounds would miss one of them about once in 500 million runs.
  for (int round = 0; round < 30; ++round) ++chosen.GetOrAdd(set->GetObjectWithSize({2, 1}));
  EXPECT_EQ(chosen.Count(), 2);
  EXPECT_TRUE(chosen.Contains(one) && chosen.Contains(other));
  // A negative priority can still be chosen when nothing better has the size, but one of -100000
  // is passed over even when it is alone.
  EXPECT_EQ(set->GetObjectWithSize({1, 1}), negative);
  EXPECT_FALSE(set->GetObjectWithSize({3, 3}));
  EXPECT_FALSE(set->GetObjectWithSize({4, 4}));
}

TEST_F(MemberSetsTest, EachKindOfSetHasItsOwnRuleForRepeatsAndNotices) {
  int notices = 0;
  // Adds one member twice and removes it twice; gives the number of members after each step, then that of notices.
  auto exercise = [&](auto set, auto member, auto add, auto remove, auto& items) {
    // The listeners stay attached between calls, so the count starts again here.
    notices = 0;
    std::string counts;
    // The braces need a single element type, so the adding and the removing method must have the
    // same signature.
    for (auto step : {add, add, remove, remove}) {
      ((*set).*step)(member);
      counts += std::to_string(items.Count());
    }
    return fmt::format("{} {}", counts, notices);
  };

  const auto characters = AssetStore::Create<CharacterSet>();
  characters->onValueChange += [&] { ++notices; };
  // The repeated calls leave the count alone, yet all four calls notify.
  EXPECT_EQ(exercise(characters, Place<CharacterView>(), &CharacterSet::Add, &CharacterSet::Remove, characters->items),
            "1100 4");

  const auto enemies = AssetStore::Create<EnemySet>();
  enemies->OnAdd += [&](Ref<EnemyBehaviour>) { ++notices; };
  enemies->OnRemoved += [&](Ref<EnemyBehaviour>) { ++notices; };
  // Here a notice comes only with a real change: one for the first adding, one for the first
  // removal.
  EXPECT_EQ(exercise(enemies, Place<EnemyBehaviour>(), &EnemySet::Add, &EnemySet::Remove, enemies->items), "1100 2");
  // Resetting drops the listeners but not the set's ability to work, so the counts repeat and the
  // notices end.
  enemies->ResetEvents();
  EXPECT_EQ(exercise(enemies, Place<EnemyBehaviour>(), &EnemySet::Add, &EnemySet::Remove, enemies->items), "1100 0");

  const auto places = AssetStore::Create<PrefabReplacerSet>();
  places->OnValueChange += [&] { ++notices; };
  EXPECT_EQ(exercise(places, Place<StagePrefabReplacer>(), &PrefabReplacerSet::Add, &PrefabReplacerSet::Remove,
                     places->items),
            "1100 2");

  const auto scrap = AssetStore::Create<ProjectileScrapSet>();
  scrap->onValueChange += [&] { ++notices; };
  // Scrap may be listed twice, and a removal takes out one entry at a time: 1, 2, 1, 0. Every call
  // notifies.
  EXPECT_EQ(exercise(scrap, Place<ProjectileScrapController>(), &ProjectileScrapSet::AddItem,
                     &ProjectileScrapSet::RemoveItem, scrap->scraps()),
            "1210 4");
}

TEST_F(MemberSetsTest, DestroyedScrapStaysListedUntilItIsSweptOut) {
  const auto set = AssetStore::Create<ProjectileScrapSet>();
  const auto near = Place<ProjectileScrapController>({1, 0, 0}), far = Place<ProjectileScrapController>({5, 0, 0});
  set->SetScraps({far, near});
  EXPECT_EQ(set->GetNearestScrapOnGroundFrom({}), near);

  Destroy(near);
  // Queries skip a destroyed piece, while the count still includes it until ClearNull runs.
  EXPECT_EQ(set->GetNearestScrapOnGroundFrom({}), far);
  EXPECT_EQ(set->ScrapCount(), 2);
  set->ClearNull();
  EXPECT_EQ(set->scraps(), List<Ref<ProjectileScrapController>>{far});
}

TEST_F(MemberSetsTest, CharactersCanBeLeftOutOfAChoice) {
  const auto set = AssetStore::Create<CharacterSet>();
  // A set without characters counts as all dead.
  EXPECT_TRUE(set->IsAllCharacterDead());
  const auto near = Place<CharacterView>({1, 0, 0}), far = Place<CharacterView>({5, 0, 0});
  set->Add(near);
  set->Add(far);
  EXPECT_EQ(set->GetNearestCharacterFrom({}), near);
  EXPECT_EQ(set->GetNearestCharacterFrom({}, {near}), far);
  // Were the exclusion ignored, ten even choices out of two would all give near about once in 1024
  // runs.
  for (int round = 0; round < 10; ++round) EXPECT_EQ(set->GetRandomCharacter({far}), near);
  EXPECT_FALSE(set->GetRandomCharacter({near, far}));
}

using SetsAboardTest = YardTest;

TEST_F(SetsAboardTest, FurnitureOffTheFloorIsOutOfReach) {
  Enter();
  const auto set = AssetStore::Create<TankEnvironmentSet>();
  // The first place is off the floor and the second on it, so items[1] is the one that must be
  // left.
  for (const Vector3& place : {Cell(20, 3), Cell(3, 3)}) {
    const Ref<SceneObject> object = NewObject("Lamp");
    object->SetActive(false);
    object->SetPosition(place);
    set->Add(object->Add<TankEnvironmentObject>());
  }
  EXPECT_EQ(set->GetAllAccessibleObject(), List<Ref<TankEnvironmentObject>>{set->items[1]});
}

TEST_F(SetsAboardTest, AllHeroesAreHeldStillTogetherAndOneSurvivorIsEnough) {
  Enter(2);
  CharacterSet& heroes = *VariableGetter::GetActiveGameCharacterSet();
  // Tells whether the hero can be moved: it holds the key for a while, lets the hero come to rest
  // and compares positions. The threshold keeps a small drift from passing for a walk.
  const auto walks = [&] {
    const Vector3 start = Hero().Position();
    Play("hold D\nwait 20\nrelease D\nwait 30");
    return Distance(Hero().Position(), start) > 0.5f;
  };
  heroes.TogglePlayerInput(false);
  EXPECT_FALSE(walks());
  heroes.TogglePlayerInput(true);
  EXPECT_TRUE(walks());

  // Health is emptied one player at a time, as the set must report defeat only with the last of
  // them.
  VariableGetter::GetPlayerHealth(1)->SetValue(0);
  EXPECT_FALSE(heroes.IsAllCharacterDead());
  VariableGetter::GetPlayerHealth(2)->SetValue(0);
  EXPECT_TRUE(heroes.IsAllCharacterDead());
}

}  // namespace

}  // namespace gearlock
