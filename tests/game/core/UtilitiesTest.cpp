/*
 * Checks the small helpers that the rest of the game leans on: random draws, stacked effects,
 * deferred actions, knockback, waits, hashing and a few scene components. Each test gets a new
 * TestGame from the fixture and adds only the assets and objects it needs. Assets are registered
 * before the scene that names them is loaded. Where a result depends on chance, the test repeats
 * or allows a margin; elsewhere it traces exact values.
 */
#include <set>

#include "engine/animation/Animator.h"
#include "engine/render/Material.h"
#include "engine/ui/Image.h"
#include "game/core/observable/Variables.h"
#include "game/core/util/Follow.h"
#include "game/core/util/GameObjectUtilityComponent.h"
#include "game/core/util/GameTickManager.h"
#include "game/core/util/GlobalFunction.h"
#include "game/core/util/HashCode.h"
#include "game/core/util/ObjectToolkit.h"
#include "game/core/util/SmartRandom.h"
#include "game/core/util/StackableEffector.h"
#include "game/core/util/SumRandom.h"
#include "game/core/util/TransformExtension.h"
#include "game/gameplay/damage/Damage.h"
#include "tests/support/TestGame.h"

namespace gearlock {
namespace {

// Remembers the last push it was given and takes no damage, so one class can serve as both the
// target and the actor of a knockback.
class PushGauge : public Component, public IDamageable {
  ENGINE_CLASS(PushGauge, Component)

 public:
  DamageHitInfo TryGetDamaged(int, Ref<IDamageSource>) override { return DamageHitInfo::ignored; }
  void GetKnockbacked(Vector3 speed, Ref<IDamageSource>) override { push = speed; }
  Ref<SceneObject> GetTransform() override { return &GetObject(); }
  Vector3 push;
};
DESCRIBE(PushGauge) {}

struct UtilitiesTest : testing::Test {
  TestGame game;
};

TEST_F(UtilitiesTest, SmartRandomShowsEveryValueBeforeAnyComesAgain) {
  // Picking from an empty set gives the default value instead of failing.
  EXPECT_EQ(SmartRandom<int>().RandomPick(), 0);
  for (int round = 0; round < 20; ++round) {
    SmartRandom<int> random({1, 2, 3, 4});
    std::set<int> seen;
    int last = 0;
    // Four picks from four values must all differ, which proves that no value returns before the
    // set is used up.
    for (int i = 0; i < 4; ++i) seen.insert(last = random.RandomPick());
    EXPECT_EQ(seen.size(), 4u);
    for (int i = 0; i < 12; ++i) {
      // Keeps the old pick while storing the new one. Twelve picks cross several refills, where
      // the last value of one round could otherwise open the next.
      const int before = std::exchange(last, random.RandomPick());
      EXPECT_NE(last, before);
    }
  }
}

TEST_F(UtilitiesTest, SumRandomDrawsByWeight) {
  SumRandom<int> draw;
  draw.Add({7, 3});
  draw.Add({8, 0});
  draw.Add({9, 1});
  // The weights 3, 0 and 1 add up to 4, so 4000 draws should give about 3000 sevens and 1000
  // nines. The margin of 120 is more than four standard deviations (about 27).
  const List<int> drawn = draw.Execute(4000, false, false);
  EXPECT_NEAR(std::ranges::count(drawn, 7), 3000, 120);
  EXPECT_NEAR(std::ranges::count(drawn, 9), 1000, 120);
}

TEST_F(UtilitiesTest, SumRandomRunsDryUnlessItIsRefilled) {
  SumRandom<int> draw;
  draw.Add({1, 1});
  draw.Add({2, 5});
  // Works on a copy so that draw stays full for the next lines. With refilling, two entries can
  // supply three results.
  EXPECT_EQ(SumRandom<int>(draw).Execute(3, true, true).Count(), 3);
  // Without refilling, the draw stops after the two entries it has. The order is random, hence the
  // sort.
  List<int> drawn = draw.Execute(3, true, false);
  drawn.Sort();
  EXPECT_EQ(drawn, List<int>({1, 2}));
  // The entries stay used up between calls.
  EXPECT_TRUE(draw.Execute(1, true, false).IsEmpty());

  SumRandom<Ref<SceneObject>> blanks;
  // A null reference is never handed out, even though it has a weight.
  blanks.Add({{}, 1});
  EXPECT_TRUE(blanks.Execute(2, true, false).IsEmpty());
}

TEST_F(UtilitiesTest, EffectorsCountTheirCopies) {
  // The last argument says whether copies add up: plusTwo counts once however often it is added,
  // doubled counts each time.
  const auto plusTwo = StackableEffectorAdditionMultiplicationPair::Create(2, 1, false);
  const auto doubled = StackableEffectorAdditionMultiplicationPair::Create(0, 2, true);
  PairEffectorManager manager;
  List<float> speeds;
  manager.SetOnEffectorChange([&](const auto& applied) { speeds.Add(ApplyEffectors(1, applied)); });
  for (const auto& effector : {plusTwo, plusTwo, doubled, doubled, doubled}) manager.AddEffector(effector);
  for (const auto& effector : {plusTwo, doubled, plusTwo, plusTwo}) manager.RemoveEffector(effector);
  manager.RemoveAllEffector(doubled);
  // The first 1 is reported on registration. Adding gives 3, 3, then (1 + 2) * 2 = 6, 12 and 24.
  // Removing one plusTwo changes nothing because a copy remains; one doubled less gives 12, and
  // the last plusTwo leaves 1 * 4 = 4. Removing it once more still notifies, with 4, and dropping
  // every doubled returns to 1.
  EXPECT_EQ(speeds, List<float>({1, 3, 3, 6, 12, 24, 24, 12, 4, 4, 1}));
}

TEST_F(UtilitiesTest, OnlyEachObjectsHighestReactionsRunAndOnlyOnce) {
  NewObject("Ticks")->Add<GameTickManager>();
  const Ref<SceneObject> second = NewObject("More ticks");
  second->Add<GameTickManager>();
  // There can be one manager only; the second removes its whole object at once.
  EXPECT_FALSE(second);
  const auto a = NewObject("a"), b = NewObject("b"), c = NewObject("c");
  std::string ran;
  // Object a runs just its two actions of priority 2, in the order they were added, and its
  // priority 1 is dropped. The negative priority of c never runs. The mark 3 comes last although
  // it was added before 1.
  const std::tuple<Ref<SceneObject>, int, char> actions[] = {
      {a, 1, 'x'}, {b, 0, '3'}, {a, 2, '1'}, {c, -1, 'x'}, {a, 2, '2'}};
  for (const auto& [object, priority, mark] : actions)
    GameTickManager::instance->AddAction(object, {priority, [&ran, mark] { ran += mark; }});
  EXPECT_EQ(ran, "");
  // Two steps, so an action that was not cleared after running would show up twice.
  game.Step(2);
  EXPECT_EQ(ran, "123");
}

TEST_F(UtilitiesTest, AKnockbackSnapsToEightDirectionsAndPushesTheActorBack) {
  AssetStore::Current().AddData("",
                                R"({ "GlobalConstant": { "class": "GlobalConstant", "knockbackDirectionRounded": true,
    "knockbackAngleRoundTo": 45, "defaultKnockbackToActorPercentage": 0.2 } })");
  const auto target = NewObject("Target")->Add<PushGauge>(), actor = NewObject("Actor")->Add<PushGauge>();
  // The actor stands at the origin. The first place lies at about 31 degrees and snaps to 45, so a
  // force of 10 becomes 7.07 on both axes, with the height ignored. The second is about 18 degrees
  // off the axis and snaps onto it. Straight above there is no horizontal direction, and no push.
  const std::pair<Vector3, Vector3> cases[] = {{{3, 5, 1.8f}, {7.07f, 0, 7.07f}},
                                               {{-3, 0, -1}, {-10, 0, 0}},
                                               {{0.2f, 0, -4}, {0, 0, -10}},
                                               {{0, 2, 0}, {0, 0, 0}}};
  for (const auto& [place, push] : cases) {
    target->SetPosition(place);
    GlobalFunction::ApplyKnockback(target, &actor->GetObject(), 10);
    EXPECT_LT(Distance(target->push, push), 0.01) << place.x;
    // The actor is pushed the opposite way with a fifth of the force.
    EXPECT_LT(Distance(actor->push, push * -0.2f), 0.01) << place.x;
  }
}

