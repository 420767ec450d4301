/*
 * Checks tweens and sequences: their timing, values, callbacks, loops and ways to end, and the
 * ease curves. Lamp is both a target and a witness, since its callbacks and its waiting routine
 * append words to notes, whose order the tests compare. The fixture's Move makes a linear tween of
 * X that reports its start and end. The tests then step the game and read the object's transform,
 * the lamp's fields and the tween's state.
 */
#include <gtest/gtest.h>

#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

class Lamp : public Component, public IColored {
  ENGINE_CLASS(Lamp, Component)

 public:
  Color GetColor() const override { return color; }
  void SetColor(const Color& value) override { color = value; }

  void Started() { notes += "start "; }
  void Ended() { notes += "end "; }
  void Fail() { throw std::runtime_error("as planned"); }
  Routine WaitFor(Tween tween) {
    co_await tween;
    notes += "waited ";
  }

  Color color = Color::White();
  int money = 0;
  std::string notes;
};
DESCRIBE(Lamp) {}

struct TweenTest : testing::Test {
  // The order of these members matters: the game must exist before an object can be made in it,
  // and object refers into what lamp made.
  TestGame game;
  Ref<Lamp> lamp = NewObject("Lamp")->Add<Lamp>();
  SceneObject& object = lamp->GetObject();

  float X() const { return object.LocalPosition().x; }
  Tween Move(float end, float seconds) {
    return Tween::LocalPositionX(lamp, end, seconds)
        .SetEase(Ease::Linear)
        .OnStart({&*lamp, &Lamp::Started})
        .OnEnd({&*lamp, &Lamp::Ended});
  }
};

}  // namespace

TEST_F(TweenTest, StartsFromWhereItsTargetIsAfterTheDelay) {
  Tween move = Move(4, 1).SetDelay(0.5f);
  Tween::To(lamp, &Lamp::money, 10, 1);
  Tween::Alpha(lamp, 0, 1);
  lamp->StartRoutine(lamp->WaitFor(move));
  game.Step();
  // Moved while the delay still runs. One second later the tween is half way from 2 to 4, at 3;
  // had it taken its start when it was made, it would be half way from 0, at 2.
  object.SetPosition({2, 5, 0});
  game.StepSeconds(1);
  EXPECT_NEAR(X(), 3, 0.05f);
  EXPECT_EQ(lamp->money, 10);
  EXPECT_EQ(lamp->color.a, 0);
  game.StepSeconds(0.5f);
  EXPECT_EQ(object.Position(), Vector3(4, 5, 0));
  // The waiting routine is resumed after the end callback, not before it.
  EXPECT_EQ(lamp->notes, "start end waited ");
}

TEST_F(TweenTest, CompleteEndsItNowAndKillLeavesIt) {
  Tween first = Move(4, 1).SetDelay(5), second = Move(-1, 1).SetDelay(5), endless = Move(9, 1).SetLoops(Tween::Endless);
  // Completing skips the delay and the way, but both callbacks are still called.
  first.Complete();
  EXPECT_EQ(X(), 4);
  EXPECT_EQ(lamp->notes, "start end ");
  // An endless tween has no last value to jump to, so it just stops: X stays at 4 and no word is
  // added.
  endless.Complete();
  EXPECT_EQ(X(), 4);
  EXPECT_FALSE(endless.IsActive());
  lamp->StartRoutine(lamp->WaitFor(second));
  second.Kill();
  // Longer than the delay of 5 and the length of 1 together, so a tween that was still alive would
  // have moved X to -1.
  game.StepSeconds(7);
  EXPECT_EQ(X(), 4);
  EXPECT_EQ(lamp->notes, "start end waited ");
  second.Complete();  // over is over
  EXPECT_EQ(X(), 4);
}

