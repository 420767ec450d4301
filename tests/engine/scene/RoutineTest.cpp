/*
 * Checks when routines run, wait, resume and end, and what happens to them when their owner is
 * disabled, deactivated or destroyed. The routines of Worker leave marks in count (1, 10 or 100),
 * so its value tells how far they came. The tests start them, move the game on step by step and
 * compare count and IsDone.
 */
#include "engine/object/Describe.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

class Worker : public Component {
  ENGINE_CLASS(Worker, Component)

 public:
  Routine Count(int times) {
    for (int i = 0; i < times; ++i) {
      ++count;
      co_await NextFrame();
    }
  }
  Routine WaitFor(float seconds) {
    co_await Seconds(seconds);
    ++count;
  }
  Routine Nest() {
    co_await Count(2);
    count += 10;
    co_await Until([this] { return open; });
    count += 100;
  }
  Routine StopItself() {
    // Stop doesn't cut the running body short: it goes on to its next co_await and is not resumed
    // from there. So count gets the 1 but not the 100.
    self.Stop();
    ++count;
    co_await Until([] { return true; });
    count += 100;
  }
  Routine WaitOnce(Wait wait) { co_await wait; }
  Routine WaitAgainAfter(Routine other, Wait wait) {
    co_await other;
    ++count;
    co_await wait;
    ++count;
  }
  Routine Fail() {
    co_await NextFrame();
    throw std::runtime_error("as planned");
  }
  Routine Survive() {
    co_await Fail();
    ++count;
  }
  Routine After(Routine other) {
    co_await other;
    ++count;
  }
  Routine DestroyOwnObject() {
    Destroy(&GetObject());
    ++count;  // own members are still there
    co_await NextFrame();
    count += 100;
  }

  Routine DestroyAtOnce() {
    Destroy(&GetObject());
    co_return;
  }
  Routine CountAfterItsEnd() {
    co_await DestroyAtOnce();
    ++count;
  }

  Routine self;
  int count = 0;
  bool open = false;
};
DESCRIBE(Worker) { FIELDS(count, open); }

struct RoutineTest : testing::Test {
  TestGame game;
  // The comma makes the scene load before the worker is looked up, and game must be declared first
  // because members are initialised in that order.
  Worker& worker = (game.Load(R"([ { "name": "W", "components": { "Worker": {} } } ])"), game.Get<Worker>("W"));
};

}  // namespace

TEST_F(RoutineTest, RunsToItsFirstWaitAtOnceAndThenOnceAFrame) {
  Routine routine = worker.StartRoutine(worker.Count(2));
  EXPECT_EQ(worker.count, 1);
  game.Step();
  EXPECT_EQ(worker.count, 2);
  EXPECT_FALSE(routine.IsDone());
  game.Step();
  EXPECT_TRUE(routine.IsDone());
  // Stopping a routine that is already over must be harmless.
  routine.Stop();
}

TEST_F(RoutineTest, SecondsNeverEndInTheirOwnFrameAndStandStillWithTime) {
  worker.StartRoutine(worker.WaitFor(0));
  EXPECT_EQ(worker.count, 0);
  game.Step();
  EXPECT_EQ(worker.count, 1);
  worker.StartRoutine(worker.WaitFor(0.3f));
  // Two steps make 0.2 of the 0.3 seconds, the five at scale 0 add nothing, and the one after them
  // completes the wait.
  game.Step(2, 0.1f);
  Time::SetScale(0);
  game.Step(5, 0.1f);
  EXPECT_EQ(worker.count, 1);
  Time::SetScale(1);
  game.Step(1, 0.1f);
  EXPECT_EQ(worker.count, 2);
}

TEST_F(RoutineTest, AnAwaitedRoutineResumesTheOneThatWaitsInTheSameStep) {
  Routine nest = worker.StartRoutine(worker.Nest());
  game.Step(2);
  // 1 at the start and 2 after the first step; in the second step Count ends and Nest adds its 10
  // at once, which makes 12.
  EXPECT_EQ(worker.count, 12);
  game.Step(3);
  worker.open = true;
  game.Step();
  EXPECT_EQ(worker.count, 112);
  EXPECT_TRUE(nest.IsDone());
}

TEST_F(RoutineTest, EndsWithItsObjectButNotWithADisabledComponent) {
  Routine routine = worker.StartRoutine(worker.Count(100));
  worker.SetEnabled(false);
  game.Step();
  EXPECT_EQ(worker.count, 2);
  worker.SetActive(false);
  EXPECT_TRUE(routine.IsDone());
  // On an inactive object a routine is over before its first line, so count stays at 2.
  EXPECT_TRUE(worker.StartRoutine(worker.Count(5)).IsDone());
  EXPECT_EQ(worker.count, 2);
}