TEST_F(UtilitiesTest, GlobalWaitsOutliveTheScene) {
  AssetStore::Current().AddScene("Next", R"({ "objects": [] })");
  std::string ran;
  GlobalFunction::StartCoroutineWaitASecond([&] { ran += "second"; }, 1);
  GlobalFunction::StartCoroutineWaitAFrame([&] { ran += "two "; }, 2);
  GlobalFunction::StartCoroutineWaitAFrame([&] { ran += "now "; }, 0);
  // The scene changes while the waits are pending; they must run all the same, in the order they
  // fall due and not in the order they were started.
  SceneManager::Load("Next");
  game.Step();
  EXPECT_EQ(ran, "now ");
  game.Step();
  EXPECT_EQ(ran, "now two ");
  game.StepSeconds(1.1f);
  EXPECT_EQ(ran, "now two second");
}

TEST_F(UtilitiesTest, TextsHashAlikeEverywhere) {
  // A fixed number catches a change of the algorithm that comparing two fresh hashes would miss.
  EXPECT_EQ(HashCode::GetDoubleHashCode("abc"), -1739587184.0);
  EXPECT_EQ(HashCode::GetDoubleHashCode(""), 0);
}

TEST_F(UtilitiesTest, AnObjectDestroysItselfCountedFromItsLastEnabling) {
  game.Load(
      R"([ { "name": "Spark", "components": { "GameObjectUtilityComponent": { "_enableAdvanceFeature": true, "_autoDestroy": true } } } ])");
  const Ref spark = &game.Get<GameObjectUtilityComponent>("Spark");
  game.StepSeconds(0.8f);
  spark->GameObjectDeactivate();
  spark->GameObjectActivate();
  // By now 1.6 s have passed since loading but only 0.8 s since the object was enabled again, so
  // it must still live. Another 0.3 s brings the count past one second.
  game.StepSeconds(0.8f);
  EXPECT_TRUE(spark);
  game.StepSeconds(0.3f);
  EXPECT_FALSE(spark);
}