TEST_F(TweenTest, StopsAllOfATargetOrAllOfTheGame) {
  Ref<SceneObject> other = NewObject("Other");
  Tween color = Tween::Color(lamp, Color::Red(), 1), move = Move(4, 1), elsewhere = Tween::Scale(other, 2, 1);
  Tween inside = Tween::ScaleX(lamp, 3, 1);
  Sequence::New().Append(inside);
  // Position and scale tweens count as the object's even when made through the lamp, also inside a
  // sequence. The colour is the component's own, so it goes on until CompleteAllOf(lamp).
  Tween::KillAllOf(&object);
  EXPECT_TRUE(color.IsActive()) << "a component's own tweens are its own";
  EXPECT_FALSE(move.IsActive() || inside.IsActive());
  Tween::CompleteAllOf(lamp);
  EXPECT_EQ(lamp->color, Color::Red());
  Tween::KillAll();
  game.StepSeconds(2);
  EXPECT_EQ(other->LocalScale().x, 1);
  EXPECT_TRUE(elsewhere.IsDone());
}

TEST_F(TweenTest, EndsQuietlyWithItsTargetAndPlaysOnInactiveOnes) {
  int steps = 0;
  // A witness on another object, because a routine of the lamp would end when its object is
  // deactivated.
  Ref<Lamp> witness = NewObject("Witness")->Add<Lamp>();
  Tween move = Move(4, 1).OnStep([&] { ++steps; });
  witness->StartRoutine(witness->WaitFor(move));
  object.SetActive(false);
  game.StepSeconds(0.5f);
  EXPECT_NEAR(X(), 2, 0.1f);
  Destroy(&object);
  const int before = steps;
  game.Step(2);
  EXPECT_EQ(steps, before);
  EXPECT_EQ(witness->notes, "waited ");
}

TEST_F(TweenTest, StandsStillWhileTheGameIsPausedUnlessUnscaled) {
  Move(4, 1);
  Tween::LocalPositionY(lamp, 4, 1).SetUnscaled();
  Time::SetScale(0);
  game.StepSeconds(1.1f);
  EXPECT_EQ(object.LocalPosition(), Vector3(0, 4, 0));
  // The paused tween has not even started, or "start " would be here.
  EXPECT_EQ(lamp->notes, "");
}

TEST_F(TweenTest, PlaysAgainAfterItsEnd) {
  // The start value is read after OnStart, so the tween runs from 0 to 1. The object's scale is 1
  // before, and without the callback nothing would move.
  Tween grow = Tween::Scale(lamp, 1, 0.3f).SetEase(Ease::OutBack).OnStart([&] { object.SetLocalScale({}); });
  for (int i = 0; i < 2; ++i) {
    game.Step(2);
    EXPECT_LT(object.LocalScale().x, 0.5f);
    game.StepSeconds(0.15f);
    EXPECT_GT(object.LocalScale().x, 1) << "overshoots";
    game.StepSeconds(0.3f);
    EXPECT_EQ(object.LocalScale(), Vector3::One());
    EXPECT_FALSE(grow.IsActive());
    grow.Restart();
  }
}

TEST_F(TweenTest, ItsOwnStepMayCompleteRestartOrOrphanIt) {
  Tween completed = Move(1, 1);
  completed.OnStep([&] {
    // By itself the tween would be near 0.5 after half a second, so an X of 1 shows that the call
    // from within its own step took effect.
    if (X() > 0.4f) completed.Complete();
  });
  game.StepSeconds(0.5f);
  EXPECT_EQ(X(), 1);
  EXPECT_EQ(lamp->notes, "start end ");

  int rounds = 0;
  Tween again = Move(2, 0.1f);
  again.OnStep([&] {
    // Counts the steps in which X is 2. The restart in the last step of the first run comes before
    // its end callback, so that run leaves only "start ". Two in all means that the second run
    // goes from 1 again; from 2 to 2 each of its steps would count.
    if (X() == 2 && ++rounds == 1) again.Restart();
  });
  game.StepSeconds(0.15f);
  EXPECT_TRUE(again.IsActive());
  game.StepSeconds(0.1f);
  EXPECT_EQ(rounds, 2);
  EXPECT_EQ(lamp->notes, "start end start start end ");

  const Ref<SceneObject> other = NewObject("Other");
  // Without length the tween steps and ends at once, so the target goes between the step and the
  // end callback, and that callback must stay away.
  Tween::Scale(other, 2, 0).OnStep([&] { Destroy(other); }).OnEnd({&*lamp, &Lamp::Ended});
  game.Step();
  const Ref<SceneObject> third = NewObject("Third");
  Tween::Scale(third, 2, 0).OnStart([&] { Destroy(third); }).OnEnd({&*lamp, &Lamp::Ended});
  game.Step();
  EXPECT_EQ(lamp->notes, "start end start start end ") << "nothing ends with a word when its target is gone";
}