TEST_F(RoutineTest, StoppingAllResumesNoneThatWaitsForAnother) {
  // Both routines belong to the worker. If stopping the inner one resumed the outer one, count
  // would be 1.
  worker.StartRoutine(worker.After(worker.StartRoutine(worker.WaitFor(1))));
  worker.SetActive(false);
  EXPECT_EQ(worker.count, 0);
}

TEST_F(RoutineTest, NothingOfWhatGoesTogetherIsResumedByTheEndOfTheRest) {
  game.Load(
      R"([ { "name": "A", "components": { "Worker": {} }, "children": [ { "name": "B", "components": { "Worker": {} } } ] } ])");
  Worker &a = game.Get<Worker>("A"), &b = game.Get<Worker>("B");
  // The waiting routine belongs to the child and the awaited one to the parent, so both go with A,
  // whichever is stopped first.
  b.StartRoutine(b.After(a.StartRoutine(a.WaitFor(1))));
  a.SetActive(false);
  EXPECT_EQ(b.count, 0);
  a.SetActive(true);
  b.StartRoutine(b.After(a.StartRoutine(a.WaitFor(1))));
  Destroy(&a.GetObject());
  EXPECT_EQ(b.count, 0);
}

TEST_F(RoutineTest, AWaitThatBeginsInItsOwnStepLastsUntilTheNext) {
  for (const Wait& wait : {NextPhysicsStep(), EndOfFrame()}) {
    worker.count = 0;
    // In the first step WaitOnce ends and resumes the other routine in the middle of that very
    // phase. The wait it begins there must not be served by the same phase, so count is 1 now and
    // 2 a step later. Steps of kPhysicsStep keep frames and physics steps in pace.
    worker.StartRoutine(worker.WaitAgainAfter(worker.StartRoutine(worker.WaitOnce(wait)), wait));
    game.Step(1, Time::kPhysicsStep);
    EXPECT_EQ(worker.count, 1);
    game.Step(1, Time::kPhysicsStep);
    EXPECT_EQ(worker.count, 2);
  }
}

TEST_F(RoutineTest, MayStopItselfAndDestroyItsObject) {
  // The routine runs as soon as it is started, so self has to be set before.
  worker.self = worker.StopItself();
  worker.StartRoutine(worker.self);
  game.Step(2);
  EXPECT_EQ(worker.count, 1);
  Ref<Worker> reference = &worker;
  worker.StartRoutine(worker.DestroyOwnObject());
  EXPECT_FALSE(reference);
  game.Step(3);

  Ref<Worker> other = NewObject("Other")->Add<Worker>();
  // The Ref reads as empty once the object is destroyed, so a plain reference is taken beforehand
  // to look at count.
  Worker& gone = *other;
  other->StartRoutine(other->CountAfterItsEnd());
  EXPECT_FALSE(other);
  EXPECT_EQ(gone.count, 0) << "a part of it that ends at once is a wait too";
}

TEST_F(RoutineTest, AnErrorEndsOnlyTheRoutineInWhichItHappens) {
  game.ExpectError("a routine of Worker \"W\": as planned");
  worker.StartRoutine(worker.Survive());
  game.Step();
  EXPECT_EQ(worker.count, 1);

  game.ExpectError("a routine of Worker \"W\": too late");
  // Started by the game and not by the worker, yet the error still names the worker whose method
  // it is. The condition is false while open is false, so it throws only in the step below.
  const Routine ownerless = game->StartRoutine(worker.WaitOnce(Until([&] {
    return worker.open && (throw std::runtime_error("too late"), true);
  })));
  worker.open = true;
  game.Step();
  EXPECT_TRUE(ownerless.IsDone());
}

TEST(Routine, StoppingOneOwnersRoutinesDoesNotWalkThoseOfAllOthers) {
  TestGame game;
  const auto secondsToStop = [](int count) {
    List<Ref<Worker>> workers;
    for (int i = 0; i < count; ++i) workers.Add(NewObject("W")->Add<Worker>());
    // All routines sleep for 100 seconds, so they are all still alive when the first owner stops
    // its own.
    for (const Ref<Worker>& worker : workers) worker->StartRoutine(worker->WaitFor(100));
    const std::clock_t start = std::clock();
    for (const Ref<Worker>& worker : workers) worker->StopAllRoutines();
    return double(std::clock() - start) / CLOCKS_PER_SEC;
  };
  const double few = secondsToStop(1'000);
  EXPECT_LT(secondsToStop(20'000), 100 * few);  // 20 times as long; it would be 400 times
}