TEST_F(UtilitiesTest, AFollowerTakesTheChosenAxesAlone) {
  game.Load(R"([ { "name": "Hero", "position": [1, 2, 3] },
    { "name": "Marker", "position": [7, 8, 9], "components": { "Follow": { "_target": "/Hero", "_followX": true } } } ])");
  game.Step();
  // Only x comes from the hero; y and z keep the marker's own values.
  EXPECT_EQ(game.Get<SceneObject>("Marker").Position(), Vector3(1, 8, 9));
}

TEST_F(UtilitiesTest, TheToolkitAddsOneChildToTheShallowestMatch) {
  game.Load(
      R"([ { "name": "Root", "components": { "ObjectToolkit": { "objectToFind": "Hand", "objectToAdd": "Slot", "isActive": false } },
    "children": [ { "name": "Arm", "children": [ { "name": "Hand" } ] }, { "name": "Hand" } ] } ])");
  game.Get<ObjectToolkit>("Root").ApplyCommand();
  // Applied twice on purpose: the Slot that is already there must not be added again.
  game.Get<ObjectToolkit>("Root").ApplyCommand();
  const SceneObject& root = game.Get<SceneObject>("Root");
  // The Hand inside Arm comes first in the list but lies deeper, so the direct child of the root
  // is chosen.
  EXPECT_EQ(root.FindChild("Arm/Hand")->ChildCount(), 0);
  EXPECT_EQ(root.FindChild("Hand")->ChildCount(), 1);
  // isActive applies to the object that was found.
  EXPECT_FALSE(root.FindChild("Hand")->IsActiveSelf());
}

TEST_F(UtilitiesTest, AStateWritesItsParametersWhenItIsEntered) {
  AssetStore::Current().AddData("", R"({ "Machine": { "class": "AnimationMachine",
    "parameters": { "go": "trigger", "onward": "trigger", "seen": false, "level": 0 },
    "states": { "idle": { "to": { "busy": "go" } }, "busy": { "behaviours": [
      { "class": "AnimatorSetBool", "Variable": "seen", "Value": true },
      { "class": "AnimatorSetInt", "Variable": "level", "Value": 3 },
      { "class": "AnimatorSetTrigger", "TriggerName": "onward" } ] } } } })");
  game.Load(R"([ { "name": "Doll", "components": { "Animator": { "controller": "Machine" } } } ])");
  Animator& animator = game.Get<Animator>("Doll");
  game.Step(2);
  // While the machine is idle, the behaviours of the busy state must not have written anything.
  EXPECT_FALSE(animator.GetBool("seen"));
  animator.SetTrigger("go");
  game.Step(2);
  EXPECT_TRUE(animator.GetBool("seen"));
  EXPECT_EQ(animator.GetInteger("level"), 3);
  // No transition uses this trigger up, so it is still set and can be read like a bool.
  EXPECT_TRUE(animator.GetBool("onward"));
}

TEST_F(UtilitiesTest, ATextureScrollsAsFastAsTheBeltsRun) {
  AssetStore::Current().AddData("", R"({ "Rubber": "Material", "Speed": { "class": "FloatVariable", "_value": 2 } })");
  game.Load(R"([ { "components": { "TextureScroller": {
    "scrollSpeed": [0, 3], "scrolledMaterial": "Rubber", "varConveyorBeltSpeed": "Speed" } } } ])");
  game.Step(2, 0.25f);
  AssetStore::Load<FloatVariable>("Speed")->SetValue(0);
  game.Step(2, 0.25f);
  // Half a second at scroll speed 3 times belt speed 2 moves the texture by 3. With the belt at 0
  // for the second half it stays there and does not jump back.
  EXPECT_EQ(AssetStore::Load<Material>("Rubber")->GetTextureOffset("_MainTex"), Vector2(0, 3));
}

TEST_F(UtilitiesTest, APaletteColourKeepsTheAlphaUnlessToldOtherwise) {
  AssetStore::Current().AddData("", R"({ "Red": { "class": "ColorVariable", "_value": [1, 0, 0, 1] } })");
  game.Load(R"([
    { "name": "Veil", "components": { "Image": { "color": [1, 1, 1, 0.5] }, "UIImageColorAssigner": { "usedColor": "Red" } } },
    { "name": "Wall", "components": { "Image": { "color": [1, 1, 1, 0.5] },
      "UIImageColorAssigner": { "usedColor": "Red", "inheritAlpha": false } } } ])");
  // The alpha of 0.5 survives the palette colour by default, while the wall takes the variable's
  // alpha of 1. No step is needed for either.
  EXPECT_EQ(game.Get<Image>("Veil").GetColor(), Color(1, 0, 0, 0.5f));
  EXPECT_EQ(game.Get<Image>("Wall").GetColor(), Color(1, 0, 0, 1));
}

}  // namespace
}  // namespace gearlock