TEST_F(TweenTest, RepeatsInThreeWays) {
  struct Case {
    Loop way;
    int loops;
    float atHalfOfSecond, atEnd;
  };
  // Each runs from 0 to 2 in one second. After 1.5 seconds Restart is at 1 on its second way up,
  // BackAndForth at 1 on its way back, and Incremental at 2 + 1 = 3; three rounds of 2 end at 6.
  for (const Case& c : {Case{Loop::Restart, 2, 1, 2}, {Loop::BackAndForth, 2, 1, 0}, {Loop::Incremental, 3, 3, 6}}) {
    object.SetLocalPosition({});
    Tween move = Move(2, 1).SetLoops(c.loops, c.way);
    EXPECT_EQ(move.Duration(), c.loops);
    game.Step();
    game.StepSeconds(1.5f);
    EXPECT_NEAR(X(), c.atHalfOfSecond, 0.05f) << NameOf(c.way);
    game.StepSeconds(2);
    EXPECT_EQ(X(), c.atEnd) << NameOf(c.way);
  }
}

TEST_F(TweenTest, TurnsTheShortestWayOrAllTheWay) {
  object.SetEulerAngles({0, 0, 350});
  Tween::LocalRotation(lamp, {0, 0, 10}, 1).SetEase(Ease::Linear);
  game.StepSeconds(0.25f);
  // The short way from 350 to 10 goes up through 360. The long way would go down and be below 350
  // by now.
  EXPECT_GT(object.LocalEulerAngles().z, 350);
  game.StepSeconds(1);
  EXPECT_NEAR(object.LocalEulerAngles().z, 10, 1e-3f);
  object.SetEulerAngles({});
  Tween::LocalRotation(lamp, {0, 0, 720}, 1, Turn::Full).SetEase(Ease::Linear);
  game.Step();
  game.StepSeconds(0.75f);
  // Three quarters of 720 are 540, which reads as 180. At 60 frames a second one frame turns by 12
  // degrees, hence the tolerance.
  EXPECT_NEAR(object.LocalEulerAngles().z, 180, 13) << "a frame's turn";
}

TEST_F(TweenTest, ShakesAndPunchesEndWhereTheyBegan) {
  object.SetLocalPosition({1, 2, 3});
  Tween::ShakePosition(lamp, 1, {0.5f, 0, 0}, 20);
  Tween::ShakeRotation(lamp, 1, {0, 0, 30}, 50);
  Tween::PunchScale(lamp, {0.2f, 0.2f, 0}, 1);
  float farthest = 0, largest = 0;
  for (int i = 0; i < 50; ++i) {
    game.Step();
    farthest = std::max(farthest, std::abs(X() - 1));
    largest = std::max(largest, object.LocalScale().x);
    // The strength along y is 0, so the shake must leave it exactly alone.
    EXPECT_EQ(object.LocalPosition().y, 2);
  }
  EXPECT_GT(farthest, 0.1f);
  EXPECT_LE(farthest, 0.5f);
  EXPECT_GT(largest, 1.1f);
  game.StepSeconds(1);
  EXPECT_EQ(object.LocalPosition(), Vector3(1, 2, 3));
  EXPECT_EQ(object.LocalRotation(), Quaternion());
  EXPECT_EQ(object.LocalScale(), Vector3::One());
}

TEST_F(TweenTest, SequencePlaysItsPartsInTimeAndCompletesThemInOrder) {
  // The first move takes 0 to 0.5 with Y beside it until 0.25, the call comes at 0.5, the delay
  // lasts until 1 and the second move until 1.5. Z is inserted at 1.25 and lasts one second, so
  // the whole ends at 2.25 and not at 1.5.
  auto make = [&] {
    lamp->notes.clear();
    object.SetLocalPosition({});
    return Sequence::New()
        .Append(Move(1, 0.5f))
        .Join(Tween::LocalPositionY(lamp, 1, 0.25f))
        .AppendCall([&] { lamp->notes += "call "; })
        .AppendDelay(0.5f)
        .Append(Move(2, 0.5f))
        .Insert(1.25f, Tween::LocalPositionZ(lamp, 7, 1).SetFrom(5));
  };
  Tween sequence = make();
  EXPECT_EQ(sequence.Duration(), 2.25f);
  // SetFrom takes effect as soon as the sequence is made, long before its part begins.
  EXPECT_EQ(object.LocalPosition().z, 5);
  game.Step();
  game.StepSeconds(0.9f);
  EXPECT_EQ(object.LocalPosition(), Vector3(1, 1, 5));
  EXPECT_EQ(lamp->notes, "start end call ");
  game.StepSeconds(1.4f);
  EXPECT_EQ(object.LocalPosition(), Vector3(2, 1, 7));
  EXPECT_TRUE(sequence.IsDone());

  make().OnEnd([&] { lamp->notes += "all"; }).Complete();
  EXPECT_EQ(object.LocalPosition(), Vector3(2, 1, 7));
  // Completing goes through the parts in the order of time, with their callbacks and the plain
  // call, before the sequence's own end.
  EXPECT_EQ(lamp->notes, "start end call start end all");

  bool called = false;
  Sequence::New().AppendCall([&] { called = true; });
  game.Step();
  EXPECT_TRUE(called) << "one without length ends at its first step";
}

TEST_F(TweenTest, PartsEndWithTheirSequenceHoweverItEnds) {
  const Tween part = Move(1, 1);
  const Tween whole = Sequence::New().Append(part);
  game.Step();
  whole.Kill();
  EXPECT_TRUE(part.IsDone()) << "or whoever waits for it would wait for ever";
}

TEST_F(TweenTest, SequenceRepeatsItsParts) {
  Sequence::New().Append(Move(1, 0.5f)).Append(Tween::LocalPositionX(lamp, 0, 0.5f)).SetLoops(3);
  game.Step();
  for (int loop = 0; loop < 3; ++loop) {
    game.StepSeconds(0.5f);
    EXPECT_NEAR(X(), 1, 0.1f);
    game.StepSeconds(0.5f);
    EXPECT_NEAR(X(), 0, 0.1f);
  }
  // Only the first part reports, once in each of the three loops.
  EXPECT_EQ(lamp->notes, "start end start end start end ");
}

TEST_F(TweenTest, AnErrorEndsOnlyItsOwnCall) {
  game.ExpectError("as planned");
  Tween::LocalPositionY(lamp, 3, 0.1f).OnEnd({&*lamp, &Lamp::Fail});
  // Ends at the same time as the tween whose callback throws, and must still reach its end and
  // report it.
  Move(4, 0.1f);
  game.StepSeconds(0.2f);
  EXPECT_EQ(object.LocalPosition(), Vector3(4, 3, 0));
  EXPECT_EQ(lamp->notes, "start end ");
}

TEST(Ease, EachStartsAtZeroEndsAtOneAndOutMirrorsIn) {
  for (const auto& [name, value] : EngineEnumNames(Ease()).values) {
    const Ease ease = static_cast<Ease>(value);
    EXPECT_NEAR(Evaluate(ease, 1e-6f), 0, 0.002f) << name;
    EXPECT_NEAR(Evaluate(ease, 1 - 1e-6f), 1, 0.002f) << name;
    if (name.starts_with("In") && !name.starts_with("InOut")) {
      // Relies on the order of the enum: each In is followed by its Out and then its InOut. A new
      // ease has to keep to that.
      const Ease out = static_cast<Ease>(value + 1), both = static_cast<Ease>(value + 2);
      // Out is In turned around: In at 0.3 is as far from 0 as Out at 0.7 is from 1.
      EXPECT_NEAR(Evaluate(ease, 0.3f), 1 - Evaluate(out, 0.7f), 1e-5f) << name;
      EXPECT_NEAR(Evaluate(both, 0.5f), 0.5f, 1e-5f) << name;
    }
  }
  // 1 - 0.5 * 0.5 = 0.75.
  EXPECT_FLOAT_EQ(Evaluate(Ease::OutQuad, 0.5f), 0.75f);
  EXPECT_GT(Evaluate(Ease::OutBack, 0.7f), 1);
}
